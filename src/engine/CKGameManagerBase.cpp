#include "engine/CKGameManagerBase.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKClock.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKGrpBase.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKPlayerBase.h"
#include "engine/CKSavingManager.h"
#include "input/CKInput.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CNode.h"
#include "render/CViewManager.h"

#include <utility>

void CKGameManagerBase::Init()
{
    for (CKPlayerBase*& rpPlayer : m_apPlayers)
        rpPlayer = CastTo<CKPlayerBase>(CreateObjectById(GetPlayerClassId()));
    m_LevelStates.Init();
    m_pGameStructure = CastTo<CKGameStructureBase>(CreateObjectById(GetGameStructureClassId()));
    m_pGameStructure->SetGameManager(this);
}

void CKGameManagerBase::Shutdown()
{
    for (CKPlayerBase*& rpPlayer : m_apPlayers)
        DestroyObject(std::exchange(rpPlayer, nullptr));
    DestroyObject(std::exchange(m_pGameStructure, nullptr));
    m_LevelStates.Shutdown();
}

void CKGameManagerBase::RequestQuit()
{
    Pages().m_pGameLoop->RequestQuit();
}

bool CKGameManagerBase::PrepareQuit()
{
    if (CViewManager* pViewManager = Pages().m_pViewManager)
        pViewManager->ClearAndShow({0, 0, 0, 255});
    UnfreezeWorld();
    PauseWorld();
    return true;
}

void CKGameManagerBase::PauseWorld()
{
    if (Pages().m_pClock->GetTimer().IsRunning())
        Pages().m_pGameLoop->OnLevelStop();
}

void CKGameManagerBase::FreezeWorld()
{
    if (Pages().m_pClock->GetTimer().IsRunning())
        Pages().m_pGameLoop->Freeze();
}

void CKGameManagerBase::UnfreezeWorld()
{
    if (Pages().m_pClock->GetTimer().m_i32Mode == CKTimer::k_Frozen)
        Pages().m_pGameLoop->Unfreeze();
}

CKGameSpawnPoint* CKGameManagerBase::GetCurrentSpawnPoint() const
{
    return m_pGameStructure->m_pCurrentSpawnPoint;
}

const CKLocText* CKGameManagerBase::GetConfirmText() const
{
    return m_pConfirmAccessor ? m_pConfirmAccessor->GetText(0) : nullptr;
}

const CKLocText* CKGameManagerBase::GetAltConfirmText() const
{
    return m_pConfirmAccessor ? m_pConfirmAccessor->GetText(1) : nullptr;
}

bool CKGameManagerBase::IsMenuActionHeld() const
{
    const auto isHeld = [](MenuAction::Id a_eAction)
    { return Pages().m_pInput->GetControl(a_eAction, 0).m_ui8State == CKInputCodes::k_ui8Full; };
    return isHeld(MenuAction::k_Start) || isHeld(MenuAction::k_Back);
}

CKVector3 CKGameManagerBase::GetFocusPosition()
{
    const CSGMovable* pFocus = GetFocusObject();
    return (pFocus ? pFocus : Pages().m_pViewManager->m_pCameraNode)->GetWorldPosition();
}

bool CKGameManagerBase::SyncCameraTarget()
{
    CNode* pTarget = GetFocusObject();
    CKSrvCamera* pCamera = Pages().m_pSrvCamera;
    if (!pTarget || !pCamera || pCamera->m_pTarget == pTarget)
        return true;
    pCamera->SwitchCamera(pTarget, 1.0f, true);
    return false;
}

void CKGameManagerBase::OnLevelStart()
{
    m_bLevelStarting = true;
    m_pGameStructure->ApplyCurrentLevel();
    m_pGameStructure->UpdateModuleTriggerDomains();
}

void CKGameManagerBase::OnLevelRestart()
{
    m_pGameStructure->ApplyCurrentLevel();
}

void CKGameManagerBase::OnFirstFrame()
{
    CKGameSpawnPoint* pSpawnPoint = GetCurrentSpawnPoint();
    if (pSpawnPoint && pSpawnPoint->IsActive())
        pSpawnPoint->Trigger();
    if (CKGameLevel* pLevel = m_pGameStructure->GetCurrentLevel())
        pLevel->StartCinematicOnce();
    (std::exchange(m_bLevelStarting, false) ? m_StartEvents : m_RestartEvents).Send(this);
}

bool CKGameManagerBase::FindObject(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Index,
                                   CKRegisteredBase*& a_rpObject)
{
    const CKFullClassId fullId = MakeFullClassId(a_ui32Category, a_ui32ClassId);
    if (fullId == GetPlayerClassId() && a_ui32Index < m_apPlayers.size())
        a_rpObject = m_apPlayers[a_ui32Index];
    else if (fullId == GetGameStructureClassId() && a_ui32Index == 0)
        a_rpObject = m_pGameStructure;
    else
        return false;
    return true;
}

void CKGameManagerBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pEnemyGroup, m_pHeroGroup, m_pMecaGroup, m_pBonusGroup, m_pLevelGroup, m_RestartEvents,
                     m_StartEvents, m_pConfirmAccessor);
    else if (a_rIo.IsIn(CKLoadContext::Game))
    {
        auto apPlayers = m_apPlayers; // always these, in this order
        a_rIo.Fields(m_i32NumNextLevel, m_pDefaultLoadingVideo, apPlayers);
    }
    else if (a_rIo.IsIn(CKLoadContext::Options))
        m_Options.TransferBody(a_rIo);
}

void CKGameManagerBase::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext != CKLoadContext::Profile || m_SavedGames.m_i32ProfileSlot == CKSavedGames::k_i32NoSlot)
        return;
    GetCurrentPlayer()->CopyFrom(*GetProfilePlayer(m_SavedGames.m_i32ProfileSlot));
    m_pGameStructure->RestorePlayerState(*GetCurrentPlayer());
    GetCopyPlayer()->CopyFrom(*GetCurrentPlayer());
}

void CKGameManagerBase::RegisterForSave(CKLoadContext a_eSave)
{
    Pages().m_pSavingManager->AddObject(this);
    if (a_eSave == CKLoadContext::Profile)
        RegisterProfiles();
    if (a_eSave == CKLoadContext::LevelState)
        GetCopyPlayer()->CopyFrom(*GetCurrentPlayer());
    if (a_eSave == CKLoadContext::LevelState || a_eSave == CKLoadContext::Options)
        GetCurrentPlayer()->RegisterForSave(a_eSave);
}

// All save slots are written together; the one that is saved takes over the running game first.
void CKGameManagerBase::RegisterProfiles()
{
    if (!Pages().m_pSavingManager->IsListing())
        UpdateProfiles();
    for (i32 i = 0; i < k_i32ProfileCount; ++i)
        GetProfilePlayer(i)->RegisterForSave(CKLoadContext::Profile);
}

void CKGameManagerBase::UpdateProfiles()
{
    GetCurrentPlayer()->UpdateProfile();
    GetCopyPlayer()->CopyFrom(*GetCurrentPlayer());
    if (m_SavedGames.m_i32ProfileSlot == CKSavedGames::k_i32NoSlot)
        return;
    CKPlayerBase* pProfile = GetProfilePlayer(m_SavedGames.m_i32ProfileSlot);
    pProfile->CopyFrom(*GetCurrentPlayer());
    pProfile->m_bUsed = true;
}
