#include "hero/CKHkQ4Hero.h"

#include "camera/CKSrvCamera.h"
#include "core/CKAngles.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "enemies/CKHkQ4Enemy.h"
#include "game/CKGameMessages.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "levelobjects/CKHkQ4StepPlatformAirlock.h"
#include "render/CNode.h"

#include <algorithm>

// Blows out of a jump, and those that lead him round an enemy on the ground.

// --- Down onto somebody, out of his first jump. Where he lands he slides on, and whatever he meets throws him back.

bool CKHkQ4Hero::CanAirSlam()
{
    if (!MayFight() || m_Flags.Has(HeroAux::ActionsDisabled))
        return false;
    switch (m_eAct)
    {
    case HeroAct::AirSlam:
        return true;
    case HeroAct::AirSlamSlide:
    case HeroAct::AirSlamRebound:
        return !ClipEnds();
    default:
        return m_Flags.Has(HeroState::InAir) && m_ui8JumpRow == 0 &&
               m_Flags.HasAny(HeroFight::AttackPressed, HeroFight::AirSlamRequested) &&
               !(IsControlled() && IsGroundOf(CKHkQ4StepPlatformAirlock::k_FullClassId));
    }
}

void CKHkQ4Hero::ActionAirSlam(CKStatePhase a_ePhase)
{
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        m_eAct = HeroAct::AirSlam;
        m_Flags.Clear(HeroState::ClipEnds); // that was another clip
        m_pActionTarget = FindTarget(m_FightTuning.m_fAirSlamRadius, m_FightTuning.m_ui16AirSlamAngle);
        Push(m_FightTuning.m_AirSlamMotion);
        FaceTarget(m_pActionTarget);
        m_Flags.Set(HeroState::Busy);
        break;
    case CKStatePhase::Update:
        UpdateAirSlam();
        break;
    case CKStatePhase::Leave:
        m_pActionTarget = nullptr;
        m_Flags.Clear(HeroAction::DashRequested, HeroState::Busy);
        break;
    }
}

void CKHkQ4Hero::UpdateAirSlam()
{
    if (m_eAct == HeroAct::AirSlam)
    {
        FaceTarget(m_pActionTarget);
        if (ClipEnds())
        {
            m_eAct = HeroAct::AirSlamSlide;
            Dash(m_vDirection, {.m_fSpeed = 7.3f, .m_fBrake = 8.5f}, 0.9f);
        }
    }
    const bool bWall = m_Flags.Has(HeroBehaviour::AgainstWall);
    if (m_eAct == HeroAct::AirSlamRebound || !(bWall || m_Flags.Has(HeroState::Bumped)))
        return;
    m_Flags.Set(HeroFight::Rebounds, bWall);
    m_eAct = HeroAct::AirSlamRebound;
    Dash(-m_vDirection, {.m_fSpeed = 4.5f, .m_fBrake = 5.0f}, 0.7f);
}

// He keeps looking where he looks. One that runs already begins anew.
void CKHkQ4Hero::Dash(const CKVector3& a_vWay, const CKHeroMotion& a_rMotion, f32 a_fSeconds)
{
    m_Dash = {.m_afDurations = {0.0f, 0.0f, a_fSeconds},
              .m_fStartSpeed = a_rMotion.m_fSpeed,
              .m_fBrake = a_rMotion.m_fBrake,
              .m_vDirection = a_vWay,
              .m_vWantedDirection = m_vDirection,
              .m_fStart = GetNow()};
    m_fSpeed = a_rMotion.m_fSpeed;
    m_Flags.Set(HeroAction::DashRequested);
}

// --- At somebody in front of him, in the air

bool CKHkQ4Hero::CanAirAttack()
{
    if (!MayFight() || !m_Flags.Has(HeroState::InAir) || m_Flags.Has(HeroAux::ActionsDisabled))
        return false;
    return m_Flags.HasAny(HeroMode::HitPressed, HeroFight::AirAttackRequested) ||
           (m_eAct == HeroAct::AirAttack && !ClipEnds());
}

void CKHkQ4Hero::ActionAirAttack(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Update)
        return;
    const bool bBegins = a_ePhase == CKStatePhase::Enter;
    m_pActionTarget = bBegins ? m_pCandidateTarget : nullptr;
    m_Flags.Set(HeroState::Busy, bBegins);
    if (!bBegins)
        return;
    m_eAct = HeroAct::AirAttack;
    CKHeroMotion motion = m_FightTuning.m_AirAttackMotion;
    motion.m_fVerticalSpeed = m_fVerticalSpeed;
    Push(motion);
    FaceTarget(m_pActionTarget);
}

// --- An enemy whom the partner has thrown up for him

