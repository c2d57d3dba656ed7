#include "sample/levels/trials/Bursts.h"

#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "authoring/World.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/particles/CKParticlesCpnt.h"
#include "fx/particles/CKSrvFxParticlesAccessor.h"

CParticlesNodeFx* AddBurst(SampleLevel& a_rLevel, const Burst& a_rBurst)
{
    auto pEmitter = std::make_unique<gfx::Emitter>(2 * a_rBurst.m_ui8Count);
    pEmitter->m_fLife = a_rBurst.m_fLife;
    pEmitter->m_fLifeVariation = 0.3f * a_rBurst.m_fLife;
    pEmitter->m_vBox = {0.5f, 0.1f, 0.5f};
    pEmitter->m_fSpeed = a_rBurst.m_fSpeed;
    pEmitter->m_fSpeedVariation = 0.4f * a_rBurst.m_fSpeed;
    pEmitter->m_vDirectionVariation = {a_rBurst.m_fSpread, 0, a_rBurst.m_fSpread};
    pEmitter->m_vForce = {0, -a_rBurst.m_fWeight, 0};
    pEmitter->m_StartColour = a_rBurst.m_Colour;
    pEmitter->m_EndColour = a_rBurst.m_Colour;
    pEmitter->m_EndColour.a = 0.0f;
    const CKVector2 vSize = {a_rBurst.m_fSize, a_rBurst.m_fSize};
    pEmitter->m_Sizes = {vSize, vSize * 0.4f, vSize, vSize * 0.4f};
    CParticlesNodeFx* pNode = AddBurstSource(a_rLevel, std::move(pEmitter), a_rLevel.AddTexture("drop", PaintDrop()))
                                  ->m_pTarget->m_pParticleNode;
    pNode->m_ui8PerEmission = a_rBurst.m_ui8Count;
    return pNode;
}
