#include "fx/nodes/CNodeFxBase.h"

#include "core/CKClass.h"
#include "render/CGeometry.h"

void CNodeFxBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_bFog);
}

void CNodeFxBase::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext == CKLoadContext::Level)
        for (CGeometry* pGeometry = m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
        {
            pGeometry->m_ui32RenderFlags &= ~CGeometry::k_Fog;
            if (m_bFog)
                pGeometry->m_ui32RenderFlags |= CGeometry::k_Fog;
        }
    Super::AfterLoad(a_eContext);
}
