#include "hero/CKHkQ4Hero.h"

#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "enemies/CKHkQ4Enemy.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "levelobjects/guides/CKHkQ4PassManager.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "render/NodeLinks.h"

#include <algorithm>

// An enemy in his hands: held, beaten, lifted, carried, swung, and thrown away.
//
// From TakeHoldOfTarget on, the enemy is his action's target. Whoever ends that - he himself, the enemy, or the enemy's
// sector - does it through ReleaseHeldTarget or a throw.

// --- The hold

void CKHkQ4Hero::TakeHoldOfTarget()
{
    CKHkQ4Enemy* pEnemy = GetHeldEnemy();
    if (!pEnemy || m_Flags.Has(HeroFight::Holds))
        return;
    if (pEnemy->SetHolder(*this) != this) // somebody was faster
    {
        m_pActionTarget = nullptr;
        return;
    }
    pEnemy->SetHeldAnimationDriven(true);
    m_ui8LastHeldEnemyAnim = CKHkQ4Enemy::k_ui8NoAnimation;
    m_Flags.Set(HeroFight::Holds);
}

void CKHkQ4Hero::DetachHeldNode()
{
    const CKHkQ4Enemy* pEnemy = GetHeldEnemy();
    CNode* pNode = pEnemy && m_Flags.Has(HeroFight::Holds) ? pEnemy->m_pNode : nullptr;
    if (pNode && m_pNode && IsOrHangsFrom(pNode->m_pParent, m_pNode))
        Pages().m_pSceneRoot->AddChildKeepWorld(*pNode);
}

void CKHkQ4Hero::ReleaseHeldTarget()
{
    CKHkQ4Enemy* pEnemy = GetHeldEnemy();
    if (!pEnemy || !m_Flags.Has(HeroFight::Holds))
        return;
    DetachHeldNode();
    m_pActionTarget = nullptr;
    m_Flags.Clear(HeroFight::Holds);
    pEnemy->ClearHolder(*this);
}

void CKHkQ4Hero::ReleaseActionTarget(CKBaseObject* a_pTarget)
{
    if (a_pTarget && a_pTarget == m_pActionTarget)
    {
        ReleaseHeldTarget();
        m_Flags.Clear(HeroAux::HandsFull);
    }
    else if (auto* pEnemy = CastTo<CKHkQ4Enemy>(a_pTarget))
        pEnemy->ClearHolder(*this);
}

// He runs more slowly with somebody in his hands.
void CKHkQ4Hero::SetCarrySpeedRows(bool a_bCarries)
{
    constexpr std::size_t k_FirstCarryRow = 3;
    constexpr std::size_t k_RowCount = 6;
    if (m_aSpeedRows.size() < k_RowCount)
        return;
    for (std::size_t i = 0; i < k_RowCount; ++i)
        m_aSpeedRows[i].m_bEnabled = a_bCarries == (i >= k_FirstCarryRow);
}

// The enemy looks at who holds him.
void CKHkQ4Hero::TurnHeldEnemy()
{
    const CKHkQ4Enemy* pEnemy = GetHeldEnemy();
    if (!pEnemy || !pEnemy->m_pNode)
        return;
    CKVector3 vGrip = pEnemy->m_pNode->GetWorldPosition();
    if (const CSGHotSpot* pAnchor = pEnemy->GetHoldAnchor())
        pAnchor->GetWorldPosition(vGrip);
    CKVector3 vWay = FlattenXZ(m_vPosition - vGrip);
    if (NormalizeVector3(vWay) == 0.0f)
        return;
    CKMatrix place = pEnemy->m_pNode->m_Frame.m_Modelling;
    SetMatrixAtAxis(place, vWay);
    pEnemy->m_pNode->SetModellingMatrix(place);
}

// --- In front of him

bool CKHkQ4Hero::CanGrab()
{
    if (!MayFight() || m_Flags.Has(HeroState::InAir))
        return false;
    const bool bLosesRole = m_Flags.Has(HeroMode::RoleChanged) && !IsControlled();
    switch (m_eAct)
    {
    case HeroAct::Grab:
        return !bLosesRole && (m_pActionTarget || !(m_i16CurrentClip == 56 && ClipEnds()));
    case HeroAct::Hold:
    case HeroAct::Beat:
    case HeroAct::Lift:
        return !bLosesRole && m_pActionTarget;
    case HeroAct::Throw:
        return !bLosesRole && !ClipEnds();
    default:
        return !m_Flags.Has(HeroAux::ActionsDisabled) &&
               m_Flags.HasAny(HeroFight::GrabPressed, HeroFight::GrabRequested);
    }
}

