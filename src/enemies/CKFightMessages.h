#pragma once

// What scripts tell squads and fight zones.

#include "core/CKTypes.h"

enum CKFightMessage : u16
{
    k_MsgStartStep = 0xD00,      // a squad: with a step
    k_MsgArrive = 0xD01,         // a zone: with a group of those who arrive
    k_MsgRefill = 0xD02,         // both: with a type, of which as many come as there are slots free
    k_MsgFillSlots = 0xD03,      // both: one for each slot, on the spot
    k_MsgSwitchFightOff = 0xD04, // both
    k_MsgRecount = 0xD05,        // a zone: only those who are there count
    k_MsgTransfer = 0xD06,       // a zone: with a transfer rule
    k_MsgSendAway = 0xD07,       // a squad: all its members
    k_MsgRaiseLevel = 0xD08,     // a zone's waves: by a number, like the next
    k_MsgLowerLevel = 0xD09,
    k_MsgResetLevel = 0xD0A,
    k_MsgLowestLevel = 0xD0B,
    k_MsgHighestLevel = 0xD0C,
    k_MsgArm = 0xD0D,         // a zone: on or off. Armed, it runs at once
    k_MsgBreakOff = 0xD0E,    // a zone that runs
    k_MsgSetNextStep = 0xD0F, // a squad: with the step that it starts with
};
