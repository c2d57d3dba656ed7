#include "core/CKQuadtreeAgentBase.h"

#include "core/CKClass.h"
#include "core/CKLinks.h"
#include "core/CKQuadtree.h"

#include <algorithm>

static const CKClassDescriptor<CKQuadtreeAgentBranch> s_BranchDescriptor;
static const CKClassDescriptor<CKQuadtreeAgentLeaf> s_LeafDescriptor;

void CKQuadtreeAgentBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_vMinimum, m_vMaximum, m_ui8Value, m_pParent, m_ui32Value, m_pCell, m_apObjects, m_bDirty);
}

void CKQuadtreeAgentBase::InvalidateBounds()
{
    CKQuadtreeAgentBase* agent = this;
    for (; agent && !agent->m_bDirty; agent = agent->m_pParent)
    {
        agent->m_bDirty = true;
        agent->m_apObjects[0] = nullptr;
    }
    // Above a dirty agent everything is known to be dirty.
    if (!agent && m_pCell && m_pCell->m_pTree)
        m_pCell->m_pTree->m_aUpdateFlags = {1, 1};
}

void CKQuadtreeAgentBranch::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pFirstChild);
}

void CKQuadtreeAgentBranch::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    // In a damaged file, the way down may lead back here.
    if (IsTooDeep<CKQuadtreeAgentBranch>(this, &CKQuadtreeAgentBranch::m_pParent))
        m_pParent = nullptr;
    if (m_pFirstChild && m_pFirstChild->m_pParent != this)
        m_pFirstChild = nullptr;
}

void CKQuadtreeAgentBranch::UpdateBounds()
{
    m_vMinimum = {CKBox::k_fLargest, CKBox::k_fLargest};
    m_vMaximum = k_vEmptyCorner;
    bool empty = true;
    for (CKQuadtreeAgentBase* child = m_pFirstChild; child; child = child->m_pNext)
    {
        if (child->m_bDirty)
            child->UpdateBounds();
        if (child->m_vMinimum == k_vEmptyCorner)
            continue;
        m_vMinimum = {std::min(m_vMinimum.x, child->m_vMinimum.x), std::min(m_vMinimum.y, child->m_vMinimum.y)};
        m_vMaximum = {std::max(m_vMaximum.x, child->m_vMaximum.x), std::max(m_vMaximum.y, child->m_vMaximum.y)};
        empty = false;
    }
    if (empty)
        m_vMinimum = k_vEmptyCorner;
}
