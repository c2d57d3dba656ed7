#include "contests/CKHkVarnithGameJump.h"

#include "audio/CKSoundList.h"
#include "camera/CKCamera.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKUtils.h"
#include "engine/CKLocTextAccessor.h"
#include "fx/Chance.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKHeroAccess.h"
#include "input/CKSrvInput.h"
#include "render/CAnimationDictionary.h"
#include "render/CNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkVarnithGameJump> s_Descriptor;

namespace
{
enum Category : u32 // of results
{
    k_Difficulty,
    k_Distance,
    k_TakeoffSpeed,
    k_Precision,
    k_Flaps,
};
} // namespace

void CKHkVarnithGameJump::Row::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fSpeedGain, m_ui16AngleSpeed, m_fFlapLift, m_fFlapPush, m_fFlapPushTime, m_fFlapPause, m_fSpeedLoss);
}

void CKHkVarnithGameJump::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_Dial.m_pRing, m_Dial.m_pNeedle, m_ui8Attempts, m_fBoardDistance, m_fFoulMargin, m_vStart, m_vRunDir,
                 m_fFlightTimeScale, m_fSlowRecovery, m_fSpeedMin, m_fSpeedMax, m_ui8AngleTolerance, m_ui8AngleIdeal,
                 m_ui8AnglePenalty, m_fAngleTime, m_fPromptDistance, m_fStopDecel, m_fGravity, m_fSlowDistance,
                 m_fSlowTimeScale, m_aRows, m_ui16PrecisionPoints);
    a_rIo.Fields(m_View.m_pCamera, m_vCamStart, m_vCamAngleEye, m_fCamHeight, m_ui8CamTilt, m_fCamAngleTarget,
                 m_fCamFlightTarget, m_fCamStop, m_fCamDistStart, m_fCamDistBoard, m_fCamSide);
    a_rIo.Fields(m_Heroes.m_apClips, m_pRunFx, m_pTakeoffFx, m_pHopFx, m_pMarkFx, m_pRecordFx, m_fRecordDistance,
                 m_aEvents);
    a_rIo.Counted<u32>(m_HopCurve.m_aKeys);
    a_rIo.Fields(m_pSounds, m_ui8IconCount);
    for (auto& rapRow : m_aapIconData)
    {
        if (!a_rIo.IsReading())
            rapRow.resize(m_ui8IconCount);
        a_rIo.Elements(rapRow, m_ui8IconCount);
    }
    a_rIo.Fields(m_vIconRow, m_pJumpIconFx, m_vJumpIcon, m_pPrompts, m_fIconSize, m_fIconSpacing, m_Voice.m_pLauncher,
                 m_fGoodDistance);
}

// --- Turns

void CKHkVarnithGameJump::SetUp()
{
    m_bWatched = m_bStarted = false;
    m_eState = State::Waits;
    NormalizeVector3(m_vRunDir);
    m_Dial.Hide();
    HideMarks();
    for (const u32 player : {1, 0})
    {
        m_Heroes.Place(player, m_vStart - m_vRunDir * f32(1 + player), m_vRunDir);
        m_Heroes.Play(player, k_Stand, 0.0f);
    }
}

void CKHkVarnithGameJump::Prepare()
{
    SetUp();
    m_bWatched = true;
    StartTurns(m_ui8Attempts);
}

void CKHkVarnithGameJump::BeginTurn()
{
    const u32 player = GetPlayer();
    m_eState = State::Waits;
    m_bStarted = m_bCounted = m_bSlowed = m_bIconShown = false;
    m_fSpeed = m_fSpeedMin;
    m_fAngle = GetLowestAngle();
    m_Dial.m_fSide = 1.0f;
    m_fLanding = 0.0f;
    m_Dial.Hide();
    HideMarks();
    m_Heroes.Place(player, m_vStart, m_vRunDir);
    PlayClip(k_Stand, 0.0f);
    m_Results.At(player, k_Difficulty) = f32(m_ui8Difficulty);
}

void CKHkVarnithGameJump::Begin()
{
    m_bStarted = true;
    Game().ShowPlayerGauges(GetGauges(), m_fSpeedMin / std::max(m_fSpeedMax, 1.0f), 1.0f);
    m_aEvents[k_Started].Send(this);
}

