// The album of post cards and the gallery, as the sample world has them, with films of their length.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKMessage.h"
#include "game/menus/CKQ4MenuPostCard.h"
#include "game/menus/CKQ4MenuVideo.h"
#include "game/progress/CKQ4Player.h"
#include "platform/File.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CVideoManager.h"
#include "sample/films/Views.h"
#include "sample/sound/Sounds.h"
#include "sample/ui/Screens.h"
#include "script/speech/CKSrvSekensor.h"
#include "tests/support/EngineBox.h"
#include "tests/support/Hands.h"
#include "tests/support/SaveSlots.h"
#include "tests/support/WrittenWorld.h"
#include "ui/movie/CKFlashUI.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceScrollingMenu.h"

#include <gtest/gtest.h>

namespace
{
using platform::Key;

class Albums : public testing::Test
{
protected:
    void Start(bool a_bFilms = true)
    {
        {
            World world(m_Data.m_Path);
            const video::FilmDraft opening = {.m_i32Width = 32, .m_i32Height = 18, .m_ui32FrameCount = 50};
            world.m_GameManager.m_pIntroVideo = world.AddFilm("FILMS\\OPENING.MKV", opening);
            SampleLevel& rMenus = world.AddLevel(0, "menus");
            SampleLevel& rValleys = world.AddLevel(1, "valleys");
            world.AddStart(rMenus, 0, "menus");
            world.AddStart(rValleys, 0, "valleys");
            world.m_GameManager.m_pStartLevel = rMenus.m_pEntry;
            Screens screens(world, rMenus, MakeLook(world, rMenus));
            AddAlbums(screens);
            AddGameTexts(world, rMenus);
            rMenus.m_pGameManager->m_pMenuSounds = Sounds(world, rMenus).AddMenuMusic();
            ASSERT_TRUE(world.Write());
        }
        if (a_bFilms)
            WriteFilms();
        m_Engine.emplace(CKFullClassId(0));
        StartWrittenWorld(m_Data.m_Path);
        Pages().m_pManager2d->m_pMessageBox = &m_Box;
        Game().SetFlag(CKQ4GameManager::k_StoryGame, true);
        Wait(0.2f);
        Game().RequestPhase(CKQ4GameManager::k_FrontEnd);
        Wait(0.2f);
    }
    void WriteFilms() const
    {
        const std::pair<const char*, u32> aFilms[] = {
            {"FILMS\\CARDS.MKV", Views::k_ui32Count * Views::k_ui32CardFrames},
            {"FILMS\\JOURNEY.MKV", (Views::k_ui32Count + 1) * Views::k_ui32JourneyFrames},
            {"FILMS\\OPENING.MKV", 50}};
        for (const auto& [szName, ui32Frames] : aFilms)
            ASSERT_TRUE(video::WriteFilm(platform::ResolveName(m_Data.m_Path.string(), szName),
                                         {.m_i32Width = 32,
                                          .m_i32Height = 18,
                                          .m_ui32Rate = 12,
                                          .m_ui32FrameCount = ui32Frames,
                                          .m_ui32KeyFrameDistance = 30,
                                          .m_Paint = [](u32, gfx::Image&) {}}));
    }

    static CKQ4GameManager& Game() { return *CKQ4GameManager::Get(); }
    static CKQ4Player& Player() { return *Game().GetCurrentPlayer(); }
    void GoTo(Screen::Id a_eScreen)
    {
        Game().RequestScreen(a_eScreen);
        Wait(1.0f);
        ASSERT_EQ(Game().GetScreen(), a_eScreen);
    }
    void Wait(f32 a_fSeconds)
    {
        for (f32 time = 0.0f; time < a_fSeconds; time += f32(EngineBox::k_fFrameTime))
            m_Engine->StepFrame();
    }
    void Tap(Key a_eKey)
    {
        PressKey(a_eKey);
        Wait(0.05f);
        ReleaseKey(a_eKey);
        Wait(0.25f);
    }
    static bool IsMusicPlaying() { return GetListItem(Game().m_pMenuSounds, 0)->IsPlaying(); }
    static bool IsFilmShown()
    {
        const bool bHidden = Game().GetMenu(Game().GetScreen())->GetFlashUI()->HasFlag(CKFlashUI::k_Paused);
        EXPECT_EQ(bHidden, Pages().m_pVideoManager->IsAnyVideoPlaying()) << "the page is hidden just as long";
        EXPECT_TRUE(IsMusicPlaying());
        EXPECT_EQ(bHidden, Pages().m_pSrvSekensor->GetSpeaking() != nullptr);
        return bHidden;
    }

    const TempFolder m_Data{"AlbumsTest"};
    AgreeingBox m_Box;
    std::optional<EngineBox> m_Engine;
};
} // namespace

