#include "platform/gfx/Hierarchy.h"
#include "platform/gfx/InstanceSet.h"
#include "platform/gfx/OncePerPixel.h"
#include "platform/gfx/Pieces.h"
#include "tests/platform/GfxStage.h"

#include <numbers>

using namespace gfx;

namespace
{

constexpr CKColour k_Blue = {0, 0, 255, 255};

// Left and right halves, or top and bottom ones, in two colours.
Ref<Texture> MakeTexture(CKColour a_TopLeft, CKColour a_TopRight, CKColour a_BottomLeft, CKColour a_BottomRight)
{
    Image image(2, 2);
    image.m_aPixels = {a_TopLeft, a_TopRight, a_BottomLeft, a_BottomRight};
    Ref<Texture> pTexture = Texture::Create(Raster::Create(image, false));
    pTexture->m_eFilter = Filter::Nearest;
    return pTexture;
}

} // namespace

TEST_F(GfxStage, LightAddsToWhatTheMeshBrings)
{
    Ref<Mesh> pMesh = MakeSquare({0, 0, 4}, 1.0f, {255, 255, 255, 255});
    Lighting lighting;
    lighting.m_Ambient = {0.2f, 0.0f, 0.0f, 1.0f};
    lighting.m_aDirectional[0] = {{0.0f, 0.4f, 0.0f, 1.0f}, {0.0f, 0.0f, 1.0f}};  // on the front
    lighting.m_aDirectional[3] = {{0.0f, 0.0f, 1.0f, 1.0f}, {0.0f, 0.0f, -1.0f}}; // from behind
    SetLighting(lighting);
    ExpectColour(Render([&] { Draw(pMesh); }).At(32, 32), k_White, "unlit");
    pMesh->m_ui32Flags = Mesh::k_Lit;
    ExpectColour(Render([&] { Draw(pMesh); }).At(32, 32), {51, 102, 0}, "lit");
    pMesh->m_ui32Flags = Mesh::k_Lit | Mesh::k_Prelit;
    pMesh->m_aColours.assign(4, {0, 0, 128, 255});
    pMesh->m_aParts[0].m_pMaterial->m_Colour = {255, 128, 128, 255};
    pMesh->MarkChanged();
    ExpectColour(Render([&] { Draw(pMesh); }).At(32, 32), {51, 51, 64}, "prelit and lit, times the material");
}

TEST_F(GfxStage, MeshesFollowEditsOfTheirArrays)
{
    Ref<Mesh> pMesh = MakeSquare({1, 0, 4}, 0.3f);
    pMesh->m_ui32Flags = Mesh::k_Prelit;
    pMesh->m_aColours.assign(4, k_Red);
    EXPECT_EQ(Render([&] { Draw(pMesh); }).At(16, 32), k_Red);
    pMesh->m_aColours.assign(4, k_Green);
    pMesh->MarkChanged(Mesh::k_Colours);
    EXPECT_EQ(Render([&] { Draw(pMesh); }).At(16, 32), k_Green);
    for (CKVector3& rvPosition : pMesh->m_aPositions)
        rvPosition.x -= 2.0f;
    pMesh->MarkChanged(Mesh::k_Positions);
    Image image = Render([&] { Draw(pMesh); });
    EXPECT_EQ(image.At(16, 32), k_Black);
    EXPECT_EQ(image.At(48, 32), k_Green);
    // An index without a vertex: the part isn't drawn.
    pMesh->m_aParts[0].m_aIndices.back() = 9;
    pMesh->MarkChanged(Mesh::k_Structure);
    EXPECT_EQ(Render([&] { Draw(pMesh); }).At(48, 32), k_Black);
}

TEST_F(GfxStage, AMaterialThatGivesWayIsNotDrawnInTheCamerasClearing)
{
    const Ref<Mesh> apMeshes[] = {MakeSquare({1, 0, 4}, 0.6f), MakeSquare({-1, 0, 4}, 0.6f)};
    apMeshes[0]->m_aParts[0].m_pMaterial->m_bGivesWay = true;
    for (const auto& [clearing, colour] : {std::pair(0.0f, k_White), {3.9f, k_White}, {6.0f, k_Black}})
    {
        m_Camera.m_fClearing = clearing;
        const Image image = Render(
            [&]
            {
                for (const Ref<Mesh>& rpMesh : apMeshes)
                    Draw(rpMesh);
            });
        EXPECT_EQ(image.At(16, 32), colour) << clearing;
        EXPECT_EQ(image.At(48, 32), k_White) << clearing;
    }
    m_Camera.m_fKeptBelow = 0.0f;
    const Image image = Render([&] { Draw(apMeshes[0]); });
    EXPECT_EQ(image.At(16, 28), k_Black);
    EXPECT_EQ(image.At(16, 36), k_White) << "its foot";
}

