#include "contests/CKHkVarnithGameRace.h"

#include "audio/CKSoundList.h"
#include "camera/CKCamera.h"
#include "camera/CKQuakeCameraLauncher.h"
#include "core/CKApproach.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKClock.h"
#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKLocTextAccessor.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKHeroAccess.h"
#include "input/CKInput.h"
#include "input/CKVibrationData.h"
#include "render/CAnimationDictionary.h"
#include "render/CKBlenderController.h"
#include "render/CSGHotSpot.h"
#include "render/CViewManager.h"
#include "script/speech/CKSekensLauncherCpnt.h"

#include <algorithm>
#include <utility>

static const CKClassDescriptor<CKHkVarnithGameRace> s_Descriptor;

namespace
{
enum Category : u32 // of results
{
    k_Difficulty,
    k_WasFirst,
    k_SecondsSaved,
    k_TopSpeed,
    k_Dived,
    k_FalseStarts,
};
constexpr f32 k_fFinalPart = 0.9f;    // of the track
constexpr f32 k_fLine = 100.0f;       // metres, however long the track is
constexpr f32 k_fStep = 1.0f / 60.0f; // that a press is worth

bool IsDrawn(i32 a_i32Chance, i32 a_i32Of)
{
    return RandInt() * a_i32Of / (k_i32RandMax + 1) < a_i32Chance;
}
} // namespace

void CKHkVarnithGameRace::Row::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fTopSpeed, m_fRunGain, m_fDecay, m_fPressInterval, m_fDuelReaction, m_fCatchUp, m_fCatchUpLimit,
                 m_fShoved, m_ui8PressChance, m_ui16DiveChance);
}

void CKHkVarnithGameRace::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_vDirection, m_avLanes[1], m_avLanes[0], m_vOrigin);
    a_rIo.Unused<std::array<CKVector3, 2>>(); // the starts, which follow from these
    a_rIo.Fields(m_fLaneScale, m_fFalseStartPause, m_fFinalTimeScale, m_fJogSpeed, m_fSprintSpeed, m_fCatchUpMark);
    a_rIo.Fields(m_fFollows, m_fDuelDelay, m_fResultDelay, m_fDuelReach, m_fDiveSpeed, m_fDiveBoost, m_fJostle,
                 m_ui16FalseStartDraw);
    a_rIo.Unused<f32>();
    a_rIo.Fields(m_fWorstTime);
    a_rIo.Unused<u8>();
    a_rIo.Fields(m_afLeastSpeeds, m_aRows, m_fLength);
    a_rIo.Fields(m_ui8LayerCount);
    for (Figure& rFigure : m_aFigures)
    {
        a_rIo.Fields(rFigure.m_pRoot);
        if (!a_rIo.IsReading())
            rFigure.m_apLayers.resize(m_ui8LayerCount);
        a_rIo.Elements(rFigure.m_apLayers, m_ui8LayerCount);
    }
    a_rIo.Fields(m_Heroes.m_apClips, m_vStartEye, m_vFollowOffset, m_vSpareView, m_vFinishEye, m_vFinishTarget,
                 m_vResultEye, m_View.m_pCamera, m_fTargetHeight, m_apEffects, m_aEvents);
    a_rIo.Unused<CKBaseObject*>();
    a_rIo.Fields(m_apPlayerSounds, m_ui8IconCount);
    for (auto& rapRow : m_aapIconData)
    {
        if (!a_rIo.IsReading())
            rapRow.resize(m_ui8IconCount);
        a_rIo.Elements(rapRow, m_ui8IconCount);
    }
    a_rIo.Fields(m_avIconPlaces, m_pPrompts, m_fIconSize, m_fIconSpacing, m_pQuake, m_Voice.m_pLauncher, m_pVibration);
}

// --- The start

void CKHkVarnithGameRace::SetUp()
{
    m_bWatched = m_bTold = m_bCommented = m_bStarted = m_bCaughtUp = false;
    m_eState = State::Waits;
    m_aRunners = {};
    for (const u32 player : {0, 1})
    {
        TakeFigure(player);
        PlaceRunner(player);
        m_Heroes.Play(player, k_Crouch, 0.0f);
    }
}

