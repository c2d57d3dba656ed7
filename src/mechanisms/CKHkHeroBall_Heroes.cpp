#include "mechanisms/CKHkHeroBall.h"

#include "camera/CKCameraBeacon.h"
#include "core/CKAngles.h"
#include "core/CKApproach.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "render/CKDynamicBoundingSphere.h"
#include "render/CNode.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

// --- Who has it

// The button is the ball's as long as he holds it, and his again afterwards.
void CKHkHeroBall::SetHolder(CKHeroAccess* a_pHero)
{
    if (m_pHolder == a_pHero)
        return;
    for (CKHeroAccess* pHero : {m_pHolder, a_pHero})
        if (pHero)
        {
            pHero->SetHitBlocked(pHero == a_pHero);
            pHero->SetActionsDisabled(pHero == a_pHero);
        }
    m_pHolder = a_pHero;
}

void CKHkHeroBall::LoseController()
{
    SetHolder(nullptr);
    m_pController = nullptr;
    SetFlags(k_Dribbled | k_HeldByHero, false);
}

void CKHkHeroBall::ReleaseRider()
{
    if (CKHeroAccess* pHero = std::exchange(m_pRider, nullptr); pHero && pHero->GetOwner() == this)
        pHero->DetachFromOwner();
}

f32 CKHkHeroBall::GetControlRange(const CKHeroAccess& a_rHero) const
{
    return a_rHero.GetCollisionRadius() * 0.5f + m_fRadius + m_fControlMargin;
}

bool CKHkHeroBall::HasAnotherBall(const CKHeroAccess& a_rHero) const
{
    const CKGrpMecaBase* pMecas = CKGrpMecaBase::Get();
    return pMecas && std::ranges::any_of(pMecas->m_apActiveMecas,
                                         [&](const CKHkMecaBase* a_pMeca)
                                         {
                                             const auto* pBall = CastTo<const CKHkHeroBall>(a_pMeca);
                                             return pBall && pBall != this && pBall->GetController() == &a_rHero;
                                         });
}

bool CKHkHeroBall::CanControl(const CKHeroAccess& a_rHero) const
{
    // Whom somebody else moves may only take it while he walks by himself, as those do who play against a player.
    const bool bFree = !a_rHero.GetOwner() || a_rHero.GetOwner() == this ||
                       (Is(k_FollowersDribble) && !a_rHero.IsControlled() && !a_rHero.IsAnimationOwnerDriven());
    if (!a_rHero.m_pNode || !bFree || a_rHero.IsInAir() || a_rHero.IsHeld() || a_rHero.IsSuspended() ||
        a_rHero.IsSwimming())
        return false;
    CKVector3 vOffset = m_v3Position - a_rHero.GetPosition();
    if (NormalizeVector3(vOffset) >= GetControlRange(a_rHero))
        return false;
    return DotVector3(vOffset, a_rHero.GetDirection()) > std::cos(m_fControlAngle * k_fDegreesToRadians) &&
           !HasAnotherBall(a_rHero) && !IsBehindWall(a_rHero);
}

bool CKHkHeroBall::IsBehindWall(const CKHeroAccess& a_rHero) const
{
    const CKVector3 vFrom = a_rHero.GetPosition() + k_vWorldUp * m_fRadius;
    CKEdgeHit edge;
    return Pages().m_pSrvCollision->CastSegmentAgainstEdges(vFrom, m_v3Position - vFrom, 0.0f, 0.0f, edge);
}

// Who has it keeps it, until he can't.
bool CKHkHeroBall::FindController()
{
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    if (!pTeam || !Is(k_MayBeTaken) || Is(k_Kicked))
    {
        SetHolder(nullptr);
        return false;
    }
    CKHeroAccess* pBefore = std::exchange(m_pController, nullptr);
    if (pBefore && pBefore->IsControlled() && CanControl(*pBefore))
        m_pController = pBefore;
    for (CKHeroAccess* pHero : pTeam->GetControlledHeroes())
        if (!m_pController && CanControl(*pHero))
            m_pController = pHero;
    if (Is(k_FollowersDribble | k_ForHero))
        for (CKHeroAccess* pHero : pTeam->GetOtherHeroes())
            if (!m_pController && CanControl(*pHero))
                m_pController = pHero;
    if (!m_pController)
    {
        SetHolder(nullptr);
        if (m_pRider && m_pRider->IsControlled()) // it has landed too far from him: he may run there
            ReleaseRider();
        return false;
    }
    SetTrail(false);

    const CKVector3 vOffset = m_v3Position - m_pController->GetPosition();
    const bool bHolds = m_pController->IsControlled() && m_pController->m_pNode->IsInPicture() &&
                        LengthVector3(vOffset) < m_fHoldDistance &&
                        DotVector3(vOffset, m_pController->GetDirection()) > 0.0f;
    SetFlags(k_HeldByHero, bHolds);
    SetHolder(bHolds ? m_pController : nullptr);
    return true;
}

// --- It runs before him

