#pragma once

// Moves both players' focus over the widgets of a screen, and presses them: by directions, shortcuts and the pointer.

#include "core/CKTypes.h"
#include "input/CKInputActions.h"

#include <array>

class CKInterfaceWidgetBase;
class CKMenuInterfaceBase;
struct CKTimer;

enum CKMenuDirection : u8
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

    void Reset(); // the screen's layout begins anew
    void Start(); // with the screen's default focus
    void Lock(f32 a_fSeconds) { m_fInputLockTime = a_fSeconds; }
    void Navigate(f32 a_fSeconds);

    // Of the first player who drives the menus; a list reads the frame's direction and uses it up.
    u8 GetFirstPadDirection() const;
    void SetFirstPadDirection(u8 a_ui8Direction);

    std::array<u8, k_ui32InputPlayerCount> m_aui8Focus = {}; // the widget; k_ui8None

private:
    struct Press
    {
        f32 m_fTimeLeft = 0.0f;
        bool m_bHeld = false; // the button that pressed is still down
    };

    CKMenuInterfaceBase& m_rScreen;
    std::array<u8, k_ui32InputPlayerCount> m_aui8Direction = {k_NoMenuDirection, k_NoMenuDirection};
    std::array<f32, k_ui32InputPlayerCount> m_afRepeatTimer = {};
    std::array<Press, k_ui32InputPlayerCount> m_aPresses;
    f32 m_fShortcutTimer = 0.0f;
    u8 m_ui8ShortcutWidget = 0;
    f32 m_fInputLockTime = 0.0f;
};
