#include "fuzz/Play.h"

#include "core/CKFileManager.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKCoreManager.h"
#include "engine/CKLoadingManager.h"
#include "fuzz/Use.h"
#include "game/CKCommonGameManager.h"
#include "input/CKInput.h"
#include "platform/audio/Reader.h"
#include "tests/support/EngineBox.h"
#include "tests/support/SaveSlots.h"
#include "ui/CManager2d.h"

namespace
{
void RunFrames(EngineBox& a_rEngine, u32 a_ui32Count = 1)
{
    constexpr f64 k_fLongFrame = 1.0 / 16.0;
    for (u32 i = 0; i < a_ui32Count; ++i)
    {
        const SlotTaker taker; // scripts may save
        a_rEngine.StepFrame(k_fLongFrame);
        Pages().m_pLoadingManager->WaitForStreaming();
    }
}

void ReadSoundFile(const std::filesystem::path& a_rPath)
{
    const std::unique_ptr<audio::Reader> pReader = audio::OpenFile(a_rPath);
    std::array<i16, 64> aSamples;
    for (u32 ui32Clip = 0; pReader && ui32Clip < 3; ++ui32Clip)
        for (const f64 seconds : {0.0, 0.001, 1000.0})
            if (pReader->Seek(ui32Clip, seconds))
                for (u32 i = 0; i < 4; ++i)
                    pReader->Read(aSamples);
}

void LayOutFiles(const EngineBox& a_rEngine, const Archive& a_rWorld, const std::filesystem::path& a_rFolder)
{
    std::filesystem::remove(GetSavePath(a_rEngine));
    a_rWorld.WriteFolder(a_rFolder);
    Pages().m_pFileManager->SetDataRoot(a_rFolder.string());
    for (const Archive::File& rFile : a_rWorld.m_aFiles)
        if (rFile.GetKind() == "save")
        {
            WriteBytes(GetSavePath(a_rEngine), rFile.m_aBytes);
            std::filesystem::resize_file(GetSavePath(a_rEngine), CKSaveFile::k_i32Size);
        }
}

void UseWhatIsLoaded(EngineBox& a_rEngine)
{
    UseObjectsOfGame();
    UseObjectsOf(CKLevelFile::Level);
    UseObjectsOf(CKLevelFile::Sector);
    AskServices();
    Pages().m_pInput->FeedKeyMessage(platform::Key::W, true);
    RunFrames(a_rEngine, 2);
}

// There and back; on the way back the game goes on while the sector is read.
void VisitSectors(EngineBox& a_rEngine)
{
    CKLevel& rLevel = *Pages().m_pLevel;
    if (!rLevel.GetSector(1))
        return;
    for (const i32 i32Sector : {1, rLevel.GetSector(2) ? 2 : 0})
    {
        rLevel.RequestSector(i32Sector, true);
        RunFrames(a_rEngine);
        AskServices();
    }
    rLevel.RequestSector(1, false);
    RunFrames(a_rEngine, 3);
    AskServices();
}

void ChangeLevelWhileStreaming(EngineBox& a_rEngine)
{
    Pages().m_pLevel->RequestSector(0, true);
    Pages().m_pLevel->RequestSector(1, false);
    Pages().m_pGameManager->RequestLevel(1);
    RunFrames(a_rEngine);
}

void StandStill(EngineBox& a_rEngine)
{
    Pages().m_pGameManager->FreezeWorld();
    RunFrames(a_rEngine);
    Pages().m_pGameManager->UnfreezeWorld();
}

void UsePages(EngineBox& a_rEngine)
{
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    if (!pGame || !pGame->m_Screens.GetMenu(Screen::k_PauseStory))
        return;
    pGame->RequestPhase(CKCommonGameManager::k_Pause);
    RunFrames(a_rEngine, 10); // until it hears the keys
    for (const platform::Key eKey : {platform::Key::Right, platform::Key::Down, platform::Key::Return})
    {
        Pages().m_pInput->FeedKeyMessage(eKey, true);
        RunFrames(a_rEngine, 2);
        Pages().m_pInput->FeedKeyMessage(eKey, false);
        RunFrames(a_rEngine, 2);
    }
    for (u8 page = 0; page < Screen::k_MenuCount; ++page)
        if (pGame->m_Screens.GetMenu(page))
        {
            pGame->RequestScreen(page);
            RunFrames(a_rEngine);
        }
    pGame->RequestPhase(CKCommonGameManager::k_Play);
    RunFrames(a_rEngine, 2);
}

// Nobody is there to answer: the first question is given up at once, and the box goes.
void AskOnce()
{
    CManager2d& rManager = *Pages().m_pManager2d;
    rManager.m_pMessageBox->ShowMessage(u"?", CFlashMessageBox2d::k_YesNo, CFlashMessageBox2d::k_No,
                                        [] { return true; });
    rManager.m_pMessageBox = &rManager.m_StandInBox;
}

void LoadAndSave(EngineBox& a_rEngine)
{
    for (const CKSaveSlotJob::Operation eOperation : {CKSaveSlotJob::k_Load, CKSaveSlotJob::k_Save})
    {
        RunSaveSlot(eOperation, 0);
        RunFrames(a_rEngine, 2);
    }
    Pages().m_pGameManager->m_SavedGames.RequestLoad();
    Pages().m_pGameManager->m_SavedGames.RequestOptionSave(true);
    RunFrames(a_rEngine, 2);
}

bool PlayGame(EngineBox& a_rEngine)
{
    if (Pages().m_pLoadingManager->LoadGameFile() != 1)
        return false;
    CKGameManagerBase& rGame = *Pages().m_pGameManager;
    rGame.StartGame();
    RunFrames(a_rEngine);
    if (rGame.m_i32NumCurrentLevel == CKGameManagerBase::k_i32NoLevel)
        return false;

    AskOnce();
    UseWhatIsLoaded(a_rEngine);
    UsePages(a_rEngine);
    StandStill(a_rEngine);
    VisitSectors(a_rEngine);
    Pages().m_pCoreManager->SetLanguage(1 - (Pages().m_pLocManager->m_ui16Language & 1), 0);
    if (std::filesystem::exists(GetSavePath(a_rEngine)))
        LoadAndSave(a_rEngine);
    rGame.RestartAtSector(CKLevel::k_i32NoSector);
    RunFrames(a_rEngine);
    RunScripts();
    ChangeLevelWhileStreaming(a_rEngine);
    return true;
}
} // namespace

bool Play(EngineBox& a_rEngine, const Archive& a_rWorld)
{
    const TempFolder data("PlayedWorld");
    SeedRand(1); // whatever was played before
    LayOutFiles(a_rEngine, a_rWorld, data.m_Path);
    for (const Archive::File& rFile : a_rWorld.m_aFiles)
        if (rFile.GetKind() == "sound")
            ReadSoundFile(data.m_Path / rFile.m_sName);
    const bool bPlayed = PlayGame(a_rEngine);
    a_rEngine.Restart(0);
    return bPlayed;
}

std::filesystem::path GetSavePath(const EngineBox& a_rEngine)
{
    const CKAppConfig& rConfig = a_rEngine.m_Config;
    return a_rEngine.m_Documents.m_Path / rConfig.m_szPublisher / rConfig.m_szClassName /
           (rConfig.m_szShortName + ".sav");
}
