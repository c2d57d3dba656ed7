#include "fx/particles/CKSrvFxParticlesAccessor.h"

#include "core/CKClass.h"
#include "fx/particles/CKParticlesCpnt.h"

static const CKClassDescriptor<CKSrvFxParticlesAccessor> s_Descriptor;

void CKSrvFxParticlesAccessor::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pTarget);
}