void CKHkVarnithGameRace::TidyUp()
{
    for (const u32 player : {0, 1})
        GiveFigureBack(player);
}

void CKHkVarnithGameRace::Prepare()
{
    SetUp();
    m_bWatched = true;
    m_ui32FalseStarts = 0;
    StartAgain();
}

// Whoever warms up now makes a false start.
void CKHkVarnithGameRace::StartAgain()
{
    for (Runner& rRunner : m_aRunners)
        rRunner = {.m_ui32FalseStarts = rRunner.m_ui32FalseStarts};
    m_eState = State::Waits;
    m_bStarted = m_bCaughtUp = false;
    m_fTime = m_fDuel = 0.0f;
    m_i32DuelWinner = m_i32Striker = -1;
    m_fPressTime = GetRow(m_aRows).m_fPressInterval;
    m_i32PressChance = GetRow(m_aRows).m_ui8PressChance;
    m_ui32Followed = 1;
    m_fFollowed = m_fFollows;
    m_fPause = 0.6f * Game().GetEventMessageTime(); // before the computer may lose its nerve
    m_SlowMotion.End();
    m_Voice.Stop();
    for (u32 player = 0; player < CountPlayers(); ++player)
        ShowButtons(k_RunRow + player);
    for (const u32 player : {0, 1})
    {
        PlaceRunner(player);
        m_Heroes.Play(player, k_Crouch);
    }
    StartCountdown();
}

void CKHkVarnithGameRace::WatchStart(const CKContestTime& a_rTime)
{
    for (u32 player = 0; player < CountPlayers(); ++player)
        if (m_aIcons[k_RunRow + player].TakePresses() > 0)
            return StartFalsely(player);
    m_fPause -= a_rTime.m_fUnscaled;
    if (!IsComputer(1) || m_fPause > 0.0f || m_ui32FalseStarts + 1 >= k_ui32MostFalseStarts)
        return;
    for (u32 i = 0; i < 2 * a_rTime.m_ui32Sixtieths; ++i)
        if (!IsDrawn(m_ui16FalseStartDraw, 1000))
            return StartFalsely(1);
}

void CKHkVarnithGameRace::StartFalsely(u32 a_ui32Player)
{
    m_aEvents[k_FalseStart].Send(this);
    Game().HideEventMessage();
    Game().ShowFalseStartMessage(*this);
    m_eState = State::FalseStart;
    m_ui32Offender = a_ui32Player;
    ++m_aRunners[a_ui32Player].m_ui32FalseStarts;
    ++m_ui32FalseStarts;
    m_fPause = 0.5f * m_fFalseStartPause;
    for (const u32 player : {0, 1})
        HideButtons(k_RunRow + player);
}

void CKHkVarnithGameRace::ShowFalseStart(f32 a_fSeconds)
{
    constexpr f32 k_fTrot = 3.5f;
    Runner& rOffender = m_aRunners[m_ui32Offender];
    rOffender.m_fSpeed = k_fTrot;
    rOffender.m_fDistance += k_fTrot * a_fSeconds;
    m_fPause -= a_fSeconds;
    if (m_fPause > 0.0f)
        return;
    if (m_ui32FalseStarts < k_ui32MostFalseStarts)
        return StartAgain();
    m_eState = State::Result;
    CountResults();
}

void CKHkVarnithGameRace::Begin()
{
    m_bStarted = true;
    m_aEvents[k_Started].Send(this);
}

// --- The race

