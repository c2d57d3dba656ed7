#include "fx/screen/CKHDRFx.h"

#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "fx/CKSrvFx.h"
#include "render/CPostRenderingFx.h"

#include <algorithm>

static const CKClassDescriptor<CKHDRFxData> s_DataDescriptor;
static const CKClassDescriptor<CKHDRNodeFx> s_NodeDescriptor;

void CKHDRFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pLook, m_fBlendTime);
}

void CKHDRFxData::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext == CKLoadContext::Level)
        m_fTimeInUse = m_fBlendTime;
}

CKFullClassId CKHDRFxData::GetNodeFxClassId() const
{
    return CKHDRNodeFx::k_FullClassId;
}

i32 CKHDRFxData::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    const f32 value = a_rPayload.GetValue().m_f32;
    switch (a_ui16Message)
    {
    case k_MsgPlay:
    case k_MsgPush:
        Attach(*this, a_ui16Message == k_MsgPush, value);
        return k_Handled;
    case k_MsgRemove:
        Detach(*this, value);
        return k_Handled;
    case k_MsgClear:
        m_fTimeInUse = value;
        if (auto* pPlayer = Pages().m_pSrvFx->FindShared<CKHDRNodeFx>())
            pPlayer->ClearRequests(value);
        return k_Handled;
    default:
        return k_NotHandled;
    }
}

bool CKHDRFxData::IsVisible() const
{
    return m_pLook && m_pLook->m_fIntensity > 0.0f;
}

void CKHDRFxData::Attach(CKBaseObject& a_rOwner, bool a_bPushes, f32 a_fSeconds)
{
    m_bPushes = a_bPushes;
    m_fTimeInUse = a_fSeconds;
    Pages().m_pSrvFx->AcquireEffect(this, &a_rOwner);
}

void CKHDRFxData::Detach(const CKBaseObject& a_rOwner, f32 a_fSeconds)
{
    m_fTimeInUse = a_fSeconds;
    if (auto* pPlayer = Pages().m_pSrvFx->FindShared<CKHDRNodeFx>())
        pPlayer->RemoveRequest(*this, a_rOwner);
}

void CKLookBlend::ContinueFrom(const CHDRData& a_rShown)
{
    m_pShown->m_eDrawMode = a_rShown.m_eDrawMode;
    m_pShown->m_ui8BrightPass = a_rShown.m_ui8BrightPass;
    m_pShown->m_fIntensity = m_fIntensity = a_rShown.m_fIntensity;
    m_pShown->m_Color = a_rShown.m_Color;
    m_Color.SetNow(a_rShown.m_Color);
}

void CKLookBlend::GoTo(const CHDRData& a_rLook, f32 a_fSeconds)
{
    m_pShown->m_eDrawMode = a_rLook.m_eDrawMode;
    m_pShown->m_ui8BrightPass = a_rLook.m_ui8BrightPass;
    GoToIntensity(a_rLook.m_fIntensity, a_fSeconds);
    if (a_fSeconds > 0.0f)
        m_Color.ArriveWithin(a_rLook.m_Color, a_fSeconds);
    else
        m_Color.SetNow(m_pShown->m_Color = a_rLook.m_Color);
}

void CKLookBlend::FadeOut(f32 a_fSeconds)
{
    if (a_fSeconds > 0.0f)
        m_Color.ArriveWithin({}, a_fSeconds);
    GoToIntensity(0.0f, a_fSeconds);
}

void CKLookBlend::FadeOutAt(f32 a_fPerSecond)
{
    FadeOut(m_pShown->m_fIntensity / a_fPerSecond);
}

void CKLookBlend::GoToIntensity(f32 a_fIntensity, f32 a_fSeconds)
{
    m_fIntensity = a_fIntensity;
    if (a_fSeconds > 0.0f)
        m_fSpeed = std::abs(a_fIntensity - m_pShown->m_fIntensity) / a_fSeconds;
    else
        m_pShown->m_fIntensity = a_fIntensity;
}

