// How a bar swings on its rope, and how long that is.

#include "audio/CKSoundList.h"
#include "core/CKApproach.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "fx/Chance.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkBar.h"
#include "mechanisms/RopeNode.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CSGHotSpot.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>

// It never hangs quite still.
void CKHkBar::KeepSwinging()
{
    constexpr f32 k_fSlow = 0.22f, k_fUpright = 0.05f;
    constexpr std::array<f32, k_AxisCount> k_afChances = {0.2f, 0.1f};
    for (u32 i = 0; i < k_AxisCount; ++i)
    {
        Swing& rSwing = m_aSwings[i];
        if (std::abs(rSwing.m_fSpeed) < k_fSlow && std::abs(rSwing.m_fAngle) < k_fUpright)
            rSwing.m_fSpeed = std::copysign((1.0f + RandFraction() * k_afChances[i]) * m_fMinKick, rSwing.m_fSpeed);
    }
}

void CKHkBar::KickAtRandom()
{
    for (Swing& rSwing : m_aSwings)
        rSwing.m_fSpeed = RandSpread() * m_fKickVelocity;
}

void CKHkBar::ReturnPull(f32 a_fTime)
{
    if (m_ePull == Pull::Pulled && !AdvanceBarClip(a_fTime) && !m_bStaysPulled)
    {
        m_ePull = Pull::Returning;
        m_fPullProgress = m_fPullDuration;
        SetBarClip(k_PullClip, m_fPullProgress);
        LoopListSound(m_pSounds, k_RopeSound);
        m_aEvents[k_OverEvent].Send(this);
    }
    else if (m_ePull == Pull::Returning)
    {
        m_fPullProgress -= m_fReturnTime > 0.0f ? a_fTime / m_fReturnTime : m_fPullProgress;
        if (m_fPullProgress > 0.0f)
            return;
        m_fPullProgress = 0.0f;
        m_ePull = Pull::AtRest;
        StopListSound(m_pSounds, k_RopeSound);
    }
}

bool CKHkBar::AdvanceBarClip(f32 a_fTime)
{
    auto* pModel = CastTo<CAnimatedNode>(m_pAnimNode);
    if (!pModel || !pModel->GetAnimation() || pModel->IsAnimationEnding(a_fTime))
        return false;
    pModel->AdvanceAnimationTime(a_fTime);
    return true;
}

void CKHkBar::SetBarClip(BarClip a_eClip, f32 a_fTime)
{
    auto* pModel = CastTo<CAnimatedNode>(m_pAnimNode);
    if (pModel && m_pAnimSet)
        pModel->SetAnimationNow(m_pAnimSet->GetAnimation(a_eClip, 0), a_fTime);
}

f32 CKHkBar::GetRopeLength()
{
    if (m_ePull == Pull::AtRest)
        return m_fRestLength;
    if (m_ePull == Pull::Pulled)
        return m_fPulledLength;
    const f32 share = m_fWobbleTime > 0.0f ? std::max(m_fWobbleTimer, 0.0f) / m_fWobbleTime : 0.0f;
    const f32 wobble = std::sin(share * m_fWobbleFrequency * k_fPi) * m_fWobbleAmplitude * share;
    const f32 way = Confine(m_fPullProgress + wobble / std::max(m_fPulledLength, 0.01f), 0.0f, m_fPullDuration);
    if (auto* pModel = CastTo<CAnimatedNode>(m_pAnimNode))
        pModel->SetAnimationTime(way);
    return std::lerp(m_fRestLength, m_fPulledLength, way / m_fPullDuration);
}

void CKHkBar::UpdateSwing(f32 a_fTime)
{
    UpdateGauge();
    Oscillate(a_fTime);
    TiltHandle(a_fTime);
    LayOutRope(GetRopeLength());
}

