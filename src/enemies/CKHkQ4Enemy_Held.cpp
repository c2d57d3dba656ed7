#include "enemies/CKHkQ4Enemy.h"

#include "core/CKAngles.h"
#include "core/CKApproach.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpFightZone.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "world/CKSrvCollision.h"

#include <utility>

// In somebody's hands.

// --- What the hero asks for

CKHeroAccess* CKHkQ4Enemy::SetHolder(CKHeroAccess& a_rHero)
{
    if (m_pHolder)
        return m_pHolder;
    m_Run.m_bHoldPending = true;
    m_Run.m_pHolderSeen = &a_rHero;
    return m_pHolder = &a_rHero;
}

void CKHkQ4Enemy::ClearHolder(const CKHeroAccess& a_rHero)
{
    if (m_pHolder != &a_rHero)
        return;
    m_pHolder = nullptr;
    m_Run.m_bHoldPending = false;
    m_ui32Flags &= ~k_HolderAnimates;
}

void CKHkQ4Enemy::SetHeldAnimationDriven(bool a_bOn)
{
    if (m_pHolder)
        m_ui32Flags = a_bOn ? m_ui32Flags | k_HolderAnimates : m_ui32Flags & ~k_HolderAnimates;
}

void CKHkQ4Enemy::OnLiftedByHolder(const CKHeroAccess& a_rHero)
{
    if (m_pHolder != &a_rHero)
        return;
    m_ui32Flags |= k_Lifted;
    SetTrail(k_LiftTrail, true);
}

void CKHkQ4Enemy::SetStrikesWhileCarried(bool a_bOn)
{
    if (a_bOn)
        CreateAttackSphere(k_SwungSphere, 0);
    else
        ReleaseAttackSphere(k_SwungSphere);
}

void CKHkQ4Enemy::ResetPositionFromNode(bool a_bFliesOff)
{
    m_vPosition = m_pNode->GetWorldPosition();
    if (a_bFliesOff)
        FlyOff();
    else
        SetTrail(k_BodyTrail, false);
}

CSGHotSpot* CKHkQ4Enemy::GetHoldAnchor() const
{
    return GetHotSpot(m_ui8Type == k_Thrower ? 10 : IsBarrel() ? 15 : 18);
}

void CKHkQ4Enemy::OnThrownAtTarget(CKHeroAccess& a_rThrower, CKBaseObject* a_pTarget)
{
    LeaveHolder(a_rThrower, k_Thrown, a_pTarget);
}

void CKHkQ4Enemy::OnThrownInDirection(CKHeroAccess& a_rThrower, const CKVector3& a_vDirection)
{
    LeaveHolder(a_rThrower, k_Thrown, nullptr);
    m_vKnockbackDir = a_vDirection;
    NormalizeVector3(m_vKnockbackDir);
}

void CKHkQ4Enemy::OnDroppedOn(CKHeroAccess& a_rThrower, CKBaseObject* a_pObject)
{
    LeaveHolder(a_rThrower, k_Dropped, a_pObject);
}

void CKHkQ4Enemy::LeaveHolder(CKHeroAccess& a_rThrower, u32 a_ui32Flag, CKBaseObject* a_pTarget)
{
    ReleaseFromHolder();
    m_ui32Flags |= a_ui32Flag;
    m_pThrower = &a_rThrower;
    m_pThrowTarget = a_pTarget;
}

void CKHkQ4Enemy::ReleaseFromHolder()
{
    if (m_pHolder)
        m_pHolder->ReleaseActionTarget(this); // which clears it
}

void CKHkQ4Enemy::EnterReleasedState()
{
    const bool bHeld = m_pHolder;
    ReleaseFromHolder();
    m_ui32Flags |= k_Released | k_OutOfPlay;
    if (bHeld)
        m_States.SwitchTo(k_Removed);
}

void CKHkQ4Enemy::PlayListAnimation(u8 a_ui8Index, u32, f32 a_fBlendTime, f32 a_fStartTime)
{
    if (m_pHolder && m_ui32Flags & k_HolderAnimates)
        m_Animation.Play(a_ui8Index, a_fStartTime, a_fBlendTime);
}

