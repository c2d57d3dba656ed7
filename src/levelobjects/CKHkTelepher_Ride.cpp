// A ride in a cable car, state by state.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "camera/CKCameraBeacon.h"
#include "core/CKTimer.h"
#include "events/CKDetectorBase.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "hero/CKHeroMoves.h"
#include "levelobjects/CKHkTelepher.h"
#include "render/CAnimBlendDriver.h"
#include "render/CAnimationDictionary.h"
#include "render/CKFlaggedPath.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKGroundProbe.h"

const std::array<CKStateSwitch<CKHkTelepher>::Handler, CKHkTelepher::k_StateCount> CKHkTelepher::k_aStates = {
    &CKHkTelepher::StateWaiting, &CKHkTelepher::StateBoarding, &CKHkTelepher::StateReturning,
    &CKHkTelepher::StateTravelling, &CKHkTelepher::StateArrived};

// --- At its station

u8 CKHkTelepher::StateWaiting(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Leave)
    {
        m_fDistance = m_fPrevDistance = 0.0f;
        m_Ramp.current = 0.0f;
        ResetSway();
    }
    if (a_ePhase != CKStatePhase::Update)
        return k_Waiting;
    if (FindRider())
        return k_Boarding;
    if (m_fGateAngle != 0.0f)
        SwingGate(0.0f, a_pTimer->FrameTime());
    return k_Waiting;
}

// The one it waits for must stand there himself: somebody is soon there.
bool CKHkTelepher::FindRider()
{
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    CKHeroAccess* pHero = pTeam ? pTeam->GetHero(m_ui8HeroIndex) : nullptr;
    return pHero && pHero->IsControlled() && m_pDetector && m_pDetector->IsActive() &&
           m_pDetector->Contains(pHero->GetPosition()) && TakeRider(*pHero, CKHeroAccess::k_AttachAlways);
}

bool CKHkTelepher::TakeRider(CKHeroAccess& a_rHero, u8 a_ui8Mode)
{
    if (a_rHero.GetHeroIndex() != m_ui8HeroIndex || !a_rHero.m_pNode || !a_rHero.AttachToOwner(*this, a_ui8Mode))
        return false;
    m_pRider = &a_rHero;
    a_rHero.SetInvulnerable(*this, true);
    UpdateSwitchLock();
    return true;
}

void CKHkTelepher::LetRiderGo()
{
    m_Seat.Leave();
    if (CKHeroAccess* pRider = std::exchange(m_pRider, nullptr))
    {
        pRider->SetMovementOwnerDriven(true);
        pRider->SetOwnerSpeed(0.0f); // the car's
        LetHeroGo(*pRider, *this);
    }
    UpdateSwitchLock();
}

// --- On board

u8 CKHkTelepher::StateBoarding(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Leave)
    {
        SetView(k_BoardingView, false);
        SetView(k_DepartureView, false);
        return k_Boarding;
    }
    if (!m_pRider)
        return k_Arrived;
    if (a_ePhase == CKStatePhase::Enter)
    {
        PassLead(m_ui8HeroIndex);
        SetView(k_BoardingView, true);
        WalkAboard();
        m_BoardEvents.Send(this);
        return k_Boarding;
    }

    const f32 seconds = a_pTimer->FrameTime();
    if (!m_bInPosition)
    {
        m_bInPosition = m_pRider->UpdateOwnerDirectMove();
        const CKSound* pGate = GetListItem(m_pSounds, k_GateSound);
        if (m_bInPosition && pGate && !pGate->IsPlaying())
            PlayListSound(m_pSounds, k_GateSound);
    }
    else if (m_fGateAngle != k_fGateOpen)
    {
        if (SwingGate(k_fGateOpen, seconds))
        {
            SetView(k_BoardingView, false);
            SetView(k_DepartureView, true);
        }
    }
    else if (!IsRiderSeated())
        SitDown();
    else if (m_fDoorAngle != k_fDoorOpen)
        SwingDoor(k_fDoorOpen, seconds);
    else
    {
        m_fDistance += Accelerate(m_fTravelSpeed, m_fTravelAccel, seconds);
        return m_fDistance >= GetStationEnd() ? k_Travelling : k_Boarding;
    }
    return k_Boarding;
}

