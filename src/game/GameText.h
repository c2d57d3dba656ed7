#pragma once

// What the game itself asks and says, by the places in each level's table of texts.

#include "core/CKTypes.h"

enum class GameText : u8
{
    AskSave,
    AskSkipFilm,
    FirstSpeakers, // one for each kind
    PressAnyButton = 8,
    BirdsFreed,
    AllBirdsFree,
    SpecialRaised, // behind each of these three: to the highest level
    SpecialFull,
    HealthRaised,
    HealthFull,
    GaugeRaised,
    GaugeFull,
    Score,
    FirstRound,
    FirstRoundLost = 21,
    WhoJoins = 24,
    Ahead,
    Behind,
    Equal,
    NothingIsSaved,
    AskLeave = 30,
    AskRestart,
    TakeTurns = 33,
    AskLeaveEvent,
    AskKeepPicture = 36,
    AskQuit,
    AskFriend,
    WinsSeries = 44,
    Wins = 49,
    Points,
    YourTurn = 64,
    Halfway = 93, // the other friend's turn, in the middle of an attempt
    Count
};

constexpr GameText operator+(GameText a_eFirst, u32 a_ui32Places)
{
    return GameText(u32(a_eFirst) + a_ui32Places);
}
