#include "render/CParticleGeometry.h"

#include "core/CKClass.h"
#include "platform/gfx/State.h"
#include "render/CNode.h"
#include "render/TankIo.h"
#include "render/TextureIo.h"

static const CKClassDescriptor<CParticleGeometry> s_Descriptor;

void CParticleGeometry::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_ui32ParticleData);
    if (m_ui32RenderFlags & k_NoAtomic)
        TransferTank(a_rIo);
}

void CParticleGeometry::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (m_pSharedGeometry) // the copy of its tank still mixes the other one's way
        ComputeRenderList();
}

void CParticleGeometry::TransferTank(CKBodyIo& a_rIo)
{
    u32 arrays = GetTank() ? GetParticleArrays(*GetTank()) : 0;
    u32 count = GetTank() ? GetTank()->GetCapacity() : 0;
    a_rIo.Fields(arrays);
    a_rIo.Unused<u32>();
    a_rIo.Fields(count);
    if (a_rIo.IsReading())
        SetTank(CreateParticleTank(a_rIo, count, arrays));
    if (!GetTank())
        return;
    a_rIo.Fields(m_pAtomic->m_Sphere);
    TransferParticles(a_rIo, *GetTank(), m_ui32ParticleData);
    a_rIo.Fields(GetTank()->m_pMaterial->m_pTexture);
    if (a_rIo.IsReading())
        GetTank()->m_ui32Active = count;
}

gfx::ParticleTank* CParticleGeometry::FindTank(const CNode* a_pNode, u32 a_ui32Arrays)
{
    const auto* pGeometry = CastTo<CParticleGeometry>(a_pNode ? a_pNode->m_pFirstGeometry : nullptr);
    gfx::ParticleTank* pTank = pGeometry ? pGeometry->GetTank() : nullptr;
    return pTank && (GetParticleArrays(*pTank) & a_ui32Arrays) == a_ui32Arrays ? pTank : nullptr;
}

void CParticleGeometry::SetTank(std::unique_ptr<gfx::ParticleTank> a_pTank)
{
    m_pAtomic = a_pTank ? std::make_unique<gfx::Atomic>() : nullptr;
    if (!m_pAtomic)
        return;
    if (!a_pTank->m_pMaterial)
        a_pTank->m_pMaterial = gfx::Material::Create();
    m_pAtomic->m_pTank = std::move(a_pTank);
    ComputeRenderList();
}

void CParticleGeometry::SetEmitter(std::unique_ptr<gfx::Emitter> a_pEmitter)
{
    SetTank(a_pEmitter->CreateTank());
    m_pAtomic->m_pEmitter = std::move(a_pEmitter);
    ComputeRenderList();
}

void CParticleGeometry::ComputeRenderList()
{
    ChooseList(GetDrawMode() == CDrawMode::Additive ? ListColumn::AdditiveParticles : ListColumn::Particles);
    if (!GetTank())
        return;
    SetFlags(k_StandsStill, !GetEmitter());
    const CBlendFactors factors = GetBlendFactors(GetDrawMode());
    GetTank()->m_eSource = factors.m_eSource;
    GetTank()->m_eDestination = factors.m_eDestination;
}

CBlendState CParticleGeometry::GetBlendState()
{
    return {.m_bBlended = true, .m_eDrawMode = GetDrawMode()};
}

bool CParticleGeometry::IsDrawable() const
{
    return GetTank() && GetTank()->m_ui32Active != 0;
}

void CParticleGeometry::DrawAtomic()
{
    gfx::GetState().m_eCull = gfx::Cull::None;
    m_pAtomic->Draw();
}

void CParticleGeometry::ComputeBounds()
{
    if (!GetTank())
        return;
    m_pAtomic->ComputeSphere();
    // Particles have a size.
    if (GetTank()->m_ui32Active != 0)
        m_pAtomic->m_Sphere.radius = (m_pAtomic->m_Sphere.radius + 1.0f) * 1.1f;
}
