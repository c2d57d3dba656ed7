#include "levelobjects/guides/CKHkTrackerManager.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "engine/CKMessages.h"
#include "hero/CKGrpHeroBase.h"
#include "levelobjects/guides/HeroZones.h"
#include "world/CKMarkerBeacon.h"

#include <ranges>

static const CKClassDescriptor<CKHkTrackerManager> s_Descriptor;

// --- Its file

// Files begin with the last one.
template <class Record>
static void TransferBackwards(CKBodyIo& a_rIo, std::vector<Record>& a_raRecords)
{
    std::ranges::reverse(a_raRecords);
    a_rIo.Counted<u32>(a_raRecords);
    std::ranges::reverse(a_raRecords);
}

void CKTrackerCandidate::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pBeacon, m_ui32Flags);
}

void CKTrackerRule::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui32Kind, m_ui32Mode, m_fValue, m_pObject);
}

void CKTrackerSituation::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_bHoldsWhenEmpty, m_fRefreshPeriod);
    TransferBackwards(a_rIo, m_aCandidates);
    TransferBackwards(a_rIo, m_aRules);
}

void CKTrackerTarget::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pBeacon, m_bDisabledAtStart);
}

void CKHkTrackerManager::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    const std::size_t columns = std::max<std::size_t>(m_ui8HeroSlots, 1);
    u8 zonesA = static_cast<u8>(m_apDetectorsA.size() / columns),
       zonesB = static_cast<u8>(m_apDetectorsB.size() / columns);
    a_rIo.Fields(m_ui8HeroSlots, zonesA, zonesB);
    a_rIo.Elements(m_apDetectorsA, u32{zonesA} * m_ui8HeroSlots);
    a_rIo.Elements(m_apDetectorsB, u32{zonesB} * m_ui8HeroSlots);
    a_rIo.Fields(m_aSituations);
    TransferBackwards(a_rIo, m_aTargets);
}

void CKHkTrackerManager::UnloadMecaData()
{
    m_apDetectorsA.clear();
    m_apDetectorsB.clear();
    m_aSituations = {};
    m_aTargets.clear();
}

// --- Its level and its sector

i32 CKHkTrackerManager::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    constexpr u32 k_ui32Byte = 0xFF;
    if (a_ui16Message == k_MsgSwitchOn || a_ui16Message == k_MsgSwitchOff)
    {
        if (a_ui16Message == k_MsgSwitchOff && m_ui32Flags & k_Tracks)
            LetAllFollow();
        SetFlags(k_Tracks, a_ui16Message == k_MsgSwitchOn);
        return k_Handled;
    }
    const std::size_t target = a_ui16Message - std::size_t{k_MsgDisableTarget};
    if (a_ui16Message < k_MsgDisableTarget || target >= m_aTargets.size())
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    m_aTargets[target].m_bDisabled = (a_rPayload.GetValue().m_ui32 & k_ui32Byte) != 0;
    for (HeroState& rState : m_aHeroes)
        rState.m_ui8Situation = k_None; // they are sent anew
    return k_Handled;
}

void CKHkTrackerManager::Reset()
{
    m_aHeroes = {};
    for (CKTrackerTarget& rTarget : m_aTargets)
    {
        rTarget.m_i32Claimant = CKTrackerTarget::k_i32Free;
        rTarget.m_bDisabled = rTarget.m_bDisabledAtStart;
    }
    m_aChoices.reserve(m_aTargets.size());
}

void CKHkTrackerManager::OnLevelRestart()
{
    Super::OnLevelRestart();
    Reset();
}

void CKHkTrackerManager::Activate()
{
    Super::Activate();
    Reset();
}

void CKHkTrackerManager::Deactivate()
{
    Super::Deactivate();
    if (std::ranges::any_of(m_aHeroes, [](const HeroState& a_rState) { return a_rState.m_ui8Situation != k_None; }))
        LetAllFollow();
}

// --- Who is where

// In a damaged file a hero may have any number.
static u32 GetSlot(const CKHeroAccess& a_rHero)
{
    constexpr u8 k_ui8Last = 2;
    return std::min(a_rHero.GetHeroIndex(), k_ui8Last);
}

bool CKHkTrackerManager::IsIn(const std::vector<CKDetectorBase*>& a_rapDetectors, const CKHeroAccess& a_rHero) const
{
    const std::size_t column = a_rHero.GetHeroIndex();
    if (column >= m_ui8HeroSlots)
        return false;
    for (std::size_t i = column; i < a_rapDetectors.size(); i += m_ui8HeroSlots)
        if (IsInZone(a_rHero, a_rapDetectors[i]))
            return true;
    return false;
}

