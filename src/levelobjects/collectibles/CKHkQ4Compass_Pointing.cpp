// The needle turns to the nearest cage, and a ring beats faster on the way there.

#include "audio/CKSoundList.h"
#include "camera/CKSrvCamera.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "fx/Chance.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"
#include "levelobjects/collectibles/CKHkQ4Compass.h"
#include "render/CAnimBlendDriver.h"
#include "render/CAnimationDictionary.h"
#include "render/CGeometry.h"
#include "render/CNode.h"
#include "render/NodeAlpha.h"

#include <algorithm>
#include <cmath>
#include <utility>

void CKHkQ4Compass::Point(const Team& a_rTeam, f32 a_fFrameTime)
{
    AdvanceClips(a_rTeam, a_fFrameTime);
    a_rTeam.m_pRider->m_pNode->UpdateWorldMatrix();
    const CKVector3 vFeet = a_rTeam.m_pRider->m_pNode->GetWorldPosition();
    PlaceNodes(vFeet);
    CKVector3 vWay;
    const bool bFound = m_pBirdGroup && m_pBirdGroup->FindNearestCage(vFeet, vWay);
    vWay -= vFeet + k_vWorldUp * m_fBodyHeight;
    const f32 distance = NormalizeVector3(vWay);
    const bool bInRange = bFound && distance <= m_fRange;
    TurnNeedle(bInRange ? &vWay : nullptr, a_fFrameTime);
    const u8 ui8Alpha = bInRange ? m_ui8AlphaInRange : m_ui8AlphaOutOfRange;
    SetChildrenAlpha(m_pNode, ui8Alpha);
    SetChildrenAlpha(m_pFacingNode, ui8Alpha);
    if (m_pPulseNode)
        m_pPulseNode->SetHidden(!bFound);
    if (bFound)
        Pulse(distance, a_fFrameTime);
}

void CKHkQ4Compass::AdvanceClips(const Team& a_rTeam, f32 a_fFrameTime) const
{
    constexpr f32 k_fFade = 0.2f;
    CKHeroAccess &rCarrier = *a_rTeam.m_pCarrier, &rRider = *a_rTeam.m_pRider;
    if (rCarrier.GetOwner() == this)
    {
        if (rCarrier.IsAnimationEnding(a_fFrameTime)) // from now on she goes where her player wants
        {
            rCarrier.DetachFromOwner();
            rCarrier.SetCarriesCompanion(true);
        }
        else
            rCarrier.AdvanceOwnerAnimationTime(a_fFrameTime);
    }
    if (m_pRiderAnims && rRider.GetAnimation() == m_pRiderAnims->GetEntry(k_Lands) &&
        rRider.IsAnimationEnding(a_fFrameTime))
        rRider.PlayOwnerAnimation(m_pRiderAnims->GetEntry(k_Rides), CAnimBlendDriver::k_FromFrozenPose, k_fFade);
    else
        rRider.AdvanceOwnerAnimationTime(a_fFrameTime);
}

void CKHkQ4Compass::PlaceNodes(const CKVector3& a_vFeet)
{
    m_pNode->SetPosition(a_vFeet + k_vWorldUp * m_fBodyHeight);
    if (m_pPulseNode)
        m_pPulseNode->SetPosition(a_vFeet);
    if (!m_pFacingNode)
        return;
    m_pFacingNode->SetPosition(a_vFeet + k_vWorldUp * m_fFacingHeight);
    m_pFacingNode->AlignUpAxisWithRight(k_vWorldUp, -Pages().m_pSrvCamera->GetCameraDirection());
}

// The needle lies along its node's `up`. Without a way to point to it stands upright, and spins.
void CKHkQ4Compass::TurnNeedle(const CKVector3* a_pWay, f32 a_fFrameTime)
{
    if (a_pWay)
    {
        m_Heading.target = RandAround(HeadingAngle(*a_pWay), m_fHeadingJitter);
        m_Heading.arrivalSpeed = 0.0f;
        ApproachAngleSmooth(m_Heading, a_fFrameTime);
    }
    else
        m_Heading.current = std::fmod(m_Heading.current + m_fTurnSpeed * a_fFrameTime, k_fTwoPi);
    m_Tilt.target = a_pWay ? 0.5f * k_fPi - std::asin(std::clamp(a_pWay->y, -1.0f, 1.0f)) : 0.0f;
    m_Tilt.targetSpeed = m_fTiltSpeed;
    ApproachValueAccelerated(m_Tilt, a_fFrameTime);

    const CKVector3 vAhead = {std::cos(m_Heading.current), 0.0f, std::sin(m_Heading.current)};
    const f32 upwards = std::cos(m_Tilt.current), along = std::sin(m_Tilt.current);
    CKMatrix place;
    MakeFrameFromUpByRight(place, k_vWorldUp * upwards + vAhead * along, vAhead * upwards - k_vWorldUp * along);
    SetMatrixPosition(place, m_pNode->GetPosition());
    m_pNode->SetModellingMatrix(place);
}

void CKHkQ4Compass::Pulse(f32 a_fDistance, f32 a_fFrameTime)
{
    const bool bInRange = a_fDistance <= m_fRange;
    if (std::exchange(m_bPulseBegins, false))
        PlayListSound(m_pSoundList, k_Beep);
    m_fPulsePhase += a_fFrameTime * (bInRange ? std::lerp(m_fPulseRateNear, m_fPulseRateEdge, a_fDistance / m_fRange)
                                              : m_fPulseRateFar);
    if (m_fPulsePhase >= m_fPulseEnd)
    {
        m_fPulsePhase = m_fPulseStart;
        m_bPulseBegins = true;
    }
    if (!m_pPulseNode)
        return;
    const CKVector3 vPlace = m_pPulseNode->GetPosition();
    m_pPulseNode->SetScale(m_fPulsePhase, 1.0f, m_fPulsePhase);
    m_pPulseNode->SetPosition(vPlace);
    const auto share = [](f32 a_fPart, f32 a_fWhole)
    { return a_fWhole > 0.0f ? std::clamp(a_fPart / a_fWhole, 0.0f, 1.0f) : 1.0f; };
    const f32 fade = std::min(share(m_fPulsePhase - m_fPulseStart, m_fPulseFullFrom - m_fPulseStart),
                              share(m_fPulseEnd - m_fPulsePhase, m_fPulseEnd - m_fPulseFullTo));
    SetChildrenAlpha(m_pPulseNode, u8(fade * f32(bInRange ? m_ui8AlphaInRange : m_ui8AlphaOutOfRange)));
}

void CKHkQ4Compass::Colour(CNode* a_pNode, u8 a_ui8Alpha) const
{
    for (CGeometry* p = a_pNode ? a_pNode->m_pFirstGeometry : nullptr; p; p = p->m_pNextGeometry)
        p->SetColor(m_Colour);
    SetChildrenAlpha(a_pNode, a_ui8Alpha);
}

void CKHkQ4Compass::SetNodesHidden(bool a_bHidden) const
{
    for (CNode* pNode : {m_pNode, m_pFacingNode, m_pPulseNode})
        if (pNode)
            pNode->SetHidden(a_bHidden);
}
