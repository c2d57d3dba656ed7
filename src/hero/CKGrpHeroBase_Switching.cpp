#include "camera/CKSrvCamera.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHkHeroBase.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

// How control passes from hero to hero.

void CKGrpHeroBase::SwitchControl(u8 a_ui8From, u8 a_ui8To, const CKHeroSwitch& a_rSwitch)
{
    const CKHeroAccess* pFrom = GetHero(a_ui8From);
    if (!pFrom || !GetHero(a_ui8To))
        return;
    const u8 from = pFrom->Self().m_ui8ControlledIndex; // he may have handed it over himself
    const bool bGoesOn = IsHeroSwitchPending() && m_ui8SwitchFrom == from && m_ui8SwitchTo == a_ui8To;
    if (!bGoesOn)
    {
        m_ui8SwitchFrom = from;
        m_ui8SwitchTo = a_ui8To;
        m_fSwitchStartTime = CKHkHeroBase::GetNow();
        SetFlag(k_SwitchKeepsCamera, a_rSwitch.m_bKeepCamera);
        SetFlag(k_SwitchBlendsCamera, a_rSwitch.m_bBlendCamera);
        SetFlag(k_SwitchCutsCamera, a_rSwitch.m_bCutCamera || m_ui32HeroFlags & k_AllSwitchesCut);
        if (!IsHeroSwitchPending())
            SendEventList(4);
        SetFlag(k_Switching, true);
    }
    if (a_rSwitch.m_bAtOnce || IsSwitchDue())
        FinishSwitch(a_rSwitch.m_bQuiet);
}

// Passes over whom nobody may choose, one in each frame.
bool CKGrpHeroBase::IsSwitchDue()
{
    if (CKHkHeroBase::GetNow() - m_fSwitchStartTime < m_fSwitchDelayNow)
        return false;
    const CKHeroAccess* pFrom = GetHero(m_ui8SwitchFrom);
    const CKHeroAccess* pTo = GetHero(m_ui8SwitchTo);
    if (pFrom != pTo && (!pTo || pTo->IsSuspended() || !pTo->Self().m_Options.m_bSelectable))
    {
        m_ui8SwitchTo = static_cast<u8>((m_ui8SwitchTo + 1u) % GetHeroSlotCount());
        return false;
    }
    if (pFrom == pTo || !CanSwitchToHero(m_ui8SwitchTo) || !m_SwitchLockers.IsEmpty() || IsInputLocked())
    {
        CancelSwitch();
        return false;
    }
    return pFrom->Self().CanStartGroundAction() && pTo->Self().CanStartGroundAction();
}

void CKGrpHeroBase::CancelSwitch()
{
    m_ui8SwitchTo = m_ui8SwitchFrom;
    SetFlag(k_Switching, false);
}

void CKGrpHeroBase::FinishSwitch(bool a_bQuiet)
{
    CKHkHeroBase& rFrom = GetHero(m_ui8SwitchFrom)->Self();
    CKHkHeroBase& rTo = GetHero(m_ui8SwitchTo)->Self();
    const bool bOtherPlayers = rTo.IsControlled() && rTo.m_ui8PlayerSlot != rFrom.m_ui8PlayerSlot;
    const bool bKeepsCamera = !bOtherPlayers && m_ui32HeroFlags & k_SwitchKeepsCamera;
    if (bOtherPlayers)
    {
        SetLeader(&rTo, true);
        rTo.m_Flags.Set(HeroAction::LeadTaken);
    }
    else
    {
        rTo.m_Flags.Set(HeroAction::QuietSwitch, a_bQuiet);
        PassControl(rFrom, rTo);
    }
    if (!bKeepsCamera)
        FocusCameraOnHero(rFrom.GetPosition(), rTo.GetPosition(), GetHeroNode(rTo.m_ui8HeroIndex),
                          m_ui32HeroFlags & k_SwitchBlendsCamera, m_ui32HeroFlags & k_SwitchCutsCamera);
    if (!bOtherPlayers)
    {
        RebuildHeroLists();
        SendEventList(0);
        if (rFrom.GetOwner())
            SendMessage(*rFrom.GetOwner(), k_MsgCameraReleased);
        m_ui8SwitchFrom = rTo.m_ui8HeroIndex;
    }
    m_fLastSwitchTime = CKHkHeroBase::GetNow();
    CancelSwitch();
}

