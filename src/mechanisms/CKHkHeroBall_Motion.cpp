#include "mechanisms/CKHkHeroBall.h"

#include "camera/CKCameraBeacon.h"
#include "camera/CKSrvCamera.h"
#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CKDynamicBoundingSphere.h"
#include "render/CNode.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKContactAccessorBase.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

#include <algorithm>

// It goes in steps so short that it gets to the same place at any frame rate, walls included.

// What is left of something that loses this share of itself in a sixtieth of a second.
static f32 GetRest(f32 a_fShareLost, f32 a_fSeconds)
{
    return std::pow(1.0f - a_fShareLost, a_fSeconds * 60.0f);
}

void CKHkHeroBall::SetVelocity(const CKVector3& a_vVelocity)
{
    m_fSpeed = LengthVector3(a_vVelocity);
    if (m_fSpeed > 0.0f)
        m_v3Direction = a_vVelocity * (1.0f / m_fSpeed);
}

void CKHkHeroBall::SetStrikes(bool a_bOn)
{
    if (m_pVolume)
        m_pVolume->m_ui16VolumeMask = a_bOn ? m_pVolume->m_ui16VolumeMask | VolumeMask::k_Strikes
                                            : m_pVolume->m_ui16VolumeMask & ~VolumeMask::k_Strikes;
}

void CKHkHeroBall::Move(f32 a_fSeconds)
{
    const CKVector3 vFrom = m_v3Position;
    m_vGroundWay = {};
    f32 seconds = a_fSeconds;
    if (Is(k_ForHero))
    {
        seconds *= m_fRideTimeScale;
        if (m_pTarget && m_pTarget->m_pNode)
            m_v3AimPoint = m_pTarget->m_pNode->GetWorldPosition();
    }
    const bool bHops =
        Is(k_Dribbled) && m_pController && m_pController->IsInAir() && m_pController->GetVerticalSpeed() > 0.0f;
    if (Is(k_OnGround))
        EndFlight();
    UpdateRadius();
    SetFlags(k_HeldByHero, false);
    m_fPickupDelay -= seconds;
    if (m_fPickupDelay > 0.0f)
        LoseController();
    else
    {
        m_fPickupDelay = 0.0f;
        SetFlags(k_Dribbled, FindController());
    }

    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    const bool bLocked = pTeam && pTeam->IsInputLocked();
    if (bLocked || !Is(k_HeldByHero))
        m_fCharge = 0.0f;
    if (!bLocked && ((Is(k_HeldByHero) && DecideKick(a_fSeconds)) || Is(k_Pushed)))
        Kick(seconds);
    else
    {
        if (Is(k_HeldByHero) && m_fAimAngleH > 0.0f && m_fAimMaxDist > 0.0f)
            SelectTarget(a_fSeconds);
        else
            SetFlags(k_Aimed, false);
        if (Is(k_Dribbled))
            Dribble(seconds);
        else
            RollFreely(seconds, bHops);
    }

    if (IsInPlay() && !(Is(k_PassesUntouched) && Is(k_Passed)))
        MeetOthers(seconds);
    if (!IsInPlay())
        return;
    FindGround(0.0f);
    if (!IsInPlay())
        return;
    if (Is(k_Rolls))
        Roll(m_v3Position - vFrom - m_vGroundWay, seconds);
    UpdateSigns();
}

void CKHkHeroBall::RollFreely(f32 a_fSeconds, bool a_bHops)
{
    constexpr f32 k_fLevel = 0.99f; // else it would stop on slopes
    Travel(a_fSeconds, nullptr, a_bHops ? m_fJumpSpeed : 0.0f);
    if (!Is(k_OnGround) || m_fSpeed >= m_fStopSpeed)
        return;
    if (m_vGroundNormal.y > k_fLevel)
        SetVelocity({0.0f, GetVelocity().y, 0.0f});
    if (Is(k_ForHero))
    {
        ReleaseRider();
        SetFlags(k_ForHero, false);
    }
}

// --- One step after the other

