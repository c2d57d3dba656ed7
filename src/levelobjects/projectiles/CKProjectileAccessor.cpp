#include "levelobjects/projectiles/CKProjectileAccessor.h"

#include "core/CKClass.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"

static const CKClassDescriptor<CKProjectileAccessor> s_Descriptor;

void CKProjectileAccessor::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pType);
}
