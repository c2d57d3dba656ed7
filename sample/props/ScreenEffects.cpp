#include "sample/props/ScreenEffects.h"

#include "authoring/Pictures.h"
#include "authoring/World.h"
#include "render/CColorizedScreenFx.h"
#include "render/CDistortionScreenFx.h"
#include "render/CKGraphic.h"
#include "render/CLensFlareFx.h"
#include "render/CPostRenderingFx.h"
#include "render/CRenderer.h"
#include "render/CTextureDictionary.h"
#include "render/TextureIo.h"
#include "showcase/CKHkShowScreenFx.h"
#include "showcase/CKHkShowSun.h"

namespace
{
// The four pictures of the flare's texture.
constexpr CKVector2 k_vSunCell = {0.0f, 0.0f};
constexpr CKVector2 k_vHaloCell = {0.5f, 0.0f};
constexpr CKVector2 k_vDiscCell = {0.0f, 0.5f};
constexpr CKVector2 k_vRingCell = {0.5f, 0.5f};

// 1 at no distance, nearly 0 from twice the width on.
f32 GetBell(f32 a_fDistance, f32 a_fWidth)
{
    return std::exp(-a_fDistance * a_fDistance / (a_fWidth * a_fWidth));
}

// From -1 to 1 across a picture of this size.
f32 FromMiddle(i32 a_i32Pixel, i32 a_i32Size)
{
    return (f32(a_i32Pixel % a_i32Size) + 0.5f) * 2.0f / f32(a_i32Size) - 1.0f;
}

gfx::Image PaintFlare()
{
    constexpr i32 k_i32Cell = 128;
    return Paint(2 * k_i32Cell,
                 [](i32 a_i32X, i32 a_i32Y)
                 {
                     const f32 x = FromMiddle(a_i32X, k_i32Cell);
                     const f32 y = FromMiddle(a_i32Y, k_i32Cell);
                     const f32 radius = std::hypot(x, y);
                     const f32 rays = std::pow(std::abs(std::cos(std::atan2(y, x) * 4.0f + 0.5f)), 6.0f);
                     const f32 aafLight[2][2] = {
                         {1.6f * GetBell(radius, 0.2f) + 0.3f * rays * GetBell(radius, 0.5f), GetBell(radius, 0.45f)},
                         {0.7f + 0.3f * radius, GetBell(radius - 0.75f, 0.08f)}};
                     const f32 border = std::clamp((0.95f - radius) * 8.0f, 0.0f, 1.0f);
                     return Shade({}, aafLight[a_i32Y / k_i32Cell][a_i32X / k_i32Cell] * border);
                 });
}

// What the sky and a light add to a polished ball.
gfx::Image PaintShine()
{
    constexpr i32 k_i32Size = 128;
    return Paint(
        k_i32Size,
        [](i32 a_i32X, i32 a_i32Y)
        {
            const f32 x = FromMiddle(a_i32X, k_i32Size);
            const f32 y = FromMiddle(a_i32Y, k_i32Size);
            const f32 light = std::hypot(x + 0.4f, y + 0.5f);
            const f32 rim = std::pow(std::min(std::hypot(x, y), 1.0f), 6.0f);
            return Shade({240, 246, 255, 255}, GetBell(light, 0.12f) + 0.15f * GetBell(light, 0.5f) + 0.18f * rim);
        });
}

// Swings to and fro, swelling and dying away.
CKKeyArray MakeRippleCurve(f32 a_fDuration, f32 a_fStrength)
{
    constexpr u32 k_ui32Steps = 64;
    constexpr f32 k_fSwings = 3.0f;
    CKKeyArray curve;
    for (u32 i = 0; i <= k_ui32Steps; ++i)
    {
        const f32 share = f32(i) / f32(k_ui32Steps);
        const f32 swing = 0.5f - 0.5f * std::cos(k_fTwoPi * k_fSwings * share);
        curve.m_aKeys.push_back({share * a_fDuration, a_fStrength * std::sin(k_fPi * share) * swing});
    }
    return curve;
}
} // namespace

ScreenEffects::ScreenEffects(SampleLevel& a_rLevel)
    : m_rLevel(a_rLevel)
    , m_pPBuffer(a_rLevel.New<CKPBuffer>())
    , m_pOverlay(a_rLevel.New<CColorizedScreenFx>())
    , m_pDistortion(a_rLevel.New<CDistortionScreenFx>())
    , m_pPostRendering(a_rLevel.New<CPostRenderingFx>())
    , m_pLensFlare(a_rLevel.New<CLensFlareFx>())
{
    auto* pTextures = a_rLevel.New<CTextureDictionary>();
    pTextures->AddTexture("flare=x", PaintFlare(), gfx::Address::Clamp, gfx::Address::Clamp);
    pTextures->AddTexture("shine=x", PaintShine());
    a_rLevel.m_Contents.m_apObjects.push_back(pTextures);

    m_pPostRendering->m_pPBuffer = m_pPBuffer;
    m_pPostRendering->m_pLinkedEffect = m_pDistortion;
    CRenderer& rRenderer = *a_rLevel.m_pGraphic->m_pRenderer;
    rRenderer.AddUpdateManager(*m_pPostRendering);
    rRenderer.AddUpdateManager(*m_pLensFlare);
    rRenderer.AddUpdateManager(*m_pOverlay);
}

