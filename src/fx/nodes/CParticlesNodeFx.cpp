#include "fx/nodes/CParticlesNodeFx.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "platform/gfx/Enclose.h"
#include "render/CAnimatedNode.h"
#include "render/CGeometry.h"
#include "render/CKGraphic.h"
#include "render/CRenderList.h"

#include <algorithm>

static const CKClassDescriptor<CParticlesNodeFx> s_Descriptor;

namespace
{
constexpr u32 k_ui32MostPoints = gfx::Emitter::Points::k_ui32Capacity;

f32 GetHalfDiagonal(const CKVector2& a_vSize, const CKVector2& a_vVariation)
{
    return 0.5f *
           std::hypot(std::abs(a_vSize.x) + std::abs(a_vVariation.x), std::abs(a_vSize.y) + std::abs(a_vVariation.y));
}
} // namespace

void CParticlesNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    if (a_rIo.IsWriting())
        ComputeBoundingRadius();
    a_rIo.Fields(m_ui8PointCount, m_ui8PerEmission, m_fMotionFactor, m_aui8ExcludedBones, m_fExtraRadius);
    if (a_rIo.IsReading())
        m_ui8PointCount = u8(std::min<u32>(m_ui8PointCount, k_ui32MostPoints));
}

void CParticlesNodeFx::AfterLoad(CKLoadContext a_eContext)
{
    constexpr f32 k_fAnywhere = 100000.0f; // it is seen once, and knows better from then on
    Super::AfterLoad(a_eContext);
    gfx::Emitter* pEmitter = GetEmitter();
    if (!pEmitter)
        return;
    SetFlags(k_PointsChanged, true);
    if (m_ui32Flags & k_PointsForOnce)
        m_ui8PointCount = 0;
    if (!(m_ui32Flags & k_UpdateUnseen))
        m_pFirstGeometry->m_pAtomic->SetSphere({{}, k_fAnywhere});
    pEmitter->m_ui32Flags = IsEmitting() ? gfx::Emitter::k_Active | gfx::Emitter::k_Emitting : 0;
}

gfx::Emitter* CParticlesNodeFx::GetEmitter() const
{
    return m_pFirstGeometry && m_pFirstGeometry->m_pAtomic ? m_pFirstGeometry->m_pAtomic->m_pEmitter.get() : nullptr;
}

bool CParticlesNodeFx::HasLiveParticles() const
{
    const gfx::Emitter* pEmitter = GetEmitter();
    return pEmitter && pEmitter->GetLiveCount() != 0;
}

void CParticlesNodeFx::SetEmitting(bool a_bOn)
{
    gfx::Emitter* pEmitter = GetEmitter();
    if (!pEmitter)
        return;
    SetFlags(k_Emitting, a_bOn);
    SetFlags(k_BurstPending, false);
    if (a_bOn)
        pEmitter->m_ui32Flags |= gfx::Emitter::k_Active | gfx::Emitter::k_Emitting;
    else
        pEmitter->m_ui32Flags &= ~gfx::Emitter::k_Emitting;
}

void CParticlesNodeFx::StartBurst()
{
    SetEmitting(true);
    SetFlags(k_BurstPending, GetEmitter() != nullptr);
}

void CParticlesNodeFx::StartBurst(const CKVector3& a_vPoint, const CKVector3& a_vDirection)
{
    const gfx::Emitter* pEmitter = GetEmitter();
    if (!pEmitter)
        return;
    if (pEmitter->m_Points)
    {
        SetFlags(k_PointsForOnce, true);
        AddParticle(a_vPoint, a_vDirection);
    }
    else
    {
        CKMatrix toParent;
        if (m_pParent)
            InvertMatrix(toParent, m_pParent->GetWorldMatrix());
        SetPosition(TransformPoint(toParent, a_vPoint));
        CKVector3 vAt = TransformVector(toParent, a_vDirection);
        if (NormalizeVector3(vAt) > 0.0f && !AlignAtAxisWithRight(vAt, k_vWorldUp))
            AlignAtAxisWithRight(vAt, {1.0f, 0.0f, 0.0f});
    }
    StartBurst();
}

void CParticlesNodeFx::StopAndClear()
{
    const gfx::Emitter* pEmitter = GetEmitter();
    if (!HasLiveParticles())
        return;
    SetEmitting(false);
    UpdateEmitter(2.0f * (pEmitter->m_fLife + std::abs(pEmitter->m_fLifeVariation)));
}

bool CParticlesNodeFx::AddParticle(const CKVector3& a_vPoint, const CKVector3& a_vDirection)
{
    gfx::Emitter* pEmitter = GetEmitter();
    if (!pEmitter || !pEmitter->m_Points || m_ui8PointCount >= k_ui32MostPoints)
        return false;
    pEmitter->m_Points->m_aPoints[m_ui8PointCount++] = {a_vPoint, a_vDirection};
    pEmitter->m_Points->m_ui32Count = m_ui8PointCount;
    SetFlags(k_PointsChanged, true);
    return true;
}