void CKHkQ4Hero::ActionGrab(CKStatePhase a_ePhase)
{
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        m_eAct = HeroAct::Grab;
        m_pActionTarget = FindEnemy({.m_fRadius = m_FightTuning.m_fGrabRadius,
                                     .m_ui16Angle = m_FightTuning.m_ui16GrabAngle,
                                     .m_bGrabbableOnly = true});
        TakeHoldOfTarget();
        SetCarrySpeedRows(true);
        HoldInForcedSlide();
        HoldFeet(true);
        m_Flags.Set(HeroFight::GrabBegan);
        break;
    case CKStatePhase::Update:
        UpdateGrab();
        TurnHeldEnemy();
        break;
    case CKStatePhase::Leave:
        if (!m_Flags.Has(HeroFight::TakesOverHeld))
            EndGrab();
        HoldFeet(false);
        m_Flags.Clear(HeroAux::HandsFull, HeroFight::Beats);
        break;
    }
}

void CKHkQ4Hero::UpdateGrab()
{
    if (m_eAct == HeroAct::Grab && m_i16CurrentClip == 56)
    {
        if (ClipEnds())
        {
            m_eAct = HeroAct::Hold;
            HoldFeet(false);
            m_Flags.Set(HeroAux::HandsFull);
        }
        else
            FaceTarget(m_pActionTarget);
    }

    if (m_Flags.HasAny(HeroMode::HitPressed, HeroFight::BeatRequested))
    {
        m_fComboInputTime = GetNow();
        if (m_eAct == HeroAct::Hold)
        {
            m_eAct = HeroAct::Beat;
            m_Flags.Set(HeroState::Busy);
            m_Flags.Set(HeroFight::Beats);
        }
    }
    else if (m_eAct == HeroAct::Beat && ClipEnds() && !IsComboWanted())
    {
        m_eAct = HeroAct::Hold;
        m_Flags.Clear(HeroState::Busy, HeroFight::Beats);
    }

    CKHkQ4Enemy* pEnemy = GetHeldEnemy();
    if (!pEnemy)
        return;
    if (m_eAct == HeroAct::Hold && m_Flags.Has(HeroFight::AttackPressed))
    {
        m_eAct = HeroAct::Throw;
        HoldFeet(true);
        pEnemy->ResetPositionFromNode(true);
    }
    else if ((m_eAct == HeroAct::Grab || m_eAct == HeroAct::Hold) && !m_Flags.Has(HeroFight::GrabBegan) &&
             m_Flags.HasAny(HeroFight::GrabPressed, HeroFight::LiftRequested))
    {
        static_cast<CKGrpQ4Hero*>(m_pHeroGroup)->SendGameEventList();
        pEnemy->OnLiftedByHolder(*this);
        m_eAct = HeroAct::Lift;
        m_Flags.Set(HeroState::Busy);
        m_Flags.Set(HeroAux::HandsFull);
    }
}

// Whom he has thrown is out of the fight.
void CKHkQ4Hero::EndGrab()
{
    if (CKHkQ4Enemy* pEnemy = GetHeldEnemy(); pEnemy && m_eAct == HeroAct::Throw)
    {
        CKQ4GameManager* pGame = CKQ4GameManager::Get();
        if (pGame && !static_cast<CKGrpQ4Hero*>(m_pHeroGroup)->m_bThrowsUncounted)
            pGame->IncrementStock();
        pEnemy->EnterReleasedState();
        m_Flags.Set(HeroBehaviour::ActionLanded, m_eHeroKind == HeroKind::First);
    }
    ReleaseHeldTarget();
    m_pActionTarget = nullptr;
    SetCarrySpeedRows(false);
}

// --- Over his head

