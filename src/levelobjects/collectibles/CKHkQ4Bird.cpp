#include "levelobjects/collectibles/CKHkQ4Bird.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "enemies/CKPathStepCpnt.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"
#include "levelobjects/collectibles/CKHkQ4BirdZone.h"
#include "render/CKFlaggedPath.h"
#include "render/CKSplineBase.h"
#include "render/CNode.h"

static const CKClassDescriptor<CKHkQ4Bird> s_Descriptor;

CKGrpQ4BirdCage* CKHkQ4Bird::GetCages() const
{
    return CastTo<CKGrpQ4BirdCage>(m_pGroup);
}

const CKHkQ4BirdZone* CKHkQ4Bird::GetZone() const
{
    return GetCages()->GetZone(m_ui32Zone);
}

void CKHkQ4Bird::OnBirth()
{
    const CKGrpQ4BirdCage* pCages = GetCages();
    if (!pCages || !m_pNode)
        return;
    Super::OnBirth();
    const CKBirdTuning& rTuning = pCages->m_Tuning;
    m_vPosition = m_pNode->GetPosition();
    m_Speed = {rTuning.m_fCalmSpeed, rTuning.m_fAcceleration, 0.0f};
    m_Swirl = {{.acceleration = rTuning.m_fSwirlAcceleration}, 0.0f, RandFraction() < 0.5f};
    m_Radius = {{.acceleration = rTuning.m_fRadiusAcceleration}, 0.0f, RandFraction() < 0.5f};
    const CKHkQ4BirdZone* pZone = GetZone();
    m_pPath = pZone ? pZone->m_pMainPath : nullptr;
    m_States.SwitchTo(k_Launch);
}

void CKHkQ4Bird::OnDeath()
{
    Super::OnDeath();
    m_States.SwitchTo(k_ui8NoState);
}

void CKHkQ4Bird::Update(const CKTimer& a_rTimer)
{
    CKGrpQ4BirdCage* pCages = GetCages();
    if (!pCages || !m_pNode || m_States.m_ui8Current == k_ui8NoState)
        return;
    if (!m_pPath || !m_pPath->m_pCurve)
        return pCages->ReturnFreedBird(*this);
    m_States.Update(a_rTimer);
    if (!IsDead())
        pCages->AddFlightTrail(m_pNode->GetPosition());
}

f32 CKHkQ4Bird::FindNearestOnPath() const
{
    constexpr u32 k_ui32Samples = 100;
    const f32 length = m_pPath->GetLength();
    f32 best = 0.0f, nearest = std::numeric_limits<f32>::max();
    for (u32 i = 0; i <= k_ui32Samples; ++i)
    {
        const f32 along = length * f32(i) / k_ui32Samples;
        const f32 distance = DistanceVector3(m_pPath->m_pCurve->GetPointAt(along), m_vPosition);
        if (distance < nearest)
        {
            nearest = distance;
            best = along;
        }
    }
    return best;
}

u8 CKHkQ4Bird::Launch(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        m_fPathDistance = m_pPath && m_pPath->m_pCurve ? FindNearestOnPath() : 0.0f;
    if (a_ePhase != CKStatePhase::Update)
        return k_Launch;
    Pose pose;
    pose.m_vPoint = m_pPath->m_pCurve->GetPointAt(m_fPathDistance, &pose.m_vAt);
    const CKVector3 vWay = pose.m_vPoint - m_vPosition;
    const f32 distance = LengthVector3(vWay), step = AdvanceSpeed(a_pTimer->FrameTime());
    const bool bArrives = distance <= step;
    if (!bArrives)
    {
        pose.m_vAt = vWay * (1.0f / distance);
        pose.m_vPoint = m_vPosition + pose.m_vAt * step;
    }
    pose.m_vUp = k_vWorldUp;
    Place(pose, a_pTimer->FrameTime());
    return bArrives ? k_FollowPath : k_Launch;
}

