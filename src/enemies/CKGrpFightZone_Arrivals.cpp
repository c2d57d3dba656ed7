// Where enemies come in, and how they change squads.

#include "camera/CKSrvCamera.h"
#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpFightZone.h"
#include "enemies/CKQ4FightZoneCpnt.h"

#include <algorithm>
#include <utility>

bool CKGrpFightZone::AcceptMember(const CKSectorObjectBase* a_pObject) const
{
    return IsA<CKHkEnemyBase>(a_pObject) && CanAddMember(a_pObject);
}

void CKGrpFightZone::AttachObject(CKBaseObject* a_pSquad)
{
    auto* pSquad = CastTo<CKGrpSquad>(a_pSquad);
    if (!pSquad)
        return;
    m_apSquads.push_back(pSquad);
    if (m_pComponent)
        m_pComponent->AddSquadShares(*pSquad);
}

void CKGrpFightZone::DetachObject(CKBaseObject* a_pSquad)
{
    auto* pSquad = CastTo<CKGrpSquad>(a_pSquad);
    if (!pSquad)
        return;
    std::erase(m_apSquads, pSquad);
    if (m_pComponent)
        m_pComponent->RemoveSquadShares(*pSquad);
}

// --- Spawn points

// From a point of its own in every frame, so that equal ones take turns.
void CKGrpFightZone::SelectSpawnCandidates()
{
    const std::size_t count = std::min<std::size_t>(m_aSpawnPoints.size(), 256);
    const std::size_t first = static_cast<std::size_t>(RandInt()) * count / (k_i32RandMax + 1);
    for (std::size_t i = 0; i < count; ++i)
        if (const std::size_t point = (first + i) % count; IsCandidate(m_aSpawnPoints[point]))
            m_aSpawnCandidates.push_back(static_cast<u8>(point));
}

bool CKGrpFightZone::IsCandidate(const CKFightSpawnPoint& a_rPoint)
{
    constexpr f32 k_fMargin = 1.5f, k_fTooNear = 2.5f, k_fFaces = -0.7f;
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    const f32 edge = std::cos(0.5f * k_fMargin * rCamera.m_fFieldOfView * k_fDegreesToRadians);
    CKVector3 vWay = a_rPoint.m_vPosition - rCamera.m_vEye;
    const f32 distance = NormalizeVector3(vWay);
    const f32 ahead = DotVector3(vWay, rCamera.GetCameraDirection());
    const bool bFaces = ahead >= edge && distance > k_fTooNear && DotVector3(vWay, a_rPoint.m_vDirection) < k_fFaces;
    switch (a_rPoint.GetRule())
    {
    case CKFightSpawnPoint::k_Always:
        return true;
    case CKFightSpawnPoint::k_OutOfView:
        return ahead < edge;
    case CKFightSpawnPoint::k_FacingView:
        return bFaces;
    case CKFightSpawnPoint::k_OutOfOrFacingView:
        return ahead < edge || bFaces;
    case CKFightSpawnPoint::k_InView:
        return ahead > edge;
    default:
        return false;
    }
}

// One that the squad likes, if there is any; of several, the one that was used least lately.
bool CKGrpFightZone::PlaceAtSpawnPoint(CKHkEnemyBase& a_rEnemy)
{
    CKFightSpawnPoint* pBest = nullptr;
    bool bBestIsLiked = false;
    for (auto it = m_aSpawnCandidates.rbegin(); it != m_aSpawnCandidates.rend(); ++it)
    {
        CKFightSpawnPoint& rPoint = m_aSpawnPoints[*it];
        const std::vector<u8>& raui8Flags = a_rEnemy.m_pSquad->m_aui8SpawnPointFlags;
        const bool bLiked = *it < raui8Flags.size() && raui8Flags[*it] == 1;
        if (pBest && (bLiked == bBestIsLiked ? rPoint.m_fCooldown >= pBest->m_fCooldown : bBestIsLiked))
            continue;
        pBest = &rPoint;
        bBestIsLiked = bLiked;
    }
    if (!pBest)
        return false;
    constexpr f32 k_fCooldown = 3.0f;
    a_rEnemy.PlaceAt(pBest->m_vPosition, pBest->m_vDirection, pBest->GetAppearance());
    pBest->m_fCooldown += k_fCooldown;
    return true;
}

