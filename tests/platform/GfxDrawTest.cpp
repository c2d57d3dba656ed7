#include "platform/gfx/Frustum.h"
#include "platform/gfx/PointLight.h"
#include "tests/platform/GfxStage.h"

#include <epoxy/gl.h>

using namespace gfx;

GfxStage::~GfxStage()
{
    EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
    m_Camera.SetRasters(nullptr, nullptr);
    Stop();
}

TEST_F(GfxStage, TheEyesRightIsLeftInThePicture)
{
    // Beside the axis at 1 of 4: a quarter from the left. Above it: a quarter from the top.
    Image image = Render([] { Draw(MakeSquare({1.0f, 1.0f, 4.0f}, 0.1f, k_Red)); });
    EXPECT_EQ(image.At(16, 16), k_Red);
    EXPECT_EQ(image.At(48, 16), k_Black);
    EXPECT_EQ(image.At(16, 48), k_Black);

    CKVector3 vSeen = TransformPoint(m_Camera.GetView(), {1.0f, 1.0f, 4.0f});
    EXPECT_FLOAT_EQ(vSeen.x / vSeen.z, 0.25f);
    EXPECT_FLOAT_EQ(vSeen.y / vSeen.z, 0.25f);
    EXPECT_FLOAT_EQ(vSeen.z, 4.0f);
    std::array<CKVector3, 8> corners = m_Camera.GetCorners();
    EXPECT_EQ(corners[4], (CKVector3{50.0f, 50.0f, 100.0f}));
    EXPECT_EQ(corners[6], (CKVector3{-50.0f, -50.0f, 100.0f}));
}

TEST_F(GfxStage, FlatScenesHaveTheirRightOnTheRight)
{
    m_Eye.m_Modelling.position = {0.5f, 0.5f, -1.0f};
    m_Eye.MarkDirty();
    m_Eye.UpdateHierarchy();
    m_Camera.m_bRightIsRight = true;
    // Front faces still run counter-clockwise in the picture, so the square is seen turned around.
    Frame place;
    place.m_World.right = {-1.0f, 0.0f, 0.0f};
    place.m_World.at = {0.0f, 0.0f, -1.0f};
    place.m_World.position = {0.1f, 0.9f, 0.0f};
    Atomic atomic;
    atomic.m_pMesh = MakeSquare({}, 0.05f, k_Red);
    atomic.Attach(&place);
    Image image = Render([&] { atomic.Draw(); });
    EXPECT_EQ(image.At(6, 6), k_Red);
    EXPECT_EQ(image.At(57, 6), k_Black);

    place.m_World = CKMatrix();
    place.m_World.position = {0.1f, 0.9f, 0.0f};
    EXPECT_EQ(Render([&] { atomic.Draw(); }).At(6, 6), k_Black) << "a back face";
}

TEST_F(GfxStage, TestsSpheresAgainstWhatItSees)
{
    m_Camera.m_fFar = 10.0f;
    struct
    {
        CKSphere m_Sphere;
        Overlap m_eWant;
    } const aCases[] = {
        {{{0, 0, 5}, 1}, Overlap::Inside},       {{{0, 0, -2}, 1}, Overlap::Outside},
        {{{0, 0, 10.5f}, 1}, Overlap::Crossing}, {{{0, 0, 12}, 1}, Overlap::Outside},
        {{{2.5f, 0, 5}, 1}, Overlap::Crossing},  {{{3.7f, 0, 5}, 1}, Overlap::Outside},
        {{{0, -3.5f, 5}, 1}, Overlap::Crossing}, {{{0, 0, 5}, 1000}, Overlap::Crossing},
    };
    for (const auto& rCase : aCases)
        EXPECT_EQ(Frustum(m_Camera).Test(rCase.m_Sphere), rCase.m_eWant)
            << rCase.m_Sphere.centre.x << rCase.m_Sphere.centre.z;
}

