#include "ui/widgets/CKInterfaceScrollingMenu.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/widgets/CBillboardPart2d.h"

static const CKClassDescriptor<CKInterfaceScrollingMenu> s_Descriptor;

void CKInterfaceScrollingMenu::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_aSides[k_First].m_apPictures, m_aSides[k_Last].m_apPictures, m_eAxis, m_fBaseOffset,
                 m_aSides[k_First].m_fOffset, m_aSides[k_Last].m_fOffset, m_fItemSpeed);
    for (CKArrowLook& rLook : m_aArrowStates)
        rLook.TransferListBody(a_rIo);
    a_rIo.Fields(m_pSoundList, m_fAppearanceDelay);
    a_rIo.Counted<u32>(m_aItems);
    a_rIo.Fields(m_fItemFadeSpeed, m_Scroll.speed, m_fItemSpacing, m_ui32NumVisible);
    if (!a_rIo.IsReading())
        return;
    std::erase(m_aItems, nullptr);
    std::erase_if(m_aItems, IsA<CKInterfaceScrollingMenu>); // a list in a list could hold itself
    constexpr u32 k_ui32Most = 255;
    m_ui32NumVisible = std::clamp(m_ui32NumVisible, 1u, k_ui32Most);
}

void CKInterfaceScrollingMenu::Unload()
{
    m_aItems.clear();
    m_aArrowStates = {};
}

void CKInterfaceScrollingMenu::Open(bool a_bFocused)
{
    m_i32FocusedItem = k_i32NoItem;
    if (m_pOwnerMenu)
        m_pOwnerMenu->OnWidgetOpened(*this);
    Super::Open(a_bFocused);
    m_fDelayLeft = m_fAppearanceDelay;
    for (std::size_t i = 0; i < k_SideCount; ++i)
    {
        m_aSides[i].m_ui8State = k_ui8NoState;
        for (CKGrowingSize& rSize : m_aSides[i].m_aSizes)
            rSize.Reset(m_fItemSpeed);
        SetArrowState(i, k_Idle);
    }
    m_ui8State = k_Idle;
    for (CKInterfaceWidgetBase* pItem : m_aItems)
    {
        pItem->SetAppearanceDelay(m_fAppearanceDelay);
        pItem->Open(false);
    }
    ScrollTo(m_i32FirstVisible);
    PlaceItems(false);
    FocusItem(m_i32FirstVisible);
    RequestState(a_bFocused ? k_Focus : k_Leave);
}

void CKInterfaceScrollingMenu::Close()
{
    Super::Close();
    for (CKInterfaceWidgetBase* pItem : m_aItems)
        pItem->Close();
    Hide();
}

CKInterfaceWidgetBase* CKInterfaceScrollingMenu::GetItem(i32 a_i32Item) const
{
    return a_i32Item >= 0 && a_i32Item <= GetLastItem() ? m_aItems[static_cast<u32>(a_i32Item)] : nullptr;
}

bool CKInterfaceScrollingMenu::HasArrow(std::size_t a_Side) const
{
    return m_aSides[a_Side].m_bShown && m_aSides[a_Side].m_apPictures[0];
}

bool CKInterfaceScrollingMenu::HasFocus(std::size_t a_Side) const
{
    return HasArrow(a_Side) && m_ui8FocusedSide == a_Side && m_i32FocusedItem == k_i32NoItem;
}

void CKInterfaceScrollingMenu::SetArrowState(std::size_t a_Side, u8 a_ui8State)
{
    ArrowSide& rSide = m_aSides[a_Side];
    if (rSide.m_ui8State == a_ui8State)
        return;
    const bool bHadFocus = HasFocus(a_Side);
    rSide.m_ui8State = a_ui8State;
    SetFlag(k_Animating, true);
    const CKArrowLook& rLook = m_aArrowStates[a_ui8State];
    if (rSide.m_bShown)
        CKGrowingSize::GrowTogether(
            std::array<CKGrowingSize::Goal, 2>{
                {{rSide.m_aSizes[0], rLook.m_aPictures[0].m_vSize}, {rSide.m_aSizes[1], rLook.m_aPictures[1].m_vSize}}},
            m_fItemSpeed);
    for (std::size_t i = 0; i < rSide.m_apPictures.size(); ++i)
        rLook.m_aPictures[i].ApplyTo(rSide.m_apPictures[i], m_Fade.current);
    if (HasFlag(k_Live) && a_ui8State >= k_Focused)
        PlayWidgetSound(m_pSoundList, a_ui8State - k_Focused);
    EmitOnce(rLook.m_pParticles);
    if (a_ui8State == k_Pressed && bHadFocus)
        ScrollTo(m_i32FirstVisible + (a_Side == k_First ? -1 : 1));
}

