#pragma once

// Moves both players' focus over the widgets of a screen, and presses them: by directions, shortcuts and the pointer.

#include "core/CKMath.h"
#include "input/CKInputActions.h"

#include <array>

class CKInterfaceWidgetBase;
class CKMenuInterfaceBase;

enum CKMenuDirection : u8 // also the order of a widget's neighbours
{
    k_MenuUp,
    k_MenuDown,
    k_MenuLeft,
    k_MenuRight,
    k_MenuDirectionCount,
    k_NoMenuDirection = 255
};

class CKMenuFocus
{
public:
    static constexpr u8 k_ui8None = 255;

    explicit CKMenuFocus(CKMenuInterfaceBase& a_rScreen) : m_rScreen(a_rScreen) {}

    void Reset();                 // to the screen's default focus
    void MoveAll(u8 a_ui8Widget); // both players'
    void Lock(f32 a_fSeconds) { m_fInputLockTime = a_fSeconds; }
    bool IsLocked() const { return m_fInputLockTime > 0.0f; }
    void Navigate(f32 a_fSeconds); // once a frame; also updates the widgets

    // Of the first player who drives the menus; a list reads the frame's direction and uses it up.
    u8 GetFirstPadDirection() const;
    void SetFirstPadDirection(u8 a_ui8Direction);

    // A menu action of the player is down; "back" also by its second button.
    static bool IsActionDown(u32 a_ui32Pad, u8 a_ui8Action);
    static bool IsPlayKeyDown(u32 a_ui32Pad); // one that he jumps or strikes with

    std::array<u8, k_ui32InputPlayerCount> m_aui8Focus = {}; // the widget; k_ui8None

private:
    struct Pad
    {
        u8 m_ui8Direction = k_NoMenuDirection; // in this frame
        f32 m_fRepeatTimer = 0.0f;
        f32 m_fPressTime = 0.0f;   // until the pressed widget has the mere focus again
        bool m_bPressHeld = false; // the button is still down, and presses nothing more
    };

    bool MayRead(f32 a_fSeconds);
    static u8 FindDirection(u32 a_ui32Pad);
    void UpdateWidgets(f32 a_fSeconds) const;
    CKInterfaceWidgetBase* GetFocused(u32 a_ui32Pad) const;
    void ReadDirection(u32 a_ui32Pad, f32 a_fSeconds);

    bool StepShortcut(f32 a_fSeconds);
    bool HandleShortcuts(u32 a_ui32Pad, f32 a_fSeconds);
    bool HandleValidate(u32 a_ui32Pad, f32 a_fSeconds);
    bool FollowClick(u32 a_ui32Pad); // false: it has hit nothing
    void PressFocused(u32 a_ui32Pad, bool a_bSidePress);
    bool IsSidePress(u32 a_ui32Pad) const;

    void MoveFocus(u32 a_ui32Pad);
    u8 FindWidgetUnderPointer(u32 a_ui32Pad) const;
    u8 FindNeighbour(u32 a_ui32Pad) const;

    CKMenuInterfaceBase& m_rScreen;
    std::array<Pad, k_ui32InputPlayerCount> m_aPads;
    u8 m_ui8ShortcutWidget = k_ui8None; // being pressed
    f32 m_fShortcutTimer = 0.0f;
    f32 m_fInputLockTime = 0.0f;
};
