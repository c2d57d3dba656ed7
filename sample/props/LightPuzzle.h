#pragma once

// Sunbeams and what leads them: mirrors that one turns, mirrors that stand still, and locks that light opens.

#include "sample/props/Palette.h"

#include <vector>

class CAnimationDictionary;
class CFogBoxNodeFx;
class CKHkFixedMirror;
class CKHkLightRay;
class CKHkLightReceptacle;
class CKHkOrientableMirror;
class CKInputIconFxData;
class CKLightMecaCpnt;
class CKLocTextAccessor;
class CNode;
class CSGBranch;
class CSGHotSpot;
class Workshop;

constexpr f32 k_fLightHeight = 1.5f; // of the mirrors' middles above their place

Model MakeBurningGlass(); // light goes through it along its up axis

class LightPuzzle
{
public:
    explicit LightPuzzle(Workshop& a_rShop, u8 a_ui8Strength = 1); // stronger where it is dark

    // From a burning-glass. It is always on.
    CKHkLightRay& AddSun(const CKVector3& a_vFrom, const CKVector3& a_vTo);
    // It looks along its place's z, and is turned from behind. The eye watches the light meanwhile.
    CKHkOrientableMirror& AddTurningMirror(const Place& a_rPlace, const CKVector3& a_vEye = {1.4f, 3.4f, -7.0f});
    CKHkFixedMirror& AddFixedMirror(const Place& a_rPlace);
    // Its middle is the place, and it looks along its z.
    CKHkLightReceptacle& AddLock(const Place& a_rPlace);

private:
    CKHkLightRay& AddRay(CSGBranch& a_rParent);
    CNode* AddBeam(CSGBranch& a_rParent, CKColour a_Colour);
    CSGHotSpot* AddSpot(CNode& a_rNode, const CKVector3& a_vPlace, const CKMatrix& a_rTurn = {});
    void TakePartIn(class CKHkLightBase& a_rPiece, bool a_bCanBeLit);

    Workshop& m_rShop;
    const u8 m_ui8Strength;
    CKLightMecaCpnt& m_rShared;
    CAnimationDictionary* const m_pStretch;
    const std::vector<CAnimationDictionary*> m_apHeroClips;
    CKInputIconFxData* const m_pIcon;
};
