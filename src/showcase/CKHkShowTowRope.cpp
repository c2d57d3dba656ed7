#include "showcase/CKHkShowTowRope.h"

#include "core/CKClass.h"
#include "levelobjects/CKHkTelepherTowed.h"
#include "render/CNode.h"

static const CKClassDescriptor<CKHkShowTowRope> s_Descriptor;

void CKHkShowTowRope::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pCar);
}

void CKHkShowTowRope::Update(const CKTimer&)
{
    if (m_pNode && m_pCar && m_pCar->m_pRopeNode)
        m_pNode->SetHidden(m_pCar->GetDistance() > 0.0f || !m_pCar->m_pRopeNode->IsHidden());
}
