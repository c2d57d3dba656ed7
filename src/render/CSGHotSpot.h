#pragma once

// A place on a node, or on a bone of it, where things are held: a weapon in a hand, a hat on a head.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"
#include "render/CSGLeaf.h"

class CSGHotSpot : public CKClass<CSGHotSpot, CKBaseObject, 12, 173>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    // All of them fail while the hot spot belongs to no node.
    bool AttachNode(CSGLeaf& a_rNode); // the node goes there
    bool AttachNodeKeepWorld(CSGLeaf& a_rNode);
    bool DetachNode(CSGLeaf& a_rNode);
    bool GetWorldPosition(CKVector3& a_rvPosition) const;
    bool GetWorldMatrix(CKMatrix& a_rMatrix) const;

    CSGBranch* m_pOwner = nullptr;
    u8 m_ui8Bone = CSGLeaf::k_ui8NoBone;
    // Relative to the owner or its bone.
    CKVector3 m_vPosition;
    CKQuaternion m_qRotation;

private:
    CKMatrix GetPlace() const;
};
