#include "engine/CKGameStructureBase.h"

#include "core/CKClass.h"
#include "engine/CKGameDataItemBase.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKGameState.h"
#include "engine/CKPlayerBase.h"
#include "engine/app/CKAppConfig.h"
#include "events/CKTriggerSynchro.h"

#include <ranges>

void CKGameStructureBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Game))
    {
        CKGameManagerBase* pGameManager = m_pGameManager; // known from the start
        a_rIo.Fields(pGameManager, m_pDefaultGameState);
        TransferItems(a_rIo, m_Levels, CKGameDataPart::Game);
        TransferItems(a_rIo, m_GameStates, CKGameDataPart::Game);
    }
    else if (a_rIo.IsIn(CKLoadContext::Level))
    {
        TransferItems(a_rIo, m_Levels, CKGameDataPart::Level);
        TransferItems(a_rIo, m_GameStates, CKGameDataPart::Level);
        a_rIo.Counted<u32>(m_Synchros);
    }
}

void CKGameStructureBase::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Game)
    {
        ChooseGameState();
        if (m_pDefaultGameState)
            m_pDefaultGameState->RestoreStates();
        GoToCurrentSpawnPoint();
    }
    else if (a_eContext == CKLoadContext::Level)
        LinkSynchros(true);
}

// A module of the game file hears nothing of the level's end unless the level's file lists it.
void CKGameStructureBase::LinkSynchros(bool a_bLink)
{
    for (CKTriggerSynchro* pSynchro : m_Synchros)
        if (CKGameModule* pModule = pSynchro ? CastTo<CKGameModule>(pSynchro->m_pSource) : nullptr)
            pModule->SetTriggerSynchro(a_bLink ? pSynchro : nullptr);
}

// The command line can ask for another one than the game's own.
void CKGameStructureBase::ChooseGameState()
{
    const CKAppConfig& rConfig = *Pages().m_pAppConfig;
    if (rConfig.m_GameStateId.IsNull())
    {
        if (const auto index = static_cast<u32>(rConfig.m_i32GameStateIndex); index < m_GameStates.size())
            m_pDefaultGameState = m_GameStates[index];
        return;
    }
    const auto state = std::ranges::find_if(m_GameStates, [&](const CKGameState* a_pState)
                                            { return *a_pState->GetUid() == rConfig.m_GameStateId; });
    if (state != m_GameStates.end())
        m_pDefaultGameState = *state;
}

void CKGameStructureBase::RegisterForSave(CKLoadContext a_eSave)
{
    for (CKGameLevel* pLevel : m_Levels)
        pLevel->RegisterForSave(a_eSave);
    for (CKGameState* pState : m_GameStates)
        pState->RegisterForSave(a_eSave);
}

void CKGameStructureBase::ReleaseLinks()
{
    m_Levels.clear();
    m_GameStates.clear();
    m_pDefaultGameState = nullptr;
    m_pCurrentSpawnPoint = nullptr;
}

void CKGameStructureBase::Unload()
{
    ReleaseLevelItems(m_Levels);
    ReleaseLevelItems(m_GameStates);
    LinkSynchros(false);
    m_Synchros.clear();
    if (!m_bKeepSpawnPoint)
        m_pCurrentSpawnPoint = nullptr;
}

CKGameLevel* CKGameStructureBase::GetCurrentLevel() const
{
    const auto level = std::ranges::find_if(m_Levels | std::views::reverse, &CKGameLevel::IsActive);
    return level != m_Levels.rend() ? *level : nullptr;
}

void CKGameStructureBase::SetCurrentSpawnPoint(CKGameSpawnPoint* a_pSpawnPoint)
{
    m_pCurrentSpawnPoint = a_pSpawnPoint;
    m_bKeepSpawnPoint = a_pSpawnPoint && a_pSpawnPoint->IsResident();
}

