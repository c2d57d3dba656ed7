#include "fx/effects/CKExplosionFx.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKExplosionFxData> s_DataDescriptor;
static const CKClassDescriptor<CKExplosionNodeFx> s_NodeDescriptor;

CKFullClassId CKExplosionFxData::GetNodeFxClassId() const
{
    return CKExplosionNodeFx::k_FullClassId;
}

bool CKExplosionFxData::SetShockWaveVolumeValue(u32)
{
    return false;
}

void CKExplosionNodeFx::SetPosition(const CKVector3&, const CKBaseObject*) {}
void CKExplosionNodeFx::SetMatrix(const CKMatrix&, const CKBaseObject*) {}
void CKExplosionNodeFx::AlignToDirection(const CKVector3&, const CKBaseObject*) {}
void CKExplosionNodeFx::SetVolumeOwner(CKBaseObject*, const CKBaseObject*) {}
void CKExplosionNodeFx::SetVolumeKind(u8, const CKBaseObject*) {}
void CKExplosionNodeFx::SetVolumeMask(u16, const CKBaseObject*) {}
void CKExplosionNodeFx::Start(const CKBaseObject*, const CKMatrix*, CKBaseObject*) {}
