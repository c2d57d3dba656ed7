#pragma once

// Marks where things belong in a level. It is always there, whatever sector is loaded.

#include "core/CKMath.h"
#include "world/CKBeaconRef.h"

class CKLevelDraft;

// To the next tenth of a metre; the heading is in degrees.
CKBeaconRef AddBeacon(CKLevelDraft& a_rLevel, const CKVector3& a_vPlace, f32 a_fHeading);
