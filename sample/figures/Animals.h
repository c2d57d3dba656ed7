#pragma once

// Sheep, swallows and puffballs. authoring/Creatures.h says how they live.

#include "authoring/Copies.h"
#include "authoring/stage/Place.h"
#include "sample/sound/Sounds.h"

class CAnimationDictionary;
class CKHkMovableCharacter;
class CKShadowCpnt;
namespace animal
{
struct Parts;
}

// Those of one maker share meshes and clips. Daylight comes after them.
class AnimalMaker
{
public:
    AnimalMaker(SampleLevel& a_rLevel, Sounds& a_rSounds);

    CKHkMovableCharacter& AddSheep(CSGBranch& a_rParent, const Place& a_rPlace, const CKBox& a_rPasture, f32 a_fSize);
    CKHkMovableCharacter& AddSwallow(CSGBranch& a_rParent, const CKVector3& a_vPlace, const CKBox& a_rSky);
    // Whoever is near is shown how to strike it. What it holds is for others to add.
    CKHkMovableCharacter& AddPuffball(CSGBranch& a_rParent, const Place& a_rPlace);

private:
    struct Kind
    {
        CloneModel m_Model;
        CAnimationDictionary* m_pClips = nullptr; // by gait
    };
    CAnimationDictionary* AddGaits(animal::Parts& a_rParts);
    CKHkMovableCharacter& AddClone(CSGBranch& a_rParent, Kind& a_rKind, animal::Parts (*a_pMake)(),
                                   const Place& a_rPlace);

    SampleLevel& m_rLevel;
    Sounds& m_rSounds;
    Kind m_Sheep, m_Swallow;
    CKShadowCpnt* const m_pShadow;
};