// --- Squads that lack somebody, or have somebody to spare

// The first one that lacks so many; else the one that lacks most.
CKGrpSquad* CKGrpFightZone::FindSquadMissing(u32 a_ui32Type, i32 a_i32Count, const CKGrpSquad* a_pExcluded) const
{
    CKGrpSquad* pMost = nullptr;
    for (CKGrpSquad* pSquad : m_apSquads)
    {
        const i32 i32Missing = pSquad->GetShortfall(a_ui32Type);
        if (pSquad == a_pExcluded || pSquad->IsDead() || i32Missing <= 0)
            continue;
        if (i32Missing >= a_i32Count)
            return pSquad;
        if (!pMost || i32Missing > pMost->GetShortfall(a_ui32Type))
            pMost = pSquad;
    }
    return pMost;
}

CKGrpSquad* CKGrpFightZone::FindSquadHolding(u32 a_ui32Type, i32 a_i32Count, const CKGrpSquad* a_pExcluded) const
{
    CKGrpSquad* pMost = nullptr;
    for (std::size_t i = m_apSquads.size(); i-- > 0;)
    {
        CKGrpSquad* pSquad = m_apSquads[i];
        const i32 i32Held = pSquad->GetTypeTotal(a_ui32Type);
        if (pSquad == a_pExcluded || i32Held <= 0)
            continue;
        if (i32Held >= a_i32Count)
            return pSquad;
        if (!pMost || i32Held > pMost->GetTypeTotal(a_ui32Type))
            pMost = pSquad;
    }
    return pMost;
}

// --- Arrivals

void CKGrpFightZone::TriggerArrivalGroup(u8 a_ui8Group)
{
    if (a_ui8Group >= m_aArrivalGroups.size() || m_aArrivalGroups[a_ui8Group].m_ui8Type >= m_aTypes.size())
        return;
    const CKFightArrivalGroup& rGroup = m_aArrivalGroups[a_ui8Group];
    for (u8 i = 0; i < rGroup.m_ui8Count; ++i)
    {
        CKGrpSquad* pSquad = rGroup.m_pSquad ? rGroup.m_pSquad : FindSquadMissing(rGroup.m_ui8Type, 1, nullptr);
        if (!pSquad)
            pSquad = GetListItem(m_apSquads, 0);
        CKSquadTypeCounter* pCounter = pSquad ? pSquad->GetCounter(rGroup.m_ui8Type) : nullptr;
        if (!pCounter)
            return;
        ++(rGroup.m_bAtPlace ? pCounter->m_i32Arriving : pCounter->m_i32Pending);
        if (!rGroup.m_bAtPlace)
            continue;
        if (m_aArrivals.empty() || m_aArrivals.back().m_ui8Group != a_ui8Group || m_aArrivals.back().m_pSquad != pSquad)
            m_aArrivals.push_back({a_ui8Group, rGroup.m_ui8Type, 0, pSquad});
        ++m_aArrivals.back().m_ui32Left;
    }
}

// True: nobody of them is still to come.
bool CKGrpFightZone::ProcessArrival(CKFightArrival& a_rArrival)
{
    const CKFightArrivalGroup& rGroup = m_aArrivalGroups[a_rArrival.m_ui8Group];
    CKSquadTypeCounter& rCounter = *a_rArrival.m_pSquad->GetCounter(a_rArrival.m_ui8Type);
    while (a_rArrival.m_ui32Left > 0)
    {
        if (a_rArrival.m_pSquad->IsDead() || IsTypeExhausted(a_rArrival.m_ui8Type))
        {
            rCounter.m_i32Arriving = 0;
            return true;
        }
        CKHkEnemyBase* pEnemy = a_rArrival.m_pSquad->SpawnMember(a_rArrival.m_ui8Type);
        if (!pEnemy)
            return false;
        pEnemy->PlaceAt(rGroup.m_vPosition, rGroup.m_vDirection, rGroup.m_eAppearance);
        a_rArrival.m_pSquad->CountSpawned(a_rArrival.m_ui8Type);
        --rCounter.m_i32Arriving;
        --a_rArrival.m_ui32Left;
    }
    return true;
}

