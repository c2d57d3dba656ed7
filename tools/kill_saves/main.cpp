// Kills the game while it saves, at random moments, and looks what the next one finds: the old save or the new one,
// with all other slots as they were. Now and then it is the very first save. The first half happens in the story, the
// other one in a series of sports events, which saves nothing but records.
//
//     kill_saves DATA COUNT    so many kills, which takes about twice as many saves

#include "core/CKCore.h"
#include "engine/CKEngine.h"
#include "engine/app/CKAppConfig.h"
#include "engine/app/CKMainWindow.h"
#include "platform/Desktop.h"
#include "tests/support/SaveSlots.h"
#include "tests/support/SavedProgress.h"
#include "tests/support/TempFolder.h"

#include <chrono>
#include <cstdio>
#include <random>
#include <thread>

#include <signal.h>
#include <sys/wait.h>

namespace
{
class SaveKiller
{
public:
    explicit SaveKiller(std::filesystem::path a_Folder) : m_Folder(std::move(a_Folder)) {}
    bool Run(u32 a_ui32Kills, bool a_bSeries);

private:
    static constexpr i32 k_i32OnlyOptions = CKSavedGames::k_i32NoSlot;

    void Forget();
    bool SaveInTime(i32 a_i32Slot);
    bool IsSound(i32 a_i32Slot, u32 a_ui32New);
    static bool Load(i32 a_i32Slot);
    bool HasFile() const;

    const std::filesystem::path m_Folder;
    std::minstd_rand m_Random{std::random_device()()};
    f64 m_fTime = 1.0; // seconds; half of all saves take longer than their part of it
    std::array<u32, CKSaveFile::k_i32SlotCount> m_aui32Saved = {}; // 0: nothing
    u32 m_ui32Number = 0;                                          // of the game that is being saved
    u32 m_ui32Last = 0;                                            // whose options have been saved
    u32 m_ui32FoundNew = 0;
};

bool SaveKiller::Run(u32 a_ui32Kills, bool a_bSeries)
{
    u32 ui32Kills = 0;
    u32 ui32Saves = 0;
    m_ui32FoundNew = 0;
    while (ui32Kills < a_ui32Kills)
    {
        if (m_Random() % 16 == 0)
            Forget();
        const i32 slot = a_bSeries ? k_i32OnlyOptions : i32(m_Random() % m_aui32Saved.size());
        SavedProgress::Set(++m_ui32Number);
        ++ui32Saves;
        const bool bKilled = !SaveInTime(slot);
        ui32Kills += bKilled;
        const u32 ui32FoundBefore = m_ui32FoundNew;
        if (!IsSound(slot, m_ui32Number) || (!bKilled && m_ui32FoundNew == ui32FoundBefore))
        {
            std::printf("save %u into slot %d, %s: something is lost\n", ui32Saves, slot,
                        bKilled ? "killed" : "not killed");
            return false;
        }
    }
    std::printf("%u saves, %u of them killed: %u times the new game was there, %u times the old one\n", ui32Saves,
                ui32Kills, m_ui32FoundNew, ui32Saves - m_ui32FoundNew);
    return true;
}

// As on the first day.
void SaveKiller::Forget()
{
    std::filesystem::remove_all(m_Folder);
    std::filesystem::create_directories(m_Folder);
    Pages().m_pGameManager->m_SavedGames.ResetSaveState();
    m_aui32Saved = {};
    m_ui32Last = 0;
}

// In a process of its own. False: it was killed before.
bool SaveKiller::SaveInTime(i32 a_i32Slot)
{
    const f64 time = m_fTime * std::uniform_real_distribution()(m_Random);
    const pid_t child = fork();
    if (child == 0)
    {
        AgreeingBox box; // else it would wait for an answer to whether there shall be a file
        Pages().m_pManager2d->m_pMessageBox = &box;
        const CKSaveResult eResult = a_i32Slot == k_i32OnlyOptions
                                         ? Pages().m_pGameManager->m_SavedGames.SaveOptions(true)
                                         : RunSaveSlot(CKSaveSlotJob::k_Save, a_i32Slot);
        _exit(eResult == CKSaveResult::Done ? EXIT_SUCCESS : EXIT_FAILURE);
    }
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<f64>(time);
    int status = 0;
    bool bEnded = false;
    while (!(bEnded = waitpid(child, &status, WNOHANG) == child) && std::chrono::steady_clock::now() < end)
        std::this_thread::sleep_for(std::chrono::microseconds(100));
    if (!bEnded)
    {
        kill(child, SIGKILL);
        waitpid(child, &status, 0);
    }
    m_fTime *= WIFEXITED(status) ? 0.9 : 1.1;
    return WIFEXITED(status);
}

bool SaveKiller::IsSound(i32 a_i32Slot, u32 a_ui32New)
{
    if (!HasFile())
        return m_ui32Last == 0;
    const bool bOptions = a_i32Slot == k_i32OnlyOptions;
    if (Load(a_i32Slot) && (bOptions ? SavedProgress::AreOptionsAt(a_ui32New) : SavedProgress::IsAt(a_ui32New)))
    {
        m_ui32Last = a_ui32New;
        if (!bOptions)
            m_aui32Saved[u32(a_i32Slot)] = a_ui32New;
        ++m_ui32FoundNew;
    }
    if (!Load(k_i32OnlyOptions) || !SavedProgress::AreOptionsAt(m_ui32Last))
        return false;
    if (std::ranges::count(m_aui32Saved, 0u) == CKSaveFile::k_i32SlotCount)
        return true; // there is nothing but options
    for (i32 i = 0; i < CKSaveFile::k_i32SlotCount; ++i)
    {
        const u32 ui32Saved = m_aui32Saved[u32(i)];
        if (!Load(i) || Pages().m_pGameManager->GetProfilePlayer(i)->m_bUsed != (ui32Saved != 0) ||
            (ui32Saved != 0 && !SavedProgress::IsAt(ui32Saved)))
            return false;
    }
    return true;
}

bool SaveKiller::Load(i32 a_i32Slot)
{
    SavedProgress::Set(0);
    if (a_i32Slot != k_i32OnlyOptions)
        return RunSaveSlot(CKSaveSlotJob::k_Load, a_i32Slot) == CKSaveResult::Done;
    CKSaveSlotJob job = {.m_eOperation = CKSaveSlotJob::k_Load, .m_bOptions = true, .m_bQuiet = true};
    return RunSaveSlotMachine(job) == CKSaveResult::Done;
}

bool SaveKiller::HasFile() const
{
    const std::filesystem::recursive_directory_iterator files(m_Folder);
    return std::any_of(begin(files), end(files),
                       [](const auto& a_rEntry) { return a_rEntry.path().extension() == ".sav"; });
}

bool RunFrames()
{
    constexpr u32 k_ui32Frames = 60; // until the heroes are there
    for (u32 i = 0; i < k_ui32Frames; ++i)
        if (!TickEngine())
            return false;
    return true;
}

bool BeginSeries()
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    rGame.ForgetGame();
    rGame.SetFlag(CKQ4GameManager::k_EventGame, true);
    rGame.m_EventWay.Choose(0);
    rGame.m_EventWay.ChooseSeries();
    rGame.GoToGameStructure(*rGame.m_Contests.m_apEventRefsA[0]);
    const bool bBegun = RunFrames() && rGame.IsInEventMode();
    if (!bBegun)
        std::printf("the series doesn't begin: level %d, phase %u\n", rGame.m_i32NumCurrentLevel, rGame.GetPhase());
    return bBegun;
}

