#pragma once

// Conditions and domains form trees, which are walked by recursion. A member belongs to the first one that lists it: a
// damaged file may list it twice, or below itself.

#include "core/CKLinks.h"

#include <vector>

// Before a list is read, and when its file goes.
template <class T>
void ReleaseChildren(std::vector<T*>& a_rapChildren)
{
    for (T* pChild : a_rapChildren)
        pChild->m_pParent = nullptr;
    a_rapChildren.clear();
}

// When it has been read.
template <class T>
void ClaimChildren(T& a_rParent, std::vector<T*>& a_rapChildren)
{
    const auto isForeign = [&](T* a_pChild)
    {
        if (!a_pChild || a_pChild->m_pParent)
            return true;
        a_pChild->m_pParent = &a_rParent;
        return false;
    };
    std::erase_if(a_rapChildren, isForeign);
}

// When all have been read.
template <class T>
void CutDeepChildren(T& a_rParent, std::vector<T*>& a_rapChildren)
{
    if (IsTooDeep(&a_rParent, &T::m_pParent))
        ReleaseChildren(a_rapChildren);
}
