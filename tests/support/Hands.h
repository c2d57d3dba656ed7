#pragma once

// A player's hands. What they do goes into the system's event queue, and reaches the engine with its next frame by the
// same way as a real key or pad:
//
//     TapKey(Key::Space);
//     engine.StepFrame();

#include "platform/InputDevices.h"
#include "platform/Keys.h"

struct _SDL_Joystick;
namespace platform
{
class Window;
}

void PressKey(platform::Key a_eKey);
void ReleaseKey(platform::Key a_eKey);
void TapKey(platform::Key a_eKey); // down and up between two frames

// To a pixel of the window, by so many to the right and down.
void MoveMouse(platform::Window& a_rWindow, i32 a_i32X, i32 a_i32Y, i32 a_i32MoveX, i32 a_i32MoveY);
void ClickMouse(platform::MouseButton a_eButton);

// A pad, plugged in as long as it lives. Make it after the engine, and step a frame before using it.
class VirtualPad
{
public:
    enum class Kind : u8
    {
        Common,
        Unknown, // has twelve buttons and two sticks, and nobody knows which is which
    };

    explicit VirtualPad(Kind a_eKind = Kind::Common);
    ~VirtualPad();
    VirtualPad(const VirtualPad&) = delete;
    VirtualPad& operator=(const VirtualPad&) = delete;

    void Press(platform::PadButton a_eButton) { SetButton(a_eButton, true); }
    void Release(platform::PadButton a_eButton) { SetButton(a_eButton, false); }
    void Tap(platform::PadButton a_eButton);
    void Move(platform::PadAxis a_eAxis, f32 a_fValue); // sticks -1 to 1, right and down; triggers 0 to 1

    // What the hands feel.
    u8 m_ui8StrongMotor = 0;
    u8 m_ui8WeakMotor = 0;

private:
    void SetButton(platform::PadButton a_eButton, bool a_bDown);

    _SDL_Joystick* m_pStick = nullptr;
};