// Whoever has followed the one follows the other now, he himself included.
void CKGrpHeroBase::PassControl(CKHkHeroBase& a_rFrom, CKHkHeroBase& a_rTo)
{
    for (CKHkHeroBase* pHero : m_apHeroes)
        if (pHero && (pHero == &a_rTo || pHero->m_ui8ControlledIndex == a_rFrom.m_ui8HeroIndex))
        {
            pHero->m_ui8ControlledIndex = a_rTo.m_ui8HeroIndex;
            m_Formation.ReleasePoint(pHero->m_ui8HeroIndex);
        }
    a_rTo.m_ui8PlayerSlot = a_rFrom.m_ui8PlayerSlot;
    a_rFrom.ApplyControlRole(false, false);
    a_rTo.ApplyControlRole(false, true);
}

// --- The players' button

void CKGrpHeroBase::UpdateSwitching()
{
    u8 target = m_ui8SwitchTo;
    const bool bPressed = HearSwitchInput(target);
    if (IsHeroSwitchPending() || m_ui8SwitchFrom != target)
        SwitchControl(m_ui8SwitchFrom, target);
    OfferToPart(bPressed);
}

// Pressed again while a switch waits, it goes on to the next hero.
bool CKGrpHeroBase::HearSwitchInput(u8& a_rui8Target)
{
    if (IsInputLocked() || CKHkHeroBase::GetNow() - m_fLastSwitchTime < m_fSwitchRepeatDelay ||
        std::ranges::any_of(m_apAllHeroes, &CKHeroAccess::IsHeld))
        return false;
    bool bPressed = false;
    for (const CKHeroAccess* pHero : m_apAllHeroes)
    {
        if (!pHero->IsControlled() || !pHero->Self().m_Flags.Has(HeroSystem::SwitchPressed))
            continue;
        bPressed = true;
        if (pHero->GetHeroIndex() != m_ui8LeaderIndex)
            continue;
        const u8 last = IsHeroSwitchPending() ? m_ui8SwitchTo : m_ui8LeaderIndex;
        a_rui8Target = static_cast<u8>((last + 1u) % GetHeroSlotCount());
        m_ui8SwitchFrom = m_ui8LeaderIndex;
    }
    return bPressed;
}

void CKGrpHeroBase::HoldInView(u8 a_ui8Slot)
{
    m_ui32HeroFlags |= k_HeldInView;
    m_ui16HeldSlots |= u16(1u << a_ui8Slot);
}

bool CKGrpHeroBase::IsWallBetweenPlayers() const
{
    constexpr f32 k_fWidth = 0.1f, k_fHeight = 0.5f, k_fOverStones = 0.3f;
    const CKVector3 vRaise = k_vWorldUp * k_fOverStones;
    const CKVector3 vFrom = m_apControlledHeroes.front()->GetPosition() + vRaise;
    return std::ranges::any_of(m_apControlledHeroes,
                               [&](const CKHeroAccess* a_pHero)
                               {
                                   return Pages().m_pSrvCollision->SweepCircleAgainstEdges(
                                              k_fWidth, k_fHeight, vFrom, a_pHero->GetPosition() + vRaise) < 1.0f;
                               });
}

bool CKGrpHeroBase::IsLeftWaiting(const CKHeroAccess& a_rHero) const
{
    const auto comesAlong = [&](const CKHeroAccess* a_pHero)
    { return DotVector3(a_rHero.GetPosition() - a_pHero->GetPosition(), a_pHero->Self().m_vInputDirection) > 0.0f; };
    return m_ui8FarHero != k_ui8NoSlot && std::ranges::none_of(m_apControlledHeroes, [&](const CKHeroAccess* a_pHero)
                                                               { return a_pHero != &a_rHero && comesAlong(a_pHero); });
}

