#include "camera/CKSrvCamera.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/push/CKPushGone.h"
#include "render/CAnimBlendDriver.h"
#include "render/CAnimationDictionary.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>
#include <cmath>

// Who pushes the block.

namespace
{
constexpr f32 k_fSameHeight = 1.0f;

// Over bumps, but not over a fence.
bool IsWayFree(const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    constexpr f32 k_fRadius = 0.2f, k_fChest = 0.9f;
    const CKVector3 vFrom = a_vFrom + k_vWorldUp * k_fChest, vTo = {a_vTo.x, vFrom.y, a_vTo.z};
    MoveStepResult result;
    return Pages().m_pSrvCollision->MoveSegmentWithSlide(result, k_fRadius, vFrom, vTo) == MoveStepResult::k_Free;
}
} // namespace

bool CKHkPushObstacle::HasHeroOf(u32 a_ui32Slot) const
{
    return std::ranges::any_of(m_aTeam, [=](const Pusher& r) { return r.m_pHero->GetHeroIndex() == a_ui32Slot; });
}

bool CKHkPushObstacle::IsInTeam(const CKHeroAccess& a_rHero) const
{
    return std::ranges::any_of(m_aTeam, [&](const Pusher& r) { return r.m_pHero == &a_rHero; });
}

// --- Its places

u32 CKHkPushObstacle::CountSpots(u8 a_ui8Side) const
{
    return a_ui8Side < m_aapSpots.size() ? u32(std::ranges::count_if(m_aapSpots[a_ui8Side], std::identity())) : 0;
}

// On the ground.
CKMatrix CKHkPushObstacle::GetSpot(u8 a_ui8Side, u32 a_ui32Spot) const
{
    CKMatrix place;
    if (const CSGHotSpot* pSpot = m_aapSpots[a_ui8Side][a_ui32Spot])
        pSpot->GetWorldMatrix(place);
    CKVector3 vGround = place.position;
    if (FindGround(vGround) && std::abs(vGround.y - place.position.y) < k_fSameHeight)
        SetMatrixPosition(place, vGround);
    return place;
}

CKVector3 CKHkPushObstacle::GetWay() const
{
    const auto* pSpots = m_ui8Side < m_aapSpots.size() ? &m_aapSpots[m_ui8Side] : nullptr;
    CKMatrix place;
    if (pSpots)
        for (const CSGHotSpot* pSpot : *pSpots)
            if (pSpot && pSpot->GetWorldMatrix(place))
                break;
    const CKVector3& v = place.at;
    return std::abs(v.x) > std::abs(v.z) ? CKVector3{std::copysign(1.0f, v.x), 0, 0}
                                         : CKVector3{0, 0, std::copysign(1.0f, v.z)};
}

u8 CKHkPushObstacle::FindSide(const CKHeroAccess& a_rHero) const
{
    const Gone gone(*this);
    u8 best = k_ui8NoSide;
    f32 nearest = m_fGrabReach;
    for (u8 side = 0; side < m_aapSpots.size(); ++side)
        for (const CSGHotSpot* pSpot : m_aapSpots[side])
        {
            CKVector3 vSpot;
            if (!pSpot || !(m_ui8Sides >> side & 1) || !pSpot->GetWorldPosition(vSpot) ||
                std::abs(vSpot.y - a_rHero.GetPosition().y) >= k_fSameHeight)
                continue;
            if (const f32 distance = DistanceXZ(vSpot, a_rHero.GetPosition());
                distance < nearest && IsWayFree(a_rHero.GetPosition(), vSpot))
            {
                nearest = distance;
                best = side;
            }
        }
    return best;
}

// --- The offer

