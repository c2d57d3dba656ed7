#include "render/CSpawnBinding.h"

#include "core/CKBodyIo.h"
#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "render/CGeometry.h"
#include "render/CKGraphic.h"
#include "render/CKSpawnPool.h"
#include "render/CKSpawnPoolParams.h"
#include "render/CNode.h"
#include "render/CRenderer.h"
#include "render/CSpawnManager.h"
#include "render/CSpawnPoolRenderParam.h"
#include "render/CViewManager.h"

#include <algorithm>

void CSpawnBinding::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pSpawnPool, m_ui32Variant, m_WorldSphere, m_LocalSphere, m_TouchBox);
}

void CSpawnBinding::Reset(const CNode& a_rNode)
{
    m_RestMatrix = a_rNode.m_Frame.m_Modelling;
    m_i32ReactionSlot = k_i32NoSlot;
    m_pToucher = nullptr;
    m_bReleased = m_bDisplaced = false;
    m_vPushDirection = {1.0f, 0.0f, 0.0f};
}

bool CSpawnBinding::IsVisible(CNode& a_rNode, const CRenderView& a_rView)
{
    if (!m_pSpawnPool)
        return false;
    CKSpawnPoolParams* pReaction = GetListItem(m_pSpawnPool->m_apReactions, m_ui32Variant);
    const CSpawnPoolRenderParam* pDistances = GetListItem(m_pSpawnPool->m_apDistances, m_ui32Variant);
    if (!pReaction || !pDistances)
        return false;

    const CKVector3& vCamera = Pages().m_pViewManager->m_pCameraNode->GetPosition();
    const f32 distanceSq = LengthSquaredVector3(a_rNode.GetWorldPosition() - vCamera);
    const bool bBackground =
        a_rNode.m_pFirstGeometry && a_rNode.m_pFirstGeometry->GetPass() == CGeometry::Pass::Background;
    if ((distanceSq > pDistances->m_fMaxDistanceSq && !bBackground) ||
        a_rView.m_MainFrustum.Test(m_WorldSphere) == gfx::Overlap::Outside)
        return false;
    if (pReaction->Has(CKSpawnPoolParams::k_Reacts))
        React(a_rNode, *pReaction, a_rView.m_rTimer);
    Fade(a_rNode, bBackground ? 255 : pDistances->GetAlpha(distanceSq));
    return true;
}

void CSpawnBinding::Fade(CNode& a_rNode, u8 a_ui8Alpha)
{
    if (!a_rNode.m_pFirstGeometry || a_rNode.m_pFirstGeometry->m_Color.a == a_ui8Alpha)
        return;
    for (CGeometry* pGeometry = a_rNode.m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
        pGeometry->SetAlpha(a_ui8Alpha);
}

void CSpawnBinding::React(CNode& a_rNode, CKSpawnPoolParams& a_rReaction, const CKTimer& a_rTimer)
{
    const bool bNew = m_i32ReactionSlot == k_i32NoSlot;
    if (bNew)
        m_i32ReactionSlot = i32(a_rReaction.AllocSlot());
    const bool bMoves = a_rReaction.Has(CKSpawnPoolParams::k_Continuous) || (!bNew && CheckTouch(a_rReaction));
    if (bMoves && a_rReaction.IsRunning(u32(m_i32ReactionSlot)))
        UpdateReaction(a_rNode, a_rReaction, a_rTimer);
    else if (std::exchange(m_bDisplaced, false)) // another copy may have played the slot to its end
        Place(a_rNode, m_RestMatrix);
}

// Starts the reaction when somebody comes or moves in the box. Answers whether the node takes part in it.
bool CSpawnBinding::CheckTouch(CKSpawnPoolParams& a_rReaction)
{
    const bool bRunning = a_rReaction.IsRunning(u32(m_i32ReactionSlot));
    m_bReleased = m_bReleased && bRunning;
    if (!m_pToucher)
    {
        const auto& raTouchers = Pages().m_pGraphic->m_pRenderer->m_pSpawnManager->m_aTouchers;
        const auto found = std::ranges::find_if(raTouchers, [this](const auto& a_r) { return IsTouchedBy(a_r); });
        if (found == raTouchers.end())
            return m_bReleased;
        m_pToucher = &*found;
        if (bRunning)
            return m_bReleased;
        Push(a_rReaction);
    }
    else if (!IsTouchedBy(*m_pToucher))
    {
        m_pToucher = nullptr;
        m_bReleased = bRunning;
        return m_bReleased;
    }
    else if (!bRunning && m_pToucher->m_vPushDirection != CKVector3())
        Push(a_rReaction);
    return true;
}

bool CSpawnBinding::IsTouchedBy(const CSpawnToucher& a_rToucher) const
{
    return IsPointInBox(m_TouchBox, a_rToucher.m_pObject->GetWorldPosition());
}

void CSpawnBinding::Push(CKSpawnPoolParams& a_rReaction)
{
    m_vPushDirection = m_pToucher->m_vPushDirection;
    a_rReaction.StartReaction(m_i32ReactionSlot);
}

void CSpawnBinding::UpdateReaction(CNode& a_rNode, CKSpawnPoolParams& a_rReaction, const CKTimer& a_rTimer)
{
    CKVector3 vPush; // as the node sees it
    if (!a_rReaction.Has(CKSpawnPoolParams::k_Continuous))
    {
        CKMatrix inverse;
        InvertMatrix(inverse, m_RestMatrix);
        vPush = TransformVector(inverse, m_vPushDirection);
    }
    CKMatrix modelling;
    MultiplyMatrices(modelling, a_rReaction.GetReactionMatrix(u32(m_i32ReactionSlot), vPush, a_rTimer), m_RestMatrix);
    Place(a_rNode, modelling);
    m_bDisplaced = true;
}

// The scene's places have been computed for this picture already.
void CSpawnBinding::Place(CNode& a_rNode, const CKMatrix& a_rModelling)
{
    a_rNode.SetModellingMatrix(a_rModelling);
    a_rNode.UpdateWorldMatrices(true);
    m_WorldSphere = a_rNode.TransformSphere(m_LocalSphere);
}

void CSpawnBinding::DrawNode(CNode& a_rNode, const CRenderView& a_rView, const CKSphere* a_pWorldSphere)
{
    const bool bMoved = std::exchange(a_rNode.m_Frame.m_bObjectsDirty, false);
    for (CGeometry* pGeometry = a_rNode.m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
    {
        if (!pGeometry->m_pAtomic)
            continue;
        if (a_pWorldSphere)
            pGeometry->m_pAtomic->m_WorldSphere = *a_pWorldSphere;
        else if (bMoved)
            pGeometry->GetWorldBoundingSphere();
        pGeometry->QueueForRender(a_rView, CGeometry::k_fAnyDistance);
    }
}