u8 CKHkQ4Bird::FollowPath(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    const CKBirdTuning& rTuning = GetCages()->m_Tuning;
    const CKHkQ4BirdZone* pZone = GetZone();
    const auto passesOddSteps = [&](f32 a_fFrom, f32 a_fTo)
    { return pZone && pZone->m_pPathSteps && pZone->m_pPathSteps->CountStepsInRange(a_fFrom, a_fTo) % 2 == 1; };
    if (a_ePhase == CKStatePhase::Enter)
        m_Speed.target = passesOddSteps(0.0f, m_fPathDistance) ? rTuning.m_fFastSpeed : rTuning.m_fCalmSpeed;
    if (a_ePhase != CKStatePhase::Update)
        return k_FollowPath;
    const f32 before = m_fPathDistance;
    m_fPathDistance += AdvanceSpeed(a_pTimer->FrameTime());
    if (m_fPathDistance >= m_pPath->GetLength())
    {
        GetCages()->ReturnFreedBird(*this);
        return k_ui8NoState;
    }
    m_pPath->m_fCurrentDistance = before; // others fly there as well
    Pose pose;
    m_pPath->Evaluate(pose.m_vPoint, m_fPathDistance, &pose.m_vAt, &pose.m_vUp);
    Place(pose, a_pTimer->FrameTime());
    if (passesOddSteps(before, m_fPathDistance))
        m_Speed.target = m_Speed.target == rTuning.m_fCalmSpeed ? rTuning.m_fFastSpeed : rTuning.m_fCalmSpeed;
    return k_FollowPath;
}

f32 CKHkQ4Bird::Swing::Advance(f32 a_fLow, f32 a_fHigh, f32 a_fSpeed, f32 a_fFrameTime)
{
    if (m_Value.speed == 0.0f)
    {
        m_bUpwards = !m_bUpwards;
        const f32 end = m_bUpwards ? a_fHigh : a_fLow;
        m_Value.target = end - (end - m_Value.current) * RandFraction() * 0.5f;
        m_Value.targetSpeed = a_fSpeed;
        m_fHalfway = 0.5f * (m_Value.current + m_Value.target);
    }
    if (m_bUpwards ? m_Value.current >= m_fHalfway : m_Value.current <= m_fHalfway)
        m_Value.targetSpeed = 0.0f;
    return ApproachValueAccelerated(m_Value, a_fFrameTime);
}

void CKHkQ4Bird::Place(Pose a_Pose, f32 a_fFrameTime)
{
    constexpr f32 k_fMostTurns = 1440.0f, k_fSize = 1.5f;
    const CKBirdTuning& rTuning = GetCages()->m_Tuning;
    const f32 liveliness = rTuning.m_fLiveliness, now = m_Swirl.m_Value.current;
    m_vPosition = a_Pose.m_vPoint;
    CKMatrix place;
    if (!MakeFrameFromAt(place, a_Pose.m_vAt, a_Pose.m_vUp))
        MakeFrameFromAt(place, a_Pose.m_vAt, {1.0f, 0.0f, 0.0f});
    const f32 turn = m_Swirl.Advance(now - liveliness * k_fMostTurns, now + liveliness * k_fMostTurns,
                                     liveliness * rTuning.m_fSwirlSpeed, a_fFrameTime) *
                     k_fDegreesToRadians;
    const f32 radius = m_Radius.Advance(0.0f, liveliness * rTuning.m_fSwirlSpeed * rTuning.m_fRadius,
                                        liveliness * rTuning.m_fSwirlSpeed * rTuning.m_fRadiusSpeed, a_fFrameTime);
    const CKVector3 vAside = place.right * std::cos(turn) + place.up * std::sin(turn);
    ScaleMatrixAxes(place, k_fSize);
    SetMatrixPosition(place, m_vPosition + vAside * radius);
    m_pNode->SetModellingMatrix(place);
}