TEST_F(Albums, ACardIsBoughtOnceAndShownAsOftenAsOneLikes)
{
    ASSERT_NO_FATAL_FAILURE(Start());
    Game().GetCopyPlayer()->CopyFrom(Player());
    static_cast<CKQ4Player*>(Game().GetCopyPlayer())->m_ui32Money = 25;
    ASSERT_NO_FATAL_FAILURE(GoTo(Screen::k_PostCard));
    const auto& rPage = static_cast<const CKQ4MenuPostCard&>(*Game().GetMenu(Screen::k_PostCard));
    const auto countGreyed = [&]
    {
        return std::ranges::count_if(rPage.m_Widgets, [](const CKInterfaceWidgetBase* a_pWidget)
                                     { return a_pWidget->HasFlag(CKInterfaceWidgetBase::k_Disabled); });
    };
    EXPECT_EQ(countGreyed(), 0);
    Tap(Key::Left); // from "back" to the last card of the first row
    Tap(Key::Return);
    EXPECT_EQ(Player().m_ui32Money, 15u);
    EXPECT_EQ(Player().m_ui32PostcardsBought, 1u << 3);
    EXPECT_EQ(countGreyed(), 8) << "the money is enough for half of them, and what is bought costs nothing";
    EXPECT_FALSE(IsFilmShown()) << "the same press shows nothing";

    for (const bool bSkip : {true, false})
    {
        Tap(Key::Return);
        EXPECT_TRUE(IsFilmShown());
        Wait(1.0f);
        if (bSkip)
            Tap(Key::Escape);
        else
            Wait(2.5f);
        EXPECT_FALSE(IsFilmShown());
        EXPECT_EQ(Game().GetScreen(), Screen::k_PostCard) << "the key that skips doesn't leave";
        Wait(0.5f);
    }
    EXPECT_EQ(Player().m_ui32Money, 15u);
    EXPECT_FALSE(Game().m_SavedGames.HasRequest());

    EXPECT_EQ(RunSaveSlot(CKSaveSlotJob::k_Save, 2), CKSaveResult::Done);
    Player().m_ui32Money = 0;
    Player().m_ui32PostcardsBought = 0;
    EXPECT_EQ(RunSaveSlot(CKSaveSlotJob::k_Load, 2), CKSaveResult::Done);
    EXPECT_EQ(Player().m_ui32Money, 15u);
    EXPECT_EQ(Player().m_ui32PostcardsBought, 1u << 3);
}

TEST_F(Albums, WithoutItsFilmAPageStays)
{
    ASSERT_NO_FATAL_FAILURE(Start(false));
    static_cast<CKQ4Player*>(Game().GetCopyPlayer())->m_ui32PostcardsBought = ~0u;
    ASSERT_NO_FATAL_FAILURE(GoTo(Screen::k_PostCard));
    Tap(Key::Left);
    Tap(Key::Return);
    EXPECT_FALSE(IsFilmShown());
    Tap(Key::Left);
    EXPECT_EQ(Game().GetMenu(Screen::k_PostCard)->m_Focus.m_aui8Focus[0], 2);
}

TEST_F(Albums, AFilmIsOfferedToThoseWhoHaveSeenIt)
{
    ASSERT_NO_FATAL_FAILURE(Start());
    const auto& rList = static_cast<const CKInterfaceScrollingMenu&>(
        *Game().GetMenu(Screen::k_Video)->GetWidget(CKQ4MenuVideo::k_List));
    const auto getOffered = [&]
    {
        std::vector<std::size_t> aOffered;
        for (std::size_t i = 0; i < rList.m_aItems.size(); ++i)
            if (!rList.m_aItems[i]->HasFlag(CKInterfaceWidgetBase::k_Disabled))
                aOffered.push_back(i);
        return aOffered;
    };
    ASSERT_NO_FATAL_FAILURE(GoTo(Screen::k_Video));
    EXPECT_EQ(getOffered(), std::vector<std::size_t>{0});
    Tap(Key::Down);
    Tap(Key::Return);
    EXPECT_FALSE(IsFilmShown()) << "a grey one";

    CKVideoPlayerBase* pFilm = CKPageFilm::FindFilm(static_cast<const CKInterfaceButton&>(*rList.m_aItems[1]));
    SendMessage(Game(), CKVideoPlayerBase::k_MessageStop, pFilm);
    Game().RequestScreen(Screen::k_InPlay);
    Wait(0.2f);
    ASSERT_NO_FATAL_FAILURE(GoTo(Screen::k_Video));
    EXPECT_EQ(getOffered(), (std::vector<std::size_t>{0, 1}));
    Tap(Key::Down);
    Tap(Key::Return);
    EXPECT_TRUE(IsFilmShown());
    Wait(6.0f);
    EXPECT_FALSE(IsFilmShown());
}