void CKGameStructureBase::GoToCurrentSpawnPoint()
{
    const CKGameLevel* pLevel = m_pCurrentSpawnPoint ? m_pCurrentSpawnPoint->GetLevel() : nullptr;
    if (pLevel)
        m_pGameManager->RequestLevel(pLevel->m_i32LevelNumber, m_pCurrentSpawnPoint->m_i32Sector);
}

CKGameSpawnPoint* CKGameStructureBase::GetFirstPlace() const
{
    CKGameSpawnPoint* pFirst = nullptr;
    for (const CKGameState* pState : m_GameStates)
    {
        CKGameSpawnPoint* pPlace = pState->m_pSpawnPoint;
        if (pFirst && pPlace && pPlace->GetLevel() != pFirst->GetLevel())
            return pPlace;
        pFirst = pFirst ? pFirst : pPlace;
    }
    return pFirst;
}

void CKGameStructureBase::RestorePlayerState(CKPlayerBase& a_rPlayer)
{
    if (a_rPlayer.m_pProfileData)
        a_rPlayer.m_pProfileData->RestoreStates();
}

void CKGameStructureBase::UpdateLevels()
{
    for (CKGameLevel* pLevel : m_Levels | std::views::reverse)
        pLevel->MarkAllDone();
}

void CKGameStructureBase::ApplyCurrentLevel()
{
    if (CKGameLevel* pLevel = m_pCurrentSpawnPoint ? m_pCurrentSpawnPoint->GetLevel() : nullptr)
        pLevel->ApplyData();
}

void CKGameStructureBase::UpdateModuleTriggerDomains()
{
    for (CKGameLevel* pLevel : m_Levels | std::views::reverse)
        for (CKGameModule* pModule : pLevel->m_Modules | std::views::reverse)
            pModule->UpdateTriggerDomains();
}

void CKGameStructureBase::MarkVideoSeen(const CKBaseObject* a_pVideo)
{
    for (CKGameLevel* pLevel : m_Levels)
        if (CKGameDataItemBase* pItem = pLevel->FindItemOf(a_pVideo))
            pItem->SetDone(true);
}

bool CKGameStructureBase::IsVideoListed(const CKBaseObject* a_pVideo) const
{
    return std::ranges::any_of(m_Levels, [=](const CKGameLevel* a_pLevel) { return a_pLevel->FindItemOf(a_pVideo); });
}

bool CKGameStructureBase::IsVideoSeen(const CKBaseObject* a_pVideo) const
{
    const auto isDone = [=](const CKGameLevel* a_pLevel)
    {
        const CKGameDataItemBase* pItem = a_pLevel->FindItemOf(a_pVideo);
        return pItem && pItem->IsDone();
    };
    return !IsVideoListed(a_pVideo) || std::ranges::any_of(m_Levels, isDone);
}

void CKGameStructureBase::MarkSekensDone(const CKBaseObject* a_pSekens)
{
    if (CKGameLevel* pLevel = GetCurrentLevel())
        pLevel->MarkSekensDone(a_pSekens);
}

u32 CKGameStructureBase::CountByResident(std::optional<bool> a_bResident) const
{
    return ::CountByResident(m_GameStates, a_bResident);
}

u32 CKGameStructureBase::CountLevelsByResident(std::optional<bool> a_bResident) const
{
    return ::CountByResident(m_Levels, a_bResident);
}

u32 CKGameStructureBase::CountResidentWithTarget() const
{
    return Sum(&CKGameLevel::CountResidentWithTarget);
}

u32 CKGameStructureBase::CountActiveTargets() const
{
    return Sum(&CKGameLevel::CountActiveTargets);
}

u32 CKGameStructureBase::Sum(u32 (CKGameLevel::*a_pCount)() const) const
{
    u32 ui32Sum = 0;
    for (const CKGameLevel* pLevel : m_Levels)
        ui32Sum += (pLevel->*a_pCount)();
    return ui32Sum;
}
