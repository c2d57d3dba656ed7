#include "sample/props/Hay.h"

#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "render/CKAACylinder.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "sample/props/Palette.h"
#include "showcase/CKHkShowHay.h"
#include "world/CKVolumeMask.h"

namespace
{
constexpr f32 k_fHeight = 1.5f;

// Tousled, with a fork that somebody has left in it.
Model MakeHeap(f32 a_fTurn)
{
    constexpr f32 r = k_fHayHeapRadius;
    Model heap, fork, turned;
    heap.AddRound(k_Straw, 11, 5,
                  [](f32 a_fAround, f32 a_fUp)
                  {
                      const f32 tousled = 1.0f + 0.09f * std::sin(a_fAround * 5.0f * k_fTwoPi + 9.0f * a_fUp);
                      return GetBearing(360.0f * a_fAround) * (1.12f * r * std::sqrt(1.0f - a_fUp) * tousled) +
                             k_vUpwards * (k_fHeight * a_fUp - 0.12f);
                  });
    for (f32 turn = 0.0f; turn < 360.0f; turn += 45.0f)
        heap.AddBeam(k_Straw, GetBearing(turn) * (0.85f * r) + k_vUpwards * 0.25f,
                     GetBearing(turn + 14.0f) * (1.3f * r) + k_vUpwards * 0.02f, 0.1f);
    fork.AddBeam(k_Planks, {0.15f, 0.9f, 0.2f}, {0.75f, 2.3f, 0.5f}, 0.07f);
    turned.Add(heap, Place());
    turned.Add(fork, Place{{}, a_fTurn});
    return turned;
}

std::unique_ptr<gfx::Emitter> MakeStalks()
{
    auto pStalks = std::make_unique<gfx::Emitter>(70);
    pStalks->m_i32PerEmission = 4;
    pStalks->m_fEmissionGap = 0.03f;
    pStalks->m_vBox = {1.6f, 1.0f, 1.6f};
    pStalks->m_fLife = 1.1f;
    pStalks->m_fLifeVariation = 0.4f;
    pStalks->m_fSpeed = 3.6f;
    pStalks->m_fSpeedVariation = 1.5f;
    pStalks->m_vDirectionVariation = {1.0f, 0.2f, 1.0f};
    pStalks->m_StartColour = {0.95f, 0.78f, 0.36f, 1.0f};
    pStalks->m_EndColour = {0.95f, 0.78f, 0.36f, 0.0f};
    pStalks->m_Sizes = {{0.07f, 0.3f}, {0.03f, 0.1f}, {0.05f, 0.2f}, {}};
    return pStalks;
}
} // namespace

CKHkShowHay& AddHayHeap(Stage& a_rStage, const Place& a_rPlace, CKExplosionFxData* a_pBlowFx)
{
    SampleLevel& rLevel = a_rStage.m_rLevel;
    const Place foot = a_rStage.m_Land.Drop(a_rPlace);
    CSGBranch& rRoot = a_rStage.GetRoot(foot.ToWorld({0, k_fHeight, 0}));
    auto& rHay = *rLevel.AddActor<CKHkShowHay>();
    rHay.m_pNode = a_rStage.AddMovable(MakeHeap(a_rPlace.m_fHeading), rRoot, foot);
    rHay.m_pBlowFx = a_pBlowFx;
    rHay.m_pStalks = AddParticlesNode(rLevel, rRoot, foot.ToWorld({0, 0.5f, 0}), MakeStalks(),
                                      rLevel.AddTexture("drop", PaintDrop()));

    auto& rBody = *rLevel.New<CKAACylinder>();
    rBody.m_fRadius = rBody.m_fCylinderRadius = k_fHayHeapRadius;
    rBody.m_fHalfHeight = 0.5f * k_fHeight;
    rBody.SetPosition({0, 0.5f * k_fHeight, 0});
    rBody.m_ui8VolumeKind = VolumeKind::k_Thing;
    rBody.m_pOwner = &rHay;
    rHay.m_pNode->AddChild(rBody);
    rHay.m_pBody = &rBody;
    return rHay;
}
