// The loading screen. The worker has the graphics device while it runs: the main thread prepares resources, but draws
// nothing.

#include "core/CKClock.h"
#include "core/CKYellowPages.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/Device.h"
#include "render/CVideoManager.h"
#include "render/CViewManager.h"

namespace
{
constexpr CKColour k_Black = {0, 0, 0, 255};
constexpr u32 k_ui32PictureMs = 10;
} // namespace

void CViewManager::StartLoadingThread(i32 a_i32Mode)
{
    if (m_bLoadingRun)
        return;
    m_bLoadingRun = true;
    m_i32LoadingMode = a_i32Mode;
    m_LoadingJob.run = [this] { RunLoadingScreen(); };
    gfx::GiveContext();
    if (!StartThread(m_LoadingJob))
    {
        m_bLoadingRun = false;
        gfx::TakeContext();
    }
    PumpMessages(true);
}

void CViewManager::StopLoadingThread()
{
    if (!m_bLoadingRun)
        return;
    m_bLoadingRun = false;
    m_LoadingJob.Wait();
    gfx::TakeContext();
    PumpMessages(true);
}

void CViewManager::RunLoadingScreen()
{
    gfx::TakeContext();
    CKClock clock; // the main thread's stands while it loads
    clock.Start();
    CVideoManager& rVideos = *Pages().m_pVideoManager;
    while (m_bLoadingRun)
    {
        SleepMs(k_ui32PictureMs);
        clock.Tick();
        if (m_i32LoadingMode == k_BlackPicture || m_i32LoadingMode == k_LastPicture)
        {
            m_pMainCamera->Clear(k_Black, m_i32LoadingMode == k_BlackPicture, true);
            if (m_pMainCamera->Begin())
            {
                rVideos.UpdateLoadingVideo(clock.GetTimer());
                m_pMainCamera->End();
            }
        }
        m_pMainCamera->Show();
    }
    rVideos.StopLoadingVideo();
    ClearAndShow(k_Black);
    gfx::GiveContext();
}
