#include "engine/CKSectorObjectBase.h"

#include "core/CKBodyIo.h"

void CKSectorObjectBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui32Flags, m_ui32Sector);
    a_rIo.ReferenceAs<CKSectorObjectBase>(m_pNextUpdate);
}

void CKSectorObjectBase::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext == CKLoadContext::Level)
        m_ui32Flags |= k_Dormant;
}

void CKSectorObjectBase::OnSectorLoaded(u32 a_ui32Sector)
{
    if (a_ui32Sector != m_ui32Sector)
        return;
    m_ui32Flags &= ~k_Dormant;
    Activate();
}

void CKSectorObjectBase::OnSectorUnloaded(u32 a_ui32Sector)
{
    if (a_ui32Sector != m_ui32Sector)
        return;
    Deactivate();
    m_ui32Flags |= k_Dormant;
}
