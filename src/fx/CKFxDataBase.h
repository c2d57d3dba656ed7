#pragma once

// What an effect looks like, for the objects that want to play it. Each class names the player that shows it.

#include "core/CKCpntBase.h"

class CKFxBase;

class CKFxDataBase : public CKClass<CKFxDataBase, CKCpntBase, 12, 193>
{
public:
    // To the data: with it, scripts and objects play an effect without holding it. What a class makes of the second
    // and third stands with it.
    enum Message : u16
    {
        k_MsgPlay = 0x1B00,
        k_MsgPlayOnTarget = 0x1B01,
        k_MsgStop = 0x1B02,
        k_MsgStopOnScreen = 0x1B01, // effects on the whole picture have no target: they stop with it
    };

    void TransferBody(CKBodyIo& a_rIo) override; // only in a level's file, like what the classes add

    virtual CKFullClassId GetNodeFxClassId() const = 0;     // the player's
    virtual bool IsSingleInstance() const { return false; } // all share one player, which the last one takes over

    u8 m_ui8Variant = 0; // which of the level's pools for that player

protected:
    CKFxBase* Play(); // for itself, nobody steers it; null when no player is free
    // A player that it keeps until it is told to stop.
    void PlayHeld(); // anew
    void StopHeld();

    CKFxBase* m_pHeld = nullptr; // after a restart it answers to others
};
