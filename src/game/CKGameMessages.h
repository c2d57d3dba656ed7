#pragma once

// What scripts tell the game manager. A number comes with most of them.

#include "core/CKTypes.h"

enum CKGameMessage : u16
{
    // From the cinematic service, with the scene:
    k_MsgSceneStarts = 0x500,
    k_MsgSceneOver = 0x501,

    k_MsgSaveHere = 0x2667,      // at a spawn point, or the current one
    k_MsgKnockOutHero = 0x2669,  // the first one
    k_MsgFirstQuestion = 0x266C, // up to the last one: asks a text. What is answered goes out as an event
    k_MsgLastQuestion = 0x2679,

    k_MsgSetStoryProgress = 9928,
    k_MsgLoseHealth = 9929,
    k_MsgShowSeries = 9930, // the contests of the story
    k_MsgShowShop = 9931,
    k_MsgBeginEvent = 9932,
    k_MsgWinnerShown = 9934,
    k_MsgStartCrowdWave = 9935,
    k_MsgUnlockEvent = 9936,
    k_MsgOpenSeriesEvent = 9937,
    k_MsgEndPotion = 9938,
    k_MsgLeaveLevel = 9939, // to the menus
    k_MsgTeachFirstMove = 9940,
    k_MsgOfferMove1 = 9941, // in the shop, like the next ones
    k_MsgOfferMove2 = 9942,
    k_MsgOfferMove3 = 9943,
    k_MsgOfferMove4 = 9944,
    k_MsgOfferMove5 = 9945,
    k_MsgSellMove6 = 9946, // for all the money
    k_MsgOfferMove7 = 9947,
    k_MsgOfferMove8 = 9948,
    k_MsgOfferMove6 = 9949,
    k_MsgUnlockCharacter = 9950,
    k_MsgSetDifficulty = 9951,
    k_MsgChooseHero = 9952,
    k_MsgSetHealth = 9953,
};
