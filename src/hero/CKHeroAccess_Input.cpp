#include "hero/CKHkHeroBase.h"

// What a hero's player does, for whoever drives the hero meanwhile: he may ask before the hero has looked.

static const CKHkHeroBase* FindPlayersHero(CKHeroAccess& a_rHero)
{
    if (!a_rHero.IsControlled())
        return nullptr;
    if (a_rHero.IsMovementOwnerDriven())
        a_rHero.Self().ReadHeroInput();
    return &a_rHero.Self();
}

CKVector3 CKHeroAccess::GetInputDirection()
{
    const CKHkHeroBase* pHero = FindPlayersHero(*this);
    return pHero ? pHero->m_vInputDirection : CKVector3();
}

i16 CKHeroAccess::GetInputStickX()
{
    const CKHkHeroBase* pHero = FindPlayersHero(*this);
    return pHero ? pHero->m_i16StickX : i16{0};
}

i16 CKHeroAccess::GetInputStickY()
{
    const CKHkHeroBase* pHero = FindPlayersHero(*this);
    return pHero ? pHero->m_i16StickY : i16{0};
}

u8 CKHeroAccess::GetInputStickAmount()
{
    const CKHkHeroBase* pHero = FindPlayersHero(*this);
    return pHero ? pHero->m_ui8StickAmount : u8{0};
}

u8 CKHeroAccess::GetInputSpeedLevel()
{
    const CKHkHeroBase* pHero = FindPlayersHero(*this);
    return pHero ? pHero->m_ui8InputSpeedLevel : u8{0};
}

bool CKHeroAccess::IsJumpPressed()
{
    const CKHkHeroBase* pHero = FindPlayersHero(*this);
    return pHero && pHero->m_Flags.Has(HeroMode::JumpPressed);
}

bool CKHeroAccess::IsHitPressed()
{
    const CKHkHeroBase* pHero = FindPlayersHero(*this);
    return pHero && pHero->m_Flags.Has(HeroMode::HitPressed);
}

bool CKHeroAccess::IsGrabPressed()
{
    const CKHkHeroBase* pHero = FindPlayersHero(*this);
    return pHero && pHero->m_Flags.Has(HeroAction::GrabPressed);
}

f32 CKHeroAccess::GetHitHeldTime()
{
    const CKHkHeroBase* pHero = FindPlayersHero(*this);
    return pHero ? pHero->m_fHitHeldTime : 0.0f;
}

void CKHeroAccess::ConsumeHit()
{
    if (GetOwner())
        Self().m_Flags.Clear(HeroMode::HitPressed);
}

void CKHeroAccess::SetHitBlocked(bool a_bBlocked)
{
    Self().m_Flags.Set(HeroSystem::HitBlocked, a_bBlocked);
}
