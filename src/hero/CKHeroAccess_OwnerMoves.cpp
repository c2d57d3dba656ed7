#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "hero/CKHkHeroBase.h"

// An owner lets a hero walk, fly and jump. Who only has him otherwise moves nothing.

static bool ObeysMoves(const CKHkHeroBase& a_rHero)
{
    return a_rHero.m_Flags.Has(HeroMode::OwnerMoves) && !a_rHero.m_Flags.Has(HeroMode::OwnerPlaces);
}

static void StartMove(CKHkHeroBase& a_rHero, const CKHeroOwnerMove& a_rMove, bool a_bByPath)
{
    a_rHero.m_OwnerMove = a_rMove;
    CKVector3& rvDirection = a_rHero.m_OwnerMove.m_vDirection;
    rvDirection = FlattenXZ(rvDirection);
    if (NormalizeVector3(rvDirection) == 0.0f)
    {
        rvDirection = a_rHero.m_vDirection;
        a_rHero.m_OwnerMove.m_bArriveFacing = false;
    }
    a_rHero.m_Flags.Set(HeroMode::OwnerPathMove, a_bByPath);
    a_rHero.m_Flags.Set(HeroBehaviour::OwnerDirectMove, !a_bByPath);
}

static bool IsTimeOver(CKHeroOwnerMove& a_rMove)
{
    if (a_rMove.m_fStart == k_fNoTime)
        a_rMove.m_fStart = CKHkHeroBase::GetNow();
    return a_rMove.m_fTimeLimit > 0.0f && CKHkHeroBase::GetNow() > a_rMove.m_fStart + a_rMove.m_fTimeLimit;
}

static CKVector3 GetEndFacing(const CKHkHeroBase& a_rHero)
{
    return a_rHero.m_OwnerMove.m_bArriveFacing ? a_rHero.m_OwnerMove.m_vDirection : a_rHero.m_vDirection;
}

void CKHeroAccess::StartOwnerPathMove(const CKVector3& a_vPoint, const CKVector3& a_vDirection, f32 a_fTimeLimit,
                                      bool a_bArriveFacing)
{
    if (ObeysMoves(Self()))
        StartMove(Self(), {a_vPoint, a_vDirection, a_fTimeLimit, k_fNoTime, a_bArriveFacing}, true);
}

bool CKHeroAccess::UpdateOwnerPathMove(bool* a_pbStuck)
{
    constexpr f32 k_fNodeIsThere = 0.1f;
    CKHkHeroBase& rHero = Self();
    if (a_pbStuck)
        *a_pbStuck = false;
    if (!ObeysMoves(rHero))
        return false;
    const CKHeroOwnerMove& rMove = rHero.m_OwnerMove;
    const CKVector3 vFacing = GetEndFacing(rHero);
    const bool bArrived = rHero.MoveToTarget(rMove.m_vTarget, vFacing, true, true) && !IsInAir() &&
                          LengthVector3(rHero.m_vNodeOffset) < k_fNodeIsThere;
    const bool bNoRoute = rHero.m_ui32MoveStatus & CKPathFindingCpnt::k_NoRoute;
    rHero.m_Flags.Set(HeroBehaviour::ToldToHold, bArrived);
    if (IsTimeOver(rHero.m_OwnerMove) && !bNoRoute &&
        rHero.PlaceOnGround(rMove.m_vTarget, rMove.m_vDirection, false, true))
    {
        rHero.m_vWantedDirection = rMove.m_vDirection; // or he would turn back
        return true;
    }
    if (a_pbStuck)
        *a_pbStuck = !bArrived && bNoRoute && !rHero.IsMoving();
    return bArrived;
}

void CKHeroAccess::FollowOwnerPath(const CKVector3& a_vPoint)
{
    const CKVector3 vWay = GetLevelWay(GetPosition(), a_vPoint);
    StartOwnerPathMove(a_vPoint, vWay == CKVector3() ? GetDirection() : vWay, 0.0f, true);
    UpdateOwnerPathMove();
}

