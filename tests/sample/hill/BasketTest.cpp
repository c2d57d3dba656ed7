// The basket that lifts Joss to the planks over the gap.

#include "core/CKShapes.h"
#include "engine/CKLocText.h"
#include "game/CKQ4GameManager.h"
#include "render/CSGHotSpot.h"
#include "script/speech/CKSrvSekensor.h"
#include "tests/sample/hill/HillStation.h"
#include "tests/support/Hands.h"
#include "tests/support/TowingHands.h"

namespace
{
class HillBasket : public HillStation
{
protected:
    const CKHkTelepherTowed& BuildBasket()
    {
        Build(
            [](Workshop& a_rShop)
            {
                AddGap(a_rShop);
                AddGapCar(a_rShop);
            });
        return Get<CKHkTelepherTowed>();
    }
    CKVector3 BringTwoToBasket(const CKHkTelepherTowed& a_rCar) // Joss stands before it. Answers its rope's handle
    {
        constexpr CKVector3 k_vOn = {-1, 0, 0};
        CKQ4GameManager::Get()->SetPlayerCount(2);
        Go(k_vStay, 0.3f);
        CKVector3 vStation, vHandle;
        a_rCar.m_pBoardingPoint->GetWorldPosition(vStation);
        a_rCar.m_pPullPoint->GetWorldPosition(vHandle);
        Begin(vStation - k_vOn * 5.0f, k_vOn);
        Go(k_vStay, 6.0f); // they are shown the basket
        Begin(vStation - k_vOn * 1.5f, k_vOn);
        return vHandle;
    }
    void PullJossUp(f32 a_fX) // in the basket, as far as there
    {
        constexpr CKVector3 k_vOn = {-1, 0, 0};
        const CKHkTelepherTowed& rCar = BuildBasket();
        CKVector3 vStation;
        rCar.m_pBoardingPoint->GetWorldPosition(vStation);
        GetHero(1).PlaceAt(vStation + CKVector3{1.0f, 0, -2.0f}, k_vOn);
        Begin(vStation + k_vOn, k_vOn); // on the wrong side of the gate, as whoever comes back from the gap
        TowingHands hands;
        for (f32 time = 0.0f; time < 40.0f && GetHero(0).GetPosition().x > a_fX; time += m_fFrame)
        {
            hands.Pull(rCar, k_vOn);
            Go(k_vStay, m_fFrame);
        }
        hands.LetGo();
    }
};
} // namespace

TEST_F(HillBasket, OrlaPullsJossUpToThePlanks)
{
    PullJossUp(1.2f);
    Go(k_vStay, 4.0f);
    EXPECT_NEAR(GetHero(0).GetPosition().y, Hill::k_fPlanks, 0.1f);
    EXPECT_TRUE(GetHero(1).IsFollowerHolding()) << "she doesn't wait at the brink";
    EXPECT_TRUE(GetHero(0).IsControlled());
    EXPECT_FALSE(GetHero(0).GetOwner());
}

// Only Joss is let in, and alone he would sit there.
TEST_F(HillBasket, WhoeverStepsOntoItsRingHearsWhoGoesAboard)
{
    CKVector3 vStation;
    BuildBasket().m_pBoardingPoint->GetWorldPosition(vStation);
    TapKey(Key::Tab);
    Go(k_vStay, 1.0f);
    ASSERT_TRUE(GetHero(1).IsControlled());
    GetHero(1).PlaceAt(vStation + CKVector3{3.0f, 0, 0}, {-1, 0, 0});
    Go(k_vStay, 0.5f);
    GetHero(1).PlaceAt(vStation, {-1, 0, 0});
    Go(k_vStay, 1.0f);
    const CKLocText* pLine = Pages().m_pSrvSekensor->GetCurrentLineText();
    ASSERT_TRUE(pLine);
    EXPECT_TRUE(std::u16string_view(pLine->GetText()).starts_with(u"Here Joss"));
}

// And "ahead" is uphill all the time, whoever gets in, comes back for the rope or pulls.
TEST_F(HillBasket, TwoPlayersWithTheBasketStayInOnePicture)
{
    constexpr CKVector3 k_vOn = {-1, 0, 0};
    const CKHkTelepherTowed& rCar = BuildBasket();
    const CKSrvCamera& rView = *Pages().m_pSrvCamera;
    std::array<VirtualPad, 2> aPads;
    const CKVector3 vHandle = BringTwoToBasket(rCar);
    GetHero(1).PlaceAt(vHandle + k_vOn * 7.0f + k_vUpwards, k_vOn);
    f32 unseen = 0.0f, leastAhead = 1.0f;
    const auto watch = [&](f32 a_fSeconds)
    {
        for (f32 time = 0.0f; time < a_fSeconds; time += m_fFrame)
        {
            Go(k_vStay, m_fFrame);
            leastAhead = std::min(leastAhead, DotVector3(GetUnit(FlattenXZ(rView.m_vAt)), k_vOn));
            for (const u32 slot : {0u, 1u})
                if (rView.TestSphereInFrustum({GetHero(slot).GetPosition() + k_vUpwards, 0.1f},
                                              CKSrvCamera::k_TopPlane) == CKSrvCamera::k_Outside)
                    unseen += m_fFrame;
        }
    };
    watch(4.0f);
    EXPECT_EQ(rCar.GetRider(), &GetHero(0));
    GetHero(1).PlaceAt(vHandle - k_vUpwards * rCar.m_fHandleHeight, k_vOn);
    aPads[1].Press(platform::PadButton::West);
    aPads[1].Move(platform::PadAxis::LeftY, -1.0f);
    watch(12.0f);
    EXPECT_NEAR(GetHero(0).GetPosition().y, Hill::k_fPlanks, 0.1f);
    EXPECT_LT(unseen, 0.5f);
    EXPECT_GT(leastAhead, 0.8f);
}

TEST_F(HillBasket, WhoeverRunsOnBelowTheBasketStaysOnTheBrink)
{
    BuildBasket();
    Begin({3.0f, Hill::k_fChapel, Hill::k_fWay}, {-1, 0, 0});
    Go(k_vStay, 6.0f); // the view turns to the basket and back
    const f32 ground = GetPlace().y;
    for (const f32 z : {36.0f, 37.8f, 38.6f, 39.2f})
        for (const f32 aside : {-0.1f, 0.0f, 0.3f})
        {
            Begin({3.0f, Hill::k_fChapel, z}, {-1, 0, aside});
            Go({-1, 0, aside}, 2.0f);
            EXPECT_LT(GetPlace().x, 2.0f);
            EXPECT_GT(GetPlace().y, ground - 0.2f)
                << z << ", " << aside << ": " << GetPlace().x << ", " << GetPlace().z;
        }
}

TEST_F(HillBasket, JossGetsOutAtTheTopAlthoughOrlaRunsOnIntoTheGap)
{
    PullJossUp(7.0f);
    GetHero(1).PlaceAt({-5.0f, Hill::k_fChapel - Hill::k_fGapDepth, Hill::k_fWay}, {-1, 0, 0});
    Go(k_vStay, 6.0f);
    EXPECT_NEAR(GetHero(0).GetPosition().y, Hill::k_fPlanks, 0.1f) << GetHero(0).GetPosition().x;
    EXPECT_FALSE(GetHero(0).GetOwner());
}
