#pragma once

// Ends a linked list that a damaged file has closed into a ring, so that walking it ends.
template <class T>
void CutRing(T* a_pFirst, T* T::*a_pNext)
{
    T* pSlow = a_pFirst;
    T* pFast = a_pFirst;
    do
    {
        if (!pFast || !(pFast->*a_pNext))
            return;
        pSlow = pSlow->*a_pNext;
        pFast = pFast->*a_pNext->*a_pNext;
    } while (pSlow != pFast);

    // Both are in the ring now, as far from its first element as the list's head is.
    for (pSlow = a_pFirst; pSlow != pFast; pSlow = pSlow->*a_pNext)
        pFast = pFast->*a_pNext;
    while (pFast->*a_pNext != pSlow)
        pFast = pFast->*a_pNext;
    pFast->*a_pNext = nullptr;
}
