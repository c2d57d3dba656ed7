#include "authoring/Shapes.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "platform/gfx/Device.h"
#include "render/CColorizedScreenFx.h"
#include "render/CDistortionScreenFx.h"
#include "render/CKGraphic.h"
#include "render/CKSurfaceParticlesRendable.h"
#include "render/CLensFlareFx.h"
#include "render/CMaterial.h"
#include "render/CParticleGeometry.h"
#include "render/CPostRenderingFx.h"
#include "render/CRenderer.h"
#include "render/CSGMovable.h"
#include "render/CSurfaceParticles.h"
#include "render/CViewManager.h"
#include "tests/support/EngineBox.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

namespace
{
constexpr CKColour k_Black = {0, 0, 0, 255};
constexpr CKColour k_Grey = {128, 128, 128, 255};
constexpr CKColour k_Red = {255, 0, 0, 255};
constexpr i32 k_i32Edge = 240; // about there the grey wall ends

struct Shape : CGeometry
{
    explicit Shape(const ShapeBuilder& a_rShape)
    {
        a_rShape.GetMesh()->m_aColours.assign(a_rShape.GetMesh()->m_aPositions.size(), {});
        m_pAtomic = std::make_unique<gfx::Atomic>();
        m_pAtomic->m_pMesh = a_rShape.GetMesh();
        RecomputeBoundingSphere();
        GetWorldBoundingSphere();
    }
};

// Far away, from the left border of the picture to half way between its middle and its right border.
ShapeBuilder MakeWall()
{
    const f32 half = Pages().m_pViewManager->GetViewWindow().x * 20.0f;
    ShapeBuilder wall;
    wall.AddPicture({half * 1.5f, 0.0f, 20.0f}, half * 4.0f, 100.0f);
    return wall;
}

// A grey wall before black, and all effects, switched off.
class ScreenEffects : public testing::Test
{
protected:
    ScreenEffects()
    {
        Pages().m_pViewManager->SetClearColor(k_Black);
        m_Wall.SetColor(k_Grey);
        m_PBuffer.Acquire();
        m_Post.m_pPBuffer = &m_PBuffer;
        m_Post.m_pLinkedEffect = &m_Distortion;
        m_Post.AfterLoad(CKLoadContext::Level);
        m_rRenderer.m_UpdateList = {&m_Wall, &m_Post, &m_Flare, &m_Overlay};
        m_Timer.m_i32Mode = CKTimer::k_Running;
    }
    ~ScreenEffects() override { m_rRenderer.m_UpdateList.clear(); }

    void Show(f32 a_fSeconds = 0.0f)
    {
        m_Timer.m_afFrameTime.fill(a_fSeconds);
        m_rRenderer.Update(m_Timer);
        m_Picture = *gfx::GetShownPicture();
    }
    i32 Red(i32 a_i32X, i32 a_i32Y = 120) { return m_Picture.At(a_i32X, a_i32Y).r; }

    EngineBox m_Box;
    CRenderer& m_rRenderer = *Pages().m_pGraphic->m_pRenderer;
    CKTimer m_Timer;
    gfx::Image m_Picture{1, 1};
    Shape m_Wall{MakeWall()};
    CKPBuffer m_PBuffer;
    CPostRenderingFx m_Post;
    CDistortionScreenFx m_Distortion;
    CLensFlareFx m_Flare;
    CColorizedScreenFx m_Overlay;
};
} // namespace

TEST_F(ScreenEffects, AnOverlayFadesThereAndBackAndWaitsForTheGame)
{
    CColorizedScreenData data;
    data.m_ColorA = k_Black;
    data.m_ColorB = k_Red;
    data.m_fTimeBack = 2.0f;
    data.m_eFade = CColorizedScreenFx::Fade::ThereAndBack;
    data.m_ui8Flags = CColorizedScreenData::k_UpperLayer;
    m_Overlay.StartFromData(data);
    m_Overlay.SetOn(true);
    Show(0.5f);
    EXPECT_NEAR(Red(10), 127, 1);

    m_rRenderer.m_ui32Flags |= CRenderer::k_SkipOverlay;
    Show(0.25f);
    m_Timer.m_i32Mode = CKTimer::k_Frozen;
    Show(0.25f);
    EXPECT_NEAR(Red(10), 127, 1) << "neither behind a film nor while the game stands";

    m_Timer.m_i32Mode = CKTimer::k_Running;
    for (const auto& [seconds, red] : {std::pair(0.6f, 255), {1.0f, 127}, {1.1f, 0}, {0.1f, 128}})
    {
        Show(seconds);
        EXPECT_NEAR(Red(10), red, 1);
    }
    EXPECT_FALSE(m_Overlay.IsOn());
}

