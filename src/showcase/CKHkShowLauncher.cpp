#include "showcase/CKHkShowLauncher.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "fx/Chance.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKHitRecords.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"

static const CKClassDescriptor<CKHkShowLauncher> s_Descriptor;

void CKHkShowLauncher::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pType, m_eWay, m_ui32Count, m_vFrom, m_vTo, m_vSpread, m_fSpeed, m_pTarget);
}

i32 CKHkShowLauncher::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pHit = a_ui16Message == k_MsgGetHit ? a_rPayload.GetRecord<CKHitQuery>() : nullptr;
    if (!pHit)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    pHit->m_fSpeed = pHit->m_fVerticalSpeed = 3.0f;
    pHit->m_fBrakeFactor = 1.0f;
    pHit->m_vSource = m_vFrom;
    pHit->m_ui8Damage = 1;
    return k_Handled;
}

void CKHkShowLauncher::Begin()
{
    if (!m_pType)
        return;
    for (u32 i = 0; i < m_ui32Count; ++i)
    {
        CKProjectileLaunch launch = {.m_vStart = m_vFrom, .m_vDirection = {}, .m_fSpeed = m_fSpeed, .m_pOwner = this};
        launch.m_pTarget = m_pTarget;
        const CKVector3 vTo = RandAround(m_vTo, m_vSpread);
        if (m_eWay == Way::OnPoint)
            m_pType->LaunchWith(launch, vTo);
        else if (m_eWay == Way::ToScreen)
            m_pType->LaunchToScreenPoint(launch, {vTo.x, vTo.y});
        else
        {
            launch.m_vDirection = vTo;
            NormalizeVector3(launch.m_vDirection);
            m_pType->Launch(launch);
        }
    }
}

// What flies to the picture's border goes to the purse.
void CKHkShowLauncher::Continue(const CKTimer&)
{
    if (m_eWay == Way::ToScreen)
        CKQ4GameManager::Get()->ShowRightPanelBriefly();
}
