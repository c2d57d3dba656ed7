#pragma once

// Makes the nodes, geometries and materials of a scene. They go with it.

#include "authoring/Shapes.h"
#include "core/CKClassRegistry.h"
#include "render/CGeometry.h"
#include "render/CMaterial.h"
#include "render/CNode.h"

class Scenery
{
public:
    Scenery() = default;
    ~Scenery()
    {
        for (; !m_apOwned.empty(); m_apOwned.pop_back())
            DestroyObject(m_apOwned.back());
    }
    Scenery(const Scenery&) = delete;
    Scenery& operator=(const Scenery&) = delete;

    template <class T>
    T* New()
    {
        T* pObject = CreateObject<T>();
        m_apOwned.push_back(pObject);
        return pObject;
    }

    CNode* AddNode(CSGBranch& a_rParent, const CKVector3& a_vPlace, f32 a_fHeading = 0.0f)
    {
        auto* pNode = New<CNode>();
        pNode->SetRotation({0.0f, 1.0f, 0.0f}, a_fHeading);
        pNode->SetPosition(a_vPlace);
        a_rParent.AddChild(*pNode);
        return pNode;
    }

    CGeometry* AddGeometry(CNode& a_rNode, const ShapeBuilder& a_rShape)
    {
        return AddGeometry(a_rNode, a_rShape.GetMesh());
    }

    template <class Geometry = CGeometry>
    CGeometry* AddGeometry(CNode& a_rNode, gfx::Ref<gfx::Mesh> a_pMesh)
    {
        CGeometry* pGeometry = New<Geometry>();
        pGeometry->m_pAtomic = std::make_unique<gfx::Atomic>();
        pGeometry->m_pAtomic->m_pMesh = std::move(a_pMesh);
        pGeometry->RecomputeBoundingSphere();
        pGeometry->SetFlags(CGeometry::k_Fog, true);
        pGeometry->m_pNextGeometry = std::exchange(a_rNode.m_pFirstGeometry, pGeometry);
        return pGeometry;
    }

    CMaterial* AddMaterial(CGeometry& a_rGeometry)
    {
        auto* pMaterial = New<CMaterial>();
        pMaterial->SetGeometry(&a_rGeometry);
        a_rGeometry.m_pMaterial = pMaterial;
        return pMaterial;
    }

    // It drifts, and the bottom shines through.
    void MakeWater(CGeometry& a_rWater)
    {
        CMaterial* pMaterial = AddMaterial(a_rWater);
        pMaterial->SetKind(CMaterial::Kind::UvTransform);
        pMaterial->m_ui32Flags |= CMaterial::k_Animated;
        pMaterial->SetLayerMode(0, CTextureLayer::Mode::Scroll, CTextureLayer::k_MovesU | CTextureLayer::k_MovesV);
        pMaterial->m_aLayers[0].m_aAxes[0].m_fSpeed = 0.03f;
        pMaterial->m_aLayers[0].m_aAxes[1].m_fSpeed = 0.02f;
        a_rWater.SetAlpha(150);
    }

private:
    std::vector<CKBaseObject*> m_apOwned;
};
