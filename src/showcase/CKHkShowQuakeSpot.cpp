#include "showcase/CKHkShowQuakeSpot.h"

#include "camera/CKQuakeCameraLauncher.h"
#include "core/CKClass.h"
#include "showcase/Visitors.h"

static const CKClassDescriptor<CKHkShowQuakeSpot> s_Descriptor;

void CKHkShowQuakeSpot::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_Place, m_pLauncher);
}

void CKHkShowQuakeSpot::Update(const CKTimer&)
{
    const bool bVisited = GetDistanceToVisitors(m_Place.centre) < m_Place.radius;
    if (bVisited && !m_bVisited && m_pLauncher)
        m_pLauncher->Launch();
    m_bVisited = bVisited;
}
