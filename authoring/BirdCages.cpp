#include "authoring/BirdCages.h"

#include "authoring/Beacons.h"
#include "authoring/Curves.h"
#include "core/CKShapes.h"
#include "enemies/CKPathStepCpnt.h"
#include "game/progress/CKQ4GameBirdCluster.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"
#include "levelobjects/collectibles/CKHkQ4BirdZone.h"
#include "render/CKFlaggedPath.h"
#include "render/CKSpline4.h"

CKQ4GameBirdCluster& AddBirdCluster(World& a_rWorld, SampleLevel& a_rLevel, CKGrpQ4BirdCage& a_rGroup,
                                    const char* a_szName)
{
    auto& rCluster = *a_rWorld.NewGameData<CKQ4GameBirdCluster>(a_szName);
    rCluster.m_pCageGroup = &a_rGroup;
    auto& rapClusters = static_cast<CKQ4GameStructure&>(*a_rWorld.m_GameManager.m_pGameStructure).m_BirdClusters;
    a_rGroup.m_ui32ClusterMask |= 1u << rapClusters.size();
    rapClusters.push_back(&rCluster);
    a_rLevel.m_Contents.m_apObjects.push_back(&rCluster);
    return rCluster;
}

static std::vector<CKBeaconRef> PutBeacons(SampleLevel& a_rLevel, CKGrpQ4BirdCage& a_rGroup, const BirdZone& a_rZone)
{
    const BeaconKind kind = {.m_ui8Code = CKGrpQ4BirdCage::k_ui8BeaconKind,
                             .m_ui8Bits = CKGrpQ4BirdCage::k_ui32BitsPerBeacon,
                             .m_pOwner = &a_rGroup};
    std::vector<CKBeaconRef> aBeacons;
    for (const BirdCage& rCage : a_rZone.m_aCages)
    {
        const BeaconPlace place = {rCage.m_vPoint, rCage.m_fHeading,
                                   CKGrpQ4BirdCage::MakeBeaconValue(rCage.m_ui32Birds, u32(a_rGroup.m_apZones.size())),
                                   rCage.m_ui32Birds};
        aBeacons.push_back(AddBeacons(a_rLevel, rCage.m_ui32Sector, kind, {&place, 1}).front());
    }
    return aBeacons;
}

static void AddRecord(World& a_rWorld, SampleLevel& a_rLevel, const BirdZone& a_rZone, CKHkQ4BirdZone& a_rBirds,
                      std::vector<CKBeaconRef> a_aBeacons)
{
    auto& rRecord = *a_rWorld.NewGameData<CKQ4GameBirdZone>(a_rZone.m_szName);
    rRecord.m_pOwner = a_rLevel.m_pEntry;
    rRecord.m_BirdBeacons = std::move(a_aBeacons);
    rRecord.m_ui32BirdTotal = 0;
    for (const BirdCage& rCage : a_rZone.m_aCages)
    {
        rRecord.m_ui32BirdTotal += rCage.m_ui32Birds;
        rRecord.m_InitialBirdStates.push_back(u8(rCage.m_ui32Birds));
    }
    a_rBirds.m_RecordUid = *rRecord.GetUid();
    a_rLevel.m_pEntry->m_BirdZones.push_back(&rRecord);
    a_rLevel.m_Contents.m_apObjects.push_back(&rRecord);
    if (a_rZone.m_pCluster)
        a_rZone.m_pCluster->m_Cages.push_back(&rRecord);
}

// They hurry in its middle, and take it easy before and after.
static void AddFlight(SampleLevel& a_rLevel, const std::vector<CKVector3>& a_ravPoints, CKHkQ4BirdZone& a_rBirds)
{
    auto* pCurve = a_rLevel.New<CKSpline4>();
    MakeCurveThrough(*pCurve, a_ravPoints);
    a_rBirds.m_pMainPath = a_rLevel.New<CKFlaggedPath>();
    a_rBirds.m_pMainPath->m_pCurve = pCurve;
    a_rBirds.m_pPathSteps = a_rLevel.New<CKPathStepCpnt>();
    a_rBirds.m_pPathSteps->m_afSteps = {0.2f * pCurve->GetLength(), 0.9f * pCurve->GetLength()};
}

static void SetEarshot(const BirdZone& a_rZone, CKHkQ4BirdZone& a_rBirds)
{
    CKBox around;
    for (const BirdCage& rCage : a_rZone.m_aCages)
        GrowBoxByPoints(around, &rCage.m_vPoint, 1);
    a_rBirds.m_vBoxCentre = (around.minimum + around.maximum) * 0.5f;
    a_rBirds.m_vBoxHalfSize = (around.maximum - around.minimum) * 0.5f + a_rZone.m_vEarshot;
}

CKHkQ4BirdZone& AddBirdZone(World& a_rWorld, SampleLevel& a_rLevel, CKGrpQ4BirdCage& a_rGroup, const BirdZone& a_rZone)
{
    auto& rBirds = *a_rLevel.New<CKHkQ4BirdZone>();
    if (a_rZone.m_ui32Look == 1)
        rBirds.m_ui32Flags |= CKHkQ4BirdZone::k_SecondLook;
    rBirds.m_pCluster = a_rZone.m_pCluster;
    std::vector<CKBeaconRef> aBeacons = PutBeacons(a_rLevel, a_rGroup, a_rZone);
    if (a_rZone.m_szName)
        AddRecord(a_rWorld, a_rLevel, a_rZone, rBirds, std::move(aBeacons));
    else
        rBirds.m_ui32Flags |= CKHkQ4BirdZone::k_Refills;
    AddFlight(a_rLevel, a_rZone.m_avFlight, rBirds);
    if (a_rZone.m_vEarshot != CKVector3())
    {
        SetEarshot(a_rZone, rBirds);
        a_rGroup.m_ui8HintZoneCount = u8(a_rGroup.m_apZones.size() + 1);
    }
    a_rGroup.m_apZones.push_back(&rBirds);
    return rBirds;
}
