#pragma once

// For queries of what is around a block.

#include "mechanisms/push/CKHkPushStack.h"
#include "world/CKPFCellGrid.h"
#include "world/CKSrvCollision.h"

// Only the flags of the meshes change: who switched them off properly would have all lists of the level made anew.
class CKHkPushStack::ColumnGone
{
public:
    explicit ColumnGone(const CKHkPushStack& a_rStack) : m_rStack(a_rStack) { Toggle(); }
    ~ColumnGone() { Toggle(); }
    ColumnGone(const ColumnGone&) = delete;
    ColumnGone& operator=(const ColumnGone&) = delete;

private:
    void Toggle()
    {
        for (const CKHkPushStack* p = &m_rStack; p; p = p->m_pAbove)
            if (p->m_pCollisionMesh && !p->IsHidden())
                p->m_pCollisionMesh->m_ui16Flags ^= CCollisionMeshBase::k_Enabled;
    }

    const CKHkPushStack& m_rStack;
};
