// Long runs of the real engine in a small window; run.sh starts them. Fails when memory grows.
//
//     soak DATA play SECONDS    leaves the sample world to itself
//     soak DATA change COUNT    changes to the menus and back so often, while sectors are being read and pads come and
//     go

#include "core/CKClock.h"
#include "core/CKCore.h"
#include "core/CKYellowPages.h"
#include "engine/CKEngine.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKLevel.h"
#include "engine/app/CKAppConfig.h"
#include "engine/app/CKMainWindow.h"
#include "platform/Desktop.h"
#include "tests/support/Hands.h"
#include "tools/soak/Gauges.h"

#include <algorithm>
#include <cstdio>
#include <random>
#include <utility>

namespace
{
constexpr platform::Size k_WindowSize = {256, 144};
constexpr i32 k_i32Level = 1;
constexpr i32 k_i32MenuLevel = 0;
constexpr i32 k_i32StartSector = 1;

class Soak
{
public:
    // False: the game has ended before the run, or its memory has grown.
    bool Play(f32 a_fSeconds);
    bool ChangeLevels(u32 a_ui32Count);

private:
    void RunFrame();
    void Meddle();
    bool Finish();
    u32 Draw(std::size_t a_Count) { return u32(m_Random() % a_Count); }
    i32 DrawSector() { return i32(Draw(Pages().m_pLevel->m_apSectors.size())); }

    MemoryGauge m_Memory;
    FrameGauge m_Frames;
    std::minstd_rand m_Random;
    std::array<std::optional<VirtualPad>, 3> m_aPads; // one more than there are players
    i32 m_i32Sector = 0;                              // the streamed one that is in the scene
    bool m_bEnded = false;
};

bool Soak::Play(f32 a_fSeconds)
{
    while (!m_bEnded && Pages().m_pClock->GetTimer().m_afTime[CKTimer::k_GameTime] < a_fSeconds)
    {
        const i32 i32Before = m_i32Sector;
        RunFrame();
        if (i32Before == k_i32StartSector && m_i32Sector != i32Before)
            m_Memory.Read();
    }
    return Finish();
}

bool Soak::ChangeLevels(u32 a_ui32Count)
{
    constexpr u32 k_ui32MostFrames = 12;
    constexpr u32 k_ui32ChangesPerReading = 5;
    for (u32 change = 1; change <= a_ui32Count && !m_bEnded; ++change)
    {
        for (u32 frames = Draw(k_ui32MostFrames); frames > 0; --frames)
        {
            Meddle();
            RunFrame();
        }
        const bool bRead = change % k_ui32ChangesPerReading == 0;
        if (bRead)
            std::ranges::for_each(m_aPads, &std::optional<VirtualPad>::reset);
        if (!bRead && Draw(3) == 0)
            Pages().m_pGameManager->RequestLevel(k_i32MenuLevel);
        else
            Pages().m_pGameManager->RequestLevel(k_i32Level, bRead ? k_i32StartSector : DrawSector());
        RunFrame();
        if (bRead)
            m_Memory.Read();
    }
    return Finish();
}

void Soak::RunFrame()
{
    if (m_bEnded)
        return;
    ServeWindowEvents();
    const bool bChangesLevel = Pages().m_pGameManager->m_i32NumNextLevel != CKGameManagerBase::k_i32NoLevel;
    m_Frames.BeginFrame();
    m_bEnded = !TickEngine();

    const CKLevel& rLevel = *Pages().m_pLevel;
    const i32 i32Current = rLevel.m_i32CurrentSector;
    const i32 i32Before = std::exchange(m_i32Sector, rLevel.IsSectorLoaded(i32Current) ? i32Current : 0);
    m_Frames.EndFrame(bChangesLevel              ? "that change the level"
                      : m_i32Sector == i32Before ? "of play"
                      : m_i32Sector == 0         ? "that free a sector"
                                                 : "that attach a sector");
}

void Soak::Meddle()
{
    std::optional<VirtualPad>& rPad = m_aPads[Draw(m_aPads.size())];
    if (rPad)
        rPad.reset(); // with its stick still pushed
    else
        rPad.emplace().Move(platform::PadAxis(Draw(u32(platform::PadAxis::Count))), 1.0f);

    if (Draw(3) == 0)
        Pages().m_pLevel->RequestSector(DrawSector(), false);
    else if (Draw(16) == 0)
        Pages().m_pGameManager->RestartAtSector(DrawSector());
}

bool Soak::Finish()
{
    m_Frames.Print();
    return m_Memory.IsFlat() && !m_bEnded;
}

bool Run(const std::string& a_sData, bool a_bPlay, u32 a_ui32Length)
{
    InitCore();
    ParseCommandLine("-Path \"" + a_sData + "\" -GameState \"0x1, 0x1, 0x3, 0x0\""); // the valleys
    CKAppConfig& rConfig = GetAppConfig();
    rConfig.m_i32Width = k_WindowSize.width;
    rConfig.m_i32Height = k_WindowSize.height;
    rConfig.m_bFullScreen = false;
    const bool bGood = CreateMainWindow(rConfig, *platform::CreateDesktop()) && InitEngine(rConfig) == 1 &&
                       (a_bPlay ? Soak().Play(f32(a_ui32Length)) : Soak().ChangeLevels(a_ui32Length));
    DestroyMainWindow(rConfig);
    ShutdownEngine();
    ShutdownCore();
    return bGood;
}
} // namespace

int main(int a_i32Count, char** a_aszArguments)
{
    const std::string_view sRun = a_i32Count == 4 ? a_aszArguments[2] : "";
    if (sRun != "play" && sRun != "change")
    {
        std::fputs("soak DATA play SECONDS\nsoak DATA change COUNT\n", stderr);
        return 2;
    }
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    return Run(a_aszArguments[1], sRun == "play", u32(std::atoi(a_aszArguments[3]))) ? 0 : 1;
}