TEST_F(GfxStage, BlendsAsTheStateSays)
{
    const CKColour colour = {200, 100, 0, 128};
    const CKColour behind = {100, 100, 100, 255};
    struct
    {
        Blend m_eSource;
        Blend m_eDestination;
        CKColour m_Want;
    } const aCases[] = {
        {Blend::One, Blend::Zero, {200, 100, 0}},
        {Blend::SourceAlpha, Blend::InverseSourceAlpha, {150, 100, 50}},
        {Blend::SourceAlpha, Blend::One, {200, 150, 100}},
        {Blend::Zero, Blend::InverseSourceColour, {22, 61, 100}},
        {Blend::SourceColour, Blend::Zero, {157, 39, 0}},
    };
    for (const auto& rCase : aCases)
    {
        GetState().m_eSource = rCase.m_eSource;
        GetState().m_eDestination = rCase.m_eDestination;
        Image image = Render([&] { Draw(MakeSquare({0, 0, 4}, 1.0f, colour)); }, behind);
        ExpectColour(image.At(32, 32), rCase.m_Want);
        EXPECT_EQ(image.At(2, 2), behind);
    }
}

TEST_F(GfxStage, TestsAlphaToTheStep)
{
    GetState().m_eAlphaTest = Compare::Greater;
    for (u32 reference : {0, 100, 200, 254})
    {
        GetState().m_ui8AlphaReference = u8(reference);
        for (u32 alpha : {reference, reference + 1})
        {
            Image image = Render([&] { Draw(MakeSquare({0, 0, 4}, 1.0f, {255, 0, 0, u8(alpha)})); });
            EXPECT_EQ(image.At(32, 32).r, alpha > reference ? 255 : 0) << alpha << " against " << reference;
        }
    }
}

TEST_F(GfxStage, FogThickensWithDepth)
{
    GetState().m_bFog = true;
    GetState().m_FogColour = {0, 0, 255, 255};
    GetState().m_fFogDensity = 0.1f;
    Image image = Render([&] { Draw(MakeSquare({0, 0, 10}, 4.0f, k_Red)); });
    ExpectColour(image.At(32, 32), {94, 0, 161}); // e^-1 of the colour is left
    ExpectColour(image.At(20, 20), {94, 0, 161}, "the same depth beside the axis");
}

TEST_F(GfxStage, NearerThingsHideFartherOnes)
{
    auto draw = [](f32 a_fFirst, f32 a_fSecond)
    {
        Draw(MakeSquare({0, 0, a_fFirst}, 1.0f, k_Red));
        Draw(MakeSquare({0, 0, a_fSecond}, 1.0f, k_Green));
    };
    EXPECT_EQ(Render([&] { draw(4, 5); }).At(32, 32), k_Red);
    EXPECT_EQ(Render([&] { draw(5, 4); }).At(32, 32), k_Green);
    EXPECT_EQ(Render([&] { draw(4, 4); }).At(32, 32), k_Green) << "equal depth passes";
    GetState().m_eDepthCompare = Compare::Less;
    EXPECT_EQ(Render([&] { draw(4, 4); }).At(32, 32), k_Red);
    GetState().m_bDepthTest = false;
    EXPECT_EQ(Render([&] { draw(4, 5); }).At(32, 32), k_Green);
}

