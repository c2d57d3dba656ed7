#include "world/CKSrvBeacon.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "engine/CKLevel.h"
#include "engine/CKSavingManager.h"
#include "engine/CKSector.h"
#include "engine/CKUpdateOrder.h"
#include "world/CKBeaconKluster.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKSrvBeacon> s_Descriptor;

// --- Bits

void CKBeaconBits::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui32Count);
    a_rIo.Elements(m_aBytes, (m_ui32Count + u64{7}) / 8);
    if (a_rIo.IsReading())
        m_ui32Count = std::min<u32>(m_ui32Count, static_cast<u32>(m_aBytes.size() * 8));
}

void CKBeaconBits::Resize(u32 a_ui32Count)
{
    m_ui32Count = a_ui32Count;
    m_aBytes.resize((a_ui32Count + std::size_t{7}) / 8);
}

u32 CKBeaconBits::Get(u32 a_ui32First, u32 a_ui32Count) const
{
    u32 ui32Value = 0;
    for (u32 i = 0; i < std::min(a_ui32Count, 32u) && a_ui32First + i < m_ui32Count; ++i)
        ui32Value |= (m_aBytes[(a_ui32First + i) / 8] >> (a_ui32First + i) % 8 & 1u) << i;
    return ui32Value;
}

void CKBeaconBits::Set(u32 a_ui32First, u32 a_ui32Count, u32 a_ui32Value)
{
    for (u32 i = 0; i < std::min(a_ui32Count, 32u) && a_ui32First + i < m_ui32Count; ++i)
    {
        const u8 ui8Mask = static_cast<u8>(1u << (a_ui32First + i) % 8);
        u8& rui8Byte = m_aBytes[(a_ui32First + i) / 8];
        rui8Byte = static_cast<u8>(a_ui32Value >> i & 1 ? rui8Byte | ui8Mask : rui8Byte & ~ui8Mask);
    }
}

// --- Files

CKSrvBeacon::CKSrvBeacon()
{
    m_ui32Priority = k_ServiceBeacons;
}

i32 CKSrvBeacon::Init()
{
    Pages().m_pSrvBeacon = this;
    return 1;
}

void CKSrvBeacon::Shutdown()
{
    Pages().m_pSrvBeacon = nullptr;
}

void CKSrvBeacon::Unload()
{
    m_aKinds.clear();
    m_aSectors.clear();
}

void CKBeaconKind::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Unused<u16>();
    a_rIo.Fields(m_ui8Slot, m_ui8Kind, m_bKept);
    a_rIo.Unused<u8>();
    a_rIo.Fields(m_pOwner);
}

// The file begins with what the klusters take together; they bring their own room.
void CKBeaconSector::TransferBody(CKBodyIo& a_rIo)
{
    u32 ui32Sets = 0;
    u32 ui32Slots = 0;
    u32 ui32Bytes = 0;
    for (const CKBeaconKluster* pKluster : m_apKlusters)
    {
        ui32Sets += static_cast<u32>(pKluster->m_aSets.size());
        ui32Slots += static_cast<u32>(pKluster->m_aKindIndex.size());
        for (const CKBeaconSet& rSet : pKluster->m_aSets)
            ui32Bytes += static_cast<u32>(rSet.m_aBeacons.size());
    }
    a_rIo.Fields(ui32Sets, ui32Slots, ui32Bytes, m_Bits);
    a_rIo.Counted<u32>(m_apKlusters);
}

void CKSrvBeacon::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::LevelState))
        return TransferLevelState(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    constexpr std::size_t k_LeastSectorSize = 5 * sizeof(u32);
    a_rIo.Unused<u8>();
    a_rIo.Counted<u32>(m_aKinds);
    u32 ui32Sectors = static_cast<u32>(m_aSectors.size());
    a_rIo.Fields(ui32Sectors);
    if (a_rIo.IsReading())
    {
        if (ui32Sectors > a_rIo.GetBytesLeft() / k_LeastSectorSize)
        {
            a_rIo.MarkDamaged("has more sectors than bytes");
            ui32Sectors = 0;
        }
        m_aSectors = std::vector<CKBeaconSector>(ui32Sectors);
    }
    a_rIo.Reversed(m_aSectors);
}