void CKGrpFightZone::ProcessArrivals()
{
    std::erase_if(m_aArrivals, [this](CKFightArrival& a_rArrival) { return ProcessArrival(a_rArrival); });
}

// --- Transfers

void CKGrpFightZone::TriggerTransfer(u8 a_ui8Rule)
{
    if (a_ui8Rule >= m_aTransferRules.size())
        return;
    const CKFightTransferRule& rRule = m_aTransferRules[a_ui8Rule];
    constexpr i32 k_i32All = 0x7FFF;
    for (u32 i = 0; i < m_aTypes.size(); ++i)
        if (rRule.m_ui8Mode == CKFightTransferRule::k_All)
            QueueTransfers(i, k_i32All, rRule);
        else if (rRule.m_ui8Mode == CKFightTransferRule::k_OneType && i == rRule.m_ui8Type)
            QueueTransfers(i, rRule.m_ui8Max, rRule);
}

void CKGrpFightZone::QueueTransfers(u32 a_ui32Type, i32 a_i32Most, const CKFightTransferRule& a_rRule)
{
    for (; a_i32Most > 0; --a_i32Most)
    {
        CKGrpSquad* pSource = a_rRule.m_pSource;
        CKGrpSquad* pDestination = a_rRule.m_pDestination;
        if (!pSource && pDestination)
            pSource = FindSquadHolding(a_ui32Type, 1, pDestination);
        else if (!pDestination && pSource)
            pDestination = FindSquadMissing(a_ui32Type, 1, pSource);
        if (!pSource || !pDestination || pSource == pDestination || pSource->GetTypeTotal(a_ui32Type) <= 0 ||
            pDestination->GetShortfall(a_ui32Type) <= 0)
            return;
        if (m_aTransfers.empty() || m_aTransfers.back().m_ui8Type != a_ui32Type ||
            m_aTransfers.back().m_pSource != pSource || m_aTransfers.back().m_pDestination != pDestination)
            m_aTransfers.push_back({static_cast<u8>(a_ui32Type), 0, pSource, pDestination});
        ++m_aTransfers.back().m_ui32Left;
        --pSource->GetCounter(a_ui32Type)->m_i32Transferring;
        ++pDestination->GetCounter(a_ui32Type)->m_i32Transferring;
    }
}

// True: nobody of them is still to go.
bool CKGrpFightZone::ProcessTransfer(CKFightTransfer& a_rTransfer)
{
    CKSquadTypeCounter& rSource = *a_rTransfer.m_pSource->GetCounter(a_rTransfer.m_ui8Type);
    CKSquadTypeCounter& rDestination = *a_rTransfer.m_pDestination->GetCounter(a_rTransfer.m_ui8Type);
    const bool bOff = a_rTransfer.m_pSource->IsDead() || a_rTransfer.m_pDestination->IsDead();
    while (a_rTransfer.m_ui32Left > 0)
    {
        if (!bOff && !a_rTransfer.m_pSource->PassMemberTo(a_rTransfer.m_ui8Type, *a_rTransfer.m_pDestination))
            return false;
        --a_rTransfer.m_ui32Left;
        ++rSource.m_i32Transferring;
        --rDestination.m_i32Transferring;
        if (bOff)
            continue;
        --rSource.m_i32Present;
        ++rDestination.m_i32Present;
    }
    return true;
}

void CKGrpFightZone::ProcessTransfers()
{
    std::erase_if(m_aTransfers, [this](CKFightTransfer& a_rTransfer) { return ProcessTransfer(a_rTransfer); });
}
