#include "enemies/CKHkMovableCharacter.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "enemies/CKPathStepCpnt.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"

#include <cmath>

using Character = CKHkMovableCharacter;

constexpr f32 k_fStartledTurnRate = k_fTwoPi;

const std::array<CKStateSwitch<Character>::Handler, Character::k_StateCount> Character::k_aStates = {
    &Character::StateWanderGround, &Character::StateFollowPath,  &Character::StateWanderAir, &Character::StatePause,
    &Character::StateRepelled,     &Character::StateHitReaction, &Character::StateWatchHero};

// --- On his way

u8 Character::StateWanderGround(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Update)
        Wander(a_pTimer->FrameTime());
    else
        BeginOrEndWay(a_ePhase);
    return k_WandersOnGround;
}

u8 Character::StateWanderAir(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Update)
        Wander(a_pTimer->FrameTime());
    else
        BeginOrEndWay(a_ePhase);
    return k_WandersInAir;
}

u8 Character::StateFollowPath(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase != CKStatePhase::Update)
        BeginOrEndWay(a_ePhase);
    else if (m_Values.m_fMoveSpeed == 0.0f)
        Idle(a_pTimer->FrameTime());
    else
    {
        m_Run.m_eGait = k_Walk;
        StepAlongPath(m_Values.m_fMoveSpeed, m_Values.m_fAcceleration, a_pTimer->FrameTime());
    }
    return k_FollowsPath;
}

void Character::BeginOrEndWay(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_Run.m_fTimer = RollBetween(m_Values.m_fLegMinimum, m_Values.m_fLegMaximum);
        return;
    }
    Set(k_HasDecided, false);
    StopListSound(m_pSounds, k_WalkSound);
    StopListSound(m_pSounds, k_RunSound);
}

void Character::Wander(f32 a_fFrameTime)
{
    if (m_Values.m_fMoveSpeed == 0.0f)
        return Idle(a_fFrameTime);
    m_Run.m_eGait = k_Walk;
    const f32 speed = m_Run.m_Speed.current, acceleration = m_Values.m_fAcceleration;
    if (Has(k_MayPause) && IsTargetWithin(2.0f * speed * speed / std::max(acceleration, 0.01f)))
        DecideToPause();
    Accelerate(Is(k_WillPause) ? 0.0f : m_Values.m_fMoveSpeed, acceleration, a_fFrameTime);

    if (const CKVector3 vAway = Advance(a_fFrameTime); vAway != CKVector3() && Has(k_OnGround))
    {
        SetTarget(KeepOnGround(m_pNode->GetPosition() + TurnAside(vAway) * m_Values.m_fLegMinimum));
        Set(k_HasDecided, false);
    }
    else if (HasArrived())
    {
        DecideToPause();
        Set(k_IsPausing, Is(k_WillPause));
        Set(k_WillPause | k_HasDecided, false);
        PickTarget(GetForward());
    }
    TurnTowards(m_Run.m_vTarget - m_pNode->GetPosition(), m_Values.m_fTurnRate, a_fFrameTime);
}

// Who never walks stands and pauses by turns.
void Character::Idle(f32 a_fFrameTime)
{
    m_Run.m_eGait = k_Stand;
    LoopMoveSound();
    m_Run.m_fTimer -= a_fFrameTime;
    if (m_Run.m_fTimer > 0.0f)
        return;
    if (RandFraction() <= m_Values.m_fPauseChance)
        Set(k_IsPausing);
    else
        m_Run.m_fTimer = RollBetween(m_Values.m_fLegMinimum, m_Values.m_fLegMaximum);
}

u8 Character::StatePause(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_Run.m_fTimer = RollBetween(m_Values.m_fPauseMinimum, m_Values.m_fPauseMaximum);
        PlayListSound(m_pSounds, RandInt() > k_i32RandMax / 2 ? k_PauseSound : k_OtherPauseSound);
    }
    else if (a_ePhase == CKStatePhase::Update)
        Pause(a_pTimer->FrameTime());
    return k_Pauses;
}