bool CKHkQ4Hero::CanCatch()
{
    if (!MayFight() || !m_Flags.Has(HeroState::InAir) || m_Flags.Has(HeroAux::ActionsDisabled))
        return false;
    if (m_eAct == HeroAct::Catch)
        return !ClipEnds();
    if (m_eAct == HeroAct::CatchFall)
        return !(m_i16CurrentClip == 52 && ClipEnds());
    CKHkQ4Enemy* pThrown = m_Flags.Has(HeroMode::HitPressed) ? FindPartnerThrownEnemy() : nullptr;
    if (pThrown)
        m_pCandidateTarget = pThrown;
    return pThrown;
}

void CKHkQ4Hero::ActionCatch(CKStatePhase a_ePhase)
{
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        m_eAct = HeroAct::Catch;
        m_pActionTarget = m_pCandidateTarget;
        HoldInForcedSlide();
        break;
    case CKStatePhase::Update:
        UpdateCatch();
        break;
    case CKStatePhase::Leave:
        m_pActionTarget = nullptr;
        break;
    }
}

// He hangs in the air until he has struck him, and then shows himself to the camera.
void CKHkQ4Hero::UpdateCatch()
{
    if (m_eAct == HeroAct::Catch)
    {
        if (m_pActionTarget && m_Flags.Has(HeroAction::Struck) && m_pStruckObject == m_pActionTarget)
            CelebrateCatch();
        else
            FaceTarget(m_pActionTarget);
    }
    if (m_eAct == HeroAct::CatchFall)
        m_ForcedSlide.m_vDirection = m_ForcedSlide.m_vWantedDirection =
            -GetLevelWay({}, Pages().m_pSrvCamera->GetCameraDirection());
    m_fVerticalSpeed = std::max(m_fVerticalSpeed, GetFrameTime() * m_fGravity);
}

void CKHkQ4Hero::CelebrateCatch()
{
    constexpr u32 k_ui32LargestWave = 4;
    m_eAct = HeroAct::CatchFall;
    static_cast<CKGrpQ4Hero*>(m_pHeroGroup)
        ->DropBonus(CKGrpQ4Hero::Bonus::Catch, m_vPosition + k_vWorldUp * m_fHeight, m_vDirection);
    if (CKQ4GameManager* pGame = CKQ4GameManager::Get())
        SendMessage(*pGame, k_MsgStartCrowdWave, k_ui32LargestWave);
}

// --- Sideways through the enemies, from one to the next

static bool IsRightSweep(HeroAct a_eAct)
{
    return a_eAct >= HeroAct::SweepRight;
}

bool CKHkQ4Hero::CanSweep()
{
    if (!MayFight() || m_Flags.Has(HeroState::InAir))
        return false;
    if (!IsDoing<HeroAct::SweepLeft, HeroAct::SweepRightFinish>())
        return !m_Flags.Has(HeroAux::ActionsDisabled) &&
               m_Flags.HasAny(HeroFight::AttackPressed, HeroFight::SweepRequested);
    if (m_Flags.Has(HeroMode::RoleChanged) && !IsControlled())
        return false;
    switch (m_eAct)
    {
    case HeroAct::SweepLeft:
    case HeroAct::SweepRight:
        return true;
    case HeroAct::SweepLeftFinish:
    case HeroAct::SweepRightFinish: // once it has landed, the next blow may follow
        return !ClipEnds() && !(m_Flags.Has(HeroFight::AttackLanded) &&
                                m_Flags.HasAny(HeroMode::HitPressed, HeroFight::AttackPressed));
    default:
        return !ClipEnds();
    }
}

void CKHkQ4Hero::ActionSweep(CKStatePhase a_ePhase)
{
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        m_eAct = HeroAct::SweepLeft;
        SweepTo(FindTarget(m_FightTuning.m_fSweepRadius, m_FightTuning.m_ui16SweepAngle));
        m_Flags.Set(HeroState::IgnoresWish);
        m_Flags.Clear(HeroState::ClipEnds); // that was another clip
        break;
    case CKStatePhase::Update:
        Sweep();
        break;
    case CKStatePhase::Leave:
        m_pActionTarget = nullptr;
        m_Flags.Clear(HeroFight::AttackLanded);
        HoldFeet(false);
        break;
    }
}

void CKHkQ4Hero::SweepTo(CKBaseObject* a_pTarget)
{
    m_pActionTarget = a_pTarget;
    m_Flags.Clear(HeroFight::AttackLanded);
    m_Flags.Set(HeroFight::ChoosesSweepSide);
}