TEST_F(ScreenEffects, AFadeLiesWhereItIsToldTo)
{
    struct Interface : CGraphicSubManagerBase
    {
        void QueueForRender(const CRenderView& a_rView, f32) override { a_rView.m_raLists[20].Add(*this); }
        void Draw(const CKTimer&) override { DrawScreenQuad(GetBlendFactors(CDrawMode::Opaque), k_Grey); }
    } interface;
    m_rRenderer.AddUpdateManager(interface);
    using enum CColorizedScreenFx::Layer;
    for (const auto& [eLayer, red] : {std::pair(OverEffects, 128), {BehindVideo, 128}, {OverVideo, 255}})
    {
        m_Overlay.Start(k_Red, CDrawMode::Opaque, eLayer, CColorizedScreenFx::Fade::None, k_Red, 0.0f, 0.0f);
        m_Overlay.SetOn(true);
        Show();
        EXPECT_EQ(Red(10), red) << u32(eLayer);
    }
}

TEST_F(ScreenEffects, AFadeWithoutTimeEndsAtOnce)
{
    m_Overlay.Start(k_Black, CDrawMode::Opaque, CColorizedScreenFx::Layer::OverEffects, CColorizedScreenFx::Fade::There,
                    k_Red, 0.0f, 0.0f);
    m_Overlay.SetFlags(CColorizedScreenFx::k_On | CColorizedScreenFx::k_StaysOn, true);
    Show(0.0f);
    EXPECT_EQ(Red(10), 0);
    Show(0.01f);
    Show(0.01f);
    EXPECT_EQ(Red(10), 255);
}

TEST_F(ScreenEffects, ADistortionMovesThePictureWhileTheGameRuns)
{
    CDistortionScreenData data;
    data.m_Curve.m_aKeys = {{0.0f, 0.1f}, {2.0f, 0.1f}};
    m_Distortion.SetData(&data);
    Show(1.0f);
    EXPECT_NEAR(Red(k_i32Edge + 20), 128, 2);
    EXPECT_EQ(Red(k_i32Edge + 45), 0);

    m_Timer.m_i32Mode = CKTimer::k_Frozen;
    Show(5.0f);
    EXPECT_EQ(Red(k_i32Edge + 20), 0);
    EXPECT_EQ(m_Distortion.m_pData, &data);

    m_Timer.m_i32Mode = CKTimer::k_Running;
    Show(1.0f);
    EXPECT_EQ(Red(k_i32Edge + 20), 0);
    EXPECT_EQ(m_Distortion.m_pData, nullptr);
}

TEST_F(ScreenEffects, AFlareCrossesTheMiddleWhileItsLightIsInSight)
{
    CLensFlareData data;
    data.m_pTexture = gfx::Texture::Create(gfx::Raster::Create(gfx::Image(2, 2), false));
    data.m_aElements = {{-1.0f, 0.1f, {}, {100, 0, 0, 0}}};
    data.m_vPosition = {Pages().m_pViewManager->GetViewWindow().x * 7.5f, 0.0f, 10.0f}; // at pixel 40
    m_Flare.m_pData = &data;
    m_Flare.SetVisible(true);
    Show();
    EXPECT_EQ(Red(280), 100);
    EXPECT_EQ(Red(290), 0);

    const CKVector3 vLight = data.m_vPosition;
    for (const f32 distance : {-1.0f, 1000.0f})
    {
        data.m_vPosition = vLight * distance;
        Show();
        EXPECT_EQ(Red(280), 0) << "behind the camera, or beyond its sight";
    }
}

TEST_F(ScreenEffects, ABlurFollowsTheCamera)
{
    CBlurData data;
    data.m_Layers = {.m_ui8LayerCount = 4, .m_fInsetStep = 4.0f, .m_fEdgeAlpha = 0.5f, .m_fCentreAlpha = 0.5f};
    m_Post.m_pBlurData = &data;
    m_Post.SetFlags(CPostRenderingFx::k_Blur, true);
    Show(0.1f);
    const i32 smeared = Red(k_i32Edge + 8);
    EXPECT_GT(smeared, 20);
    EXPECT_LT(smeared, 120);

    data.m_ui8FollowsMotion = 1;
    data.m_fForwardFactor = 1.0f;
    Show(0.1f);
    EXPECT_EQ(Red(k_i32Edge + 8), 0) << "it stands still";
    Pages().m_pViewManager->m_pCameraNode->SetPosition({0.0f, 0.0f, 0.1f});
    Show(0.1f);
    EXPECT_NEAR(Red(k_i32Edge + 8), smeared, 10);
    Show(0.1f);
    EXPECT_EQ(Red(k_i32Edge + 8), 0) << "and again";
}

TEST_F(ScreenEffects, AGlowAddsThePictureToItselfAndSpillsOver)
{
    CHDRData data;
    data.m_fIntensity = 0.5f;
    m_Post.m_pHDRData = &data;
    m_Post.SetFlags(CPostRenderingFx::k_Glow, true);
    Show();
    EXPECT_NEAR(Red(60), 128 + 64, 4);
    EXPECT_GT(Red(k_i32Edge + 4), 10);
    data.m_ui8BrightPass = 1;
    Show();
    EXPECT_NEAR(Red(60), 128 + 32, 4);
}

