#include "engine/app/Program.h"

#include "authoring/CKWorldWriter.h"
#include "core/CKClass.h"
#include "core/CKFileManager.h"
#include "engine/CKEngine.h"
#include "engine/app/CKAppConfig.h"
#include "platform/Desktop.h"
#include "render/CKGraphic.h"
#include "render/CViewManager.h"
#include "tests/support/EngineBox.h"

#include <gtest/gtest.h>

#include <deque>

namespace
{

using Event = std::function<void(platform::WindowEvents&)>; // empty: nothing more is pending for now

Event Activate(bool a_bActive)
{
    return [=](platform::WindowEvents& a_rSink) { a_rSink.OnAppActivation(a_bActive); };
}

Event Resize(i32 a_i32Width, i32 a_i32Height)
{
    return [=](platform::WindowEvents& a_rSink) { a_rSink.OnSize({a_i32Width, a_i32Height}); };
}

std::vector<std::string> s_aNotes; // what window and game were asked to do

// The real window, but its events come from a list; once that is empty it is closed.
class ScriptedWindow : public platform::Window
{
public:
    explicit ScriptedWindow(std::deque<Event> a_Events) : m_Events(std::move(a_Events)) {}

    bool TakeEvent(platform::WindowEvents& a_rSink) override
    {
        if (m_Events.empty())
        {
            if (!std::exchange(m_bClosed, true))
                a_rSink.OnCloseRequest();
            return false;
        }
        const Event event = std::move(m_Events.front());
        m_Events.pop_front();
        if (event)
            event(a_rSink);
        return bool(event);
    }

    void WaitForEvent() override { s_aNotes.push_back("wait"); }
    void ClipCursor(bool a_bClip) override { s_aNotes.push_back(a_bClip ? "clip" : "free"); }
    platform::Size GetClientSize() const override { return m_pWindow->GetClientSize(); }
    SDL_Window* GetHandle() override { return m_pWindow->GetHandle(); }

private:
    std::unique_ptr<platform::Window> m_pWindow = platform::OpenWindow({"test", {320, 240}, false});
    std::deque<Event> m_Events;
    bool m_bClosed = false;
};

class RecordingDesktop : public platform::Desktop
{
public:
    std::optional<platform::Size> GetPrimaryDisplay() override { return m_Display; }
    bool HasSoundOutput() override { return m_bSound; }
    bool ClaimSingleInstance(const std::string& a_sKey) override { return m_bSingle; }
    std::unique_ptr<platform::Window> OpenWindow(const platform::WindowSpec& a_rSpec) override
    {
        m_Spec = a_rSpec;
        return m_bWindow ? std::make_unique<ScriptedWindow>(m_Events) : nullptr;
    }
    void ShowMessageBox(const std::string& a_sTitle, const std::string& a_sText, platform::BoxIcon a_eIcon) override
    {
        m_sBox = a_sTitle + "|" + a_sText.substr(0, a_sText.find('\n'));
    }

    std::optional<platform::Size> m_Display;
    bool m_bSound = true;
    bool m_bSingle = true;
    bool m_bWindow = true;
    std::deque<Event> m_Events;

    platform::WindowSpec m_Spec;
    std::string m_sBox;
};

struct BrokenGraphic : CKClass<BrokenGraphic, CKGraphic, 0, 2>
{
    i32 Init(CKAppConfig& a_rConfig) override { return 0x10002; }
};

struct GameWithoutLevels : CKClass<GameWithoutLevels, EmptyGame, 12, 2039>
{
    void StartGame() override { EXPECT_TRUE(IsEngineStarted()); }
    void Update(const CKTimer& a_rTimer) override { s_aNotes.push_back("frame"); }
};
const CKClassDescriptor<GameWithoutLevels> s_Game;

class Program : public testing::Test
{
protected:
    void SetUp() override
    {
        s_aNotes.clear();
        ASSERT_TRUE(CKWorldWriter(m_Data.m_Path).WriteGame(GameWithoutLevels::k_FullClassId, {}));
    }

    i32 Start(RecordingDesktop& a_rDesktop)
    {
        return RunProgram("-Path \"" + m_Data.m_Path.string() + '"', a_rDesktop);
    }

    const TempFolder m_Data{"ProgramTest"};
    const TestTime m_Time;
};

} // namespace

