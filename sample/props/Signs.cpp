#include "sample/props/Signs.h"

#include "authoring/Effects.h"
#include "authoring/MenuFonts.h"
#include "authoring/Signs.h"
#include "authoring/Sprites.h"
#include "authoring/World.h"
#include "fx/effects/CKFireBallFx.h"
#include "fx/nodes/CGlowNodeFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKCounterFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "fx/signs/CKTargetCursorFx.h"
#include "render/CParticleGeometry.h"
#include "render/CRenderList.h"
#include "render/CSGRootNode.h"

namespace
{
constexpr i32 k_i32SignSize = 128;
constexpr CKColour k_Ink = {70, 36, 24, 255};

// From -1 to 1 across a sign, upwards.
CKVector2 GetPoint(i32 a_i32X, i32 a_i32Y)
{
    constexpr f32 k_fHalf = 0.5f * f32(k_i32SignSize - 1);
    return {f32(a_i32X) / k_fHalf - 1.0f, 1.0f - f32(a_i32Y) / k_fHalf};
}

// A shape with an inked outline, by the distance from its edge; inside it is negative.
CKColour Ink(f32 a_fDistance, CKColour a_Fill, f32 a_fOutline)
{
    constexpr f32 k_fSoft = 1.5f / f32(k_i32SignSize);
    const f32 ink = Ease(-k_fSoft, k_fSoft, a_fDistance);
    const f32 edge = Ease(a_fOutline + k_fSoft, a_fOutline - k_fSoft, a_fDistance);
    const auto mix = [ink](u8 a_ui8Fill, u8 a_ui8Ink) { return u8(std::lerp(f32(a_ui8Fill), f32(a_ui8Ink), ink)); };
    return {mix(a_Fill.r, k_Ink.r), mix(a_Fill.g, k_Ink.g), mix(a_Fill.b, k_Ink.b), u8(f32(a_Fill.a) * edge)};
}

// A ring, and four arrows that point at it.
gfx::Image PaintCursor()
{
    return Paint(k_i32SignSize,
                 [](i32 x, i32 y)
                 {
                     constexpr f32 k_fTip = 0.66f;
                     constexpr f32 k_fBack = 0.93f;
                     constexpr f32 k_fSlope = 0.6f;
                     const CKVector2 v = GetPoint(x, y);
                     const f32 along = std::max(std::abs(v.x), std::abs(v.y));
                     const f32 aside = std::min(std::abs(v.x), std::abs(v.y));
                     const f32 ring = std::abs(LengthVector2(v) - 0.56f) - 0.045f;
                     const f32 arrow = std::max(along - k_fBack, 0.9f * (aside - k_fSlope * (along - k_fTip)));
                     return Ink(std::min(ring, arrow), {255, 214, 72, 255}, 0.05f);
                 });
}

// The dark plate on which a pie lies, with a light rim around it.
gfx::Image PaintGaugePlate()
{
    return Paint(k_i32SignSize,
                 [](i32 x, i32 y)
                 {
                     const f32 radius = LengthVector2(GetPoint(x, y));
                     if (radius < 0.76f)
                         return CKColour{64, 40, 36, 210};
                     return Ink(std::abs(radius - 0.84f) - 0.06f, {252, 240, 214, 255}, 0.07f);
                 });
}

// Tongues that lick along v; both edges go on.
gfx::Image PaintFlames()
{
    return Paint(k_i32SpriteSize, [](i32 x, i32 y)
                 { return GetWhite(0.65f + 0.35f * Ease(0.3f, 0.7f, GetNoise(x, y, 16, k_i32SpriteSize))); });
}

// A drop one metre long, round at its head; `up` is its tail. It glows, and thins out.
gfx::Ref<gfx::Mesh> MakeFlame()
{
    constexpr u32 k_ui32Sides = 12;
    constexpr struct
    {
        f32 m_fRadius;
        f32 m_fHeight;
        CKColour m_Colour;
    } k_aRings[] = {{0.0f, -0.5f, {255, 236, 160, 255}}, {0.32f, -0.42f, {255, 226, 130, 255}},
                    {0.5f, -0.2f, {255, 200, 80, 255}},  {0.44f, 0.1f, {255, 150, 40, 230}},
                    {0.28f, 0.5f, {255, 90, 16, 150}},   {0.0f, 1.1f, {220, 40, 0, 0}}};
    gfx::Ref<gfx::Mesh> pMesh = gfx::Mesh::Create();
    pMesh->m_ui32Flags = gfx::Mesh::k_Prelit | gfx::Mesh::k_ModulateColour;
    gfx::Mesh::Part& rPart = pMesh->m_aParts.emplace_back();
    rPart.m_pMaterial = gfx::Material::Create();
    constexpr u32 k_ui32Row = k_ui32Sides + 1;
    for (const auto& rRing : k_aRings)
        for (u32 side = 0; side < k_ui32Row; ++side)
        {
            const f32 part = f32(side) / f32(k_ui32Sides);
            const u32 vertex = u32(pMesh->m_aPositions.size());
            pMesh->m_aPositions.push_back({rRing.m_fRadius * std::sin(k_fTwoPi * part), rRing.m_fHeight,
                                           rRing.m_fRadius * std::cos(k_fTwoPi * part)});
            pMesh->m_aUvs.push_back({2.0f * part, -rRing.m_fHeight});
            pMesh->m_aColours.push_back(rRing.m_Colour);
            if (vertex >= k_ui32Row && side > 0)
                for (u32 back : {k_ui32Row + 1, k_ui32Row, 1u, 1u, k_ui32Row, 0u})
                    rPart.m_aIndices.push_back(u16(vertex - back));
        }
    return pMesh;
}

CParticlesNodeFx* AddFireTail(SampleLevel& a_rLevel)
{
    auto pFire = std::make_unique<gfx::Emitter>(140);
    pFire->m_i32PerEmission = 3;
    pFire->m_fEmissionGap = 0.016f;
    pFire->m_fLife = 0.55f;
    pFire->m_fLifeVariation = 0.15f;
    pFire->m_fSpeed = 0.3f;
    pFire->m_vDirectionVariation = {1.0f, 1.0f, 1.0f};
    pFire->m_vForce = {0.0f, 1.6f, 0.0f};
    pFire->m_StartColour = {1.0f, 0.66f, 0.16f, 0.9f};
    pFire->m_EndColour = {0.75f, 0.12f, 0.02f, 0.0f};
    pFire->m_Sizes = {{0.42f, 0.42f}, {0.08f, 0.08f}, {0.14f, 0.14f}, {0.05f, 0.05f}};
    CParticlesNodeFx* pTail = AddParticlesNode(a_rLevel, *a_rLevel.m_pSceneRoot, {}, std::move(pFire),
                                               a_rLevel.AddTexture("puff", PaintPuff()));
    pTail->SetFlags(CParticlesNodeFx::k_UpdateUnseen, true);
    return pTail;
}
} // namespace

