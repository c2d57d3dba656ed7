#include "camera/CKSrvCamera.h"
#include "core/CKMessage.h"
#include "tests/hero/HeroMeadow.h"

namespace
{
using platform::Key;

class HeroGroupTest : public testing::Test
{
public:
    // A press, and long enough for a switch.
    void Switch()
    {
        TapKey(Key::Tab);
        m_Meadow.Play(0.6);
    }
    u8 GetLeader() { return m_Meadow.GetGroup().m_ui8LeaderIndex; }

    HeroMeadow m_Meadow;
};

TEST_F(HeroGroupTest, ThePlayerHandsOverToTheNextHero)
{
    m_Meadow.Start();
    CKGrpQ4Hero& rGroup = m_Meadow.GetGroup();
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    EXPECT_EQ(rCamera.m_pTarget, rGroup.GetHeroNode(0));
    for (const u8 leader : {1, 0, 1}) // the companion is passed over
    {
        const CKVector3 vEye = rCamera.m_vEye;
        Switch();
        EXPECT_EQ(GetLeader(), leader);
        EXPECT_EQ(rCamera.m_pTarget, rGroup.GetHeroNode(leader));
        EXPECT_LT(DistanceVector3(rCamera.m_vEye, vEye), 2.5f); // it glides
        ASSERT_EQ(rGroup.GetControlledHeroCount(), 1u);
        EXPECT_EQ(rGroup.GetControlledHeroes().front(), &m_Meadow.GetHero(leader));

        m_Meadow.Hold({Key::W}, 1.0);
        EXPECT_GT(m_Meadow.GetHero(leader).GetSpeed(), 5.0f);
        m_Meadow.Play(2.5);
        for (u32 i = 0; i < 3; ++i) // the others are his followers now
            EXPECT_LT(DistanceXZ(m_Meadow.GetHero(i).GetPosition(), m_Meadow.GetHero(leader).GetPosition()), 3.0f);
    }

    // A restart gives back the first one.
    CKQ4GameManager::Get()->m_bRestartPending = true;
    m_Meadow.Play(0.2);
    EXPECT_EQ(GetLeader(), 0);
    EXPECT_EQ(rCamera.m_pTarget, rGroup.GetHeroNode(0));
    EXPECT_EQ(rGroup.GetControlledHeroCount(), 1u);
}

TEST_F(HeroGroupTest, NobodyHandsOverWhileHeMayNot)
{
    m_Meadow.Start();
    CKGrpQ4Hero& rGroup = m_Meadow.GetGroup();
    CKHkQ4Hero& rOther = m_Meadow.GetHero(1);
    const auto refuses = [&]
    {
        Switch();
        const bool bRefused = GetLeader() == 0 && !rGroup.IsHeroSwitchPending();
        return bRefused;
    };

    rGroup.SetHeroSwitchLocked(true);
    EXPECT_TRUE(refuses());
    rGroup.SetHeroSwitchLocked(false);
    SendMessage(rGroup, CKGrpHeroBase::k_MsgLockSwitch, true);
    EXPECT_TRUE(refuses());
    SendMessage(rGroup, CKGrpHeroBase::k_MsgLockSwitch, false);
    SendMessage(rGroup, CKGrpHeroBase::k_MsgLockInput);
    EXPECT_TRUE(refuses());
    SendMessage(rGroup, CKGrpHeroBase::k_MsgUnlockInput);
    rOther.SetSuspended(true); // and there is nobody else
    EXPECT_TRUE(refuses());
    rOther.SetSuspended(false);
    rOther.GetGroundObject()->m_ui16Flags |= CCollisionMeshBase::k_NoShadow;
    EXPECT_TRUE(refuses());
    rOther.GetGroundObject()->m_ui16Flags &= ~CCollisionMeshBase::k_NoShadow;

    // In the air he waits for the ground.
    TapKey(Key::Space);
    m_Meadow.Play(0.1);
    TapKey(Key::Tab);
    m_Meadow.Play(0.3);
    EXPECT_TRUE(rGroup.IsHeroSwitchPending());
    EXPECT_EQ(GetLeader(), 0);
    m_Meadow.Play(0.6);
    EXPECT_EQ(GetLeader(), 1);
}

TEST_F(HeroGroupTest, TwoPlayersShareThePicture)
{
    m_Meadow.Start();
    CKGrpQ4Hero& rGroup = m_Meadow.GetGroup();
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    CKHkQ4Hero& rFirst = m_Meadow.GetHero(0);
    CKHkQ4Hero& rSecond = m_Meadow.GetHero(1);
    VirtualPad pad;
    CKQ4GameManager::Get()->m_bTwoPlayers = true;
    m_Meadow.Play(0.5);
    EXPECT_EQ(rGroup.GetControlledHeroCount(), 2u);
    EXPECT_EQ(m_Meadow.GetHero(2).GetControllingHero(), &rSecond);
    EXPECT_EQ(rCamera.m_pFocusNode, rGroup.GetHeroNode(1));

    // Each has his own keys, and nobody leaves the picture, however long he runs.
    m_Meadow.Hold({Key::W, Key::Down}, 4.0);
    EXPECT_GT(DistanceXZ(rFirst.GetPosition(), rSecond.GetPosition()), 4.0f);
    EXPECT_LT(DistanceXZ(rFirst.GetPosition(), rSecond.GetPosition()), 14.0f);
    for (const CKHkQ4Hero* pHero : {&rFirst, &rSecond})
        EXPECT_NE(rCamera.TestSphereInFrustum({pHero->GetPosition() + k_vWorldUp, 0.5f}), CKSrvCamera::k_Outside);

    // Only the lead changes between them.
    Switch();
    EXPECT_EQ(GetLeader(), 1);
    EXPECT_EQ(rGroup.GetControlledHeroCount(), 2u);
    EXPECT_EQ(rFirst.GetControllingPlayer(), 0);
    EXPECT_EQ(rSecond.GetControllingPlayer(), 1);
    EXPECT_EQ(rCamera.m_pTarget, rGroup.GetHeroNode(1));

    // Alone again, the first player has the first hero.
    CKQ4GameManager::Get()->m_bTwoPlayers = false;
    m_Meadow.Play(0.1);
    EXPECT_EQ(rGroup.GetControlledHeroCount(), 1u);
    EXPECT_EQ(GetLeader(), 0);
    EXPECT_EQ(rCamera.m_pFocusNode, nullptr);
}
} // namespace
