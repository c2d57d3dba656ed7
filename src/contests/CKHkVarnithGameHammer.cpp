#include "contests/CKHkVarnithGameHammer.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "camera/CKCamera.h"
#include "camera/CKQuakeCameraLauncher.h"
#include "core/CKApproach.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKUtils.h"
#include "engine/CKLocTextAccessor.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKHeroAccess.h"
#include "render/CAnimationDictionary.h"
#include "render/CNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkVarnithGameHammer> s_Descriptor;

namespace
{
enum Category : u32 // of results
{
    k_Difficulty,
    k_Distance,
    k_Speed,
    k_Aim,
};
constexpr f32 k_fMostAngle = 45.0f; // of the needle
constexpr f32 k_fToTarget = 30.0f;
} // namespace

void CKHkVarnithGameHammer::Row::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fSwing, m_fSwingGain, m_fWindow, m_fSpeedGain, m_fSpeedLoss, m_fFastSpeed);
}

void CKHkVarnithGameHammer::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_vStart, m_vWaitEye, m_vWaitTarget, m_vFlightEye, m_vFlightOffset, m_vLandEye, m_vLandTarget,
                 m_fLandHold, m_fLandSpeed, m_fLandTilt, m_fShake, m_fFlightSpeed, m_fFlightSpin, m_fWhooshPoint,
                 m_fWhooshLow, m_fWhooshHigh, m_fCurveTime, m_fCurveScale, m_fArcTime, m_fArcScale, m_fFoulLine,
                 m_vFieldSize, m_fShortest, m_fFarthest, m_fPrecisionPenalty, m_fSlowTurn, m_fFastTurn, m_ui8Attempts,
                 m_fDrift);
    a_rIo.Unused<f32>();
    a_rIo.Fields(m_aRows);
    a_rIo.Unused<std::array<CKVector3, 2>>();
    for (CKContestFigure& rThing : m_aThings)
        a_rIo.Fields(rThing.m_pClips);
    a_rIo.Fields(m_Heroes.m_apClips);
    for (CKContestFigure& rThing : m_aThings)
        a_rIo.Fields(rThing.m_pNode);
    a_rIo.Unused<CNode*>();
    a_rIo.Unused<CNode*>();
    a_rIo.Fields(m_Dial.m_pRing, m_Dial.m_pNeedle, m_View.m_pCamera, m_pQuake, m_pSpinFx, m_apHitFx, m_pMissFx,
                 m_pButtonIcon, m_pSpinIcon, m_pSounds, m_aEvents, m_pPrompts, m_Voice.m_pLauncher, m_fWildThrow,
                 m_fPoorScore, m_fStrongSpeed, m_fPoorAim);
}

// --- Turns

void CKHkVarnithGameHammer::SetUp()
{
    m_bWatched = false;
    for (const u32 player : {1, 0})
    {
        m_Heroes.Place(player, m_vStart + CKVector3{f32(2 * player), 0, 0}, {-1, 0, 0});
        m_Heroes.Play(player, k_Wait, 0.0f);
    }
    for (const Sound eLoop : {k_Ticking, k_Flight})
        if (CKSound* pSound = GetListItem(m_pSounds, eLoop))
            pSound->AttachToNode(m_aThings[k_Missile].m_pNode);
    m_Heroes.ShowOnly(0);
    ResetThings();
}

void CKHkVarnithGameHammer::Prepare()
{
    m_bWatched = true;
    StartTurns(m_ui8Attempts);
}

void CKHkVarnithGameHammer::BeginTurn()
{
    m_bStarted = m_bEnded = m_bReleased = false;
    m_fSpeed = m_fShownSpeed = m_fDistance = 0.0f;
    m_fPrecision = 1.0f;
    m_fAngle = k_fMostAngle;
    m_eFlight = Flight::None;
    m_eView = View::Thrower;
    m_fTilt = 0.0f;
    m_Heroes.Place(GetPlayer(), m_vStart, {-1, 0, 0});
    m_eState = State::Waits;
    m_Heroes.Play(GetPlayer(), k_Wait, 0.0f);
    ResetThings();
}

void CKHkVarnithGameHammer::Begin()
{
    constexpr f32 k_fTimeToStart = 10.0f;
    m_bStarted = true;
    m_Button.Forget();
    ShowButton({&m_pButtonIcon, 1});
    Game().StartEventTimer(k_fTimeToStart);
    m_aEvents[k_Started].Send(this);
}

