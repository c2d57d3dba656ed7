#include "fx/screen/CKLensFlareFx.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "render/CLensFlareFx.h"
#include "world/CKMarkerBeacon.h"

static const CKClassDescriptor<CKLensFlareFxData> s_DataDescriptor;
static const CKClassDescriptor<CKLensFlareNodeFx> s_NodeDescriptor;

void CKLensFlareFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pFlare);
}

CKFullClassId CKLensFlareFxData::GetNodeFxClassId() const
{
    return CKLensFlareNodeFx::k_FullClassId;
}

i32 CKLensFlareFxData::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgPlayAt:
        if (const auto* pMarker = a_rPayload.GetObject<CKMarkerBeacon>(); pMarker && m_pFlare)
            m_pFlare->m_vPosition = pMarker->m_vPosition;
        [[fallthrough]];
    case k_MsgPlay:
        PlayHeld();
        return k_Handled;
    case k_MsgStopOnScreen:
        StopHeld();
        return k_Handled;
    default:
        return k_NotHandled;
    }
}

CLensFlareFx* CKLensFlareNodeFx::GetOwnPass() const
{
    const CLensFlareData* pFlare = static_cast<const CKLensFlareFxData&>(*m_pFxData).m_pFlare;
    auto* pPass = FindScreenFx<CLensFlareFx>();
    return pPass && pFlare && pPass->m_pData == pFlare ? pPass : nullptr;
}

void CKLensFlareNodeFx::Prepare()
{
    Super::Prepare();
    auto* pPass = FindScreenFx<CLensFlareFx>();
    if (!pPass)
        return Stop();
    pPass->m_pData = static_cast<const CKLensFlareFxData&>(*m_pFxData).m_pFlare;
    pPass->SetVisible(true);
}

void CKLensFlareNodeFx::Stop()
{
    Super::Stop();
    if (CLensFlareFx* pPass = GetOwnPass())
        pPass->SetVisible(false);
    Hide();
}

void CKLensFlareNodeFx::UpdateEffect(const CKTimer&)
{
    if (!GetOwnPass())
        Stop();
}
