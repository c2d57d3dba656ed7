#include "script/cinematics/CKGroupBlocCinematicBloc.h"

#include "core/CKClass.h"
#include "script/CKSrvCinematic.h"
#include "script/cinematics/CKCinematicScene.h"

#include <algorithm>

static const CKClassDescriptor<CKGroupBlocCinematicBloc> s_Descriptor;

void CKGroupBlocCinematicBloc::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_apMembers);
    a_rIo.Fields(m_pFirst, m_pLast);
    if (a_rIo.IsReading())
        std::erase(m_apMembers, nullptr);
}

void CKGroupBlocCinematicBloc::OnStart()
{
    for (CKCinematicNodeBase* pMember : m_apMembers)
        pMember->m_ui32Flags |= k_FiresLinks;
    if (m_pLast)
        m_pLast->m_ui32Flags &= ~k_Done;
    if (m_pFirst)
        Pages().m_pSrvCinematic->StartNode(*m_pFirst);
}

void CKGroupBlocCinematicBloc::OnUpdate(const CKTimer&)
{
    if (IsAtEnd())
        Finish();
}

// Also when nobody is left who could lead to the last one.
bool CKGroupBlocCinematicBloc::IsAtEnd() const
{
    if (m_pLast && (m_pLast->HasLinks() || m_pLast->IsActive()))
        return false;
    return (m_pLast && m_pLast->IsDone()) || std::ranges::none_of(m_apMembers, &CKCinematicNodeBase::IsActive);
}

void CKGroupBlocCinematicBloc::OnEnd(End a_eEnd)
{
    for (CKCinematicNodeBase* pMember : m_apMembers)
        EndMember(*pMember, a_eEnd);
    if (m_pLast)
        EndMember(*m_pLast, a_eEnd);
}

void CKGroupBlocCinematicBloc::EndMember(CKCinematicNodeBase& a_rMember, End a_eEnd)
{
    const u32 ui32FiresLinks = a_rMember.m_ui32Flags & k_FiresLinks;
    a_rMember.m_ui32Flags &= ~k_FiresLinks;
    if (a_eEnd == End::Stopped && a_rMember.IsActive())
        a_rMember.Stop();
    if (a_rMember.IsActive())
    {
        if (m_pScene)
            m_pScene->RemoveActiveNode(a_rMember);
        a_rMember.Abort();
    }
    a_rMember.m_ui32Flags |= ui32FiresLinks;
}