void CKHkVarnithGameHammer::OnTimeUp()
{
    if (!m_bStarted || m_bEnded || m_eState != State::Waits)
        return;
    HideIcons();
    EndThrow();
}

void CKHkVarnithGameHammer::Play(const CKContestTime& a_rTime)
{
    const bool bWhirls = m_eState == State::Spins;
    const bool bLoops = bWhirls || m_eState == State::Waits || m_eState == State::Watches;
    m_Heroes.Advance(GetPlayer(), a_rTime.m_fGame * (bWhirls ? 0.5f + GetPower() : 1.0f), !bLoops);
    const bool bClipOver = m_Heroes.IsClipOver(GetPlayer());
    switch (m_eState)
    {
    case State::Waits:
        WaitForStart();
        break;
    case State::PicksUp:
        if (bClipOver)
            Enter(State::GetsReady);
        break;
    case State::GetsReady:
        if (bClipOver)
            Enter(State::WindsUp);
        break;
    case State::WindsUp:
        if (bClipOver)
            Enter(State::Spins);
        break;
    case State::Spins:
        WhirlRound(a_rTime);
        break;
    case State::Releases:
        if (bClipOver)
            ThrowHammer();
        break;
    case State::Watches:
        Fly(a_rTime);
        break;
    }
    HoldHammer();
    AnimateFigures(a_rTime.m_fGame);
    if (m_bWatched)
        ShowView(a_rTime.m_fGame);
    if (m_bEnded)
        FinishTurn(a_rTime.m_fUnscaled);
}

// --- The throw

void CKHkVarnithGameHammer::Enter(State a_eState)
{
    constexpr f32 k_fFade = 0.02f;
    m_eState = a_eState;
    m_Heroes.Play(GetPlayer(), u32(a_eState), k_fFade);
    switch (a_eState)
    {
    case State::GetsReady:
        PlayClip(k_Missile, k_IsHeld, 0.0f);
        ShowSpinIcon();
        break;
    case State::WindsUp:
        Game().ShowPlayerGauges(GetGauges(), 0.0f, 1.0f);
        m_aEvents[k_Whirls].Send(this);
        break;
    case State::Spins:
        m_fSwing = GetRow(m_aRows).m_fSwing;
        m_fSinceSwing = m_fSinceStep = 0.0f;
        m_Dial.m_fSide = -1.0f;
        m_bWhooshDue = false;
        m_Button.Forget();
        ShowButton({});
        break;
    case State::Releases:
        m_Dial.Hide();
        SetTicking(false);
        HideIcons();
        Game().HidePlayerGauges(GetGauges());
        break;
    default:
        break;
    }
}

void CKHkVarnithGameHammer::WaitForStart()
{
    if (!m_bStarted || m_bEnded)
        return;
    Game().ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachAlways, GetPlayer());
    if (m_Button.Hear(m_aIcons[k_ButtonRow].IsHeld()) != CKContestButton::Grip::Held)
        return;
    Game().StopEventTimer();
    m_aIcons[k_ButtonRow].Hide(*this);
    Enter(State::PicksUp);
}

// Once he has let go he still turns to the target.
void CKHkVarnithGameHammer::WhirlRound(const CKContestTime& a_rTime)
{
    if (!m_bReleased)
    {
        GainSpeed(a_rTime.m_fUnscaled);
        SwingNeedle(a_rTime.m_fUnscaled);
        HearButton(a_rTime.m_ui32Sixtieths);
    }
    if (m_pSpinFx && IsFast() && a_rTime.m_fGame > 0.0f)
        m_pSpinFx->AddTrailParticle(m_Heroes.GetPoint(GetPlayer()));
    Whoosh();
    const f32 turns = std::floor(m_Heroes.CountClips(GetPlayer()));
    if (!m_bReleased)
        m_fTurns = turns;
    else if (turns > m_fTurns)
        Enter(State::Releases);
}

