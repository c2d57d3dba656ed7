#pragma once

// How far a profile has come.

#include "engine/CKGameState.h"

class CKQ4GameState : public CKClass<CKQ4GameState, CKGameState, 12, 341>
{
};
