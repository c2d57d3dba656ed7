#include "mechanisms/CKHkHeroBall.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "camera/CKCameraBeacon.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "fx/signs/CKInputIconFx.h"
#include "fx/signs/CKTargetCursorFx.h"
#include "hero/CKHeroAccess.h"
#include "platform/gfx/Emitter.h"
#include "render/CKDynamicBoundingSphere.h"
#include "render/CNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

static const CKClassDescriptor<CKHkHeroBall> s_Descriptor;

void CKHkHeroBall::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pCursorFxData, m_pSounds, m_pVolume, m_pShellFx, m_pKickFx, m_pPopFx, m_pBurstNode, m_pTrailFx,
                 m_pCameraBeacon, m_pSekens, m_ColorStart, m_ColorEnd, m_fShellSizeFactor, m_v3SpawnPoint);
    a_rIo.Fields(m_fLifeTime, m_fStartRadius, m_fEndRadius, m_fLiveRadius, m_fGrowTime, m_fHoldDistance,
                 m_fControlMargin, m_fControlAngle, m_fDribbleBase, m_fDribblePerSpeed, m_fDribbleConeAngle,
                 m_fAxisLockAngle, m_fGravity, m_fAirDrag, m_fGroundFriction, m_fFollowFactor, m_fDribbleAccel,
                 m_fPopSpeed, m_fStopSpeed, m_fJumpSpeed, m_fRestitution, m_fDirBlend, m_fPushFactor);
    a_rIo.Fields(m_fDribbleAccel); // once more, and this one counts
    a_rIo.Fields(m_fKickAngleMin, m_fKickAngleMax, m_fKickSpeedMin, m_fKickSpeedMax, m_fChargeTime, m_fQuickKickAngle,
                 m_fQuickKickSpeed, m_fAimAngleH, m_fAimAngleV, m_fAimMinDist, m_fAimMaxDist, m_fPassLead,
                 m_fPassLeadFactor, m_fPassTimeMin, m_fPassTimeMax, m_fPassTimeMaxHero, m_fCursorForward,
                 m_fCursorHeight);
    a_rIo.Fields(m_evKicked, m_evPopped, m_evSunk, m_evPoppedInPlay, m_fRideTimeScale, m_i32TargetPeriod, m_pShadow,
                 m_fShadowFar, m_fShadowNear, m_fMaxStep, m_fTrailWidth, m_fBurstTime, m_fDriftRate, m_fDriftStrength,
                 m_pIconFxData);
    constexpr f32 k_fShortestStep = 0.001f;
    if (a_rIo.IsReading() && !(m_fMaxStep >= k_fShortestStep))
        m_fMaxStep = 1.0f / 60.0f;
}

void CKHkHeroBall::Unload()
{
    Super::Unload();
    CastShadow(false);
}

i32 CKHkHeroBall::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message == k_MsgHeroRelease)
    {
        auto* pHero = a_rPayload.GetObject<CKHeroAccess>();
        if (!pHero)
            return k_BadPayload;
        if (pHero->GetOwner() == this)
            pHero->DetachFromOwner();
        if (pHero == m_pRider)
            m_pRider = nullptr;
        return k_Handled;
    }
    if (a_ui16Message != k_MsgAppear)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    if (!IsInPlay() && !IsDormant())
        Respawn();
    return k_Handled;
}

// --- Its level and its sector

// Whatever signs it had are free again.
void CKHkHeroBall::OnLevelStart()
{
    m_pCursor = nullptr;
    m_pIcon = nullptr;
    Reset();
}

void CKHkHeroBall::OnLevelRestart()
{
    m_pCursor = nullptr;
    m_pIcon = nullptr;
    Reset();
}

