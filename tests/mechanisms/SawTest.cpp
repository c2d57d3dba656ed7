// A saw that crosses a hero's way.

#include "camera/CKCameraFollow.h"
#include "camera/CKSrvCamera.h"
#include "core/CKMessage.h"
#include "engine/CKMessages.h"
#include "fx/effects/CKSparkFx.h"
#include "game/CKQ4GameManager.h"
#include "mechanisms/CKHkPushKillObject.h"
#include "render/CKBoundingSphere.h"
#include "tests/mechanisms/MecaMeadow.h"
#include "world/CKVolumeMask.h"

namespace
{
using Saw = CKHkPushKillObject;

class SawTest : public testing::TestWithParam<f32>
{
protected:
    SawTest()
    {
        auto& rSaw = m_Box.Add<Saw>({-1, 0, 5});
        rSaw.m_aKeys = {{0, 0}, {1, 2}, {2, 0}};
        rSaw.m_fRampEnd = 2.0f;
        rSaw.m_bSpins = true;
        rSaw.m_fTravelDistance = -1.5f;
        rSaw.m_pSparkFxData = m_Box.m_Draft.New<CKSparkFxData>();
        rSaw.m_pHitCamera = m_Box.m_Draft.New<CKCameraFollow>();
        rSaw.m_pSounds = m_Box.AddTone();
        rSaw.m_pSounds->m_apSounds.resize(2, rSaw.m_pSounds->m_apSounds[0]);
        auto& rVolume = *m_Box.m_Draft.New<CKBoundingSphere>();
        rVolume.m_fRadius = 0.5f;
        rVolume.m_ui8VolumeKind = VolumeKind::k_Thing;
        rVolume.m_ui16VolumeMask = VolumeMask::k_HurtsHeroes;
        rVolume.m_pOwner = &rSaw;
        rSaw.m_pNode->AddChild(rVolume);
        rSaw.m_pKillVolume = &rVolume;
        m_Box.Count(rSaw.m_HitEvents);
        m_Box.Open(GetParam());
    }
    Saw& GetSaw() { return m_Box.Get<Saw>(); }
    template <class Condition>
    f32 WaitUntil(Condition a_IsTrue)
    {
        f32 time = 0.0f;
        for (; !a_IsTrue() && time < 10.0f; time += f32(m_Box.m_fFrame))
            m_Box.Wait(f32(m_Box.m_fFrame));
        return time;
    }
    bool Strikes() { return GetSaw().m_pKillVolume->HasVolumeFlags(CKBoundingVolumeBase::k_Enabled); }

