#include "fx/particles/CKParticlesCpnt.h"

#include "core/CKClass.h"
#include "fx/nodes/CParticlesNodeFx.h"

static const CKClassDescriptor<CKParticlesCpnt> s_Descriptor;

void CKParticlesCpnt::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pParticleNode);
}

void CKParticlesCpnt::EmitBurst(const CKVector3&, const CKVector3&, const CKParticleSettings*) {}

void CKParticlesCpnt::Start() {}
void CKParticlesCpnt::Update() {}
void CKParticlesCpnt::ClearParticles() {}
