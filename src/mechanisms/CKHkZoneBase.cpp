#include "mechanisms/CKHkZoneBase.h"

#include "core/CKBodyIo.h"
#include "events/CKDetectorBase.h"

void CKHkZoneBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pDetector);
}

void CKHkZoneBase::OnLevelRestart()
{
    Super::OnLevelRestart();
    if (!IsDormant() && m_pDetector)
        m_pDetector->ClearResults();
}

void CKHkZoneBase::Activate()
{
    Super::Activate();
    if (m_pDetector)
        m_pDetector->ClearResults();
}