void CKHkVarnithGameJump::Play(const CKContestTime& a_rTime)
{
    switch (m_eState)
    {
    case State::Waits:
        WaitForStart(a_rTime.m_fGame);
        break;
    case State::Runs:
        RunUp(a_rTime.m_fGame);
        break;
    case State::Aims:
        m_Heroes.Advance(GetPlayer(), a_rTime.m_fGame, true);
        Aim(a_rTime.m_fUnscaled);
        break;
    case State::Flies:
        Fly(a_rTime.m_fGame);
        break;
    case State::Landed:
        Recover(a_rTime);
        break;
    case State::Failed:
        RunOut(a_rTime);
        break;
    }
    if (m_bWatched)
        ShowView(a_rTime.m_fGame);
}

// --- The run-up

void CKHkVarnithGameJump::WaitForStart(f32 a_fSeconds)
{
    m_Heroes.Advance(GetPlayer(), a_fSeconds, m_ui32Clip == k_GetReady);
    if (!m_bStarted)
        return;
    if (m_ui32Clip != k_GetReady)
        return PlayClip(k_GetReady);
    if (!m_Heroes.IsClipOver(GetPlayer()))
        return;
    m_eState = State::Runs;
    m_Button.Forget();
    ShowIcons(k_RunRow);
    ShowLeapButton({});
    m_aEvents[k_RunsUp].Send(this);
}

void CKHkVarnithGameJump::RunUp(f32 a_fSeconds)
{
    constexpr CKContestHeroes::Gait k_aGaits[] = {{k_Jog, 4.0f}, {k_FastRun, 7.0f}, {k_Sprint, 15.0f}};
    const Row& rRow = GetRow(m_aRows);
    const u32 player = GetPlayer();
    m_fSpeed = std::min(m_fSpeed + f32(m_aIcons[k_RunRow].TakePresses()) * rRow.m_fSpeedGain, m_fSpeedMax);
    m_fSpeed = std::max(m_fSpeed - a_fSeconds * rRow.m_fSpeedLoss, m_fSpeedMin);
    Game().SetPlayerGauges(GetGauges(), m_fSpeed / std::max(m_fSpeedMax, 1.0f), 1.0f);
    m_Heroes.MoveBy(player, m_vRunDir * (m_fSpeed * a_fSeconds));
    if (m_Heroes.Run(player, k_aGaits, m_fSpeed, a_fSeconds))
        PlaySound(k_FirstStep + m_Heroes.GetFamily(player));
    if (m_pRunFx && a_fSeconds > 0.0f)
        m_pRunFx->AddTrailParticle(m_Heroes.GetPoint(player));

    const f32 distance = GetDistance(m_Heroes.GetPoint(player));
    if (distance >= m_fBoardDistance - m_fSlowDistance && !std::exchange(m_bSlowed, true))
        m_SlowMotion.Begin(std::max(m_fSlowTimeScale, 0.05f));
    if (distance > m_fBoardDistance + m_fFoulMargin)
    {
        Game().ShowEventFoulMessage(*this);
        m_Voice.Say(k_Foul);
        return EndRun();
    }
    HearButton(distance);
}

void CKHkVarnithGameJump::HearButton(f32 a_fDistance)
{
    const bool bNearBoard = a_fDistance > m_fBoardDistance - m_fPromptDistance;
    if (bNearBoard)
    {
        if (!std::exchange(m_bIconShown, true))
            ShowLeapButton({&m_pJumpIconFx, 1});
        m_aIcons[k_LeapRow].MoveTo(m_Heroes.GetPoint(GetPlayer()) + m_vJumpIcon);
        Game().ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachAlways, GetPlayer());
    }
    if (m_Button.Hear(m_aIcons[k_LeapRow].IsHeld()) != CKContestButton::Grip::Held)
        return;
    if (bNearBoard)
        return TakeOff();
    SayWhatWasWrong();
    EndRun();
}

// He stands on the board until the button is let go.
void CKHkVarnithGameJump::TakeOff()
{
    m_eState = State::Aims;
    m_fTime = m_fAngleTime;
    m_Results.At(GetPlayer(), k_TakeoffSpeed) = std::floor(m_fSpeed);
    m_aIcons[k_RunRow].Hide(*this);
    Game().HidePlayerGauges(GetGauges());
    m_SlowMotion.End();
    EmitAt(m_pTakeoffFx, m_Heroes.GetPoint(GetPlayer()));
    PlayClip(k_TakeOff, 0.1f);
    PlaySound(k_Drums);
    ShowDial();
}

