#pragma once

// Base of the objects that describe the game's progress.

#include "core/CKBaseObject.h"

class CKGameDataBase : public CKClass<CKGameDataBase, CKBaseObject, 12, 204>
{
};
