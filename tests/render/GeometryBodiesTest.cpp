#include "authoring/Pictures.h"
#include "authoring/Shapes.h"
#include "core/CKClass.h"
#include "render/CMaterial.h"
#include "render/CParticleGeometry.h"
#include "render/CSectorAnimation.h"
#include "render/CSkinGeometry.h"
#include "render/CTextureDictionary.h"
#include "render/HierarchyIo.h"
#include "render/TankIo.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

namespace
{
// A texture, a wall that shows it, and the wall's material.
struct Wall
{
    Wall()
    {
        m_Textures.AddTexture("wall", PaintStones({200, 150, 100, 255}, {90, 90, 90, 255}, 8, 4, 32));
        ShapeBuilder shape(gfx::FindTexture("wall"));
        shape.AddBlock({0, 0, 0}, {4, 3, 1}, 1.0f);
        m_Geometry.m_pAtomic = std::make_unique<gfx::Atomic>();
        m_Geometry.m_pAtomic->m_pMesh = shape.GetMesh();
        m_Geometry.m_pMaterial = &m_Material;
        m_Material.SetGeometry(&m_Geometry);
    }
    gfx::Mesh& GetMesh() { return *m_Geometry.GetRenderGeometry(); }

    CTextureDictionary m_Textures;
    CGeometry m_Geometry;
    CMaterial m_Material;
};
} // namespace

TEST(GeometryBodies, MeshWithItsTextureAndMaterial)
{
    Wall wall;
    wall.m_Material.SetKind(CMaterial::Kind::UvTransform);
    wall.m_Material.m_ui32Flags |= CMaterial::k_Animated;
    wall.m_Material.SetLayerMode(0, CTextureLayer::Mode::Scroll, CTextureLayer::k_MovesV);
    wall.m_Material.m_aLayers[0].m_aAxes[1].m_fSpeed = 0.25f;
    // Shows the wall's mesh although it comes first in the file.
    CGeometry second;
    second.m_pSharedGeometry = &wall.m_Geometry;
    second.m_pNextGeometry = &wall.m_Geometry;
    ObjectFile file({&wall.m_Textures, &second, &wall.m_Geometry, &wall.m_Material});
    ASSERT_TRUE(file.Read());
    ASSERT_TRUE(file.Read()); // a second visit

    CGeometry& rCopy = file.GetCopy(wall.m_Geometry);
    ASSERT_TRUE(rCopy.GetRenderGeometry());
    EXPECT_EQ(rCopy.GetRenderGeometry()->m_aPositions, wall.GetMesh().m_aPositions);
    EXPECT_EQ(rCopy.GetRenderGeometry()->m_aParts[0].m_aIndices, wall.GetMesh().m_aParts[0].m_aIndices);
    EXPECT_EQ(file.GetCopy(second).GetRenderGeometry(), rCopy.GetRenderGeometry());
    EXPECT_EQ(file.GetCopy(second).m_pNextGeometry, &rCopy);

    CMaterial& rMaterial = file.GetCopy(wall.m_Material);
    EXPECT_EQ(rCopy.m_pMaterial, &rMaterial);
    EXPECT_EQ(&rMaterial.GetRenderMaterial(), rCopy.GetRenderMaterial());
    EXPECT_EQ(rMaterial.GetRenderMaterial().m_pUvTransform, rMaterial.GetUVTransformMatrix());
    EXPECT_EQ(rMaterial.m_aLayers[0].m_aAxes[1].m_fSpeed, 0.25f);
    // The newest dictionary with the name is the file's own.
    ASSERT_TRUE(rMaterial.GetTexture());
    EXPECT_EQ(rMaterial.GetTexture()->GetDictionary(), &file.GetCopy(wall.m_Textures).GetTextures());
}

TEST(GeometryBodies, SkinnedMesh)
{
    Wall wall;
    CSkinGeometry skinned;
    skinned.m_pAtomic = wall.m_Geometry.m_pAtomic->Clone();
    gfx::Mesh& rMesh = *skinned.GetRenderGeometry();
    rMesh.m_pSkin = std::make_unique<gfx::Skin>();
    rMesh.m_pSkin->m_aInverseBind.resize(2);
    rMesh.m_pSkin->m_aVertices.resize(rMesh.m_aPositions.size(), {{1, 0, 0, 0}, {1.0f, 0, 0, 0}});
    ObjectFile file({&skinned});
    ASSERT_TRUE(file.Read());
    const gfx::Mesh* pCopy = file.GetCopy(skinned).GetRenderGeometry();
    ASSERT_TRUE(pCopy && pCopy->m_pSkin);
    EXPECT_EQ(pCopy->m_pSkin->m_aVertices.back().m_aui8Bones[0], 1);

    rMesh.m_pSkin->m_aVertices.back().m_aui8Bones[3] = 2;
    ObjectFile damaged({&skinned});
    EXPECT_FALSE(damaged.Read());
    EXPECT_FALSE(damaged.GetCopy(skinned).IsDrawable());
}

TEST(GeometryBodies, DamagedMeshIsRefused)
{
    const std::pair<const char*, void (*)(gfx::Mesh&)> aDamages[] = {
        {"index", [](gfx::Mesh& r) { r.m_aParts[0].m_aIndices[7] = u16(r.m_aPositions.size()); }},
        {"number", [](gfx::Mesh& r) { r.m_aPositions[3].y = std::numeric_limits<f32>::quiet_NaN(); }},
        {"length", [](gfx::Mesh& r) { r.m_aUvs.pop_back(); }},
    };
    for (const auto& [szWhat, damage] : aDamages)
    {
        Wall wall;
        damage(wall.GetMesh());
        ObjectFile file({&wall.m_Geometry, &wall.m_Material});
        EXPECT_FALSE(file.Read()) << szWhat;
        EXPECT_FALSE(file.GetCopy(wall.m_Geometry).IsDrawable()) << szWhat;
        file.GetCopy(wall.m_Material).SetTexture(nullptr); // still safe to use
    }
}

