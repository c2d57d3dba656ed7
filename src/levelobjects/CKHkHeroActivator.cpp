#include "levelobjects/CKHkHeroActivator.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "events/CKDetectorBase.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"

static const CKClassDescriptor<CKHkHeroActivator> s_Descriptor;

void CKHkHeroActivator::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Unused<std::array<u32, 3>>();
    a_rIo.Fields(m_pDetector, m_ActivateEvents, m_EnterEvents, m_LeaveEvents, m_pPrompt, m_ui8Count, m_eWho, m_eCompare,
                 m_ui32HeroMask);
}

i32 CKHkHeroActivator::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgHeroGrab:
        Act();
        m_bLooked = false;
        return k_Handled;
    case k_MsgSwitchOn:
        SetFlags(k_AreThere, false);
        SetFlags(k_Watches, true);
        return k_Handled;
    case k_MsgSwitchOff:
        SetFlags(k_Watches, false);
        return k_Handled;
    case k_MsgGetPrompt:
        if (auto* pRequest = a_rPayload.GetRecord<CKPromptRequest>(); pRequest && m_pPrompt)
            pRequest->m_pPrompt = const_cast<CKLocText*>(m_pPrompt->GetText(pRequest->m_ui32Hero != 0 ? 1 : 0));
        return k_Handled;
    }
    return Super::HandleMessage(a_ui16Message, a_rPayload);
}

void CKHkHeroActivator::Notify(u32 a_ui32Kind)
{
    if (a_ui32Kind == 0 || m_ui32Flags & k_WatchesAfterRestart)
        SetFlags(k_Watches, true);
}

void CKHkHeroActivator::SetEnabled(bool a_bEnabled)
{
    SetFlags(k_Watches, m_ui32Flags & (a_bEnabled ? k_WatchesWhenOn : k_WatchesWhenOff));
}

void CKHkHeroActivator::OnLevelRestart()
{
    SetFlags(k_AreThere, false);
    m_bLooked = false;
}

void CKHkHeroActivator::Update(const CKTimer& a_rTimer)
{
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    if (!IsWatching() || !m_pDetector || !pTeam || !a_rTimer.IsRunning())
        return;
    const Visitors visitors = CountVisitors(*pTeam);
    const bool bWereThere = m_ui32Flags & k_AreThere, bAreThere = IsMetBy(visitors);
    SetFlags(k_AreThere, bAreThere);
    if (bAreThere != bWereThere)
        (bAreThere ? m_EnterEvents : m_LeaveEvents).Send(this);
    const bool bLooked = std::exchange(m_bLooked, true);
    if (bAreThere && !(m_ui32Flags & k_Offers))
        return Act();
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    if (!bAreThere || !bLooked || !pGame)
        return;
    for (const CKHeroAccess* pHero : pTeam->GetControlledHeroes())
        if (visitors.m_ui32Driven >> pHero->GetHeroIndex() & 1 &&
            (m_eWho != Who::Leader || pHero == pTeam->GetLeader()))
            pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachIdle, pHero->GetControllingPlayer());
}

bool CKHkHeroActivator::OffersAt(const CKVector3& a_vPlace) const
{
    return IsWatching() && m_ui32Flags & k_Offers && m_pDetector && m_pDetector->Contains(a_vPlace);
}

void CKHkHeroActivator::Act()
{
    if (m_ui32Flags & k_Once)
        SetFlags(k_Watches, false);
    m_ActivateEvents.Send(this);
}

CKHkHeroActivator::Visitors CKHkHeroActivator::CountVisitors(const CKGrpHeroBase& a_rTeam) const
{
    Visitors visitors;
    for (const CKHeroAccess* pHero : a_rTeam.GetAllHeroes())
    {
        if (!(m_ui32HeroMask >> pHero->GetHeroIndex() & 1) || !m_pDetector->Contains(pHero->GetPosition()))
            continue;
        ++visitors.m_ui32Count;
        visitors.m_bLeader |= pHero == a_rTeam.GetLeader();
        if (pHero->IsControlled())
            visitors.m_ui32Driven |= 1u << pHero->GetHeroIndex();
    }
    return visitors;
}

bool CKHkHeroActivator::IsMetBy(const Visitors& a_rVisitors) const
{
    const bool abCounts[] = {a_rVisitors.m_ui32Count >= m_ui8Count, a_rVisitors.m_ui32Count == m_ui8Count,
                             a_rVisitors.m_ui32Count <= m_ui8Count};
    if (u32(m_eCompare) >= std::size(abCounts) || !abCounts[u32(m_eCompare)])
        return false;
    switch (m_eWho)
    {
    case Who::Driven:
        return a_rVisitors.m_ui32Driven != 0;
    case Who::Undriven:
        return a_rVisitors.m_ui32Driven == 0;
    case Who::Leader:
        return a_rVisitors.m_bLeader;
    default:
        return true;
    }
}
