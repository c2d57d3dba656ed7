#pragma once

#include "core/CKBaseObject.h"

#include <vector>

// Objects as they are born refer to nothing. Each of their references gets one of the others that may stand there, or
// somebody who already has a place.
void LinkToEachOther(const std::vector<CKBaseObject*>& a_rapObjects,
                     const std::vector<CKBaseObject*>& a_rapPlaced = {});
