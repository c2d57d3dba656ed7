#pragma once

// Keeps the beacons of the loaded sectors.

#include "core/CKMath.h"
#include "levelobjects/CKBeaconRef.h"

class CKSrvBeacon : public CKClass<CKSrvBeacon, CKSrvBase, 1, 11>
{
public:
    // False when its sector isn't loaded or has no such beacon.
    bool GetBeaconPosition(const CKBeaconRef& a_rBeacon, CKVector3& a_rvPosition) const { return false; }
};
