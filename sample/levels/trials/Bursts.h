#pragma once

#include "core/CKMath.h"

class CParticlesNodeFx;
class SampleLevel;

// Drops, dust, or scraps of coloured paper.
struct Burst
{
    CKColourF m_Colour;
    u8 m_ui8Count;
    f32 m_fSpeed;
    f32 m_fSize;
    f32 m_fLife;
    f32 m_fWeight;
    f32 m_fSpread;
};

CParticlesNodeFx* AddBurst(SampleLevel& a_rLevel, const Burst& a_rBurst); // for anywhere in the level
