#include "script/cinematics/CKFlaggedPathCinematicBloc.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "render/CKFlaggedPath.h"
#include "render/CNode.h"
#include "world/CKGroundProbe.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKFlaggedPathCinematicBloc> s_Descriptor;

CKFlaggedPathCinematicBloc::CKFlaggedPathCinematicBloc()
    : m_States(
          *this,
          []
          {
              using Self = CKFlaggedPathCinematicBloc;
              static constexpr CKStateSwitch<Self>::Handler k_aStates[] = {&Self::Wait, &Self::Travel, &Self::Arrive};
              return std::span(k_aStates);
          }())
{
}

void CKFlaggedPathCinematicBloc::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fArrivalSpeed, m_fTravelSpeed, m_fWaitTime, m_fTurnSpeed, m_pPath, m_ai32Animations, m_bOnGround,
                 m_afSpeeds, m_afAccelerations, m_fYaw);
    if (!a_rIo.IsReading())
        return;
    m_fWaitLeft = m_fWaitTime;
    const auto check = [](f32& a_rfSpeed) { a_rfSpeed = std::isfinite(a_rfSpeed) ? a_rfSpeed : 0.0f; };
    for (f32* pfSpeed : {&m_fArrivalSpeed, &m_fTravelSpeed, &m_fTurnSpeed})
        check(*pfSpeed);
    std::ranges::for_each(m_afSpeeds, check);
    std::ranges::for_each(m_afAccelerations, check);
}

i32 CKFlaggedPathCinematicBloc::GetActorAnim(u32 a_ui32Index) const
{
    return a_ui32Index < m_ai32Animations.size() ? m_ai32Animations[a_ui32Index] : -1;
}

i32 CKFlaggedPathCinematicBloc::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    const u32 number = a_rPayload.GetValue().m_ui32;
    switch (a_ui16Message)
    {
    case k_MessageState:
        if (IsActive() && (number < k_StateCount || number == k_ui8NoState))
            m_States.SwitchTo(static_cast<u8>(number));
        return k_Handled;
    case k_MessageSpeed:
        if (number < m_afSpeeds.size())
            m_Speed.target = m_afSpeeds[number];
        return k_Handled;
    case k_MessageAcceleration:
        if (number < m_afAccelerations.size())
            m_Speed.speed = m_afAccelerations[number];
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

void CKFlaggedPathCinematicBloc::BeginActing(CNode& a_rActor)
{
    if (!m_pPath)
        return Finish();
    m_fDistance = 0.0f;
    m_Facing.current = a_rActor.m_Frame.m_Modelling.at;
    CKVector3 vStart;
    m_pPath->EvaluateQuiet(vStart, m_fDistance, HasFlag(k_FacesAhead) ? &m_Facing.current : nullptr);
    NormalizeVector3(m_Facing.current);
    m_States.SwitchTo(k_Travelling);
}

void CKFlaggedPathCinematicBloc::Act(CNode& a_rActor, const CKTimer& a_rTimer)
{
    if (m_fDistance >= m_pPath->GetLength())
        return Finish();
    const f32 frameTime = a_rTimer.FrameTime();
    ApproachValue(m_Speed, frameTime);
    if (m_States.m_ui8Current != k_Waiting)
        m_fDistance = std::max(0.0f, m_fDistance + frameTime * m_Speed.current);
    CKVector3 vPoint, vAhead;
    m_pPath->Evaluate(vPoint, m_fDistance, &vAhead);

    Place(a_rActor, vPoint);
    Face(a_rActor, vAhead, frameTime);
    m_States.Update(a_rTimer);
    AdvanceActorAnim(frameTime);
}

void CKFlaggedPathCinematicBloc::Place(CNode& a_rActor, CKVector3 a_vPoint) const
{
    const CKGroundHit ground = m_bOnGround || HasFlag(k_ShadowOnGround) ? FindGround(a_vPoint) : CKGroundHit();
    if (m_bOnGround)
        a_vPoint = GetGroundHitPoint(ground, a_vPoint);
    a_rActor.SetPosition(a_vPoint);
    ShowShadow(a_vPoint, ground);
}

// Where the path goes straight up or down he stays as he is.
void CKFlaggedPathCinematicBloc::Face(CNode& a_rActor, const CKVector3& a_vAhead, f32 a_fFrameTime)
{
    if (HasFlag(k_FacesAhead))
    {
        m_Facing.target = a_vAhead;
        m_Facing.speed = m_fTurnSpeed;
        m_Facing.Advance(a_fFrameTime);
        NormalizeVector3(m_Facing.current);
    }
    CKMatrix facing;
    if (!MakeFrameFromAt(facing, m_Facing.current, k_vWorldUp))
        return;
    if (HasFlag(k_Turned))
        RotateMatrixAboutUp(facing, m_fYaw);
    TurnActor(a_rActor, facing);
}

// --- States

void CKFlaggedPathCinematicBloc::Enter(State a_eState, f32 a_fSpeed)
{
    PlayActorAnim(m_ai32Animations[a_eState]);
    m_Speed = {a_fSpeed, a_fSpeed, a_fSpeed};
}

u8 CKFlaggedPathCinematicBloc::Wait(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        Enter(k_Waiting, 0.0f);
    if (a_ePhase != CKStatePhase::Update)
        return k_Waiting;
    m_fWaitLeft -= a_pTimer->FrameTime();
    return m_fWaitLeft >= 0.0f ? k_Waiting : k_Travelling;
}

u8 CKFlaggedPathCinematicBloc::Travel(const CKTimer*, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        Enter(k_Travelling, m_fTravelSpeed);
    return k_Travelling;
}

u8 CKFlaggedPathCinematicBloc::Arrive(const CKTimer*, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        Enter(k_Arriving, m_fArrivalSpeed);
    return k_Arriving;
}
