#pragma once

// Looks for the ground below a single point. For agents on the path graph there is CKSrvPathFinding::SnapToGround.

#include "world/CKGroundHit.h"

// The point goes there, a little into the ground. False without ground below it or within the first tolerance.
bool ProbeGround(CKGroundHit& a_rHit, CKVector3& a_rvPoint, const CKCollisionFilter& a_rFilter = {});

// Where a hit on moving ground is by now; the default when it hit none.
CKVector3 GetGroundHitPoint(const CKGroundHit& a_rHit, const CKVector3& a_vDefault);
