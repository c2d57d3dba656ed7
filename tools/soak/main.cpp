// Long runs of the real engine in a small window; run.sh starts them. Fails when memory grows.
//
//     soak DATA play SECONDS    leaves the sample world to itself
//     soak DATA change COUNT    changes to the menus and back so often, while sectors are being read and pads come and
//     go
//     soak DATA friends SECONDS [SEED [RATE]]    two players play the whole game at random. With a seed, time and sound
//     go by frames, 30 a second or as many as it says, and the run can be repeated; without, they are the machine's
//     soak DATA contests GAMES [DIFFICULTY [SKILL [FIRST LAST]]]    a player of average skill (0 to 2) plays so many
//     games of each event against the computer, and prints how often he has won. In the ride, skill
//     3 only leaps, and 4 only shoves
//     soak DATA rivals GAMES [DIFFICULTY [RATE [FIRST LAST]]]    two who are equally good play each other, at so many
//     frames a second. Fails when one side wins too often
//     soak FOLDER court SECONDS [SEED [RATE]]    the same two among the mechanisms of the practice green, whose sector
//     comes and goes. Their world is written to the folder
//     soak DATA view ROUNDS [valleys|hill|road [PLAYERS [SEED [FROM TO]]]]    one or two players go the story's whole
//     road, or the metres FROM to TO; tells what becomes of the view, and where. Pictures of that come into $PICTURES
//
// With $PICTURES, a folder, contests are filmed: two pictures a second.
// The friends' saved games, their diary and, if something goes wrong, the last picture lie in $GAME_DOCUMENTS.

#include "audio/CKAudioDevice.h"
#include "core/CKClock.h"
#include "core/CKCore.h"
#include "core/CKThread.h"
#include "core/CKYellowPages.h"
#include "engine/CKEngine.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKLevel.h"
#include "engine/CKLoadingManager.h"
#include "engine/app/CKAppConfig.h"
#include "engine/app/CKMainWindow.h"
#include "platform/Desktop.h"
#include "platform/Process.h"
#include "platform/TimeSource.h"
#include "platform/gfx/Device.h"
#include "platform/gfx/Image.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "tests/support/Hands.h"
#include "tools/soak/ContestPlay.h"
#include "tools/soak/CourtPlay.h"
#include "tools/soak/Gauges.h"
#include "tools/soak/Tour.h"
#include "tools/soak/ViewPlay.h"

#include <algorithm>
#include <atomic>
#include <csignal>
#include <cstdio>
#include <fstream>
#include <functional>
#include <random>
#include <utility>

