#pragma once

#include "core/CKTypes.h"

// Which file or save block a body lies in. A class stores different things in each; saves use the same numbers.
enum class CKLoadContext : u32
{
    Level = 0, // a level file or one of its sector files
    Game = 1,
    LevelTexts = 2,
    GlobalTexts = 3,
    LevelState = 4, // what a level remembers of itself while another one is played
    Profile = 5,    // block of the save file for one profile
    Options = 6,    // block of the save file for the options
    None = 7
};

constexpr bool IsSaveContext(CKLoadContext a_eContext)
{
    return a_eContext == CKLoadContext::LevelState || a_eContext == CKLoadContext::Profile ||
           a_eContext == CKLoadContext::Options;
}
