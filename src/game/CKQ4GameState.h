#pragma once

// How far a profile has come.

#include "core/CKGameState.h"

class CKQ4GameState : public CKClass<CKQ4GameState, CKGameState, 12, 341>
{
};
