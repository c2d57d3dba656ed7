#include "levelobjects/CKProjectileAccessor.h"

#include "core/CKClass.h"
#include "levelobjects/CKProjectileTypeBase.h"

static const CKClassDescriptor<CKProjectileAccessor> s_Descriptor;

void CKProjectileAccessor::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pType);
}
