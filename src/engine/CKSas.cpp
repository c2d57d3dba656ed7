#include "engine/CKSas.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"

static const CKClassDescriptor<CKSas> s_Descriptor;

void CKSas::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_i32SectorA, m_i32SectorB, m_BoxA, m_BoxB);
}