void CKHkQ4Hero::Sweep()
{
    if (m_Flags.Has(HeroAction::Struck) && !m_Flags.Has(HeroFight::ChoosesSweepSide)) // not with the blow before
    {
        m_Flags.Set(HeroFight::AttackLanded);
        m_Flags.Clear(HeroState::Busy);
    }
    const bool bRight = IsRightSweep(m_eAct);
    const bool bBegins = m_eAct == HeroAct::SweepLeft || m_eAct == HeroAct::SweepRight;
    const bool bGoesOn = m_eAct == HeroAct::SweepLeftOn || m_eAct == HeroAct::SweepRightOn;
    if (bBegins && ClipEnds())
        m_eAct = bRight ? HeroAct::SweepRightOn : HeroAct::SweepLeftOn;
    else if (!bGoesOn)
        UpdateSweep();
    if (bGoesOn || (bBegins && m_Flags.Has(HeroFight::AttackLanded)))
        FollowUpSweep();
    if (m_Flags.HasAny(HeroFight::ChoosesSweepSide, HeroFight::SweepFinishBegan))
        SetOutOnSweep();
}

// Another enemy, or the last and hardest blow at this one.
void CKHkQ4Hero::FollowUpSweep()
{
    if (m_Flags.Has(HeroFight::AttackPressed) && m_fSpeed == 0.0f)
    {
        CKBaseObject* pNext = FindTarget(m_FightTuning.m_fSweepRadius, m_FightTuning.m_ui16SweepAngle);
        if (pNext && pNext != m_pActionTarget)
            SweepTo(pNext);
    }
    if (!m_Flags.HasAny(HeroMode::HitPressed, HeroFight::SweepFinishRequested) ||
        !IsFightMoveLearned(FightMove::SweepFinish))
        return;
    if (const auto* pEnemy = CastTo<CKHkQ4Enemy>(m_pActionTarget); pEnemy && !pEnemy->IsTargetable())
        m_pActionTarget = nullptr;
    m_eAct = IsRightSweep(m_eAct) ? HeroAct::SweepRightFinish : HeroAct::SweepLeftFinish;
    m_Flags.Clear(HeroFight::AttackLanded);
    m_Flags.Set(HeroFight::SweepFinishBegan);
}

// He passes whom he strikes with his side to him: the right one, if that is where he stands.
void CKHkQ4Hero::SetOutOnSweep()
{
    constexpr f32 k_fAtOnce = 65535.0f;
    CKVector3 vTarget;
    const CKVector3 vWay =
        GetTargetPoint(m_pActionTarget, vTarget) ? GetLevelWay(m_vPosition, vTarget) : m_vWantedDirection;
    CKVector3 vRight = m_vDirection;
    RotateAboutY(vRight, k_fPi * 0.5f);
    const bool bRight = DotVector3(vRight, vWay) > 0.0f;
    const bool bFinishes = m_Flags.Has(HeroFight::SweepFinishBegan);
    Push(bFinishes ? m_FightTuning.m_SweepFinisherMotion : m_FightTuning.m_SweepMotion);
    TurnSideTo(vWay, bRight);
    m_ForcedSlide.m_fTurnRate = k_fAtOnce;
    m_Flags.Set(HeroState::Busy);
    if (m_Flags.Has(HeroFight::ChoosesSweepSide))
        m_eAct = bRight ? HeroAct::SweepRight : HeroAct::SweepLeft;
}

void CKHkQ4Hero::TurnSideTo(const CKVector3& a_vWay, bool a_bRight)
{
    m_ForcedSlide.m_vDirection = m_ForcedSlide.m_vWantedDirection = a_vWay;
    RotateAboutY(m_ForcedSlide.m_vWantedDirection, a_bRight ? k_fPi * -0.5f : k_fPi * 0.5f);
}

// On the way he follows an enemy who moves, and slows down where he has reached him.
void CKHkQ4Hero::UpdateSweep()
{
    constexpr f32 k_fPerSecond = 60.0f;
    const auto* pEnemy = CastTo<CKHkQ4Enemy>(m_pActionTarget);
    if (!pEnemy || !pEnemy->m_pNode)
        return;
    const CKVector3 vToEnemy = pEnemy->m_pNode->GetWorldPosition() - m_vPosition;
    if (std::abs(vToEnemy.y) >= m_Tuning.m_fSweepMinHeightGap)
        return;
    const CKVector3 vWay = GetLevelWay({}, vToEnemy);
    if (LengthVector3(FlattenXZ(vToEnemy)) < m_Tuning.m_fCollisionRadius ||
        DotVector3(vWay, m_ForcedSlide.m_vDirection) < 0.0f)
        m_fSpeed *= std::pow(0.5f, GetFrameTime() * k_fPerSecond);
    TurnSideTo(vWay, m_eAct == HeroAct::SweepRight || m_eAct == HeroAct::SweepRightFinish);
}
