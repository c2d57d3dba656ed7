#include "authoring/stage/Place.h"
#include "engine/CKServiceLife.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "tests/levelobjects/CageYard.h"
#include "tests/support/AllocationCount.h"

#include <numeric>

namespace
{
constexpr CKVector3 k_vStack = {0, 0.5f, 2.0f};
constexpr f32 k_fPiece = 0.55f, k_fBird = 0.3f;

std::vector<u32> CountIdle(const CKGrpQ4BirdCage& a_rCages)
{
    return {a_rCages.m_MemberPool.m_ui32Idle, a_rCages.m_aPieces[0].m_ui32Idle, a_rCages.m_Volumes.m_ui32Idle,
            a_rCages.m_FreedBirds.m_ui32Idle};
}

bool IsWayOpen()
{
    CKPFPosition position = {k_vStack};
    return Pages().m_pSrvPathFinding->LocateNode(position) &&
           Pages().m_pSrvPathFinding->IsWalkable(position, CageYard::Hero(1).GetPathAgent());
}
} // namespace

// Whatever comes between two blows, freed birds stay free and the others are there again.
TEST(BirdCageTest, EachBlowFreesOneBird)
{
    for (const f64 rate : {15.0, 30.0, 144.0})
    {
        SCOPED_TRACE(rate);
        CageYard yard({{{k_vStack, 0, 3, CageYard::k_ui32Yard}, {{9, 0.5f, 2}, 0, 1, 0}}});
        const CKGrpQ4BirdCage& rCages = yard.Cages();
        const std::vector<u32> all = {CageYard::k_ui32Cages, CageYard::k_ui32Pieces, CageYard::k_ui32Pieces, 3};
        const auto strike = [&](u32 a_ui32Freed)
        {
            yard.Strike(k_vStack + k_vWorldUp * k_fBird, 1.0 / rate);
            EXPECT_EQ(rCages.CountBirds(0, false), 4 - a_ui32Freed);
            EXPECT_EQ(yard.Game().GetCurrentPlayer()->GetCageBirdCounts().m_ui32Freed, a_ui32Freed);
        };
        EXPECT_FALSE(IsWayOpen());
        strike(1);
        yard.Game().RestartLevel();
        yard.Play(1.0, 1.0 / rate);
        strike(2);
        yard.GoTo(CageYard::k_ui32NextYard);
        EXPECT_EQ(rCages.m_FreedBirds.m_ui32Idle, 3u) << "nobody hangs in the air";
        yard.GoTo(CageYard::k_ui32Yard);
        yard.Play(0.5, 1.0 / rate);
        strike(3);
        EXPECT_TRUE(IsWayOpen());

        const CKHkQ4BirdZone& rZone = yard.Get<CKHkQ4BirdZone>();
        EXPECT_FALSE(rZone.IsAllFree());
        yard.Strike(CKVector3{9, 0.5f, 2} + k_vWorldUp * k_fBird, 1.0 / rate);
        EXPECT_TRUE(rZone.IsAllFree());
        yard.Play(8.0, 1.0 / 15.0);
        EXPECT_EQ(CountIdle(rCages), all) << "all have flown away";
    }
}

TEST(BirdCageTest, HeroesAreSafeWhileTheLastOneIsCelebratedAlsoAfterARestart)
{
    CageYard yard({{{k_vStack, 0, 1, CageYard::k_ui32Yard}}});
    const auto expect = [&](bool a_bSafe)
    {
        yard.Play(1.0);
        EXPECT_EQ(yard.Game().IsHeroesInputLocked(), a_bSafe);
        EXPECT_EQ(yard.Hero(0).IsInvulnerable(), a_bSafe);
    };
    yard.Strike(k_vStack + k_vWorldUp * k_fBird);
    expect(true);
    yard.Game().RestartLevel();
    expect(true);
    yard.Play(2.0);
    expect(false);
}

TEST(BirdCageTest, PiecesAboveABrokenOneComeDown)
{
    CageYard yard({{{k_vStack, 0, 3, 0}}});
    const auto getHeights = [&]
    {
        std::vector<i32> ai32Centimetres;
        for (const CNode* pPiece : yard.Cages().m_aPieces[0].GetLent())
            ai32Centimetres.push_back(i32(std::lround(100.0f * pPiece->GetPosition().y)));
        std::ranges::sort(ai32Centimetres);
        return ai32Centimetres;
    };
    EXPECT_EQ(getHeights(), (std::vector<i32>{50, 105, 160}));
    yard.Strike(k_vStack + k_vWorldUp * (k_fPiece + k_fBird)); // the one in the middle
    yard.Play(1.0);
    EXPECT_EQ(getHeights(), (std::vector<i32>{50, 105}));
    for (const CKBoundingVolumeBase* pVolume : yard.Cages().m_Volumes.GetLent())
        EXPECT_TRUE(pVolume->HasVolumeFlags(CKBoundingVolumeBase::k_Enabled));
}

TEST(BirdCageTest, FiftyInSightShareFive)
{
    std::vector<BirdCage> aCages;
    for (u32 i = 0; i < 50; ++i)
        aCages.push_back({{f32(i % 10) * 2.0f - 9.0f, 0.5f, 4.0f + 2.0f * f32(i / 10)}, 0, 1, 0});
    CageYard yard({aCages});
    EXPECT_EQ(yard.Cages().m_MemberPool.m_ui32Idle, 0u);
    f32 farthest = 0.0f;
    const CKVector3 vEye = Pages().m_pSrvCamera->m_vEye;
    for (const CKHkQ4CollectibleBase* pCage : yard.Cages().m_MemberPool.GetLent())
        farthest =
            std::max(farthest, DistanceVector3(vEye, Pages().m_pSrvBeacon->FindPlace(pCage->m_Beacon)->m_vPosition));
    EXPECT_LT(farthest, 18.0f);

    if (!AllocationCount::IsAvailable())
        return;
    for (u32 i = 0; i < 144; ++i) // round twice
    {
        const f32 angle = k_fTwoPi * f32(i) / 72.0f;
        yard.Hero(0).PlaceAt({0, 0, 8}, {std::sin(angle), 0, std::cos(angle)});
        yard.Play(0.1);
        const AllocationCount count;
        Pages().m_pServiceLife->Update(Pages().m_pClock->GetTimer());
        if (i >= 72)
        {
            ASSERT_EQ(count.Get(), 0u) << i;
        }
    }
}

TEST(BirdCageTest, OnlyCagesWithoutRecordFillAgain)
{
    CageYard yard({{{k_vStack, 0, 1, CageYard::k_ui32Yard}}, {{{4, 0.5f, 2}, 0, 2, CageYard::k_ui32Yard}}});
    yard.Strike(k_vStack + k_vWorldUp * k_fBird);
    yard.Strike(CKVector3{4, 0.5f, 2} + k_vWorldUp * k_fBird);
    EXPECT_EQ(yard.Cages().CountBirds(0, false), 0u);
    EXPECT_EQ(yard.Cages().CountBirds(1, false), 1u);
    yard.GoTo(CageYard::k_ui32NextYard);
    yard.GoTo(CageYard::k_ui32Yard);
    EXPECT_EQ(yard.Cages().CountBirds(0, false), 0u);
    EXPECT_EQ(yard.Cages().CountBirds(1, false), 2u);
}
