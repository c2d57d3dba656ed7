#include "render/CRenderer.h"
#include "authoring/Shapes.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameLoop.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/Device.h"
#include "render/CAnimatedNode.h"
#include "render/CBackgroundManager.h"
#include "render/CDrawMode.h"
#include "render/CGeometry.h"
#include "render/CKGraphic.h"
#include "render/CLightManager.h"
#include "render/CSGBkgRootNode.h"
#include "render/CSGRootNode.h"
#include "render/CVideoManager.h"
#include "render/CViewManager.h"
#include "tests/support/EngineBox.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <cstring>

namespace
{
// Puts a marker into every render list and notes which of them are drawn, and by which camera.
class Marker : public CGraphicSubManagerBase
{
public:
    struct Mark : CGraphicSubManagerBase
    {
        void Draw(const CKTimer&) override { m_pOwner->m_aDrawn.push_back({m_ui32List, gfx::Camera::GetCurrent()}); }
        Marker* m_pOwner = nullptr;
        u32 m_ui32List = 0;
    };

    void QueueForRender(const CRenderView& a_rView, f32) override
    {
        for (u32 i = 0; i < m_aMarks.size(); ++i)
        {
            m_aMarks[i].m_pOwner = this;
            m_aMarks[i].m_ui32List = i;
            a_rView.m_raLists[i].Add(m_aMarks[i]);
        }
    }
    std::string TakeDrawn(const CViewManager& a_rView)
    {
        std::string sText;
        const gfx::Camera* pCamera = nullptr;
        for (const auto& [ui32List, pBy] : std::exchange(m_aDrawn, {}))
        {
            if (std::exchange(pCamera, pBy) != pBy)
                sText += pBy == a_rView.m_pMainCamera.get() ? "main "
                         : pBy == a_rView.m_p2dCamera.get() ? "2d "
                                                            : "background ";
            sText += std::to_string(ui32List) + " ";
        }
        return sText;
    }

    std::array<Mark, k_ui32RenderListCount> m_aMarks;
    std::vector<std::pair<u32, gfx::Camera*>> m_aDrawn;
};

const CKColour k_Black = {0, 0, 0, 255};

class CRendererTest : public testing::Test
{
protected:
    void ExpectPicture(CKColour a_Colour, i32 a_i32Width, i32 a_i32Height)
    {
        const gfx::Image picture = m_Box.GetPicture();
        EXPECT_EQ(picture.m_i32Width, a_i32Width);
        EXPECT_EQ(picture.m_i32Height, a_i32Height);
        EXPECT_EQ(picture.m_aPixels.front(), a_Colour);
        EXPECT_EQ(picture.m_aPixels.back(), a_Colour);
    }
    void Resize(i32 a_i32Width, i32 a_i32Height)
    {
        m_Box.m_Config.m_i32Width = a_i32Width;
        m_Box.m_Config.m_i32Height = a_i32Height;
        EXPECT_EQ(m_rGraphic.RecreateRasters(), 1);
    }

