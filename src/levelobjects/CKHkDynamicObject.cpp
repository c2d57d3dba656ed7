#include "levelobjects/CKHkDynamicObject.h"

#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKStateRecord.h"
#include "core/CKTimer.h"
#include "events/CKCallbackDescriptor.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"
#include "render/curves/CKCurve2DCpnt.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkDynamicObject> s_Descriptor;

void CKHkDynamicObject::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fFaceTurnSpeed, m_fFaceMaxAngle, m_fFaceDistance, m_ui32Mode, m_pMoveCurve, m_vMoveDirection,
                 m_fMoveSpeed, m_fMoveLength, m_fMoveTime, m_pSpinCurve, m_fSpinSpeed, m_fSpinPeriod, m_pOrbitCurve,
                 m_vOrbitPoint);
    a_rIo.Unused<CKVector3>(); // the orbit's axis: it follows from the mode
    a_rIo.Fields(m_fOrbitSpeed, m_fOrbitPeriod, m_pTurnCurve, m_fTurnSpeed, m_fTurnPause);
    a_rIo.Unused<CKBaseObject*>();
    a_rIo.Fields(m_fScale, m_StartPose, m_OtherPose);
    a_rIo.Unused<CKBaseObject*>();
    a_rIo.Fields(m_TurnEndEvents, m_PauseEndEvents);
}

void CKHkDynamicObject::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext != CKLoadContext::Level)
        return;
    m_vSpinAxis = TransformVector(m_StartPose, GetAxis(k_ui32SpinAxisShift));
    m_vOrbitAxis = GetAxis(k_ui32OrbitAxisShift);
    if (Has(k_OrbitAxisInPose))
        m_vOrbitAxis = TransformVector(m_StartPose, m_vOrbitAxis);
    m_ui32ModeAtStart = m_ui32Mode;
    m_Pose = m_RestPose = m_StartPose;
}

CKVector3 CKHkDynamicObject::GetAxis(u32 a_ui32Shift) const
{
    constexpr f32 k_fTwo = 0.70710677f, k_fThree = 0.5773505f;
    constexpr std::array<CKVector3, 8> k_avAxes = {{{1, 0, 0},
                                                    {0, 1, 0},
                                                    {0, 0, 1},
                                                    {k_fTwo, k_fTwo, 0},
                                                    {0, k_fTwo, k_fTwo},
                                                    {k_fTwo, 0, k_fTwo},
                                                    {k_fThree, k_fThree, k_fThree},
                                                    {0, 1, 0}}};
    return k_avAxes[m_ui32Mode >> a_ui32Shift & 7];
}

// --- Phases and states

void CKHkDynamicObject::ResetMotions()
{
    m_fWay = m_fCurveTime = m_fSpinTime = m_fTurnTime = m_fTargetAngle = m_fPause = m_fAngle = 0.0f;
    m_fSide = 1.0f;
}

void CKHkDynamicObject::BeginFromRest()
{
    ResetMotions();
    m_Pose = m_RestPose;
}

void CKHkDynamicObject::Notify(u32 a_ui32Kind)
{
    Super::Notify(a_ui32Kind);
    m_RestPose = m_StartPose;
    m_fAngleOffset = 0.0f;
    BeginFromRest();
}

i32 CKHkDynamicObject::ApplyState(const CKStateRecord& a_rState)
{
    const bool bOther = a_rState.m_ui32Value != 0;
    m_RestPose = bOther ? m_OtherPose : m_StartPose;
    m_fAngleOffset = bOther ? HeadingAngle(m_OtherPose.at) - HeadingAngle(m_StartPose.at) : 0.0f;
    BeginFromRest();
    return 1;
}

void CKHkDynamicObject::OnLevelStart()
{
    BeginFromRest();
    m_ui32ModeAtStart = m_ui32Mode;
}

void CKHkDynamicObject::OnLevelRestart()
{
    if (IsDormant())
        return;
    m_ui32Mode = m_ui32ModeAtStart;
    BeginFromRest();
    Show();
}

void CKHkDynamicObject::Activate()
{
    Super::Activate();
    m_Pose = m_RestPose;
    Show();
}

