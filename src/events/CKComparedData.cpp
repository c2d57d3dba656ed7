#include "events/CKComparedData.h"

#include "core/CKClass.h"
#include "events/CKTrigger.h"

static const CKClassDescriptor<CKComparedData> s_Descriptor;

void CKComparedData::Unload()
{
    m_pObject = nullptr;
    m_pCallback = nullptr;
    m_Constant = {};
    m_pTrigger = nullptr;
}

void CKComparedData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui32Flags);
    if (GetSource() == k_Event)
    {
        u8 ui8EventFlags = static_cast<u8>(m_bStaysFired << 1);
        a_rIo.Fields(ui8EventFlags, m_pTrigger);
        m_bStaysFired = ui8EventFlags & 2;
    }
    else if (GetSource() == k_ObjectValue)
    {
        a_rIo.Fields(m_pObject, m_ui32Argument, m_ui32ValueNumber);
        a_rIo.Unused<u32>();
    }
    else
        a_rIo.Fields(m_Constant);
}

void CKComparedData::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext != CKLoadContext::Level)
        return;
    m_bFired = false;
    m_pCallback = nullptr;
    if (GetSource() != k_ObjectValue || !m_pObject)
        return;
    CKCallbackDescriptor descriptor(m_ui32ValueNumber);
    m_pObject->BindAction(descriptor, 0);
    m_pCallback = descriptor.m_pCallback;
}

CKMessageValue CKComparedData::GetValue() const
{
    if (GetSource() == k_Event)
        return m_bFired;
    if (GetSource() == k_ObjectValue)
        return m_pCallback ? m_pCallback(*m_pObject, m_ui32Argument) : CKMessageValue();
    return m_Constant.m_Value;
}
