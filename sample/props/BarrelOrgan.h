#pragma once

// A barrel organ with four large pipes, and a plate in the ground for each. Pipes and plates have the colours of the
// notes that a display shows.

#include "sample/levels/Workshop.h"

class CKHkShowOrgan;
class CParticlesNodeFx;
class CSGBranch;

// It faces whoever plays it. Its tune, and what comes of it, are the level's.
CKHkShowOrgan& AddBarrelOrgan(Workshop& a_rShop, const Place& a_rPlace);
// One of a row that tells how many verses it has heard.
CParticlesNodeFx* AddLampGlow(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace);
// For those who don't play: beside it, and out of everybody's way.
Place GetGrindersPlace(const Place& a_rOrgan);
