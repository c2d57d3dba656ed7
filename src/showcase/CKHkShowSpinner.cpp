#include "showcase/CKHkShowSpinner.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "render/CNode.h"

static const CKClassDescriptor<CKHkShowSpinner> s_Descriptor;

void CKHkShowSpinner::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fDegreesPerSecond);
}

void CKHkShowSpinner::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode)
        return;
    CKMatrix matrix = m_pNode->m_Frame.m_Modelling;
    RotateMatrixAboutAt(matrix, m_fDegreesPerSecond * a_rTimer.FrameTime());
    OrthonormalizeMatrix(matrix); // or rounding would bend it in the long run
    m_pNode->SetModellingMatrix(matrix);
}
