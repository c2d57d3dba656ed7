#include "camera/CKSrvCamera.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHkHeroBase.h"
#include "world/CCollisionMeshBase.h"

#include <algorithm>

// How control passes from hero to hero.

void CKGrpHeroBase::SwitchControl(u8 a_ui8From, u8 a_ui8To, const CKHeroSwitch& a_rSwitch)
{
    const CKHeroAccess* pFrom = GetHero(a_ui8From);
    const u8 from = pFrom ? pFrom->Self().m_ui8ControlledIndex : k_ui8NoSlot; // he may have handed it over himself
    if (!GetHero(from) || !GetHero(a_ui8To))
        return;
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

    m_fHeldBackTime = m_ui32HeroFlags & k_HeldInView ? m_fHeldBackTime + CKHkHeroBase::GetFrameTime() : 0.0f;
    if (m_Pair.Update(*this, bPressed))
        m_fHeldBackPressTime = CKHkHeroBase::GetNow();
    Pages().m_pSrvCamera->SetFocusNode(m_pForcedFocusNode ? m_pForcedFocusNode : FindSecondFocus());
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