TEST_F(GfxStage, ScreenCopiesKeepEveryPixel)
{
    constexpr i32 k_i32Small = 8;
    Image pattern(k_i32Small, k_i32Small);
    for (i32 y = 0; y < k_i32Small; ++y)
    {
        for (i32 x = 0; x < k_i32Small; ++x)
            pattern.At(x, y) = {u8(x * 30), u8(y * 30), u8((x ^ y) & 1 ? 255 : 0), 255};
    }
    SetSize(k_i32Small, k_i32Small);
    // Corners on pixel centres, texture coordinates half a texel in: what the screen effects draw.
    auto drawQuad = [](Raster* a_pTexture)
    {
        constexpr f32 k_fSize = k_i32Small;
        constexpr f32 k_fHalfTexel = 0.5f / k_fSize;
        constexpr f32 k_fEnd = 1.0f + k_fHalfTexel;
        const ScreenVertex aVertices[] = {{0, 0, 0, 1, {}, k_fHalfTexel, k_fHalfTexel},
                                          {k_fSize, 0, 0, 1, {}, k_fEnd, k_fHalfTexel},
                                          {0, k_fSize, 0, 1, {}, k_fHalfTexel, k_fEnd},
                                          {k_fSize, k_fSize, 0, 1, {}, k_fEnd, k_fEnd}};
        EXPECT_TRUE(DrawScreen(Primitive::Strip, aVertices, {}, a_pTexture));
    };
    GetState().m_eCull = Cull::None;
    GetState().m_eAddress = Address::Clamp;
    Ref<Raster> pTexture = Raster::Create(pattern, false);
    EXPECT_EQ(Render([&] { drawQuad(pTexture.Get()); }).m_aPixels, pattern.m_aPixels);

    Ref<Raster> pCopy = Raster::Create(RasterKind::CameraTexture, k_i32Small, k_i32Small, 24, true);
    EXPECT_TRUE(CopyScaled(*m_Camera.GetColour(), *pCopy));
    EXPECT_EQ(Render([&] { drawQuad(pCopy.Get()); }).m_aPixels, pattern.m_aPixels);
}

// Amid a wall that faces the lamp, one that turns away from it, and one far behind.
TEST_F(GfxStage, PointLightsShineOnWhatTurnsTowardsThem)
{
    static constexpr CKColour k_Grey = {80, 80, 80, 255};
    static constexpr CKColourF k_Light = {1.0f, 0.5f, 0.0f, 1.0f};
    for (const u32 samples : {0u, 4u})
    {
        SetSamples(samples);
        const auto render = [](f32 a_fLamp)
        {
            return [=]
            {
                Draw(MakeSquare({0.0f, 0.0f, 4.0f}, 1.0f, k_Grey));
                Draw(MakeSquare({0.0f, 0.0f, 8.0f}, 8.0f, k_Grey));
                EXPECT_TRUE(DrawPointLight({{{0.0f, 0.0f, a_fLamp}, 2.0f}, k_Light}));
            };
        };
        const Image before = Render(render(3.0f)), behind = Render(render(5.0f)), far = Render(render(40.0f));
        // A metre away, half of the reach: 9/16 of the light.
        ExpectColour(before.At(32, 32), {125, 102, 80, 255}, "lit");
        EXPECT_LT(before.At(44, 32).r, before.At(36, 32).r) << "less aside";
        EXPECT_GT(before.At(44, 32).r, k_Grey.r);
        ExpectColour(before.At(60, 32), k_Grey, "out of reach");
        ExpectColour(behind.At(32, 32), k_Grey, "turned away");
        ExpectColour(far.At(32, 32), k_Grey, "out of reach");
    }
    const Image nothing = Render([] { EXPECT_TRUE(DrawPointLight({{{0.0f, 0.0f, -4.0f}, 2.0f}, k_Light})); });
    EXPECT_EQ(nothing.At(32, 32), k_Black) << "behind the eye";
}

// The lamp shines on one half of a folded sheet. Lit meshes stand for something round.
TEST_F(GfxStage, PointLightsShowNoFoldsInLitMeshes)
{
    Lighting lighting;
    lighting.m_Ambient = {0.3f, 0.3f, 0.3f, 1.0f};
    SetLighting(lighting);
    for (const bool lit : {false, true})
    {
        const Ref<Mesh> pMesh = MakeSquare({0.0f, 0.0f, 4.0f}, 1.0f, lit ? k_White : CKColour{76, 76, 76, 255});
        pMesh->m_aPositions[3].z += 1.0f;
        pMesh->m_ui32Flags = lit ? u32(Mesh::k_Lit) : 0;
        const Image image = Render(
            [&]
            {
                Draw(pMesh);
                EXPECT_TRUE(DrawPointLight({{{-0.8f, 0.8f, 4.2f}, 2.0f}, {1.0f, 1.0f, 1.0f, 1.0f}}));
            });
        const auto [darker, brighter] = std::minmax({image.At(30, 34).r, image.At(34, 30).r});
        EXPECT_EQ(brighter - darker < 20, lit);
        EXPECT_GT(brighter, 80);
    }
}