void CKHkVarnithGameRace::Play(const CKContestTime& a_rTime)
{
    const f32 unscaled = a_rTime.m_fUnscaled, game = a_rTime.m_fGame;
    if (m_bWatched && m_eState == State::Waits && m_bStarted)
    {
        m_eState = State::Runs;
        Game().StartEventStopwatch();
    }
    MeasureGap();
    switch (m_eState)
    {
    case State::Waits:
        if (m_bWatched && !m_bStarted)
            WatchStart(a_rTime);
        break;
    case State::FalseStart:
        ShowFalseStart(unscaled);
        break;
    case State::Runs:
    case State::Duel:
        m_fTime += game;
        for (const u32 player : {0, 1})
            RunOn(player, unscaled);
        m_eState == State::Duel ? HearDuel(unscaled) : WatchDuel(unscaled);
        if (std::max(m_aRunners[0].m_fDistance, m_aRunners[1].m_fDistance) >= k_fFinalPart * m_fLength)
            BeginFinalStretch();
        break;
    case State::FinalStretch:
        ClaimHeroes();
        m_fTime += game;
        for (const u32 player : {0, 1})
            WatchDive(player, a_rTime.m_ui32Sixtieths);
        for (const u32 player : {0, 1})
            if (m_aRunners[player].m_fFinish > 0.0f)
                RunOut(player, game);
            else if (game > 0.0f) // nobody moves in a photo
            {
                RunOn(player, game);
                PlaceRunner(player);
                CrossLine(player);
            }
        CatchUp();
        UpdatePhoto(a_rTime.m_ui32Sixtieths);
        break;
    case State::Result:
        TellResult(unscaled);
        break;
    }
    FeelShove();
    for (const u32 player : {0, 1})
    {
        PlaceRunner(player);
        Animate(player, m_eState == State::FinalStretch ? game : unscaled);
        ShowDuel(player, a_rTime);
    }
    if (m_bWatched)
        ShowView(game);
}

u32 CKHkVarnithGameRace::CountPresses(u32 a_ui32Player, f32 a_fSeconds)
{
    if (!IsComputer(a_ui32Player))
        return m_aIcons[k_RunRow + a_ui32Player].TakePresses();
    m_fPressTime -= a_fSeconds;
    if (m_fPressTime > 0.0f)
        return 0;
    m_fPressTime += std::max(GetRow(m_aRows).m_fPressInterval, k_fStep);
    return DrawPress();
}

// In a duel and at the end, the more often he has pressed, the less surely he does it again.
bool CKHkVarnithGameRace::DrawPress()
{
    const i32 usual = GetRow(m_aRows).m_ui8PressChance;
    if (m_eState == State::Runs)
        return IsDrawn(usual, 100);
    const bool bPresses = IsDrawn(m_i32PressChance, 100);
    m_i32PressChance = bPresses ? std::max(m_i32PressChance - 2, 100 - usual) : std::min(m_i32PressChance + 1, usual);
    return bPresses;
}

// Of both, before either of them runs on.
void CKHkVarnithGameRace::MeasureGap()
{
    const f32 ahead = m_aRunners[0].m_fDistance - m_aRunners[1].m_fDistance, limit = GetRow(m_aRows).m_fCatchUpLimit;
    m_aRunners[0].m_fBehind = Confine(-ahead, 0.0f, limit);
    m_aRunners[1].m_fBehind = Confine(ahead, 0.0f, limit);
}

// Whoever is behind catches up a little.
void CKHkVarnithGameRace::RunOn(u32 a_ui32Player, f32 a_fSeconds)
{
    const Row& rRow = GetRow(m_aRows);
    Runner& rRunner = m_aRunners[a_ui32Player];
    const f32 least = m_afLeastSpeeds[a_ui32Player], decay = rRunner.m_bDived ? 0.0f : a_fSeconds * rRow.m_fDecay;
    const f32 before = rRunner.m_fSpeed;
    rRunner.m_fWanted = std::max(rRunner.m_fWanted - decay, least) +
                        f32(CountPresses(a_ui32Player, a_fSeconds)) * rRow.m_fRunGain * k_fStep;
    rRunner.m_fWanted = std::min(rRunner.m_fWanted, rRow.m_fTopSpeed);
    rRunner.m_fSpeed = std::max(rRunner.m_fSpeed - decay, least);
    if (rRunner.m_fSpeed < rRunner.m_fWanted)
        rRunner.m_fSpeed = std::min(rRunner.m_fSpeed + a_fSeconds * rRow.m_fRunGain / 3.0f, rRunner.m_fWanted);
    rRunner.m_fTopSpeed = std::max(rRunner.m_fTopSpeed, rRunner.m_fSpeed);
    rRunner.m_fDistance += (0.5f * (before + rRunner.m_fSpeed) + rRunner.m_fBehind * rRow.m_fCatchUp) * a_fSeconds;
}

