#include "render/CKSpawnPool.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSavingManager.h"
#include "render/CAnimatedNode.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKGraphic.h"
#include "render/CKSpawnPoolParams.h"
#include "render/CRenderList.h"
#include "render/CRenderer.h"
#include "render/CSpawnAnimatedNode.h"
#include "render/CSpawnPoolRenderParam.h"

#include <algorithm>

static const CKClassDescriptor<CKSpawnPool> s_Descriptor;

void CKSpawnPool::Unload()
{
    if (m_aInstances.empty())
        return;
    CRenderLock lock;
    for (auto* pNode : Pages().m_pLoadingManager->GetObjectsOfClass<CSpawnAnimatedNode>())
        if (pNode->m_Binding.m_pSpawnPool == this)
            pNode->ReleaseInstance();
    m_aInstances.clear();
}

void CKSpawnPool::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_apReactions);
    a_rIo.Counted<u32>(m_apDistances);
    a_rIo.Fields(m_ui32Flags, m_pAnimationSource);
    a_rIo.CountedRecords<u32>(m_aInstances,
                              [](CKBodyIo& r, Instance& a_rInstance)
                              {
                                  CAnimatedNode::TransferSkeleton(r, a_rInstance.m_pSkeleton);
                                  r.Fields(a_rInstance.m_pController, a_rInstance.m_fTime);
                              });
    std::erase_if(m_aInstances, [](const Instance& a_r) { return !a_r.m_pSkeleton || !a_r.m_pController; });
}

void CKSpawnPool::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext == CKLoadContext::Level && m_pAnimationSource)
        for (Instance& rInstance : m_aInstances)
            rInstance.m_pController->SetAnimation(m_pAnimationSource->m_pDefaultAnimation);
}

void CKSpawnPool::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave != CKLoadContext::Level)
        return;
    Pages().m_pSavingManager->AddObject(this);
    const auto pass = [=](CKBaseObject* a_pObject)
    {
        if (a_pObject)
            a_pObject->RegisterForSave(a_eSave);
    };
    std::ranges::for_each(m_apReactions, pass);
    std::ranges::for_each(m_apDistances, pass);
    pass(m_pAnimationSource);
    for (std::size_t i = 1; i < m_aInstances.size(); ++i) // the first controller is the source's
        pass(m_aInstances[i].m_pController);
}

void CKSpawnPool::StartVariant(u32 a_ui32Variant)
{
    CKSpawnPoolParams* pReaction = GetListItem(m_apReactions, a_ui32Variant);
    if (pReaction && pReaction->Has(CKSpawnPoolParams::k_Continuous))
        pReaction->StartReaction(CKSpawnPoolParams::k_i32AllSlots);
}

void CKSpawnPool::StopAll()
{
    for (CKSpawnPoolParams* pReaction : m_apReactions)
        if (pReaction)
            pReaction->StopReactions();
}

u32 CKSpawnPool::AssignInstance()
{
    if (m_ui32NextInstance >= m_aInstances.size())
        m_ui32NextInstance = 0;
    // Not one that copies show already: they would jump.
    if (!(m_ui32Flags & k_InStep) && !m_aInstances.empty() && m_aInstances[m_ui32NextInstance].m_ui16FrameStamp == 0)
    {
        Instance& rInstance = m_aInstances[m_ui32NextInstance];
        rInstance.m_fTime = RandFraction() * rInstance.m_pController->GetDuration();
        rInstance.m_pController->m_fTime = rInstance.m_fTime;
    }
    return m_ui32NextInstance++;
}

void CKSpawnPool::BindInstance(CAnimatedNode& a_rNode, const CRenderView& a_rView, u32 a_ui32Instance)
{
    if (a_ui32Instance >= m_aInstances.size())
    {
        a_rNode.Animate(a_rView); // with whatever it has of its own
        return;
    }
    Instance& rInstance = m_aInstances[a_ui32Instance];
    a_rNode.SetSkeleton(rInstance.m_pSkeleton->m_pHierarchy.get(), rInstance.m_pController);
    if (std::exchange(rInstance.m_ui16FrameStamp, CKGraphic::GetFrameStamp()) == CKGraphic::GetFrameStamp())
        return a_rNode.FollowSkeleton(a_rView);
    if (a_rView.m_rTimer.IsRunning())
    {
        rInstance.m_fTime += a_rView.m_rTimer.FrameTime();
        rInstance.m_pController->m_fTime = rInstance.m_fTime;
    }
    a_rNode.Animate(a_rView);
}
