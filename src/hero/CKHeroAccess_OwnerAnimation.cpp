#include "hero/CKHkHeroBase.h"
#include "render/CKAnmKeyFrameController.h"

// An owner plays his own clips on a hero.

// Null unless his owner animates him; then the clip is the owner's in this frame.
static CAnimBlendDriver* TakeDriver(CKHkHeroBase& a_rHero)
{
    if (!a_rHero.m_Flags.Has(HeroMode::OwnerAnimates))
        return nullptr;
    a_rHero.m_Flags.Set(HeroSystem::OwnerClip);
    return a_rHero.GetNodeTransform();
}

static const CKAnmKeyFrameController* FindPlayer(const CKHkHeroBase& a_rHero)
{
    return a_rHero.m_aAnimChannels.empty() ? nullptr : a_rHero.m_aAnimChannels.front().m_Driver.GetActiveController();
}

void CKHeroAccess::SetOwnerAnimationNow(const gfx::Clip* a_pClip, f32 a_fStartTime)
{
    if (CAnimBlendDriver* pDriver = TakeDriver(Self()))
        pDriver->SetAnimationNow(a_pClip, a_fStartTime);
}

u32 CKHeroAccess::PlayOwnerAnimation(const gfx::Clip* a_pClip, u32 a_ui32Mode, f32 a_fFadeTime, f32 a_fStartTime)
{
    CAnimBlendDriver* pDriver = TakeDriver(Self());
    return pDriver ? pDriver->CrossFadeTo(a_pClip, a_ui32Mode, a_fFadeTime, a_fStartTime) : CAnimBlendDriver::k_NoFade;
}

void CKHeroAccess::SetOwnerBlendedAnimations(const gfx::Clip* a_pClipA, const gfx::Clip* a_pClipB, f32 a_fTimeA,
                                             f32 a_fTimeB, f32 a_fWeight)
{
    if (CAnimBlendDriver* pDriver = TakeDriver(Self()))
        pDriver->SetBoth(a_pClipA, a_pClipB, a_fTimeA, a_fTimeB, a_fWeight);
}

void CKHeroAccess::SetOwnerAnimationTime(f32 a_fTime)
{
    const CAnimBlendDriver* pDriver = TakeDriver(Self());
    if (CKAnmKeyFrameController* pPlayer = pDriver ? pDriver->GetActiveController() : nullptr)
        pPlayer->m_fTime = a_fTime;
}

void CKHeroAccess::AdvanceOwnerAnimationTime(f32 a_fStep)
{
    if (const CKAnmKeyFrameController* pPlayer = FindPlayer(Self()))
        SetOwnerAnimationTime(pPlayer->m_fTime + a_fStep);
}

bool CKHeroAccess::IsAnimationEnding(f32 a_fWithin) const
{
    return Self().m_aAnimChannels.empty() || Self().m_aAnimChannels.front().IsEnding(a_fWithin);
}

f32 CKHeroAccess::GetAnimationLocalTime() const
{
    return Self().m_aAnimChannels.empty() ? 0.0f : Self().m_aAnimChannels.front().GetTime();
}

f32 CKHeroAccess::GetAnimationDuration() const
{
    return Self().m_aAnimChannels.empty() ? 0.0f : Self().m_aAnimChannels.front().GetDuration();
}

const gfx::Clip* CKHeroAccess::GetAnimation() const
{
    const CKAnmKeyFrameController* pPlayer = FindPlayer(Self());
    return pPlayer ? pPlayer->m_pAnimation : nullptr;
}

const gfx::Clip* CKHeroAccess::GetEvaluatedAnimation() const
{
    const CKAnmKeyFrameController* pPlayer = FindPlayer(Self());
    return pPlayer ? pPlayer->m_pCurrentAnimation : nullptr;
}

void CKHeroAccess::CutNextClip()
{
    Self().m_Flags.Set(HeroAction::CutsClips);
}
