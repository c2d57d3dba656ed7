#include "showcase/CKHkShowEmitters.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "render/CNode.h"
#include "render/CParticleGeometry.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowEmitters> s_Descriptor;

namespace
{
void Advance(gfx::Atomic& a_rAtomic, f32 a_fSeconds)
{
    a_rAtomic.m_pEmitter->Update(a_rAtomic, a_fSeconds);
    // The sphere holds only the particles' centres.
    f32 largest = 0.0f;
    const gfx::ParticleTank& rTank = *a_rAtomic.m_pTank;
    for (std::size_t i = 0; i < rTank.m_ui32Active && i < rTank.m_aSizes.size(); ++i)
        largest = std::max({largest, rTank.m_aSizes[i].x, rTank.m_aSizes[i].y});
    a_rAtomic.m_Sphere.radius += largest;
}
} // namespace

void CKHkShowEmitters::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode)
        return;
    for (CGeometry* pGeometry = m_pNode->m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
    {
        const auto* pParticles = CastTo<CParticleGeometry>(pGeometry);
        const gfx::Emitter* pEmitter = pParticles ? pParticles->GetEmitter() : nullptr;
        if (!pEmitter)
            continue;
        if (pEmitter->GetLiveCount() == 0) // just loaded: nobody shall see it begin
        {
            m_pNode->UpdateWorldMatrix();
            Advance(*pGeometry->m_pAtomic, pEmitter->m_fLife);
        }
        else if (m_pNode->IsInPicture())
        {
            Advance(*pGeometry->m_pAtomic, a_rTimer.FrameTime());
        }
    }
}
