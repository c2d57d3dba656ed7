#include "mechanisms/CKHkPushKillObject.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "camera/CKCameraTrackBase.h"
#include "camera/CKSrvCamera.h"
#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKParticlesEffectFx.h"
#include "fx/effects/CKSparkFx.h"
#include "hero/CKHeroAccess.h"
#include "hero/CKHitRecords.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CNode.h"
#include "world/CKSrvCollision.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkPushKillObject> s_Descriptor;

void CKHkPushKillObject::Key::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fTime, m_fOffset);
}

void CKHkPushKillObject::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Unused<CKBaseObject*>();
    a_rIo.Fields(m_HitEvents);
    a_rIo.Counted<u32>(m_aKeys);
    a_rIo.Fields(m_pSounds, m_bSpins, m_fSpinMaxSpeed, m_fSpinAcceleration, m_ui8CycleAxis, m_ui8TravelAxis,
                 m_fTravelDistance, m_fTravelSpeed, m_fTravelAcceleration, m_ui8StartOptions, m_pKillVolume,
                 m_ui8Damage, m_afKnockBack);
    a_rIo.Unused<CKVector3>();
    a_rIo.Fields(m_afEndDistances, m_pSparkFxData, m_pParticlesFxData, m_pHitFxData, m_pHitParticlesFxData,
                 m_fRampStart, m_fRampEnd, m_fRampFraction, m_fLowPitch, m_fPitch, m_pHitCamera, m_fHitCameraBlend);
}

void CKHkPushKillObject::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Level)
        SetEnabled(false);
}

void CKHkPushKillObject::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSounds, a_pNode);
}

// --- What it is told and asked

i32 CKHkPushKillObject::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    const i32 base = Super::HandleMessage(a_ui16Message, a_rPayload);
    switch (a_ui16Message)
    {
    case k_MsgSwitchOn:
    case k_MsgSwitchOff:
        m_bEnabled = a_ui16Message == k_MsgSwitchOn;
        break;
    case k_MsgGetHit:
        if (auto* pHit = a_rPayload.GetRecord<CKHitQuery>())
            Strike(*pHit);
        break;
    case k_MsgCameraReleased:
        m_fCameraTime = 0.0f;
        break;
    default:
        return base;
    }
    return CombineMessageResults(base, k_Handled);
}

i32 CKHkPushKillObject::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsOn)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKHkPushKillObject::IsEnabled>();
    return 0;
}

void CKHkPushKillObject::SetEnabled(bool a_bDone)
{
    m_bEnabled = m_ui8StartOptions & (a_bDone ? k_OnWhenDone : k_OnWhenUndone);
}

// --- Its life

void CKHkPushKillObject::Reset()
{
    m_fCycleTime = m_fPreviousOffset = m_fOffset = 0.0f;
    m_fSpinAngle = m_fSpinSpeed = m_fTravelCurrentSpeed = 0.0f;
    m_fTravelOffset = m_fTravelDistance;
    m_pSparkFx = nullptr;
    m_pParticlesFx = nullptr;
}

void CKHkPushKillObject::OnLevelRestart()
{
    const bool bThere = m_pNode && !IsDormant();
    if (bThere)
    {
        EndRun();
        LeaveCamera();
    }
    Reset();
    if (bThere)
        Place();
}

void CKHkPushKillObject::Activate()
{
    Super::Activate();
    if (!m_pNode)
        return;
    Reset();
    const CKSound* pRun = GetListItem(m_pSounds, k_RunsSound);
    const f32 variation = pRun ? pRun->m_fPitchVariation : 0.0f;
    m_fHighPitch = m_fPitch + variation * (1.0f - 2.0f * RandFraction());
    m_Home = m_pNode->m_Frame.m_Modelling;
    if (m_pKillVolume)
        m_pNode->AddChild(*m_pKillVolume);
    SetVolumeOn(m_bEnabled);
    Place();
}

void CKHkPushKillObject::Deactivate()
{
    Super::Deactivate();
    if (!m_pNode)
        return;
    EndRun();
    LeaveCamera();
    SetVolumeOn(false);
    m_pNode->SetModellingMatrix(m_Home);
}

void CKHkPushKillObject::SetVolumeOn(bool a_bOn)
{
    if (std::exchange(m_bVolumeOn, a_bOn) == a_bOn)
        return;
    if (a_bOn)
        Pages().m_pSrvCollision->EnableVolume(m_pKillVolume);
    else
        Pages().m_pSrvCollision->DisableVolume(m_pKillVolume);
}

// --- Its round

bool CKHkPushKillObject::IsDrawnIn() const
{
    return !m_bEnabled && m_fTravelDistance != 0.0f && m_fTravelOffset == m_fTravelDistance;
}

