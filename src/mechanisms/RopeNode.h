#pragma once

// Ropes that mechanisms stretch, and what hangs from them.

#include "core/CKMath.h"

class CNode;

void PlaceInWorld(CNode& a_rNode, CKMatrix a_Place); // whatever it hangs from
// The node is a metre of rope along `up`. Its pattern isn't stretched with it.
void StretchRope(CNode& a_rRope, const CKVector3& a_vFrom, const CKVector3& a_vTo);
