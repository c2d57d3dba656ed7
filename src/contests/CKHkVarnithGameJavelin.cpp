#include "contests/CKHkVarnithGameJavelin.h"

#include "audio/CKSoundList.h"
#include "camera/CKCamera.h"
#include "core/CKApproach.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKUtils.h"
#include "engine/CKLocTextAccessor.h"
#include "fx/CKFxDataBase.h"
#include "fx/CKSrvFx.h"
#include "fx/Chance.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKHeroAccess.h"
#include "input/CKSrvInput.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/NodeAlpha.h"
#include "script/speech/CKSekensLauncherCpnt.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkVarnithGameJavelin> s_Descriptor;

namespace
{
enum Category : u32 // of results
{
    k_Difficulty,
    k_Distance,
    k_WarmUps,
    k_RunUpSpeed,
    k_AnglePoints,
    k_Rings,
};
constexpr u32 k_ui32WarmUps = 5;
} // namespace

void CKHkVarnithGameJavelin::Row::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fWarmUpTime, m_fSpeedGain, m_ui16NeedleSpeed, m_fSteering, m_fResponse, m_fSpeedLoss);
}

void CKHkVarnithGameJavelin::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui8Attempts, m_Javelin.m_pNode, m_Judge.m_pNode);
    a_rIo.Unused<CKBaseObject*>();
    a_rIo.Fields(m_pFlash, m_Dial.m_pRing, m_Dial.m_pNeedle);
    a_rIo.Unused<CKBaseObject*>();
    a_rIo.Fields(m_vStart, m_vDirection, m_fRunUp, m_fLowestSpeed, m_fHighestSpeed, m_fWarmBonus, m_ui8IdealAngle,
                 m_ui8AngleRange, m_ui8AimTimeScale, m_fDialScale, m_fLaunchFactor, m_fGravity, m_fShortestThrow,
                 m_fLaneWidth, m_fRingInterval);
    a_rIo.Unused<f32>();
    a_rIo.Fields(m_fRingRadius, m_fFlashTime, m_fLandingLead, m_vJudgeOffset, m_fJudgeSpeed, m_fJudgeStop,
                 m_View.m_pCamera, m_fTargetHeight, m_fOrbitHeight, m_fOrbitDistance, m_i8OrbitStart, m_i8OrbitEnd,
                 m_vRunUpEye, m_ui8RunUpRoll, m_fRunUpMargin, m_fLeadAtStart, m_fLeadAtLine, m_vAimEye, m_vFlightEye,
                 m_fFlightLook, m_fFlightLens, m_vLandingEye, m_vLandingEyeEnd, m_fLandingEyeSpeed, m_fLandingTarget,
                 m_vFoulEye, m_aRows, m_ui16AnglePoints, m_Heroes.m_apClips, m_Javelin.m_pClips, m_Judge.m_pClips,
                 m_fLastStrides);
    a_rIo.Fields(m_pRings, m_pDecoys, m_pRunDust, m_pAimDust, m_pSparks, m_apImpact, m_pRingEffect, m_pThrowIcon,
                 m_aEvents, m_pSounds, m_ui8IconCount);
    for (auto& rapRow : m_aapIconData)
    {
        if (!a_rIo.IsReading())
            rapRow.resize(m_ui8IconCount);
        a_rIo.Elements(rapRow, m_ui8IconCount);
    }
    a_rIo.Fields(m_vIconRow, m_vThrowIcon, m_pPrompts, m_fIconSize, m_fIconSpacing, m_Voice.m_pLauncher,
                 m_fGoodDistance, m_fBadAngle, m_fGoodAngle, m_fSlowRunUp, m_fFastRunUp);
}

// --- Turns

void CKHkVarnithGameJavelin::SetUp()
{
    m_bWatched = false;
    m_eState = State::Waits;
    NormalizeVector3(m_vDirection);
    HideFigures();
    PutJavelinBack();
    HangOn(m_Javelin.m_pNode);
    for (const u32 player : {1, 0})
    {
        m_Heroes.Place(player, m_vStart - m_vDirection * f32(player), m_vDirection);
        m_Heroes.Play(player, k_Wait, 0.0f);
    }
}

void CKHkVarnithGameJavelin::Prepare()
{
    SetUp();
    m_bWatched = true;
    StartTurns(m_ui8Attempts);
}

