#pragma once

// Lights and light sets for the sample data and the tests. A light shines on what names one of the sets that it lists.

#include "authoring/CKLevelDraft.h"
#include "core/CKShapes.h"

#include <span>

class CSGBranch;
class CSGLeaf;
class CSGLight;
class CSGMovable;
class CLightSet;
class CNode;

// Without a box, all its lights count everywhere. With a node, the box goes where the node goes.
CLightSet* AddLightSet(CKLevelDraft& a_rLevel, const CKBox* a_pBox = nullptr, CSGMovable* a_pNode = nullptr);

// The box is around the parent. Components: the ambient colour, then the one that shines along the direction.
CSGLight* AddLight(CKLevelDraft& a_rLevel, CSGBranch& a_rParent, const CKBox& a_rBox, u32 a_ui32Priority,
                   CKColour a_Ambient, CKColour a_Shine = {0, 0, 0, 255}, const CKVector3& a_vDirection = {0, -1, 0});

// The sun and the sky, for all sets that the level has so far. Every other light hides them.
CSGLight* AddDaylight(CKLevelDraft& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vToSun,
                      CKColour a_Sky = {132, 138, 150, 255}, CKColour a_Sun = {150, 140, 118, 255});

// The lights below the node shine on whatever comes into their reach: they list every set that has a box.
void ShineOnAll(CKLevelDraft& a_rLevel, CSGLeaf& a_rNode);

// From each colour to the next one, and from the last one to the first. Each component keeps its strength.
void CycleColours(CSGLight& a_rLight, std::span<const CKColour> a_aColours, f32 a_fPeriod);

// The node's geometries lose the light that is painted on them, and get the set's.
void LightWith(CNode& a_rNode, CLightSet* a_pSet);
