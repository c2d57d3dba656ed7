#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"

#include "audio/CKSoundList.h"
#include "camera/CKCameraBeacon.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKCoreManager.h"
#include "engine/CKLevel.h"
#include "engine/CKSector.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameBirdCluster.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "game/progress/CKQ4GameStructure.h"
#include "levelobjects/collectibles/CKHkQ4Bird.h"
#include "levelobjects/collectibles/CKHkQ4BirdZone.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CSGRootNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CKGroundProbe.h"
#include "world/CKSrvBeacon.h"
#include "world/CKSrvCollision.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>
#include <numeric>
#include <utility>

static const CKClassDescriptor<CKGrpQ4BirdCage> s_Descriptor;

void CKBirdTuning::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fCalmSpeed, m_fFastSpeed, m_fAcceleration, m_fShortestSilence, m_fLongestSilence, m_fChirpDistance,
                 m_fChirpPitchSpread, m_fSwirlSpeed, m_fSwirlAcceleration);
    a_rIo.Unused<f32>(); // two of birds that fly in pairs
    a_rIo.Unused<f32>();
    a_rIo.Fields(m_fRadiusSpeed, m_fRadiusAcceleration, m_fLiveliness, m_fRadius);
}

void CKGrpQ4BirdCage::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_Tuning, m_afPieceHeights[1], m_afPieceHeights[0], m_afBirdHeights[1], m_afBirdHeights[0],
                 m_fPieceFallSpeed, m_fBreakSoundSpread);
    a_rIo.Unused<u32>();
    a_rIo.Fields(m_ui32ClusterMask, m_fBurstForce, m_ui8BurstCount, m_pSharedFxNode, m_pBurstFx, m_pSoundList,
                 m_pBreakFx, m_pFlightFx, m_apGlints, m_pBirdAnims);
    u8 ui8OtherZones = u8(m_apZones.size() - std::min<std::size_t>(m_apZones.size(), m_ui8HintZoneCount));
    a_rIo.Fields(m_ui8HintZoneCount, ui8OtherZones);
    if (a_rIo.IsReading())
        m_apZones.resize(std::size_t{m_ui8HintZoneCount} + ui8OtherZones);
    a_rIo.Reversed(m_apZones);
    a_rIo.Fields(m_aPieces[1], m_aPieces[0], m_BirdNodes, m_Volumes, m_FreedBirds, m_pSekensLauncher, m_pCameraBeacon,
                 m_Events);
}

void CKGrpQ4BirdCage::Unload()
{
    Super::Unload();
    m_apZones.clear();
}

// --- Phases

void CKGrpQ4BirdCage::OnLevelStart()
{
    Super::OnLevelStart();
    m_fEventTimer = 0.0f;
    for (const CKPartitionedList<CNode>& rPieces : m_aPieces)
        for (CNode* pPiece : rPieces.m_apItems)
            pPiece->SetHidden(true);
    const gfx::Clip* pPerched = m_pBirdAnims ? m_pBirdAnims->GetEntry(0) : nullptr;
    for (CAnimatedNode* pBird : m_BirdNodes.m_apItems)
    {
        pBird->SetHidden(true);
        pBird->SetAnimationNow(pPerched);
        pBird->SetAnimationTime(RandFraction() * pBird->GetAnimationDuration());
    }
    for (CKBoundingVolumeBase* pVolume : m_Volumes.m_apItems)
        Pages().m_pSrvCollision->DisableTargetVolume(pVolume);
}

void CKGrpQ4BirdCage::OnLevelRestart()
{
    Super::OnLevelRestart();
    ReturnAll();
    const CKLevel& rLevel = *Pages().m_pLevel;
    for (const CKSector* p = rLevel.GetNextLoadedSector(nullptr); p; p = rLevel.GetNextLoadedSector(p))
        SyncCages(p->m_ui16Index);
}

void CKGrpQ4BirdCage::OnLevelStop()
{
    ReturnAll();
    Super::OnLevelStop();
}

void CKGrpQ4BirdCage::OnSectorLoaded(u32 a_ui32Sector)
{
    Super::OnSectorLoaded(a_ui32Sector);
    SyncCages(a_ui32Sector);
}

void CKGrpQ4BirdCage::OnSectorUnloaded(u32 a_ui32Sector)
{
    Super::OnSectorUnloaded(a_ui32Sector);
    ReturnAll();
}

void CKGrpQ4BirdCage::ReturnAll()
{
    ReleaseAllMembers();
    while (!m_FreedBirds.GetLent().empty())
        ReturnFreedBird(*m_FreedBirds.GetLent().front());
    while (!m_BirdNodes.GetLent().empty())
        TakeBirdNode(*m_BirdNodes.GetLent().front());
    if (m_pSharedFxNode)
        Pages().m_pSceneRoot->AddChild(*m_pSharedFxNode);
}

