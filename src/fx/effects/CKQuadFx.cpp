#include "fx/effects/CKQuadFx.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "fx/Chance.h"
#include "render/CNode.h"
#include "render/CParticleGeometry.h"
#include "render/TextureIo.h"

static const CKClassDescriptor<CKQuadFxData> s_DataDescriptor;
static const CKClassDescriptor<CKQuadNodeFx> s_NodeDescriptor;

void CKQuadFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pTexture, m_vSize, m_fTurnRate, m_i8TurnDirection, m_bFlickers, m_fFlicker, m_Colour);
}

CKFullClassId CKQuadFxData::GetNodeFxClassId() const
{
    return CKQuadNodeFx::k_FullClassId;
}

void CKQuadNodeFx::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext != CKLoadContext::Level || !m_pNode || !m_pNode->m_pFirstGeometry)
        return;
    m_pNode->SetAlwaysDrawn(true);
    m_pNode->m_pFirstGeometry->SetDrawMode(CDrawMode::Additive);
}

void CKQuadNodeFx::Prepare()
{
    Super::Prepare();
    m_fAngle = 0.0f;
    m_pPosition = static_cast<const CKQuadFxData*>(m_pFxData)->m_pPosition;
    if (gfx::ParticleTank* pTank = CParticleGeometry::FindTank(m_pNode, gfx::ParticleTank::k_Positions))
    {
        pTank->m_pMaterial->m_pTexture = static_cast<const CKQuadFxData*>(m_pFxData)->m_pTexture;
        pTank->m_ui32Active = 0; // until it knows its place
    }
    Show();
}

void CKQuadNodeFx::Stop()
{
    Super::Stop();
    Hide();
}

void CKQuadNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    const auto& rData = *static_cast<const CKQuadFxData*>(m_pFxData);
    gfx::ParticleTank* pTank = CParticleGeometry::FindTank(m_pNode, gfx::ParticleTank::k_Positions);
    if (!pTank || !m_pPosition)
        return;
    m_fAngle += f32(rData.m_i8TurnDirection) * rData.m_fTurnRate * a_rTimer.FrameTime();
    pTank->m_aPositions[0] = *m_pPosition;
    pTank->m_vSize = rData.m_vSize * (rData.m_bFlickers ? RandAround(1.0f, rData.m_fFlicker) : 1.0f);
    pTank->m_fRotation = m_fAngle;
    pTank->SetColour(rData.m_Colour);
    pTank->m_ui32Active = 1;
}
