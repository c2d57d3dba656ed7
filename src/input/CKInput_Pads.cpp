#include "input/CKInput.h"

#include "core/CKYellowPages.h"
#include "engine/CKGameManagerBase.h"

#include <algorithm>

void CKInput::EnumeratePads()
{
    m_aAttachedPads = m_pPlatform->GetPads();
}

i32 CKInput::FindEnumeratedPad(const CKPadGuid& a_rGuid) const
{
    const auto it = std::ranges::find(m_aAttachedPads, a_rGuid, &platform::PadInfo::m_Id);
    return it == m_aAttachedPads.end() ? k_i32NotFound : i32(it - m_aAttachedPads.begin());
}

CKPadGuid CKInput::GetEnumeratedPadGuid(i32 a_i32Index) const
{
    return u32(a_i32Index) < m_aAttachedPads.size() ? m_aAttachedPads[u32(a_i32Index)].m_Id : CKPadGuid();
}

std::string CKInput::GetPadChoiceName(const CKPadGuid& a_rGuid) const
{
    constexpr std::size_t k_LongestName = 48;
    const i32 index = FindEnumeratedPad(a_rGuid);
    return index == k_i32NotFound ? "_none" : m_aAttachedPads[u32(index)].m_sName.substr(0, k_LongestName);
}

void CKInput::AssignPadChoice(u32 a_ui32Player, i32 a_i32Choice)
{
    AssignPadByGuid(a_ui32Player, GetEnumeratedPadGuid(a_i32Choice - 1));
}

void CKInput::AssignPadByGuid(u32 a_ui32Player, CKPadGuid a_Guid)
{
    if (a_ui32Player >= k_ui32InputPlayerCount)
        return;
    if (const u32 other = 1 - a_ui32Player; a_Guid != CKPadGuid() && m_aOwnPads[other] == a_Guid)
    {
        m_aOwnPads[other] = {};
        SetPad(other, {});
    }
    m_aOwnPads[a_ui32Player] = a_Guid;
    const i32 index = FindEnumeratedPad(a_Guid);
    SetPad(a_ui32Player, index == k_i32NotFound ? CKPadDevice() : CKPadDevice(m_aAttachedPads[u32(index)]));
}

const CKPadDevice& CKInput::GetPad(u32 a_ui32Player) const
{
    static const CKPadDevice s_NoPad;
    return a_ui32Player < k_ui32InputPlayerCount ? m_Devices.m_aPads[a_ui32Player] : s_NoPad;
}

// The player's controls follow: to the pad, or back to the keys.
void CKInput::SetPad(u32 a_ui32Player, const CKPadDevice& a_rPad)
{
    CKPadDevice& rPad = m_Devices.m_aPads[a_ui32Player];
    if (rPad.m_Guid != a_rPad.m_Guid)
    {
        m_pPlatform->Rumble(rPad.m_Guid, 0, 0);
        rPad = a_rPad;
        rPad.Read(m_pPlatform->GetPad(rPad.m_Guid));
        rPad.m_Buttons.IgnoreAllUntilReleased(CKInputCodes::k_ui32AllGroups); // the press that chose it, or woke it
    }
    ForControls(
        [&](CKInputControl& a_rControl)
        {
            if (a_rControl.m_ui8Player == a_ui32Player)
                a_rControl.SelectBindingSlot(rPad.m_bConnected ? CKInputControl::k_PadSlot
                                                               : CKInputControl::k_OwnKeySlot);
        });
}

void CKInput::HandOutSparePads()
{
    EnumeratePads();
    for (const platform::PadInfo& rPad : m_pPlatform->GetPads())
        if (rPad.m_Id != GetPadGuid(0) && rPad.m_Id != GetPadGuid(1))
            HandOut(rPad.m_Id);
}

void CKInput::OnPadAdded(const CKPadGuid& a_rGuid)
{
    EnumeratePads();
    HandOut(a_rGuid);
}

void CKInput::HandOut(const CKPadGuid& a_rGuid)
{
    u32 player = u32(std::ranges::find(m_aOwnPads, a_rGuid) - m_aOwnPads.begin());
    if (player == k_ui32InputPlayerCount)
        player =
            u32(std::ranges::find(m_Devices.m_aPads, false, &CKPadDevice::m_bConnected) - m_Devices.m_aPads.begin());
    if (player == k_ui32InputPlayerCount)
        return;
    AssignPadByGuid(player, a_rGuid);
    if (Pages().m_pGameManager)
        Pages().m_pGameManager->OnPadAdded(player);
}

void CKInput::OnPadRemoved(const CKPadGuid& a_rGuid)
{
    EnumeratePads();
    const auto it = std::ranges::find(m_Devices.m_aPads, a_rGuid, &CKPadDevice::m_Guid);
    if (it == m_Devices.m_aPads.end())
        return;
    const CKPadDevice removed = *it;
    SetPad(u32(it - m_Devices.m_aPads.begin()), {});
    if (Pages().m_pGameManager)
        Pages().m_pGameManager->OnPadRemoved(removed);
}
