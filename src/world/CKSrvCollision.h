#pragma once

// Finds what moving things touch.

#include "core/CKBaseObject.h"

class CKSrvCollision : public CKClass<CKSrvCollision, CKSrvBase, 1, 2>
{
};
