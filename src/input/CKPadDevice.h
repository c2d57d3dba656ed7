#pragma once

// A player's pad. While the player has none, it stands for a complete pad that nobody touches.

#include "input/CKInputCodes.h"
#include "platform/InputDevices.h"

// Names a pad across starts of the program; all zero: none.
using CKPadGuid = platform::DeviceId;

class CKPadDevice
{
public:
    CKPadDevice() = default;
    explicit CKPadDevice(const platform::PadInfo& a_rInfo);

    i32 CountButtons() const { return m_i32ButtonCount; }
    void Read(const platform::PadState& a_rState);

    CKPadGuid m_Guid;
    bool m_bConnected = false;
    bool m_bLeftStick = true;
    bool m_bRightStick = true;
    CKInputCodes m_Buttons{u32(platform::PadButton::Count)};
    CKInputCodes m_HalfAxes{u32(platform::PadAxis::Count) * 2};

private:
    i32 m_i32ButtonCount = 16;
};
