#pragma once

// Bales of hay for heroes to push about.

#include "authoring/PushBlocks.h"

class CKHkPushStackType1;
class CKHkHeroActivator;
class Workshop;

Model MakeBale(f32 a_fHeight);

// One for a level: its bales share signs, dust and what heroes do.
class HayBales
{
public:
    explicit HayBales(Workshop& a_rShop);

    CKHkPushStack& Add(const Place& a_rPlace);     // one metre high
    CKHkPushStack& AddTall(const Place& a_rPlace); // two: a friend helps to lift it

    CKHkPushStackType1& AddRunaway(const Place& a_rPlace); // a sheep has hidden in it

    void BringHome(CKHkHeroActivator& a_rLever) const; // all that are there, with each pull

private:
    CKHkPushStack& Add(const Place& a_rPlace, f32 a_fHeight, u32 a_ui32Flags);

    Workshop& m_rShop;
    CKSoundList* const m_pSounds;
    CParticlesNodeFx* const m_pTrail;
    CParticlesNodeFx* const m_pPuff;
    CKGrpPushStack& m_rGroup;
    CAnimationDictionary* m_pRunawayClips = nullptr; // once there is one
    CKSoundList* m_pRunawaySounds = nullptr;
    std::vector<CKHkPushStack*> m_apBales;
};
