#pragma once

#include "core/CKBaseObject.h"

#include <vector>

// Objects as they are born refer to nothing. Each of their references gets one of the others that may stand there.
void LinkToEachOther(const std::vector<CKBaseObject*>& a_rapObjects);
