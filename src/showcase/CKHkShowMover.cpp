#include "showcase/CKHkShowMover.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKMessages.h"
#include "events/CKTimeCounter.h"
#include "render/CNode.h"
#include "world/CCollisionMeshBase.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkShowMover> s_Descriptor;

void CKHkShowMover::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_vWay, m_fTurn, m_fHeight, m_fSeconds, m_pBarrier, m_pClock);
}

i32 CKHkShowMover::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOn && a_ui16Message != k_MsgSwitchOff)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    Switch(a_ui16Message == k_MsgSwitchOn);
    return k_Handled;
}

void CKHkShowMover::Switch(bool a_bOn)
{
    m_bOn = a_bOn;
    if (m_pBarrier)
        m_pBarrier->SetEnabled(!a_bOn);
}

void CKHkShowMover::SetEnabled(bool a_bEnabled)
{
    Switch(a_bEnabled);
    m_fShare = a_bEnabled ? 1.0f : 0.0f;
    if (!IsDormant())
        Pose();
}

// The node comes with its sector, and stands where it always did.
void CKHkShowMover::Activate()
{
    Super::Activate();
    if (!m_pNode)
        return;
    m_Rest = m_pNode->m_Frame.m_Modelling;
    m_fShare = m_bOn ? 1.0f : 0.0f;
    Pose();
}

f32 CKHkShowMover::GetGoal() const
{
    constexpr f32 k_fLast = 0.3f; // is left when the time is over
    if (!m_bOn || !m_pClock || !m_pClock->IsRunning() || m_pClock->m_fPeriod <= 0.0f)
        return m_bOn ? 1.0f : 0.0f;
    return std::lerp(1.0f, k_fLast, std::clamp(m_pClock->GetValue() / m_pClock->m_fPeriod, 0.0f, 1.0f));
}

void CKHkShowMover::Update(const CKTimer& a_rTimer)
{
    const f32 goal = GetGoal();
    if (m_fShare == goal)
        return;
    const f32 step = m_fSeconds > 0.0f ? a_rTimer.FrameTime() / m_fSeconds : 1.0f;
    m_fShare = m_fShare < goal ? std::min(m_fShare + step, goal) : std::max(m_fShare - step, goal);
    Pose();
}

// Slowly at both ends.
void CKHkShowMover::Pose()
{
    if (!m_pNode)
        return;
    const f32 share = m_fShare * m_fShare * (3.0f - 2.0f * m_fShare);
    CKMatrix pose = m_Rest;
    RotateMatrixAboutUp(pose, m_fTurn * share);
    ScaleMatrixAxesXYZ(pose, 1.0f, std::lerp(1.0f, m_fHeight, share), 1.0f);
    pose.position = TransformPoint(m_Rest, m_vWay * share);
    m_pNode->SetModellingMatrix(pose);
}