namespace
{
platform::Size s_WindowSize = {256, 144};
constexpr i32 k_i32Level = 1;
constexpr i32 k_i32MenuLevel = 0;
constexpr i32 k_i32StartSector = 1;
#ifdef __SANITIZE_THREAD__
constexpr bool k_bWatchesThreads = true; // so they all run, at their own speed
#else
constexpr bool k_bWatchesThreads = false;
#endif
#ifdef GAME_SYSTEM_HEAP                     // under sanitizers
constexpr f32 k_fLongestFrame = 120'000.0f; // milliseconds
#else
constexpr f32 k_fLongestFrame = 5'000.0f;
#endif

// Every frame ends with a short sleep, also the many in which the game waits for an answer. Then the friends act.
class FriendsTime : public platform::TimeSource
{
public:
    FriendsTime(std::optional<u32> a_FrameRate, std::function<void(f32)> a_OnFrame) // none: the machine's
        : m_bByFrames(a_FrameRate), m_i64Frame(1'000'000'000 / a_FrameRate.value_or(1)), m_OnFrame(std::move(a_OnFrame))
    {
        platform::SetTimeSource(this);
    }
    ~FriendsTime() { platform::SetTimeSource(nullptr); }

    i64 GetNanoseconds() override { return m_bByFrames ? m_i64Now.load() : m_rSystem.GetNanoseconds(); }
    void SleepMs(u32 a_ui32Ms) override
    {
        constexpr u32 k_ui32LongestFrameEnd = 1;
        if (!m_bByFrames || !IsMainThread())
            m_rSystem.SleepMs(a_ui32Ms);
        if (!IsMainThread())
            return;
        const bool bFrameEnds = a_ui32Ms <= k_ui32LongestFrameEnd;
        m_i64Now += bFrameEnds ? m_i64Frame : a_ui32Ms * 1'000'000;
        const i64 i64Last = std::exchange(m_i64Last, GetNanoseconds());
        if (bFrameEnds)
            m_OnFrame(f32(m_i64Last - i64Last) * 1e-9f);
    }

private:
    platform::TimeSource& m_rSystem = platform::GetTimeSource();
    const bool m_bByFrames;
    const i64 m_i64Frame; // nanoseconds
    const std::function<void(f32)> m_OnFrame;
    std::atomic<i64> m_i64Now = 1'000'000'000;
    i64 m_i64Last = GetNanoseconds();
};

bool StartProgram();
void EndProgram();

class Soak
{
public:
    // False: the game has ended before the run, or its memory has grown.
    bool Play(f32 a_fSeconds);
    bool ChangeLevels(u32 a_ui32Count);
    bool PlayTogether(f32 a_fSeconds, std::optional<u32> a_Seed, u32 a_ui32FrameRate, bool a_bInCourt);
    static bool PlayContests(ContestPlay a_Player, u32 a_ui32FrameRate);
    static bool WatchView(const ViewPlay::Order& a_rOrder);

private:
    template <class Predicate>
    static bool PlayUntil(Predicate a_IsOver);
    void RunFrame();
    void Look(f32 a_fSeconds, bool a_bDrawn);
    static void SavePicture(const std::filesystem::path& a_rFile);
    [[noreturn]] static void Fail(const char* a_szFault);
    void Meddle();
    bool Finish();
    u32 Draw(std::size_t a_Count) { return u32(m_Random() % a_Count); }
    i32 DrawSector() { return i32(Draw(Pages().m_pLevel->m_apSectors.size())); }