void CKHkVarnithGameHammer::GainSpeed(f32 a_fSeconds)
{
    constexpr f32 k_fGaugeSpeed = 30.0f, k_fPatience = 1.0f;
    const Row& rRow = GetRow(m_aRows);
    m_fSinceStep += a_fSeconds;
    if (m_aIcons[k_SpinRow].TakePresses() > 0) // however many: he may have begun too early
    {
        m_fSpeed = std::min(m_fSpeed + rRow.m_fSpeedGain, 100.0f);
        m_fSinceStep = 0.0f;
    }
    else if (m_fSinceStep > k_fPatience)
        m_fSpeed = std::max(m_fSpeed - a_fSeconds * rRow.m_fSpeedLoss, 0.0f);
    m_fShownSpeed = MoveTowards(m_fShownSpeed, m_fSpeed, k_fGaugeSpeed * a_fSeconds);
    Game().SetPlayerGauges(GetGauges(), m_fShownSpeed * 0.01f, 1.0f);
}

void CKHkVarnithGameHammer::SwingNeedle(f32 a_fSeconds)
{
    const Row& rRow = GetRow(m_aRows);
    m_fSinceSwing += a_fSeconds;
    if (m_fSinceSwing > 1.0f)
    {
        m_fSwing = rRow.m_fSwing + rRow.m_fSwingGain * GetPower();
        m_fSinceSwing = 0.0f;
    }
    m_Dial.Swing(m_fAngle, m_fSwing * a_fSeconds, -k_fMostAngle, k_fMostAngle);
    ShowDial();
}

// As long as he holds it he comes closer to the line.
void CKHkVarnithGameHammer::HearButton(u32 a_ui32Sixtieths)
{
    using Grip = CKContestButton::Grip;
    const Grip eGrip = m_Button.Hear(m_aIcons[k_ButtonRow].IsHeld());
    if (eGrip == Grip::Held)
        m_Heroes.MoveBy(GetPlayer(), {-0.01f * m_fDrift * f32(a_ui32Sixtieths), 0, 0});
    if (m_Heroes.GetPoint(GetPlayer()).x < m_fFoulLine)
    {
        m_aEvents[k_Foul].Send(this);
        LetGo(1.0f);
    }
    else if (eGrip == Grip::LetGo)
        LetGo(IsAimed() ? std::abs(m_fAngle) / k_fMostAngle : 1.0f);
}

void CKHkVarnithGameHammer::LetGo(f32 a_fPrecision)
{
    m_bReleased = true;
    m_fPrecision = a_fPrecision;
}

void CKHkVarnithGameHammer::ThrowHammer()
{
    HoldHammer(); // up to the clip's end
    Enter(State::Watches);
    m_eFlight = Flight::InAir;
    m_eView = View::Hammer;
    m_vThrown = GetPoint(k_Missile);
    m_fFlightTime = 0.0f;
    m_aEvents[k_LetsGo].Send(this);
    PlaySound(k_Shout, m_Heroes.GetPoint(GetPlayer()));
    LoopListSound(m_pSounds, k_Flight);
    if (m_fPrecision * 90.0f > m_fWildThrow)
        Comment({k_Hopeless, k_HeadsDown}, {k_PoorThing, k_Hopeless, k_HeadsDown});
}

// --- The flight

void CKHkVarnithGameHammer::Fly(const CKContestTime& a_rTime)
{
    if (m_eFlight == Flight::Hit)
        return RollAway(a_rTime);
    if (m_eFlight != Flight::InAir)
        return;
    constexpr f32 k_fStep = 1.0f / 60.0f; // or it might pass through the target between two pictures
    for (f32 left = a_rTime.m_fGame; left > 0.0f && m_eFlight == Flight::InAir; left -= k_fStep)
        FlyOn(std::min(left, k_fStep));
    if (m_eFlight == Flight::InAir)
        TurnHammer(k_vWorldUp, a_rTime.m_ui32Sixtieths);
}

void CKHkVarnithGameHammer::FlyOn(f32 a_fSeconds)
{
    m_fFlightTime += a_fSeconds;
    const CKVector3 vPoint = GetFlightPoint();
    if (IsHit(vPoint))
        return Hit(vPoint);
    if (vPoint.y < m_vStart.y)
        return Miss(vPoint);
    if (CNode* pHammer = m_aThings[k_Missile].m_pNode)
        pHammer->SetPosition(vPoint);
}

