#include "showcase/CKHkShowLark.h"

#include "camera/CKCameraPose.h"
#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "render/CNode.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkShowLark> s_Descriptor;

namespace
{
constexpr f32 k_fSpeed = 6.5f;
constexpr f32 k_fRounds = 8.0f; // seconds in the air, before it comes down
} // namespace

void CKHkShowLark::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pWings, m_vPerch);
}

void CKHkShowLark::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode || !m_pWings || !a_rTimer.IsRunning())
        return;
    m_pNode->SetHidden(!IsWithinDistanceXZ(m_vPosition, Pages().m_pSrvCamera->GetTargetPosition(), k_fInSight));
    m_fTime += a_rTimer.FrameTime();
    if (m_eState == State::Sits)
        Sit();
    else if (m_eState != State::InCage)
        Fly(a_rTimer.FrameTime());
    Super::Update(a_rTimer);
}

void CKHkShowLark::SitInCage(const CKMatrix& a_rPlace)
{
    constexpr f32 k_fShortest = 1.5f, k_fLongest = 4.0f;
    if (m_eState != State::InCage)
        m_fTime = 0.0f;
    m_eState = State::InCage;
    m_fShortestPause = k_fShortest;
    m_fLongestPause = k_fLongest;
    m_vPosition = a_rPlace.position;
    Pose(a_rPlace.at, 0.07f);
}

void CKHkShowLark::LetOut()
{
    m_eState = State::Rises;
    m_fTime = 0.0f;
    m_vStart = m_vPosition;
    constexpr f32 k_fAway = 4.0f;
    m_vAway = FlattenXZ(Pages().m_pSrvCamera->GetCameraDirection());
    NormalizeVector3(m_vAway);
    m_vAway *= k_fAway;
    m_vVelocity = k_vWorldUp * 2.0f;
    m_fShortestPause = 0.2f;
    m_fLongestPause = 1.0f;
    FallSilent();
    BeginPause();
}

void CKHkShowLark::SitOnPerch()
{
    constexpr f32 k_fShortest = 4.0f, k_fLongest = 12.0f;
    m_eState = State::Sits;
    m_fTime = 0.0f;
    m_fRest = std::lerp(20.0f, 50.0f, RandFraction());
    m_vPosition = m_vPerch;
    m_fShortestPause = k_fShortest;
    m_fLongestPause = k_fLongest;
    Sit();
}

// Up and away from whoever watches, in ever wider rounds, then down from above.
CKVector3 CKHkShowLark::GetGoal() const
{
    constexpr f32 k_fRadius = 4.5f, k_fHeight = 7.5f;
    if (m_eState == State::Settles)
    {
        const f32 above = 0.35f * DistanceXZ(m_vPosition, m_vPerch);
        return m_vPerch + k_vWorldUp * (above > 0.3f ? above : 0.0f);
    }
    const f32 turn = m_fTime * k_fSpeed / k_fRadius, risen = std::min(3.0f * m_fTime / k_fRounds, 1.0f);
    return m_vStart + m_vAway * risen + GetHeadingVector(turn) * (k_fRadius * risen * risen) +
           k_vWorldUp * (k_fHeight * risen);
}

void CKHkShowLark::Fly(f32 a_fFrameTime)
{
    constexpr f32 k_fEagerness = 5.0f, k_fNear = 0.12f;
    CKVector3 vWanted = GetGoal() - m_vPosition;
    const f32 distance = NormalizeVector3(vWanted);
    if (m_eState == State::Settles && distance < k_fNear)
        return SitOnPerch();
    vWanted *= std::min(k_fSpeed * 1.2f, 0.4f + 3.0f * distance);
    m_vVelocity += (vWanted - m_vVelocity) * (1.0f - std::exp(-k_fEagerness * a_fFrameTime));
    m_vPosition += m_vVelocity * a_fFrameTime;
    if (m_eState == State::Rises && m_fTime > k_fRounds)
        m_eState = State::Settles;
    Pose(m_vVelocity, 0.0f);

    constexpr f32 k_fBeats = 50.0f; // radians in a second
    m_pWings->SetHidden(false);
    m_pWings->SetScale(1.0f, 1.3f * std::sin(k_fBeats * m_fTime), 1.0f);
}

void CKHkShowLark::Sit()
{
    if (m_fTime > m_fRest)
        return LetOut();
    Pose(GetHeadingVector(2.0f + std::floor(m_fTime * 0.4f) * 1.9f), 0.05f);
}

// A hop is as high as that, now and then.
void CKHkShowLark::Pose(const CKVector3& a_vFacing, f32 a_fHop)
{
    CKVector3 vFacing = a_vFacing;
    vFacing.y *= 0.5f;
    CKMatrix place;
    MakeFrameFromAt(place, LengthSquaredVector3(vFacing) > 0.001f ? vFacing : CKVector3{0.0f, 0.0f, 1.0f}, k_vWorldUp);
    const f32 hop = std::sin(9.0f * m_fTime) * std::sin(1.3f * m_fTime);
    SetMatrixPosition(place, m_vPosition + k_vWorldUp * (a_fHop * std::max(hop, 0.0f)));
    m_pNode->SetModellingMatrix(place);
    if (a_fHop > 0.0f)
        m_pWings->SetHidden(true);
}
