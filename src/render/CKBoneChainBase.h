#pragma once

// Turns some bones of a figure after its clip has posed it. The picture shows it when that happens while the figure's
// children are visited, as from an anchor on it.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

class CAnimatedNode;
namespace gfx
{
class Interpolator;
}

class CKBoneChainBase : public CKClass<CKBoneChainBase, CKBaseObject, 13, 4>
{
public:
    virtual u32 GetJointNode(u32 a_ui32Joint) const = 0; // in the skeleton
    virtual void Update(const CKTimer& a_rTimer) = 0;

    CKBaseObject* m_pRef = nullptr; // kept from the file, used by nobody
    CAnimatedNode* m_pNode = nullptr;

protected:
    // The pose to change; null when the figure lacks a node of the chain.
    gfx::Interpolator* GetPose(u32 a_ui32JointCount, u32 a_ui32ExtraNode) const;
    CKMatrix GetWorldMatrix(u32 a_ui32Node) const; // of a node that the figure has
};
