#pragma once

// Particles that are born wherever somebody asks for them, at many places in one frame: clods, straw, glints.

#include "authoring/World.h"
#include "platform/gfx/Emitter.h"
#include "render/CDrawMode.h"

class CKParticlesEffectFxData;
class CParticlesNodeFx;

struct Specks
{
    u32 m_ui32Most = 64;
    f32 m_fGap = 0.0f; // seconds; 0: as often as asked
    f32 m_fSpeed = 0.0f;
    f32 m_fFall = 0.0f;
    f32 m_fSize = 0.1f;
    f32 m_fLife = 1.0f;
    f32 m_fSpread = 0.2f; // of their places, and of their ways
    CKColourF m_Colour;
};

std::unique_ptr<gfx::Emitter> MakeSpecks(const Specks& a_rSpecks); // for a node of its own
CParticlesNodeFx* AddSpecks(SampleLevel& a_rLevel, const Specks& a_rSpecks, gfx::Ref<gfx::Texture> a_pTexture,
                            CDrawMode a_eDrawMode = CDrawMode::Blended);
// An effect that others begin and end, or a burst: drops that are thrown up. A level has one of each variant.
CKParticlesEffectFxData* AddScraps(SampleLevel& a_rLevel, u8 a_ui8Variant, bool a_bBurst, const Specks& a_rSpecks);
