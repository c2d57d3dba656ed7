#include "tools/soak/ContestPlay.h"

#include "contests/CKHkChar.h"
#include "contests/CKHkVarnithGameArena.h"
#include "contests/CKHkVarnithGameChar.h"
#include "contests/CKHkVarnithGameMusicalFight.h"
#include "game/CKScreens.h"
#include "hero/CKGrpQ4Hero.h"
#include "render/CKGraphic.h"
#include "render/CNode.h"
#include "render/CRenderer.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>

using platform::Key;

ContestPlay::ContestPlay(u32 a_ui32Games, u8 a_ui8Difficulty, const Skill& a_rSkill, u32 a_ui32FirstEvent,
                         u32 a_ui32LastEvent, Sides a_eSides)
    : m_ui32Games(a_ui32Games)
    , m_ui8Difficulty(a_ui8Difficulty)
    , m_Skill(a_rSkill)
    , m_ui32LastEvent(a_ui32LastEvent)
    , m_eSides(a_eSides)
    , m_ui32Event(a_ui32FirstEvent)
    , m_aButtons{ContestPlayer(0, a_rSkill.m_fPerSecond, a_rSkill.m_fLate),
                 ContestPlayer(1, a_rSkill.m_fPerSecond, a_rSkill.m_fLate)}
    , m_aBrawls{BrawlPlayer(0, a_rSkill.m_fPerSecond, a_rSkill.m_fReaction, a_rSkill.m_fErrs),
                BrawlPlayer(1, a_rSkill.m_fPerSecond, a_rSkill.m_fReaction, a_rSkill.m_fErrs)}
    , m_Ride(a_rSkill.m_fReaction, a_rSkill.m_fErrs, a_rSkill.m_eRides)
{
    constexpr f32 k_fUnsteady = 0.3f;
    for (ContestPlayer& rButtons : m_aButtons)
        rButtons.SetUnsteady(k_fUnsteady);
}

// Drawing takes most of the time, so few frames are. Who isn't seen hardly fights, and who is never drawn stands still.
// Whoever wants to know how hard a fight is has to draw them all: between two pictures no fist moves, and blows miss.
void ContestPlay::DrawSeldom()
{
    static const u32 s_ui32Every = std::getenv("GALLIUM_NOOP") ? 1 : 8; // then the driver drops what is drawn
    if (++m_ui32Frames % s_ui32Every != 0)
        Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene;
    const auto show = [](CNode* a_pNode)
    {
        if (a_pNode)
            a_pNode->m_ui16FrameStamp = CKGraphic::GetFrameStamp();
    };
    if (const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get())
        for (const CKHeroAccess* pHero : pHeroes->GetAllHeroes())
            show(pHero->m_pNode);
    if (const CKGrpQ4Enemy* pEnemies = CKGrpQ4Enemy::Get())
        for (const CKHkEnemyBase* pEnemy : pEnemies->GetActiveEnemies())
            show(pEnemy->m_pNode);
}

const char* ContestPlay::Act(f32 a_fSeconds)
{
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pGame)
        return nullptr;
    DrawSeldom();
    if (!pGame->IsEventGame())
    {
        pGame->SetFlag(CKQ4GameManager::k_EventGame, true);
        pGame->m_EventWay.Choose(u8(m_ui32Event));
        pGame->m_EventWay.SetDifficulty(m_ui8Difficulty);
        if (m_eSides == Sides::Equals)
            pGame->SetPlayerCount(2);
    }
    if (pGame->GetScreen() == Screen::k_InPlay)
        return pGame->m_EventWay.IsPlaying() ? Play(a_fSeconds) : nullptr;
    for (const u32 player : {0, 1})
    {
        m_aFrogs[player].LetGo();
        m_aBrawls[player].LetGo();
    }
    m_Ride.LetGo();
    if (pGame->GetScreen() == Screen::k_VarnithProgress && !std::exchange(m_bCounted, true))
        if (const char* szFault = Count())
            return szFault;
    TurnPage(a_fSeconds);
    return nullptr;
}

