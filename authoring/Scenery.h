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
    ~Scenery();
    Scenery(const Scenery&) = delete;
    Scenery& operator=(const Scenery&) = delete;

    template <class T>
    T* New()
    {
        T* pObject = CreateObject<T>();
        m_apOwned.push_back(pObject);
        return pObject;
    }

    CNode* AddNode(CSGBranch& a_rParent, const CKVector3& a_vPlace, f32 a_fHeading = 0.0f);

    CGeometry* AddGeometry(CNode& a_rNode, const ShapeBuilder& a_rShape);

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

    CMaterial* AddMaterial(CGeometry& a_rGeometry);

    // Not drawn where it would be a speck: beyond so many metres.
    static void LimitSight(CNode& a_rNode, f32 a_fDistance);

    void MakeCutOut(CGeometry& a_rGeometry); // by its texture; seen from both sides

    // It drifts, and the bottom shines through.
    void MakeWater(CGeometry& a_rWater);

private:
    std::vector<CKBaseObject*> m_apOwned;
};
