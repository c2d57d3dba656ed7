#include "fx/signs/CKCounterFx.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "fx/CKSrvFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/Facing.h"
#include "render/CGeometry.h"
#include "render/CNode.h"
#include "render/CSGSectorRoot.h"
#include "render/CViewManager.h"
#include "render/NodeAlpha.h"
#include "render/TextureIo.h"
#include "ui/widgets/CKGaugeShape.h"
#include "world/CKMarkerBeacon.h"

#include <algorithm>

static const CKClassDescriptor<CKCounterFxData> s_DataDescriptor;
static const CKClassDescriptor<CKCounterNodeFx> s_NodeDescriptor;

void CKCounterFxData::Unload()
{
    m_pTarget = nullptr;
    m_pHeld = nullptr;
}

void CKCounterFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pTarget, m_vPosition, m_fMaximum, m_fFadeInTime, m_fFadeOutTime, m_fHeightOffset, m_Colours,
                 m_fScale, m_fNearDepth, m_fFarDepth, m_ui8CounterFlags);
    if (a_rIo.IsReading())
        m_fValue = m_fMaximum;
}

CKFullClassId CKCounterFxData::GetNodeFxClassId() const
{
    return CKCounterNodeFx::k_FullClassId;
}

i32 CKCounterFxData::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    const f32 amount = a_rPayload.GetValue().m_f32;
    switch (a_ui16Message)
    {
    case k_MsgPlay:
    case k_MsgPlayOnTarget:
    {
        ReleaseNode();
        SetValue(m_fMaximum);
        const auto* pMarker = a_rPayload.GetObject<CKMarkerBeacon>();
        auto* pTarget = a_rPayload.GetObject<CSGBranch>();
        if (a_ui16Message == k_MsgPlay ? !pMarker : !pTarget)
            return k_Handled;
        if (pMarker)
            m_vPosition = pMarker->m_vPosition;
        SetTarget(pTarget);
        AcquireNode();
        return k_Handled;
    }
    case k_MsgSetValue:
        SetValue(amount);
        return k_Handled;
    case k_MsgAddValue:
        AddValue(amount);
        return k_Handled;
    case k_MsgSubtractValue:
        SubtractValue(amount);
        return k_Handled;
    case k_MsgClose:
        ReleaseNode();
        return k_Handled;
    case k_MsgFill:
        if (GetNode())
            SetValue(m_fMaximum);
        return k_Handled;
    default:
        return k_NotHandled;
    }
}

void CKCounterFxData::SetTarget(CSGBranch* a_pTarget)
{
    m_pTarget = a_pTarget;
    m_ui8CounterFlags = u8(a_pTarget ? m_ui8CounterFlags | k_FollowsTarget : m_ui8CounterFlags & ~k_FollowsTarget);
}

void CKCounterFxData::AcquireNode()
{
    if (!GetNode())
        m_pHeld = Pages().m_pSrvFx->Take<CKCounterNodeFx>(this, this);
}

void CKCounterFxData::ReleaseNode()
{
    if (CKCounterNodeFx* pNode = GetNode())
        pNode->StartClosing(this);
    m_pHeld = nullptr;
}

void CKCounterFxData::SetValue(f32 a_fValue)
{
    m_fValue = std::max(std::min(a_fValue, m_fMaximum), 0.0f);
}

void CKCounterFxData::AddValue(f32 a_fAmount)
{
    if (!GetNode())
        return;
    SetValue(m_fValue + a_fAmount);
    Pop();
}

void CKCounterFxData::Pop()
{
    if (CKCounterNodeFx* pNode = GetNode())
        pNode->Pop();
}

CKCounterNodeFx* CKCounterFxData::GetNode() const
{
    return m_pHeld && m_pHeld->IsReservedBy(this) ? static_cast<CKCounterNodeFx*>(m_pHeld) : nullptr;
}

CKVector3 CKCounterFxData::GetPlace() const
{
    const CKVector3 vUp = k_vWorldUp * m_fHeightOffset;
    if (!(m_ui8CounterFlags & k_FollowsTarget) || !m_pTarget)
        return m_vPosition + vUp;
    m_pTarget->UpdateWorldMatrix();
    return m_pTarget->GetWorldPosition() + vUp;
}

void CKCounterNodeFx::Unload()
{
    Super::Unload();
    m_pGaugeNode = nullptr;
    m_pSteadyParticles = m_pBurstParticles = nullptr;
    m_pQuadTexture = m_pPieTexture = nullptr;
}

void CKCounterNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pGaugeNode, m_pSteadyParticles, m_pBurstParticles, m_pQuadTexture, m_pPieTexture);
    a_rIo.Counted<u32>(m_Pop.m_aKeys);
    a_rIo.Fields(m_fPopDuration);
}

