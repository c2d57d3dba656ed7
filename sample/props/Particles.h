#pragma once

// Things that give off particles. Each stands on a node of its own, with its foot at the given place. The
// fountain and the fire are made of the textures of stage/Stuff.h.

#include "platform/gfx/Emitter.h"
#include "sample/World.h"

// A stone basin with a jet that falls into a bowl and over its rim. It stays where it is built.
CNode* AddFountain(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace);
constexpr f32 k_fFountainRadius = 2.3f;

// It drifts in the wind.
void AddChimneySmoke(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace);
constexpr f32 k_fSmokeHeight = 5.0f; // up to where it can be seen

// They tumble down from a level square of this size, for about four metres.
void AddPetals(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace, f32 a_fSize);

// Logs in a ring of stones, with flames, sparks and smoke.
CNode* AddFire(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace);

// What they are made of: a node whose emitters keep going, and an emitter on it. The caller says how its particles fly
// and look.
CNode* AddParticleNode(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace);
struct ParticleStream
{
    gfx::Ref<gfx::Texture> m_pTexture;
    CDrawMode m_eDrawMode = CDrawMode::Blended;
    f32 m_fPerSecond = 10.0f;
    f32 m_fLife = 1.0f;
    f32 m_fLifeVariation = 0.0f;
};
gfx::Emitter& AddEmitter(SampleLevel& a_rLevel, CNode& a_rNode, const ParticleStream& a_rStream);
