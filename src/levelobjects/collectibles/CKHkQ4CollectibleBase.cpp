#include "levelobjects/collectibles/CKHkQ4CollectibleBase.h"

#include "core/CKBodyIo.h"
#include "levelobjects/collectibles/CKGrpQ4CollectibleBase.h"
#include "render/CNode.h"

void CKHkQ4CollectibleBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Unused<u32>();
    a_rIo.Fields(m_pGroup);
}

void CKHkQ4CollectibleBase::OnLevelStart()
{
    m_Beacon.Clear();
    if (m_pNode)
        m_pNode->SetHidden(true);
}

void CKHkQ4CollectibleBase::OnBirth()
{
    Super::Activate();
    if (m_pNode)
        m_pNode->SetHidden(false);
}

void CKHkQ4CollectibleBase::OnDeath()
{
    Super::Deactivate();
    if (m_pNode)
        m_pNode->SetHidden(true);
}
