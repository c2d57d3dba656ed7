// Who comes to a lamp, sits down, and goes on.

#include "camera/CKSrvCamera.h"
#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "hero/CKHeroMoves.h"
#include "levelobjects/CKHkSavePoint.h"
#include "mechanisms/HeldHeroes.h"
#include "render/CAnimBlendDriver.h"
#include "render/CAnimationDictionary.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "script/speech/CKSekensLauncherCpnt.h"

static bool Steers(CKHeroAccess& a_rHero)
{
    return a_rHero.GetInputSpeedLevel() != 0 || a_rHero.IsJumpPressed();
}

CKHkSavePoint::Part* CKHkSavePoint::FindPart(const CKHeroAccess& a_rHero)
{
    const u32 index = a_rHero.GetHeroIndex();
    const CSGHotSpot* pSeat = GetListItem(m_apSeats, index);
    return index < m_aParts.size() && m_ui32HeroMask >> index & 1 && pSeat && pSeat->m_pOwner ? &m_aParts[index]
                                                                                              : nullptr;
}

template <class Function>
void CKHkSavePoint::ForGuests(Function a_Function)
{
    if (const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get())
        for (CKHeroAccess* pHero : pTeam->GetAllHeroes())
            if (Part* pPart = FindPart(*pHero))
                a_Function(*pHero, *pPart);
}

bool CKHkSavePoint::IsSeated(u32 a_ui32Hero) const
{
    return a_ui32Hero < m_aParts.size() && m_aParts[a_ui32Hero].m_eGuest == Guest::Seated;
}

bool CKHkSavePoint::IsOnPlatform(const CKHeroAccess& a_rHero) const
{
    return a_rHero.GetGroundObject() == m_pPlatform;
}

bool CKHkSavePoint::IsPlayerThere()
{
    bool bThere = false;
    ForGuests([&](const CKHeroAccess& r, const Part&) { bThere = bThere || (r.IsControlled() && IsOnPlatform(r)); });
    return bThere;
}

bool CKHkSavePoint::IsAnybodyNear()
{
    bool bNear = false;
    ForGuests(
        [&](const CKHeroAccess& r, const Part&)
        {
            bNear = bNear || ((r.IsControlled() || !r.GetOwner()) &&
                              DistanceVector3(r.GetPosition(), m_pNode->GetWorldPosition()) < m_fWakeRadius);
        });
    return bNear;
}

// Not while it is being lit.
bool CKHkSavePoint::MayGetUp() const
{
    return !HasShow() || m_eLamp == Lamp::Open || m_eLamp == Lamp::Opening;
}

void CKHkSavePoint::LetGo(CKHeroAccess& a_rHero, Part& a_rPart)
{
    LetHeroGo(a_rHero, *this);
    a_rPart = {};
    GiveViewBack();
}

void CKHkSavePoint::GiveViewBack()
{
    if (CKSrvCamera* pCamera = Pages().m_pSrvCamera)
        pCamera->m_Holders.Set(*this, false);
}

void CKHkSavePoint::EndPhase()
{
    LetAllHeroesGo(*this);
    std::ranges::fill(m_aParts, Part());
    m_ePhase = Phase::Waiting;
    m_fWaitTime = 0.0f;
}

// --- They come

void CKHkSavePoint::Wait()
{
    bool bStands = false;
    ForGuests([&](const CKHeroAccess& r, const Part&)
              { bStands = bStands || (r.IsControlled() && r.GetStandingObject() == m_pPlatform); });
    if (HasShow())
        SetLampOpen(bStands || IsAnybodyNear());
    if (bStands && (m_eLamp == Lamp::Open || !HasShow()))
        BeginGathering();
}

void CKHkSavePoint::BeginGathering()
{
    std::ranges::fill(m_aParts, Part());
    m_fWaitTime = 0.0f;
    m_ePhase = Phase::Gathering;
    m_GatherEvents.Send(this);
}