void CKHkHeroBall::Dribble(f32 a_fSeconds)
{
    if (Is(k_ForHero))
        TakePass();
    if (Is(k_AgesOnceControlled) && m_fTimer <= 0.0f)
        m_fTimer = m_fLifeTime;

    const CKHeroAccess& rHero = *m_pController;
    const f32 body = rHero.GetCollisionRadius() * 0.5f;
    const f32 range = GetControlRange(rHero);
    const f32 ahead = m_fRadius + std::min(range, body + m_fDribblePerSpeed * m_fSpeed + m_fDribbleBase);
    const f32 distance = DistanceVector3(m_v3Position, rHero.GetPosition());
    CKVector3 vOffset = m_v3Position - k_vWorldUp * m_fRadius - rHero.GetPosition();
    NormalizeVector3(vOffset);
    const f32 push = distance <= ahead || range <= ahead
                         ? m_fPushFactor
                         : m_fPushFactor * std::max(0.0f, 1.0f - (distance - ahead) / (range - ahead));
    const CKVector3 vBlended = rHero.GetDirection() * m_fDirBlend + vOffset * (1.0f - m_fDirBlend);
    const CKVector3 vWish =
        FlattenXZ(vBlended * DotVector3(vBlended, rHero.GetDirection() * (rHero.GetSpeed() * push)));
    Travel(a_fSeconds, &vWish);
    if (IsInPlay())
        RunAhead(a_fSeconds, ahead);
}

void CKHkHeroBall::SteerTowards(CKVector3& a_rvVelocity, const CKVector3& a_vWish, f32 a_fSeconds) const
{
    CKVector3 vWay = a_vWish;
    NormalizeVector3(vWay);
    CKVector3 vDownhill = FlattenXZ(m_vGroundNormal);
    NormalizeVector3(vDownhill);
    const bool bMayRollDown =
        Is(k_OnGround) && DotVector3(vWay, vDownhill) > -std::cos(m_fDribbleConeAngle * k_fDegreesToRadians);
    const f32 steep = std::sin(m_fAxisLockAngle * k_fDegreesToRadians);
    const f32 change = m_fDribbleAccel * a_fSeconds;
    for (f32 CKVector3::*pAxis : {&CKVector3::x, &CKVector3::z})
        if (a_vWish.*pAxis != 0.0f || !bMayRollDown || std::abs(m_vGroundNormal.*pAxis) < steep)
            a_rvVelocity.*pAxis = MoveTowards(a_rvVelocity.*pAxis, a_vWish.*pAxis, change);
}

// To its place before him, while he moves.
void CKHkHeroBall::RunAhead(f32 a_fSeconds, f32 a_fDistance)
{
    const CKVector3 vFrom = m_v3Position;
    CKVector3 vPlace = m_pController->GetPosition() + m_pController->GetDirection() * a_fDistance;
    vPlace.y = vFrom.y;
    const f32 near = m_fFollowFactor * m_fSpeed * a_fSeconds;
    const f32 step = 2.0f * m_fFollowFactor * std::min(m_pController->GetSpeed(), 1.0f) * a_fSeconds;
    m_v3Position = IsWithinDistance(vFrom, vPlace, near) ? vPlace : MoveTowards(vFrom, vPlace, step);
    MeetWalls(vFrom);
    if (m_pVolume) // or in a long frame it would push him away when it comes round him
        m_pVolume->m_vCurrentPosition += m_v3Position - vFrom;
}

// --- From hero to hero

void CKHkHeroBall::TakePass()
{
    m_fSpeed = 0.0f;
    SetFlags(k_ForHero, false);
    ReleaseRider();
    CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    const u8 slot = m_pController->GetHeroIndex();
    if (Is(k_HandsControlOver) && !m_pController->IsControlled() && !pTeam->IsHeroSwitchLocked() &&
        pTeam->CanSwitchToHero(slot))
        pTeam->SwitchControl(m_ui8Passer, slot, {.m_bBlendCamera = true, .m_bAtOnce = true});
}

void CKHkHeroBall::MakeReceiverWait()
{
    auto* pHero = CastTo<CKHeroAccess>(m_pTarget);
    if (!pHero || !pHero->AttachToOwner(*this, CKHeroAccess::k_AttachAlways))
        return;
    m_pRider = pHero;
    pHero->SetMovementOwnerDriven(true);
    pHero->SetOwnerSpeed(0.0f);
    pHero->SetWantedSpeed(0.0f);
    CKVector3 vWay = FlattenXZ(m_v3Position - pHero->GetPosition());
    NormalizeVector3(vWay);
    pHero->SetWantedDirection(vWay);
}

// --- Kicks

bool CKHkHeroBall::DecideKick(f32 a_fSeconds)
{
    const bool bPressed = m_pHolder->GetHitHeldTime() > 0.0f;
    if (bPressed)
        m_fCharge += a_fSeconds;
    if (m_fCharge <= 0.0f || (bPressed && (Is(k_WaitsForRelease) || m_fCharge < m_fChargeTime)))
        return false;
    SetVelocity(Is(k_Aimed) && m_pTarget ? GetPassVelocity() : GetKickVelocity(GetCharge()));
    m_fCharge = 0.0f;
    return true;
}

