#include "sample/levels/Shots.h"

#include "authoring/Copies.h"
#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "authoring/World.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/particles/CKParticlesCpnt.h"
#include "fx/particles/CKSrvFxParticlesAccessor.h"
#include "levelobjects/projectiles/CKProjectileTypeBallisticPFX.h"
#include "render/CClone.h"
#include "render/CSGRootNode.h"
#include "sample/figures/ChaffMeshes.h"

// All that are in the picture are drawn in one go.
static std::vector<CNode*> AddCopies(SampleLevel& a_rLevel, gfx::Ref<gfx::Mesh> a_pMesh, u32 a_ui32Count)
{
    CloneModel model;
    AddCloneElement(a_rLevel, model, std::move(a_pMesh));
    std::vector<CNode*> apCopies;
    while (apCopies.size() < a_ui32Count)
        apCopies.push_back(AddClone<CClone>(a_rLevel, *a_rLevel.m_pSceneRoot, model, {}));
    return apCopies;
}

// Where something bursts.
CParticlesNodeFx* Shots::AddBurst(const CKVector3& a_vColour, f32 a_fSize, f32 a_fSpeed, u8 a_ui8Count)
{
    auto pEmitter = std::make_unique<gfx::Emitter>(120);
    pEmitter->m_fLife = 0.5f;
    pEmitter->m_fLifeVariation = 0.15f;
    pEmitter->m_vBox = {0.15f, 0.15f, 0.15f};
    pEmitter->m_fSpeed = a_fSpeed;
    pEmitter->m_fSpeedVariation = 0.5f * a_fSpeed;
    pEmitter->m_vDirectionVariation = {1.0f, 0.6f, 1.0f};
    pEmitter->m_vForce = {0, -6.0f, 0};
    pEmitter->m_StartColour = {a_vColour.x, a_vColour.y, a_vColour.z, 1.0f};
    pEmitter->m_EndColour = {a_vColour.x, a_vColour.y, a_vColour.z, 0.0f};
    const CKVector2 vSize = CKVector2{1, 1} * a_fSize;
    pEmitter->m_Sizes = {vSize, vSize * 0.4f, vSize * 0.5f, {}};
    CParticlesNodeFx* pNode = AddBurstSource(m_rLevel, std::move(pEmitter), m_rLevel.AddTexture("blob", PaintBlob()))
                                  ->m_pTarget->m_pParticleNode;
    pNode->m_ui8PerEmission = a_ui8Count;
    return pNode;
}

CKProjectileTypeBallisticPFX& Shots::GetTurnips()
{
    constexpr u32 k_ui32InTheAir = 6;
    if (!m_pTurnips)
    {
        m_pTurnips = &AddTurnips(m_rLevel, AddCopies(m_rLevel, figure::MakeTurnip(), k_ui32InTheAir));
        m_pTurnips->m_pImpactParticles = AddBurst({0.92f, 0.84f, 0.9f}, 0.17f, 2.4f, 12);
    }
    return *m_pTurnips;
}
