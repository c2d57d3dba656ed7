#include "game/progress/CKQ4GameState.h"

#include "core/CKClass.h"
#include "engine/CKGameStateEntries.h"
#include "engine/CKSavedOrder.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "game/progress/CKQ4Player.h"

#include <numeric>

static const CKClassDescriptor<CKQ4GameState> s_Descriptor;

void CKQ4GameState::CageState::Reset()
{
    m_ui32BirdsFreed = 0;
    m_aui8Cages.clear();
}

// --- Files

void CKQ4GameState::TransferEntryLists(CKBodyIo& a_rIo, CKGameDataPart a_ePart)
{
    TransferEntries<CageState>(a_rIo, m_CageStates, a_ePart, nullptr);
    for (u8 i = 0; i < k_PickupListCount; ++i)
        TransferEntries<Entry>(a_rIo, m_aPickupStates[i], a_ePart, i == k_SpecialItems ? &Entry::m_ui8State : nullptr);
}

void CKQ4GameState::TransferData(CKBodyIo& a_rIo)
{
    Super::TransferData(a_rIo);
    TransferEntryLists(a_rIo, CKGameDataPart::Game);
    a_rIo.Fields(m_Progress);
}

void CKQ4GameState::TransferLevelData(CKBodyIo& a_rIo)
{
    Super::TransferLevelData(a_rIo);
    TransferEntryLists(a_rIo, CKGameDataPart::Level);
}

// Files count those who are still caged.
static void TransferCages(CKBodyIo& a_rIo, CKQ4GameState::CageState& a_rState)
{
    const CKQ4GameBirdZone& rZone = *a_rState.m_pObject;
    u32 ui32Caged = rZone.m_ui32BirdTotal - a_rState.m_ui32BirdsFreed;
    a_rIo.Fields(ui32Caged);
    a_rState.m_ui32BirdsFreed = rZone.m_ui32BirdTotal - std::min(ui32Caged, rZone.m_ui32BirdTotal);
    if (a_rState.m_aui8Cages.size() != rZone.m_InitialBirdStates.size())
        a_rState.m_aui8Cages = rZone.m_InitialBirdStates;
    a_rIo.Elements(a_rState.m_aui8Cages, rZone.m_InitialBirdStates.size());
}

void CKQ4GameState::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Profile))
        return;
    TransferSavedStates(a_rIo, k_ListCount, m_CageStates, TransferCages);
    for (u8 i = 0; i < k_PickupListCount; ++i)
        TransferSavedStates(a_rIo, u16(k_ListCount + 1 + i), m_aPickupStates[i],
                            [](CKBodyIo& a_rStateIo, Entry& a_rEntry) { a_rStateIo.Fields(a_rEntry.m_ui8State); });
}

void CKQ4GameState::ResetData()
{
    Super::ResetData();
    m_CageStates.clear();
    m_aPickupStates = {};
    m_Progress = {};
}

void CKQ4GameState::ReleaseLevelData()
{
    Super::ReleaseLevelData();
    ReleaseLevelEntries(m_CageStates);
    for (std::vector<Entry>& raEntries : m_aPickupStates)
        ReleaseLevelEntries(raEntries);
}

// --- The running game

void CKQ4GameState::CaptureStates()
{
    Super::CaptureStates();
    for (CageState& rState : m_CageStates)
    {
        rState.m_ui32BirdsFreed = rState.m_pObject->CountFreed();
        rState.m_aui8Cages = rState.m_pObject->m_CurrentBirdStates;
    }
    for (std::vector<Entry>& raEntries : m_aPickupStates)
        for (Entry& rEntry : raEntries)
            rEntry.m_ui8State = rEntry.m_pObject->IsDone();
}

void CKQ4GameState::RestoreStates()
{
    Super::RestoreStates();
    for (const CageState& rState : m_CageStates)
    {
        CKQ4GameBirdZone& rZone = *rState.m_pObject;
        rZone.m_ui32BirdsCaged = rZone.m_ui32BirdTotal - std::min(rState.m_ui32BirdsFreed, rZone.m_ui32BirdTotal);
        rZone.m_CurrentBirdStates = rState.m_aui8Cages.empty() ? rZone.m_InitialBirdStates : rState.m_aui8Cages;
    }
    for (const std::vector<Entry>& raEntries : m_aPickupStates)
        for (const Entry& rEntry : raEntries)
            rEntry.m_pObject->SetDone(rEntry.m_ui8State != 0);
}

void CKQ4GameState::ClearStates()
{
    Super::ClearStates();
    std::ranges::for_each(m_CageStates, &CageState::Reset);
    for (std::vector<Entry>& raEntries : m_aPickupStates)
        std::ranges::for_each(raEntries, &Entry::Reset);
}

void CKQ4GameState::CopyFrom(const CKGameState& a_rOther)
{
    Super::CopyFrom(a_rOther);
    const auto* pOther = CastTo<CKQ4GameState>(&a_rOther);
    if (!pOther)
        return;
    CopyStates(m_CageStates, pOther->m_CageStates);
    for (u8 i = 0; i < k_PickupListCount; ++i)
        CopyStates(m_aPickupStates[i], pOther->m_aPickupStates[i]);
}

void CKQ4GameState::MergeProgressIntoProfile() const
{
    if (const CKQ4GameManager* pGame = CKQ4GameManager::Get())
        pGame->GetCurrentPlayer()->MergeProgress(m_Progress);
}

void CKQ4GameState::SetCageRemaining(const CKQ4GameBirdZone& a_rZone, u32 a_ui32Birds)
{
    const auto state = std::ranges::find(m_CageStates, &a_rZone, &CageState::m_pObject);
    if (state != m_CageStates.end())
        state->m_ui32BirdsFreed = a_rZone.m_ui32BirdTotal - std::min(a_ui32Birds, a_rZone.m_ui32BirdTotal);
}

u32 CKQ4GameState::CountFreedBirds() const
{
    return std::accumulate(m_CageStates.begin(), m_CageStates.end(), 0u,
                           [](u32 a_ui32Sum, const CageState& a_rState)
                           { return a_ui32Sum + a_rState.m_ui32BirdsFreed; });
}

u32 CKQ4GameState::CountBirds() const
{
    return std::accumulate(m_CageStates.begin(), m_CageStates.end(), 0u,
                           [](u32 a_ui32Sum, const CageState& a_rState)
                           { return a_ui32Sum + a_rState.m_pObject->m_ui32BirdTotal; });
}