// Tables of records have something else in focus than the way out.
void ContestPlay::TurnPage(f32 a_fSeconds)
{
    constexpr f32 k_fBetween = 0.6f; // whoever hammers isn't heard
    if ((m_fPage += a_fSeconds) < k_fBetween)
        return;
    m_fPage = 0.0f;
    m_bKeyDown = !m_bKeyDown;
    if (m_bKeyDown)
        return PressKey(CKQ4GameManager::Get()->GetScreen() == Screen::k_Record ? Key::Escape : Key::Return);
    ReleaseKey(Key::Return);
    ReleaseKey(Key::Escape);
}

// The standings lead on to the event that is chosen by then.
const char* ContestPlay::Count()
{
    constexpr f32 k_fUnfair = 4.0f; // by chance alone: once in ten thousand runs
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    CKEventWay& rWay = rGame.m_EventWay;
    const std::array<i32, 2>& raiScores = rWay.GetResults().GetScores();
    const bool bWon = rWay.GetWinner() == 0;
    const bool bDraw = raiScores[0] == raiScores[1];
    ++m_Tally.m_ui32Games;
    m_Tally.m_ui32Draws += bDraw;
    m_Tally.m_ui32Wins += bWon && !bDraw;
    m_Tally.m_fSeconds += std::exchange(m_fPlayed, 0.0f);
    for (const u32 player : {0, 1})
        m_Tally.m_afPoints[player] += f32(raiScores[player]);
    if (!bDraw && bWon != (raiScores[0] > raiScores[1]))
    {
        std::printf("event %u: %d to %d points\n", m_ui32Event, raiScores[0], raiScores[1]);
        return "the winner doesn't fit the points";
    }
    if (m_Tally.m_ui32Games < m_ui32Games)
        return nullptr;
    const f32 games = f32(m_Tally.m_ui32Games), decided = games - f32(m_Tally.m_ui32Draws);
    std::printf("event %u: %u of %u won, %u draws, %.0f to %.0f points, %.0f s\n", m_ui32Event, m_Tally.m_ui32Wins,
                m_Tally.m_ui32Games, m_Tally.m_ui32Draws, f64(m_Tally.m_afPoints[0] / games),
                f64(m_Tally.m_afPoints[1] / games), f64(m_Tally.m_fSeconds / games));
    if (m_eSides == Sides::Equals &&
        std::abs(2.0f * f32(m_Tally.m_ui32Wins) - decided) > k_fUnfair * std::sqrt(decided))
        return "one side wins too often";
    m_Tally = {};
    rWay.Choose(u8(++m_ui32Event));
    return nullptr;
}

// --- With the keys

const char* ContestPlay::Play(f32 a_fSeconds)
{
    constexpr f32 k_fLongest = 400.0f, k_fMissingFor = 15.0f;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    CKHkVarnithGameBase* pContest = rGame.m_pCurrentEvent;
    if (!pContest)
        return nullptr;
    m_bCounted = false;
    if ((m_fPlayed += a_fSeconds) > k_fLongest)
        return "a contest doesn't end";
    CKHeroAccess* pHero = pContest->m_Heroes.Get(0);
    if (!pHero || !pHero->m_pNode)
        return nullptr;
    m_fMissing = m_eSides == Sides::Equals && IsSomethingMissing(*pContest) ? m_fMissing + a_fSeconds : 0.0f;
    if (m_fMissing > k_fMissingFor)
        return "balls, enemies, notes or pieces of the track are missing";
    if (const auto* pFrogs = CastTo<CKHkVarnithGameFrog>(pContest); pFrogs && !pFrogs->HasToldWinner())
        for (const u32 player : {0, 1})
            if (!pFrogs->m_aPools[player].Contains(pFrogs->m_Heroes.GetPoint(player) + k_vWorldUp))
                return "somebody has left his pool";
    if (m_eSides == Sides::Equals)
        return LetEqualsPlay(*pContest, a_fSeconds), nullptr;
    if (const auto* pRide = CastTo<CKHkVarnithGameChar>(pContest))
        m_Ride.Act(*pRide, a_fSeconds);
    else if (!PlayFight(*pContest, 0, a_fSeconds))
        m_aButtons[0].Act(a_fSeconds);
    return nullptr;
}

