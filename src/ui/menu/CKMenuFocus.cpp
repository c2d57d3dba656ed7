#include "ui/menu/CKMenuFocus.h"

#include "core/CKYellowPages.h"
#include "engine/CKGameLoop.h"
#include "game/CKQ4GameManager.h"
#include "game/manager/SharedPages.h"
#include "input/CKInput.h"
#include "input/CKSrvInput.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceButtonDouble.h"
#include "ui/widgets/CWidget2dBase.h"

#include <algorithm>
#include <ranges>

namespace
{
constexpr f32 k_fRepeatTime = 0.2f;

CKCommonGameManager& GetGame()
{
    return *static_cast<CKCommonGameManager*>(Pages().m_pGameManager); // no other one shows screens
}

// One that the player plays with.
bool IsOwnKeyDown(GameAction::Id a_eAction, u32 a_ui32Player)
{
    const CKInput& rInput = *Pages().m_pInput;
    const CKInputBinding key = rInput.GetControl(a_eAction, a_ui32Player).m_aSlots[CKInputControl::k_MirrorSlot];
    return rInput.IsControlGroupEnabled(k_MenuControls) &&
           rInput.m_Devices.GetLevel(key, a_ui32Player, k_MenuControls) != 0;
}

// Keyboard and mouse are his who drives the menus alone. Beside the other one he has but his pad, and the keys that he
// plays with.
bool IsMenuActionDown(MenuAction::Id a_eAction, u32 a_ui32Player)
{
    const CKInput& rInput = *Pages().m_pInput;
    const CKInputControl& rControl = rInput.GetControl(a_eAction, a_ui32Player);
    const bool bBoth = GetGame().IsPlayerActive(0) && GetGame().IsPlayerActive(1);
    return rControl.m_ui8State != 0 &&
           (!bBoth ||
            rInput.m_Devices.GetLevel(rControl.m_aSlots[CKInputControl::k_PadSlot], a_ui32Player, k_MenuControls) != 0);
}

// Where both may answer, also if it is for the other one.
bool IsTrueFor(u32 a_ui32Player, auto a_IsTrue)
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    return a_IsTrue(a_ui32Player) || (pGame && IsForBoth(*pGame) && a_IsTrue(1 - a_ui32Player));
}
} // namespace

bool CKMenuFocus::IsActionDown(u32 a_ui32Pad, u8 a_ui8Action)
{
    static constexpr std::pair<MenuAction::Id, GameAction::Id> k_aPlayed[] = {
        {MenuAction::k_Left, GameAction::k_Left},
        {MenuAction::k_Right, GameAction::k_Right},
        {MenuAction::k_Up, GameAction::k_Up},
        {MenuAction::k_Down, GameAction::k_Down},
        {MenuAction::k_Start, GameAction::k_Pause}};
    const auto isDown = [a_ui8Action](u32 a_ui32Player)
    {
        return IsMenuActionDown(MenuAction::Id(a_ui8Action), a_ui32Player) ||
               (a_ui8Action == MenuAction::k_Back && IsMenuActionDown(MenuAction::k_Select, a_ui32Player)) ||
               std::ranges::any_of(
                   k_aPlayed, [=](const auto& a_rPlayed)
                   { return a_rPlayed.first == a_ui8Action && IsOwnKeyDown(a_rPlayed.second, a_ui32Player); });
    };
    return IsTrueFor(a_ui32Pad, isDown);
}

// But a key that means something else in menus goes on to mean that.
bool CKMenuFocus::IsPlayKeyDown(u32 a_ui32Pad)
{
    const auto isDown = [](GameAction::Id a_eAction, u32 a_ui32Player)
    {
        const auto getKey = [a_ui32Player](auto a_eOf)
        { return Pages().m_pInput->GetControl(a_eOf, a_ui32Player).m_aSlots[CKInputControl::k_MirrorSlot]; };
        for (const MenuAction::Id eAction : {MenuAction::k_Left, MenuAction::k_Right, MenuAction::k_Up,
                                             MenuAction::k_Down, MenuAction::k_Select, MenuAction::k_Delete})
            if (getKey(eAction) == getKey(a_eAction))
                return false;
        return IsOwnKeyDown(a_eAction, a_ui32Player);
    };
    return IsTrueFor(a_ui32Pad, [&](u32 a_ui32Player)
                     { return isDown(GameAction::k_Jump, a_ui32Player) || isDown(GameAction::k_Hit, a_ui32Player); });
}

