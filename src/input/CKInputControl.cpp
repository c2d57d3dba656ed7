#include "input/CKInputControl.h"

#include "input/CKInputDevices.h"

#include <algorithm>
#include <utility>

void CKInputControl::SelectBindingSlot(u32 a_ui32Slot)
{
    if (a_ui32Slot < k_SlotCount && m_aSlots[a_ui32Slot].IsBound())
        m_eActiveSlot = Slot(a_ui32Slot);
}

void CKInputControl::CopyBindingSlot(u32 a_ui32From, u32 a_ui32To)
{
    if (a_ui32From < k_SlotCount && a_ui32To < k_SlotCount)
        m_aSlots[a_ui32To] = m_aSlots[a_ui32From];
}

void CKInputControl::SetOwnKey(CKInputBinding a_Key)
{
    m_aSlots[k_OwnKeySlot] = m_aSlots[k_MirrorSlot] = a_Key;
    if (m_eActiveSlot == k_DefaultKeySlot)
        m_eActiveSlot = k_OwnKeySlot;
}

std::array<CKInputBinding, 3> CKInputControl::GetBindingsInForce() const
{
    return {GetActiveBinding(), m_aSlots[k_MouseSlot], m_aSlots[k_MirrorSlot]};
}

u8 CKInputControl::ReadLevel(const CKInputDevices& a_rDevices) const
{
    if (m_pLent)
        return m_pLent->ReadLevel(a_rDevices);
    u8 level = 0;
    for (const CKInputBinding binding : GetBindingsInForce())
        level = std::max(level, a_rDevices.GetLevel(binding, m_ui8Player, m_eGroup));
    return level;
}

void CKInputControl::Update(const CKInputDevices& a_rDevices, f32 a_fSeconds, bool a_bMuted)
{
    const u8 level = ReadLevel(a_rDevices);
    const bool bWasDown = std::exchange(m_bInputDown, level != 0);
    if (level == 0 || a_bMuted || m_bMuted)
    {
        Reset();
        return;
    }
    m_bPressed = !bWasDown;
    m_ui8State = m_bPulse && !m_bPressed ? 0 : level;

    // Nobody knows when in its first frame a press began: a tap after a long wait is still a tap.
    constexpr f32 k_fShortestStart = 0.001f;
    constexpr f32 k_fLongestStart = 0.1f;
    m_fHeldTime = IsDown() ? m_fHeldTime + a_fSeconds : std::clamp(a_fSeconds, k_fShortestStart, k_fLongestStart);
}

void CKInputControl::Reset()
{
    m_ui8State = 0;
    m_fHeldTime = 0.0f;
    m_bPressed = false;
}