void CKHkPushObstacle::OfferToHeroes()
{
    constexpr f32 k_fEyes = 2.0f;
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    if (!pGame || !pTeam)
        return;
    const auto apHeroes = pTeam->GetControlledHeroes();
    bool bOffered = false;
    for (u32 player = 0; player < apHeroes.size(); ++player)
    {
        const CKHeroAccess& rHero = *apHeroes[player];
        const f32 reach = std::max({f32(m_ui8SizeX), f32(m_ui8SizeZ), m_fGrabReach});
        if (IsInTeam(rHero) || rHero.IsInAir() ||
            DistanceXZ(rHero.GetPosition(), m_pStandingNode->GetWorldPosition()) > reach)
            continue;
        const u8 side = FindSide(rHero);
        if (side == k_ui8NoSide ||
            (m_fSightRange > 0.0f &&
             Pages().m_pSrvCamera->IsPointOccluded(rHero.GetPosition() + k_vWorldUp * k_fEyes)) ||
            !pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachUnlessBusy, player))
            continue;
        bOffered = true;
        if (!m_pIcon && m_pIconData && Pages().m_pSrvFx)
            m_pIcon = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(m_pIconData, this);
        if (!m_pIcon)
            continue;
        CKMatrix place;
        SetMatrixPosition(place, MixVector3(GetSpot(side, 0).position,
                                            GetSpot(side, u32(m_aapSpots[side].size()) - 1).position, 0.5f) +
                                     k_vWorldUp * k_fEyes);
        m_pIcon->m_ui32Player = player;
        m_pIcon->PlaceAtMatrix(place);
    }
    if (!bOffered)
        HideIcon();
}

void CKHkPushObstacle::HideIcon()
{
    if (CKInputIconNodeFx* pIcon = std::exchange(m_pIcon, nullptr))
        pIcon->ReleaseAndStop(this);
}

// --- They come

void CKHkPushObstacle::Grab(CKHeroAccess& a_rHero)
{
    if (IsDormant() || m_bHidden || !a_rHero.IsControlled() || IsInTeam(a_rHero) ||
        (GetState() != k_Waits && GetState() != k_Strains))
        return;
    const u8 side = FindSide(a_rHero);
    if (side == k_ui8NoSide)
        return;
    if (!m_aTeam.empty() && side != m_ui8Side)
    {
        m_pPending = &a_rHero;
        return;
    }
    m_ui8Side = side;
    if (!Take(a_rHero) && m_aTeam.size() == CountSpots(side))
    {
        // Another player takes a friend's place.
        const auto pFriend = std::ranges::find_if(m_aTeam, [](const Pusher& r) { return !r.m_pHero->IsControlled(); });
        if (pFriend != m_aTeam.end())
        {
            DropPusher(std::size_t(pFriend - m_aTeam.begin()));
            Take(a_rHero);
        }
    }
    if (m_aTeam.empty())
    {
        m_ui8Side = k_ui8NoSide;
        return;
    }
    CallFriends();
    if (m_aTeam.size() < CountSpots(m_ui8Side))
        AskForFriend();
}

// To the nearest place of the side that is free.
bool CKHkPushObstacle::Take(CKHeroAccess& a_rHero)
{
    const std::vector<CSGHotSpot*>& rapSpots = m_aapSpots[m_ui8Side];
    const CKSrvPathFinding& rGraph = *Pages().m_pSrvPathFinding;
    u32 best = u32(rapSpots.size());
    f32 nearest = m_fGrabReach;
    for (u32 i = 0; i < rapSpots.size(); ++i)
    {
        if (!rapSpots[i] || std::ranges::any_of(m_aTeam, [=](const Pusher& r) { return r.m_ui8Spot == i; }))
            continue;
        const CKVector3 vSpot = GetSpot(m_ui8Side, i).position;
        const f32 distance = DistanceXZ(vSpot, a_rHero.GetPosition());
        CKPFPosition place = {vSpot + k_vWorldUp * 0.1f};
        if (distance < nearest && rGraph.LocateNode(place) && rGraph.IsWalkable(place, a_rHero.GetPathAgent()))
        {
            nearest = distance;
            best = i;
        }
    }
    if (best == rapSpots.size() || !a_rHero.m_pNode || !a_rHero.AttachToOwner(*this, CKHeroAccess::k_AttachUnlessBusy))
        return false;
    m_aTeam.push_back({.m_pHero = &a_rHero, .m_ui8Spot = u8(best)});
    m_bReady = false;
    if (!(m_ui8Options & (k_SwitchesFreely | k_KeepsTeam)))
        CKGrpHeroBase::Get()->SetHeroSwitchLocked(*this, true);
    a_rHero.SetMovementOwnerDriven(true);
    a_rHero.SetContactStepDisabled(true);
    const CKMatrix spot = GetSpot(m_ui8Side, best);
    a_rHero.StartOwnerPathMove(spot.position, spot.at, m_fTakePositionTime, true);
    return true;
}

