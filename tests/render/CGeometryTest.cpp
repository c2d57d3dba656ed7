#include "render/CGeometry.h"

#include "authoring/Pictures.h"
#include "authoring/Shapes.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "platform/gfx/Device.h"
#include "platform/gfx/State.h"
#include "render/CKGraphic.h"
#include "render/CMaterial.h"
#include "render/CRenderer.h"
#include "render/CSGMovable.h"
#include "render/CTextureDictionary.h"
#include "render/CViewManager.h"
#include "render/TextureIo.h"
#include "tests/support/EngineBox.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

#include <thread>

namespace
{
constexpr CKColour k_Grey = {100, 100, 100, 255};
constexpr CKColour k_Red = {255, 0, 0, 255};
constexpr CKColour k_Green = {0, 255, 0, 255};

// An upright picture before the camera.
class Board : public CGeometry
{
public:
    explicit Board(f32 a_fDistance = 2.0f, const gfx::Image& a_rImage = gfx::Image(2, 2))
    {
        gfx::Ref<gfx::Texture> pTexture = gfx::Texture::Create(gfx::Raster::Create(a_rImage, false));
        pTexture->m_eFilter = gfx::Filter::Nearest;
        ShapeBuilder shape(pTexture);
        shape.AddPicture({0.0f, 0.0f, a_fDistance}, 1.0f, 1.0f);
        shape.GetMesh()->m_ui32Flags = 0;
        m_pAtomic = std::make_unique<gfx::Atomic>();
        m_pAtomic->m_pMesh = shape.GetMesh();
        RecomputeBoundingSphere();
        GetWorldBoundingSphere();
        m_pMaterial = &m_OwnMaterial;
        m_OwnMaterial.SetGeometry(this);
        ComputeRenderList();
    }

    CMaterial m_OwnMaterial;
};

struct Shown : CGraphicSubManagerBase
{
    void QueueForRender(const CRenderView& a_rView, f32) override
    {
        for (CGeometry* pGeometry : m_apGeometries)
            pGeometry->QueueForRender(a_rView, m_fMaxDistanceSq);
    }

    std::vector<CGeometry*> m_apGeometries;
    f32 m_fMaxDistanceSq = k_fAnyDistance;
};

// The engine with a camera at the origin that looks along z, and nothing but geometries to show.
class GeometryTest : public testing::Test
{
protected:
    GeometryTest()
    {
        m_Box.m_Config.m_BackColor = k_Grey;
        Pages().m_pViewManager->SetClearColor(k_Grey);
        Pages().m_pGraphic->m_pRenderer->AddUpdateManager(m_Shown);
    }
    ~GeometryTest() override { Pages().m_pGraphic->m_pRenderer->RemoveUpdateManager(m_Shown); }

    // The colour in the middle of the picture, or so many pixels beside it.
    CKColour Show(std::vector<CGeometry*> a_apGeometries, i32 a_i32Offset = 0)
    {
        m_Shown.m_apGeometries = std::move(a_apGeometries);
        m_Box.StepFrame();
        return gfx::GetShownPicture()->At(160 + a_i32Offset, 120);
    }

    EngineBox m_Box;
    Shown m_Shown;
};

void ExpectColour(CKColour a_Got, CKColour a_Want, const char* a_szWhat)
{
    for (auto channel : {&CKColour::r, &CKColour::g, &CKColour::b})
        EXPECT_NEAR(a_Got.*channel, a_Want.*channel, 2)
            << a_szWhat << ": " << int(a_Got.r) << " " << int(a_Got.g) << " " << int(a_Got.b);
}

constexpr i32 k_i32Left = -25;
constexpr i32 k_i32Right = 25;

gfx::Image PaintHalves(CKColour a_Left, CKColour a_Right)
{
    gfx::Image image(2, 1, a_Left);
    image.At(1, 0) = a_Right;
    return image;
}
} // namespace

