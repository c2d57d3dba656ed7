#pragma once

// Bales of hay for heroes to push about.

#include "authoring/PushBlocks.h"

class CKHkHeroActivator;
class CKHkPushObstacle;
class CKHkPushStackType1;
class CKHkPushStackType2;
class Workshop;

Model MakeBale(f32 a_fHeight);

// One for a level: its bales share signs, dust and what heroes do.
class HayBales
{
public:
    explicit HayBales(Workshop& a_rShop);

    CKHkPushStack& Add(const Place& a_rPlace);      // one metre high
    CKHkPushStack& AddTall(const Place& a_rPlace);  // two: a friend helps to lift it
    CKHkPushStack& AddStone(const Place& a_rPlace); // the same, of masonry

    CKHkPushStackType1& AddRunaway(const Place& a_rPlace); // a sheep has hidden in it
    // It eats balls of straw. A hungry one begins with its mouth open.
    CKHkPushStackType2& AddPumpkin(const Place& a_rPlace, bool a_bHungry = false);

    // A wagon laden so high that nobody gets over it. It fills a cut as wide as its lane, and is pushed along its z.
    CKHkPushObstacle& AddWagon(const Place& a_rPlace, bool a_bBothWays = false);
    static constexpr f32 k_fWagonLane = 3.0f;

    void BringHome(CKHkHeroActivator& a_rLever) const; // all that are there, with each pull
    void BringHome(CKHkHeroActivator& a_rLever, std::span<CKHkPushStack* const> a_apBales) const;

private:
    CKHkPushStack& Add(const Place& a_rPlace, Model a_Model, f32 a_fHeight, u32 a_ui32Flags);
    PushDraft MakeDraft(const CKSoundList& a_rSounds) const; // with all that they have in common

    Workshop& m_rShop;
    const std::vector<CAnimationDictionary*> m_apHeroClips;
    CKInputIconFxData* const m_pGrabIcon;
    CKSoundList* const m_pSounds;
    CParticlesNodeFx* const m_pTrail;
    CParticlesNodeFx* const m_pPuff;
    CKLocTextAccessor* const m_pPrompts;
    CKSekensLauncherCpnt* const m_pWords;
    CKGrpPushStack& m_rGroup;
    CAnimationDictionary* m_pRunawayClips = nullptr; // once there is one
    CKSoundList* m_pRunawaySounds = nullptr;
    std::vector<CKHkPushStack*> m_apBales;
    std::vector<CKHkPushObstacle*> m_apWagons;
};