void CKHkPushKillObject::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode || !a_rTimer.IsRunning())
        return;
    const f32 seconds = a_rTimer.FrameTime();
    if (m_fCameraTime > 0.0f && (m_fCameraTime -= seconds) <= 0.0f)
        LeaveCamera();
    if (IsDrawnIn())
        return SetVolumeOn(false);

    if (m_bEnabled)
        SetVolumeOn(true);
    bool bRuns = false;
    if (m_bEnabled && m_fTravelOffset != 0.0f)
    {
        UpdateTravel(seconds);
        EndRun();
    }
    else if (m_bEnabled || m_fCycleTime != 0.0f) // it ends its round in any case
    {
        bRuns = UpdateSpin(seconds) || !m_bEnabled;
        if (bRuns)
            UpdateCycle(seconds);
    }
    else if (UpdateSpin(seconds))
    {
        UpdateTravel(seconds);
        SetVolumeOn(false);
        EndRun();
    }
    Place();
    if (bRuns)
        ShowRun();
}

CKVector3 CKHkPushKillObject::GetAxis(u32 a_ui32Axis) const
{
    CKVector3 vAxis = a_ui32Axis == 0 ? m_Home.right : a_ui32Axis == 1 ? m_Home.up : m_Home.at;
    NormalizeVector3(vAxis);
    return vAxis;
}

void CKHkPushKillObject::Place()
{
    CKMatrix place = m_Home;
    if (m_bSpins)
        RotateMatrixInPlace(place, GetAxis(2), m_fSpinAngle);
    SetMatrixPosition(place, m_Home.position + GetAxis(m_ui8CycleAxis) * m_fOffset +
                                 GetAxis(m_ui8TravelAxis) * m_fTravelOffset);
    m_pNode->SetModellingMatrix(place);
}

// Up to its speed, or down to rest. It jumps by quarters, after which it looks the same: so it seems faster than any
// picture can show.
bool CKHkPushKillObject::UpdateSpin(f32 a_fSeconds)
{
    constexpr f32 k_fQuarter = 90.0f;
    if (!m_bSpins)
        return true;
    const f32 wanted = m_bEnabled || m_fCycleTime != 0.0f ? m_fSpinMaxSpeed : 0.0f;
    m_fSpinSpeed = MoveTowards(m_fSpinSpeed, wanted, a_fSeconds * m_fSpinAcceleration);
    m_fSpinAngle -= a_fSeconds * m_fSpinSpeed;
    if (m_fSpinSpeed != 0.0f)
        m_fSpinAngle += k_fQuarter * f32(RandInt() * 4 >> 15);
    m_fSpinAngle = std::fmod(m_fSpinAngle, 4.0f * k_fQuarter);
    return m_fSpinSpeed == wanted;
}

void CKHkPushKillObject::UpdateTravel(f32 a_fSeconds)
{
    const f32 from = m_bEnabled ? m_fTravelDistance : 0.0f, to = m_fTravelDistance - from;
    if (from != to && m_fTravelOffset == from)
        PlayListSound(m_pSounds, k_MovesSound);
    CKApproachAccel travel = {to, m_fTravelSpeed, m_fTravelCurrentSpeed, m_fTravelAcceleration, m_fTravelOffset};
    m_fTravelOffset = ApproachValueAccelerated(travel, a_fSeconds);
    m_fTravelCurrentSpeed = travel.speed;
}

void CKHkPushKillObject::UpdateCycle(f32 a_fSeconds)
{
    m_fPreviousOffset = m_fOffset;
    m_fCycleTime += a_fSeconds;
    const f32 round = m_aKeys.empty() ? 0.0f : m_aKeys.back().m_fTime;
    if (m_fCycleTime >= round)
        m_fCycleTime = m_bEnabled && round > 0.0f ? std::fmod(m_fCycleTime, round) : 0.0f;
    m_fOffset = FindOffset();
}

f32 CKHkPushKillObject::FindOffset() const
{
    for (std::size_t i = m_aKeys.size(); i-- > 0;)
        if (const Key& rKey = m_aKeys[i]; rKey.m_fTime <= m_fCycleTime)
        {
            if (i + 1 == m_aKeys.size())
                return rKey.m_fOffset;
            const Key& rNext = m_aKeys[i + 1];
            return std::lerp(rKey.m_fOffset, rNext.m_fOffset,
                             (m_fCycleTime - rKey.m_fTime) / (rNext.m_fTime - rKey.m_fTime));
        }
    return 0.0f;
}

// --- What one sees and hears

void CKHkPushKillObject::Whine()
{
    constexpr f32 k_fMostDrag = 2.0f;
    const f32 width = (m_fRampEnd - m_fRampStart) * m_fRampFraction;
    const f32 fromStart = std::abs(m_fRampStart - m_fOffset), toEnd = m_fRampEnd - m_fOffset;
    const f32 ease = width <= 0.0f ? 1.0f : fromStart < width ? fromStart / width : std::min(toEnd / width, 1.0f);
    if (CKSound* pRun = GetListItem(m_pSounds, k_RunsSound))
        pRun->SetPitch(std::max(m_fLowPitch, std::min(std::lerp(m_fLowPitch, m_fHighPitch, ease), m_fHighPitch)));
    if (m_pSparkFxData)
        m_pSparkFxData->m_fDrag = k_fMostDrag * (1.0f - ease);
}

