#include "contests/CKHkVarnithGameRope.h"

#include "audio/CKSound.h"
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
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "script/speech/CKSekensLauncherCpnt.h"

#include <algorithm>
#include <utility>

static const CKClassDescriptor<CKHkVarnithGameRope> s_Descriptor;

namespace
{
enum Category : u32 // of results
{
    k_Difficulty,
    k_PulledOver,
    k_SecondsLeft,
    k_LittleAhead,
    k_FarAhead,
};
constexpr f32 k_afSides[] = {1.0f, -1.0f}; // along x
constexpr f32 k_fStand = 2.0f;             // metres from the line
} // namespace

void CKHkVarnithGameRope::Opponent::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui32Fewest, m_ui32Most, m_fReaction);
}

void CKHkVarnithGameRope::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_vCentre, m_fPieceLength, m_fEndLength, m_vEye, m_vTarget, m_fViewSlack, m_vRibbon, m_fPullStep,
                 m_fLineDistance, m_ui8CloseDifference);
    a_rIo.Unused<u8>();
    a_rIo.Fields(m_ui8GruntChance, m_fGruntPitch, m_fShortestWindow, m_fFirstWindow, m_fWindowShrink, m_fTimeLimit,
                 m_aOpponents);
    a_rIo.Unused<std::array<CKVector3, 2>>();
    a_rIo.Fields(m_pRopeClips, m_Heroes.m_apClips, m_apPieces, m_View.m_pCamera, m_apEffects, m_apButtons, m_pSounds,
                 m_Over, m_aOutcomes, m_Started, m_pPrompts, m_Voice.m_pLauncher);
}

// --- An attempt

void CKHkVarnithGameRope::SetUp()
{
    m_bRunning = m_bWatched = m_bTold = false;
    m_aSides = {};
    m_Drift = {};
    m_fViewX = m_vEye.x;
    for (const u32 player : {0, 1})
    {
        const CKVector3 vAside = {k_afSides[player], 0, 0};
        m_Heroes.Place(player, m_vCentre + vAside * k_fStand, -vAside);
        m_Heroes.Play(player, player == 0 ? k_ClipCount + k_Stand : k_Stand, 0.0f);
    }
    TidyUp();
    m_Rope.m_pNode = m_apPieces[k_Middle];
    m_Rope.m_pClips = m_pRopeClips;
    PlayRopeClip(k_Taut);
    if (CKSound* pCrowd = GetListItem(m_pSounds, k_Crowd))
        pCrowd->AttachToNode(m_apPieces[k_Middle]);
}

// The rope comes back when somebody holds it.
void CKHkVarnithGameRope::TidyUp()
{
    m_bInHands = false;
    for (CNode* pPiece : m_apPieces)
        if (pPiece)
            pPiece->SetHidden(true);
}

void CKHkVarnithGameRope::Prepare()
{
    SetUp();
    m_bWatched = true;
    StartCountdown();
    for (const u32 player : {0, 1})
        Game().ShowPlayerScore(player, true);
}

void CKHkVarnithGameRope::Begin()
{
    m_bRunning = true;
    m_fTime = m_fWindowLeft = 0.0f;
    m_fSecond = 1.0f; // the first pull is decided at once
    Enter(State::Pulls, State::Pulls);
    LoopListSound(m_pSounds, k_Crowd);
    Game().StartEventTimer(m_fTimeLimit);
    m_Started.Send(this);
}

void CKHkVarnithGameRope::Play(const CKContestTime& a_rTime)
{
    if (m_bRunning)
    {
        ChangeButton(a_rTime.m_fUnscaled);
        CountPresses();
        Drift(a_rTime.m_fGame);
        PlaceButtons();
        m_fTime += a_rTime.m_fUnscaled;
        m_fSecond += a_rTime.m_fUnscaled;
        for (; m_bRunning && m_fSecond >= 1.0f; m_fSecond -= 1.0f)
            JudgeSecond();
    }
    for (const u32 player : {0, 1})
        Animate(player, a_rTime.m_fGame);
    if (!m_bTold && m_aSides[0].m_bDone && m_aSides[1].m_bDone)
        TellResult();
    m_Rope.Advance(a_rTime.m_fGame, m_eRopeClip == k_Slack);
    if (std::exchange(m_bInHands, true))
        LayOutRope();
    if (m_bWatched)
        ShowView();
}

void CKHkVarnithGameRope::Enter(State a_eFirst, State a_eSecond)
{
    m_aSides[0].m_eState = a_eFirst;
    m_aSides[1].m_eState = a_eSecond;
}

// --- What the players press

void CKHkVarnithGameRope::ChangeButton(f32 a_fSeconds)
{
    constexpr std::array<u32, 4> k_aui32Blocks = {0, 2, 6, 4}; // from the first one of the rope on
    m_fWindowLeft -= a_fSeconds;
    if (m_fWindowLeft > 0.0f)
        return;
    const auto draw = [] { return u32(RandInt()) * 4 / (k_i32RandMax + 1); };
    const u32 last = m_ui32Button;
    m_ui32Button = draw();
    if (m_ui32Button == last)
        m_ui32Button = draw(); // perhaps the same again
    m_fWindowLeft += std::max(m_fFirstWindow - m_fTime * m_fWindowShrink, m_fShortestWindow);
    CountPresses(); // those of the old one
    for (u32 player = 0; player < (m_Heroes.AreForTwo() ? 2 : 1); ++player)
        m_aIcons[player].Show(*this, CKSrvInput::k_Rope + k_aui32Blocks[m_ui32Button] + player,
                              {&m_apButtons[player], 1}, {});
    PlaceButtons();
}