CKInputIconFxData* AddInputIcon(SampleLevel& a_rLevel, GameAction::Id a_eAction)
{
    constexpr u32 k_ui32Icons = 24; // those who dance have many
    auto* pIcon = a_rLevel.New<CKInputIconFxData>();
    pIcon->m_i32Font = MenuFonts::k_Outlined;
    pIcon->m_ui32IconKey = a_eAction;
    pIcon->m_vSize = {0.5f, 0.5f};
    pIcon->m_vFarSize = {1.2f, 1.2f};
    pIcon->m_fNearDistance = 5.0f;
    GetFlatRoot(a_rLevel); // some lie there
    if (GetFxPool(a_rLevel, *pIcon).empty())
        AddFxPool<CKInputIconNodeFx>(a_rLevel, *pIcon, k_ui32Icons,
                                     {.m_pMesh = MakeSign(SignSide::Front),
                                      .m_eDrawMode = CDrawMode::Blended,
                                      .m_eMaterial = CMaterial::Kind::UvTransform});
    return pIcon;
}

CKTargetCursorFxData* AddTargetCursor(SampleLevel& a_rLevel)
{
    constexpr u32 k_ui32Cursors = 12; // heroes may mark many at once
    auto* pCursor = a_rLevel.New<CKTargetCursorFxData>();
    pCursor->m_vOffset = {0.0f, 0.0f, -0.4f}; // or what it marks would cover it
    if (GetFxPool(a_rLevel, *pCursor).empty())
        for (auto* pPlayer : AddFxPool<CKTargetCursorNodeFx>(a_rLevel, *pCursor, k_ui32Cursors,
                                                             {.m_pMesh = MakeSign(SignSide::Back),
                                                             .m_pTexture = a_rLevel.AddTexture("cursor", PaintCursor()),
                                                             .m_eDrawMode = CDrawMode::Blended}))
            pPlayer->m_pCursorNode = pPlayer->m_pNode;
    return pCursor;
}

