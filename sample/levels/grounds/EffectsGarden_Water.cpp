// Basins with something that falls or swims in.

#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "fx/effects/CKWaterSplashFx.h"
#include "fx/effects/CKWaterWaveFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/particles/CKParticlesCpnt.h"
#include "fx/particles/CKSrvFxParticlesAccessor.h"
#include "render/CParticleGeometry.h"
#include "render/CSGRootNode.h"
#include "render/TextureIo.h"
#include "sample/levels/grounds/EffectsGarden.h"
#include "showcase/CKHkShowEffect.h"
#include "showcase/CKHkShowSwimmer.h"

namespace
{
constexpr f32 k_fBasinRadius = 1.9f;
constexpr f32 k_fWaterLevel = 0.42f;
constexpr f32 k_fOnWater = k_fWaterLevel + 0.03f; // so that ripples are seen

void AddBasin(const Exhibit& a_rExhibit)
{
    constexpr u32 k_ui32Sides = 24;
    constexpr f32 r = k_fBasinRadius;
    Stage& rStage = a_rExhibit.m_rShop.m_Stage;
    Model basin;
    basin.AddTurned({Stuff::Stone, Rgb(0xCCC4B8)}, {},
                    {{r + 0.26f, 0.0f}, {r + 0.26f, 0.46f}, {r + 0.3f, 0.5f}, {r + 0.3f, 0.58f}, {r, 0.58f}, {r, 0.1f}},
                    k_ui32Sides);
    basin.AddTurned({Stuff::Plain, Rgb(0x3C7088)}, {}, {{r, 0.1f}, {0.0f, 0.1f}}, k_ui32Sides);
    basin.AddSolidPost({}, r + 0.28f, 0.58f);
    rStage.Put(basin, a_rExhibit.m_Place);

    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    rLevel.AddTexture("water", PaintGrain({90, 190, 230, 255}, 0.7f));
    ShapeBuilder surface(FindTextureByName("water"));
    std::vector<CKVector3> avRim;
    std::vector<CKVector2> avUvs;
    for (u32 i = 0; i < k_ui32Sides; ++i)
    {
        const CKVector3 v = GetBearing(360.0f * f32(i) / f32(k_ui32Sides)) * r;
        avRim.push_back(v);
        avUvs.push_back({v.x / 1.6f, v.z / 1.6f});
    }
    surface.AddFace(avRim, avUvs);
    CNode* pWater = rLevel.m_Scenery.AddNode(*rLevel.m_pSceneRoot, a_rExhibit.m_Place.ToWorld({0, k_fWaterLevel, 0}));
    rLevel.m_Scenery.MakeWater(*rLevel.m_Scenery.AddGeometry(*pWater, surface));
}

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

CKSrvFxParticlesAccessor* AddDrops(SampleLevel& a_rLevel)
{
    auto pDrops = std::make_unique<gfx::Emitter>(300);
    pDrops->m_fLife = 0.75f;
    pDrops->m_fLifeVariation = 0.2f;
    pDrops->m_vBox = {0.5f, 0.0f, 0.5f};
    pDrops->m_fSpeed = 4.4f;
    pDrops->m_fSpeedVariation = 1.3f;
    pDrops->m_vDirectionVariation = {0.5f, 0.0f, 0.5f};
    pDrops->m_vForce = {0.0f, -9.8f, 0.0f};
    pDrops->m_StartColour = {0.88f, 0.96f, 1.0f, 0.95f};
    pDrops->m_EndColour = {1.0f, 1.0f, 1.0f, 0.5f};
    pDrops->m_Sizes = {{0.11f, 0.16f}, {0.04f, 0.06f}, {0.06f, 0.08f}, {0.02f, 0.02f}};
    CKSrvFxParticlesAccessor* pSource =
        AddBurstSource(a_rLevel, std::move(pDrops), a_rLevel.AddTexture("drop", PaintDrop()));
    pSource->m_pTarget->m_pParticleNode->m_ui8PerEmission = 70;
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

Model MakeDuck()
{
    Model duck;
    const Finish yellow = {Stuff::Plain, Rgb(0xF8CC30)};
    duck.AddEgg(yellow, {0, 0.08f, 0}, {0.17f, 0.13f, 0.24f});
    duck.AddEgg(yellow, {0, 0.17f, -0.22f}, {0.07f, 0.05f, 0.1f});
    duck.AddEgg(yellow, {0, 0.28f, 0.14f}, {0.105f, 0.105f, 0.11f});
    duck.AddEgg({Stuff::Plain, Rgb(0xF07020)}, {0, 0.26f, 0.27f}, {0.055f, 0.025f, 0.06f});
    for (f32 side : {-1.0f, 1.0f})
        duck.AddEgg({Stuff::Plain, Rgb(0x202428)}, {0.07f * side, 0.31f, 0.22f}, {0.016f, 0.018f, 0.016f}, 5);
    return duck;
}
} // namespace

void ShowSplash(const Exhibit& a_rExhibit)
{
    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    AddBasin(a_rExhibit);
    auto* pSplash = rLevel.New<CKWaterSplashFxData>();
    pSplash->m_Width.m_aKeys = {{0.0f, 0.35f}, {0.2f, 0.95f}, {0.8f, 1.6f}};
    pSplash->m_aHeights[0].m_aKeys = {{0.0f, 1.0f}};
    pSplash->m_aHeights[1].m_aKeys = {{0.0f, 0.2f}, {0.18f, 1.25f}, {0.35f, 1.3f}, {0.8f, 0.05f}};
    pSplash->m_Alpha.m_aKeys = {{0.0f, 255.0f}, {0.35f, 230.0f}, {0.8f, 0.0f}};

    const FxLook ring = {.m_pMesh = MakeFlatSquare(),
                         .m_pTexture = rLevel.AddTexture("ring", PaintRing()),
                         .m_eDrawMode = CDrawMode::Blended};
    const FxLook crown = {.m_pMesh = Unshade(MakeCrown()),
                          .m_pTexture = rLevel.AddTexture("crown", PaintCrown()),
                          .m_eDrawMode = CDrawMode::Blended};
    CKSrvFxParticlesAccessor* pDrops = AddDrops(rLevel);
    CKSrvFxParticlesAccessor* pRipples = AddRipples(rLevel);
    for (auto* pPlayer : AddFxPool<CKWaterSplashNodeFx>(rLevel, *pSplash, 3, ring))
    {
        pPlayer->m_pSecondNode = AddFxNode(rLevel, crown);
        pPlayer->m_apSources = {pDrops, pRipples};
    }
    a_rExhibit.AddEffect(*pSplash, {0, k_fOnWater, 0}, 1.8f);
}

void ShowDuck(const Exhibit& a_rExhibit)
{
    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    AddBasin(a_rExhibit);
    auto* pWake = rLevel.New<CKWaterWaveFxData>();
    pWake->m_fIntervalAtRest = 0.5f;
    pWake->m_fTopSpeed = 2.0f;
    for (auto* pPlayer : AddFxPool<CKWaterWaveNodeFx>(rLevel, *pWake, 3))
        pPlayer->m_pSource = AddRipples(rLevel);

    const Place middle = {a_rExhibit.m_Place.ToWorld({0, k_fOnWater, 0}), 0.0f};
    auto* pSwimmer = a_rExhibit.AddShow<CKHkShowSwimmer>();
    pSwimmer->m_pWake = pWake;
    pSwimmer->m_vMiddle = middle.m_vPoint;
    pSwimmer->m_fRadius = 0.62f * k_fBasinRadius;
    pSwimmer->m_pNode = a_rExhibit.m_rShop.m_Stage.AddMovable(MakeDuck(), *rLevel.m_pSceneRoot,
                                                              middle.At(0, pSwimmer->m_fRadius, 90.0f));
}
