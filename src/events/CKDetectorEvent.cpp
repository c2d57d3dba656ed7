#include "events/CKDetectorEvent.h"

#include "core/CKClass.h"
#include "events/CKCallbackDescriptor.h"

static const CKClassDescriptor<CKDetectorEvent> s_Descriptor;

void CKDetectorEvent::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_ExitedEvents, m_InsideEvents, m_EnteredEvents);
}

i32 CKDetectorEvent::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsOccupied)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKDetectorEvent::IsOccupied>();
    return 0;
}

bool CKDetectorEvent::Evaluate()
{
    if (!Super::Evaluate())
        return false;
    const CKEventList* const apLists[k_ResultCount] = {&m_EnteredEvents, &m_InsideEvents, &m_ExitedEvents};
    for (u32 i = 0; i < k_ResultCount; ++i)
        if (HasResult(i))
            apLists[i]->Send(this);
    return true;
}