TEST_F(ScreenEffects, CopiesFollowThePictureAndGoWithTheLastUser)
{
    CKPBuffer second;
    second.m_pTexture = gfx::Texture::Create();
    second.Acquire();
    CKPBuffer::UpdateRasters();
    Pages().m_pViewManager->m_pCameraRaster = gfx::Raster::Create(gfx::RasterKind::Camera, 1024, 768);
    CKPBuffer::UpdateRasters();
    EXPECT_EQ(second.m_pTexture->GetRaster()->m_i32Width, 512);
    EXPECT_EQ(CKPBuffer::GetCopy(3)->m_i32Height, 32);
    EXPECT_EQ(CKPBuffer::GetWorkRaster(1)->m_i32Width, 64);

    second.Release();
    EXPECT_TRUE(CKPBuffer::GetCopy(0));
    m_PBuffer.Unload();
    EXPECT_FALSE(CKPBuffer::GetCopy(0));
    EXPECT_FALSE(second.m_pTexture->GetRaster());
}

TEST_F(ScreenEffects, ChromeMirrorsWhatItsNormalsPointAt)
{
    ShapeBuilder shape;
    shape.AddBall({0.0f, 0.0f, 5.0f}, 1.0f);
    Shape ball(shape);
    ball.SetColor(k_Red);
    CMaterial chrome;
    chrome.SetKind(CMaterial::Kind::Chrome);
    chrome.m_fChromeScale = 3.0f;
    ball.m_pMaterial = &chrome;
    m_rRenderer.AddUpdateManager(ball);
    Show();
    EXPECT_EQ(m_Picture.At(160, 120), k_Grey) << "nobody copies the picture";

    CMaterial::s_pChromeSource = &m_PBuffer;
    Show();
    EXPECT_EQ(m_Picture.At(130, 120), (CKColour{128, 0, 0, 255}));
    EXPECT_EQ(m_Picture.At(190, 120), k_Black);

    chrome.SetKind(CMaterial::Kind::ChromeReflection);
    gfx::Image shine(2, 2, k_Black);
    shine.At(1, 0) = k_Red;
    chrome.m_pSecondTexture = gfx::Texture::Create(gfx::Raster::Create(shine, false));
    chrome.m_pSecondTexture->m_eFilter = gfx::Filter::Nearest;
    Show();
    EXPECT_EQ(Red(190, 105), 255);
    EXPECT_EQ(Red(190, 135), 0);

    CBlurData blur;
    m_Post.m_pBlurData = &blur;
    m_Post.SetFlags(CPostRenderingFx::k_Blur, true);
    Show();
    EXPECT_EQ(Red(190, 105), 255) << "a blur shows it too";
}

TEST_F(ScreenEffects, SurfaceParticlesStandOnTheirSurfaceAndFadeWithDistance)
{
    gfx::Frame frame;
    frame.m_World.position = {0.0f, 0.0f, 10.0f};
    ShapeBuilder shape;
    shape.AddPicture({}, 1.0f, 1.0f);
    Shape surface(shape);
    surface.m_pAtomic->Attach(&frame);
    CParticleGeometry particles;
    particles.SetDrawMode(CDrawMode::Blended);
    particles.SetTank(std::make_unique<gfx::ParticleTank>(1, gfx::ParticleTank::k_Positions));
    particles.GetTank()->m_ui32Active = 1;
    CMaterial material;
    surface.m_pMaterial = &material;
    material.m_pParticles = std::make_unique<CSurfaceParticles>();
    CKSurfaceParticlesRendable drawer;
    drawer.m_pSurface = &surface;
    drawer.m_ParticleColor = {0, 0, 0, 200};
    drawer.m_ui32RenderFlags = 13;
    m_rRenderer.AddUpdateManager(drawer);

    using enum CSurfaceParticles::Fade;
    for (const auto& [eFade, near, far, red] : {std::tuple(None, 1.0f, 10.0f, 28),
                                                {None, 1.0f, 9.9f, 128},
                                                {Alpha, 10.0f, 20.0f, 28},
                                                {Alpha, 5.0f, 15.0f, 78},
                                                {AlphaTest, 5.0f, 15.0f, 28},
                                                {AlphaTest, 1.0f, 11.0f, 128}})
    {
        *material.m_pParticles = {eFade, near, far, 0, &drawer, &particles};
        Show();
        EXPECT_NEAR(Red(160), red, 2) << u32(eFade) << " from " << near << " to " << far;
    }
}

TEST(ScreenEffectBodies, EffectsAreOffAfterLoading)
{
    CColorizedScreenFx overlay;
    CDistortionScreenFx distortion;
    CLensFlareFx flare;
    CPostRenderingFx post;
    overlay.m_ui32RenderFlags = distortion.m_ui32RenderFlags = flare.m_ui32RenderFlags = CScreenFxBase::k_ui32On;
    ObjectFile file({&overlay, &distortion, &flare});
    ASSERT_TRUE(file.Read());
    EXPECT_FALSE(file.GetCopy(overlay).IsOn());
    EXPECT_EQ(file.GetCopy(distortion).m_ui32RenderFlags, 0u);
    EXPECT_FALSE(file.GetCopy(flare).IsVisible());

    post.m_pLinkedEffect = &post;
    EXPECT_FALSE(ObjectFile({&post}).Read()) << "it would draw itself for ever";
}
