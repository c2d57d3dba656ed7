// The sports events of the sample world, from the main menu into the arena and out again.

#include "authoring/World.h"
#include "engine/CKGameLoop.h"
#include "engine/app/CKAppConfig.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "input/CKInput.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "sample/levels/valleys/Valleys.h"
#include "tests/sample/SharedWorld.h"
#include "tests/support/EngineBox.h"
#include "tests/support/Hands.h"
#include "tests/support/SaveSlots.h"
#include "tests/support/WrittenWorld.h"

#include <gtest/gtest.h>

#include <optional>

using platform::Key;

namespace
{
class EventsTest : public testing::Test
{
protected:
    void Start(const CKUniqueId& a_rGameState)
    {
        ASSERT_NO_FATAL_FAILURE(LinkSampleWorld(m_Data.m_Path));
        m_Engine.emplace(CKFullClassId(0));
        Pages().m_pAppConfig->m_GameStateId = a_rGameState;
        StartWrittenWorld(m_Data.m_Path);
        AgreeToAll();
    }

    static CKQ4GameManager& Game() { return *CKQ4GameManager::Get(); }
    static void AgreeToAll()
    {
        static AgreeingBox s_Box;
        Pages().m_pManager2d->m_pMessageBox = &s_Box;
    }
    void Step()
    {
        Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene;
        m_Engine->StepFrame(k_fStep);
    }
    void Wait(f32 a_fSeconds)
    {
        for (f32 time = 0.0f; time < a_fSeconds; time += k_fStep)
            Step();
    }
    template <class Condition>
    bool ComesTo(Condition a_HasCome)
    {
        for (f32 time = 0.0f; time < 10.0f && !a_HasCome(); time += k_fStep)
            Step();
        return a_HasCome();
    }
    // Presses the keys as soon as the page hears them.
    void On(u8 a_ui8Screen, std::initializer_list<Key> a_aeKeys)
    {
        ASSERT_TRUE(ComesTo([=] { return Game().GetScreen() == a_ui8Screen; }))
            << "page " << u32(Game().GetScreen()) << " instead of " << u32(a_ui8Screen);
        Wait(1.0f);
        for (const Key eKey : a_aeKeys)
        {
            TapKey(eKey);
            Wait(0.4f);
        }
    }
    void ComeToArena()
    {
        ASSERT_TRUE(ComesTo([] { return Game().IsInEventMode(); }));
        AgreeToAll();
        On(Screen::k_Explanation, {Key::Return});
        ASSERT_TRUE(ComesTo([] { return Game().IsInPlay(); }));
        Wait(0.5f);
    }

    static constexpr f32 k_fStep = 1.0f / 16.0f;
    const TempFolder m_Data{"EventsTest"};
    std::optional<EngineBox> m_Engine;
};
} // namespace

TEST_F(EventsTest, FriendsComeFromTheMenusIntoTheArenaAndBack)
{
    ASSERT_NO_FATAL_FAILURE(Start({}));
    ASSERT_NO_FATAL_FAILURE(On(Screen::k_Language, {Key::Return}));
    ASSERT_NO_FATAL_FAILURE(On(Screen::k_PressStart, {Key::Return}));
    ASSERT_NO_FATAL_FAILURE(On(Screen::k_Main_PC, {Key::Down, Key::Down, Key::Return}));
    ASSERT_NO_FATAL_FAILURE(On(Screen::k_VarnithChar, {Key::Return, Key::Numpad2, Key::Numpad4, Key::Numpad0}));
    ASSERT_NO_FATAL_FAILURE(On(Screen::k_VarnithMode, {Key::Up, Key::Right, Key::Down, Key::Return}));
    ASSERT_NO_FATAL_FAILURE(On(Screen::k_VarnithTest, {Key::Escape}));
    ASSERT_NO_FATAL_FAILURE(On(Screen::k_VarnithMode, {Key::Return})); // keeps what was chosen
    ASSERT_NO_FATAL_FAILURE(On(Screen::k_VarnithTest, {Key::Down, Key::Return}));
    ASSERT_NO_FATAL_FAILURE(ComeToArena());
    EXPECT_EQ(Game().m_EventWay.GetEvent(), 3);
    EXPECT_EQ(Game().GetDifficulty(), 1);
    const auto apHeroes = Game().GetHeroGroup()->GetControlledHeroes();
    ASSERT_EQ(apHeroes.size(), 2u);
    EXPECT_EQ(apHeroes[0]->GetHeroIndex(), 0);
    EXPECT_EQ(apHeroes[1]->GetHeroIndex(), 4);
    const CKVector3 vBefore = apHeroes[1]->GetPosition();
    PressKey(Key::Up);
    Wait(1.0f);
    ReleaseKey(Key::Up);
    EXPECT_GT(DistanceVector3(vBefore, apHeroes[1]->GetPosition()), 1.0f);

    TapKey(Key::Escape);
    ASSERT_NO_FATAL_FAILURE(On(Screen::k_PauseVarnith, {Key::Up, Key::Return}));
    ASSERT_NO_FATAL_FAILURE(On(Screen::k_VarnithTest, {}));
    EXPECT_TRUE(Game().IsOnStartLevel());
}

// The valleys open the list; whoever leaves the event gets back to the lakeside.
TEST_F(EventsTest, TheStoryLeadsToAnEventAndGoesOnAfterwards)
{
    constexpr CKUniqueId k_Festival = {1, 16, 3, 0}; // after the bell
    ASSERT_NO_FATAL_FAILURE(Start(k_Festival));
    Wait(0.5f);
    CKHeroAccess& rJoss = *Game().GetHeroGroup()->GetLeader();
    rJoss.PlaceAt(Land(GetLieOfValleys).Drop(GetTrialsPlate()).m_vPoint, rJoss.GetDirection());
    ASSERT_NO_FATAL_FAILURE(On(Screen::k_Series, {Key::Return}));
    ASSERT_NO_FATAL_FAILURE(On(Screen::k_Character, {Key::Right, Key::Return}));
    ASSERT_NO_FATAL_FAILURE(ComeToArena());
    EXPECT_EQ(Game().GetHeroGroup()->GetControlledHeroCount(), 1u);
    EXPECT_EQ(Game().GetHeroGroup()->GetLeader()->GetHeroIndex(), 11);
    EXPECT_TRUE(Game().m_EventWay.IsPlaying());

    TapKey(Key::Escape); // another one: it begins anew
    ASSERT_NO_FATAL_FAILURE(On(Screen::k_PauseVarnith, {Key::Up, Key::Up, Key::Return}));
    ASSERT_NO_FATAL_FAILURE(On(Screen::k_Series, {Key::Return}));
    ASSERT_NO_FATAL_FAILURE(On(Screen::k_Character, {Key::Return}));
    ASSERT_NO_FATAL_FAILURE(ComeToArena());
    EXPECT_EQ(Game().GetHeroGroup()->GetLeader()->GetHeroIndex(), 0);

    TapKey(Key::Escape);
    ASSERT_NO_FATAL_FAILURE(On(Screen::k_PauseVarnith, {Key::Up, Key::Up, Key::Return}));
    ASSERT_NO_FATAL_FAILURE(On(Screen::k_Series, {Key::Escape}));
    EXPECT_TRUE(ComesTo([] { return Game().IsInPlay() && !Game().IsInEventMode(); }));
    EXPECT_EQ(Game().GetCurrentLevelNumber(), 1);
}
