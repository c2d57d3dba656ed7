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
    using Volume = CKBoundingVolumeBase;
    if (m_ui32Type == k_ProjectileHit) // what flies may have ended there before the target looks
        return m_pVolumeB->HasVolumeFlags(Volume::k_Enabled | Volume::k_Target);
    return m_pVolumeA->HasVolumeFlags(Volume::k_Enabled) && m_pVolumeB->HasVolumeFlags(Volume::k_Enabled);
}
