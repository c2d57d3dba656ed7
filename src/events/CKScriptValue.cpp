#include "events/CKScriptValue.h"

#include "core/CKBodyIo.h"

void CKScriptValue::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_eType);
    if (a_rIo.IsReading())
    {
        m_Value = {};
        m_pObject = nullptr;
    }
    if (m_eType == k_Bool)
    {
        u8 ui8Value = static_cast<u8>(m_Value.m_ui32);
        a_rIo.Fields(ui8Value);
        m_Value = ui8Value * 0x01010101u; // in every byte, as receivers expect it
    }
    else if (m_eType == k_Object)
        a_rIo.Fields(m_pObject);
    else if (m_eType == k_Int || m_eType == k_Float)
        a_rIo.Fields(m_Value.m_ui32);
}
