// The arena: what blows are worth, who falls off, and the pillar that comes and goes.

#include "contests/CKHkVarnithGameArena.h"
#include "engine/CKCoreManager.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "tests/contests/ContestBox.h"
#include "tests/hero/FoeMeadow.h"

namespace
{
using Arena = CKHkVarnithGameArena;
enum Category : u32
{
    k_Beaten = 1,
    k_StrongBeaten,
    k_SecondsUp,
    k_Blows,
    k_Throws,
    k_Leaps,
    k_Slams,
};

class ArenaBox : public ContestBox<Arena>
{
public:
    explicit ArenaBox(u32 a_ui32Players = 1) : ContestBox(a_ui32Players)
    {
        constexpr std::array<u32, 9> k_aui32Weights = {100, 20, 30, 2, 1, 1, 1, 1};
        std::ranges::copy(k_aui32Weights, m_rManager.m_Contests.m_aui32Weights.begin() + 21);
        AddGround(GroundMap(20, 20, 1.0f, {-10, 0, -10}, GroundMap::Cell::Open));
        m_rDraft.m_vFallPoint = {0, -1, 0};
        m_rDraft.m_Pillar.m_vCentre = {0, 2, 0};
        m_rDraft.m_aui16Points.fill(5);
        m_rDraft.m_fTimeLimit = 20.0f;
        auto* pTarget = m_Draft.AddMeca<CKHkEnemyTarget>();
        pTarget->m_pNode = m_Draft.New<CNode>();
        m_Draft.m_pSceneRoot->AddChild(*pTarget->m_pNode);
        m_rDraft.m_Pillar.m_pTarget = pTarget;
        m_rDraft.m_Pillar.m_pNode = m_Draft.New<CNode>();
        m_Draft.m_pSceneRoot->AddChild(*m_rDraft.m_Pillar.m_pNode);
        m_rDraft.m_Pillar.m_fDelay = 1.0f;
        m_rDraft.m_Pillar.m_fDelaySpread = 0.0f;
        m_rDraft.m_Pillar.m_fStandTime = 2.0f;
        for (u32 i = 0; i < 8; ++i)
            m_rDraft.m_Pillar.m_avPlaces[i] = {i < 4 ? -5.0f : 5.0f, 2, f32(i % 4)};
    }
    void BeginGame()
    {
        ASSERT_NO_FATAL_FAILURE(Begin());
        SendMessage(Get(), Arena::k_Begin);
        Frame();
    }
    void PushOff(u32 a_ui32Slot) { GetHero(a_ui32Slot).PlaceAt({0, -1.5f, 30}, {0, 0, 1}); }
};
} // namespace

TEST(ThreshingFloor, BlowsAreWorthWhatTheirKindSays)
{
    ArenaBox box;
    ASSERT_NO_FATAL_FAILURE(box.BeginGame());
    Arena& rGame = box.Get();
    const CKHeroAccess& rHero = box.GetHero(0);
    struct Case
    {
        u8 m_ui8Attack;
        u32 m_ui32Category; // 0: none
    };
    constexpr Case k_aCases[] = {{1, k_Blows},  {3, k_Blows},   {4, k_Leaps},  {8, k_Leaps},
                                 {9, 0},        {16, k_Throws}, {21, 0},       {22, k_Throws},
                                 {23, k_Slams}, {27, 0},        {20, k_Throws}};
    for (const Case& rCase : k_aCases)
    {
        SCOPED_TRACE(u32(rCase.m_ui8Attack));
        const f32 before = rGame.GetResult(0, rCase.m_ui32Category);
        rGame.ScoreAttack(rHero, HeroAttack(rCase.m_ui8Attack), false);
        EXPECT_EQ(rGame.GetResult(0, rCase.m_ui32Category) - before, rCase.m_ui32Category ? 5.0f : 0.0f);
    }
    rGame.ScoreHit(rHero, 0);
    rGame.ScoreHit(box.GetHero(1), 1);
    EXPECT_EQ(rGame.GetResult(0, k_Beaten), 1.0f);
    EXPECT_EQ(rGame.GetResult(1, k_StrongBeaten), 1.0f);

    // Whoever has hit the target counts double, then four times, then once again.
    const f32 before = rGame.GetResult(0, k_Slams);
    auto getWorth = [&, last = before]() mutable
    {
        rGame.ScoreAttack(rHero, HeroAttack::JumpSlam, false);
        const f32 now = rGame.GetResult(0, k_Slams);
        return now - std::exchange(last, now);
    };
    rGame.AddCombo(rHero);
    EXPECT_EQ(getWorth(), 10.0f);
    rGame.AddCombo(rHero);
    EXPECT_EQ(getWorth(), 20.0f);
    box.Run(rGame.m_fComboTime + 0.1);
    EXPECT_EQ(getWorth(), 5.0f);
}

