#include "render/CKSurfaceParticlesRendable.h"

#include "core/CKClass.h"
#include "engine/CKSavingManager.h"
#include "render/CMaterial.h"
#include "render/CParticleGeometry.h"
#include "render/CRenderList.h"
#include "render/CSGMovable.h"
#include "render/CSurfaceParticles.h"
#include "render/CViewManager.h"

static const CKClassDescriptor<CKSurfaceParticlesRendable> s_Descriptor;

namespace
{
// Looked up for every picture, because surfaces come and go with their sectors. Null unless all is there.
const CSurfaceParticles* FindRecord(const CGeometry* a_pSurface)
{
    if (!a_pSurface || !a_pSurface->m_pAtomic || !a_pSurface->m_pMaterial)
        return nullptr;
    const CSurfaceParticles* pRecord = a_pSurface->m_pMaterial->m_pParticles.get();
    return pRecord && pRecord->m_pParticles && pRecord->m_pParticles->GetTank() ? pRecord : nullptr;
}

// The larger the part of the texture, the smaller its picture on the particle.
gfx::UvRect GetShrunkUvs(const CSurfaceParticles& a_rRecord, f32 a_fDepth, f32 a_fLeft)
{
    f32 half = 0.5f / (a_fLeft + 0.0001f);
    if (a_fDepth <= a_rRecord.m_fNear)
        half = 0.5f;
    else if (a_fDepth >= a_rRecord.m_fFar)
        half = 0.0f;
    return {0.5f - half, 0.5f - half, 0.5f + half, 0.5f + half};
}

void ApplyFade(const CSurfaceParticles& a_rRecord, f32 a_fDepth, gfx::ParticleTank& a_rTank)
{
    const f32 gone = a_fDepth > a_rRecord.m_fNear
                         ? std::min(1.0f, (a_fDepth - a_rRecord.m_fNear) / (a_rRecord.m_fFar - a_rRecord.m_fNear))
                         : 0.0f;
    switch (a_rRecord.m_eFade)
    {
    case CSurfaceParticles::Fade::AlphaTest:
        gfx::GetState().m_eAlphaTest = gfx::Compare::Greater;
        gfx::GetState().m_ui8AlphaReference = u8(gone * 255.0f);
        break;
    case CSurfaceParticles::Fade::Alpha:
        a_rTank.m_Tint.a = u8(a_rTank.m_Tint.a * u32((1.0f - gone) * 255.0f) / 255);
        break;
    case CSurfaceParticles::Fade::Shrink:
        a_rTank.SetUvRect(GetShrunkUvs(a_rRecord, a_fDepth, 1.0f - gone));
        break;
    default:
        break;
    }
}
} // namespace

void CKSurfaceParticlesRendable::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_pSurface, m_ParticleColor);
    if ((m_ui32RenderFlags & k_RenderListMask) >= k_ui32RenderListCount)
    {
        a_rIo.MarkDamaged("belongs to no render list");
        m_ui32RenderFlags = k_ui32MainLists;
    }
}

void CKSurfaceParticlesRendable::RegisterForSave(CKLoadContext)
{
    Pages().m_pSavingManager->AddObject(this);
}

void CKSurfaceParticlesRendable::QueueForRender(const CRenderView& a_rView, f32)
{
    a_rView.m_raLists[m_ui32RenderFlags & k_RenderListMask].Add(*this);
}

void CKSurfaceParticlesRendable::Draw(const CKTimer& a_rTimer)
{
    const CSurfaceParticles* pRecord = FindRecord(m_pSurface);
    if (!pRecord)
        return;
    const CKSphere& rSphere = m_pSurface->GetWorldBoundingSphere();
    const CKMatrix& rCamera = Pages().m_pViewManager->m_pCameraNode->GetWorldMatrix();
    const f32 depth = DotVector3(rSphere.centre - rCamera.position, rCamera.at);
    if (depth > pRecord->m_fFar)
        return;

    CParticleGeometry& rParticles = *pRecord->m_pParticles;
    rParticles.m_pAtomic->SetSphere(rSphere);
    gfx::ParticleTank& rTank = *rParticles.GetTank();
    const gfx::Frame* pFrame = m_pSurface->m_pAtomic->GetFrame();
    rTank.m_pSpace = pFrame ? &pFrame->m_World : nullptr;
    rTank.SetColour({});
    rTank.m_Tint = m_ParticleColor;
    const gfx::ScopedState states;
    ApplyFade(*pRecord, depth, rTank);
    rParticles.Draw(a_rTimer);
    rTank.m_pSpace = nullptr;
}
