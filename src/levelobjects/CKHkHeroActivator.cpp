#include "levelobjects/CKHkHeroActivator.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "events/CKDetectorBase.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"

#include <algorithm>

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
    if (!IsWatching() || !m_bLooked)
        m_aOffers = {};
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
    const auto isMeant = [&](const CKHeroAccess& a_rHero)
    {
        return bAreThere && visitors.m_ui32Driven >> a_rHero.GetHeroIndex() & 1 &&
               (m_eWho != Who::Leader || &a_rHero == pTeam->GetLeader());
    };
    const auto apHeroes = pTeam->GetControlledHeroes();
    for (u32 player = 0; player < std::min(apHeroes.size(), m_aOffers.size()) && bLooked; ++player)
        OfferTo(player, *apHeroes[player], isMeant(*apHeroes[player]), a_rTimer.FrameTime());
}

void CKHkHeroActivator::OfferTo(u32 a_ui32Player, const CKHeroAccess& a_rHero, bool a_bThere, f32 a_fSeconds)
{
    constexpr f32 k_fTimeToPress = 0.5f; // for whoever has read it while he ran past
    constexpr f32 k_fBeside = 1.0f;      // whoever halts there may take his time
    Offer& rOffer = m_aOffers[a_ui32Player];
    if (a_bThere)
        rOffer = {&a_rHero, a_rHero.GetPosition()};
    else if (!IsWithinDistance(a_rHero.GetPosition(), rOffer.m_vAt, k_fBeside))
        rOffer.m_fSince += a_fSeconds;
    rOffer.m_bThere = a_bThere;
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    if (rOffer.m_pHero != &a_rHero || rOffer.m_fSince >= k_fTimeToPress || !pGame)
        return;
    auto* pOther = CastTo<CKHkHeroActivator>(pGame->GetHeroClaim(a_ui32Player).m_pObject);
    if (a_bThere && pOther && !pOther->m_aOffers[a_ui32Player].m_bThere) // he has come here from there
        pOther->m_aOffers[a_ui32Player] = {};
    pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachIdle, a_ui32Player);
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