TEST_F(GeometryTest, DrawModes)
{
    const struct
    {
        const char* m_szWhat;
        CDrawMode m_eMode;
        u8 m_ui8Alpha;
        CKColour m_Want;
    } aCases[] = {
        {"opaque", CDrawMode::Opaque, 255, {200, 0, 0, 255}},
        {"additive without transparency is opaque", CDrawMode::Additive, 255, {200, 0, 0, 255}},
        {"transparent", CDrawMode::Opaque, 128, {150, 50, 50, 255}},
        {"additive", CDrawMode::Additive, 128, {200, 100, 100, 255}},
        {"subtractive", CDrawMode::Subtractive, 128, {22, 100, 100, 255}},
    };
    for (const auto& rCase : aCases)
    {
        Board board;
        board.SetColor({200, 0, 0, rCase.m_ui8Alpha});
        board.SetDrawMode(rCase.m_eMode);
        ExpectColour(Show({&board}), rCase.m_Want, rCase.m_szWhat);
    }
}

TEST_F(GeometryTest, NearerTransparentThingsCoverFartherOnes)
{
    Board nearer(2.0f), farther(3.0f);
    nearer.SetColor({255, 0, 0, 128});
    farther.SetColor({0, 255, 0, 128});
    ExpectColour(Show({&nearer, &farther}), {153, 89, 25, 255}, "by distance");
    // Keys by hand: a transparent thing that is always drawn first.
    nearer.SetFixedSortKey(7);
    farther.SetFixedSortKey(1);
    ExpectColour(Show({&nearer, &farther}), {89, 153, 25, 255}, "by hand");
}

TEST_F(GeometryTest, FlatThingsKeepTheirOrderWhereverOneLooksFrom)
{
    Board nearer(2.0f), farther(3.0f);
    for (const f32 x : {0.0f, 50.0f})
    {
        Pages().m_pViewManager->m_pCameraNode->SetPosition({x, 0.0f, 10.0f});
        for (Board* pBoard : {&nearer, &farther})
        {
            pBoard->SetPass(CGeometry::Pass::Flat);
            pBoard->ComputeSortKey();
        }
        EXPECT_FLOAT_EQ(9.0e-6f, nearer.m_fSortKey);
        EXPECT_FLOAT_EQ(16.0e-6f, farther.m_fSortKey);
    }
}

TEST_F(GeometryTest, AlphaCutsOut)
{
    Board board(2.0f, PaintHalves({255, 0, 0, 200}, {0, 255, 0, 201}));
    board.m_OwnMaterial.m_ui32Flags |= CMaterial::k_Alpha;
    board.ComputeRenderList();
    ExpectColour(Show({&board}, k_i32Left), k_Grey, "at the reference");
    ExpectColour(Show({&board}, k_i32Right), k_Green, "above it");

    board.m_OwnMaterial.SetKind(CMaterial::Kind::AlphaPasses);
    board.m_OwnMaterial.m_ui8PassCount = 2;
    board.m_OwnMaterial.m_aui8AlphaReferences = {200, 100};
    ExpectColour(Show({&board}, k_i32Left), k_Red, "in the second pass");
}

TEST_F(GeometryTest, GivesWayWithAllItsColours)
{
    Board lamp;
    auto& raParts = lamp.m_pAtomic->m_pMesh.Get()->m_aParts;
    raParts.push_back({gfx::Material::Create(), {}});
    lamp.m_OwnMaterial.m_ui32Flags |= CMaterial::k_GivesWay;
    lamp.m_OwnMaterial.SetGeometry(&lamp);
    for (const gfx::Mesh::Part& rPart : raParts)
        EXPECT_TRUE(rPart.m_pMaterial.Get()->m_bGivesWay);
}

