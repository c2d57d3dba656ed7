#pragma once

// The level that is played: its sectors, and which of them are in memory.

#include "core/CKBaseObject.h"

class CKLevel : public CKClass<CKLevel, CKUpdatableBase, 12, 5>
{
public:
    u8 IsFileOwned() const override { return 0; }
};
