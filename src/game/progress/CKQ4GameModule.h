#pragma once

// Something to do in a level.

#include "engine/CKGameModule.h"

class CKQ4GameModule : public CKClass<CKQ4GameModule, CKGameModule, 12, 339>
{
};