void CKGrpQ4BirdCage::Update(const CKTimer& a_rTimer)
{
    if (MustRefresh())
        for (u32 i = 0; i < m_apZones.size(); ++i)
            if (m_apZones[i])
                m_apZones[i]->SetAllFree(CountBirds(i, false) == 0);
    Super::Update(a_rTimer);
    if (m_fEventTimer > 0.0f)
    {
        m_fEventTimer -= a_rTimer.FrameTime();
        if (m_fEventTimer <= 0.0f)
            m_Events.Send(this);
    }
    UpdateZoneHints();
    UpdateBirdNodes(a_rTimer.FrameTime());
}

// --- Who still sits where

CKHkQ4BirdZone* CKGrpQ4BirdCage::GetZone(u32 a_ui32Zone) const
{
    return GetListItem(m_apZones, a_ui32Zone);
}

bool CKGrpQ4BirdCage::CanPlaceAt(const CKBeaconRef& a_rBeacon)
{
    return Pages().m_pSrvBeacon->GetState(a_rBeacon) != 0;
}

// What stands on something has more ground below that.
static bool StandsOnLand(CKVector3 a_vPlace)
{
    constexpr f32 k_fThinnest = 0.3f;
    CKGroundHit hit;
    if (!ProbeGround(hit, a_vPlace))
        return true;
    a_vPlace.y -= k_fThinnest;
    return !ProbeGround(hit, a_vPlace);
}

// Nobody walks through a closed cage, whether it is built or not. One on top of something leaves the cell below alone:
// whoever has climbed up there has to find his way out of it.
void CKGrpQ4BirdCage::RefreshBeacon(const CKBeaconRef& a_rBeacon)
{
    const CKSrvBeacon& rBeacons = *Pages().m_pSrvBeacon;
    const auto place = rBeacons.FindPlace(a_rBeacon);
    if (!place || rBeacons.GetState(a_rBeacon) == 0 || !StandsOnLand(place->m_vPosition))
        return;
    CKPFPosition position = {place->m_vPosition};
    Pages().m_pSrvPathFinding->BlockCellAt(position, true);
}

// The records know more than the beacons' states: saved games, and tasks that free birds elsewhere.
void CKGrpQ4BirdCage::SyncCages(u32 a_ui32Sector)
{
    CKSrvBeacon& rBeacons = *Pages().m_pSrvBeacon;
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    const auto* pStructure = pGame ? CastTo<CKQ4GameStructure>(pGame->m_pGameStructure) : nullptr;
    bool bClusterFound = false;
    const auto sync = [&](const CKBeaconRef& a_rBeacon)
    {
        const auto place = rBeacons.FindPlace(a_rBeacon);
        const CKHkQ4BirdZone* pZone = place ? GetZone(GetZoneOf(place->m_ui8Value)) : nullptr;
        if (!pZone)
            return;
        if (pZone->Refills())
            rBeacons.SetState(a_rBeacon, GetBirdsOf(place->m_ui8Value));
        else if (CKQ4GameBirdZone* pRecord = pZone->FindRecord())
            if (const u8* pui8Birds = pRecord->FindBirdsAt(a_rBeacon))
                rBeacons.SetState(a_rBeacon, *pui8Birds);
        if (!pStructure || bClusterFound || !pZone->m_pCluster)
            return;
        const auto cluster = std::ranges::find(pStructure->m_BirdClusters, pZone->m_pCluster);
        const auto index = cluster - pStructure->m_BirdClusters.begin();
        if (cluster == pStructure->m_BirdClusters.end() || index >= 32 || !(m_ui32ClusterMask >> index & 1))
            return;
        bClusterFound = true;
        pGame->SetCurrentBirdCluster(i32(index));
    };
    rBeacons.ForBeaconsInSector(k_ui8BeaconKind, a_ui32Sector, sync);
    RequestRefresh();
}

void CKGrpQ4BirdCage::ApplyFreedCages(u32 a_ui32Cluster)
{
    const auto* pStructure = CastTo<CKQ4GameStructure>(Pages().m_pGameManager->m_pGameStructure);
    const CKQ4GameBirdCluster* pCluster = pStructure ? GetListItem(pStructure->m_BirdClusters, a_ui32Cluster) : nullptr;
    CKSrvBeacon& rBeacons = *Pages().m_pSrvBeacon;
    const auto clear = [&](const CKBeaconRef& a_rBeacon)
    {
        const auto place = rBeacons.FindPlace(a_rBeacon);
        const CKHkQ4BirdZone* pZone = place ? GetZone(GetZoneOf(place->m_ui8Value)) : nullptr;
        if (pZone && pCluster && !pZone->Refills() && pZone->m_pCluster == pCluster)
            rBeacons.SetState(a_rBeacon, 0);
    };
    const CKLevel& rLevel = *Pages().m_pLevel;
    for (const CKSector* p = rLevel.GetNextLoadedSector(nullptr); p; p = rLevel.GetNextLoadedSector(p))
        rBeacons.ForBeaconsInSector(k_ui8BeaconKind, p->m_ui16Index, clear);
}

