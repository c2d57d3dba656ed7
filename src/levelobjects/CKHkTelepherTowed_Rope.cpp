// The rope of a towed cable car, and whoever holds its handle.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "hero/CKHeroActions.h"
#include "levelobjects/CKHkTelepherTowed.h"
#include "levelobjects/CKTelepherTowedCpnt.h"
#include "mechanisms/RopeNode.h"
#include "render/CAnimBlendDriver.h"
#include "render/CAnimationDictionary.h"
#include "render/CKFlaggedPath.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "world/CKGroundProbe.h"

#include <algorithm>
#include <cmath>

// --- Taking hold, and letting go

void CKHkTelepherTowed::TakeTower(CKHeroAccess& a_rHero)
{
    constexpr f32 k_fFade = 0.2f;
    constexpr u8 k_ui8Mode = CKHeroAccess::k_AttachUnlessBusy;
    if (m_pTower)
        return DropHandle(false);
    const bool bStaysFree = !m_bTowerAttached && a_rHero.CanAttachTo(*this, k_ui8Mode);
    if (!bStaysFree && !a_rHero.AttachToOwner(*this, k_ui8Mode))
        return;
    m_pTower = &a_rHero;
    ShowIcon(nullptr);
    m_pTowerHotSpot->AttachNode(*m_pHandleNode);
    if (m_bTowerAttached)
    {
        a_rHero.SetAnimationOwnerDriven(true);
        a_rHero.SetJumpsLocked(true);
        if (const gfx::Clip* pClip = m_pTowerAnims ? m_pTowerAnims->GetEntry(0) : nullptr)
            a_rHero.PlayOwnerAnimation(pClip, CAnimBlendDriver::k_FromFrozenPose, k_fFade);
    }
    SetView(k_TravelView, true);
    m_fViewTime = m_fStretchTime = m_fReleaseTimer = 0.0f;
    m_bJustGrabbed = true;
    PassLead(m_ui8TowerIndex);
    m_GrabEvents.Send(this);
}

void CKHkTelepherTowed::DropHandle(bool a_bAtOnce)
{
    constexpr f32 k_fViewStays = 2.0f;
    CKHeroAccess* pTower = std::exchange(m_pTower, nullptr);
    if (!pTower)
        return;
    m_pHandleNode->UpdateWorldMatrix();
    CSGBranch* pOutside = m_pNode->m_pParent ? m_pNode->m_pParent : Pages().m_pSceneRoot;
    pOutside->AddChildKeepWorld(*m_pHandleNode);
    m_vHandleVelocity = {};
    LetHeroGo(*pTower, *this);
    m_fViewTime = !a_bAtOnce && m_fKeepSectors > 0.0f ? k_fViewStays : 0.0f;
    if (m_fViewTime == 0.0f)
        SetView(k_TravelView, false);
    StopListSound(m_pRopeSounds, 0);
    m_DropEvents.Send(this);
}

// Whoever strikes or takes a hero tells his owner alone: of others the car must find it out.
bool CKHkTelepherTowed::LosesHandle() const
{
    if (m_pTower->IsClimbing() || m_pTower->IsHeld() || m_pTower->IsSuspended())
        return true;
    if (m_bTowerAttached)
        return m_pTower->IsInAir();
    return m_pTower->GetHeldTarget() || m_pTower->GetOwner() || m_pTower->GetAct() == HeroAct::KnockedBack;
}

bool CKHkTelepherTowed::HoldsButton(const CKHeroAccess& a_rHero) const
{
    const auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    return pGame && a_rHero.IsControlled() &&
           pGame->GetPlayerActionHeldTime(m_ui8HoldAction, a_rHero.GetControllingPlayer()) != 0.0f;
}

// On the last metres, by itself.
bool CKHkTelepherTowed::RunsIn() const
{
    return m_fDistance > m_pCable->GetLength() - m_fBrakeDistance;
}

