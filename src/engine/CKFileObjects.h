#pragma once

// The objects of one class that a file lists, by their index in it.

#include "core/CKBaseObject.h"

#include <vector>

class CKFileObjects
{
public:
    static constexpr u32 k_ui32None = 0xFFFFFFFF;

    // Makes new ones, in one block. There are none of a class that doesn't exist, or that isn't a file's to make.
    void Create(CKFullClassId a_ClassId, u32 a_ui32Count);
    // Takes those that exist already, whatever file is loaded.
    void Find(CKFullClassId a_ClassId, u32 a_ui32Count);
    void Add(CKBaseObject* a_pObject) { m_apObjects.push_back(a_pObject); }
    void Destroy(); // the new ones

    CKBaseObject* GetObject(u32 a_ui32Index) const // null where there is none
    {
        if (a_ui32Index < m_ui32CreatedCount)
            return reinterpret_cast<CKBaseObject*>(reinterpret_cast<std::byte*>(m_pFirstCreated) +
                                                   std::size_t(a_ui32Index) * m_ui16ElementSize);
        return a_ui32Index < m_apObjects.size() ? m_apObjects[a_ui32Index] : nullptr;
    }
    u32 FindIndex(const CKBaseObject* a_pObject) const;

private:
    CKBaseObject* m_pFirstCreated = nullptr;
    u32 m_ui32CreatedCount = 0;
    u16 m_ui16ElementSize = 0;
    std::vector<CKBaseObject*> m_apObjects; // the others
};
