#include "fx/signs/CKTargetCursorFx.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "fx/signs/Facing.h"
#include "render/CGeometry.h"
#include "render/CNode.h"
#include "render/NodeAlpha.h"

#include <cmath>

static const CKClassDescriptor<CKTargetCursorFxData> s_DataDescriptor;
static const CKClassDescriptor<CKTargetCursorNodeFx> s_NodeDescriptor;

void CKTargetCursorFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fFadeInTime, m_fFadeOutTime, m_ui8FadeInStartAlpha, m_ui8FadeInEndAlpha, m_ui8FadeOutEndAlpha,
                 m_fFadeInStartScale, m_fFadeInEndScale, m_fFadeOutEndScale, m_fFadeInTurnSpeed, m_fFadeOutTurnSpeed,
                 m_fPulseMinScale, m_fPulseMaxScale, m_fPulseScaleSpeed, m_ui8PulseMinAlpha, m_ui8PulseMaxAlpha,
                 m_fPulseAlphaSpeed, m_fPulseTurnSpeed);
    a_rIo.Fields(m_vOffset, m_fNearDistance, m_fNearFactor, m_fFarDistance, m_fFarFactor);
}

CKFullClassId CKTargetCursorFxData::GetNodeFxClassId() const
{
    return CKTargetCursorNodeFx::k_FullClassId;
}

i32 CKTargetCursorFxData::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    return a_ui16Message == k_MsgPlay || a_ui16Message == k_MsgStop ? k_Handled : k_NotHandled;
}

void CKTargetCursorNodeFx::Unload()
{
    Super::Unload();
    m_pCursorNode = nullptr;
}

void CKTargetCursorNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pCursorNode);
}

void CKTargetCursorNodeFx::Prepare()
{
    Super::Prepare();
    SetFxFlags(k_Reserved, true);
    m_vPoint = {};
    if (m_pCursorNode)
        m_pCursorNode->SetHidden(false);
    FadeIn(m_pOwner);
}

void CKTargetCursorNodeFx::Stop()
{
    Super::Stop();
    if (m_pCursorNode)
        m_pCursorNode->SetHidden(true);
}

void CKTargetCursorNodeFx::SetPosition(const CKVector3& a_vPoint, const CKBaseObject* a_pOwner)
{
    if (IsReservedBy(a_pOwner))
        m_vPoint = a_vPoint;
}

void CKTargetCursorNodeFx::FadeIn(const CKBaseObject* a_pOwner)
{
    if (!IsReservedBy(a_pOwner))
        return;
    const CKTargetCursorFxData& rData = GetData();
    const bool fades = rData.m_fFadeInTime > 0.0f;
    SetFxFlags(k_FadingOut, false);
    SetFxFlags(k_FadingIn, fades);
    SetFxFlags(k_Growing | k_Rising, !fades);
    m_fTimeLeft = rData.m_fFadeInTime;
    m_fAngle = 0.0f;
    m_fAlpha = fades ? rData.m_ui8FadeInStartAlpha : rData.m_ui8PulseMinAlpha;
    m_fScale = fades ? rData.m_fFadeInStartScale : rData.m_fPulseMinScale;
    SetChildrenAlpha(m_pCursorNode, u8(m_fAlpha));
}

void CKTargetCursorNodeFx::FadeOut(const CKBaseObject* a_pOwner, bool a_bAtOnce)
{
    if (!IsReservedBy(a_pOwner) || IsIdle())
        return;
    m_fTimeLeft = GetData().m_fFadeOutTime;
    if (a_bAtOnce || !(m_fTimeLeft > 0.0f))
        return Stop();
    SetFxFlags(k_FadingIn, false);
    SetFxFlags(k_FadingOut, true);
    m_fFadeOutAlpha = m_fAlpha;
    m_fFadeOutScale = m_fScale;
}

void CKTargetCursorNodeFx::FadeOutAndRelease(const CKBaseObject* a_pOwner, bool a_bAtOnce)
{
    FadeOut(a_pOwner, a_bAtOnce);
    Release(a_pOwner);
}

void CKTargetCursorNodeFx::OnReleased()
{
    if (!(m_ui8FxFlags & k_FadingOut))
        Stop();
}

void CKTargetCursorNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    if (!m_pCursorNode)
        return;
    const f32 seconds = a_rTimer.FrameTime();
    f32 turnSpeed = GetData().m_fPulseTurnSpeed;
    m_fTimeLeft -= seconds;
    if (m_ui8FxFlags & k_FadingIn)
    {
        turnSpeed = GetData().m_fFadeInTurnSpeed;
        ContinueFadeIn();
    }
    else if (m_ui8FxFlags & k_FadingOut)
    {
        turnSpeed = GetData().m_fFadeOutTurnSpeed;
        ContinueFadeOut();
    }
    else
        Pulse(seconds);
    m_fAngle = std::fmod(m_fAngle + turnSpeed * seconds, 360.0f);
    SetChildrenAlpha(m_pCursorNode, u8(m_fAlpha));
    Place();
}

