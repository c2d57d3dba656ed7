#pragma once

// Mist and clouds.

#include "core/CKMath.h"

class CCloudsNodeFx;
class CFogBoxNodeFx;
class CSGBranch;
class SampleLevel;

// Fills a box around the place, with such half sizes.
CFogBoxNodeFx* AddMist(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace,
                       const CKVector3& a_vHalf);
// A clear sky, until somebody changes that.
CCloudsNodeFx* AddClouds(SampleLevel& a_rLevel, CSGBranch& a_rParent);