// Over whom they belong to; alone, between the two.
void CKHkVarnithGameRope::PlaceButtons()
{
    constexpr f32 k_fHeight = 1.8f;
    const f32 middle = 0.5f * (m_Heroes.GetPoint(0).x + m_Heroes.GetPoint(1).x);
    for (const u32 player : {0, 1})
        m_aIcons[player].MoveTo(
            {m_Heroes.AreForTwo() ? m_Heroes.GetPoint(player).x : middle, m_vCentre.y + k_fHeight, m_vCentre.z});
}

void CKHkVarnithGameRope::CountPresses()
{
    for (const u32 player : {0, 1})
        m_aSides[player].m_ui32Presses += m_aIcons[player].TakePresses();
    const Opponent& rOpponent = GetRow(m_aOpponents);
    if (!m_Heroes.AreForTwo() && m_fWindowLeft > rOpponent.m_fReaction)
        m_aSides[1].m_ui32Presses =
            rOpponent.m_ui32Fewest +
            u32(f32(RandInt()) * (f32(rOpponent.m_ui32Most) - f32(rOpponent.m_ui32Fewest)) / (k_i32RandMax + 1));
}

// --- What comes of it

void CKHkVarnithGameRope::JudgeSecond()
{
    const i32 ahead = i32(m_aSides[0].m_ui32Presses) - i32(m_aSides[1].m_ui32Presses);
    if (ahead != 0)
        ahead > 0 ? Enter(State::Pulls, State::IsPulled) : Enter(State::IsPulled, State::Pulls);
    const bool bClose = std::abs(ahead) <= m_ui8CloseDifference;
    // It begins anew, so nobody gets farther in a second than by a single step, however hard he pulls.
    m_Drift = {.target = f32(ahead) * m_fPullStep, .speed = bClose ? 0.5f * m_fPullStep : m_fPullStep};
    for (Side& rSide : m_aSides)
        rSide.m_ui32Presses = 0;
    ScoreLead();
    if (RandPercent(m_ui8GruntChance))
        Grunt(RandChance(0.5f) ? 0 : 1);
}

void CKHkVarnithGameRope::ScoreLead()
{
    constexpr f32 k_fLittle = 0.34f, k_fFar = 0.67f;
    const f32 lead = std::abs(GetLead());
    const u32 leader = GetLead() > 0.0f ? 0 : 1;
    if (lead < k_fLittle)
        return;
    const u32 category = lead < k_fFar ? k_LittleAhead : k_FarAhead;
    Score(leader, category, m_Results.At(leader, category) + 1.0f);
    EmitAt(m_apEffects[k_LittleAheadMark + 2 * leader + (category - k_LittleAhead)], m_Heroes.GetPoint(leader));
}

void CKHkVarnithGameRope::Score(u32 a_ui32Player, u32 a_ui32Category, f32 a_fValue)
{
    m_Results.At(a_ui32Player, a_ui32Category) = a_fValue;
    Game().SetPlayerScore(a_ui32Player, u32(m_Results.GetPoints(a_ui32Player)), true);
}

f32 CKHkVarnithGameRope::GetLead() const
{
    return 0.5f * (m_Heroes.GetPoint(0).x + m_Heroes.GetPoint(1).x) - m_vCentre.x;
}

// Both go the same way.
void CKHkVarnithGameRope::Drift(f32 a_fSeconds)
{
    const f32 before = m_Drift.current;
    const f32 way = 0.5f * (before + ApproachValue(m_Drift, a_fSeconds)) * a_fSeconds;
    for (const u32 player : {0, 1})
        m_Heroes.MoveBy(player, {way, 0, 0});
    for (const u32 player : {0, 1})
        if (m_bRunning && (m_Heroes.GetPoint(player).x - m_vCentre.x) * k_afSides[player] < m_fLineDistance)
            EndRound(1 - player);
}

// What the clock shows is what counts.
void CKHkVarnithGameRope::EndRound(u32 a_ui32Winner)
{
    m_bRunning = false;
    m_Drift = {};
    HideIcons();
    a_ui32Winner == 0 ? Enter(State::Wins, State::FallsIn) : Enter(State::FallsIn, State::Wins);
    m_Results.At(a_ui32Winner, k_PulledOver) = 1.0f;
    Score(a_ui32Winner, k_SecondsLeft, Game().StopEventTimer());
}

void CKHkVarnithGameRope::OnTimeUp()
{
    if (!std::exchange(m_bRunning, false))
        return;
    HideIcons();
    Enter(State::Waits, State::Waits);
    m_aSides[0].m_bDone = m_aSides[1].m_bDone = true;
    PlayRopeClip(k_Slack);
    StopListSound(m_pSounds, k_Crowd);
}

void CKHkVarnithGameRope::Conclude()
{
    if (!m_bRunning && (m_aSides[0].m_bDone || m_aSides[0].m_eState != State::Waits))
        TellResult();
}

// Whoever has more points, wherever the rope is.
void CKHkVarnithGameRope::TellResult()
{
    m_bTold = true;
    m_Over.Send(this);
    for (const u32 player : {0, 1}) // it was worth the same from the start, and so tells nobody who is ahead
        m_Results.At(player, k_Difficulty) = m_Heroes.AreForTwo() ? 1.0f : f32(m_ui8Difficulty);
    const i32 ahead = m_Results.GetPoints(0) - m_Results.GetPoints(1);
    TellWinner(ahead >= 0 ? 0 : 1);
    m_aOutcomes[ahead == 0 ? 2 : ahead > 0 ? 0 : 1].Send(this);
}
