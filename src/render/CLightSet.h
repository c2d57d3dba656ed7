#pragma once

// The lights of a region.

#include "core/CKBaseObject.h"

class CLightSet : public CKClass<CLightSet, CKBaseObject, 13, 37>
{
};
