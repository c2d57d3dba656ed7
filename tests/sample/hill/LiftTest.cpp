// The balance lift before the court.

#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "game/CKQ4GameManager.h"
#include "levelobjects/CKHkQ4StepPlatformAirlock.h"
#include "showcase/CKHkShowDiveHelp.h"
#include "tests/sample/hill/HillStation.h"
#include "tests/support/Hands.h"

namespace
{
class HillLift : public HillStation
{
protected:
    void SetUp() override
    {
        Build([](Workshop& a_rShop) { AddHillLift(a_rShop.m_rWorld, a_rShop); });
    }
};
} // namespace

// However fast.
TEST_F(HillLift, WhoeverDivesOnTheLiftHasHisFriendWithHim)
{
    struct Dive
    {
        f32 m_fRate; // frames a second
        f32 m_fTap;
    };
    m_bDraws = false;
    auto& rLift = Get<CKHkQ4StepPlatformAirlock>();
    for (const u32 i : {1u, 2u})
        GetHero(i).SetFollowerHold(false);
    for (const auto& [rate, tap] : {Dive{60.0f, 0.2f}, {144.0f, 0.4f}, {15.0f, 0.2f}})
    {
        SetFrameRate(60.0f);
        SendMessage(rLift, CKHkQ4StepPlatformAirlock::k_MsgSinkB);
        Go(k_vStay, 4.0f);
        const CKVector3 vPan = rLift.m_apNodes[0]->GetWorldPosition() + k_vWorldUp * 0.1f;
        Begin(vPan + CKVector3{0.9f, 0, 0.9f}, {0, 0, 1});
        GetHero(1).PlaceAt(vPan, {0, 0, 1});
        for (u32 i = 0; i < 250 && rLift.IsLit(); ++i)
            Go(k_vStay, 0.1f);
        for (u32 i = 0; i < 250 && !rLift.IsLit(); ++i)
            Go(k_vStay, 0.1f);
        SetFrameRate(rate);
        for (const Key eKey : {Key::Space, Key::Space, Key::R})
        {
            PressKey(eKey);
            Go(k_vStay, 0.07f);
            ReleaseKey(eKey);
            Go(k_vStay, tap);
        }
        Go(k_vStay, 1.0f);
        EXPECT_EQ(rLift.GetStepOfA(), 1) << rate << " frames a second, a tap every " << tap;
    }
}

TEST_F(HillLift, TwoPlayersSinkItWhenBothDive)
{
    constexpr platform::PadButton k_aeDive[] = {platform::PadButton::South, platform::PadButton::South,
                                                platform::PadButton::East};
    constexpr f32 k_fNever = 99.0f, k_fAgain = 2.2f, k_fDown = 0.07f, k_fBetween = 0.27f, k_fAside = 0.8f;
    auto& rLift = Get<CKHkQ4StepPlatformAirlock>();
    std::array<VirtualPad, 2> aPads;
    CKQ4GameManager::Get()->SetPlayerCount(2);
    Go(k_vStay, 0.3f);
    for (const auto& [later, step] : {std::pair(k_fNever, 0), {0.0f, 1}, {1.0f, 1}, {2.6f, 1}})
    {
        SendMessage(rLift, CKHkQ4StepPlatformAirlock::k_MsgSinkB);
        Go(k_vStay, 4.0f);
        const CKVector3 vPan = rLift.m_apNodes[0]->GetWorldPosition() + k_vWorldUp * 0.1f;
        Begin(vPan - CKVector3{k_fAside, 0, 0}, {0, 0, 1});
        GetHero(1).PlaceAt(vPan + CKVector3{k_fAside, 0, 0}, {0, 0, 1});
        for (const bool bLit : {false, true}) // from when it begins to shine
            for (u32 i = 0; i < 250 && rLift.IsLit() != bLit; ++i)
                Go(k_vStay, 0.1f);
        const f32 end = std::min(later + 1.8f, 2.0f * k_fAgain);
        for (f32 time = 0.0f; time < end; time += m_fFrame, Go(k_vStay, m_fFrame))
            for (u32 player = 0; player < 2; ++player)
                for (u32 i = 0; i < 3; ++i)
                {
                    const f32 since = (player == 0 ? std::fmod(time, k_fAgain) : time - later) - f32(i) * k_fBetween;
                    if (since >= 0.0f && since < m_fFrame)
                        aPads[player].Press(k_aeDive[i]);
                    if (since >= k_fDown && since < k_fDown + m_fFrame)
                        aPads[player].Release(k_aeDive[i]);
                }
        EXPECT_EQ(rLift.GetStepOfA(), step) << later;
        EXPECT_TRUE(IsA<CKHkShowDiveHelp>(CKQ4GameManager::Get()->GetHeroClaim(0).m_pObject)) << "reads how, " << later;
    }
}

TEST_F(HillLift, WhoeverStandsBeforeTheLiftOrOnItsEdgeIsntSeenFromAbove)
{
    constexpr f32 k_fSteep = 0.7f; // of the way that the view looks
    constexpr CKVector3 k_vAhead = {1, 0, 0}, k_vGround = {0, -2.4f, 0};
    const CKVector3 vPan = Get<CKHkQ4StepPlatformAirlock>().m_apNodes[0]->GetWorldPosition() + k_vWorldUp * 0.1f;
    CKQ4GameManager::Get()->SetPlayerCount(2);
    SetFrameRate(15.0f);
    Go(k_vStay, 0.3f);
    for (const CKVector3& vPlace : {k_vGround + k_vAhead * 2.5f, k_vAhead * 1.7f})
    {
        GetHero(1).PlaceAt(vPan + k_vGround + k_vAhead * 5.5f, k_vAhead);
        Begin(vPan + vPlace, k_vAhead);
        Go(k_vStay, 1.5f);
        EXPECT_GT(Pages().m_pSrvCamera->m_vAt.y, -k_fSteep) << vPlace.y;
    }
}

TEST_F(HillLift, WhoeverRunsOnStaysOnTheLift)
{
    constexpr f32 k_fHigh = 2.4f, k_fRunUp = 4.0f;
    m_bDraws = false;
    const CKVector3 vPan = Get<CKHkQ4StepPlatformAirlock>().m_apNodes[0]->GetWorldPosition() + k_vWorldUp * 0.1f;
    for (const f32 rate : {15.0f, 60.0f})
        for (const CKVector3& vWay : {CKVector3{0, 0, -1}, CKVector3{-1, 0, 0}})
            for (const bool bUpThere : {false, true})
            {
                SetFrameRate(rate);
                Begin(bUpThere ? vPan : vPan - k_vWorldUp * k_fHigh - vWay * k_fRunUp, vWay);
                for (const f32 time : {0.3f, 1.5f})
                {
                    TapKey(Key::Space);
                    Go(vWay, time);
                }
                EXPECT_NEAR(GetPlace().y, vPan.y, 0.1f) << vWay.x << " at " << rate << (bUpThere ? ", from there" : "");
            }

    // Straight from the gate one comes to the corner with the rails, and is led to where they leave it open.
    constexpr CKVector3 k_vToCorner = {-1, 0, 0};
    Begin({-34.2f, Hill::k_fChapel + 0.1f, Hill::k_fRampZ}, k_vToCorner);
    for (const f32 time : {0.8f, 0.3f, 1.0f, 0.3f, 1.0f})
    {
        Go(k_vToCorner, time);
        TapKey(Key::Space);
    }
    EXPECT_GT(GetPlace().y, vPan.y - 0.1f) << GetPlace().x << ", " << GetPlace().z;
}
