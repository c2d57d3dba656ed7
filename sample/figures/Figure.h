#pragma once

// Villagers: skinned figures that stand, wave, walk or run, as whoever moves their node has it. They are lit by the
// level's lights, and black without any: AddDaylight and ShineOnAll of Lights.h come after them.

#include "authoring/World.h"
#include "render/CAnimatedNode.h"
#include "sample/figures/FigureParts.h"

class CAnimationDictionary;
class CKHkMovableCharacter;
class CKShadowCpnt;

// The villagers of one maker share their clips.
class FigureMaker
{
public:
    explicit FigureMaker(SampleLevel& a_rLevel);

    static constexpr u32 k_ui32LookCount = 6;
    static const figure::Look& GetLook(u32 a_ui32Number); // after the last one, the first again
    // About 1.7 m tall; faces along its node's `at`. Whoever the player drives has every detail.
    CAnimatedNode* Add(CSGBranch& a_rParent, const CKVector3& a_vPlace, const figure::Look& a_rLook,
                       f32 a_fDetail = 0.6f);
    // One whom somebody else moves and animates.
    CAnimatedNode* AddPuppet(CSGBranch& a_rParent, const CKVector3& a_vPlace, const figure::Look& a_rLook)
    {
        return AddBody(a_rParent, a_vPlace, a_rLook, 0.6f);
    }
    // One who lives on his own. authoring/Creatures.h says how, and then FitGaits.
    CKHkMovableCharacter& AddCharacter(CSGBranch& a_rParent, const CKVector3& a_vPlace, f32 a_fHeading,
                                       const figure::Look& a_rLook);
    static void FitGaits(CKHkMovableCharacter& a_rCharacter);

private:
    CAnimatedNode* AddBody(CSGBranch& a_rParent, const CKVector3& a_vPlace, const figure::Look& a_rLook, f32 a_fDetail);
    CNode* AddLoad(CAnimatedNode& a_rFigure, figure::Load a_eLoad);

    SampleLevel& m_rLevel;
    CAnimationDictionary* const m_pClips;
    CAnimationDictionary* m_pCharacterClips = nullptr;
    CKShadowCpnt* const m_pShadow;
};
