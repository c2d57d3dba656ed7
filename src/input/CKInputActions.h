#pragma once

// What a player can do, by number. There are two mapping sets, one for the game and one for the menus, and each has a
// row of actions for either player.

#include "core/CKTypes.h"

constexpr u32 k_ui32InputPlayerCount = 2;

// Switched on and off as a whole. A mapping set's index is its group.
enum CKControlGroup : u32
{
    k_GameControls,
    k_MenuControls,
    k_ControlGroupCount
};

namespace GameAction
{
constexpr char k_szSetName[] = "IKCommonGameManager";

enum Id : u8
{
    // Buttons: their state shows a press in its first frame only; the held time tells whether they are still down.
    k_Pause,
    k_Select,
    k_Jump,
    k_Hit,
    k_Grab,
    k_Special,
    k_Aim,
    k_Target,
    k_SwitchHero,
    k_CallHero,
    // Sticks.
    k_Left,
    k_Right,
    k_Up,
    k_Down,
    k_CursorLeft,
    k_CursorRight,
    k_CursorUp,
    k_CursorDown,

    k_RowSize = 44
};
constexpr u32 k_ui32ExtrasPerPlayer = 2; // actions 44 and 45, which follow both rows

constexpr u32 GetIndex(u32 a_ui32Action, u32 a_ui32Player)
{
    return a_ui32Action < k_RowSize ? a_ui32Player * k_RowSize + a_ui32Action
                                    : k_RowSize + a_ui32Player * k_ui32ExtrasPerPlayer + a_ui32Action;
}
} // namespace GameAction

namespace MenuAction
{
constexpr char k_szSetName[] = "Flash Manager";

enum Id : u8
{
    k_Left,
    k_Right,
    k_Up,
    k_Down,
    k_Validate,
    k_Back,
    k_StickLeft,
    k_StickRight,
    k_StickUp,
    k_StickDown,
    k_LeftShoulder,
    k_RightShoulder,
    k_LeftTrigger,
    k_RightTrigger,
    k_Start,
    k_Select,
    k_Shortcut,
    k_Delete,
    k_PadValidate,
    k_PadBack,

    k_RowSize
};

constexpr u32 GetIndex(u32 a_ui32Action, u32 a_ui32Player)
{
    return a_ui32Player * k_RowSize + a_ui32Action;
}
} // namespace MenuAction
