#include "hero/CKHeroPair.h"

#include "camera/CKSrvCamera.h"
#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHkHeroBase.h"
#include "world/CKSrvCollision.h"

#include <algorithm>
#include <utility>

static constexpr f32 k_fSlack = 0.3f;       // whoever is held stays held while he shifts his feet
static constexpr f32 k_fLeastShare = 0.35f; // of his way: he stands
static constexpr f32 k_fLately = 60.0f;     // seconds for which whoever has read why he is held knows it

static bool IsSteered(const CKHeroAccess* a_pHero)
{
    return a_pHero->Self().m_ui8InputSpeedLevel != 0;
}

static const CKHkHeroBase& GetFriend(const CKHkHeroBase& a_rHero)
{
    const auto apPlayers = a_rHero.m_pHeroGroup->GetControlledHeroes();
    return (apPlayers.front() == &a_rHero ? apPlayers.back() : apPlayers.front())->Self();
}

static f32 GetDistance(const CKGrpHeroBase& a_rGroup)
{
    const auto apPlayers = a_rGroup.GetControlledHeroes();
    return DistanceXZ(apPlayers.front()->GetPosition(), apPlayers.back()->GetPosition());
}

// Round a wall, the way to a friend may begin by leading away from him. Nobody leads a player's hero meanwhile.
static bool IsOnWayTo(CKHkHeroBase& a_rHero, const CKHkHeroBase& a_rFriend, const CKVector3& a_vAhead)
{
    CKPathFindingCpnt& rWay = a_rHero.m_PathFinding;
    return !a_rHero.m_Flags.Has(HeroMode::OwnerPathMove) && rWay.SetDestination(a_rFriend.m_vPosition) &&
           rWay.Update(a_rHero.m_vPosition) & CKPathFindingCpnt::k_HasWaypoint &&
           DotVector3(FlattenXZ(rWay.m_Waypoint.m_vPoint - a_rHero.m_vPosition), a_vAhead) > 0.0f;
}

static bool IsWallBetween(const CKHkHeroBase& a_rHero, const CKHkHeroBase& a_rFriend)
{
    constexpr f32 k_fWidth = 0.1f, k_fHeight = 0.5f, k_fOverStones = 0.3f;
    const CKVector3 vRaise = k_vWorldUp * k_fOverStones;
    return Pages().m_pSrvCollision->SweepCircleAgainstEdges(k_fWidth, k_fHeight, a_rFriend.m_vPosition + vRaise,
                                                            a_rHero.m_vPosition + vRaise) < 1.0f;
}

bool CKHeroPair::IsHeldBack(const CKHeroAccess& a_rHero) const
{
    return m_ui16HeldBack >> a_rHero.GetHeroIndex() & 1;
}

bool CKHeroPair::ArePlayersParted() const
{
    return CKHkHeroBase::GetNow() < m_fPartedUntil;
}

// --- A hero's move

void CKHeroPair::LimitMove(CKHkHeroBase& a_rHero)
{
    const CKGrpHeroBase& rGroup = *a_rHero.m_pHeroGroup;
    if (!(Pages().m_pSrvCamera->m_ui32Flags & CKSrvCamera::k_FramesTwo) || !a_rHero.IsControlled() ||
        a_rHero.m_eControl == HeroControl::Rejoin)
        return;
    KeepInPicture(a_rHero);
    if (rGroup.GetControlledHeroes().size() > 1 && rGroup.m_fPlayersReach > 0.0f)
        KeepNear(a_rHero, GetFriend(a_rHero));
}

void CKHeroPair::Hold(const CKHkHeroBase& a_rHero)
{
    a_rHero.m_pHeroGroup->m_ui32HeroFlags |= CKGrpHeroBase::k_HeldInView;
    m_ui16Held |= u16(1u << a_rHero.m_ui8HeroIndex);
}

