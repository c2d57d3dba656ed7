#pragma once

// A barrel organ whose pipes hop when it plays.

#include "sample/levels/Workshop.h"

class CKHkQ4SoundActivator;
class CParticlesNodeFx;

// It faces along z. What it wants to hear is for others to say, as groups of notes: four colours.
CKHkQ4SoundActivator& AddBarrelOrgan(Workshop& a_rShop, const Place& a_rPlace);
CKHkQ4SoundActivator& AddBarrelOrganAt(Workshop& a_rShop, const Place& a_rOrgan); // also above the land
void AddMelody(CKHkQ4SoundActivator& a_rOrgan, std::initializer_list<u8> a_aui8Groups);
std::vector<CParticlesNodeFx*> AddOrganLamps(Workshop& a_rShop, const Place& a_rPlace); // three on its front

Place GetGrindersPlace(const Place& a_rOrgan);
CParticlesNodeFx* AddLampGlow(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace);