TEST_F(GfxStage, APieceOfAMeshGivesWayAsAWhole)
{
    const Ref<Mesh> pMesh = MakeSquare({-1, 0, 4}, 0.6f);
    const Ref<Mesh> pWall = MakeSquare({1, 0, 4}, 0.6f);
    pMesh->m_aPositions.insert(pMesh->m_aPositions.end(), pWall->m_aPositions.begin(), pWall->m_aPositions.end());
    for (const u16 ui16Index : pWall->m_aParts[0].m_aIndices)
        pMesh->m_aParts[0].m_aIndices.push_back(u16(4 + ui16Index));
    m_Camera.m_fClearing = 0.1f;
    m_Camera.m_fKeptBelow = 0.0f;
    m_Camera.m_aPeepholes[0] = {{2, 0, 8}, 0.3f};
    constexpr CKColour W = k_White, B = k_Black, k_Dusky = {162, 162, 162, 255}, k_Dim = {234, 234, 234, 255};
    struct Case
    {
        const char* m_szWhat;
        Piece m_Piece;
        std::array<CKColour, 3> m_aColours; // of the middle, near the top and near the bottom
    };
    for (const Case& r : {Case{"whole", {6, 6}, {W, W, W}},
                          {"gone", {6, 6, false, 1.0f}, {B, B, B}},
                          {"its foot, darker towards the top", {6, 6, true, 1.0f}, {k_Dusky, B, k_Dim}},
                          {"one looks through", {6, 6, false, 0.0f, {1.0f, 0.0f}}, {B, W, W}},
                          {"not for the other hero", {6, 6, false, 0.0f, {0.0f, 1.0f}}, {W, W, W}},
                          {"of a damaged file", {6, ~0u, false, 1.0f}, {B, B, B}}})
    {
        const Image image = Render(
            [&]
            {
                const ScopedPieces pieces({&r.m_Piece, 1});
                Draw(pMesh);
            });
        EXPECT_EQ(image.At(48, 32), W) << r.m_szWhat;
        const std::array aColours = {image.At(16, 32), image.At(18, 24), image.At(18, 39)};
        for (std::size_t i = 0; i < aColours.size(); ++i)
            ExpectColour(aColours[i], r.m_aColours[i], r.m_szWhat);
    }
}

TEST_F(GfxStage, APixelIsColouredOnceHoweverManyLieThere)
{
    const Ref<Mesh> pMesh = MakeSquare({0, 0, 4}, 1.0f, {80, 0, 0, 255});
    GetState().m_eDestination = Blend::One;
    for (const char* szPicture : {"first", "next"}) // each begins anew
        ExpectColour(Render(
                         [&]
                         {
                             const OncePerPixel once;
                             Draw(pMesh);
                             Draw(pMesh);
                         })
                         .At(32, 32),
                     {80, 0, 0}, szPicture);
    ExpectColour(Render(
                     [&]
                     {
                         Draw(pMesh);
                         Draw(pMesh);
                     })
                     .At(32, 32),
                 {160, 0, 0}, "as usual");
}

