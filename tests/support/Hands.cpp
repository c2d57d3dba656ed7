#include "tests/support/Hands.h"

#include "platform/Window.h"

#include <SDL.h>

#include <cmath>

using platform::PadAxis;
using platform::PadButton;

static void SendKey(platform::Key a_eKey, u32 a_ui32Type)
{
    SDL_Event event = {.type = a_ui32Type};
    event.key.keysym.scancode = SDL_Scancode(a_eKey);
    SDL_PushEvent(&event);
}

void PressKey(platform::Key a_eKey)
{
    SendKey(a_eKey, SDL_KEYDOWN);
}

void ReleaseKey(platform::Key a_eKey)
{
    SendKey(a_eKey, SDL_KEYUP);
}

void TapKey(platform::Key a_eKey)
{
    PressKey(a_eKey);
    ReleaseKey(a_eKey);
}

void MoveMouse(platform::Window& a_rWindow, i32 a_i32X, i32 a_i32Y, i32 a_i32MoveX, i32 a_i32MoveY)
{
    SDL_Event event = {.type = SDL_MOUSEMOTION};
    event.motion.windowID = SDL_GetWindowID(a_rWindow.GetHandle());
    event.motion.x = a_i32X;
    event.motion.y = a_i32Y;
    event.motion.xrel = a_i32MoveX;
    event.motion.yrel = a_i32MoveY;
    SDL_PushEvent(&event);
}

void ClickMouse(platform::MouseButton a_eButton)
{
    for (const u32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP})
    {
        SDL_Event event = {.type = type};
        event.button.button = u8(a_eButton);
        SDL_PushEvent(&event);
    }
}

VirtualPad::VirtualPad(Kind a_eKind)
{
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
    SDL_VirtualJoystickDesc description = {};
    description.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
    const bool bCommon = a_eKind == Kind::Common;
    description.type = bCommon ? SDL_JOYSTICK_TYPE_GAMECONTROLLER : SDL_JOYSTICK_TYPE_UNKNOWN;
    description.naxes = bCommon ? u16(PadAxis::Count) : 4;
    description.nbuttons = bCommon ? u16(PadButton::Count) : 12;
    description.userdata = this;
    description.Rumble = [](void* a_pSelf, u16 a_ui16Strong, u16 a_ui16Weak)
    {
        static_cast<VirtualPad*>(a_pSelf)->m_ui8StrongMotor = u8(a_ui16Strong >> 8);
        static_cast<VirtualPad*>(a_pSelf)->m_ui8WeakMotor = u8(a_ui16Weak >> 8);
        return 0;
    };
    m_pStick = SDL_JoystickOpen(SDL_JoystickAttachVirtualEx(&description));
    if (!bCommon)
        return;
    Move(PadAxis::LeftTrigger, 0.0f);
    Move(PadAxis::RightTrigger, 0.0f);
}

VirtualPad::~VirtualPad()
{
    for (i32 i = 0; i < SDL_NumJoysticks(); ++i)
        if (SDL_JoystickGetDeviceInstanceID(i) == SDL_JoystickInstanceID(m_pStick))
            SDL_JoystickDetachVirtual(i);
    SDL_JoystickClose(m_pStick);
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

void VirtualPad::Tap(PadButton a_eButton)
{
    Press(a_eButton);
    Release(a_eButton);
}

void VirtualPad::Move(PadAxis a_eAxis, f32 a_fValue)
{
    const bool bTrigger = a_eAxis >= PadAxis::LeftTrigger; // uses the whole of its axis
    const f32 position = bTrigger ? a_fValue * 2.0f - 1.0f : a_fValue;
    SDL_JoystickSetVirtualAxis(m_pStick, i32(a_eAxis), i16(std::floor(position * 32767.5f)));
    SDL_PumpEvents();
}

void VirtualPad::SetButton(PadButton a_eButton, bool a_bDown)
{
    SDL_JoystickSetVirtualButton(m_pStick, i32(a_eButton), a_bDown);
    SDL_PumpEvents();
}