CKVector3 CKHkHeroBall::GetKickVelocity(f32 a_fCharge) const
{
    const f32 speed = std::lerp(m_fKickSpeedMin, m_fKickSpeedMax, a_fCharge);
    const f32 angle = std::lerp(m_fKickAngleMin, m_fKickAngleMax, a_fCharge) * k_fDegreesToRadians;
    return (m_pHolder->GetDirection() * std::cos(angle) + k_vWorldUp * std::sin(angle)) * speed;
}

// It flies in the same steps.
bool CKHkHeroBall::WouldGetOver(const CKVector3& a_vWallTop, const CKVector3& a_vAcross, f32 a_fCharge) const
{
    constexpr f32 k_fThick = 0.07f, k_fClear = 0.03f;
    const f32 reach = m_fRadius + k_fThick, lowest = a_vWallTop.y + 0.5f * m_fRadius + k_fClear;
    const f32 drag = std::exp(-m_fMaxStep * m_fAirDrag);
    CKVector3 vPoint = m_v3Position, vVelocity = GetKickVelocity(a_fCharge);
    while (vVelocity.y > 0.0f || vPoint.y > m_v3Position.y)
    {
        vVelocity = (vVelocity - k_vWorldUp * (m_fMaxStep * m_fGravity)) * drag;
        vPoint += vVelocity * m_fMaxStep;
        const f32 beyond = DotVector3(vPoint - a_vWallTop, a_vAcross);
        if (beyond > 0.0f)
            return true;
        if (beyond > -reach && vPoint.y < lowest)
            return false;
    }
    return false;
}

// It comes down where the target will be by then.
CKVector3 CKHkHeroBall::GetPassVelocity()
{
    constexpr f32 k_fHighAbove = 2.0f, k_fLiftForHigh = 0.2f;
    SendMessage(*m_pTarget, k_MsgKickedAt, this);
    const auto* pHero = CastTo<CKHeroAccess>(m_pTarget);
    const f32 longest = pHero ? m_fPassTimeMaxHero : m_fPassTimeMax;
    const auto getTime = [&]
    {
        const f32 span = std::max(m_fAimMaxDist - m_fAimMinDist, 0.1f);
        const f32 share = (DistanceVector3(m_v3AimPoint, m_v3Position) - m_fAimMinDist) / span;
        return std::lerp(m_fPassTimeMin, longest, std::clamp(share, 0.0f, 1.0f));
    };
    SetFlags(k_ForHero, pHero);
    if (pHero)
    {
        const bool bHigh = m_v3Position.y + k_fHighAbove <= m_v3AimPoint.y;
        const f32 lead = bHigh ? m_fPassLead * 0.25f : m_fPassLead;
        if (m_fPassLeadFactor < 0.0f)
            m_v3AimPoint = MoveTowards(m_v3AimPoint, m_v3Position, lead);
        else
            m_v3AimPoint += pHero->GetDirection() * (pHero->GetSpeed() * getTime() * m_fPassLeadFactor + lead);
        m_v3AimPoint.y += bHigh ? k_fLiftForHigh : 0.0f;
    }
    const f32 time = std::max(getTime() * (pHero ? m_fRideTimeScale : 1.0f), 0.1f);
    return (m_v3AimPoint - m_v3Position) * (1.0f / time) + k_vWorldUp * (time * m_fGravity * 0.5f);
}

void CKHkHeroBall::Kick(f32 a_fSeconds)
{
    constexpr f32 k_fDelay = 0.3f;
    const bool bPass = Is(k_Aimed) && m_pTarget;
    SetFlags(k_Pushed | k_Aimed | k_OnGround, false);
    SetFlags(k_Passed, bPass);
    SetFlags(k_Kicked, true);
    if (bPass)
    {
        m_fPickupDelay = k_fDelay;
        if (m_pHolder)
            m_ui8Passer = m_pHolder->GetHeroIndex();
    }
    else
    {
        ReleaseRider();
        m_pTarget = nullptr;
        SetFlags(k_ForHero, false);
    }
    if (Is(k_ForHero) && m_fPassLeadFactor < 0.0f)
        MakeReceiverWait();
    SetStrikes(true);
    SetTrail(true);
    if (m_pKickFx)
        m_pKickFx->StartBurst(m_v3Position);
    m_v3SpinAxis = CrossVector3(m_v3Direction, k_vWorldUp);
    NormalizeVector3(m_v3SpinAxis);
    m_fSpinRate = -m_fSpeed / m_fRadius * RandFraction();
    PlaySoundAt(k_KickSound);
    SetHolder(nullptr);
    SetFlags(k_Dribbled | k_HeldByHero, false);
    if (m_pCameraBeacon)
        m_pCameraBeacon->SetActive(true);
    m_evKicked.Send(this);
    Travel(a_fSeconds, nullptr); // it may land or pop at once
}
