// Presses every button of every page, from the title and from the pauses, and sees where it leads.

#include "authoring/HeroTeam.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameStructureBase.h"
#include "game/menus/events/CKQ4MenuVarnithProgress.h"
#include "game/menus/options/CKQ4MenuOptionControlsOutGamePC.h"
#include "game/menus/options/CKQ4MenuOptionKeyboardConfigOutGamePC.h"
#include "game/progress/CKQ4Player.h"
#include "sample/ui/Screens.h"
#include "tests/support/EngineBox.h"
#include "tests/support/FocusWay.h"
#include "tests/support/Hands.h"
#include "tests/support/SaveSlots.h"
#include "tests/support/TirelessPlayer.h"
#include "tests/support/WrittenWorld.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceButtonDouble.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

namespace
{
using platform::Key;
using platform::PadButton;

// Where buttons lead, beside other pages.
enum : u8
{
    k_Play = Screen::k_InPlay,
    k_Stays,
    k_Opener, // the page from which the options were opened
    k_Menus,  // the page from which the game began
    k_Pause,
    k_Event, // which has been explained; in its pause, back there
    k_Out,   // of the level, or of the program: the walk ends
    k_Nowhere
};
constexpr u8 k_ui8ByContest = 20; // no button: a contest opens this page
struct Doors
{
    u8 m_ui8First; // button
    u8 m_ui8Last;
    u8 m_ui8To;
};
using Map = std::map<u8, std::vector<Doors>>; // by page

const Map k_Options = {
    {Screen::k_OptionOutGamePC,
     {{0, 4, k_Stays},
      {5, 5, Screen::k_OptionGraphicOutGamePC},
      {6, 6, Screen::k_OptionSoundOutGame},
      {7, 7, Screen::k_OptionControlsOutGamePC},
      {8, 9, k_Stays},
      {10, 10, k_Opener}}},
    {Screen::k_OptionGraphicOutGamePC, {{1, 4, k_Stays}, {5, 5, Screen::k_OptionOutGamePC}, {6, 6, k_Stays}}},
    {Screen::k_OptionSoundOutGame, {{0, 3, k_Stays}, {4, 4, Screen::k_OptionOutGamePC}}},
    {Screen::k_OptionControlsOutGamePC,
     {{0, 1, k_Stays},
      {2, 2, Screen::k_OptionKeyboardConfigOutGamePC},
      {3, 3, k_Stays},
      {4, 4, Screen::k_OptionRecapitulationOutGamePC},
      {5, 5, Screen::k_OptionOutGamePC},
      {6, 7, k_Stays}}},
    {Screen::k_OptionKeyboardConfigOutGamePC,
     {{0, 17, k_Stays}, {18, 18, Screen::k_OptionControlsOutGamePC}, {19, 20, k_Stays}}},
    {Screen::k_OptionRecapitulationOutGamePC, {{0, 1, k_Stays}, {2, 2, Screen::k_OptionControlsOutGamePC}}},
};
const Map k_FromTitle = {
    {Screen::k_Language, {{0, 0, k_Stays}, {1, 1, Screen::k_PressStart}}},
    {Screen::k_PressStart, {{0, 0, Screen::k_Main_PC}}},
    {Screen::k_Main_PC,
     {{0, 1, Screen::k_LoadSave},
      {2, 2, Screen::k_OptionOutGamePC},
      {3, 3, Screen::k_VarnithChar},
      {4, 4, Screen::k_Record},
      {5, 5, Screen::k_Chapter},
      {6, 6, k_Stays},
      {7, 7, k_Out}}},
    {Screen::k_LoadSave, {{0, 4, Screen::k_Story}, {5, 5, Screen::k_Main_PC}}},
    {Screen::k_Story,
     {{0, 0, k_Play},
      {1, 1, Screen::k_Statistic},
      {2, 2, Screen::k_Skill},
      {3, 3, Screen::k_OptionOutGamePC},
      {4, 4, Screen::k_Bonus},
      {5, 5, Screen::k_Main_PC},
      {7, 7, k_Play}}},
    {Screen::k_Statistic, {{0, 0, Screen::k_Story}}},
    {Screen::k_Skill, {{0, 0, k_Stays}, {2, 2, Screen::k_Story}}},
    {Screen::k_Bonus, {{0, 0, Screen::k_PostCard}, {1, 1, Screen::k_Video}, {2, 4, k_Stays}, {5, 5, Screen::k_Story}}},
    {Screen::k_PostCard, {{0, 15, k_Stays}, {16, 16, Screen::k_Bonus}}},
    {Screen::k_Video, {{0, 0, k_Stays}, {1, 1, Screen::k_Bonus}}},
    {Screen::k_Chapter, {{0, 8, k_Play}, {9, 9, Screen::k_Main_PC}, {10, 11, k_Play}}},
    {Screen::k_Record, {{0, 0, k_Stays}, {1, 5, Screen::k_RecordInfo}, {6, 6, Screen::k_Main_PC}}},
    {Screen::k_RecordInfo, {{0, 0, Screen::k_Record}}},
    {Screen::k_VarnithChar, {{0, 11, Screen::k_VarnithMode}, {12, 12, Screen::k_Main_PC}}},
    {Screen::k_VarnithMode, {{0, 0, k_Stays}, {1, 1, Screen::k_VarnithChar}, {2, 2, Screen::k_VarnithTest}}},
    {Screen::k_VarnithTest, {{0, 9, Screen::k_Explanation}, {10, 10, Screen::k_VarnithMode}}},
    // The way back.
    {Screen::k_Explanation, {{0, 0, k_Play}}},
    {k_Play, {{0, 0, k_Pause}}},
    {Screen::k_PauseStory, {{7, 7, k_Menus}}},
    {Screen::k_PauseVarnith, {{7, 7, k_Menus}}},
};
const Map k_FromStory = {
    {Screen::k_PauseStory,
     {{0, 0, k_Play},
      {1, 1, Screen::k_Statistic},
      {2, 2, Screen::k_OptionOutGamePC},
      {3, 5, k_Play},
      {6, 6, Screen::k_Skill},
      {7, 7, k_Out},
      {8, 8, Screen::k_Record},
      {9, 9, k_Play}}},
    {Screen::k_Statistic, {{0, 0, Screen::k_PauseStory}}},
    {Screen::k_Skill, {{0, 0, k_Stays}, {2, 2, Screen::k_PauseStory}}},
    {Screen::k_Record, {{0, 0, k_Stays}, {1, 5, Screen::k_RecordInfo}, {6, 6, Screen::k_PauseStory}}},
    {Screen::k_RecordInfo, {{0, 0, Screen::k_Record}}},
    {k_Play, {{0, 0, k_Pause}, {1, 1, Screen::k_Shop}, {2, 2, Screen::k_Series}, {3, 3, Screen::k_Character}}},
    {Screen::k_Shop, {{0, 7, k_Stays}, {8, 8, k_Play}}},
    {Screen::k_Series, {{0, 8, Screen::k_Character}, {9, 9, k_Play}}},
    {Screen::k_Character, {{0, 1, k_Play}}},
};
const Map k_FromEvent = {
    {Screen::k_PauseVarnith,
     {{0, 0, k_Play},
      {1, 1, Screen::k_Explanation},
      {2, 2, Screen::k_Statistic},
      {3, 3, Screen::k_OptionOutGamePC},
      {4, 4, Screen::k_Record},
      {5, 5, Screen::k_Explanation},
      {6, 6, k_Play},
      {7, 7, k_Out},
      {8, 8, k_Play},
      {k_ui8ByContest, k_ui8ByContest, Screen::k_VarnithProgress}}},
    {Screen::k_Explanation, {{0, 0, k_Event}}},
    {Screen::k_Statistic, {{0, 0, Screen::k_PauseVarnith}}},
    {Screen::k_Record, {{0, 0, k_Stays}, {1, 5, Screen::k_RecordInfo}, {6, 6, Screen::k_PauseVarnith}}},
    {Screen::k_RecordInfo, {{0, 0, Screen::k_Record}}},
    {k_Play, {{0, 0, k_Pause}}},
    {Screen::k_VarnithProgress, {{0, 1, Screen::k_Explanation}, {2, 2, k_Out}}},
};

// Every level has these. They are met where they belong: in the menus, a story or an event, or after a new record.
const std::set<u8> k_Elsewhere = {Screen::k_LoadSave,   Screen::k_Skill,         Screen::k_RecordName,
                                  Screen::k_Character,  Screen::k_Explanation,   Screen::k_VarnithProgress,
                                  Screen::k_PauseStory, Screen::k_PauseVarnith,  Screen::k_Series,
                                  Screen::k_Shop,       Screen::k_SeriesProgress};

CKQ4GameManager& Game()
{
    return *CKQ4GameManager::Get();
}

// What he plays with. Each is enough.
enum class Hand
{
    Keys,
    Pad,
    Mouse
};

// Goes to each button that the map has, and compares where it leads.
class Walker : public TirelessPlayer
{
public:
    Walker(const Map& a_rMap, Hand a_eHand) : TirelessPlayer(0.06f), m_eHand(a_eHand), m_Map(a_rMap)
    {
        m_Map.insert(k_Options.begin(), k_Options.end());
        if (a_eHand == Hand::Pad)
        {
            m_Pad.emplace(); // which he might give away
            m_Pressed.insert({Screen::k_OptionControlsOutGamePC, CKQ4MenuOptionControlsOutGamePC::k_TakePads});
        }
        m_Pressed.insert({Screen::k_VarnithProgress, CKQ4MenuVarnithProgress::k_Leave}); // the pause leads out
    }

