// A long fight in which two players press whatever there is, at several frame rates. Everybody comes back to his pool,
// and nothing that is borrowed is missing.

#include "core/CKClock.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "game/progress/CKQ4Player.h"
#include "tests/enemies/FightBox.h"
#include "tests/hero/Foe.h"
#include "tests/support/AllocationCount.h"

#include <random>

namespace
{
using platform::Key;

constexpr u32 k_ui32Foes = 6, k_ui32Ribbons = 4;

class LongFight : public testing::Test
{
protected:
    LongFight()
    {
        for (const u32 i : {0, 1, 2})
            m_Box.GiveClips(i);
        AddEnemyHits(m_Box.m_rEnemies);
        for (u32 i = 0; i < 3; ++i)
        {
            m_apRibbons.push_back(m_Box.m_Draft.New<CTrailNodeFx>());
            m_apRibbons.back()->SetFlags(CTrailNodeFx::k_FixedPoints, true);
            m_apRibbons.back()->m_aTrails.resize(k_ui32Ribbons);
        }
        std::vector<CKHkEnemyBase*> apFoes;
        while (apFoes.size() < k_ui32Foes)
        {
            Foe& rFoe = AddFoe(m_Box.m_Draft, m_Scenery, apFoes.size() % 2 == 0 ? Foe::k_Rake : Foe::k_Barrel);
            for (CTrailNodeFx* pRibbon : m_apRibbons)
                rFoe.m_aTrails.push_back({pRibbon});
            apFoes.push_back(&rFoe);
        }
        CKGrpPoolSquad& rPool =
            AddEnemyPool(m_Box.m_Draft, m_Box.m_rEnemies, apFoes, {&AddEnemyTuning(m_Box.m_Draft, Foe::k_Rake, 0)});
        FightPlan plan = {.m_fRadius = 9.0f, .m_aWho = {{.m_pPool = &rPool, .m_i16Count = 12, .m_ui8AtOnce = 4}}};
        for (const f32 turn : {45.0f, 135.0f, 225.0f, 315.0f})
            plan.m_aEntrances.push_back(Place().Around(turn, 8.0f));
        m_Box.AddFight(plan);
        m_Box.Start();
        CKQ4GameManager::Get()->SetPlayerCount(2);
        CKQ4GameManager::Get()->GetCurrentPlayer()->m_ui16MovesLearned = 0xFFFF;
    }

    FightBox m_Box;
    Scenery m_Scenery;
    std::vector<CTrailNodeFx*> m_apRibbons;
};

class RandomFight : public LongFight, public testing::WithParamInterface<f64>
{
protected:
    // For so many seconds, with keys of both players.
    void PlayAtRandom(f32 a_fSeconds)
    {
        constexpr Key k_aKeys[] = {Key::F,          Key::E,     Key::R, Key::Q, Key::Space, Key::G,
                                   Key::W,          Key::D,     Key::S, Key::A, Key::Up,    Key::Left,
                                   Key::RightShift, Key::Slash, Key::L, Key::P, Key::Tab,   Key::RightControl};
        for (f32 time = 0.0f; time < a_fSeconds; time += 0.25f)
        {
            const Key key = k_aKeys[m_Random() % std::size(k_aKeys)];
            PressKey(key);
            m_Box.Play(0.25, GetParam());
            ReleaseKey(key);
            CKQ4GameManager::Get()->AddHealth(3);
            for (const CKHkEnemyBase* pFoe : m_Box.GetEnemies().GetActiveEnemies())
                ASSERT_STREQ(pFoe->GetWhyLost(), "") << pFoe->m_vPosition.x << ", " << pFoe->m_vPosition.z;
        }
    }
    u32 CountBlows() const
    {
        u32 ui32Blows = 0;
        for (const CKHkEnemyBase* pFoe : CKGrpEnemyBase::Get()->GetActiveEnemies())
            ui32Blows += static_cast<const Foe*>(pFoe)->m_ui32BlowsTaken;
        return ui32Blows;
    }
    void ExpectAllGivenBack()
    {
        CKGrpQ4Enemy& rEnemies = m_Box.GetEnemies();
        EXPECT_TRUE(rEnemies.GetActiveEnemies().empty());
        EXPECT_EQ(rEnemies.m_ui32Attackers, 0u);
        std::size_t waiting = 0;
        for (const CKGrpPoolSquad* pPool : m_Box.GetGroups<CKGrpPoolSquad>(rEnemies))
            for (const CKHkBase* pMember : pPool->GetMemberList())
            {
                const auto& rFoe = static_cast<const Foe&>(*pMember);
                EXPECT_FALSE(rFoe.m_pHolder);
                EXPECT_TRUE(std::ranges::all_of(rFoe.m_aAttackSpheres,
                                                [](const auto& a_rSphere) { return a_rSphere.m_pSphere == nullptr; }));
                EXPECT_TRUE(std::ranges::all_of(rFoe.m_aTrails, [](const auto& a_rTrail)
                                                { return a_rTrail.m_ui8Ribbon == CKEnemyTrail::k_ui8None; }));
                ++waiting;
            }
        EXPECT_EQ(waiting, k_ui32Foes);
    }