bool CKHkQ4Hero::CanCarry()
{
    if (!MayFight())
        return false;
    const bool bLosesRole = m_Flags.Has(HeroMode::RoleChanged) && !IsControlled();
    if (m_eAct == HeroAct::Carry || m_eAct == HeroAct::Swing)
    {
        const CKQ4GameManager* pGame = CKQ4GameManager::Get();
        if (m_Flags.Has(HeroSystem::SwitchPressed) || bLosesRole || !m_pActionTarget)
            return false;
        return (pGame && pGame->GetPlayerGauge(m_ui8HeroIndex) != 0.0f) || (m_eAct == HeroAct::Swing && !ClipEnds());
    }
    if (m_i16CurrentClip == 61 && ClipEnds() && m_pActionTarget && !bLosesRole)
    {
        m_Flags.Set(HeroFight::TakesOverHeld);
        return true;
    }
    if (!m_Flags.Has(HeroState::InAir) || !m_Flags.Has(HeroFight::GrabPressed) || !IsControlled())
        return false;
    CKHkQ4Enemy* pCaught = FindPartnerThrownEnemy();
    if (pCaught)
        m_pCandidateTarget = pCaught;
    return pCaught;
}

void CKHkQ4Hero::ActionCarry(CKStatePhase a_ePhase)
{
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        BeginCarry();
        break;
    case CKStatePhase::Update:
        UpdateCarry();
        break;
    case CKStatePhase::Leave:
        if (!m_Flags.Has(HeroFight::SlamsCarried))
            DropCarried();
        SetCarrySpeedRows(false);
        if (CKQ4GameManager* pGame = CKQ4GameManager::Get())
            pGame->SetPlayerHoldingFlag(m_ui8HeroIndex, false);
        m_Flags.Clear(HeroAux::HandsFull, HeroAction::Carries);
        m_pSwingTarget = nullptr;
        break;
    }
}

void CKHkQ4Hero::BeginCarry()
{
    m_eAct = HeroAct::Carry;
    if (!m_pActionTarget)
    {
        m_pActionTarget = m_pCandidateTarget;
        TakeHoldOfTarget();
        if (CKHkQ4Enemy* pEnemy = GetHeldEnemy())
            pEnemy->OnLiftedByHolder(*this);
    }
    SetCarrySpeedRows(true);
    m_Flags.Set(HeroAux::HandsFull);
    m_Flags.Set(HeroAction::Carries);
    m_Flags.Set(HeroFightState::LiftBegan);
    CKHkQ4Enemy* pEnemy = GetHeldEnemy();
    if (!pEnemy)
        return;
    if (CSGHotSpot* pGrip = GetAnchor(k_ui32GripAnchor); pGrip && pEnemy->m_pNode)
        pGrip->AttachNode(*pEnemy->m_pNode);
    pEnemy->SetStrikesWhileCarried(true);
    if (CKQ4GameManager* pGame = CKQ4GameManager::Get())
        pGame->SetPlayerHoldingFlag(m_ui8HeroIndex, true);
}

void CKHkQ4Hero::UpdateCarry()
{
    if (m_eAct == HeroAct::Swing)
    {
        if (ClipEnds())
            m_eAct = HeroAct::Carry;
        else
            FaceTarget(m_pSwingTarget);
    }
    else if (m_Flags.HasAny(HeroFight::AttackPressed, HeroFight::SwingRequested) && !m_Flags.Has(HeroState::InAir) &&
             IsFightMoveLearned(FightMove::Swing))
        BeginSwing();

    if (!m_Flags.Has(HeroFightState::LiftBegan) &&
        (m_Flags.HasAny(HeroFight::GrabPressed, HeroFight::ThrowRequested) || m_pHeroGroup->IsInputLocked()))
        ThrowCarried();
}

void CKHkQ4Hero::BeginSwing()
{
    const u16 cone = IsFightMoveLearned(FightMove::WiderSwing) ? m_FightTuning.m_ui16SwingConeAngleTrained
                                                               : m_FightTuning.m_ui16SwingConeAngle;
    CKHkQ4Enemy* pTarget =
        FindEnemy({.m_fRadius = m_FightTuning.m_fAttackRange, .m_ui16Angle = m_FightTuning.m_ui16SwingAngle});
    if (pTarget)
    {
        CKVector3 vWay = FlattenXZ(pTarget->m_pNode->GetWorldPosition() - m_vPosition);
        NormalizeVector3(vWay);
        if (DotVector3(vWay, m_vDirection) < std::cos(cone * 0.5f * k_fDegreesToRadians))
            pTarget = nullptr;
    }
    m_pSwingTarget = pTarget;
    HoldInForcedSlide();
    m_eAct = HeroAct::Swing;
}

