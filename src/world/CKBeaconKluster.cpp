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