TEST_F(Program, StartThatFailsSaysWhy)
{
    struct Case
    {
        std::function<void(RecordingDesktop&)> m_Break;
        const char* m_szBox;
        i32 m_i32Status;
        const char* m_szComplaint = ""; // more of it, on standard error
    };
    constexpr const char* k_szNoData = "Corvund Varnith Trials|The game's data are missing or damaged.";
    const std::filesystem::path gameFile = m_Data.m_Path / "GAME.KWN";
    setenv("LC_ALL", "de_DE.UTF-8", 1);
    for (const Case& rCase :
         {
             Case{[](RecordingDesktop& a_r) { a_r.m_bSound = false; }, "Sound card required :|No sound card decteted.",
                  1},
             Case{[](RecordingDesktop& a_r) { a_r.m_bSingle = false; },
                  "Corvund Varnith Trials|Corvund Varnith Trials is already running.", 0},
             Case{[](RecordingDesktop& a_r) { a_r.m_bWindow = false; },
                  "Error|Une Erreur c'est produite lors de la creation de la fenètre WIN32", 1},
             Case{[](RecordingDesktop&)
                  { Pages().m_pClassRegistry->Replace(CKClassDescriptor<BrokenGraphic>::GetEntry()); },
                  "Initialisierung fehlgeschlagen.|Initialisierung von OpenGL fehlgeschlagen.", 1},
             Case{[](RecordingDesktop&)
                  { Pages().m_pClassRegistry->Replace(CKClassDescriptor<CKGraphic>::GetEntry()); },
                  "", 0},
             Case{[&](RecordingDesktop&) { CKWorldWriter(m_Data.m_Path).WriteGame(CLocManager::k_FullClassId, {}); },
                  k_szNoData, 1, "a game manager that doesn't exist"},
             Case{[&](RecordingDesktop&) { std::filesystem::resize_file(gameFile, 3); }, k_szNoData, 1,
                  "GAME.KWN is damaged"},
             Case{[&](RecordingDesktop&) { std::filesystem::remove(gameFile); }, k_szNoData, 1,
                  "GAME.KWN can't be read"},
         })
    {
        RecordingDesktop desktop;
        rCase.m_Break(desktop);
        testing::internal::CaptureStderr();
        EXPECT_EQ(Start(desktop), rCase.m_i32Status) << rCase.m_szBox << rCase.m_szComplaint;
        EXPECT_PRED_FORMAT2(testing::IsSubstring, rCase.m_szComplaint, testing::internal::GetCapturedStderr());
        EXPECT_EQ(desktop.m_sBox, rCase.m_szBox);
        EXPECT_EQ(GetGameLoop(), nullptr);
    }
    unsetenv("LC_ALL");
}

TEST_F(Program, FramesRunWhileThePlayerIsThere)
{
    RecordingDesktop desktop;
    desktop.m_Display = {640, 480};
    const Event pause;
    desktop.m_Events = {
        pause,           Activate(true),   pause, Resize(500, 400), pause, Resize(0, 0), pause, Resize(600, 400), pause,
        Activate(false), Resize(700, 400), pause};
    EXPECT_EQ(Start(desktop), 0);
    EXPECT_EQ(s_aNotes, (std::vector<std::string>{"wait", "clip", "frame", "frame", "free", "wait", "clip", "frame",
                                                  "free", "wait"}));
    EXPECT_EQ(desktop.m_Spec.m_Size, (platform::Size{640, 480}));
    EXPECT_TRUE(desktop.m_Spec.m_bFullScreen);
    EXPECT_EQ(GetAppConfig().m_i32Width, 700);
}

TEST_F(Program, GammaIsNeutralWhileThePlayerIsAway)
{
    const auto expectGamma = [](f32 a_fGamma) -> Event
    { return [=](platform::WindowEvents&) { EXPECT_EQ(Pages().m_pViewManager->m_fGamma, a_fGamma); }; };
    RecordingDesktop desktop;
    desktop.m_Events = {[](platform::WindowEvents&) { Pages().m_pViewManager->SetGamma(1.25f); },
                        Activate(true),
                        expectGamma(1.25f),
                        Activate(false),
                        Resize(0, 0),
                        expectGamma(1.0f),
                        Resize(320, 240),
                        Activate(true),
                        expectGamma(1.25f)};
    EXPECT_EQ(Start(desktop), 0);
}

TEST(CommandLine, SwitchesAndTheirValues)
{
    struct Case
    {
        const char* m_szLine;
        const char* m_szRoot; // null: the program's folder
        CKColour m_BackColor;
        CKUniqueId m_GameState;
    };
    const CKColour black = {0, 0, 0, 255};
    for (const Case& rCase : {
             Case{"", nullptr, black, {}},
             Case{"-Path \"/my games/data\"", "/my games/data/", black, {}},
             Case{"-Path \"/data/", "/data/", black, {}},
             Case{"-Path /data", nullptr, black, {}},
             Case{"-Path", nullptr, black, {}},
             Case{"-BackColor \"0x00FF8040\" -FullScreen", nullptr, {0x40, 0x80, 0xFF, 0}, {}},
             Case{"-BackColor 0x00FF8040", nullptr, black, {}},
             Case{"-GameState \"0x1, 0x2, 0x3, 0xffffffff\" -Path \"d\"", "d/", black, {1, 2, 3, 0xFFFFFFFF}},
             Case{"-GameState \"0x1, 0x2, 0x3\"", nullptr, black, {}},
         })
    {
        ParseCommandLine(rCase.m_szLine);
        const CKFileManager& rFiles = *Pages().m_pFileManager;
        EXPECT_EQ(rFiles.GetDataRoot(), rCase.m_szRoot ? rCase.m_szRoot : rFiles.GetExeFolder()) << rCase.m_szLine;
        EXPECT_EQ(GetAppConfig().m_BackColor, rCase.m_BackColor) << rCase.m_szLine;
        EXPECT_EQ(GetAppConfig().m_GameStateId, rCase.m_GameState) << rCase.m_szLine;
    }
}
