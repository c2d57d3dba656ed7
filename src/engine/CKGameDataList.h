#pragma once

// Lists of progress objects. The game file fills them with resident ones; what the loaded level adds isn't resident and
// goes with it.

#include "core/CKBodyIo.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <vector>

enum class CKGameDataPart : bool
{
    Level,
    Game,
};

template <class T>
void TransferItems(CKBodyIo& a_rIo, std::vector<T*>& a_rapItems, CKGameDataPart a_ePart)
{
    std::vector<T*> apPart;
    if (!a_rIo.IsReading())
        std::ranges::copy_if(a_rapItems, std::back_inserter(apPart),
                             [a_ePart](const T* a_pItem)
                             { return a_pItem->IsResident() == (a_ePart == CKGameDataPart::Game); });
    a_rIo.Counted<u32>(apPart);
    if (a_rIo.IsReading())
        for (T* pItem : apPart)
            if (pItem && std::ranges::count(a_rapItems, pItem) == 0) // a resident one would come again with every visit
                a_rapItems.push_back(pItem);
}

template <class T>
void ReleaseLevelItems(std::vector<T*>& a_rapItems)
{
    std::erase_if(a_rapItems, [](const T* a_pItem) { return !a_pItem->IsResident(); });
}

// All of them, or those that are resident or not.
template <class T>
u32 CountByResident(const std::vector<T*>& a_rapItems, std::optional<bool> a_bResident)
{
    const auto counts = [=](const T* a_pItem) { return !a_bResident || a_pItem->IsResident() == *a_bResident; };
    return static_cast<u32>(std::ranges::count_if(a_rapItems, counts));
}