void CKHeroAccess::StartOwnerDirectMove(const CKVector3& a_vPoint, const CKVector3& a_vDirection, f32 a_fTimeLimit,
                                        bool a_bArriveFacing)
{
    if (ObeysMoves(Self()))
        StartMove(Self(), {a_vPoint, a_vDirection, a_fTimeLimit, k_fNoTime, a_bArriveFacing}, false);
}

bool CKHeroAccess::UpdateOwnerDirectMove()
{
    CKHkHeroBase& rHero = Self();
    if (!ObeysMoves(rHero))
        return false;
    const CKVector3& vTarget = rHero.m_OwnerMove.m_vTarget;
    if (IsTimeOver(rHero.m_OwnerMove))
    {
        rHero.m_vWantedDirection = rHero.m_OwnerMove.m_vDirection;
        return rHero.PlaceOnGround(vTarget, rHero.m_OwnerMove.m_vDirection);
    }
    rHero.m_ui32MoveStatus = 0;
    rHero.m_Move.m_vTarget = rHero.m_Move.m_vTargetGround = vTarget;
    return rHero.SteerToTarget(vTarget, GetEndFacing(rHero), true);
}

void CKHeroAccess::StartOwnerMoveToPoint(const CKVector3& a_vPoint, f32 a_fSpeed, bool a_bNoCollision)
{
    StartMove(Self(), {a_vPoint, {}, 0.0f, k_fNoTime, false}, false);
    Self().m_Move.m_fWantedSpeed = a_fSpeed;
    Self().m_Flags.Set(HeroBehaviour::NoCollision, a_bNoCollision);
}

bool CKHeroAccess::UpdateOwnerMoveToPoint()
{
    return Self().SteerToPoint(Self().m_OwnerMove.m_vTarget, Self().m_Move.m_fWantedSpeed);
}

void CKHeroAccess::StartOwnerTrajectory(const CKHeroTrajectory& a_rTrajectory)
{
    CKHkHeroBase& rHero = Self();
    if (!ObeysMoves(rHero))
        return;
    rHero.m_OwnerTrajectory = a_rTrajectory;
    rHero.m_Flags.Set(HeroMode::OwnerTrajectory);
    rHero.m_Flags.Clear(HeroMode::OwnerPathMove);
    rHero.m_Flags.Set(HeroBehaviour::OwnerDirectMove);
}

bool CKHeroAccess::IsOwnerTrajectoryRunning() const
{
    return Self().m_Flags.Has(HeroMode::OwnerTrajectory);
}

f32 CKHeroAccess::GetOwnerTrajectoryValue() const
{
    return IsMovementOwnerDriven() ? Self().m_OwnerTrajectory.m_fProgress : 0.0f;
}

void CKHeroAccess::SetOwnerSpeed(f32 a_fSpeed)
{
    if (IsMovementOwnerDriven())
        Self().m_fSpeed = a_fSpeed;
}

void CKHeroAccess::SetWantedSpeed(f32 a_fSpeed)
{
    if (IsMovementOwnerDriven())
        Self().m_Move.m_fWantedSpeed = a_fSpeed;
}

void CKHeroAccess::SetWantedDirection(const CKVector3& a_vDirection)
{
    if (!IsMovementOwnerDriven())
        return;
    Self().m_vWantedDirection = FlattenXZ(a_vDirection);
    NormalizeVector3(Self().m_vWantedDirection);
}

void CKHeroAccess::OwnerJump()
{
    if (IsMovementOwnerDriven())
        Self().StartJump(true);
}

void CKHeroAccess::CancelJump()
{
    if (IsMovementOwnerDriven())
        return;
    Self().SetLanded(true);
    Self().m_Flags.Set(HeroMode::JumpRequested);
}

void CKHeroAccess::SetNoMoreJumps(bool a_bNone)
{
    Self().m_Flags.Set(HeroState::NoMoreJumps, a_bNone && IsInAir());
}
