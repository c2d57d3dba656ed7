#pragma once

// The menu pages and the displays of a level, by their places in the game manager's tables.

#include "core/CKTypes.h"

namespace Screen
{
enum Id : u8
{
    k_Main,
    k_Chapter,
    k_LoadSave,
    k_Record,
    k_RecordInfo,
    k_RecordName,
    k_OptionInGame,
    k_OptionOutGame,
    k_Story,
    k_Skill,
    k_Statistic,
    k_Bonus,
    k_Character,
    k_VarnithChar,
    k_VarnithMode,
    k_VarnithTest,
    k_VarnithProgress,
    k_Explanation,
    k_PauseStory,
    k_PauseVarnith,
    k_Series,
    k_SeriesProgress,
    k_Result,
    k_PressStart,
    k_Video,
    k_Language,
    k_OptionScreenInGame,
    k_OptionScreenOutGame,
    k_OptionGraphicInGame,
    k_OptionGraphicOutGame,
    k_OptionSoundInGame,
    k_OptionSoundOutGame,
    k_PostCard,
    k_Shop,
    k_Nunchuk,
    k_OptionOutGamePS2,
    k_OptionOutGamePC,
    k_OptionGraphicOutGamePC,
    k_OptionControlsOutGamePC,
    k_OptionKeyboardConfigOutGamePC,
    k_OptionRecapitulationOutGamePC,
    k_Main_PC,
    k_MenuCount,

    k_InPlay = k_MenuCount, // no page
};
}

namespace Display
{
enum Place : u8
{
    k_Centre,
    k_Left,
    k_Right,
    k_SoundActivator,
    k_Activator,
    k_EventCentre,
    k_EventLeft,
    k_EventRight,
    k_EventSoundActivatorLeft,
    k_EventSoundActivatorRight,
    k_Hola,
    k_DanceLeft,
    k_DanceRight,
    k_Count
};
}
