#include "render/CKBlenderController.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "render/CAnimatedNode.h"

#include <cmath>

static const CKClassDescriptor<CKBlenderController> s_Descriptor;

namespace
{
constexpr f32 k_fNothing = 0.01f; // a smaller share isn't worth computing
constexpr f32 k_fWhole = 0.99f;
constexpr u32 k_ui32MostLevels = 8;

// In a damaged file, blenders may mix themselves.
bool IsDeeperThan(const CAnimControllerBase* a_pController, u32 a_ui32Levels)
{
    const auto* pBlender = CastTo<CKBlenderController>(a_pController);
    return pBlender && (a_ui32Levels == 0 || IsDeeperThan(pBlender->m_pChildA, a_ui32Levels - 1) ||
                        IsDeeperThan(pBlender->m_pChildB, a_ui32Levels - 1));
}
} // namespace

void CKBlenderController::Unload()
{
    Super::Unload();
    m_pChildA = m_pChildB = nullptr;
    m_fBlend = 0.0f;
}

void CKBlenderController::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pChildA, m_pChildB, m_fBlend);
}

void CKBlenderController::CheckLinks()
{
    Super::CheckLinks();
    if (IsDeeperThan(this, k_ui32MostLevels))
        m_pChildA = m_pChildB = nullptr;
}

void CKBlenderController::RegisterForSave(CKLoadContext a_eSave)
{
    Super::RegisterForSave(a_eSave);
    for (CAnimControllerBase* pChild : {m_pChildA, m_pChildB})
        if (pChild)
            pChild->RegisterForSave(a_eSave);
}

void CKBlenderController::Reset()
{
    Super::Reset();
    for (CAnimControllerBase* pChild : {m_pChildA, m_pChildB})
        if (pChild)
            pChild->Reset();
}

// At either end of the blend only one child counts, unless the other one just lies over it.
bool CKBlenderController::Shows(u32 a_ui32Child) const
{
    const CAnimControllerBase* pChild = GetChild(a_ui32Child);
    const CAnimControllerBase* pOther = GetChild(1 - a_ui32Child);
    if (!pChild || !pChild->Has(k_Output))
        return false;
    const f32 share = a_ui32Child == 0 ? 1.0f - m_fBlend : m_fBlend;
    return share > k_fNothing || (!pChild->Has(k_Overlay) && pOther && pOther->Has(k_Overlay));
}

void CKBlenderController::UpdateFlags()
{
    bool output = Has(k_Held);
    bool full = output && m_aNodeMask == m_aEffectiveMask;
    for (CAnimControllerBase* pChild : {m_pChildA, m_pChildB})
        if (pChild)
            pChild->RefreshFlags();
    for (u32 i = 0; i < 2; ++i)
        if (Shows(i))
        {
            output = true;
            full = full || GetChild(i)->Has(k_FullOutput);
        }
    SetFlag(k_Output, output);
    SetFlag(k_FullOutput, full);
}

void CKBlenderController::UpdateTime()
{
    if (Has(k_Held))
        return MarkEvaluated();
    RefreshFlags();
    for (u32 i = 0; i < 2; ++i)
        if (Shows(i))
            GetChild(i)->UpdateTime();
}

CAnimPose CKBlenderController::PassOn(const CAnimPose& a_rPose)
{
    m_aEffectiveMask = a_rPose.m_aNodeMask;
    return {a_rPose.m_pInterpolator, a_rPose.m_aNodeMask, m_fWeight};
}

CAnimPose CKBlenderController::ComputePose()
{
    RefreshFlags();
    const CAnimPose a = Shows(0) ? m_pChildA->Evaluate() : CAnimPose();
    const CAnimPose b = Shows(1) ? m_pChildB->Evaluate() : CAnimPose();
    const bool overlayA = m_pChildA && m_pChildA->Has(k_Overlay);
    const bool overlayB = m_pChildB && m_pChildB->Has(k_Overlay);
    m_fWeight = overlayA == overlayB ? std::lerp(a.m_fWeight, b.m_fWeight, m_fBlend) : (overlayA ? b : a).m_fWeight;
    const f32 blend = (1.0f - a.m_fWeight) * (1.0f - m_fBlend) + b.m_fWeight * m_fBlend;

    if (!a.m_pInterpolator)
        return PassOn(b);
    if (!b.m_pInterpolator)
        return PassOn(a);
    if (m_pOwner && a.m_aNodeMask == m_pOwner->m_FullNodeMask && b.m_aNodeMask == m_pOwner->m_FullNodeMask)
    {
        if (blend > k_fWhole)
        {
            ForgetEvaluation(*m_pChildA);
            return PassOn(b);
        }
        if (blend < k_fNothing)
        {
            ForgetEvaluation(*m_pChildB);
            return PassOn(a);
        }
    }

    gfx::Interpolator* pInterpolator = GetInterpolator();
    if (!pInterpolator)
        return PassOn(blend < 0.5f ? a : b);
    m_aEffectiveMask = a.m_aNodeMask | b.m_aNodeMask;
    m_aEffectiveMask.ForEach(
        [&](u32 a_ui32Node)
        {
            gfx::KeyFrame* pOut = pInterpolator->FindNode(a_ui32Node);
            const gfx::KeyFrame* pA = a.FindNode(a_ui32Node);
            const gfx::KeyFrame* pB = b.FindNode(a_ui32Node);
            if (!pOut || !(pA || pB))
                return;
            if (!pB || (pA && blend < k_fNothing))
                *pOut = *pA;
            else if (!pA || blend > k_fWhole)
                *pOut = *pB;
            else
                *pOut = gfx::BlendKeyFrames(*pA, *pB, blend);
        });
    MarkEvaluated();
    return {pInterpolator, m_aEffectiveMask, m_fWeight};
}

const CKSphere* CKBlenderController::GetBoundingSphere()
{
    RefreshFlags();
    if (Has(k_Held))
        return &m_vSphere;
    const CKSphere* pA = Shows(0) ? m_pChildA->GetBoundingSphere() : nullptr;
    const CKSphere* pB = Shows(1) ? m_pChildB->GetBoundingSphere() : nullptr;
    if (!pA && !pB)
        return nullptr;
    m_vSphere = pA && pB ? EncloseSpheres(*pA, *pB) : *(pA ? pA : pB);
    return &m_vSphere;
}

CAnimControllerBase* CKBlenderController::GetActiveController()
{
    if (CAnimControllerBase* pSelf = Super::GetActiveController())
        return pSelf;
    for (CAnimControllerBase* pChild : {m_pChildA, m_pChildB})
        if (CAnimControllerBase* pActive = pChild ? pChild->GetActiveController() : nullptr)
            return pActive;
    return nullptr;
}