    std::vector<std::string> GetUnpressed() const
    {
        std::vector<std::string> asUnpressed;
        for (const auto& [ui8Page, aDoors] : m_Map)
            for (const Doors& rDoors : aDoors)
                for (u8 button = rDoors.m_ui8First; button <= rDoors.m_ui8Last; ++button)
                    if (!m_Pressed.contains({ui8Page, button}) && !m_Grey.contains({ui8Page, button}))
                        asUnpressed.push_back(Name(ui8Page, button));
        return asUnpressed;
    }

    bool m_bDone = false;
    std::string m_sFault;

private:
    static constexpr u32 k_ui32Patience = 120;
    static constexpr u8 k_ui8MostButtons = 24;

    static CKMenuInterfaceBase* Page() { return Game().GetMenu(Game().GetScreen()); }
    static std::string Name(u8 a_ui8Page, u8 a_ui8Button)
    {
        return "page " + std::to_string(a_ui8Page) + ", button " + std::to_string(a_ui8Button);
    }
    void Act() override
    {
        if (m_NextKey)
            Tap(*std::exchange(m_NextKey, std::nullopt));
        else if (m_bDone)
            Tap(Key::Escape); // whoever waits for him goes on
        else if (++m_ui32Waited > k_ui32Patience)
            Stop("waits in vain");
        else if (IsReady())
            m_ui8To == k_Nowhere ? GoOn() : Arrive();
    }
    void Feed(Key a_eKey, bool a_bDown) override
    {
        constexpr std::pair<Key, PadButton> k_aButtons[] = {
            {Key::Up, PadButton::Up},       {Key::Down, PadButton::Down},    {Key::Left, PadButton::Left},
            {Key::Right, PadButton::Right}, {Key::Return, PadButton::South}, {Key::Escape, PadButton::East}};
        if (a_bDown)
            m_bByPad = m_Pad && !IsAskedForKey();
        if (!m_bByPad)
            return TirelessPlayer::Feed(a_eKey, a_bDown);
        const PadButton eButton = Page()
                                      ? std::ranges::find(k_aButtons, a_eKey, &std::pair<Key, PadButton>::first)->second
                                      : PadButton::Start;
        a_bDown ? m_Pad->Press(m_ePadButton = eButton) : m_Pad->Release(m_ePadButton);
    }
    bool IsAskedForKey() const
    {
        return m_ui8To == Screen::k_OptionKeyboardConfigOutGamePC && m_ui8Page == m_ui8To &&
               m_ui8Button < CKQ4MenuOptionKeyboardConfigOutGamePC::k_Back && m_bPressed;
    }
    void Stop(const std::string& a_rsFault)
    {
        m_bDone = true;
        m_sFault = a_rsFault + ": from " + Name(m_ui8Page, m_ui8Button) + " to " + std::to_string(Game().GetScreen());
    }
    // Keys are heard.
    static bool IsReady()
    {
        const CKMenuInterfaceBase* pPage = Page();
        return pPage ? HearsKeys(*pPage) : Game().IsInPlay();
    }