// A slow one soon comes down again; one that was badly aimed flies a curve.
CKVector3 CKHkVarnithGameHammer::GetFlightPoint() const
{
    constexpr f32 k_fSlow = 0.2f, k_fLeastScale = 0.1f; // or it would never come down
    const f32 scale = std::max(k_fLeastScale, m_fArcScale);
    const auto getArc = [this](f32 a_fHalfTime)
    {
        const f32 left = m_fFlightTime - a_fHalfTime;
        return a_fHalfTime * a_fHalfTime - left * left;
    };
    const f32 rise = IsFast() ? getArc(m_fArcTime) * scale : getArc(k_fSlow * m_fArcTime) * scale / k_fSlow;
    const f32 aside = getArc(m_fCurveTime) * m_fCurveScale * m_fPrecision;
    return m_vThrown + CKVector3{-m_fFlightTime * m_fFlightSpeed, rise, -aside};
}

// Also by a wild throw that swings back behind it.
bool CKHkVarnithGameHammer::IsHit(const CKVector3& a_vPoint) const
{
    constexpr f32 k_fMargin = 0.2f;
    const CKVector3 vOff = a_vPoint - GetPoint(k_Target);
    return vOff.x <= 0.5f * m_vFieldSize.z + k_fMargin && std::abs(vOff.y) <= 0.5f * m_vFieldSize.y &&
           std::abs(vOff.z) <= 0.5f * m_vFieldSize.x;
}

void CKHkVarnithGameHammer::Hit(const CKVector3& a_vPoint)
{
    m_eFlight = Flight::Hit;
    m_fSinceHit = 0.0f;
    m_fDistance = std::lerp(m_fShortest, m_fFarthest, (1.0f - 0.01f * m_fPrecisionPenalty * m_fPrecision) * GetPower());
    m_fTurnSpeed = 15.0f * std::lerp(m_fSlowTurn, m_fFastTurn, RandFraction());
    PlayClip(k_Target, k_IsStruck);
    if (m_pQuake)
        m_pQuake->Launch();
    m_aEvents[k_Hit].Send(this);
    for (CParticlesNodeFx* pEffect : m_apHitFx)
        EmitAt(pEffect, a_vPoint);
    StopListSound(m_pSounds, k_Flight);
    PlaySound(k_Gong, a_vPoint);
    if (m_fSpeed > m_fStrongSpeed)
        Comment({k_Splendid, k_WellAimed}, {k_Strong, k_Splendid, k_WellAimed});
}

void CKHkVarnithGameHammer::Miss(const CKVector3& a_vPoint)
{
    m_eFlight = Flight::Missed;
    m_fSpeed = 0.0f;
    m_fPrecision = 1.0f;
    m_aEvents[k_Miss].Send(this);
    if (CNode* pHammer = m_aThings[k_Missile].m_pNode)
    {
        pHammer->ResetMatrix();
        pHammer->SetPosition(a_vPoint);
    }
    EmitAt(m_pMissFx, a_vPoint);
    StopListSound(m_pSounds, k_Flight);
    PlaySound(k_Thud, a_vPoint);
    Comment({k_Hopeless, k_Lost}, {k_PoorThing, k_Hopeless, k_Lost});
    PlayClip(k_Judge, k_Notes);
}

// As far as the throw was good. Where the target stops, the hammer jumps off.
void CKHkVarnithGameHammer::RollAway(const CKContestTime& a_rTime)
{
    constexpr f32 k_fRollSpeed = 40.0f, k_fCreep = 10.0f;
    constexpr CKVector3 k_vTumble = {0.57735f, 0.57735f, 0.57735f};
    const f32 seconds = a_rTime.m_fGame;
    CNode* pHammer = m_aThings[k_Missile].m_pNode;
    CNode* pTarget = m_aThings[k_Target].m_pNode;
    m_fSinceHit += seconds;
    const f32 left = GetPoint(k_Target).x - (m_vStart.x - k_fToTarget - m_fDistance);
    const bool bHolds = m_fSinceHit < m_fLandHold;
    if (pTarget && left > 0.0f)
    {
        const CKVector3 vStep = {-std::min(k_fRollSpeed * seconds, left), 0, 0};
        pTarget->SetPosition(pTarget->GetPosition() + vStep);
        pTarget->RotateInPlace(k_vWorldUp, m_fTurnSpeed * seconds);
        if (pHammer)
            pHammer->SetPosition(pHammer->GetPosition() + vStep);
    }
    else if (pHammer && (m_eView != View::Judge || !IsWild()))
    {
        pHammer->SetPosition(pHammer->GetPosition() +
                             CKVector3{-k_fCreep * m_fPrecision, m_fFlightSpeed, m_fFlightSpeed} * seconds);
        TurnHammer(k_vTumble, a_rTime.m_ui32Sixtieths);
    }
    if (!bHolds && m_aui8Clips[k_Judge] == k_Idle && !m_bEnded)
        CallJudge();
}

