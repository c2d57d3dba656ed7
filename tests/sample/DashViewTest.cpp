// Two friends run the Lantern Dash. However far apart they are, both are wholly seen, and no key stands before them. No
// view of it is dear.

#include "camera/CKSrvCamera.h"
#include "contests/CKHkVarnithGameRace.h"
#include "engine/CKGameLoop.h"
#include "hero/CKHeroAccess.h"
#include "input/CKSrvInput.h"
#include "render/CAnimatedNode.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CViewManager.h"
#include "tests/contests/ContestPlayer.h"
#include "tests/sample/PageRoad.h"
#include "tests/support/DrawCount.h"

namespace
{
struct Runners
{
    const char* m_szName;
    std::array<f32, 2> m_afPresses; // a second
    u32 m_ui32FrameRate;
};

class DashView : public PageRoad, public testing::WithParamInterface<Runners>
{
protected:
    DashView() : PageRoad({3, 1, 3, 0}) {}

    void BeforeFrame() override { Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene; }
    static CKHkVarnithGameRace& GetRace()
    {
        return static_cast<CKHkVarnithGameRace&>(*Game().m_Contests.m_apEvents[CKHkVarnithGameBase::k_Race]);
    }
    static const CKHeroAccess& GetHero(u32 a_ui32Player) { return *GetRace().m_Heroes.Get(a_ui32Player); }
    static const CAnimControllerBase* GetController(u32 a_ui32Player)
    {
        return static_cast<const CAnimatedNode&>(*GetHero(a_ui32Player).m_pNode).m_pController;
    }
    static bool IsRunning() { return Game().m_ContestClock.GetMode() == CKContestClock::Mode::Up; }
    struct Outline
    {
        bool Overlaps(const Outline& a_rOther) const
        {
            return m_vLow.x < a_rOther.m_vHigh.x && a_rOther.m_vLow.x < m_vHigh.x && m_vLow.y < a_rOther.m_vHigh.y &&
                   a_rOther.m_vLow.y < m_vHigh.y;
        }

        CKVector2 m_vLow = {1e6f, 1e6f}; // 0 to 1 from the picture's top left corner
        CKVector2 m_vHigh = {-1e6f, -1e6f};
    };
    // From his feet to his hat.
    static Outline GetRunner(u32 a_ui32Player)
    {
        constexpr f32 k_fTall = 1.8f, k_fHalfWidth = 0.35f;
        Outline outline;
        for (const f32 height : {0.0f, k_fTall})
            for (const f32 side : {-k_fHalfWidth, k_fHalfWidth})
            {
                CKVector2 v;
                const CKVector3 vSide = Pages().m_pSrvCamera->m_vRight * side;
                Pages().m_pViewManager->ProjectToScreen(
                    GetRace().m_Heroes.GetPoint(a_ui32Player) + k_vWorldUp * height + vSide, v, false);
                outline.m_vLow = {std::min(outline.m_vLow.x, v.x), std::min(outline.m_vLow.y, v.y)};
                outline.m_vHigh = {std::max(outline.m_vHigh.x, v.x), std::max(outline.m_vHigh.y, v.y)};
            }
        return outline;
    }
    // The view is ahead of them. The keys to run stand below their own player, and the first one reads on the left.
    static bool AreSidesMixedUp()
    {
        const auto getMiddle = [](u32 a_ui32Player)
        { return GetRunner(a_ui32Player).m_vLow.x + GetRunner(a_ui32Player).m_vHigh.x; };
        const auto& ravPlaces = GetRace().m_avIconPlaces;
        return getMiddle(0) > getMiddle(1) || ravPlaces[0].x > ravPlaces[1].x;
    }
    static std::vector<Outline> GetKeys()
    {
        using In = CKSrvInput;
        constexpr std::array<u32, 12> k_aui32Blocks = {In::k_Run,      In::k_Run + 1,  In::k_Dive,     In::k_Dive + 2,
                                                       In::k_Dive + 4, In::k_Dive + 1, In::k_Dive + 3, In::k_Dive + 5,
                                                       In::k_Duel,     In::k_Duel + 2, In::k_Duel + 1, In::k_Duel + 3};
        std::vector<Outline> aKeys;
        for (u32 row = 0; row < k_aui32Blocks.size(); ++row)
            if (Pages().m_pSrvInput->GetBlock(k_aui32Blocks[row])->IsActive())
            {
                const f32 half = 0.5f * GetRace().m_fIconSize;
                const CKVector2 v = {GetRace().m_avIconPlaces[row].x, 1.0f - GetRace().m_avIconPlaces[row].y};
                const CKVector2 vHalf = {half / Pages().m_pManager2d->m_fAspect, half};
                aKeys.push_back({v - vHalf, v + vHalf});
            }
        return aKeys;
    }
};
} // namespace

