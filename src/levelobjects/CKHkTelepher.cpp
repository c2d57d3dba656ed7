#include "levelobjects/CKHkTelepher.h"

#include "audio/CKSoundList.h"
#include "camera/CKCameraBeacon.h"
#include "camera/CKCameraSector.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CAnimationDictionary.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CKFlaggedPath.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKMarkerBeacon.h"
#include "world/CKSrvCollision.h"

static const CKClassDescriptor<CKHkTelepher> s_Descriptor;

void CKHkTelepher::Unload()
{
    Super::Unload();
    m_apTravelSectors.clear();
    m_pShadow = nullptr;
}

void CKHkTelepher::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui8HeroIndex, m_fTravelSpeed, m_fTravelAccel, m_fBrakeDistance, m_fArrivalSpeed, m_fRiderStiffness,
                 m_fSwayDamping, m_fSwayStiffness, m_fTravelDrag, m_fSwayLimit, m_fUpSmoothSpeed, m_fHeadingSmoothSpeed,
                 m_fCameraHeight, m_fJumpHeight);
    a_rIo.Unused<f32>();
    a_rIo.Fields(m_fJumpTime, m_fPulleySpeed, m_fSoundVolume, m_vLandingPoint, m_apMeshes, m_apCameraSectors);
    a_rIo.Counted<u32>(m_apTravelSectors);
    a_rIo.Fields(m_pBody, m_pGateNode, m_pDoorNode, m_pPulleyNode, m_pCable, m_pSeat, m_pPullPoint, m_pBoardingPoint,
                 m_pHandleRest, m_pGatePlace, m_pDoorPlace, m_pPulleyPlace, m_pExitPoint, m_pHeroAnims, m_pShadow,
                 m_BoardEvents, m_ReturnEvents, m_ArriveEvents, m_pSounds, m_pTravelBeacon, m_pVolume);
    if (a_rIo.IsReading())
        std::erase(m_apTravelSectors, nullptr);
}

void CKHkTelepher::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSounds, a_pNode);
}

bool CKHkTelepher::IsComplete() const
{
    return m_pNode && m_pBody && m_pCable && m_pSeat && m_pSeat->m_pOwner && m_pBoardingPoint &&
           m_pBoardingPoint->m_pOwner;
}

// --- What it is told, and asked

i32 CKHkTelepher::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    constexpr u32 k_ui32Byte = 0xFF;
    switch (a_ui16Message)
    {
    case k_MsgHeroGrab:
        if (auto* pHero = a_rPayload.GetObject<CKHeroAccess>(); pHero && IsAwake() && GetState() == k_Waiting &&
                                                                IsComplete() &&
                                                                TakeRider(*pHero, CKHeroAccess::k_AttachIdle))
            m_States.SwitchTo(k_Boarding);
        return k_Handled;
    case k_MsgHeroRelease:
        if (!m_pRider || a_rPayload.GetObject<CKHeroAccess>() != m_pRider)
            break;
        LetRiderGo();
        m_States.SwitchTo(k_Arrived);
        return k_Handled;
    case k_MsgSetInService:
        SetInService((a_rPayload.GetValue().m_ui32 & k_ui32Byte) == 1);
        return k_Handled;
    }
    return Super::HandleMessage(a_ui16Message, a_rPayload);
}

// Whoever jumps off already is let go where he lands.
void CKHkTelepher::SetInService(bool a_bOn)
{
    if (a_bOn == m_bInService)
        return;
    m_bInService = a_bOn;
    if (!a_bOn && (GetState() == k_Boarding || GetState() == k_Travelling) && !IsDormant())
        m_States.SwitchTo(k_Returning);
}

i32 CKHkTelepher::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_IsDoing)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKHkTelepher::IsDoing>();
    return 0;
}

bool CKHkTelepher::IsDoing(u32 a_ui32Doing) const
{
    const bool bParked = !m_bInService && GetState() == k_Waiting && m_fGateAngle == k_fGateOpen;
    const Doing eDoing = bParked ? k_Nothing : m_pRider ? k_CarriesHero : k_RunsEmpty;
    return a_ui32Doing == eDoing;
}

// --- Its level and its sector

void CKHkTelepher::Notify(u32)
{
    SetEnabled(false);
}

// The first update opens the gate for good, and without a sound.
void CKHkTelepher::SetEnabled(bool a_bDone)
{
    constexpr f32 k_fNearlyOpen = -179.99f;
    m_bInService = !a_bDone;
    m_fGateAngle = a_bDone ? k_fNearlyOpen : 0.0f;
    m_fDoorAngle = 0.0f;
}

void CKHkTelepher::OnLevelRestart()
{
    Super::OnLevelRestart();
    LetEverybodyGo();
    if (IsDormant() || !IsComplete())
        return;
    if (GetState() != k_Waiting)
        m_States.SwitchTo(k_Waiting);
    PlaceAtStation();
}

void CKHkTelepher::OnHold()
{
    Super::OnHold();
    const bool bCarries = m_pRider;
    LetEverybodyGo();
    if (bCarries)
        m_States.SwitchTo(k_Arrived);
}

