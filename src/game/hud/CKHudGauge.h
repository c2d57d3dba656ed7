#pragma once

// A bar of a display with an icon beside it. It flies to the hero who uses it up, warns when little is left, and
// sparkles where it grows.

#include "core/CKApproach.h"
#include "game/hud/CKBarGaugeSetting.h"

class CKHeroAccess;
class CKMenuInterfaceBase;

class CKHudGauge
{
public:
    struct Parts // of the display's tables
    {
        u8 m_ui8Bar;
        u8 m_ui8Icon;
        u8 m_ui8Place;
        u8 m_ui8Show;
        u8 m_ui8Hide;
        u8 m_ui8Raised; // marker groups
        u8 m_ui8Warning;
        bool m_bFromRight = false;
        bool m_bSticks = false; // to the hero, once it has arrived
    };

    CKHudGauge(CKMenuInterfaceBase& a_rDisplay, const Parts& a_rParts);
    void TransferBody(CKBodyIo& a_rIo);

    void Reset(); // the display opens
    void Show();
    void Hide();
    bool IsShown() const { return m_bShown; }
    // Parts of the whole bar: what is left, how much there may be, and the middle of what has just been added.
    void SetFill(f32 a_fFill, bool a_bLow);
    void SetRoom(f32 a_fRoom);
    void Sparkle(f32 a_fMiddle);

    // Once a frame. While it isn't in use, it goes home.
    void Update(f32 a_fSeconds, const CKHeroAccess* a_pHero, bool a_bInUse);

    std::array<CKBarGaugeSetting, 2> m_aSettings; // fill, frame
    f32 m_fWidth = 1.0f;                          // of its place in the movie
    f32 m_fIconScale = 1.0f;

private:
    CKVector3 GetWayTo(const CKHeroAccess& a_rHero) const;
    void Warn(bool a_bOn);

    CKMenuInterfaceBase& m_rDisplay;
    const Parts m_Parts;
    bool m_bShown = false;
    bool m_bWarns = false;
    bool m_bArrived = false; // and sticks there
    f32 m_fRoom = 1.0f;
    CKSmoothedPoint m_Way; // from home
};