void CKHkHeroBall::Reset()
{
    SetHolder(nullptr);
    ReleaseRider();
    m_pController = nullptr;
    m_pTarget = nullptr;
    m_fSpinRate = 0.0f;
    m_GroundHit.Reset();
    SetStrikes(false);
    SetFlags(k_Dribbled | k_HeldByHero | k_Kicked | k_Aimed | k_Passed | k_Carried | k_ForHero, false);
    SetRadius(m_fStartRadius);
    if (IsDormant() || !m_pNode)
        return;
    if (Is(k_InPlayAtFirst))
        Respawn();
    else
        SetHidden(true);
}

void CKHkHeroBall::OnSectorLoaded(u32 a_ui32Sector)
{
    Super::OnSectorLoaded(a_ui32Sector);
    SetFlags(k_SectorChanged, true);
}

void CKHkHeroBall::OnSectorUnloaded(u32 a_ui32Sector)
{
    Super::OnSectorUnloaded(a_ui32Sector);
    SetFlags(k_SectorChanged, true);
    m_GroundHit.Reset(); // the ground may have gone
    if (!m_pTarget || IsA<CKHeroAccess>(m_pTarget))
        return;
    m_pTarget = nullptr; // and so may this
    SetFlags(k_Aimed, false);
}

void CKHkHeroBall::Activate()
{
    Super::Activate();
    if (!m_pNode)
        return;
    if (m_pVolume)
    {
        m_pNode->AddChild(*m_pVolume);
        m_pVolume->ResetMatrix();
    }
    ReleaseSigns();
    Reset();
}

void CKHkHeroBall::Deactivate()
{
    Super::Deactivate();
    if (!m_pNode)
        return;
    SetHidden(true);
    if (m_pVolume)
        m_pNode->RemoveChild(*m_pVolume);
}

void CKHkHeroBall::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSounds, a_pNode);
}

void CKHkHeroBall::PlaySoundAt(Sound a_eSound, f32 a_fVolume)
{
    CKSound* pSound = GetListItem(m_pSounds, a_eSound);
    if (!pSound)
        return;
    pSound->SetVolume(a_fVolume);
    pSound->Play();
}

void CKHkHeroBall::PlayImpact(f32 a_fSpeed)
{
    constexpr f32 k_fLeast = 2.0f, k_fVolumePerSpeed = 0.1f;
    if (a_fSpeed > k_fLeast)
        PlaySoundAt(k_ImpactSound, std::min(1.0f, a_fSpeed * k_fVolumePerSpeed));
}

// --- In play and out of it

void CKHkHeroBall::Respawn(const CKVector3* a_pPosition)
{
    if (!m_pNode)
        return;
    SetHolder(nullptr);
    ReleaseRider();
    m_pController = nullptr;
    m_pTarget = nullptr;
    m_v3Position = m_v3LastPosition = a_pPosition ? *a_pPosition : m_v3SpawnPoint + k_vWorldUp * m_fRadius;
    m_v3Direction = {0.0f, 0.0f, 1.0f};
    m_v3SpinAxis = {1.0f, 0.0f, 0.0f};
    m_fSpeed = m_fSpinRate = m_fCharge = m_fPickupDelay = m_fTargetCountdown = m_fFallTime = 0.0f;
    m_v3Push = {};
    m_vGroundNormal = k_vWorldUp;
    SetRadius(m_fStartRadius);
    ColourShell(1.0f);

    CKMatrix place;
    place.position = m_v3Position;
    ScaleMatrixAxes(place, m_fRadius);
    m_pNode->SetModellingMatrix(place);
    m_pNode->UpdateWorldMatrix();

    SetHidden(false);
    SetTrail(false);
    SetStrikes(false);
    SetFlags(k_Kicked | k_Aimed | k_Passed | k_Carried | k_ForHero | k_NodePlacedByOther | k_BouncesAlways |
                 k_Bursting | k_Pushed | k_SectorChanged | k_OnGround | k_Dribbled | k_HeldByHero,
             false);
    SetFlags(k_MayBeTaken, true);
    FindGround(0.0f);

    const bool bGrows = m_fStartRadius != m_fLiveRadius && m_fGrowTime > 0.0f;
    SetFlags(k_Growing, bGrows);
    m_fTimer = bGrows ? m_fGrowTime : Is(k_AgesOnceControlled) ? 0.0f : m_fLifeTime;
    if (m_pCameraBeacon)
        m_pCameraBeacon->SetActive(false);
}