TEST_F(GfxStage, MaterialsLayTheirTextures)
{
    Ref<Mesh> pMesh = MakeSquare({0, 0, 4}, 1.0f);
    Material& rMaterial = *pMesh->m_aParts[0].m_pMaterial;
    rMaterial.m_pTexture = MakeTexture(k_Red, k_Green, k_Blue, k_White);
    auto expect = [&](CKColour a_TopLeft, CKColour a_BottomRight, const char* a_szWhat)
    {
        Image image = Render([&] { Draw(pMesh); });
        ExpectColour(image.At(24, 24), a_TopLeft, a_szWhat);
        ExpectColour(image.At(40, 40), a_BottomRight, a_szWhat);
    };
    expect(k_Red, k_White, "as stored");
    CKMatrix move;
    move.position = {0.5f, 0.0f, 0.0f};
    rMaterial.m_pUvTransform = &move;
    expect(k_Green, k_Blue, "half a texture further");
    rMaterial.m_pUvTransform = nullptr;
    rMaterial.m_pTexture2 = MakeTexture(k_White, k_White, k_White, k_Green);
    expect(k_Red, k_Green, "times the second");
    rMaterial.m_pTexture2 = nullptr;
    rMaterial.m_pEnvironment = MakeTexture(k_Blue, k_Blue, k_Blue, k_Blue);
    rMaterial.m_fEnvironment = 0.5f;
    expect({255, 0, 128}, k_White, "with a reflection");
}

TEST_F(GfxStage, TexturesAreAddressedAndFilteredAsTheySay)
{
    Image stripes(2, 2, k_Red);
    stripes.At(1, 0) = stripes.At(1, 1) = k_Green;
    Ref<Texture> pTexture = Texture::Create(Raster::Create(stripes, true));
    Ref<Mesh> pMesh = MakeSquare({0, 0, 4}, 2.0f); // fills the picture
    Material& rMaterial = *pMesh->m_aParts[0].m_pMaterial;
    CKMatrix times;
    rMaterial.m_pTexture = pTexture;
    rMaterial.m_pUvTransform = &times;

    times.right.x = 2.0f;
    pTexture->m_eFilter = Filter::Nearest;
    const std::tuple<Address, CKColour, CKColour> aSecondTime[] = {
        {Address::Wrap, k_Red, k_Green}, {Address::Mirror, k_Green, k_Red}, {Address::Clamp, k_Green, k_Green}};
    for (const auto& [eAddress, left, right] : aSecondTime)
    {
        pTexture->m_eAddressU = eAddress;
        Image picture = Render([&] { Draw(pMesh); });
        ExpectColour(picture.At(40, 32), left);
        ExpectColour(picture.At(56, 32), right);
    }

    times.right.x = 4.0f * k_i32Size; // every pixel's centre meets the middle of the red stripe
    times.position.x = 0.25f;
    pTexture->m_eAddressU = Address::Wrap;
    ExpectColour(Render([&] { Draw(pMesh); }).At(32, 32), k_Red, "without mip maps");
    pTexture->m_eFilter = Filter::LinearMipLinear;
    ExpectColour(Render([&] { Draw(pMesh); }).At(32, 32), {128, 128, 0}, "with them");
}

