#include "fx/effects/CKWaterWaveFx.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "fx/particles/CKParticlesCpnt.h"
#include "fx/particles/CKSrvFxParticlesAccessor.h"

#include <algorithm>

static const CKClassDescriptor<CKWaterWaveFxData> s_DataDescriptor;
static const CKClassDescriptor<CKWaterWaveNodeFx> s_NodeDescriptor;

void CKWaterWaveFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fIntervalAtRest, m_fTopSpeed);
}

CKFullClassId CKWaterWaveFxData::GetNodeFxClassId() const
{
    return CKWaterWaveNodeFx::k_FullClassId;
}

f32 CKWaterWaveFxData::GetInterval(f32 a_fSpeed) const
{
    constexpr f32 k_fShortest = 1.0f / 30.0f; // whatever the frame rate
    const f32 interval = a_fSpeed < m_fTopSpeed ? m_fIntervalAtRest * (1.0f - a_fSpeed / m_fTopSpeed) : 0.0f;
    return std::max(interval, k_fShortest);
}

void CKWaterWaveNodeFx::Unload()
{
    Super::Unload();
    m_pSource = nullptr;
}

void CKWaterWaveNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pSource);
    a_rIo.Unused<u8>(k_Idle);
}

void CKWaterWaveNodeFx::MoveTo(const CKVector3& a_vPoint, const CKBaseObject* a_pOwner)
{
    if (!IsReservedBy(a_pOwner))
        return;
    m_vLastPoint = m_vPoint;
    m_vPoint = a_vPoint;
}

void CKWaterWaveNodeFx::StopEmitting(const CKBaseObject* a_pOwner)
{
    if (IsReservedBy(a_pOwner))
        SetFxFlags(k_Playing, false);
}

void CKWaterWaveNodeFx::Prepare()
{
    SetFxFlags(k_Idle, false);
    SetFxFlags(k_Playing, true);
    m_vPoint = m_vLastPoint = {};
    m_fSinceRipple = 0.0f;
}

void CKWaterWaveNodeFx::Stop()
{
    SetFxFlags(k_Idle, true);
    SetFxFlags(k_Playing, false);
}

void CKWaterWaveNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    if (!(m_ui8FxFlags & k_Playing))
        return Stop();
    const f32 seconds = a_rTimer.FrameTime();
    const f32 speed = seconds > 0.0f ? DistanceVector3(m_vPoint, m_vLastPoint) / seconds : 0.0f;
    const f32 interval = static_cast<const CKWaterWaveFxData&>(*m_pFxData).GetInterval(speed);
    m_fSinceRipple += seconds;
    if (m_fSinceRipple < interval)
        return;
    m_fSinceRipple = std::fmod(m_fSinceRipple, interval);
    if (m_pSource && m_pSource->m_pTarget)
        m_pSource->m_pTarget->EmitBurst(m_vPoint);
}
