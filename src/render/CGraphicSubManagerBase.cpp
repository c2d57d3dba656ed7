#include "render/CGraphicSubManagerBase.h"

#include "core/CKClass.h"
#include "render/CLightSet.h"

void CGraphicSubManagerBase::Unload()
{
    Super::Unload();
    m_pLink = nullptr;
    m_pOwnerLink = nullptr;
}

void CGraphicSubManagerBase::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pLink, m_pOwnerLink, m_ui32RenderFlags);
    m_ui32RenderFlags &= ~k_Placed;
}
