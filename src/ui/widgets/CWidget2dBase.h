#pragma once

// A flat thing in front of the scene, in the list of a CScene2d. Positions go from 0 to 1, from the lower left corner
// of the picture.

#include "core/CKBaseObject.h"
#include "ui/CRect2d.h"

class CBillboardPart2d;
class CScene2d;
class CTextPart2d;
struct CEvent2d;

class CWidget2dBase : public CKClass<CWidget2dBase, CKBaseObject, 13, 9>
{
public:
    enum Kind : u8
    {
        k_Text = 1,
        k_GroupButton = 2, // one of a group that can be selected
        k_Picture = 3,
    };
    enum Flag : u8
    {
        k_Pinned = 1 << 0, // stays as it is when all are shown or hidden
        k_Visible = 1 << 1,
        k_Selected = 1 << 2,
    };
    enum HAlign : u8 // what the position is of the widget
    {
        k_Left,
        k_Centre,
        k_Right,
    };
    enum VAlign : u8
    {
        k_Top,
        k_Middle,
        k_Bottom,
    };

    void Unload() override { Reset(); }
    void TransferBody(CKBodyIo& a_rIo) override;

    virtual void SetOwner(CScene2d* a_pOwner) { m_pOwner = a_pOwner; }
    virtual void Reset();
    virtual void OnNotify(CEvent2d& a_rEvent) {}
    virtual void Pin() { m_ui8Flags |= k_Pinned; }
    virtual void Unpin() { m_ui8Flags &= ~k_Pinned; }
    virtual void Show() { m_ui8Flags |= k_Visible; }
    virtual void Hide() { m_ui8Flags &= ~k_Visible; }
    virtual void SetPrev(CWidget2dBase* a_pWidget) { m_pPrev = a_pWidget; }
    virtual void SetNext(CWidget2dBase* a_pWidget) { m_pNext = a_pWidget; }
    virtual void SetPosition(const CKVector2& a_vPosition) { m_vPosition = a_vPosition; }
    virtual CRect2d GetRect() const { return {}; }
    virtual CRect2d GetScreenRect() const; // in pixels, y from the top
    virtual void ScaleBy(const CKVector2& a_vFactor) {}
    virtual void Render(const CKTimer& a_rTimer) {}
    virtual void SetAlpha(u8 a_ui8Alpha) {} // of texts and pictures

    // What it shows; null for others.
    virtual CBillboardPart2d* GetPicture() { return nullptr; }
    virtual CTextPart2d* GetText() { return nullptr; }

    void SetPixelPosition(const CKVector2& a_vPixels); // from the top left
    bool IsPinned() const { return m_ui8Flags & k_Pinned; }
    bool IsVisible() const { return m_ui8Flags & k_Visible; }
    bool IsSelected() const { return m_ui8Flags & k_Selected; }
    bool IsDrawn() const { return IsVisible() && !m_bCovered; }

    Kind m_eKind = Kind();
    u8 m_ui8Flags = 0; // Flag
    HAlign m_eHAlign = k_Left;
    VAlign m_eVAlign = k_Top;
    bool m_bCovered = false; // not drawn although it is visible: what it follows in a movie isn't seen
    CScene2d* m_pOwner = nullptr;
    CWidget2dBase* m_pPrev = nullptr;
    CWidget2dBase* m_pNext = nullptr;
    CKVector2 m_vPosition;
    f32 m_fAngle = 0.0f; // in degrees, counter-clockwise
    CKVector2 m_vScale = {1.0f, 1.0f};
};
