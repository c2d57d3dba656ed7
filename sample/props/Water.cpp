#include "sample/props/Water.h"

#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "authoring/stage/Place.h"
#include "fx/effects/CKWaterSplashFx.h"
#include "fx/effects/CKWaterWaveFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/particles/CKParticlesCpnt.h"
#include "fx/particles/CKSrvFxParticlesAccessor.h"
#include "render/CParticleGeometry.h"

namespace
{
// As bright as its texture.
gfx::Ref<gfx::Mesh> Unshade(const ShapeBuilder& a_rShape)
{
    std::ranges::fill(a_rShape.GetMesh()->m_aColours, CKColour());
    return a_rShape.GetMesh();
}

gfx::Image PaintRing()
{
    return Paint(k_i32SpriteSize,
                 [](i32 x, i32 y) { return GetWhite(1.0f - std::abs(GetNearness(x, y) - 0.22f) / 0.2f); });
}

// Streaks that thin out upwards, to be bent into a round.
gfx::Image PaintCrown()
{
    return Paint(k_i32SpriteSize,
                 [](i32 x, i32 y)
                 {
                     const f32 up = 1.0f - f32(y) / f32(k_i32SpriteSize);
                     const f32 streak = GetGrain(x * 3 % k_i32SpriteSize, 7, k_i32SpriteSize);
                     return GetWhite(Ease(0.25f + 0.75f * streak, 0.0f, up) * (0.5f + 0.5f * streak) * 1.6f);
                 });
}

ShapeBuilder MakeCrown()
{
    constexpr u32 k_ui32Sides = 20;
    ShapeBuilder crown;
    for (u32 i = 0; i < k_ui32Sides; ++i)
    {
        const auto getPoint = [](u32 a_ui32Side, f32 a_fRadius, f32 a_fHeight)
        { return GetBearing(360.0f * f32(a_ui32Side) / f32(k_ui32Sides)) * a_fRadius + k_vUpwards * a_fHeight; };
        const f32 u = 4.0f * f32(i) / f32(k_ui32Sides);
        const f32 next = 4.0f * f32(i + 1) / f32(k_ui32Sides);
        const std::array avCorners = {getPoint(i, 1.0f, 1.0f), getPoint(i, 0.7f, 0.0f), getPoint(i + 1, 0.7f, 0.0f),
                                      getPoint(i + 1, 1.0f, 1.0f)};
        const std::array<CKVector2, 4> avUvs = {{{u, 0.02f}, {u, 0.98f}, {next, 0.98f}, {next, 0.02f}}};
        crown.AddFace(avCorners, avUvs);
        crown.AddFace(std::array{avCorners[3], avCorners[2], avCorners[1], avCorners[0]},
                      std::array{avUvs[3], avUvs[2], avUvs[1], avUvs[0]});
    }
    return crown;
}

gfx::Ref<gfx::Mesh> MakeFlatSquare()
{
    ShapeBuilder square;
    square.AddQuad({{{1, 0.03f, 1}, {1, 0.03f, -1}, {-1, 0.03f, -1}, {-1, 0.03f, 1}}});
    return Unshade(square);
}

CKSrvFxParticlesAccessor* AddDrops(SampleLevel& a_rLevel, f32 a_fSize)
{
    auto pDrops = std::make_unique<gfx::Emitter>(300);
    pDrops->m_fLife = 0.75f;
    pDrops->m_fLifeVariation = 0.2f;
    pDrops->m_vBox = {0.5f * a_fSize, 0.0f, 0.5f * a_fSize};
    pDrops->m_fSpeed = 4.4f * a_fSize;
    pDrops->m_fSpeedVariation = 1.3f * a_fSize;
    pDrops->m_vDirectionVariation = {0.5f, 0.0f, 0.5f};
    pDrops->m_vForce = {0.0f, -9.8f, 0.0f};
    pDrops->m_StartColour = {0.88f, 0.96f, 1.0f, 0.95f};
    pDrops->m_EndColour = {1.0f, 1.0f, 1.0f, 0.5f};
    pDrops->m_Sizes = {{0.11f, 0.16f}, {0.04f, 0.06f}, {0.06f, 0.08f}, {0.02f, 0.02f}};
    CKSrvFxParticlesAccessor* pSource =
        AddBurstSource(a_rLevel, std::move(pDrops), a_rLevel.AddTexture("drop", PaintDrop()));
    pSource->m_pTarget->m_pParticleNode->m_ui8PerEmission = static_cast<u8>(70.0f * a_fSize);
    return pSource;
}

// Rings that lie on the water and widen.
CKSrvFxParticlesAccessor* AddRipples(SampleLevel& a_rLevel)
{
    auto pRipples = std::make_unique<gfx::Emitter>(120);
    pRipples->m_fLife = 1.6f;
    pRipples->m_StartColour = {0.95f, 1.0f, 1.0f, 0.9f};
    pRipples->m_EndColour = {0.9f, 1.0f, 1.0f, 0.0f};
    pRipples->m_Sizes = {{0.25f, 0.25f}, {}, {1.5f, 1.5f}, {0.2f, 0.2f}};
    CKSrvFxParticlesAccessor* pSource =
        AddBurstSource(a_rLevel, std::move(pRipples), a_rLevel.AddTexture("ring", PaintRing()));
    CParticlesNodeFx& rNode = *pSource->m_pTarget->m_pParticleNode;
    rNode.m_ui8PerEmission = 1;
    CKMatrix flat;
    flat.up = {0, 0, 1};
    flat.at = {0, 1, 0};
    static_cast<CParticleGeometry*>(rNode.m_pFirstGeometry)->GetTank()->m_Matrix = flat;
    return pSource;
}
} // namespace

