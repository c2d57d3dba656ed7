#include "levelobjects/CKHkWeatherCenter.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKUpdateOrder.h"
#include "events/CKCallbackDescriptor.h"
#include "render/CGeometry.h"
#include "render/CMaterial.h"
#include "render/CNode.h"
#include "render/CViewManager.h"

#include <algorithm>

static const CKClassDescriptor<CKHkWeatherCenter> s_Descriptor;

using Preset = CKWeatherPreset;

void CKHkWeatherCenter::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pSkyNode, m_pLayerNode, m_pThirdNode, m_pClouds);
    a_rIo.Counted<u8>(m_apPresets);
    a_rIo.Unused<Preset*>(); // a place for what is shown, which is kept here
    a_rIo.Fields(m_ui8DefaultPreset);
}

void CKHkWeatherCenter::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (std::ranges::count(m_apPresets, nullptr) > 0) // a damaged file
        m_apPresets.clear();
}

i32 CKHkWeatherCenter::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    const u8 ui8Value = static_cast<u8>(a_rPayload.GetValue().m_ui32);
    if (a_ui16Message == k_MsgSetWeather)
    {
        if (ui8Value < m_apPresets.size())
        {
            m_aRequests.front().m_ui8Preset = ui8Value;
            if (m_aRequests.back().m_ui8Preset == ui8Value)
                ApplyPreset(ui8Value);
        }
        return k_Handled;
    }
    if (a_ui16Message != k_MsgHideClouds)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    ShowClouds(ui8Value == 0);
    return k_Handled;
}

i32 CKHkWeatherCenter::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32AreCloudsHidden)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKHkWeatherCenter::AreCloudsHidden>();
    return 0;
}

// --- Requests

void CKHkWeatherCenter::Reset(u8 a_ui8Preset)
{
    m_aRequests.assign(1, {a_ui8Preset, this});
    m_aRequests.reserve(16);
    ApplyPreset(a_ui8Preset);
}

void CKHkWeatherCenter::RequestPreset(u8 a_ui8Preset, f32 a_fBlendTime, const CKBaseObject& a_rRequester)
{
    if (a_ui8Preset >= m_apPresets.size())
        return;
    m_aRequests.push_back({a_ui8Preset, &a_rRequester});
    const bool bClouds = m_apPresets[a_ui8Preset]->m_Look.m_ui8Flags & Preset::k_Clouds;
    if (bClouds)
        ShowClouds(true); // before they change
    ChangeTo(a_ui8Preset, bClouds ? a_fBlendTime : 0.0f);
}

void CKHkWeatherCenter::ReleasePreset(u8 a_ui8Preset, f32 a_fBlendTime, const CKBaseObject& a_rRequester)
{
    const auto isMeant = [&](const Request& a_rRequest)
    { return a_rRequest.m_ui8Preset == a_ui8Preset && a_rRequest.m_pRequester == &a_rRequester; };
    const auto request = std::find_if(m_aRequests.rbegin(), m_aRequests.rend() - 1, isMeant);
    if (request == m_aRequests.rend() - 1)
        return;
    const bool bShown = request == m_aRequests.rbegin();
    m_aRequests.erase(std::next(request).base());
    if (bShown)
        ChangeTo(m_aRequests.back().m_ui8Preset, a_fBlendTime);
}

void CKHkWeatherCenter::OnSectorUnloaded(u32 a_ui32Sector)
{
    Super::OnSectorUnloaded(a_ui32Sector);
    for (std::size_t i = m_aRequests.size(); a_ui32Sector != 0 && i-- > 1;)
        if (const auto* pRequester = CastTo<CKSectorObjectBase>(m_aRequests[i].m_pRequester);
            pRequester && pRequester->m_ui32Sector == a_ui32Sector)
            ReleasePreset(m_aRequests[i].m_ui8Preset, 0.0f, *pRequester);
}

void CKHkWeatherCenter::ChangeTo(u8 a_ui8Preset, f32 a_fSeconds)
{
    if (a_fSeconds > 0.0f && a_ui8Preset < m_apPresets.size())
        BlendToPreset(a_ui8Preset, a_fSeconds);
    else
        ApplyPreset(a_ui8Preset);
}

// --- What is seen

void CKHkWeatherCenter::ApplyPreset(u8 a_ui8Preset)
{
    m_ui8TargetPreset = a_ui8Preset;
    m_fBlendProgress = 1.0f;
    if (a_ui8Preset >= m_apPresets.size())
        return;
    m_Shown = m_apPresets[a_ui8Preset]->m_Look;
    ShowClouds(m_Shown.m_ui8Flags & Preset::k_Clouds);
    if (m_pClouds && !AreCloudsHidden())
        m_pClouds->ApplySettingsNow(m_Shown.m_Clouds);
    ShowNodes(0.0f);
}

