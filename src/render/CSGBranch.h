#pragma once

// A scene node that others can hang from.

#include "render/CSGLeaf.h"

class CSGBranch : public CKClass<CSGBranch, CSGLeaf, 11, 9>
{
public:
    ~CSGBranch() override;
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void CheckLinks() override;
    void AfterLoad(CKLoadContext a_eContext) override;

    virtual void AddChild(CSGLeaf& a_rNode);    // which leaves its former parent
    virtual void RemoveChild(CSGLeaf& a_rNode); // free afterwards, whoever's child it was
    // To a bone, if the node has any; k_ui8NoBone is the node itself.
    virtual void AttachToBone(u8 a_ui8Bone, CSGLeaf& a_rNode) { AddChild(a_rNode); }
    // These leave it where it is in the world.
    void AddChildKeepWorld(CSGLeaf& a_rNode) { AttachToBoneKeepWorld(k_ui8NoBone, a_rNode); }
    void AttachToBoneKeepWorld(u8 a_ui8Bone, CSGLeaf& a_rNode);

    void QueueForRender(const CRenderView& a_rView) override;
    bool UpdateWorldMatrices(bool a_bForce) override;
    void UpdateChildWorldMatrix(CSGLeaf& a_rChild); // after its own and those of its ancestors
    // What hangs there moves with this. The node's own matrix must be up to date.
    virtual CKMatrix GetBoneWorldMatrix(u8 a_ui8Bone) const { return GetWorldMatrix(); }
    u32 CollectFlaggedChildren(std::span<CSGLeaf*> a_apOut) const override;

    CSGLeaf* m_pFirstChild = nullptr;

protected:
    // For lists of nodes that hang from this one.
    void DropForeignNodes(CSGLeaf*& a_rpFirst, bool a_bOnBones); // a damaged file may lead on into another list
    void ReleaseNodes(CSGLeaf*& a_rpFirst);                      // they have no parent any more
    static u32 CollectFlaggedNodes(CSGLeaf* a_pFirst, std::span<CSGLeaf*> a_apOut);

    void QueueChildren(const CRenderView& a_rView);
};
