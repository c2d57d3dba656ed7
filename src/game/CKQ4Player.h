#pragma once

// A player's profile: what has been earned in the adventure, and the records of the contests.

#include "engine/CKPlayerBase.h"

class CKQ4Player : public CKClass<CKQ4Player, CKPlayerBase, 12, 336>
{
};
