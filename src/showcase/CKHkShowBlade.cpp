#include "showcase/CKHkShowBlade.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "fx/nodes/CTrailNodeFx.h"

static const CKClassDescriptor<CKHkShowBlade> s_Descriptor;

void CKHkShowBlade::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pTrail, m_fDegreesPerSecond);
}

void CKHkShowBlade::Begin()
{
    if (m_pTrail)
        m_pTrail->SetRecording(0, true);
}

void CKHkShowBlade::Continue(const CKTimer& a_rTimer)
{
    if (!m_pNode)
        return;
    CKMatrix matrix = m_pNode->m_Frame.m_Modelling;
    RotateMatrixAboutAt(matrix, m_fDegreesPerSecond * a_rTimer.FrameTime());
    OrthonormalizeMatrix(matrix);
    m_pNode->SetModellingMatrix(matrix);
}

void CKHkShowBlade::End()
{
    if (m_pTrail)
        m_pTrail->SetRecording(0, false);
}
