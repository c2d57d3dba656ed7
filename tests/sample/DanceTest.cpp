// The dance on the stage of the practice green: one of two friends dances to the music.

#include "audio/CKMusicPlayList.h"
#include "audio/CKMusicTrack.h"
#include "audio/CKSrvMusic.h"
#include "core/CKMessage.h"
#include "engine/CKGameLoop.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKMessages.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameDDRInterface.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "levelobjects/CKHkQ4DDR.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/ui/Screens.h"
#include "tests/sample/LonePlace.h"
#include "tests/support/EngineBox.h"
#include "tests/support/Hands.h"
#include "tests/support/WrittenWorld.h"

#include <gtest/gtest.h>

#include <cmath>

namespace
{
using platform::Key;

class DanceTest : public testing::Test
{
protected:
    static constexpr Key k_aSteps[] = {Key::Slash, Key::RightControl, Key::RightShift, Key::L}; // of the second player

    void SetUp() override
    {
        WriteLonePlace(m_Data.m_Path, MakeGreen(0.0f),
                       [](Workshop& a_rShop)
                       {
                           a_rShop.AddHeroes({{0, 0, 8.5f}, 180.0f});
                           AddDisplayPlates(a_rShop, a_rShop.m_Stage.m_Land.Drop(Place()));
                           Screens screens(a_rShop.m_rWorld, a_rShop.m_rLevel,
                                           MakeLook(a_rShop.m_rWorld, a_rShop.m_rLevel));
                           AddAdventureDisplays(screens);
                           AddMusicDisplays(screens);
                           a_rShop.Finish();
                       });
        StartWrittenWorld(m_Data.m_Path);
        Game().SetPlayerCount(2);
        Wait(0.5f);
    }

    void Step(f64 a_fFrame = 1.0 / 60.0)
    {
        if (!m_bDraws)
            Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene;
        m_Engine.StepFrame(a_fFrame);
    }
    void Wait(f32 a_fSeconds, f64 a_fFrame = 1.0 / 60.0)
    {
        for (; a_fSeconds > 0.0f; a_fSeconds -= f32(a_fFrame))
            Step(a_fFrame);
    }
    static CKQ4GameManager& Game() { return *CKQ4GameManager::Get(); }
    static CKHkQ4DDR& GetDance()
    {
        return static_cast<CKHkQ4DDR&>(
            *Pages().m_pLoadingManager->GetObjectsOfFile(CKHkQ4DDR::k_FullClassId, CKLevelFile::Level).front());
    }
    static CKHkQ4Hero& GetFriend() { return static_cast<CKHkQ4Hero&>(Game().GetHeroGroup()->GetHero(1)->Self()); }
    static const CKQ4InGameDDRInterface& GetLane()
    {
        return *Game().GetHud<CKQ4InGameDDRRightInterface>(Display::k_DanceRight);
    }
    // How far the oldest arrow is from what is heard of its beat.
    static f32 GetDelay()
    {
        const CKMusicTrack& rTrack = *Pages().m_pSrvMusic->GetCurrentPlayList()->GetCurrentTrack();
        const CKHkQ4DDR::Chart& rChart = *std::ranges::find(GetDance().m_aCharts, &rTrack, &CKHkQ4DDR::Chart::m_pTrack);
        const f32 beat = rTrack.GetPlayTime() + rChart.m_fLeadTime - GetLane().GetOldestArrowTime();
        f32 delay = 1000.0f;
        for (const f32 other : rChart.m_afBeats)
            delay = std::min(delay, std::abs(other - beat));
        return delay;
    }
    void AwaitArrow(f64 a_fFrame = 1.0 / 60.0)
    {
        for (u32 i = 0; i < 1000 && GetLane().GetOldestArrowTime() < 0.0f; ++i)
            Step(a_fFrame);
        ASSERT_GE(GetLane().GetOldestArrowTime(), 0.0f);
    }

    void ExpectHimBackAfterEveryEnd();

    const TempFolder m_Data{"DanceTest"};
    EngineBox m_Engine{CKFullClassId(0)};
    bool m_bDraws = false; // who isn't seen runs back to his friend
};

void DanceTest::ExpectHimBackAfterEveryEnd()
{
    const std::function<void()> aEnds[] = {
        [&] // he steps aside once the plate is free
        {
            SendMessage(GetDance(), k_MsgSwitchOff);
            Wait(0.5f);
            EXPECT_TRUE(GetDance().GetDancer());
            PressKey(Key::Left);
            Wait(0.2f);
            ReleaseKey(Key::Left);
        },
        [&] { SendMessage(GetDance(), k_MsgSwitchOff), Game().SetPlayerCount(1); },
        [&] { SendMessage(GetDance(), k_MsgSwitchOff), SendMessage(GetDance(), k_MsgHeroRelease); },
        [&] { GetDance().Deactivate(); },
        [&] { Pages().m_pGameLoop->OnLevelRestart(); },
    };
    for (std::size_t i = 0; i < std::size(aEnds); ++i)
    {
        SCOPED_TRACE(i);
        Game().SetPlayerCount(2);
        Wait(0.2f);
        SendMessage(GetDance(), k_MsgSwitchOn);
        Wait(i % 2 ? 0.1f : 2.0f); // also while the lane opens
        ASSERT_EQ(GetDance().GetDancer(), &GetFriend());
        aEnds[i]();
        Wait(0.2f);
        EXPECT_EQ(GetDance().GetDancer(), nullptr);
        EXPECT_EQ(GetFriend().GetOwner(), nullptr);
        EXPECT_EQ(GetLane().GetOldestArrowTime(), -1.0f);
        Game().SetPlayerCount(2);
        Wait(0.2f);
        const CKVector3 vBefore = GetFriend().GetPosition();
        PressKey(Key::Up);
        Wait(0.5f);
        ReleaseKey(Key::Up);
        EXPECT_GT(DistanceXZ(GetFriend().GetPosition(), vBefore), 0.5f) << "he runs";
    }
}
} // namespace

TEST_F(DanceTest, ArrowsGoByWhatIsHeardAndARowOfSixteenPays)
{
    SendMessage(GetDance(), k_MsgSwitchOn);
    for (const f64 frame : {1.0 / 60.0, 1.0 / 15.0})
    {
        AwaitArrow(frame);
        Wait(0.7f, frame);
        EXPECT_LT(GetDelay(), 0.02f + f32(frame));
    }
    Game().FreezeWorld();
    Wait(3.0f);
    Game().UnfreezeWorld();
    Wait(0.3f);
    EXPECT_LT(GetDelay(), 0.04f);

    EXPECT_EQ(GetDance().GetDancer(), &GetFriend());
    Wait(3.0f);
    const u32 money = Game().GetMoney();
    for (u32 i = 0; i < 4000 && GetDance().GetCombo() < 16; ++i)
    {
        const f32 lead = GetDance().m_aCharts.front().m_fLeadTime;
        if (std::abs(GetLane().GetOldestArrowTime() - lead) < 0.02f)
            TapKey(k_aSteps[GetLane().GetOldestArrowDirection()]);
        Step();
    }
    EXPECT_EQ(GetDance().GetCombo(), 16u);
    AwaitArrow();
    GetDance().m_afRatingLimits.back() = 1.0f;                       // forgives any timing
    TapKey(k_aSteps[(GetLane().GetOldestArrowDirection() + 1) % 4]); // wrong
    Wait(0.1f);
    EXPECT_EQ(GetDance().GetCombo(), 0u);
    EXPECT_EQ(Game().GetMoney(), money + 64);
    m_bDraws = true;
    ExpectHimBackAfterEveryEnd();
}
