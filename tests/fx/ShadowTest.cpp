#include "authoring/GroundMap.h"
#include "authoring/Shadows.h"
#include "engine/CKGameLoop.h"
#include "platform/gfx/Camera.h"
#include "render/CAnimatedNode.h"
#include "render/CMaterial.h"
#include "render/CViewManager.h"
#include "tests/render/SceneFixture.h"

#include <set>

namespace
{
constexpr CKColour k_Red = {255, 0, 0, 255};

// White ground, one metre below the eye.
class ShadowTest : public SceneFixture
{
protected:
    static constexpr f32 k_fGround = -1.0f;

    ShadowTest()
    {
        GroundMap(20, 40, 1.0f, {-10.0f, k_fGround, 0.0f}).Build(*Draft().NewGround(*Draft().m_pLevel->GetSector(0)));
        m_Shadow.m_Colour.a = 255;
        m_Shadow.m_fColourSpeed = 1000.0f;
    }
    void AddVisibleGround()
    {
        ShapeBuilder ground;
        ground.AddQuad({{{10, k_fGround, 40}, {10, k_fGround, 0}, {-10, k_fGround, 0}, {-10, k_fGround, 40}}});
        ground.GetMesh()->m_ui32Flags = 0;
        AddSquare({})->m_pFirstGeometry->m_pAtomic->m_pMesh = ground.GetMesh();
    }
    void Start()
    {
        Load();
        m_Box.Loop().OnLevelStart();
        m_Box.Loop().OnSectorLoadedEarly(0);
        Step();
    }
    // Whoever stands at the place.
    static CNode& GetNode(const CKVector3& a_vPlace)
    {
        u32 i = 0;
        while (Get<CNode>(i).GetPosition() != a_vPlace)
            ++i;
        return Get<CNode>(i);
    }
    // The places across the picture of all shadows that there are.
    static std::set<i32> GetShadows()
    {
        const gfx::ParticleTank& rTank = *Pages().m_pSrvShadow->m_pShadowGeometry->GetTank();
        std::set<i32> aPlaces;
        for (u32 i = 0; i < rTank.m_ui32Active; ++i)
            aPlaces.insert(i32(std::round(rTank.m_aMatrices[i].position.x)));
        return aPlaces;
    }

    CKShadowCpnt m_Shadow;
};
} // namespace

TEST_F(ShadowTest, LiesOnTheGroundAndUnderTheFeet)
{
    m_Shadow.m_fWidth = m_Shadow.m_fLength = 2.0f;
    const CKVector3 vPlace = {0.0f, k_fGround + 0.5f, 4.0f};
    AddSquare(vPlace)->m_pFirstGeometry->m_Color = k_Red;
    AddVisibleGround();
    MakeShadows(Draft(), nullptr);
    Start();
    CKShadowCasterInfo info = {vPlace, {}, 0.0f, CKShadowCasterInfo::k_FindGround};
    Pages().m_pSrvShadow->AddCaster(&m_Shadow, &GetNode(vPlace), info);
    Step();
    EXPECT_FLOAT_EQ(0.5f, info.m_fHeight);
    EXPECT_TRUE(Shows({0.8f, k_fGround, 3.5f}, {0, 0, 0, 255}));
    EXPECT_TRUE(Shows({0.8f, k_fGround, 6.0f}, {}));
    EXPECT_TRUE(Shows({0.3f, k_fGround + 0.02f, 4.0f}, k_Red));
}

TEST_F(ShadowTest, ShrinksWithHeightAndFadesWithDistance)
{
    const CKVector3 vPlace = {0.0f, 0.0f, 4.0f};
    AddSquare(vPlace);
    MakeShadows(Draft(), nullptr);
    Start();
    CKShadowCasterInfo info = {vPlace};
    CNode& rCaster = GetNode(vPlace);
    Pages().m_pSrvShadow->AddCaster(&m_Shadow, &rCaster, info);
    m_Shadow.m_Colour.a = 200;
    const gfx::ParticleTank& rTank = *Pages().m_pSrvShadow->m_pShadowGeometry->GetTank();
    const struct
    {
        f32 m_fHeight;
        f32 m_fDistance;
        f32 m_fWidth;
        i32 m_i32Alpha;
    } aCases[] = {{0.0f, 4.0f, 0.9f, 200},  {1.5f, 4.0f, 0.45f, 200}, {9.0f, 4.0f, 0.27f, 200},
                  {0.0f, 37.5f, 0.9f, 100}, {1.5f, 37.5f, 0.45f, 50}, {0.0f, 46.0f, 0.0f, 0}};
    for (const auto& rCase : aCases)
    {
        info.m_fHeight = rCase.m_fHeight;
        rCaster.SetPosition({0.0f, 0.0f, rCase.m_fDistance});
        Step(3);
        ASSERT_EQ(rCase.m_i32Alpha > 0, rTank.m_ui32Active == 1) << rCase.m_fDistance;
        if (rCase.m_i32Alpha == 0)
            continue;
        EXPECT_NEAR(rCase.m_fWidth, LengthVector3(rTank.m_aMatrices[0].right), 1e-4f) << rCase.m_fHeight;
        EXPECT_NEAR(rCase.m_i32Alpha, rTank.m_aColours[0].a, 1) << rCase.m_fHeight << " " << rCase.m_fDistance;
    }
}