void CKHkTelepher::LetEverybodyGo()
{
    LetRiderGo();
    m_ui8NextLeader = k_ui8Nobody;
    LetAllHeroesGo(*this);
    StopListSound(m_pSounds, k_TravelSound);
}

void CKHkTelepher::Activate()
{
    Super::Activate();
    if (!IsComplete())
        return;
    for (CCollisionMeshBase* pMesh : m_apMeshes)
        if (pMesh)
            pMesh->SetEnabled(pMesh != m_apMeshes[k_CarFloor]);
    for (CNode* pNode : {m_pNode, m_pBody, m_pGateNode, m_pDoorNode})
        if (pNode)
            pNode->SetHidden(false);
    if (m_pPulleyNode && m_pPulleyPlace)
        m_pPulleyNode->SetModellingMatrix(m_pPulleyPlace->GetMatrix());
    if (m_pTravelBeacon)
    {
        m_pTravelBeacon->SetActive(false);
        if (m_pTravelBeacon->m_pNode)
            m_pTravelBeacon->m_pNode->SetPosition({0.0f, m_fCameraHeight, 0.0f});
    }
    if (m_pVolume)
    {
        m_pBody->AddChild(*m_pVolume);
        Pages().m_pSrvCollision->EnableVolume(m_pVolume);
    }
    for (const View eView : {k_BoardingView, k_DepartureView, k_TravelView})
        SetView(eView, false);
    PlaceAtStation();
    m_States.SwitchTo(k_Waiting);
    UpdateShadow();
}

// While its scenery is away nobody sees how it gets home.
void CKHkTelepher::Deactivate()
{
    Super::Deactivate();
    LetEverybodyGo();
    RemoveShadow();
    if (!IsComplete())
        return;
    if (GetState() != k_Waiting)
        m_States.SwitchTo(k_Waiting);
    for (CCollisionMeshBase* pMesh : m_apMeshes)
        if (pMesh)
            pMesh->SetEnabled(false);
    for (CNode* pNode : {m_pBody, m_pGateNode, m_pDoorNode})
        if (pNode)
            pNode->SetHidden(true);
    if (!m_pVolume)
        return;
    Pages().m_pSrvCollision->DisableVolume(m_pVolume);
    m_pBody->RemoveChild(*m_pVolume);
}

void CKHkTelepher::SetView(View a_eView, bool a_bOn)
{
    if (m_apCameraSectors[a_eView])
        m_apCameraSectors[a_eView]->SetActive(a_bOn);
    if (a_eView == k_TravelView)
        for (CKCameraSector* pSector : m_apTravelSectors)
            pSector->SetActive(a_bOn);
}

// --- Frame by frame

void CKHkTelepher::Update(const CKTimer& a_rTimer)
{
    if (!IsComplete() || !a_rTimer.IsRunning())
        return;
    const f32 seconds = a_rTimer.FrameTime();
    m_fPrevDistance = m_fDistance;
    if (m_pPulleyNode && m_fPulleySpeed != 0.0f)
        m_pPulleyNode->RotateInPlace(k_vWorldUp, seconds * m_fPulleySpeed);
    if (!m_bInService && GetState() == k_Waiting)
        return OpenForNobody(seconds);
    m_States.Update(a_rTimer);
    if (GetState() != k_Waiting)
    {
        UpdateCarPose(seconds);
        UpdateTravelSound();
        UpdateShadow();
    }
    m_Seat.Update(seconds);
    if (m_pRider && m_pRider->IsAnimationOwnerDriven())
        m_pRider->AdvanceOwnerAnimationTime(seconds);
    m_vSwayImpulse = {};
    HandOverLead();
    UpdateSwitchLock();
}

void CKHkTelepher::OpenForNobody(f32 a_fSeconds)
{
    if (m_fGateAngle == k_fGateOpen)
        return;
    if (m_fGateAngle == 0.0f)
        PlayListSound(m_pSounds, k_GateSound);
    SwingGate(k_fGateOpen, a_fSeconds);
}

void CKHkTelepher::HandOverLead()
{
    CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    const u8 next = std::exchange(m_ui8NextLeader, k_ui8Nobody);
    const CKHeroAccess* pLeader = pTeam ? pTeam->GetLeader() : nullptr;
    const CKHeroAccess* pNext = pTeam ? pTeam->GetHero(next) : nullptr;
    if (pLeader && pNext && pNext != pLeader && !pNext->IsSuspended())
        pTeam->SwitchControl(pLeader->GetHeroIndex(), next, {.m_bBlendCamera = true, .m_bAtOnce = true});
}

void CKHkTelepher::UpdateSwitchLock()
{
    const bool bFree = !m_pRider || (m_ui32Flags & k_FreesSwitching && GetState() == k_Travelling);
    if (CKGrpHeroBase* pTeam = CKGrpHeroBase::Get())
        pTeam->SetHeroSwitchLocked(*this, !bFree);
}
