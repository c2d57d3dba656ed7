#include "hero/CKHeroAccess.h"

#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHkQ4Hero.h"
#include "render/CNode.h"
#include "world/CKMarkerBeacon.h"

CKHkHeroBase& CKHeroAccess::Self()
{
    return static_cast<CKHkHeroBase&>(*this);
}

const CKHkHeroBase& CKHeroAccess::Self() const
{
    return static_cast<const CKHkHeroBase&>(*this);
}

// --- Who he is

u8 CKHeroAccess::GetHeroIndex() const
{
    return Self().m_ui8HeroIndex;
}

bool CKHeroAccess::IsControlled() const
{
    return Self().m_ui8ControlledIndex == Self().m_ui8HeroIndex;
}

u8 CKHeroAccess::GetControllingPlayer() const
{
    return IsControlled() ? Self().m_ui8PlayerSlot : k_ui8NoPlayer;
}

bool CKHeroAccess::CanBecomeControlled() const
{
    return !IsControlled() && Self().CanBecomeControlledImpl();
}

bool CKHeroAccess::IsSuspended() const
{
    return !Self().m_Suspenders.IsEmpty();
}

void CKHeroAccess::SetSuspended(CKBaseObject& a_rWho, bool a_bSuspended)
{
    Self().m_Suspenders.Set(a_rWho, a_bSuspended);
    Self().SetShadowRegistered(!IsSuspended());
}

bool CKHeroAccess::IsInvulnerable() const
{
    return !Self().m_Protectors.IsEmpty();
}

void CKHeroAccess::SetInvulnerable(CKBaseObject& a_rWho, bool a_bInvulnerable)
{
    Self().m_Protectors.Set(a_rWho, a_bInvulnerable);
}

// --- Where he is

CKVector3 CKHeroAccess::GetPosition() const
{
    return IsHeld() && m_pNode ? m_pNode->GetWorldPosition() : Self().m_vPosition;
}

CKVector3 CKHeroAccess::GetGroundPosition() const
{
    return IsHeld() && m_pNode ? m_pNode->GetWorldPosition() : Self().m_vGroundPosition;
}

CKVector3 CKHeroAccess::GetDirection() const
{
    return Self().m_vDirection;
}

CKVector3 CKHeroAccess::GetWantedDirection() const
{
    return Self().m_vWantedDirection;
}

f32 CKHeroAccess::GetSpeed() const
{
    return Self().m_fSpeed;
}

f32 CKHeroAccess::GetVerticalSpeed() const
{
    return Self().m_fVerticalSpeed;
}

u8 CKHeroAccess::GetSpeedLevel() const
{
    return Self().m_ui8SpeedLevel;
}

f32 CKHeroAccess::GetSpeedRowValue(u32 a_ui32Row) const
{
    return a_ui32Row < Self().m_aSpeedRows.size() ? Self().m_aSpeedRows[a_ui32Row].m_afSpeeds.front() : 0.0f;
}

f32 CKHeroAccess::GetHeight() const
{
    return Self().m_fHeight;
}

f32 CKHeroAccess::GetStandingHeight() const
{
    return Self().m_Tuning.m_fStandingHeight;
}

f32 CKHeroAccess::GetStepHeight() const
{
    return Self().m_Tuning.m_fSwimDepth;
}

f32 CKHeroAccess::GetCollisionRadius() const
{
    return Self().m_Tuning.m_fCollisionRadius;
}

CSGHotSpot* CKHeroAccess::GetAnchor(u32 a_ui32Index) const
{
    return a_ui32Index < Self().m_apAnchors.size() ? Self().m_apAnchors[a_ui32Index] : nullptr;
}

void CKHeroAccess::PlaceAt(const CKVector3& a_vPosition, const CKVector3& a_vDirection)
{
    Self().PlaceOnGround(a_vPosition, a_vDirection);
    Self().m_vWantedDirection = a_vDirection; // or he would turn back
}

// --- What he stands on, and what he touches

bool CKHeroAccess::IsInAir() const
{
    return Self().m_Flags.Has(HeroState::InAir);
}

bool CKHeroAccess::IsSwimming() const
{
    return Self().m_Flags.Has(HeroBehaviour::Swimming);
}

bool CKHeroAccess::IsInWater() const
{
    return Self().m_Flags.Has(HeroMode::InWater);
}

bool CKHeroAccess::IsClimbing() const
{
    return Self().m_Flags.Has(HeroBehaviour::Hanging);
}

bool CKHeroAccess::HasJustJumped() const
{
    return Self().m_Flags.Has(HeroState::JumpStarted);
}

CCollisionMeshBase* CKHeroAccess::GetGroundObject() const
{
    return Self().m_GroundHit.m_pMesh;
}

CCollisionMeshBase* CKHeroAccess::GetStandingObject() const
{
    return IsInAir() || IsSwimming() ? nullptr : GetGroundObject();
}

CCollisionMeshBase* CKHeroAccess::GetHangingObject() const
{
    return IsClimbing() ? Self().m_LedgeHit.m_pMesh : nullptr;
}

bool CKHeroAccess::TouchesEnemy() const
{
    return Self().m_Flags.Has(HeroState::TouchesEnemy);
}

bool CKHeroAccess::TouchesHero() const
{
    return Self().m_Flags.Has(HeroState::TouchesHero);
}

CKBaseObject* CKHeroAccess::GetTouchedObject() const
{
    return Self().m_pContactObject;
}