// One that goes shrinks first, and hands the focus to the entry beside it.
void CKInterfaceScrollingMenu::ShowArrow(std::size_t a_Side, bool a_bShow)
{
    ArrowSide& rSide = m_aSides[a_Side];
    if (rSide.m_bShown == a_bShow)
        return;
    const bool bHadFocus = HasFocus(a_Side);
    rSide.m_bShown = a_bShow;
    SetFlag(k_Animating, true);
    if (a_bShow)
    {
        rSide.m_ui8State = k_ui8NoState;
        SetArrowState(a_Side, HasFlag(k_Disabled) ? k_IdleDisabled : k_Idle);
        ShowWidgets(rSide.m_apPictures, true);
        return;
    }
    for (CKGrowingSize& rSize : rSide.m_aSizes)
        rSize.Shrink();
    if (bHadFocus)
        FocusItem(a_Side == k_First ? m_i32FirstVisible : m_i32LastVisible);
}

void CKInterfaceScrollingMenu::ScrollTo(i32 a_i32First)
{
    if (m_aItems.empty())
        return;
    m_i32FirstVisible = std::clamp(a_i32First, 0, GetLastItem());
    m_i32LastVisible = std::min(m_i32FirstVisible + static_cast<i32>(m_ui32NumVisible) - 1, GetLastItem());
    ShowArrow(k_First, m_i32FirstVisible > 0);
    ShowArrow(k_Last, m_i32LastVisible < GetLastItem());
    const i32 i32Focused = std::clamp(m_i32FocusedItem, m_i32FirstVisible, m_i32LastVisible);
    if (m_i32FocusedItem != k_i32NoItem && m_i32FocusedItem != i32Focused)
        FocusItem(i32Focused);
    PlaceItems(true);
}

// To the right, or down from the top.
CKVector2 CKInterfaceScrollingMenu::GetPlace(f32 a_fAlong) const
{
    return m_eAxis == k_Along ? CKVector2{a_fAlong, 0.0f} : CKVector2{0.0f, a_fAlong};
}

void CKInterfaceScrollingMenu::PlaceItems(bool a_bAnimated)
{
    const f32 sign = m_eAxis == k_Along ? -1.0f : 1.0f;
    const f32 middle = static_cast<f32>(m_ui32NumVisible - 1) * 0.5f + static_cast<f32>(m_i32FirstVisible);
    m_Scroll.target = sign * (middle * m_fItemSpacing + m_fBaseOffset);
    if (!a_bAnimated)
        m_Scroll.current = m_Scroll.target;
    f32 place = m_Scroll.current;
    for (i32 i = 0; i <= GetLastItem(); ++i)
    {
        CKInterfaceWidgetBase& rItem = *GetItem(i);
        const bool bInside = i >= m_i32FirstVisible && i <= m_i32LastVisible;
        if (!bInside)
            rItem.RequestState(k_Leave);
        // One that comes is shown as soon as it isn't transparent any more.
        if (const f32 fade = bInside ? 1.0f : 0.0f;
            !a_bAnimated || rItem.m_Fade.target != fade || rItem.m_Fade.current != fade)
            rItem.SetFade(fade, m_fItemFadeSpeed, !a_bAnimated);
        rItem.SetPosition(GetPlace(place));
        place -= sign * m_fItemSpacing;
    }
    if (m_Scroll.current != m_Scroll.target)
        SetFlag(k_Animating, true);
}

void CKInterfaceScrollingMenu::FocusItem(i32 a_i32Item)
{
    if (HasFocus(m_ui8FocusedSide))
        SetArrowState(m_ui8FocusedSide, HasFlag(k_Disabled) ? k_IdleDisabled : k_Idle);
    const i32 i32Before = std::exchange(m_i32FocusedItem, GetItem(a_i32Item) ? a_i32Item : k_i32NoItem);
    if (CKInterfaceWidgetBase* pBefore = i32Before != m_i32FocusedItem ? GetItem(i32Before) : nullptr)
        pBefore->RequestState(k_Leave);
    if (CKInterfaceWidgetBase* pItem = GetItem(m_i32FocusedItem))
        pItem->RequestState(k_Focus);
}

