#include "levelobjects/CKSavePointCpnt.h"

#include "core/CKClass.h"
#include "fx/nodes/CParticlesNodeFx.h"

static const CKClassDescriptor<CKSavePointCpnt> s_Descriptor;

void CKSavePointCpnt::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pMarkNode, m_pSeatMarks, m_pOpenNode, m_fMarkHeight, m_fBlockMinX, m_fBlockMaxX, m_fBlockMinZ,
                     m_fBlockMaxZ);
}

void CKSavePointCpnt::SetMarkPosition(const CKVector3& a_vPoint) const
{
    if (m_pMarkNode)
        m_pMarkNode->SetPosition(a_vPoint + k_vWorldUp * m_fMarkHeight);
}

void CKSavePointCpnt::StartMark() const
{
    if (m_pMarkNode)
        m_pMarkNode->StartBurst();
}

void CKSavePointCpnt::AddSeatMark(const CKVector3& a_vPoint) const
{
    if (m_pSeatMarks)
        m_pSeatMarks->AddTrailParticle(a_vPoint);
}

void CKSavePointCpnt::SetOpenNodePosition(const CKVector3& a_vPoint) const
{
    if (m_pOpenNode)
        m_pOpenNode->SetPosition(a_vPoint);
}

void CKSavePointCpnt::ShowOpenNode(bool a_bOn) const
{
    if (m_pOpenNode)
        m_pOpenNode->SetEmitting(a_bOn);
}
