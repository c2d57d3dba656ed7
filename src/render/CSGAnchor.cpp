#include "render/CSGAnchor.h"

#include "core/CKClass.h"
#include "engine/CKHkBase.h"
#include "render/CRenderList.h"

static const CKClassDescriptor<CSGAnchor> s_Descriptor;

void CSGAnchor::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pAnchored);
}

void CSGAnchor::QueueForRender(const CRenderView& a_rView)
{
    if (IsHidden())
        return;
    Stamp();
    if (m_pAnchored)
        m_pAnchored->OnAnchorShown(a_rView.m_rTimer);
}