bool Run(const std::string& a_sData, u32 a_ui32Kills)
{
    const TempFolder documents("KillSaves");
    setenv("GAME_DOCUMENTS", documents.m_Path.c_str(), 1);
    InitCore();
    ParseCommandLine("-Path \"" + a_sData + "\" -GameState \"0x1, 0x1, 0x3, 0x0\""); // the valleys
    CKAppConfig& rConfig = GetAppConfig();
    rConfig.m_bFullScreen = false;
    rConfig.m_i32Width = 64; // nobody looks
    rConfig.m_i32Height = 36;
    bool bGood = CreateMainWindow(rConfig, *platform::CreateDesktop()) && InitEngine(rConfig) == 1;
    SaveKiller killer(documents.m_Path);
    bGood = bGood && RunFrames() && killer.Run(a_ui32Kills / 2, false);
    bGood = bGood && BeginSeries() && killer.Run(a_ui32Kills - a_ui32Kills / 2, true);
    DestroyMainWindow(rConfig);
    ShutdownEngine();
    ShutdownCore();
    return bGood;
}
} // namespace

int main(int a_i32Count, char** a_aszArguments)
{
    if (a_i32Count != 3)
    {
        std::fputs("kill_saves DATA COUNT\n", stderr);
        return 2;
    }
    return Run(a_aszArguments[1], u32(std::atoi(a_aszArguments[2]))) ? EXIT_SUCCESS : EXIT_FAILURE;
}