bool ContestPlay::PlayFight(const CKHkVarnithGameBase& a_rContest, u32 a_ui32Player, f32 a_fSeconds)
{
    const CKHeroAccess& rHero = *a_rContest.m_Heroes.Get(a_ui32Player);
    FrogPlayer& rFrogs = m_aFrogs[a_ui32Player];
    BrawlPlayer& rBrawl = m_aBrawls[a_ui32Player];
    const auto* pFrogs = CastTo<CKHkVarnithGameFrog>(&a_rContest);
    const auto* pArena = CastTo<CKHkVarnithGameArena>(&a_rContest);
    const auto* pTune = CastTo<CKHkVarnithGameMusicalFight>(&a_rContest);
    if (rHero.GetOwner()) // he isn't free
    {
        rFrogs.LetGo();
        rBrawl.LetGo();
    }
    else if (pFrogs)
        rFrogs.Act(*pFrogs, rHero, a_fSeconds, m_Skill.m_fReaction);
    else if (pArena)
        rBrawl.Act(rHero, pArena->m_Pillar.m_vCentre, CKHkQ4Enemy::k_ui32NoLight, a_fSeconds);
    else if (pTune)
        rBrawl.Act(rHero, pTune->m_vStage, pTune->m_apOrgans[a_ui32Player]->GetCurrentGroup(), a_fSeconds);
    return pFrogs || pArena || pTune;
}

void ContestPlay::LetEqualsPlay(CKHkVarnithGameBase& a_rContest, f32 a_fSeconds)
{
    if (const auto* pRide = CastTo<CKHkVarnithGameChar>(&a_rContest))
        for (CKHkChar* pCart : pRide->m_apChariots)
            pCart->SetDriven(true);
    else
        for (const u32 player : {0, 1})
            if (!PlayFight(a_rContest, player, a_fSeconds))
                m_aButtons[player].Act(a_fSeconds);
}

// Just now: a ball flies about, and enemies come one by one.
bool ContestPlay::IsSomethingMissing(const CKHkVarnithGameBase& a_rContest)
{
    if (const auto* pRide = CastTo<CKHkVarnithGameChar>(&a_rContest))
        return IsTrackBroken(*pRide);
    if (const auto* pFrogs = CastTo<CKHkVarnithGameFrog>(&a_rContest))
    {
        const auto isThere = [&](const CKHkHeroBall* a_pBall)
        {
            return a_pBall->IsInPlay() && std::ranges::any_of(pFrogs->m_aPools, [&](const CKBallPool& a_rPool)
                                                              { return a_rPool.Contains(a_pBall->GetPosition()); });
        };
        return std::ranges::count_if(pFrogs->m_apFrogs, isThere) < pFrogs->m_ui8FrogsInPlay ||
               std::ranges::count_if(pFrogs->m_apBombs, isThere) < pFrogs->m_ui8BombsInPlay;
    }
    const auto* pTune = CastTo<CKHkVarnithGameMusicalFight>(&a_rContest);
    if (!pTune && !CastTo<CKHkVarnithGameArena>(&a_rContest))
        return false;
    return std::ranges::any_of(std::array{0u, 1u},
                               [&](u32 a_ui32Player)
                               {
                                   return !BrawlPlayer::FindFoe(*a_rContest.m_Heroes.Get(a_ui32Player),
                                                                pTune
                                                                    ? pTune->m_apOrgans[a_ui32Player]->GetCurrentGroup()
                                                                    : CKHkQ4Enemy::k_ui32NoLight);
                               });
}

// Six pieces in a row.
bool ContestPlay::IsTrackBroken(const CKHkVarnithGameChar& a_rRide)
{
    std::vector<f32> afPlaces;
    for (const CKHkVarnithGameChar::Slot& rSlot : a_rRide.m_aSlots)
        for (const CNode* pPiece : rSlot.m_apNodes)
            if (pPiece && !pPiece->IsHidden())
                afPlaces.push_back(pPiece->GetPosition().z);
    std::ranges::sort(afPlaces);
    const f32 length = afPlaces.empty() ? 0.0f : afPlaces.back() - afPlaces.front();
    return afPlaces.size() != CKHkVarnithGameChar::k_PieceCount ||
           std::abs(length - CKHkVarnithGameChar::k_fPieceLength * f32(afPlaces.size() - 1)) > 0.1f;
}
