// Every effect lasts as long as its data say, whatever the frame rate.

#include "fx/effects/CKElectricArcFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/effects/CKLightningObjectFx.h"
#include "fx/effects/CKParticlesEffectFx.h"
#include "fx/effects/CKShockWaveFx.h"
#include "fx/effects/CKSparkFx.h"
#include "fx/effects/CKWaterSplashFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "render/CAnimatedNode.h"
#include "tests/fx/EffectBox.h"
#include "world/CKMarkerBeacon.h"

namespace
{
struct Case
{
    const char* m_szName;
    f32 m_fSeconds;
    CKFxDataBase* (*m_pAdd)(CKLevelDraft& a_rDraft); // with a pool of one
    CKFxBase* (*m_pStart)(CKFxDataBase& a_rData, CKBaseObject& a_rOwner);
};

std::unique_ptr<gfx::Emitter> MakeEmitter()
{
    auto pEmitter = std::make_unique<gfx::Emitter>(50);
    pEmitter->m_fLife = 0.3f;
    return pEmitter;
}

template <u8 Flags>
CKFxDataBase* AddParticles(CKLevelDraft& a_rDraft)
{
    auto* pData = a_rDraft.New<CKParticlesEffectFxData>();
    pData->m_ui8Variant = Flags;
    pData->m_ui8ParticleFlags = Flags;
    pData->m_fDuration = 0.5f;
    AddParticlesEffects(a_rDraft, *pData, 1, *MakeEmitter(), nullptr);
    return pData;
}

CKFxDataBase* AddSplash(CKLevelDraft& a_rDraft)
{
    auto* pData = a_rDraft.New<CKWaterSplashFxData>();
    AddFxPool<CKWaterSplashNodeFx>(a_rDraft, *pData, 1);
    return pData;
}

template <class Data, class Player>
CKFxDataBase* Add(CKLevelDraft& a_rDraft)
{
    auto* pData = a_rDraft.New<Data>();
    AddFxPool<Player>(a_rDraft, *pData, 1, {.m_ui32Particles = 24});
    return pData;
}

CKFxDataBase* AddSparks(CKLevelDraft& a_rDraft)
{
    auto* pData = static_cast<CKSparkFxData*>(Add<CKSparkFxData, CKSparkNodeFx>(a_rDraft));
    static_cast<CKSparkNodeFx*>(GetFxPool(a_rDraft, *pData)[0])->m_ui32Capacity = 24;
    pData->m_fLifeSpread = 0.0f;
    return pData;
}

CKFxDataBase* AddLightning(CKLevelDraft& a_rDraft)
{
    auto* pData = a_rDraft.New<CKLightningObjectFxData>();
    AddFxPool<CKLightningObjectNodeFx>(a_rDraft, *pData, 1)[0]->m_pNode = a_rDraft.New<CAnimatedNode>();
    return pData;
}

template <class Player>
CKFxBase* Start(CKFxDataBase& a_rData, CKBaseObject& a_rOwner)
{
    auto* pPlayer = Pages().m_pSrvFx->Take<Player>(&a_rData, &a_rOwner);
    pPlayer->Start(&a_rOwner);
    pPlayer->Release(&a_rOwner);
    return pPlayer;
}

CKFxBase* Acquire(CKFxDataBase& a_rData, CKBaseObject& a_rOwner)
{
    return Pages().m_pSrvFx->AcquireEffect(&a_rData, &a_rOwner);
}

CKFxBase* Splash(CKFxDataBase& a_rData, CKBaseObject& a_rOwner)
{
    auto* pSplash = Pages().m_pSrvFx->Take<CKWaterSplashNodeFx>(&a_rData, &a_rOwner);
    pSplash->Splash({0, 0, 5}, &a_rOwner);
    pSplash->Release(&a_rOwner);
    return pSplash;
}

constexpr Case k_aCases[] = {
    {"timed particles", 0.5f, AddParticles<CKParticlesEffectFxData::k_Timed>, Acquire},
    {"burst of particles", 0.3f, AddParticles<CKParticlesEffectFxData::k_Burst>, Acquire},
    {"splash", 0.8f, AddSplash, Splash},
    {"explosion", 0.6f, Add<CKExplosionFxData, CKExplosionNodeFx>, Start<CKExplosionNodeFx>},
    {"shock wave", 0.5f, Add<CKShockWaveFxData, CKShockWaveNodeFx>, Start<CKShockWaveNodeFx>},
    {"sparks", 0.4f, AddSparks, Acquire},
    {"electric arc", 0.25f, Add<CKElectricArcFxData, CKElectricArcNodeFx>, Acquire},
    {"lightning", 0.35f, AddLightning, Acquire},
};

class Duration : public EffectBox
{
protected:
    static CKFxDataBase& FindData(CKFullClassId a_FullId, u8 a_ui8Variant)
    {
        for (CKBaseObject* pObject : Pages().m_pLoadingManager->GetObjectsOfFile(a_FullId, CKLevelFile::Level))
            if (auto* pData = static_cast<CKFxDataBase*>(pObject); pData->m_ui8Variant == a_ui8Variant)
                return *pData;
        throw std::runtime_error("no such effect");
    }
};
} // namespace

TEST_F(Duration, IsTheSameAtAnyFrameRate)
{
    std::vector<std::pair<CKFullClassId, u8>> aKeys;
    for (const Case& rCase : k_aCases)
    {
        CKFxDataBase* pData = rCase.m_pAdd(Draft());
        Draft().m_Contents.m_apObjects.push_back(pData);
        aKeys.push_back({pData->GetFullClassId(), pData->m_ui8Variant});
    }
    Play();
    CKMarkerBeacon owner;
    for (const f32 fps : {15.0f, 30.0f, 100.0f})
        for (std::size_t i = 0; i < std::size(k_aCases); ++i)
        {
            const Case& rCase = k_aCases[i];
            CKFxBase* pEffect = rCase.m_pStart(FindData(aKeys[i].first, aKeys[i].second), owner);
            ASSERT_NE(nullptr, pEffect) << rCase.m_szName;
            const f32 seconds = StepWhile([=] { return !pEffect->IsIdle(); }, fps);
            EXPECT_NEAR(rCase.m_fSeconds, seconds, 1.5f / fps) << rCase.m_szName << " at " << fps;
        }
}