// Nobody walks out of the picture, and nobody drags it away from the other one.
void CKHeroPair::KeepInPicture(CKHkHeroBase& a_rHero)
{
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    // A fixed camera goes its own way, and steps back for both. One that has a wall behind it can't: they run past it.
    // Whoever strikes at something steps up to it.
    CKVector3& rvMove = a_rHero.m_vSelfDisplacement;
    if (rvMove == CKVector3() || a_rHero.m_pActionTarget || rCamera.IsSectorCamera(rCamera.m_pCurrentCamera) ||
        rCamera.m_pCurrentCamera->IsPressed())
        return;
    const auto findPlanes = [&](const CKVector3& a_vPosition)
    {
        const f32 height = a_rHero.m_Tuning.m_fStandingHeight;
        return rCamera.GetFrustumPlaneMask({a_vPosition + k_vWorldUp * (height * 0.5f), height * 0.5f});
    };
    const u32 ownPlanes = findPlanes(a_rHero.m_vPosition + rvMove + a_rHero.m_vExternalDisplacement);
    for (const CKHeroAccess* pHero : a_rHero.m_pHeroGroup->GetControlledHeroes())
    {
        const bool bOwn = pHero == &a_rHero;
        if (!bOwn && DotVector3(pHero->GetPosition() - a_rHero.m_vPosition, rvMove) > 0.0f) // he comes back
            continue;
        const u32 planes = bOwn ? ownPlanes : findPlanes(pHero->GetPosition());
        for (u32 i = 0; i < CKSrvCamera::k_PlaneCount; ++i)
        {
            if (!(planes >> i & 1))
                continue;
            const CKVector3 vOutwards = rCamera.GetFrustumPlaneDirection(i);
            const f32 way = DotVector3(vOutwards, rvMove);
            const bool bDrags =
                way < 0.0f && !(ownPlanes >> i & 1) && i != CKSrvCamera::k_NearPlane && i != CKSrvCamera::k_FarPlane;
            if (bOwn ? way < 0.0f : !bDrags)
                continue;
            rvMove -= vOutwards * way;
            Hold(a_rHero);
        }
    }
}

// Farther apart, both would be too small. Whoever has come that far is held; the other one may still step back, to get
// around what has kept him.
void CKHeroPair::KeepNear(CKHkHeroBase& a_rHero, const CKHkHeroBase& a_rFriend)
{
    constexpr f32 k_fWayAround = 1.5f, k_fDetour = 4.0f;
    const u8 slot = a_rHero.m_ui8HeroIndex;
    const f32 reach = a_rHero.m_pHeroGroup->m_fPlayersReach;
    CKVector3 vAway = FlattenXZ(a_rHero.m_vPosition - a_rFriend.m_vPosition);
    const f32 distance = NormalizeVector3(vAway);
    if (LooksRound(a_rHero, a_rFriend))
        return FaceFriend(a_rHero, -vAway);
    if (m_ui8Looking == slot)
        m_ui8Looking = k_ui8Nobody;

    const f32 farthest = reach - (m_ui8Far == slot ? k_fSlack : 0.0f);
    if (distance < farthest - k_fWayAround)
        m_ui8Far = k_ui8Nobody;
    CKVector3& rvMove = a_rHero.m_vSelfDisplacement;
    const f32 way = DotVector3(vAway, rvMove);
    const bool bLeft = m_ui8Far == a_rFriend.m_ui8HeroIndex;
    if (way <= 0.0f || distance + way < farthest + (bLeft ? k_fWayAround : 0.0f) ||
        (distance + way < farthest + k_fDetour && MayGoFarther(a_rHero, a_rFriend, rvMove)))
        return;
    if (!bLeft)
        m_ui8Far = slot;
    const f32 wanted = LengthVector3(rvMove);
    rvMove -= vAway * way;
    if (!a_rHero.m_Flags.Has(HeroState::InAir)) // or he would run on the spot
    {
        const f32 share = LengthVector3(rvMove) / wanted;
        a_rHero.m_fSpeed *= share < k_fLeastShare ? 0.0f : share;
    }
    Hold(a_rHero);
}

// He strikes at something, or is about to. Or he looks for a way of his own, as whoever has been left behind may.
bool CKHeroPair::MayGoFarther(CKHkHeroBase& a_rHero, const CKHkHeroBase& a_rFriend, const CKVector3& a_vWay) const
{
    return a_rHero.m_pActionTarget || a_rHero.HasGoalAhead() ||
           (m_ui8Far == a_rFriend.m_ui8HeroIndex && IsWallBetween(a_rHero, a_rFriend)) ||
           IsOnWayTo(a_rHero, a_rFriend, a_vWay);
}

