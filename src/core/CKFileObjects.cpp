#include "core/CKFileObjects.h"

#include "core/CKClassRegistry.h"
#include "core/CKYellowPages.h"

#include <algorithm>

// A second manager or service, created by a damaged file, would take the place of the first.
static bool LivesOutsideFiles(CKFullClassId a_ClassId)
{
    CKFileObjects found;
    found.Find(a_ClassId, 1);
    return found.GetObject(0) && found.GetObject(0)->IsFileOwned() == 0;
}

void CKFileObjects::Create(CKFullClassId a_ClassId, u32 a_ui32Count)
{
    if (a_ui32Count == 0 || LivesOutsideFiles(a_ClassId))
        return;
    const CKClassRegistry& rRegistry = *Pages().m_pClassRegistry;
    const CKYellowPages pages = Pages();
    CKRegisteredBase* pFirst =
        rRegistry.CreateArray(GetCategoryOf(a_ClassId), GetClassIdOf(a_ClassId), a_ui32Count, &m_ui16ElementSize);
    if (auto* pObject = CastTo<CKBaseObject>(pFirst); pObject && pObject->IsFileOwned() != 0)
    {
        m_pFirstCreated = pObject;
        m_ui32CreatedCount = a_ui32Count;
    }
    else if (pFirst) // parts of the engine that files can't find, such as the renderer
    {
        rRegistry.DestroyArray(pFirst);
        Pages() = pages;
    }
}

void CKFileObjects::Find(CKFullClassId a_ClassId, u32 a_ui32Count)
{
    for (u32 i = 0; i < a_ui32Count; ++i)
    {
        CKRegisteredBase* pObject = nullptr;
        Pages().GetObject(GetCategoryOf(a_ClassId), GetClassIdOf(a_ClassId), i, pObject);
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