CKCounterFxData* AddCounter(SampleLevel& a_rLevel, f32 a_fMaximum)
{
    constexpr u32 k_ui32PieVertices = 26;
    auto* pCounter = a_rLevel.New<CKCounterFxData>();
    pCounter->m_fMaximum = a_fMaximum;
    pCounter->m_Colours.m_aKeys = {
        {0.0f, {224, 52, 36, 255}}, {0.5f, {248, 190, 48, 255}}, {1.0f, {104, 196, 84, 255}}};
    pCounter->m_fScale = 0.055f;
    pCounter->m_ui8CounterFlags = CKCounterFxData::k_SameSizeAnywhere;
    if (!GetFxPool(a_rLevel, *pCounter).empty())
        return pCounter;
    for (auto* pPlayer : AddFxPool<CKCounterNodeFx>(
             a_rLevel, *pCounter, 6, {.m_pMesh = MakePie(k_ui32PieVertices), .m_eDrawMode = CDrawMode::Blended}))
    {
        pPlayer->m_pGaugeNode = pPlayer->m_pNode;
        pPlayer->m_pGaugeNode->m_pFirstGeometry->m_pNextGeometry = AddFxGeometry(
            a_rLevel, {.m_pMesh = MakeSign(SignSide::Front, 2.7f, -0.2f), .m_eDrawMode = CDrawMode::Blended});
        pPlayer->m_pQuadTexture = a_rLevel.AddTexture("gauge", PaintGaugePlate());
        pPlayer->m_Pop.m_aKeys = {{0.0f, 0.0f}, {0.3f, 0.025f}, {1.0f, 0.0f}};
    }
    return pCounter;
}

CKFireBallFxData* AddFireBall(SampleLevel& a_rLevel)
{
    auto* pFire = a_rLevel.New<CKFireBallFxData>();
    if (GetFxPool(a_rLevel, *pFire).empty())
        for (auto* pPlayer : AddFxPool<CKFireBallNodeFx>(a_rLevel, *pFire, 8,
                                                         {.m_pMesh = MakeFlame(),
                                                         .m_pTexture = a_rLevel.AddTexture("flames", PaintFlames()),
                                                         .m_eMaterial = CMaterial::Kind::UvTransform}))
            pPlayer->m_pTrail = AddFireTail(a_rLevel);
    return pFire;
}

CGlowNodeFx* AddLampGlow(SampleLevel& a_rLevel, CSGBranch& a_rParent, std::span<const CKVector3> a_avLamps,
                         CKColour a_Colour, f32 a_fSize)
{
    auto* pGlow = a_rLevel.New<CGlowNodeFx>();
    pGlow->SetFlags(CGlowNodeFx::k_Flickers | CGlowNodeFx::k_KeepsShape, true);
    pGlow->m_avPoints.assign(a_avLamps.begin(), a_avLamps.end());
    pGlow->m_fSize = a_fSize;
    pGlow->m_Colour = a_Colour;
    pGlow->m_pTexture = a_rLevel.AddTexture("blob", PaintBlob());
    pGlow->m_pFirstGeometry = AddFxGeometry(
        a_rLevel, {.m_ui32Particles = u32(a_avLamps.size()), .m_ui32ParticleArrays = gfx::ParticleTank::k_Positions});
    a_rParent.AddChild(*pGlow);
    return pGlow;
}

CGlowNodeFx& AddNightGlow(SampleLevel& a_rLevel, CSGBranch& a_rParent, std::span<const CKVector3> a_avPoints,
                          CKColour a_Colour, f32 a_fSize)
{
    CGlowNodeFx& rGlow = *AddLampGlow(a_rLevel, a_rParent, a_avPoints, a_Colour, a_fSize);
    rGlow.SetFlags(CGlowNodeFx::k_PointsOnNode, true);
    ShineThroughNight(rGlow);
    return rGlow;
}

void ShineThroughNight(CNode& a_rNode)
{
    for (CGeometry* pGeometry = a_rNode.m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
        pGeometry->SetFixedList(k_ui32LateList); // behind the shade of the evening
}