void CParticlesNodeFx::SetParticlePosition(u32 a_ui32Point, const CKVector3& a_vPoint)
{
    gfx::Emitter* pEmitter = GetEmitter();
    if (pEmitter && pEmitter->m_Points && a_ui32Point < k_ui32MostPoints)
        pEmitter->m_Points->m_aPoints[a_ui32Point].m_vPosition = a_vPoint;
}

void CParticlesNodeFx::ClearPoints()
{
    m_ui8PointCount = 0;
    SetFlags(k_PointsChanged, true);
}

void CParticlesNodeFx::AddTrailParticle(const CKVector3& a_vPoint, const CKVector3& a_vDirection)
{
    constexpr f32 k_fUsualGap = 1.0f / 30.0f; // of emitters that would emit with every picture, however many there are
    gfx::Emitter* pEmitter = GetEmitter();
    if (!pEmitter)
        return;
    if (!(pEmitter->m_fEmissionGap > 0.0f))
        pEmitter->m_fEmissionGap = k_fUsualGap;
    SetFlags(k_PointsForOnce, true);
    AddParticle(a_vPoint, a_vDirection);
    SetEmitting(true);
}

void CParticlesNodeFx::SetParticleSize(const CKVector2& a_vStart, const CKVector2& a_vEnd)
{
    gfx::Emitter* pEmitter = GetEmitter();
    if (!pEmitter)
        return;
    if (!pEmitter->m_Sizes)
        pEmitter->m_Sizes.emplace();
    pEmitter->m_Sizes->m_vStart = a_vStart;
    pEmitter->m_Sizes->m_vEnd = a_vEnd;
    ComputeBoundingRadius();
}

void CParticlesNodeFx::ComputeBoundingRadius()
{
    const gfx::Emitter* pEmitter = GetEmitter();
    if (!pEmitter)
        return;
    m_fExtraRadius = GetHalfDiagonal(pEmitter->m_vSize, {});
    if (!pEmitter->m_Sizes)
        return;
    const gfx::Emitter::Sizes& rSizes = *pEmitter->m_Sizes;
    m_fExtraRadius = std::max(GetHalfDiagonal(rSizes.m_vStart, rSizes.m_vStartVariation),
                              GetHalfDiagonal(rSizes.m_vEnd, rSizes.m_vEndVariation));
    for (const gfx::Emitter::SizeKey& rKey : pEmitter->m_aSizeKeys)
        m_fExtraRadius = std::max(m_fExtraRadius, GetHalfDiagonal(rKey.m_vSize, rKey.m_vVariation));
}

void CParticlesNodeFx::QueueForRender(const CRenderView& a_rView)
{
    if (!GetEmitter())
        return Super::QueueForRender(a_rView);
    TakeTimeStep(a_rView.m_rTimer);
    if (m_ui32Flags & k_InheritMotion)
        SampleMotion();
    if (!IsAtRest())
    {
        const bool waits = WaitsToBeSeen();
        bool seen = waits && DrawGeometries(a_rView);
        if (seen || !waits)
            Advance(seen && m_ui16FrameStamp == 0);
        if (!waits && HasLiveParticles())
            seen = DrawGeometries(a_rView);
        if (seen)
            Stamp();
        QueueChildren(a_rView);
    }
    if ((m_ui32Flags & k_PointsForOnce) && m_fTimeStep > 0.0f)
        ClearPoints();
}

void CParticlesNodeFx::TakeTimeStep(const CKTimer& a_rTimer)
{
    constexpr f32 k_fLongestStep = 0.1f;
    if (!(m_ui32Flags & k_OwnTime))
        return;
    m_fTimeStep = 0.0f;
    if (a_rTimer.IsRunning())
        m_fTimeStep = a_rTimer.FrameTime();
    else if ((m_ui32Flags & k_RunsWhilePaused) && a_rTimer.m_i32Mode != CKTimer::k_Suspended)
        m_fTimeStep = std::min(a_rTimer.m_afFrameTime[CKTimer::k_RealTime], k_fLongestStep);
}

bool CParticlesNodeFx::IsAtRest() const
{
    return IsHidden() || !(GetEmitter()->m_ui32Flags & gfx::Emitter::k_Active) ||
           (!IsEmitting() && !HasLiveParticles());
}

// Who emits at points may do so in sight while the node itself is elsewhere.
bool CParticlesNodeFx::WaitsToBeSeen() const
{
    return !(m_ui32Flags & k_UpdateUnseen) && (!GetEmitter()->m_Points || (m_ui32Flags & k_PerPoint));
}

