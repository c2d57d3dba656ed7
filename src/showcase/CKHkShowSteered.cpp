#include "showcase/CKHkShowSteered.h"

#include "camera/CKSrvCamera.h"
#include "core/CKApproach.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "input/CKInput.h"
#include "render/CKSplineBase.h"
#include "render/CNode.h"
#include "render/CViewManager.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowSteered> s_Descriptor;

namespace
{
constexpr f32 k_fAcceleration = 30.0f;
constexpr f32 k_fTurnRate = 12.0f;   // radians per second
constexpr f32 k_fCrowdWeight = 3.0f; // against 1 for the stick
constexpr f32 k_fPauseBeforeTour = 2.5f;

// From 0 where the stick begins to count, to 1.
f32 ReadDeflection(GameAction::Id a_eAction, u32 a_ui32Player)
{
    const CKInputActionMap& rActions = *Pages().m_pInput->GetActionMap(k_GameControls);
    const u32 index = GameAction::GetIndex(a_eAction, a_ui32Player);
    const i32 filter = rActions.GetActionFilterLevel(index);
    return f32(std::max(0, rActions.GetActionState(index) - filter)) / f32(CKInputCodes::k_ui8Full - filter);
}
} // namespace

void CKHkShowSteered::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_vStart, m_ui8Player, m_fTopSpeed, m_fAttentionTime, m_bLeadsView, m_pTour);
}

void CKHkShowSteered::Activate()
{
    m_Avoider.m_pNode = m_pNode;
    Pages().m_pSrvAvoidance->AddAvoider(&m_Avoider);
}

void CKHkShowSteered::Deactivate()
{
    Pages().m_pSrvAvoidance->RemoveAvoider(&m_Avoider);
}

void CKHkShowSteered::OnLevelStart()
{
    if (m_bLeadsView)
        Pages().m_pSrvCamera->SetCamera(m_pNode, 0.0f, true);
}

void CKHkShowSteered::OnLevelRestart()
{
    ReturnToStart();
    OnLevelStart();
}

void CKHkShowSteered::ReturnToStart()
{
    m_Guide.reset();
    m_Walker.reset();
    m_vVelocity = {};
    m_fSpeed = 0.0f;
    m_fAttentionLeft = m_pTour ? k_fPauseBeforeTour : 0.0f;
    if (m_pNode)
        m_pNode->SetPosition(m_vStart);
}

void CKHkShowSteered::Update(const CKTimer& a_rTimer)
{
    const f32 frameTime = a_rTimer.FrameTime();
    if (!m_pNode || !a_rTimer.IsRunning() || frameTime <= 0.0f)
        return;
    CKVector3 vWish = ReadWish();
    m_fAttentionLeft = vWish == CKVector3() ? std::max(0.0f, m_fAttentionLeft - frameTime) : m_fAttentionTime;
    if (m_pTour)
        vWish = ConsultGuide(vWish, frameTime);
    Walk(vWish + m_Avoider.m_vPush * k_fCrowdWeight, frameTime);
    if (vWish != CKVector3())
        Face(vWish, frameTime);
}

CKVector3 CKHkShowSteered::ConsultGuide(const CKVector3& a_vWish, f32 a_fFrameTime)
{
    if (m_Guide && m_Guide->IsLost())
    {
        m_pNode->SetPosition(m_Guide->GetGoal());
        m_Guide.reset();
    }
    if (!m_Guide)
        m_Guide.emplace(*m_pTour, m_pNode->GetPosition());
    if (!WasSteeredLately())
        return m_Guide->Lead(m_pNode->GetPosition(), a_fFrameTime);
    m_Guide->Watch(m_pNode->GetPosition());
    return a_vWish;
}

CKVector3 CKHkShowSteered::ReadWish() const
{
    // A camera's `right` is the left of its picture, and stays level when it looks straight down.
    CKVector3 vLeft = FlattenXZ(Pages().m_pViewManager->m_pCameraNode->GetWorldMatrix().right);
    NormalizeVector3(vLeft);
    const CKVector3 vAhead = CrossVector3(vLeft, k_vWorldUp);

    using namespace GameAction;
    const CKVector3 vWish = vLeft * (ReadDeflection(k_Left, m_ui8Player) - ReadDeflection(k_Right, m_ui8Player)) +
                            vAhead * (ReadDeflection(k_Up, m_ui8Player) - ReadDeflection(k_Down, m_ui8Player));
    return vWish * (1.0f / std::max(1.0f, LengthVector3(vWish)));
}

void CKHkShowSteered::Walk(const CKVector3& a_vWish, f32 a_fFrameTime)
{
    CKVector3 vChange = a_vWish * m_fTopSpeed - m_vVelocity;
    const f32 missing = NormalizeVector3(vChange);
    const f32 possible = k_fAcceleration * a_fFrameTime;
    m_vVelocity = missing > possible ? m_vVelocity + vChange * possible : a_vWish * m_fTopSpeed;

    const CKVector3 vFrom = m_pNode->GetPosition();
    if (!m_Walker || m_Walker->m_vPosition != vFrom)
        m_Walker.emplace(*Pages().m_pSrvCollision, vFrom);
    m_Walker->Step(m_vVelocity, a_fFrameTime);
    m_pNode->SetPosition(m_Walker->m_vPosition);

    const f32 moved = DistanceXZ(m_Walker->m_vPosition, vFrom);
    m_fSpeed = std::min(moved / a_fFrameTime, LengthVector3(m_vVelocity)); // a ride isn't a walk
}

void CKHkShowSteered::Face(const CKVector3& a_vWish, f32 a_fFrameTime)
{
    CKApproach heading = {HeadingAngleFromZ(a_vWish), k_fTurnRate, HeadingAngleFromZ(m_pNode->m_Frame.m_Modelling.at)};
    m_pNode->SetRotation(k_vWorldUp, ApproachAngle(heading, a_fFrameTime) * k_fRadiansToDegrees);
}