// Whoever isn't driven by a player, as soon as he is near enough.
void CKHkPushObstacle::CallFriends()
{
    for (CKHeroAccess* pFriend : CKGrpHeroBase::Get()->GetOtherHeroes())
        if (m_aTeam.size() < CountSpots(m_ui8Side) && !IsInTeam(*pFriend) && pFriend->IsFollowerFree() &&
            pFriend->CanAttachTo(*this, CKHeroAccess::k_AttachUnlessBusy))
            Take(*pFriend);
}

void CKHkPushObstacle::AskForFriend()
{
    constexpr u32 k_ui32Lines = 3;
    if (!m_pSekensLauncher)
        return;
    for (u32 line = 0; line < k_ui32Lines; ++line)
        if (!m_pSekensLauncher->IsSekensIdle(line))
            return;
    for (u32 slot = 0; slot < k_ui32Lines; ++slot)
        if (!HasHeroOf(slot))
        {
            m_pSekensLauncher->PlaySekens(slot);
            return;
        }
}

void CKHkPushObstacle::TakePlaces(f32 a_fSeconds)
{
    constexpr f32 k_fJoins = 0.4f, k_fBeside = 1.3f;
    m_fJoinDelay = std::max(m_fJoinDelay - a_fSeconds, 0.0f);
    if (m_pPending && m_pPending->GetHitHeldTime() > 0.0f && m_pPending->IsControlled() && !m_pPending->GetOwner())
    {
        CKHeroAccess& rHero = *std::exchange(m_pPending, nullptr);
        ReleaseTeam();
        return Grab(rHero);
    }
    m_pPending = nullptr;
    if (m_aTeam.empty())
        return;
    for (std::size_t i = m_aTeam.size(); i-- > 0;)
    {
        Pusher& rPusher = m_aTeam[i];
        CKHeroAccess& rHero = *rPusher.m_pHero;
        if (rHero.GetOwner() != this)
        {
            DropPusher(i);
            continue;
        }
        if (rHero.IsControlled() && rHero.GetHitHeldTime() == 0.0f && m_fJoinDelay == 0.0f && !m_bHalted &&
            !(m_ui8Options & k_KeepsTeam && GetState() == k_Moves) && !CKGrpHeroBase::Get()->IsHeroSwitchPending())
        {
            const auto pHolds =
                std::ranges::find_if(m_aTeam, [](const Pusher& r)
                                     { return r.m_pHero->IsControlled() && r.m_pHero->GetHitHeldTime() > 0.0f; });
            CKHeroAccess* pStays = pHolds != m_aTeam.end() ? pHolds->m_pHero : nullptr;
            ReleaseTeam();
            m_pPending = pStays; // the other player needn't press again
            return;
        }
        if (!rPusher.m_bWalks || !rHero.UpdateOwnerPathMove())
            continue;
        if (DistanceXZ(rHero.GetPosition(), GetSpot(m_ui8Side, rPusher.m_ui8Spot).position) > k_fBeside)
        {
            DropPusher(i); // something was in his way
            continue;
        }
        rPusher.m_bWalks = false;
        rPusher.m_Reach.Start(rHero);
        PlayHeroClip(rPusher, k_BraceClip);
        m_fJoinDelay = k_fJoins;
    }
    if (std::ranges::none_of(m_aTeam, [](const Pusher& r) { return r.m_pHero->IsControlled(); }))
        return ReleaseTeam();
    CallFriends();
    if (!IsTeamComplete())
        return;
    if (m_pPushVolume && m_aTeam.size() == 2)
    {
        const CKVector3 vMiddle = GetPlace(m_i8CellX, m_i8CellZ), vWay = GetWay();
        m_pPushVolume->SetPosition(vMiddle - vWay * std::abs(DotVector3(GetHalfSize(), vWay)) +
                                   k_vWorldUp * (0.5f * m_fPushVolumeHeight));
    }
    if (std::exchange(m_bReady, true))
        return;
    HoldCells();
    for (const Pusher& rPusher : m_aTeam)
        rPusher.m_pHero->SetContactStepDisabled(false);
    m_aEvents[k_ReadyEvent].Send(this);
    if (m_aTeam.size() == 2)
        Pages().m_pSrvCollision->EnableVolume(m_pPushVolume);
}

