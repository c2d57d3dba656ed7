#pragma once

// What makes a feast of a village: coloured lamps, a cheering crowd, and corn in the wind.

#include "sample/World.h"

// A lamp on a post, and a statue below it in its light. With more colours than one it runs through them.
CNode* AddLamp(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace,
               std::span<const CKColour> a_aColours);

// Animated clones in rows around the centre; they look against z. Daylight has to be added after them.
void AddCrowd(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vCentre, u32 a_ui32Columns,
              u32 a_ui32Rows);

// Sheaves that sway, and fade in the distance. The parent stands at the world's origin.
void AddCorn(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vCentre, u32 a_ui32Columns,
             u32 a_ui32Rows);
