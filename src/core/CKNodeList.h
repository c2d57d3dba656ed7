#pragma once

// Singly linked lists whose nodes come from one of the shared block pools.

#include "core/CKBlockPool.h"

#include <new>
#include <type_traits>
#include <utility>

template <class T, u32 Pool>
class CKPooledList
{
    struct Node
    {
        T m_Value;
        Node* m_pNext;
    };

public:
    // Knows the node before its own, so that it can be erased.
    struct Iterator
    {
        T& operator*() const { return m_pCurrent->m_Value; }
        T* operator->() const { return &m_pCurrent->m_Value; }
        Iterator& operator++() { return *this = {m_pCurrent, m_pCurrent->m_pNext}; }
        bool operator==(const Iterator& a_rOther) const { return m_pCurrent == a_rOther.m_pCurrent; }
        explicit operator bool() const { return m_pCurrent != nullptr; } // false behind the last node

        Node* m_pPrevious = nullptr;
        Node* m_pCurrent = nullptr;
    };

    CKPooledList() = default;
    CKPooledList(const CKPooledList&) = delete;
    CKPooledList& operator=(const CKPooledList&) = delete;
    ~CKPooledList() { Clear(); }

    bool IsEmpty() const { return !m_pFirst; }
    Iterator Begin() const { return {nullptr, m_pFirst}; }
    Iterator begin() const { return Begin(); }
    Iterator end() const { return {}; }

    // The new node; none when the heap is full.
    Iterator PushFront(const T& a_rValue)
    {
        static_assert(sizeof(Node) <= k_aBlockPoolLayouts[Pool].m_ui32ElementSize, "the value needs a larger pool");
        static_assert(alignof(Node) == alignof(Node*) && std::is_trivially_destructible_v<T>);
        void* pElement = GetBlockPool(Pool).Alloc();
        if (!pElement)
            return end();
        m_pFirst = new (pElement) Node{a_rValue, m_pFirst};
        return Begin();
    }
    Iterator PushFrontPair(const auto& a_rFirst, const auto& a_rSecond) { return PushFront(T{a_rFirst, a_rSecond}); }

    // The iterator moves on to the next node.
    void Erase(Iterator& a_rAt)
    {
        Node* pNode = std::exchange(a_rAt.m_pCurrent, a_rAt.m_pCurrent->m_pNext);
        Node** ppLink = a_rAt.m_pPrevious ? &a_rAt.m_pPrevious->m_pNext : &m_pFirst;
        while (*ppLink != pNode) // nodes have been pushed in front of the iterator's
        {
            a_rAt.m_pPrevious = *ppLink;
            ppLink = &a_rAt.m_pPrevious->m_pNext;
        }
        *ppLink = pNode->m_pNext;
        GetBlockPool(Pool).Free(pNode);
    }

    Iterator EraseAt(Iterator a_At)
    {
        Erase(a_At);
        return a_At;
    }
    Iterator EraseFront() { return EraseAt(Begin()); }

    // Only the first node that has it.
    bool RemoveValue(const T& a_rValue)
    {
        for (Iterator it = Begin(); it; ++it)
            if (*it == a_rValue)
            {
                Erase(it);
                return true;
            }
        return false;
    }

    void Clear()
    {
        while (!IsEmpty())
            EraseFront();
    }

private:
    Node* m_pFirst = nullptr;
};

// For a pointer or a number, and for records as large as two of them.
template <class T>
using CKNodeList = CKPooledList<T, 1>;
template <class T>
using CKNodeList12 = CKPooledList<T, 2>;
