#include "mechanisms/CKHkOrientableMirror.h"

#include "audio/CKSoundList.h"
#include "camera/CKCameraSector.h"
#include "camera/CKCameraTrackBase.h"
#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "fx/CKFxBase.h"
#include "fx/CKFxDataBase.h"
#include "fx/signs/CKInputIconFx.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkLightRay.h"
#include "mechanisms/CKLightMecaCpnt.h"
#include "render/CAnimationDictionary.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "render/NodeAlpha.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CKSrvCollision.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkOrientableMirror> s_Descriptor;

CKHkOrientableMirror::CKHkOrientableMirror() = default;

void CKHkOrientableMirror::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u8 heroes = u8(std::min(m_ppGrabHotSpots.size(), m_ppHeroAnims.size()));
    a_rIo.Fields(m_pRay, m_pLitNode, m_pTiltNode, m_pPanNode, m_pPanCrankNode, m_pTiltCrankNode, m_pLitNode2, heroes,
                 m_pStandHotSpot);
    a_rIo.Elements(m_ppGrabHotSpots, heroes);
    a_rIo.Fields(m_pPanCrankHotSpot, m_pTiltCrankHotSpot, m_pVolume1, m_pVolume2, m_fUseRadius, m_fMaxTurnSpeed,
                 m_fTiltRange, m_fPanRange, m_pCameraSector, m_fCameraReach, m_pSounds, m_AlignedEvents, m_LostEvents,
                 m_GrabEvents, m_ReleaseEvents);
    a_rIo.Elements(m_ppHeroAnims, heroes);
    a_rIo.Fields(m_fBlockSize, m_fRetargetThreshold, m_fReturnSpeedLimit, m_fTurnAccel, m_fTurnBrake, m_fReservedValue,
                 m_ui8DeadZone, m_fMinStickSpeed, m_fMaxStickSpeed, m_fSnapHoldTime, m_pLitFxData1, m_pLitFxData2,
                 m_pFlareNode, m_fGlowPeriod);
    a_rIo.Counted<u32>(m_pGlowKeys);
    a_rIo.Fields(m_pPrompts, m_fMarkerReach, m_fMarkerBackOff, m_bResetOnRelease, m_fEnabledTilt, m_fEnabledPan,
                 m_pIconFxData, m_pSekensLauncher);
}

void CKHkOrientableMirror::UnloadMecaData()
{
    m_ppGrabHotSpots.clear();
    m_ppHeroAnims.clear();
    m_pGlowKeys.clear();
}

void CKHkOrientableMirror::Notify(u32 a_ui32Kind)
{
    if (a_ui32Kind == 0)
        SetEnabled(false);
}

void CKHkOrientableMirror::SetEnabled(bool a_bDone)
{
    m_Pan.Set(a_bDone ? m_fEnabledPan : 0.0f);
    m_Tilt.Set(a_bDone ? m_fEnabledTilt : 0.0f);
}

i32 CKHkOrientableMirror::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgSwitchOn:
        if (const auto* pContact = a_rPayload.GetRecord<CKLightContact>())
            return TakeLight(*pContact);
        return k_NotHandled;
    case k_MsgSwitchOff:
        if (const auto* pLanding = a_rPayload.GetRecord<CKLightLanding>())
        {
            TakeLanding(pLanding->m_pPoint);
            return k_Handled;
        }
        return k_NotHandled;
    case k_MsgHeroGrab:
        if (auto* pHero = a_rPayload.GetObject<CKHeroAccess>(); pHero && !m_pHero)
            TakeHero(*pHero);
        return k_Handled;
    case k_MsgHeroRelease:
        PutDown();
        m_StateSwitch.SwitchTo(k_Idle);
        return k_Handled;
    case k_MsgLetGo:
        if (m_StateSwitch.m_ui8Current == k_Approach)
            m_StateSwitch.SwitchTo(k_Idle); // he isn't there yet
        else if (m_pHero && m_StateSwitch.m_ui8Current != k_Release)
            m_StateSwitch.SwitchTo(k_Release);
        return k_Handled;
    case k_MsgGetPrompt:
        if (auto* pPrompt = a_rPayload.GetRecord<CKPromptRequest>(); pPrompt && m_pPrompts)
            pPrompt->m_pPrompt =
                const_cast<CKLocText*>(m_pPrompts->GetText(m_StateSwitch.m_ui8Current == k_Operate ? 1 : 0));
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