void CKHkHeroBall::Travel(f32 a_fSeconds, const CKVector3* a_pWish, f32 a_fHop)
{
    for (f32 left = a_fSeconds; left > 0.0f && IsInPlay();)
    {
        const f32 step = std::min(left, m_fMaxStep);
        left -= step;
        Step(step, a_pWish, std::exchange(a_fHop, 0.0f));
    }
}

void CKHkHeroBall::Step(f32 a_fSeconds, const CKVector3* a_pWish, f32 a_fHop)
{
    constexpr f32 k_fAboveNothing = 0.25f;
    m_fFallTime = m_GroundHit.m_ui32Status == CKGroundHit::k_None ? m_fFallTime + a_fSeconds : 0.0f;
    if (m_fFallTime > k_fAboveNothing)
        return Pop(Is(k_SectorChanged));

    CKVector3 vVelocity = GetVelocity();
    CKVector3 vGain = k_vWorldUp * (-a_fSeconds * m_fGravity);
    if (Is(k_OnGround))
    {
        EndFlight();
        vGain += GetGroundReaction(vVelocity, a_fSeconds);
        FollowGround();
    }
    if (a_pWish)
        SteerTowards(vVelocity, *a_pWish, a_fSeconds);
    else if (Is(k_Bursting))
        vVelocity += GetDrift(a_fSeconds);
    SetVelocity(vVelocity + vGain + k_vWorldUp * a_fHop);
    if (Is(k_OnGround))
        m_fSpeed *= std::exp(-a_fSeconds * m_fGroundFriction);
    else if (!Is(k_Passed))
        m_fSpeed *= std::exp(-a_fSeconds * m_fAirDrag);

    const CKVector3 vFrom = m_v3Position;
    m_v3Position += GetVelocity() * a_fSeconds;
    MeetWalls(vFrom);
    if (IsInPlay())
        FindGround(a_fSeconds);
}

// It has landed.
void CKHkHeroBall::EndFlight()
{
    if (!Is(k_Kicked | k_Passed))
        return;
    SetFlags(k_Kicked | k_Passed, false);
    SetStrikes(false);
    m_pTarget = nullptr;
    if (m_pCameraBeacon)
        m_pCameraBeacon->SetActive(false);
}

// It bounces, or lies on the ground, which bears it.
CKVector3 CKHkHeroBall::GetGroundReaction(CKVector3& a_rvVelocity, f32 a_fSeconds)
{
    constexpr f32 k_fBrakedForHero = 0.15f, k_fComesToRest = 0.4f;
    if (Is(k_ForHero))
        a_rvVelocity *= GetRest(k_fBrakedForHero, a_fSeconds);
    const f32 along = DotVector3(a_rvVelocity, m_vGroundNormal);
    const bool bBounces = -along > k_fComesToRest;
    if (along < 0.0f)
        a_rvVelocity -= m_vGroundNormal * ((bBounces ? 1.0f + m_fRestitution : 1.0f) * along);
    if (!bBounces)
        return m_vGroundNormal * (a_fSeconds * m_vGroundNormal.y * m_fGravity);
    PlayImpact(-along);
    return {};
}

// To and fro, so that it stays before the camera.
CKVector3 CKHkHeroBall::GetDrift(f32 a_fSeconds)
{
    constexpr f32 k_fAhead = 10.0f, k_fNear = 2.0f;
    if (m_fTimer <= 0.0f)
        return {};
    const f32 gain = std::sqrt(m_fTimer / m_fBurstTime) * m_fDriftStrength;
    m_fDriftTimer -= a_fSeconds * m_fDriftRate;
    if (m_fDriftTimer <= 0.0f)
    {
        m_fDriftTimer = RandFraction() * 0.5f + 0.2f;
        const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
        const CKVector3 vAside = m_v3Position - (rCamera.m_vEye + rCamera.GetCameraDirection() * k_fAhead);
        const auto choose = [](f32 a_fAside, f32 a_fNow)
        {
            if (a_fAside > k_fNear)
                return -0.5f - RandFraction() * 0.5f;
            if (a_fAside < -k_fNear)
                return (RandFraction() + 1.0f) * 0.5f;
            return a_fNow < 0.0f ? RandFraction() : -RandFraction();
        };
        const f32 height = m_v3Position.y - m_vGroundPoint.y;
        m_v3Drift = {choose(vAside.x, m_v3Drift.x),
                     height < 2.0f    ? (RandFraction() + 1.0f) * 0.3f
                     : height <= 3.0f ? RandFraction() - 0.25f
                                      : RandFraction() * -0.3f,
                     choose(vAside.z, m_v3Drift.z)};
    }
    return m_v3Drift * (gain * a_fSeconds * 60.0f);
}