void CKHkVarnithGameJavelin::BeginTurn()
{
    m_eState = State::Waits;
    m_bLaunched = m_bLanded = m_bFoul = m_bNearGround = false;
    m_fSpeed = 0.0f;
    m_fMostSpeed = m_fHighestSpeed;
    m_fAngle = GetLowestAngle();
    m_Dial.m_fSide = 1.0f;
    m_fOrbit = f32(m_i8OrbitStart);
    m_ui32GateCount = 0;
    m_View.ResetFieldOfView();
    HideFigures();
    PutJavelinBack();
    m_Heroes.Place(GetPlayer(), m_vStart, m_vDirection);
    PlayClip(k_Wait, 0.0f);
}

void CKHkVarnithGameJavelin::Begin()
{
    const u32 family = m_Heroes.GetFamily(GetPlayer());
    m_eState = State::WarmsUp;
    Game().ShowPlayerGauges(GetGauges(), 0.0f, 0.0f);
    ShowSpeed();
    Game().StartEventTimer(GetRow(m_aRows).m_fWarmUpTime);
    ShowIcons(k_WarmUpRow + family);
    PlaceSound(k_Rhythm + family);
    LoopListSound(m_pSounds, k_Rhythm + family);
    PlayClip(k_WarmUp);
    m_aEvents[k_Started].Send(this);
    if (!(GetRow(m_aRows).m_fWarmUpTime > 0.0f))
        EndWarmUp();
}

void CKHkVarnithGameJavelin::OnTimeUp()
{
    if (m_eState == State::WarmsUp)
        EndWarmUp();
}

void CKHkVarnithGameJavelin::Play(const CKContestTime& a_rTime)
{
    const f32 seconds = a_rTime.m_fGame;
    switch (m_eState)
    {
    case State::Waits:
        m_Heroes.Advance(GetPlayer(), seconds);
        break;
    case State::WarmsUp:
        m_Heroes.Advance(GetPlayer(), seconds);
        m_Javelin.Advance(seconds, true);
        WarmUp();
        break;
    case State::Takes:
        m_Heroes.Advance(GetPlayer(), seconds, true);
        if (m_Heroes.IsClipOver(GetPlayer()))
            TakeJavelin();
        break;
    case State::Runs:
        RunUp(seconds);
        break;
    case State::Aims:
        Aim(a_rTime);
        break;
    case State::Throws:
        GoOnThrowing(seconds);
        break;
    case State::Flies:
        Fly(seconds);
        break;
    case State::Lands:
        Fall(seconds);
        if (m_bLanded)
            SendJudge(a_rTime);
        break;
    case State::Failed:
        Fall(seconds);
        m_Heroes.Advance(GetPlayer(), seconds, true);
        if (m_Heroes.IsClipOver(GetPlayer()))
            FinishTurn(a_rTime.m_fUnscaled);
        break;
    }
    if (m_bWatched)
        ShowView(seconds);
}

// --- Before the throw

void CKHkVarnithGameJavelin::WarmUp()
{
    const u32 player = GetPlayer();
    f32& rfCount = m_Results.At(player, k_WarmUps);
    for (u32 presses = m_aIcons[k_WarmUpRow + m_Heroes.GetFamily(player)].TakePresses(); presses > 0; --presses)
    {
        rfCount += 1.0f;
        m_fMostSpeed += m_fWarmBonus;
        ShowSpeed();
        PlaySound(k_Warm);
        if (rfCount >= f32(k_ui32WarmUps))
            return EndWarmUp();
        PlayClip(k_WarmUp + u32(rfCount));
    }
}

void CKHkVarnithGameJavelin::EndWarmUp()
{
    const u32 family = m_Heroes.GetFamily(GetPlayer());
    m_eState = State::Takes;
    Game().StopEventTimer();
    m_aIcons[k_WarmUpRow + family].Hide(*this);
    StopListSound(m_pSounds, k_Rhythm + family);
    PlayClip(k_Reach);
}

void CKHkVarnithGameJavelin::TakeJavelin()
{
    if (m_ui32Clip == k_Reach)
    {
        PlayClip(k_Take, 0.0f);
        TakeInHand();
        return PlaySound(k_TakeSound);
    }
    m_eState = State::Runs;
    m_fSpeed = m_fLowestSpeed;
    m_Button.Forget();
    ShowIcons(k_RunRow);
    ShowThrowIcon();
    PlayClip(k_RunUp);
    m_aEvents[k_RunsUp].Send(this);
}

