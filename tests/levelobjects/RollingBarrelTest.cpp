// Barrels that roll down a track.

#include "authoring/RollingBarrels.h"
#include "levelobjects/CKHkRollingBarrel.h"
#include "levelobjects/CKRollingBarrelPool.h"
#include "render/CKDynamicBoundingSphere.h"
#include "render/CKFlaggedPath.h"
#include "tests/mechanisms/MecaMeadow.h"
#include "world/CKVolumeMask.h"

namespace
{
constexpr f32 k_fLane = 9.0f; // x, away from the heroes

class BarrelMeadow : public MecaMeadow
{
public:
    explicit BarrelMeadow(u32 a_ui32Barrels, std::vector<f32> a_afTimes = {}, bool a_bBySteps = true)
    {
        auto& rPool = *m_Draft.New<CKRollingBarrelPool>();
        for (u32 i = 0; i < a_ui32Barrels; ++i)
        {
            CKRollingBarrel& rBarrel = rPool.m_aBarrels.emplace_back();
            rBarrel.m_pBody = &AddNode({});
            rBarrel.m_pSpinning = &AddNode({});
            rBarrel.m_pBody->AddChild(*rBarrel.m_pSpinning);
            auto* pVolume = m_Draft.New<CKDynamicBoundingSphere>();
            pVolume->m_fRadius = rPool.m_fRadius;
            pVolume->m_ui8VolumeKind = VolumeKind::k_Thing;
            pVolume->m_ui16VolumeMask = VolumeMask::k_HurtsHeroes;
            rBarrel.m_pSpinning->AddChild(*pVolume);
            rBarrel.m_pVolume = pVolume;
        }
        const CKVector3 avTrack[] = {{k_fLane, 3.0f, -10.0f}, {k_fLane, 1.0f, 0.0f}, {k_fLane, 0.0f, 6.0f}};
        CKHkRollingBarrel& rTrack = AddBarrelTrack(m_Draft, rPool, avTrack, std::move(a_afTimes), 4.0f);
        rTrack.m_ui32Flags |= CKHkRollingBarrel::k_LaunchesAtStart;
        rTrack.m_ui32Sector = u32(rPool.m_aBarrels.front().m_pBody->GetSectorNumber());
        if (!a_bBySteps)
        {
            rTrack.m_ui32Flags &= ~CKHkRollingBarrel::k_BySteps;
            rTrack.m_fAccel = 3.0f;
        }
        rTrack.m_pTrack->m_aFlagDistances.push_back(8.0f);
        rTrack.m_pTrack->m_aFlagEvents.emplace_back();
        Count(rTrack.m_pTrack->m_aFlagEvents.back());
        Count(rTrack.m_EndEvents);
    }
    CKHkRollingBarrel& GetTrack() { return Get<CKHkRollingBarrel>(); }
};

class BarrelsAt : public testing::TestWithParam<std::tuple<f32, bool>> // frames a second; pushed by steps
{
};
INSTANTIATE_TEST_SUITE_P(FrameRates, BarrelsAt,
                         testing::Combine(testing::Values(15.0f, 30.0f, 60.0f, 144.0f), testing::Bool()));
} // namespace

TEST_P(BarrelsAt, TheyTakeEquallyLongAndPassEachFlagOnce)
{
    const auto [rate, bBySteps] = GetParam();
    BarrelMeadow box(2, {}, bBySteps);
    box.Open(rate);
    f32 time = 0.0f;
    SendMessage(box.GetTrack(), CKHkRollingBarrel::k_MsgLaunch);
    for (bool bSecond = false; box.GetTrack().GetRollingCount() > 0 && time < 9.0f; time += f32(box.m_fFrame))
    {
        box.Wait(f32(box.m_fFrame));
        if (time > 0.5f && !std::exchange(bSecond, true))
            SendMessage(box.GetTrack(), CKHkRollingBarrel::k_MsgLaunch);
    }
    EXPECT_NEAR(time, 3.45f, 0.2f);
    box.Wait(0.2f);
    EXPECT_EQ(box.CountEvents(0), 2);
    EXPECT_EQ(box.CountEvents(1), 2);
}

TEST(RollingBarrels, ComeByTheirTimetableWhileThereAreAny)
{
    BarrelMeadow box(2, {0.5f, 1.0f, 1.3f});
    box.Open();
    box.Loop().Notify(0);
    const CKHkRollingBarrel& rTrack = box.GetTrack();
    box.Wait(0.8f);
    EXPECT_EQ(rTrack.GetRollingCount(), 1u);
    box.Wait(0.7f);
    EXPECT_EQ(rTrack.GetRollingCount(), 2u) << "there are only two";
    SendMessage(box.GetTrack(), CKHkRollingBarrel::k_MsgRemoveAll);
    EXPECT_EQ(rTrack.GetRollingCount(), 0u);
    box.Wait(3.3f); // once more
    EXPECT_EQ(rTrack.GetRollingCount(), 1u);
    box.Leave();
    EXPECT_EQ(rTrack.GetRollingCount(), 0u);
    EXPECT_EQ(box.CountEvents(1), 0);
}

TEST(RollingBarrels, KnockOverWhoeverStandsThere)
{
    BarrelMeadow box(1);
    box.Open();
    box.LeaveFriends();
    box.GetHero().PlaceAt({k_fLane, 0, 4.5f}, {0, 0, -1});
    box.Wait(0.5f);
    SendMessage(box.GetTrack(), CKHkRollingBarrel::k_MsgLaunch);
    f32 thrown = 0.0f;
    for (f32 time = 0.0f; time < 4.0f; time += 0.1f)
    {
        box.Wait(0.1f);
        thrown = std::max(thrown, DistanceXZ(box.GetHero().GetPosition(), {k_fLane, 0, 4.5f}));
    }
    EXPECT_GT(thrown, 1.0f);
}
