#include "core/CKBsptree.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKBsptreeNode> s_NodeDescriptor;
static const CKClassDescriptor<CKBsptree> s_TreeDescriptor;

void CKBsptreeNode::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_aSplitterData, m_ui32Splitter, m_ui8Splitter, m_apChildren, m_apObjects);
    a_rIo.Counted<u32>(m_aValues);
}

void CKBsptreeNode::Unload()
{
    m_aValues.clear();
    m_aValues.shrink_to_fit();
}

void CKBsptree::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pRoot, m_aValues);
}