    std::minstd_rand m_Random{7};
};

TEST_P(RandomFight, GivesEverythingBack)
{
    for (u32 round = 0; round < 3; ++round)
    {
        ASSERT_NO_FATAL_FAILURE(PlayAtRandom(12.0f));
        EXPECT_GT(CountBlows(), 0u);
        CKGrpBase& rRoot = *m_Box.GetGroups<CKFightZoneSectorGrpRoot>(m_Box.GetEnemies()).front();
        if (round == 0)
            CKQ4GameManager::Get()->m_bRestartPending = true;
        else
            rRoot.OnSectorUnloaded(0);
        m_Box.Play(0.3, GetParam());
        if (round == 0)
            continue;
        ExpectAllGivenBack();
        rRoot.OnSectorLoaded(0);
    }
}

// Two waves without the rest of the frame, which belongs to others.
TEST_F(LongFight, AllocatesNothingWhileEnemiesComeAndGo)
{
    if (!AllocationCount::IsAvailable())
        GTEST_SKIP();
    m_Box.Play(2.5); // a script has sent them to the heroes
    CKGrpQ4Enemy& rEnemies = m_Box.GetEnemies();
    CKGrpFightZone& rZone = m_Box.GetZone();
    CKGrpSquad* const apSquads[] = {&m_Box.GetSquad(0), &m_Box.GetSquad(1)};
    const CKTimer& rTimer = Pages().m_pClock->GetTimer();
    const auto run = [&](u32 a_ui32Frames)
    {
        for (u32 frame = 0; frame < a_ui32Frames; ++frame)
        {
            rEnemies.Update(rTimer);
            rZone.Update(rTimer);
            for (CKGrpSquad* pSquad : apSquads)
                pSquad->Update(rTimer);
            std::array<CKHkEnemyBase*, k_ui32Foes> apFoes = {};
            std::ranges::copy(rEnemies.GetActiveEnemies(), apFoes.begin());
            for (CKHkEnemyBase* pFoe : apFoes)
                if (pFoe)
                    pFoe->Update(rTimer);
        }
    };
    const auto playWave = [&]
    {
        run(200);
        EXPECT_FALSE(rEnemies.GetActiveEnemies().empty());
        for (CKHkEnemyBase* pFoe : rEnemies.GetActiveEnemies())
            pFoe->m_ui32Flags |= CKHkQ4Enemy::k_HasToGo;
        run(8);
        EXPECT_TRUE(rEnemies.GetActiveEnemies().empty());
    };
    playWave(); // lists find their sizes
    const AllocationCount count;
    playWave();
    EXPECT_EQ(count.Get(), 0u);
}

INSTANTIATE_TEST_SUITE_P(AtEachRate, RandomFight, testing::Values(1.0 / 15, 1.0 / 30, 1.0 / 100));
} // namespace