i32 CKHkOrientableMirror::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind == 0 && a_rDescriptor.m_ui32Number == k_IsTurned)
        a_rDescriptor.SetBoolCallback<&CKHkOrientableMirror::IsTurned>();
    else if (a_ui32Kind == 0 && a_rDescriptor.m_ui32Number == k_TurningHero)
        a_rDescriptor.SetIntCallback<&CKHkOrientableMirror::GetTurningHero>();
    else
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    return 0;
}

i32 CKHkOrientableMirror::GetTurningHero() const
{
    return m_pHero ? m_pHero->GetHeroIndex() : -1;
}

// --- Its level and its sector

void CKHkOrientableMirror::OnLevelStart()
{
    m_pIconFx = nullptr;
    OnLevelRestart();
}

void CKHkOrientableMirror::OnLevelRestart()
{
    m_pIconFx = nullptr;
    m_apLitFx[0] = m_apLitFx[1] = nullptr;
    Super::OnLevelRestart();
    LoseLight();
    if (!IsDormant())
        m_StateSwitch.SwitchTo(k_Idle);
}

void CKHkOrientableMirror::Activate()
{
    Super::Activate();
    if (!m_pNode || !m_pPanNode || !m_pTiltNode)
        return;
    m_PanRest = m_pPanNode->m_Frame.m_Modelling;
    m_TiltRest = m_pTiltNode->m_Frame.m_Modelling;
    m_vBlockedPos = m_pNode->GetWorldPosition();
    for (CKBoundingVolumeBase* pVolume : {m_pVolume1, m_pVolume2})
        if (pVolume)
        {
            m_pNode->AddChild(*pVolume);
            Pages().m_pSrvCollision->EnableVolume(pVolume);
        }
    ShowLight(false);
    m_StateSwitch.SwitchTo(k_Idle);
    PlaceNodes();
}

void CKHkOrientableMirror::Deactivate()
{
    Super::Deactivate();
    LoseLight();
    m_StateSwitch.SwitchTo(k_Idle);
    ShowUseIcon(nullptr);
    if (m_pLightCpnt)
        m_pLightCpnt->HideEndMarker(*this);
    if (!m_pNode || !m_pPanNode || !m_pTiltNode)
        return;
    BlockCells(false);
    m_pPanNode->SetModellingMatrix(m_PanRest);
    m_pTiltNode->SetModellingMatrix(m_TiltRest);
    for (CKBoundingVolumeBase* pVolume : {m_pVolume1, m_pVolume2})
        if (pVolume)
        {
            Pages().m_pSrvCollision->DisableVolume(pVolume);
            m_pNode->RemoveChild(*pVolume);
        }
}

void CKHkOrientableMirror::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSounds, a_pNode);
}

// Friends keep off it, wherever it has gone.
void CKHkOrientableMirror::BlockCells(bool a_bOn)
{
    CKSrvPathFinding* pPaths = Pages().m_pSrvPathFinding;
    if (!pPaths)
        return;
    pPaths->BlockPathAreaAt(m_vBlockedPos, 0.5f * m_fBlockSize, false);
    m_vBlockedPos = m_pNode->GetWorldPosition();
    if (a_bOn)
        pPaths->BlockPathAreaAt(m_vBlockedPos, 0.5f * m_fBlockSize, true);
}

// --- Frame by frame

void CKHkOrientableMirror::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode || !m_pPanNode || !m_pTiltNode || !a_rTimer.IsRunning())
        return;
    const f32 seconds = a_rTimer.FrameTime();
    if (m_pHero && m_pHero->GetOwner() != this)
        m_StateSwitch.SwitchTo(k_Idle);
    m_StateSwitch.Update(a_rTimer);
    UpdateTurning(seconds);
    BlockCells(true);
    UpdateGlow(seconds);
    UpdateEndMarker();
    FollowWithCamera(seconds);
}

// --- Light comes and goes

i32 CKHkOrientableMirror::TakeLight(const CKLightContact& a_rContact)
{
    if (a_rContact.m_eKind == CKLightContact::Kind::Leaves)
    {
        if (m_pSource && a_rContact.m_pSender == m_pSource)
        {
            LoseLight();
            m_OffEvents.Send(this);
        }
        return k_Handled;
    }
    if (!m_pRay || !a_rContact.m_pSender || m_pSource ||
        (a_rContact.m_eKind == CKLightContact::Kind::Arrives && !IsReachedBy(*a_rContact.m_pSender)))
        return k_NotHandled;
    m_pSource = a_rContact.m_pSender;
    SetLightFlag(k_Lit, true);
    ShowLight(true);
    m_pRay->SwitchOn();
    m_OnEvents.Send(this);
    return k_Handled;
}