// When his time is over the needle goes on to the next end, whatever he does, and there he has to leap. After a pause
// he waits for the button.
void CKHkVarnithGameJump::Aim(f32 a_fSeconds)
{
    using Grip = CKContestButton::Grip;
    const Grip eGrip = m_Button.Hear(m_aIcons[k_LeapRow].IsHeld());
    if (m_fTime >= 0.0f && eGrip != Grip::Held && eGrip != Grip::LetGo)
        return ShowDial();
    m_fTime -= a_fSeconds;
    const bool bLate = m_fTime < 0.0f;
    if (!bLate && eGrip == Grip::LetGo)
        return Leap();
    const bool bAtEnd = m_Dial.Swing(m_fAngle, f32(GetRow(m_aRows).m_ui16AngleSpeed) * a_fSeconds, GetLowestAngle(),
                                     GetSteepestAngle());
    if (bLate && bAtEnd)
    {
        m_fAngle = m_Dial.m_fSide < 0.0f ? GetSteepestAngle() : GetLowestAngle();
        return Leap();
    }
    ShowDial();
}

// --- The flight

void CKHkVarnithGameJump::Leap()
{
    const f32 tolerance = std::max(f32(m_ui8AngleTolerance), 1.0f);
    const f32 tooSteep = m_fAngle - f32(m_ui8AngleIdeal);
    const f32 share = 1.0f - std::min(std::abs(tooSteep) / tolerance, 1.0f);
    m_Results.At(GetPlayer(), k_Precision) = std::round(share * f32(m_ui16PrecisionPoints));
    const f32 lost = std::max(tooSteep, 0.0f) / tolerance * f32(m_ui8AnglePenalty) * 0.01f;
    const f32 speed = m_fSpeed * std::max(1.0f - lost, 0.0f);
    const f32 angle = m_fAngle * k_fDegreesToRadians;
    m_vVelocity = m_vRunDir * (std::cos(angle) * speed) + k_vWorldUp * (std::sin(angle) * speed);
    m_vFlight = m_Heroes.GetPoint(GetPlayer());
    m_fFlapPause = -1.0f;
    m_fFlapPush = 0.0f;
    m_eState = State::Flies;
    m_SlowMotion.Begin(GetFlightTimeScale());
    m_Dial.Hide();
    m_aIcons[k_LeapRow].Hide(*this);
    ShowIcons(k_FlapRow + m_Heroes.GetFamily(GetPlayer()));
    StopListSound(m_pSounds, k_Drums);
    PlaySound(k_Leap);
    m_aEvents[k_TakesOff].Send(this);
}

f32 CKHkVarnithGameJump::GetFlightTimeScale() const
{
    return std::max(m_fFlightTimeScale * 0.01f, 0.05f);
}

void CKHkVarnithGameJump::Fly(f32 a_fSeconds)
{
    constexpr f32 k_fLeast = 1.0f, k_fMore = 1.2f, k_fShortestPause = 0.1f; // or whoever flaps would never land
    const Row& rRow = GetRow(m_aRows);
    const f32 lift = rRow.m_fFlapLift / std::max(rRow.m_fFlapPause, k_fShortestPause);
    const f32 gravity = std::max({k_fLeast, k_fMore * lift, m_fGravity});
    const CKVector3 vBefore = m_vFlight;
    const f32 push = std::clamp(m_fFlapPush, 0.0f, a_fSeconds) * rRow.m_fFlapPush;
    m_fFlapPush -= a_fSeconds;
    m_vFlight += m_vVelocity * a_fSeconds + m_vRunDir * push;
    m_vFlight.y -= 0.5f * gravity * a_fSeconds * a_fSeconds;
    m_vVelocity.y -= gravity * a_fSeconds;
    if (m_vFlight.y < m_vStart.y) // somewhere on the way
    {
        const f32 share = std::clamp((vBefore.y - m_vStart.y) / (vBefore.y - m_vFlight.y), 0.0f, 1.0f);
        m_vFlight = MixVector3(vBefore, m_vFlight, share);
        m_vFlight.y = m_vStart.y;
        m_Heroes.Place(GetPlayer(), m_vFlight, m_vRunDir);
        return Land(GetDistance(m_vFlight) - m_fBoardDistance);
    }
    m_Heroes.Place(GetPlayer(), m_vFlight, m_vRunDir);
    HearFlap(a_fSeconds);
    AnimateFlight(a_fSeconds);
}

// Nobody listens until the sign is there again.
void CKHkVarnithGameJump::HearFlap(f32 a_fSeconds)
{
    const u32 row = k_FlapRow + m_Heroes.GetFamily(GetPlayer());
    m_fFlapPause -= a_fSeconds;
    if (m_fFlapPause < 0.0f && !m_aIcons[row].IsShown())
        ShowIcons(row);
    if (m_aIcons[row].TakePresses() > 0)
        Flap();
}