    u8 FindDoor(u8 a_ui8Page, u8 a_ui8Button) const
    {
        const auto row = m_Map.find(a_ui8Page);
        if (row != m_Map.end())
            for (const Doors& rDoors : row->second)
                if (a_ui8Button >= rDoors.m_ui8First && a_ui8Button <= rDoors.m_ui8Last)
                    return rDoors.m_ui8To;
        return k_Nowhere;
    }
    u8 Resolve(u8 a_ui8Page, u8 a_ui8To) const
    {
        return a_ui8To == k_Stays    ? a_ui8Page
               : a_ui8To == k_Opener ? m_ui8Opener
               : a_ui8To == k_Menus  ? m_ui8FrontPage
               : a_ui8To == k_Event  ? Game().m_EventWay.IsExplaining() ? u8(k_Play) : u8(Screen::k_PauseVarnith)
                : a_ui8To == k_Pause ? u8(Game().IsInEventMode() ? Screen::k_PauseVarnith : Screen::k_PauseStory)
                                     : a_ui8To;
    }
    // One that hasn't been pressed yet, or one on the way to it. What ends the walk comes last.
    std::optional<u8> ChooseButton(bool a_bLast) const
    {
        std::vector<std::pair<u8, u8>> aWays = {{Game().GetScreen(), 0}}; // to a page, by this button
        for (std::size_t i = 0; i < aWays.size(); ++i)
            for (u8 button = 0; button < k_ui8MostButtons; ++button)
            {
                const u8 ui8Page = aWays[i].first;
                const u8 ui8Door = FindDoor(ui8Page, button);
                const u8 ui8First = i == 0 ? button : aWays[i].second;
                if (ui8Door == k_Nowhere || m_Grey.contains({ui8Page, button}))
                    continue;
                if ((ui8Door == k_Out) == a_bLast && !m_Pressed.contains({ui8Page, button}))
                    return ui8First;
                const u8 ui8To = Resolve(ui8Page, ui8Door);
                if (m_Map.contains(ui8To) && !std::ranges::count(aWays, ui8To, &std::pair<u8, u8>::first))
                    aWays.push_back({ui8To, ui8First});
            }
        return a_bLast ? std::nullopt : ChooseButton(true);
    }

