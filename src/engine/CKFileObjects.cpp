#include "engine/CKFileObjects.h"

#include "core/CKClassRegistry.h"
#include "core/CKYellowPages.h"
#include "engine/CKGlobalObjects.h"

#include <algorithm>

void CKFileObjects::Create(CKFullClassId a_ClassId, u32 a_ui32Count)
{
    const CKClassRegistry& rRegistry = *Pages().m_pClassRegistry;
    const u32 ui32Category = GetCategoryOf(a_ClassId);
    const u32 ui32ClassId = GetClassIdOf(a_ClassId);
    // A second manager or service, created by a damaged file, would take the place of the first.
    if (a_ui32Count == 0 || !rRegistry.IsFileOwned(ui32Category, ui32ClassId))
        return;
    m_pFirstCreated =
        static_cast<CKBaseObject*>(rRegistry.CreateArray(ui32Category, ui32ClassId, a_ui32Count, &m_ui16ElementSize));
    m_ui32CreatedCount = m_pFirstCreated ? a_ui32Count : 0;
}

void CKFileObjects::Find(CKFullClassId a_ClassId, u32 a_ui32Count)
{
    for (u32 i = 0; i < a_ui32Count; ++i)
    {
        CKRegisteredBase* pObject = FindGlobalObject(GetCategoryOf(a_ClassId), GetClassIdOf(a_ClassId), i);
        // What exists once answers to every index. A second body would free what the first has handed out.
        Add(i == 0 || pObject != GetObject(0) ? CastTo<CKBaseObject>(pObject) : nullptr);
    }
}

void CKFileObjects::Destroy()
{
    Pages().m_pClassRegistry->DestroyArray(m_pFirstCreated);
    *this = {};
}

u32 CKFileObjects::FindIndex(const CKBaseObject* a_pObject) const
{
    const std::size_t offset =
        reinterpret_cast<std::uintptr_t>(a_pObject) - reinterpret_cast<std::uintptr_t>(m_pFirstCreated);
    if (offset < std::size_t(m_ui32CreatedCount) * m_ui16ElementSize)
        return static_cast<u32>(offset / m_ui16ElementSize);
    const auto found = std::find(m_apObjects.begin(), m_apObjects.end(), a_pObject);
    return found != m_apObjects.end() ? static_cast<u32>(found - m_apObjects.begin()) : k_ui32None;
}