// --- The ground

void CKHkHeroBall::FindGround(f32 a_fSeconds)
{
    const f32 falls = std::max(0.0f, -GetVelocity().y);
    m_GroundFilter.m_fTolerance2 = 2.0f * m_fRadius + a_fSeconds * falls;
    Pages().m_pSrvCollision->FindGroundBelowPoints(m_GroundFilter, &m_GroundHit, &m_v3Position, 1);
    SetFlags(k_OnGround, false);
    if (m_GroundHit.m_ui32Status == CKGroundHit::k_None)
        return CastShadow(false);

    const CCollisionMeshBase& rMesh = *m_GroundHit.m_pMesh;
    m_GroundHit.GetWorldPoint(m_vGroundPoint);
    m_GroundHit.GetWorldNormal(m_vGroundNormal);
    if (rMesh.m_ui16Flags & CCollisionMeshBase::k_Ceiling)
        m_vGroundNormal.y = -m_vGroundNormal.y;
    CastShadow(!(rMesh.m_ui16Flags & CCollisionMeshBase::k_NoShadow), m_v3Position.y - m_fRadius - m_vGroundPoint.y);
    if (m_vGroundNormal.y > 0.0f)
        return MeetGround(m_vGroundPoint);
    if (m_v3Position.y + m_fRadius <= m_vGroundPoint.y)
        return;
    m_v3Position.y = m_vGroundPoint.y - m_fRadius;
    if (const CKVector3 vVelocity = GetVelocity(); vVelocity.y > 0.0f)
        SetVelocity({vVelocity.x, -m_fRestitution * vVelocity.y, vVelocity.z});
}

void CKHkHeroBall::MeetGround(const CKVector3& a_vPoint)
{
    constexpr f32 k_fTouches = 0.005f;
    constexpr u16 k_ui16Kills = CCollisionMeshBase::k_Deadly | CCollisionMeshBase::k_Bottomless;
    const f32 bottom = m_v3Position.y - m_fRadius;
    const bool bTakesOff = Is(k_Kicked) && m_v3Direction.y >= 0.0f;
    if (bottom - k_fTouches < a_vPoint.y && !bTakesOff)
        SetFlags(k_OnGround, true);
    m_v3Position.y = std::max(m_v3Position.y, a_vPoint.y + m_fRadius);
    const CCollisionMeshBase& rMesh = *m_GroundHit.m_pMesh;
    if (!Is(k_OnGround) || !(rMesh.m_ui16Flags & CCollisionMeshBase::k_Water || rMesh.m_ui16StateFlags & k_ui16Kills))
        return;
    m_evSunk.Send(this);
    Pop();
}

// What it lies on may have moved since.
void CKHkHeroBall::FollowGround()
{
    constexpr f32 k_fLeap = 10.0f;
    CKVector3 vNow = m_vGroundPoint;
    if (m_GroundHit.m_pMesh)
        m_GroundHit.GetWorldPoint(vNow);
    const CKVector3 vWay = FlattenXZ(vNow - m_vGroundPoint);
    if (LengthSquaredVector3(vWay) > k_fLeap * k_fLeap)
        return;
    m_v3Position += vWay;
    m_vGroundWay += vWay;
}

// --- Walls. It gets over a kerb that is lower than half its radius.