    void GoOn()
    {
        if (Game().GetScreen() != m_ui8Page)
        {
            m_ui8Page = Game().GetScreen();
            m_ui8Button = k_Nowhere;
            ComparePage();
        }
        if (m_ui8Button == k_Nowhere)
        {
            LookForGrey();
            const std::optional<u8> button = ChooseButton(false);
            if (!button)
                return Stop("finds no way");
            m_ui8Button = *button;
        }
        if (m_eHand == Hand::Mouse && !std::exchange(m_bPointed, true))
            return Point();
        const Key eWay = m_eHand != Hand::Mouse && Page() ? FindWayToButton(*Page(), m_ui8Button) : Key::None;
        eWay != Key::None ? Tap(eWay) : Press();
    }
    void LookForGrey()
    {
        for (u8 button = 0; Page() && button < Page()->m_Widgets.size(); ++button)
            if (const CKInterfaceWidgetBase* pWidget = Page()->GetWidget(button))
                pWidget->HasFlag(CKInterfaceWidgetBase::k_Disabled) ? void(m_Grey.insert({m_ui8Page, button}))
                                                                    : void(m_Grey.erase({m_ui8Page, button}));
    }
    // The map has every button of the page, and every page of the level.
    void ComparePage()
    {
        if (Game().IsOnStartLevel() != m_Map.contains(Screen::k_Main_PC)) // on the way back
            return;
        for (u8 page = 0; page < Screen::k_MenuCount; ++page)
            if (Game().GetMenu(page) && !m_Map.contains(page) && !k_Elsewhere.contains(page))
                m_Missing.insert(Name(page, 0));
        for (u8 button = 0; Page() && button < Page()->m_Widgets.size(); ++button)
            if (Page()->GetWidget(button) && FindDoor(m_ui8Page, button) == k_Nowhere)
                m_Missing.insert(Name(m_ui8Page, button));
    }
    // At the first place where the mouse meets nothing but the button.
    void Point()
    {
        const CKInterfaceWidgetBase* pWidget = Page() ? Page()->GetWidget(m_ui8Button) : nullptr;
        const platform::Size size = {Pages().m_pAppConfig->m_i32Width, Pages().m_pAppConfig->m_i32Height};
        for (i32 y = 0; pWidget && y < size.height; ++y)
            for (i32 x = size.width; x-- > 0;)
                if (pWidget->IsAt({(f32(x) + 0.5f) / f32(size.width), 1.0f - (f32(y) + 0.5f) / f32(size.height)}))
                {
                    m_bSeen = true;
                    return MoveMouse(*Pages().m_pAppConfig->m_hWnd, x, y + 1, 3, 3);
                }
    }
    void Press()
    {
        m_Pressed.insert({m_ui8Page, m_ui8Button});
        m_ui32Waited = 0;
        const u8 ui8Door = FindDoor(m_ui8Page, m_ui8Button);
        if (ui8Door == Screen::k_OptionOutGamePC && !k_Options.contains(m_ui8Page))
            m_ui8Opener = m_ui8Page;
        if (Game().IsOnStartLevel())
            m_ui8FrontPage = m_ui8Page;
        m_ui8To = ui8Door == k_Out ? u8(k_Out) : Resolve(m_ui8Page, ui8Door);
        m_bDone = m_ui8To == k_Out;
        if (m_ui8Page == Screen::k_PauseVarnith && m_ui8Button >= k_ui8ByContest)
            return Game().RequestScreen(m_ui8To);
        if (!Page() && m_ui8Button > 0)
            return OpenFromPlay();
        const bool bSeen = Page() && Page()->m_Focus.m_aui8Focus[0] == m_ui8Button;
        const bool bSelector = bSeen && IsA<CKInterfaceButtonDouble>(Page()->GetWidget(m_ui8Button));
        if (m_eHand == Hand::Mouse && Page())
            ClickMouse(std::exchange(m_bSeen, false) || Page()->m_Widgets.empty() ? platform::MouseButton::Left
                                                                                  : platform::MouseButton::Right);
        else
            Tap(bSelector ? Key::Right : bSeen ? Key::Return : Key::Escape);
        m_bPressed = true;
        if (IsAskedForKey())
            m_NextKey = Key::Escape; // no other one
    }
    // What a level does.
    void OpenFromPlay() const
    {
        if (m_ui8To == Screen::k_Series)
            Game().m_EventWay.OpenList();
        else
            Game().OpenInPause(m_ui8To);
    }
    void Arrive()
    {
        constexpr u32 k_ui32UntilItActs = 5;
        if (m_ui32Waited < k_ui32UntilItActs)
            return;
        if (Game().GetScreen() == m_ui8To)
        {
            m_ui8To = m_ui8Button = k_Nowhere;
            m_bPressed = m_bPointed = false;
            m_ui32Waited = 0;
        }
    }

public:
    std::set<std::string> m_Missing; // from the map

private:
    const Hand m_eHand;
    Map m_Map;
    std::set<std::pair<u8, u8>> m_Pressed; // page and button
    std::set<std::pair<u8, u8>> m_Grey;    // when they were seen last
    u8 m_ui8Page = k_Nowhere;
    u8 m_ui8Button = k_Nowhere;
    u8 m_ui8To = k_Nowhere;
    u8 m_ui8Opener = k_Nowhere;
    u8 m_ui8FrontPage = k_Nowhere;
    u32 m_ui32Waited = 0;
    std::optional<Key> m_NextKey;
    std::optional<VirtualPad> m_Pad;
    PadButton m_ePadButton = PadButton::South;
    bool m_bByPad = false;
    bool m_bPointed = false; // the mouse has looked for the button
    bool m_bSeen = false;    // and is there
    bool m_bPressed = false;
};

class MenuWalk : public testing::Test
{
protected:
    MenuWalk()
    {
        constexpr std::pair<i32, const char*> k_aLevels[] = {
            {0, "menus"}, {k_i32Valleys, "valleys"}, {k_i32Arena, "event "}, {6, "green"}, {10, "hill"}};
        {
            World world(m_Data.m_Path);
            const video::FilmDraft film = {.m_i32Width = 32, .m_i32Height = 18, .m_ui32FrameCount = 50};
            world.m_GameManager.m_pIntroVideo = world.AddFilm("FILMS\\MISSING.MKV", film);
            world.m_GameManager.m_pSecondVideo = world.AddPlayer(*world.m_GameManager.m_pIntroVideo);
            for (const auto& [i32Number, szName] : k_aLevels)
            {
                SampleLevel& rLevel = world.AddLevel(i32Number, szName);
                const u32 ui32Starts = i32Number == k_i32Arena ? CKQ4GameManager::k_ui32EventCount : 1;
                for (u32 i = 0; i < ui32Starts; ++i)
                    world.AddStart(rLevel, 0, (szName + std::to_string(i)).c_str(), i + 1);
            }
            SampleLevel& rArena = world.GetLevel(k_i32Arena);
            rArena.m_pGameManager->m_pHeroGroup = &HeroTeam(rArena, true).m_rGroup;
            for (const auto& [i32Number, szName] : k_aLevels)
                (i32Number == 0 ? AddScreensOfMenus : AddScreensOfPlay)(world, world.GetLevel(i32Number));
            world.m_GameManager.m_pStartLevel = world.GetLevel(0).m_pEntry;
            EXPECT_TRUE(world.Write()); // without films
        }
        m_Engine.emplace(CKFullClassId(0), platform::Size{160, 120});
        StartWrittenWorld(m_Data.m_Path);
    }