// --- The judge

// A wild throw comes down on his head.
void CKHkVarnithGameHammer::CallJudge()
{
    constexpr f32 k_fAbove = 30.0f;
    m_eView = View::Judge;
    if (!IsWild())
        return PlayClip(k_Judge, k_Acts);
    Put(k_Missile, GetPoint(k_Judge) + k_vWorldUp * k_fAbove, 0.0f);
    PlayClip(k_Missile, k_Falls, 0.0f);
    PlayClip(k_Judge, k_IsHit);
}

void CKHkVarnithGameHammer::AnimateFigures(f32 a_fSeconds)
{
    for (const Thing eThing : {k_Missile, k_Target})
        m_aThings[eThing].Advance(a_fSeconds, m_aui8Clips[eThing] != 0);
    const bool bHeadHit = m_aui8Clips[k_Missile] == k_Falls && m_aThings[k_Missile].IsClipOver();
    if (bHeadHit && m_aui8Clips[k_Friend] == k_Idle && !m_bEnded)
    {
        PlaySound(k_Thud, GetPoint(k_Judge));
        PlayClip(k_Friend, k_Acts);
    }
    for (const Thing eFigure : {k_Judge, k_Friend})
        if (Act(eFigure, a_fSeconds))
            EndThrow();
}

// True: he has done all that he has to do.
bool CKHkVarnithGameHammer::Act(Thing a_eFigure, f32 a_fSeconds)
{
    const u8 ui8Clip = m_aui8Clips[a_eFigure];
    m_aThings[a_eFigure].Advance(a_fSeconds, ui8Clip != k_Idle);
    if (!m_aThings[a_eFigure].IsClipOver())
        return false;
    if (ui8Clip == k_Acts)
        PlayClip(a_eFigure, k_Notes);
    else if (ui8Clip == k_Notes)
        PlayClip(a_eFigure, k_Idle);
    else if (ui8Clip == k_IsHit)
    {
        m_aui8Clips[a_eFigure] = k_LiesThere;
        m_aEvents[k_JudgeIsHit].Send(this);
    }
    return ui8Clip == k_Notes;
}

// --- The result

void CKHkVarnithGameHammer::EndThrow()
{
    m_bEnded = true;
    const u32 player = GetPlayer();
    m_Results.At(player, k_Difficulty) = f32(m_ui8Difficulty);
    m_Results.At(player, k_Distance) = m_fDistance;
    m_Results.At(player, k_Speed) = m_fSpeed;
    m_Results.At(player, k_Aim) = (1.0f - m_fPrecision) * 100.0f;
    CommentResult();
}

// Also after a comment on the throw, once that is over.
void CKHkVarnithGameHammer::CommentResult()
{
    if (!m_Voice.IsSilent())
        return;
    const f32 points = f32(m_Results.GetPoints(GetPlayer()));
    if (m_fSpeed > m_fStrongSpeed && m_Results.At(GetPlayer(), k_Aim) < m_fPoorAim)
        Say({k_Splendid}, {k_Strong, k_Splendid, k_StrongButWild});
    else if (points < (Game().IsEventGame() ? m_fPoorScore : m_fGoal))
        Say({k_Hopeless, k_TooShort}, {k_PoorThing, k_Hopeless, k_TooShort});
}

void CKHkVarnithGameHammer::Comment(std::initializer_list<u8> a_aui8InEvents, std::initializer_list<u8> a_aui8InStory)
{
    if (!m_Voice.HasSpoken())
        Say(a_aui8InEvents, a_aui8InStory);
}

void CKHkVarnithGameHammer::Say(std::initializer_list<u8> a_aui8InEvents, std::initializer_list<u8> a_aui8InStory)
{
    m_Voice.SayOneOf(Game().IsEventGame() ? a_aui8InEvents : a_aui8InStory);
}
