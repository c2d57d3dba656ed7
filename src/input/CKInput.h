#pragma once

// Keys, pads and mouse, and the actions that they stand for.

#include "core/CKBaseObject.h"

class CKInput : public CKClass<CKInput, CKManagerBase, 0, 4>
{
};
