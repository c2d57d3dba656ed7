#include "fx/screen/CKBlurFx.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "render/CPostRenderingFx.h"

static const CKClassDescriptor<CKBlurFxData> s_DataDescriptor;
static const CKClassDescriptor<CKBlurNodeFx> s_NodeDescriptor;

void CKBlurFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u8 count = u8(m_Opacity.m_aKeys.size());
    a_rIo.Fields(m_pBlur, m_ui8BlurFlags, count, m_fDuration);
    a_rIo.Elements(m_Opacity.m_aKeys, count);
}

CKFullClassId CKBlurFxData::GetNodeFxClassId() const
{
    return CKBlurNodeFx::k_FullClassId;
}

i32 CKBlurFxData::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    constexpr u16 k_ui16Unused = 0x1B03; // some levels send it
    switch (a_ui16Message)
    {
    case k_MsgPlay:
        PlayHeld();
        return k_Handled;
    case k_MsgStopOnScreen:
        StopHeld();
        return k_Handled;
    case k_ui16Unused:
        return k_Handled;
    default:
        return k_NotHandled;
    }
}

CPostRenderingFx* CKBlurNodeFx::GetOwnPass() const
{
    auto* pPass = FindScreenFx<CPostRenderingFx>();
    return pPass && GetData().m_pBlur && pPass->m_pBlurData == GetData().m_pBlur ? pPass : nullptr;
}

void CKBlurNodeFx::Prepare()
{
    Super::Prepare();
    m_fTime = 0.0f;
    auto* pPass = FindScreenFx<CPostRenderingFx>();
    if (!pPass || !GetData().m_pBlur)
        return Stop();
    pPass->m_pBlurData = GetData().m_pBlur;
    pPass->SetFlags(CPostRenderingFx::k_Blur, true);
    FollowCurve();
}

void CKBlurNodeFx::Stop()
{
    Super::Stop();
    if (CPostRenderingFx* pPass = GetOwnPass())
        pPass->SetFlags(CPostRenderingFx::k_Blur, false);
    Hide();
}

void CKBlurNodeFx::OnReleased()
{
    if (!(GetData().m_ui8BlurFlags & CKBlurFxData::k_Timed))
        Stop();
}

void CKBlurNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    m_fTime += a_rTimer.FrameTime();
    const bool over = GetData().m_ui8BlurFlags & CKBlurFxData::k_Timed && m_fTime >= GetData().m_fDuration;
    if (over || !GetOwnPass())
        return Stop();
    FollowCurve();
}

void CKBlurNodeFx::FollowCurve()
{
    const CKBlurFxData& rData = GetData();
    if (rData.m_ui8BlurFlags & CKBlurFxData::k_Timed && !rData.m_Opacity.m_aKeys.empty())
        rData.m_pBlur->m_fOpacity = rData.m_Opacity.EvaluateWithin(m_fTime);
}
