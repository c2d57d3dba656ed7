// A block that opens its mouth. No picture is drawn meanwhile.

#include "mechanisms/CKHkHeroBall.h"
#include "mechanisms/push/CKHkPushStackType2.h"
#include "tests/mechanisms/PushBox.h"

namespace
{
using platform::Key;
using Hungry = CKHkPushStackType2;
constexpr CKVector3 k_vPlace = {0.5f, 0, 0.5f}, k_vToZ = {0, 0, 1};

class HungryBlock : public testing::TestWithParam<f32>
{
protected:
    HungryBlock()
    {
        Hungry& rBlock = m_Box.AddBlock<Hungry>(k_vPlace);
        rBlock.m_fOpenDelay = 3.0f;
        rBlock.m_pAnimationSet = rBlock.m_pOpenAnimationSet = AddPushingClips(m_Box.m_Draft);
        for (CKEventList& rEvents : rBlock.m_aMouthEvents)
            m_Box.Count(rEvents);
        auto& rBall = m_Box.Add<CKHkHeroBall>({9, 0, 9});
        rBall.m_v3SpawnPoint = {9, 0, 9};
        rBall.m_ui32Flags |= CKHkHeroBall::k_InPlayAtFirst;
        m_Box.Open(GetParam());
        m_Box.LeaveFriends();
    }
    Hungry& GetBlock() { return static_cast<Hungry&>(m_Box.GetBlock()); }
    template <class Condition>
    f32 WaitUntil(Condition a_IsTrue)
    {
        f32 time = 0.0f;
        for (; !a_IsTrue() && time < 8.0f; time += 0.1f)
            m_Box.Wait(0.1f);
        return time;
    }

    PushBox m_Box;
};
INSTANTIATE_TEST_SUITE_P(FrameRates, HungryBlock, testing::Values(15.0f, 144.0f));

TEST_P(HungryBlock, ThrowsOffWhoeverHoldsIt)
{
    m_Box.TakeHold(k_vToZ, GetBlock());
    ASSERT_EQ(GetBlock().GetHero(), &m_Box.GetHero());
    m_Box.Push(k_vToZ, 0.6f);
    m_Box.Wait(0.6f);
    EXPECT_NEAR(GetBlock().GetFoot().z, 1.5f, 0.01f) << "shut, it is like any other";
    WaitUntil([this] { return m_Box.CountEvents(Hungry::k_OpenedEvent) > 0; });
    EXPECT_TRUE(GetBlock().IsOpen());
    m_Box.Wait(0.1f);
    EXPECT_FALSE(m_Box.GetHero().GetOwner());
    ReleaseKey(Key::F);
    m_Box.Wait(1.5f);

    m_Box.TakeHold(k_vToZ, GetBlock());
    EXPECT_EQ(m_Box.CountEvents(Hungry::k_OpenTakenEvent), 1);
    m_Box.Push(k_vToZ, 1.5f);
    EXPECT_NEAR(GetBlock().GetFoot().z, 1.5f, 0.05f) << "open, it stands fast";
    ReleaseKey(Key::F);
}

TEST_P(HungryBlock, EatsTheBallThatComesNear)
{
    auto& rBall = m_Box.Get<CKHkHeroBall>();
    const CKVector3 vFar = k_vPlace + CKVector3{2.7f, 0.45f, 0}, vNear = k_vPlace + CKVector3{2.0f, 0.45f, 0};
    rBall.Respawn(&vNear);
    m_Box.Wait(0.5f);
    EXPECT_FALSE(GetBlock().IsEating()) << "it is shut";
    rBall.Respawn(&vFar);
    WaitUntil([this] { return m_Box.CountEvents(Hungry::k_OpenedEvent) > 0; });
    m_Box.Wait(0.2f);
    EXPECT_FALSE(GetBlock().IsEating()) << "the ball is too far away";
    rBall.Respawn(&vNear);
    m_Box.Wait(0.1f);
    EXPECT_TRUE(GetBlock().IsEating());
    EXPECT_LT(WaitUntil([this] { return m_Box.CountEvents(Hungry::k_FedEvent) > 0; }), 3.0f * k_fPushSeconds + 0.3f);
    EXPECT_FALSE(GetBlock().IsOpen() || rBall.IsInPlay() || rBall.IsCarried());
    EXPECT_GT(GetBlock().m_pNode->GetWorldMatrix().at.x, 0.99f) << "it has turned towards the ball";

    WaitUntil([this] { return m_Box.CountEvents(Hungry::k_OpenedEvent) > 1; });
    rBall.Respawn(&vNear);
    m_Box.Wait(0.3f);
    ASSERT_TRUE(GetBlock().IsEating());
    m_Box.Loop().OnLevelRestart();
    EXPECT_FALSE(rBall.IsCarried());
    EXPECT_FALSE(GetBlock().IsOpen());
}
} // namespace
