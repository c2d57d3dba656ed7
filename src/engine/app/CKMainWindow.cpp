#include "engine/app/CKMainWindow.h"

#include "audio/CKSoundManager.h"
#include "core/CKThread.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameManagerBase.h"
#include "engine/app/CKAppConfig.h"
#include "input/CKInput.h"
#include "platform/Desktop.h"
#include "platform/TimeSource.h"
#include "render/CKGraphic.h"
#include "render/CViewManager.h"

#include <cstdlib>
#include <optional>

namespace
{

// The window is older than the engine and outlives its end, so any object may be missing.
class WindowProc : public platform::WindowEvents
{
public:
    explicit WindowProc(CKAppConfig& a_rConfig) : m_rConfig(a_rConfig) {}

    void OnSize(platform::Size a_Client) override
    {
        if (!Pages().m_pGameLoop)
            return;
        const bool bMinimised = a_Client.width == 0 || a_Client.height == 0;
        if (!bMinimised)
        {
            m_rConfig.m_i32Width = a_Client.width;
            m_rConfig.m_i32Height = a_Client.height;
            if (Pages().m_pGraphic)
                Pages().m_pGraphic->RecreateRasters();
        }
        // Another size alone doesn't bring the player back.
        if (bMinimised || m_bMinimised)
            OnAppActivation(!bMinimised);
        m_bMinimised = bMinimised;
    }

    void OnAppActivation(bool a_bActive) override
    {
        m_rConfig.m_hWnd->ClipCursor(a_bActive && m_rConfig.m_bFullScreen);
        m_bActive = a_bActive;
        if (Pages().m_pGameLoop)
            Pages().m_pGameLoop->SetActive(a_bActive);
        if (Pages().m_pInput)
            Pages().m_pInput->OnWindowActivate(a_bActive);
        if (Pages().m_pViewManager)
            SwitchGamma(*Pages().m_pViewManager);
    }

    void OnCloseRequest() override
    {
        if (Pages().m_pGameManager)
            Pages().m_pGameManager->RequestQuit();
    }

    void OnKey(platform::Key a_eKey, bool a_bDown) override
    {
        if (Pages().m_pInput)
            Pages().m_pInput->FeedKeyMessage(a_eKey, a_bDown);
    }

    bool m_bActive = false;

private:
    // The game's own gamma holds while the player is in the game.
    void SwitchGamma(CViewManager& a_rViewManager)
    {
        const bool bHasGamma = a_rViewManager.m_bDisplayGamma || a_rViewManager.m_bDeviceGamma;
        if (m_bActive && m_SavedGamma && bHasGamma)
        {
            a_rViewManager.SetGamma(*m_SavedGamma);
            m_SavedGamma.reset();
        }
        else if (!m_bActive && !m_SavedGamma)
        {
            m_SavedGamma = a_rViewManager.m_fGamma;
            if (bHasGamma)
                a_rViewManager.SetGamma(1.0f);
        }
    }

    CKAppConfig& m_rConfig;
    std::optional<f32> m_SavedGamma;
    bool m_bMinimised = false;
};

struct MainWindow
{
    std::unique_ptr<platform::Window> m_pWindow;
    WindowProc m_Proc;
};
std::optional<MainWindow> s_MainWindow;

// Ending takes frames, so whoever asks for that has not to wait for the player.
bool ShallSleep()
{
    const bool bEnding = Pages().m_pGameLoop && Pages().m_pGameLoop->IsQuitRequested();
    return s_MainWindow && !s_MainWindow->m_Proc.m_bActive && !bEnding;
}

// Where the game was running, whoever speaks waits with it. The music of a menu goes on.
void SetSoundAsleep(bool a_bAsleep)
{
    if (!Pages().m_pSoundManager)
        return;
    CKAudioDevice& rDevice = Pages().m_pSoundManager->m_AudioDevice;
    rDevice.m_Output.SetAsleep(a_bAsleep && rDevice.GetMasterVolume() <= 0.0f);
}

} // namespace

bool CreateMainWindow(CKAppConfig& a_rConfig, platform::Desktop& a_rDesktop)
{
    auto pWindow = a_rDesktop.OpenWindow(
        {a_rConfig.m_szWindowTitle, {a_rConfig.m_i32Width, a_rConfig.m_i32Height}, a_rConfig.m_bFullScreen});
    if (!pWindow)
    {
        a_rDesktop.ShowMessageBox("Error", "Une Erreur c'est produite lors de la creation de la fenètre WIN32",
                                  platform::BoxIcon::None);
        return false;
    }
    a_rConfig.m_hWnd = pWindow.get();
    s_MainWindow.emplace(MainWindow{std::move(pWindow), WindowProc(a_rConfig)});
    return true;
}

void DestroyMainWindow(CKAppConfig& a_rConfig)
{
    s_MainWindow.reset();
    a_rConfig.m_hWnd = nullptr;
}

void TakeWindowEvents()
{
    while (s_MainWindow && s_MainWindow->m_pWindow->TakeEvent(s_MainWindow->m_Proc))
        continue;
}

void ServeWindowEvents()
{
    TakeWindowEvents();
    if (!ShallSleep())
        return;
    SetSoundAsleep(true);
    while (ShallSleep())
    {
        s_MainWindow->m_pWindow->WaitForEvent();
        TakeWindowEvents();
    }
    SetSoundAsleep(false);
}

void PumpMessages(bool a_bServeEvents)
{
    if (!IsMainThread())
        return;
    if (a_bServeEvents)
        ServeWindowEvents();
    SleepMs(AreThreadsRunning() ? 1 : 0);
}

void KeepWindowAlive()
{
    constexpr i64 k_i64Interval = 40'000'000; // nanoseconds
    static i64 s_i64Last = 0;
    if (!IsMainThread())
        return;
    const i64 i64Now = platform::GetTimeSource().GetNanoseconds();
    if (std::abs(i64Now - s_i64Last) < k_i64Interval)
        return;
    s_i64Last = i64Now;
    platform::CollectEvents();
}