void CKHkTelepher::WalkAboard()
{
    constexpr f32 k_fLongest = 1.0f;
    CKVector3 vPlace;
    m_pBoardingPoint->GetWorldPosition(vPlace);
    m_pRider->SetMovementOwnerDriven(true);
    m_pRider->SetOwnerSpeed(0.0f);
    m_pRider->SetWantedSpeed(0.0f);
    m_pRider->StartOwnerDirectMove(vPlace, m_pBody->GetWorldMatrix().at, k_fLongest, true);
    m_bInPosition = false;
}

bool CKHkTelepher::IsRiderSeated() const
{
    return m_pRider && m_pRider->m_pNode->m_pParent == m_pSeat->m_pOwner;
}

void CKHkTelepher::SitDown()
{
    m_pRider->SetShadowHidden(true);
    m_Seat.Take(*m_pRider, *m_pSeat);
    m_pRider->SetAnimationOwnerDriven(true);
    PlayRiderClip(k_RideClip);
    PlayListSound(m_pSounds, k_SeatSound);
}

void CKHkTelepher::PlayRiderClip(HeroClip a_eClip)
{
    constexpr f32 k_fFade = 0.2f;
    if (const gfx::Clip* pClip = m_pHeroAnims ? m_pHeroAnims->GetEntry(a_eClip) : nullptr)
        m_pRider->PlayOwnerAnimation(pClip, CAnimBlendDriver::k_FromFrozenPose, k_fFade);
}

// --- Under way

u8 CKHkTelepher::StateTravelling(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    constexpr f32 k_fStep = 0.005f; // so short that it takes equally long at any frame rate
    if (a_ePhase != CKStatePhase::Update)
    {
        const bool bOn = a_ePhase == CKStatePhase::Enter;
        SetView(k_TravelView, bOn);
        if (m_pTravelBeacon)
            m_pTravelBeacon->SetActive(bOn);
        if (m_apMeshes[k_CarFloor])
            m_apMeshes[k_CarFloor]->SetEnabled(bOn);
        if (!bOn && m_fDistance >= m_pCable->GetLength())
            m_ArriveEvents.Send(this);
        return k_Travelling;
    }
    if (m_fDistance >= m_pCable->GetLength())
    {
        PlayListSound(m_pSounds, k_ArrivalSound);
        return k_Arrived;
    }
    // Once there it doesn't roll back within the same frame.
    for (f32 left = a_pTimer->FrameTime(); left > 0.0f && m_fDistance < m_pCable->GetLength(); left -= k_fStep)
        AdvanceAlongCable(std::min(left, k_fStep));
    return GetFirstFlag() > m_fDistance ? k_Returning : k_Travelling;
}

// --- At the far end. From there it goes home, and shuts door and gate.

u8 CKHkTelepher::StateArrived(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter && m_pRider)
        JumpOff();
    if (a_ePhase != CKStatePhase::Update)
        return k_Arrived;
    const f32 seconds = a_pTimer->FrameTime();
    if (m_pRider)
    {
        if (!m_pRider->IsOwnerTrajectoryRunning())
            LetRiderGo();
    }
    else if (m_fDistance != 0.0f)
    {
        if (RollHome(seconds))
            PlayListSound(m_pSounds, k_GateSound);
    }
    else if (m_fDoorAngle != 0.0f)
    {
        if (SwingDoor(0.0f, seconds))
            PlayListSound(m_pSounds, k_SeatSound);
    }
    else if (m_bInService && m_fGateAngle != 0.0f)
        SwingGate(0.0f, seconds);
    else
        return k_Waiting;
    return k_Arrived;
}

