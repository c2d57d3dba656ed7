#include "camera/CKQuakeCameraLauncher.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "render/curves/CKQuakeCpntUpdater.h"

static const CKClassDescriptor<CKQuakeCameraLauncher> s_Descriptor;

void CKQuakeCameraLauncher::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pQuake, m_fFactor);
}

void CKQuakeCameraLauncher::Launch() const
{
    if (m_pQuake && Pages().m_pSrvCamera)
        Pages().m_pSrvCamera->StartQuake(*m_pQuake, m_fFactor);
}