void CKHkVarnithGameJavelin::RunUp(f32 a_fSeconds)
{
    constexpr f32 k_fClipSpeed = 4.4f;
    const u32 player = GetPlayer();
    const f32 gain = f32(m_aIcons[k_RunRow].TakePresses()) * GetRow(m_aRows).m_fSpeedGain;
    m_fSpeed = std::max(m_fSpeed, std::min(m_fSpeed + gain, m_fMostSpeed));
    LoseSpeed(a_fSeconds);
    m_Heroes.MoveBy(player, m_vDirection * (m_fSpeed * a_fSeconds));
    if (m_pRunDust && a_fSeconds > 0.0f)
        m_pRunDust->AddTrailParticle(m_Heroes.GetPoint(player));

    if (m_ui32Clip == k_RunUp && GetWay() >= m_fRunUp - m_fLastStrides) // in step
    {
        const f32 strides = m_Heroes.CountClips(player);
        PlayClip(k_LastStrides);
        m_Heroes.Advance(player, strides * m_Heroes.GetClipLength(player));
    }
    if (m_Heroes.Advance(player, a_fSeconds * m_fSpeed / k_fClipSpeed))
        PlaySound(k_FirstStep + m_Heroes.GetFamily(player));

    if (IsOverLine())
    {
        CallFoul();
        return Swing();
    }
    Game().ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachAlways, player);
    if (m_Button.Hear(m_aIcons[k_ThrowRow].IsHeld()) != CKContestButton::Grip::Held)
        return;
    m_eState = State::Aims;
    m_Results.At(player, k_RunUpSpeed) = std::floor(m_fSpeed);
    m_aIcons[k_RunRow].Hide(*this);
    m_SlowMotion.Begin(std::max(0.01f * f32(m_ui8AimTimeScale), 0.05f));
    PlaySound(k_Drums);
    PlayClip(k_Aim, 0.05f);
}

void CKHkVarnithGameJavelin::LoseSpeed(f32 a_fSeconds)
{
    m_fSpeed = std::max(m_fSpeed - a_fSeconds * GetRow(m_aRows).m_fSpeedLoss, m_fLowestSpeed);
    ShowSpeed();
}

// He runs on, slowly. After a pause he waits for the button, and the needle begins anew.
void CKHkVarnithGameJavelin::Aim(const CKContestTime& a_rTime)
{
    using Grip = CKContestButton::Grip;
    const u32 player = GetPlayer();
    const Grip eGrip = m_Button.Hear(m_aIcons[k_ThrowRow].IsHeld());
    if (eGrip != Grip::Held && eGrip != Grip::LetGo)
    {
        m_fAngle = GetLowestAngle();
        m_Dial.m_fSide = 1.0f;
        return ShowDial();
    }
    m_Heroes.Advance(player, a_rTime.m_fGame);
    m_Heroes.MoveBy(player, m_vDirection * (m_fSpeed * a_rTime.m_fGame));
    if (IsOverLine())
    {
        CallFoul();
        return Swing();
    }
    if (eGrip == Grip::LetGo)
        return Throw();
    m_Dial.Swing(m_fAngle, f32(GetRow(m_aRows).m_ui16NeedleSpeed) * a_rTime.m_fUnscaled, GetLowestAngle(),
                 GetSteepestAngle());
    LoseSpeed(a_rTime.m_fGame);
    if (m_pAimDust && a_rTime.m_fGame > 0.0f)
        m_pAimDust->AddTrailParticle(m_Heroes.GetPoint(player));
    ShowDial();
}

// --- The throw

void CKHkVarnithGameJavelin::Throw()
{
    const f32 error = std::abs(m_fAngle - f32(m_ui8IdealAngle)) / std::max(f32(m_ui8AngleRange), 1.0f);
    m_Results.At(GetPlayer(), k_AnglePoints) = std::round(std::max(1.0f - error, 0.0f) * f32(m_ui16AnglePoints));
    Swing();
}

void CKHkVarnithGameJavelin::Swing()
{
    m_eState = State::Throws;
    m_SlowMotion.End();
    m_Dial.Hide();
    HideIcons();
    Game().HidePlayerGauges(GetGauges());
    StopListSound(m_pSounds, k_Drums);
    PlayClip(k_Swing);
}

