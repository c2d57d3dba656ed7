#include "engine/CKSavedOrder.h"

#include "core/CKYellowPages.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSavingManager.h"

CKSavedOrder* CKSavedOrder::Get(const CKBodyIo& a_rIo)
{
    if (a_rIo.IsReading())
        return Pages().m_pLoadingManager ? &Pages().m_pLoadingManager->m_SavedOrder : nullptr;
    return Pages().m_pSavingManager ? &Pages().m_pSavingManager->m_SavedOrder : nullptr;
}

void CKSavedOrder::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.CountedRecords<u16>(m_aStates,
                              [](CKBodyIo& a_rListIo, List& a_raStates) { a_rListIo.Counted<u16>(a_raStates); });
    a_rIo.Counted<u16>(m_aPlaces);
    const auto isThere = [this](const Place& a_rPlace) { return a_rPlace.m_ui16States < m_aStates.size(); };
    if (a_rIo.IsReading() && !std::ranges::all_of(m_aPlaces, isThere))
        a_rIo.MarkDamaged("names a list that isn't there");
}

// An object without an id can't be found again: its list stays as it stands.
void CKSavedOrder::Note(u32 a_ui32Position, u16 a_ui16List, const List& a_raStates)
{
    if (std::ranges::any_of(a_raStates, [](const State& a_rState) { return a_rState.m_Object.IsNull(); }))
        return;
    const auto states = std::ranges::find(m_aStates, a_raStates);
    m_aPlaces.push_back({a_ui32Position, a_ui16List, static_cast<u16>(states - m_aStates.begin())});
    if (states == m_aStates.end())
        m_aStates.push_back(a_raStates);
}

const CKSavedOrder::List* CKSavedOrder::Find(u32 a_ui32Position, u16 a_ui16List) const
{
    const auto place = std::ranges::find_if(
        m_aPlaces, [=](const Place& a_rPlace)
        { return a_rPlace.m_ui32Position == a_ui32Position && a_rPlace.m_ui16List == a_ui16List; });
    return place != m_aPlaces.end() ? &m_aStates[place->m_ui16States] : nullptr;
}