TEST(ThreshingFloor, WhoeverFallsIsOut)
{
    {
        ArenaBox box; // against the computer that is all
        ASSERT_NO_FATAL_FAILURE(box.BeginGame());
        box.Get().ScoreHit(box.GetHero(0), 0);
        box.PushOff(0);
        box.Run(0.1);
        EXPECT_EQ(box.Game().m_EventWay.GetWinner(), 1);
        EXPECT_EQ(box.Get().GetResult(0, k_Beaten), 0.0f);
        EXPECT_EQ(box.Get().GetResult(1, k_SecondsUp), 20.0f);
    }
    {
        ArenaBox box; // but he may fall
        ASSERT_NO_FATAL_FAILURE(box.BeginGame());
        box.PushOff(1);
        box.Run(0.1);
        EXPECT_FALSE(box.IsOver());
        SendMessage(box.Get(), Arena::k_TimeUp);
        EXPECT_EQ(box.Game().m_EventWay.GetWinner(), 0);
    }
    {
        ArenaBox box; // also before him
        ASSERT_NO_FATAL_FAILURE(box.BeginGame());
        box.Run(1.5);
        box.PushOff(1);
        box.Run(0.1);
        EXPECT_EQ(box.Get().GetResult(1, k_SecondsUp), 1.0f);
        box.Get().ScoreHit(box.GetHero(0), 0);
        box.PushOff(0);
        box.Run(0.1);
        EXPECT_EQ(box.Game().m_EventWay.GetWinner(), 1);
        EXPECT_EQ(box.Get().GetResult(0, k_Beaten), 0.0f);
    }
    ArenaBox box(2);
    ASSERT_NO_FATAL_FAILURE(box.BeginGame());
    box.PushOff(0);
    box.Run(0.1);
    EXPECT_FALSE(box.IsOver());
    box.Run(1.5);
    EXPECT_TRUE(box.GetHero(0).IsSuspended()) << "nobody fights him any more";
    box.PushOff(1);
    box.Run(0.1);
    EXPECT_TRUE(box.IsOver());
}

TEST(ThreshingFloor, NobodyIsHurtFromTheCountdownOn)
{
    ArenaBox box;
    ASSERT_NO_FATAL_FAILURE(box.Begin());
    for (const bool bGoes : {false, true})
    {
        if (bGoes)
            SendMessage(box.Get(), Arena::k_Begin);
        for (const u32 slot : {0, 1})
            EXPECT_TRUE(box.GetHero(slot).IsInvulnerable()) << slot << (bGoes ? " after it" : "");
    }
}

