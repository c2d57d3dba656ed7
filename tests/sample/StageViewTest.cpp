// Two players on the stage of the Threshing Floor and of Brawl in Tune: each goes where he likes, and both are seen,
// until one falls off.

#include "camera/CKSrvCamera.h"
#include "contests/CKHkVarnithGameBase.h"
#include "engine/CKGameLoop.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CViewManager.h"
#include "tests/sample/PageRoad.h"
#include "tests/support/SteeringKeys.h"

#include <array>

namespace
{
struct Stage
{
    const char* m_szName;
    u32 m_ui32Event;
    u32 m_ui32Level;
};

class StageView : public PageRoad, public testing::WithParamInterface<Stage>
{
protected:
    StageView() : PageRoad({GetParam().m_ui32Level, 1, 3, 0}) {}

    void BeforeFrame() override { Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene; }
    static CKHeroAccess& GetHero(u32 a_ui32Player)
    {
        return *Game().m_Contests.m_apEvents[GetParam().m_ui32Event]->m_Heroes.Get(a_ui32Player);
    }
    static bool IsWhollySeen(const CKHeroAccess& a_rHero)
    {
        constexpr f32 k_fTall = 1.8f;
        return std::ranges::all_of(std::array{0.0f, k_fTall},
                                   [&](f32 a_fHeight)
                                   {
                                       CKVector2 v;
                                       Pages().m_pViewManager->ProjectToScreen(
                                           a_rHero.GetPosition() + k_vWorldUp * a_fHeight, v, false);
                                       return v.x > 0.0f && v.x < 1.0f && v.y > 0.0f && v.y < 1.0f;
                                   });
    }
};
} // namespace

TEST_P(StageView, ShowsBothWhoGoWhereTheyLike)
{
    constexpr f32 k_fOut = 5.0f, k_fWay = 0.4f; // metres from its middle, seconds
    constexpr f32 k_fHeldElsewhere = 0.5f * 11.5f;
    m_Engine->StepFrame(1.0 / 30.0);
    Game().SetFlag(CKQ4GameManager::k_EventGame, true);
    Game().m_EventWay.Choose(u8(GetParam().m_ui32Event));
    Game().SetPlayerCount(2);
    m_Engine->Loop().OnLevelRestart(); // with so many
    const auto isFree = [] { return Game().m_EventWay.IsPlaying() && !GetHero(0).GetOwner(); };
    ASSERT_TRUE(WalkUntil({{Screen::k_Explanation, 0}}, isFree));
    const CKVector3 vEye = Pages().m_pSrvCamera->m_vEye, vView = Pages().m_pSrvCamera->m_vAt;
    const CKVector3 vMiddle = (GetHero(0).GetPosition() + GetHero(1).GetPosition()) * 0.5f;
    for (const CKVector3& vSide : {CKVector3{1, 0, 0}, CKVector3{0, 0, 1}})
    {
        SCOPED_TRACE(testing::Message() << "along " << vSide.x << ", " << vSide.z);
        std::array<SteeringKeys, 2> aKeys = {SteeringKeys(0), SteeringKeys(1)};
        const auto getWay = [&](u32 a_ui32Player) { return vSide * (a_ui32Player == 0 ? 1.0f : -1.0f); };
        for (const u32 player : {0, 1})
            GetHero(player).PlaceAt(vMiddle + getWay(player) * k_fOut, getWay(player));
        for (f32 time = 0.0f; time < k_fWay; time += 1.0f / 30.0f)
        {
            for (const u32 player : {0, 1})
                aKeys[player].Steer(getWay(player));
            BeforeFrame();
            m_Engine->StepFrame(1.0 / 30.0);
        }
        for (const u32 player : {0, 1})
        {
            EXPECT_GT(DotVector3(GetHero(player).GetPosition() - vMiddle, getWay(player)), k_fHeldElsewhere) << player;
            EXPECT_TRUE(IsWhollySeen(GetHero(player))) << player;
        }
        for (SteeringKeys& rKeys : aKeys)
            rKeys.LetGo();
    }
    constexpr f32 k_fBesideStage = 11.0f, k_fAfterwards = 4.0f;
    GetHero(0).PlaceAt(vMiddle + CKVector3{k_fBesideStage, 0, 0}, {1, 0, 0});
    for (f32 time = 0.0f; time < k_fAfterwards; time += 1.0f / 30.0f)
    {
        BeforeFrame();
        m_Engine->StepFrame(1.0 / 30.0);
    }
    EXPECT_TRUE(GetHero(0).IsSuspended());
    EXPECT_LT(DistanceVector3(Pages().m_pSrvCamera->m_vEye, vEye), 0.5f);
    EXPECT_GT(DotVector3(Pages().m_pSrvCamera->m_vAt, vView), 0.985f); // he isn't looked after
    EXPECT_TRUE(IsWhollySeen(GetHero(1)));
}

INSTANTIATE_TEST_SUITE_P(Sample, StageView, testing::Values(Stage{"Arena", 4, 7}, Stage{"Tune", 7, 12}),
                         [](const auto& a_rInfo) { return a_rInfo.param.m_szName; });