// Cages of a zone may stand in sectors that are away, so its record counts. Without one, all of them are loaded.
u32 CKGrpQ4BirdCage::CountBirds(u32 a_ui32Zone, bool a_bAll) const
{
    const CKHkQ4BirdZone* pZone = GetZone(a_ui32Zone);
    if (const CKQ4GameBirdZone* pRecord = pZone ? pZone->FindRecord() : nullptr)
        return a_bAll ? pRecord->m_ui32BirdTotal
                      : std::accumulate(pRecord->m_CurrentBirdStates.begin(), pRecord->m_CurrentBirdStates.end(), 0u);
    u32 ui32Count = 0;
    const CKSrvBeacon& rBeacons = *Pages().m_pSrvBeacon;
    const auto count = [&](const CKBeaconRef& a_rBeacon)
    {
        const auto place = rBeacons.FindPlace(a_rBeacon);
        if (place && GetZoneOf(place->m_ui8Value) == a_ui32Zone)
            ui32Count += a_bAll ? GetBirdsOf(place->m_ui8Value) : rBeacons.GetState(a_rBeacon);
    };
    const CKLevel& rLevel = *Pages().m_pLevel;
    for (const CKSector* p = rLevel.GetNextLoadedSector(nullptr); p; p = rLevel.GetNextLoadedSector(p))
        rBeacons.ForBeaconsInSector(k_ui8BeaconKind, p->m_ui16Index, count);
    return ui32Count;
}

bool CKGrpQ4BirdCage::HasCagedBirds() const
{
    for (u32 i = 0; i < m_apZones.size(); ++i)
        if (CountBirds(i, false) != 0)
            return true;
    return false;
}

bool CKGrpQ4BirdCage::FindNearestCage(const CKVector3& a_vPoint, CKVector3& a_rvCage) const
{
    const CKLevel& rLevel = *Pages().m_pLevel;
    CKSrvBeacon& rBeacons = *Pages().m_pSrvBeacon;
    if (!rLevel.IsSectorLoaded(rLevel.m_i32CurrentSector)) // it is about to come
        return false;
    f32 nearest = std::numeric_limits<f32>::max();
    const CKSrvBeacon::Found& rFound = rBeacons.FindBeacons(k_ui8BeaconKind, a_vPoint);
    for (const std::vector<CKBeaconSet*>* papSets : {&rFound.m_apVisible, &rFound.m_apOthers})
        for (const CKBeaconSet* pSet : *papSets)
            for (u32 i = 0; i < pSet->m_ui32Count; ++i)
            {
                const f32 distance = DistanceVector3(pSet->GetPosition(i), a_vPoint);
                if (distance >= nearest || rBeacons.GetState(pSet->GetRef(i)) == 0)
                    continue;
                nearest = distance;
                a_rvCage = pSet->GetPosition(i);
            }
    return nearest < std::numeric_limits<f32>::max();
}

// --- A bird comes free

void CKGrpQ4BirdCage::ReleaseBird(u32 a_ui32Zone, const CKVector3& a_vPlace)
{
    constexpr f32 k_fEventDelay = 2.0f;
    CKHkQ4BirdZone* pZone = GetZone(a_ui32Zone);
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pZone)
        return;
    m_fEventTimer = k_fEventDelay;
    if (CKHkQ4Bird* pBird = m_FreedBirds.Lend())
    {
        if (m_pSharedFxNode)
            pBird->m_pNode->AddChild(*m_pSharedFxNode);
        pBird->m_ui32Zone = a_ui32Zone;
        pBird->m_pNode->SetPosition(a_vPlace);
        Pages().m_pCoreManager->SetObjectActiveIfChanged(pBird, true, this);
    }
    const u32 ui32Remaining = CountBirds(a_ui32Zone, false);
    if (pGame && pZone->Refills())
        pGame->ShowBirdProgress(ui32Remaining, CountBirds(a_ui32Zone, true), m_pCameraBeacon);
    else if (pGame)
        pGame->OnBirdCageOpened(pZone->m_RecordUid, ui32Remaining, m_pCameraBeacon);
    if (ui32Remaining != 0)
        return;
    pZone->SetAllFree(true);
    pZone->m_Events.Send(pZone);
}

void CKGrpQ4BirdCage::ReturnFreedBird(CKHkQ4Bird& a_rBird)
{
    SwitchOff(*this, a_rBird);
    m_FreedBirds.GiveBack(&a_rBird);
}
