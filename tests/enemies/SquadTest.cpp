#include "core/CKTimer.h"
#include "enemies/CKChoreography.h"
#include "tests/enemies/FightBox.h"

namespace
{
class SquadTest : public testing::Test
{
protected:
    SquadTest()
    {
        CKGrpFightZone& rZone = m_Box.AddFight(
            {.m_fRadius = 12.0f, .m_aWho = {{.m_pPool = &m_Box.AddPool(4)}}, .m_aEntrances = {{{0.0f, 0.0f, -10.0f}}}});
        rZone.m_aTypes[0].m_i16Max = -1;
        m_Box.Start();
        m_Box.Play(2.0);
    }
    CKChoreoKey& GetKey() { return *Squad().GetKey(); }
    CKGrpSquad& Squad() { return m_Box.GetSquad(); }
    // By the order of their coming.
    std::vector<i32> GetSlots()
    {
        std::vector<i32> ai32Slots;
        for (const Fighter* pFighter : FightBox::GetMembers(Squad()))
            ai32Slots.insert(ai32Slots.begin(), pFighter->m_Record.m_i32Slot);
        return ai32Slots;
    }
    void SetPriorities(std::initializer_list<u8> a_aui8Priorities)
    {
        GetKey().m_fDuration = 100.0f;
        GetKey().m_aSlots.clear();
        for (const u8 priority : a_aui8Priorities)
            GetKey().m_aSlots.emplace_back().m_ui8Priority = priority;
        Squad().StartStep(1);
        m_Box.Play(0.1);
    }

    FightBox m_Box;
};

TEST_F(SquadTest, MembersTakeTheBestSlotsThatAreFree)
{
    using Slots = std::vector<i32>;
    SetPriorities({2, 1, 3, 1, CKChoreoSlot::k_ui8KeptOnly});
    EXPECT_EQ(GetSlots(), (Slots{3, 1, 0}));
    GetKey().m_aSlots[2].m_ui8Priority = 0; // now the best one: the eldest goes there, and the others move up
    m_Box.Play(0.1);
    EXPECT_EQ(GetSlots(), (Slots{2, 1, 3}));
    GetKey().m_aSlots[1].m_ui8Priority = CKChoreoSlot::k_ui8KeptOnly;
    GetKey().m_aSlots[0].m_ui8Group = 1; // for others
    m_Box.Play(0.1);
    EXPECT_EQ(GetSlots(), (Slots{2, 1, 3}));
    SetPriorities({0});
    EXPECT_EQ(GetSlots(), (Slots{0, -1, -1}));
}

TEST_F(SquadTest, FollowsOnlyWhoHasGoneFarEnough)
{
    const CKVector3 vBefore = Squad().m_Frame.position;
    m_Box.PutHero(vBefore + CKVector3{0.9f, 0.0f, 0.0f});
    EXPECT_EQ(Squad().m_Frame.position, vBefore);
    m_Box.PutHero(vBefore + CKVector3{1.1f, 0.0f, 0.0f});
    EXPECT_NEAR(Squad().m_Frame.position.x, vBefore.x + 1.1f, 0.01f);
}

TEST_F(SquadTest, TwoPlayersHaveEnemiesOfTheirOwn)
{
    CKQ4GameManager::Get()->SetPlayerCount(2);
    m_Box.Play(0.2);
    EXPECT_EQ(m_Box.GetSquad(0).GetTotal(), 2);
    EXPECT_EQ(m_Box.GetSquad(1).GetTotal(), 1); // one of the first three goes there
    m_Box.Play(2.0);
    EXPECT_EQ(m_Box.GetSquad(0).GetTotal(), 2);
    EXPECT_EQ(m_Box.GetSquad(1).GetTotal(), 2);
    EXPECT_NEAR(m_Box.GetSquad(0).m_Frame.position.x, m_Box.GetHero(0).GetPosition().x, 1.0f);
    EXPECT_NEAR(m_Box.GetSquad(1).m_Frame.position.x, m_Box.GetHero(1).GetPosition().x, 1.0f);

    CKQ4GameManager::Get()->SetPlayerCount(1);
    m_Box.Play(0.5);
    EXPECT_EQ(m_Box.GetSquad(0).GetTotal(), 3);
    EXPECT_EQ(m_Box.GetSquad(1).GetTotal(), 1); // he helps
    EXPECT_NEAR(m_Box.GetSquad(1).m_Frame.position.x, m_Box.GetHero(0).GetPosition().x, 1.0f);
}

TEST(ChoreographyTest, TheNextFormationKeepsWhoStandsWhere)
{
    CKChoreoKey small, large;
    small.m_aSlots.resize(2);
    small.m_aSlots[1].m_bTaken = true;
    small.m_fDuration = large.m_fDuration = 1.0f;
    large.m_aSlots.resize(3);
    large.m_aSlots[0].m_bTaken = large.m_aSlots[2].m_bTaken = true; // of its last turn
    CKChoreography dance;
    dance.m_apKeys = {&small, &large};
    CKTimer timer;
    timer.m_afFrameTime[CKTimer::k_GameTime] = 0.75f;
    EXPECT_FALSE(dance.Step(timer));
    EXPECT_TRUE(dance.Step(timer));
    EXPECT_EQ(dance.GetCurrentKey(), &large);
    EXPECT_EQ(dance.m_fElapsed, 0.5f);
    EXPECT_FALSE(large.m_aSlots[0].m_bTaken);
    EXPECT_TRUE(large.m_aSlots[1].m_bTaken);
    EXPECT_FALSE(large.m_aSlots[2].m_bTaken);
    EXPECT_TRUE(dance.Step(timer));
    EXPECT_EQ(dance.GetCurrentKey(), &small);
}
} // namespace
