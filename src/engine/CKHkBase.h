#pragma once

// Base of every game object: what acts or stands in a level and belongs to a group.

#include "engine/CKSectorObjectBase.h"

class CAnimBlendDriver;
class CNode;
struct CKShadowCasterInfo;

class CKHkBase : public CKClass<CKHkBase, CKSectorObjectBase, 2, 0>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    // The record of an object that throws a shadow, asked for by the id of CKShadowCpnt.
    virtual CKShadowCasterInfo* GetComponent(CKFullClassId a_FullId) { return nullptr; }
    // The object's sounds follow the node.
    virtual void AttachSounds(CNode* a_pNode) {}
    // What cross-fades the animations of the object's node; null when the node plays them itself.
    virtual CAnimBlendDriver* GetNodeTransform();
    // In every frame in which the scene shows an anchor that the object is tied to.
    virtual void OnAnchorShown(const CKTimer& a_rTimer) {}

    CKSectorObjectBase* m_pOwner = nullptr; // held in the object's stead by cinematics
    CNode* m_pNode = nullptr;
};

// Base of game objects that only mark something, such as a place for a camera.
class CKHkDefaultBase : public CKClass<CKHkDefaultBase, CKHkBase, 2, 19>
{
};
