// The rope that holds the toll gate up.

#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "engine/CKLocText.h"
#include "game/CKQ4GameManager.h"
#include "mechanisms/CKHkBar.h"
#include "mechanisms/CKHkDoor.h"
#include "script/speech/CKSrvSekensor.h"
#include "tests/sample/hill/HillStation.h"

namespace
{
class HillTollGate : public HillStation
{
protected:
    void SetUp() override { Build(AddTollGate); }
    void JumpAtRope() // as Joss; Orla waits near it, or he would let go
    {
        GetHero(1).PlaceAt(GetHillWay(36.0f).m_vPoint + k_vUpwards * Hill::k_fFoot, {1, 0, 0});
        Begin(Get<CKHkBar>().m_pNode->GetWorldPosition(), {1, 0, 0});
        PressKey(Key::Space);
        Go(k_vStay, 0.2f);
        ReleaseKey(Key::Space);
        Go(k_vStay, 0.9f);
    }
};
} // namespace

TEST_F(HillTollGate, WhoPlaysAloneHangsThereAndRunsThroughAsHisFriend)
{
    const auto& rRope = Get<CKHkBar>();
    const auto& rGate = Get<CKHkDoor>();
    JumpAtRope();
    ASSERT_EQ(rRope.GetHangingHeroIndex(), 0);
    EXPECT_TRUE(GetHero(1).IsControlled());
    Go(k_vStay, 0.5f);
    const CKLocText* pLine = Pages().m_pSrvSekensor->GetCurrentLineText();
    ASSERT_TRUE(pLine);
    EXPECT_TRUE(std::u16string_view(pLine->GetText()).starts_with(u"I pull the gate up! You play Orla now"));
    TapKey(Key::Space); // a second jump is hers
    Go(k_vStay, 9.0f);
    EXPECT_FALSE(rGate.IsClosed());
    GetHero(1).PlaceAt(GetHillWay(41.0f).m_vPoint + k_vUpwards * Hill::k_fFoot, {1, 0, 0});
    Go({1, 0, 0}, 1.5f);
    Go(k_vStay, 6.0f);
    EXPECT_GT(GetHero(1).GetPosition().x, rGate.m_pNode->GetWorldPosition().x);
    EXPECT_EQ(rRope.GetHangingHeroIndex(), -1);
    EXPECT_FALSE(GetHero(0).GetOwner());
    EXPECT_TRUE(rGate.IsOpenWanted());
    CKQ4GameManager::Get()->RestartLevel();
    Go(k_vStay, 1.0f);
    EXPECT_FALSE(rGate.IsClosed());
    EXPECT_TRUE(rRope.IsPulled()) << "nobody is asked to jump at it any more";
}

TEST_F(HillTollGate, FallsAgainWheneverHeLetsGoAndTheRopeBeginsAnew)
{
    const auto& rRope = Get<CKHkBar>();
    const auto& rGate = Get<CKHkDoor>();
    CKQ4GameManager::Get()->SetPlayerCount(2);
    for (const bool bRestart : {false, true, false})
    {
        JumpAtRope();
        ASSERT_EQ(rRope.GetHangingHeroIndex(), 0) << "each of two players does his part";
        EXPECT_TRUE(GetHero(0).IsControlled());
        Go(k_vStay, 8.0f);
        EXPECT_FALSE(rGate.IsClosed());
        if (bRestart)
            CKQ4GameManager::Get()->RestartLevel();
        else
            TapKey(Key::Space);
        Go(k_vStay, 6.0f);
        EXPECT_TRUE(rGate.IsClosed());
        EXPECT_FALSE(rRope.IsPulled());
    }
}

TEST_F(HillTollGate, WhereverTheRopesKeyShowsAJumpIsEnough)
{
    constexpr f32 k_fTap = 0.08f, k_fLong = 0.6f;
    auto& rRope = Get<CKHkBar>();
    const CKVector3 vBelow = rRope.m_pNode->GetWorldPosition();
    for (const auto& [vAside, seconds] :
         {std::pair(CKVector3{-1.9f, 0, 0}, k_fTap), {{0, 0, 1.9f}, k_fTap}, {{1.0f, 0, 0}, k_fLong}})
    {
        CKGrpHeroBase::Get()->SwitchControl(1, 0);
        GetHero(1).PlaceAt(vBelow + CKVector3{3.5f, 0, 1.0f}, {1, 0, 0}); // or he would let go
        Begin(vBelow + vAside, {1, 0, 0});
        PressKey(Key::Space);
        Go(k_vStay, seconds);
        ReleaseKey(Key::Space);
        Go(k_vStay, 0.8f);
        EXPECT_EQ(rRope.GetHangingHeroIndex(), 0) << vAside.x << ", " << vAside.z;
        SendMessage(rRope, CKHkBar::k_MsgLetGo);
        Go(k_vStay, 1.5f);
    }
}
