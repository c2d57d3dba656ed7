#include "game/progress/CKQ4GameBirdZone.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKQ4GameBirdZone> s_Descriptor;

void CKQ4GameBirdZone::TransferData(CKBodyIo& a_rIo)
{
    Super::TransferData(a_rIo);
    a_rIo.Fields(m_ui32BirdTotal);
    a_rIo.Counted<u32>(m_InitialBirdStates);
    if (a_rIo.IsReading())
    {
        m_ui32BirdsCaged = m_ui32BirdTotal;
        m_CurrentBirdStates = m_InitialBirdStates;
    }
}

void CKQ4GameBirdZone::TransferLevelData(CKBodyIo& a_rIo)
{
    Super::TransferLevelData(a_rIo);
    a_rIo.Counted<u32>(m_BirdBeacons);
}

void CKQ4GameBirdZone::ResetData()
{
    Super::ResetData();
    m_ui32BirdsCaged = 1;
    m_ui32BirdTotal = 1;
    m_CurrentBirdStates.clear();
    m_InitialBirdStates.clear();
}

void CKQ4GameBirdZone::ReleaseLevelData()
{
    Super::ReleaseLevelData();
    m_BirdBeacons.clear();
}

void CKQ4GameBirdZone::FreeAll()
{
    m_ui32BirdsCaged = 0;
    std::ranges::fill(m_CurrentBirdStates, u8(0));
}

u8* CKQ4GameBirdZone::FindBirdsAt(const CKBeaconRef& a_rCage)
{
    const auto cage = std::size_t(std::ranges::find(m_BirdBeacons, a_rCage) - m_BirdBeacons.begin());
    return cage < std::min(m_BirdBeacons.size(), m_CurrentBirdStates.size()) ? &m_CurrentBirdStates[cage] : nullptr;
}