TEST_F(GfxStage, SkinsFollowTheirSkeleton)
{
    // A root that stays, a node on it that moves up; the square's upper vertices hang half on each.
    const Hierarchy::Node aNodes[] = {{0, false, false}, {1, true, false}};
    std::unique_ptr<Frame> pSkeleton = Hierarchy::CreateFrame(aNodes);
    Hierarchy& rHierarchy = *pSkeleton->m_pHierarchy;
    EXPECT_EQ(rHierarchy.GetParent(1), 0);
    Clip clip;
    clip.m_fDuration = 2.0f;
    clip.m_aTracks = {{{0.0f, {}}}, {{0.0f, {}}, {2.0f, {{}, {0.0f, 4.0f, 0.0f}}}}};
    rHierarchy.m_Own.SetClip(&clip);
    rHierarchy.m_Own.SetTime(1.0f);
    rHierarchy.UpdateMatrices();
    EXPECT_FLOAT_EQ(rHierarchy.m_aMatrices[1].position.y, 2.0f);

    Ref<Mesh> pMesh = MakeSquare({}, 0.5f, k_Red);
    pMesh->m_pSkin = std::make_unique<Skin>();
    pMesh->m_pSkin->m_aInverseBind.resize(2);
    for (const CKVector3& vPosition : pMesh->m_aPositions)
        pMesh->m_pSkin->m_aVertices.push_back(vPosition.y > 0.0f ? Skin::Vertex{{0, 1}, {0.5f, 0.5f}}
                                                                 : Skin::Vertex{{0}, {1.0f}});
    Frame place;
    place.m_World.position = {0.0f, -0.5f, 4.0f};
    Atomic atomic;
    atomic.m_pMesh = pMesh;
    atomic.Attach(&place);
    atomic.m_pHierarchy = &rHierarchy;
    // From y = -1 to 1 now, without the skin only to 0.
    Image image = Render([&] { atomic.Draw(); });
    EXPECT_EQ(image.At(32, 20), k_Red);
    EXPECT_EQ(image.At(32, 44), k_Red);
    EXPECT_EQ(image.At(32, 12), k_Black);

    EXPECT_EQ(m_Camera.FindThinning(place.m_World.position), 0.0f);
    m_Camera.m_fClearing = 6.0f;
    EXPECT_EQ(m_Camera.FindThinning(place.m_World.position), 1.0f);
    Frame lantern; // that hangs from it, beyond the clearing
    lantern.m_World.position = {0.0f, 0.0f, 8.0f};
    Atomic carried;
    carried.m_pMesh = MakeSquare({}, 1.0f, k_Red);
    carried.Attach(&lantern);
    EXPECT_EQ(Render([&] { atomic.Draw(); }).At(32, 32), k_Red) << "nobody asks it to give way";
    for (const Ref<Mesh>& rpMesh : {pMesh, carried.m_pMesh})
        rpMesh->m_aParts[0].m_pMaterial->m_bGivesWay = true;
    for (const auto& [bWatched, colour] : {std::pair(false, k_Black), {true, k_Red}})
    {
        rHierarchy.m_bWatched = bWatched;
        EXPECT_EQ(Render([&] { atomic.Draw(); }).At(32, 32), colour) << bWatched;
        lantern.m_Bearer = {place.m_World.position, bWatched};
        EXPECT_EQ(Render([&] { carried.Draw(); }).At(32, 32), colour) << bWatched;
    }

    std::array<WorldVertex, 4> vertices;
    atomic.PlaceVertices(vertices);
    EXPECT_EQ(vertices[0].position, (CKVector3{0.5f, 1.0f, 4.0f}));
    EXPECT_EQ(vertices[1].position, (CKVector3{0.5f, -1.0f, 4.0f}));
    EXPECT_EQ(vertices[1].normal, (CKVector3{0.0f, 0.0f, -1.0f}));
}

TEST_F(GfxStage, ManyDrawsDontRunIntoEachOther)
{
    // More data than the buffers that drawing passes through hold at a time.
    std::vector<Hierarchy::Node> nodes(100, {0, false, false});
    Hierarchy hierarchy(nodes);
    Ref<Mesh> pMesh = MakeSquare({}, 0.05f, k_Red);
    pMesh->m_pSkin = std::make_unique<Skin>();
    pMesh->m_pSkin->m_aInverseBind.resize(nodes.size());
    pMesh->m_pSkin->m_aVertices.assign(4, {{99}, {1.0f}});
    Atomic atomic;
    atomic.m_pMesh = pMesh;
    atomic.m_pHierarchy = &hierarchy;
    std::vector<ScreenVertex> filler(10000, {-100, -100, 0, 1, {}, 0, 0});
    GetState().m_eCull = Cull::None;
    Image image = Render(
        [&]
        {
            for (i32 i = 0; i < 16 * 16; ++i)
            {
                hierarchy.m_aMatrices[99].position = {f32(i % 16) * 0.25f - 1.875f, f32(i / 16) * 0.25f - 1.875f, 4};
                atomic.Draw();
                if (i % 8 == 0)
                {
                    DrawScreen(Primitive::Triangles, filler);
                    const ScreenVertex aMark[] = {{f32(i / 8), 0, 0, 1, k_Green, 0, 0},
                                                  {f32(i / 8 + 1), 0, 0, 1, k_Green, 0, 0},
                                                  {f32(i / 8), 1, 0, 1, k_Green, 0, 0},
                                                  {f32(i / 8 + 1), 1, 0, 1, k_Green, 0, 0}};
                    const u16 aOrder[] = {0, 1, 2, 3};
                    DrawScreen(Primitive::Strip, aMark, aOrder);
                }
            }
        });
    EXPECT_EQ(std::count(image.m_aPixels.begin(), image.m_aPixels.end(), k_Green), 32);
    for (i32 i = 0; i < 16 * 16; ++i)
        ASSERT_EQ(image.At(2 + 4 * (i % 16), 2 + 4 * (i / 16)), k_Red) << i;
}