    // So that every button can be pressed.
    static void GrantEverything()
    {
        for (CKPlayerBase* pBase : {static_cast<CKPlayerBase*>(Game().GetCurrentPlayer()), Game().GetCopyPlayer()})
        {
            auto& rPlayer = static_cast<CKQ4Player&>(*pBase);
            rPlayer.m_ui32Money = 5000;
            rPlayer.m_ui16MovesOffered = rPlayer.m_ui16EventsUnlocked = rPlayer.m_ui16SeriesEventsOpen =
                rPlayer.m_ui16CharactersUnlocked = 0xFFFF;
        }
    }
    void Step()
    {
        Pages().m_pManager2d->m_pMessageBox = &m_Box; // a level brings its own
        GrantEverything();
        m_Engine->StepFrame(1.0 / 8.0);
    }
    void Wait(f32 a_fSeconds)
    {
        for (f32 time = 0.0f; time < a_fSeconds; time += 0.125f)
            Step();
    }
    void ComeTo(i32 a_i32Level)
    {
        Game().RequestLevel(a_i32Level);
        for (u32 i = 0; i < 100 && Game().GetCurrentLevelNumber() != a_i32Level; ++i)
            Step();
        ASSERT_EQ(Game().GetCurrentLevelNumber(), a_i32Level);
    }
    void Tap(Key a_eKey)
    {
        PressKey(a_eKey);
        Step();
        ReleaseKey(a_eKey);
        Wait(0.5f);
    }
    void WalkOver(const Map& a_rMap, Hand a_eHand)
    {
        Walker walker(a_rMap, a_eHand);
        for (u32 i = 0; i < 9000 && !walker.m_bDone; ++i)
        {
            walker.Join();
            Step();
        }
        walker.Leave();
        EXPECT_EQ(walker.m_sFault, "");
        EXPECT_EQ(walker.GetUnpressed(), std::vector<std::string>());
        EXPECT_EQ(walker.m_Missing, std::set<std::string>());
    }