void CKHkVarnithGameJump::Flap()
{
    const Row& rRow = GetRow(m_aRows);
    m_vVelocity.y += rRow.m_fFlapLift;
    m_fFlapPush = rRow.m_fFlapPushTime;
    m_fFlapPause = std::max(rRow.m_fFlapPause, 0.0f);
    m_Results.At(GetPlayer(), k_Flaps) += 1.0f;
    m_aIcons[k_FlapRow + m_Heroes.GetFamily(GetPlayer())].Hide(*this);
    EmitAt(m_pHopFx, m_vFlight);
    PlaySound(k_FlapSound);
    PlayClip(k_Flap, 0.1f);
}

void CKHkVarnithGameJump::Land(f32 a_fDistance)
{
    m_eState = State::Landed;
    m_fTime = 0.0f;
    m_fSpeed = 0.0f;
    m_fLanding = a_fDistance;
    m_aIcons[k_FlapRow + m_Heroes.GetFamily(GetPlayer())].Hide(*this);
    PlaySound(k_Landing);
    PlayClip(k_Land, 0.1f);
    m_aEvents[k_Lands].Send(this);
    if (a_fDistance > 0.0f)
        ShowMark(m_pMarkFx);
    if (a_fDistance > m_fRecordDistance)
        ShowMark(m_pRecordFx);
}

// --- What comes of it

void CKHkVarnithGameJump::Recover(const CKContestTime& a_rTime)
{
    m_fTime += a_rTime.m_fUnscaled;
    m_Heroes.Advance(GetPlayer(), a_rTime.m_fGame, true);
    if (m_fTime < m_fSlowRecovery)
        return m_SlowMotion.Begin(std::lerp(GetFlightTimeScale(), 1.0f, m_fTime / m_fSlowRecovery));
    m_SlowMotion.End();
    if (!std::exchange(m_bCounted, true))
    {
        if (m_fLanding < 0.0f)
            return Fail();
        CountResult();
    }
    const f32 leastCheer = m_Heroes.GetFamily(GetPlayer()) == 0 ? 1.0f : 0.0f; // seconds
    if (m_ui32Clip == k_Land && m_Heroes.IsClipOver(GetPlayer()))
        PlayClip(IsGoodLeap() ? k_Joy : k_Sorrow);
    else if (m_ui32Clip != k_Land && m_Heroes.GetClipTime(GetPlayer()) >= leastCheer)
        FinishTurn(a_rTime.m_fUnscaled);
}

bool CKHkVarnithGameJump::IsGoodLeap() const
{
    return HasGoal() ? HasReachedGoal() : m_fLanding >= m_fGoodDistance;
}

void CKHkVarnithGameJump::CountResult()
{
    m_fLanding = std::floor(m_fLanding * 100.0f) * 0.01f;
    m_Results.At(GetPlayer(), k_Distance) = m_fLanding;
    if (!IsGoodLeap())
        SayWhatWasWrong();
    else if (HasGoal() && RandChance(0.5f))
        m_Voice.Say(k_GoalReached);
    else
        m_Voice.SayOneOf({k_Praise, k_Praise + 1});
}

void CKHkVarnithGameJump::SayWhatWasWrong()
{
    if (HasGoal() && RandChance(0.5f))
        m_Voice.SayOneOf({k_Teasing, k_Teasing + 1});
    else
        m_Voice.SayOneOf({k_Advice, k_Advice + 1});
}

void CKHkVarnithGameJump::EndRun()
{
    PlaySound(k_Failure);
    Fail();
}

// No mark. He runs on until he has come to rest.
void CKHkVarnithGameJump::Fail()
{
    m_eState = State::Failed;
    HideIcons();
    m_Results.BeginAttempt(GetPlayer());
    Game().HidePlayerGauges(GetGauges());
    m_SlowMotion.End();
    PlayClip(k_Stumble);
    m_aEvents[k_NoMark].Send(this);
}

void CKHkVarnithGameJump::RunOut(const CKContestTime& a_rTime)
{
    m_fSpeed = std::max(m_fSpeed - m_fStopDecel * a_rTime.m_fGame, 0.0f);
    m_Heroes.MoveBy(GetPlayer(), m_vRunDir * (m_fSpeed * a_rTime.m_fGame));
    m_Heroes.Advance(GetPlayer(), a_rTime.m_fGame, true);
    if (!m_Heroes.IsClipOver(GetPlayer()))
        return;
    if (m_ui32Clip == k_Stumble)
        PlayClip(k_Shrug);
    else
        FinishTurn(a_rTime.m_fUnscaled);
}
