// Three bays in a row: a sunbeam that two turning mirrors and a fixed one lead to a lock.

#include "authoring/Scripts.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkFixedMirror.h"
#include "mechanisms/CKHkLightReceptacle.h"
#include "mechanisms/CKHkOrientableMirror.h"
#include "sample/levels/grounds/Court.h"
#include "sample/props/LightPuzzle.h"
#include "sample/props/PlankDoor.h"

// The place is the middle one's.
void AddLightBays(Workshop& a_rShop, const Place& a_rBay)
{
    constexpr f32 k_fAside = 5.6f, k_fWall = -2.6f, k_fSun = 5.4f;
    Stage& rStage = a_rShop.m_Stage;
    LightPuzzle light(a_rShop);

    // A lens on a post catches the sun.
    const Place first = a_rBay.At(-k_fAside, 0, 90.0f);
    const Place post = a_rBay.At(-k_fAside + 2.2f, -2.8f);
    Model lens;
    lens.AddBeam(k_Timber, {}, {0, k_fSun - 0.6f, 0}, 0.16f);
    lens.Add(MakeBurningGlass(), Place{{0, k_fSun - 0.05f, 0}});
    lens.AddBeam(k_Timber, {0, k_fSun - 0.66f, 0}, {0, k_fSun - 0.1f, 0.5f}, 0.1f);
    lens.AddSolidPost({}, 0.15f, 3.0f);
    rStage.Put(lens, post);
    light.AddSun(post.ToWorld({0, k_fSun, 0}), first.ToWorld({0, k_fLightHeight, 0}));

    light.AddTurningMirror(first);
    Model pillar; // in the straight way
    pillar.AddTurned(k_Masonry, {}, {{0.5f, 0.0f}, {0.42f, 0.2f}, {0.36f, 2.3f}, {0.48f, 2.45f}, {0.0f, 2.5f}}, 10);
    pillar.AddSolidPost({}, 0.42f, 2.5f);
    rStage.Put(pillar, a_rBay);
    light.AddFixedMirror(a_rBay.At(0, k_fWall)).m_pTarget = &light.AddTurningMirror(a_rBay.At(k_fAside, 0, -90.0f));

    const Place gate = a_rBay.At(2.6f, -3.2f);
    CKHkDoor& rDoor = AddPlankDoor(a_rShop, gate);
    CKHkLightReceptacle& rLock = light.AddLock({gate.ToWorld({0, k_fPlankDoorHeight + 0.85f, 0.1f}), gate.m_fHeading});
    Scripts scripts(a_rShop.m_rLevel);
    scripts.AddTrigger(scripts.AddDomain()).When(rLock.m_OnEvents).Send(rDoor, CKHkDoor::k_MsgOpen);
}