// He holds the button as long as he pulls.
void CKHkTelepherTowed::HearTower(f32 a_fSeconds)
{
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    if (m_bJustGrabbed || !m_pTower->IsControlled() || !pGame)
        return;
    const u8 player = m_pTower->GetControllingPlayer();
    if (m_fReleaseGrace < 0.0f)
    {
        pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachUnlessBusy, player);
        return;
    }
    m_fReleaseTimer = HoldsButton(*m_pTower) ? 0.0f : m_fReleaseTimer + a_fSeconds;
    if (m_fReleaseTimer <= (RunsIn() ? 0.0f : m_fReleaseGrace))
        return;
    DropHandle(false);
    m_Ramp.target *= m_fKeptSpeed;
    m_Ramp.current *= m_fKeptSpeed;
}

void CKHkTelepherTowed::OfferHandle()
{
    const CKHeroAccess* pHero = GetTowingHero();
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    if (!pHero || !pHero->IsControlled() || !pGame ||
        !IsWithinDistance(pHero->GetPosition(), GetGripPlace(), m_fGrabRadius))
        return ShowIcon(nullptr);
    pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachUnlessBusy, pHero->GetControllingPlayer());
    ShowIcon(pHero);
}

void CKHkTelepherTowed::ShowIcon(const CKHeroAccess* a_pHero)
{
    if (!a_pHero)
    {
        if (CKInputIconNodeFx* pIcon = std::exchange(m_pIcon, nullptr))
            pIcon->ReleaseAndStop(this);
        return;
    }
    if (!m_pIcon && Pages().m_pSrvFx)
        m_pIcon = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(m_pIconData, this);
    if (!m_pIcon)
        return;
    CKMatrix place;
    MakeFrameFromAt(place, m_pRopeNode->GetWorldMatrix().at, k_vWorldUp);
    SetMatrixPosition(place, GetGripPlace());
    m_pIcon->m_ui32Player = a_pHero->GetControllingPlayer();
    m_pIcon->PlaceAtMatrix(place);
}

// His steps keep pace with the ground.
void CKHkTelepherTowed::AnimateTower(f32 a_fSeconds)
{
    constexpr f32 k_fFade = 0.2f;
    const u8 row = m_pTower->GetSpeedLevel();
    const f32 madeFor = row != 0 ? m_pTower->GetSpeedRowValue(row) : 0.0f;
    const bool bHasRow = row < CKGrpHeroBase::Get()->GetSpeedRowCount(m_pTower->GetHeroIndex());
    const gfx::Clip* pClip = bHasRow && m_pTowerAnims ? m_pTowerAnims->GetEntry(row) : nullptr;
    if (pClip && pClip != m_pTower->GetAnimation())
        m_pTower->PlayOwnerAnimation(pClip, CAnimBlendDriver::k_FromFrozenPose, k_fFade,
                                     m_pTower->GetAnimationLocalTime());
    else
        m_pTower->AdvanceOwnerAnimationTime(madeFor > 0.0f ? a_fSeconds * m_pTower->GetSpeed() / madeFor : a_fSeconds);
}

// --- The car on its cable. By itself it doesn't roll back into the station, but whoever pulls may bring it there.

void CKHkTelepherTowed::AdvanceAlongCable(f32 a_fSeconds)
{
    constexpr f32 k_fFrictionRate = 60.0f;
    CKVector3 vAlong = FlattenXZ(m_vCableTangent);
    NormalizeVector3(vAlong);
    if (m_pTower)
    {
        const f32 pull = DotVector3(m_pTower->GetPosition() - m_pNode->GetWorldPosition(), vAlong);
        const f32 push = pull * m_fPullGain - m_Ramp.current * m_fPullDamping;
        m_fDistance += Accelerate(m_Ramp.current + push * a_fSeconds, m_fTravelAccel, a_fSeconds);
    }
    else
    {
        const f32 rolls = m_Ramp.target - a_fSeconds * m_vCableTangent.y * m_fSlopeFactor;
        const f32 kept = std::pow(std::clamp(1.0f - m_fFriction, 0.0f, 1.0f), a_fSeconds * k_fFrictionRate);
        const f32 lowest = std::min(m_fDistance, GetStationEnd());
        m_fDistance += Accelerate(rolls * kept, m_fTravelAccel, a_fSeconds);
        if (m_fDistance <= lowest)
        {
            m_fDistance = lowest;
            m_Ramp.current = std::max(m_Ramp.current, 0.0f);
        }
    }
    BrakeAtEnd();
}