// --- Shoulder to shoulder

void CKHkVarnithGameRace::WatchDuel(f32 a_fSeconds)
{
    constexpr f32 k_fFirstMetres = 10.0f;
    const f32 a = m_aRunners[0].m_fDistance, b = m_aRunners[1].m_fDistance;
    m_fDuel = std::abs(a - b) < m_fDuelReach && std::min(a, b) > k_fFirstMetres ? m_fDuel + 2.0f * a_fSeconds : 0.0f;
    if (m_fDuel <= m_fDuelDelay)
        return;
    m_eState = State::Duel;
    m_fDuel = 0.0f;
    m_i32DuelWinner = -1;
    m_fDuelReaction = GetRow(m_aRows).m_fDuelReaction;
    m_ui32DuelSide = IsDrawn(1, 2);
    for (u32 player = 0; player < CountPlayers(); ++player)
        for (const u32 side : {0, 1})
            ShowButtons(k_DuelRow + 2 * player + side);
}

void CKHkVarnithGameRace::HearDuel(f32 a_fSeconds)
{
    const auto runsAgain = [](const Runner& a_rRunner) { return a_rRunner.m_i32Clip < 0 && a_rRunner.m_fDuel <= 0.0f; };
    if (m_i32DuelWinner >= 0)
        return std::ranges::all_of(m_aRunners, runsAgain) ? EndDuel() : void();
    for (u32 player = 0; player < CountPlayers(); ++player)
    {
        const u32 first = k_DuelRow + 2 * player;
        const bool bRight = m_aIcons[first + m_ui32DuelSide].TakePresses() > 0;
        const bool bWrong = m_aIcons[first + 1 - m_ui32DuelSide].TakePresses() > 0;
        if (bRight && !bWrong)
            return Shove(player);
    }
    m_fDuelReaction -= a_fSeconds;
    if (IsComputer(1) && m_fDuelReaction <= 0.0f)
    {
        m_fDuelReaction += std::max(GetRow(m_aRows).m_fDuelReaction, k_fStep);
        if (IsDrawn(1, 2))
            return Shove(1);
    }
    const bool bApart = std::abs(m_aRunners[0].m_fDistance - m_aRunners[1].m_fDistance) > m_fDuelReach;
    m_fDuel = bApart ? m_fDuel + 2.0f * a_fSeconds : 0.0f;
    if (m_fDuel > 0.5f * m_fDuelDelay)
        EndDuel();
}

void CKHkVarnithGameRace::Shove(u32 a_ui32Player)
{
    const u32 other = 1 - a_ui32Player;
    m_i32DuelWinner = m_i32Striker = i32(a_ui32Player);
    Runner& rShoved = m_aRunners[other];
    rShoved.m_fWanted = std::max(rShoved.m_fWanted - GetRow(m_aRows).m_fShoved, m_afLeastSpeeds[other]);
    PlayClip(a_ui32Player, k_FirstShoves + a_ui32Player);
    PlayClip(other, k_FirstIsShoved + other);
    PlayFor(a_ui32Player, k_Shove);
    for (u32 row = k_DuelRow; row < m_aIcons.size(); ++row)
        HideButtons(row);
}