// --- One beacon

const CKBeaconSet* CKSrvBeacon::FindSet(const CKBeaconRef& a_rBeacon) const
{
    if (a_rBeacon.m_ui16Sector >= m_aSectors.size() || !Pages().m_pLevel->IsSectorLoaded(a_rBeacon.m_ui16Sector))
        return nullptr;
    const auto& rapKlusters = m_aSectors[a_rBeacon.m_ui16Sector].m_apKlusters;
    CKBeaconKluster* pKluster =
        a_rBeacon.m_ui16Cluster < rapKlusters.size() ? rapKlusters[a_rBeacon.m_ui16Cluster] : nullptr;
    const CKBeaconSet* pSet = pKluster ? pKluster->FindSet(a_rBeacon.m_ui16Set) : nullptr;
    return pSet && a_rBeacon.m_ui16Index < pSet->m_ui32Count ? pSet : nullptr;
}

std::optional<CKSrvBeacon::Place> CKSrvBeacon::FindPlace(const CKBeaconRef& a_rBeacon) const
{
    const CKBeaconSet* pSet = FindSet(a_rBeacon);
    if (!pSet)
        return std::nullopt;
    const auto [heading, value] = pSet->GetOwnerBytes(a_rBeacon.m_ui16Index); // 256 are a full turn, from z towards x
    const f32 angle = f32(heading) * k_fTwoPi / 256.0f;
    return Place{
        pSet->GetPosition(a_rBeacon.m_ui16Index), {std::sin(angle), 0.0f, std::cos(angle)}, static_cast<u8>(value)};
}

u32 CKSrvBeacon::GetState(const CKBeaconRef& a_rBeacon) const
{
    const CKBeaconSet* pSet = FindSet(a_rBeacon);
    const u32 ui32Bits = pSet ? pSet->m_ui8BitsPerBeacon : 0;
    return pSet ? m_aSectors[a_rBeacon.m_ui16Sector].m_Bits.Get(pSet->m_ui16FirstBit + a_rBeacon.m_ui16Index * ui32Bits,
                                                                ui32Bits)
                : 0;
}

void CKSrvBeacon::SetState(const CKBeaconRef& a_rBeacon, u32 a_ui32State)
{
    const CKBeaconSet* pSet = FindSet(a_rBeacon);
    const u32 ui32Bits = pSet ? pSet->m_ui8BitsPerBeacon : 0;
    if (pSet)
        m_aSectors[a_rBeacon.m_ui16Sector].m_Bits.Set(pSet->m_ui16FirstBit + a_rBeacon.m_ui16Index * ui32Bits, ui32Bits,
                                                      a_ui32State);
}

// --- Queries

const CKBeaconKind* CKSrvBeacon::FindKind(u8 a_ui8Kind) const
{
    const auto last = std::ranges::find(m_aKinds.rbegin(), m_aKinds.rend(), a_ui8Kind, &CKBeaconKind::m_ui8Kind);
    return last != m_aKinds.rend() && last->m_ui8Slot != CKBeaconKind::k_ui8None ? &*last : nullptr;
}