void CKMenuFocus::Reset()
{
    for (u32 i = 0; i < k_ui32InputPlayerCount; ++i)
    {
        m_aPads[i] = {.m_fRepeatTimer = k_fRepeatTime};
        m_aui8Focus[i] = m_rScreen.GetDefaultFocus(i);
    }
    m_ui8ShortcutWidget = k_ui8None;
}

void CKMenuFocus::MoveAll(u8 a_ui8Widget)
{
    for (u8& rui8Focus : m_aui8Focus)
    {
        if (rui8Focus != a_ui8Widget)
            m_rScreen.ActivateWidget(rui8Focus, CKInterfaceWidgetBase::k_Leave);
        rui8Focus = a_ui8Widget;
    }
    m_rScreen.ActivateWidget(a_ui8Widget, CKInterfaceWidgetBase::k_Focus);
}

CKInterfaceWidgetBase* CKMenuFocus::GetFocused(u32 a_ui32Pad) const
{
    return m_rScreen.GetWidget(m_aui8Focus[a_ui32Pad]);
}

u8 CKMenuFocus::GetFirstPadDirection() const
{
    for (u32 i = 0; i < k_ui32InputPlayerCount; ++i)
        if (GetGame().IsPlayerActive(i))
            return m_aPads[i].m_ui8Direction;
    return k_NoMenuDirection;
}

void CKMenuFocus::SetFirstPadDirection(u8 a_ui8Direction)
{
    for (u32 i = 0; i < k_ui32InputPlayerCount; ++i)
        if (GetGame().IsPlayerActive(i))
        {
            m_aPads[i].m_ui8Direction = a_ui8Direction;
            return;
        }
}

void CKMenuFocus::Navigate(f32 a_fSeconds)
{
    for (Pad& rPad : m_aPads)
        rPad.m_ui8Direction = k_NoMenuDirection;
    if (MayRead(a_fSeconds))
    {
        const bool bShortcutRuns = StepShortcut(a_fSeconds);
        for (u32 i = 0; i < k_ui32InputPlayerCount; ++i)
        {
            if (!GetGame().IsPlayerActive(i) || m_rScreen.IsClosing()) // the other one has just chosen
                continue;
            ReadDirection(i, a_fSeconds);
            if (m_aPads[i].m_fPressTime <= 0.0f && (bShortcutRuns || HandleShortcuts(i, a_fSeconds)))
                continue;
            if (!HandleValidate(i, a_fSeconds))
                MoveFocus(i);
        }
    }
    UpdateWidgets(a_fSeconds);
}

bool CKMenuFocus::MayRead(f32 a_fSeconds)
{
    if (m_fInputLockTime > 0.0f ||
        (m_rScreen.m_ui32Flags & (CKMenuInterfaceBase::k_Closing | CKMenuInterfaceBase::k_Deaf)))
    {
        m_fInputLockTime -= a_fSeconds;
        return false;
    }
    const auto& rapWidgets = m_rScreen.m_Widgets;
    return !rapWidgets.empty() && std::ranges::all_of(rapWidgets, [](const CKInterfaceWidgetBase* a_pWidget)
                                                      { return !a_pWidget || a_pWidget->IsAppearanceDelayOver(); });
}

void CKMenuFocus::UpdateWidgets(f32 a_fSeconds) const
{
    for (std::size_t i = m_rScreen.m_Widgets.size(); i-- > 0;)
        if (CKInterfaceWidgetBase* pWidget = m_rScreen.m_Widgets[i])
        {
            pWidget->Update(a_fSeconds);
            m_rScreen.OnWidgetState(static_cast<u8>(i), pWidget->m_ui8State, CKMenuInterfaceBase::k_EveryFrame);
        }
}

u8 CKMenuFocus::FindDirection(u32 a_ui32Pad)
{
    constexpr u8 k_aaui8Actions[k_MenuDirectionCount][2] = {{MenuAction::k_Up, MenuAction::k_StickUp},
                                                            {MenuAction::k_Down, MenuAction::k_StickDown},
                                                            {MenuAction::k_Left, MenuAction::k_StickLeft},
                                                            {MenuAction::k_Right, MenuAction::k_StickRight}};
    for (u8 i = 0; i < k_MenuDirectionCount; ++i)
        if (IsActionDown(a_ui32Pad, k_aaui8Actions[i][0]) || IsActionDown(a_ui32Pad, k_aaui8Actions[i][1]))
            return i;
    return k_NoMenuDirection;
}