void CKHkHeroBall::SetHidden(bool a_bHidden)
{
    SetFlags(k_InPlay, !a_bHidden);
    SetNodeHidden(a_bHidden);
    if (m_pShellFx)
        m_pShellFx->SetHidden(a_bHidden);
    ReleaseSigns();
    StopListSound(m_pSounds, k_BurstSound);
    if (!a_bHidden)
    {
        Pages().m_pSrvCollision->EnableVolume(m_pVolume);
        if (m_pVolume)
        {
            m_pVolume->UpdateWorldMatrix();
            m_pVolume->ResetMotion();
        }
        return;
    }
    SetHolder(nullptr);
    ReleaseRider();
    m_pController = nullptr;
    m_pTarget = nullptr;
    CastShadow(false);
    SetTrail(false);
    SetFlags(k_Aimed | k_Dribbled | k_HeldByHero | k_Passed | k_ForHero, false);
    Pages().m_pSrvCollision->DisableVolume(m_pVolume);
    m_v3Position = m_v3SpawnPoint;
    if (m_pBurstNode)
        m_pBurstNode->SetHidden(true);
    if (m_pCameraBeacon)
        m_pCameraBeacon->SetActive(false);
}

void CKHkHeroBall::Pop(bool a_bSilent)
{
    if (!IsInPlay())
        return;
    const bool bPlayedWith = Is(k_Dribbled | k_Kicked);
    if (m_pPopFx)
    {
        m_pPopFx->StartBurst(m_v3Position);
        if (CKSound* pSound = GetListItem(m_pSounds, k_PopSound))
        {
            pSound->AttachToNode(nullptr); // the node goes away
            pSound->SetPosition(m_v3Position);
            pSound->Play();
        }
    }
    SetHidden(true);
    if (a_bSilent)
        return;
    m_evPopped.Send(this);
    if (bPlayedWith)
        m_evPoppedInPlay.Send(this);
}

void CKHkHeroBall::SetNodeHidden(bool a_bHidden)
{
    if (m_pNode)
        m_pNode->SetHidden(a_bHidden);
}

// --- Its life

void CKHkHeroBall::Update(const CKTimer& a_rTimer)
{
    if (!IsInPlay() || !m_pNode)
        return;
    m_v3LastPosition = m_v3Position;
    if (!IsCarried())
    {
        SetFlags(k_TouchedWall, false);
        if (!Age(a_rTimer.FrameTime()))
            return;
        Move(a_rTimer.FrameTime());
        if (!IsInPlay())
            return;
    }
    if (!Is(k_NodePlacedByOther))
        PlaceNode();
    SetFlags(k_SectorChanged, false);
}

bool CKHkHeroBall::Age(f32 a_fSeconds)
{
    if (m_fTimer <= 0.0f || (m_fTimer -= a_fSeconds) > 0.0f)
        return true;
    m_fTimer = 0.0f;
    if (Is(k_Growing))
    {
        SetFlags(k_Growing, false);
        m_fTimer = Is(k_AgesOnceControlled) ? 0.0f : m_fLifeTime;
        return true;
    }
    if (Is(k_Bursting))
    {
        Pop(true); // everybody knows already
        return false;
    }

    const bool bPlayedWith = Is(k_Dribbled | k_Kicked);
    const CKHeroAccess* pPlayer = m_pController;
    if (m_fBurstTime > 0.0f)
        StartBurst();
    else
        Pop(true);
    m_evPopped.Send(this);
    if (bPlayedWith)
    {
        m_evPoppedInPlay.Send(this);
        if (m_pSekens && pPlayer)
            m_pSekens->PlaySekens(pPlayer->GetHeroIndex());
    }
    PlaySoundAt(k_BurstSound);
    return false;
}

