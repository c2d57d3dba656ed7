#include "render/CAnimControllerBase.h"

#include "core/CKClass.h"
#include "core/CKLinks.h"
#include "engine/CKSavingManager.h"
#include "render/CAnimatedNode.h"
#include "render/CKGraphic.h"

void CAnimControllerBase::Unload()
{
    m_pInterpolator.reset();
    m_pNext = nullptr;
}

void CAnimControllerBase::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui32Flags, m_pOwner, m_pNext, m_aNodeMask, m_ui8FirstNode, m_ui8NodeCount);
}

void CAnimControllerBase::CheckLinks()
{
    CutRing(this, &CAnimControllerBase::m_pNext);
}

void CAnimControllerBase::AfterLoad(CKLoadContext a_eContext)
{
    if (!Has(k_SkeletonPose))
        m_pInterpolator = std::make_unique<gfx::Interpolator>(m_ui8NodeCount, m_ui8FirstNode);
    m_ui16EvalStamp = m_ui16FlagStamp = 0; // it has no pose yet that a fade could start from
    SetFlag(k_Held, false);
}

void CAnimControllerBase::RegisterForSave(CKLoadContext a_eSave)
{
    Pages().m_pSavingManager->AddObject(this);
}

gfx::Interpolator* CAnimControllerBase::GetInterpolator() const
{
    if (!Has(k_SkeletonPose))
        return m_pInterpolator.get();
    return m_pOwner && m_pOwner->m_pHierarchy ? &m_pOwner->m_pHierarchy->m_Own : nullptr;
}

bool CAnimControllerBase::IsEvaluated() const
{
    return m_ui16EvalStamp == CKGraphic::GetFrameStamp();
}

void CAnimControllerBase::MarkEvaluated()
{
    m_ui16EvalStamp = CKGraphic::GetFrameStamp();
}

CAnimPose CAnimControllerBase::Evaluate()
{
    if (Has(k_Held))
    {
        m_fWeight = 1.0f;
        MarkEvaluated();
    }
    return IsEvaluated() ? CAnimPose{GetInterpolator(), m_aEffectiveMask, m_fWeight} : ComputePose();
}

void CAnimControllerBase::RefreshFlags()
{
    if (m_ui16FlagStamp == CKGraphic::GetFrameStamp())
        return;
    m_ui16FlagStamp = CKGraphic::GetFrameStamp();
    UpdateFlags();
}

bool CAnimControllerBase::CapturePose(CAnimControllerBase* a_pChain)
{
    constexpr f32 k_fWhole = 0.99f;
    CAnimControllerBase* pSource = nullptr;
    for (; a_pChain && !pSource; a_pChain = a_pChain->m_pNext)
        if (a_pChain->m_fWeight >= k_fWhole)
            pSource = a_pChain->GetActiveController();
    gfx::Interpolator* pOwn = GetInterpolator();
    gfx::Interpolator* pShown = pSource ? pSource->GetInterpolator() : nullptr;
    if (!pOwn || !pShown)
        return false;

    m_aEffectiveMask = pSource->m_aEffectiveMask & m_aNodeMask;
    m_aEffectiveMask.ForEach(
        [&](u32 a_ui32Node)
        {
            gfx::KeyFrame* pTo = pOwn->FindNode(a_ui32Node);
            const gfx::KeyFrame* pFrom = pShown->FindNode(a_ui32Node);
            if (pTo && pFrom)
                *pTo = *pFrom;
        });
    m_vSphere = pSource->m_vSphere;
    MarkEvaluated();
    SetFlag(k_Held, true);
    return true;
}

void CAnimControllerBase::Reset()
{
    if (gfx::Interpolator* pInterpolator = GetInterpolator())
        pInterpolator->SetClip(nullptr);
}
