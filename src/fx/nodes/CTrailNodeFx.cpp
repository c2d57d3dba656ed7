#include "fx/nodes/CTrailNodeFx.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CTrailNodeFx> s_Descriptor;

u8 CTrailNodeFx::FindIdleTrail() const
{
    return k_ui8None;
}
bool CTrailNodeFx::IsRecording(u32) const
{
    return false;
}
void CTrailNodeFx::SetRecording(u32, bool, bool) {}
void CTrailNodeFx::SetPoints(u32, const CKVector3&, const CKVector3&) {}
void CTrailNodeFx::SetColour(u32, CKColour) {}
void CTrailNodeFx::ResetHistory(u32) {}