TEST(GfxHierarchy, ReadsTheTreeFromPushesAndPops)
{
    // 0 has 1 and 4; 1 has 2 and 3.
    const Hierarchy::Node aNodes[] = {
        {0, false, false}, {1, false, true}, {2, true, true}, {3, true, false}, {4, true, false}};
    Hierarchy hierarchy(aNodes);
    const i32 aWant[] = {-1, 0, 1, 1, 0};
    for (u32 i = 0; i < hierarchy.GetNodeCount(); ++i)
        EXPECT_EQ(hierarchy.GetParent(i), aWant[i]) << i;
}

TEST_F(GfxStage, ParticlesFaceTheCameraWithTheirPictureUpright)
{
    ParticleTank tank(2, ParticleTank::k_Positions | ParticleTank::k_Colours);
    tank.m_pMaterial = Material::Create();
    tank.m_pMaterial->m_pTexture = MakeTexture(k_Red, k_Green, k_Blue, k_White);
    tank.m_aPositions = {{0, 0, 4}, {0, 0, -4}};
    tank.m_ui32Active = 2;
    tank.m_vSize = {2.0f, 2.0f};
    // Seen from anywhere: here from the side and below.
    for (CKVector3 vAt : {CKVector3{0, 0, 1}, CKVector3{0.6f, 0, 0.8f}, CKVector3{0, 0.6f, 0.8f}})
    {
        ASSERT_TRUE(MakeFrameFromAt(m_Eye.m_World, vAt, {0, 1, 0}));
        m_Eye.m_World.position = CKVector3{0, 0, 4} - vAt * 4.0f;
        Image image = Render([&] { tank.Draw(); });
        EXPECT_EQ(image.At(18, 18), k_Red);
        EXPECT_EQ(image.At(46, 18), k_Green);
        EXPECT_EQ(image.At(18, 46), k_Blue);
        EXPECT_EQ(image.At(46, 46), k_White);
        EXPECT_EQ(image.At(14, 32), k_Black);
    }
    tank.m_fRotation = std::numbers::pi_v<f32> / 2; // counter-clockwise: top right comes to the top left
    EXPECT_EQ(Render([&] { tank.Draw(); }).At(18, 18), k_Green);
}

TEST_F(GfxStage, ParticlesLieAsTheirMatricesSay)
{
    ParticleTank tank(1, ParticleTank::k_Matrices | ParticleTank::k_UvRects | ParticleTank::k_CornerColours);
    tank.m_pMaterial = Material::Create();
    tank.m_pMaterial->m_pTexture = MakeTexture(k_Red, k_White, k_Red, k_White);
    tank.m_ui32Active = 1;
    // Its front towards the eye: `right` is right in the picture. Twice as wide as high.
    tank.m_aMatrices[0].right = {-2.0f, 0.0f, 0.0f};
    tank.m_aMatrices[0].at = {0.0f, 0.0f, -1.0f};
    tank.m_aMatrices[0].position = {0.0f, 0.0f, 4.0f};
    tank.m_aUvRects[0] = {0.0f, 0.0f, 0.5f, 1.0f}; // the red half only
    tank.m_aCornerColours[0] = {k_White, k_White, k_White, k_White};
    Image image = Render([&] { tank.Draw(); });
    for (i32 x : {18, 32, 46})
        EXPECT_EQ(image.At(x, 32), k_Red) << x;
    EXPECT_EQ(image.At(32, 20), k_Black);
    tank.m_aCornerColours[0] = {k_Red, k_Black, k_Black, k_Red}; // by corner: fades to the right
    image = Render([&] { tank.Draw(); });
    EXPECT_GT(image.At(18, 32).r, 200);
    EXPECT_LT(image.At(46, 32).r, 50);
}