void CKHkDynamicObject::Deactivate()
{
    Super::Deactivate();
    m_ui32Mode = m_ui32ModeAtStart;
    m_Pose = m_StartPose;
    Show();
}

// --- Messages

f32 CKHkDynamicObject::GetHeading() const
{
    return std::round((m_fAngle - m_fAngleOffset) * k_fRadiansToDegrees);
}

i32 CKHkDynamicObject::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32Heading)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetFloatCallback<&CKHkDynamicObject::GetHeading>();
    return 0;
}

i32 CKHkDynamicObject::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    constexpr u32 k_ui32AllMotions = k_Moves | k_Orbits | k_Spins | k_FacesLeader | k_Turns | k_OrbitTurns;
    switch (a_ui16Message)
    {
    case k_MsgTurnTo:
        TurnTo(a_rPayload.GetValue().m_f32);
        return k_Handled;
    case k_MsgTurnBy:
        TurnBy(a_rPayload.GetValue().m_f32);
        return k_Handled;
    case k_MsgStopAll:
        m_ui32Mode &= ~k_ui32AllMotions;
        break;
    case k_MsgMove:
        SwitchPlace(k_Moves, k_Orbits | k_OrbitTurns);
        break;
    case k_MsgOrbit:
        SwitchPlace(k_Orbits, k_Moves);
        break;
    case k_MsgSpin:
        SwitchTurn(k_Spins, k_FacesLeader | k_Turns | k_OrbitTurns);
        break;
    case k_MsgTurn:
        SwitchTurn(k_Turns, k_Spins | k_FacesLeader | k_OrbitTurns);
        break;
    case k_MsgFaceLeader:
        SwitchTurn(k_FacesLeader, k_Spins | k_Turns | k_OrbitTurns);
        break;
    case k_MsgEndMove:
        m_ui32Mode &= ~k_Moves;
        break;
    case k_MsgEndOrbit:
        m_ui32Mode &= ~k_Orbits;
        break;
    case k_MsgEndSpin:
        m_ui32Mode &= ~k_Spins;
        break;
    case k_MsgEndTurn:
        m_ui32Mode &= ~k_Turns;
        break;
    case k_MsgEndFacing:
        m_ui32Mode &= ~k_FacesLeader;
        break;
    default:
        break;
    }
    return Super::HandleMessage(a_ui16Message, a_rPayload);
}

// From where it is now.
void CKHkDynamicObject::SwitchPlace(u32 a_ui32On, u32 a_ui32Off)
{
    if (Has(a_ui32On))
        return;
    m_ui32Mode = (m_ui32Mode | a_ui32On) & ~a_ui32Off;
    SetMatrixPosition(m_RestPose, m_Pose.position);
    m_fWay = m_fCurveTime = 0.0f;
}

void CKHkDynamicObject::SwitchTurn(u32 a_ui32On, u32 a_ui32Off)
{
    if (Has(a_ui32On))
        return;
    m_ui32Mode = (m_ui32Mode | a_ui32On) & ~a_ui32Off;
    const CKVector3 vPlace = m_RestPose.position;
    m_RestPose = m_Pose;
    SetMatrixPosition(m_RestPose, vPlace);
    m_fAngle = m_fSpinTime = m_fTargetAngle = 0.0f;
}

// The shorter way round.
static f32 UnwrapTowards(f32 a_fAngle, f32 a_fTarget)
{
    if (a_fTarget < 0.0f && a_fAngle > 0.5f * k_fPi)
        return a_fAngle - k_fTwoPi;
    return a_fTarget > 0.0f && a_fAngle < -0.5f * k_fPi ? a_fAngle + k_fTwoPi : a_fAngle;
}

void CKHkDynamicObject::TurnTo(f32 a_fDegrees)
{
    if (!Has(k_Turns))
        return;
    m_fTurnTime = 0.0f;
    m_fTargetAngle = std::remainder(a_fDegrees * k_fDegreesToRadians + m_fAngleOffset, k_fTwoPi);
    m_fFromAngle = m_fAngle = UnwrapTowards(m_fAngle, m_fTargetAngle);
    if (m_fTargetAngle == m_fAngle)
        EndTurn();
}