// Whatever his clips do, he stays where he has let go. Only who has stepped over the line comes to stand behind it.
void CKHkVarnithGameJavelin::GoOnThrowing(f32 a_fSeconds)
{
    constexpr f32 k_fStep = 1.38f;
    const u32 player = GetPlayer();
    m_Heroes.Advance(player, a_fSeconds, true);
    if (IsOverLine() && !m_bFoul)
        CallFoul();
    if (m_bLaunched)
        Fall(a_fSeconds);
    if (!m_Heroes.IsClipOver(player))
        return;
    if (m_ui32Clip == k_Swing)
    {
        PlayClip(k_Release);
        return Launch();
    }
    if (m_bFoul)
    {
        m_eState = State::Failed;
        m_Heroes.MoveBy(player, m_vDirection * k_fStep);
        return PlayClip(k_AfterFoul, 0.0f);
    }
    CommentThrow();
    m_fFlightTime > 0.0f ? BeginFlight() : EndFlight();
}

void CKHkVarnithGameJavelin::Launch()
{
    const f32 angle = m_fAngle * k_fDegreesToRadians, speed = m_fSpeed * m_fLaunchFactor;
    m_bLaunched = true;
    m_fTime = 0.0f;
    m_vLaunch = m_vJavelin = m_Heroes.GetAnchor(GetPlayer(), CKHeroAccess::k_ui32GripAnchor);
    m_vVelocity = (m_vDirection * std::cos(angle) + k_vWorldUp * std::sin(angle)) * speed;
    m_fAside = m_fAsideSpeed = m_fFlash = 0.0f;
    DropFromHand();
    PlaceJavelin(m_vLaunch, m_vVelocity);
    m_Javelin.Play(k_Flies, 0.0f);
    ComputeLanding();
    PlaySound(k_ThrowSound);
    if (!m_bFoul)
        m_aEvents[k_Released].Send(this);
}

// What falls short of the line counts nothing, and what hardly flies drops at once.
void CKHkVarnithGameJavelin::ComputeLanding()
{
    constexpr f32 k_fLongestFlight = 20.0f;
    const f32 height = std::max(m_vLaunch.y - m_vStart.y, 0.0f), rise = m_vVelocity.y;
    if (m_fGravity > 0.0f)
        m_fFlightTime = (rise + std::sqrt(std::max(rise * rise + 2.0f * m_fGravity * height, 0.0f))) / m_fGravity;
    else
        m_fFlightTime = rise < 0.0f ? height / -rise : 0.0f;
    m_fFlightTime = m_fLandsAt = std::max(0.0f, std::min(k_fLongestFlight, m_fFlightTime));
    m_vLanding = m_vLaunch + m_vVelocity * m_fFlightTime;
    m_vLanding.y = m_vStart.y;
    m_fSteeredTime = std::min(m_fFlightTime, std::max(0.0f, m_fFlightTime - m_fLandingLead));
    const f32 reach = std::hypot(m_vVelocity.x, m_vVelocity.z) * m_fFlightTime;
    if (reach < m_fShortestThrow)
        m_fFlightTime = 0.0f;

    const f32 distance = GetDistance(m_vLanding) - m_fRunUp;
    if (m_bFoul || distance < 0.0f)
        return m_Results.BeginAttempt(GetPlayer());
    m_Results.At(GetPlayer(), k_Difficulty) = f32(m_ui8Difficulty);
    m_Results.At(GetPlayer(), k_Distance) = std::floor(distance * 100.0f) * 0.01f;
}

CKVector3 CKHkVarnithGameJavelin::GetFlightPoint(f32 a_fTime) const
{
    return m_vLaunch + m_vVelocity * a_fTime - k_vWorldUp * (0.5f * m_fGravity * a_fTime * a_fTime);
}

// --- The flight, which begins anew for those who watch it from behind

void CKHkVarnithGameJavelin::BeginFlight()
{
    m_eState = State::Flies;
    m_bLanded = m_bNearGround = false;
    m_fTime = 0.0f;
    m_vJavelin = m_vLaunch;
    m_View.SetFieldOfView(m_fFlightLens);
    PlaceRings();
    m_aEvents[k_TakesOff].Send(this);
}

