#include "audio/CKSoundList.h"
#include "camera/CKSrvCamera.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/push/CKHkPushStack.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "world/CCollisionMeshBase.h"

// A block that is somebody has clips of its own: it rests, notices heroes, is stood on.

void CKHkPushStack::FadeToClip(u32 a_ui32Clip, bool a_bAnywhere)
{
    constexpr f32 k_fFade = 0.2f;
    const gfx::Clip* pClip = m_pAnimationSet ? m_pAnimationSet->GetEntry(a_ui32Clip) : nullptr;
    m_AnimBlend.CrossFadeTo(pClip, CAnimBlendDriver::k_FromFrozenPose, k_fFade,
                            a_bAnywhere && pClip ? RandFraction() * pClip->m_fDuration : 0.0f);
}

bool CKHkPushStack::PlaysClip(u32 a_ui32Clip) const
{
    const CKAnmKeyFrameController* pPlayer = m_AnimBlend.GetActiveController();
    return pPlayer && m_pAnimationSet && pPlayer->m_pAnimation &&
           pPlayer->m_pAnimation == m_pAnimationSet->GetEntry(a_ui32Clip);
}

bool CKHkPushStack::IsAnimationBusy() const
{
    return m_AnimBlend.GetActiveController() && !PlaysClip(k_ui32RestClip);
}

void CKHkPushStack::UpdateOwnAnimation(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8State)
{
    if (!m_pAnimationSet)
        return;
    CKAnmKeyFrameController* pPlayer = m_AnimBlend.GetActiveController();
    if (a_ePhase == CKStatePhase::Update && a_pTimer && pPlayer &&
        (a_ui8State == k_Slide || IsAnimationBusy() ||
         LengthSquaredVector3(Pages().m_pSrvCamera->m_vEye - GetFoot()) <= m_fAnimationRangeSq))
        pPlayer->m_fTime += a_pTimer->FrameTime() * (a_ui8State == k_Slide ? m_fRigAnimSpeed : 1.0f);
    if (a_ui8State == k_Idle)
        AnimateIdle(a_pTimer, a_ePhase);
    else if (a_ui8State == k_Ready)
        AnimateReady(a_ePhase);
    else if (a_ePhase == CKStatePhase::Enter && (a_ui8State == k_Carried || a_ui8State == k_Wobble))
        FadeToClip(a_ui8State == k_Carried ? k_ui32NoticeClip : k_ui32StoodOnClip, false);
}

void CKHkPushStack::AnimateIdle(const CKTimer* a_pTimer, CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_bStoodOn = false;
        FadeToClip(k_ui32RestClip, true);
    }
    if (a_ePhase != CKStatePhase::Update || !a_pTimer)
        return;
    const f32 distanceSq = GetNearestHeroDistanceSq(a_pTimer->FrameTime(), k_ui32NoticeClip);
    if (PlaysClip(k_ui32StoodOnClip))
        return;
    const bool bNear = distanceSq >= 0.0f && distanceSq <= m_fIdleVariantRangeSq;
    const u32 clip = bNear && !m_pAbove ? k_ui32NoticeClip : k_ui32RestClip;
    if (!PlaysClip(clip))
        FadeToClip(clip, true);
}

void CKHkPushStack::AnimateReady(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
        FadeToClip(k_ui32RestClip, true);
}

f32 CKHkPushStack::GetNearestHeroDistanceSq(f32 a_fSeconds, u32 a_ui32NextClip)
{
    const CKAnmKeyFrameController* pPlayer = m_AnimBlend.GetActiveController();
    if (PlaysClip(k_ui32StoodOnClip) && pPlayer->IsEnding(a_fSeconds))
        FadeToClip(a_ui32NextClip, true);
    f32 nearest = -1.0f;
    bool bStoodOn = false;
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    for (const CKHeroAccess* pHero : pTeam ? pTeam->GetControlledHeroes() : std::span<CKHeroAccess* const>())
    {
        const f32 distanceSq = LengthSquaredVector3(pHero->GetPosition() - GetFoot());
        nearest = nearest < 0.0f ? distanceSq : std::min(nearest, distanceSq);
        bStoodOn = bStoodOn || (m_pCollisionMesh && pHero->GetStandingObject() == m_pCollisionMesh);
    }
    if (bStoodOn && ReactsToStepOn() && !PlaysClip(k_ui32StoodOnClip))
    {
        PlayStepOnSound();
        FadeToClip(k_ui32StoodOnClip, false);
    }
    m_bStoodOn = bStoodOn;
    return nearest;
}

void CKHkPushStack::PlayStepOnSound()
{
    PlayListSound(m_pSounds, k_ThudSound);
}
