#include "sample/props/Specks.h"

#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "fx/effects/CKParticlesEffectFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "render/CSGRootNode.h"

std::unique_ptr<gfx::Emitter> MakeSpecks(const Specks& a_rSpecks)
{
    auto pEmitter = std::make_unique<gfx::Emitter>(a_rSpecks.m_ui32Most);
    const f32 spread = a_rSpecks.m_fSpread;
    pEmitter->m_i32PerEmission = 1;
    pEmitter->m_fEmissionGap = a_rSpecks.m_fGap;
    pEmitter->m_vBox = {spread, spread, spread};
    pEmitter->m_vDirectionVariation = {spread, 0.5f * spread, spread};
    pEmitter->m_vForce = {0, -a_rSpecks.m_fFall, 0};
    pEmitter->m_fSpeed = a_rSpecks.m_fSpeed;
    pEmitter->m_fSpeedVariation = 0.35f * a_rSpecks.m_fSpeed;
    pEmitter->m_fLife = a_rSpecks.m_fLife;
    pEmitter->m_fLifeVariation = 0.2f * a_rSpecks.m_fLife;
    pEmitter->m_StartColour = pEmitter->m_EndColour = a_rSpecks.m_Colour;
    pEmitter->m_EndColour.a = 0.0f;
    const f32 size = a_rSpecks.m_fSize;
    pEmitter->m_Sizes = {
        CKVector2{size, size}, {0.3f * size, 0.3f * size}, {0.6f * size, 0.6f * size}, {0.2f * size, 0.2f * size}};
    return pEmitter;
}

CParticlesNodeFx* AddSpecks(SampleLevel& a_rLevel, const Specks& a_rSpecks, gfx::Ref<gfx::Texture> a_pTexture,
                            CDrawMode a_eDrawMode)
{
    std::unique_ptr<gfx::Emitter> pEmitter = MakeSpecks(a_rSpecks);
    pEmitter->m_Points.emplace();
    CParticlesNodeFx* pNode =
        AddParticlesNode(a_rLevel, *a_rLevel.m_pSceneRoot, {}, std::move(pEmitter), std::move(a_pTexture), a_eDrawMode);
    pNode->SetFlags(CParticlesNodeFx::k_UpdateUnseen | CParticlesNodeFx::k_PointsForOnce | CParticlesNodeFx::k_PerPoint,
                    true);
    return pNode;
}

CKParticlesEffectFxData* AddScraps(SampleLevel& a_rLevel, u8 a_ui8Variant, bool a_bBurst, const Specks& a_rSpecks)
{
    std::unique_ptr<gfx::Emitter> pScraps = MakeSpecks(a_rSpecks);
    pScraps->m_vDirection = {0, 0.7f, 0};
    pScraps->m_i32PerEmission = a_bBurst ? i32(a_rSpecks.m_ui32Most) : 2;
    auto* pData = a_rLevel.New<CKParticlesEffectFxData>();
    pData->m_ui8Variant = a_ui8Variant;
    pData->m_ui8ParticleFlags = a_bBurst ? CKParticlesEffectFxData::k_Burst : 0;
    AddParticlesEffects(a_rLevel, *pData, 1, *pScraps, a_rLevel.AddTexture("drop", PaintDrop()));
    return pData;
}
