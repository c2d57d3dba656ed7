#pragma once

// The heroes of a level: two who fight and a companion, or the twelve of an event. They have the speeds, jumps, volumes
// and places on their bodies that heroes need; figures, clips and sounds are whoever's who makes the level.

#include "authoring/CKLevelDraft.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "render/CNodeMask.h"

class CAnimatedNode;
class CAnimationDictionary;
class CKBlenderController;

class HeroTeam
{
public:
    explicit HeroTeam(CKLevelDraft& a_rLevel, bool a_bForEvent = false);

    // The next slot's. The model hangs from the level's scene root, and stands where the hero begins; its anchors are
    // places on it, until a figure's bones take them.
    CKHkQ4Hero& AddHero(CNode& a_rModel);

    // Lets a figure play what its hero does. He speaks with the bones of his head, and may hold one arm out.
    void GiveClips(CKHkQ4Hero& a_rHero, CAnimatedNode& a_rFigure, CAnimationDictionary& a_rClips,
                   const CNodeMask& a_rHead = {}, const CNodeMask& a_rArm = {});

    CKGrpQ4Hero& m_rGroup;

private:
    CKBlenderController& AddChannel(CKHkQ4Hero& a_rHero, CAnimatedNode& a_rFigure, const CNodeMask& a_rBones);
    void AddAnchors(CKHkQ4Hero& a_rHero);
    void AddVolumes(CKHkQ4Hero& a_rHero);
    void AddVolume(CKHkQ4Hero& a_rHero, f32 a_fHeight, f32 a_fRadius, u16 a_ui16Mask);
    static void FillRows(CKHkQ4Hero& a_rHero);
    static void FillAttacks(CKHkQ4Hero& a_rHero);
    static void MakeCompanion(CKHkQ4Hero& a_rHero);

    CKLevelDraft& m_rLevel;
};
