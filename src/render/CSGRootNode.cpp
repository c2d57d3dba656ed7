#include "render/CSGRootNode.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CSGRootNode> s_Descriptor;

void CSGRootNode::RegisterForSave(CKLoadContext a_eSave)
{
    for (CSGLeaf* pChild = m_pFirstChild; pChild; pChild = pChild->m_pNextSibling)
        pChild->RegisterForSave(a_eSave);
}