    MemoryGauge m_Memory;
    std::map<i32, MemoryGauge> m_Memories; // by level
    FrameGauge m_Frames;
    StuckGauge m_Stuck;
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

// They begin where every player does, and start the program again when they have ended it.
bool Soak::PlayTogether(f32 a_fSeconds, std::optional<u32> a_Seed, u32 a_ui32FrameRate, bool a_bInCourt)
{
    const u32 seed = a_Seed.value_or(std::random_device()());
    std::printf("seed %u\n", seed);
    const std::filesystem::path folder = platform::GetDocumentsFolder();
    std::FILE* pDiary = std::fopen((folder / "diary.txt").c_str(), "w");
    if (!pDiary)
        return false;
    std::setvbuf(pDiary, nullptr, _IOLBF, 0);
    const bool bRepeatable = a_Seed && !k_bWatchesThreads;
    if (bRepeatable)
        CKAudioDevice::SetKind(audio::Output::Kind::Loopback);
    Friends friends(seed, pDiary);
    Tour tour(seed, pDiary, a_fSeconds / 12.0f); // also a short run comes to every level
    CourtPlay court(seed, pDiary);
    f32 fTime = 0.0f;
    u32 ui32Frames = 0;
    const u32 ui32FramesPerPicture = std::max(1u, a_ui32FrameRate / 2); // or drawing would take most of the time
    const FriendsTime time(a_Seed ? std::optional(a_ui32FrameRate) : std::nullopt,
                           [&](f32 a_fFrame)
                           {
                               fTime += a_fFrame;
                               if (!Pages().m_pGameManager)
                                   return;
                               if (!a_bInCourt)
                               {
                                   friends.Act(a_fFrame);
                                   tour.Act(a_fFrame, m_Stuck.MaySomethingBeWrong());
                               }
                               else if (const char* szFault = court.Act(a_fFrame))
                                   Fail(szFault);
                               const bool bDrawn = ui32Frames % ui32FramesPerPicture == 0;
                               if (a_Seed && ++ui32Frames % ui32FramesPerPicture != 0)
                                   Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene;
                               Look(a_fFrame, bDrawn);
                           });
    bool bStarted = false;
    while (fTime < a_fSeconds)
    {
        if (!bStarted && !(bStarted = StartProgram()))
            return false;
        ServeWindowEvents();
        const i32 i32Before = Pages().m_pGameManager->m_i32NumNextLevel;
        if (!TickEngine())
        {
            EndProgram();
            bStarted = false;
        }
        else if (i32Before != CKGameManagerBase::k_i32NoLevel &&
                 Pages().m_pGameManager->m_i32NumNextLevel == CKGameManagerBase::k_i32NoLevel)
        {
            std::printf("level %d: ", i32Before);
            m_Memories[i32Before].Read();
        }
        if (bRepeatable && bStarted)
            Pages().m_pLoadingManager->WaitForStreaming(); // or its end would depend on the machine
    }
    m_Frames.Print();
    m_Stuck.PrintHolders();
    return std::ranges::all_of(m_Memories, [](const auto& a_r) { return a_r.second.IsFlat(); });
}

bool Soak::PlayContests(ContestPlay a_Player, u32 a_ui32FrameRate)
{
    CKAudioDevice::SetKind(audio::Output::Kind::Loopback);
    constexpr u32 k_ui32FramesPerPicture = 16; // those are drawn
    const char* szPictures = std::getenv("PICTURES");
    u32 ui32Frames = 0;
    const FriendsTime time(a_ui32FrameRate,
                           [&](f32 a_fFrame)
                           {
                               if (!Pages().m_pGameManager)
                                   return;
                               char szName[16];
                               std::snprintf(szName, sizeof(szName), "%06u.png", ui32Frames);
                               if (szPictures && ui32Frames++ % k_ui32FramesPerPicture == 0)
                                   SavePicture(std::filesystem::path(szPictures) / szName);
                               if (const char* szFault = a_Player.Act(a_fFrame)) // who isn't drawn hardly fights
                                   Fail(szFault);
                           });
    return PlayUntil([&] { return a_Player.IsOver(); });
}

bool Soak::WatchView(const ViewPlay::Order& a_rOrder)
{
    constexpr u32 k_ui32FrameRate = 30;
    CKAudioDevice::SetKind(audio::Output::Kind::Loopback);
    ViewPlay play(a_rOrder);
    const FriendsTime time(k_ui32FrameRate, [&](f32 a_fFrame) { play.Act(a_fFrame); });
    return PlayUntil([&] { return play.IsOver(); });
}

template <class Predicate>
bool Soak::PlayUntil(Predicate a_IsOver)
{
    if (!StartProgram())
        return false;
    while (!a_IsOver())
    {
        ServeWindowEvents();
        if (!TickEngine())
            return false;
        Pages().m_pLoadingManager->WaitForStreaming();
    }
    return true;
}

// Between two frames, also those in which the game waits for an answer.
void Soak::Look(f32 a_fSeconds, bool a_bDrawn)
{
    const f32 milliseconds =
        m_Frames.EndFrame("in level " + std::to_string(Pages().m_pGameManager->m_i32NumCurrentLevel));
    const char* szFault =
        milliseconds > k_fLongestFrame ? "a frame takes too long" : m_Stuck.Check(a_fSeconds, a_bDrawn);
    if (szFault)
        Fail(szFault);
    m_Frames.BeginFrame();
}

void Soak::SavePicture(const std::filesystem::path& a_rFile)
{
    const std::optional<gfx::Image> picture = gfx::GetShownPicture();
    if (!picture)
        return;
    const std::vector<u8> aPng = gfx::EncodePng(*picture);
    std::ofstream(a_rFile, std::ios::binary)
        .write(reinterpret_cast<const char*>(aPng.data()), std::streamsize(aPng.size()));
}

void Soak::Fail(const char* a_szFault)
{
    std::puts(a_szFault);
    SavePicture(platform::GetDocumentsFolder() / "picture.png");
    std::fflush(nullptr);
    std::_Exit(1); // nothing can be unwound from the middle of a frame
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

bool StartProgram()
{
    CKAppConfig& rConfig = GetAppConfig();
    rConfig.m_i32Width = s_WindowSize.width;
    rConfig.m_i32Height = s_WindowSize.height;
    rConfig.m_bFullScreen = false;
    const bool bStarted = CreateMainWindow(rConfig, *platform::CreateDesktop()) && InitEngine(rConfig) == 1;
    for (const i32 i32Signal : {SIGINT, SIGTERM})
        std::signal(i32Signal, SIG_DFL); // or they would end the game, and the friends begin another one
    return bStarted;
}

void EndProgram()
{
    DestroyMainWindow(GetAppConfig());
    ShutdownEngine();
}
} // namespace

int main(int a_i32Count, char** a_aszArguments)
{
    const std::string sRun = a_i32Count >= 4 ? a_aszArguments[2] : "";
    const bool bRivals = sRun == "rivals", bContests = bRivals || sRun == "contests";
    if (sRun != "play" && sRun != "change" && sRun != "friends" && sRun != "court" && sRun != "view" && !bContests)
    {
        std::fputs("soak DATA play SECONDS\nsoak DATA change COUNT\nsoak DATA friends SECONDS [SEED [RATE]]\n"
                   "soak FOLDER court SECONDS [SEED [RATE]]\n"
                   "soak DATA contests GAMES [DIFFICULTY [SKILL [FIRST LAST]]]\n"
                   "soak DATA rivals GAMES [DIFFICULTY [RATE [FIRST LAST]]]\n"
                   "soak DATA view ROUNDS [valleys|hill|road [PLAYERS [SEED [FROM TO]]]]\n",
                   stderr);
        return 2;
    }
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    const bool bSeen = std::getenv("PICTURES");
    if ((bContests || sRun == "view") && !bSeen)
        setenv("GALLIUM_NOOP", "1", 0); // the driver drops the pictures, and every frame can be drawn
    if (bContests && bSeen)
        s_WindowSize = {960, 540};
    InitCore();
    if (sRun == "court")
        CourtPlay::WriteCourt(a_aszArguments[1]);
    const u32 ui32Length = u32(std::atoi(a_aszArguments[3]));
    const std::string sWhere = a_i32Count > 4 ? a_aszArguments[4] : "";
    bool bGood = false;
    const auto getNumber = [&](i32 a_i32Argument) // that may be missing
    {
        return a_i32Count > a_i32Argument ? std::optional(u32(std::atoi(a_aszArguments[a_i32Argument]))) : std::nullopt;
    };
    const u32 ui32FirstEvent = bContests ? std::min(getNumber(6).value_or(0), 8u) : 0;
    constexpr const char* k_aszLevels[] = {"2", "3", "4", "5", "7", "8", "9", "C", "B"};
    const std::string sLevel = bContests ? k_aszLevels[ui32FirstEvent] : "1";
    const std::string sStart = sRun != "friends" ? " -GameState \"0x" + sLevel + ", 0x1, 0x3, 0x0\"" : "";
    ParseCommandLine("-Path \"" + std::string(a_aszArguments[1]) + '"' + sStart);
    if (bContests)
        bGood = Soak::PlayContests({ui32Length, u8(getNumber(4).value_or(0)),
                                    ContestPlay::k_aSkills[bRivals ? 1
                                                                   : std::min(getNumber(5).value_or(1),
                                                                              u32(ContestPlay::k_aSkills.size() - 1))],
                                    ui32FirstEvent, getNumber(7).value_or(8),
                                    bRivals ? ContestPlay::Sides::Equals : ContestPlay::Sides::PlayerAndComputer},
                                   std::max(bRivals ? getNumber(5).value_or(30) : 30, 1u));
    else if (sRun == "friends" || sRun == "court")
        bGood = Soak().PlayTogether(f32(ui32Length), getNumber(4), std::max(getNumber(5).value_or(30), 1u),
                                    sRun == "court");
    else if (sRun == "view")
        bGood = Soak::WatchView({sWhere == "hill" ? Wanderers::k_i32Hill : Wanderers::k_i32Valleys, sWhere == "road",
                                 std::clamp(getNumber(5).value_or(2), 1u, 2u), ui32Length, getNumber(6).value_or(1),
                                 f32(getNumber(7).value_or(0)), f32(getNumber(8).value_or(1000)),
                                 std::getenv("PICTURES") ? std::getenv("PICTURES") : ""});
    else
        bGood = StartProgram() && (sRun == "play" ? Soak().Play(f32(ui32Length)) : Soak().ChangeLevels(ui32Length));
    EndProgram();
    ShutdownCore();
    return bGood ? 0 : 1;
}
