#include "levelobjects/collectibles/CKHkQ4Compass.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "hero/CKHeroMoves.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"
#include "render/CAnimBlendDriver.h"
#include "render/CAnimationDictionary.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"

#include <utility>

static const CKClassDescriptor<CKHkQ4Compass> s_Descriptor;

void CKHkQ4Compass::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui8AlphaInRange, m_ui8AlphaOutOfRange, m_fRange, m_fBodyHeight, m_fFacingHeight, m_fPulseRateFar,
                 m_fPulseRateNear, m_fPulseRateEdge, m_fPulseStart, m_fPulseEnd, m_fPulseFullFrom, m_fPulseFullTo,
                 m_fTiltSpeed, m_fTiltAcceleration, m_fTurnSpeed, m_fTurnDeceleration, m_fTurnAcceleration,
                 m_fHeadingJitter);
    a_rIo.Unused<u32>();
    a_rIo.Fields(m_Colour, m_pFacingNode, m_pPulseNode, m_pSoundList, m_pCarrierAnims, m_pRiderAnims, m_pBirdGroup,
                 m_pPlaceFx, m_pVanishFx, m_Events, m_pSekensLauncher);
}

// Somebody more important wants one of the two.
i32 CKHkQ4Compass::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgHeroRelease)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    SetVisible(false, false);
    return k_Handled;
}

i32 CKHkQ4Compass::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_IsVisible)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKHkQ4Compass::IsVisible>();
    return 0;
}

void CKHkQ4Compass::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSoundList, a_pNode);
}

void CKHkQ4Compass::OnLevelStart()
{
    m_eStep = Step::Off;
    SetNodesHidden(true);
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    if (CKQ4GameManager* pGame = CKQ4GameManager::Get(); pGame && pHeroes && !pHeroes->IsEventMode() && m_pNode)
        pGame->m_pCompass = this;
}

void CKHkQ4Compass::SetVisible(bool a_bVisible, bool a_bAtOnce)
{
    if (a_bVisible == IsVisible())
        return;
    if (!a_bVisible)
        PutAway(a_bAtOnce);
    else if (const Team team = GetTeam())
        TakeOut(team);
}

void CKHkQ4Compass::Update(const CKTimer& a_rTimer)
{
    if (!IsVisible())
        return;
    const Team team = GetTeam();
    if (!CanGoOn(team))
        PutAway(true);
    else if (m_eStep == Step::Gathering)
        Gather(team, a_rTimer.FrameTime());
    else
        Point(team, a_rTimer.FrameTime());
}

// --- The two heroes

CKHkQ4Compass::Team CKHkQ4Compass::GetTeam()
{
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    return pHeroes && !pHeroes->IsEventMode() ? Team{pHeroes->GetHero(1), pHeroes->GetHero(2)} : Team{};
}

// Who carries the other one is nobody's, so nobody tells of him.
bool CKHkQ4Compass::CanGoOn(const Team& a_rTeam) const
{
    return a_rTeam && a_rTeam.m_pRider->GetOwner() == this && a_rTeam.m_pCarrier->IsAwake();
}

void CKHkQ4Compass::TakeOut(const Team& a_rTeam)
{
    constexpr f32 k_fFade = 0.3f;
    CKHeroAccess &rCarrier = *a_rTeam.m_pCarrier, &rRider = *a_rTeam.m_pRider;
    for (const CKHeroAccess* pHero : {&rCarrier, &rRider})
        if (!pHero->CanAttachTo(*this, CKHeroAccess::k_AttachIdle))
            return;
    rCarrier.AttachToOwner(*this, CKHeroAccess::k_AttachIdle);
    rRider.AttachToOwner(*this, CKHeroAccess::k_AttachIdle);
    rCarrier.SetMovementOwnerDriven(true);
    rCarrier.SetOwnerSpeed(0.0f);
    rCarrier.SetWantedSpeed(0.0f);
    rCarrier.SetAnimationOwnerDriven(true);
    if (m_pCarrierAnims)
        rCarrier.PlayOwnerAnimation(m_pCarrierAnims->GetEntry(k_TakesOut), CAnimBlendDriver::k_FromFrozenPose,
                                    k_fFade);
    rRider.SetMovementOwnerDriven(true);
    CallRider(a_rTeam);
    m_eStep = Step::Gathering;
}

void CKHkQ4Compass::PutAway(bool a_bAtOnce)
{
    const bool bPointed = std::exchange(m_eStep, Step::Off) == Step::Pointing;
    if (!a_bAtOnce)
        PlayListSound(m_pSoundList, k_PutAway);
    if (!a_bAtOnce && bPointed && m_pVanishFx)
        m_pVanishFx->StartBurst(m_pNode->GetPosition());
    SetNodesHidden(true);
    const Team team = GetTeam();
    if (team.m_pCarrier)
        team.m_pCarrier->SetCarriesCompanion(false);
    if (team.m_pCarrier && team.m_pCarrier->GetOwner() == this)
        team.m_pCarrier->DetachFromOwner();
    if (!team.m_pRider || team.m_pRider->GetOwner() != this)
        return;
    if (team.m_pRider->m_pNode->m_pParent != Pages().m_pSceneRoot)
        Pages().m_pSceneRoot->AddChildKeepWorld(*team.m_pRider->m_pNode);
    team.m_pRider->DetachFromOwner();
    if (bPointed)
        team.m_pRider->CancelJump();
}

// --- The companion hops onto the hand

