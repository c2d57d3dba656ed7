#include "ui/movie/CKFlashAnimation.h"

#include "core/CKClass.h"
#include "ui/movie/CKFlashUI.h"

static const CKClassDescriptor<CKFlashAnimation> s_Descriptor;

void CKFlashAnimation::Entry::TransferBody(CKBodyIo& a_rIo)
{
    constexpr std::size_t k_LongestName = 259;
    a_rIo.Fields(m_ui8Value);
    a_rIo.Text(m_sName, k_LongestName);
}

void CKFlashAnimation::Unload()
{
    Super::Unload();
    m_aEntries.clear();
}

void CKFlashAnimation::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Counted<u32>(m_aEntries);
}

void CKFlashAnimation::Reset()
{
    Super::Reset();
    for (Entry& rEntry : m_aEntries)
        rEntry.m_pObject = nullptr;
}

bool CKFlashAnimation::GetPlacement(CFlashPlacement& a_rPlacement) const
{
    for (const Entry& rEntry : m_aEntries)
        if (rEntry.m_pObject && gfx::Movie::IsShown(*rEntry.m_pObject))
            return m_pOwner->GetPlacement(*rEntry.m_pObject, 0.0f, a_rPlacement);
    return false;
}
