#pragma once

// Who comes by: whom the view follows, and every hero whom a player drives.

#include "core/CKMath.h"

f32 GetDistanceToVisitors(const CKVector3& a_vPlace); // of the nearest