    EngineBox m_Box;
    CKGraphic& m_rGraphic = *m_Box.Loop().m_pGraphic;
    CRenderer& m_rRenderer = *m_rGraphic.m_pRenderer;
    CViewManager& m_rView = *m_rRenderer.m_pViewManager;
};

TEST_F(CRendererTest, DrawsItsListsPassByPass)
{
    const std::string sScene = "background 0 1 2 3 4 main 5 6 7 8 9 10 11 12 13 14 15 16 ";
    const std::string sOverlay = "2d 17 18 19 20 21 22 ";
    Marker marker;
    m_rRenderer.AddUpdateManager(marker);
    const auto draw = [&](u32 a_ui32Flags)
    {
        m_rRenderer.m_ui32Flags |= a_ui32Flags;
        m_Box.StepFrame();
        return marker.TakeDrawn(m_rView);
    };
    EXPECT_EQ(draw(0), sScene + sOverlay);
    EXPECT_EQ(draw(CRenderer::k_SkipScene), sOverlay);
    EXPECT_EQ(draw(CRenderer::k_SkipOverlay), sScene);
    EXPECT_EQ(draw(0), sScene + sOverlay);
    m_rRenderer.RemoveUpdateManager(marker);
}

TEST_F(CRendererTest, FollowsTheWindowAndTheSettings)
{
    const CKColour clearColor = {10, 100, 200, 255};
    m_Box.Loop().OnLevelStart(); // until then the program's own colour holds
    m_rView.SetClearColor(clearColor);
    m_Box.StepFrame();
    ExpectPicture(clearColor, 320, 240);
    Resize(400, 225);
    m_Box.StepFrame();
    ExpectPicture(clearColor, 400, 225);
    EXPECT_TRUE(m_rGraphic.SetAntiAliasing(true, m_rGraphic.GetAntiAliasingLevelCount() - 1));
    m_Box.StepFrame();
    ExpectPicture(clearColor, 400, 225);
    EXPECT_TRUE(m_rView.SetGamma(3.0f));
    EXPECT_EQ(m_rView.m_fGamma, 2.0f);
    m_Box.StepFrame();
    EXPECT_GT(m_Box.GetPicture().m_aPixels.front().r, clearColor.r);
}

TEST_F(CRendererTest, LeavesThePictureToTheLoadingScreen)
{
    m_Box.Loop().OnLevelStart();
    const CKColour clearColor = {10, 100, 200, 255};
    m_rView.SetClearColor(clearColor);
    for (const CViewManager::LoadingMode eMode : {CViewManager::k_BlackPicture, CViewManager::k_LastPicture})
    {
        m_rView.StartLoadingThread(eMode);
        m_rView.StartLoadingThread(eMode);
        Resize(200 + eMode, 100); // while the other thread draws
        m_Box.StepFrame();        // draws nothing
        m_rView.StopLoadingThread();
        m_rView.StopLoadingThread();
        ExpectPicture(k_Black, 200 + eMode, 100);
        m_Box.StepFrame();
        ExpectPicture(clearColor, 200 + eMode, 100);
    }
}

TEST_F(CRendererTest, ProjectsPointsAndBack)
{
    Resize(1280, 720);
    const f32 fHalf = std::tan(35.0f * k_fDegreesToRadians);
    EXPECT_FLOAT_EQ(m_rView.GetViewWindow().x, fHalf / 0.75f);
    EXPECT_FLOAT_EQ(m_rView.GetViewWindow().y, fHalf * 0.75f);

    CKVector2 vScreen;
    EXPECT_TRUE(m_rView.ProjectToScreen({0.0f, 0.0f, 5.0f}, vScreen, true));
    EXPECT_EQ(vScreen, (CKVector2{640.0f, 360.0f}));
    // Looking along +z, +x is on the left.
    EXPECT_TRUE(m_rView.ProjectToScreen({5.0f * m_rView.GetViewWindow().x, 0.0f, 5.0f}, vScreen, false));
    EXPECT_NEAR(vScreen.x, 0.0f, 1e-5f);

    const CKVector2 vPixel = {100.0f, 200.0f};
    const CKRay ray = m_rView.ScreenPointToRay(vPixel);
    for (const f32 fPart : {0.0f, 0.3f, 1.0f})
    {
        EXPECT_TRUE(m_rView.ProjectToScreen(ray.m_vOrigin + ray.m_vDirection * fPart, vScreen, true));
        EXPECT_NEAR(vScreen.x, vPixel.x, 0.01f);
        EXPECT_NEAR(vScreen.y, vPixel.y, 0.01f);
    }

    m_rView.SetClipPlanes(0.5f, true);
    EXPECT_FLOAT_EQ(m_rView.m_pMainCamera->m_fFar, 1.0f);
    EXPECT_FLOAT_EQ(m_rView.m_pMainCamera->m_fNear, 0.001f);
    m_rView.SetClipPlanes(5000.0f, false, 3.0f);
    EXPECT_FLOAT_EQ(m_rView.m_pMainCamera->m_fNear, 0.99f);
}

TEST_F(CRendererTest, DrawsTheGroundBelowTheHorizon)
{
    m_Box.Loop().OnLevelStart();
    m_rView.SetClearColor({0, 0, 200, 255});
    m_rRenderer.m_BackgroundColor = {200, 0, 0, 255};
    CKBackgroundRecord& rRecord = m_rRenderer.m_pBackgroundManager->m_aRecords.emplace_back();
    rRecord.m_ui32Mode = CKBackgroundRecord::k_HorizonBand;
    rRecord.m_fBandFraction = 0.25f;
    const auto getBlue = [&](i32 a_i32X, i32 a_i32Y) { return i32(m_Box.GetPicture().At(a_i32X, a_i32Y).b); };
    m_Box.StepFrame();
    for (const i32 i32X : {0, 319})
    {
        EXPECT_EQ(getBlue(i32X, 118), 200);
        EXPECT_NEAR(getBlue(i32X, 150), 100, 2);
        EXPECT_EQ(getBlue(i32X, 181), 0);
        EXPECT_EQ(getBlue(i32X, 239), 0);
    }
    // Leaning to its right, the camera sees the horizon fall to the left.
    CKMatrix& rPlace = m_rView.m_pCameraNode->m_Frame.m_Modelling;
    RotateMatrixInPlace(rPlace, {0.0f, 0.0f, 1.0f}, 10.0f);
    m_rView.m_pCameraNode->m_Frame.MarkDirty();
    m_Box.StepFrame();
    CKVector2 vLeft;
    CKVector2 vRight;
    m_rView.ProjectToScreen({1000.0f, 0.0f, 3000.0f}, vLeft, true);
    m_rView.ProjectToScreen({-1000.0f, 0.0f, 3000.0f}, vRight, true);
    EXPECT_GT(std::abs(vLeft.y - vRight.y), 20.0f);
    for (const CKVector2& vPoint : {vLeft, vRight})
    {
        EXPECT_EQ(getBlue(i32(vPoint.x), i32(vPoint.y) - 2), 200);
        EXPECT_LT(getBlue(i32(vPoint.x), i32(vPoint.y) + 6), 200);
    }
}

// A wall of the plain colour that stands before the camera.
struct Wall
{
    Wall(CSGBranch& a_rParent, CKColour a_Color, f32 a_fDistance, f32 a_fWidth)
    {
        ShapeBuilder shape;
        shape.AddPicture({0.0f, 0.0f, a_fDistance}, a_fWidth, a_fDistance);
        shape.GetMesh()->m_ui32Flags = 0;
        m_Geometry.m_pAtomic = std::make_unique<gfx::Atomic>();
        m_Geometry.m_pAtomic->m_pMesh = shape.GetMesh();
        m_Geometry.m_Color = a_Color;
        m_Geometry.RecomputeBoundingSphere();
        m_Node.m_pFirstGeometry = &m_Geometry;
        m_Node.AfterLoad(CKLoadContext::Level);
        a_rParent.AddChild(m_Node);
    }