const CKCollisionFilter& CKHeroAccess::GetCollisionShape() const
{
    return Self().m_GroundFilter;
}

const CKPFPassability& CKHeroAccess::GetPathAgent() const
{
    return Self().m_PathAgent;
}

const CKPFPosition& CKHeroAccess::GetPathCell() const
{
    return Self().m_PathFinding.m_Position;
}

// --- Followers

void CKHeroAccess::SendTo(CKMarkerBeacon& a_rPlace, Errand a_eErrand)
{
    constexpr u16 k_aui16Orders[] = {CKHkHeroBase::k_MsgMoveTo, CKHkHeroBase::k_MsgOrderToPlace,
                                     CKHkHeroBase::k_MsgOrderToHero};
    SendMessage(Self(), k_aui16Orders[static_cast<std::size_t>(a_eErrand)], &a_rPlace);
}

bool CKHeroAccess::IsFollowerFree() const
{
    const CKHeroFlags& rFlags = Self().m_Flags;
    return !IsControlled() && !IsFollowerHolding() && !IsSuspended() &&
           !rFlags.HasAny(HeroBehaviour::OrderedMove, HeroBehaviour::OrderedToHero, HeroSystem::OrderedToPlace);
}

bool CKHeroAccess::IsFollowerHolding() const
{
    return Self().m_Flags.Has(HeroBehaviour::ToldToHold) && !(Self().m_ui32MoveStatus & CKPathFindingCpnt::k_Crossing);
}

void CKHeroAccess::SetFollowerHold(bool a_bHold)
{
    if (IsControlled())
        return;
    Self().m_Flags.Clear(HeroBehaviour::OrderedMove, HeroBehaviour::OrderedToHero, HeroSystem::OrderedToPlace);
    Self().m_Flags.Set(HeroBehaviour::ToldToHold, a_bHold);
}

void CKHeroAccess::KeepFollowing()
{
    Self().m_Flags.Set(HeroAction::KeepsFollowing);
}

// --- Fights

HeroAct CKHeroAccess::GetAct() const
{
    return Self().m_eAct;
}

bool CKHeroAccess::IsAttacking() const
{
    switch (GetAct())
    {
    case HeroAct::Combo:
    case HeroAct::Dive:
    case HeroAct::Beat:
    case HeroAct::Throw:
        return true;
    default:
        return GetAct() >= HeroAct::AirSlam && GetAct() <= HeroAct::SweepRightFinish;
    }
}

bool CKHeroAccess::IsActionAnimationDone() const
{
    return GetAct() != HeroAct::Combo || IsAnimationEnding(CKHkHeroBase::GetFrameTime());
}

bool CKHeroAccess::IsDiving() const
{
    return Self().m_Flags.Has(HeroAction::Dives);
}

bool CKHeroAccess::HasDiveLanded() const
{
    return Self().m_Flags.Has(HeroAction::DiveLanded);
}

void CKHeroAccess::QueueHit(CKBaseObject* a_pAttacker, const CKVector3* a_pPoint)
{
    if (!a_pAttacker)
        return;
    Self().m_pHitAttacker = a_pAttacker;
    Self().m_vHitPoint = a_pPoint ? *a_pPoint : CKVector3();
    Self().m_Flags.Set(HeroBehaviour::HitQueued);
}

void CKHeroAccess::SetActionsDisabled(bool a_bDisabled)
{
    Self().m_Flags.Set(HeroAux::ActionsDisabled, a_bDisabled);
}

CKBaseObject* CKHeroAccess::GetStrikeTarget() const
{
    return Self().m_pCandidateTarget;
}

CKBaseObject* CKHeroAccess::GetAimTarget() const
{
    return Self().m_pAimTarget;
}

CKBaseObject* CKHeroAccess::GetHeldTarget() const
{
    return GetAct() >= HeroAct::Hold && GetAct() <= HeroAct::Swing ? Self().m_pActionTarget : nullptr;
}

void CKHeroAccess::SetActionTarget(CKBaseObject* a_pTarget)
{
    if (Self().m_Flags.Has(HeroAction::OwnerAllowsActions))
        Self().m_pCandidateTarget = a_pTarget;
}

void CKHeroAccess::RequestAction(HeroRequest a_eRequest)
{
    CKHeroFlags& rFlags = Self().m_Flags;
    if (!rFlags.Has(HeroAction::OwnerAllowsActions))
        return;
    switch (a_eRequest)
    {
    case HeroRequest::Combo:
        return rFlags.Set(HeroAction::ComboRequested);
    case HeroRequest::Dive:
        return rFlags.Set(HeroAction::DiveRequested);
    case HeroRequest::AirSlam:
        return rFlags.Set(HeroFight::AirSlamRequested);
    case HeroRequest::Grab:
        return rFlags.Set(HeroFight::GrabRequested);
    case HeroRequest::Beat:
        return rFlags.Set(HeroFight::BeatRequested);
    case HeroRequest::Lift:
        return rFlags.Set(HeroFight::LiftRequested);
    case HeroRequest::AirAttack:
        return rFlags.Set(HeroFight::AirAttackRequested);
    case HeroRequest::Sweep:
        return rFlags.Set(HeroFight::SweepRequested);
    case HeroRequest::SweepFinish:
        return rFlags.Set(HeroFight::SweepFinishRequested);
    case HeroRequest::Swing:
        return rFlags.Set(HeroFight::SwingRequested);
    case HeroRequest::Throw:
        return rFlags.Set(HeroFight::ThrowRequested);
    }
}
