#include "render/CAnimBlendDriver.h"

#include "core/CKBodyIo.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"

#include <algorithm>

void CAnimBlendDriverBase::Init(CKBlenderController* a_pBlender)
{
    *this = {};
    m_pBlender = a_pBlender;
    if (m_pBlender)
        m_pBlender->m_fBlend = 0.0f;
}

void CAnimBlendDriverBase::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pBlender);
    if (a_rIo.IsReading())
        Init(m_pBlender);
}

CKAnmKeyFrameController* CAnimBlendDriverBase::GetController(u32 a_ui32Index) const
{
    return m_pBlender ? CastTo<CKAnmKeyFrameController>(m_pBlender->GetChild(a_ui32Index)) : nullptr;
}

u32 CAnimBlendDriverBase::CrossFadeTo(const gfx::Clip* a_pAnimation, u32 a_ui32Mode, f32 a_fDuration, f32 a_fStartTime)
{
    const u32 ui32Mode = StartFade(a_ui32Mode, a_fDuration);
    if (CKAnmKeyFrameController* pTarget = GetActiveController())
        pTarget->SetAnimation(a_pAnimation, a_fStartTime);
    return ui32Mode;
}

u32 CAnimBlendDriverBase::StartFade(u32 a_ui32Mode, f32 a_fDuration)
{
    constexpr f32 k_fEnd = 0.01f;
    if (!m_pBlender)
        return k_NoFade;
    const bool mixed = m_pBlender->m_fBlend > k_fEnd && m_pBlender->m_fBlend < 1.0f - k_fEnd;
    u32 ui32Mode = mixed ? u32(k_FromFrozenPose) : a_ui32Mode;
    const bool startedNow = m_ui32Mode != k_NoFade && m_fDuration != 0.0f && m_fRemaining == m_fDuration;
    if (!startedNow)
    {
        CAnimControllerBase* pOld = m_pBlender->GetChild(m_ui32Target);
        if (ui32Mode != k_FromRunningClip && !(pOld && pOld->CapturePose(m_pBlender)))
            ui32Mode = k_NoFade;
        m_ui32Target = 1 - m_ui32Target;
    }
    m_ui32Mode = ui32Mode;
    m_fDuration = m_fRemaining = a_fDuration;
    if (ui32Mode == k_NoFade)
        StopFade();
    return ui32Mode;
}

bool CAnimBlendDriverBase::Update(f32 a_fFrameTime)
{
    if (m_ui32Mode == k_NoFade || !m_pBlender)
        return false;
    if (m_fRemaining > 0.0f)
    {
        m_fRemaining = std::max(0.0f, m_fRemaining - a_fFrameTime);
        const f32 left = m_fRemaining / m_fDuration;
        m_pBlender->m_fBlend = m_ui32Target == 0 ? left : 1.0f - left;
        return true;
    }
    StopFade();
    if (CAnimControllerBase* pOld = m_pBlender->GetChild(1 - m_ui32Target))
        pOld->SetFlag(CAnimControllerBase::k_Held, false);
    return false;
}

void CAnimBlendDriverBase::StopFade()
{
    SetActiveIndex(m_ui32Target);
}

void CAnimBlendDriverBase::SetAnimationNow(const gfx::Clip* a_pAnimation, f32 a_fStartTime)
{
    StopFade();
    if (CKAnmKeyFrameController* pTarget = GetActiveController())
        pTarget->SetAnimation(a_pAnimation, a_fStartTime);
}

void CAnimBlendDriverBase::SetActiveIndex(u32 a_ui32Index)
{
    m_ui32Target = a_ui32Index;
    m_ui32Mode = k_NoFade;
    if (m_pBlender)
        m_pBlender->m_fBlend = f32(a_ui32Index);
}

void CAnimBlendDriverBase::SetBoth(const gfx::Clip* a_pAnimationA, const gfx::Clip* a_pAnimationB, f32 a_fTimeA,
                                   f32 a_fTimeB, f32 a_fWeight)
{
    if (CKAnmKeyFrameController* pA = GetController(0))
        pA->SetAnimation(a_pAnimationA, a_fTimeA);
    if (CKAnmKeyFrameController* pB = GetController(1))
        pB->SetAnimation(a_pAnimationB, a_fTimeB);
    SetWeight(a_fWeight);
}

void CAnimBlendDriverBase::SetWeight(f32 a_fWeight)
{
    SetActiveIndex(0);
    if (m_pBlender)
        m_pBlender->m_fBlend = a_fWeight;
}

bool CAnimBlendDriver::Update(f32 a_fFrameTime)
{
    if (!CAnimBlendDriverBase::Update(a_fFrameTime))
        return false;
    CKAnmKeyFrameController* pOld = GetController(1 - m_ui32Target);
    if (m_ui32Mode == k_FromRunningClip && pOld)
        pOld->m_fTime += a_fFrameTime;
    return true;
}
