#include "enemies/CKChoreography.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"

#include <algorithm>

static const CKClassDescriptor<CKChoreoKey> s_KeyDescriptor;
static const CKClassDescriptor<CKChoreography> s_Descriptor;

void CKChoreoSlot::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_vPosition, m_vDirection, m_ui8Group, m_ui8Priority);
}

void CKChoreoKey::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (IsSaveContext(a_rIo.GetContext()))
        return;
    a_rIo.Counted<u32>(m_aSlots);
    a_rIo.Fields(m_fDuration, m_ui16Flags);
}

void CKChoreoKey::ClearTaken()
{
    for (CKChoreoSlot& rSlot : m_aSlots)
        rSlot.m_bTaken = false;
}

i32 CKChoreoKey::GetSlotCount(u32 a_ui32Group) const
{
    return static_cast<i32>(std::ranges::count(m_aSlots, a_ui32Group, &CKChoreoSlot::m_ui8Group));
}

void CKChoreography::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (IsSaveContext(a_rIo.GetContext()))
        return;
    a_rIo.Fields(m_fElapsed, m_ui8CurrentKey);
    a_rIo.Counted<u8>(m_apKeys);
    if (!a_rIo.IsReading())
        return;
    std::erase(m_apKeys, nullptr);
    if (m_ui8CurrentKey >= m_apKeys.size())
        m_ui8CurrentKey = 0;
}

CKChoreoKey* CKChoreography::GetCurrentKey() const
{
    return GetListItem(m_apKeys, m_ui8CurrentKey);
}

void CKChoreography::Reset()
{
    m_ui8CurrentKey = 0;
    m_fElapsed = 0.0f;
    if (CKChoreoKey* pKey = GetCurrentKey())
        pKey->ClearTaken();
}

bool CKChoreography::Step(const CKTimer& a_rTimer)
{
    CKChoreoKey* pKey = GetCurrentKey();
    if (!pKey)
        return false;
    m_fElapsed += a_rTimer.FrameTime();
    if (m_fElapsed < pKey->m_fDuration)
        return false;
    m_fElapsed -= pKey->m_fDuration;
    if (m_apKeys.size() == 1)
        return true;
    m_ui8CurrentKey = static_cast<u8>((m_ui8CurrentKey + 1u) % m_apKeys.size());
    std::vector<CKChoreoSlot>& raNext = GetCurrentKey()->m_aSlots;
    for (std::size_t i = 0; i < raNext.size(); ++i)
        raNext[i].m_bTaken = i < pKey->m_aSlots.size() && pKey->m_aSlots[i].m_bTaken;
    return true;
}