// Too far from the other player, who doesn't come along.
bool CKHeroPair::IsLeftWaiting(const CKHkHeroBase& a_rHero, const CKHkHeroBase& a_rFriend) const
{
    return m_ui8Far != k_ui8Nobody &&
           DotVector3(a_rHero.m_vPosition - a_rFriend.m_vPosition, a_rFriend.m_vInputDirection) <= 0.0f;
}

// Whoever would go on while his friend stays behind, unless his hands are busy.
bool CKHeroPair::LooksRound(CKHkHeroBase& a_rHero, const CKHkHeroBase& a_rFriend) const
{
    const f32 k_fStraight = std::sqrt(1.0f - k_fLeastShare * k_fLeastShare);
    const u8 slot = a_rHero.m_ui8HeroIndex;
    if (m_ui8Far != slot || !(m_ui16Waiting >> slot & 1) || !IsLeftWaiting(a_rHero, a_rFriend) ||
        a_rHero.m_eAct != HeroAct::Idle || a_rHero.m_pHeroOwner ||
        a_rHero.m_Flags.HasAny(HeroState::InAir, HeroBehaviour::Hanging))
        return false;
    CKVector3 vAway = FlattenXZ(a_rHero.m_vPosition - a_rFriend.m_vPosition);
    return NormalizeVector3(vAway) >= a_rHero.m_pHeroGroup->m_fPlayersReach - 2.0f * k_fSlack &&
           DotVector3(a_rHero.m_vInputDirection, vAway) >= k_fStraight &&
           !MayGoFarther(a_rHero, a_rFriend, a_rHero.m_vInputDirection);
}

// On the spot, and whatever his legs have just made of the stick.
void CKHeroPair::FaceFriend(CKHkHeroBase& a_rHero, const CKVector3& a_vWay)
{
    if (std::exchange(m_ui8Looking, a_rHero.m_ui8HeroIndex) == a_rHero.m_ui8HeroIndex)
        a_rHero.m_fHeadingAngle = m_fLookHeading;
    a_rHero.TurnTowards(HeadingAngle(a_vWay), a_rHero.GetTurnRate());
    m_fLookHeading = a_rHero.m_fHeadingAngle;
    a_rHero.m_vWantedDirection = a_vWay;
    a_rHero.m_vSelfDisplacement = a_rHero.m_vCarry;
    a_rHero.m_fSpeed = 0.0f;
    Hold(a_rHero);
}

// --- The group's frame

bool CKHeroPair::Update(CKGrpHeroBase& a_rGroup, bool a_bPressed)
{
    constexpr f32 k_fAlone = 10.0f; // seconds, which pass so many times as fast while both rest
    constexpr f32 k_fObstinacy = 2.5f, k_fDetour = 3.5f;
    const f32 now = CKHkHeroBase::GetNow(), reach = a_rGroup.m_fPlayersReach;
    const auto apPlayers = a_rGroup.GetControlledHeroes();
    m_ui16HeldBack = std::exchange(m_ui16Held, u16(0));
    if (std::ranges::none_of(apPlayers, IsSteered))
        m_fPartedUntil -= k_fAlone * CKHkHeroBase::GetFrameTime();
    ChooseReaders(a_rGroup);
    const bool bKnows = m_ui16HeldBack && now - m_fLeftWaitingTime < k_fLately;
    if (!m_ui16Waiting && !(bKnows && a_bPressed))
    {
        if (apPlayers.size() < 2 ||
            (now - a_rGroup.m_fHeldBackPressTime > a_rGroup.m_fAutoFocusDelay && GetDistance(a_rGroup) < reach))
            m_fPartedUntil = k_fNoTime; // they have met again
        return false;
    }

    const auto seeksFriend = [&](CKHeroAccess* a_pHero)
    {
        CKHkHeroBase& rHero = a_pHero->Self();
        const CKHkHeroBase& rFriend = GetFriend(rHero);
        return IsHeldBack(rHero) && !IsSteered(&rFriend) && IsOnWayTo(rHero, rFriend, rHero.m_vInputDirection);
    };
    const bool bInsists = // on a way round to him that leads farther still
        a_rGroup.m_fHeldBackTime > k_fObstinacy && GetDistance(a_rGroup) > reach + k_fDetour &&
        std::ranges::any_of(apPlayers, seeksFriend);
    if (reach > 0.0f && (a_bPressed || bInsists))
    {
        m_fPartedUntil = now + k_fAlone;
        m_fLeftWaitingTime = k_fNoTime;
    }
    if (m_ui16Waiting)
        OfferToPart(a_rGroup);
    return a_bPressed;
}

