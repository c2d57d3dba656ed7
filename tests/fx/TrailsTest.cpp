// What is left behind: ribbons by wings, a furrow by whatever runs along the ground.

#include "authoring/GroundMap.h"
#include "authoring/Ribbons.h"
#include "fx/effects/CKHedgeHopTrailFx.h"
#include "fx/effects/CKTrailShockWaveFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "tests/fx/EffectBox.h"
#include "world/CKMarkerBeacon.h"

#include <algorithm>

namespace
{
class Trails : public EffectBox
{
protected:
    template <class Data>
    Data* AddData()
    {
        auto* pData = Draft().New<Data>();
        Draft().m_Contents.m_apObjects.push_back(pData);
        return pData;
    }

    CKMarkerBeacon m_Owner;
};
} // namespace

TEST_F(Trails, RibbonsGrowToTheirLengthBehindTheWings)
{
    constexpr u32 k_ui32Pairs = 16;
    constexpr f32 k_fSpeed = 8.0f;
    constexpr f32 k_fWidth = 0.1f; // at the wing
    auto* pTrails = AddData<CKHedgeHopTrailFxData>();
    pTrails->m_fLength = 4.0f;
    pTrails->m_fSpreadSpeed = 10.0f;
    pTrails->m_fLargestWidth = 0.6f;
    pTrails->m_fLeastSeparation = 0.0f;
    pTrails->m_fFadeSpeed = 510.0f;
    AddFxPool<CKHedgeHopTrailNodeFx>(
        Draft(), *pTrails, 1,
        {.m_pMesh = MakeRibbons(std::array{k_ui32Pairs, k_ui32Pairs}, RibbonOrder::EdgeByEdge)})[0]
        ->m_ui32VertexCount = 2 * k_ui32Pairs;
    Play();
    for (const f32 fps : {32.0f, 96.0f})
    {
        SCOPED_TRACE(fps);
        auto* pTrail = Pages().m_pSrvFx->Take<CKHedgeHopTrailNodeFx>(&Get<CKHedgeHopTrailFxData>(), &m_Owner);
        ASSERT_TRUE(pTrail) << "the last one has ended";
        const CGeometry& rGeometry = *pTrail->m_pNode->m_pFirstGeometry;
        const std::vector<CKVector3>& ravVertices = rGeometry.m_pAtomic->m_pMesh->m_aPositions;
        EXPECT_EQ(255, rGeometry.m_Color.a);
        f32 x = 0.0f;
        const auto fly = [&](f32 a_fSeconds)
        {
            for (const f32 end = x + a_fSeconds * k_fSpeed; x < end;)
            {
                x += k_fSpeed / fps;
                for (const u32 wing : {0u, 1u})
                    pTrail->SetPoints(wing, {x, 1.0f, f32(wing)}, {x, 1.0f, f32(wing) + k_fWidth}, &m_Owner);
                Step(1.0f / fps, fps);
            }
        };
        fly(0.25f);
        EXPECT_NEAR(2.0f, ravVertices[0].x - ravVertices[k_ui32Pairs - 1].x, 0.3f) << "it grows";
        fly(2.0f);
        for (const std::size_t wing : {0u, 1u})
        {
            const CKVector3* pFirst = &ravVertices[wing * 2 * k_ui32Pairs];
            EXPECT_FLOAT_EQ(x, pFirst[0].x);
            EXPECT_NEAR(4.0f, x - pFirst[k_ui32Pairs - 1].x, 0.4f);
            EXPECT_NEAR(0.6f, pFirst[2 * k_ui32Pairs - 1].z - pFirst[k_ui32Pairs - 1].z, 0.01f)
                << "wide at its old end";
        }
        if (fps < 64.0f)
            pTrail->Release(&m_Owner);
        else
            pTrail->FadeOut(&m_Owner);
        EXPECT_NEAR(0.5f, StepWhile([&] { return !pTrail->IsFree(); }, fps), 2.0f / fps);
        EXPECT_TRUE(pTrail->m_pNode->IsHidden());
    }
}

