#pragma once

#include "render/CSGBranch.h"

// Nothing can hang from itself, or from what hangs from it; but a damaged file may ask for it.
inline bool IsOrHangsFrom(const CSGLeaf* a_pNode, const CSGLeaf* a_pAncestor)
{
    while (a_pNode && a_pNode != a_pAncestor)
        a_pNode = a_pNode->m_pParent;
    return a_pNode != nullptr;
}