void CKHkTelepherTowed::UpdateCarPose(f32 a_fSeconds)
{
    if (m_pTower && m_fMaxPull2 > 0.0f)
    {
        const CKVector3 vPull =
            (m_pTower->GetPosition() - m_pNode->GetWorldPosition()) * (m_fPullImpulse / FastSqrt(m_fMaxPull2));
        m_vSwayImpulse = m_vSwayImpulse + CKVector2{vPull.x, vPull.z};
    }
    Super::UpdateCarPose(a_fSeconds);
    if (m_pHandleNode->IsHidden())
        return;
    if (m_pTower)
        StretchByTower(a_fSeconds);
    else if (GetState() == k_Travelling)
        SwingHandle(a_fSeconds);
    else
        ReturnHandle(a_fSeconds);
    CKVector3 vHandle = m_pHandleNode->GetWorldPosition();
    if (m_pTower) // who moves after it
        vHandle += m_pTower->GetDirection() * (m_pTower->GetSpeed() * a_fSeconds);
    StretchRope(*m_pRopeNode, vHandle, GetHook());
    if (m_pTower && m_pTower->IsAnimationOwnerDriven())
        AnimateTower(a_fSeconds);
}

// A player who sits in it gets off with a jump, if there is ground below. Whoever has just been seated may still press
// what he took to get him in.
bool CKHkTelepherTowed::CanMoveTo(const CKVector3&)
{
    constexpr f32 k_fSettles = 1.5f;
    constexpr CKCollisionFilter k_Filter = {.m_fTolerance1 = 1.0f, .m_fTolerance2 = -1.0f};
    CKGroundHit hit;
    if (m_fRideTime < k_fSettles || !m_pRider || !m_pRider->IsControlled() || m_pRider->AreJumpsLocked() ||
        !m_pRider->IsJumpPressed() || !FindGround(m_pRider->GetPosition(), k_Filter, hit))
        return true;
    LetRiderGo();
    SwitchTo(k_Arrived);
    return false;
}

// --- The rope. It hangs from the car's bottom.

CKVector3 CKHkTelepherTowed::GetHook() const
{
    const CKMatrix& rCar = m_pNode->GetWorldMatrix();
    return rCar.position + rCar.up * m_fRopeLength;
}

// Where one stands who takes the handle.
CKVector3 CKHkTelepherTowed::GetGripPlace() const
{
    return m_pHandleNode->GetWorldPosition() - k_vWorldUp * m_fHandleHeight;
}

void CKHkTelepherTowed::ShowRope(bool a_bOn)
{
    for (CNode* pNode : {m_pRopeNode, m_pHandleNode})
        if (pNode)
            pNode->SetHidden(!a_bOn);
}

void CKHkTelepherTowed::BeginTowing()
{
    CKMatrix place;
    m_pPullPoint->GetWorldPosition(place.position);
    ClearMatrixFlags(place, CKMatrix::k_ui32Identity);
    PlaceInWorld(*m_pHandleNode, place);
    StretchRope(*m_pRopeNode, place.position, GetHook());
    ShowRope(true);
    m_vHandleVelocity = {};
    m_Ramp = {0.0f, m_fTravelAccel, 0.0f};
    PassLead(m_ui8TowerIndex);
}

