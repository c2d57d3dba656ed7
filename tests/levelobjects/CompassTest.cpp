#include "game/progress/CKQ4GameBirdZone.h"
#include "tests/levelobjects/CageYard.h"

#include <cmath>

namespace
{
constexpr CKVector3 k_vMiddle = {0, 0, 0};

class CompassTest : public testing::Test
{
protected:
    void Gather(const CKVector3& a_vCompanion = {1.0f, 0, 2.0f})
    {
        for (const u32 slot : {1u, 2u})
            CageYard::Hero(slot).SetFollowerHold(true);
        CageYard::Hero(1).PlaceAt(k_vMiddle, {0, 0, 1});
        CageYard::Hero(2).PlaceAt(a_vCompanion, {0, 0, 1});
        m_Yard->Play(0.2);
        CageYard::Game().ShowCompass();
    }
    void Make(const std::vector<BirdCage>& a_raCages) { m_Yard.emplace(std::vector<std::vector<BirdCage>>{a_raCages}); }

    std::optional<CageYard> m_Yard;
};
} // namespace

TEST_F(CompassTest, PointsToTheNearestCage)
{
    struct Case
    {
        CKVector3 m_vCage;
        bool m_bPoints = true;
    };
    std::vector<Case> aCases = {{{1.0f, 16, 1.0f}}, {{1.0f, -14, 1.0f}}, {{0, 1, 60}, false}};
    for (f32 turn = 0.0f; turn < 8.0f; ++turn)
        aCases.push_back({{12.0f * std::sin(turn * k_fPi / 4.0f), 1.0f, 12.0f * std::cos(turn * k_fPi / 4.0f)}});
    std::vector<BirdCage> aCages;
    for (const Case& rCase : aCases)
        aCages.push_back({rCase.m_vCage, 0, 1, 0});
    Make(aCages);
    Gather();
    m_Yard->Play(3.0);
    const CNode& rNeedle = *CageYard::Get<CKHkQ4Compass>().m_pNode;
    ASSERT_FALSE(rNeedle.IsHidden());
    CKHeroAccess& rCarrier = CageYard::Hero(1);
    rCarrier.SetFollowerHold(true);
    m_Yard->Play(0.5);
    const CKVector3 vStand = rCarrier.GetPosition();
    m_Yard->Play(2.0);
    EXPECT_LT(DistanceXZ(rCarrier.GetPosition(), vStand), 0.1f) << "nobody pushes her";

    CKSrvBeacon& rBeacons = *Pages().m_pSrvBeacon;
    const std::vector<CKBeaconRef> aBeacons = CageYard::Cages().GetZone(0)->FindRecord()->m_BirdBeacons;
    for (std::size_t i = 0; i < aCases.size(); ++i)
    {
        for (std::size_t j = 0; j < aCases.size(); ++j)
            rBeacons.SetState(aBeacons[j], i == j ? 1 : 0);
        m_Yard->Play(2.5);
        CKVector3 vWay = aCases[i].m_vCage - rNeedle.GetPosition();
        NormalizeVector3(vWay);
        const CKVector3 vUp = rNeedle.m_Frame.m_Modelling.up;
        if (aCases[i].m_bPoints)
            EXPECT_GT(DotVector3(vUp, vWay), 0.995f) << i;
        else
            EXPECT_GT(vUp.y, 0.999f) << i;
    }
    for (const CKBeaconRef& rBeacon : aBeacons)
        rBeacons.SetState(rBeacon, 0);
    m_Yard->Play(2.0);
    const CKVector3 vBefore = rNeedle.m_Frame.m_Modelling.right;
    m_Yard->Play(0.2);
    EXPECT_GT(rNeedle.m_Frame.m_Modelling.up.y, 0.999f);
    EXPECT_LT(DotVector3(vBefore, rNeedle.m_Frame.m_Modelling.right), 0.9f) << "it spins";
}

// In any frame, and however far the companion has got.
TEST_F(CompassTest, MayEndAtAnyTime)
{
    Make({{{0, 1, 12}, 0, 1, 0}});
    CKHkQ4Compass& rCompass = CageYard::Get<CKHkQ4Compass>();
    for (const CKVector3& vCompanion : {CKVector3{1, 0, 2}, {10, 0, -8}})
        for (f64 seconds = 0.0; seconds < 3.5; seconds += 0.11)
        {
            SCOPED_TRACE(seconds);
            Gather(vCompanion);
            m_Yard->Play(seconds);
            if (u32(seconds * 100.0) % 2 == 0)
                CageYard::Game().HideCompass();
            else // a scene, for example
                Pages().m_pCoreManager->SetObjectHeld(rCompass, &CageYard::Hero(2), true);
            Pages().m_pCoreManager->ReleaseObjectsOf(rCompass);
            m_Yard->Play(1.2);
            const CKHeroAccess &rCarrier = CageYard::Hero(1), &rCompanion = CageYard::Hero(2);
            EXPECT_FALSE(rCompass.IsVisible());
            EXPECT_TRUE(rCompass.m_pNode->IsHidden());
            EXPECT_EQ(rCarrier.GetOwner(), nullptr);
            EXPECT_EQ(rCompanion.GetOwner(), nullptr);
            EXPECT_EQ(rCompanion.m_pNode->m_pParent, Pages().m_pSceneRoot);
            EXPECT_FALSE(rCompanion.IsInAir());
            EXPECT_NEAR(rCompanion.GetPosition().y, 0.0f, 0.05f);
            EXPECT_NEAR(rCompanion.m_pNode->GetWorldPosition().y, 0.0f, 0.05f);
            EXPECT_LT(DistanceXZ(rCompanion.GetPosition(), rCarrier.GetPosition()), 14.0f);
        }
}

TEST_F(CompassTest, NeedsBoth)
{
    Make({{{0, 1, 12}, 0, 1, 0}});
    Pages().m_pCoreManager->SetObjectHeld(CageYard::Cages(), &CageYard::Hero(2), true);
    Gather();
    EXPECT_FALSE(CageYard::Game().IsCompassOn());
    EXPECT_EQ(CageYard::Hero(1).GetOwner(), nullptr);
}

TEST_F(CompassTest, CallsTheCompanionAgain)
{
    Make({{{0, 1, 12}, 0, 1, 0}});
    Gather();
    CKHeroAccess& rCompanion = CageYard::Hero(2);
    for (u32 i = 0; i < 300 && !rCompanion.IsOwnerTrajectoryRunning(); ++i)
        m_Yard->Play(0.02);
    ASSERT_TRUE(rCompanion.IsOwnerTrajectoryRunning());
    rCompanion.PlaceAt({5, 0, -3}, {0, 0, 1}); // in the middle of his hop
    m_Yard->Play(4.0);
    EXPECT_FALSE(CageYard::Get<CKHkQ4Compass>().m_pNode->IsHidden());
}
