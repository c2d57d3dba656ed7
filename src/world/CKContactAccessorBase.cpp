#include "world/CKContactAccessorBase.h"

#include "render/CKBoundingVolumeBase.h"

CKVector3 CKContactAccessorBase::GetPushFor(const CKBoundingVolumeBase* a_pVolume) const
{
    const CKVector3 vNormal = GetNormalFor(a_pVolume);
    if (m_ui32PairFlags & k_Overlap)
        return vNormal * m_fDepth;
    // Back to where they met, as far as it is the other one that stops it.
    return vNormal * ((m_fDepth - 1.0f) * DotVector3(m_vMotion, m_vNormal));
}

bool CKContactAccessorBase::IsActive() const
{
    const auto has = [](const CKBoundingVolumeBase* a_pVolume, u8 a_ui8Flags)
    { return (a_pVolume->m_ui8VolumeFlags & a_ui8Flags) == a_ui8Flags; };
    if (m_ui32Type == k_ProjectileHit)
        return has(m_pVolumeA, CKBoundingVolumeBase::k_InUse | CKBoundingVolumeBase::k_Target) &&
               has(m_pVolumeB, CKBoundingVolumeBase::k_Enabled | CKBoundingVolumeBase::k_Target);
    return has(m_pVolumeA, CKBoundingVolumeBase::k_Enabled) && has(m_pVolumeB, CKBoundingVolumeBase::k_Enabled);
}