void CKHkDynamicObject::TurnBy(f32 a_fDegrees)
{
    if (!Has(k_Turns))
        return;
    m_fTurnTime = 0.0f;
    m_fTargetAngle = a_fDegrees * k_fDegreesToRadians + (Has(k_TurnsByCurve) ? 0.0f : m_fAngle);
    m_fFromAngle = m_fAngle;
    if (m_fPause <= 0.0f)
        m_PauseEndEvents.Send(this);
}

void CKHkDynamicObject::EndTurn()
{
    m_fAngle = m_fTargetAngle = std::fmod(m_fAngle, k_fTwoPi);
    m_fPause = m_fTurnPause;
    m_TurnEndEvents.Send(this);
}

// --- From frame to frame

void CKHkDynamicObject::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode || !a_rTimer.IsRunning())
        return;
    const f32 time = a_rTimer.FrameTime();
    if (Has(k_Moves))
        SetMatrixPosition(m_Pose, Has(k_MovesByCurve) ? MoveByCurve(time) : MoveToAndFro(time));
    else if (Has(k_Orbits))
        SetMatrixPosition(m_Pose, Orbit(time));
    if (Has(k_Spins))
        Spin(time);
    else if (Has(k_FacesLeader))
        FaceLeader(time);
    else if (Has(k_Turns))
        ContinueTurn(time);
    Show();
}

void CKHkDynamicObject::Show()
{
    if (!m_pNode)
        return;
    CKMatrix shown = m_Pose;
    if (m_fScale != 1.0f)
        ScaleMatrixAxes(shown, m_fScale);
    m_pNode->SetModellingMatrix(shown);
}

CKVector3 CKHkDynamicObject::MoveToAndFro(f32 a_fSeconds)
{
    const f32 way = m_fWay + m_fSide * m_fMoveSpeed * a_fSeconds;
    if (way > 0.0f && way < m_fMoveLength)
    {
        m_fWay = way;
        return m_RestPose.position + m_vMoveDirection * way;
    }
    const f32 end = m_fSide > 0.0f ? m_fMoveLength : 0.0f;
    if (Has(k_JumpsBack))
    {
        m_fWay = 0.0f;
        return m_RestPose.position;
    }
    if (Has(k_ComesBack))
    {
        m_fSide = -m_fSide;
        m_fWay = end;
    }
    return m_RestPose.position + m_vMoveDirection * end;
}

CKVector3 CKHkDynamicObject::MoveByCurve(f32 a_fSeconds)
{
    m_fCurveTime += m_fSide * a_fSeconds;
    if (!m_pMoveCurve)
        return m_RestPose.position;
    if (m_fCurveTime <= 0.0f || m_fCurveTime >= m_fMoveTime)
    {
        if (Has(k_JumpsBack))
        {
            m_fWay = m_fCurveTime = 0.0f;
            return m_RestPose.position;
        }
        m_fCurveTime = m_fSide > 0.0f || !Has(k_ComesBack) ? m_fMoveTime : 0.0f;
        if (Has(k_ComesBack))
            m_fSide = -m_fSide;
    }
    m_fWay = m_pMoveCurve->Evaluate(m_fCurveTime);
    return m_RestPose.position + m_vMoveDirection * m_fWay;
}

CKVector3 CKHkDynamicObject::Orbit(f32 a_fSeconds)
{
    if (Has(k_OrbitsByCurve))
    {
        m_fCurveTime += a_fSeconds;
        if (m_fCurveTime > m_fOrbitPeriod)
            m_fCurveTime = m_fOrbitPeriod > 0.0f ? std::fmod(m_fCurveTime, m_fOrbitPeriod) : 0.0f;
        m_fWay = m_pOrbitCurve ? m_pOrbitCurve->Evaluate(m_fCurveTime) : 0.0f;
    }
    else
        m_fWay = std::fmod(m_fWay + a_fSeconds * m_fOrbitSpeed, 360.0f);
    CKMatrix around;
    if (Has(k_OrbitTurns)) // it looks at the axis
    {
        CKVector3 vInwards = m_vOrbitPoint - m_RestPose.position;
        vInwards -= m_vOrbitAxis * DotVector3(vInwards, m_vOrbitAxis);
        around = m_RestPose;
        if (NormalizeVector3(vInwards) > 0.0f)
            MakeFrameFromAt(around, vInwards, m_RestPose.up);
    }
    SetMatrixPosition(around, m_RestPose.position);
    RotateMatrixAboutPoint(around, m_vOrbitPoint, m_vOrbitAxis, m_fWay);
    if (Has(k_OrbitTurns))
        m_Pose = around;
    return around.position;
}

