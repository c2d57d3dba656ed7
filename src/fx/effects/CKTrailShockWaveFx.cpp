#include "fx/effects/CKTrailShockWaveFx.h"

#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "world/CKSrvCollision.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKTrailShockWaveFxData> s_DataDescriptor;
static const CKClassDescriptor<CKTrailShockWaveNodeFx> s_NodeDescriptor;

namespace
{
void TransferState(CKBodyIo& a_rIo, CKTrailShockWaveFxData::State& a_rState)
{
    gfx::EmitterSizes& rSizes = a_rState.m_Sizes;
    a_rIo.Fields(rSizes.m_vStart, rSizes.m_vStartVariation, rSizes.m_vEnd, rSizes.m_vEndVariation, a_rState.m_fSpeed,
                 a_rState.m_fSpeedVariation);
}

CKVector2 Mix(const CKVector2& a_vA, const CKVector2& a_vB, f32 a_fShare)
{
    return a_vA + (a_vB - a_vA) * a_fShare;
}
} // namespace

void CKTrailShockWaveFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    for (Course& rCourse : m_aCourses)
    {
        TransferState(a_rIo, rCourse.m_Start);
        TransferState(a_rIo, rCourse.m_End);
    }
    a_rIo.Fields(m_fCourseLength, m_fSpeed, m_fAcceleration, m_fSpeedLimit);
}

CKFullClassId CKTrailShockWaveFxData::GetNodeFxClassId() const
{
    return CKTrailShockWaveNodeFx::k_FullClassId;
}

void CKTrailShockWaveNodeFx::Unload()
{
    Super::Unload();
    m_apEmitters = {};
}

void CKTrailShockWaveNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_apEmitters, m_fRadius);
}

void CKTrailShockWaveNodeFx::Prepare()
{
    SetFxFlags(k_Idle | k_Playing, false);
}

void CKTrailShockWaveNodeFx::Stop()
{
    SetFxFlags(k_Playing, false);
    Super::Stop();
    Finish();
    for (CParticlesNodeFx* pEmitter : m_apEmitters)
        if (pEmitter)
            pEmitter->StopAndClear();
}

void CKTrailShockWaveNodeFx::Launch(const CKVector3& a_vStart, const CKVector3& a_vTarget, const CKBaseObject* a_pOwner)
{
    if (!IsReservedBy(a_pOwner))
        return;
    SetFxFlags(k_Playing, true);
    m_vStart = m_vHead = a_vStart;
    m_vTarget = a_vTarget;
    m_fSpeed = GetData().m_fSpeed;
    m_bFinished = false;
    for (CParticlesNodeFx* pEmitter : m_apEmitters)
        if (pEmitter)
        {
            pEmitter->SetPosition(a_vStart);
            pEmitter->SetHidden(false);
            pEmitter->SetEmitting(true);
        }
}

void CKTrailShockWaveNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    if (!(m_ui8FxFlags & k_Playing))
        return StopIfReleased();
    if (m_bFinished)
    {
        const auto isAlive = [](const CParticlesNodeFx* a_pEmitter)
        { return a_pEmitter && a_pEmitter->HasLiveParticles(); };
        if (std::ranges::none_of(m_apEmitters, isAlive))
            Stop();
        return;
    }
    Advance(a_rTimer.FrameTime());
    CKVector3 vGround;
    if (!FindGround(vGround))
        return Finish();
    PlaceEmitters(vGround);
    if (m_vHead == m_vTarget)
        Finish();
}

void CKTrailShockWaveNodeFx::Advance(f32 a_fSeconds)
{
    const CKTrailShockWaveFxData& rData = GetData();
    m_fSpeed += rData.m_fAcceleration * a_fSeconds;
    if (rData.m_fAcceleration > 0.0f)
        m_fSpeed = std::min(m_fSpeed, rData.m_fSpeedLimit);
    else if (rData.m_fAcceleration < 0.0f)
        m_fSpeed = std::max(m_fSpeed, rData.m_fSpeedLimit);
    m_vHead = MoveTowards(m_vHead, m_vTarget, m_fSpeed * a_fSeconds);
}

bool CKTrailShockWaveNodeFx::FindGround(CKVector3& a_rvPoint) const
{
    CKGroundHit hit;
    Pages().m_pSrvCollision->FindGroundBelowPoints({}, &hit, &m_vHead, 1);
    if (hit.m_ui32Status != CKGroundHit::k_Below && hit.m_ui32Status != CKGroundHit::k_AboveWithin1)
        return false;
    hit.GetWorldPoint(a_rvPoint);
    return true;
}

void CKTrailShockWaveNodeFx::PlaceEmitters(const CKVector3& a_vPoint)
{
    const CKTrailShockWaveFxData& rData = GetData();
    const f32 share = DistanceVector3(m_vHead, m_vStart) / std::max(rData.m_fCourseLength, 0.001f);
    for (std::size_t i = 0; i < m_apEmitters.size(); ++i)
    {
        gfx::Emitter* pEmitter = m_apEmitters[i] ? m_apEmitters[i]->GetEmitter() : nullptr;
        if (!pEmitter)
            continue;
        m_apEmitters[i]->SetPosition(a_vPoint);
        const auto& [start, end] = rData.m_aCourses[i];
        pEmitter->m_fSpeed = std::lerp(start.m_fSpeed, end.m_fSpeed, share);
        pEmitter->m_fSpeedVariation = std::lerp(start.m_fSpeedVariation, end.m_fSpeedVariation, share);
        if (!pEmitter->m_Sizes)
            continue;
        for (CKVector2 gfx::EmitterSizes::*pSize : {&gfx::EmitterSizes::m_vStart, &gfx::EmitterSizes::m_vStartVariation,
                                                    &gfx::EmitterSizes::m_vEnd, &gfx::EmitterSizes::m_vEndVariation})
            (*pEmitter->m_Sizes).*pSize = Mix(start.m_Sizes.*pSize, end.m_Sizes.*pSize, share);
        m_apEmitters[i]->ComputeBoundingRadius();
    }
}

void CKTrailShockWaveNodeFx::Finish()
{
    m_bFinished = true;
    m_Sphere.Release();
    for (CParticlesNodeFx* pEmitter : m_apEmitters)
        if (pEmitter)
            pEmitter->SetEmitting(false);
}