// In short steps, so that it swings alike at any frame rate.
void CKHkBar::Oscillate(f32 a_fTime)
{
    constexpr f32 k_fLongestStep = 1.0f / 120.0f, k_fStill = 0.0032f;
    const bool bLoaded = m_eState == State::Grabbing || m_eState == State::Hanging;
    const f32 damping = bLoaded ? m_fDampingHero : m_fDampingFree, most = m_fMaxAngle * k_fDegreesToRadians;
    const f32 steps = std::max(std::ceil(a_fTime / k_fLongestStep), 1.0f), step = a_fTime / steps;
    for (Swing& rSwing : m_aSwings)
    {
        if (std::abs(rSwing.m_fAngle) < k_fStill && std::abs(rSwing.m_fSpeed) < k_fStill)
            rSwing.m_fAngle = rSwing.m_fSpeed = 0.0f;
        for (f32 i = 0.0f; i < steps; ++i)
        {
            rSwing.m_fAcceleration = -rSwing.m_fAngle * m_fStiffness - rSwing.m_fSpeed * damping;
            rSwing.m_fSpeed += rSwing.m_fAcceleration * step;
            rSwing.m_fAngle += rSwing.m_fSpeed * step;
        }
        rSwing.m_fAngle = Confine(rSwing.m_fAngle, -most, most);
    }
}

// It follows the swing, and comes level again.
void CKHkBar::TiltHandle(f32 a_fTime)
{
    constexpr f32 k_fMost = 0.4f, k_fBack = 0.9f;
    const f32 along = m_aSwings[k_Along].m_fAcceleration, across = m_aSwings[k_Across].m_fAcceleration;
    const std::array<f32, 3> afPushes = {-0.07f * across, 0.12f * along, 0.14f * across};
    for (u32 i = 0; i < m_afTilts.size(); ++i)
        m_afTilts[i] =
            MoveTowards(std::clamp(m_afTilts[i] + afPushes[i] * a_fTime, -k_fMost, k_fMost), 0.0f, k_fBack * a_fTime);
}

void CKHkBar::LayOutRope(f32 a_fLength)
{
    const CKMatrix& rFrame = m_pFrameNode->GetWorldMatrix();
    const f32 along = a_fLength * std::sin(m_aSwings[k_Along].m_fAngle);
    const f32 across = a_fLength * std::sin(m_aSwings[k_Across].m_fAngle);
    const f32 fall = FastSqrt(std::max(a_fLength * a_fLength - along * along - across * across, 0.0f));
    CKVector3 vTop;
    m_pAnchor->GetWorldPosition(vTop);
    m_vRopeEnd = vTop - k_vWorldUp * fall + FlattenXZ(rFrame.at) * along + FlattenXZ(rFrame.right) * across;

    StretchRope(*m_pRopeNode, vTop, m_vRopeEnd);

    CKMatrix handle;
    MakeFrameFromAt(handle, rFrame.at, k_vWorldUp);
    const std::array<CKVector3, 3> avAxes = {handle.at, handle.right, handle.up};
    for (u32 i = 0; i < avAxes.size(); ++i)
        RotateMatrixInPlace(handle, avAxes[i], m_afTilts[i] * k_fRadiansToDegrees);
    SetMatrixPosition(handle, m_vRopeEnd);
    PlaceInWorld(*m_pHandleNode, handle);
}

// --- Where friends don't walk

void CKHkBar::BlockArea(const CKVector3& a_vPoint, f32 a_fRadius, bool a_bOn) const
{
    if (a_fRadius > 0.0f && Pages().m_pSrvPathFinding)
        Pages().m_pSrvPathFinding->BlockPathAreaAt(a_vPoint, a_fRadius, a_bOn);
}

void CKHkBar::BlockRestArea() const
{
    BlockArea(m_pFrameNode->GetWorldPosition() + m_pFrameNode->GetWorldMatrix().at, m_fRestAreaRadius, true);
}

void CKHkBar::MarkSwingArea(bool a_bBlocked) const
{
    CKVector3 vPoint;
    if (m_fSwingAreaRadius <= 0.0f || !m_pAnchor->GetWorldPosition(vPoint))
        return;
    vPoint.y = m_pFrameNode->GetWorldPosition().y;
    BlockArea(vPoint, m_fSwingAreaRadius, a_bBlocked);
    if (!a_bBlocked)
        BlockRestArea();
}