CKWaterSplashFxData* AddSplash(SampleLevel& a_rLevel, f32 a_fSize)
{
    auto* pSplash = a_rLevel.New<CKWaterSplashFxData>();
    pSplash->m_Width.m_aKeys = {{0.0f, 0.35f * a_fSize}, {0.2f, 0.95f * a_fSize}, {0.8f, 1.6f * a_fSize}};
    pSplash->m_aHeights[0].m_aKeys = {{0.0f, 1.0f}};
    pSplash->m_aHeights[1].m_aKeys = {
        {0.0f, 0.2f * a_fSize}, {0.18f, 1.25f * a_fSize}, {0.35f, 1.3f * a_fSize}, {0.8f, 0.05f * a_fSize}};
    pSplash->m_Alpha.m_aKeys = {{0.0f, 255.0f}, {0.35f, 230.0f}, {0.8f, 0.0f}};

    const FxLook ring = {.m_pMesh = MakeFlatSquare(),
                         .m_pTexture = a_rLevel.AddTexture("ring", PaintRing()),
                         .m_eDrawMode = CDrawMode::Blended};
    const FxLook crown = {.m_pMesh = Unshade(MakeCrown()),
                          .m_pTexture = a_rLevel.AddTexture("crown", PaintCrown()),
                          .m_eDrawMode = CDrawMode::Blended};
    CKSrvFxParticlesAccessor* pDrops = AddDrops(a_rLevel, a_fSize);
    CKSrvFxParticlesAccessor* pRipples = AddRipples(a_rLevel);
    for (auto* pPlayer : AddFxPool<CKWaterSplashNodeFx>(a_rLevel, *pSplash, 3, ring))
    {
        pPlayer->m_pSecondNode = AddFxNode(a_rLevel, crown);
        pPlayer->m_apSources = {pDrops, pRipples};
    }
    return pSplash;
}

CKWaterWaveFxData* AddWake(SampleLevel& a_rLevel, f32 a_fTopSpeed)
{
    auto* pWake = a_rLevel.New<CKWaterWaveFxData>();
    pWake->m_fIntervalAtRest = 0.5f;
    pWake->m_fTopSpeed = a_fTopSpeed;
    for (auto* pPlayer : AddFxPool<CKWaterWaveNodeFx>(a_rLevel, *pWake, 3))
        pPlayer->m_pSource = AddRipples(a_rLevel);
    return pWake;
}
