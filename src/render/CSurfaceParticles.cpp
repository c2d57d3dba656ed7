#include "render/CSurfaceParticles.h"

#include "core/CKBodyIo.h"
#include "render/CParticleGeometry.h"

void CSurfaceParticles::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_eFade, m_fNear, m_fFar, m_ui32Reserved, m_pDrawer, m_pParticles);
}