TEST(GeometryBodies, CirclesOfLinksEnd)
{
    CGeometry a, b, c;
    a.m_pNextGeometry = &b;
    b.m_pNextGeometry = &c;
    c.m_pNextGeometry = &b;
    a.m_pSharedGeometry = &b;
    b.m_pSharedGeometry = &a;
    ObjectFile file({&a, &b, &c});
    file.Read();
    u32 count = 0;
    for (const CGeometry* p = &file.GetCopy(a); p && count < 10; p = p->m_pNextGeometry)
        ++count;
    EXPECT_LE(count, 3u);
}

TEST(GeometryBodies, Particles)
{
    Wall wall;
    CParticleGeometry tank;
    tank.SetTank(std::make_unique<gfx::ParticleTank>(3, gfx::ParticleTank::k_Positions | gfx::ParticleTank::k_Colours));
    tank.GetTank()->m_aPositions = {{0, 0, 0}, {4, 0, 0}, {2, 1, 0}};
    tank.GetTank()->m_vSize = {0.5f, 0.25f};
    tank.GetTank()->m_pMaterial->m_pTexture = gfx::FindTexture("wall");
    tank.m_ui32ParticleData = u32(gfx::ParticleTank::k_Positions) | k_ParticleSize;
    tank.SetFlags(CGeometry::k_Transparent, true);
    tank.SetDrawMode(CDrawMode::Additive);
    CParticleGeometry emitter;
    emitter.SetEmitter(std::make_unique<gfx::Emitter>(8));
    emitter.GetEmitter()->m_fSpeed = 3.0f;
    emitter.GetEmitter()->m_Sizes.emplace().m_vEnd = {2.0f, 3.0f};
    CParticleGeometry second;
    second.m_pSharedGeometry = &emitter;
    second.SetDrawMode(CDrawMode::Subtractive);
    ObjectFile file({&tank, &emitter, &second});
    ASSERT_TRUE(file.Read());

    CParticleGeometry& rTank = file.GetCopy(tank);
    ASSERT_TRUE(rTank.IsDrawable());
    EXPECT_EQ(rTank.GetTank()->m_aPositions, tank.GetTank()->m_aPositions);
    EXPECT_EQ(rTank.GetTank()->m_vSize, tank.GetTank()->m_vSize);
    EXPECT_EQ(rTank.GetTank()->m_eDestination, gfx::Blend::One);
    EXPECT_STREQ(rTank.GetTank()->m_pMaterial->m_pTexture->GetName(), "wall");
    rTank.ComputeBounds();
    EXPECT_FLOAT_EQ(rTank.m_pAtomic->m_Sphere.radius, (std::hypot(2.0f, 0.5f) + 1.0f) * 1.1f);

    const gfx::Emitter* pEmitter = file.GetCopy(emitter).GetEmitter();
    ASSERT_TRUE(pEmitter && file.GetCopy(emitter).GetTank());
    EXPECT_EQ(pEmitter->m_fSpeed, 3.0f);
    EXPECT_EQ(pEmitter->m_Sizes->m_vEnd, (CKVector2{2.0f, 3.0f}));
    EXPECT_EQ(file.GetCopy(second).GetEmitter()->m_fSpeed, 3.0f);
    EXPECT_EQ(file.GetCopy(second).GetTank()->m_eDestination, gfx::Blend::InverseSourceColour);
}

TEST(GeometryBodies, ClipsAndSkeletons)
{
    CSectorAnimation animations;
    for (f32 duration : {2.0f, -1.0f})
    {
        auto& rpClip = animations.m_apAnimations.emplace_back(std::make_unique<gfx::Clip>());
        rpClip->m_fDuration = duration;
        rpClip->m_aTracks = {{}, {{0.5f, {{}, {1, 2, 3}}}}};
        rpClip->m_fRadius = 7.0f;
    }
    ObjectFile file({&animations});
    EXPECT_FALSE(file.Read());
    const auto& rapClips = file.GetCopy(animations).m_apAnimations;
    ASSERT_EQ(rapClips.size(), 2u);
    EXPECT_EQ(rapClips[0]->m_aTracks[1][0].m_Pose.translation, (CKVector3{1, 2, 3}));
    EXPECT_EQ(rapClips[0]->m_fRadius, 7.0f);
    EXPECT_FALSE(rapClips[1]); // can't last less than no time

    const gfx::Hierarchy::Node aNodes[] = {{10, false, false}, {11, true, true}, {12, true, false}};
    std::unique_ptr<gfx::Frame> pSkeleton = gfx::Hierarchy::CreateFrame(aNodes);
    std::vector<u8> aBytes;
    CKBodyIo write = CKBodyIo::Write(aBytes, nullptr, CKLoadContext::Level);
    write.Fields(pSkeleton);
    CKBodyIo read = CKBodyIo::Read(aBytes, nullptr, CKLoadContext::Level);
    std::unique_ptr<gfx::Frame> pCopy;
    read.Fields(pCopy);
    ASSERT_TRUE(pCopy && pCopy->m_pHierarchy);
    EXPECT_EQ(pCopy->m_pHierarchy->GetNodes()[2].m_i32Id, 12);
    EXPECT_EQ(pCopy->m_pHierarchy->GetParent(2), 0);
}
