#include "fx/effects/CKLightningObjectFx.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "fx/Chance.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CGeometry.h"

#include <algorithm>
#include <utility>

static const CKClassDescriptor<CKLightningObjectFxData> s_DataDescriptor;
static const CKClassDescriptor<CKLightningObjectNodeFx> s_NodeDescriptor;

void CKLightningObjectFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u8 randomPhase = m_ui8Mode & k_RandomPhase;
    a_rIo.Fields(m_fDuration, m_fWidth, m_fLength, randomPhase, m_fAnimationSpeed, m_Colour);
    if (a_rIo.IsReading())
        m_ui8Mode = randomPhase == 1 ? k_RandomPhase : 0;
}

CKFullClassId CKLightningObjectFxData::GetNodeFxClassId() const
{
    return CKLightningObjectNodeFx::k_FullClassId;
}

void CKLightningObjectNodeFx::Unload()
{
    Super::Unload();
    m_pClips = nullptr;
}

void CKLightningObjectNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pClips);
}

void CKLightningObjectNodeFx::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext != CKLoadContext::Level || !m_pNode || !m_pNode->m_pFirstGeometry)
        return;
    m_pNode->m_pFirstGeometry->SetDrawMode(CDrawMode::Additive);
}

CAnimatedNode* CKLightningObjectNodeFx::GetFigure() const
{
    return CastTo<CAnimatedNode>(m_pNode);
}

void CKLightningObjectNodeFx::Prepare()
{
    Super::Prepare();
    m_fTime = 0.0f;
    auto& rMode = static_cast<CKLightningObjectFxData&>(*m_pFxData).m_ui8Mode;
    m_ui8Mode = std::exchange(rMode, u8(rMode & ~CKLightningObjectFxData::k_OfOnePlay));
    CAnimatedNode* pFigure = GetFigure();
    if (!pFigure)
        return;
    const CKLightningObjectFxData& rData = GetData();
    const f32 phase = m_ui8Mode & CKLightningObjectFxData::k_RandomPhase ? RandFraction() : 0.0f;
    pFigure->SetAnimationNow(m_pClips ? m_pClips->GetEntry(0) : nullptr, phase);
    if (m_ui8Mode & CKLightningObjectFxData::k_Coloured)
        Paint(rData.m_Colour);
    const f32 shift = m_ui8Mode & CKLightningObjectFxData::k_Shifted ? rData.m_fShift : 0.0f;
    m_vStartShift = rData.m_vShift * (RandFraction() * shift);
    m_vEndShift = rData.m_vShift * (RandFraction() * shift);
    m_vStart = rData.m_vStart + m_vStartShift;
    Place();
    Show();
}

void CKLightningObjectNodeFx::Stop()
{
    Super::Stop();
    Hide();
    if (m_ui8Mode & CKLightningObjectFxData::k_Coloured)
        Paint({});
    m_ui8Mode = 0;
}

void CKLightningObjectNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    m_fTime += a_rTimer.FrameTime();
    CAnimatedNode* pFigure = GetFigure();
    if (!pFigure || m_fTime >= GetData().m_fDuration)
        return Stop();
    pFigure->AdvanceAnimationTime(a_rTimer.FrameTime() * GetData().m_fAnimationSpeed);
    Place();
}

void CKLightningObjectNodeFx::Paint(CKColour a_Colour)
{
    const CGeometry* pGeometry = m_pNode ? m_pNode->m_pFirstGeometry : nullptr;
    gfx::Mesh* pMesh = pGeometry ? pGeometry->GetRenderGeometry() : nullptr;
    if (!pMesh)
        return;
    std::ranges::fill(pMesh->m_aColours, a_Colour);
    pMesh->MarkChanged(gfx::Mesh::k_Colours);
}

// Its broad side faces the camera.
void CKLightningObjectNodeFx::Place()
{
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    CKVector3 vEnd = m_vStart - rCamera.m_vUp * GetData().m_fLength;
    if (m_ui8Mode & CKLightningObjectFxData::k_BetweenPoints)
    {
        m_vStart = GetData().m_vStart + m_vStartShift;
        vEnd = GetData().m_vEnd + m_vEndShift;
    }
    CKVector3 vAlong = vEnd - m_vStart;
    const f32 length = NormalizeVector3(vAlong);
    const CKVector3 vRight = CrossVector3(vAlong, rCamera.m_vAt);
    CKMatrix matrix;
    SetMatrixRight(matrix, vRight * GetData().m_fWidth);
    SetMatrixUp(matrix, CrossVector3(vRight, vAlong));
    SetMatrixAtAxis(matrix, vAlong * length);
    SetMatrixPosition(matrix, MixVector3(m_vStart, vEnd, 0.5f));
    m_pNode->SetModellingMatrix(matrix);
}
