#pragma once

// A scene node that others can hang from.

#include "render/CSGLeaf.h"

class CSGBranch : public CKClass<CSGBranch, CSGLeaf, 11, 9>
{
};
