#pragma once

// A scene node that is drawn.

#include "render/CSGBranch.h"

class CNode : public CKClass<CNode, CSGBranch, 11, 3>
{
};