const CKSrvBeacon::Found& CKSrvBeacon::FindBeacons(u8 a_ui8Kind, const CKVector3& a_vFrom)
{
    const std::array<std::vector<CKBeaconSet*>*, 2> aapFound = {&m_Found.m_apVisible, &m_Found.m_apOthers};
    for (std::size_t i = 0; i < aapFound.size(); ++i)
    {
        aapFound[i]->clear();
        m_aafDistances[i].clear();
    }
    const CKBeaconKind* pKind = FindKind(a_ui8Kind);
    const CKLevel& rLevel = *Pages().m_pLevel;
    const CKSector* pSector = pKind ? rLevel.GetNextLoadedSector(nullptr) : nullptr;
    for (; pSector; pSector = rLevel.GetNextLoadedSector(pSector))
        for (CKBeaconKluster* pKluster = pSector->m_pBeaconKlusters; pKluster; pKluster = pKluster->m_pNext)
            if (CKBeaconSet* pSet = pKluster->FindSet(pKind->m_ui8Slot))
            {
                const bool bVisible =
                    Pages().m_pSrvCamera->TestSphereInFrustum(pKluster->m_Bounds) != CKSrvCamera::k_Outside;
                const CKVector3 vWay = pKluster->m_Bounds.centre - a_vFrom;
                const f32 distance = std::abs(vWay.x) + std::abs(vWay.y) + std::abs(vWay.z);
                std::vector<f32>& rafDistances = m_aafDistances[bVisible ? 0 : 1];
                const auto place = std::ranges::lower_bound(rafDistances, distance) - rafDistances.begin();
                rafDistances.insert(rafDistances.begin() + place, distance);
                aapFound[bVisible ? 0 : 1]->insert(aapFound[bVisible ? 0 : 1]->begin() + place, pSet);
            }
    return m_Found;
}

// The last kluster of the sector's chain comes first.
std::vector<const CKBeaconSet*> CKSrvBeacon::FindSetsInSector(u8 a_ui8Kind, u32 a_ui32Sector) const
{
    std::vector<const CKBeaconSet*> apSets;
    const CKSector* pSector = Pages().m_pLevel->GetSector(static_cast<i32>(a_ui32Sector));
    const CKBeaconKind* pKind = FindKind(a_ui8Kind);
    for (CKBeaconKluster* p = pSector && pKind ? pSector->m_pBeaconKlusters : nullptr; p; p = p->m_pNext)
        if (const CKBeaconSet* pSet = p->FindSet(pKind->m_ui8Slot))
            apSets.push_back(pSet);
    std::ranges::reverse(apSets);
    return apSets;
}

// --- States that last

// Always in the same order, so that each bit comes back to its beacon.
template <class Function>
void CKSrvBeacon::ForKeptSets(u32 a_ui32Sector, Function a_Function) const
{
    if (a_ui32Sector >= m_aSectors.size())
        return;
    for (const CKBeaconKind& rEntry : m_aKinds)
        if (const CKBeaconKind* pKind = FindKind(rEntry.m_ui8Kind); pKind && pKind->m_bKept)
            for (const CKBeaconSet* pSet : FindSetsInSector(rEntry.m_ui8Kind, a_ui32Sector))
                a_Function(pSet->m_ui16FirstBit, pSet->m_ui32Count * pSet->m_ui8BitsPerBeacon);
}

static void CopyBits(const CKBeaconBits& a_rFrom, u32 a_ui32From, CKBeaconBits& a_rTo, u32 a_ui32To, u32 a_ui32Count)
{
    for (u32 i = 0; i < a_ui32Count; ++i)
        a_rTo.Set(a_ui32To + i, 1, a_rFrom.Get(a_ui32From + i, 1));
}

u32 CKSrvBeacon::CountKeptBits(u32 a_ui32Sector) const
{
    u32 ui32Total = 0;
    ForKeptSets(a_ui32Sector, [&](u32, u32 a_ui32Count) { ui32Total += a_ui32Count; });
    return ui32Total;
}

void CKSrvBeacon::StoreStates(u32 a_ui32Sector)
{
    const u32 ui32Total =
        Pages().m_pLevel->IsSectorLoaded(static_cast<i32>(a_ui32Sector)) ? CountKeptBits(a_ui32Sector) : 0;
    if (ui32Total == 0)
        return;
    CKBeaconSector& rSector = m_aSectors[a_ui32Sector];
    rSector.m_KeptBits.emplace().Resize(ui32Total);
    u32 ui32Next = 0;
    ForKeptSets(a_ui32Sector,
                [&](u32 a_ui32First, u32 a_ui32Count)
                {
                    CopyBits(rSector.m_Bits, a_ui32First, *rSector.m_KeptBits, ui32Next, a_ui32Count);
                    ui32Next += a_ui32Count;
                });
}

