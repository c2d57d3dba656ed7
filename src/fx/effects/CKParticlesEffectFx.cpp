#include "fx/effects/CKParticlesEffectFx.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "platform/gfx/Emitter.h"
#include "render/CAnimatedNode.h"
#include "render/CGeometry.h"
#include "render/CRenderList.h"
#include "render/CSGSectorRoot.h"
#include "world/CKMarkerBeacon.h"

static const CKClassDescriptor<CKParticlesEffectFxData> s_DataDescriptor;
static const CKClassDescriptor<CKParticlesEffectNodeFx> s_NodeDescriptor;

void CKParticlesEffectFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fDuration, m_ui8ParticleFlags);
}

CKFullClassId CKParticlesEffectFxData::GetNodeFxClassId() const
{
    return CKParticlesEffectNodeFx::k_FullClassId;
}

i32 CKParticlesEffectFxData::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgPlay:
        if (const auto* pMarker = a_rPayload.GetObject<CKMarkerBeacon>())
            PlaceAt(pMarker->GetMatrix());
        return k_Handled;
    case k_MsgPlayOnTarget:
        if (auto* pTarget = a_rPayload.GetObject<CSGBranch>())
            PlaceOn(*pTarget, m_Placement);
        return k_Handled;
    case k_MsgStop:
        Stop();
        return k_Handled;
    default:
        return k_NotHandled;
    }
}

void CKParticlesEffectFxData::PlaceAt(const CKMatrix& a_rMatrix)
{
    m_Placement = a_rMatrix;
    Begin();
}

void CKParticlesEffectFxData::PlaceOn(CSGBranch& a_rNode, const CKMatrix& a_rOffset)
{
    m_pTarget = &a_rNode;
    m_Placement = a_rOffset;
    Begin();
}

void CKParticlesEffectFxData::Begin()
{
    if (IsLasting())
        PlayHeld();
    else
        Play();
}

void CKParticlesEffectNodeFx::Unload()
{
    Super::Unload();
    m_pParticleNode = nullptr;
}

void CKParticlesEffectNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pParticleNode);
}

void CKParticlesEffectNodeFx::Show()
{
    if (m_pParticleNode)
        m_pParticleNode->SetHidden(false);
}

void CKParticlesEffectNodeFx::Hide()
{
    if (!m_pParticleNode)
        return;
    m_pParticleNode->StopAndClear();
    m_pParticleNode->SetHidden(true);
}

void CKParticlesEffectNodeFx::Prepare()
{
    Super::Prepare();
    if (!m_pFxData || !m_pParticleNode || !m_pParticleNode->GetEmitter())
        return Stop();
    const CKParticlesEffectFxData& rData = GetData();
    if ((rData.m_ui8ParticleFlags & CKParticlesEffectFxData::k_OnTarget) && rData.m_pTarget)
        AttachTo(*rData.m_pTarget);
    SetFlat(rData.m_bFlat);
    m_pParticleNode->SetModellingMatrix(rData.m_Placement);
    m_fTimeLeft = rData.m_fDuration;
    if (rData.m_ui8ParticleFlags & CKParticlesEffectFxData::k_Burst)
    {
        const gfx::Emitter& rEmitter = *m_pParticleNode->GetEmitter();
        m_fTimeLeft = rEmitter.m_fLife + rEmitter.m_fLifeVariation;
        m_pParticleNode->StartBurst();
    }
    else
        m_pParticleNode->SetEmitting(true);
    Show();
}

void CKParticlesEffectNodeFx::AttachTo(CSGBranch& a_rTarget)
{
    using Data = CKParticlesEffectFxData;
    a_rTarget.AddChild(*m_pParticleNode);
    const u8 flags = IsA<CAnimatedNode>(&a_rTarget) ? GetData().m_ui8ParticleFlags : 0;
    m_pParticleNode->SetFlags(CParticlesNodeFx::k_BonePoints, flags & Data::k_FromBones);
    m_pParticleNode->SetFlags(CParticlesNodeFx::k_RandomBones, flags & Data::k_RandomBones);
}

void CKParticlesEffectNodeFx::SetFlat(bool a_bFlat)
{
    for (CGeometry* pGeometry = m_pParticleNode->m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
    {
        pGeometry->SetPass(a_bFlat ? CGeometry::Pass::Flat : CGeometry::Pass::Main);
        pGeometry->SetFixedList(a_bFlat ? k_ui32ListBehindVideo : k_ui32RenderList);
    }
    m_pParticleNode->SetAlwaysDrawn(a_bFlat);
}

void CKParticlesEffectNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    if (GetData().IsLasting())
        return;
    m_fTimeLeft -= a_rTimer.FrameTime();
    if (m_fTimeLeft < 0.0f)
        Stop();
}

void CKParticlesEffectNodeFx::SetPlacement(const CKMatrix& a_rMatrix, const CKBaseObject* a_pOwner)
{
    if (IsReservedBy(a_pOwner) && !IsIdle())
        m_pParticleNode->SetModellingMatrix(a_rMatrix);
}

void CKParticlesEffectNodeFx::OnReleased()
{
    if (GetData().IsLasting())
        Stop();
}

// What flies goes on to its end where it is.
void CKParticlesEffectNodeFx::Stop()
{
    Super::Stop();
    if (!m_pParticleNode)
        return;
    if (Pages().m_pGlobalSectorRoot && m_pParticleNode->m_pParent != Pages().m_pGlobalSectorRoot)
        Pages().m_pGlobalSectorRoot->AddChildKeepWorld(*m_pParticleNode);
    m_pParticleNode->SetFlags(CParticlesNodeFx::k_BonePoints, false);
    m_pParticleNode->SetEmitting(false);
    m_pParticleNode->SetHidden(!m_pParticleNode->HasLiveParticles());
}

void CKParticlesEffectNodeFx::OnSectorUnload(u32 a_ui32Sector)
{
    if (!IsIdle() && a_ui32Sector != 0 && m_pParticleNode->GetSectorNumber() == i32(a_ui32Sector))
        Stop();
}
