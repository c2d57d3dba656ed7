#pragma once

#include "core/CKTypes.h"

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace platform
{

// Names a pad across starts of the program. Two equal pads have two ids; all zero: none.
struct DeviceId
{
    std::array<u8, 16> m_aui8Bytes{};

    bool operator==(const DeviceId&) const = default;
};

enum class PadButton : u8
{
    South,
    East,
    West,
    North,
    Back,
    Guide,
    Start,
    LeftStick,
    RightStick,
    LeftShoulder,
    RightShoulder,
    Up,
    Down,
    Left,
    Right,
    Count,
};

enum class PadAxis : u8
{
    LeftX,
    LeftY, // down is positive
    RightX,
    RightY,
    LeftTrigger, // 0 to 32767
    RightTrigger,
    Count,
};

enum class MouseButton : u8
{
    Left = 1,
    Middle,
    Right,
    Extra1,
    Extra2,
};

struct PadInfo
{
    DeviceId m_Id;
    std::string m_sName;
    i32 m_i32ButtonCount = 0;
    bool m_bLeftStick = false;
    bool m_bRightStick = false;
};

// The buttons that count as down in an update, so that every press is seen: a short one lasts for one update, and one
// that follows another at once waits in a_rPressed for the next. Bits: a number or a bit set.
template <class Bits>
Bits TakeButtons(const Bits& a_rLastUpdate, const Bits& a_rDown, Bits& a_rPressed)
{
    const Bits taken = a_rDown | a_rPressed;
    a_rPressed &= a_rLastUpdate;
    return taken & ~a_rPressed;
}

// A button or a trigger counts as down in one update at least, however short the press.
struct PadState
{
    bool m_bConnected = false;
    u32 m_ui32Buttons = 0; // bit n: PadButton n
    std::array<i16, std::size_t(PadAxis::Count)> m_ai16Axes{};

    bool IsDown(PadButton a_eButton) const { return m_ui32Buttons >> u32(a_eButton) & 1; }
};

struct MouseState
{
    i32 m_i32MoveX = 0; // pixels since the last update, right and down
    i32 m_i32MoveY = 0;
    u32 m_ui32Buttons = 0; // bit n - 1: MouseButton n
    bool m_bInWindow = false;
    f32 m_fX = 0.0f; // pointer in the window, 0 to 1 from the left and from the top
    f32 m_fY = 0.0f;

    bool IsDown(MouseButton a_eButton) const { return m_ui32Buttons >> (u32(a_eButton) - 1) & 1; }
};

// Mouse and pads; keys come from the window. Main thread only.
class InputDevices
{
public:
    static constexpr std::size_t k_MaximumPads = 4;

    virtual ~InputDevices() = default;
    virtual void Update() = 0;                  // once a frame, takes over what happened since; pads come and go here
    virtual std::vector<PadInfo> GetPads() = 0; // at most four, in the order in which they came
    virtual PadState GetPad(const DeviceId& a_rId) = 0; // all released when there is no such pad
    virtual MouseState GetMouse() = 0;
    virtual void Rumble(const DeviceId& a_rId, u8 a_ui8Strong, u8 a_ui8Weak) = 0; // until changed
    virtual void CaptureMouse(bool a_bCapture) = 0; // captured: the pointer stays, only its motion counts
    virtual void SetActive(bool a_bActive) = 0;     // inactive: everything released, motors stand still

    // From Update. The pads that are there from the start aren't announced.
    std::function<void(const DeviceId&)> m_OnPadAdded;
    std::function<void(const DeviceId&)> m_OnPadRemoved;
};

std::unique_ptr<InputDevices> CreateInputDevices();

} // namespace platform