void CKHkVarnithGameJavelin::Fly(f32 a_fSeconds)
{
    const CKVector3 vBefore = m_vJavelin, vSteeredBefore = vBefore + GetAside() * m_fAside;
    m_fTime = std::min(m_fTime + a_fSeconds, m_fSteeredTime);
    m_vJavelin = GetFlightPoint(m_fTime);
    Steer(a_fSeconds);
    const CKVector3 vSteered = m_vJavelin + GetAside() * m_fAside;
    PlaceJavelin(vSteered, m_vJavelin - vBefore);
    m_Javelin.Advance(a_fSeconds);
    CollectRing(vSteeredBefore, vSteered);
    ShowRings();
    m_fFlash = std::max(m_fFlash - a_fSeconds / std::max(m_fFlashTime, 0.01f), 0.0f);
    SetChildrenAlpha(m_pFlash, u8(255.0f * m_fFlash), true);
    if (m_fTime >= m_fSteeredTime)
        EndFlight();
}

void CKHkVarnithGameJavelin::Steer(f32 a_fSeconds)
{
    const Row& rRow = GetRow(m_aRows);
    const auto getPush = [&](GameAction::Id a_eAction)
    { return f32(Game().GetPlayerActionState(a_eAction, GetPlayer())) / 255.0f; };
    const f32 wanted = (getPush(GameAction::k_Right) - getPush(GameAction::k_Left)) * rRow.m_fSteering;
    m_fAsideSpeed = MoveTowards(m_fAsideSpeed, wanted, rRow.m_fResponse * a_fSeconds);
    m_fAside += m_fAsideSpeed * a_fSeconds;
    if (std::abs(m_fAside) <= m_fLaneWidth)
        return;
    m_fAside = Confine(m_fAside, -m_fLaneWidth, m_fLaneWidth);
    m_fAsideSpeed = 0.0f;
}

// One in every gate, never twice in the same lane; the two others are of thorns. A throw without a mark has none.
void CKHkVarnithGameJavelin::PlaceRings()
{
    m_ui32GateCount = 0;
    if (!m_pRings || m_fRingInterval <= 0.0f || m_Results.At(GetPlayer(), k_Distance) <= 0.0f)
        return;
    i32 i32Lane = 2;
    for (; m_ui32GateCount < k_ui32MostRings; ++m_ui32GateCount)
    {
        const f32 time = f32(m_ui32GateCount + 1) * m_fRingInterval;
        if (!(time <= m_fSteeredTime))
            break;
        const i32 i32Step = 1 + i32(RandChance(0.5f));
        i32Lane = i32Lane == 2 ? RandInt() % 3 - 1 : (i32Lane + 1 + i32Step) % 3 - 1;
        Gate& rGate = m_aGates[m_ui32GateCount];
        const CKVector3 vMiddle = GetFlightPoint(time);
        u32 decoy = 0;
        for (const i32 i32Other : {-1, 0, 1})
        {
            const CKVector3 vPlace = vMiddle + GetAside() * (f32(i32Other) * m_fLaneWidth);
            (i32Other == i32Lane ? rGate.m_vRing : rGate.m_avDecoys[decoy++]) = vPlace;
        }
    }
}

// On the way from one point to the other.
void CKHkVarnithGameJavelin::CollectRing(const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    constexpr f32 k_fThickness = 0.1f;
    const CKVector3 vWay = a_vTo - a_vFrom;
    const f32 length = std::max(LengthSquaredVector3(vWay), 0.0001f);
    const auto isPassed = [&](const Gate& a_rGate)
    {
        const f32 share = std::clamp(DotVector3(a_rGate.m_vRing - a_vFrom, vWay) / length, 0.0f, 1.0f);
        return DistanceVector3(a_vFrom + vWay * share, a_rGate.m_vRing) < m_fRingRadius + k_fThickness;
    };
    Gate* const pEnd = m_aGates.data() + m_ui32GateCount;
    Gate* const pGate = std::find_if(m_aGates.data(), pEnd, isPassed);
    if (pGate == pEnd)
        return;
    EmitAt(m_pSparks, a_vTo);
    *pGate = m_aGates[--m_ui32GateCount];
    m_Results.At(GetPlayer(), k_Rings) += 1.0f;
    m_fFlash = 1.0f;
    PlaySound(k_RingSound);
    if (Pages().m_pSrvFx)
        Pages().m_pSrvFx->AcquireEffect(m_pRingEffect, this);
}

void CKHkVarnithGameJavelin::EndFlight()
{
    m_eState = State::Lands;
    m_ui32GateCount = 0;
    m_vLanding += GetAside() * m_fAside;
    m_View.ResetFieldOfView();
    SetChildrenAlpha(m_pFlash, 0, true);
    if (!m_Judge.m_pNode)
        return;
    m_Judge.m_pNode->SetHidden(false);
    m_Judge.m_pNode->SetPosition(m_vLanding + m_vJudgeOffset);
    m_Judge.m_pNode->AlignAtAxisWithRight(GetJudgeWay(), k_vWorldUp);
    PlayJudge(k_Watches, 0.0f);
}

