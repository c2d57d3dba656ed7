#include "render/CAnimationDictionary.h"

#include "core/CKClass.h"
#include "render/CAnimationManager.h"

static const CKClassDescriptor<CAnimationDictionary> s_Descriptor;

void CAnimationDictionary::Unload()
{
    m_pEntries.clear();
}

void CAnimationDictionary::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui32Rows, m_ui32Columns);
    if (m_ui32Rows == 0)
        return m_aui32References.clear();
    a_rIo.Elements(m_aui32References, u64(m_ui32Rows) * m_ui32Columns);
    a_rIo.Fields(m_ui32Value, m_ui8Value);
}

void CAnimationDictionary::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext != CKLoadContext::Level)
        return;
    m_pEntries.clear();
    for (u32 ui32Reference : m_aui32References)
        m_pEntries.push_back(Pages().m_pAnimationManager->GetAnimation(ui32Reference));
}