void Character::Pause(f32 a_fFrameTime)
{
    m_Run.m_eGait = k_Stand;
    StandStill();
    m_Run.m_fTimer -= a_fFrameTime;
    if (m_Run.m_fTimer >= 0.0f || (HasStations() && m_Values.m_fPauseMaximum == 0.0f))
        return;
    Set(k_IsPausing, false);
    if (CountReleased() < 0)
        m_Run.m_ui8ReleasedSteps = m_Run.m_ui8PassedSteps;
}

// --- Scared

u8 Character::StateRepelled(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_Run.m_fTimer = m_Values.m_fWanderAngle;
        PlayListSound(m_pSounds, k_StartledSound);
        StopListSound(m_pSounds, k_WalkSound);
        LoopListSound(m_pSounds, k_RunSound);
    }
    else if (a_ePhase == CKStatePhase::Leave)
        StopListSound(m_pSounds, k_RunSound);
    else
        Flee(a_pTimer->FrameTime());
    return k_Flees;
}

// He turns on the spot, and then runs as far as he can.
void Character::Flee(f32 a_fFrameTime)
{
    m_Run.m_eGait = k_Run;
    if (!HasStations()) // they hold him
        Set(k_IsPausing | k_WillPause, false);
    if (m_Values.m_fMoveSpeed == 0.0f)
        return Set(k_IsScared, !IsClipOver(a_fFrameTime));
    if (m_pPath)
    {
        StepAlongPath(m_Values.m_fRunSpeed, m_Values.m_fRunAcceleration, a_fFrameTime);
        m_Run.m_fTimer -= a_fFrameTime;
        return Set(k_IsScared, m_Run.m_fTimer >= 0.0f);
    }
    if (!TurnTowards(m_Run.m_vFlight, k_fStartledTurnRate, a_fFrameTime))
        return;
    Accelerate(m_Values.m_fRunSpeed, m_Values.m_fRunAcceleration, a_fFrameTime);
    const CKVector3 vAway = Advance(a_fFrameTime);
    if (!Has(k_OnGround)) // nothing stops a bird: it flees as long as somebody is near
        return Set(k_IsScared, false);
    if (vAway == CKVector3())
        return;
    Set(k_IsScared, false);
    m_Run.m_Speed.current = m_Values.m_fMoveSpeed;
    PickTarget(TurnAside(vAway));
}

// --- Touched

u8 Character::StateHitReaction(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        Set(k_IsScared, false);
        StandStill();
        m_Run.m_eGait = k_Stand;
        m_Run.m_vRemembered = GetForward();
    }
    else if (a_ePhase == CKStatePhase::Update)
        React(a_pTimer->FrameTime());
    return k_Reacts;
}

// He makes way for his like. At all others he looks, reacts, and looks back to where he was going.
void Character::React(f32 a_fFrameTime)
{
    const CKHkBase* pToucher = m_Run.m_pToucher && m_Run.m_pToucher->m_pNode ? m_Run.m_pToucher : nullptr;
    const CKVector3 vAway =
        pToucher ? m_pNode->GetPosition() - pToucher->m_pNode->GetWorldPosition() : m_Run.m_vRemembered;
    if (IsA<CKHkMovableCharacter>(pToucher))
        return Set(k_IsTouched, !TurnTowards(vAway, m_Values.m_fTurnRate, a_fFrameTime));

    const bool bFaces = Has(k_FacesToucher) && pToucher;
    if (m_Run.m_eGait == k_React)
    {
        if (!IsClipOver(a_fFrameTime))
            return;
        m_Run.m_eGait = k_Stand;
        Set(k_IsTouched, bFaces);
        if (m_Values.m_fMoveSpeed != 0.0f)
            PickTarget(bFaces ? vAway : GetForward());
    }
    else if (bFaces && Is(k_HasToFace))
    {
        if (!TurnTowards(-vAway, k_fStartledTurnRate, a_fFrameTime))
            return;
        m_Run.m_eGait = k_React;
        PlayListSound(m_pSounds, k_ReactSound);
        Set(k_HasToFace, false);
    }
    else if (!bFaces)
        m_Run.m_eGait = k_React;
    else
        Set(k_IsTouched, !TurnTowards(m_Run.m_vRemembered, k_fStartledTurnRate, a_fFrameTime));
}

// --- A player's hero