void CKSrvBeacon::RestoreStates(u32 a_ui32Sector)
{
    if (a_ui32Sector >= m_aSectors.size() || !m_aSectors[a_ui32Sector].m_KeptBits)
        return;
    CKBeaconSector& rSector = m_aSectors[a_ui32Sector];
    if (rSector.m_KeptBits->GetCount() != CountKeptBits(a_ui32Sector)) // a saved game of other beacons
        return rSector.m_KeptBits.reset();
    u32 ui32Next = 0;
    ForKeptSets(a_ui32Sector,
                [&](u32 a_ui32First, u32 a_ui32Count)
                {
                    CopyBits(*rSector.m_KeptBits, ui32Next, rSector.m_Bits, a_ui32First, a_ui32Count);
                    ui32Next += a_ui32Count;
                });
}

void CKSrvBeacon::TellOwners(Message a_eMessage, u32 a_ui32Sector) const
{
    for (const CKBeaconKind& rKind : m_aKinds)
        if (rKind.m_pOwner)
            SendMessage(*rKind.m_pOwner, a_eMessage, u32(rKind.m_ui8Kind << 8 | (a_ui32Sector & 0xFF)));
}

void CKSrvBeacon::OnSectorLoaded(u32 a_ui32Sector)
{
    const CKSector* pSector = Pages().m_pLevel->GetSector(static_cast<i32>(a_ui32Sector));
    if (!pSector)
        return;
    if (pSector->m_ui16Flags & CKSector::k_NotAnnounced)
    {
        RestoreStates(a_ui32Sector);
        TellOwners(k_MsgStatesRestored, a_ui32Sector);
    }
    else if (pSector->m_ui16Flags & CKSector::k_NotRestarted)
        TellOwners(k_MsgSectorReset, a_ui32Sector);
}

void CKSrvBeacon::OnSectorUnloaded(u32 a_ui32Sector)
{
    if (a_ui32Sector != 0)
        StoreStates(a_ui32Sector);
    TellOwners(k_MsgSectorUnloaded, a_ui32Sector);
}

void CKSrvBeacon::OnLevelRestart()
{
    const CKLevel& rLevel = *Pages().m_pLevel;
    for (const CKSector* pSector = rLevel.GetNextLoadedSector(nullptr); pSector;
         pSector = rLevel.GetNextLoadedSector(pSector))
    {
        RestoreStates(pSector->m_ui16Index);
        TellOwners(k_MsgSectorReset, pSector->m_ui16Index);
    }
}

void CKSrvBeacon::OnLevelStop()
{
    for (CKBeaconSector& rSector : m_aSectors)
        rSector.m_KeptBits.reset();
}

void CKSrvBeacon::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::LevelState)
        Pages().m_pSavingManager->AddObject(this);
}

void CKSrvBeacon::TransferLevelState(CKBodyIo& a_rIo)
{
    if (a_rIo.IsWriting())
        for (const i32 i32Sector : {0, i32(Pages().m_pLevel->m_i32CurrentSector)})
            if (i32Sector >= 0)
                StoreStates(static_cast<u32>(i32Sector));
    for (CKBeaconSector& rSector : m_aSectors)
    {
        u8 ui8Kept = rSector.m_KeptBits.has_value();
        a_rIo.Fields(ui8Kept);
        if (a_rIo.IsReading() && ui8Kept)
            rSector.m_KeptBits.emplace();
        if (ui8Kept && rSector.m_KeptBits)
            a_rIo.Fields(*rSector.m_KeptBits);
    }
}
