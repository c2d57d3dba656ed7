#pragma once

// For lists that are linked through a field of their members.

// Such a list comes from a damaged file; nobody would find its end.
template <class T>
bool LeadsInCircle(const T* a_pFirst, T* T::*a_pNext)
{
    const T* pSlow = a_pFirst;
    const T* pFast = a_pFirst;
    while (pFast && pFast->*a_pNext)
    {
        pFast = pFast->*a_pNext->*a_pNext;
        pSlow = pSlow->*a_pNext;
        if (pFast == pSlow)
            return true;
    }
    return false;
}
