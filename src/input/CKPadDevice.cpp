#include "input/CKPadDevice.h"

#include "input/CKInputBinding.h"

#include <algorithm>
#include <limits>

CKPadDevice::CKPadDevice(const platform::PadInfo& a_rInfo)
    : m_Guid(a_rInfo.m_Id)
    , m_bConnected(true)
    , m_bLeftStick(a_rInfo.m_bLeftStick)
    , m_bRightStick(a_rInfo.m_bRightStick)
    , m_i32ButtonCount(a_rInfo.m_i32ButtonCount)
{
}

void CKPadDevice::Read(const platform::PadState& a_rState)
{
    for (u32 i = 0; i < m_Buttons.GetCount(); ++i)
        m_Buttons.SetDown(i, a_rState.IsDown(platform::PadButton(i)));

    constexpr i32 k_i32Reach = std::numeric_limits<i16>::max();
    for (u32 i = 0; i < a_rState.m_ai16Axes.size(); ++i)
        for (const bool bPositive : {false, true})
        {
            const CKInputBinding half(platform::PadAxis(i), bPositive);
            const i32 deflection = std::clamp(a_rState.m_ai16Axes[i] * (bPositive ? 1 : -1), 0, k_i32Reach);
            const u8 level = u8((deflection * CKInputCodes::k_ui8Full + k_i32Reach / 2) / k_i32Reach);
            m_HalfAxes.SetLevel(half.m_ui16Code, level < half.GetFilterLevel() ? 0 : level);
        }
}
