#include "fx/effects/CKWaterSplashFx.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "fx/particles/CKParticlesCpnt.h"
#include "fx/particles/CKSrvFxParticlesAccessor.h"
#include "render/CNode.h"
#include "render/NodeAlpha.h"

#include <algorithm>

static const CKClassDescriptor<CKWaterSplashFxData> s_DataDescriptor;
static const CKClassDescriptor<CKWaterSplashNodeFx> s_NodeDescriptor;

void CKWaterSplashFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fDuration);
    for (CKKeyArray* pCurve : {&m_Width, &m_aHeights[1], &m_aHeights[0], &m_Alpha})
        a_rIo.Counted<u32>(pCurve->m_aKeys);
}

CKFullClassId CKWaterSplashFxData::GetNodeFxClassId() const
{
    return CKWaterSplashNodeFx::k_FullClassId;
}

void CKWaterSplashNodeFx::Unload()
{
    Super::Unload();
    m_pSecondNode = nullptr;
    m_apSources = {};
}

void CKWaterSplashNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pSecondNode);
    a_rIo.Unused<u8>(k_Idle);
    a_rIo.Fields(m_apSources);
}

void CKWaterSplashNodeFx::Show()
{
    Super::Show();
    if (m_pSecondNode)
        m_pSecondNode->SetHidden(false);
}

void CKWaterSplashNodeFx::Hide()
{
    Super::Hide();
    if (m_pSecondNode)
        m_pSecondNode->SetHidden(true);
}

void CKWaterSplashNodeFx::Prepare()
{
    SetFxFlags(k_Idle | k_Playing, false);
    m_fTime = 0.0f;
}

void CKWaterSplashNodeFx::Stop()
{
    SetFxFlags(k_Idle, true);
    SetFxFlags(k_Playing, false);
    Hide();
}

void CKWaterSplashNodeFx::Splash(const CKVector3& a_vPoint, const CKBaseObject* a_pOwner)
{
    if (!IsReservedBy(a_pOwner))
        return;
    Prepare();
    for (CNode* pNode : {m_pNode, m_pSecondNode})
        if (pNode)
            pNode->SetPosition(a_vPoint);
    for (const CKSrvFxParticlesAccessor* pSource : m_apSources)
        if (pSource && pSource->m_pTarget)
            pSource->m_pTarget->EmitBurst(a_vPoint);
    SetFxFlags(k_Playing, true);
    Shape(static_cast<const CKWaterSplashFxData&>(*m_pFxData));
    Show();
}

void CKWaterSplashNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    if (!(m_ui8FxFlags & k_Playing))
        return StopIfReleased();
    const auto& rData = static_cast<const CKWaterSplashFxData&>(*m_pFxData);
    m_fTime += a_rTimer.FrameTime();
    if (m_fTime < rData.m_fDuration)
        Shape(rData);
    else
        Stop();
}

void CKWaterSplashNodeFx::Shape(const CKWaterSplashFxData& a_rData)
{
    const f32 width = a_rData.m_Width.EvaluateWithin(m_fTime);
    const u8 alpha = u8(std::clamp(a_rData.m_Alpha.EvaluateWithin(m_fTime), 0.0f, 255.0f));
    const std::array apNodes = {m_pNode, m_pSecondNode};
    for (std::size_t i = 0; i < apNodes.size(); ++i)
    {
        if (apNodes[i])
            apNodes[i]->SetScale(width, a_rData.m_aHeights[i].EvaluateWithin(m_fTime), width);
        SetChildrenAlpha(apNodes[i], alpha);
    }
}