void CKHkPushObstacle::MoveTeam(f32 a_fSeconds, f32 a_fClipSeconds)
{
    for (Pusher& rPusher : m_aTeam)
        if (!rPusher.m_bWalks)
        {
            rPusher.m_pHero->AdvanceOwnerAnimationTime(a_fClipSeconds);
            rPusher.m_bReady =
                rPusher.m_Reach.Advance(*rPusher.m_pHero, GetSpot(m_ui8Side, rPusher.m_ui8Spot), a_fSeconds) ||
                rPusher.m_bReady;
        }
}

void CKHkPushObstacle::PlayHeroClip(const Pusher& a_rPusher, HeroClip a_eClip) const
{
    constexpr f32 k_fFade = 0.3f;
    const u8 slot = a_rPusher.m_pHero->GetHeroIndex();
    const CAnimationDictionary* pClips = slot < m_apHeroClips.size() ? m_apHeroClips[slot] : nullptr;
    if (pClips)
        a_rPusher.m_pHero->PlayOwnerAnimation(pClips->GetEntry(a_eClip), CAnimBlendDriver::k_FromFrozenPose, k_fFade);
}

void CKHkPushObstacle::PlayTeamClip(HeroClip a_eClip) const
{
    for (const Pusher& rPusher : m_aTeam)
        if (!rPusher.m_bWalks)
            PlayHeroClip(rPusher, a_eClip);
}

bool CKHkPushObstacle::IsTeamComplete() const
{
    return !m_aTeam.empty() && m_aTeam.size() == CountSpots(m_ui8Side) &&
           std::ranges::all_of(m_aTeam, &Pusher::m_bReady);
}

// --- What they want

CKHkPushObstacle::Effort CKHkPushObstacle::Judge() const
{
    if (m_aTeam.empty() || m_ui8Side >= m_aapSpots.size())
        return Effort::None;
    const CKVector3 vWay = GetWay();
    const u32 pushing = u32(std::ranges::count_if(m_aTeam,
                                                  [&](const Pusher& r)
                                                  {
                                                      return r.m_pHero->IsControlled() && !r.m_bWalks &&
                                                             r.m_pHero->GetInputStickAmount() > m_ui8StickThreshold &&
                                                             DotVector3(r.m_pHero->GetInputDirection(), vWay) > 0.0f;
                                                  }));
    const bool bComplete = IsTeamComplete();
    if (m_pFallenNode && IsAtEdge()) // there one is enough
    {
        const bool bGoesByItself = m_bHalted || (m_ui8Options & k_KeepsTeam && bComplete);
        return pushing == 0 && !bGoesByItself ? Effort::None : bComplete ? Effort::Topple : Effort::Strain;
    }
    const u32 needed = std::min(CountSpots(m_ui8Side), CKGrpHeroBase::Get()->GetControlledHeroCount());
    if (m_bHalted || pushing == 0 || pushing < needed)
        return Effort::None;
    return m_ui8Sides >> m_ui8Side & 1 && bComplete && CanStep() ? Effort::Push : Effort::Strain;
}

// --- They go

void CKHkPushObstacle::DropPusher(std::size_t a_Pusher)
{
    CKHeroAccess& rHero = *m_aTeam[a_Pusher].m_pHero;
    m_aTeam.erase(m_aTeam.begin() + std::ptrdiff_t(a_Pusher));
    if (std::exchange(m_bReady, false))
        HoldCells();
    if (rHero.GetOwner() == this)
        rHero.DetachFromOwner();
    if (rHero.IsControlled())
        m_aEvents[k_LetGoEvent].Send(this);
}

void CKHkPushObstacle::ReleaseTeam()
{
    m_bHalted = false;
    m_pPending = nullptr;
    m_fJoinDelay = 0.0f;
    if (CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get())
        pHeroes->SetHeroSwitchLocked(*this, false);
    if (m_pPushVolume && Pages().m_pSrvCollision)
        Pages().m_pSrvCollision->DisableVolume(m_pPushVolume);
    if (m_ui8Side == k_ui8NoSide)
        return;
    while (!m_aTeam.empty())
        DropPusher(m_aTeam.size() - 1);
    m_ui8Side = k_ui8NoSide;
    m_aEvents[k_LeftEvent].Send(this);
    if (GetState() == k_Strains)
        m_StateSwitch.SwitchTo(k_Waits);
}
