#include "input/CKVibrationData.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"

static const CKClassDescriptor<CKVibrationData> s_Descriptor;

void CKVibrationData::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui8Key, m_ui8Pad, m_eMode, m_fDuration, m_ui8StrongMotor, m_ui8WeakMotor);
}