void CKHkQ4Enemy::AdvanceHeldAnimation(f32 a_fStep)
{
    if (m_pHolder && m_ui32Flags & k_HolderAnimates)
        m_Animation.Advance(a_fStep);
}

// --- Held

u8 CKHkQ4Enemy::StateHeld(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other)
{
    switch (a_ePhase)
    {
    case Phase::Enter:
        HideEquipment(true);
        DisableVolumeGroup(k_BodyVolumes);
        m_vVelocity = {};
        break;
    case Phase::Update:
        return BeHeld(a_pTimer->FrameTime());
    case Phase::Leave:
        LeaveHands(a_ui8Other);
        break;
    }
    return k_Held;
}

u8 CKHkQ4Enemy::BeHeld(f32 a_fFrameTime)
{
    constexpr std::size_t k_PowerBurst = 5;
    const bool bLifted = m_ui32Flags & k_Lifted;
    if (m_pHolder && !bLifted)
        KeepBeforeHolder(a_fFrameTime);
    else if (m_pHolder && m_pNode->m_pParent != Pages().m_pSceneRoot)
        LieInHands();
    m_pNode->UpdateWorldMatrix();
    const CKVector3 vPlace = m_pNode->GetWorldPosition();
    const CKGrpFightZone* pZone = GetZone();
    if (pZone && !IsPointInBox(pZone->m_ZoneBox, vPlace))
        return k_Removed;
    FindGround(vPlace);
    if (m_ui32Flags & k_FliesOff)
        FollowTrail(k_BodyTrail);
    else if (!bLifted && (m_Run.m_fStunTimer -= a_fFrameTime) <= 0.0f)
        return GetStateAfterHold(); // he has come round
    if (bLifted)
    {
        FollowTrail(k_LiftTrail);
        if (m_pHolder && m_pHolder->HasPower())
        {
            CKVector3 vWay = GetHotSpotPosition(k_ChestSpot) - m_pHolder->GetPosition();
            NormalizeVector3(vWay);
            TriggerEffect(k_PowerBurst, GetHotSpotPosition(k_ChestSpot), vWay);
        }
    }
    if (!m_pHolder)
        return m_ui32Flags & k_Dropped ? u8(k_DroppedOn) : GetStateAfterHold();
    return m_ui32HitPoints == 0 ? k_Dying : k_Held;
}

// A wall between the two: he would stand behind it.
u8 CKHkQ4Enemy::GetStateAfterHold() const
{
    const CKHeroAccess* pHolder = m_Run.m_pHolderSeen;
    CKVector3 vPlace = m_pNode->GetWorldPosition();
    if (pHolder)
        vPlace.y = pHolder->GetPosition().y;
    if (pHolder && IsPathBlocked(pHolder->GetPosition(), vPlace))
        return k_Removed;
    return m_ui32Flags & k_Thrown ? k_InFlight : k_LetGo;
}

// He goes where he is led, on the ground and out of walls.
void CKHkQ4Enemy::KeepBeforeHolder(f32 a_fFrameTime)
{
    constexpr f32 k_fReach = 0.8f, k_fPull = 12.0f, k_fStep = 0.3f, k_fHeight = 1.2f;
    const CKVector3 vHolder = m_pHolder->GetPosition();
    const CKVector3 vFacing = m_pHolder->GetDirection();
    const CKVector3 vRaise = k_vWorldUp * k_fStep;
    CKVector3 vGoal = vHolder + vFacing * k_fReach;
    MoveStepResult result;
    if (Pages().m_pSrvCollision->MoveCircleWithSlide(result, 0.5f * GetCollisionRadius(), k_fHeight, vHolder + vRaise,
                                                     vGoal + vRaise) != MoveStepResult::k_Free)
        vGoal = result.m_vPosition - vRaise;
    m_vPosition = MoveTowards(m_vPosition, vGoal, k_fPull * a_fFrameTime);
    if (FindGround(m_vPosition + vRaise) && m_GroundHit.m_fDistance < 2.0f * k_fStep)
        m_GroundHit.GetWorldPoint(m_vPosition);
    PlaceNode(-vFacing);
}

