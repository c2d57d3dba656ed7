#pragma once

// A group for any game object.

#include "engine/CKGrpBase.h"

class CKGrpStorage : public CKClass<CKGrpStorage, CKGrpTreeBase, 4, 8>
{
public:
    bool IsTopGroup() const override { return true; }
};