void CKInterfaceScrollingMenu::FocusArrow(std::size_t a_Side)
{
    if (CKInterfaceWidgetBase* pItem = GetItem(std::exchange(m_i32FocusedItem, k_i32NoItem)))
        pItem->RequestState(k_Leave);
    if (m_ui8FocusedSide != a_Side && HasFocus(m_ui8FocusedSide))
        SetArrowState(m_ui8FocusedSide, HasFlag(k_Disabled) ? k_IdleDisabled : k_Idle);
    m_ui8FocusedSide = static_cast<u8>(a_Side);
    SetArrowState(a_Side, HasFlag(k_Disabled) ? k_FocusedDisabled : k_Focused);
    m_ui8State = m_aSides[a_Side].m_ui8State;
}

void CKInterfaceScrollingMenu::EnterAt(std::size_t a_Side)
{
    m_bHasInput = true;
    if (m_pOwnerMenu)
        m_pOwnerMenu->m_Focus.SetFirstPadDirection(k_NoMenuDirection);
    if (HasArrow(a_Side))
        FocusArrow(a_Side);
    else
        FocusItem(a_Side == k_First ? m_i32FirstVisible : m_i32LastVisible);
}

void CKInterfaceScrollingMenu::RequestState(u8 a_ui8Request)
{
    if (a_ui8Request == k_Previous || a_ui8Request == k_Next)
        return EnterAt(a_ui8Request == k_Previous ? k_Last : k_First);
    if (a_ui8Request != k_Press)
        m_bHasInput = a_ui8Request == k_Focus;
    if (HasFocus(m_ui8FocusedSide))
    {
        constexpr u8 k_aaui8States[][2] = {
            {k_Idle, k_IdleDisabled}, {k_Pressed, k_FocusedDisabled}, {k_Focused, k_FocusedDisabled}};
        SetArrowState(m_ui8FocusedSide, k_aaui8States[a_ui8Request][HasFlag(k_Disabled)]);
    }
    else if (CKInterfaceWidgetBase* pItem = GetItem(m_i32FocusedItem))
        pItem->RequestState(a_ui8Request);
    else if (a_ui8Request == k_Focus)
        FocusItem(m_i32FirstVisible);
}

u8 CKInterfaceScrollingMenu::GetNeighbour(u32 a_ui32Direction) const
{
    const std::size_t side = a_ui32Direction % 2 == 0 ? k_First : k_Last;
    const i32 i32End = side == k_First ? m_i32FirstVisible : m_i32LastVisible;
    const bool bAtEnd = HasArrow(side) ? HasFocus(side) : m_i32FocusedItem == i32End;
    return bAtEnd || m_aItems.empty() ? Super::GetNeighbour(a_ui32Direction) : k_ui8NoNeighbour;
}

bool CKInterfaceScrollingMenu::IsArrowAt(std::size_t a_Side, const CKVector2& a_vPointer) const
{
    return HasArrow(a_Side) && IsOn(m_aSides[a_Side].m_apPictures[0], a_vPointer);
}

i32 CKInterfaceScrollingMenu::FindItemAt(const CKVector2& a_vPointer) const
{
    for (i32 i = m_i32LastVisible; i >= m_i32FirstVisible; --i)
        if (GetItem(i) && GetItem(i)->HasFlag(k_Visible) && GetItem(i)->IsAt(a_vPointer))
            return i;
    return k_i32NoItem;
}

bool CKInterfaceScrollingMenu::IsAt(const CKVector2& a_vPointer) const
{
    return IsArrowAt(k_First, a_vPointer) || IsArrowAt(k_Last, a_vPointer) || FindItemAt(a_vPointer) != k_i32NoItem;
}

u8 CKInterfaceScrollingMenu::ChooseRequest(const CKVector2& a_vPointer, u8 a_ui8Direction)
{
    if (IsArrowAt(k_First, a_vPointer))
        return k_Next;
    if (IsArrowAt(k_Last, a_vPointer))
        return k_Previous;
    if (const i32 i32Item = FindItemAt(a_vPointer); i32Item != k_i32NoItem)
    {
        if (i32Item != m_i32FocusedItem)
            FocusItem(i32Item);
        return k_Focus;
    }
    if (a_ui8Direction == k_NoMenuDirection)
        return k_Focus;
    return a_ui8Direction % 2 == 0 ? k_Previous : k_Next;
}

void CKInterfaceScrollingMenu::MoveFocus(u8 a_ui8Direction)
{
    SetFlag(k_Animating, true);
    const std::size_t side = a_ui8Direction % 2 == 0 ? k_First : k_Last;
    const i32 i32End = side == k_First ? m_i32FirstVisible : m_i32LastVisible;
    if (m_i32FocusedItem == k_i32NoItem)
    {
        if (HasFocus(side == k_First ? k_Last : k_First))
            FocusItem(side == k_First ? m_i32LastVisible : m_i32FirstVisible);
    }
    else if (m_i32FocusedItem != i32End)
        FocusItem(m_i32FocusedItem + (side == k_First ? -1 : 1));
    else if (HasArrow(side))
        FocusArrow(side);
}

