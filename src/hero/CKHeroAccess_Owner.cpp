#include "hero/CKHkHeroBase.h"

// Somebody takes a hero over. Who hasn't got him, or not that side of him, asks for nothing.

bool CKHeroAccess::AttachToOwner(CKBaseObject& a_rOwner, u8 a_ui8Mode)
{
    CKHkHeroBase& rHero = Self();
    if (!CanAttachTo(a_rOwner, a_ui8Mode))
        return false;
    rHero.AskOwnerToRelease();
    DetachFromOwner(); // of one who hasn't heard
    rHero.EndAction(); // while he is nobody's: what ends later would undo what his owner does
    rHero.m_pHeroOwner = &a_rOwner;
    rHero.m_ui8OwnerMode = a_ui8Mode;
    rHero.m_Flags.Set(HeroMode::Attached);
    rHero.m_Flags.Clear(HeroBehaviour::Lost);
    rHero.OnAttached();
    return true;
}

void CKHeroAccess::DetachFromOwner()
{
    CKHkHeroBase& rHero = Self();
    if (!rHero.m_Flags.Has(HeroMode::Attached))
        return;
    SetAnimationOwnerDriven(false);
    SetPlacementOwnerDriven(false);
    SetMovementOwnerDriven(false);
    SetOwnerActionsAllowed(false);
    rHero.m_Flags.Clear(HeroBehaviour::TurningLocked, HeroBehaviour::JumpsLocked, HeroBehaviour::ShadowHidden,
                        HeroBehaviour::OwnerDirectMove, HeroBehaviour::ContactsOff, HeroBehaviour::OwnerSkipsWalls,
                        HeroBehaviour::ToldToHold, HeroMode::BeganSuspended, HeroMode::OwnerPathMove,
                        HeroSystem::SparedByKillingGround, HeroSystem::SparedBySwallowingGround,
                        HeroSystem::KeepsOwnerWhenHurt, HeroAction::VolumesYield);
    SetCollisionVolumesRemoved(false);
    rHero.m_fCollisionRadiusNow = rHero.m_Tuning.m_fCollisionRadius;
    SetInvulnerable(*rHero.m_pHeroOwner, false);
    SetModelHidden(*rHero.m_pHeroOwner, false);
    rHero.OnDetached();
    rHero.m_pHeroOwner = nullptr;
    rHero.m_ui8OwnerMode = 0;
    rHero.m_Flags.Clear(HeroMode::Attached);
}

CKBaseObject* CKHeroAccess::GetOwner() const
{
    return Self().m_pHeroOwner;
}

// --- The sides of him

template <class Flag>
static void SetWhileOwned(CKHkHeroBase& a_rHero, Flag a_eFlag, bool a_bOn)
{
    if (a_rHero.m_Flags.Has(HeroMode::Attached))
        a_rHero.m_Flags.Set(a_eFlag, a_bOn);
}

void CKHeroAccess::SetMovementOwnerDriven(bool a_bOn)
{
    CKHkHeroBase& rHero = Self();
    if (!rHero.m_Flags.Has(HeroMode::Attached) || a_bOn == IsMovementOwnerDriven())
        return;
    if (a_bOn)
        rHero.StopOwnMoves();
    else
        rHero.m_Flags.Clear(HeroBehaviour::ToldToHold, HeroBehaviour::NoCollision);
    rHero.m_Flags.Set(HeroMode::OwnerMoves, a_bOn);
}

bool CKHeroAccess::IsMovementOwnerDriven() const
{
    return Self().m_Flags.Has(HeroMode::OwnerMoves);
}

void CKHeroAccess::SetPlacementOwnerDriven(bool a_bOn, const CKVector3* a_pPosition, const CKVector3* a_pDirection)
{
    CKHkHeroBase& rHero = Self();
    if (!rHero.m_Flags.Has(HeroMode::Attached))
        return;
    const bool bWasOn = rHero.m_Flags.Has(HeroMode::OwnerPlaces);
    if (a_bOn)
    {
        rHero.TellCameraAirborne(false);
        if (!bWasOn)
        {
            rHero.m_vNodeOffset = {};
            rHero.m_Flags.Clear(HeroMode::NodeOffset);
        }
    }
    else if (bWasOn)
        rHero.PlaceAtAnchor(a_pPosition, a_pDirection);
    rHero.m_Flags.Set(HeroMode::OwnerPlaces, a_bOn);
}

void CKHeroAccess::SetAnimationOwnerDriven(bool a_bOn)
{
    SetWhileOwned(Self(), HeroMode::OwnerAnimates, a_bOn);
}

bool CKHeroAccess::IsAnimationOwnerDriven() const
{
    return Self().m_Flags.Has(HeroMode::OwnerAnimates);
}

void CKHeroAccess::SetOwnerActionsAllowed(bool a_bAllowed)
{
    SetWhileOwned(Self(), HeroAction::OwnerAllowsActions, a_bAllowed);
}

void CKHeroAccess::SetTurningLocked(bool a_bLocked)
{
    SetWhileOwned(Self(), HeroBehaviour::TurningLocked, a_bLocked);
}

bool CKHeroAccess::IsTurningLocked() const
{
    return Self().m_Flags.Has(HeroBehaviour::TurningLocked);
}

void CKHeroAccess::SetJumpsLocked(bool a_bLocked)
{
    Self().m_Flags.Set(HeroBehaviour::JumpsLocked, a_bLocked);
}

bool CKHeroAccess::AreJumpsLocked() const
{
    return Self().m_Flags.Has(HeroBehaviour::JumpsLocked);
}

void CKHeroAccess::SetContactStepDisabled(bool a_bDisabled)
{
    SetWhileOwned(Self(), HeroBehaviour::ContactsOff, a_bDisabled);
}

void CKHeroAccess::SetStandsFirm(bool a_bFirm)
{
    SetWhileOwned(Self(), HeroAction::VolumesYield, a_bFirm);
}

void CKHeroAccess::SetWallsIgnored(bool a_bIgnored)
{
    SetWhileOwned(Self(), HeroBehaviour::OwnerSkipsWalls, a_bIgnored);
}

void CKHeroAccess::SetCollisionVolumesRemoved(bool a_bRemoved)
{
    CKHkHeroBase& rHero = Self();
    if (!rHero.m_Flags.Has(HeroMode::Attached))
        return;
    rHero.m_Flags.Set(HeroSystem::VolumesRemoved, a_bRemoved);
    rHero.SetVolumesOn(!a_bRemoved);
}

void CKHeroAccess::SetSparedByKillingGround(bool a_bSpared)
{
    SetWhileOwned(Self(), HeroSystem::SparedByKillingGround, a_bSpared);
}

void CKHeroAccess::SetSparedBySwallowingGround(bool a_bSpared)
{
    SetWhileOwned(Self(), HeroSystem::SparedBySwallowingGround, a_bSpared);
}

void CKHeroAccess::SetShadowHidden(bool a_bHidden)
{
    SetWhileOwned(Self(), HeroBehaviour::ShadowHidden, a_bHidden);
}

void CKHeroAccess::SetInAirOwnerDriven(bool a_bInAir)
{
    if (Self().m_Flags.Has(HeroMode::OwnerPlaces))
        Self().SetAirborne(a_bInAir);
}
