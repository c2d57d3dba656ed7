#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroOrders.h"
#include "hero/CKHkHeroBase.h"
#include "world/CKMarkerBeacon.h"

// Commands of scripts and mechanisms.

i32 CKHkHeroBase::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (!HasPlaceInGroup())
        return k_NotHandled;
    switch (a_ui16Message)
    {
    case k_MsgAttachRequest:
        return HearAttachRequest(a_rPayload);
    case k_MsgTakeControl:
    case k_MsgTakeControlBlend:
    case k_MsgTakeControlKeepCamera:
    case k_MsgTakeLead:
    case k_MsgTakeLeadBlend:
    case k_MsgTakeLeadKeepCamera:
    case k_MsgTakeLeadAtOnce:
    case k_MsgTakeLeadCut:
        return TakeControl(a_ui16Message, a_rPayload);
    case k_MsgPassControl:
        if (const u8 next = m_pHeroGroup->FindNextHero(m_ui8HeroIndex);
            IsControlled() && next != CKGrpHeroBase::k_ui8NoSlot)
            m_pHeroGroup->SwitchControl(m_ui8HeroIndex, next);
        return k_Handled;
    case k_MsgPlace:
    case k_MsgPlaceControlled:
    case k_MsgPlaceFollower:
    case k_MsgMoveTo:
    case k_MsgMoveToPoint:
    case k_MsgOrderToPlace:
    case k_MsgOrderToHero:
        return GoToPlace(a_ui16Message, a_rPayload);
    case k_MsgKeepToPath:
    case k_MsgSuspend:
    case k_MsgResume:
    case k_MsgPauseGrip:
    case k_MsgResumeGrip:
        return SwitchOption(a_ui16Message);
    default:
        return CommandFollower(a_ui16Message);
    }
}

// Somebody wants to hold him. The first one who may is served in this frame.
i32 CKHkHeroBase::HearAttachRequest(const CKMessagePayload& a_rPayload)
{
    const auto* pRequest = a_rPayload.GetRecord<CKHeroAttachRequest>();
    if (!pRequest || !pRequest->m_pOwner)
        return k_BadPayload;
    if (m_Flags.Has(HeroMode::AttachRequested) || m_pAttachRequester ||
        !CanAttachTo(*pRequest->m_pOwner, pRequest->m_ui8Mode))
        return k_Handled;
    m_pAttachRequester = pRequest->m_pOwner;
    m_ui8AttachRequestMode = pRequest->m_ui8Mode;
    m_Flags.Set(HeroMode::AttachRequested);
    return k_Handled;
}

i32 CKHkHeroBase::TakeControl(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    const bool bFromSlot = a_ui16Message <= k_MsgTakeControlKeepCamera;
    const u32 from = bFromSlot ? a_rPayload.GetValue().m_ui32 : m_pHeroGroup->m_ui8LeaderIndex;
    if (!m_pHeroGroup->GetHero(from))
        return bFromSlot ? k_BadPayload : k_Handled;
    const CKHeroSwitch how = {
        .m_bKeepCamera = a_ui16Message == k_MsgTakeControlKeepCamera || a_ui16Message == k_MsgTakeLeadKeepCamera,
        .m_bBlendCamera = a_ui16Message == k_MsgTakeControlBlend || a_ui16Message == k_MsgTakeLeadBlend,
        .m_bCutCamera = a_ui16Message == k_MsgTakeLeadCut,
        .m_bAtOnce = a_ui16Message == k_MsgTakeLeadAtOnce};
    m_pHeroGroup->SwitchControl(static_cast<u8>(from), m_ui8HeroIndex, how);
    return k_Handled;
}

i32 CKHkHeroBase::GoToPlace(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    CKHeroPlace place;
    if (const auto* pPlace = a_rPayload.GetRecord<CKHeroPlace>())
        place = *pPlace;
    else if (const auto* pBeacon = a_rPayload.GetObject<CKMarkerBeacon>())
        place = {pBeacon->m_vPosition, pBeacon->GetMatrix().at};
    else
        return k_BadPayload;
    place.m_vDirection = FlattenXZ(place.m_vDirection);
    if (NormalizeVector3(place.m_vDirection) == 0.0f)
        place.m_vDirection = m_vDirection;

    const bool bPlaced =
        a_ui16Message == k_MsgPlace || a_ui16Message == k_MsgPlaceControlled || a_ui16Message == k_MsgPlaceFollower;
    if (a_ui16Message != k_MsgPlace && IsControlled() != (a_ui16Message == k_MsgPlaceControlled))
        return k_Handled; // means the others
    if (bPlaced)
    {
        PlaceAt(place.m_vPosition, place.m_vDirection);
        return k_Handled;
    }
    m_vOrderPosition = place.m_vPosition;
    m_vOrderDirection = place.m_vDirection;
    m_Flags.Clear(HeroBehaviour::ToldToHold);
    if (a_ui16Message == k_MsgOrderToPlace)
        m_Flags.Set(HeroSystem::OrderedToPlace);
    else
        m_Flags.Set(a_ui16Message == k_MsgOrderToHero ? HeroBehaviour::OrderedToHero : HeroBehaviour::OrderedMove);
    return k_Handled;
}

i32 CKHkHeroBase::SwitchOption(u16 a_ui16Message)
{
    if (a_ui16Message == k_MsgKeepToPath)
        m_Flags.Clear(HeroAction::LeavesPath);
    else if (a_ui16Message == k_MsgSuspend || a_ui16Message == k_MsgResume)
        SetSuspended(*m_pHeroGroup, a_ui16Message == k_MsgSuspend);
    else
        m_Flags.Set(HeroAction::GripPaused, a_ui16Message == k_MsgPauseGrip);
    return k_Handled;
}

i32 CKHkHeroBase::CommandFollower(u16 a_ui16Message)
{
    switch (a_ui16Message)
    {
    case k_MsgFreeFromPath:
        m_Flags.Set(HeroAction::LeavesPath, !IsControlled() || m_Flags.Has(HeroAction::LeavesPath));
        return k_Handled;
    case k_MsgFollowAgain:
    case k_MsgHoldPosition:
        SetFollowerHold(a_ui16Message == k_MsgHoldPosition);
        return k_Handled;
    case k_MsgBringBack:
        m_Flags.Set(HeroBehaviour::Lost, !IsControlled() || m_Flags.Has(HeroBehaviour::Lost));
        return k_Handled;
    default:
        return k_NotHandled;
    }
}