TEST_F(Trails, ARibbonLooksAsItsMeshDoesUntilItsOwnerColoursIt)
{
    constexpr u32 k_ui32Pairs = 16;
    constexpr CKColour k_Red = {255, 0, 0, 255}, k_Blue = {0, 0, 255, 255};
    auto* pNode = Draft().New<CTrailNodeFx>();
    pNode->m_pFirstGeometry =
        AddFxGeometry(Draft(), {.m_pMesh = MakeFadingRibbons(std::array{k_ui32Pairs}, RibbonOrder::EdgeByEdge, k_Red)});
    pNode->SetFlags(CTrailNodeFx::k_FixedPoints, true);
    CTrailNodeFx::Trail& rTrail = pNode->m_aTrails.emplace_back();
    rTrail.m_ui32HistoryLength = 12;
    rTrail.m_ui32VertexCount = 2 * k_ui32Pairs;
    Root().AddChild(*pNode);
    Play();
    auto& rRibbon = Get<CTrailNodeFx>();
    const gfx::Mesh& rMesh = *rRibbon.m_pFirstGeometry->GetRenderGeometry();
    const std::vector<CKVector2> avUvs = rMesh.m_aUvs;
    const std::vector<CKColour> aColours = rMesh.m_aColours;
    f32 x = 0.0f;
    const auto fly = [&]
    {
        rRibbon.SetPoints(0, {x, 0, 8}, {x, 1, 8});
        x += 1.0f;
        m_Box.StepFrame();
    };
    rRibbon.SetRecording(0, true);
    for (u32 frame = 0; frame < 4; ++frame)
        fly();
    EXPECT_GT(rMesh.m_aPositions[0].x, rMesh.m_aPositions[k_ui32Pairs - 1].x);
    EXPECT_EQ(avUvs, rMesh.m_aUvs);
    EXPECT_EQ(aColours, rMesh.m_aColours);
    rRibbon.SetColour(0, k_Blue);
    fly();
    EXPECT_EQ(std::vector(2 * k_ui32Pairs, k_Blue), rMesh.m_aColours);
}

TEST_F(Trails, AFurrowRunsToItsTargetOrTheEndOfTheGround)
{
    constexpr f32 k_fGroundEnd = 12.0f;
    GroundMap(10, u32(k_fGroundEnd), 1.0f, {-5.0f, -1.0f, 0.0f})
        .Build(*Draft().NewGround(*Draft().m_pLevel->GetSector(0)));
    auto* pData = AddData<CKTrailShockWaveFxData>();
    pData->m_fCourseLength = 8.0f;
    pData->m_fSpeed = 2.0f;
    pData->m_fAcceleration = 4.0f;
    pData->m_fSpeedLimit = 4.0f;
    for (auto& rCourse : pData->m_aCourses)
        rCourse.m_End.m_fSpeed = 8.0f;
    auto* pPlayer = AddFxPool<CKTrailShockWaveNodeFx>(Draft(), *pData, 1)[0];
    for (CParticlesNodeFx*& rpEmitter : pPlayer->m_apEmitters)
    {
        auto pSpray = std::make_unique<gfx::Emitter>(50);
        pSpray->m_i32PerEmission = 1;
        pSpray->m_fEmissionGap = 0.02f;
        pSpray->m_fLife = 0.25f;
        rpEmitter = AddParticlesNode(Draft(), Root(), {}, std::move(pSpray), nullptr);
    }
    Play();
    const struct
    {
        CKVector3 m_vTarget;
        f32 m_fEnd; // of its way
        f32 m_fSeconds;
    } aRuns[] = {
        {{0, 0, 8}, 8.0f, 1.875f + 0.25f}, {{0, 0, 100}, k_fGroundEnd, 2.875f + 0.25f}, {{0, 0, 1}, 1.0f, 0.0f}};
    for (const auto& rRun : aRuns)
        for (const f32 fps : {32.0f, 96.0f})
        {
            SCOPED_TRACE(testing::Message() << rRun.m_fEnd << " at " << fps);
            auto* pWave = Pages().m_pSrvFx->Take<CKTrailShockWaveNodeFx>(&Get<CKTrailShockWaveFxData>(), &m_Owner);
            ASSERT_TRUE(pWave);
            const CParticlesNodeFx& rEmitter = *pWave->m_apEmitters[2];
            pWave->Launch({0, 0, 1}, rRun.m_vTarget, &m_Owner);
            pWave->Release(&m_Owner);
            EXPECT_NEAR(rRun.m_fSeconds, StepWhile([&] { return !pWave->IsFree(); }, fps), 0.1f);
            EXPECT_NEAR(rRun.m_fEnd, rEmitter.GetPosition().z, 4.0f / fps);
            EXPECT_FLOAT_EQ(-1.0f, rEmitter.GetPosition().y);
            EXPECT_NEAR(rRun.m_fEnd - 1.0f, rEmitter.GetEmitter()->m_fSpeed, 4.0f / fps) << "it swells on its way";
            EXPECT_FALSE(rEmitter.HasLiveParticles());
        }
}