    CGeometry m_Geometry;
    CNode m_Node;
};

TEST_F(CRendererTest, ShowsTheFarBackgroundBehindTheWorld)
{
    constexpr CKColour k_Red = {200, 0, 0, 255};
    constexpr CKColour k_Blue = {0, 0, 200, 255};
    CSGRootNode root;
    CSGBkgRootNode background;
    root.AddChild(background);
    Wall mountain(background, k_Blue, 3000.0f, 3000.0f);
    Wall house(root, k_Red, 50.0f, 25.0f);
    mountain.m_Geometry.SetPass(CGeometry::Pass::Background);
    mountain.m_Geometry.ComputeRenderList();
    CKBackgroundRecord& rRecord = m_rRenderer.m_pBackgroundManager->m_aRecords.emplace_back();
    rRecord.m_pNode = &background;
    m_rRenderer.m_pSceneRoot = &root;

    constexpr i32 k_i32House = 160;
    constexpr i32 k_i32Mountain = 90;
    const auto getColor = [&](i32 a_i32X)
    {
        m_Box.StepFrame();
        return m_Box.GetPicture().At(a_i32X, 120);
    };
    EXPECT_EQ(getColor(k_i32Mountain), k_Black) << "no background reaches that far";
    rRecord.m_fFarDistance = 4000.0f;
    EXPECT_EQ(getColor(k_i32Mountain), k_Blue);
    EXPECT_EQ(getColor(k_i32House), k_Red);

    // White fog, of the world only.
    house.m_Geometry.SetFlags(CGeometry::k_Fog, true);
    mountain.m_Geometry.SetFlags(CGeometry::k_Fog, true);
    rRecord.m_ui32Flags = CKBackgroundRecord::k_WorldFog;
    EXPECT_NEAR(getColor(k_i32House).b, 255.0f * (1.0f - std::exp(-0.01f * 50.0f)), 1.0f);
    EXPECT_EQ(getColor(k_i32Mountain), k_Blue);
    m_rRenderer.m_pSceneRoot = nullptr;
}

TEST_F(CRendererTest, PlacesWhatHangsFromBonesWhenALevelStarts)
{
    constexpr CKVector3 k_vPlace = {1.0f, 2.0f, 3.0f};
    CSGRootNode root;
    CAnimatedNode figure;
    CNode hat;
    root.AddChild(figure);
    figure.AttachToBone(0, hat);
    SetMatrixPosition(figure.m_Frame.m_Modelling, k_vPlace);
    figure.m_Frame.MarkDirty();
    m_rRenderer.m_pSceneRoot = &root;
    m_rGraphic.RestartRenderer();
    EXPECT_EQ(hat.GetWorldPosition(), k_vPlace);
    m_rRenderer.m_pSceneRoot = nullptr;
}

// A copy as large as the picture lies on it pixel by pixel.
TEST_F(CRendererTest, CoversThePictureWithATexture)
{
    gfx::Image image(32, 24);
    for (i32 i = 0; i < 32 * 24; ++i)
        image.m_aPixels[std::size_t(i)] = {u8(i * 37), u8(i * 11), u8(i * 5), 255};
    const gfx::Ref<gfx::Raster> pTexture = gfx::Raster::Create(image, false);
    Resize(32, 24);
    m_rView.ClearCamera(false);
    ASSERT_TRUE(m_rView.m_pMainCamera->Begin());
    DrawScreenQuad(GetBlendFactors(CDrawMode::Opaque), {}, pTexture.Get());
    m_rView.m_pMainCamera->End();
    m_rView.m_pMainCamera->Show();
    EXPECT_EQ(m_Box.GetPicture().m_aPixels, image.m_aPixels);
}

TEST_F(CRendererTest, CoversEverySampleOfTheOutermostPixels)
{
    constexpr CKColour k_Red = {200, 0, 0, 255};
    ASSERT_TRUE(m_rGraphic.SetAntiAliasing(true, m_rGraphic.GetAntiAliasingLevelCount() - 1));
    const CScreenQuadCentre centre = {{100.0f, 100.0f}, k_Red};
    for (const CScreenQuadCentre* pCentre : {&centre, static_cast<const CScreenQuadCentre*>(nullptr)})
    {
        m_rView.ClearCamera(false);
        ASSERT_TRUE(m_rView.m_pMainCamera->Begin());
        DrawScreenQuad(GetBlendFactors(CDrawMode::Opaque), k_Red, nullptr, pCentre);
        m_rView.m_pMainCamera->End();
        m_rView.m_pMainCamera->Show();
        ExpectPicture(k_Red, 320, 240);
    }
}

TEST_F(CRendererTest, GoesOnWithoutAPictureUntilThereIsOneAgain)
{
    Resize(1280, 720);
    m_Box.m_Config.m_i32Width = 100000;
    EXPECT_EQ(m_rGraphic.RecreateRasters(), 0x10003);
    EXPECT_EQ(m_rView.GetPictureSize(), CKVector2());
    EXPECT_EQ(m_rView.m_fAspect, 0.75f);
    EXPECT_TRUE(m_Box.StepFrame());
    Resize(200, 100);
    m_Box.StepFrame();
    ExpectPicture(k_Black, 200, 100);
}

TEST(CRenderer, Body)
{
    CKGraphic graphic; // needs no window for that
    CRenderer& rRenderer = *graphic.m_pRenderer;
    CSGRootNode root;
    rRenderer.m_pSceneRoot = &root;
    rRenderer.m_BackgroundColor = {1, 2, 3, 4};
    rRenderer.m_ui32Flags = 0x20 | CRenderer::k_SkipScene;
    rRenderer.m_UpdateList = {rRenderer.m_pLightManager, rRenderer.m_pBackgroundManager, rRenderer.m_pLightManager};
    ObjectFile file({&graphic, &root, rRenderer.m_pBackgroundManager, rRenderer.m_pLightManager});
    const u32 aui32Words[] = {1, k_ui32NullRef, 0x04030201, 0x3F4CCCCD, 0x22, 3, 3, 2, 3}; // behind the body's end
    EXPECT_EQ(std::memcmp(file.m_aBytes.data() + sizeof(u32), aui32Words, sizeof(aui32Words)), 0);

    ASSERT_TRUE(file.Read());
    const CRenderer& rCopy = *file.GetCopy(graphic).m_pRenderer;
    EXPECT_EQ(rCopy.m_pSceneRoot, &file.GetCopy(root));
    EXPECT_EQ(Pages().m_pSceneRoot, rCopy.m_pSceneRoot);
    EXPECT_EQ(rCopy.m_BackgroundColor, rRenderer.m_BackgroundColor);
    EXPECT_EQ(rCopy.m_ui32Flags, 0x20u);
    const std::vector<CGraphicSubManagerBase*> apWanted = {&file.GetCopy(*rRenderer.m_pLightManager),
                                                           &file.GetCopy(*rRenderer.m_pBackgroundManager),
                                                           rCopy.m_pVideoManager};
    EXPECT_EQ(rCopy.m_UpdateList, apWanted);
    file.GetCopy(graphic).Unload();
    EXPECT_EQ(Pages().m_pSceneRoot, nullptr);
}

TEST(CKGraphic, ChoosesTheVideoModeThatSuitsBest)
{
    const gfx::VideoMode aModes[] = {{1920, 1080, 32, false}, {640, 480, 32, true},  {800, 600, 16, true},
                                     {1024, 768, 32, true},   {1280, 720, 32, true}, {1920, 1080, 32, true}};
    const auto find = [&](i32 a_i32Width, i32 a_i32Height) {
        return CKGraphic::FindVideoMode(aModes, {a_i32Width, a_i32Height, 32, true});
    };
    EXPECT_EQ(find(1920, 1080), 5u);
    EXPECT_EQ(find(800, 600), 1u);   // smaller, of the same shape
    EXPECT_EQ(find(1680, 1050), 4u); // no such shape: the widest smaller one
    EXPECT_EQ(find(640, 400), 0u);   // none: the desktop's
}
} // namespace