TEST_F(ShadowTest, GoesWithAFigureThatGivesWay)
{
    const CKVector3 vPlace = {0.0f, k_fGround, 4.0f};
    auto* pFigure = AddSquare<CAnimatedNode>(vPlace);
    pFigure->CreateSkeleton(std::array<gfx::Hierarchy::Node, 1>{});
    auto* pMaterial = pFigure->m_pFirstGeometry->m_pMaterial = Draft().New<CMaterial>();
    pMaterial->SetGeometry(pFigure->m_pFirstGeometry);
    pMaterial->m_ui32Flags |= CMaterial::k_GivesWay;
    MakeShadows(Draft(), nullptr);
    Start();
    CKShadowCasterInfo info = {vPlace};
    auto& rFigure = Get<CAnimatedNode>(0);
    Pages().m_pSrvShadow->AddCaster(&m_Shadow, &rFigure, info);
    const gfx::ParticleTank& rTank = *Pages().m_pSrvShadow->m_pShadowGeometry->GetTank();
    for (const auto& [clearing, bWatched, alpha] : {std::tuple(0.0f, false, 255), {6.0f, true, 255}, {6.0f, false, 0}})
    {
        Pages().m_pViewManager->m_pMainCamera->m_fClearing = clearing;
        rFigure.SetWatched(bWatched);
        Step(3);
        ASSERT_EQ(rTank.m_ui32Active, 1u);
        EXPECT_EQ(rTank.m_aColours[0].a, alpha) << clearing << bWatched;
    }
}

TEST_F(ShadowTest, GoesToThoseInSightWhenThereAreTooFew)
{
    constexpr CKVector3 k_vBehind = {0.0f, 0.0f, -50.0f};
    for (f32 x : {-2.0f, 0.0f, 2.0f})
        AddSquare({x, 0.0f, 6.0f});
    MakeShadows(Draft(), nullptr, 2);
    Start();
    CKShadowCpnt lesser;
    lesser.m_ui8Kind = 1;
    std::array<CKShadowCasterInfo, 3> aInfos;
    std::array<CNode*, 3> apCasters;
    CKSrvShadow& rService = *Pages().m_pSrvShadow;
    for (i32 i = 0; i < 3; ++i)
    {
        apCasters[i] = &GetNode({f32(i - 1) * 2.0f, 0.0f, 6.0f});
        aInfos[i].m_vPoint = apCasters[i]->GetPosition();
        rService.AddCaster(i == 2 ? &m_Shadow : &lesser, apCasters[i], aInfos[i]);
    }
    // The one that comes first takes a shadow from the others once it is in sight.
    const CKVector3 vPlace = apCasters[2]->GetPosition();
    apCasters[2]->SetPosition(k_vBehind);
    Step(4);
    EXPECT_EQ((std::set{-2, 0}), GetShadows());
    apCasters[2]->SetPosition(vPlace);
    Step(4);
    EXPECT_EQ((std::set{-2, 2}), GetShadows());
    apCasters[0]->SetPosition(k_vBehind);
    Step(4);
    EXPECT_EQ((std::set{0, 2}), GetShadows());
    rService.RemoveCaster(aInfos[1]);
    apCasters[0]->SetPosition(aInfos[0].m_vPoint);
    Step(4);
    EXPECT_EQ((std::set{-2, 2}), GetShadows());
    m_Box.Loop().OnLevelStop();
    for (const CKShadowCasterInfo& rInfo : aInfos)
        EXPECT_FALSE(rInfo.m_bRegistered);
}
