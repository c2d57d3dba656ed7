#pragma once

// A place where the heroes can enter a level.

#include "engine/CKGameSpawnPoint.h"

class CKQ4GameSpawnPoint : public CKClass<CKQ4GameSpawnPoint, CKGameSpawnPoint, 12, 338>
{
};
