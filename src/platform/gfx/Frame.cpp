#include "platform/gfx/Frame.h"

#include "platform/gfx/Atomic.h"
#include "platform/gfx/Hierarchy.h"

namespace gfx
{

namespace
{

void SetRoot(Frame& a_rFrame, Frame* a_pRoot)
{
    a_rFrame.m_pRoot = a_pRoot;
    for (Frame* pChild = a_rFrame.m_pFirstChild; pChild; pChild = pChild->m_pNextSibling)
        SetRoot(*pChild, a_pRoot);
}

// A frame that moves takes everything below it along.
void UpdateBelow(Frame& a_rFrame, bool a_bMoved)
{
    for (Frame* pChild = a_rFrame.m_pFirstChild; pChild; pChild = pChild->m_pNextSibling)
    {
        bool moved = a_bMoved || (pChild->m_ui8Marks & Frame::k_WorldDirty);
        if (moved)
        {
            MultiplyMatrices(pChild->m_World, pChild->m_Modelling, a_rFrame.m_World);
            pChild->m_ui8Marks &= u8(~Frame::k_WorldDirty);
        }
        UpdateBelow(*pChild, moved);
    }
}

} // namespace

Frame::Frame() = default;

Frame::~Frame()
{
    while (m_pFirstChild)
        m_pFirstChild->Unlink();
    Unlink();
    while (m_pFirstAtomic)
        m_pFirstAtomic->Attach(nullptr);
}

void Frame::AddChild(Frame& a_rChild)
{
    a_rChild.Unlink();
    a_rChild.m_pParent = this;
    a_rChild.m_pNextSibling = m_pFirstChild;
    m_pFirstChild = &a_rChild;
    SetRoot(a_rChild, m_pRoot);
    a_rChild.MarkDirty();
}

void Frame::Unlink()
{
    if (!m_pParent)
        return;
    Frame** ppLink = &m_pParent->m_pFirstChild;
    while (*ppLink && *ppLink != this)
        ppLink = &(*ppLink)->m_pNextSibling;
    if (*ppLink)
        *ppLink = m_pNextSibling;
    m_pParent = nullptr;
    m_pNextSibling = nullptr;
    SetRoot(*this, this);
    MarkDirty();
}

void Frame::MarkDirty()
{
    m_pRoot->m_ui8Marks |= k_HierarchyDirty | k_HierarchyObjectsDirty;
    m_ui8Marks |= k_WorldDirty | k_ObjectsDirty;
}

void Frame::UpdateHierarchy()
{
    Frame& rRoot = *m_pRoot;
    if (!(rRoot.m_ui8Marks & k_HierarchyDirty))
        return;
    bool moved = rRoot.m_ui8Marks & k_WorldDirty;
    if (moved)
        rRoot.m_World = rRoot.m_Modelling;
    rRoot.m_ui8Marks &= u8(~(k_HierarchyDirty | k_WorldDirty));
    UpdateBelow(rRoot, moved);
}

void Frame::UpdateDescendants()
{
    UpdateBelow(*this, false);
}

} // namespace gfx