// What his chances say beyond a hundred percent he never does.
TEST(ThreshingFloor, TheComputerStrikesOnceAndThenHasToReact)
{
    using Opponent = CKArenaOpponent;
    constexpr f32 k_fFrame = 1.0f / 30.0f, k_fReaction = 1.5f;
    Opponent::Tuning tuning;
    tuning.m_aMoves[Opponent::k_Strike] = {100, 100, 100};
    tuning.m_aMoves[Opponent::k_Sweep] = {155, 155, 155};
    tuning.m_aRows[0].m_ui8Grab = 0;
    tuning.m_aRows[0].m_fReaction = k_fReaction;
    tuning.m_aRows[0].m_fReactionSpread = 0.0f;
    const CKArenaPillar pillar;
    FoeMeadow meadow;
    meadow.Add(CKHkQ4Enemy::k_Rake, 0, false);
    ASSERT_NO_FATAL_FAILURE(meadow.BeginFight());
    CKHkQ4Hero& rHero = meadow.GetHero(1);
    meadow.GetFoe().Bring(rHero.GetPosition() + CKVector3{0, 0, 2});
    ASSERT_TRUE(rHero.AttachToOwner(*CKQ4GameManager::Get(), CKHeroAccess::k_AttachAlways));
    rHero.SetMovementOwnerDriven(true);
    u32 blows = 0;
    for (u32 attempt = 0; attempt < 6; ++attempt)
    {
        Opponent computer;
        computer.Begin(rHero, meadow.GetHero(0), pillar, tuning, 0);
        const u32 before = blows;
        bool bStrikes = false;
        for (f32 time = 0.0f; time < k_fReaction; time += k_fFrame)
        {
            computer.Update({k_fFrame, k_fFrame, 2});
            meadow.StepFrame(k_fFrame);
            ASSERT_NE(rHero.GetAct(), HeroAct::SweepLeft);
            ASSERT_LE(rHero.m_i8ComboStep, 0);
            blows += !std::exchange(bStrikes, rHero.GetAct() == HeroAct::Combo) && bStrikes;
        }
        EXPECT_LE(blows - before, 1u);
    }
    EXPECT_GT(blows, 0u);
}

TEST(ThreshingFloor, ThePillarComesStandsAndGoes)
{
    for (const f64 frame : {1.0 / 30.0, 1.0 / 100.0})
    {
        SCOPED_TRACE(frame);
        ArenaBox box;
        ASSERT_NO_FATAL_FAILURE(box.BeginGame());
        const CKArenaPillar& rPillar = box.Get().m_Pillar;
        const auto getHeight = [&] { return rPillar.m_pNode->GetPosition().y; };
        EXPECT_FALSE(rPillar.IsThere());
        box.Run(1.5, frame);
        EXPECT_NEAR(getHeight(), 0.5f, 0.2f); // on its way up
        box.Run(1.0, frame);
        EXPECT_NEAR(getHeight(), 2.0f, 0.01f);
        box.Run(2.0, frame);
        EXPECT_NEAR(getHeight(), 0.5f, 0.2f);
        box.Run(0.7, frame);
        EXPECT_FALSE(rPillar.IsThere());
        box.Run(1.9, frame);
        rPillar.m_pTarget->Hit(box.GetHero(0));
        box.Get().AddCombo(box.GetHero(0));
        box.Run(0.2, frame);
        EXPECT_LT(rPillar.m_pTarget->m_pNode->GetWorldMatrix().up.y, 0.99f) << "it sinks spinning";
        box.Run(0.9, frame);
        EXPECT_FALSE(rPillar.IsThere());
    }
}

TEST(ThreshingFloor, WaitsAsLongAsASceneHasAHero)
{
    ArenaBox box;
    ASSERT_NO_FATAL_FAILURE(box.BeginGame());
    Pages().m_pCoreManager->SetObjectHeld(box.Game(), &box.GetHero(0), true);
    box.Run(1.5);
    EXPECT_FALSE(box.Get().m_Pillar.IsThere());
    Pages().m_pCoreManager->SetObjectHeld(box.Game(), &box.GetHero(0), false);
    box.Run(1.5);
    EXPECT_TRUE(box.Get().m_Pillar.IsThere());
}

TEST(ThreshingFloor, GivesEverythingBackWheneverItEnds)
{
    ArenaBox box;
    box.ExpectGivesBackAt({0.0, 0.1, 3.0}, [&](f64 a_fMoment) { box.Run(a_fMoment, 1.0 / 30.0); });
    EXPECT_FALSE(box.GetHero(0).IsInvulnerable());
}
