#include "camera/CKCameraSector.h"

#include "camera/CKCameraTrackBase.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "engine/CKLevel.h"
#include "engine/CKMessages.h"

static const CKClassDescriptor<CKCameraSector> s_Descriptor;

void CKCameraSector::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui8Flags, m_ui8Priority, m_ui32Sector, m_Box);
    a_rIo.Counted<u32>(m_apCameras);
    std::erase(m_apCameras, nullptr);
}

i32 CKCameraSector::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOn && a_ui16Message != k_MsgSwitchOff)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    SetActive(a_ui16Message == k_MsgSwitchOn);
    return 0;
}

void CKCameraSector::SetActive(bool a_bOn)
{
    m_ui8Flags = static_cast<u8>(a_bOn ? m_ui8Flags | k_Active : m_ui8Flags & ~k_Active);
}

bool CKCameraSector::Claims(const CKVector3& a_vPoint) const
{
    return m_ui8Flags & k_Active && !m_apCameras.empty() && IsPointInBox(m_Box, a_vPoint) &&
           m_apCameras.front()->CanShow(a_vPoint) &&
           (m_ui32Sector == 0 || Pages().m_pLevel->IsSectorLoaded(static_cast<i32>(m_ui32Sector)));
}
