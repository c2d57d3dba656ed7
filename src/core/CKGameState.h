#pragma once

// What a player has done in all levels, as it is kept in a profile.

#include "core/CKGameDataBase.h"

class CKGameState : public CKClass<CKGameState, CKGameDataBase, 12, 203>
{
public:
    // Takes over what the running game has done so far.
    virtual void CaptureStates() {}
    virtual void CopyFrom(const CKGameState& a_rOther) {}
};
