#include "camera/CKSrvCamera.h"
#include "core/CKClock.h"
#include "core/CKThread.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSaveDialog.h"
#include "engine/CLocManager.h"
#include "platform/Memory.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CVideoManager.h"
#include "render/CViewManager.h"

#include <algorithm>
#include <utility>

static constexpr u32 k_ui32RetryPauseMs = 50; // a paused clock doesn't pace the frames

void CKGameManagerBase::RequestLevel(i32 a_i32Level, i32 a_i32Sector)
{
    m_i32NumNextLevel = a_i32Level;
    m_i32StartTarget = a_i32Sector;
}

i32 CKGameManagerBase::GetCurrentLevelNumber() const
{
    const CKGameLevel* pLevel = m_pGameStructure->GetCurrentLevel();
    return pLevel ? pLevel->m_i32LevelNumber : k_i32NoLevel;
}

void CKGameManagerBase::LoadFirstLevel()
{
    if (m_i32NumNextLevel != k_i32NoLevel)
        ShowLoadingScreen(FindLevelEntry(m_i32NumNextLevel));
    LoadFirstLanguage();
    const bool bLoaded = ChangeLevel();
    m_Options.ApplyDefaults(true);
    if (bLoaded)
        FinishLevelChange();
}

// Which languages there are stands in the texts of any of them.
void CKGameManagerBase::LoadFirstLanguage()
{
    CKLoadingManager& rLoading = *Pages().m_pLoadingManager;
    CLocManager& rTexts = *Pages().m_pLocManager;
    rLoading.LoadLocalisation(rTexts.m_ui16Language, CKLoadContext::GlobalTexts, k_i32NoLevel);
    const u16 ui16Language = rTexts.GetDefaultLanguage();
    if (ui16Language == rTexts.m_ui16Language)
        return;
    Pages().m_pCoreManager->BroadcastLanguageUnloading();
    if (rLoading.LoadLocalisation(ui16Language, CKLoadContext::GlobalTexts, k_i32NoLevel) == 1)
        rTexts.m_ui16Language = ui16Language;
    else
        rLoading.LoadLocalisation(rTexts.m_ui16Language, CKLoadContext::GlobalTexts, k_i32NoLevel);
}

void CKGameManagerBase::UpdateRequests(const CKTimer& a_rTimer)
{
    m_SavedGames.ServeRequests();
    const bool bChangesLevel = !HasPendingRequest() && a_rTimer.m_i32Mode != CKTimer::k_Suspended;
    if (bChangesLevel && ChangeLevel())
        FinishLevelChange();
    if (a_rTimer.IsRunning())
        Pages().m_pLevel->Update(a_rTimer);
}

// False: none is wanted, or its file can't be read. Then the world stays paused and the next frame tries again, without
// starting the loading screen anew.
bool CKGameManagerBase::ChangeLevel()
{
    if (m_i32NumNextLevel == k_i32NoLevel)
        return false;
    if (m_i32NumCurrentLevel != k_i32NoLevel)
    {
        if (Pages().m_pLoadingManager->IsLevelDamaged(m_i32NumNextLevel))
        {
            StayHere();
            return false;
        }
        UnloadLevel();
    }
    CKVideoPlayerBase* pVideo = FindLevelEntry(m_i32NumNextLevel);
    if (m_i32NumNextLevel == m_i32MissingLevel)
        SleepMs(k_ui32RetryPauseMs);
    else if (pVideo && !pVideo->IsPlaying())
        ShowLoadingScreen(pVideo);

    const bool bLoaded = Pages().m_pLoadingManager->ImportKLevel(m_i32NumNextLevel) == 1;
    m_i32MissingLevel = bLoaded ? k_i32NoLevel : m_i32NumNextLevel;
    if (bLoaded)
        EnterNextLevel();
    if (CViewManager* pViewManager = Pages().m_pViewManager)
        pViewManager->StopLoadingThread();
    return bLoaded;
}

void CKGameManagerBase::StayHere()
{
    m_i32NumNextLevel = k_i32NoLevel;
    m_i32StartTarget = CKLevel::k_i32NoSector;
    CKSaveDialog().Tell(CKSaveText::DamagedLevel);
}

void CKGameManagerBase::UnloadLevel()
{
    UnfreezeWorld();
    PauseWorld();
    m_pGameStructure->Unload(); // it may know the level's objects even if their file doesn't list it
    Pages().m_pLoadingManager->UnloadAll();
    if (CKSrvCamera* pCamera = Pages().m_pSrvCamera)
        pCamera->Unload(); // a scene that was cut short has turned the view back to the heroes
    m_i32NumCurrentLevel = k_i32NoLevel;
    ForgetGroups();
    m_pConfirmAccessor = nullptr;
    m_StartEvents = {};
    m_RestartEvents = {};
    platform::ReturnFreeMemory(); // or the program would grow from level to level
}

void CKGameManagerBase::ForgetGroups()
{
    m_pEnemyGroup = m_pHeroGroup = m_pBonusGroup = m_pLevelGroup = nullptr;
    m_pMecaGroup = nullptr;
}

// Its file has been read; its first sector and its texts follow.
void CKGameManagerBase::EnterNextLevel()
{
    m_i32NumCurrentLevel = std::exchange(m_i32NumNextLevel, k_i32NoLevel);
    Pages().m_pLevel->StartAtSector(std::exchange(m_i32StartTarget, CKLevel::k_i32NoSector));
    Pages().m_pLoadingManager->LoadLocalisation(Pages().m_pLocManager->m_ui16Language, CKLoadContext::LevelTexts,
                                                m_i32NumCurrentLevel);
    Pages().m_pCoreManager->BroadcastLanguageLoaded(0);
}

void CKGameManagerBase::FinishLevelChange()
{
    CKGameLoop& rGameLoop = *Pages().m_pGameLoop;
    rGameLoop.Notify(0);
    m_LevelStates.Restore();
    rGameLoop.OnLevelStart();
    m_SavedGames.ClearRequests();
}

void CKGameManagerBase::RestartAtSector(i32 a_i32Sector)
{
    if (a_i32Sector != CKLevel::k_i32NoSector)
        Pages().m_pLevel->RequestSector(a_i32Sector, true);
    CKGameLoop& rGameLoop = *Pages().m_pGameLoop;
    rGameLoop.Notify(1);
    rGameLoop.OnLevelRestart();
}

void CKGameManagerBase::ShowLoadingScreen(CKVideoPlayerBase* a_pVideo)
{
    CViewManager* pViewManager = Pages().m_pViewManager;
    if (pViewManager)
        pViewManager->StopLoadingThread(); // it runs already when the first level's film is over, or missing
    if (CVideoManager* pVideoManager = Pages().m_pVideoManager)
    {
        pVideoManager->m_pLoadingPlayer = a_pVideo;
        pVideoManager->PlayLoadingVideo();
    }
    if (pViewManager)
        pViewManager->StartLoadingThread(CViewManager::k_BlackPicture);
}

// The film of the loading screen.
CKVideoPlayerBase* CKGameManagerBase::FindLevelEntry(i32 a_i32Level) const
{
    if (m_i32StartTarget == CKLevel::k_i32NoSector)
        return m_pDefaultLoadingVideo;
    const auto& rapLevels = m_pGameStructure->m_Levels;
    const auto level =
        std::find_if(rapLevels.rbegin(), rapLevels.rend(),
                     [=](const CKGameLevel* a_pLevel) { return a_pLevel->m_i32LevelNumber == a_i32Level; });
    return level != rapLevels.rend() ? (*level)->m_pLoadingVideo : nullptr;
}