// The air goes out of it, and it whirls about.
void CKHkHeroBall::StartBurst()
{
    constexpr f32 k_fLongestDrift = 0.2f;
    m_fTimer = m_fBurstTime;
    SetFlags(k_Bursting, true);
    SetTrail(true);
    LoseController();
    m_fPickupDelay = 2.0f * m_fBurstTime;
    m_fDriftTimer = RandFraction() * k_fLongestDrift;
    m_v3Drift = -m_pNode->GetWorldMatrix().at;
    NormalizeVector3(m_v3Drift);
    if (!m_pBurstNode)
        return;
    m_pBurstNode->SetHidden(false);
    CKMatrix place;
    if (!MakeFrameFromAt(place, m_v3Direction, k_vWorldUp))
        MakeFrameFromAt(place, m_v3Direction, {0.0f, 0.0f, 1.0f});
    place.position = m_v3Position;
    m_pBurstNode->SetModellingMatrix(place);
}

void CKHkHeroBall::UpdateRadius()
{
    f32 radius = m_fRadius;
    if (Is(k_Growing))
        radius = std::lerp(m_fLiveRadius, m_fStartRadius, std::min(m_fTimer / m_fGrowTime, 1.0f));
    else if (!Is(k_Bursting))
    {
        const f32 left = m_fTimer > 0.0f && m_fLifeTime > 0.0f ? std::min(m_fTimer / m_fLifeTime, 1.0f) : 1.0f;
        radius = std::lerp(m_fEndRadius, m_fLiveRadius, left);
        ColourShell(left);
    }
    if (Is(k_OnGround))
        m_v3Position.y += radius - m_fRadius;
    SetRadius(radius);
}

void CKHkHeroBall::ColourShell(f32 a_fLeft)
{
    const auto mix = [a_fLeft](u8 a_ui8Start, u8 a_ui8End)
    { return std::lerp(f32(a_ui8End), f32(a_ui8Start), a_fLeft) / 255.0f; };
    if (gfx::Emitter* pEmitter = m_pShellFx ? m_pShellFx->GetEmitter() : nullptr)
        pEmitter->m_StartColour = {mix(m_ColorStart.r, m_ColorEnd.r), mix(m_ColorStart.g, m_ColorEnd.g),
                                   mix(m_ColorStart.b, m_ColorEnd.b), mix(m_ColorStart.a, m_ColorEnd.a)};
}

void CKHkHeroBall::SetRadius(f32 a_fRadius)
{
    constexpr f32 k_fNothing = 0.001f;
    m_fRadius = a_fRadius > 0.0f ? a_fRadius : k_fNothing;
    if (m_pVolume)
        m_pVolume->m_fRadius = m_fRadius;
}

// --- Others move it

void CKHkHeroBall::AddImpulse(const CKVector3& a_vVelocity, f32 a_fFactor)
{
    SetVelocity(a_vVelocity * a_fFactor);
    SetFlags(k_Pushed, true);
    SetFlags(k_Aimed, false);
}

bool CKHkHeroBall::GetContact(CKVector3& a_rvPoint, CKVector3& a_rvNormal) const
{
    if (!Is(k_TouchedWall))
        return false;
    a_rvPoint = m_v3ContactPoint;
    a_rvNormal = m_v3ContactNormal;
    return true;
}

void CKHkHeroBall::SetCarried(bool a_bCarried)
{
    SetFlags(k_Carried, a_bCarried);
    LoseController();
    if (!a_bCarried)
        return;
    SetFlags(k_Aimed, false);
    CastShadow(false);
    ReleaseSigns();
}

void CKHkHeroBall::SetCarriedPosition(const CKVector3& a_vPosition)
{
    if (!IsCarried())
        return;
    m_v3Position = a_vPosition;
    PlaceNode();
}

void CKHkHeroBall::SetCarriedMatrix(const CKMatrix& a_rMatrix)
{
    if (!IsCarried() || !m_pNode)
        return;
    m_v3Position = a_rMatrix.position;
    m_pNode->SetModellingMatrix(a_rMatrix);
    PlaceNode();
}