TEST(GfxEmitter, GivesBirthInItsFrameAndLeavesThemInTheWorld)
{
    Frame place;
    Atomic atomic;
    atomic.Attach(&place);
    atomic.m_pEmitter = std::make_unique<Emitter>(10);
    Emitter& rEmitter = *atomic.m_pEmitter;
    rEmitter.m_i32PerEmission = 2;
    rEmitter.m_fEmissionGap = 1.0f;
    rEmitter.m_fEmissionTime = 0.5f;
    rEmitter.m_fLife = 2.0f;
    rEmitter.m_fSpeed = 4.0f;
    rEmitter.m_vForce = {0.0f, 0.0f, 2.0f};
    rEmitter.m_Sizes = Emitter::Sizes{{1, 1}, {}, {3, 1}, {}};
    place.m_World.position = {10.0f, 0.0f, 0.0f};

    rEmitter.Update(atomic, 0.5f); // at its time, exactly once
    EXPECT_EQ(rEmitter.GetLiveCount(), 2u);
    place.m_World.position = {};
    rEmitter.Update(atomic, 0.5f);
    ASSERT_TRUE(atomic.m_pTank);
    EXPECT_EQ(atomic.m_pTank->m_ui32Active, 2u);
    EXPECT_EQ(atomic.m_pTank->m_aPositions[0], (CKVector3{10.0f, 2.0f, 0.25f})) << "where the frame was";
    EXPECT_FLOAT_EQ(atomic.m_pTank->m_aSizes[0].x, 1.5f);
    EXPECT_EQ(atomic.m_Sphere.centre, atomic.m_pTank->m_aPositions[0] * 0.5f) << "the next ones come from the frame";

    rEmitter.m_ui32Flags &= ~u32(Emitter::k_Emitting);
    rEmitter.Update(atomic, 1.6f);
    EXPECT_EQ(rEmitter.GetLiveCount(), 0u);
    rEmitter.m_ui32Flags |= Emitter::k_Emitting;
    rEmitter.m_fEmissionGap = 1e-9f;
    rEmitter.Update(atomic, 1.0f);
    EXPECT_EQ(rEmitter.GetLiveCount(), 10u) << "as many as fit, in a moment";
}

TEST(GfxEmitter, OddSettingsAndCopies)
{
    Frame place;
    place.m_World.position = {10.0f, 0.0f, 0.0f};
    Atomic atomic;
    atomic.Attach(&place);
    atomic.m_pEmitter = std::make_unique<Emitter>(10);
    Emitter& rEmitter = *atomic.m_pEmitter;
    rEmitter.m_fEmissionGap = 0.0f;
    rEmitter.m_vBox = {1.0f, 1.0f, 1.0f};
    rEmitter.Update(atomic, 0.0f);
    EXPECT_EQ(rEmitter.GetLiveCount(), 0u) << "time stands";
    atomic.UpdateWorldSphere();
    EXPECT_EQ(atomic.m_WorldSphere.centre, place.m_World.position) << "who is updated only in sight must be found";

    std::unique_ptr<Atomic> pCopy = atomic.Clone();
    pCopy->Attach(&place);
    for (Atomic* pAtomic : {&atomic, pCopy.get()})
        pAtomic->m_pEmitter->Update(*pAtomic, 0.1f);
    EXPECT_NE(pCopy->m_pTank->m_aPositions[0], atomic.m_pTank->m_aPositions[0]);

    rEmitter.m_i32PerEmission = rEmitter.m_i32PerEmissionVariation = std::numeric_limits<i32>::max();
    rEmitter.m_fEmissionGap = 0.01f;
    rEmitter.m_fLife = 0.0f;
    rEmitter.Update(atomic, 2.0f);
    EXPECT_EQ(rEmitter.GetLiveCount(), 0u) << "and it ends";
}

TEST_F(GfxStage, ParticlesLeaveNothingToMeshesWithoutNormals)
{
    Ref<Mesh> pMesh = MakeSquare({0, 0, 4}, 1.0f);
    pMesh->m_ui32Flags = Mesh::k_Lit;
    pMesh->m_aNormals.clear();
    Lighting lighting;
    lighting.m_aDirectional[0] = {{1.0f, 1.0f, 1.0f, 1.0f}, {0.0f, -1.0f, 0.0f}};
    SetLighting(lighting);
    const CKColour alone = Render([&] { Draw(pMesh); }).At(32, 32);
    ParticleTank tank(1, ParticleTank::k_Positions);
    tank.m_ui32Active = 1;
    Render([&] { tank.Draw(); });
    ExpectColour(Render([&] { Draw(pMesh); }).At(32, 32), alone);
}

