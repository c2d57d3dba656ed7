#include "showcase/CKHkShowClouds.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkShowClouds> s_Descriptor;

void CKHkShowClouds::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pClouds, m_Gathered, m_fSeconds);
}

void CKHkShowClouds::OnLevelRestart()
{
    Super::OnLevelRestart();
    m_bGathered = false;
    if (m_pClouds)
        m_pClouds->Restart(false);
}

void CKHkShowClouds::Begin()
{
    if (!m_pClouds || std::exchange(m_bGathered, true))
        return;
    if (m_pClouds->IsHidden())
        m_pClouds->Restart(true);
    m_pClouds->BlendToSettings(m_Gathered, m_fSeconds);
}

void CKHkShowClouds::End()
{
    m_bGathered = false;
    if (m_pClouds)
        m_pClouds->BlendToSettings(m_pClouds->m_Base, m_fSeconds);
}