// When his arm is there, and not with the key.
void CKHkVarnithGameRace::FeelShove()
{
    constexpr f32 k_fArm = 0.35f; // of the clip
    constexpr u32 k_ui32LeftHand = 2, k_ui32RightHand = 3;
    if (m_i32Striker < 0 || m_Heroes.GetClipShare(u32(m_i32Striker)) <= k_fArm)
        return;
    const u32 striker = u32(std::exchange(m_i32Striker, -1));
    const CKVector3 vToOther = GetLane(1 - striker) - GetLane(striker);
    const auto getSide = [&](u32 a_ui32Hand) { return DotVector3(m_Heroes.GetAnchor(striker, a_ui32Hand), vToOther); };
    const u32 hand = std::ranges::max({k_ui32LeftHand, k_ui32RightHand}, {}, getSide);
    if (!m_apEffects[2] || !m_Heroes.Get(striker) || !m_Heroes.Get(striker)->GetAnchor(hand))
        return;
    m_apEffects[2]->StartBurst(m_Heroes.GetAnchor(striker, hand), m_vDirection + k_vWorldUp * 0.4f); // along with both
    PlayFor(1 - striker, k_Impact);
    if (m_pQuake)
        m_pQuake->Launch();
    if (m_pVibration)
    {
        m_pVibration->m_pOwner = this;
        Pages().m_pInput->StartVibration(*m_pVibration);
    }
    m_Voice.Say(k_Shoved);
}

void CKHkVarnithGameRace::EndDuel()
{
    for (u32 row = k_DuelRow; row < m_aIcons.size(); ++row)
        HideButtons(row);
    m_eState = State::Runs;
    m_fDuel = 0.0f;
    m_i32DuelWinner = m_i32Striker = -1;
    for (Runner& rRunner : m_aRunners)
    {
        rRunner.m_i32Clip = -1;
        rRunner.m_fDuel = 0.0f;
    }
}

// --- The line

void CKHkVarnithGameRace::BeginFinalStretch()
{
    EndDuel();
    m_eState = State::FinalStretch;
    m_aEvents[k_FinalStretch].Send(this);
    m_SlowMotion.Begin(GetFinalTimeScale());
}

f32 CKHkVarnithGameRace::GetFinalTimeScale() const
{
    constexpr f32 k_fLeast = 0.05f; // or it would never end
    const bool bOneIsThere = (m_aRunners[0].m_fFinish > 0.0f) != (m_aRunners[1].m_fFinish > 0.0f);
    const f32 last = std::min(m_aRunners[0].m_fDistance, m_aRunners[1].m_fDistance);
    return bOneIsThere && last < k_fFinalPart * m_fLength ? 1.0f : std::max(0.01f * m_fFinalTimeScale, k_fLeast);
}

bool CKHkVarnithGameRace::MayDive(u32 a_ui32Player) const
{
    constexpr f32 k_fFirst = 90.0f; // metres
    const Runner& rRunner = m_aRunners[a_ui32Player];
    return rRunner.m_fFinish <= 0.0f && !rRunner.m_bDived && rRunner.m_fSpeed > m_fDiveSpeed &&
           rRunner.m_fDistance > k_fFirst && rRunner.m_fDistance < k_fLine;
}

bool CKHkVarnithGameRace::Dives(u32 a_ui32Player, u32 a_ui32Sixtieths)
{
    constexpr f32 k_fFirst = 93.0f, k_fLast = 99.0f; // the computer's
    const Runner& rRunner = m_aRunners[a_ui32Player];
    bool bDives = false;
    if (!IsComputer(a_ui32Player))
        bDives = m_aIcons[GetDiveRow(a_ui32Player)].TakePresses() > 0;
    else if (rRunner.m_fDistance > k_fFirst && rRunner.m_fDistance < k_fLast)
        for (u32 i = 0; i < a_ui32Sixtieths; ++i)
            bDives = bDives || IsDrawn(GetRow(m_aRows).m_ui16DiveChance, 10000);
    return bDives && MayDive(a_ui32Player);
}

// Once it is shown, the key stays until he has dived or is there.
void CKHkVarnithGameRace::WatchDive(u32 a_ui32Player, u32 a_ui32Sixtieths)
{
    constexpr f32 k_fHigh = 0.06f, k_fRise = 0.01f; // above the ground, up to the line
    Runner& rRunner = m_aRunners[a_ui32Player];
    const u32 row = GetDiveRow(a_ui32Player);
    rRunner.m_fHeight =
        MoveTowards(rRunner.m_fHeight, rRunner.m_fFinish > 0.0f ? 0.0f : k_fHigh, k_fRise * f32(a_ui32Sixtieths));
    if (Dives(a_ui32Player, a_ui32Sixtieths))
    {
        rRunner.m_bDived = true;
        rRunner.m_fWanted += m_fDiveBoost;
        PlayClip(a_ui32Player, k_DiveClip);
    }
    if (rRunner.m_bDived || rRunner.m_fFinish > 0.0f || rRunner.m_fDistance >= m_fLength)
    {
        HideButtons(row);
        HideButtons(k_RunRow + a_ui32Player);
    }
    else if (!IsComputer(a_ui32Player) && !m_aIcons[row].IsShown() && rRunner.m_fSpeed >= m_fDiveSpeed &&
             rRunner.m_fDistance > k_fFinalPart * m_fLength)
        ShowButtons(row);
}