TEST_F(GfxStage, InstancesHavePlaceTintAndPoseOfTheirOwn)
{
    InstanceSet set;
    set.m_aElements.push_back(std::make_unique<Atomic>());
    Ref<Mesh> pMesh = MakeSquare({}, 0.3f, k_Red);
    pMesh->m_pSkin = std::make_unique<Skin>();
    pMesh->m_pSkin->m_aInverseBind.resize(1);
    pMesh->m_pSkin->m_aVertices.assign(4, {{0}, {1.0f}});
    set.m_aElements[0]->m_pMesh = pMesh;
    for (f32 x : {1.0f, 0.0f, -1.0f})
    {
        InstanceSet::Instance& rInstance = set.m_aInstances.emplace_back();
        const Hierarchy::Node node = {0, true, false};
        rInstance.m_pFrame = x == 0.0f ? Hierarchy::CreateFrame({&node, 1}) : std::make_unique<Frame>();
        rInstance.m_pFrame->m_World.position = {x, 0.0f, 4.0f};
        rInstance.m_aui16Elements = {0};
        rInstance.m_bActive = true;
    }
    set.m_aInstances[1].m_pFrame->m_pHierarchy->m_aMatrices[0].position = {0.0f, 1.0f, 0.0f};
    set.m_aInstances[2].SetTint(*pMesh->m_aParts[0].m_pMaterial, k_Green);
    Image image = Render([&] { set.Draw(); });
    EXPECT_EQ(image.At(16, 32), k_Red);
    EXPECT_EQ(image.At(32, 32), k_Black);
    EXPECT_EQ(image.At(32, 16), k_Red) << "its skeleton lifts it";
    EXPECT_EQ(image.At(48, 32), k_Green);
    set.m_aInstances[0].m_bActive = false;
    EXPECT_EQ(Render([&] { set.Draw(); }).At(16, 32), k_Black);

    // Where the view is cleared he stays, but whoever is watched behind him is seen, if he gives way.
    using Instance = InstanceSet::Instance;
    GetState().m_eAlphaTest = Compare::Greater;
    m_Camera.m_fClearing = 6.0f;
    m_Camera.m_aPeepholes[0] = {{0.0f, 2.0f, 8.0f}, 0.4f};
    EXPECT_EQ(Render([&] { set.Draw(); }).At(28, 12), k_Red);
    set.m_aInstances[1].m_ui32Flags = Instance::k_GivesWay;
    image = Render([&] { set.Draw(); });
    u32 ui32Seen = 0;
    for (i32 y = 12; y < 20; ++y)
        for (i32 x = 28; x < 36; ++x)
            ui32Seen += image.At(x, y) == k_Black;
    EXPECT_GT(ui32Seen, 4u);
    EXPECT_LT(ui32Seen, 24u);
    set.m_aInstances[1].m_ui32Flags = Instance::k_AsAWhole;
    EXPECT_EQ(Render([&] { set.Draw(); }).At(28, 12), k_Black);

    // So does a thing right before the lens.
    EXPECT_EQ(image.At(48, 32), k_Green);
    set.m_aInstances[2].m_pFrame->m_World.position = {0.0f, 0.0f, 1.0f};
    EXPECT_EQ(Render([&] { set.Draw(); }).At(32, 32), k_Green);
    set.m_aInstances[2].m_ui32Flags = Instance::k_GivesWay;
    EXPECT_EQ(Render([&] { set.Draw(); }).At(32, 32), k_Black);
}

TEST(GfxFrame, WorldMatricesFollowTheTree)
{
    Frame root;
    Frame child;
    auto pGrandchild = std::make_unique<Frame>();
    child.AddChild(*pGrandchild);
    root.AddChild(child);
    EXPECT_EQ(pGrandchild->m_pRoot, &root);
    root.m_Modelling.position = {1, 0, 0};
    child.m_Modelling.position = {0, 2, 0};
    root.MarkDirty();
    root.UpdateHierarchy();
    EXPECT_EQ(pGrandchild->m_World.position, (CKVector3{1, 2, 0}));
    pGrandchild->m_Modelling.position = {0, 0, 3};
    pGrandchild->MarkDirty();
    root.UpdateHierarchy();
    EXPECT_EQ(pGrandchild->m_World.position, (CKVector3{1, 2, 3}));
    pGrandchild.reset();
    EXPECT_EQ(child.m_pFirstChild, nullptr);
    child.Unlink();
    EXPECT_EQ(root.m_pFirstChild, nullptr);
    EXPECT_EQ(child.m_pRoot, &child);
}
