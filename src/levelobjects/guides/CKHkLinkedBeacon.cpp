#include "levelobjects/guides/CKHkLinkedBeacon.h"

#include "audio/CKSoundList.h"
#include "camera/CKCameraSector.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "fx/signs/CKInputIconFx.h"
#include "hero/CKGrpHeroBase.h"
#include "levelobjects/guides/CKLinkedBeaconSeq.h"
#include "levelobjects/guides/HeroZones.h"

#include <algorithm>
#include <ranges>

static const CKClassDescriptor<CKHkLinkedBeacon> s_Descriptor;

// --- Its file

void CKHkLinkedBeacon::Trigger::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pZone, m_ui8Mode, m_bForPlayers, m_ui8HeroSlot, m_ui8Action, m_ui8Sequence);
}

void CKHkLinkedBeacon::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_vPosition, m_vDirection, m_fTimeLimit, m_ui8HeroSlot, m_ui8MoveKind, m_pPrevBeacon, m_pNextBeacon,
                 m_fTriggerRadius, m_fNearDistance, m_fFarDistance, m_fConeAngle, m_fChance, m_EngageEvents,
                 m_AbortEvents, m_SequenceEndEvents, m_ArriveEvents, m_ReleaseEvents, m_pCameraSector);
    if (Has(k_LeadsHim))
        a_rIo.Fields(m_pFirstSequence, m_ui8WalkLoops, m_fThirdClipRadius);
    a_rIo.Counted<u32>(m_apSequences);
    a_rIo.Counted<u32>(m_aTriggers);
    a_rIo.Fields(m_ui8Priority, m_fMoveSpeed);
    a_rIo.Unused<u8>();
    a_rIo.Fields(m_vLookPoint, m_fArrivalRadius, m_pIconData, m_pSounds);
}

void CKHkLinkedBeacon::UnloadMecaData()
{
    m_apSequences.clear();
    m_aTriggers.clear();
}

// --- What it is told, and asked

i32 CKHkLinkedBeacon::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    using enum Trigger::Action;
    constexpr Trigger::Action k_aeActions[] = {k_Engage, k_LetGo,    k_NextSequence, k_GoOn,
                                               k_GoBack, k_Disarm,   k_DisarmAll,    k_Arm,
                                               k_ArmAll, k_TakeOver, k_PlaySequence};
    if (a_ui16Message >= k_MsgEngage && a_ui16Message <= k_MsgPlaySequence)
    {
        Do(k_aeActions[a_ui16Message - k_MsgEngage], a_rPayload.GetValue().m_ui32);
        return k_Handled;
    }
    if (a_ui16Message != k_MsgHeroRelease)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    ReleaseAtOnce();
    m_bEngagesNext = Has(k_TakesHimBack);
    return k_Handled;
}

void CKHkLinkedBeacon::Do(Trigger::Action a_eAction, u32 a_ui32Sequence)
{
    switch (a_eAction)
    {
    case Trigger::k_Engage:
        Engage();
        break;
    case Trigger::k_GoOn:
        Leave(HandOn::Next);
        break;
    case Trigger::k_GoBack:
        Leave(HandOn::Previous);
        break;
    case Trigger::k_NextSequence:
        if (m_bEngaged)
            NextSequence();
        break;
    case Trigger::k_LetGo:
        m_bEngagesNext = false;
        if (m_bEngaged)
            Release();
        break;
    case Trigger::k_Disarm:
        Disarm();
        break;
    case Trigger::k_DisarmAll:
        ForAllLinked([](CKHkLinkedBeacon& a_rBeacon) { a_rBeacon.Disarm(); });
        break;
    case Trigger::k_Arm:
        m_bArmed = true;
        break;
    case Trigger::k_ArmAll:
        ForAllLinked([](CKHkLinkedBeacon& a_rBeacon) { a_rBeacon.m_bArmed = true; });
        break;
    case Trigger::k_TakeOver:
        TakeOver();
        break;
    case Trigger::k_PlaySequence:
        if (!m_bEngaged || a_ui32Sequence == 0 || a_ui32Sequence > m_apSequences.size())
            break;
        if (m_i32Sequence == k_i32First)
            m_i32Queued = static_cast<i32>(a_ui32Sequence - 1);
        else
            StartSequence(static_cast<i32>(a_ui32Sequence - 1));
        break;
    default:
        break;
    }
}

i32 CKHkLinkedBeacon::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind == 0 && a_rDescriptor.m_ui32Number == k_SequenceNumber)
        a_rDescriptor.SetIntCallback<&CKHkLinkedBeacon::GetSequenceNumber>();
    else if (a_ui32Kind == 0 && a_rDescriptor.m_ui32Number == k_HasArrived)
        a_rDescriptor.SetBoolCallback<&CKHkLinkedBeacon::HasArrived>();
    else
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    return 0;
}