void CKHkSavePoint::Gather(f32 a_fSeconds)
{
    u32 needed = m_ui8SeatsNeeded, there = 0;
    ForGuests(
        [&](const CKHeroAccess&, const Part& a_rPart)
        {
            if (a_rPart.m_eGuest == Guest::LeftOut)
                needed -= std::min(needed, 1u);
            else if (a_rPart.m_eGuest == Guest::AtSeat || a_rPart.m_eGuest == Guest::SittingDown ||
                     a_rPart.m_eGuest == Guest::Seated)
                ++there;
        });
    bool bAllSitDown = true, bAllSeated = true;
    ForGuests(
        [&](CKHeroAccess& a_rHero, Part& a_rPart)
        {
            const bool bFree = a_rHero.GetOwner() != this;
            if (bFree && a_rPart.m_eGuest < Guest::LeftOut)
                a_rPart = {};
            if (a_rHero.IsControlled() && Steers(a_rHero))
            {
                if (MayGetUp())
                    LetGo(a_rHero, a_rPart);
            }
            else if (bFree && (!a_rHero.IsControlled() || a_rHero.GetStandingObject() == m_pPlatform))
                Call(a_rHero, a_rPart);
            if (a_rHero.GetOwner() == this)
                Guide(a_rHero, a_rPart, there >= needed, a_fSeconds);
            a_rPart.m_fTime += a_fSeconds;
            const bool bSeated = a_rPart.m_eGuest == Guest::Seated || a_rPart.m_eGuest == Guest::LeftOut;
            bAllSeated = bAllSeated && bSeated;
            bAllSitDown = bAllSitDown && (bSeated || a_rPart.m_eGuest == Guest::SittingDown);
        });

    if (!IsPlayerThere())
    {
        m_ePhase = Phase::Interrupted;
        m_fWaitTime = 0.0f;
    }
    else if (bAllSeated)
        m_ePhase = Phase::Saving;
    else if (HasShow() && m_eLamp == Lamp::Closed && !bAllSitDown)
        SetLampOpen(true); // somebody was struck
    m_fWaitTime = bAllSitDown ? m_fWaitTime + a_fSeconds : 0.0f;
    if (m_fWaitTime > m_fSealDelay && HasShow() && m_eLamp == Lamp::Open)
        Light();
}

void CKHkSavePoint::Interrupt(f32 a_fSeconds)
{
    m_fWaitTime += a_fSeconds;
    bool bAnybody = false;
    ForGuests(
        [&](CKHeroAccess& a_rHero, Part& a_rPart)
        {
            if (a_rHero.GetOwner() != this)
                return;
            if (a_rHero.IsControlled() || (!IsOnPlatform(a_rHero) && !a_rHero.IsInAir()))
                return LetGo(a_rHero, a_rPart);
            bAnybody = true;
            Guide(a_rHero, a_rPart, false, a_fSeconds);
        });
    if (!bAnybody || m_fWaitTime >= m_fCancelDelay)
        EndPhase();
    else if (IsPlayerThere())
        m_ePhase = Phase::Gathering;
}

// --- Each to his seat

void CKHkSavePoint::Call(CKHeroAccess& a_rHero, Part& a_rPart)
{
    CKMatrix approach;
    const CSGHotSpot* pApproach = GetListItem(m_apApproaches, a_rHero.GetHeroIndex());
    if (!a_rHero.AttachToOwner(*this, CKHeroAccess::k_AttachUnlessBusy))
    {
        if (!a_rHero.IsControlled() && a_rPart.m_fTime >= m_fWalkTimeLimit)
            a_rPart.m_eGuest = Guest::LeftOut;
        return;
    }
    a_rHero.SetMovementOwnerDriven(true);
    if (a_rHero.IsControlled() || IsOnPlatform(a_rHero) || !pApproach || !pApproach->GetWorldMatrix(approach))
        return StepToSeat(a_rHero, a_rPart, 0.0f);
    a_rHero.StartOwnerPathMove(approach.position, approach.at);
    a_rPart = {Guest::Walking, 0.0f};
}

void CKHkSavePoint::StepToSeat(CKHeroAccess& a_rHero, Part& a_rPart, f32 a_fLongest)
{
    CKMatrix seat;
    m_apSeats[a_rHero.GetHeroIndex()]->GetWorldMatrix(seat);
    a_rHero.StartOwnerDirectMove(seat.position, seat.at, a_fLongest, true);
    a_rPart = {Guest::Stepping, 0.0f};
}

