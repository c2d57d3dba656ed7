#include "authoring/Scenery.h"

Scenery::~Scenery()
{
    for (; !m_apOwned.empty(); m_apOwned.pop_back())
        DestroyObject(m_apOwned.back());
}

CNode* Scenery::AddNode(CSGBranch& a_rParent, const CKVector3& a_vPlace, f32 a_fHeading)
{
    auto* pNode = New<CNode>();
    pNode->SetRotation({0.0f, 1.0f, 0.0f}, a_fHeading);
    pNode->SetPosition(a_vPlace);
    a_rParent.AddChild(*pNode);
    return pNode;
}

CGeometry* Scenery::AddGeometry(CNode& a_rNode, const ShapeBuilder& a_rShape)
{
    return AddGeometry(a_rNode, a_rShape.GetMesh());
}

CMaterial* Scenery::AddMaterial(CGeometry& a_rGeometry)
{
    auto* pMaterial = New<CMaterial>();
    pMaterial->SetGeometry(&a_rGeometry);
    a_rGeometry.m_pMaterial = pMaterial;
    return pMaterial;
}

void Scenery::LimitSight(CNode& a_rNode, f32 a_fDistance)
{
    a_rNode.SetFlags(CSGLeaf::k_DistanceGiven | CSGLeaf::k_DistanceUsed, true);
    a_rNode.m_fDrawDistanceSq = a_fDistance * a_fDistance;
}

void Scenery::MakeCutOut(CGeometry& a_rGeometry)
{
    constexpr u8 k_ui8AlphaReference = 200; // like that of everything with holes
    CMaterial* pMaterial = AddMaterial(a_rGeometry);
    pMaterial->SetKind(CMaterial::Kind::AlphaPasses);
    pMaterial->m_ui32Flags |= CMaterial::k_Alpha;
    pMaterial->m_aui8AlphaReferences[pMaterial->m_ui8PassCount++] = k_ui8AlphaReference;
}

void Scenery::MakeWater(CGeometry& a_rWater)
{
    CMaterial* pMaterial = AddMaterial(a_rWater);
    pMaterial->SetKind(CMaterial::Kind::UvTransform);
    pMaterial->m_ui32Flags |= CMaterial::k_Animated;
    pMaterial->SetLayerMode(0, CTextureLayer::Mode::Scroll, CTextureLayer::k_MovesU | CTextureLayer::k_MovesV);
    pMaterial->m_aLayers[0].m_aAxes[0].m_fSpeed = 0.03f;
    pMaterial->m_aLayers[0].m_aAxes[1].m_fSpeed = 0.02f;
    a_rWater.SetAlpha(150);
}
