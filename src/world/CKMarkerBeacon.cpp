#include "world/CKMarkerBeacon.h"

#include "core/CKClass.h"
#include "core/CKQuaternion.h"

static const CKClassDescriptor<CKMarkerBeacon> s_Descriptor;

void CKMarkerBeacon::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_vPosition, m_qRotation);
}

CKMatrix CKMarkerBeacon::GetMatrix() const
{
    CKMatrix matrix;
    QuatToMatrix(m_qRotation, matrix);
    SetMatrixPosition(matrix, m_vPosition);
    return matrix;
}
