#pragma once

// A list of a menu page that shows some of its entries at a time. An arrow at either end appears while there is more to
// see, and scrolls when it is pressed. To its page, the list is one widget.

#include "ui/widgets/CKInterfaceWidgetBase.h"
#include "ui/widgets/CKWidgetLooks.h"

class CKInterfaceScrollingMenu : public CKClass<CKInterfaceScrollingMenu, CKInterfaceWidgetBase, 12, 398>
{
public:
    enum ArrowState : u8
    {
        k_Idle,
        k_IdleDisabled,
        k_Focused,
        k_FocusedDisabled,
        k_Pressed,
        k_ArrowStateCount
    };
    enum Axis : u32
    {
        k_Along,
        k_Down,
    };
    enum Side : u8
    {
        k_First, // towards the start of the list
        k_Last,
        k_SideCount
    };
    static constexpr i32 k_i32NoItem = -1;

    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;

    void Open(bool a_bFocused) override;
    void Close() override;
    void Update(f32 a_fSeconds) override;
    void RequestState(u8 a_ui8Request) override;
    void SetPosition(const CKVector2& a_vPosition) override;
    void ApplyFade(bool a_bIdle) override;
    void Show() override;
    void Hide() override;
    bool IsAppearanceDelayOver() const override { return m_fDelayLeft <= 0.0f; }
    u8 GetNeighbour(u32 a_ui32Direction) const override; // only at an end: inside, the list itself moves the focus
    bool IsAt(const CKVector2& a_vPointer) const override;
    bool HasParts() const override { return true; }
    u8 ChooseRequest(const CKVector2& a_vPointer, u8 a_ui8Direction) override;
    void SetDisabled(bool a_bDisabled) override;
    f32 GetAppearanceDelay() const override { return m_fAppearanceDelay; }
    void SetAppearanceDelay(f32 a_fSeconds) override { m_fAppearanceDelay = a_fSeconds; }

    void ScrollTo(i32 a_i32First);
    void FocusItem(i32 a_i32Item);
    bool HasArrow(std::size_t a_Side) const; // there is more to see on that side

    i32 GetFocusedItem() const { return m_i32FocusedItem; }
    CKInterfaceWidgetBase* GetItem(i32 a_i32Item) const; // null when there is none

    struct ArrowSide
    {
        std::array<CWidget2dBase*, 2> m_apPictures = {};
        std::array<CKGrowingSize, 2> m_aSizes;
        f32 m_fOffset = 0.0f;
        u8 m_ui8State = k_ui8NoState;
        bool m_bShown = false;
    };

    std::array<ArrowSide, k_SideCount> m_aSides;
    std::array<CKArrowLook, k_ArrowStateCount> m_aArrowStates;
    Axis m_eAxis = k_Down;
    f32 m_fBaseOffset = 0.0f;            // of the window's centre
    f32 m_fItemSpeed = 1.0f;             // at which an arrow's first picture changes its width
    CKSoundList* m_pSoundList = nullptr; // arrows: focus, refusal, press
    f32 m_fAppearanceDelay = 0.0f;
    std::vector<CKInterfaceWidgetBase*> m_aItems;
    f32 m_fItemFadeSpeed = 1.0f;
    CKApproach m_Scroll;
    f32 m_fItemSpacing = 0.1f;
    u32 m_ui32NumVisible = 1;

private:
    i32 GetLastItem() const { return static_cast<i32>(m_aItems.size()) - 1; }
    bool HasFocus(std::size_t a_Side) const;
    bool IsArrowAt(std::size_t a_Side, const CKVector2& a_vPointer) const;
    i32 FindItemAt(const CKVector2& a_vPointer) const;
    CKVector2 GetPlace(f32 a_fAlong) const;

    void SetArrowState(std::size_t a_Side, u8 a_ui8State);
    void ShowArrow(std::size_t a_Side, bool a_bShow);
    void FocusArrow(std::size_t a_Side);
    void EnterAt(std::size_t a_Side);
    void PlaceItems(bool a_bAnimated);
    void MoveFocus(u8 a_ui8Direction);
    bool StepArrows(f32 a_fSeconds);

    u8 m_ui8FocusedSide = k_First;
    i32 m_i32FocusedItem = k_i32NoItem;
    i32 m_i32FirstVisible = 0;
    i32 m_i32LastVisible = 0;
    bool m_bHasInput = false;
    f32 m_fDelayLeft = 0.0f;
};
