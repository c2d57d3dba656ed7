#include "mechanisms/CKHkPressionStoneGroup.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkPressionStone.h"
#include "render/CNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"

#include <algorithm>
#include <ranges>

static const CKClassDescriptor<CKHkPressionStoneGroup> s_Descriptor;

void CKHkPressionStoneGroup::Unload()
{
    Super::Unload();
    m_apStones.clear();
    m_apAssigned = {};
}

void CKHkPressionStoneGroup::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    std::vector<CKBaseObject*> apHeroes; // whoever is in the level
    a_rIo.Counted<u8>(m_apStones);
    a_rIo.Fields(m_CompleteEvents, m_eMode, m_bRepeats, m_bFreesWhenDone, m_bKeepsFollowers, m_fReleaseDelay);
    a_rIo.Counted<u8>(apHeroes);
    a_rIo.Fields(m_ui8Options, m_pSekensLauncher);
    if (a_rIo.IsReading())
        std::erase(m_apStones, nullptr);
}

i32 CKHkPressionStoneGroup::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgHeroRelease:
    case k_MsgFreeHeroes:
        ReleaseAll(true);
        break;
    case k_MsgWatch:
        m_bWatches = true;
        m_bLocked = m_bLocked && !m_bRepeats;
        for (CKHkPressionStone* pStone : m_apStones)
        {
            if (m_ui8Options & k_SendsToSleep)
                pStone->CancelActivation();
            pStone->SetLocked(false);
        }
        break;
    case k_MsgDontWatch:
        m_bWatches = false;
        break;
    case k_MsgLock:
        m_bDone = m_bLocked = true;
        for (CKHkPressionStone* pStone : m_apStones)
            pStone->SetLocked(true);
        break;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
    return k_Handled;
}

i32 CKHkPressionStoneGroup::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    switch (a_rDescriptor.m_ui32Number)
    {
    case k_ui32AreAllDown:
        a_rDescriptor.SetBoolCallback<&CKHkPressionStoneGroup::AreAllDown>();
        return 0;
    case k_ui32Watches:
        a_rDescriptor.SetBoolCallback<&CKHkPressionStoneGroup::Watches>();
        return 0;
    default:
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    }
}

// --- Its state

void CKHkPressionStoneGroup::Notify(u32 a_ui32Kind)
{
    const bool bAllDown = m_bAllDown;
    SetEnabled(a_ui32Kind == 1 && m_bDone && m_bRepeats);
    m_bAllDown = bAllDown;
}

void CKHkPressionStoneGroup::SetEnabled(bool a_bEnabled)
{
    m_bDone = m_bLocked = m_ui8Options & (a_bEnabled ? k_DoneWhenOn : k_DoneWhenOff);
    m_bAllDown = false;
    for (CKHkPressionStone* pStone : m_apStones)
    {
        pStone->SetLocked(m_bLocked);
        pStone->SetActivationRequested(m_ui8Options & (a_bEnabled ? k_AsleepWhenOn : k_AsleepWhenOff));
    }
}

void CKHkPressionStoneGroup::OnLevelStart()
{
    ResetGroup();
}

void CKHkPressionStoneGroup::OnLevelRestart()
{
    ResetGroup();
    if (!IsDormant() && (m_bAllDown || m_bLocked))
        for (CKHkPressionStone* pStone : m_apStones)
            SendMessage(*pStone, CKHkPressionStone::k_MsgPressNow);
}

void CKHkPressionStoneGroup::Activate()
{
    Super::Activate();
    ResetGroup();
}

void CKHkPressionStoneGroup::Deactivate()
{
    Super::Deactivate();
    ReleaseAll(true);
}

void CKHkPressionStoneGroup::ResetGroup()
{
    ReleaseAll(true);
    m_bWatches = m_bNewCompletion = true;
    m_bPlayerOnStone = m_bHintGiven = false;
    m_fTimeToRelease = k_fNoTimer;
}

void CKHkPressionStoneGroup::Update(const CKTimer& a_rTimer)
{
    RunReleaseTimer(a_rTimer.FrameTime());
    if (m_apStones.empty() || !m_bWatches || IsOver() || (m_bDone && m_bLocked))
        return;
    ScanStones();
    EvaluateCompletion();
    if (m_eMode == Mode::SendsFollowers)
        SuperviseFollowers();
    if (IsOver())
        for (CKHkPressionStone* pStone : m_apStones)
        {
            Block(*pStone, false);
            pStone->SetLocked(true);
        }
    else if (m_bDone && m_bFreesWhenDone && !m_bPlayerOnStone && std::exchange(m_bNewCompletion, false))
    {
        for (CKHkPressionStone* pStone : m_apStones)
            Block(*pStone, true);
        ReleaseAll(false);
    }
}

