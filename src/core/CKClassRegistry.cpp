#include "core/CKClassRegistry.h"

#include "core/CKCore.h"
#include "core/CKYellowPages.h"

#include <cstdio>
#include <cstdlib>
#include <cxxabi.h>
#include <memory>
#include <string>

namespace
{
using DebugName = char[32];

const char* FormatDebugName(DebugName& a_rBuffer, u32 a_ui32Category, u32 a_ui32ClassId)
{
    std::snprintf(a_rBuffer, sizeof(a_rBuffer), "Type '%u', Id '%u'", a_ui32Category, a_ui32ClassId);
    return a_rBuffer;
}

std::string GetReadableName(const CKClassEntry& a_rEntry)
{
    int status = 0;
    const std::unique_ptr<char, decltype(&std::free)> pName(
        abi::__cxa_demangle(a_rEntry.m_szTypeName, nullptr, nullptr, &status), std::free);
    return pName ? pName.get() : a_rEntry.m_szTypeName;
}
} // namespace

void CKClassRegistry::Register(const CKClassEntry& a_rEntry)
{
    const CKClassEntry* pTaken = Find(a_rEntry.m_ui16Category, a_rEntry.m_ui16ClassId);
    if (pTaken && pTaken->m_pCreate != a_rEntry.m_pCreate)
    {
        std::fprintf(stderr, "The classes %s and %s have the same id: category %u, class %u.\n",
                     GetReadableName(*pTaken).c_str(), GetReadableName(a_rEntry).c_str(), a_rEntry.m_ui16Category,
                     a_rEntry.m_ui16ClassId);
        std::abort();
    }
    Replace(a_rEntry);
}

void CKClassRegistry::Replace(const CKClassEntry& a_rEntry)
{
    assert(a_rEntry.m_ui16Category < k_ui32CategoryCount);
    std::vector<CKClassEntry>& raEntries = m_aCategories[a_rEntry.m_ui16Category];
    if (a_rEntry.m_ui16ClassId >= raEntries.size())
        raEntries.resize(a_rEntry.m_ui16ClassId + 1u);
    raEntries[a_rEntry.m_ui16ClassId] = a_rEntry;
}

const CKClassEntry* CKClassRegistry::Find(u32 a_ui32Category, u32 a_ui32ClassId) const
{
    if (a_ui32Category >= k_ui32CategoryCount || a_ui32ClassId >= m_aCategories[a_ui32Category].size())
        return nullptr;
    const CKClassEntry& rEntry = m_aCategories[a_ui32Category][a_ui32ClassId];
    return rEntry.m_pCreate ? &rEntry : nullptr;
}

bool CKClassRegistry::IsRegistered(u32 a_ui32Category, u32 a_ui32ClassId) const
{
    return Find(a_ui32Category, a_ui32ClassId) != nullptr;
}

bool CKClassRegistry::IsFileOwned(u32 a_ui32Category, u32 a_ui32ClassId) const
{
    const CKClassEntry* pEntry = Find(a_ui32Category, a_ui32ClassId);
    return pEntry && pEntry->m_bFileOwned;
}

u32 CKClassRegistry::GetLastClassId(u32 a_ui32Category) const
{
    std::size_t count = m_aCategories[a_ui32Category].size();
    return count == 0 ? 0 : static_cast<u32>(count - 1);
}

CKRegisteredBase* CKClassRegistry::Create(u32 a_ui32Category, u32 a_ui32ClassId) const
{
    const CKClassEntry* pEntry = Find(a_ui32Category, a_ui32ClassId);
    return pEntry ? pEntry->m_pCreate() : nullptr;
}

CKRegisteredBase* CKClassRegistry::CreateArray(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Count,
                                               u16* a_pui16ElementSize) const
{
    const CKClassEntry* pEntry = Find(a_ui32Category, a_ui32ClassId);
    return pEntry ? pEntry->m_pCreateArray(a_ui32Count, a_pui16ElementSize) : nullptr;
}

void CKClassRegistry::DestroyObject(CKRegisteredBase* a_pObject) const
{
    if (a_pObject)
        Find(a_pObject->GetCategory(), a_pObject->GetClassId())->m_pDestroy(a_pObject);
}

void CKClassRegistry::DestroyArray(CKRegisteredBase* a_pFirst) const
{
    if (a_pFirst)
        Find(a_pFirst->GetCategory(), a_pFirst->GetClassId())->m_pDestroyArray(a_pFirst);
}

const char* CKClassRegistry::GetClassDebugName(u32 a_ui32Category, u32 a_ui32ClassId) const
{
    static DebugName s_Buffer;
    return IsRegistered(a_ui32Category, a_ui32ClassId) ? FormatDebugName(s_Buffer, a_ui32Category, a_ui32ClassId)
                                                       : nullptr;
}

const char* CKClassRegistry::GetObjectDebugName(const CKRegisteredBase* a_pObject) const
{
    static DebugName s_Buffer;
    u32 ui32Category = a_pObject->GetCategory();
    u32 ui32ClassId = a_pObject->GetClassId();
    return IsRegistered(ui32Category, ui32ClassId) ? FormatDebugName(s_Buffer, ui32Category, ui32ClassId) : nullptr;
}

CKRegisteredBase* CreateObjectById(CKFullClassId a_FullId)
{
    return CreateObject(GetCategoryOf(a_FullId), GetClassIdOf(a_FullId));
}

CKRegisteredBase* CreateObject(u32 a_ui32Category, u32 a_ui32ClassId)
{
    return Pages().m_pClassRegistry->Create(a_ui32Category, a_ui32ClassId);
}

void DestroyObject(CKRegisteredBase* a_pObject)
{
    Pages().m_pClassRegistry->DestroyObject(a_pObject);
}

const char* GetClassDebugName(u32 a_ui32Category, u32 a_ui32ClassId)
{
    return Pages().m_pClassRegistry->GetClassDebugName(a_ui32Category, a_ui32ClassId);
}

const char* GetObjectDebugName(const CKRegisteredBase* a_pObject)
{
    return Pages().m_pClassRegistry->GetObjectDebugName(a_pObject);
}

void RegisterClass(const CKClassEntry& a_rEntry)
{
    InitCore();
    Pages().m_pClassRegistry->Register(a_rEntry);
}
