#include "render/CKBoundingVolumeBase.h"

#include "core/CKClass.h"

void CKBoundingVolumeBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    // A sphere that the pool has lent out goes into a file as a free one.
    constexpr u8 k_ui8Lent = k_Pooled | k_InUse;
    bool bLent = !a_rIo.IsReading() && IsPooledVolume() && (m_ui8VolumeFlags & k_ui8Lent) == k_ui8Lent;
    if (bLent)
    {
        a_rIo.Unused<u8>(m_ui8VolumeFlags & ~k_InUse);
        a_rIo.Fields(m_ui8VolumeKind, m_ui16VolumeMask, m_fRadius);
        a_rIo.Unused<CKBaseObject*>(nullptr);
    }
    else
        a_rIo.Fields(m_ui8VolumeFlags, m_ui8VolumeKind, m_ui16VolumeMask, m_fRadius, m_pOwner);
    if (a_rIo.IsReading())
        m_ui32Runtime = 0;
}

void CKBoundingVolumeBase::AfterLoad(CKLoadContext a_eContext)
{
    m_ui32PairState = 0;
    Super::AfterLoad(a_eContext);
}
