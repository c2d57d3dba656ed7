#pragma once

// Saved progress holds the states of long lists one after the other, without names. The order in which the lists lay is
// kept behind the data, so that each state finds its own object again when the game's data have changed since.

#include "core/CKBodyIo.h"

#include <algorithm>

class CKSavedOrder
{
public:
    struct State
    {
        void TransferBody(CKBodyIo& a_rIo) { a_rIo.Fields(m_Object, m_ui16Size); }
        bool operator==(const State&) const = default;

        CKUniqueId m_Object;
        u16 m_ui16Size = 0; // in bytes
    };
    using List = std::vector<State>;

    // The order being read, or that being written.
    static CKSavedOrder* Get(const CKBodyIo& a_rIo);

    void TransferBody(CKBodyIo& a_rIo);
    // A list by its place in the data and its number, since an empty one takes no place.
    void Note(u32 a_ui32Position, u16 a_ui16List, const List& a_raStates);
    const List* Find(u32 a_ui32Position, u16 a_ui16List) const; // null: it lies there as it stands in the game's data
    bool IsEmpty() const { return m_aPlaces.empty(); }

private:
    struct Place
    {
        void TransferBody(CKBodyIo& a_rIo) { a_rIo.Fields(m_ui32Position, m_ui16List, m_ui16States); }

        u32 m_ui32Position = 0;
        u16 m_ui16List = 0;
        u16 m_ui16States = 0; // in m_aStates
    };

    std::vector<List> m_aStates; // each list once: all profiles hold the same
    std::vector<Place> m_aPlaces;
};

// The states of those entries whose objects are the game's, not a level's. An entry has its object as m_pObject and a
// Reset to what a new game begins with, which holds where nothing is saved. The function transfers its state. Each of a
// body's lists has a number of its own.
template <class Entry, class Function>
void TransferSavedStates(CKBodyIo& a_rIo, u16 a_ui16List, std::vector<Entry>& a_raEntries, Function a_TransferState)
{
    CKSavedOrder* const pOrder = CKSavedOrder::Get(a_rIo);
    const u32 ui32Start = a_rIo.Tell();
    const CKSavedOrder::List* const paSaved =
        pOrder && a_rIo.IsReading() ? pOrder->Find(ui32Start, a_ui16List) : nullptr;
    CKSavedOrder::List aStates;
    for (Entry& rEntry : a_raEntries)
    {
        if (!rEntry.m_pObject->IsResident())
            continue;
        if (a_rIo.IsReading())
            rEntry.Reset();
        if (paSaved)
            continue;
        const u32 ui32Position = a_rIo.Tell();
        a_TransferState(a_rIo, rEntry);
        aStates.push_back({*rEntry.m_pObject->GetUid(), static_cast<u16>(a_rIo.Tell() - ui32Position)});
    }
    if (pOrder && a_rIo.IsWriting())
        pOrder->Note(ui32Start, a_ui16List, aStates);
    if (!paSaved)
        return;
    for (const CKSavedOrder::State& rState : *paSaved)
    {
        const u32 ui32End = a_rIo.Tell() + rState.m_ui16Size;
        const auto entry = std::ranges::find_if(a_raEntries, [&](const Entry& a_rEntry)
                                                { return *a_rEntry.m_pObject->GetUid() == rState.m_Object; });
        if (entry != a_raEntries.end())
        {
            Entry saved = *entry;
            a_TransferState(a_rIo, saved);
            if (a_rIo.Tell() == ui32End) // otherwise the object itself has changed
                *entry = std::move(saved);
        }
        a_rIo.Seek(ui32End);
    }
}
