#include "authoring/Beacons.h"

#include "authoring/CKLevelDraft.h"
#include "core/CKQuaternion.h"
#include "core/CKShapes.h"
#include "engine/CKLevel.h"
#include "engine/CKSector.h"
#include "world/CKBeaconKluster.h"
#include "world/CKMarkerBeacon.h"
#include "world/CKSrvBeacon.h"

#include <algorithm>
#include <cmath>

namespace
{
class BeaconMaker
{
public:
    BeaconMaker(CKLevelDraft& a_rLevel, u32 a_ui32Sector, const BeaconKind& a_rKind);

    CKBeaconRef Add(const BeaconPlace& a_rPlace);
    void WriteStates();

private:
    u8 FindSlot(const BeaconKind& a_rKind);
    CKBeaconSet* FindSetNear(const CKVector3& a_vPoint) const;
    CKBeaconSet& AddSet();
    std::vector<std::vector<u32>> ReadStates();
    void Enclose(const CKBeaconSet& a_rSet) const;

    CKLevelDraft& m_rLevel;
    CKSrvBeacon& m_rService = *m_rLevel.GetService<CKSrvBeacon>();
    CKSector& m_rSector;
    const u8 m_ui8Bits;
    const u8 m_ui8Slot;
    std::vector<std::vector<u32>> m_aaui32States; // of all beacons of the sector, by group
};

BeaconMaker::BeaconMaker(CKLevelDraft& a_rLevel, u32 a_ui32Sector, const BeaconKind& a_rKind)
    : m_rLevel(a_rLevel)
    , m_rSector(*a_rLevel.m_pLevel->GetSector(static_cast<i32>(a_ui32Sector)))
    , m_ui8Bits(a_rKind.m_ui8Bits)
    , m_ui8Slot(FindSlot(a_rKind))
{
    const std::size_t sectors = a_rLevel.m_pLevel->m_apSectors.size();
    m_rService.m_aSectors.resize(std::max(m_rService.m_aSectors.size(), sectors));
    m_aaui32States = ReadStates();
}

u8 BeaconMaker::FindSlot(const BeaconKind& a_rKind)
{
    std::vector<CKBeaconKind>& raKinds = m_rService.m_aKinds;
    auto kind = std::ranges::find(raKinds, a_rKind.m_ui8Code, &CKBeaconKind::m_ui8Kind);
    if (kind == raKinds.end())
        kind = raKinds.insert(
            raKinds.end(),
            {.m_ui8Slot = static_cast<u8>(raKinds.size()), .m_ui8Kind = a_rKind.m_ui8Code, .m_bKept = a_rKind.m_bKept});
    if (a_rKind.m_pOwner)
        kind->m_pOwner = a_rKind.m_pOwner;
    return kind->m_ui8Slot;
}

CKBox GetBox(const CKBeaconSet& a_rSet)
{
    CKBox box = {a_rSet.GetPosition(0), a_rSet.GetPosition(0)};
    for (u32 i = 1; i < a_rSet.m_ui32Count; ++i)
    {
        const CKVector3 vPoint = a_rSet.GetPosition(i);
        GrowBoxByPoints(box, &vPoint, 1);
    }
    return box;
}

CKBeaconSet* BeaconMaker::FindSetNear(const CKVector3& a_vPoint) const
{
    constexpr f32 k_fLargest = 12.0f;
    for (CKBeaconKluster* pKluster = m_rSector.m_pBeaconKlusters; pKluster; pKluster = pKluster->m_pNext)
        if (CKBeaconSet* pSet = pKluster->FindSet(m_ui8Slot))
        {
            CKBox box = GetBox(*pSet);
            GrowBoxByPoints(box, &a_vPoint, 1);
            if (DistanceVector3(box.minimum, box.maximum) <= k_fLargest)
                return pSet;
        }
    return nullptr;
}

// In a group of its own: their owner asks for them by groups.
CKBeaconSet& BeaconMaker::AddSet()
{
    auto* pKluster = m_rLevel.New<CKBeaconKluster>();
    m_rLevel.AddToSector(m_rSector, pKluster);
    CKBeaconKluster** ppEnd = &m_rSector.m_pBeaconKlusters;
    while (*ppEnd)
        ppEnd = &(*ppEnd)->m_pNext;
    *ppEnd = pKluster;
    std::vector<CKBeaconKluster*>& rapKlusters = m_rService.m_aSectors[m_rSector.m_ui16Index].m_apKlusters;
    pKluster->m_aKindIndex.assign(m_ui8Slot + std::size_t{1}, CKBeaconKluster::k_ui8NoSet);
    pKluster->m_aKindIndex.back() = 0;
    CKBeaconSet& rSet = pKluster->m_aSets.emplace_back();
    rSet.m_ui8BitsPerBeacon = m_ui8Bits;
    rSet.m_ui16Sector = m_rSector.m_ui16Index;
    rSet.m_ui16Kluster = static_cast<u16>(rapKlusters.size());
    rSet.m_ui16Kind = m_ui8Slot;
    rapKlusters.push_back(pKluster);
    return rSet;
}

void BeaconMaker::Enclose(const CKBeaconSet& a_rSet) const
{
    constexpr f32 k_fAround = 1.0f; // what stands there is seen as well
    const CKBox box = GetBox(a_rSet);
    m_rService.m_aSectors[a_rSet.m_ui16Sector].m_apKlusters[a_rSet.m_ui16Kluster]->m_Bounds = {
        (box.minimum + box.maximum) * 0.5f, 0.5f * DistanceVector3(box.minimum, box.maximum) + k_fAround};
}

CKBeaconRef BeaconMaker::Add(const BeaconPlace& a_rPlace)
{
    CKBeaconSet* pNear = FindSetNear(a_rPlace.m_vPoint);
    CKBeaconSet& rSet = pNear ? *pNear : AddSet();
    const auto toTenths = [](f32 a_fMetres) { return static_cast<i16>(std::lround(a_fMetres * 10.0f)); };
    const u8 ui8Heading = static_cast<u8>(std::lround(a_rPlace.m_fHeading * 256.0f / 360.0f));
    const i16 ai16Beacon[] = {toTenths(a_rPlace.m_vPoint.x), toTenths(a_rPlace.m_vPoint.y),
                              toTenths(a_rPlace.m_vPoint.z), static_cast<i16>(ui8Heading | a_rPlace.m_ui8Value << 8)};
    static_assert(sizeof(ai16Beacon) == CKBeaconSet::k_ui32BeaconSizeInFile);
    const auto* pBytes = reinterpret_cast<const u8*>(ai16Beacon);
    rSet.m_aBeacons.insert(rSet.m_aBeacons.end(), pBytes, pBytes + sizeof(ai16Beacon));
    ++rSet.m_ui32Count;
    m_aaui32States.resize(std::max<std::size_t>(m_aaui32States.size(), rSet.m_ui16Kluster + 1u));
    m_aaui32States[rSet.m_ui16Kluster].push_back(a_rPlace.m_ui32State);
    Enclose(rSet);
    return rSet.GetRef(rSet.m_ui32Count - 1);
}

std::vector<std::vector<u32>> BeaconMaker::ReadStates()
{
    std::vector<std::vector<u32>> aaui32States;
    const CKBeaconSector& rSector = m_rService.m_aSectors[m_rSector.m_ui16Index];
    for (const CKBeaconKluster* pKluster : rSector.m_apKlusters)
    {
        const CKBeaconSet& rSet = pKluster->m_aSets.front();
        std::vector<u32>& raui32States = aaui32States.emplace_back();
        for (u32 i = 0; i < rSet.m_ui32Count; ++i)
            raui32States.push_back(
                rSector.m_Bits.Get(rSet.m_ui16FirstBit + i * rSet.m_ui8BitsPerBeacon, rSet.m_ui8BitsPerBeacon));
    }
    return aaui32States;
}

// Each group's begin behind those of the one before it, which may have grown.
void BeaconMaker::WriteStates()
{
    CKBeaconSector& rSector = m_rService.m_aSectors[m_rSector.m_ui16Index];
    u32 ui32Next = 0;
    for (std::size_t i = 0; i < rSector.m_apKlusters.size(); ++i)
    {
        CKBeaconSet& rSet = rSector.m_apKlusters[i]->m_aSets.front();
        rSet.m_ui16FirstBit = static_cast<u16>(ui32Next);
        rSector.m_Bits.Resize(ui32Next + rSet.m_ui32Count * rSet.m_ui8BitsPerBeacon);
        for (const u32 ui32State : m_aaui32States[i])
        {
            rSector.m_Bits.Set(ui32Next, rSet.m_ui8BitsPerBeacon, ui32State);
            ui32Next += rSet.m_ui8BitsPerBeacon;
        }
    }
}
} // namespace

std::vector<CKBeaconRef> AddBeacons(CKLevelDraft& a_rLevel, u32 a_ui32Sector, const BeaconKind& a_rKind,
                                    std::span<const BeaconPlace> a_aPlaces)
{
    BeaconMaker maker(a_rLevel, a_ui32Sector, a_rKind);
    std::vector<CKBeaconRef> aBeacons;
    for (const BeaconPlace& rPlace : a_aPlaces)
        aBeacons.push_back(maker.Add(rPlace));
    maker.WriteStates();
    return aBeacons;
}

CKBeaconRef AddBeacon(CKLevelDraft& a_rLevel, const CKVector3& a_vPlace, f32 a_fHeading)
{
    const BeaconPlace place = {a_vPlace, a_fHeading};
    return AddBeacons(a_rLevel, 0, k_StartBeacons, {&place, 1}).front();
}

CKMarkerBeacon* AddMark(CKLevelDraft& a_rLevel, const Place& a_rPlace)
{
    auto* pMark = a_rLevel.New<CKMarkerBeacon>();
    pMark->m_vPosition = a_rPlace.m_vPoint;
    QuatFromMatrix(pMark->m_qRotation, a_rPlace.GetMatrix());
    return pMark;
}