// From what is seen now, whatever has been on its way.
void CKHkWeatherCenter::BlendToPreset(u8 a_ui8Preset, f32 a_fSeconds)
{
    m_BlendStart = m_Shown;
    m_ui8TargetPreset = a_ui8Preset;
    m_fBlendProgress = 0.0f;
    m_fBlendRate = 1.0f / a_fSeconds;
    if (m_pClouds)
        m_pClouds->BlendToSettings(m_apPresets[a_ui8Preset]->m_Look.m_Clouds, a_fSeconds);
}

static CKColour MixColours(CKColour a_From, CKColour a_To, f32 a_fShare)
{
    const auto mix = [=](u8 a_ui8From, u8 a_ui8To)
    { return static_cast<u8>((1.0f - a_fShare) * f32(a_ui8From) + a_fShare * f32(a_ui8To)); };
    return {mix(a_From.r, a_To.r), mix(a_From.g, a_To.g), mix(a_From.b, a_To.b), mix(a_From.a, a_To.a)};
}

void CKHkWeatherCenter::Blend(f32 a_fSeconds)
{
    const Preset::Look& rTarget = m_apPresets[m_ui8TargetPreset]->m_Look;
    m_fBlendProgress += a_fSeconds * m_fBlendRate;
    if (m_fBlendProgress < 1.0f)
    {
        m_Shown.m_SkyColour = MixColours(m_BlendStart.m_SkyColour, rTarget.m_SkyColour, m_fBlendProgress);
        m_Shown.m_LayerColour = MixColours(m_BlendStart.m_LayerColour, rTarget.m_LayerColour, m_fBlendProgress);
        return;
    }
    ApplyPreset(m_ui8TargetPreset);
}

// Only a layer that was hidden begins anew: otherwise clouds would jump.
void CKHkWeatherCenter::ShowClouds(bool a_bShown)
{
    if (m_pClouds && AreCloudsHidden() == a_bShown)
        m_pClouds->Restart(a_bShown);
}

bool CKHkWeatherCenter::AreCloudsHidden() const
{
    return !m_pClouds || m_pClouds->IsHidden();
}

void CKHkWeatherCenter::ShowNodes(f32 a_fSeconds)
{
    const auto show = [this](CNode* a_pNode, u8 a_ui8HiddenFlag)
    {
        if (a_pNode)
            a_pNode->SetHidden(m_Shown.m_ui8Flags & a_ui8HiddenFlag);
        return a_pNode && !a_pNode->IsHidden();
    };
    if (show(m_pLayerNode, Preset::k_NoLayer))
        ScrollLayer(a_fSeconds);
    show(m_pThirdNode, Preset::k_NoThirdNode);
    if (show(m_pSkyNode, Preset::k_NoSky))
        for (CGeometry* pGeometry = m_pSkyNode->m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
            pGeometry->SetColor(m_Shown.m_SkyColour);
    if (m_Shown.m_ui8Flags & Preset::k_NoSky)
        Pages().m_pViewManager->SetClearColor(m_Shown.m_SkyColour);
    else
        Pages().m_pViewManager->ResetClearColor();
}

void CKHkWeatherCenter::ScrollLayer(f32 a_fSeconds)
{
    CGeometry* pLayer = m_pLayerNode->m_pFirstGeometry;
    if (!pLayer)
        return;
    pLayer->SetColor(m_Shown.m_LayerColour);
    CKMatrix* pMatrix = pLayer->m_pMaterial ? pLayer->m_pMaterial->GetUVTransformMatrix() : nullptr;
    if (!pMatrix)
        return;
    const CKVector3& v = pMatrix->position;
    SetMatrixPosition(*pMatrix, {std::fmod(v.x + m_Shown.m_vScroll.x * a_fSeconds, 1.0f),
                                 std::fmod(v.y + m_Shown.m_vScroll.y * a_fSeconds, 1.0f), 0.0f});
}

void CKHkWeatherCenter::OnLevelStop()
{
    if (m_pClouds)
        m_pClouds->Restart(false);
    m_aRequests.resize(1);
}

void CKHkWeatherCenter::Update(const CKTimer& a_rTimer)
{
    if (m_fBlendProgress < 1.0f)
        Blend(a_rTimer.FrameTime());
    ShowNodes(a_rTimer.FrameTime());
}
