#include "hero/CKHkQ4Hero.h"

#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "enemies/CKHkQ4Enemy.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKQ4HeroTwisterCpnt.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"

#include <algorithm>

// What the heroes do for each other: the companion's leap, shots at marked enemies, and the whirlwind.

void CKHkQ4Hero::LookAlong(const CKVector3& a_vWay)
{
    const CKVector3 vWay = GetLevelWay({}, a_vWay);
    if (vWay == CKVector3())
        return;
    m_vDirection = m_vWantedDirection = vWay;
    m_fHeadingAngle = HeadingAngle(vWay);
}

// --- The companion, once he is called, leaps onto an enemy's back

bool CKHkQ4Hero::CanAssist()
{
    switch (m_eAct)
    {
    case HeroAct::AssistRun:
    case HeroAct::AssistLeap:
    case HeroAct::AssistCling:
    {
        const auto* pEnemy = CastTo<CKHkQ4Enemy>(m_pActionTarget);
        const bool bInTime =
            m_eAct == HeroAct::AssistCling || GetNow() - m_fAssistStartTime <= m_FightTuning.m_fAssistRunTime;
        const bool bGoesOn = bInTime && pEnemy && pEnemy->m_pNode && pEnemy->IsTargetable();
        m_Flags.Set(HeroFightState::AssistFailed, !bGoesOn);
        return bGoesOn;
    }
    case HeroAct::AssistOver:
        return false;
    default:
        return m_Flags.Has(HeroFightState::AssistArmed) && FindAssistTarget();
    }
}

// Near the hero who has called him.
bool CKHkQ4Hero::FindAssistTarget()
{
    const CKHeroAccess* pCaller = m_pHeroGroup->GetHero(1);
    const bool bRested = GetNow() - m_fAssistStartTime >= m_FightTuning.m_fAssistRetryTime;
    const CKVector3 vOrigin = pCaller ? pCaller->GetPosition() : m_vPosition;
    CKHkQ4Enemy* pEnemy =
        bRested ? FindEnemy({.m_fRadius = m_Tuning.m_fTargetSearchRadius, .m_pOrigin = &vOrigin, .m_bClosest = true})
                : nullptr;
    m_Flags.Set(pEnemy ? HeroFightState::AssistFoundTarget : HeroFightState::AssistFoundNone);
    if (pEnemy)
        m_pCandidateTarget = pEnemy;
    return pEnemy;
}

void CKHkQ4Hero::ActionAssist(CKStatePhase a_ePhase)
{
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        m_eAct = HeroAct::AssistRun;
        m_pActionTarget = m_pCandidateTarget;
        m_fAssistStartTime = GetNow();
        m_Flags.Set(HeroAux::ActionLeads);
        break;
    case CKStatePhase::Update:
        UpdateAssist();
        break;
    case CKStatePhase::Leave:
        EndAssist();
        break;
    }
}

void CKHkQ4Hero::UpdateAssist()
{
    const auto* pEnemy = CastTo<CKHkQ4Enemy>(m_pActionTarget);
    if (!pEnemy || !pEnemy->m_pNode)
        return;
    if (m_eAct == HeroAct::AssistRun)
        RunToAssist(*pEnemy);
    else if (m_eAct == HeroAct::AssistLeap)
        LeapToAssist(*pEnemy);
    else if (m_eAct == HeroAct::AssistCling && ClipEnds())
        m_eAct = HeroAct::AssistOver;
}

void CKHkQ4Hero::RunToAssist(const CKHkQ4Enemy& a_rEnemy)
{
    constexpr f32 k_fBehind = 2.0f;
    constexpr f32 k_fNearSq = 0.5f;
    const CKVector3 vGoal = a_rEnemy.m_pNode->GetWorldPosition() - a_rEnemy.m_pNode->GetWorldMatrix().at * k_fBehind;
    if (LengthSquaredVector3(FlattenXZ(vGoal - m_vPosition)) >= k_fNearSq)
    {
        MoveToTarget(vGoal, m_vDirection, true, false);
        return;
    }
    m_Flags.Set(HeroState::IgnoresWish);
    StartJump(true);
    m_fSpeed = m_fVerticalSpeed = m_fGravity = 0.0f;
    m_fAssistLeapTime = 0.0f;
    m_eAct = HeroAct::AssistLeap;
}

