// The whole road through the program, by the keys alone.

#include "authoring/World.h"
#include "core/CKClock.h"
#include "core/CKMessage.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKLocText.h"
#include "engine/CKMessages.h"
#include "game/menus/CKQ4MenuChapter.h"
#include "game/menus/CKQ4MenuLanguage.h"
#include "game/menus/CKQ4MenuLoadSave.h"
#include "game/menus/CKQ4MenuMain_PC.h"
#include "game/menus/CKQ4MenuPauseStory.h"
#include "game/menus/CKQ4MenuStory.h"
#include "game/progress/CKQ4Player.h"
#include "tests/sample/PageRoad.h"

TEST_F(PageRoad, LeadsFromTheStartThroughASavedGameAndBackIntoIt)
{
    constexpr u8 k_ui8Slot = 2;
    constexpr PageWalker::Step k_PauseGame = {Screen::k_InPlay, 0};
    constexpr PageWalker::Step k_Slot = {Screen::k_LoadSave, k_ui8Slot};
    constexpr PageWalker::Step k_PlayStory = {Screen::k_Story, CKQ4MenuStory::k_Alone};
    constexpr PageWalker::Step k_LeaveStory = {Screen::k_Story, CKQ4MenuStory::k_Leave};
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
                      k_LeaveStory,
                      {Screen::k_Main_PC, CKQ4MenuMain::k_NewGame},
                      {Screen::k_LoadSave, 0},
                      k_PlayStory},
                     CKCommonGameManager::k_Play))
        << u32(Game().GetScreen());
    EXPECT_LT(rfPlayTime, 10.0f) << "a new game is new";
    ASSERT_TRUE(Walk({k_PauseGame,
                      {Screen::k_PauseStory, CKQ4MenuPauseStory::k_Leave},
                      k_LeaveStory,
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

TEST_F(PageRoad, AChapterBeginsWithWhatHasBeenDoneByThenAndSavesNothing)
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

    EXPECT_FALSE(Game().HasSecondPlayer());
    ASSERT_TRUE(WalkUntil({{Screen::k_InPlay, 0}, {Screen::k_PauseStory, CKQ4MenuPauseStory::k_TwoPlayers}},
                          [] { return Game().GetHeroClaim(1).m_pObject; }));
    for (const auto& [player, sName] : {std::pair{0u, u"Joss"}, {1u, u"Orla"}})
    {
        CKPromptRequest request{.m_ui32Hero = player};
        CKBaseObject* pLesson = Game().GetHeroClaim(player).m_pObject;
        ASSERT_TRUE(pLesson);
        SendRecord(*pLesson, k_MsgGetPrompt, request);
        const auto* pPrompt = CastTo<CKLocText>(request.m_pPrompt);
        ASSERT_TRUE(pPrompt);
        EXPECT_NE(std::u16string_view(pPrompt->GetText()).find(sName), std::u16string_view::npos);
    }

    SendMessage(*pPlace, CKGameSpawnPoint::k_MakeCurrentAndSave);
    ASSERT_TRUE(Walk({{Screen::k_InPlay, 0}, {Screen::k_PauseStory, CKQ4MenuPauseStory::k_Leave}},
                     CKCommonGameManager::k_FrontEnd));
    EXPECT_EQ(Game().GetScreen(), Screen::k_Chapter);
    for (u32 slot = 0; slot < 5; ++slot)
        EXPECT_FALSE(Game().GetProfilePlayer(i32(slot))->m_bUsed);
}
