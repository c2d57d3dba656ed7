#include "sample/levels/RocketScene.h"

#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "render/CRenderList.h"
#include "render/CSGRootNode.h"
#include "sample/sound/OrganSounds.h"
#include "script/cinematics/CKParticleCinematicBloc.h"
#include "script/cinematics/CKPauseCinematicBloc.h"
#include "script/cinematics/CKPlaySoundCinematicBloc.h"

CKPlaySoundCinematicBloc& RocketScene::AddSound(CKCinematicSceneData& a_rFrom, i32 a_i32Sound)
{
    auto& rSound = m_Scene.Add<CKPlaySoundCinematicBloc>(&a_rFrom);
    rSound.m_i32Sound = a_i32Sound;
    return rSound;
}

CKParticleCinematicBloc& RocketScene::AddBurst(const CKVector3& a_vPlace, std::unique_ptr<gfx::Emitter> a_pEmitter,
                                               gfx::Ref<gfx::Texture> a_pTexture)
{
    CParticlesNodeFx* pSparks =
        AddParticlesNode(m_rLevel, *m_rLevel.m_pSceneRoot, a_vPlace, std::move(a_pEmitter), std::move(a_pTexture));
    if (m_bShinesAtNight)
        pSparks->m_pFirstGeometry->SetFixedList(k_ui32LateList);
    auto& rBurst = m_Scene.Add<CKParticleCinematicBloc>();
    rBurst.m_ui32Flags |= CKParticleCinematicBloc::k_Burst;
    rBurst.m_apParticles = {pSparks};
    return rBurst;
}

SceneDraft::Node& RocketScene::AddRocket(const Rocket& a_rRocket, CKCinematicSceneData& a_rFrom, Node& a_rWhen)
{
    constexpr f32 k_fClimb = 0.8f, k_fBetween = 0.7f; // seconds

    auto pClimb = std::make_unique<gfx::Emitter>(10);
    pClimb->m_i32PerEmission = 10;
    pClimb->m_fLife = k_fClimb;
    pClimb->m_fSpeed = 0.85f * a_rRocket.m_fHeight / k_fClimb;
    pClimb->m_fSpeedVariation = 0.15f * a_rRocket.m_fHeight / k_fClimb;
    pClimb->m_StartColour = pClimb->m_EndColour = {0.9f, 0.4f, 0.1f, 1.0f};
    pClimb->m_Sizes = {{0.22f, 0.4f}, {}, {0.12f, 0.3f}, {}};

    auto pBall = std::make_unique<gfx::Emitter>(110);
    pBall->m_i32PerEmission = 110;
    pBall->m_fLife = 2.0f;
    pBall->m_fLifeVariation = 0.5f;
    pBall->m_vDirection = {};
    pBall->m_vDirectionVariation = {1, 1, 1};
    pBall->m_fSpeed = 3.4f;
    pBall->m_fSpeedVariation = 0.5f;
    pBall->m_vForce = {0, -1.3f, 0};
    pBall->m_StartColour = a_rRocket.m_Colour;
    pBall->m_EndColour = a_rRocket.m_Colour;
    pBall->m_EndColour.a = 0.0f;
    pBall->m_Sizes = {{0.5f, 0.5f}, {0.12f, 0.12f}, {0.26f, 0.26f}, {0.05f, 0.05f}};

    const gfx::Ref<gfx::Texture> pDrop = m_rLevel.AddTexture("drop", PaintDrop());
    auto &rClimbs = AddPause(k_fClimb), &rNext = AddPause(k_fBetween);
    m_Scene.Then(a_rWhen, {AddBurst(a_rRocket.m_vStart, std::move(pClimb), pDrop), AddSound(a_rFrom, k_RocketRises),
                           rClimbs, rNext});
    m_Scene.Then(rClimbs, {AddBurst(a_rRocket.m_vStart + k_vUpwards * a_rRocket.m_fHeight, std::move(pBall), pDrop),
                           AddSound(a_rFrom, k_RocketBursts)});
    return rNext;
}
