#include "fx/effects/CKExplosionFx.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "camera/CKQuakeCameraLauncher.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "engine/CKHkBase.h"
#include "fx/CKSrvFx.h"
#include "fx/Chance.h"
#include "fx/effects/CKShockWaveFx.h"
#include "fx/effects/CKSparkFx.h"
#include "fx/particles/CKParticlesCpnt.h"
#include "fx/particles/CKSrvFxParticlesAccessor.h"
#include "input/CKInput.h"
#include "input/CKVibrationData.h"
#include "levelobjects/projectiles/CKProjectileAccessor.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"
#include "render/CNode.h"
#include "world/CKMarkerBeacon.h"

#include <algorithm>

static const CKClassDescriptor<CKExplosionFxData> s_DataDescriptor;
static const CKClassDescriptor<CKExplosionNodeFx> s_NodeDescriptor;

using Kind = CKExplosionEmitter::Kind;

void CKExplosionEmitter::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_eKind);
    switch (m_eKind)
    {
    case Kind::Particles:
    {
        CKParticleSettings& r = m_Particles;
        a_rIo.Fields(r.m_fSpeed, r.m_fSpeedVariation, r.m_vStartSize, r.m_vEndSize, r.m_i32PerEmission,
                     r.m_i32PerEmissionVariation, r.m_vBox, r.m_vDirection, r.m_vDirectionVariation, r.m_vForce,
                     r.m_vStartSizeVariation, r.m_vEndSizeVariation);
        break;
    }
    case Kind::Projectiles:
        a_rIo.Fields(m_i32Count, m_fSpeed, m_fSpeedSpread, m_vDirection, m_vDirectionSpread);
        break;
    case Kind::ShockWave:
    case Kind::Sparks:
    case Kind::Effect:
    case Kind::OtherEffect:
        a_rIo.Fields(m_pFxData);
        break;
    default:
        a_rIo.MarkDamaged("has an emitter of an unknown kind");
    }
    a_rIo.Fields(m_fStartTime);
}

void CKExplosionFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fDuration, m_fRadiusMargin, m_fGrowthRate, m_fMaxRadius, m_pSoundList, m_pVibration,
                 m_ui8ExplosionFlags);
    a_rIo.Counted<u32>(m_aEmitters);
    if (a_rIo.IsReading())
        std::erase_if(m_aEmitters, [](const CKExplosionEmitter& a_r) { return a_r.m_eKind > Kind::OtherEffect; });
}

void CKExplosionFxData::SetPad(u8 a_ui8Pad)
{
    if (m_pVibration)
        m_pVibration->m_ui8Pad = a_ui8Pad;
}

CKFullClassId CKExplosionFxData::GetNodeFxClassId() const
{
    return CKExplosionNodeFx::k_FullClassId;
}

i32 CKExplosionFxData::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message == k_MsgPlay)
    {
        if (const auto* pMarker = CastTo<CKMarkerBeacon>(a_rPayload.GetObject()))
            PlayAt(pMarker->GetMatrix());
        return 0;
    }
    if (a_ui16Message != k_MsgPlayAtObject)
        return 1;
    if (const auto* pObject = CastTo<CKHkBase>(a_rPayload.GetObject()))
    {
        if (pObject->m_pNode)
            pObject->m_pNode->UpdateWorldMatrix();
        PlayAt(pObject->m_pNode ? pObject->m_pNode->GetWorldMatrix() : CKMatrix());
    }
    return 0;
}

void CKExplosionFxData::PlayAt(const CKMatrix& a_rMatrix)
{
    auto* pExplosion = Pages().m_pSrvFx->Take<CKExplosionNodeFx>(this, this);
    if (!pExplosion)
        return;
    pExplosion->SetMatrix(a_rMatrix, this);
    pExplosion->Start(this);
    pExplosion->Release(this);
}

CKShockWaveFxData* CKExplosionFxData::FindShockWave() const
{
    for (const CKExplosionEmitter& rEmitter : m_aEmitters)
        if (auto* pWave = CastTo<CKShockWaveFxData>(rEmitter.m_pFxData); pWave && rEmitter.m_eKind == Kind::ShockWave)
            return pWave;
    return nullptr;
}

bool CKExplosionFxData::SetShockWaveVolumeValue(u32 a_ui32Value)
{
    CKShockWaveFxData* pWave = FindShockWave();
    if (pWave)
        pWave->m_ui32VolumeValue = a_ui32Value;
    return pWave;
}

u32 CKExplosionFxData::GetVolumeValue() const
{
    const CKShockWaveFxData* pWave = FindShockWave();
    return pWave ? pWave->m_ui32VolumeValue : 0;
}

