#include "engine/CKLocTextAccessor.h"

#include "core/CKClass.h"
#include "core/CKUtils.h"
#include "engine/CKLocText.h"

static const CKClassDescriptor<CKLocTextAccessor> s_Descriptor;

void CKLocTextAccessor::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u32 ui32Count = static_cast<u32>(m_apTexts.size());
    a_rIo.Fields(ui32Count);
    if (ui32Count > 1)
    {
        a_rIo.Elements(m_apTexts, ui32Count);
        return;
    }
    CKLocText* pText = m_apTexts.empty() ? nullptr : m_apTexts[0]; // stored even if there is none
    a_rIo.Fields(pText);
    if (a_rIo.IsReading())
        m_apTexts.assign(1, pText);
}

const CKLocText* CKLocTextAccessor::GetText(std::size_t a_Index) const
{
    return m_apTexts.size() == 1 ? m_apTexts[0] : GetListItem(m_apTexts, a_Index);
}
