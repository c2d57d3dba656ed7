#include "engine/CKGameState.h"

#include "core/CKClass.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKGameStateEntries.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKSavedOrder.h"
#include "engine/CKSavingManager.h"

static const CKClassDescriptor<CKGameState> s_Descriptor;

// The others go with their level.
static CKGameSpawnPoint* KeepIfResident(CKGameSpawnPoint* a_pSpawnPoint)
{
    return a_pSpawnPoint && a_pSpawnPoint->IsResident() ? a_pSpawnPoint : nullptr;
}

void CKGameState::TransferData(CKBodyIo& a_rIo)
{
    Super::TransferData(a_rIo);
    a_rIo.Fields(m_pOwner, m_pSpawnPoint);
    for (std::vector<Entry>& raEntries : m_aLists)
        TransferEntries(a_rIo, raEntries, CKGameDataPart::Game, &Entry::m_ui8State);
    a_rIo.Fields(m_pExtra);
}

void CKGameState::TransferLevelData(CKBodyIo& a_rIo)
{
    Super::TransferLevelData(a_rIo);
    for (std::vector<Entry>& raEntries : m_aLists)
        TransferEntries(a_rIo, raEntries, CKGameDataPart::Level, &Entry::m_ui8State);
}

// A saved game can be loaded in any level: it holds nothing that belongs to one.
void CKGameState::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Profile))
        return;
    const u32 ui32Start = a_rIo.Tell();
    a_rIo.Fields(m_pSpawnPoint);
    const bool bNamesPlace = a_rIo.Tell() - ui32Start > sizeof(CKObjectRef);
    if (a_rIo.IsReading())
        m_pSpawnPoint = KeepIfResident(m_pSpawnPoint);
    if (a_rIo.IsReading() && !m_pSpawnPoint && bNamesPlace && m_pOwner) // the game doesn't have it any more
        m_pSpawnPoint = KeepIfResident(m_pOwner->GetFirstPlace());
    for (const List eList : {k_Modules, k_Items, k_Sekens, k_Levels})
        TransferSavedStates(a_rIo, eList, m_aLists[eList],
                            [](CKBodyIo& a_rStateIo, Entry& a_rEntry) { a_rStateIo.Fields(a_rEntry.m_ui8State); });
}

void CKGameState::ResetData()
{
    Super::ResetData();
    m_pSpawnPoint = nullptr;
    m_aLists = {};
}

void CKGameState::ReleaseLevelData()
{
    Super::ReleaseLevelData();
    for (std::vector<Entry>& raEntries : m_aLists)
        ReleaseLevelEntries(raEntries);
}

void CKGameState::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::Profile && (m_ui32Flags & k_SaveSpawnPoint) != 0 && KeepIfResident(m_pSpawnPoint))
        Pages().m_pSavingManager->AddObject(m_pSpawnPoint);
}

bool CKGameState::IsActive() const
{
    return m_pSpawnPoint && m_pSpawnPoint->IsActive();
}

void CKGameState::CaptureStates()
{
    m_pSpawnPoint = KeepIfResident(m_pOwner ? m_pOwner->m_pCurrentSpawnPoint : nullptr);
    for (std::vector<Entry>& raEntries : m_aLists)
        for (Entry& rEntry : raEntries)
            rEntry.m_ui8State = rEntry.m_pObject->IsDone();
}

void CKGameState::RestoreStates()
{
    if (m_pOwner)
        m_pOwner->SetCurrentSpawnPoint(m_pSpawnPoint);
    for (const std::vector<Entry>& raEntries : m_aLists)
        for (const Entry& rEntry : raEntries)
            rEntry.m_pObject->SetDone(rEntry.m_ui8State != 0);
}

void CKGameState::ClearStates()
{
    m_pSpawnPoint = nullptr;
    for (std::vector<Entry>& raEntries : m_aLists)
        for (Entry& rEntry : raEntries)
            rEntry.m_ui8State = 0;
}

void CKGameState::CopyFrom(const CKGameState& a_rOther)
{
    m_pSpawnPoint = KeepIfResident(a_rOther.m_pSpawnPoint);
    for (std::size_t i = 0; i < m_aLists.size(); ++i)
        CopyStates(m_aLists[i], a_rOther.m_aLists[i]);
}

u32 CKGameState::CountDoneModules() const
{
    return static_cast<u32>(std::ranges::count_if(m_aLists[k_Modules],
                                                  [](const Entry& a_rEntry)
                                                  {
                                                      const auto* pModule = CastTo<CKGameModule>(a_rEntry.m_pObject);
                                                      return pModule && pModule->IsTarget() && a_rEntry.m_ui8State == 1;
                                                  }));
}
