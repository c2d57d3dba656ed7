#include "sample/props/ScreenEffects.h"

#include "authoring/Effects.h"
#include "authoring/Pictures.h"
#include "authoring/Scripts.h"
#include "authoring/World.h"
#include "fx/effects/CKTimeScalingFx.h"
#include "fx/screen/CKBlurFx.h"
#include "fx/screen/CKDistortionFx.h"
#include "fx/screen/CKFilterFx.h"
#include "fx/screen/CKFlashFx.h"
#include "fx/screen/CKHDRFx.h"
#include "fx/screen/CKLensFlareFx.h"
#include "render/CColorizedScreenFx.h"
#include "render/CDistortionScreenFx.h"
#include "render/CKGraphic.h"
#include "render/CLensFlareFx.h"
#include "render/CPostRenderingFx.h"
#include "render/CRenderer.h"
#include "render/CTextureDictionary.h"
#include "render/TextureIo.h"
#include "showcase/CShowSun.h"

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
    : m_rLevel(a_rLevel), m_pPBuffer(a_rLevel.New<CKPBuffer>()), m_rDomain(Scripts(a_rLevel).AddDomain())
{
    auto* pTextures = a_rLevel.New<CTextureDictionary>();
    pTextures->AddTexture("flare=x", PaintFlare(), gfx::Address::Clamp, gfx::Address::Clamp);
    pTextures->AddTexture("shine=x", PaintShine());
    a_rLevel.m_Contents.m_apObjects.push_back(pTextures);

    auto* pPostRendering = a_rLevel.New<CPostRenderingFx>();
    pPostRendering->m_pPBuffer = m_pPBuffer;
    pPostRendering->m_pLinkedEffect = a_rLevel.New<CDistortionScreenFx>();
    CRenderer& rRenderer = *a_rLevel.m_pGraphic->m_pRenderer;
    rRenderer.AddUpdateManager(*pPostRendering);
    rRenderer.AddUpdateManager(*a_rLevel.New<CLensFlareFx>());
    rRenderer.AddUpdateManager(*a_rLevel.New<CColorizedScreenFx>());

    AddFxPool<CKFilterNode2dFx>(a_rLevel, CKFilterFxData(), 3);
    AddFxPool<CKFlashNode2dFx>(a_rLevel, CKFlashFxData(), 2);
    // Two of each: the second one takes over from the first.
    AddFxPool<CKBlurNodeFx>(a_rLevel, CKBlurFxData(), 2);
    AddFxPool<CKDistortionNodeFx>(a_rLevel, CKDistortionFxData(), 2);
    AddFxPool<CKLensFlareNodeFx>(a_rLevel, CKLensFlareFxData(), 2);
    AddFxPool<CKTimeScalingNodeFx>(a_rLevel, CKTimeScalingFxData(), 1);
    for (CKHDRNodeFx* pGlow : AddFxPool<CKHDRNodeFx>(a_rLevel, CKHDRFxData(), 1))
        for (CKLookBlend* pBlend : {&pGlow->m_Pushed, &pGlow->m_Own})
            pBlend->m_pShown = a_rLevel.New<CHDRData>();
}

void ScreenEffects::AddSun(CKVector3 a_vToSun)
{
    m_pSun = AddFlare({255, 214, 120});
    auto& raManagers = m_rLevel.m_pGraphic->m_pRenderer->m_UpdateList;
    const auto effect = std::ranges::find_if(raManagers, [](const auto* p) { return IsA<CLensFlareFx>(p); });
    auto* pSun = m_rLevel.New<CShowSun>();
    pSun->m_pEffect = static_cast<CLensFlareFx*>(*effect);
    pSun->m_pFlare = m_pSun->m_pFlare;
    NormalizeVector3(a_vToSun);
    pSun->m_vToSun = a_vToSun;
    raManagers.insert(effect, pSun);
    Scripts(m_rLevel)
        .AddTrigger(m_rDomain)
        .When(m_rLevel.m_pGameManager->m_StartEvents)
        .When(m_rLevel.m_pGameManager->m_RestartEvents)
        .Send(*m_pSun, CKFxDataBase::k_MsgPlay);
}

CKFilterFxData* ScreenEffects::AddFilter(CKColour a_Color, f32 a_fSeconds)
{
    auto* pFilter = m_rLevel.New<CKFilterFxData>();
    pFilter->m_EndColor = pFilter->m_StartColor = a_Color;
    pFilter->m_StartColor.a = 0;
    pFilter->m_fSpeed = f32(a_Color.a) / (255.0f * a_fSeconds);
    return pFilter;
}

CKFlashFxData* ScreenEffects::AddFlash(CKColour a_Color)
{
    auto* pFlash = m_rLevel.New<CKFlashFxData>();
    pFlash->m_Color = a_Color;
    return pFlash;
}

