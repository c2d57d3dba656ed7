// What strikes, flashes and glows, played by many at once.

#include "authoring/Ribbons.h"
#include "authoring/Shadows.h"
#include "camera/CKSrvCamera.h"
#include "core/CKMessage.h"
#include "engine/CKMessages.h"
#include "fx/effects/CKElectricArcFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/effects/CKShockWaveFx.h"
#include "fx/effects/CKSparkFx.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "render/CKBoundingSphere.h"
#include "render/CRenderList.h"
#include "tests/fx/EffectBox.h"
#include "tests/support/AllocationCount.h"
#include "world/CKMarkerBeacon.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

#include <set>

namespace
{
// Stands in the way, and counts an attacker only once.
class Target : public CKClass<Target, CKBaseObject, 12, 1020>
{
public:
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override
    {
        if (a_ui16Message != k_MsgProjectileHits)
            return 1;
        for (const CKContactAccessorBase* pContact : *a_rPayload.GetRecord<CKContactList>())
        {
            ++m_ui32Touches;
            m_aui32Attacks.insert(pContact->GetVolumeA()->m_ui32Runtime);
            m_ui16Mask = pContact->GetVolumeA()->m_ui16VolumeMask;
        }
        return 0;
    }

    std::set<u32> m_aui32Attacks;
    u32 m_ui32Touches = 0;
    u16 m_ui16Mask = 0; // that says whom the last attack hurts
};
const CKClassDescriptor<Target> s_Target;

class Blasts : public EffectBox
{
protected:
    static constexpr CKVector3 k_vPlace = {0.0f, 0.0f, 8.0f};

    // With a shock wave, sparks, and a second shock wave after the end.
    CKExplosionFxData* AddBlast(u32 a_ui32Explosions, u32 a_ui32Waves)
    {
        auto* pWave = Draft().New<CKShockWaveFxData>();
        pWave->m_Width.m_aKeys = {{0.0f, 0.2f}, {1.0f, 4.0f}};
        pWave->m_Height.m_aKeys = {{0.0f, 1.0f}};
        pWave->m_Alpha.m_aKeys = {{0.0f, 255.0f}, {1.0f, 0.0f}};
        pWave->m_fMaxRadius = 3.0f;
        pWave->m_fRadiusGrowth = 6.0f;
        AddFxPool<CKShockWaveNodeFx>(Draft(), *pWave, a_ui32Waves, {.m_pMesh = MakeSquare()});
        auto* pSparks = Draft().New<CKSparkFxData>();
        for (auto* pPlayer : AddFxPool<CKSparkNodeFx>(Draft(), *pSparks, 2, {.m_ui32Particles = 64}))
            pPlayer->m_ui32Capacity = 64;

        auto* pBlast = Draft().New<CKExplosionFxData>();
        pBlast->m_aEmitters.resize(3);
        pBlast->m_aEmitters[0].m_eKind = pBlast->m_aEmitters[2].m_eKind = CKExplosionEmitter::Kind::ShockWave;
        pBlast->m_aEmitters[0].m_pFxData = pBlast->m_aEmitters[2].m_pFxData = pWave;
        pBlast->m_aEmitters[1].m_eKind = CKExplosionEmitter::Kind::Sparks;
        pBlast->m_aEmitters[1].m_pFxData = pSparks;
        pBlast->m_aEmitters[2].m_fStartTime = 1.0f;
        for (auto* pPlayer : AddFxPool<CKExplosionNodeFx>(Draft(), *pBlast, a_ui32Explosions))
            for (const CKExplosionEmitter& rEmitter : pBlast->m_aEmitters)
                pPlayer->m_aSlots.push_back({rEmitter.m_eKind});
        Draft().m_Contents.m_apObjects.push_back(pBlast);
        return pBlast;
    }
    // Answers whether there was a free one.
    bool Explode()
    {
        auto* pBlast = Pages().m_pSrvFx->Take<CKExplosionNodeFx>(&Get<CKExplosionFxData>(), &m_Attacker);
        if (!pBlast)
            return false;
        pBlast->SetPosition(k_vPlace, &m_Attacker);
        pBlast->SetVolumeOwner(&m_Attacker, &m_Attacker);
        pBlast->SetVolumeMask(VolumeMask::k_Touches | VolumeMask::k_Attacks, &m_Attacker);
        pBlast->Start(&m_Attacker);
        pBlast->Release(&m_Attacker);
        return true;
    }
    static u32 CountShown()
    {
        u32 count = 0;
        for (const CKSrvFx::FxClass& rClass : Pages().m_pSrvFx->m_aClasses)
            for (const CKSrvFx::Variant& rVariant : rClass.m_aVariants)
                for (const CKFxBase* pEffect : rVariant.m_apInstances)
                    if (const CNode* pNode = static_cast<const CKNodeFxBase*>(pEffect)->m_pNode)
                        count += !pNode->IsHidden();
        return count;
    }

    CKMarkerBeacon m_Attacker;
};
} // namespace

