#pragma once

// What a hero's hands do, by number.

#include "core/CKTypes.h"

enum class HeroAct : u8
{
    Idle = 0,
    Combo = 1,
    Dive = 2,
    KnockedBack = 3,
    Spin = 4,
    Grab = 5,
    Hold = 6,
    Beat = 7, // the held enemy
    Throw = 8,
    Lift = 9,
    Carry = 10,
    Swing = 11, // the carried enemy
    AirSlam = 12,
    AirSlamSlide = 13,
    AirSlamRebound = 14,
    AirAttack = 15,
    SweepLeft = 16,
    SweepLeftOn = 17,
    SweepLeftFinish = 18,
    SweepRight = 19,
    SweepRightOn = 20,
    SweepRightFinish = 21,
    JumpSlam = 22, // with the carried enemy
    AimCursor = 23,
    Catch = 24,
    CatchFall = 25,
    PoweredCombo = 26,
    TwisterStart = 27,
    Twister = 28,
    AssistRun = 29,
    AssistLeap = 30,
    AssistCling = 31,
    AssistOver = 32,
    KnockedOut = 33,
};

// What an owner can ask for while he allows actions; it lasts one frame.
enum class HeroRequest : u8
{
    Combo,
    Dive,
    AirSlam,
    Grab,
    Beat,
    Lift,
    AirAttack,
    Sweep,
    SweepFinish,
    Swing,
    Throw,
};

// The kind of blow, as those who are struck know it.
enum class HeroAttack : u8
{
    None = 0,
    Combo = 1,
    Sweep = 2,
    SweepFinish = 3,
    AirSlamRebound = 4,
    AirAttack = 5,
    Dive = 6,
    Catch = 15,
    Throw = 16,
    Beat = 17,
    Swing = 18,
    Carry = 19,
    Volley = 21,
    JumpSlam = 26,
    Companion = 27,
    FirstExplosion = 29, // up to 33: the kind of explosion + 28
    LastExplosion = 33,
};

enum class HeroKind : u8
{
    First,
    Second,
    Companion, // starts no fights of his own
    Fourth,    // fights like the second
};