i32 CKHkLinkedBeacon::GetSequenceNumber() const
{
    constexpr i32 k_i32Nobody = -1;
    return !m_bEngaged ? k_i32Nobody : m_bCountedOver ? m_i32Sequence : m_i32Sequence + 1;
}

// --- Its level and its sector

void CKHkLinkedBeacon::Notify(u32 a_ui32Kind)
{
    m_bArmed = m_bArmed || a_ui32Kind == 0 || Has(k_ArmedByRestart);
}

void CKHkLinkedBeacon::SetEnabled(bool a_bDone)
{
    m_bArmed = Has(a_bDone ? k_ArmedWhenDone : k_ArmedWhenUndone);
}

void CKHkLinkedBeacon::OnLevelStart()
{
    Super::OnLevelStart();
    OnLevelRestart();
}

void CKHkLinkedBeacon::OnLevelRestart()
{
    Super::OnLevelRestart();
    m_pIcon = nullptr; // the restart has taken it back
    Reset();
}

void CKHkLinkedBeacon::OnHold()
{
    Super::OnHold();
    if (m_bEngaged)
        SendMessage(*this, k_MsgHeroRelease, GetHero());
}

void CKHkLinkedBeacon::Activate()
{
    Super::Activate();
    Reset();
}

void CKHkLinkedBeacon::Deactivate()
{
    Super::Deactivate();
    if (m_bEngaged)
        ReleaseAtOnce();
    Reset();
}

void CKHkLinkedBeacon::Reset()
{
    LetGo();
    m_bEngagesNext = false;
    m_bMayEnter = true;
    m_eHandOn = HandOn::None;
    for (Trigger& rTrigger : m_aTriggers)
        rTrigger.m_bInside = false;
}

// --- Who comes

CKHeroAccess* CKHkLinkedBeacon::GetHero() const
{
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    return pTeam ? pTeam->GetHero(m_ui8HeroSlot) : nullptr;
}

const CKHeroAccess* CKHkLinkedBeacon::FindNearestPlayer() const
{
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    return pTeam ? pTeam->FindNearestPlayer(m_vPosition) : nullptr;
}

bool CKHkLinkedBeacon::Serves(const CKHeroAccess& a_rHero) const
{
    return a_rHero.IsControlled() == Has(k_ForPlayers);
}

bool CKHkLinkedBeacon::IsInCone(const CKVector3& a_vPoint) const
{
    constexpr f32 k_fAlways = 0.25f, k_fAllRound = 360.0f;
    CKVector3 vWay = a_vPoint - m_vPosition;
    return m_fConeAngle >= k_fAllRound || NormalizeVector3(vWay) < k_fAlways ||
           DotVector3(vWay, m_vDirection) < -std::cos(0.5f * m_fConeAngle * k_fDegreesToRadians);
}

void CKHkLinkedBeacon::Update(const CKTimer& a_rTimer)
{
    CKHeroAccess* pHero = GetHero();
    if (!pHero || !(m_bEngaged || m_bArmed))
        return;
    if (m_bEngagesNext)
        Engage();
    else if (m_bLeaving)
        Release();
    HearTriggers();
    if (!m_bEngaged)
        return WatchZone(*pHero);

    const f32 seconds = a_rTimer.FrameTime();
    m_fStayTime += seconds;
    m_fSequenceTime += seconds;
    m_fStepTime += seconds;
    if (Has(k_ShowsIcon))
        ShowIcon(true);
    if (!Serves(*pHero) || (Has(k_LeadsHim) && pHero->GetOwner() != this)) // somebody else has him now
        return GiveUp();
    if (pHero->IsAnimationOwnerDriven())
        pHero->AdvanceOwnerAnimationTime(seconds);
    if (!m_bArrived)
        MoveOn();
    if (!m_bEngaged || m_bLeaving)
        return;
    if (Has(k_Repeats) && m_fTimeLimit > 0.0f && m_fStayTime >= m_fTimeLimit)
        return Leave(HandOn::Next);
    UpdateSequence();
    if (!m_bEngaged)
        return;
    if (m_bArrived && Has(k_LeadsHim))
        Face();
    if (!Has(k_ForPlayers))
        WatchPlayer();
}

