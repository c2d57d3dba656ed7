#include "showcase/CKHkShowPlate.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "showcase/Visitors.h"

static const CKClassDescriptor<CKHkShowPlate> s_Descriptor;

void CKHkShowPlate::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_Plate, m_fInterval);
}

bool CKHkShowPlate::IsVisited() const
{
    return GetDistanceToVisitors(m_Plate.centre) < m_Plate.radius;
}

void CKHkShowPlate::Update(const CKTimer& a_rTimer)
{
    if (!IsVisited())
    {
        if (std::exchange(m_bVisited, false))
            End();
        return;
    }
    m_fWait = std::exchange(m_bVisited, true) ? m_fWait - a_rTimer.FrameTime() : 0.0f;
    if (m_fWait <= 0.0f)
    {
        Begin();
        m_fWait = m_fInterval;
    }
    Continue(a_rTimer);
}
