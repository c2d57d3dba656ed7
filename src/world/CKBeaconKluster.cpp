#include "world/CKBeaconKluster.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKLinks.h"

static const CKClassDescriptor<CKBeaconKluster> s_Descriptor;

void CKBeaconSet::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui32Count, m_ui8ElementSize, m_ui8BitsPerBeacon, m_ui8Format, m_ui16Sector, m_ui16Kluster,
                 m_ui16Kind, m_ui16FirstBit);
    if (m_ui32Count == 0)
        return;
    a_rIo.Fields(m_pOwner);
    a_rIo.Unused<u32>();
    if (a_rIo.IsReading())
    {
        if (m_ui8ElementSize < k_ui32BeaconSizeInFile || m_ui32Count > a_rIo.GetBytesLeft() / k_ui32BeaconSizeInFile)
        {
            a_rIo.MarkDamaged("has beacons that can't be true");
            m_ui32Count = 0;
        }
        m_aBeacons.resize(std::size_t(m_ui32Count) * m_ui8ElementSize);
    }
    for (std::size_t i = 0; i < m_aBeacons.size(); i += m_ui8ElementSize)
        a_rIo.Raw(&m_aBeacons[i], k_ui32BeaconSizeInFile);
}

CKBeaconRef CKBeaconSet::GetRef(u32 a_ui32Index) const
{
    return {m_ui16Sector, m_ui16Kluster, m_ui16Kind, static_cast<u16>(a_ui32Index)};
}

CKVector3 CKBeaconSet::GetPosition(u32 a_ui32Index) const
{
    std::array<i16, 3> ai16Tenths;
    std::memcpy(&ai16Tenths, &m_aBeacons[std::size_t(a_ui32Index) * m_ui8ElementSize], sizeof(ai16Tenths));
    return CKVector3{f32(ai16Tenths[0]), f32(ai16Tenths[1]), f32(ai16Tenths[2])} * 0.1f;
}

std::array<i8, 2> CKBeaconSet::GetOwnerBytes(u32 a_ui32Index) const
{
    std::array<i8, 2> ai8Bytes;
    std::memcpy(&ai8Bytes, &m_aBeacons[std::size_t(a_ui32Index) * m_ui8ElementSize + 6], sizeof(ai8Bytes));
    return ai8Bytes;
}

void CKBeaconKluster::Unload()
{
    m_pNext = nullptr;
    m_aSets.clear();
    m_aKindIndex.clear();
}

void CKBeaconKluster::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u16 ui16KindCount = static_cast<u16>(m_aKindIndex.size());
    u16 ui16SetCount = static_cast<u16>(m_aSets.size());
    a_rIo.Fields(m_pNext, m_Bounds);
    a_rIo.Unused<u32>();
    a_rIo.Fields(ui16KindCount, ui16SetCount);
    if (a_rIo.IsReading())
        m_aSets.clear();
    std::size_t sets = 0; // in the order of their kinds
    a_rIo.Records(m_aKindIndex, ui16KindCount,
                  [&](CKBodyIo& r, u8& a_rui8Set)
                  {
                      u8 ui8Present = a_rui8Set != k_ui8NoSet;
                      r.Fields(ui8Present);
                      a_rui8Set = ui8Present == 1 ? static_cast<u8>(sets) : k_ui8NoSet;
                      if (ui8Present != 1)
                          return;
                      if (r.IsReading())
                          m_aSets.emplace_back();
                      m_aSets[sets++].TransferBody(r);
                  });
}

void CKBeaconKluster::CheckLinks()
{
    CutRing(this, &CKBeaconKluster::m_pNext);
}

CKBeaconSet* CKBeaconKluster::FindSet(u32 a_ui32Kind)
{
    const u8 ui8Set = a_ui32Kind < m_aKindIndex.size() ? m_aKindIndex[a_ui32Kind] : k_ui8NoSet;
    return ui8Set < m_aSets.size() ? &m_aSets[ui8Set] : nullptr;
}
