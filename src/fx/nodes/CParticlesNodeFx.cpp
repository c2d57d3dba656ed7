#include "fx/nodes/CParticlesNodeFx.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CParticlesNodeFx> s_Descriptor;

void CParticlesNodeFx::SetEmitting(bool) {}
void CParticlesNodeFx::StartBurst() {}
void CParticlesNodeFx::StartBurst(const CKVector3&, const CKVector3&) {}
void CParticlesNodeFx::StopAndClear() {}

bool CParticlesNodeFx::AddParticle(const CKVector3&, const CKVector3&)
{
    return false;
}
bool CParticlesNodeFx::AddTrailParticle(const CKVector3&, f32)
{
    return false;
}
void CParticlesNodeFx::SetParticlePosition(u32, const CKVector3&) {}
void CParticlesNodeFx::ClearPoints() {}

void CParticlesNodeFx::SetParticleSize(const CKVector2&, const CKVector2&) {}
void CParticlesNodeFx::ComputeBoundingRadius() {}

gfx::Emitter* CParticlesNodeFx::GetEmitter() const
{
    return nullptr;
}
bool CParticlesNodeFx::HasLiveParticles() const
{
    return false;
}
