#include "script/cinematics/CKAttachObjectsCinematicBloc.h"

#include "core/CKClass.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "render/CSGSectorRoot.h"
#include "render/NodeLinks.h"
#include "script/CKSrvCinematic.h"
#include "script/cinematics/CKCinematicScene.h"

#include <algorithm>
#include <utility>

static const CKClassDescriptor<CKAttachObjectsCinematicBloc> s_Descriptor;

void CKAttachObjectsCinematicBloc::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pNode, m_pHomeParent, m_pTarget, m_bToBone, m_ui32Bone, m_vPosition, m_vHomePosition,
                     m_bRestoresPlace, m_bToHotSpot, m_BonePlace, m_pHotSpot);
}

CSGBranch* CKAttachObjectsCinematicBloc::FindHolder() const
{
    CSGBranch* pHolder = m_pActor ? GetActorNode() : m_pTarget;
    if (pHolder && m_bToHotSpot && m_pHotSpot)
        pHolder = m_pHotSpot->m_pOwner;
    return m_pNode && !IsOrHangsFrom(pHolder, m_pNode) ? pHolder : nullptr;
}

template <class Condition>
CKAttachObjectsCinematicBloc* CKAttachObjectsCinematicBloc::FindOther(Condition a_Condition) const
{
    for (const CKCinematicScene* pScene : Pages().m_pSrvCinematic->m_apScenes)
        for (CKCinematicNodeBase* pNode : pScene->GetActiveNodes())
        {
            auto* pOther = CastTo<CKAttachObjectsCinematicBloc>(pNode);
            if (pOther && pOther != this && a_Condition(*pOther))
                return pOther;
        }
    return nullptr;
}

void CKAttachObjectsCinematicBloc::OnStart()
{
    CSGBranch* pHolder = FindHolder();
    if (!pHolder)
        return Finish();
    m_pTakenFrom =
        FindOther([this](const auto& a_rOther) { return a_rOther.m_pHolder && a_rOther.m_pNode == m_pNode; });
    m_Home = {m_pNode->m_pParent, m_pNode->m_ui8BoneIndex, m_pNode->m_Frame.m_Modelling};
    if (!m_Home.m_pParent)
    {
        m_Home.m_pParent = m_pHomeParent ? m_pHomeParent : Pages().m_pGlobalSectorRoot;
        SetMatrixPosition(m_Home.m_Place, m_vHomePosition);
    }
    Attach(*pHolder);
    m_pHolder = pHolder;
}

void CKAttachObjectsCinematicBloc::Attach(CSGBranch& a_rHolder)
{
    if (m_bToHotSpot && m_pHotSpot)
        m_pHotSpot->AttachNode(*m_pNode);
    else if (m_bToBone)
    {
        a_rHolder.AttachToBone(u8(std::min<u32>(m_ui32Bone, CSGLeaf::k_ui8NoBone)), *m_pNode);
        m_pNode->SetModellingMatrix(m_BonePlace);
    }
    else
    {
        a_rHolder.AddChild(*m_pNode);
        m_pNode->SetPosition(m_vPosition);
    }
}

// Else until somebody stops it.
void CKAttachObjectsCinematicBloc::OnUpdate(const CKTimer&)
{
    if (IsActorMissing())
        Finish();
}

void CKAttachObjectsCinematicBloc::OnEnd(End)
{
    if (!std::exchange(m_pHolder, nullptr))
        return;
    if (auto* pNext = FindOther([this](const auto& a_rOther) { return a_rOther.m_pTakenFrom == this; }))
    {
        pNext->m_pTakenFrom = m_pTakenFrom;
        pNext->m_Home = m_Home;
    }
    else
        BringHome();
}

void CKAttachObjectsCinematicBloc::BringHome()
{
    if (!m_Home.m_pParent || IsOrHangsFrom(m_Home.m_pParent, m_pNode))
        return;
    m_Home.m_pParent->AttachToBoneKeepWorld(m_Home.m_ui8Bone, *m_pNode);
    if (m_bRestoresPlace)
        m_pNode->SetModellingMatrix(m_Home.m_Place);
}

// Neither home nor holder may go while the node still has to move between them.
void CKAttachObjectsCinematicBloc::OnSectorUnloaded(u32 a_ui32Sector)
{
    const auto liesThere = [=](const CSGBranch* a_pNode)
    { return a_pNode && a_pNode->GetSectorNumber() == i32(a_ui32Sector); };
    if (liesThere(m_pHolder) || liesThere(m_Home.m_pParent))
        Stop();
}