void ScreenEffects::AddSun(CKVector3 a_vToSun)
{
    auto* pFlare = m_rLevel.New<CLensFlareData>();
    pFlare->m_pTexture = FindTextureByName("flare=x");
    pFlare->m_vCellSize = {0.5f, 0.5f};
    pFlare->m_aElements = {
        {1.0f, 3.0f, k_vHaloCell, {44, 28, 4, 0}},      {1.0f, 1.3f, k_vSunCell, {255, 214, 120, 0}},
        {0.6f, 0.22f, k_vDiscCell, {40, 30, 10, 40}},   {0.35f, 0.12f, k_vDiscCell, {18, 36, 28, 40}},
        {-0.25f, 0.3f, k_vDiscCell, {18, 24, 44, 40}},  {-0.5f, 0.16f, k_vDiscCell, {48, 30, 14, 40}},
        {-0.85f, 0.85f, k_vRingCell, {26, 20, 34, 40}},
    };
    auto* pSun = m_rLevel.AddActor<CKHkShowSun>();
    NormalizeVector3(a_vToSun);
    pSun->m_vToSun = a_vToSun;
    pSun->m_pLensFlare = m_pLensFlare;
    pSun->m_pFlare = pFlare;
}

CKHkShowScreenFx* ScreenEffects::AddShow()
{
    auto* pShow = m_rLevel.AddActor<CKHkShowScreenFx>();
    pShow->m_pOverlay = m_pOverlay;
    pShow->m_pDistortion = m_pDistortion;
    pShow->m_pPostRendering = m_pPostRendering;

    CColorizedScreenData& rEvening = *(pShow->m_pTint = m_rLevel.New<CColorizedScreenData>());
    rEvening.m_ColorA = {236, 124, 52, 0};
    rEvening.m_ColorB = {255, 160, 50, 24};
    rEvening.m_fTimeThere = rEvening.m_fTimeBack = 3.0f;
    rEvening.m_eFade = CColorizedScreenFx::Fade::ThereAndBack;
    rEvening.m_ui8Flags = CColorizedScreenData::k_InWorld | CColorizedScreenData::k_UpperLayer;

    CDistortionScreenData& rRipple = *(pShow->m_pRipple = m_rLevel.New<CDistortionScreenData>());
    rRipple.m_ui8GridSize = 33;
    rRipple.m_fDuration = 1.1f;
    rRipple.m_fFalloff = 4.0f;
    rRipple.m_fRadiusScale = 0.004f;
    rRipple.m_Curve = MakeRippleCurve(rRipple.m_fDuration, 0.03f);

    CBlurData& rRush = *(pShow->m_pBlur = m_rLevel.New<CBlurData>());
    rRush.m_Layers = {.m_ui8LayerCount = 8, .m_fInsetStep = 2.0f, .m_fEdgeAlpha = 0.5f, .m_fCentreAlpha = 0.3f};

    CHDRData& rSunshine = *(pShow->m_pGlow = m_rLevel.New<CHDRData>());
    rSunshine.m_Color = {255, 226, 170, 255};
    rSunshine.m_ui8BrightPass = 1;
    pShow->m_fGlowIntensity = 0.35f;
    pShow->m_fBlurOpacity = 0.4f;
    return pShow;
}

CNode* ScreenEffects::AddGazingBall(CSGBranch& a_rParent, const CKVector3& a_vPlace, f32 a_fRadius)
{
    constexpr f32 k_fPillarHeight = 1.2f;
    Scenery& rScenery = m_rLevel.m_Scenery;
    CNode* pNode = rScenery.AddNode(a_rParent, a_vPlace);
    ShapeBuilder pillar(FindTextureByName("stones"));
    const f32 side = a_fRadius * 0.45f;
    pillar.AddBlock({-side * 1.5f, 0.0f, -side * 1.5f}, {side * 1.5f, 0.2f, side * 1.5f}, 2.0f);
    pillar.AddBlock({-side, 0.2f, -side}, {side, k_fPillarHeight, side}, 2.0f);
    rScenery.AddGeometry(*pNode, pillar);

    ShapeBuilder ball;
    ball.AddBall({0.0f, k_fPillarHeight + a_fRadius * 0.95f, 0.0f}, a_fRadius);
    std::ranges::fill(ball.GetMesh()->m_aColours, CKColour{190, 198, 212, 255});
    CMaterial* pChrome = rScenery.AddMaterial(*rScenery.AddGeometry(*pNode, ball));
    pChrome->SetKind(CMaterial::Kind::ChromeReflection);
    pChrome->m_pChromeSource = m_pPBuffer;
    pChrome->m_fChromeScale = 3.5f;
    pChrome->m_pSecondTexture = FindTextureByName("shine=x");
    return pNode;
}
