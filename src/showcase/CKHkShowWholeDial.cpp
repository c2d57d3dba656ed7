#include "showcase/CKHkShowWholeDial.h"

#include "contests/CKHkVarnithGameHammer.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"

static const CKClassDescriptor<CKHkShowWholeDial> s_Descriptor;

void CKHkShowWholeDial::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pContest);
}

void CKHkShowWholeDial::Update(const CKTimer&)
{
    if (m_pContest && m_pContest->IsWhirling())
        m_pContest->PlaceDial();
}
