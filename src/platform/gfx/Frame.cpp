#include "platform/gfx/Frame.h"

#include "platform/gfx/Atomic.h"
#include "platform/gfx/Hierarchy.h"

namespace gfx
{

namespace
{

// For lists whose members know what points to them.
void InsertFirst(Frame& a_rFrame, Frame*& a_rpFirst, Frame* Frame::*a_pNext, Frame** Frame::*a_ppLink)
{
    a_rFrame.*a_pNext = a_rpFirst;
    if (a_rpFirst)
        a_rpFirst->*a_ppLink = &(a_rFrame.*a_pNext);
    a_rpFirst = &a_rFrame;
    a_rFrame.*a_ppLink = &a_rpFirst;
}

void Remove(Frame& a_rFrame, Frame* Frame::*a_pNext, Frame** Frame::*a_ppLink)
{
    *(a_rFrame.*a_ppLink) = a_rFrame.*a_pNext;
    if (a_rFrame.*a_pNext)
        (a_rFrame.*a_pNext)->*a_ppLink = a_rFrame.*a_ppLink;
    a_rFrame.*a_pNext = nullptr;
    a_rFrame.*a_ppLink = nullptr;
}

} // namespace

Frame::Frame() = default;

Frame::~Frame()
{
    while (m_pFirstChild)
        m_pFirstChild->Unlink();
    Unlink();
    Unmark();
    while (m_pFirstAtomic)
        m_pFirstAtomic->Attach(nullptr);
}

void Frame::AddChild(Frame& a_rChild)
{
    a_rChild.Unlink();
    a_rChild.m_pParent = this;
    InsertFirst(a_rChild, m_pFirstChild, &Frame::m_pNextSibling, &Frame::m_ppLink);
    a_rChild.SetRoot(m_pRoot);
    a_rChild.MarkDirty();
}

void Frame::Unlink()
{
    if (!m_pParent)
        return;
    Remove(*this, &Frame::m_pNextSibling, &Frame::m_ppLink);
    m_pParent = nullptr;
    SetRoot(this);
    MarkDirty();
}

void Frame::SetRoot(Frame* a_pRoot)
{
    bool dirty = IsDirty();
    Unmark();
    m_pRoot = a_pRoot;
    if (dirty)
        MarkDirty();
    for (Frame* pChild = m_pFirstChild; pChild; pChild = pChild->m_pNextSibling)
        pChild->SetRoot(a_pRoot);
}

void Frame::MarkDirty()
{
    if (!IsDirty())
        InsertFirst(*this, m_pRoot->m_pFirstDirty, &Frame::m_pNextDirty, &Frame::m_ppDirtyLink);
}

void Frame::Unmark()
{
    if (IsDirty())
        Remove(*this, &Frame::m_pNextDirty, &Frame::m_ppDirtyLink);
}

void Frame::UpdateHierarchy()
{
    while (Frame* pMoved = m_pRoot->m_pFirstDirty)
    {
        for (Frame* pAbove = pMoved->m_pParent; pAbove; pAbove = pAbove->m_pParent)
            if (pAbove->IsDirty())
                pMoved = pAbove;
        pMoved->UpdateSubtree();
    }
}

// A frame that moves takes everything below it along.
void Frame::UpdateSubtree()
{
    Unmark();
    if (m_pParent)
        MultiplyMatrices(m_World, m_Modelling, m_pParent->m_World);
    else
        m_World = m_Modelling;
    m_bObjectsDirty = true;
    UpdateDescendants();
}

void Frame::UpdateDescendants()
{
    for (Frame* pChild = m_pFirstChild; pChild; pChild = pChild->m_pNextSibling)
        pChild->UpdateSubtree();
}

} // namespace gfx