void CKHkTelepherTowed::StretchByTower(f32 a_fSeconds)
{
    constexpr f32 k_fDeepest = 1.25f, k_fRise = 0.25f;
    const f32 distance2 = LengthSquaredVector3(FlattenXZ(m_pTower->GetPosition() - m_pNode->GetWorldPosition()));
    if (distance2 <= m_fSlack2)
    {
        StopListSound(m_pRopeSounds, 0);
        m_fStretchTime = 0.0f;
        return;
    }
    if (m_pRopeTrail)
        m_pRopeTrail->AddTrailPoint(m_pHandleNode->GetWorldPosition());
    LoopListSound(m_pRopeSounds, 0);
    const f32 span = m_fMaxPull2 - m_fSlack2;
    if (CKSound* pSound = GetListItem(m_pRopeSounds, 0))
        pSound->SetPitch(k_fDeepest + k_fRise * (span > 0.0f ? std::min((distance2 - m_fSlack2) / span, 1.0f) : 1.0f));
    m_fStretchTime += a_fSeconds;
    if (distance2 > m_fMaxPull2 || m_fStretchTime > m_fMaxStretchTime)
        DropHandle(false);
}

// Nobody holds it: it follows the car on a spring, above the ground.
void CKHkTelepherTowed::SwingHandle(f32 a_fSeconds)
{
    constexpr f32 k_fLongestStep = 1.0f / 60.0f, k_fSinks = 3.5f, k_fBelowHook = 0.1f;
    const CKVector3 vHook = GetHook();
    CKVector3 vHandle = m_pHandleNode->GetWorldPosition();
    const f32 steps = std::max(std::ceil(a_fSeconds / k_fLongestStep), 1.0f), time = a_fSeconds / steps;
    for (f32 i = 0.0f; i < steps; ++i)
    {
        const CKVector2 vOff = {vHook.x - vHandle.x, vHook.z - vHandle.z};
        m_vHandleVelocity = m_vHandleVelocity + (vOff * m_fHandleSpring + m_vHandleVelocity * m_fHandleDamping) * time;
        vHandle += CKVector3{m_vHandleVelocity.x, 0.0f, m_vHandleVelocity.y} * time;
    }

    const CKCollisionFilter filter = {.m_fTolerance1 = 2.0f,
                                      .m_fTolerance2 = m_pNode->GetWorldPosition().y - vHandle.y};
    CKGroundHit hit;
    const bool bGround = FindGround(vHandle, filter, hit);
    if (bGround)
    {
        const f32 height = std::min(GetGroundHitPoint(hit, vHandle).y + m_fHandleHeight, vHook.y - k_fBelowHook);
        vHandle.y =
            hit.m_ui32Status == CKGroundHit::k_Below ? MoveTowards(vHandle.y, height, k_fSinks * a_fSeconds) : height;
    }
    else if (m_bHandleOverGround)
        m_vHandleVelocity = {};
    m_bHandleOverGround = bGround;

    CKMatrix place = m_pHandleNode->GetWorldMatrix();
    CKVector3 vUpRope = vHook - vHandle;
    if (NormalizeVector3(vUpRope) > 0.0f)
        MakeFrameFromAtByUp(place, vUpRope, CKVector3(place.right));
    SetMatrixPosition(place, vHandle);
    PlaceInWorld(*m_pHandleNode, place);
}

void CKHkTelepherTowed::ReturnHandle(f32 a_fSeconds)
{
    constexpr f32 k_fSpeed = 10.0f;
    CKVector3 vRest;
    m_pHandleRest->GetWorldPosition(vRest);
    CKMatrix place = m_pHandleNode->GetWorldMatrix();
    SetMatrixPosition(place, MoveTowards(place.position, vRest, k_fSpeed * a_fSeconds));
    PlaceInWorld(*m_pHandleNode, place);
    if (place.position == vRest)
        ShowRope(false);
}
