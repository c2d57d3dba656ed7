#pragma once

// Base of components: data and behaviour that a game object owns or shares.

#include "core/CKBaseObject.h"

class CKCpntBase : public CKClass<CKCpntBase, CKBaseObject, 6, 0>
{
};
