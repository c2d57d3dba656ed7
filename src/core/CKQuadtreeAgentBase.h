#pragma once

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

#include <array>

class CKQuadtreeAgentBranch;
class CKQuadtreeCell;

// Something that moves through a quadtree, or a group of such things, with a rectangle around it.
class CKQuadtreeAgentBase : public CKClass<CKQuadtreeAgentBase, CKBaseObject, 12, 384>
{
public:
    // Both corners of a rectangle around nothing.
    static constexpr CKVector2 k_vEmptyCorner = {-CKBox::k_fLargest, -CKBox::k_fLargest};

    void TransferBody(CKBodyIo& a_rIo) override;

    // The rectangle has changed: those around it, up to the top, have to be computed again.
    void InvalidateBounds();
    virtual void UpdateBounds() { m_bDirty = false; }

    CKQuadtreeAgentBase* m_pNext = nullptr; // in the parent's list
    CKVector2 m_vMinimum = k_vEmptyCorner;  // x, z
    CKVector2 m_vMaximum = k_vEmptyCorner;
    u8 m_ui8Value = 0;
    CKQuadtreeAgentBranch* m_pParent = nullptr;
    u32 m_ui32Value = 0;
    CKQuadtreeCell* m_pCell = nullptr;
    std::array<CKBaseObject*, 2> m_apObjects = {}; // the first is lost with every change
    bool m_bDirty = false;
};

// The rectangle around its children.
class CKQuadtreeAgentBranch : public CKClass<CKQuadtreeAgentBranch, CKQuadtreeAgentBase, 12, 377>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    // Leaves the branch dirty: whoever walks the tree decides when it is done with it.
    void UpdateBounds() override;

    CKQuadtreeAgentBase* m_pFirstChild = nullptr;
};

// A single thing. Its owner sets the rectangle and then calls InvalidateBounds.
class CKQuadtreeAgentLeaf : public CKClass<CKQuadtreeAgentLeaf, CKQuadtreeAgentBase, 12, 378>
{
};