// A new press counts at once, a held one again and again.
void CKMenuFocus::ReadDirection(u32 a_ui32Pad, f32 a_fSeconds)
{
    Pad& rPad = m_aPads[a_ui32Pad];
    const u8 ui8Direction = FindDirection(a_ui32Pad);
    if (ui8Direction == k_NoMenuDirection)
    {
        rPad.m_fRepeatTimer = k_fRepeatTime;
        return;
    }
    if (rPad.m_fRepeatTimer < k_fRepeatTime)
        rPad.m_fRepeatTimer += a_fSeconds;
    if (rPad.m_fRepeatTimer < k_fRepeatTime)
        return;
    rPad.m_ui8Direction = ui8Direction;
    rPad.m_fRepeatTimer -= k_fRepeatTime; // what is left counts for the next step
}

// True while a shortcut shows its button pressed: nobody presses anything else meanwhile.
bool CKMenuFocus::StepShortcut(f32 a_fSeconds)
{
    if (m_ui8ShortcutWidget == k_ui8None)
        return false;
    m_fShortcutTimer -= a_fSeconds;
    if (m_fShortcutTimer > 0.0f)
        return true;
    const u8 ui8Widget = std::exchange(m_ui8ShortcutWidget, k_ui8None);
    m_rScreen.ActivateWidget(ui8Widget, ui8Widget == m_aui8Focus[0] ? CKInterfaceWidgetBase::k_Focus
                                                                    : CKInterfaceWidgetBase::k_Leave);
    return true;
}

bool CKMenuFocus::HandleShortcuts(u32 a_ui32Pad, f32 a_fSeconds)
{
    for (std::size_t i = m_rScreen.m_Widgets.size(); i-- > 0;)
    {
        const auto* pButton = CastTo<CKInterfaceButton>(m_rScreen.m_Widgets[i]);
        if (!pButton || pButton->m_ui8ShortcutAction == CKInterfaceButton::k_ui8NoShortcut ||
            pButton->HasFlag(CKInterfaceWidgetBase::k_Disabled) ||
            !IsActionDown(a_ui32Pad, pButton->m_ui8ShortcutAction))
            continue;
        m_ui8ShortcutWidget = static_cast<u8>(i);
        m_fShortcutTimer = pButton->m_fPressTime;
        m_rScreen.ActivateWidget(m_ui8ShortcutWidget, CKInterfaceWidgetBase::k_Press);
        return StepShortcut(a_fSeconds);
    }
    return false;
}

// Left and right press the arrows of a selector.
bool CKMenuFocus::IsSidePress(u32 a_ui32Pad) const
{
    const u8 ui8Direction = m_aPads[a_ui32Pad].m_ui8Direction;
    return (ui8Direction == k_MenuLeft || ui8Direction == k_MenuRight) &&
           IsA<CKInterfaceButtonDouble>(GetFocused(a_ui32Pad));
}

bool CKMenuFocus::HandleValidate(u32 a_ui32Pad, f32 a_fSeconds)
{
    Pad& rPad = m_aPads[a_ui32Pad];
    if (rPad.m_fPressTime <= 0.0f)
    {
        const bool bSidePress = IsSidePress(a_ui32Pad);
        const CKInterfaceWidgetBase* pFocused = GetFocused(a_ui32Pad);
        if (IsActionDown(a_ui32Pad, MenuAction::k_Validate) || bSidePress || IsPlayKeyDown(a_ui32Pad))
        {
            if (!std::exchange(rPad.m_bPressHeld, true))
                PressFocused(a_ui32Pad, bSidePress);
        }
        else if (std::exchange(rPad.m_bPressHeld, false) && pFocused &&
                 pFocused->HasFlag(CKInterfaceWidgetBase::k_ActOnRelease))
            rPad.m_fPressTime = pFocused->m_fPressTime;
        if (rPad.m_fPressTime <= 0.0f)
            return false;
    }
    rPad.m_fPressTime -= a_fSeconds;
    if (rPad.m_fPressTime <= 0.0f)
        m_rScreen.ActivateWidget(m_aui8Focus[a_ui32Pad], CKInterfaceWidgetBase::k_Focus);
    return true;
}

