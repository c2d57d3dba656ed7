#pragma once

// The top of the game's progress.

#include "engine/CKGameStructureBase.h"

class CKQ4GameStructure : public CKClass<CKQ4GameStructure, CKGameStructureBase, 12, 337>
{
};
