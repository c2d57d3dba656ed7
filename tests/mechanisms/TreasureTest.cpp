#include "engine/CKMessages.h"
#include "showcase/CKHkShowTreasure.h"
#include "tests/mechanisms/MecaMeadow.h"

#include <functional>

namespace
{
class TreasureTest : public testing::Test
{
protected:
    TreasureTest()
    {
        constexpr f32 k_fSlow = 15.0f; // frames a second
        m_Box.Count(m_Box.Add<CKHkShowTreasure>({0, 1, 0}).m_TakenEvents);
        m_Box.Open(k_fSlow);
        m_Box.LeaveFriends();
    }
    void Find(f32 a_fAway)
    {
        Get().SetEnabled(true);
        m_Box.GetHero().PlaceAt({0.5f, 0, -a_fAway}, {0, 0, 1});
        for (u32 i = 0; i < 30 && !m_Box.GetHero().GetOwner(); ++i)
            m_Box.Wait(f32(m_Box.m_fFrame));
        EXPECT_EQ(m_Box.GetHero().GetOwner(), &Get());
    }
    CKHkShowTreasure& Get() { return m_Box.Get<CKHkShowTreasure>(); }

    MecaMeadow m_Box;
};
} // namespace

TEST_F(TreasureTest, WhoeverFindsItStopsAtOnceAndThenRunsOn)
{
    PressKey(platform::Key::W);
    Find(4.0f);
    const CKVector3 vFound = m_Box.GetHero().GetPosition();
    for (u32 i = 0; i < 10; ++i)
    {
        m_Box.Wait(0.1f);
        EXPECT_LT(DistanceXZ(m_Box.GetHero().GetPosition(), vFound), 0.2f);
    }
    m_Box.Wait(1.8f);
    EXPECT_GT(DistanceXZ(m_Box.GetHero().GetPosition(), vFound), 0.5f);
    EXPECT_TRUE(Get().m_pNode->IsHidden());
}

TEST_F(TreasureTest, LetsHimGoWhateverHappens)
{
    const std::pair<const char*, std::function<void()>> aEnds[] = {
        {"somebody else wants him", [&] { SendMessage(Get(), k_MsgHeroRelease, &m_Box.GetHero()); }},
        {"a restart", [&] { m_Box.Loop().OnLevelRestart(); }},
        {"its sector goes", [&] { m_Box.Leave(); }},
    };
    for (const auto& [szWhat, end] : aEnds)
    {
        SCOPED_TRACE(szWhat);
        Find(1.0f);
        end();
        EXPECT_FALSE(m_Box.GetHero().GetOwner());
    }
}

TEST_F(TreasureTest, DoesntStayBehindInTheAirWhenHeIsLetGo)
{
    Find(1.0f);
    m_Box.Wait(0.3f);
    SendMessage(Get(), k_MsgHeroRelease); // whoever has seen enough of it
    m_Box.Wait(0.2f);
    EXPECT_TRUE(Get().m_pNode->IsHidden());
}

TEST_F(TreasureTest, AFriendLeavesItToWhoeverIsPlayed)
{
    m_Box.GetHero().PlaceAt({3, 0, 0}, {0, 0, 1});
    m_Box.GetHero(1).PlaceAt({0.5f, 0, 0}, {0, 0, 1});
    Get().SetEnabled(true);
    const i32 i32Before = m_Box.CountEvents(0);
    m_Box.Wait(0.2f);
    EXPECT_EQ(m_Box.CountEvents(0), i32Before);
    m_Box.GetHero().PlaceAt({-0.5f, 0, 0}, {0, 0, 1});
    m_Box.Wait(0.2f);
    EXPECT_EQ(m_Box.CountEvents(0), i32Before + 1) << "though his friend stands there";
}
