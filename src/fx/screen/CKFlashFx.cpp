#include "fx/screen/CKFlashFx.h"

#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "fx/Chance.h"
#include "render/TextureIo.h"

static const CKClassDescriptor<CKFlashFxData> s_DataDescriptor;
static const CKClassDescriptor<CKFlashNode2dFx> s_NodeDescriptor;

namespace
{
// Stops at the end unless it leads away from it.
f32 Grow(f32 a_fSize, f32 a_fEnd, f32 a_fStep)
{
    const bool bPasses = (a_fEnd - a_fSize) * (a_fEnd - a_fSize - a_fStep) <= 0.0f;
    return bPasses ? a_fEnd : a_fSize + a_fStep;
}
} // namespace

void CKFlashFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fFadeInTime, m_fFadeInSpeed, m_fHoldTime, m_fFadeOutTime, m_fFadeOutSpeed, m_vStartSize, m_vEndSize,
                 m_vStartPosition, m_vEndPosition, m_vSizeSpeed, m_pTexture, m_Color, m_eDrawMode, m_fMoveSpeed,
                 m_fRotationSpeed, m_fStartAngle, m_fReserved, m_ui8RotatePhases, m_ui8ResizePhases, m_ui8MovePhases,
                 m_vRandomOffset);
}

CKFullClassId CKFlashFxData::GetNodeFxClassId() const
{
    return CKFlashNode2dFx::k_FullClassId;
}

i32 CKFlashFxData::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgPlay)
        return k_NotHandled;
    Play();
    return k_Handled;
}

void CKFlashNode2dFx::Prepare()
{
    Super::Prepare();
    const CKFlashFxData& rData = GetData();
    const CKVector2 vOffset = rData.m_vRandomOffset * RandSpread();
    m_vPosition = rData.m_vStartPosition + vOffset;
    m_vEndPosition = rData.m_vEndPosition + vOffset;
    m_vSize = rData.m_vStartSize;
    m_fAngle = rData.m_fStartAngle;
    SetPicture(rData.m_pTexture, rData.m_eDrawMode);
    EnterPhase(CKFlashFxData::k_FadeIn);
    Place();
    Show();
}

void CKFlashNode2dFx::Stop()
{
    Super::Stop();
    SetPicture(nullptr, CDrawMode::Blended);
    Hide();
}

void CKFlashNode2dFx::EnterPhase(u8 a_ui8Earliest)
{
    using Data = CKFlashFxData;
    const Data& rData = GetData();
    const f32 afTimes[Data::k_PhaseCount] = {rData.m_fFadeInTime, rData.m_fHoldTime, rData.m_fFadeOutTime};
    m_ui8Phase = a_ui8Earliest;
    while (m_ui8Phase < Data::k_PhaseCount && !(afTimes[m_ui8Phase] > 0.0f))
        ++m_ui8Phase;
    m_fPhaseTime = 0.0f;
    m_Color.SetNow(rData.m_Color);
    if (m_ui8Phase == Data::k_FadeIn)
        m_Color.SetAlphaNow(0);
    else if (m_ui8Phase != Data::k_Hold)
        m_Color.m_Target.a = 0;
    const f32 speed = m_ui8Phase == Data::k_FadeIn ? rData.m_fFadeInSpeed : rData.m_fFadeOutSpeed;
    m_Color.m_fSpeed = speed / 255.0f;
    if (!(speed > 0.0f) || m_ui8Phase == Data::k_PhaseCount)
        m_Color.SetNow(m_Color.m_Target);
}

bool CKFlashNode2dFx::IsPhaseOver() const
{
    if (m_ui8Phase == CKFlashFxData::k_Hold)
        return m_fPhaseTime > GetData().m_fHoldTime;
    return m_Color.GetColor().a == m_Color.m_Target.a;
}

void CKFlashNode2dFx::UpdateEffect(const CKTimer& a_rTimer)
{
    m_fPhaseTime += a_rTimer.FrameTime();
    m_Color.Advance(a_rTimer.FrameTime());
    Move(a_rTimer.FrameTime());
    if (IsPhaseOver())
        EnterPhase(m_ui8Phase + 1);
    if (m_ui8Phase >= CKFlashFxData::k_PhaseCount)
        return Stop();
    Place();
}

void CKFlashNode2dFx::Move(f32 a_fSeconds)
{
    const CKFlashFxData& rData = GetData();
    const u8 bit = u8(1 << m_ui8Phase);
    if (rData.m_ui8ResizePhases & bit)
        m_vSize = {Grow(m_vSize.x, rData.m_vEndSize.x, rData.m_vSizeSpeed.x * a_fSeconds),
                   Grow(m_vSize.y, rData.m_vEndSize.y, rData.m_vSizeSpeed.y * a_fSeconds)};
    if (rData.m_ui8RotatePhases & bit)
        m_fAngle += rData.m_fRotationSpeed * a_fSeconds;
    if (!(rData.m_ui8MovePhases & bit))
        return;
    const CKVector2 vWay = m_vEndPosition - m_vPosition;
    const f32 distance = std::hypot(vWay.x, vWay.y);
    const f32 step = rData.m_fMoveSpeed * a_fSeconds;
    m_vPosition = distance <= step ? m_vEndPosition : m_vPosition + vWay * (step / distance);
}