TEST_F(GeometryTest, FogOnlyWhereAllowed)
{
    struct Foggy : CGraphicSubManagerBase
    {
        void QueueForRender(const CRenderView& a_rView, f32) override { a_rView.m_raLists[k_ui32MainLists].Add(*this); }
        void Draw(const CKTimer& a_rTimer) override
        {
            gfx::State& rState = gfx::GetState();
            rState.m_bFog = true;
            rState.m_fFogDensity = 100.0f;
            rState.m_FogColour = k_Green;
            m_Board.Draw(a_rTimer);
            EXPECT_TRUE(rState.m_bFog);
        }
        Board m_Board;
    } foggy;
    Pages().m_pGraphic->m_pRenderer->AddUpdateManager(foggy);
    foggy.m_Board.SetColor(k_Red);
    ExpectColour(Show({}), k_Red, "not allowed");
    foggy.m_Board.SetFlags(CGeometry::k_Fog, true);
    ExpectColour(Show({}), k_Green, "allowed");
    Pages().m_pGraphic->m_pRenderer->RemoveUpdateManager(foggy);
}

TEST_F(GeometryTest, TextureMoves)
{
    Board board(2.0f, PaintHalves(k_Red, k_Green));
    ExpectColour(Show({&board}, k_i32Left), k_Red, "still");
    board.m_OwnMaterial.SetKind(CMaterial::Kind::UvTransform);
    board.m_OwnMaterial.m_ui32Flags |= CMaterial::k_Animated;
    board.m_OwnMaterial.SetLayerMode(0, CTextureLayer::Mode::Scroll, CTextureLayer::k_MovesU);
    board.m_OwnMaterial.m_aLayers[0].m_aAxes[0].m_fSpeed = 0.5f / f32(EngineBox::k_fFrameTime);
    Board other; // asks for the same animation in the same picture
    other.m_pMaterial = &board.m_OwnMaterial;
    CKTimer timer;
    timer.m_i32Mode = CKTimer::k_Running;
    timer.m_afFrameTime[CKTimer::k_GameTime] = f32(EngineBox::k_fFrameTime);
    CKGraphic::AdvanceFrameStamp();
    board.m_OwnMaterial.Animate(timer);
    board.m_OwnMaterial.Animate(timer);
    board.m_OwnMaterial.m_ui32Flags &= ~CMaterial::k_Animated;
    ExpectColour(Show({&board}, k_i32Left), k_Green, "moved by half a texture");
}

TEST_F(GeometryTest, FarAndLinkedGeometries)
{
    Board board(2.0f), linked(3.0f);
    board.m_pLinkedGeometry = &linked;
    board.SetColor({255, 0, 0, 128});
    linked.SetColor(k_Green);
    m_Shown.m_fMaxDistanceSq = 4.0f;
    ExpectColour(Show({&board}), {128, 127, 0, 255}, "both");
    m_Shown.m_fMaxDistanceSq = 3.9f;
    ExpectColour(Show({&board}), k_Grey, "too far away");
}

TEST_F(GeometryTest, LoadsBesideThePicture)
{
    Board board;
    board.SetColor(k_Red);
    CTextureDictionary textures;
    textures.AddTexture("green", gfx::Image(2, 2, k_Green));
    Board loaded(1.0f);
    loaded.m_OwnMaterial.SetTexture(FindTextureByName("green"));
    ObjectFile file({&textures, &loaded, &loaded.m_OwnMaterial});
    std::atomic<bool> done = false;
    std::thread worker(
        [&]
        {
            for (u32 i = 0; i < 20; ++i)
                EXPECT_TRUE(file.Read());
            done = true;
        });
    do
        ExpectColour(Show({&board}), k_Red, "meanwhile");
    while (!done);
    worker.join();
    file.GetCopy<CGeometry>(loaded).GetWorldBoundingSphere();
    ExpectColour(Show({&board, &file.GetCopy<CGeometry>(loaded)}), k_Green, "loaded");
}

TEST_F(GeometryTest, MaterialsWithAnEffectNeedNotFade)
{
    Board board;
    board.SetFlags(CGeometry::k_KeepsOpaque, true);
    board.SetAlpha(100);
    EXPECT_EQ(board.m_Color.a, 100);
    board.m_OwnMaterial.SetKind(CMaterial::Kind::EnvironmentMap);
    board.SetAlpha(100);
    EXPECT_EQ(board.m_Color.a, 255);
    EXPECT_FALSE(board.m_ui32RenderFlags & CGeometry::k_Transparent);
}