CKHDRFxData* ScreenEffects::AddGlow(CKColour a_Color, f32 a_fIntensity)
{
    auto* pGlow = m_rLevel.New<CKHDRFxData>();
    pGlow->m_pLook = m_rLevel.New<CHDRData>();
    pGlow->m_pLook->m_Color = a_Color;
    pGlow->m_pLook->m_fIntensity = a_fIntensity;
    pGlow->m_pLook->m_ui8BrightPass = 1;
    return pGlow;
}

CKDistortionFxData* ScreenEffects::AddRipple(f32 a_fSeconds, f32 a_fStrength)
{
    auto* pRipple = m_rLevel.New<CKDistortionFxData>();
    CDistortionScreenData& rWaves = *(pRipple->m_pScreenData = m_rLevel.New<CDistortionScreenData>());
    rWaves.m_ui8GridSize = 33;
    rWaves.m_fDuration = a_fSeconds;
    rWaves.m_fFalloff = 4.0f;
    rWaves.m_fRadiusScale = 0.004f;
    rWaves.m_Curve = MakeRippleCurve(a_fSeconds, a_fStrength);
    return pRipple;
}

CKBlurFxData* ScreenEffects::AddDizziness(f32 a_fSeconds, f32 a_fOpacity)
{
    auto* pDizziness = m_rLevel.New<CKBlurFxData>();
    pDizziness->m_pBlur = m_rLevel.New<CBlurData>();
    pDizziness->m_pBlur->m_Layers = {
        .m_ui8LayerCount = 8, .m_fInsetStep = 2.0f, .m_fEdgeAlpha = 0.5f, .m_fCentreAlpha = 0.3f};
    pDizziness->m_ui8BlurFlags = CKBlurFxData::k_Timed;
    pDizziness->m_fDuration = a_fSeconds;
    pDizziness->m_Opacity.m_aKeys = {
        {0.0f, 0.0f}, {0.3f * a_fSeconds, a_fOpacity}, {0.6f * a_fSeconds, a_fOpacity}, {a_fSeconds, 0.0f}};
    return pDizziness;
}

CKLensFlareFxData* ScreenEffects::AddFlare(CKColour a_Light)
{
    auto* pData = m_rLevel.New<CKLensFlareFxData>();
    CLensFlareData& rFlare = *(pData->m_pFlare = m_rLevel.New<CLensFlareData>());
    rFlare.m_pTexture = FindTextureByName("flare=x");
    rFlare.m_vCellSize = {0.5f, 0.5f};
    const CKColour halo = {u8(a_Light.r / 6), u8(a_Light.g / 8), u8(a_Light.b / 30), 0};
    a_Light.a = 0;
    rFlare.m_aElements = {
        {1.0f, 3.0f, k_vHaloCell, halo},
        {1.0f, 1.3f, k_vSunCell, a_Light},
        {0.6f, 0.22f, k_vDiscCell, {40, 30, 10, 40}},
        {0.35f, 0.12f, k_vDiscCell, {18, 36, 28, 40}},
        {-0.25f, 0.3f, k_vDiscCell, {18, 24, 44, 40}},
        {-0.5f, 0.16f, k_vDiscCell, {48, 30, 14, 40}},
        {-0.85f, 0.85f, k_vRingCell, {26, 20, 34, 40}},
    };
    return pData;
}

// Slows down and speeds up softly.
CKTimeScalingFxData* ScreenEffects::AddSlowMotion(f32 a_fSeconds, f32 a_fSpeed)
{
    auto* pData = m_rLevel.New<CKTimeScalingFxData>();
    pData->m_fDuration = a_fSeconds;
    pData->m_Speed.m_aKeys = {
        {0.0f, 1.0f}, {0.1f * a_fSeconds, a_fSpeed}, {0.8f * a_fSeconds, a_fSpeed}, {a_fSeconds, 1.0f}};
    return pData;
}

void ScreenEffects::SendOnEntering(const CKSphere& a_rPlace, CKFxDataBase& a_rFxData, u16 a_ui16Message,
                                   const CKScriptValue& a_rParameter)
{
    Scripts scripts(m_rLevel);
    scripts.AddTrigger(m_rDomain)
        .When(scripts.AddZone(a_rPlace).m_EnteredEvents)
        .Send(a_rFxData, a_ui16Message, a_rParameter);
}

void ScreenEffects::SendOnLeaving(const CKSphere& a_rPlace, CKFxDataBase& a_rFxData, u16 a_ui16Message,
                                  const CKScriptValue& a_rParameter)
{
    Scripts scripts(m_rLevel);
    scripts.AddTrigger(m_rDomain)
        .When(scripts.AddZone(a_rPlace).m_ExitedEvents)
        .Send(a_rFxData, a_ui16Message, a_rParameter);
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
    pChrome->m_fChromeScale = 1.2f;
    pChrome->m_pSecondTexture = FindTextureByName("shine=x");
    return pNode;
}
