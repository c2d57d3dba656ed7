#pragma once

// Joss, Orla and Pell: the figures and sounds of the heroes whom HeroTeam makes.
//
//     HeroTeam team(rLevel);
//     HeroFigures figures(rLevel, rShop.m_Sounds);
//     for (const CKVector3& vPlace : avPlaces)
//         figures.Add(team, vPlace);
//
// Their level needs shadows (a FigureMaker brings them) and lights, which come after them.

#include "authoring/HeroTeam.h"
#include "authoring/World.h"
#include "sample/figures/HeroEffects.h"
#include "sample/sound/Sounds.h"

#include <map>
#include <optional>

class CKShadowCpnt;
class CParticlesNodeFx;
namespace figure
{
struct Build;
struct HeroLook;
} // namespace figure

class HeroFigures
{
public:
    HeroFigures(SampleLevel& a_rLevel, Sounds& a_rSounds);

    // Who has the team's next slot: the three in this order, or the twelve of an event.
    CKHkQ4Hero& Add(HeroTeam& a_rTeam, const CKVector3& a_vPlace, f32 a_fHeading = 0.0f); // degrees
    // The figure of one of them alone, which does the same for ever.
    CAnimatedNode& AddFigure(u32 a_ui32Hero, gfx::Clip (*a_pMakeClip)(const figure::Build& a_rBuild));

private:
    struct Common
    {
        CAnimationDictionary* m_pClips = nullptr;
        CKSoundList* m_pSounds = nullptr;
    };
    const Common& GetCommon(const figure::HeroLook& a_rLook);
    CAnimatedNode& AddFigure(const figure::HeroLook& a_rLook);
    void AddLuggage(CAnimatedNode& a_rFigure, const figure::HeroLook& a_rLook, CLightSet* a_pLights);
    CAnimationDictionary& AddClips(const figure::HeroLook& a_rLook);
    CParticlesNodeFx* AddDust(f32 a_fSize, u8 a_ui8Puffs); // at any place, for all of them

    SampleLevel& m_rLevel;
    Sounds& m_rSounds;
    std::map<f32, Common> m_aCommon;      // of those who are built alike, by the pitch of what they do
    std::optional<HeroEffects> m_Effects; // from the first hero on
    CKShadowCpnt* const m_pShadow;
    CParticlesNodeFx* const m_pFootDust;
    CParticlesNodeFx* const m_pHandDust;
};

// What Joss and Orla do on a rope.
std::vector<CAnimationDictionary*> AddRopeClips(SampleLevel& a_rLevel);
// At a crank.
std::vector<CAnimationDictionary*> AddCrankClips(SampleLevel& a_rLevel);
// At a block that is pushed.
std::vector<CAnimationDictionary*> AddPushClips(SampleLevel& a_rLevel);
// Of Joss in a cable car, and of Orla who pulls it.
CAnimationDictionary* AddRideClips(SampleLevel& a_rLevel);
CAnimationDictionary* AddTowClips(SampleLevel& a_rLevel);
// Of both on the bench of a lamp.
std::vector<CAnimationDictionary*> AddSitClips(SampleLevel& a_rLevel);
// Of both when they have found something.
std::vector<CAnimationDictionary*> AddFinderClips(SampleLevel& a_rLevel);
// Of Pell, who shows the way.
CAnimationDictionary* AddGuideClips(SampleLevel& a_rLevel);
// Of whom carries the compass, and of whom it floats above.
std::array<CAnimationDictionary*, 2> AddCompassClips(SampleLevel& a_rLevel);
