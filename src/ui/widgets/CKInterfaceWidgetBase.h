#pragma once

// A button or another thing on a menu screen that the player can reach and change.

#include "core/CKApproach.h"
#include "core/CKBaseObject.h"
#include "core/CKMath.h"

#include <array>
#include <span>

class CFlashHotSpot;
class CKMenuInterfaceBase;
class CWidget2dBase;

class CKInterfaceWidgetBase : public CKClass<CKInterfaceWidgetBase, CKBaseObject, 12, 399>
{
public:
    enum Flag : u8
    {
        k_ActOnRelease = 1 << 0,
        k_Disabled = 1 << 1,
        k_Live = 1 << 2,
        k_Animating = 1 << 3,
        k_Skipped = 1 << 4, // by directions and the pointer
        k_Visible = 1 << 5,
    };
    enum Request : u8
    {
        k_Leave = 0,
        k_Press = 1,
        k_Focus = 2,
        k_Previous = 3, // selectors: the value before. Lists: enter at their end
        k_Next = 4,     // selectors: the value after. Lists: enter at their beginning
    };
    static constexpr u8 k_ui8NoState = 0xFF;
    static constexpr u8 k_ui8NoNeighbour = 0xFF;

    void TransferBody(CKBodyIo& a_rIo) override;

    virtual void Open(bool a_bFocused);
    virtual void Close();
    virtual void Update(f32 a_fSeconds);
    virtual void RequestState(u8 a_ui8Request) {} // Request
    virtual void SetPosition(const CKVector2& a_vPosition) { m_vPosition = a_vPosition; }
    virtual CKVector2 GetPosition() const { return m_vPosition; }
    virtual void ApplyFade(bool a_bIdle) {} // as it looks without the focus
    virtual void Show() { m_ui8WidgetFlags |= k_Visible; }
    virtual void Hide() { m_ui8WidgetFlags &= ~k_Visible; }
    virtual void RestartAppearance() {}
    virtual bool IsAppearanceDelayOver() const { return true; }
    virtual u8 GetNeighbour(u32 a_ui32Direction) const;
    virtual void Render(const CKTimer& a_rTimer) {}
    // For the pointer. Selectors and lists have parts of their own.
    virtual bool IsAt(const CKVector2& a_vPointer) const { return false; }
    virtual bool HasParts() const { return false; }
    virtual u8 ChooseRequest(const CKVector2& a_vPointer, u8 a_ui8Direction) { return k_Focus; } // to take the focus
    virtual void SetDisabled(bool a_bDisabled);
    virtual f32 GetAppearanceDelay() const { return 0.0f; }
    virtual void SetAppearanceDelay(f32 a_fSeconds) {}

    void SetFade(f32 a_fTarget, f32 a_fSpeed, bool a_bImmediate);
    bool HasFlag(u8 a_ui8Flag) const { return m_ui8WidgetFlags & a_ui8Flag; }
    void SetFlag(u8 a_ui8Flag, bool a_bOn)
    {
        m_ui8WidgetFlags = static_cast<u8>(a_bOn ? m_ui8WidgetFlags | a_ui8Flag : m_ui8WidgetFlags & ~a_ui8Flag);
    }

    std::array<u8, 4> m_aui8Neighbours = {}; // by direction, indices on the screen
    u8 m_ui8WidgetFlags = 0;                 // Flag
    CKMenuInterfaceBase* m_pOwnerMenu = nullptr;
    f32 m_fPressTime = 0.0f; // how long a shortcut shows it pressed
    u8 m_ui8State = k_ui8NoState;
    CKVector2 m_vPosition;
    CKApproach m_Fade = {1.0f, 1.0f, 1.0f}; // 1: opaque
    CFlashHotSpot* m_pLayout = nullptr;     // the place on the movie that it follows

protected:
    // Beside that place.
    void PlaceOnLayout(const CWidget2dBase* a_pWidget, const CKVector2& a_vPosition) const;
    static bool IsOn(const CWidget2dBase* a_pWidget, const CKVector2& a_vPointer);
    static void ShowWidgets(std::span<CWidget2dBase* const> a_apWidgets, bool a_bShow);
};
