#pragma once

// For lists that are linked through a field of their members. A damaged file may close one into a ring, and nobody
// would find its end.

// Takes the object out of the list, if it is in it.
template <class T, class Base>
void UnlinkFrom(T*& a_rpFirst, Base* Base::*a_pNext, T* a_pObject)
{
    Base* pFirst = a_rpFirst;
    Base** ppLink = &pFirst;
    while (*ppLink && *ppLink != a_pObject)
        ppLink = &((*ppLink)->*a_pNext);
    if (*ppLink)
    {
        *ppLink = a_pObject->*a_pNext;
        a_pObject->*a_pNext = nullptr;
    }
    a_rpFirst = static_cast<T*>(pFirst);
}

// Where a slow and a fast walker meet: in the ring, as far before its first member as the list's head is. Null when the
// list ends.
template <class T>
T* FindMeetingInRing(const T* a_pFirst, T* T::*a_pNext)
{
    const T* pSlow = a_pFirst;
    const T* pFast = a_pFirst;
    while (pFast && pFast->*a_pNext)
    {
        T* pAhead = pFast->*a_pNext->*a_pNext;
        pSlow = pSlow->*a_pNext;
        if (pAhead == pSlow)
            return pAhead;
        pFast = pAhead;
    }
    return nullptr;
}

// Also true of a ring. For chains that are walked by recursion, such as a node's ancestors.
template <class T>
bool IsTooDeep(const T* a_pFirst, T* T::*a_pNext)
{
    constexpr int k_iDeepest = 200;
    for (int i = 0; a_pFirst && i < k_iDeepest; ++i)
        a_pFirst = a_pFirst->*a_pNext;
    return a_pFirst != nullptr;
}

// The list keeps every member, and ends with the one that led back.
template <class T>
void CutRing(T* a_pFirst, T* T::*a_pNext)
{
    T* pInRing = FindMeetingInRing(a_pFirst, a_pNext);
    if (!pInRing)
        return;
    T* pEntry = a_pFirst;
    for (; pEntry != pInRing; pEntry = pEntry->*a_pNext)
        pInRing = pInRing->*a_pNext;
    while (pInRing->*a_pNext != pEntry)
        pInRing = pInRing->*a_pNext;
    pInRing->*a_pNext = nullptr;
}