// Over the hero's head, whichever way his hands are turned.
void CKHkQ4Enemy::LieInHands()
{
    const CSGHotSpot* pGrip = m_pHolder->GetAnchor(CKHeroAccess::k_ui32GripAnchor);
    CKVector3 vGrip;
    if (!m_pNode->m_pParent || !pGrip || !pGrip->GetWorldPosition(vGrip))
        return;
    CKMatrix place;
    MakeFrameFromAt(place, m_pHolder->GetDirection(), k_vWorldUp);
    SetMatrixPosition(place, vGrip);
    CKMatrix toHand;
    InvertMatrix(toHand, m_pNode->m_pParent->GetBoneWorldMatrix(m_pNode->m_ui8BoneIndex));
    ConcatMatrixAfter(place, toHand);
    m_pNode->SetModellingMatrix(place);
}

void CKHkQ4Enemy::LeaveHands(u8 a_ui8Next)
{
    if (a_ui8Next == k_Removed)
        CountDefeat();
    if (a_ui8Next != k_Removed && a_ui8Next != k_InFlight && a_ui8Next != k_DroppedOn && a_ui8Next != k_Dying)
        for (const std::size_t group : {k_SolidVolumes, k_BodyVolumes, k_StruckVolumes})
            EnableVolumeGroup(group);
    ReleaseAttackSphere(k_ThrownSphere);
    ReleaseAttackSphere(k_SwungSphere);
    // From over his head he comes to the hero's feet.
    m_pNode->UpdateWorldMatrix();
    const CKHeroAccess* pHolder = m_Run.m_pHolderSeen;
    const bool bFromAbove = m_ui32Flags & k_Lifted && (a_ui8Next == k_LetGo || a_ui8Next == k_InFlight);
    TakePlaceOfNode(bFromAbove && pHolder ? pHolder->GetPosition() : m_pNode->GetWorldPosition());
    if (m_ui32Flags & k_FliesOff)
        SetTrail(k_BodyTrail, false);
    SetTrail(k_LiftTrail, false);
    m_ui32Flags &= ~(k_Lifted | k_BurstFired);
}

// --- Let go: he staggers back, and so does who has held him

u8 CKHkQ4Enemy::StateReleased(const CKTimer* a_pTimer, Phase a_ePhase, u8)
{
    if (a_ePhase == Phase::Enter)
    {
        HideEquipment(false);
        ReleaseFromHolder();
        CKHeroAccess* pHolder = m_Run.m_pHolderSeen;
        if (pHolder && !pHolder->GetOwner()) // whoever has taken the hero keeps him
            pHolder->QueueHit(this);
        const bool bFirst = pHolder && pHolder->GetHeroKind() == HeroKind::First;
        PlayAnimation(m_Run.m_ui8HeldClips + (bFirst ? 19 : 20), 0.1f, true);
        m_Run.m_fKnockbackSpeed = GetTuning().m_fReleaseSpeed;
        m_Run.m_fKnockbackDecel = GetTuning().m_fReleaseDecel;
        m_vKnockbackDir = -GetFacing();
        m_ui32Flags |= k_OffGraph;
    }
    if (a_ePhase != Phase::Update)
        return k_LetGo;
    const bool bSlides = StepBack(a_pTimer->FrameTime());
    const bool bFalls = bSlides && !IsPathBlocked(m_vPreviousPosition, m_vPosition) && FindGround(m_vPosition) &&
                        m_vPosition.y - GetGroundHeight() >= GetTuning().m_fFallThreshold;
    if (bSlides && !bFalls)
        CommitPosition();
    SyncNode();
    if (bFalls)
        return k_Fall;
    return AnimationEnds(*a_pTimer) ? k_Move : k_LetGo;
}
