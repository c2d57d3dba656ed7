#include "render/CSGBranch.h"

#include "core/CKClass.h"
#include "core/CKLinks.h"
#include "render/NodeLinks.h"

static const CKClassDescriptor<CSGBranch> s_Descriptor;

CSGBranch::~CSGBranch()
{
    ReleaseNodes(m_pFirstChild);
}

void CSGBranch::Unload()
{
    ReleaseNodes(m_pFirstChild);
    Super::Unload();
}

void CSGBranch::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_pFirstChild);
}

void CSGBranch::CheckLinks()
{
    Super::CheckLinks();
    CutRing(m_pFirstChild, &CSGLeaf::m_pNextSibling);
}

void CSGBranch::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    DropForeignNodes(m_pFirstChild, false);
}

void CSGBranch::DropForeignNodes(CSGLeaf*& a_rpFirst, bool a_bOnBones)
{
    CSGLeaf** ppLink = &a_rpFirst;
    for (; *ppLink && (*ppLink)->m_pParent == this; ppLink = &(*ppLink)->m_pNextSibling)
    {
        // A node in both lists would be walked twice, and so would all below it.
        if (!a_bOnBones)
            (*ppLink)->m_ui8BoneIndex = k_ui8NoBone;
        else if ((*ppLink)->m_ui8BoneIndex == k_ui8NoBone)
            break;
    }
    *ppLink = nullptr;
}

void CSGBranch::AddChild(CSGLeaf& a_rNode)
{
    if (IsOrHangsFrom(this, &a_rNode))
        return;
    if (a_rNode.m_pParent)
        a_rNode.m_pParent->RemoveChild(a_rNode);
    a_rNode.m_pNextSibling = m_pFirstChild;
    m_pFirstChild = &a_rNode;
    m_Frame.AddChild(a_rNode.m_Frame);
    a_rNode.SetParent(this, k_ui8NoBone);
}

void CSGBranch::RemoveChild(CSGLeaf& a_rNode)
{
    if (a_rNode.m_pParent && a_rNode.m_pParent != this)
        return a_rNode.m_pParent->RemoveChild(a_rNode);
    UnlinkFrom(m_pFirstChild, &CSGLeaf::m_pNextSibling, &a_rNode);
    a_rNode.m_Frame.Unlink();
    a_rNode.SetParent(nullptr, k_ui8NoBone);
}

void CSGBranch::AttachToBoneKeepWorld(u8 a_ui8Bone, CSGLeaf& a_rNode)
{
    UpdateWorldMatrix();
    a_rNode.UpdateWorldMatrix();
    AttachToBone(a_ui8Bone, a_rNode);
    CKMatrix inverse;
    InvertMatrix(inverse, GetBoneWorldMatrix(a_rNode.m_ui8BoneIndex));
    a_rNode.SetModellingFromWorld(inverse);
}

// A file that was given up half way has left its lists unchecked: they may lead on to the nodes of others.
void CSGBranch::ReleaseNodes(CSGLeaf*& a_rpFirst)
{
    CSGLeaf* pNode = std::exchange(a_rpFirst, nullptr);
    while (pNode && pNode->m_pParent == this)
    {
        pNode->SetParent(nullptr, k_ui8NoBone);
        pNode = std::exchange(pNode->m_pNextSibling, nullptr);
    }
}

void CSGBranch::QueueForRender(const CRenderView& a_rView)
{
    if (IsHidden())
        return;
    Stamp();
    QueueChildren(a_rView);
}

void CSGBranch::QueueChildren(const CRenderView& a_rView)
{
    for (CSGLeaf* pChild = m_pFirstChild; pChild; pChild = pChild->m_pNextSibling)
        pChild->QueueForRender(a_rView);
}

bool CSGBranch::UpdateWorldMatrices(bool a_bForce)
{
    bool moved = RefreshWorldMatrix(a_bForce);
    for (CSGLeaf* pChild = m_pFirstChild; pChild; pChild = pChild->m_pNextSibling)
        pChild->UpdateWorldMatrices(moved);
    return moved;
}

void CSGBranch::UpdateChildWorldMatrix(CSGLeaf& a_rChild)
{
    if (m_pParent)
        m_pParent->UpdateChildWorldMatrix(*this);
    else
        ComputeWorldMatrix();
    a_rChild.ComputeWorldMatrix();
}

u32 CSGBranch::CollectFlaggedChildren(std::span<CSGLeaf*> a_apOut) const
{
    return CollectFlaggedNodes(m_pFirstChild, a_apOut);
}

u32 CSGBranch::CollectFlaggedNodes(CSGLeaf* a_pFirst, std::span<CSGLeaf*> a_apOut)
{
    u32 ui32Count = 0;
    for (CSGLeaf* pNode = a_pFirst; pNode && ui32Count < a_apOut.size(); pNode = pNode->m_pNextSibling)
        if (pNode->m_ui32Flags & k_Collectable)
            a_apOut[ui32Count++] = pNode;
    return ui32Count;
}
