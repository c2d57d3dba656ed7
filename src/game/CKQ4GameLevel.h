#pragma once

// What there is to do and to find in one level.

#include "engine/CKGameLevel.h"

class CKQ4GameLevel : public CKClass<CKQ4GameLevel, CKGameLevel, 12, 354>
{
};