    static constexpr i32 k_i32Valleys = 1, k_i32Arena = 2;
    const TempFolder m_Data{"MenuWalkTest"};
    FriendBox m_Box;
    std::optional<EngineBox> m_Engine;
};
class MenuWalkWith : public MenuWalk, public testing::WithParamInterface<Hand>
{
};
} // namespace

INSTANTIATE_TEST_SUITE_P(Alone, MenuWalkWith, testing::Values(Hand::Keys, Hand::Pad, Hand::Mouse),
                         [](const auto& a_rInfo) {
                             return a_rInfo.param == Hand::Keys ? "Keys" : a_rInfo.param == Hand::Pad ? "Pad" : "Mouse";
                         });

TEST_P(MenuWalkWith, EveryButtonFromTheTitleLeadsWhereItShould)
{
    WalkOver(k_FromTitle, GetParam());
}

TEST_P(MenuWalkWith, EveryButtonFromThePauseOfAStoryLeadsWhereItShould)
{
    Game().SetFlag(CKQ4GameManager::k_StoryGame, true);
    ComeTo(k_i32Valleys);
    WalkOver(k_FromStory, GetParam());
}

TEST_P(MenuWalkWith, EveryButtonFromThePauseOfAnEventLeadsWhereItShould)
{
    Game().SetFlag(CKQ4GameManager::k_EventGame, true);
    Game().m_EventWay.Choose(0);
    Game().m_pGameStructure->SetCurrentSpawnPoint(Game().m_Contests.m_apEventRefsA[0]);
    ComeTo(k_i32Arena);
    Wait(1.0f); // it explains itself first
    WalkOver(k_FromEvent, GetParam());
}

