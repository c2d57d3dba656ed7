#pragma once

// What makes a scene node a clone: an instance of the clone manager stands in its place and is drawn for it.

#include "platform/gfx/Frustum.h"
#include "platform/gfx/InstanceSet.h"

class CNode;

class CCloneBinding
{
public:
    static CCloneBinding* Find(CNode* a_pNode); // null for what is no clone

    void HangInstance(CNode& a_rNode) const; // after the node has been loaded
    // Has the instance drawn in this picture, unless the node's world sphere is out of sight or too far away.
    bool Show(const CNode& a_rNode, gfx::Overlap a_eSeen) const;

    void SetTag(u16 a_ui16Tag) { m_ui32CloneValue = u32(a_ui16Tag) << 16 | (m_ui32CloneValue & 0xFFFF); }
    u16 GetTag() const { return u16(m_ui32CloneValue >> 16); }

    u32 m_ui32CloneValue = 0; // the tag, and below it which of the instance's flags k_GivesWay and k_AsAWhole are set
    // From the manager, for the whole level, also while the node's sector is away. Its sphere is around the node.
    gfx::InstanceSet::Instance* m_pInstance = nullptr;
};
