#include "authoring/RollingBarrels.h"

#include "authoring/Curves.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "levelobjects/CKHkRollingBarrel.h"
#include "levelobjects/CKRollingBarrelPool.h"
#include "render/CKDynamicBoundingSphere.h"
#include "render/CKFlaggedPath.h"
#include "render/CKSpline4.h"
#include "render/CSGRootNode.h"
#include "world/CKVolumeMask.h"

CKRollingBarrelPool& AddBarrels(Stage& a_rStage, const BarrelDraft& a_rDraft)
{
    SampleLevel& rLevel = a_rStage.m_rLevel;
    auto& rPool = *rLevel.New<CKRollingBarrelPool>();
    rPool.m_fRadius = a_rDraft.m_fRadius;
    rPool.m_pShadow = rLevel.New<CKShadowCpnt>();
    for (CKSoundList* pSounds : a_rDraft.m_apSounds)
    {
        CKRollingBarrel& rBarrel = rPool.m_aBarrels.emplace_back();
        rBarrel.m_pBody = rLevel.m_Scenery.AddNode(*rLevel.m_pSceneRoot, {});
        rBarrel.m_pSpinning =
            a_rStage.AddMovable(a_rDraft.m_Barrel, *rBarrel.m_pBody, {k_vUpwards * a_rDraft.m_fRadius});
        rBarrel.m_pSpinning->SetHidden(true);
        auto* pVolume = rLevel.New<CKDynamicBoundingSphere>();
        pVolume->m_fRadius = a_rDraft.m_fRadius;
        pVolume->m_ui8VolumeFlags = CKBoundingVolumeBase::k_Moving | CKBoundingVolumeBase::k_Swept;
        pVolume->m_ui8VolumeKind = VolumeKind::k_Thing;
        pVolume->m_ui16VolumeMask = VolumeMask::k_HurtsHeroes;
        rBarrel.m_pSpinning->AddChild(*pVolume);
        rBarrel.m_pVolume = pVolume;
        rBarrel.m_pSounds = pSounds;
    }
    return rPool;
}

CKHkRollingBarrel& AddBarrelTrack(CKLevelDraft& a_rLevel, CKRollingBarrelPool& a_rBarrels,
                                  std::span<const CKVector3> a_avTrack, std::vector<f32> a_afTimes, f32 a_fPeriod)
{
    constexpr f32 k_fPush = 3.0f;
    auto& rTrack = *a_rLevel.AddMeca<CKHkRollingBarrel>();
    auto* pCurve = a_rLevel.New<CKSpline4>();
    MakeCurveThrough(*pCurve, a_avTrack);
    rTrack.m_pTrack = a_rLevel.New<CKFlaggedPath>();
    rTrack.m_pTrack->m_pCurve = pCurve;
    rTrack.m_pTrack->m_aFlagDistances = {0.0f};
    rTrack.m_pTrack->m_aFlagEvents.resize(1);
    rTrack.m_pTrack->m_RollKeys = {{0, k_fPush}};
    rTrack.m_pPool = &a_rBarrels;
    rTrack.m_ui32Flags |= CKHkRollingBarrel::k_BySteps;
    rTrack.m_aSpawnTimes = std::move(a_afTimes);
    rTrack.m_fPeriod = a_fPeriod;
    return rTrack;
}