TEST_F(Blasts, StrikeOnceWithTheRightNumber)
{
    constexpr u32 k_ui32Attack = 31;
    AddBlast(1, 2);
    auto* pTarget = Draft().New<Target>();
    auto* pVolume = Draft().New<CKBoundingSphere>();
    pVolume->m_fRadius = 0.5f;
    pVolume->m_pOwner = pTarget;
    pVolume->SetPosition(k_vPlace + CKVector3{1.5f, 0.0f, 0.0f});
    Root().AddChild(*pVolume);
    Draft().m_Contents.m_apObjects.push_back(pTarget);
    Play();
    Pages().m_pSrvCollision->EnableTargetVolume(&Get<CKBoundingSphere>());
    Step(0.1f);

    ASSERT_TRUE(Get<CKExplosionFxData>().SetShockWaveVolumeValue(k_ui32Attack));
    ASSERT_TRUE(Explode());
    EXPECT_FALSE(Explode());
    Step(3.0f);
    EXPECT_GT(Get<Target>().m_ui32Touches, 0u);
    EXPECT_EQ((std::set<u32>{k_ui32Attack}), Get<Target>().m_aui32Attacks);
    EXPECT_EQ(Get<Target>().m_ui16Mask, VolumeMask::k_Touches | VolumeMask::k_Attacks);
    const u32 touches = Get<Target>().m_ui32Touches;
    Step(0.5f);
    EXPECT_EQ(touches, Get<Target>().m_ui32Touches);
}

TEST_F(Blasts, ThirtyAtOnceLeaveNothingBehind)
{
    AddBlast(30, 4);
    Play();
    const auto explode = [this]
    {
        for (u32 i = 0; i < 30; ++i)
            ASSERT_TRUE(Explode());
        EXPECT_FALSE(Explode());
        Step(0.1f);
        EXPECT_EQ(4u + 2u, CountShown()) << "what finds no player isn't seen";
    };
    explode();
    m_Box.Loop().Freeze();
    m_Box.Loop().Unfreeze();
    EXPECT_EQ(4u + 2u, CountShown());
    Step(4.0f);
    EXPECT_EQ(0u, CountShown());
    explode();
    m_Box.Loop().OnLevelRestart();
    EXPECT_EQ(0u, CountShown());
    explode();
    m_Box.Loop().OnSectorUnloaded(1);
    Step(4.0f);
    EXPECT_EQ(0u, CountShown());
    std::vector<CKDynBSphereProjectile*> apSpheres;
    while (CKDynBSphereProjectile* pSphere = Pages().m_pSrvCollision->TakeProjectileSphere())
        apSpheres.push_back(pSphere);
    EXPECT_EQ(std::size_t(CKSrvCollision::k_ui32SphereCount), apSpheres.size());
}

TEST_F(Blasts, RunWithoutAllocating)
{
    if (!AllocationCount::IsAvailable())
        GTEST_SKIP();
    AddBlast(3, 3);
    auto* pArc = Draft().New<CKElectricArcFxData>();
    for (auto* pPlayer : AddFxPool<CKElectricArcNodeFx>(
             Draft(), *pArc, 2, {.m_pMesh = MakeRibbons(std::array{5u, 3u}, RibbonOrder::PairByPair)}))
    {
        pPlayer->m_ui8NumSegments = 4;
        pPlayer->m_ui8NumBranchSegments = 2;
    }
    auto* pTrail = Draft().New<CTrailNodeFx>();
    pTrail->m_pFirstGeometry =
        AddFxGeometry(Draft(), {.m_pMesh = MakeRibbons(std::array{8u}, RibbonOrder::EdgeByEdge)});
    pTrail->SetFlags(CTrailNodeFx::k_FixedPoints, true);
    pTrail->m_aTrails.resize(1);
    pTrail->m_aTrails[0].m_ui32HistoryLength = 8;
    pTrail->m_aTrails[0].m_ui32VertexCount = 16;
    Root().AddChild(*pTrail);
    AddSquare(k_vPlace);
    MakeShadows(Draft(), nullptr);
    Draft().m_Contents.m_apObjects.push_back(pArc);
    Play();

    CKShadowCpnt shadow;
    CKShadowCasterInfo caster;
    Pages().m_pSrvShadow->AddCaster(&shadow, &Get<CNode>(), caster);
    Get<CTrailNodeFx>().SetRecording(0, true);
    const CKTimer& rTimer = Pages().m_pClock->GetTimer();
    CRenderLists lists;
    const auto runFrame = [&](u32 a_ui32Frame)
    {
        if (a_ui32Frame % 16 == 0)
            Explode();
        Pages().m_pSrvFx->AcquireEffect(&Get<CKElectricArcFxData>(), &m_Attacker);
        Get<CTrailNodeFx>().SetPoints(0, k_vPlace, {f32(a_ui32Frame), 0.0f, 8.0f});
        Pages().m_pSrvFx->Update(rTimer);
        Pages().m_pSrvShadow->Update(rTimer);
        Pages().m_pSceneRoot->QueueForRender({lists, rTimer, *Pages().m_pViewManager->m_pMainCamera});
        for (CRenderList& rList : lists)
            rList.Clear();
    };
    {
        const AllocationCount count;
        std::vector<u8>(1);
        ASSERT_EQ(1u, count.Get()) << "it notices one";
    }
    for (u32 frame = 0; frame < 200; ++frame)
    {
        Step(1.0f / 64.0f);
        const AllocationCount count;
        runFrame(frame);
        if (frame >= 100)
        {
            ASSERT_EQ(0u, count.Get()) << "in frame " << frame;
        }
    }
}