void CKHkOrientableMirror::LoseLight()
{
    CKHkLightBase* pSource = std::exchange(m_pSource, nullptr);
    ResetLightState();
    ShowLight(false);
    if (m_pRay)
        m_pRay->SwitchOff();
    if (pSource)
        TellDropped(*pSource);
}

void CKHkOrientableMirror::ShowLight(bool a_bOn)
{
    for (CNode* pNode : {m_pLitNode, m_pLitNode2, m_pFlareNode})
        if (pNode)
            pNode->SetHidden(!a_bOn);
    a_bOn ? StartLitEffects() : StopLitEffects();
}

void CKHkOrientableMirror::StartLitEffects()
{
    if (!m_apLitFx[0] && m_pLitFxData1 && m_pTiltNode)
        m_apLitFx[0] = TakeEffectAt(m_pLitFxData1, *m_pTiltNode);
    if (!m_apLitFx[1] && m_pLitFxData2 && m_pRay && m_pRay->m_pNode)
        m_apLitFx[1] = TakeEffectAt(m_pLitFxData2, *m_pRay->m_pNode);
}

void CKHkOrientableMirror::StopLitEffects()
{
    for (CKFxBase*& rpEffect : m_apLitFx)
        if (rpEffect)
            std::exchange(rpEffect, nullptr)->ReleaseAndStop(this);
}

void CKHkOrientableMirror::UpdateGlow(f32 a_fSeconds)
{
    if (!IsLit() || m_fGlowPeriod <= 0.0f)
        return;
    m_fGlowTime = std::fmod(m_fGlowTime + a_fSeconds, m_fGlowPeriod);
    SetChildrenAlpha(m_pLitNode, u8(254.0f * GetGlow(m_pGlowKeys, m_fGlowTime)));
}

// While somebody turns it, what the light meets counts.
void CKHkOrientableMirror::TakeLanding(const CKVector3* a_pPoint)
{
    if (!a_pPoint || !m_pHero)
    {
        m_bSnapPending = false;
        if (std::exchange(m_bAligned, false) && m_pHero)
            m_LostEvents.Send(this);
        return;
    }
    if (!IsAimFree() && m_pPanNode && m_pTiltNode)
    {
        const Angles angles = FindAnglesTo(*a_pPoint);
        m_Pan.m_Angle.target = angles.m_fPan;
        m_Tilt.m_Angle.target = angles.m_fTilt;
        m_bSnapPending = true;
        if (!m_Pan.HasArrived() || !m_Tilt.HasArrived())
        {
            m_bAligned = false;
            return;
        }
    }
    if (!std::exchange(m_bAligned, true))
        m_AlignedEvents.Send(this);
}

void CKHkOrientableMirror::UpdateEndMarker()
{
    if (!m_pLightCpnt || !m_pRay || !m_pRay->m_pNode)
        return;
    if (!m_pHero || !m_pHero->IsControlled() || !m_pRay->IsOn())
        return m_pLightCpnt->HideEndMarker(*this);
    const CKMatrix& rRay = m_pRay->m_pNode->GetWorldMatrix();
    CKVector3 vWay = rRay.up;
    NormalizeVector3(vWay);
    CKMatrix place;
    if (!MakeFrameFromAt(place, -vWay, k_vWorldUp))
        MakeFrameFromAt(place, -vWay, {1.0f, 0.0f, 0.0f});
    place.position = rRay.position + vWay * std::min(m_pRay->GetLength() - m_fMarkerBackOff, m_fMarkerReach);
    m_pLightCpnt->ShowEndMarker(*this, place);
}

// The view goes with the light.
void CKHkOrientableMirror::FollowWithCamera(f32 a_fSeconds)
{
    constexpr f32 k_fSpeed = 20.0f;
    const CKSrvCamera* pCameras = Pages().m_pSrvCamera;
    if (!m_pHero || !m_pHero->IsControlled() || !m_pRay || !m_pRay->m_pNode || !m_pCameraSector || !pCameras ||
        pCameras->m_pCurrentSector != m_pCameraSector ||
        std::ranges::count(m_pCameraSector->m_apCameras, pCameras->m_pCurrentCamera) == 0)
        return;
    const CKMatrix place = FindMirrorPlace({GetPan(), GetTilt()});
    const CKVector3 vEnd = place.position + place.at * std::min(m_pRay->GetLength(), m_fCameraReach);
    CKVector3& rvPoint = pCameras->m_pCurrentCamera->m_v3TargetPoint;
    rvPoint = MoveTowards(rvPoint, vEnd, a_fSeconds * k_fSpeed);
}
