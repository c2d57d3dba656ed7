#include "fx/effects/CKFireBallFx.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "render/CGeometry.h"
#include "render/CMaterial.h"
#include "render/CTextureLayer.h"
#include "render/NodeAlpha.h"

#include <algorithm>

static const CKClassDescriptor<CKFireBallFxData> s_DataDescriptor;
static const CKClassDescriptor<CKFireBallNodeFx> s_NodeDescriptor;

void CKFireBallFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fScrollSpeedV, m_fScrollSpeedU, m_fWidth, m_fHeight, m_fFadeInSpeed, m_fFadeOutSpeed);
}

CKFullClassId CKFireBallFxData::GetNodeFxClassId() const
{
    return CKFireBallNodeFx::k_FullClassId;
}

void CKFireBallNodeFx::Unload()
{
    Super::Unload();
    m_pTrail = nullptr;
    m_pTarget = nullptr;
}

void CKFireBallNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pTrail, m_ui32Reserved, m_ui8FileFlags);
}

void CKFireBallNodeFx::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext == CKLoadContext::Level && m_pNode && m_pNode->m_pFirstGeometry)
        m_pNode->m_pFirstGeometry->SetDrawMode(CDrawMode::Additive);
}

void CKFireBallNodeFx::Prepare()
{
    Super::Prepare();
    SetFxFlags(k_FadingOut, false);
    m_fAlpha = 0.0f;
    m_vTail = {};
    m_pTarget = nullptr;
    SetChildrenAlpha(m_pNode, 0);
    Show();
}

void CKFireBallNodeFx::Stop()
{
    Super::Stop();
    Hide();
    if (HasOwnTrail())
    {
        m_pTrail->StopAndClear();
        m_pTrail->SetEmitting(false);
        m_pTrail->SetHidden(true);
    }
    m_pTarget = nullptr;
}

void CKFireBallNodeFx::SetTarget(CSGMovable* a_pTarget, const CKBaseObject* a_pOwner)
{
    if (IsReservedBy(a_pOwner))
        m_pTarget = a_pTarget;
}

void CKFireBallNodeFx::SetDirection(const CKVector3& a_vDirection, const CKBaseObject* a_pOwner)
{
    if (!IsReservedBy(a_pOwner))
        return;
    m_vTail = -a_vDirection;
    NormalizeVector3(m_vTail);
}

void CKFireBallNodeFx::FadeOut(const CKBaseObject* a_pOwner)
{
    if (IsReservedBy(a_pOwner))
        BeginToFade();
}

void CKFireBallNodeFx::BeginToFade()
{
    SetFxFlags(k_FadingOut, true);
    if (m_pTrail && (m_ui8FileFlags & k_ForeignTrail))
        m_pTrail->SetEmitting(false);
}

void CKFireBallNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    if (!m_pNode)
        return Stop();
    ScrollTexture(a_rTimer.FrameTime());
    Place();
    Fade(a_rTimer.FrameTime());
}

void CKFireBallNodeFx::ScrollTexture(f32 a_fSeconds)
{
    const CGeometry* pGeometry = m_pNode->m_pFirstGeometry;
    CKMatrix* pTexture = pGeometry && pGeometry->m_pMaterial ? pGeometry->m_pMaterial->GetUVTransformMatrix() : nullptr;
    if (pTexture)
        SetMatrixPosition(*pTexture,
                          {WrapTexturePosition(pTexture->position.x + a_fSeconds * GetData().m_fScrollSpeedU),
                           WrapTexturePosition(pTexture->position.y + a_fSeconds * GetData().m_fScrollSpeedV), 0.0f});
}

// Its `up` is the tail. It turns as little as it can.
void CKFireBallNodeFx::Place()
{
    if (m_pTarget)
        m_pTarget->UpdateWorldMatrix();
    CKMatrix frame = m_pNode->m_Frame.m_Modelling;
    if (m_vTail != CKVector3())
    {
        const CKMatrix former = frame;
        if (!MakeFrameFromUp(frame, m_vTail, former.right))
            MakeFrameFromUpByRight(frame, m_vTail, former.at);
    }
    else if (m_pTarget)
        frame = m_pTarget->GetWorldMatrix();
    OrthonormalizeMatrix(frame);
    ScaleMatrixAxesXYZ(frame, GetData().m_fWidth, GetData().m_fHeight, GetData().m_fWidth);
    if (m_pTarget)
        SetMatrixPosition(frame, m_pTarget->GetWorldPosition());
    m_pNode->SetModellingMatrix(frame);
    if (HasOwnTrail())
        m_pTrail->SetPosition(frame.position);
}

void CKFireBallNodeFx::Fade(f32 a_fSeconds)
{
    const bool out = m_ui8FxFlags & k_FadingOut;
    const f32 before = m_fAlpha;
    m_fAlpha += a_fSeconds * (out ? -GetData().m_fFadeOutSpeed : GetData().m_fFadeInSpeed);
    m_fAlpha = std::clamp(m_fAlpha, 0.0f, 255.0f);
    SetChildrenAlpha(m_pNode, u8(m_fAlpha));
    if (out && (m_fAlpha <= 0.0f || !(GetData().m_fFadeOutSpeed > 0.0f)))
        Stop();
    else if (!out && before < 255.0f && m_fAlpha == 255.0f && HasOwnTrail())
    {
        m_pTrail->SetHidden(false);
        m_pTrail->SetEmitting(true);
    }
}