// --- Its stones

void CKHkPressionStoneGroup::ScanStones()
{
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    const bool bPlayerWasOnStone = std::exchange(m_bPlayerOnStone, false);
    m_ui32FreeStones = 0;
    for (u32 i = 0; pHeroes && i < m_apAssigned.size(); ++i) // a player stands where he likes
        if (const CKHeroAccess* pHero = pHeroes->GetHero(i); pHero && pHero->IsControlled())
            m_apAssigned[i] = nullptr;
    CKHeroAccess* pPlayer = nullptr;
    for (CKHkPressionStone* pStone : m_apStones)
        if (CKHeroAccess* pHero = LookAt(*pStone))
            pPlayer = pHero;
    m_bPlayerOnStone = pPlayer;
    if (!m_pSekensLauncher)
        return;
    const bool bHelpless = m_eMode == Mode::Watches;
    if (pPlayer && !bPlayerWasOnStone && (!bHelpless || m_ui32FreeStones > 0))
        m_pSekensLauncher->PlaySekens(pPlayer->GetHeroIndex() + (bHelpless ? u32{k_Alone} : 0));
    const bool bAllStand = m_ui32FreeStones > 0 && pHeroes && DoAllStand(*pHeroes);
    if (!std::exchange(m_bHintGiven, bAllStand) && bAllStand)
        m_pSekensLauncher->PlaySekens(k_AllStand);
}

// Answers the player's hero who holds it down.
CKHeroAccess* CKHkPressionStoneGroup::LookAt(CKHkPressionStone& a_rStone)
{
    CKHeroAccess* pHero = a_rStone.GetPresserHero();
    if (!a_rStone.IsPressed())
    {
        ++m_ui32FreeStones;
        a_rStone.SetBlockingWantedByHolder(*this, !IsAssigned(a_rStone));
        return nullptr;
    }
    if (!pHero)
        return nullptr;
    a_rStone.SetBlockingWantedByHolder(*this, pHero->IsControlled());
    if (pHero->IsControlled())
    {
        m_apAssigned[pHero->GetHeroIndex() % k_MostHeroes] = &a_rStone;
        return pHero;
    }
    return nullptr;
}

// All who could press one of them do. The others don't count.
bool CKHkPressionStoneGroup::DoAllStand(const CKGrpHeroBase& a_rHeroes) const
{
    const auto stands = [this](const CKHeroAccess* a_pHero)
    {
        return std::ranges::none_of(m_apStones, [=](const auto* p) { return p->MayPress(*a_pHero); }) ||
               std::ranges::any_of(m_apStones, [=](const auto* p) { return p->GetPresserHero() == a_pHero; });
    };
    return std::ranges::all_of(a_rHeroes.GetAllHeroes(), stands);
}

void CKHkPressionStoneGroup::EvaluateCompletion()
{
    const bool bAllDown = m_ui32FreeStones == 0;
    if (std::exchange(m_bAllDown, bAllDown) || !bAllDown)
        return;
    m_bDone = m_bNewCompletion = true;
    if (m_ui8Options & k_SendsToSleep)
        for (CKHkPressionStone* pStone : m_apStones)
            pStone->SetActivationRequested(true);
    if (m_bFreesWhenDone || !m_bRepeats)
        m_fTimeToRelease = m_fReleaseDelay;
    m_CompleteEvents.Send(this);
}

// Whether followers go round it, for good: the stone is nobody's afterwards.
void CKHkPressionStoneGroup::Block(CKHkPressionStone& a_rStone, bool a_bBlocks)
{
    if (!a_rStone.SetHolder(*this, true))
        return;
    a_rStone.SetBlockingWantedByHolder(*this, a_bBlocks);
    a_rStone.SetHolder(*this, false);
}

// --- Followers

void CKHkPressionStoneGroup::RunReleaseTimer(f32 a_fSeconds)
{
    if (m_fTimeToRelease == k_fNoTimer)
        return;
    GuideFollowers();
    m_fTimeToRelease -= a_fSeconds;
    if (m_bPlayerOnStone && !m_bAllDown)
        m_fTimeToRelease = k_fNoTimer;
    else if (m_fTimeToRelease <= 0.0f)
    {
        m_fTimeToRelease = k_fNoTimer;
        ReleaseAll(false);
    }
}