// A pointer on the screen means that the press is a click, since keys and pads send it away. It may have moved in this
// very frame, and a click beside everything is none.
bool CKMenuFocus::FollowClick(u32 a_ui32Pad)
{
    if (GetGame().GetPlayerPad(a_ui32Pad) == CKInputDevices::k_vOffScreen)
        return true;
    MoveFocus(a_ui32Pad);
    return FindWidgetUnderPointer(a_ui32Pad) != k_ui8None;
}

void CKMenuFocus::PressFocused(u32 a_ui32Pad, bool a_bSidePress)
{
    if (!a_bSidePress && !FollowClick(a_ui32Pad))
        return;
    const CKInterfaceWidgetBase* pFocused = GetFocused(a_ui32Pad);
    if (!pFocused || pFocused->HasFlag(CKInterfaceWidgetBase::k_Disabled))
        return;
    const u8 ui8Focus = m_aui8Focus[a_ui32Pad];
    if (a_bSidePress)
        m_rScreen.ActivateWidget(ui8Focus, m_aPads[a_ui32Pad].m_ui8Direction == k_MenuLeft
                                               ? CKInterfaceWidgetBase::k_Previous
                                               : CKInterfaceWidgetBase::k_Next);
    m_rScreen.ActivateWidget(ui8Focus, CKInterfaceWidgetBase::k_Press);
    if (!pFocused->HasFlag(CKInterfaceWidgetBase::k_ActOnRelease))
        m_aPads[a_ui32Pad].m_fPressTime = pFocused->m_fPressTime;
}

// The game moves the pointers while it runs, and not while something else keeps it waiting.
u8 CKMenuFocus::FindWidgetUnderPointer(u32 a_ui32Pad) const
{
    CKCommonGameManager& rGame = GetGame();
    rGame.PlacePointer(a_ui32Pad);
    const CKVector2 vPointer = rGame.m_Pointers.m_avPointers[a_ui32Pad];
    for (std::size_t i = m_rScreen.m_Widgets.size(); i-- > 0;)
    {
        const CKInterfaceWidgetBase* pWidget = m_rScreen.m_Widgets[i];
        if (pWidget && !pWidget->HasFlag(CKInterfaceWidgetBase::k_Skipped) && pWidget->IsAt(vPointer))
            return static_cast<u8>(i);
    }
    return k_ui8None;
}

u8 CKMenuFocus::FindNeighbour(u32 a_ui32Pad) const
{
    const u8 ui8Direction = m_aPads[a_ui32Pad].m_ui8Direction;
    const CKInterfaceWidgetBase* pWidget = ui8Direction != k_NoMenuDirection ? GetFocused(a_ui32Pad) : nullptr;
    for (u32 i = 0; pWidget && i < k_ui8None; ++i)
    {
        const u8 ui8Neighbour = pWidget->GetNeighbour(ui8Direction);
        pWidget = m_rScreen.GetWidget(ui8Neighbour);
        if (pWidget && !pWidget->HasFlag(CKInterfaceWidgetBase::k_Skipped))
            return ui8Neighbour;
    }
    return k_ui8None;
}

void CKMenuFocus::MoveFocus(u32 a_ui32Pad)
{
    u8 ui8Target = FindWidgetUnderPointer(a_ui32Pad);
    if (ui8Target == k_ui8None)
        ui8Target = FindNeighbour(a_ui32Pad);
    CKInterfaceWidgetBase* pTarget = m_rScreen.GetWidget(ui8Target);
    const u8 ui8Before = m_aui8Focus[a_ui32Pad];
    if (!pTarget || (ui8Target == ui8Before && !pTarget->HasParts()))
        return;
    const u32 ui32Other = 1 - a_ui32Pad;
    const bool bShared = GetGame().IsPlayerActive(ui32Other) && m_aui8Focus[ui32Other] == ui8Before;
    if (ui8Target != ui8Before && !bShared)
        m_rScreen.ActivateWidget(ui8Before, CKInterfaceWidgetBase::k_Leave);
    m_aui8Focus[a_ui32Pad] = ui8Target;
    const u8 ui8Request =
        pTarget->ChooseRequest(GetGame().m_Pointers.m_avPointers[a_ui32Pad], m_aPads[a_ui32Pad].m_ui8Direction);
    m_rScreen.ActivateWidget(ui8Target, ui8Request);
}
