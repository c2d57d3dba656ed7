// Mist and clouds.

#include "core/CKMessage.h"
#include "fx/nodes/CCloudsNodeFx.h"
#include "fx/nodes/CFogBoxNodeFx.h"
#include "render/CParticleGeometry.h"
#include "tests/fx/EffectBox.h"

namespace
{
using Tank = gfx::ParticleTank;

class Weather : public EffectBox
{
protected:
    template <class Node>
    Node* AddParticles(u32 a_ui32Count, u32 a_ui32Arrays)
    {
        auto* pNode = Draft().New<Node>();
        pNode->m_pFirstGeometry =
            AddFxGeometry(Draft(), {.m_ui32Particles = a_ui32Count, .m_ui32ParticleArrays = a_ui32Arrays});
        Root().AddChild(*pNode);
        return pNode;
    }
    static Tank& GetTank(const CNode& a_rNode) { return *CParticleGeometry::FindTank(&a_rNode, Tank::k_Positions); }
};

CKMatrix MakePlace(const CKVector3& a_vPlace)
{
    CKMatrix place;
    SetMatrixPosition(place, a_vPlace);
    return place;
}
} // namespace

TEST_F(Weather, EveryBoxThatIsSeenShowsTheSameMist)
{
    constexpr u32 k_ui32Particles = 6;
    constexpr CKVector3 k_vFirst = {-2, 0, 12};
    constexpr CKVector3 k_vSecond = {2, 1, 12};
    for (const u32 flags : {0u, u32(CFogBoxNodeFx::k_Beam)})
    {
        m_Draft.emplace();
        auto* pDraft = AddParticles<CFogBoxNodeFx>(2 * k_ui32Particles, Tank::k_Positions | Tank::k_Colours);
        pDraft->SetFlags(flags, true);
        pDraft->m_aBoxes = {{.m_Matrix = MakePlace(k_vFirst)}, {}};
        pDraft->m_ui32ActiveBoxes = 1;
        pDraft->m_aParticles.resize(k_ui32Particles);
        pDraft->m_vHalf = {1, 1, 1};
        pDraft->m_aTones = {{}};
        Load();
        auto& rMist = Get<CFogBoxNodeFx>();
        const Tank& rTank = GetTank(rMist);
        SceneFixture::Step(2);
        EXPECT_EQ(rTank.m_ui32Active, k_ui32Particles);

        const CKBaseObject* pOwner = &rMist;
        EXPECT_TRUE(rMist.PlaceBox(pOwner, MakePlace(k_vSecond)));
        EXPECT_FALSE(rMist.PlaceBox(&Root(), {})) << "there is room for two";
        SceneFixture::Step(30);
        ASSERT_EQ(rTank.m_ui32Active, 2 * k_ui32Particles);
        for (u32 i = 0; i < k_ui32Particles; ++i)
        {
            const CKVector3 vWay = rTank.m_aPositions[i + k_ui32Particles] - rTank.m_aPositions[i];
            EXPECT_LT(DistanceVector3(vWay, k_vSecond - k_vFirst), 0.001f);
        }
        EXPECT_TRUE(rMist.PlaceBox(pOwner, MakePlace(-k_vSecond)));
        SceneFixture::Step();
        EXPECT_EQ(rTank.m_ui32Active, k_ui32Particles) << "the other one is behind the camera";
        rMist.RemoveBox(pOwner);
        EXPECT_EQ(rMist.m_ui32ActiveBoxes, 1u);
    }
}

TEST_F(Weather, CloudsGatherAndClearLittleByLittle)
{
    auto* pDraft = AddParticles<CCloudsNodeFx>(CCloudsNodeFx::k_ui32MostClouds * CCloudsNodeFx::k_ui32MostPuffs,
                                               Tank::k_Positions | Tank::k_Colours | Tank::k_Sizes | Tank::k_UvRects);
    pDraft->m_pPuffs = static_cast<CParticleGeometry*>(pDraft->m_pFirstGeometry);
    pDraft->m_fFadeSpeed = 0.5f;
    pDraft->m_Base.m_ui32CloudCount = 4;
    pDraft->m_Base.m_ui32PuffCount = 3;
    pDraft->m_Base.m_ui32PuffCountSpread = 0;
    Load();
    auto& rClouds = Get<CCloudsNodeFx>();
    const Tank& rTank = GetTank(rClouds);
    Step(0.1f);
    EXPECT_EQ(rClouds.GetLiveCount(), 0u) << "nobody has asked for them";
    rClouds.Restart(true);
    Step(0.1f);
    EXPECT_EQ(rTank.m_ui32Active, 4u * 3u);

    CCloudSettings settings = rClouds.GetSettings();
    for (const f32 framesPerSecond : {20.0f, 100.0f})
    {
        settings.m_ui32CloudCount = 1000;
        for (u32 i = 0; i < 2; ++i) // one weather ends while another one begins
            rClouds.BlendToSettings(settings, 1.0f);
        Step(0.5f, framesPerSecond);
        EXPECT_GT(rClouds.GetLiveCount(), 4u);
        Step(0.6f, framesPerSecond);
        EXPECT_EQ(rClouds.GetLiveCount(), CCloudsNodeFx::k_ui32MostClouds);

        settings.m_ui32CloudCount = 4;
        rClouds.BlendToSettings(settings, 0.0f);
        Step(0.1f, framesPerSecond);
        EXPECT_GT(rClouds.GetLiveCount(), 4u) << "they fade first";
        Step(2.2f, framesPerSecond);
        EXPECT_EQ(rClouds.GetLiveCount(), 4u);
    }
}
