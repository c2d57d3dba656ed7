#pragma once

// Writes saved games.

#include "core/CKBaseObject.h"

class CKSavingManager : public CKClass<CKSavingManager, CKRegisteredBase, 12, 6>
{
public:
};
