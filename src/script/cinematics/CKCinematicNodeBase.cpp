#include "script/cinematics/CKCinematicNodeBase.h"

#include "core/CKMessage.h"
#include "core/CKYellowPages.h"
#include "script/CKSrvCinematic.h"
#include "script/cinematics/CKCinematicScene.h"

i32 CKCinematicNodeBase::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message == k_MessageStart)
    {
        if (!IsActive() && m_pScene && m_pScene->TakesNodes())
        {
            Prepare();
            Start();
        }
        return k_Handled;
    }
    if (a_ui16Message == k_MessageStop)
    {
        if (IsActive())
            Stop();
        return k_Handled;
    }
    return Super::HandleMessage(a_ui16Message, a_rPayload);
}

void CKCinematicNodeBase::Join()
{
    if (m_pScene)
        m_pScene->AddActiveNode(*this);
    m_ui32Flags = (m_ui32Flags | k_Active) & ~k_Done;
}

bool CKCinematicNodeBase::Leave()
{
    if (!IsActive())
        return false;
    if (m_pScene)
        m_pScene->RemoveActiveNode(*this);
    m_ui32Flags = (m_ui32Flags | k_Done) & ~k_Active;
    return true;
}

void CKCinematicNodeBase::FireLinks()
{
    if (!HasFlag(k_FiresLinks) || !m_pScene)
        return;
    for (CKCinematicNodeBase* pNode : m_pScene->GetStartLinks(*this))
        if (pNode)
            Pages().m_pSrvCinematic->StartNode(*pNode);
    for (CKCinematicNodeBase* pNode : m_pScene->GetStopLinks(*this))
        if (pNode)
            Pages().m_pSrvCinematic->StopNode(*pNode);
}
