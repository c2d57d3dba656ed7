#include "camera/CKCameraTaskWay.h"

#include "core/CKClass.h"
#include "engine/CKGameModule.h"

#include <algorithm>

static const CKClassDescriptor<CKCameraTaskWay> s_Descriptor;

void CKCameraTaskWay::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pTask);
    a_rIo.Counted<u32>(m_apTasksBefore);
    std::erase(m_apTasksBefore, nullptr);
}

bool CKCameraTaskWay::IsOver() const
{
    return m_pTask && m_pTask->IsDone();
}

bool CKCameraTaskWay::IsWanted(const CKVector3& a_vPlace, const Lead& a_rLead) const
{
    return m_pTask && !IsOver() && std::ranges::all_of(m_apTasksBefore, &CKGameModule::IsDone) && !m_avPoints.empty() &&
           DotVector3(a_rLead.m_vAhead, m_avPoints.back() - a_vPlace) > 0.0f;
}
