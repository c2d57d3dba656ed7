#include "fx/effects/CKShockWaveFx.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "fx/CKSrvFx.h"
#include "fx/Chance.h"
#include "render/CGeometry.h"
#include "render/CMaterial.h"
#include "render/CNode.h"
#include "render/CTextureLayer.h"
#include "render/NodeAlpha.h"
#include "world/CKMarkerBeacon.h"

#include <algorithm>

static const CKClassDescriptor<CKShockWaveFxData> s_DataDescriptor;
static const CKClassDescriptor<CKShockWaveNodeFx> s_NodeDescriptor;

void CKShockWaveFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fDuration, m_fScrollSpeed);
    for (CKKeyArray* pCurve : {&m_Width, &m_Height, &m_Alpha})
        a_rIo.Counted<u32>(pCurve->m_aKeys);
    a_rIo.Fields(m_ui8ShockWaveFlags, m_fMaxRadius, m_fRadiusGrowth);
}

CKFullClassId CKShockWaveFxData::GetNodeFxClassId() const
{
    return CKShockWaveNodeFx::k_FullClassId;
}

i32 CKShockWaveFxData::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgPlay)
        return 1;
    const auto* pMarker = CastTo<CKMarkerBeacon>(a_rPayload.GetObject());
    auto* pWave = pMarker ? Pages().m_pSrvFx->Take<CKShockWaveNodeFx>(this, this) : nullptr;
    if (!pWave)
        return 0;
    pWave->SetDirection(pMarker->GetMatrix().at, this);
    pWave->SetPosition(pMarker->m_vPosition, this);
    pWave->Start(this);
    pWave->Release(this);
    return 0;
}

void CKShockWaveNodeFx::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext == CKLoadContext::Level && m_pNode && m_pNode->m_pFirstGeometry)
        m_pNode->m_pFirstGeometry->SetFixedList(k_ui32RenderList);
}

void CKShockWaveNodeFx::Prepare()
{
    SetFxFlags(k_Idle | k_Playing, false);
    m_Sphere.Release();
    m_vDirection = {};
}

void CKShockWaveNodeFx::Stop()
{
    SetFxFlags(k_Playing, false);
    Super::Stop();
    m_Sphere.Release();
    m_vDirection = {};
    Hide();
}

void CKShockWaveNodeFx::SetPosition(const CKVector3& a_vPoint, const CKBaseObject* a_pOwner)
{
    if (IsReservedBy(a_pOwner) && m_pNode)
        m_pNode->SetPosition(a_vPoint);
}

void CKShockWaveNodeFx::SetDirection(const CKVector3& a_vDirection, const CKBaseObject* a_pOwner)
{
    if (!IsReservedBy(a_pOwner))
        return;
    m_fTurn = RandSpread();
    m_vDirection = a_vDirection == k_vWorldUp ? CKVector3() : a_vDirection;
    const CKVector3 vSide = CrossVector3(a_vDirection, k_vWorldUp);
    m_vSide = vSide + CrossVector3(a_vDirection, vSide) * m_fTurn;
    NormalizeVector3(m_vSide);
}

void CKShockWaveNodeFx::SetVolumeOwner(CKBaseObject* a_pVolumeOwner, const CKBaseObject* a_pOwner)
{
    if (IsReservedBy(a_pOwner))
        m_Sphere.m_pOwner = a_pVolumeOwner;
}

void CKShockWaveNodeFx::SetVolumeKind(u8 a_ui8Kind, const CKBaseObject* a_pOwner)
{
    if (IsReservedBy(a_pOwner))
        m_Sphere.m_ui8Kind = a_ui8Kind;
}

void CKShockWaveNodeFx::SetVolumeMask(u16 a_ui16Mask, const CKBaseObject* a_pOwner)
{
    if (IsReservedBy(a_pOwner))
        m_Sphere.m_ui16Mask = a_ui16Mask;
}

void CKShockWaveNodeFx::Start(const CKBaseObject* a_pOwner)
{
    if (!IsReservedBy(a_pOwner))
        return;
    SetFxFlags(k_Playing, true);
    m_fTime = 0.0f;
    m_fTurn = RandSpread();
    if (!m_pNode)
        return;
    m_Sphere.Start(m_pNode->GetPosition(), 0.01f, GetData().m_ui32VolumeValue);
    if (CKMatrix* pTexture = GetTextureTransform())
        SetMatrixPosition(*pTexture, {});
    Shape();
    Show();
}

void CKShockWaveNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    if (!(m_ui8FxFlags & k_Playing))
        return StopIfReleased();
    const CKShockWaveFxData& rData = GetData();
    m_fTime += a_rTimer.FrameTime();
    if (!m_pNode || m_fTime >= rData.m_fDuration)
        return Stop();
    if (CKMatrix* pTexture = rData.m_fScrollSpeed > 0.0f ? GetTextureTransform() : nullptr)
    {
        const f32 way = a_rTimer.FrameTime() * rData.m_fScrollSpeed;
        SetMatrixPosition(*pTexture, {WrapTexturePosition(pTexture->position.x + way), pTexture->position.y, 0.0f});
    }
    Shape();
    m_Sphere.Grow(m_pNode->GetPosition(), rData.m_fMaxRadius, rData.m_fRadiusGrowth * a_rTimer.FrameTime());
}

// Only materials with moving textures have one.
CKMatrix* CKShockWaveNodeFx::GetTextureTransform() const
{
    const CGeometry* pGeometry = m_pNode->m_pFirstGeometry;
    return pGeometry && pGeometry->m_pMaterial ? pGeometry->m_pMaterial->GetUVTransformMatrix() : nullptr;
}

void CKShockWaveNodeFx::Shape()
{
    const CKShockWaveFxData& rData = GetData();
    const f32 share = rData.m_fDuration > 0.0f ? m_fTime / rData.m_fDuration : 1.0f;
    const auto getSize = [&](const CKKeyArray& a_rCurve, u8 a_ui8Flag, f32 a_fFactor)
    { return a_rCurve.EvaluateWithin(share) * (rData.m_ui8ShockWaveFlags & a_ui8Flag ? a_fFactor : 1.0f); };
    const f32 width = getSize(rData.m_Width, CKShockWaveFxData::k_WidthFactor, rData.m_fWidthFactor);
    const f32 height = getSize(rData.m_Height, CKShockWaveFxData::k_HeightFactor, rData.m_fHeightFactor);
    CKMatrix frame = MakeFrame();
    ScaleMatrixAxesXYZ(frame, width, height, width);
    m_pNode->SetModellingMatrix(frame);
    SetChildrenAlpha(m_pNode, u8(std::clamp(rData.m_Alpha.EvaluateWithin(share), 0.0f, 255.0f)));
}

CKMatrix CKShockWaveNodeFx::MakeFrame() const
{
    CKMatrix frame;
    SetMatrixPosition(frame, m_pNode->GetPosition());
    if (GetData().m_ui8ShockWaveFlags & CKShockWaveFxData::k_FacesCamera)
    {
        const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
        MakeFrameFromUp(frame, -rCamera.m_vAt, rCamera.m_vRight * m_fTurn + rCamera.m_vUp * (1.0f - m_fTurn));
    }
    else if (m_vDirection != CKVector3())
        MakeFrameFromUp(frame, m_vDirection, m_vSide);
    return frame;
}
