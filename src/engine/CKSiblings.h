#pragma once

// The members or child groups of a group, for a range-based for loop. The one at hand may leave the group meanwhile.

#include "engine/CKSectorObjectBase.h"

template <class T>
class CKSiblings
{
public:
    class Iterator
    {
    public:
        explicit Iterator(T* a_pObject) : m_pObject(a_pObject), m_pNext(GetNext(a_pObject)) {}

        T* operator*() const { return m_pObject; }
        Iterator& operator++()
        {
            m_pObject = m_pNext;
            m_pNext = GetNext(m_pObject);
            return *this;
        }
        bool operator!=(const Iterator& a_rOther) const { return m_pObject != a_rOther.m_pObject; }

    private:
        static T* GetNext(T* a_pObject) { return a_pObject ? static_cast<T*>(a_pObject->m_pNextSibling) : nullptr; }

        T* m_pObject;
        T* m_pNext;
    };

    explicit CKSiblings(T* a_pFirst) : m_pFirst(a_pFirst) {}

    Iterator begin() const { return Iterator(m_pFirst); }
    Iterator end() const { return Iterator(nullptr); }
    bool IsEmpty() const { return !m_pFirst; }

private:
    T* m_pFirst;
};
