#include "sample/props/Weather.h"

#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "authoring/World.h"
#include "fx/nodes/CCloudsNodeFx.h"
#include "fx/nodes/CFogBoxNodeFx.h"
#include "render/CParticleGeometry.h"
#include "render/CSGBranch.h"

using Tank = gfx::ParticleTank;

CFogBoxNodeFx* AddMist(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace, const CKVector3& a_vHalf)
{
    constexpr u32 k_ui32Particles = 40;
    auto* pMist = a_rLevel.New<CFogBoxNodeFx>();
    pMist->SetFlags(CFogBoxNodeFx::k_FadesNear | CFogBoxNodeFx::k_Rotates, true);
    pMist->m_aBoxes.resize(1);
    SetMatrixPosition(pMist->m_aBoxes[0].m_Matrix, a_vPlace);
    pMist->m_ui32ActiveBoxes = 1;
    pMist->m_aParticles.resize(k_ui32Particles);
    pMist->m_vHalf = a_vHalf;
    pMist->m_vSize = {2.5f, 1.7f};
    pMist->m_fSpeed = 0.22f;
    pMist->m_fRotationVariation = 12.0f;
    pMist->m_fRotationSpeedVariation = 2.0f;
    pMist->m_aTones = {{3.0f, 0.4f, {232, 240, 244, 34}, {255, 255, 255, 52}},
                       {3.0f, 0.4f, {214, 226, 238, 66}, {244, 248, 252, 84}}};
    pMist->m_fNear = 0.8f;
    pMist->m_fNearRange = 2.5f;
    pMist->m_pTexture = a_rLevel.AddTexture("puff", PaintPuff());
    pMist->m_pFirstGeometry =
        AddFxGeometry(a_rLevel, {.m_ui32Particles = k_ui32Particles,
                                 .m_ui32ParticleArrays = Tank::k_Positions | Tank::k_Colours | Tank::k_Rotations,
                                 .m_eDrawMode = CDrawMode::Blended});
    a_rParent.AddChild(*pMist);
    return pMist;
}

CCloudsNodeFx* AddClouds(SampleLevel& a_rLevel, CSGBranch& a_rParent)
{
    constexpr u32 k_ui32ListBelowParticles = 10;
    auto* pClouds = a_rLevel.New<CCloudsNodeFx>();
    pClouds->SetHidden(true);
    pClouds->m_fFadeSpeed = 0.25f;
    pClouds->m_Base.m_ui32CloudCount = 0;
    pClouds->m_Base.m_fPuffSize = 34.0f;
    pClouds->m_Base.m_fPuffSizeVariation = 10.0f;
    CGeometry* pPuffs = AddFxGeometry(
        a_rLevel, {.m_ui32Particles = CCloudsNodeFx::k_ui32MostClouds * CCloudsNodeFx::k_ui32MostPuffs,
                   .m_ui32ParticleArrays = Tank::k_Positions | Tank::k_Colours | Tank::k_Sizes | Tank::k_UvRects,
                   .m_pTexture = a_rLevel.AddTexture("clouds", PaintFourPuffs()),
                   .m_eDrawMode = CDrawMode::Blended});
    pPuffs->m_ui32RenderFlags &= ~CGeometry::k_RenderListMask;
    pPuffs->m_ui32RenderFlags |= k_ui32ListBelowParticles | CGeometry::k_FixedList;
    pClouds->m_pFirstGeometry = pPuffs;
    pClouds->m_pPuffs = static_cast<CParticleGeometry*>(pPuffs);
    a_rParent.AddChild(*pClouds);
    return pClouds;
}