void CKHkDynamicObject::TurnFromRest(const CKVector3& a_vAxis, f32 a_fDegrees)
{
    const CKVector3 vPlace = m_Pose.position;
    m_Pose = m_RestPose;
    RotateMatrixInPlace(m_Pose, a_vAxis, a_fDegrees);
    SetMatrixPosition(m_Pose, vPlace);
}

void CKHkDynamicObject::Spin(f32 a_fSeconds)
{
    if (Has(k_SpinsByCurve))
    {
        m_fSpinTime += a_fSeconds;
        if (m_fSpinTime > m_fSpinPeriod)
            m_fSpinTime = 0.0f;
        m_fAngle = m_pSpinCurve ? m_pSpinCurve->Evaluate(m_fSpinTime) : 0.0f;
    }
    else
        m_fAngle = std::fmod(m_fAngle + a_fSeconds * m_fSpinSpeed, 360.0f);
    TurnFromRest(m_vSpinAxis, m_fAngle);
}

void CKHkDynamicObject::FaceLeader(f32 a_fSeconds)
{
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    const CKHeroAccess* pLeader = pHeroes ? pHeroes->GetLeader() : nullptr;
    if (!pLeader)
        return;
    CKVector3 vWay = FlattenXZ(pLeader->GetPosition() - m_pNode->GetWorldPosition());
    if (NormalizeVector3(vWay) <= m_fFaceDistance)
    {
        const f32 side = DotVector3(vWay, m_RestPose.right) < 0.0f ? -1.0f : 1.0f;
        const f32 wanted = std::clamp(side * std::acos(std::clamp(DotVector3(vWay, m_RestPose.at), -1.0f, 1.0f)),
                                      -m_fFaceMaxAngle, m_fFaceMaxAngle);
        const f32 step = a_fSeconds * m_fFaceTurnSpeed;
        m_fAngle = UnwrapTowards(m_fAngle, wanted);
        m_fAngle += Confine(wanted - m_fAngle, -step, step);
    }
    TurnFromRest(k_vWorldUp, m_fAngle * k_fRadiansToDegrees);
}

void CKHkDynamicObject::ContinueTurn(f32 a_fSeconds)
{
    if (m_fPause > 0.0f)
    {
        m_fPause = std::max(m_fPause - a_fSeconds, 0.0f);
        if (m_fPause == 0.0f)
            m_PauseEndEvents.Send(this);
        return;
    }
    if (m_fTargetAngle != m_fAngle)
    {
        const bool bByCurve = Has(k_TurnsByCurve);
        const f32 end = m_pTurnCurve && !m_pTurnCurve->m_aKeys.empty() ? m_pTurnCurve->m_aKeys.back().m_fTime : 0.0f;
        const f32 step = a_fSeconds * m_fTurnSpeed;
        m_fTurnTime += a_fSeconds;
        if (bByCurve ? !m_pTurnCurve || m_fTurnTime > end : std::abs(m_fTargetAngle - m_fAngle) <= step)
        {
            m_fAngle = m_fTargetAngle;
            EndTurn();
        }
        else if (bByCurve)
            m_fAngle = m_fFromAngle + m_pTurnCurve->Evaluate(m_fTurnTime) * (m_fTargetAngle - m_fFromAngle);
        else
            m_fAngle += std::copysign(step, m_fTargetAngle - m_fAngle);
    }
    TurnFromRest(k_vWorldUp, m_fAngle * k_fRadiansToDegrees);
}