void CKHkSavePoint::Guide(CKHeroAccess& a_rHero, Part& a_rPart, bool a_bSitsDown, f32 a_fSeconds)
{
    constexpr f32 k_fAtOnce = 0.01f, k_fCorrection = 0.1f;
    CKMatrix seat;
    switch (a_rPart.m_eGuest)
    {
    case Guest::Walking:
        if (a_rHero.IsControlled()) // his player has just changed to him
            LetGo(a_rHero, a_rPart);
        else if (a_rHero.UpdateOwnerPathMove() && m_apSeats[a_rHero.GetHeroIndex()]->GetWorldMatrix(seat))
        {
            Jump(a_rHero, seat.position);
            a_rPart.m_eGuest = Guest::Jumping;
        }
        else if (a_rPart.m_fTime >= m_fWalkTimeLimit)
            StepToSeat(a_rHero, a_rPart, k_fAtOnce);
        break;
    case Guest::Jumping:
        if (!a_rHero.IsOwnerTrajectoryRunning())
            StepToSeat(a_rHero, a_rPart, k_fCorrection);
        break;
    case Guest::Stepping:
        if (a_rHero.UpdateOwnerDirectMove())
            a_rPart.m_eGuest = Guest::AtSeat;
        else if (!a_rHero.IsControlled() && a_rPart.m_fTime >= m_fWalkTimeLimit)
            StepToSeat(a_rHero, a_rPart, k_fAtOnce);
        else if (a_rHero.IsControlled() && !IsOnPlatform(a_rHero) && !a_rHero.IsInAir()) // a friend may be put there
            LetGo(a_rHero, a_rPart);
        break;
    case Guest::AtSeat:
        if (a_bSitsDown)
            SitDown(a_rHero, a_rPart);
        break;
    case Guest::SittingDown:
        if (a_rHero.IsAnimationEnding(a_fSeconds))
            a_rPart.m_eGuest = Guest::Seated;
        else
            a_rHero.AdvanceOwnerAnimationTime(a_fSeconds);
        break;
    default:
        break;
    }
}

void CKHkSavePoint::Jump(CKHeroAccess& a_rHero, const CKVector3& a_vEnd) const
{
    const CKVector3 vStart = a_rHero.GetPosition();
    const auto getUpperPoint = [&](const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fAngle)
    {
        CKVector3 vPoint = MixVector3(a_vFrom, a_vTo, std::sin(a_fAngle * k_fDegreesToRadians));
        vPoint.y = m_pNode->GetWorldPosition().y + m_fJumpHeight;
        return vPoint;
    };
    CKHeroTrajectory jump;
    jump.m_avPoints = {vStart, getUpperPoint(vStart, a_vEnd, m_fJumpAngle1),
                       getUpperPoint(a_vEnd, vStart, m_fJumpAngle2), a_vEnd};
    jump.m_fDuration = m_fJumpTime;
    jump.m_bJump = true;
    a_rHero.StartOwnerTrajectory(jump);
}

void CKHkSavePoint::SitDown(CKHeroAccess& a_rHero, Part& a_rPart)
{
    constexpr f32 k_fFade = 0.2f;
    const CAnimationDictionary* pClips = GetListItem(m_apSitAnims, a_rHero.GetHeroIndex());
    const gfx::Clip* pClip = pClips ? pClips->GetEntry(0) : nullptr;
    a_rHero.SetOwnerSpeed(0.0f);
    a_rHero.SetWantedSpeed(0.0f);
    a_rHero.SetAnimationOwnerDriven(true);
    if (pClip)
        a_rHero.PlayOwnerAnimation(pClip, CAnimBlendDriver::k_FromFrozenPose, k_fFade);
    a_rPart.m_eGuest = pClip ? Guest::SittingDown : Guest::Seated;
}

// --- They go on. Whoever wants to is free at once.

void CKHkSavePoint::BeginLeaving()
{
    constexpr f32 k_fLongest = 3.0f;
    m_ePhase = Phase::Leaving;
    ForGuests(
        [&](CKHeroAccess& a_rHero, Part& a_rPart)
        {
            CKMatrix approach;
            const CSGHotSpot* pApproach = GetListItem(m_apApproaches, a_rHero.GetHeroIndex());
            if (a_rHero.GetOwner() != this || !pApproach || !pApproach->GetWorldMatrix(approach))
                return LetGo(a_rHero, a_rPart);
            a_rHero.SetAnimationOwnerDriven(false);
            if (m_bJumpOut)
                Jump(a_rHero, approach.position);
            else
                a_rHero.StartOwnerDirectMove(approach.position, a_rHero.GetDirection(), k_fLongest, true);
        });
}

void CKHkSavePoint::Leave()
{
    if (HasShow())
        SetLampOpen(true);
    bool bAnybody = false;
    ForGuests(
        [&](CKHeroAccess& a_rHero, Part& a_rPart)
        {
            if (a_rHero.GetOwner() != this)
                return;
            if (Steers(a_rHero) || a_rHero.IsHitPressed() ||
                (m_bJumpOut ? !a_rHero.IsOwnerTrajectoryRunning() : a_rHero.UpdateOwnerDirectMove()))
                LetGo(a_rHero, a_rPart);
            else
                bAnybody = true;
        });
    if (bAnybody || IsPlayerThere()) // or it would save again
        return;
    EndPhase();
    if (!HasShow())
        return;
    m_LeaveEvents.Send(this);
    if (m_pHints)
        m_pHints->PlaySekens(k_LeaveHint);
}