void CKHkHeroBall::MeetWalls(const CKVector3& a_vFrom)
{
    const f32 bottom = m_fRadius * 0.5f;
    const CKVector3 vLower = k_vWorldUp * -bottom;
    MoveStepResult result;
    const MoveStepResult::Code eCode = Pages().m_pSrvCollision->MoveCircleWithSlide(
        result, m_fRadius, m_fRadius + bottom, a_vFrom + vLower, m_v3Position + vLower);
    if (eCode == MoveStepResult::k_Free)
        return;
    m_v3Position = {result.m_vPosition.x, m_v3Position.y, result.m_vPosition.z};
    if (eCode == MoveStepResult::k_Blocked)
        return;
    SetFlags(k_TouchedWall, true);
    m_v3ContactPoint = m_v3Position;
    m_v3ContactNormal = result.m_vNormal;
    const CKVector3 vVelocity = GetVelocity();
    const f32 approach = -DotVector3(vVelocity, result.m_vNormal);
    if (approach <= 0.0f)
        return;
    if (m_pPopFx && !Is(k_BouncesAlways) && approach > m_fPopSpeed)
        return Pop();
    SetVelocity(vVelocity + result.m_vNormal * ((1.0f + m_fRestitution) * approach));
    PlayImpact(approach);
}

// --- Heroes, enemies, things and other balls

void CKHkHeroBall::MeetOthers(f32 a_fSeconds)
{
    const CKVector3 vFrom = m_v3Position;
    for (const CKContactAccessorBase* pContact : Pages().m_pSrvCollision->GetContacts(m_pVolume))
    {
        if (!pContact->IsActive() || IsIgnored(*pContact))
            continue;
        if (Is(k_PopsOnHarm) && pContact->GetOther(m_pVolume)->m_ui16VolumeMask & VolumeMask::k_Touches)
            return Pop();
        BounceOff(*pContact, a_fSeconds);
        break;
    }
    if (m_v3Push != CKVector3())
        SetVelocity(GetVelocity() + std::exchange(m_v3Push, {}));
    if (m_v3Position != vFrom)
        MeetWalls(vFrom);
}

bool CKHkHeroBall::IsIgnored(const CKContactAccessorBase& a_rContact) const
{
    const CKBoundingVolumeBase& rOther = *a_rContact.GetOther(m_pVolume);
    if (!(rOther.m_ui16VolumeMask & VolumeMask::k_Solid) || !rOther.m_pOwner)
        return true;
    if (rOther.m_pOwner == m_pController)
        return Is(k_Kicked) || m_pController->GetSpeed() > 0.0f;
    return rOther.m_pOwner == m_pRider && Is(k_Kicked);
}

void CKHkHeroBall::BounceOff(const CKContactAccessorBase& a_rContact, f32 a_fSeconds)
{
    constexpr f32 k_fYields = 0.25f, k_fYieldsToController = 0.2f, k_fDelay = 0.3f, k_fBounces = 1.0f;
    CKBaseObject* pOther = a_rContact.GetOther(m_pVolume)->m_pOwner;
    auto* pBall = CastTo<CKHkHeroBall>(pOther);
    const CKVector3 vNormal = a_rContact.GetNormalFor(m_pVolume);
    const bool bOverlap = a_rContact.GetPairFlags() & CKContactAccessorBase::k_Overlap;
    CKVector3 vPush = FlattenXZ(a_rContact.GetPushFor(m_pVolume));
    if (bOverlap)
        vPush *= 1.0f - GetRest(k_fYields, a_fSeconds);
    m_v3Position += vPush * (pOther == m_pController ? k_fYieldsToController : 1.0f);

    const CKVector3 vVelocity = GetVelocity();
    const f32 approach = -DotVector3(vVelocity, vNormal);
    if (approach > 0.0f)
    {
        SetVelocity(vVelocity + vNormal * ((pBall ? 1.0f : 1.0f + m_fRestitution) * approach));
        if (pBall)
            pBall->m_v3Push -= vNormal * approach;
        if (pBall || pOther != m_pController)
            PlayImpact(approach);
    }
    if (!Is(k_Dribbled))
    {
        if (approach > k_fBounces) // or who stands right beside it could never take it
            m_fPickupDelay = k_fDelay;
        LoseController();
    }
    else if (pBall && pBall->m_pHolder != m_pHolder)
    {
        pBall->m_fPickupDelay = k_fDelay;
        pBall->LoseController();
    }
}
