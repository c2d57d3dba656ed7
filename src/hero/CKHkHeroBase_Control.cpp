#include "hero/CKHkHeroBase.h"

#include "core/CKShapes.h"
#include "hero/CKGrpHeroBase.h"

// The layer that decides who drives him: what it leaves is the direction and the speed that he wants.

void CKHkHeroBase::RunControlLayer()
{
    if (m_Flags.HasAny(HeroMode::OwnerMoves, HeroAux::ActionLeads))
    {
        StopControl();
        if (IsControlled())
            ReadHeroInput();
        return;
    }
    m_ControlLayer.Choose(*this);
    m_ControlLayer.Update(*this);
}

void CKHkHeroBase::StopControl()
{
    m_ControlLayer.Stop(*this);
    m_eControl = HeroControl::None;
}

// Somebody else leads him from now on, and not along a ledge.
void CKHkHeroBase::StopOwnMoves()
{
    StopControl();
    if (!m_Flags.Has(HeroBehaviour::Hanging))
        return;
    m_MovementLayer.Stop(*this);
    m_fLetGoTime = GetNow(); // and doesn't catch it again
}

void CKHkHeroBase::ControlNone(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
        m_eControl = HeroControl::None;
}

// --- A player's hero

bool CKHkHeroBase::IsPlayerDriven()
{
    return IsControlled();
}

void CKHkHeroBase::ControlPlayer(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
        m_eControl = HeroControl::Player;
    if (a_ePhase != CKStatePhase::Update)
        return;
    ReadHeroInput();
    const bool bSlips = m_Flags.Has(HeroState::OnSteepSlope) && !m_Flags.Has(HeroState::InAir);
    const bool bJumps = m_Flags.Has(HeroMode::JumpPressed) && !bSlips && !m_Flags.Has(HeroBehaviour::Hanging);
    if (bJumps || m_Flags.Has(HeroMode::JumpRequested))
        StartJump(true);
}

// The second player's hero has lost the first one, and runs back by himself.
bool CKHkHeroBase::ShouldRejoin()
{
    if (!IsControlled() || IsLeader() || m_Flags.HasAny(HeroAux::Weighs, HeroState::Twisting, HeroBehaviour::Hanging) ||
        m_pHeroGroup->IsAutoFocusDisabled())
        return false;
    if (m_eControl != HeroControl::Rejoin)
        return m_Flags.Has(HeroAction::WantsToRejoin);
    return m_fOffScreenSince != k_fNoTime || GetNow() - m_fOnScreenSince <= m_Tuning.m_fRejoinOnScreenTime;
}

void CKHkHeroBase::ControlRejoin(CKStatePhase a_ePhase)
{
    m_Flags.Set(HeroAction::Rejoins, a_ePhase != CKStatePhase::Leave);
    if (a_ePhase == CKStatePhase::Enter)
        m_eControl = HeroControl::Rejoin;
    if (a_ePhase != CKStatePhase::Update)
        return;
    ReadHeroInput();
    ClearHeroInput(true);
    InterpretHeroInput();
    const CKHeroAccess* pLeader = m_pHeroGroup->GetLeader();
    if (!pLeader)
        return;
    MoveToTarget(pLeader->GetPosition(), m_vDirection, true, true);
    if (m_ui32MoveStatus & CKPathFindingCpnt::k_NoRoute)
    {
        m_Flags.Set(HeroBehaviour::Lost); // his player would wait for ever
        RecoverLostFollower(true, true);
    }
}

// --- Followers

bool CKHkHeroBase::IsFollower()
{
    return !IsControlled();
}

void CKHkHeroBase::ControlFollow(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_eControl = HeroControl::Follow;
        m_fHeadwayTime = k_fNoTime;
    }
    if (a_ePhase != CKStatePhase::Update)
        return;
    if (m_Flags.Has(HeroMode::JumpRequested))
        StartJump(true);
    FollowLeader();
}

bool CKHkHeroBase::HasPendingOrder()
{
    return m_Flags.HasAny(HeroBehaviour::OrderedMove, HeroBehaviour::OrderedToHero, HeroSystem::OrderedToPlace);
}

void CKHkHeroBase::ControlOrder(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Leave)
        return CancelOrders();
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_eControl = HeroControl::Order;
        return;
    }
    const CKHkHeroBase* pLeader = GetControllingHero();
    if (m_Flags.Has(HeroSystem::OrderedToPlace))
        m_vOrderDirection = m_vDirection;
    else if (m_Flags.Has(HeroBehaviour::OrderedToHero) && pLeader)
    {
        m_vOrderDirection = FlattenXZ(pLeader->m_vPosition - m_vPosition);
        NormalizeVector3(m_vOrderDirection);
    }
    if (!MoveToTarget(m_vOrderPosition, m_vOrderDirection, false, true))
        return;
    CancelOrders();
    m_Flags.Set(HeroBehaviour::ToldToHold);
}

void CKHkHeroBase::CancelOrders()
{
    m_Flags.Clear(HeroBehaviour::OrderedMove, HeroBehaviour::OrderedToHero, HeroSystem::OrderedToPlace);
}

bool CKHkHeroBase::IsHolding()
{
    return IsFollowerHolding();
}

void CKHkHeroBase::ControlHold(CKStatePhase a_ePhase)
{
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        m_eControl = HeroControl::Hold;
        break;
    case CKStatePhase::Update:
        m_Flags.Set(HeroState::HeldOnMovingGround, m_vCarry != CKVector3());
        m_Flags.Set(HeroState::Holding);
        break;
    case CKStatePhase::Leave:
        m_Flags.Clear(HeroState::HeldOnMovingGround, HeroState::Holding, HeroBehaviour::ToldToHold);
        break;
    }
}