void CKHkPressionStoneGroup::SuperviseFollowers()
{
    if (m_bPlayerOnStone)
    {
        if (IsOver())
            return;
        for (CKHkPressionStone* pStone : m_apStones)
            pStone->SetHolder(*this, true);
        GuideFollowers();
        SendFollowers();
    }
    else if (m_fTimeToRelease == k_fNoTimer && !m_bKeepsFollowers)
    {
        if (std::ranges::any_of(m_apStones, [](const auto* p) { return p->GetPresserHero() != nullptr; }))
            m_fTimeToRelease = m_fReleaseDelay;
        else
            ReleaseAll(false);
    }
}

void CKHkPressionStoneGroup::SendFollowers()
{
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    if (!pHeroes)
        return;
    const auto apStones = std::views::reverse(m_apStones);
    for (CKHeroAccess* pHero : pHeroes->GetOtherHeroes() | std::views::reverse)
    {
        const std::size_t slot = pHero->GetHeroIndex() % k_MostHeroes;
        const auto isFree = [&](const CKHkPressionStone* a_pStone)
        { return !a_pStone->IsPressed() && !IsAssigned(*a_pStone) && a_pStone->MayPress(*pHero); };
        const auto stone = std::ranges::find_if(apStones, isFree);
        if (m_apAssigned[slot] || stone == apStones.end() || pHero->IsSuspended() ||
            !pHero->CanAttachTo(*this, CKHeroAccess::k_AttachIdle))
            continue;
        m_apAssigned[slot] = *stone;
        (*stone)->SetBlockingWantedByHolder(*this, false);
        Lead(*pHero, **stone);
        if (m_pSekensLauncher && m_pSekensLauncher->IsSekensActive(k_AllStand))
            m_pSekensLauncher->StopSekens(k_AllStand, false);
    }
}

// On their way, and until they stand there.
void CKHkPressionStoneGroup::GuideFollowers()
{
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    if (!pHeroes || m_eMode != Mode::SendsFollowers)
        return;
    for (CKHeroAccess* pHero : pHeroes->GetAllHeroes())
    {
        CKHkPressionStone* pStone = m_apAssigned[pHero->GetHeroIndex() % k_MostHeroes];
        const bool bOwned = pHero->GetOwner() == this;
        if (pHero->IsControlled())
        {
            if (bOwned) // somebody has switched to him
                pHero->DetachFromOwner();
        }
        else if (pStone && !bOwned)
            Lead(*pHero, *pStone);
        else if (bOwned && pHero->IsMovementOwnerDriven() && pHero->UpdateOwnerPathMove() && pStone &&
                 pStone->GetPresserHero() == pHero)
            CKHkPressionStone::Park(*pHero);
    }
}

void CKHkPressionStoneGroup::Lead(CKHeroAccess& a_rFollower, const CKHkPressionStone& a_rStone)
{
    if (!a_rStone.m_pNode || !a_rFollower.AttachToOwner(*this, CKHeroAccess::k_AttachIdle))
        return;
    const CKMatrix& rPlace = a_rStone.m_pNode->GetWorldMatrix();
    a_rFollower.SetMovementOwnerDriven(true);
    a_rFollower.StartOwnerPathMove(rPlace.position, rPlace.at, 0.0f, true);
}

bool CKHkPressionStoneGroup::IsAssigned(const CKHkPressionStone& a_rStone) const
{
    return std::ranges::count(m_apAssigned, &a_rStone) != 0;
}

void CKHkPressionStoneGroup::ReleaseAll(bool a_bForce)
{
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    for (u32 i = 0; i < m_apAssigned.size() && (a_bForce || !m_bKeepsFollowers); ++i)
    {
        CKHkPressionStone* pStone = std::exchange(m_apAssigned[i], nullptr);
        CKHeroAccess* pHero = pHeroes ? pHeroes->GetHero(i) : nullptr;
        if (pHero && pHero->GetOwner() && (pHero->GetOwner() == this || pHero->GetOwner() == pStone))
        {
            pHero->DetachFromOwner();
            pHero->SetFollowerHold(false);
        }
        if (pStone)
            pStone->SetBlockingWantedByHolder(*this, true);
    }
    for (CKHkPressionStone* pStone : m_apStones)
        pStone->SetHolder(*this, false);
}
