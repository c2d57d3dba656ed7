#pragma once

// Lists of what a game state keeps: an entry has its object as m_pObject, and beside it what has become of that.

#include "engine/CKGameDataList.h"

// Without a state, the file only says which objects there are. In a level's file, the position of an entry's end stands
// before its state, as before a body.
template <class Entry>
void TransferEntries(CKBodyIo& a_rIo, std::vector<Entry>& a_raEntries, CKGameDataPart a_ePart, u8 Entry::*a_pState)
{
    std::vector<Entry> aPart;
    if (!a_rIo.IsReading())
        std::ranges::copy_if(a_raEntries, std::back_inserter(aPart),
                             [a_ePart](const Entry& a_rEntry)
                             { return a_rEntry.m_pObject->IsResident() == (a_ePart == CKGameDataPart::Game); });
    a_rIo.CountedRecords<u32>(aPart,
                              [=](CKBodyIo& a_rEntryIo, Entry& a_rEntry)
                              {
                                  a_rEntryIo.Fields(a_rEntry.m_pObject);
                                  if (a_ePart == CKGameDataPart::Level)
                                      a_rEntryIo.Unused<u32>(a_rEntryIo.Tell() + sizeof(u32) + (a_pState ? 1 : 0));
                                  if (a_pState)
                                      a_rEntryIo.Fields(a_rEntry.*a_pState);
                              });
    if (a_rIo.IsReading())
        for (Entry& rEntry : aPart)
            if (rEntry.m_pObject && std::ranges::count(a_raEntries, rEntry.m_pObject, &Entry::m_pObject) == 0)
                a_raEntries.push_back(std::move(rEntry));
}

// Not the objects: a level may have added its own to one list only, and won't take them out of the other.
template <class Entry>
void CopyStates(std::vector<Entry>& a_raTo, const std::vector<Entry>& a_raFrom)
{
    for (const Entry& rFrom : a_raFrom)
        if (const auto to = std::ranges::find(a_raTo, rFrom.m_pObject, &Entry::m_pObject); to != a_raTo.end())
            *to = rFrom;
}

template <class Entry>
void ReleaseLevelEntries(std::vector<Entry>& a_raEntries)
{
    std::erase_if(a_raEntries, [](const Entry& a_rEntry) { return !a_rEntry.m_pObject->IsResident(); });
}