void CKLookBlend::Advance(f32 a_fSeconds)
{
    m_Color.Advance(a_fSeconds);
    m_pShown->m_Color = m_Color.GetColor();
    m_pShown->m_fIntensity = MoveTowards(m_pShown->m_fIntensity, m_fIntensity, m_fSpeed * a_fSeconds);
}

void CKHDRNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_Pushed.m_pShown, m_Own.m_pShown);
}

void CKHDRNodeFx::AfterLoad(CKLoadContext)
{
    constexpr std::size_t k_Usual = 8;
    m_aRequests.reserve(k_Usual);
    m_pFxData = nullptr;
}

void CKHDRNodeFx::AttachData(CKFxDataBase* a_pFxData, CKBaseObject* a_pOwner)
{
    const auto* pRequest = CastTo<CKHDRFxData>(a_pFxData);
    if (!pRequest || !pRequest->m_pLook || !HasRecords())
        return;
    if (!pRequest->m_bPushes)
    {
        Super::AttachData(a_pFxData, a_pOwner);
        return m_Own.GoTo(*pRequest->m_pLook, pRequest->m_fTimeInUse);
    }
    if (m_aRequests.empty())
        m_Pushed.ContinueFrom(*m_Own.m_pShown);
    const Request request = {pRequest, a_pOwner};
    std::erase(m_aRequests, request); // or it would stay when its owner removes it
    m_aRequests.push_back(request);
    m_Pushed.GoTo(*pRequest->m_pLook, pRequest->m_fTimeInUse);
}

void CKHDRNodeFx::RemoveRequest(const CKHDRFxData& a_rFxData, const CKBaseObject& a_rOwner)
{
    const auto request = std::ranges::find(m_aRequests, Request{&a_rFxData, &a_rOwner});
    if (request == m_aRequests.end())
        return;
    const bool shown = *request == m_aRequests.back();
    m_aRequests.erase(request);
    if (!shown)
        return;
    const f32 seconds = a_rFxData.m_fTimeInUse;
    if (!m_aRequests.empty())
        return m_Pushed.GoTo(*m_aRequests.back().m_pFxData->m_pLook, seconds);
    m_Own.ContinueFrom(*m_Pushed.m_pShown);
    if (m_pFxData)
        m_Own.GoTo(*static_cast<const CKHDRFxData&>(*m_pFxData).m_pLook, seconds);
    else
        m_Own.FadeOut(seconds);
}

void CKHDRNodeFx::ClearRequests(f32 a_fPerSecond)
{
    if (!HasRecords() || !(a_fPerSecond > 0.0f))
        return Stop();
    if (!m_aRequests.empty())
        m_Own.ContinueFrom(*m_Pushed.m_pShown);
    m_aRequests.clear();
    Super::AttachData(nullptr, nullptr);
    m_Own.FadeOutAt(a_fPerSecond);
}

void CKHDRNodeFx::Stop()
{
    Super::Stop();
    if (auto* pPass = FindScreenFx<CPostRenderingFx>())
        pPass->SetFlags(CPostRenderingFx::k_Glow, false);
    Hide();
    m_aRequests.clear();
    m_pFxData = nullptr;
    if (m_Own.m_pShown)
        m_Own.ContinueFrom(CHDRData()); // whoever comes next begins with a white glow that isn't seen yet
}

void CKHDRNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    auto* pPass = FindScreenFx<CPostRenderingFx>();
    if (!pPass || !HasRecords())
        return Stop();
    m_Pushed.Advance(a_rTimer.FrameTime());
    m_Own.Advance(a_rTimer.FrameTime());
    if (m_aRequests.empty() && !m_pFxData && m_Own.m_pShown->m_fIntensity <= 0.0f)
        return Stop();
    pPass->m_pHDRData = m_aRequests.empty() ? m_Own.m_pShown : m_Pushed.m_pShown;
    pPass->SetFlags(CPostRenderingFx::k_Glow, true);
}