void CKTargetCursorNodeFx::ContinueFadeIn()
{
    const CKTargetCursorFxData& rData = GetData();
    const f32 done = m_fTimeLeft > 0.0f ? 1.0f - m_fTimeLeft / rData.m_fFadeInTime : 1.0f;
    m_fAlpha = std::lerp(f32(rData.m_ui8FadeInStartAlpha), f32(rData.m_ui8FadeInEndAlpha), done);
    m_fScale = std::lerp(rData.m_fFadeInStartScale, rData.m_fFadeInEndScale, done);
    if (done < 1.0f)
        return;
    // The pulse goes on in the same direction, unless it is at its end.
    const auto goesUp = [](f32 a_fValue, f32 a_fLow, f32 a_fHigh, bool a_bRose)
    { return a_fValue <= a_fLow || (a_fValue < a_fHigh && a_bRose); };
    SetFxFlags(k_FadingIn, false);
    SetFxFlags(k_Growing, goesUp(m_fScale, rData.m_fPulseMinScale, rData.m_fPulseMaxScale,
                                 rData.m_fFadeInStartScale <= rData.m_fFadeInEndScale));
    SetFxFlags(k_Rising, goesUp(m_fAlpha, rData.m_ui8PulseMinAlpha, rData.m_ui8PulseMaxAlpha,
                                rData.m_ui8FadeInStartAlpha <= rData.m_ui8FadeInEndAlpha));
}

void CKTargetCursorNodeFx::ContinueFadeOut()
{
    const CKTargetCursorFxData& rData = GetData();
    const f32 left = m_fTimeLeft > 0.0f ? m_fTimeLeft / rData.m_fFadeOutTime : 0.0f;
    m_fAlpha = std::lerp(f32(rData.m_ui8FadeOutEndAlpha), m_fFadeOutAlpha, left);
    m_fScale = std::lerp(rData.m_fFadeOutEndScale, m_fFadeOutScale, left);
    if (left > 0.0f)
        return;
    SetFxFlags(k_FadingOut, false);
    Stop();
}

void CKTargetCursorNodeFx::Pulse(f32 a_fSeconds)
{
    const CKTargetCursorFxData& rData = GetData();
    Swing(m_fAlpha, k_Rising, a_fSeconds * rData.m_fPulseAlphaSpeed, rData.m_ui8PulseMinAlpha,
          rData.m_ui8PulseMaxAlpha);
    Swing(m_fScale, k_Growing, a_fSeconds * rData.m_fPulseScaleSpeed, rData.m_fPulseMinScale, rData.m_fPulseMaxScale);
}

void CKTargetCursorNodeFx::Swing(f32& a_rfValue, CursorFlag a_eUpwards, f32 a_fStep, f32 a_fLow, f32 a_fHigh)
{
    const bool upwards = m_ui8FxFlags & a_eUpwards;
    a_rfValue += upwards ? a_fStep : -a_fStep;
    if (upwards ? a_rfValue < a_fHigh : a_rfValue > a_fLow)
        return;
    a_rfValue = upwards ? a_fHigh : a_fLow;
    SetFxFlags(a_eUpwards, !upwards);
}

void CKTargetCursorNodeFx::Place()
{
    const CKTargetCursorFxData& rData = GetData();
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    const CKVector3 vSight = m_vPoint - rCamera.m_vEye;
    const f32 share = GetDistanceShare(LengthVector3(vSight), rData.m_fNearDistance, rData.m_fFarDistance);

    CKMatrix frame;
    SetMatrixRight(frame, rCamera.m_vRight);
    SetMatrixUp(frame, rCamera.m_vUp);
    SetMatrixAtAxis(frame, rCamera.m_vAt);
    CKMatrix sight = frame;
    CKVector3 vAlong = vSight;
    if (NormalizeVector3(vAlong) > 0.0f)
        MakeFrameFromAt(sight, vAlong, k_vWorldUp);
    RotateMatrixAboutAt(frame, m_fAngle);
    ScaleMatrixAxes(frame, m_fScale * std::lerp(rData.m_fNearFactor, rData.m_fFarFactor, share));
    SetMatrixPosition(frame, m_vPoint + TransformVector(sight, rData.m_vOffset));
    m_pCursorNode->SetModellingMatrix(frame);
}