// --- The ground

void CKHkVarnithGameJavelin::Fall(f32 a_fSeconds)
{
    if (m_bLanded)
    {
        m_Javelin.Advance(a_fSeconds, true);
        if (m_Javelin.IsClipOver())
            m_Javelin.Play(k_Stuck, 0.0f);
        return;
    }
    m_Javelin.Advance(a_fSeconds);
    m_fTime += a_fSeconds;
    m_vJavelin = GetFlightPoint(m_fTime);
    const bool bDown = m_vJavelin.y <= m_vStart.y || m_fTime >= m_fLandsAt;
    if (bDown)
        m_vJavelin.y = m_vStart.y;
    constexpr f32 k_fNear = 1.0f;
    if (m_vJavelin.y < m_vStart.y + k_fNear && !std::exchange(m_bNearGround, true))
        PlaySound(k_Landing);
    PlaceJavelin(m_vJavelin + GetAside() * m_fAside, m_vVelocity - k_vWorldUp * (m_fGravity * m_fTime));
    if (bDown)
        Land();
}

void CKHkVarnithGameJavelin::Land()
{
    m_bLanded = true;
    m_Javelin.Play(k_Quivers, 0.0f);
    for (CParticlesNodeFx* pImpact : m_apImpact)
        EmitAt(pImpact, m_vJavelin + GetAside() * m_fAside);
    if (m_bFoul)
        return;
    CommentResult();
    m_aEvents[k_Lands].Send(this);
    PlayJudge(k_Walks, 0.2f);
}

// He walks to the javelin, marks the place, and shows that it counts.
void CKHkVarnithGameJavelin::SendJudge(const CKContestTime& a_rTime)
{
    constexpr f32 k_fClipSpeed = 5.0f;
    if (m_ui8JudgeClip != k_Walks)
    {
        m_Judge.Advance(a_rTime.m_fGame, true);
        if (m_Judge.IsClipOver())
            m_ui8JudgeClip == k_Marks ? PlayJudge(k_Shows, 0.2f) : FinishTurn(a_rTime.m_fUnscaled);
        return;
    }
    constexpr f32 k_fSlowest = 0.5f, k_fFarthest = 20.0f; // or nobody would wait for him
    const f32 way = std::min(k_fFarthest, LengthVector3(m_vJudgeOffset)) - std::max(m_fJudgeStop, 0.0f);
    m_fJudgeWay += std::max(k_fSlowest, m_fJudgeSpeed) * a_rTime.m_fGame;
    if (m_Judge.Advance(a_rTime.m_fGame * m_fJudgeSpeed / k_fClipSpeed))
        PlaySound(k_JudgeStep);
    if (m_Judge.m_pNode)
        m_Judge.m_pNode->SetPosition(m_vLanding + m_vJudgeOffset + GetJudgeWay() * std::min(m_fJudgeWay, way));
    if (m_fJudgeWay >= way)
        PlayJudge(k_Marks, 0.2f);
}

void CKHkVarnithGameJavelin::CommentThrow()
{
    const f32 error = std::abs(m_fAngle - f32(m_ui8IdealAngle));
    if (error >= m_fBadAngle || m_fSpeed < m_fSlowRunUp)
        m_Voice.Say(k_BadThrow);
    else if (error <= m_fGoodAngle && m_fSpeed >= m_fFastRunUp)
        m_Voice.Say(HasGoal() && RandChance(0.5f) ? k_Promising : k_GoodThrow);
}

void CKHkVarnithGameJavelin::CommentResult()
{
    const bool bGood = HasGoal() ? HasReachedGoal() : m_Results.At(GetPlayer(), k_Distance) >= m_fGoodDistance;
    if (HasGoal() && RandChance(0.5f))
        m_Voice.Say(bGood ? k_GoalReached : k_GoalMissed);
    else if (bGood)
        m_Voice.SayOneOf({k_Praise, k_Praise + 1});
    else
        m_Voice.SayOneOf({k_Advice, k_Advice + 1});
}

void CKHkVarnithGameJavelin::CallFoul()
{
    m_bFoul = true;
    m_Results.BeginAttempt(GetPlayer());
    Game().ShowEventFoulMessage(*this);
    m_aEvents[k_Foul].Send(this);
}
