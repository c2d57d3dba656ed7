// The loading screen. The worker has the graphics device while it runs: the main thread prepares resources, but draws
// nothing.

#include "core/CKClock.h"
#include "core/CKYellowPages.h"
#include "engine/app/CKMainWindow.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/Device.h"
#include "render/CVideoManager.h"
#include "render/CViewManager.h"

namespace
{
constexpr CKColour k_Black = {0, 0, 0, 255};
} // namespace

void CViewManager::StartLoadingThread(LoadingMode a_eMode)
{
    if (m_bLoadingRun)
        return;
    m_bLoadingRun = true;
    m_eLoadingMode = a_eMode;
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
    // The main thread goes on using its own camera and clock.
    gfx::Camera camera;
    CKClock clock;
    clock.Start();
    CVideoManager* pVideos = Pages().m_pVideoManager; // a game without films has none
    while (m_bLoadingRun)
    {
        clock.Tick(); // leaves time between the pictures
        camera.SetRasters(m_pMainCamera->GetColour(), m_pMainCamera->GetDepth());
        camera.Clear(k_Black, m_eLoadingMode == k_BlackPicture, true);
        if (camera.Begin())
        {
            if (pVideos)
                pVideos->UpdateLoadingVideo(clock.GetTimer());
            camera.End();
        }
        camera.Show();
    }
    if (pVideos)
        pVideos->StopLoadingVideo();
    ClearAndShow(k_Black);
    gfx::GiveContext();
}
