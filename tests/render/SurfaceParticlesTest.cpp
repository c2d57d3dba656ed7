#include "render/CKSurfaceParticlesRendable.h"
#include "render/CMaterial.h"
#include "render/CParticleGeometry.h"
#include "render/CRenderList.h"
#include "render/CSurfaceParticles.h"
#include "render/TankIo.h"
#include "tests/render/SceneFixture.h"

using SurfaceParticlesTest = SceneFixture;

TEST_F(SurfaceParticlesTest, TheyTurnAndVanishWithTheirSurface)
{
    constexpr CKColour k_Green = {0, 255, 0, 255};
    auto* pParticles = Draft().New<CParticleGeometry>();
    pParticles->SetTank(std::make_unique<gfx::ParticleTank>(1, gfx::ParticleTank::k_Positions));
    pParticles->GetTank()->m_aPositions = {{0, 2, 0}};
    pParticles->m_ui32ParticleData = gfx::ParticleTank::k_Positions;

    CNode* pMeadow = AddSquare({0, 0, 8});
    pMeadow->SetRotation({0, 0, 1}, 180.0f);
    CGeometry* pSurface = pMeadow->m_pFirstGeometry;
    auto* pDrawer = Draft().New<CKSurfaceParticlesRendable>();
    pDrawer->m_pSurface = pSurface;
    pDrawer->m_ParticleColor = k_Green;
    pDrawer->m_ui32RenderFlags = k_ui32MainLists;
    pSurface->m_pLinkedGeometry = pDrawer;
    pSurface->m_pMaterial = Draft().New<CMaterial>();
    pSurface->m_pMaterial->SetGeometry(pSurface);
    pSurface->m_pMaterial->m_ui32Flags |= CMaterial::k_SurfaceParticles;
    pSurface->m_pMaterial->m_pParticles = std::make_unique<CSurfaceParticles>(
        CSurfaceParticles{.m_fFar = 10.0f, .m_pDrawer = pDrawer, .m_pParticles = pParticles});
    Load();

    Step();
    EXPECT_TRUE(Shows({0, -2, 8}, k_Green));
    Get<CNode>().SetHidden(true);
    Step();
    EXPECT_TRUE(Shows({0, -2, 8}, k_Nothing));
}
