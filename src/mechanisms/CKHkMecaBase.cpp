#include "mechanisms/CKHkMecaBase.h"

#include "core/CKStateRecord.h"
#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/effects/CKParticlesEffectFx.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "render/CGeometry.h"
#include "render/CNode.h"

i32 CKHkMecaBase::ApplyState(const CKStateRecord& a_rState)
{
    constexpr u32 k_ui32Enabled = 1;
    if (a_rState.m_ui32Kind != k_ui32Enabled)
        return 0;
    SetEnabled(a_rState.m_ui32Value == 1);
    return 1;
}

void CKHkMecaBase::Activate()
{
    if (CKGrpMecaBase* pGroup = CKGrpMecaBase::Get())
        pGroup->AddActiveMeca(this);
    AttachSounds(m_pNode);
}

void CKHkMecaBase::Deactivate()
{
    if (CKGrpMecaBase* pGroup = CKGrpMecaBase::Get())
        pGroup->RemoveActiveMeca(this);
}

void CKHkMecaBase::HighlightNode(CSGLeaf* a_pNode, f32 a_fValue)
{
    constexpr CKColour k_White = {255, 255, 255, 255};
    constexpr CKColour k_Red = {255, 0, 0, 255};
    if (CNode* pDrawn = CastTo<CNode>(a_pNode))
        for (CGeometry* pGeometry = pDrawn->m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
            pGeometry->SetColor(a_fValue == 0.0f ? k_White : k_Red);
    if (CSGBranch* pBranch = CastTo<CSGBranch>(a_pNode))
        for (CSGLeaf* pChild = pBranch->m_pFirstChild; pChild; pChild = pChild->m_pNextSibling)
            HighlightNode(pChild, a_fValue);
}

CKFxBase* CKHkMecaBase::TakeEffectAt(CKFxDataBase* a_pFxData, CNode& a_rNode)
{
    a_rNode.UpdateWorldMatrix();
    if (auto* pParticles = CastTo<CKParticlesEffectFxData>(a_pFxData))
    {
        const bool bOnNode = pParticles->m_ui8ParticleFlags & CKParticlesEffectFxData::k_OnTarget;
        pParticles->m_pTarget = &a_rNode;
        pParticles->m_Placement = bOnNode ? CKMatrix() : a_rNode.GetWorldMatrix();
    }
    CKFxBase* pEffect = a_pFxData && Pages().m_pSrvFx ? Pages().m_pSrvFx->Take(a_pFxData, this) : nullptr;
    if (auto* pBlast = CastTo<CKExplosionNodeFx>(pEffect))
    {
        pBlast->SetPosition(a_rNode.GetWorldPosition(), this);
        pBlast->Start(this);
    }
    return pEffect;
}
