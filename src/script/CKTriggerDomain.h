#pragma once

// A group of triggers that are switched on and off together.

#include "core/CKBaseObject.h"

class CKTriggerDomain : public CKClass<CKTriggerDomain, CKBaseObject, 12, 163>
{
};
