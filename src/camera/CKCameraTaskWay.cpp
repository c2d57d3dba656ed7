#include "camera/CKCameraTaskWay.h"

#include "core/CKClass.h"
#include "engine/CKGameModule.h"

static const CKClassDescriptor<CKCameraTaskWay> s_Descriptor;

void CKCameraTaskWay::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pTask, m_pTaskBefore);
}

bool CKCameraTaskWay::IsWanted(const CKVector3& a_vPlace, const Lead& a_rLead) const
{
    return m_pTask && !m_pTask->IsDone() && (!m_pTaskBefore || m_pTaskBefore->IsDone()) && !m_avPoints.empty() &&
           DotVector3(a_rLead.m_vAhead, m_avPoints.back() - a_vPlace) > 0.0f;
}