void CKExplosionNodeFx::Slot::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_eKind);
    if (m_eKind == Kind::Particles)
        a_rIo.Fields(m_pParticles);
    else if (m_eKind == Kind::Projectiles)
        a_rIo.Fields(m_pProjectiles);
}

void CKExplosionNodeFx::Unload()
{
    Super::Unload();
    m_aSlots.clear();
    m_pQuakeLauncher = nullptr;
}

void CKExplosionNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_aSlots);
    a_rIo.Unused<u8>(k_Idle);
    a_rIo.Fields(m_pQuakeLauncher);
}

void CKExplosionNodeFx::Prepare()
{
    SetFxFlags(k_Idle | k_Playing, false);
    SetFxFlags(k_Reserved, true);
    m_Sphere.Release();
    m_Matrix = {};
    m_LaunchMatrix.reset();
    m_pLaunchTarget = nullptr;
}

void CKExplosionNodeFx::Stop()
{
    SetFxFlags(k_Playing | k_Reserved, false);
    Super::Stop();
    m_Sphere.Release();
    const CKVibrationData* pVibration = m_pFxData ? GetData().m_pVibration : nullptr;
    if (pVibration && pVibration->m_eMode == CKVibrationData::k_Continuous)
        Pages().m_pInput->StopVibration(this, pVibration->m_ui8Key);
}

void CKExplosionNodeFx::SetPosition(const CKVector3& a_vPoint, const CKBaseObject* a_pOwner)
{
    if (IsReservedBy(a_pOwner))
        SetMatrixPosition(m_Matrix, a_vPoint);
}

void CKExplosionNodeFx::SetMatrix(const CKMatrix& a_rMatrix, const CKBaseObject* a_pOwner)
{
    if (IsReservedBy(a_pOwner))
        m_Matrix = a_rMatrix;
}

void CKExplosionNodeFx::AlignToDirection(const CKVector3& a_vDirection, const CKBaseObject* a_pOwner)
{
    if (!IsReservedBy(a_pOwner))
        return;
    CKVector3 vAt = a_vDirection;
    NormalizeVector3(vAt);
    if (!MakeFrameFromAt(m_Matrix, vAt, k_vWorldUp))
        MakeFrameFromAtByUp(m_Matrix, vAt, {1.0f, 0.0f, 0.0f});
}

void CKExplosionNodeFx::SetVolumeOwner(CKBaseObject* a_pVolumeOwner, const CKBaseObject* a_pOwner)
{
    if (IsReservedBy(a_pOwner))
        m_Sphere.m_pOwner = a_pVolumeOwner;
}

void CKExplosionNodeFx::SetVolumeKind(u8 a_ui8Kind, const CKBaseObject* a_pOwner)
{
    if (IsReservedBy(a_pOwner))
        m_Sphere.m_ui8Kind = a_ui8Kind;
}

void CKExplosionNodeFx::SetVolumeMask(u16 a_ui16Mask, const CKBaseObject* a_pOwner)
{
    if (IsReservedBy(a_pOwner))
        m_Sphere.m_ui16Mask = a_ui16Mask;
}

void CKExplosionNodeFx::Start(const CKBaseObject* a_pOwner, const CKMatrix* a_pLaunchMatrix,
                              CKBaseObject* a_pLaunchTarget)
{
    if (!IsReservedBy(a_pOwner))
        return;
    SetFxFlags(k_Playing, true);
    m_fTime = 0.0f;
    m_pStarter = m_pOwner; // who may release it before the last projectile flies
    m_LaunchMatrix = a_pLaunchMatrix ? std::optional(*a_pLaunchMatrix) : std::nullopt;
    m_pLaunchTarget = a_pLaunchTarget;
    m_Sphere.Start(m_Matrix.position, 0.1f, GetData().GetVolumeValue());
    for (Slot& rSlot : m_aSlots)
        rSlot.m_bFired = false;
    FireWhatIsDue();
    MakeNoise();
}

void CKExplosionNodeFx::MakeNoise() const
{
    const CKExplosionFxData& rData = GetData();
    if (CKSound* pSound = GetListItem(rData.m_pSoundList, 0))
    {
        pSound->SetPosition(m_Matrix.position);
        pSound->m_ui32Flags |= CKSound::k_MultiVoice;
        pSound->SetLoop(false);
        pSound->Play();
    }
    if (rData.m_pVibration)
    {
        rData.m_pVibration->m_pOwner = this;
        Pages().m_pInput->StartVibration(*rData.m_pVibration);
    }
    if (m_pQuakeLauncher)
        m_pQuakeLauncher->Launch();
}

void CKExplosionNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    if (!(m_ui8FxFlags & k_Playing))
        return StopIfReleased();
    const CKExplosionFxData& rData = GetData();
    m_fTime += a_rTimer.FrameTime();
    if (FireWhatIsDue() && m_fTime >= rData.m_fDuration)
        return Stop();
    if (m_Sphere.GetRadius() > rData.m_fMaxRadius - rData.m_fRadiusMargin)
        m_Sphere.StopStriking();
    else
        m_Sphere.Grow(m_Matrix.position, rData.m_fMaxRadius, rData.m_fGrowthRate * a_rTimer.FrameTime());
}

bool CKExplosionNodeFx::FireWhatIsDue()
{
    const std::vector<CKExplosionEmitter>& raEmitters = GetData().m_aEmitters;
    bool all = true;
    for (std::size_t i = 0; i < std::min(raEmitters.size(), m_aSlots.size()); ++i)
    {
        if (m_aSlots[i].m_bFired)
            continue;
        if (raEmitters[i].m_fStartTime > m_fTime)
            all = false;
        else
        {
            m_aSlots[i].m_bFired = true;
            Fire(raEmitters[i], m_aSlots[i]);
        }
    }
    return all;
}

void CKExplosionNodeFx::Fire(const CKExplosionEmitter& a_rEmitter, const Slot& a_rSlot)
{
    switch (a_rEmitter.m_eKind)
    {
    case Kind::Particles:
        if (a_rSlot.m_pParticles && a_rSlot.m_pParticles->m_pTarget)
            a_rSlot.m_pParticles->m_pTarget->EmitBurst(m_Matrix.position, m_Matrix.at, &a_rEmitter.m_Particles);
        break;
    case Kind::Projectiles:
        if (a_rSlot.m_pProjectiles && a_rSlot.m_pProjectiles->m_pType)
            ThrowProjectiles(a_rEmitter, *a_rSlot.m_pProjectiles->m_pType);
        break;
    case Kind::ShockWave:
        StartShockWave(a_rEmitter);
        break;
    case Kind::Sparks:
        if (auto* pSparks = CastTo<CKSparkFxData>(a_rEmitter.m_pFxData))
            pSparks->m_Placement = m_Matrix;
        [[fallthrough]];
    default:
        if (CKFxBase* pEffect = Pages().m_pSrvFx->AcquireEffect(a_rEmitter.m_pFxData, this))
            pEffect->Release(this);
    }
}

void CKExplosionNodeFx::ThrowProjectiles(const CKExplosionEmitter& a_rEmitter, CKProjectileTypeBase& a_rType) const
{
    constexpr f32 k_fAboveGround = 0.1f;
    constexpr i32 k_i32Most = 1000;
    for (i32 i = 0; i < std::min(a_rEmitter.m_i32Count, k_i32Most); ++i)
    {
        CKProjectileLaunch launch;
        launch.m_vStart = m_Matrix.position + k_vWorldUp * k_fAboveGround;
        launch.m_vDirection = RandAround(a_rEmitter.m_vDirection, a_rEmitter.m_vDirectionSpread);
        NormalizeVector3(launch.m_vDirection);
        if (GetData().m_ui8ExplosionFlags & CKExplosionFxData::k_OwnAxes)
            launch.m_vDirection = TransformVector(m_Matrix, launch.m_vDirection);
        launch.m_fSpeed = RandAround(a_rEmitter.m_fSpeed, a_rEmitter.m_fSpeedSpread);
        launch.m_pOwner = m_pStarter;
        launch.m_pMatrix = m_LaunchMatrix ? &*m_LaunchMatrix : nullptr;
        launch.m_pTarget = m_pLaunchTarget;
        if (!a_rType.Launch(launch))
            break;
    }
}

// It strikes for the same attacker.
void CKExplosionNodeFx::StartShockWave(const CKExplosionEmitter& a_rEmitter)
{
    auto* pWave = Pages().m_pSrvFx->Take<CKShockWaveNodeFx>(a_rEmitter.m_pFxData, this);
    if (!pWave)
        return;
    pWave->SetDirection(m_Matrix.up, this);
    pWave->SetPosition(m_Matrix.position, this);
    pWave->SetVolumeOwner(m_Sphere.m_pOwner, this);
    pWave->SetVolumeKind(m_Sphere.m_ui8Kind, this);
    pWave->SetVolumeMask(m_Sphere.m_ui16Mask, this);
    pWave->Start(this);
    pWave->Release(this);
}
