#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHkHeroBase.h"

#include <algorithm>
#include <limits>

// What scripts tell the group, and ask of it.

i32 CKGrpHeroBase::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgSelectControlled:
    case k_MsgSelectOther:
    case k_MsgSwitch:
    case k_MsgSwitchBlend:
    case k_MsgSwitchKeepCamera:
        return SelectHero(a_ui16Message, a_rPayload);
    case k_MsgSetPlayer:
        return SetPlayerOfSelected(a_rPayload.GetValue().m_ui32);
    case k_MsgGetPrompt:
        if (auto* pRequest = a_rPayload.GetRecord<CKPromptRequest>())
        {
            pRequest->m_pPrompt = GetPrompt(pRequest->m_ui32Hero);
            return k_Handled;
        }
        return k_BadPayload;
    default:
        return SwitchOption(a_ui16Message, a_rPayload);
    }
}

i32 CKGrpHeroBase::SelectHero(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    const u32 slot = a_rPayload.GetValue().m_ui32;
    const CKHeroAccess* pHero = GetHero(slot);
    if (!pHero)
        return k_BadPayload;
    if (a_ui16Message == k_MsgSelectControlled || a_ui16Message == k_MsgSelectOther)
    {
        const bool bControlled = a_ui16Message == k_MsgSelectControlled;
        if (pHero->IsControlled() != bControlled)
            return k_BadPayload;
        (bControlled ? m_ui8SelectedControlled : m_ui8SelectedOther) = static_cast<u8>(slot);
        return k_Handled;
    }
    SwitchControl(
        m_ui8SelectedControlled, static_cast<u8>(slot),
        {.m_bKeepCamera = a_ui16Message == k_MsgSwitchKeepCamera, .m_bBlendCamera = a_ui16Message == k_MsgSwitchBlend});
    m_ui8SelectedControlled = static_cast<u8>(slot);
    return k_Handled;
}

// --- What he could do

CKBaseObject* CKGrpHeroBase::GetPrompt(u32 a_ui32Player) const
{
    const auto prompt = a_ui32Player < m_apControlledHeroes.size()
                            ? m_Pair.FindPrompt(*m_apControlledHeroes[a_ui32Player])
                            : std::nullopt;
    return prompt ? GetPromptText(m_pPromptObject, *prompt) : nullptr;
}

CKBaseObject* CKGrpHeroBase::GetPromptText(CKBaseObject* a_pTexts, std::size_t a_Index)
{
    const auto* pTexts = CastTo<CKLocTextAccessor>(a_pTexts);
    if (!pTexts)
        return a_pTexts;
    return a_Index < pTexts->m_apTexts.size() ? pTexts->m_apTexts[a_Index] : nullptr;
}

i32 CKGrpHeroBase::SetPlayerOfSelected(u32 a_ui32Player)
{
    CKHeroAccess* pHero = GetHero(m_ui8SelectedControlled);
    if (!pHero || a_ui32Player >= k_MostControlled)
        return k_BadPayload;
    pHero->Self().m_ui8PlayerSlot = static_cast<u8>(a_ui32Player);
    return k_Handled;
}

i32 CKGrpHeroBase::SwitchOption(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    const bool bLocked = a_ui16Message == k_MsgLockSwitch && a_rPayload.GetValue().m_ui32 != 0;
    switch (a_ui16Message)
    {
    case k_MsgLockSwitch:
        if (bLocked)
            CancelSwitch();
        SetFlag(k_SwitchLockedByScript, bLocked);
        return k_Handled;
    case k_MsgLockInput:
    case k_MsgUnlockInput:
        SetInputLocked(*this, a_ui16Message == k_MsgLockInput);
        return k_Handled;
    case k_MsgFollowersHold:
    case k_MsgFollowersFollow:
        SetFlag(k_FollowersHold, a_ui16Message == k_MsgFollowersHold);
        return k_Handled;
    case k_MsgAutoFocusOff:
    case k_MsgAutoFocusOn:
        SetFlag(k_AutoFocusOffByScript, a_ui16Message == k_MsgAutoFocusOff);
        return k_Handled;
    case k_MsgSwitchesCut:
    case k_MsgSwitchesBlend:
        SetFlag(k_AllSwitchesCut, a_ui16Message == k_MsgSwitchesCut);
        return k_Handled;
    default:
        return k_NotHandled;
    }
}

// --- Questions about the main hero, who is the first player's

i32 CKGrpHeroBase::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    switch (a_rDescriptor.m_ui32Number)
    {
    case k_MainHero:
        a_rDescriptor.SetIntCallback<&CKGrpHeroBase::GetMainHeroIndex>();
        return 0;
    case k_MainHerosHealth:
        a_rDescriptor.SetIntCallback<&CKGrpHeroBase::GetMainHeroHealth>();
        return 0;
    case k_NearestHeroDistance:
        a_rDescriptor.SetFloatCallback<&CKGrpHeroBase::GetDistanceToNearestHero>();
        return 0;
    case k_ControlledCount:
        a_rDescriptor.SetIntCallback<&CKGrpHeroBase::GetControlledHeroCount>();
        return 0;
    default:
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    }
}

i32 CKGrpHeroBase::GetMainHeroIndex() const
{
    return m_apControlledHeroes.empty() ? -1 : m_apControlledHeroes.front()->GetHeroIndex();
}

i32 CKGrpHeroBase::GetMainHeroHealth() const
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    return pGame && !m_apControlledHeroes.empty() ? pGame->GetHealth(m_apControlledHeroes.front()->GetHeroIndex()) : -1;
}

f32 CKGrpHeroBase::GetDistanceToNearestHero() const
{
    f32 nearest = std::numeric_limits<f32>::max();
    if (m_apControlledHeroes.empty())
        return nearest;
    const CKHeroAccess* pMain = m_apControlledHeroes.front();
    for (const CKHeroAccess* pHero : m_apAllHeroes)
        if (pHero != pMain)
            nearest = std::min(nearest, DistanceVector3(pMain->GetPosition(), pHero->GetPosition()));
    return nearest;
}