void CKHkLinkedBeacon::WatchZone(const CKHeroAccess& a_rHero)
{
    constexpr f32 k_fAll = 100.0f;
    const CKVector3 vHero = a_rHero.GetPosition();
    const bool bInside = Serves(a_rHero) && IsWithinDistance(vHero, m_vPosition, m_fTriggerRadius) && IsInCone(vHero);
    if (!bInside || !m_bMayEnter)
        m_bMayEnter = m_bMayEnter || !bInside;
    else if (m_fChance < k_fAll && RandFraction() * k_fAll > m_fChance)
        m_bMayEnter = false;
    else
        Engage();
}

void CKHkLinkedBeacon::WatchPlayer()
{
    const CKHeroAccess* pPlayer = FindNearestPlayer();
    if (!pPlayer)
        return;
    const CKVector3 vPlayer = pPlayer->GetPosition();
    const f32 distance = DistanceVector3(vPlayer, m_vPosition);
    const bool bNear = m_fNearDistance > 0.0f && distance <= m_fNearDistance;
    if (!bNear && !(m_fFarDistance > 0.0f && distance >= m_fFarDistance && IsInCone(vPlayer)))
        return;
    m_AbortEvents.Send(this);
    Leave(bNear ? HandOn::Next : HandOn::Previous);
}

void CKHkLinkedBeacon::HearTriggers()
{
    for (Trigger& rTrigger : m_aTriggers)
    {
        const auto isMeant = [&](const CKHeroAccess* pHero)
        {
            return (rTrigger.m_ui8HeroSlot >= Trigger::k_ui8AnyHero ||
                    pHero->GetHeroIndex() == rTrigger.m_ui8HeroSlot) &&
                   pHero->IsControlled() == rTrigger.m_bForPlayers;
        };
        const auto eAction = Trigger::Action(rTrigger.m_ui8Action);
        const bool bForEngaged = eAction != Trigger::k_Engage && eAction != Trigger::k_TakeOver;
        const bool bForOthers =
            eAction == Trigger::k_Engage || (eAction >= Trigger::k_Disarm && eAction <= Trigger::k_TakeOver);
        if (!(m_bEngaged ? bForEngaged : bForOthers))
            continue;
        auto apMeant = CKGrpHeroBase::Get()->GetAllHeroes() | std::views::filter(isMeant);
        const bool bInside =
            std::ranges::any_of(apMeant, [&](const CKHeroAccess* pHero) { return IsInZone(*pHero, rTrigger.m_pZone); });
        const bool bWasInside = std::exchange(rTrigger.m_bInside, bInside);
        const u8 now = bInside == bWasInside ? bInside ? Trigger::k_IsInside : Trigger::k_IsOutside
                       : bInside             ? Trigger::k_Enters
                                             : Trigger::k_Leaves;
        const bool bPlays = eAction == Trigger::k_PlaySequence && m_i32Sequence + 1 == rTrigger.m_ui8Sequence;
        if (now == rTrigger.m_ui8Mode && !bPlays && !apMeant.empty()) // who has changed his role hasn't left
            Do(eAction, rTrigger.m_ui8Sequence);
    }
}

// --- Links

// In a circle it ends where it has begun, or where two who run along at different speeds meet again.
template <class Function>
void CKHkLinkedBeacon::ForEachAlong(Link a_pLink, Function a_Function)
{
    const CKHkLinkedBeacon* pSlow = this;
    bool bSlowMoves = false;
    for (CKHkLinkedBeacon* pBeacon = this->*a_pLink; pBeacon && pBeacon != this && pBeacon != pSlow;
         pBeacon = pBeacon->*a_pLink)
    {
        if (a_Function(*pBeacon))
            return;
        if (std::exchange(bSlowMoves, !bSlowMoves))
            pSlow = pSlow->*a_pLink;
    }
}

template <class Function>
void CKHkLinkedBeacon::ForAllLinked(Function a_Function)
{
    a_Function(*this);
    for (const Link pLink : {&CKHkLinkedBeacon::m_pPrevBeacon, &CKHkLinkedBeacon::m_pNextBeacon})
        ForEachAlong(pLink,
                     [&](CKHkLinkedBeacon& a_rBeacon)
                     {
                         a_Function(a_rBeacon);
                         return false;
                     });
}

void CKHkLinkedBeacon::HandHimOn(Link a_pLink)
{
    CKHkLinkedBeacon* pArmed = nullptr;
    ForEachAlong(a_pLink,
                 [&](CKHkLinkedBeacon& a_rBeacon)
                 {
                     pArmed = a_rBeacon.m_bArmed ? &a_rBeacon : nullptr;
                     return pArmed != nullptr;
                 });
    if (pArmed && !pArmed->IsDormant())
        pArmed->Engage();
}