// At what he aims at, at an enemy ahead, or just away.
void CKHkQ4Hero::ThrowCarried()
{
    CKHkQ4Enemy* pEnemy = GetHeldEnemy();
    if (!pEnemy)
        return;
    CKBaseObject* pTarget = m_pAimTarget ? m_pAimTarget : FindTarget(k_fAnyDistance, m_FightTuning.m_ui16ThrowAngle);
    DetachHeldNode();
    if (pTarget)
        pEnemy->OnThrownAtTarget(*this, pTarget);
    else
        pEnemy->OnThrownInDirection(*this, m_vWantedDirection);
    ForgetHeldTarget();
}

// The partner gets him, if he has called for him.
void CKHkQ4Hero::DropCarried()
{
    CKHkQ4Enemy* pEnemy = GetHeldEnemy();
    if (!pEnemy)
        return ForgetHeldTarget();
    DetachHeldNode();
    CKHkHeroBase* pPartner = GetPartner();
    const auto* pZones = CastTo<CKHkQ4PassManager>(static_cast<CKGrpQ4Hero*>(m_pHeroGroup)->m_pRegisteredObject);
    if (!m_pHeroGroup->IsEventMode() && m_Flags.Has(HeroSystem::SwitchPressed) && pPartner &&
        !(pZones && pZones->IsInZone(*pPartner)))
        pEnemy->OnDroppedOn(*this, pPartner);
    else
        pEnemy->OnThrownInDirection(*this, m_vWantedDirection);
    ForgetHeldTarget();
}

// Somebody else has him now.
void CKHkQ4Hero::ForgetHeldTarget()
{
    m_pActionTarget = nullptr;
    m_Flags.Clear(HeroFight::Holds);
}

// --- Down to the ground with him, out of his second jump

bool CKHkQ4Hero::CanJumpSlam()
{
    if (!MayFight())
        return false;
    if (m_eAct == HeroAct::JumpSlam)
        return (m_pActionTarget || !m_Flags.Has(HeroState::InAir)) && !(m_i16CurrentClip == 69 && ClipEnds());
    if (m_eAct != HeroAct::Carry || !IsInLastJump() || !m_pActionTarget || !IsFightMoveLearned(FightMove::JumpSlam))
        return false;
    m_Flags.Set(HeroFight::SlamsCarried);
    return true;
}

void CKHkQ4Hero::ActionJumpSlam(CKStatePhase a_ePhase)
{
    constexpr f32 k_fPlainHeight = 2.0f; // higher up, he feels walls so much further down
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        m_eAct = HeroAct::JumpSlam;
        m_fVerticalSpeed = m_FightTuning.m_fJumpSlamVerticalSpeed;
        m_fGravity = m_FightTuning.m_fJumpSlamGravity;
        m_Flags.Set(HeroState::Busy);
        m_Flags.Set(HeroAux::HandsFull);
        break;
    case CKStatePhase::Update:
        if (m_Flags.Has(HeroState::Landed))
        {
            if (CKHkQ4Enemy* pEnemy = GetHeldEnemy())
                pEnemy->EnterReleasedState();
            m_Flags.Set(HeroState::IgnoresWish);
        }
        m_fWallProbeLift = m_Flags.Has(HeroState::InAir)
                               ? std::max(0.0f, m_vPosition.y - m_vTakeOffPosition.y - k_fPlainHeight)
                               : 0.0f;
        break;
    case CKStatePhase::Leave:
        ReleaseHeldTarget();
        HoldFeet(false);
        m_Flags.Clear(HeroAux::HandsFull);
        m_Flags.Set(HeroBehaviour::ActionLanded);
        m_fGravity = m_Tuning.m_fGravityDefault;
        m_fWallProbeLift = 0.0f;
        break;
    }
}