void CKInterfaceScrollingMenu::Update(f32 a_fSeconds)
{
    Super::Update(a_fSeconds);
    const u8 ui8Direction =
        m_bHasInput && m_pOwnerMenu ? m_pOwnerMenu->m_Focus.GetFirstPadDirection() : u8(k_NoMenuDirection);
    if (ui8Direction != k_NoMenuDirection)
        MoveFocus(ui8Direction);
    for (CKInterfaceWidgetBase* pItem : m_aItems)
        pItem->Update(a_fSeconds);
    if (!HasFlag(k_Animating) && IsAppearanceDelayOver())
        return;
    SetFlag(k_Animating, StepArrows(IsAppearanceDelayOver() ? a_fSeconds : 0.0f));
    ApproachValue(m_Fade, a_fSeconds);
    ApplyFade(false);
    ApproachValue(m_Scroll, a_fSeconds);
    PlaceItems(true);
    m_fDelayLeft = std::max(m_fDelayLeft - a_fSeconds, 0.0f);
}

// True while one is on its way.
bool CKInterfaceScrollingMenu::StepArrows(f32 a_fSeconds)
{
    bool bMoving = false;
    for (ArrowSide& rSide : m_aSides)
        for (std::size_t i = 0; i < rSide.m_apPictures.size(); ++i)
        {
            CWidget2dBase* pWidget = rSide.m_apPictures[i];
            if (!pWidget)
                continue;
            bMoving |= !rSide.m_aSizes[i].Step(a_fSeconds);
            if (CBillboardPart2d* pPicture = pWidget->GetPicture())
                pPicture->SetSize(rSide.m_aSizes[i].GetSize());
            if (!rSide.m_bShown && rSide.m_aSizes[i].HasArrived())
                pWidget->Hide();
        }
    return bMoving;
}

void CKInterfaceScrollingMenu::ApplyFade(bool)
{
    for (const ArrowSide& rSide : m_aSides)
        if (rSide.m_ui8State != k_ui8NoState)
            for (std::size_t i = 0; i < rSide.m_apPictures.size(); ++i)
                m_aArrowStates[rSide.m_ui8State].m_aPictures[i].Tint(rSide.m_apPictures[i], m_Fade.current);
    if (m_Fade.current != m_Fade.target)
        SetFlag(k_Animating, true);
}

void CKInterfaceScrollingMenu::SetPosition(const CKVector2& a_vPosition)
{
    Super::SetPosition(a_vPosition);
    const f32 sign = m_eAxis == k_Along ? -1.0f : 1.0f;
    for (const ArrowSide& rSide : m_aSides)
        for (const CWidget2dBase* pPicture : rSide.m_apPictures)
            PlaceOnLayout(pPicture, a_vPosition + GetPlace(sign * (rSide.m_fOffset + m_fBaseOffset)));
}

void CKInterfaceScrollingMenu::SetDisabled(bool a_bDisabled)
{
    if (HasFlag(k_Disabled) == a_bDisabled)
        return;
    Super::SetDisabled(a_bDisabled);
    for (std::size_t i = 0; i < k_SideCount; ++i)
        if (const u8 ui8State = m_aSides[i].m_ui8State; ui8State <= k_IdleDisabled)
            SetArrowState(i, a_bDisabled ? k_IdleDisabled : k_Idle);
        else if (ui8State != k_ui8NoState && (a_bDisabled || ui8State == k_FocusedDisabled))
            SetArrowState(i, a_bDisabled ? k_FocusedDisabled : k_Focused);
    for (CKInterfaceWidgetBase* pItem : m_aItems)
        pItem->SetDisabled(a_bDisabled);
}

void CKInterfaceScrollingMenu::Show()
{
    Super::Show();
    for (const ArrowSide& rSide : m_aSides)
        ShowWidgets(rSide.m_apPictures, rSide.m_bShown);
    for (CKInterfaceWidgetBase* pItem : m_aItems)
        pItem->Show();
}

void CKInterfaceScrollingMenu::Hide()
{
    Super::Hide();
    for (const ArrowSide& rSide : m_aSides)
        ShowWidgets(rSide.m_apPictures, false);
    for (CKInterfaceWidgetBase* pItem : m_aItems)
        pItem->Hide();
}