// Faster and faster, until he is there.
void CKHkQ4Hero::LeapToAssist(const CKHkQ4Enemy& a_rEnemy)
{
    constexpr f32 k_fLeap = 0.5f;
    constexpr f32 k_fPerSecond = 60.0f;
    CSGHotSpot* pBack = a_rEnemy.GetHoldAnchor();
    CKVector3 vPlace = a_rEnemy.m_pNode->GetWorldPosition();
    if (pBack)
        pBack->GetWorldPosition(vPlace);
    const CKVector3 vWay = vPlace - m_vPosition;
    LookAlong(vWay);
    m_fAssistLeapTime = std::min(m_fAssistLeapTime + GetFrameTime(), k_fLeap);
    const f32 rest = 1.0f - m_fAssistLeapTime / k_fLeap;
    m_vPushB = vWay * (1.0f - std::pow(rest, GetFrameTime() * k_fPerSecond));
    if (m_fAssistLeapTime < k_fLeap)
        return;

    const bool bLands = pBack && m_pNode && !a_rEnemy.IsGuarding() && pBack->AttachNode(*m_pNode);
    m_eAct = bLands ? HeroAct::AssistCling : HeroAct::AssistOver;
    m_Flags.Set(bLands ? HeroFightState::AssistLanded : HeroFightState::AssistFailed);
    m_Flags.Set(HeroBehaviour::PlacedByAnchor, bLands);
}

void CKHkQ4Hero::EndAssist()
{
    if (m_Flags.Has(HeroBehaviour::PlacedByAnchor))
        PlaceAtAnchor(nullptr, nullptr);
    MoveNodeToSceneRoot();
    m_Flags.Clear(HeroAux::ActionLeads, HeroBehaviour::PlacedByAnchor, HeroState::IgnoresWish);
    m_fGravity = m_Tuning.m_fGravityDefault;
    m_fSpeed = m_fVerticalSpeed = 0.0f;
    m_pActionTarget = nullptr;
}

// --- He marks enemies on the screen, for shots at all of them

bool CKHkQ4Hero::CanCursorTarget()
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    const auto& rGroup = static_cast<const CKGrpQ4Hero&>(*m_pHeroGroup);
    return pGame && pGame->m_ui8StockCount != 0 && rGroup.m_pVolleyLauncher && m_fCursorHeldTime != 0.0f &&
           (IsDoing<HeroAct::Idle, HeroAct::Combo>() || m_eAct == HeroAct::AimCursor) &&
           m_eHeroKind != HeroKind::Companion && !m_Flags.Has(HeroState::KnockedBack) && !rGroup.IsVolleyRunning();
}

void CKHkQ4Hero::ActionCursorTarget(CKStatePhase a_ePhase)
{
    auto& rGroup = *static_cast<CKGrpQ4Hero*>(m_pHeroGroup);
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        m_eAct = HeroAct::AimCursor;
        m_vCursor = {0.5f, 0.5f};
        rGroup.HoldVolley(true);
        break;
    case CKStatePhase::Update:
    {
        const f32 step = GetFrameTime() * m_FightTuning.m_fCursorSpeed / 255.0f;
        m_vCursor.x = std::clamp(m_vCursor.x - m_i16CursorStickX * step, 0.0f, 1.0f);
        m_vCursor.y = std::clamp(m_vCursor.y + m_i16CursorStickY * step, 0.0f, 1.0f);
        rGroup.CollectVolleyTargets(*this, m_vCursor, m_FightTuning.m_fCursorRadius);
        break;
    }
    case CKStatePhase::Leave:
        if (m_fCursorHeldTime == 0.0f)
            rGroup.StartVolley(false);
        rGroup.HoldVolley(false);
        break;
    }
}

// --- Two heroes spin until they are one whirlwind. Whoever has begun it leads; the other one is wherever he is.

CKQ4HeroTwisterCpnt* CKHkQ4Hero::GetTwister() const
{
    return static_cast<CKGrpQ4Hero*>(m_pHeroGroup)->m_pTwisterState;
}