void CKHkQ4Compass::CallRider(const Team& a_rTeam)
{
    constexpr f32 k_fBefore = 1.5f;
    const CKVector3 vAhead = a_rTeam.m_pCarrier->GetDirection();
    a_rTeam.m_pRider->StartOwnerPathMove(a_rTeam.m_pCarrier->GetPosition() + vAhead * k_fBefore, -vAhead, 0.0f, true);
    m_bHopping = false;
}

static CKVector3 FindHand(const CKHeroAccess& a_rCarrier)
{
    CKVector3 vHand = a_rCarrier.GetPosition() + k_vWorldUp * a_rCarrier.GetHeight();
    if (const CSGHotSpot* pHand = a_rCarrier.GetAnchor(CKHeroAccess::k_ui32GripAnchor))
        pHand->GetWorldPosition(vHand);
    return vHand;
}

void CKHkQ4Compass::Gather(const Team& a_rTeam, f32 a_fFrameTime)
{
    constexpr f32 k_fFade = 0.2f;
    CKHeroAccess& rCarrier = *a_rTeam.m_pCarrier;
    const gfx::Clip* pHoldsOut = m_pCarrierAnims ? m_pCarrierAnims->GetEntry(k_HoldsOut) : nullptr;
    const bool bHoldsOut = rCarrier.GetAnimation() == pHoldsOut;
    if (!bHoldsOut && rCarrier.IsAnimationEnding(a_fFrameTime))
        rCarrier.SetOwnerAnimationNow(pHoldsOut);
    else if (!bHoldsOut || !rCarrier.IsAnimationEnding(a_fFrameTime)) // then the hand stays there
        rCarrier.AdvanceOwnerAnimationTime(a_fFrameTime);
    if (!bHoldsOut)
    {
        a_rTeam.m_pRider->UpdateOwnerPathMove();
        return;
    }
    if (!m_bHopping)
        return HopOn(a_rTeam);
    if (a_rTeam.m_pRider->IsOwnerTrajectoryRunning())
        return;
    if (a_rTeam.m_pRider->GetOwnerTrajectoryValue() < 1.0f) // somebody has put him elsewhere
        return CallRider(a_rTeam);
    StartPointing(a_rTeam);
    rCarrier.PlayOwnerAnimation(m_pCarrierAnims ? m_pCarrierAnims->GetEntry(k_Holds) : nullptr,
                                CAnimBlendDriver::k_FromFrozenPose, k_fFade);
}

// Once he is near enough.
void CKHkQ4Compass::HopOn(const Team& a_rTeam)
{
    constexpr f32 k_fNear = 1.0f, k_fArc = 1.0f, k_fSeconds = 0.5f, k_fTurnsFrom = 0.8f;
    CKHeroAccess& rRider = *a_rTeam.m_pRider;
    const CKVector3 vStart = rRider.GetPosition(), vHand = FindHand(*a_rTeam.m_pCarrier);
    if (DistanceVector3(vStart, vHand) > k_fNear && !rRider.UpdateOwnerPathMove())
        return;
    CKHeroTrajectory way;
    way.m_avPoints = {vStart, vStart + k_vWorldUp * k_fArc, vHand + k_vWorldUp * k_fArc, vHand};
    way.m_vEndDirection = a_rTeam.m_pCarrier->GetDirection();
    way.m_fDuration = k_fSeconds;
    way.m_fTurnStart = k_fTurnsFrom;
    way.m_bJump = true;
    rRider.StartOwnerTrajectory(way);
    m_bHopping = true;
}

void CKHkQ4Compass::StartPointing(const Team& a_rTeam)
{
    constexpr f32 k_fFade = 0.2f;
    CKHeroAccess& rRider = *a_rTeam.m_pRider;
    m_eStep = Step::Pointing;
    rRider.SetTurningLocked(true);
    rRider.SetCollisionVolumesRemoved(true); // he would push her along
    rRider.SetPlacementOwnerDriven(true);
    rRider.SetAnimationOwnerDriven(true);
    if (m_pRiderAnims)
        rRider.PlayOwnerAnimation(m_pRiderAnims->GetEntry(k_Lands), CAnimBlendDriver::k_FromFrozenPose, k_fFade);
    if (CSGHotSpot* pHand = a_rTeam.m_pCarrier->GetAnchor(CKHeroAccess::k_ui32GripAnchor))
        pHand->AttachNode(*rRider.m_pNode);
    rRider.m_pNode->UpdateWorldMatrix();
    const CKVector3 vFeet = rRider.m_pNode->GetWorldPosition();

    m_Heading = {m_fTurnAcceleration, m_fTurnDeceleration, m_fTurnSpeed};
    m_Tilt = {.targetSpeed = m_fTiltSpeed, .acceleration = m_fTiltAcceleration};
    m_fPulsePhase = m_fPulseStart;
    m_bPulseBegins = true;
    for (CNode* pNode : {m_pNode, m_pFacingNode, m_pPulseNode})
        Colour(pNode, m_Colour.a);
    PlaceNodes(vFeet);
    SetNodesHidden(false);
    PlayListSound(m_pSoundList, k_Placed);
    if (m_pPlaceFx)
        m_pPlaceFx->StartBurst(m_pNode->GetPosition());
    m_Events.Send(this);
    if (m_pSekensLauncher && m_pBirdGroup && !m_pBirdGroup->HasCagedBirds() && m_pSekensLauncher->IsSekensIdle(0))
        m_pSekensLauncher->PlaySekens(0);
}