// Also behind the line, where they come to rest.
TEST_P(DashView, ShowsBothUpToTheEnd)
{
    const auto& [szName, afPresses, rate] = GetParam();
    m_Engine->StepFrame(1.0 / 30.0);
    Game().SetFlag(CKQ4GameManager::k_EventGame, true);
    Game().m_EventWay.Choose(CKHkVarnithGameBase::k_Race);
    Game().SetPlayerCount(2);
    m_Engine->Loop().OnLevelRestart(); // with so many
    ASSERT_TRUE(WalkUntil({{Screen::k_Explanation, 0}}, IsRunning));
    ASSERT_TRUE(GetRace().m_Heroes.AreForTwo());
    for (const u32 player : {0, 1})
        EXPECT_EQ(GetController(player), GetRace().m_aFigures[GetHero(player).GetHeroIndex()].m_pRoot);
    ContestPlayer first(0, afPresses[0]), second(1, afPresses[1]);
    constexpr u32 k_ui32MostDraws = 200, k_ui32MostTriangles = 100'000;
    DrawCount most;
    u32 cut = 0, covered = 0, mixedUp = 0, left = 2 * rate;
    for (u32 frame = 0; frame < 60 * rate && left > 0; ++frame)
    {
        left -= GetRace().HasToldWinner();
        Pages().m_pManager2d->m_pMessageBox = &m_Box;
        if (frame % (rate / 3) != 0)
            BeforeFrame();
        const DrawCount before = DrawCount::Get();
        m_Engine->StepFrame(1.0 / rate);
        const DrawCount after = DrawCount::Get();
        most = {std::max(most.m_ui32Draws, after.m_ui32Draws - before.m_ui32Draws),
                std::max(most.m_ui32Triangles, after.m_ui32Triangles - before.m_ui32Triangles)};
        first.Act(1.0f / f32(rate));
        second.Act(1.0f / f32(rate));
        const std::vector<Outline> aKeys = GetKeys();
        mixedUp += !aKeys.empty() && AreSidesMixedUp();
        for (const u32 player : {0, 1})
        {
            const f32 way = GetRace().m_vOrigin.x - GetRace().m_Heroes.GetPoint(player).x;
            if (way > 100.0f && GetRace().HasToldWinner() && left > 0) // on their way to be honoured
                continue;
            const Outline runner = GetRunner(player);
            const bool bCut =
                runner.m_vLow.x < 0.0f || runner.m_vLow.y < 0.0f || runner.m_vHigh.x > 1.0f || runner.m_vHigh.y > 1.0f;
            const bool bCovered =
                std::ranges::any_of(aKeys, [&](const Outline& a_rKey) { return a_rKey.Overlaps(runner); });
            cut += bCut;
            covered += bCovered;
            if (std::getenv("SHOW") && (bCut || bCovered))
                std::printf("%5.2f s: %u at %.1f: x %.2f to %.2f, y %.2f to %.2f%s%s\n", f64(frame) / f64(rate), player,
                            f64(way), f64(runner.m_vLow.x), f64(runner.m_vHigh.x), f64(runner.m_vLow.y),
                            f64(runner.m_vHigh.y), bCut ? " cut" : "", bCovered ? " covered" : "");
        }
    }
    EXPECT_EQ(left, 0u) << "nobody has won";
    EXPECT_EQ(cut, 0u);
    EXPECT_EQ(covered, 0u);
    EXPECT_EQ(mixedUp, 0u);
    EXPECT_LE(most.m_ui32Draws, k_ui32MostDraws);
    EXPECT_LE(most.m_ui32Triangles, k_ui32MostTriangles);
    GetRace().OnLevelStop();
    for (const u32 player : {0, 1})
        EXPECT_NE(GetController(player), GetRace().m_aFigures[GetHero(player).GetHeroIndex()].m_pRoot);
}

INSTANTIATE_TEST_SUITE_P(Sample, DashView,
                         testing::Values(Runners{"FirstRuns15", {11, 0}, 15}, Runners{"FirstRuns144", {11, 0}, 144},
                                         Runners{"SecondRuns60", {0, 11}, 60}, Runners{"Close30", {7, 6.5f}, 30},
                                         Runners{"Near60", {9, 5}, 60}),
                         [](const auto& a_rInfo) { return a_rInfo.param.m_szName; });
