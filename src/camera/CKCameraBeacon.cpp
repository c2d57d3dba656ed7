#include "camera/CKCameraBeacon.h"

#include "camera/CKCameraSector.h"
#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "engine/CKMessages.h"
#include "render/CNode.h"

static const CKClassDescriptor<CKCameraBeacon> s_Descriptor;

void CKCameraBeacon::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui8BeaconFlags, m_fRadius);
}

void CKCameraBeacon::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Level && Pages().m_pSrvCamera)
        Pages().m_pSrvCamera->m_apBeacons.push_back(this);
}

void CKCameraBeacon::Unload()
{
    if (Pages().m_pSrvCamera)
        std::erase(Pages().m_pSrvCamera->m_apBeacons, this);
    Super::Unload();
}

i32 CKCameraBeacon::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOn && a_ui16Message != k_MsgSwitchOff)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    SetActive(a_ui16Message == k_MsgSwitchOn);
    return 0;
}

void CKCameraBeacon::SetActive(bool a_bOn)
{
    if (a_bOn)
        m_ui8BeaconFlags |= k_Active;
    else
        m_ui8BeaconFlags &= static_cast<u8>(~(k_Active | k_TargetInside | k_FocusInside));
}

void CKCameraBeacon::Watch(const CNode* a_pTarget, const CNode* a_pFocus)
{
    m_ui8BeaconFlags &= static_cast<u8>(~(k_TargetInside | k_FocusInside));
    if (!(m_ui8BeaconFlags & k_Active) || !m_pNode || IsDead() || IsDormant())
        return;
    m_pNode->UpdateWorldMatrix();
    if (a_pTarget && GetDistance(*a_pTarget) <= m_fRadius)
        m_ui8BeaconFlags |= k_TargetInside;
    if (a_pFocus && GetDistance(*a_pFocus) <= m_fRadius)
        m_ui8BeaconFlags |= k_FocusInside;
}

f32 CKCameraBeacon::GetDistance(const CNode& a_rNode) const
{
    return DistanceVector3(m_pNode->GetWorldPosition(), a_rNode.GetWorldPosition());
}
