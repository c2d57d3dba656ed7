#include "render/CSpawnAnimatedNode.h"

#include "core/CKClass.h"
#include "render/CKSpawnPool.h"

static const CKClassDescriptor<CSpawnAnimatedNode> s_Descriptor;

void CSpawnAnimatedNode::Unload()
{
    ReleaseInstance();
    Super::Unload();
}

void CSpawnAnimatedNode::TransferBody(CKBodyIo& a_rIo)
{
    ReleaseInstance();
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_Binding);
}

void CSpawnAnimatedNode::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Level)
        m_Binding.Reset(*this);
    SetFlags(k_AlwaysAnimated, true); // the binding decides who is seen, and others rely on the pose
}

void CSpawnAnimatedNode::ReleaseInstance()
{
    if (std::exchange(m_i32AnimSlot, k_i32NoInstance) != k_i32NoInstance)
        SetSkeleton(nullptr, nullptr);
}

void CSpawnAnimatedNode::QueueForRender(const CRenderView& a_rView)
{
    if (IsHidden() || !m_Binding.IsVisible(*this, a_rView))
        return;
    Stamp();
    CKSpawnPool& rPool = *m_Binding.m_pSpawnPool;
    if (m_i32AnimSlot == k_i32NoInstance)
        m_i32AnimSlot = i32(rPool.AssignInstance());
    rPool.BindInstance(*this, a_rView, u32(m_i32AnimSlot));
    CSpawnBinding::DrawNode(*this, a_rView, &m_WorldSphere);
}
