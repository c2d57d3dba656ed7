#include "render/CSpawnNode.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CSpawnNode> s_Descriptor;

void CSpawnNode::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_Binding);
}

void CSpawnNode::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Level)
        m_Binding.Reset(*this);
}

void CSpawnNode::QueueForRender(const CRenderView& a_rView)
{
    if (IsHidden() || !m_Binding.IsVisible(*this, a_rView))
        return;
    CSpawnBinding::DrawNode(*this, a_rView, nullptr);
    Stamp();
    QueueChildren(a_rView);
}
