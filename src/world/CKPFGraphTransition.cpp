#include "world/CKPFGraphTransition.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"

static const CKClassDescriptor<CKPFGraphTransition> s_Descriptor;

void CKPFGraphTransition::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui16NodeA, m_ui16NodeB, m_Passability);
}

bool CKPFGraphTransition::Accepts(const CKPFPassability& a_rAgent) const
{
    return (m_Passability.GetKinds() & a_rAgent.GetKinds()) != 0 && GetMove(a_rAgent) != 0 &&
           a_rAgent.m_fWidth <= m_Passability.m_fWidth;
}

u8 CKPFGraphTransition::GetMove(const CKPFPassability& a_rAgent) const
{
    const u8 shared = m_Passability.GetMoves() & a_rAgent.GetMoves();
    return shared & -shared;
}

u16 CKPFGraphTransition::GetOtherNode(u16 a_ui16Node) const
{
    if (a_ui16Node == m_ui16NodeA)
        return m_ui16NodeB;
    return a_ui16Node == m_ui16NodeB ? m_ui16NodeA : CKPFPosition::k_ui16NoNode;
}

bool CKPFGraphTransition::Covers(const CKVector3& a_vPoint) const
{
    return IsPointInBox(m_Box, {a_vPoint.x, m_Box.minimum.y, a_vPoint.z});
}