void CKCounterNodeFx::Prepare()
{
    Super::Prepare();
    SetFxFlags(k_Closing, false);
    m_fOpacity = 0.0f;
    m_fPopTime = m_fPopDuration;
    if (!m_pGaugeNode)
        return;
    if (CSGBranch* pRoot = Pages().m_pGlobalSectorRoot; pRoot && m_pGaugeNode->m_pParent != pRoot)
        pRoot->AddChild(*m_pGaugeNode);
    for (CParticlesNodeFx* pParticles : {m_pSteadyParticles, m_pBurstParticles})
        if (pParticles && pParticles->m_pParent != m_pGaugeNode)
            m_pGaugeNode->AddChild(*pParticles);
    if (m_pSteadyParticles)
    {
        m_pSteadyParticles->SetHidden(false);
        m_pSteadyParticles->SetEmitting(true);
    }
    SetChildMaterialTextures(m_pGaugeNode, m_pPieTexture, m_pQuadTexture);
}

void CKCounterNodeFx::Stop()
{
    Super::Stop();
    for (CParticlesNodeFx* pParticles : {m_pSteadyParticles, m_pBurstParticles})
        if (pParticles)
            pParticles->StopAndClear();
    if (m_pGaugeNode)
        m_pGaugeNode->SetHidden(true);
}

// What it hangs over is gone, and nobody will say so.
void CKCounterNodeFx::OnSectorUnload(u32 a_ui32Sector)
{
    if (IsIdle() || a_ui32Sector == 0 || !(GetData().m_ui8CounterFlags & CKCounterFxData::k_FollowsTarget))
        return;
    if (GetData().m_pTarget && GetData().m_pTarget->GetSectorNumber() == i32(a_ui32Sector))
        ReleaseAndStop(m_pOwner);
}

void CKCounterNodeFx::StartClosing(const CKBaseObject* a_pOwner)
{
    if (!IsReservedBy(a_pOwner))
        return;
    SetFxFlags(k_Closing, true);
    if (m_pSteadyParticles)
        m_pSteadyParticles->SetEmitting(false);
}

void CKCounterNodeFx::Pop()
{
    m_fPopTime = 0.0f;
    if (!m_pBurstParticles)
        return;
    m_pBurstParticles->SetHidden(false);
    m_pBurstParticles->StartBurst();
}

void CKCounterNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    if (!m_pGaugeNode)
        return ReleaseAndStop(m_pOwner);
    Fade(a_rTimer.FrameTime());
    if (IsIdle())
        return;
    Fill();
    Place();
    m_fPopTime += a_rTimer.FrameTime();
    m_pGaugeNode->SetHidden(false);
}

void CKCounterNodeFx::Fade(f32 a_fSeconds)
{
    const bool closing = m_ui8FxFlags & k_Closing;
    const f32 duration = closing ? GetData().m_fFadeOutTime : GetData().m_fFadeInTime;
    const f32 step = duration > 0.0f ? a_fSeconds / duration : 1.0f;
    m_fOpacity = std::clamp(m_fOpacity + (closing ? -step : step), 0.0f, 1.0f);
    if (closing && m_fOpacity <= 0.0f)
        ReleaseAndStop(m_pOwner);
}

void CKCounterNodeFx::Fill()
{
    const f32 fill = GetData().GetFill();
    SetRadialGaugeFill(m_pGaugeNode, fill);
    SetQuadAtlasCell(m_pGaugeNode, {});
    SetChildrenAlpha(m_pGaugeNode, u8(255.0f * m_fOpacity));
    if (CGeometry* pPie = m_pGaugeNode->m_pFirstGeometry)
    {
        CKColour colour = GetData().m_Colours.Evaluate(fill);
        colour.a = u8(f32(colour.a) * m_fOpacity);
        pPie->SetColor(colour);
    }
}

void CKCounterNodeFx::Place()
{
    constexpr f32 k_fLargest = 10.0f, k_fUnit = 2.0f / 3.0f; // a third of the picture's width
    const CKCounterFxData& rData = GetData();
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    const CKVector3 vPlace = rData.GetPlace();
    f32 scale = rData.m_fScale;
    if (m_fPopTime < m_fPopDuration)
        scale = std::clamp(scale + m_Pop.EvaluateWithin(m_fPopTime / m_fPopDuration), 0.0f, k_fLargest);
    if (rData.m_ui8CounterFlags & CKCounterFxData::k_SameSizeAnywhere)
    {
        const f32 depth = DotVector3(vPlace - rCamera.m_vEye, rCamera.m_vAt);
        scale *= std::max(std::min(depth, rData.m_fFarDepth), rData.m_fNearDepth) *
                 Pages().m_pViewManager->GetViewWindow().x * k_fUnit;
    }
    CKMatrix frame = MakeFacingFrame(vPlace);
    ScaleMatrixAxes(frame, scale);
    m_pGaugeNode->SetModellingMatrix(frame);
}
