#include "levelobjects/CKTelepherTowedCpnt.h"

#include "core/CKClass.h"
#include "fx/nodes/CParticlesNodeFx.h"

static const CKClassDescriptor<CKTelepherTowedCpnt> s_Descriptor;

void CKTelepherTowedCpnt::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_pParticles);
}

void CKTelepherTowedCpnt::AddTrailPoint(const CKVector3& a_vPoint) const
{
    if (m_pParticles)
        m_pParticles->AddTrailParticle(a_vPoint);
}