void CKHkTrackerManager::Update(const CKTimer& a_rTimer)
{
    CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    if (!(m_ui32Flags & k_Tracks) || !pTeam || pTeam->IsEventMode())
        return;
    for (HeroState& rState : m_aHeroes)
        rState.m_fTime += a_rTimer.FrameTime();

    bool bInA = false, bInB = false, bLeft = false;
    const auto followers = std::views::reverse(pTeam->GetOtherHeroes()); // the last one chooses first
    for (const CKHeroAccess* pFollower : followers)
        if (std::exchange(m_aHeroes[GetSlot(*pFollower)].m_bInside, false)) // his player drives somebody else
            for (CKHeroAccess* pOther : followers) // also who is free, since a place may be free for him by now
                LetFollow(*pOther);
    for (const CKHeroAccess* pHero : pTeam->GetControlledHeroes())
    {
        const bool bHeroInA = IsIn(m_apDetectorsA, *pHero);
        const bool bInside = bHeroInA || IsIn(m_apDetectorsB, *pHero);
        bLeft |= std::exchange(m_aHeroes[GetSlot(*pHero)].m_bInside, bInside) && !bInside;
        (bHeroInA ? bInA : bInB) |= bInside;
        ReleaseFollower(GetSlot(*pHero));
    }

    for (CKHeroAccess* pFollower : followers)
    {
        if (pFollower->GetOwner())
            ReleaseFollower(GetSlot(*pFollower));
        else if (bInA || bInB)
        {
            const u8 where = IsIn(m_apDetectorsA, *pFollower) ? 0 : IsIn(m_apDetectorsB, *pFollower) ? 1 : 2;
            OrderFollower(Situation((bInA ? k_BothInA : k_PlayerInBFollowerInA) + where), *pFollower);
        }
        else if (bLeft)
            LetFollow(*pFollower);
    }
}

// --- Orders

void CKHkTrackerManager::LetFollow(CKHeroAccess& a_rFollower)
{
    a_rFollower.SetFollowerHold(false);
    ReleaseFollower(GetSlot(a_rFollower));
}

void CKHkTrackerManager::LetAllFollow()
{
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    if (!pTeam || pTeam->IsEventMode())
        return;
    for (CKHeroAccess* pFollower : pTeam->GetOtherHeroes())
        if (!pFollower->IsFollowerFree())
            LetFollow(*pFollower);
}

void CKHkTrackerManager::OrderFollower(Situation a_eSituation, CKHeroAccess& a_rFollower)
{
    HeroState& rState = m_aHeroes[GetSlot(a_rFollower)];
    const CKTrackerSituation& rSituation = m_aSituations[a_eSituation];
    const bool bRefresh = rSituation.m_fRefreshPeriod > 0.0f && rState.m_fTime >= rSituation.m_fRefreshPeriod;
    if (rState.m_ui8Situation == a_eSituation && !bRefresh)
        return;
    const Choice choice = SelectTarget(rSituation, a_rFollower);
    if (choice.m_pTarget)
    {
        const u32 flags = choice.m_pCandidate->m_ui32Flags;
        a_rFollower.SendTo(*choice.m_pTarget->m_pBeacon,
                           flags & CKTrackerCandidate::k_FaceAsPlace  ? CKHeroAccess::Errand::FaceAsPlace
                           : flags & CKTrackerCandidate::k_FaceLeader ? CKHeroAccess::Errand::FaceLeader
                                                                      : CKHeroAccess::Errand::FaceAsHeComes);
    }
    else if (rSituation.m_bHoldsWhenEmpty ? !a_rFollower.IsFollowerHolding() : !a_rFollower.IsFollowerFree())
        a_rFollower.SetFollowerHold(rSituation.m_bHoldsWhenEmpty);
    rState.m_fTime = 0.0f;
    rState.m_ui8Situation = a_eSituation;
}

CKHkTrackerManager::Choice CKHkTrackerManager::SelectTarget(const CKTrackerSituation& a_rSituation,
                                                            const CKHeroAccess& a_rFollower)
{
    const u32 hero = GetSlot(a_rFollower);
    ReleaseFollower(hero);
    m_aChoices.clear();
    for (const CKTrackerCandidate& rCandidate : a_rSituation.m_aCandidates)
    {
        CKTrackerTarget* pTarget = FindTarget(rCandidate.m_pBeacon);
        if (pTarget && rCandidate.m_ui32Flags & 1u << hero && !pTarget->m_bDisabled &&
            pTarget->m_i32Claimant == CKTrackerTarget::k_i32Free)
            m_aChoices.push_back({pTarget, &rCandidate});
    }
    for (const CKTrackerRule& rRule : a_rSituation.m_aRules)
        if (!m_aChoices.empty())
            ApplyRule(rRule, a_rFollower);
    if (m_aChoices.empty())
        return {};
    m_aChoices.front().m_pTarget->m_i32Claimant = static_cast<i32>(hero);
    return m_aChoices.front();
}

CKTrackerTarget* CKHkTrackerManager::FindTarget(const CKMarkerBeacon* a_pBeacon)
{
    const auto backwards = std::views::reverse(m_aTargets);
    const auto target = std::ranges::find(backwards, a_pBeacon, &CKTrackerTarget::m_pBeacon);
    return a_pBeacon && target != backwards.end() ? &*target : nullptr;
}

void CKHkTrackerManager::ReleaseFollower(u32 a_ui32Hero)
{
    m_aHeroes[a_ui32Hero].m_ui8Situation = k_None;
    for (CKTrackerTarget& rTarget : m_aTargets)
        if (rTarget.m_i32Claimant == static_cast<i32>(a_ui32Hero))
            rTarget.m_i32Claimant = CKTrackerTarget::k_i32Free;
}