// A player is held back by the edge of the picture that both share: the button lets him go on alone, until both rest.
// The other one reads that somebody waits for him, unless he has something at hand. Whom only his friend can help reads
// it at once, and has the time to, though he lets go.
void CKGrpHeroBase::OfferToPart(bool a_bAccepted)
{
    constexpr f32 k_fPatience = 0.7f, k_fLeftWaiting = 0.2f, k_fTimeToRead = 1.5f;
    constexpr f32 k_fObstinacy = 2.5f, k_fHeadStart = 1.5f, k_fDetour = 3.0f, k_fRest = 10.0f;
    const auto isSteered = [](const CKHeroAccess* a_pHero) { return a_pHero->Self().m_ui8InputSpeedLevel != 0; };
    if (std::ranges::none_of(m_apControlledHeroes, isSteered))
        m_fHeldBackPressTime -= k_fRest * CKHkHeroBase::GetFrameTime(); // it seems longer ago
    m_fHeldBackTime = m_ui32HeroFlags & k_HeldInView ? m_fHeldBackTime + CKHkHeroBase::GetFrameTime() : 0.0f;
    const bool bLeftWaiting =
        std::ranges::any_of(m_apControlledHeroes, [this](const CKHeroAccess* a_pHero)
                            { return m_ui16HeldSlots >> a_pHero->GetHeroIndex() & 1 && IsLeftWaiting(*a_pHero); });
    if (m_fHeldBackTime > (bLeftWaiting ? k_fLeftWaiting : k_fPatience))
    {
        m_ui16WaitingSlots = m_ui16HeldSlots;
        m_ui8AheadHero = FindWhoRunsAhead();
        m_fLeftWaitingTime = bLeftWaiting ? CKHkHeroBase::GetNow() : k_fNoTime;
    }
    else if (m_ui8FarHero == k_ui8NoSlot || !Pages().m_pSrvCamera->m_pFocusNode ||
             CKHkHeroBase::GetNow() - m_fLeftWaitingTime > k_fTimeToRead)
        m_ui16WaitingSlots = 0;
    if (!m_ui16WaitingSlots)
        return;
    const bool bFar = DistanceXZ(m_apControlledHeroes.front()->GetPosition(),
                                 m_apControlledHeroes.back()->GetPosition()) > m_fAutoFocusDistance + k_fDetour;
    const auto seeksFriend = [&](CKHeroAccess* a_pHero)
    {
        CKHkHeroBase& rHero = a_pHero->Self();
        CKHeroAccess* pFriend =
            a_pHero == m_apControlledHeroes.front() ? m_apControlledHeroes.back() : m_apControlledHeroes.front();
        return m_ui16HeldSlots >> rHero.m_ui8HeroIndex & 1 && !isSteered(pFriend) &&
               rHero.IsOnWayTo(pFriend->Self(), rHero.m_vInputDirection);
    };
    if (a_bAccepted)
    {
        m_fHeldBackPressTime = CKHkHeroBase::GetNow();
        m_fLeftWaitingTime = k_fNoTime;
    }
    else if (m_fHeldBackTime > k_fObstinacy && bFar && std::ranges::any_of(m_apControlledHeroes, seeksFriend))
        m_fHeldBackPressTime = CKHkHeroBase::GetNow() + k_fHeadStart; // his way round it leads farther still
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    for (u32 player = 0; pGame && player < m_apControlledHeroes.size(); ++player)
        if (m_ui16HeldSlots >> m_apControlledHeroes[player]->GetHeroIndex() & 1 ||
            !pGame->GetHeroClaim(player).m_pObject)
            pGame->ClaimHeroForInteraction(*this, 0, player);
}

// --- Who may be chosen

bool CKGrpHeroBase::CanSelectHero(u32 a_ui32Slot) const
{
    const CKHeroAccess* pHero = GetHero(a_ui32Slot);
    return pHero && (pHero->IsControlled() || (pHero->Self().m_Options.m_bSelectable && !pHero->IsSuspended() &&
                                               !pHero->Self().m_Flags.Has(HeroMode::BeganSuspended)));
}

bool CKGrpHeroBase::CanSwitchToHero(u32 a_ui32Slot) const
{
    const CKHeroAccess* pHero = GetHero(a_ui32Slot);
    return pHero && (pHero->IsControlled() ||
                     (!IsHeroSwitchLocked() && !IsAnyHeroOnNoSwitchGround() && CanSelectHero(a_ui32Slot)));
}

u8 CKGrpHeroBase::FindNextHero(u8 a_ui8Start) const
{
    const u32 count = GetHeroSlotCount();
    for (u32 i = 1; i <= count; ++i)
    {
        const u32 slot = (a_ui8Start + i) % count;
        if (CanSelectHero(slot) && !GetHero(slot)->IsControlled())
            return static_cast<u8>(slot);
    }
    return k_ui8NoSlot;
}

u8 CKGrpHeroBase::FindNextSwitchableHero() const
{
    const u32 count = GetHeroSlotCount();
    const u32 first = m_apControlledHeroes.empty() ? 0 : m_apControlledHeroes.front()->GetHeroIndex();
    for (u32 i = 0; i < count; ++i)
    {
        const u32 slot = (first + i) % count;
        if (const CKHeroAccess* pHero = GetHero(slot); pHero && pHero->CanBecomeControlled())
            return static_cast<u8>(slot);
    }
    return k_ui8NoSlot;
}

bool CKGrpHeroBase::IsAnyHeroOnNoSwitchGround() const
{
    return std::ranges::any_of(m_apAllHeroes,
                               [](const CKHeroAccess* pHero)
                               {
                                   const CCollisionMeshBase* pGround = pHero->GetGroundObject();
                                   return pGround && pGround->m_ui16Flags & CCollisionMeshBase::k_NoShadow;
                               });
}
