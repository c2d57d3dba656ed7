#include "input/CKInput.h"

#include "core/CKClock.h"
#include "core/CKYellowPages.h"
#include "input/CKVibrationData.h"

#include <algorithm>

static f32 GetRealTimeIn(f32 a_fSeconds)
{
    return Pages().m_pClock->GetTimer().m_afTime[CKTimer::k_RealTime] + a_fSeconds;
}

void CKInput::SetVibrationEnabled(bool a_bEnabled)
{
    m_bVibrationEnabled = a_bEnabled;
    if (!a_bEnabled)
        StopAllVibrations();
}

void CKInput::StartVibration(const CKVibrationData& a_rData)
{
    const bool bTimed = a_rData.m_eMode == CKVibrationData::k_Timed;
    AddVibration({a_rData.m_pOwner, a_rData.m_ui8Key, a_rData.m_ui8Pad, a_rData.m_ui8StrongMotor,
                  a_rData.m_ui8WeakMotor, bTimed ? std::optional(GetRealTimeIn(a_rData.m_fDuration)) : std::nullopt});
}

void CKInput::StartTimedVibration(const CKBaseObject* a_pOwner, u32 a_ui32Key, u32 a_ui32Pad, u32 a_ui32Motor,
                                  u8 a_ui8Strength, f32 a_fSeconds)
{
    Vibration vibration = {a_pOwner, a_ui32Key, a_ui32Pad, 0, 0, GetRealTimeIn(a_fSeconds)};
    (a_ui32Motor == 0 ? vibration.m_ui8Strong : vibration.m_ui8Weak) = a_ui8Strength;
    AddVibration(vibration);
}

void CKInput::AddVibration(const Vibration& a_rVibration)
{
    const u32 pad = a_rVibration.m_ui32Pad;
    if (!m_bVibrationEnabled || (pad >= k_ui32InputPlayerCount && pad != CKVibrationData::k_ui8AllPads))
        return;
    StopVibration(a_rVibration.m_pOwner, a_rVibration.m_ui32Key);
    if (m_aVibrations.size() < k_MaximumVibrations)
        m_aVibrations.push_back(a_rVibration);
}

void CKInput::StopVibration(const CKBaseObject* a_pOwner, u32 a_ui32Key)
{
    std::erase_if(m_aVibrations, [=](const Vibration& a_rVibration)
                  { return a_rVibration.m_pOwner == a_pOwner && a_rVibration.m_ui32Key == a_ui32Key; });
}

// At once: a level may be loaded before the next frame.
void CKInput::StopAllVibrations()
{
    m_aVibrations.clear();
    for (const CKPadDevice& rPad : m_Devices.m_aPads)
        m_pPlatform->Rumble(rPad.m_Guid, 0, 0);
}

// Each motor follows the strongest vibration. Those without an end rest while the game stands.
void CKInput::UpdateVibrations(const CKTimer& a_rTimer)
{
    const f32 now = a_rTimer.m_afTime[CKTimer::k_RealTime];
    std::erase_if(m_aVibrations, [=](const Vibration& a_rVibration)
                  { return a_rVibration.m_EndTime && !(now < *a_rVibration.m_EndTime); });
    for (u32 pad = 0; pad < k_ui32InputPlayerCount; ++pad)
    {
        u8 strong = 0;
        u8 weak = 0;
        for (const Vibration& rVibration : m_aVibrations)
            if ((rVibration.m_ui32Pad == pad || rVibration.m_ui32Pad == CKVibrationData::k_ui8AllPads) &&
                (rVibration.m_EndTime || a_rTimer.IsRunning()))
            {
                strong = std::max(strong, rVibration.m_ui8Strong);
                weak = std::max(weak, rVibration.m_ui8Weak);
            }
        m_pPlatform->Rumble(GetPadGuid(pad), strong, weak);
    }
}
