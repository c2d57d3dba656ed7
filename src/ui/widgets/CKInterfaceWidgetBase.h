#pragma once

// A button or another thing on a menu screen that the player can reach and change.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

#include <array>

class CFlashHotSpot;
class CKMenuInterfaceBase;

class CKInterfaceWidgetBase : public CKClass<CKInterfaceWidgetBase, CKBaseObject, 12, 399>
{
public:
    enum Flag : u8
    {
        k_ActOnRelease = 1 << 0,
        k_Disabled = 1 << 1,
        k_Live = 1 << 2,
        k_Animating = 1 << 3,
        k_ClearedByOpen = 1 << 4,
        k_Visible = 1 << 5,
    };
    enum Request : u8
    {
        k_Leave = 0,
        k_Press = 1,
        k_Focus = 2,
    };
    static constexpr u8 k_ui8NoState = 0xFF;

    void TransferBody(CKBodyIo& a_rIo) override;

    virtual void Open();
    virtual void Close();
    virtual void Update(const CKTimer& a_rTimer);
    virtual void RequestState(u8 a_ui8Request) {} // Request; derived classes add theirs
    virtual void SetPosition(const CKVector2& a_vPosition) { m_vPosition = a_vPosition; }
    virtual CKVector2 GetPosition() const { return m_vPosition; }
    virtual void ApplyFade(bool a_bImmediate) {}
    virtual void Show() { m_ui8WidgetFlags |= k_Visible; }
    virtual void Hide() { m_ui8WidgetFlags &= ~k_Visible; }
    virtual void RestartAppearance() {}
    virtual bool IsAppearanceDelayOver() const { return true; }
    virtual u8 GetNeighbour(u32 a_ui32Direction) const;
    virtual void Render(const CKTimer& a_rTimer) {}
    virtual void SetDisabled(bool a_bDisabled);
    virtual f32 GetAppearanceDelay() const { return 0.0f; }
    virtual void SetAppearanceDelay(f32 a_fSeconds) {}

    void SetFade(f32 a_fTarget, f32 a_fSpeed, bool a_bImmediate); // 1: opaque
    bool HasFlag(u8 a_ui8Flag) const { return m_ui8WidgetFlags & a_ui8Flag; }

    std::array<u8, 4> m_aui8Neighbours = {}; // by direction, indices on the screen
    u8 m_ui8WidgetFlags = 0;                 // Flag
    CKMenuInterfaceBase* m_pOwnerMenu = nullptr;
    f32 m_fPressTime = 0.0f; // how long a shortcut shows it pressed
    u8 m_ui8State = k_ui8NoState;
    CKVector2 m_vPosition;
    f32 m_fFadeTarget = 1.0f;
    f32 m_fFadeSpeed = 1.0f;
    f32 m_fFade = 1.0f;
    CFlashHotSpot* m_pLayout = nullptr; // the place on the movie that it follows
};
