// The whole road through the program, by the keys alone.

#include "authoring/World.h"
#include "core/CKClock.h"
#include "core/CKMessage.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameStructureBase.h"
#include "game/menus/CKQ4MenuChapter.h"
#include "game/menus/CKQ4MenuLanguage.h"
#include "game/menus/CKQ4MenuLoadSave.h"
#include "game/menus/CKQ4MenuMain_PC.h"
#include "game/menus/CKQ4MenuPauseStory.h"
#include "game/menus/CKQ4MenuStory.h"
#include "game/progress/CKQ4Player.h"
#include "tests/sample/SharedWorld.h"
#include "tests/support/EngineBox.h"
#include "tests/support/SaveSlots.h"
#include "tests/support/TirelessPlayer.h"
#include "tests/support/WrittenWorld.h"

#include <gtest/gtest.h>

#include <deque>

namespace
{
using platform::Key;

// Goes from page to page, by their buttons.
class Player : public TirelessPlayer
{
public:
    Player() : TirelessPlayer(0.1f) {}

    struct Step
    {
        u8 m_ui8Page;
        u8 m_ui8Button;
    };

    std::deque<Step> m_Steps;

private:
    void Act() override
    {
        if (const auto key = ChooseKey())
            Tap(*key);
    }
    std::optional<Key> ChooseKey()
    {
        const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
        const CKMenuInterfaceBase* pPage = rGame.GetMenu(rGame.GetScreen());
        const bool bWaits = pPage ? pPage->IsClosing() : rGame.IsHeroesInputLocked(); // for the opening scene
        if (m_Steps.empty() || rGame.GetScreen() != m_Steps.front().m_ui8Page || bWaits)
        {
            m_ui32Waited = 0;
            return std::nullopt;
        }
        constexpr u32 k_ui32UntilHeard = 8;
        if (++m_ui32Waited < k_ui32UntilHeard)
            return std::nullopt;
        const u8 ui8Button = m_Steps.front().m_ui8Button;
        if (pPage && ui8Button < pPage->m_Widgets.size() && pPage->m_Focus.m_aui8Focus[0] != ui8Button)
            return Key::Down;
        m_Steps.pop_front();
        m_ui32Waited = 0;
        return pPage ? Key::Return : Key::Escape; // which pauses
    }

    u32 m_ui32Waited = 0;
};

class Road : public testing::Test
{
protected:
    Road()
    {
        LinkSampleWorld(m_Data.m_Path);
        m_Engine.emplace(0);
        StartWrittenWorld(m_Data.m_Path);
    }
    static CKQ4GameManager& Game() { return *CKQ4GameManager::Get(); }

    // Until he has made all these steps, and has come there.
    bool Walk(std::deque<Player::Step> a_Steps, CKCommonGameManager::Phase a_eThere)
    {
        constexpr u32 k_ui32MostFrames = 1500;
        m_Player.m_Steps = std::move(a_Steps);
        const auto isThere = [&] { return m_Player.m_Steps.empty() && Game().GetPhase() == a_eThere; };
        for (u32 i = 0; i < k_ui32MostFrames && !isThere(); ++i)
        {
            m_Player.Join();
            Pages().m_pManager2d->m_pMessageBox = &m_Box; // a level brings its own
            m_Engine->StepFrame(1.0 / 30.0);
        }
        m_Player.Leave();
        return isThere();
    }

    const TempFolder m_Data{"RoadTest"};
    std::optional<EngineBox> m_Engine;
    AgreeingBox m_Box;
    Player m_Player;
};
} // namespace

