#pragma once

// Creates and destroys objects by class number: a table per category, indexed by class id.

#include "core/CKBaseObject.h"
#include "core/CKMemory.h"

#include <array>
#include <cassert>
#include <new>
#include <type_traits>
#include <typeinfo>
#include <vector>

struct CKClassEntry
{
    CKRegisteredBase* (*m_pCreate)() = nullptr; // null: not registered
    void (*m_pDestroy)(CKRegisteredBase* a_pObject) = nullptr;
    // An array is one block of equal-sized objects; element i stands at i * element size.
    CKRegisteredBase* (*m_pCreateArray)(u32 a_ui32Count, u16* a_pui16ElementSize) = nullptr;
    void (*m_pDestroyArray)(CKRegisteredBase* a_pFirst) = nullptr;
    u16 m_ui16ClassId = 0;
    u16 m_ui16Category = 0;
    bool m_bFileOwned = false;
    const char* m_szTypeName = ""; // as the compiler writes it
};

class CKClassRegistry
{
public:
    static constexpr u32 k_ui32CategoryCount = 15;

    // An id that another class has already ends the program with the names of both.
    void Register(const CKClassEntry& a_rEntry);
    void Replace(const CKClassEntry& a_rEntry); // another class takes the place of the one with this id
    bool IsRegistered(u32 a_ui32Category, u32 a_ui32ClassId) const;
    bool IsFileOwned(u32 a_ui32Category, u32 a_ui32ClassId) const; // only then may a file create its objects
    u32 GetLastClassId(u32 a_ui32Category) const;

    // Null for a class that nobody registered.
    CKRegisteredBase* Create(u32 a_ui32Category, u32 a_ui32ClassId) const;
    CKRegisteredBase* CreateArray(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Count,
                                  u16* a_pui16ElementSize = nullptr) const;
    void DestroyObject(CKRegisteredBase* a_pObject) const;
    void DestroyArray(CKRegisteredBase* a_pFirst) const;

    // "Type '%d', Id '%d'" in a buffer that the next call reuses; null for a class that nobody registered.
    const char* GetClassDebugName(u32 a_ui32Category, u32 a_ui32ClassId) const;
    const char* GetObjectDebugName(const CKRegisteredBase* a_pObject) const;

private:
    const CKClassEntry* Find(u32 a_ui32Category, u32 a_ui32ClassId) const;

    std::array<std::vector<CKClassEntry>, k_ui32CategoryCount> m_aCategories;
};

// The same through the service locator.
CKRegisteredBase* CreateObjectById(CKFullClassId a_FullId);
CKRegisteredBase* CreateObject(u32 a_ui32Category, u32 a_ui32ClassId);
void DestroyObject(CKRegisteredBase* a_pObject);
const char* GetClassDebugName(u32 a_ui32Category, u32 a_ui32ClassId);
const char* GetObjectDebugName(const CKRegisteredBase* a_pObject);

template <class T>
T* CreateObject()
{
    return static_cast<T*>(CreateObjectById(T::k_FullClassId));
}

// Starts the engine core if need be and registers the class.
void RegisterClass(const CKClassEntry& a_rEntry);

// One static object of this in a class's .cpp makes the class creatable.
template <class T>
class CKClassDescriptor
{
public:
    CKClassDescriptor() { RegisterClass(GetEntry()); }

    static CKClassEntry GetEntry()
    {
        static_assert(std::is_same_v<typename T::ClassSelf, T>, "the class doesn't derive from CKClass<itself, ...>");
        static_assert(!std::is_same_v<decltype(&T::IsFileOwned), u8 (T::*)() const>, "declare k_ui8FileOwned instead");
        static_assert(sizeof(T) < 0x10000, "element sizes have 16 bits");
        static_assert(GetCategoryOf(T::k_FullClassId) < CKClassRegistry::k_ui32CategoryCount);
        return {Create,
                Destroy,
                CreateArray,
                DestroyArray,
                static_cast<u16>(GetClassIdOf(T::k_FullClassId)),
                static_cast<u16>(GetCategoryOf(T::k_FullClassId)),
                T::k_ui8FileOwned != 0,
                typeid(T).name()};
    }

private:
    static constexpr std::size_t k_ArrayHeader = 16; // holds the count and keeps the elements aligned

    static CKRegisteredBase* Create()
    {
        void* pMemory = MemAlloc(sizeof(T));
        return pMemory ? new (pMemory) T : nullptr;
    }

    static void Destroy(CKRegisteredBase* a_pObject)
    {
        if (a_pObject)
        {
            T* pObject = static_cast<T*>(a_pObject);
            pObject->~T();
            MemFree(pObject);
        }
    }

    static CKRegisteredBase* CreateArray(u32 a_ui32Count, u16* a_pui16ElementSize)
    {
        if (a_pui16ElementSize)
            *a_pui16ElementSize = static_cast<u16>(sizeof(T));
        u8* pBlock = static_cast<u8*>(MemAlloc(k_ArrayHeader + std::size_t(a_ui32Count) * sizeof(T)));
        if (!pBlock)
            return nullptr;
        *reinterpret_cast<u32*>(pBlock) = a_ui32Count;
        T* pFirst = reinterpret_cast<T*>(pBlock + k_ArrayHeader);
        for (u32 i = 0; i < a_ui32Count; ++i)
            new (pFirst + i) T;
        return pFirst;
    }

    static void DestroyArray(CKRegisteredBase* a_pFirst)
    {
        if (!a_pFirst)
            return;
        T* pFirst = static_cast<T*>(a_pFirst);
        u8* pBlock = reinterpret_cast<u8*>(pFirst) - k_ArrayHeader;
        for (u32 i = *reinterpret_cast<u32*>(pBlock); i-- > 0;)
            pFirst[i].~T();
        MemFree(pBlock);
    }
};
