#include "levelobjects/guides/CKHkQ4SeparationManager.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "engine/CKMessages.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "levelobjects/CKHkQ4DDR.h"
#include "levelobjects/guides/HeroZones.h"

static const CKClassDescriptor<CKHkQ4SeparationManager> s_Descriptor;

void CKHkQ4SeparationManager::UnloadMecaData()
{
    m_apZonesA.clear();
    m_apZonesB.clear();
}

void CKHkQ4SeparationManager::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u8 countA = static_cast<u8>(m_apZonesA.size()), countB = static_cast<u8>(m_apZonesB.size());
    a_rIo.Fields(countA, countB);
    a_rIo.Elements(m_apZonesA, countA);
    a_rIo.Elements(m_apZonesB, countB);
    a_rIo.Fields(m_bActiveAtFirst, m_bActiveWhenDone, m_bOpensDanceFloor, m_bFirstInA);
}

i32 CKHkQ4SeparationManager::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOn && a_ui16Message != k_MsgSwitchOff)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    m_bActive = a_ui16Message == k_MsgSwitchOn;
    if (!m_bActive)
        SetApart(false);
    return k_Handled;
}

void CKHkQ4SeparationManager::Deactivate()
{
    Super::Deactivate();
    SetApart(false);
}

void CKHkQ4SeparationManager::Update(const CKTimer&)
{
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    const CKHeroAccess* pFirst = pTeam ? pTeam->GetHero(0) : nullptr;
    const CKHeroAccess* pSecond = pTeam ? pTeam->GetHero(1) : nullptr;
    if (!m_bActive || !pFirst || !pSecond || !pFirst->IsControlled() || !pSecond->IsControlled())
        return SetApart(false);
    const bool bApart = IsInAnyZone(*pFirst, m_apZonesA) && IsInAnyZone(*pSecond, m_apZonesB);
    const bool bCrossed = IsInAnyZone(*pSecond, m_apZonesA) && IsInAnyZone(*pFirst, m_apZonesB);
    SetApart(m_bFirstInA ? bApart && !bCrossed : bApart || bCrossed);
}

void CKHkQ4SeparationManager::SetApart(bool a_bApart)
{
    if (std::exchange(m_bApart, a_bApart) == a_bApart)
        return;
    if (CKGrpHeroBase* pTeam = CKGrpHeroBase::Get())
        pTeam->SetAutoFocusDisabled(*this, a_bApart);
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    auto* pFloor = CastTo<CKHkQ4DDR>(pGame ? pGame->m_pDancePad : nullptr);
    if (m_bOpensDanceFloor && pFloor)
        pFloor->SetArmed(a_bApart);
}