// Who is held reads it, and the other one that somebody waits for him. Whom only his friend can help reads it at once,
// and has the time to, though he lets go. Soon after that, he is told again only if he goes on trying.
void CKHeroPair::ChooseReaders(const CKGrpHeroBase& a_rGroup)
{
    constexpr f32 k_fPatience = 0.7f, k_fLeftWaiting = 0.2f, k_fGoesOnTrying = 2.5f, k_fTimeToRead = 1.5f;
    constexpr f32 k_fClearly = 0.3f; // cosine
    const f32 now = CKHkHeroBase::GetNow();
    const auto apPlayers = a_rGroup.GetControlledHeroes();
    const bool bLeftWaiting =
        apPlayers.size() > 1 && std::ranges::any_of(apPlayers,
                                                    [&](const CKHeroAccess* a_pHero)
                                                    {
                                                        const CKHkHeroBase& rHero = a_pHero->Self();
                                                        return IsHeldBack(rHero) &&
                                                               IsLeftWaiting(rHero, GetFriend(rHero));
                                                    });
    const bool bKnows = !m_ui16Waiting && now - m_fLeftWaitingTime < k_fLately;
    if (a_rGroup.m_fHeldBackTime <= (bKnows ? k_fGoesOnTrying : bLeftWaiting ? k_fLeftWaiting : k_fPatience))
    {
        if (m_ui8Far == k_ui8Nobody || !Pages().m_pSrvCamera->m_pFocusNode || now - m_fLeftWaitingTime > k_fTimeToRead)
            m_ui16Waiting = 0;
        return;
    }
    m_ui16Waiting = m_ui16HeldBack;
    if (bLeftWaiting)
        m_fLeftWaitingTime = now;

    // Ahead is who runs away from the other one, who isn't farther on as both see it.
    CKVector3 vView = FlattenXZ(Pages().m_pSrvCamera->GetCameraDirection());
    NormalizeVector3(vView);
    const auto runsAhead = [&](const CKHeroAccess* a_pHero)
    {
        const CKHkHeroBase& rHero = a_pHero->Self();
        const CKVector3 vAway = GetLevelWay(GetFriend(rHero).m_vPosition, rHero.m_vPosition);
        return DotVector3(rHero.m_vInputDirection, vAway) > k_fClearly && DotVector3(vView, vAway) > -k_fClearly;
    };
    const bool bFirst = runsAhead(apPlayers.front()), bSecond = runsAhead(apPlayers.back());
    m_ui8Ahead = bFirst == bSecond ? k_ui8Nobody : (bFirst ? apPlayers.front() : apPlayers.back())->GetHeroIndex();
}

// Who waits for his friend may have something at hand.
void CKHeroPair::OfferToPart(CKGrpHeroBase& a_rGroup) const
{
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const auto apPlayers = a_rGroup.GetControlledHeroes();
    for (u32 player = 0; pGame && player < apPlayers.size(); ++player)
        if (IsHeldBack(*apPlayers[player]) || !pGame->GetHeroClaim(player).m_pObject)
            pGame->ClaimHeroForInteraction(a_rGroup, 0, player);
}

// --- What a player reads

std::optional<std::size_t> CKHeroPair::FindPrompt(const CKHeroAccess& a_rHero) const
{
    // Two of each kind, which name who reads them: he may stand on his friend's side of the picture.
    constexpr std::size_t k_Wait = 0, k_Join = 2, k_Stay = 4;
    const u8 slot = a_rHero.GetHeroIndex();
    if (!m_ui16Waiting)
        return {};
    return m_ui8Ahead == k_ui8Nobody ? k_Stay : (slot == m_ui8Ahead ? k_Wait : k_Join) + (slot == 1);
}
