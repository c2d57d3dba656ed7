// Mist of every kind, and clouds.

#include "authoring/Effects.h"
#include "fuzz/SeedLevel.h"
#include "fx/nodes/CCloudsNodeFx.h"
#include "fx/nodes/CFogBoxNodeFx.h"

namespace
{
using Tank = gfx::ParticleTank;

class WeatherSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddWeather();

private:
    void AddMist(CFogBoxNodeFx::Motion a_eMotion, u32 a_ui32Flags);
    void AddClouds();
};
const SeedScene s_aScenes[] = {{"weather", &WeatherSeeds::AddWeather}};

void WeatherSeeds::AddWeather()
{
    using Fog = CFogBoxNodeFx;
    AddMist(Fog::Motion::Drift, Fog::k_Beam | Fog::k_FadesNear);
    AddMist(Fog::Motion::Ring, Fog::k_BoxesOnNode | Fog::k_Rotates);
    AddMist(Fog::Motion::Grid, Fog::k_Animated | Fog::k_RunsWhilePaused);
    AddMist(Fog::Motion::Rise, 0);
    AddMist(Fog::Motion::Still, 0);
    AddClouds();
}

void WeatherSeeds::AddMist(CFogBoxNodeFx::Motion a_eMotion, u32 a_ui32Flags)
{
    auto* pMist = AddNode<CFogBoxNodeFx>();
    pMist->SetFlags(a_ui32Flags, true);
    pMist->m_eMotion = a_eMotion;
    pMist->m_aBoxes.resize(2);
    SetMatrixPosition(pMist->m_aBoxes[0].m_Matrix, k_vInView);
    pMist->m_ui32ActiveBoxes = 2;
    pMist->m_aParticles.resize(2);
    pMist->m_aui8Alphas = {100, 200};
    pMist->m_aui8Grid = {2, 1, 1};
    pMist->m_aTones = {{0.05f, 0.0f, k_Grey, {}}, {0.05f, 0.0f, {}, k_Grey}};
    pMist->m_fSway = pMist->m_fSwayFrequency = 1.0f;
    pMist->m_avCorners = {{0, 0}, {0.5f, 1}, {0.5f, 0}, {1, 1}};
    pMist->m_aui8Frames = {0, 1};
    pMist->m_fFrameInterval = 0.03f;
    pMist->m_pTexture = m_pTexture;
    constexpr u32 k_ui32Arrays = Tank::k_Positions | Tank::k_Colours | Tank::k_Rotations;
    pMist->m_pFirstGeometry = AddFxGeometry(m_rLevel, {.m_ui32Particles = 4, .m_ui32ParticleArrays = k_ui32Arrays});
}

void WeatherSeeds::AddClouds()
{
    constexpr u32 k_ui32Arrays = Tank::k_Positions | Tank::k_Colours | Tank::k_Sizes | Tank::k_UvRects;
    auto* pClouds = AddNode<CCloudsNodeFx>();
    pClouds->m_Base.m_ui32CloudCount = 2;
    pClouds->m_fFadeSpeed = 10.0f;
    pClouds->m_pFirstGeometry = AddFxGeometry(m_rLevel, {.m_ui32Particles = 20, .m_ui32ParticleArrays = k_ui32Arrays});
    pClouds->m_pPuffs = static_cast<CParticleGeometry*>(pClouds->m_pFirstGeometry);
}
} // namespace
