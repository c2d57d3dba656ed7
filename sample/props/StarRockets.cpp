#include "sample/props/StarRockets.h"

#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "authoring/World.h"
#include "authoring/stage/Place.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/particles/CKParticlesCpnt.h"
#include "fx/particles/CKParticlesSequencerCpnt.h"
#include "fx/particles/CKSrvFxParticlesAccessor.h"
#include "levelobjects/CKHkParticlesSequencer.h"
#include "render/CRenderList.h"
#include "render/CSGRootNode.h"

#include <cmath>

namespace
{
constexpr u32 k_ui32BeatsUp = 2;

std::unique_ptr<gfx::Emitter> MakeSpark(f32 a_fRise, f32 a_fSize)
{
    auto pSpark = std::make_unique<gfx::Emitter>(16);
    pSpark->m_i32PerEmission = 8;
    pSpark->m_fLife = k_fRocketBeat * k_ui32BeatsUp;
    pSpark->m_fSpeed = a_fRise / pSpark->m_fLife;
    pSpark->m_fSpeedVariation = 0.12f * pSpark->m_fSpeed;
    pSpark->m_vDirectionVariation = {0.015f, 0.0f, 0.015f};
    pSpark->m_StartColour = {1.0f, 0.95f, 0.7f, 1.0f};
    pSpark->m_EndColour = {1.0f, 0.7f, 0.3f, 0.5f};
    pSpark->m_vSize = CKVector2{0.11f, 0.11f} * a_fSize;
    return pSpark;
}

constexpr u32 k_ui32Stars = 80;

std::unique_ptr<gfx::Emitter> MakeStars(const CKColourF& a_rColour, f32 a_fSize, u32 a_ui32AtOnce = 1)
{
    auto pStars = std::make_unique<gfx::Emitter>((k_ui32Stars + 10) * a_ui32AtOnce);
    pStars->m_i32PerEmission = k_ui32Stars;
    pStars->m_fLife = 1.3f * std::sqrt(a_fSize);
    pStars->m_fLifeVariation = 0.3f;
    pStars->m_vDirection = {};
    pStars->m_vDirectionVariation = {1, 1, 1};
    pStars->m_fSpeed = 1.5f * a_fSize;
    pStars->m_fSpeedVariation = 0.3f * a_fSize;
    pStars->m_vForce = {0, -1.1f, 0};
    pStars->m_StartColour = a_rColour;
    pStars->m_EndColour = a_rColour;
    pStars->m_EndColour.a = 0.0f;
    pStars->m_vSize = CKVector2{0.13f, 0.13f} * a_fSize;
    return pStars;
}
} // namespace

CParticlesNodeFx* AddStarBurst(SampleLevel& a_rLevel, const CKColourF& a_rColour, f32 a_fSize)
{
    constexpr u32 k_ui32AtOnce = 8;
    CParticlesNodeFx* pNode =
        AddBurstSource(a_rLevel, MakeStars(a_rColour, a_fSize, k_ui32AtOnce), a_rLevel.AddTexture("blob", PaintBlob()))
            ->m_pTarget->m_pParticleNode;
    pNode->m_ui8PerEmission = k_ui32Stars;
    pNode->m_pFirstGeometry->SetFixedList(k_ui32LateList);
    return pNode;
}

CKHkParticlesSequencer& AddStarRockets(SampleLevel& a_rLevel, std::span<const StarRocket> a_aRockets, f32 a_fSize,
                                       bool a_bAtNight)
{
    using Action = CKParticleSequence::Action;
    const u32 beats = u32(a_aRockets.size()) + k_ui32BeatsUp;
    auto& rRockets = *a_rLevel.AddActor<CKHkParticlesSequencer>();
    rRockets.m_pSequencer = a_rLevel.New<CKParticlesSequencerCpnt>();
    CKParticleSequence& rShow = rRockets.m_pSequencer->m_aSequences.emplace_back();
    rShow.m_bLoop = true;
    rShow.m_fLength = k_fRocketBeat * f32(beats + 2);
    for (u32 i = 0; i < beats; ++i)
        rShow.m_aKeys.push_back({k_fRocketBeat * f32(i), 0.0f, 0.04f});
    const auto add = [&](std::unique_ptr<gfx::Emitter> a_pStars, const CKVector3& a_vPlace, u32 a_ui32Beat)
    {
        CParticlesNodeFx* pNode = AddParticlesNode(a_rLevel, *a_rLevel.m_pSceneRoot, {}, std::move(a_pStars),
                                                   a_rLevel.AddTexture("blob", PaintBlob()));
        if (a_bAtNight)
            pNode->m_pFirstGeometry->SetFixedList(k_ui32LateList);
        CKParticleSequence::Emitter& rEmitter = rShow.m_aEmitters.emplace_back();
        rEmitter.m_pNode = rRockets.m_pSequencer->m_apNodes.emplace_back(pNode);
        rEmitter.m_Local.position = a_vPlace;
        rEmitter.m_aeActions.assign(beats, Action::None);
        rEmitter.m_aeActions[a_ui32Beat] = Action::Burst;
    };
    for (u32 i = 0; i < a_aRockets.size(); ++i)
    {
        const StarRocket& rRocket = a_aRockets[i];
        add(MakeSpark(rRocket.m_fRise, a_fSize), rRocket.m_vStart, i);
        add(MakeStars(rRocket.m_Colour, a_fSize), rRocket.m_vStart + k_vUpwards * rRocket.m_fRise, i + k_ui32BeatsUp);
    }
    return rRockets;
}