// His friend has chosen, or only wants to. Keys do what the pad did, and the first player leads out.
TEST_F(MenuWalk, APadThatIsGoneKeepsNobodyOnThePageOfTheHeroes)
{
    m_Box.m_bFriendComes = true;
    Wait(0.5f);
    Game().RequestPhase(CKCommonGameManager::k_FrontEnd);
    Wait(0.5f);
    const VirtualPad first;
    for (const bool bLeaves : {true, false})
    {
        std::optional<VirtualPad> second(std::in_place);
        Game().RequestScreen(Screen::k_VarnithChar);
        Wait(1.0f);
        Tap(Key::Return);
        Wait(0.5f);
        second->Tap(PadButton::Right);
        Wait(0.5f);
        EXPECT_EQ(Game().GetPlayerCount(), 2u);
        EXPECT_EQ(Game().GetMenu(Screen::k_VarnithChar)->m_Focus.m_aui8Focus[1], 2);
        second.reset();
        Wait(0.5f);
        ASSERT_EQ(Game().GetScreen(), Screen::k_VarnithChar);
        Tap(bLeaves ? Key::Escape : Key::RightShift);
        Wait(1.0f);
        EXPECT_EQ(Game().GetScreen(), bLeaves ? Screen::k_Main_PC : Screen::k_VarnithMode);
        EXPECT_EQ(Game().GetPlayerCount(), bLeaves ? 1u : 2u);
    }
}
