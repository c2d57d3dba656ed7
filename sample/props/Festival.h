#pragma once

// What makes a feast of a village: coloured lamps, a cheering crowd, and corn in the wind.

#include "authoring/World.h"
#include "authoring/stage/Model.h"

class Land;

// A cup that stands at the place, and a lantern that hangs so far above it. Its light colours the cup and whoever comes
// near. With more colours than one it runs through them.
void AddLamp(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace, f32 a_fHeight,
             std::span<const CKColour> a_aColours);

// Animated clones. Daylight has to be added after them. Who is far from all players has few details.
void AddCrowd(SampleLevel& a_rLevel, CSGBranch& a_rParent, std::span<const Place> a_aPlaces, bool a_bFarAway = false);

// Corn that sways, and fades in the distance: three sheaves abreast at each place, which lean as the land does. The
// parent stands at the world's origin.
void AddCorn(SampleLevel& a_rLevel, CSGBranch& a_rParent, std::span<const Place> a_aPlaces,
             const Land* a_pLand = nullptr);