void CKHkPushKillObject::ShowRun()
{
    const u32 axis = std::min<u32>(m_ui8CycleAxis, u32(m_afEndDistances.size()) - 1);
    const bool bForth = m_fOffset > m_fPreviousOffset;
    const CKVector3 vEnd = GetAxis(axis) * (bForth ? m_afEndDistances[axis] : -m_afEndDistances[axis]);
    CKMatrix place = m_Home, offset;
    if (bForth) // half a turn about its at
    {
        place.right = -place.right;
        place.up = -place.up;
    }
    SetMatrixPosition(place, m_pNode->GetPosition() + vEnd);
    SetMatrixPosition(offset, InverseTransformPoint(m_pNode->m_Frame.m_Modelling, place.position));

    CKSrvFx* pEffects = Pages().m_pSrvFx;
    if (m_pSparkFxData && pEffects)
    {
        m_pSparkFxData->m_Placement = place;
        if (!m_pSparkFx)
            m_pSparkFx = pEffects->Take<CKSparkNodeFx>(m_pSparkFxData, this);
        if (m_pSparkFx)
            m_pSparkFx->SetPlacement(place, this);
    }
    if (m_pParticlesFxData && pEffects)
    {
        m_pParticlesFxData->m_ui8ParticleFlags |= CKParticlesEffectFxData::k_OnTarget;
        m_pParticlesFxData->m_pTarget = m_pNode;
        m_pParticlesFxData->m_Placement = offset;
        if (!m_pParticlesFx)
            m_pParticlesFx = pEffects->Take<CKParticlesEffectNodeFx>(m_pParticlesFxData, this);
        if (m_pParticlesFx)
            m_pParticlesFx->SetPlacement(offset, this);
    }
    Whine();
    LoopListSound(m_pSounds, k_RunsSound);
}

void CKHkPushKillObject::EndRun()
{
    if (CKSparkNodeFx* pSparks = std::exchange(m_pSparkFx, nullptr))
        pSparks->ReleaseAndStop(this);
    if (CKParticlesEffectNodeFx* pParticles = std::exchange(m_pParticlesFx, nullptr))
        pParticles->ReleaseAndStop(this);
    StopListSound(m_pSounds, k_RunsSound);
}

// --- Blows

void CKHkPushKillObject::Strike(CKHitQuery& a_rHit)
{
    constexpr f32 k_fShown = 2.0f;
    const auto [brake, up, speed] = m_afKnockBack;
    a_rHit.m_fSpeed = speed;
    a_rHit.m_fVerticalSpeed = up;
    a_rHit.m_fBrakeFactor = brake;
    a_rHit.m_ui8Damage = m_ui8Damage;
    if (a_rHit.m_pVolume || m_pNode)
        a_rHit.m_vSource = a_rHit.m_pVolume ? a_rHit.m_pVolume->GetWorldPosition() : m_pNode->GetWorldPosition();
    if (m_ui8StartOptions & k_ThrowsAside && m_pNode && a_rHit.m_pHero)
    {
        const CKMatrix& rBlade = m_pNode->GetWorldMatrix();
        const CKVector3 vHero = a_rHit.m_pHero->GetPosition();
        a_rHit.m_vSource = vHero - rBlade.at * std::copysign(1.0f, DotVector3(vHero - rBlade.position, rBlade.at));
    }
    PlayListSound(m_pSounds, k_StrikesSound);
    if (CKSrvFx* pEffects = Pages().m_pSrvFx)
    {
        pEffects->AcquireEffect(m_pHitFxData, this);
        if (m_pHitParticlesFxData && a_rHit.m_pHero)
            SetMatrixPosition(m_pHitParticlesFxData->m_Placement, a_rHit.m_pHero->GetPosition());
        pEffects->AcquireEffect(m_pHitParticlesFxData, this);
    }
    CKSrvCamera* pCameras = Pages().m_pSrvCamera;
    if (m_pHitCamera && pCameras && !IsDormant() && a_rHit.m_pHero && a_rHit.m_pHero->IsControlled())
    {
        pCameras->m_Holders.Set(*this, true);
        pCameras->RequestCamera(m_pHitCamera, m_fHitCameraBlend);
        m_fCameraTime = k_fShown;
    }
    m_HitEvents.Send(this);
}

void CKHkPushKillObject::LeaveCamera()
{
    m_fCameraTime = 0.0f;
    if (Pages().m_pSrvCamera)
        Pages().m_pSrvCamera->m_Holders.Set(*this, false);
}