    MecaMeadow m_Box;
};
INSTANTIATE_TEST_SUITE_P(FrameRates, SawTest, testing::Values(15.0f, 60.0f, 144.0f));

// It comes out, runs up, and goes to and fro; switched off, it ends its round before it is drawn in.
TEST_P(SawTest, CanBeSwitchedOffAtAnyMoment)
{
    Saw& rSaw = GetSaw();
    for (const f32 moment : {0.1f, 0.6f, 1.2f, 2.3f, 3.1f, 3.6f})
    {
        SCOPED_TRACE(moment);
        SendMessage(rSaw, k_MsgSwitchOn);
        m_Box.Wait(moment);
        EXPECT_TRUE(Strikes());
        const bool bCycled = rSaw.IsCycling();
        SendMessage(rSaw, k_MsgSwitchOff);
        f32 farthest = 0.0f;
        const f32 time = WaitUntil(
            [&]
            {
                farthest = std::max(farthest, rSaw.GetOffset());
                return rSaw.IsDrawnIn();
            });
        EXPECT_LT(time, 2.0f + 1.0f + 1.2f);
        EXPECT_EQ(farthest > 0.0f, bCycled);
        m_Box.Wait(0.1f);
        EXPECT_FALSE(Strikes());
        EXPECT_EQ(rSaw.GetOffset(), 0.0f);
    }
}

TEST_P(SawTest, LaboursAtItsEnds)
{
    Saw& rSaw = GetSaw();
    WaitUntil([&] { return rSaw.IsCycling(); });
    const f32 start = WaitUntil([&] { return rSaw.GetOffset() > 1.0f; });
    EXPECT_NEAR(start, 0.5f, 0.1f);
    EXPECT_EQ(rSaw.m_pSparkFxData->m_fDrag, 0.0f);
    EXPECT_NEAR(rSaw.m_pNode->GetPosition().x, -1.0f + rSaw.GetOffset(), 1e-4f);
    WaitUntil([&] { return rSaw.GetOffset() > 1.75f; });
    EXPECT_NEAR(rSaw.m_pSparkFxData->m_fDrag, 2.0f * (1.0f - (2.0f - rSaw.GetOffset()) / 0.5f), 1e-3f);
}

TEST_P(SawTest, WhinesAsHighAfterARestart)
{
    for (u32 i = 0; i < 2; ++i)
    {
        WaitUntil([&] { return GetSaw().GetOffset() > 0.9f; });
        EXPECT_EQ(GetSaw().m_pSounds->m_apSounds[Saw::k_RunsSound]->m_fPitch, GetSaw().m_fPitch);
        m_Box.Loop().OnLevelRestart();
    }
}

TEST_P(SawTest, ThrowsWhoeverItStrikesAwayFromIt)
{
    constexpr f32 k_fBlade = 5.0f;
    for (const f32 side : {-1.0f, 1.0f})
    {
        WaitUntil([&] { return GetSaw().GetOffset() > 0.5f; });
        const u8 health = CKQ4GameManager::Get()->GetHealth(0);
        const CKVector3 vHero = GetSaw().m_pNode->GetWorldPosition() + CKVector3{0, 0, 0.4f * side};
        m_Box.GetHero().PlaceAt(vHero, {0, 0, 1});
        m_Box.Wait(0.8f);
        EXPECT_EQ(CKQ4GameManager::Get()->GetHealth(0), health - 1);
        EXPECT_GT((m_Box.GetHero().GetPosition().z - k_fBlade) * side, 1.0f);
    }
}

TEST_P(SawTest, StrikesOnlyOnceWhomItThrowsAside)
{
    constexpr f32 k_fBlade = 5.0f;
    GetSaw().m_ui8StartOptions |= Saw::k_ThrowsAside;
    for (const f32 side : {-1.0f, 1.0f})
    {
        WaitUntil([&] { return GetSaw().GetOffset() > 0.5f; });
        const u8 health = CKQ4GameManager::Get()->GetHealth(0);
        m_Box.GetHero().PlaceAt({0, 0, k_fBlade + 0.2f * side}, {0, 0, 1});
        m_Box.Wait(4.0f);
        EXPECT_EQ(CKQ4GameManager::Get()->GetHealth(0), health - 1);
        EXPECT_GT((m_Box.GetHero().GetPosition().z - k_fBlade) * side, 1.0f);
    }
}

TEST_P(SawTest, ShowsABlowForTwoSeconds)
{
    const auto isHeld = [this] { return Pages().m_pSrvCamera->m_Holders.Contains(GetSaw()); };
    const auto getStruck = [&]
    {
        WaitUntil([&] { return GetSaw().IsCycling(); });
        const i32 before = m_Box.CountEvents(0);
        m_Box.GetHero().PlaceAt({0, 0, 5}, {0, 0, 1});
        WaitUntil([&] { return m_Box.CountEvents(0) > before; });
        EXPECT_TRUE(isHeld());
        m_Box.GetHero().PlaceAt({0, 0, -8}, {0, 0, 1});
    };
    const u8 health = CKQ4GameManager::Get()->GetHealth(0);
    getStruck();
    m_Box.Wait(0.1f);
    EXPECT_EQ(CKQ4GameManager::Get()->GetHealth(0), health - 1);
    EXPECT_EQ(Pages().m_pSrvCamera->m_pCurrentCamera, GetSaw().m_pHitCamera);
    m_Box.Wait(2.1f);
    EXPECT_FALSE(isHeld());
    EXPECT_NE(Pages().m_pSrvCamera->m_pCurrentCamera, GetSaw().m_pHitCamera);

    getStruck();
    m_Box.Leave();
    EXPECT_TRUE(Pages().m_pSrvCamera->m_Holders.IsEmpty());
    m_Box.Return();
    getStruck();
    m_Box.Loop().OnLevelRestart();
    EXPECT_TRUE(Pages().m_pSrvCamera->m_Holders.IsEmpty());
}
} // namespace
