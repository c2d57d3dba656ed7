#pragma once

// A plain group, which only keeps its members together.

#include "engine/CKGrpBase.h"

class CKCommonBaseGroup : public CKClass<CKCommonBaseGroup, CKGrpTreeBase, 4, 99>
{
};