bool CKHkQ4Hero::CanTwister()
{
    const auto* pPartner = CastTo<CKHkQ4Hero>(GetPartner());
    if (!GetTwister() || !pPartner || !CanStartTwister(true))
        return false;
    const bool bTwists = m_Flags.Has(HeroState::Twisting);
    const bool bPartnerTwists = pPartner->m_Flags.Has(HeroState::Twisting);
    if (!bTwists && !bPartnerTwists)
    {
        const bool bBegins = m_Flags.Has(HeroFightState::SpinInput) && pPartner->CanStartTwister(true);
        m_Flags.Set(HeroFightState::LeadsTwister, bBegins);
        return bBegins;
    }
    m_Flags.KeepIf(bTwists, HeroFightState::LeadsTwister);
    return !GetTwister()->IsOver() && (bPartnerTwists || m_Flags.Has(HeroFightState::LeadsTwister));
}

void CKHkQ4Hero::ActionTwister(CKStatePhase a_ePhase)
{
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        BeginTwister();
        break;
    case CKStatePhase::Update:
        UpdateTwister();
        break;
    case CKStatePhase::Leave:
        EndTwister();
        break;
    }
}

void CKHkQ4Hero::BeginTwister()
{
    m_eAct = HeroAct::TwisterStart;
    HoldFeet(true);
    Land();
    m_fSpeed = 0.0f;
    m_Flags.Set(HeroState::Twisting);
    m_Flags.Set(HeroMode::NoNodeOffset);
    m_Flags.Clear(HeroState::ClipEnds); // that was another clip
    if (const CKHeroAccess* pSecond = m_pHeroGroup->GetHero(1))
        m_fCollisionRadiusNow = pSecond->Self().m_Tuning.m_fCollisionRadius;
    if (!m_Flags.Has(HeroFightState::LeadsTwister))
        return;
    m_pHeroGroup->SetHeroSwitchLocked(*GetTwister(), true);
    GetTwister()->StartSpin(m_vPosition);
}

void CKHkQ4Hero::UpdateTwister()
{
    CKQ4HeroTwisterCpnt& rTwister = *GetTwister();
    const bool bLeads = m_Flags.Has(HeroFightState::LeadsTwister);
    if (m_eAct == HeroAct::TwisterStart && ClipEnds())
    {
        m_eAct = HeroAct::Twister;
        SetModelHidden(*GetTwister(), true);
        m_Flags.Clear(HeroState::IgnoresWish);
        if (bLeads)
            rTwister.BeginSpin(m_vPosition, m_vDirection);
        else
        {
            StandWithPartner();
            SetVolumesOn(false); // which would push the partner away
        }
    }
    if (m_eAct != HeroAct::Twister)
        return;
    m_Move.m_fWantedSpeed = 0.0f; // his legs do nothing
    if (!bLeads)
        return StandWithPartner();
    rTwister.m_fElapsed += GetFrameTime();
    const auto* pFriend = CastTo<CKHkQ4Hero>(GetPartner());
    const bool bFriendHelps = pFriend && pFriend->IsControlled() && pFriend->m_Flags.Has(HeroFight::AttackPressed);
    rTwister.UpdateSpin(m_Flags.Has(HeroFightState::BoostInput) || bFriendHelps);
    m_vPushB = rTwister.SteerSpin(m_vInputDirection, m_vPosition);
    LookAlong(m_vPushB);
}

void CKHkQ4Hero::StandWithPartner()
{
    if (const CKHkHeroBase* pPartner = GetPartner())
        PlaceOnGround(pPartner->m_vPosition, pPartner->m_vDirection, true);
}

void CKHkQ4Hero::EndTwister()
{
    constexpr f32 k_fStep = 2.0f; // out of the leader's place
    if (m_Flags.Has(HeroFightState::LeadsTwister))
    {
        m_pHeroGroup->SetHeroSwitchLocked(*GetTwister(), false);
        GetTwister()->EndSpin();
    }
    else
    {
        StandWithPartner();
        SetVolumesOn(true);
        m_fSpeed = k_fStep;
    }
    m_fCollisionRadiusNow = m_Tuning.m_fCollisionRadius;
    SetModelHidden(*GetTwister(), false);
    HoldFeet(false);
    m_Flags.Clear(HeroState::Twisting, HeroMode::NoNodeOffset, HeroFightState::LeadsTwister);
}
