#include "mechanisms/CKCrumblyZoneCpnt.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameManagerBase.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/CKHkCrumblyZone.h"
#include "platform/gfx/Emitter.h"

static const CKClassDescriptor<CKCrumblyZoneCpnt> s_Descriptor;

void CKCrumblyZoneCpnt::Entry::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pNode);
}

void CKCrumblyZoneCpnt::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Counted<u32>(m_pEntries);
}

i32 CKCrumblyZoneCpnt::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    const CKGrpMecaBase* pMecas = CKGrpMecaBase::Get();
    if (a_ui16Message != CKHkCrumblyZone::k_MsgRestore)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    if (pMecas)
        for (CKHkBase* pMember : pMecas->GetMemberList())
            if (pMember->GetFullClassId() == CKHkCrumblyZone::k_FullClassId && pMember->m_ui32Sector == 0)
                static_cast<CKHkCrumblyZone&>(*pMember).Restore();
    return k_Handled;
}

void CKCrumblyZoneCpnt::OnLevelStart()
{
    m_ePathRefresh = Refresh::None;
    for (Entry& rEntry : m_pEntries)
        rEntry.m_aPending.clear();
}

void CKCrumblyZoneCpnt::RequestEmission(u32 a_ui32Entry, const Emission& a_rEmission)
{
    if (a_ui32Entry < m_pEntries.size() && m_pEntries[a_ui32Entry].m_pNode)
        m_pEntries[a_ui32Entry].m_aPending.push_back(a_rEmission);
}

void CKCrumblyZoneCpnt::Update(const CKTimer&)
{
    for (Entry& rEntry : m_pEntries)
        if (!rEntry.m_aPending.empty())
        {
            const Emission emission = rEntry.m_aPending.back();
            rEntry.m_aPending.pop_back();
            Prepare(*rEntry.m_pNode, emission);
            rEntry.m_pNode->StartBurst(emission.m_vPosition, emission.m_vDirection);
        }
    m_ePathRefresh = m_ePathRefresh == Refresh::Next || m_ePathRefresh == Refresh::Again ? Refresh::Now : Refresh::None;
}

void CKCrumblyZoneCpnt::Prepare(CParticlesNodeFx& a_rNode, const Emission& a_rEmission)
{
    gfx::Emitter* pEmitter = a_rNode.GetEmitter();
    if (!pEmitter)
        return;
    if (a_rEmission.m_vExtents != CKVector3())
        pEmitter->m_vBox = a_rEmission.m_vExtents * 2.0f;
    if (a_rEmission.m_fSpeed > 0.0f)
    {
        pEmitter->m_vDirection = {0.0f, 0.0f, 1.0f}; // along the node, which is turned
        pEmitter->m_fSpeed = a_rEmission.m_fSpeed;
    }
}
