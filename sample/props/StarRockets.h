#pragma once

// Rockets that rise one after the other and burst into stars, again and again while their first sequence plays.

#include "core/CKMath.h"

#include <span>

class CKHkParticlesSequencer;
class CParticlesNodeFx;
class SampleLevel;

struct StarRocket
{
    CKVector3 m_vStart;
    f32 m_fRise = 0.0f;
    CKColourF m_Colour;
};

constexpr f32 k_fRocketBeat = 0.35f; // seconds from one to the next
// The larger they are, the longer they shine. At night they do so through the shade of the evening.
CKHkParticlesSequencer& AddStarRockets(SampleLevel& a_rLevel, std::span<const StarRocket> a_aRockets,
                                       f32 a_fSize = 1.0f, bool a_bAtNight = false);
CParticlesNodeFx* AddStarBurst(SampleLevel& a_rLevel, const CKColourF& a_rColour, f32 a_fSize); // at night, on demand
