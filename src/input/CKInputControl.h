#pragma once

// The input behind one action of one player: what it is bound to, and how it stands in this frame.

#include "input/CKInputActions.h"
#include "input/CKInputBinding.h"

class CKInputDevices;

class CKInputControl
{
public:
    // The active slot is read, and beside it always the mouse and the mirror: keys work beside a pad.
    enum Slot : u8
    {
        k_PadSlot,
        k_DefaultKeySlot,
        k_MouseSlot,
        k_OwnKeySlot, // the player's choice
        k_MirrorSlot, // a copy of the key in force
        k_SlotCount
    };

    void SelectBindingSlot(u32 a_ui32Slot); // unless nothing is bound there
    void CopyBindingSlot(u32 a_ui32From, u32 a_ui32To);
    void SetOwnKey(CKInputBinding a_Key); // in force at once
    CKInputBinding GetActiveBinding() const { return m_aSlots[m_eActiveSlot]; }
    std::array<CKInputBinding, 3> GetBindingsInForce() const;

    u8 ReadLevel(const CKInputDevices& a_rDevices) const;
    // A muted control reads as released, and doesn't take a press that began meanwhile for a new one later.
    void Update(const CKInputDevices& a_rDevices, f32 a_fSeconds, bool a_bMuted);
    void Reset();

    bool IsDown() const { return m_fHeldTime > 0.0f; }
    bool IsPressed() const { return m_bPressed; } // went down in this frame

    CKControlGroup m_eGroup = k_GameControls;
    u8 m_ui8Player = 0;
    bool m_bPulse = false;             // the state shows a press in its first frame only
    CKInputControl* m_pLent = nullptr; // the other player's, heard here instead
    bool m_bMuted = false;             // whoever it belongs to
    std::array<CKInputBinding, k_SlotCount> m_aSlots;
    Slot m_eActiveSlot = k_DefaultKeySlot;
    u8 m_ui8UserFlag = 0;

    u8 m_ui8State = 0;      // 255: fully pressed
    f32 m_fHeldTime = 0.0f; // real seconds; positive exactly while the control is down

private:
    bool m_bPressed = false;
    bool m_bInputDown = false; // muted or not
};