void CKHkTelepher::JumpOff()
{
    CKHeroAccess& rRider = *m_pRider;
    m_Seat.Leave();
    ReturnModel(rRider);
    rRider.SetMovementOwnerDriven(true);
    rRider.SetPlacementOwnerDriven(false);
    rRider.SetAnimationOwnerDriven(false);
    const CKVector3 vFrom = rRider.GetPosition(), vTo = GetLandingPoint();
    CKVector3 vTop = MixVector3(vFrom, vTo, 0.5f);
    vTop.y = vFrom.y + m_fJumpHeight;
    rRider.StartOwnerTrajectory({.m_avPoints = {vFrom, vTop, vTop, vTo},
                                 .m_vEndDirection = {},
                                 .m_fDuration = m_fJumpTime,
                                 .m_bJump = true,
                                 .m_bPlaceAtEnd = true});
    rRider.SetWallsIgnored(true);
    rRider.SetShadowHidden(false);
}

// --- Back again with its rider, since it was told to, or rolled back

u8 CKHkTelepher::StateReturning(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        SetView(k_DepartureView, m_pRider);
    if (a_ePhase == CKStatePhase::Leave)
    {
        if (a_pTimer) // otherwise somebody has ended the ride on the way
            m_ReturnEvents.Send(this);
        SetView(k_BoardingView, false);
        SetView(k_DepartureView, false);
    }
    if (a_ePhase != CKStatePhase::Update)
        return k_Returning;

    const f32 seconds = a_pTimer->FrameTime();
    if (m_fDistance != 0.0f)
    {
        if (RollHome(seconds))
            PlayListSound(m_pSounds, k_GateSound);
    }
    else if (m_fDoorAngle != 0.0f)
    {
        if (SwingDoor(0.0f, seconds) && m_pRider)
        {
            SetView(k_DepartureView, false);
            SetView(k_BoardingView, true);
        }
    }
    else if (IsRiderSeated())
        SetDown();
    else if (m_bInService && m_fGateAngle != 0.0f)
    {
        if (SwingGate(0.0f, seconds) && m_pRider && !WalkOut())
            return k_Waiting;
    }
    else if (!m_pRider)
        return k_Waiting;
    else if (m_bInPosition)
    {
        LetRiderGo();
        return k_Waiting;
    }
    else
        m_bInPosition = m_pRider->UpdateOwnerDirectMove();
    return k_Returning;
}

static CKVector3 FindFloor(const CSGHotSpot& a_rSpot, bool* a_pbFound = nullptr)
{
    constexpr CKCollisionFilter k_Filter = {.m_fTolerance1 = 2.0f, .m_fTolerance2 = 2.0f};
    CKGroundHit hit;
    CKVector3 vPlace;
    a_rSpot.GetWorldPosition(vPlace);
    const bool bFound = ProbeGround(hit, vPlace, k_Filter);
    if (a_pbFound)
        *a_pbFound = bFound;
    return vPlace;
}

// He stands on the platform again, with his back to the car.
void CKHkTelepher::SetDown()
{
    m_Seat.Leave();
    ReturnModel(*m_pRider);
    CNode& rModel = *m_pRider->m_pNode;
    rModel.SetPosition(FindFloor(*m_pBoardingPoint));
    rModel.AlignAtAxisWithRight(-m_pBody->GetWorldMatrix().at, k_vWorldUp);
    m_pRider->SetMovementOwnerDriven(false);
    m_pRider->SetAnimationOwnerDriven(true);
    m_pRider->SetShadowHidden(false);
    if (const gfx::Clip* pClip = m_pHeroAnims ? m_pHeroAnims->GetEntry(k_GetOffClip) : nullptr)
        m_pRider->SetOwnerAnimationNow(pClip);
    PlayListSound(m_pSounds, k_SeatSound);
}

bool CKHkTelepher::WalkOut()
{
    constexpr f32 k_fLongest = 1.0f;
    bool bFound = false;
    const CKVector3 vPlace = m_pExitPoint && m_pExitPoint->m_pOwner ? FindFloor(*m_pExitPoint, &bFound) : CKVector3();
    if (!bFound)
    {
        LetRiderGo();
        return false;
    }
    m_pRider->SetPlacementOwnerDriven(false);
    m_pRider->SetAnimationOwnerDriven(false);
    m_pRider->SetMovementOwnerDriven(true);
    m_pRider->StartOwnerDirectMove(vPlace, -m_pBody->GetWorldMatrix().at, k_fLongest, true);
    m_bInPosition = false;
    return true;
}