// Each reads on his own side what he can do.
void CKHkVarnithGameRace::ClaimHeroes()
{
    for (u32 player = 0; player < CountPlayers(); ++player)
        Game().ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachUnlessBusy, player);
}

u32 CKHkVarnithGameRace::GetPromptText(u32 a_ui32Player) const
{
    return m_eState == State::FinalStretch && MayDive(a_ui32Player) ? a_ui32Player : k_ui32NoPrompt;
}

// With his chest, and not with his feet. The photo stops the game.
void CKHkVarnithGameRace::CrossLine(u32 a_ui32Player)
{
    constexpr u32 k_ui32PhotoLength = 100, k_ui32Chest = 14;
    Runner& rRunner = m_aRunners[a_ui32Player];
    if (DistanceVector3(m_Heroes.GetAnchor(a_ui32Player, k_ui32Chest), GetStart(a_ui32Player)) <
        k_fLine * LengthVector3(m_vDirection))
        return;
    rRunner.m_fFinish = m_fTime;
    rRunner.m_ui32Photo = k_ui32PhotoLength;
    Game().HideEventTimer();
    if (Pages().m_pClock->m_fTimeScale <= 0.0f) // both at once
        return;
    m_SlowMotion.Begin(0.0f);
    m_aEvents[k_Photo].Send(this);
    PlayFor(a_ui32Player, k_AtLine);
}

void CKHkVarnithGameRace::UpdatePhoto(u32 a_ui32Sixtieths)
{
    const auto isTaken = [](const Runner& a_rRunner) { return a_rRunner.m_ui32Photo > 0; };
    if (std::ranges::any_of(m_aRunners, isTaken))
    {
        for (Runner& rRunner : m_aRunners)
            rRunner.m_ui32Photo -= std::min(rRunner.m_ui32Photo, a_ui32Sixtieths);
        if (std::ranges::any_of(m_aRunners, isTaken))
            return;
        m_aEvents[k_PhotoOver].Send(this);
        m_aEvents[k_GoesOn].Send(this);
        CommentFirst();
    }
    m_SlowMotion.Begin(GetFinalTimeScale());
    if (!m_aRunners[0].m_bStopped || !m_aRunners[1].m_bStopped)
        return;
    m_SlowMotion.End();
    m_aEvents[k_BothStopped].Send(this);
    m_eState = State::Result;
    CountResults();
}

// Nobody waits for who is far behind: while only the finish is seen, he comes nearer, where nobody sees it.
void CKHkVarnithGameRace::CatchUp()
{
    constexpr f32 k_fAlmostThere = 92.0f, k_fAside = 2.5f;
    const CViewManager* pView = Pages().m_pViewManager;
    for (const u32 player : {0, 1})
    {
        Runner& rOther = m_aRunners[1 - player];
        if (m_bCaughtUp || m_aRunners[player].m_fDistance <= k_fAlmostThere || rOther.m_fDistance >= m_fCatchUpMark ||
            !m_View.IsThere())
            continue;
        CKVector2 vSeen = {-1.0f, 0.0f};
        if (pView)
            pView->ProjectToScreen(GetPlaceAt(1 - player, m_fCatchUpMark), vSeen, false);
        rOther.m_fDistance = m_fCatchUpMark - (vSeen.x >= 0.0f ? k_fAside : 0.0f);
        m_bCaughtUp = true;
    }
}