TEST_F(Road, LeadsFromTheStartThroughASavedGameAndBackIntoIt)
{
    constexpr u8 k_ui8Slot = 2;
    constexpr Player::Step k_PauseGame = {Screen::k_InPlay, 0};
    constexpr Player::Step k_Slot = {Screen::k_LoadSave, k_ui8Slot};
    constexpr Player::Step k_PlayStory = {Screen::k_Story, CKQ4MenuStory::k_Alone};
    ASSERT_TRUE(Walk({{Screen::k_Language, CKQ4MenuLanguage::k_Done},
                      {Screen::k_PressStart, 0},
                      {Screen::k_Main_PC, CKQ4MenuMain::k_NewGame},
                      k_Slot,
                      k_PlayStory},
                     CKCommonGameManager::k_Play))
        << u32(Game().GetScreen());
    EXPECT_TRUE(Game().GetProfilePlayer(k_ui8Slot)->m_bUsed);
    EXPECT_EQ(Game().GetCurrentLevelNumber(), 1);

    // He saves, and goes on for a while.
    CKGameSpawnPoint* pPlace = Game().GetCurrentSpawnPoint();
    ASSERT_TRUE(pPlace);
    f32& rfPlayTime = Game().GetCurrentPlayer()->m_fPlayTime;
    rfPlayTime = 100.0f;
    SendMessage(*pPlace, CKGameSpawnPoint::k_MakeCurrentAndSave);
    ASSERT_TRUE(Walk({k_PauseGame, {Screen::k_PauseStory, CKQ4MenuPauseStory::k_Alone}}, CKCommonGameManager::k_Play));
    EXPECT_TRUE(Pages().m_pClock->GetTimer().IsRunning());
    rfPlayTime = 500.0f;

    // What came after the save is lost in the menus; so is another game.
    ASSERT_TRUE(Walk({k_PauseGame,
                      {Screen::k_PauseStory, CKQ4MenuPauseStory::k_Leave},
                      {Screen::k_Main_PC, CKQ4MenuMain::k_NewGame},
                      {Screen::k_LoadSave, 0},
                      k_PlayStory},
                     CKCommonGameManager::k_Play))
        << u32(Game().GetScreen());
    EXPECT_LT(rfPlayTime, 10.0f) << "a new game is new";
    ASSERT_TRUE(Walk({k_PauseGame,
                      {Screen::k_PauseStory, CKQ4MenuPauseStory::k_Leave},
                      {Screen::k_Main_PC, CKQ4MenuMain::k_LoadGame},
                      k_Slot,
                      k_PlayStory},
                     CKCommonGameManager::k_Play))
        << u32(Game().GetScreen());
    EXPECT_NEAR(rfPlayTime, 100.0f, 10.0f);
    EXPECT_EQ(Game().GetCurrentSpawnPoint(), pPlace);

    Game().RequestQuit();
    u32 ui32Frames = 0;
    while (m_Engine->StepFrame() && ++ui32Frames < 32)
        continue;
    EXPECT_LT(ui32Frames, 32u);
}

TEST_F(Road, AChapterBeginsWithWhatHasBeenDoneByThenAndSavesNothing)
{
    constexpr u8 k_ui8Mill = 2;
    ASSERT_TRUE(Walk({{Screen::k_Language, CKQ4MenuLanguage::k_Done},
                      {Screen::k_PressStart, 0},
                      {Screen::k_Main_PC, CKQ4MenuMain::k_Chapters},
                      {Screen::k_Chapter, CKQ4MenuChapter::k_FirstChapter + k_ui8Mill}},
                     CKCommonGameManager::k_Play))
        << u32(Game().GetScreen());
    CKGameSpawnPoint* pPlace = Game().GetCurrentSpawnPoint();
    ASSERT_TRUE(pPlace);
    EXPECT_EQ(pPlace->m_sName, "mill");
    EXPECT_EQ(Game().GetStoryProgress(), k_ui8Mill);
    for (const CKGameModule* pTask : pPlace->GetLevel()->m_Modules)
    {
        const bool bToDo = pTask->m_sName.starts_with("hammer") || pTask->m_sName == "evening bell";
        EXPECT_NE(pTask->IsDone(), bToDo) << pTask->m_sName;
    }

    SendMessage(*pPlace, CKGameSpawnPoint::k_MakeCurrentAndSave);
    ASSERT_TRUE(Walk({{Screen::k_InPlay, 0}, {Screen::k_PauseStory, CKQ4MenuPauseStory::k_Leave}},
                     CKCommonGameManager::k_FrontEnd));
    EXPECT_EQ(Game().GetScreen(), Screen::k_Main_PC);
    for (u32 slot = 0; slot < 5; ++slot)
        EXPECT_FALSE(Game().GetProfilePlayer(i32(slot))->m_bUsed);
}
