#pragma once

// The keyboard, the mouse and the two players' pads, as they are in this frame.

#include "core/CKMath.h"
#include "input/CKInputBinding.h"
#include "input/CKPadDevice.h"

#include <bitset>

class CKInputDevices
{
public:
    // Not (-1, -1): menus park their hidden arrows there.
    static constexpr CKVector2 k_vOffScreen = {-2.0f, -2.0f};

    enum Activity : u8
    {
        k_KeyboardUsed = 1 << 0,
        k_MouseUsed = 1 << 1,
        k_PadUsed = 1 << 2,
    };

    void FeedKey(platform::Key a_eKey, bool a_bDown); // counts from the next poll
    void ReleaseKeys() { m_KeysDown.reset(); }
    void Poll(platform::InputDevices& a_rPlatform, bool a_bFreePointer, f32 a_fSeconds); // since the last poll

    u8 GetLevel(CKInputBinding a_Binding, u32 a_ui32Player, CKControlGroup a_eGroup) const;
    void IgnoreUntilReleased(CKInputBinding a_Binding, u32 a_ui32Player, CKControlGroup a_eGroup);
    void IgnoreAllUntilReleased(u32 a_ui32GroupMask);
    void Clear(); // nothing that was pressed up to now counts any more

    CKInputCodes m_Keys{u32(platform::Key::Count)};
    std::array<CKPadDevice, k_ui32InputPlayerCount> m_aPads;
    u8 m_ui8Activity = 0;
    // From the left and from the bottom, 0 to 1. Off the screen until the mouse moves, and again once a key or a pad is
    // used: a resting pointer would keep the focus of a menu.
    CKVector2 m_vPointer = k_vOffScreen;

private:
    using KeyBits = std::bitset<u32(platform::Key::Count)>;

    void ReadKeys();
    void ReadMouse(const platform::MouseState& a_rMouse, f32 a_fSeconds);
    void PlacePointer(const platform::MouseState& a_rMouse, bool a_bFree);
    template <class Self>
    static auto* FindCodes(Self& a_rSelf, CKInputBinding::Kind a_eKind, u32 a_ui32Player);

    KeyBits m_KeysDown;
    KeyBits m_KeysPressed; // since the last poll
    KeyBits m_KeysPolled;
    CKInputCodes m_MouseButtons{u32(platform::MouseButton::Extra2) + 1};
    CKInputCodes m_MouseMotion{u32(CKInputBinding::Motion::Count)};
};