void CKHkVarnithGameRace::CommentFirst()
{
    const f32 first = m_aRunners[0].m_fFinish, second = m_aRunners[1].m_fFinish;
    if (std::exchange(m_bCommented, true) || first == second)
        return;
    const bool bEventGame = Game().IsEventGame();
    if (second <= 0.0f || (first > 0.0f && first < second))
        bEventGame ? m_Voice.SayOneOf({1, 5}) : m_Voice.SayOneOf({0, 1, 4, 5});
    else
        bEventGame ? m_Voice.SayOneOf({3, 7}) : m_Voice.SayOneOf({2, 3, 6, 7});
}

// As soon as he is out of the picture he stands somewhere behind the line.
void CKHkVarnithGameRace::RunOut(u32 a_ui32Player, f32 a_fSeconds)
{
    constexpr f32 k_fSlowest = 2.5f, k_fOut = 102.5f, k_fFirstPlace = 104.5f, k_fPlaces = 3.0f;
    Runner& rRunner = m_aRunners[a_ui32Player];
    if (rRunner.m_bStopped)
        return;
    const f32 least = rRunner.m_bDived ? 0.0f : m_afLeastSpeeds[a_ui32Player];
    rRunner.m_fSpeed = std::max(rRunner.m_fSpeed - 8.0f * GetRow(m_aRows).m_fDecay * a_fSeconds, least);
    rRunner.m_fDistance += rRunner.m_fSpeed * a_fSeconds;
    const bool bOut = rRunner.m_fDistance > k_fOut;
    rRunner.m_bStopped = bOut || rRunner.m_fSpeed < k_fSlowest;
    if (bOut)
        rRunner.m_fDistance = k_fFirstPlace + k_fPlaces * RandFraction();
    if (rRunner.m_bStopped)
        rRunner.m_fSpeed = 0.0f;
}

// --- The result

// Who has made the third false start loses everything.
void CKHkVarnithGameRace::CountResults()
{
    const bool bDisqualified = m_ui32FalseStarts >= k_ui32MostFalseStarts;
    m_fPause = 0.5f * m_fResultDelay;
    m_i32First = bDisqualified                                        ? i32(1 - m_ui32Offender)
                 : m_aRunners[0].m_fFinish == m_aRunners[1].m_fFinish ? -1
                 : m_aRunners[0].m_fFinish < m_aRunners[1].m_fFinish  ? 0
                                                                      : 1;
    for (const u32 player : {0, 1})
    {
        const Runner& rRunner = m_aRunners[player];
        m_Results.At(player, k_WasFirst) = m_i32First == i32(player) ? 1.0f : 0.0f;
        if (rRunner.m_ui32FalseStarts > 0) // never -0
            m_Results.At(player, k_FalseStarts) = -f32(rRunner.m_ui32FalseStarts);
        if (!bDisqualified)
        {
            m_Results.At(player, k_Difficulty) = m_Heroes.AreForTwo() ? 1.0f : f32(m_ui8Difficulty);
            m_Results.At(player, k_SecondsSaved) = m_fWorstTime - rRunner.m_fFinish;
            m_Results.At(player, k_TopSpeed) = rRunner.m_fTopSpeed;
            m_Results.At(player, k_Dived) = rRunner.m_bDived ? 1.0f : 0.0f;
        }
        m_aRunners[player].m_fSpeed = 0.0f;
        PlayClip(player, m_i32First < 0 ? k_Crouch : m_i32First == i32(player) ? k_Joy : k_Sorrow);
    }
}

void CKHkVarnithGameRace::Conclude()
{
    if (m_eState == State::Result)
        TellResult(m_fPause);
}

void CKHkVarnithGameRace::TellResult(f32 a_fSeconds)
{
    m_fPause -= a_fSeconds;
    if (m_fPause > 0.0f || std::exchange(m_bTold, true))
        return;
    const i32 ahead = m_Results.GetPoints(0) - m_Results.GetPoints(1);
    m_aEvents[k_Over].Send(this);
    m_aEvents[ahead == 0 ? k_Draw : ahead > 0 ? k_FirstWins : k_SecondWins].Send(this);
    TellWinner(ahead >= 0 ? 0 : 1);
    m_bWatched = false;
}
