#include "fx/screen/CKFilterFx.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "render/TextureIo.h"

static const CKClassDescriptor<CKFilterFxData> s_DataDescriptor;
static const CKClassDescriptor<CKFilterNode2dFx> s_NodeDescriptor;

void CKFilterFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fSpeed, m_EndColor, m_StartColor, m_pTexture, m_bOnce, m_eDrawMode, m_ui32Reserved);
}

CKFullClassId CKFilterFxData::GetNodeFxClassId() const
{
    return CKFilterNode2dFx::k_FullClassId;
}

i32 CKFilterFxData::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgPlay:
        if (m_bOnce)
            Play();
        else
            PlayHeld();
        return k_Handled;
    case k_MsgStopOnScreen:
        StopHeld();
        return k_Handled;
    case k_MsgFadeOut:
        if (m_pHeld)
        {
            static_cast<CKFilterNode2dFx*>(m_pHeld)->FadeOut(a_rPayload.GetValue().m_f32, this);
            m_pHeld->Release(this);
        }
        return k_Handled;
    default:
        return k_NotHandled;
    }
}

void CKFilterNode2dFx::Prepare()
{
    Super::Prepare();
    const auto& rData = static_cast<const CKFilterFxData&>(*m_pFxData);
    m_fFadeTime = 0.0f;
    m_Color.SetNow(rData.m_StartColor);
    m_Color.m_Target = rData.m_EndColor;
    m_Color.m_fSpeed = rData.m_fSpeed;
    SetPicture(rData.m_pTexture, rData.m_eDrawMode);
    PlacePicture(GetColor());
    Show();
}

void CKFilterNode2dFx::Stop()
{
    Super::Stop();
    SetPicture(nullptr, CDrawMode::Blended);
    Hide();
}

void CKFilterNode2dFx::OnReleased()
{
    if (!static_cast<const CKFilterFxData&>(*m_pFxData).m_bOnce && m_fFadeTime <= 0.0f)
        Stop();
}

void CKFilterNode2dFx::UpdateEffect(const CKTimer& a_rTimer)
{
    m_Color.Advance(a_rTimer.FrameTime());
    m_fFadeLeft -= a_rTimer.FrameTime();
    const bool faded = m_fFadeTime > 0.0f && m_fFadeLeft <= 0.0f;
    const bool once = static_cast<const CKFilterFxData&>(*m_pFxData).m_bOnce;
    if (faded || (once && m_Color.GetColor() == m_Color.m_Target))
        return Stop();
    PlacePicture(GetColor());
}

void CKFilterNode2dFx::FadeOut(f32 a_fSeconds, const CKBaseObject* a_pOwner)
{
    if (!IsReservedBy(a_pOwner))
        return;
    if (!(a_fSeconds > 0.0f))
        return Stop();
    m_fFadeTime = m_fFadeLeft = a_fSeconds;
}

// It fades whatever way its colour goes meanwhile.
CKColour CKFilterNode2dFx::GetColor() const
{
    CKColour color = m_Color.GetColor();
    if (m_fFadeTime > 0.0f)
        color.a = u8(f32(color.a) * m_fFadeLeft / m_fFadeTime);
    return color;
}