void CParticlesNodeFx::Advance(bool a_bFirstTime)
{
    gfx::Emitter& rEmitter = *GetEmitter();
    const bool burst = m_ui32Flags & k_BurstPending;
    if (burst && !(m_fTimeStep > 0.0f))
        return;
    const CKVector3 vForce = rEmitter.m_vForce;
    const CKVector3 vDirection = rEmitter.m_vDirection;
    const f32 speed = rEmitter.m_fSpeed;
    if (m_ui32Flags & k_InheritMotion)
        AddMotion();
    HandOverPoints();
    if (a_bFirstTime && !burst)
        UpdateEmitter(rEmitter.m_fEmissionGap);
    const f32 wait = rEmitter.m_fEmissionTime;
    if (burst)
        rEmitter.m_fEmissionTime = m_fTimeStep;
    if (HasLiveParticles() || (rEmitter.m_ui32Flags & gfx::Emitter::k_Emitting))
        UpdateEmitter(m_fTimeStep);
    if (burst)
    {
        rEmitter.m_fEmissionTime = wait;
        SetEmitting(false);
    }
    rEmitter.m_vForce = vForce;
    rEmitter.m_vDirection = vDirection;
    rEmitter.m_fSpeed = speed;
    if (!IsEmitting() && !HasLiveParticles())
        rEmitter.m_ui32Flags &= ~gfx::Emitter::k_Active;
}

void CParticlesNodeFx::UpdateEmitter(f32 a_fSeconds)
{
    gfx::Atomic& rAtomic = *m_pFirstGeometry->m_pAtomic;
    rAtomic.m_pEmitter->Update(rAtomic, a_fSeconds);
    const f32 scale = gfx::GetLargestScale(GetWorldMatrix());
    rAtomic.m_Sphere.radius += scale > 0.0f ? m_fExtraRadius / scale : 0.0f;
}

void CParticlesNodeFx::HandOverPoints()
{
    gfx::Emitter& rEmitter = *GetEmitter();
    if (!rEmitter.m_Points)
        return;
    const u32 count = m_ui32Flags & k_BonePoints ? WriteBonePoints() : m_ui8PointCount;
    if (count == rEmitter.m_Points->m_ui32Count && !(m_ui32Flags & k_PointsChanged))
        return;
    SetFlags(k_PointsChanged, false);
    rEmitter.m_Points->m_ui32Count = count;
    rEmitter.m_i32PerEmission = m_ui8PerEmission * i32(m_ui32Flags & k_PerPoint ? count : std::min(count, 1u));
    if (count != 0 && IsEmitting())
        rEmitter.m_ui32Flags |= gfx::Emitter::k_Emitting;
    else
        rEmitter.m_ui32Flags &= ~gfx::Emitter::k_Emitting;
}

// None while nobody sees the figure: its bones don't move then.
u32 CParticlesNodeFx::WriteBonePoints()
{
    const auto* pFigure = CastTo<CAnimatedNode>(m_pParent);
    if (!pFigure || !pFigure->m_pHierarchy || !pFigure->HasPose())
        return 0;
    const u32 bones = std::min(pFigure->m_pHierarchy->GetNodeCount(), u32(k_ui8NoBone));
    const u32 wanted = std::min(u32(m_ui8PointCount), bones);
    u32 count = 0;
    for (u32 i = wanted; i-- > 0;)
    {
        const u8 bone = u8(m_ui32Flags & k_RandomBones ? u32(RandInt()) * bones >> 15 : i);
        if (std::ranges::count(m_aui8ExcludedBones, bone) == 0)
            GetEmitter()->m_Points->m_aPoints[count++] = {pFigure->GetBoneWorldMatrix(bone).position, {}};
    }
    return count;
}

// A node that was out of the picture for a while may have been carried anywhere: it begins anew.
void CParticlesNodeFx::SampleMotion()
{
    const bool known = u16(CKGraphic::GetFrameStamp() - m_ui16MotionStamp) <= 2 && m_ui16MotionStamp != 0;
    m_ui16MotionStamp = CKGraphic::GetFrameStamp();
    m_vAcceleration = {};
    if (!known)
        m_vVelocity = {};
    else if (m_fTimeStep > 0.0f)
    {
        const CKVector3 vVelocity = (GetWorldPosition() - m_vLastPosition) * (1.0f / m_fTimeStep);
        m_vAcceleration = (vVelocity - m_vVelocity) * (1.0f / m_fTimeStep);
        m_vVelocity = vVelocity;
    }
    m_vLastPosition = GetWorldPosition();
}

void CParticlesNodeFx::AddMotion()
{
    gfx::Emitter& rEmitter = *GetEmitter();
    CKMatrix toNode;
    InvertMatrix(toNode, GetWorldMatrix());
    rEmitter.m_vForce += m_vAcceleration * m_fMotionFactor;
    rEmitter.m_vDirection =
        rEmitter.m_vDirection * rEmitter.m_fSpeed + TransformVector(toNode, m_vVelocity * m_fMotionFactor);
    rEmitter.m_fSpeed = NormalizeVector3(rEmitter.m_vDirection);
}
