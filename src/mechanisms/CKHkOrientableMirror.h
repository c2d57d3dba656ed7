#pragma once

// A mirror that a hero turns by its crank.

#include "mechanisms/CKHkLightBase.h"

class CKHkOrientableMirror : public CKClass<CKHkOrientableMirror, CKHkLightBase, 2, 8>
{
};