u8 Character::StateWatchHero(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_Run.m_vHome = m_pNode->GetPosition();
        m_Run.m_vHomeForward = GetForward();
        m_Run.m_eWatch = Has(k_WalksUp) ? Watch::WalksUp : Watch::Looks;
        m_Run.m_pWatched = nullptr;
        m_Run.m_fWatchTime = 0.0f;
        StandStill();
        m_PathFinding.SetPosition(m_Run.m_vHome);
    }
    else if (a_ePhase == CKStatePhase::Leave)
    {
        m_pNode->SetPosition(m_Run.m_vHome);
        Face(m_Run.m_vHomeForward);
    }
    else if (m_Run.m_eWatch == Watch::Looks)
        LookAtHero(a_pTimer->FrameTime());
    else if (m_Run.m_eWatch == Watch::WalksUp)
        WalkUpToHero(a_pTimer->FrameTime());
    else
        ReturnHome(a_pTimer->FrameTime());
    return k_WatchesHero;
}

void Character::GoHome()
{
    m_Run.m_eWatch = Watch::Returns;
    m_Run.m_fWatchTime = 0.0f;
}

void Character::LookAtHero(f32 a_fFrameTime)
{
    m_Run.m_eGait = k_Watch;
    StandStill();
    m_Run.m_fWatchTime += a_fFrameTime;
    const CKHeroAccess* pHero = GetWatchedHero();
    const CKVector3 vWay = pHero ? pHero->GetPosition() - m_pNode->GetPosition() : CKVector3();
    TurnTowards(vWay, m_Values.m_fWatchTurnRate, a_fFrameTime);
    const bool bHasSeenEnough = Has(k_WalksUp) ? m_Run.m_fWatchTime >= m_Values.m_fWatchTime
                                               : !pHero || LengthVector3(vWay) >= m_Values.m_fGiveUpDistance;
    if (bHasSeenEnough)
        GoHome();
}

// Where there is no way to him, he watches him from there.
void Character::WalkUpToHero(f32 a_fFrameTime)
{
    const CKHeroAccess* pHero = GetWatchedHero();
    if (!pHero)
        return GoHome();
    const CKVector3 vFrom = m_pNode->GetPosition(), vHero = pHero->GetPosition();
    CKVector3 vTo = vFrom;
    const bool bTouched = Has(k_MindsTouch) && Is(k_IsTouched);
    if (!FollowRoute(vHero, vTo, a_fFrameTime) || DistanceVector3(vTo, vHero) <= m_Values.m_fStopDistance || bTouched)
        m_Run.m_eWatch = Watch::Looks;
    else
    {
        m_Run.m_eGait = k_Walk;
        TurnTowards(vTo - vFrom, m_Values.m_fWatchTurnRate, a_fFrameTime);
        m_pNode->SetPosition(vTo);
    }
    if (DistanceVector3(vTo, m_Run.m_vHome) >= m_Values.m_fRoamDistance ||
        DistanceVector3(vTo, vHero) >= m_Values.m_fGiveUpDistance)
        GoHome();
}

// When the way home is blocked for too long, he is put there.
void Character::ReturnHome(f32 a_fFrameTime)
{
    constexpr f32 k_fNearHome = 0.1f;
    const CKVector3 vFrom = m_pNode->GetPosition();
    CKVector3 vTo = vFrom;
    m_Run.m_fWatchTime += a_fFrameTime;
    if (!Has(k_WalksUp) || m_Run.m_fWatchTime > m_Values.m_fReturnTime)
        vTo = m_Run.m_vHome;
    else if (DistanceXZ(vFrom, m_Run.m_vHome) >= k_fNearHome)
    {
        const bool bWalks = FollowRoute(m_Run.m_vHome, vTo, a_fFrameTime);
        m_Run.m_eGait = bWalks ? k_Walk : k_Stand;
        if (bWalks)
            TurnTowards(vTo - vFrom, m_Values.m_fWatchTurnRate, a_fFrameTime);
    }
    m_pNode->SetPosition(vTo);
    if (DistanceXZ(vTo, m_Run.m_vHome) >= k_fNearHome)
        return;
    m_Run.m_eGait = k_Stand;
    StandStill();
    if (TurnTowards(m_Run.m_vHomeForward, m_Values.m_fWatchTurnRate, a_fFrameTime))
        Set(k_HasNoticed, false);
}
