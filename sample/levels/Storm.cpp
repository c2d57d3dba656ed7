// The weather of a level, and what elder fizz does to it.

#include "authoring/Cameras.h"
#include "authoring/Copies.h"
#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkHeroBase.h"
#include "input/CKVibrationData.h"
#include "levelobjects/CKGrpLevelManager.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "levelobjects/CKHkWeatherCenter.h"
#include "render/CAnimationDictionary.h"
#include "render/CDistortionScreenFx.h"
#include "render/CKDynamicBoundingSphere.h"
#include "render/CSGRootNode.h"
#include "sample/figures/FigureParts.h"
#include "sample/levels/ElderFizz.h"
#include "sample/props/BlastParts.h"
#include "sample/props/Blasts.h"
#include "sample/props/Weather.h"
#include "sample/sound/Noises.h"
#include "world/CKVolumeMask.h"

namespace
{
class StormMaker
{
public:
    StormMaker(Workshop& a_rShop, CKGrpBase& a_rManager)
        : m_rPotion(*a_rShop.m_rLevel.NewGroup<CKGrpQ4LevelPotion>(&a_rManager)), m_rShop(a_rShop)
    {
    }

    void AddParticles(CSGBranch& a_rDrinker);
    void AddBlows();
    void AddSounds();

    CKGrpQ4LevelPotion& m_rPotion;

private:
    CParticlesNodeFx* AddStream(CSGBranch& a_rParent, const gfx::Emitter& a_rEmitter, const char* a_szTexture,
                                gfx::Image a_Texture, CDrawMode a_eMode);

    Workshop& m_rShop;
    SampleLevel& m_rLevel = m_rShop.m_rLevel;
};

CParticlesNodeFx* StormMaker::AddStream(CSGBranch& a_rParent, const gfx::Emitter& a_rEmitter, const char* a_szTexture,
                                        gfx::Image a_Texture, CDrawMode a_eMode)
{
    CParticlesNodeFx* pNode = AddParticlesNode(m_rLevel, a_rParent, {}, a_rEmitter.Clone(),
                                               m_rLevel.AddTexture(a_szTexture, std::move(a_Texture)), a_eMode);
    pNode->SetFlags(CParticlesNodeFx::k_UpdateUnseen, true);
    pNode->SetEmitting(false);
    return pNode;
}

void StormMaker::AddParticles(CSGBranch& a_rDrinker)
{
    gfx::Emitter cloud(60);
    cloud.m_i32PerEmission = 2;
    cloud.m_fEmissionGap = 0.05f;
    cloud.m_vBox = {1.2f, 1.6f, 1.2f};
    cloud.m_fSpeed = 0.5f;
    cloud.m_vDirectionVariation = {1.0f, 0.5f, 1.0f};
    cloud.m_fLife = 0.8f;
    cloud.m_StartColour = {0.56f, 0.52f, 0.72f, 0.55f};
    cloud.m_EndColour = {0.7f, 0.66f, 0.86f, 0.0f};

    gfx::Emitter flash(4);
    flash.m_i32PerEmission = 2;
    flash.m_vBox = {14.0f, 1.0f, 14.0f};
    flash.m_fLife = 0.16f;
    flash.m_StartColour = {0.9f, 0.92f, 1.0f, 0.8f};
    flash.m_EndColour = {0.7f, 0.74f, 1.0f, 0.0f};
    flash.m_vSize = {16.0f, 9.0f};

    gfx::Emitter step(40);
    step.m_i32PerEmission = 36;
    step.m_vBox = {0.3f, 0.3f, 0.3f};
    step.m_vDirection = {};
    step.m_vDirectionVariation = {1.0f, 0.25f, 1.0f};
    step.m_fSpeed = 9.0f;
    step.m_fSpeedVariation = 2.0f;
    step.m_fLife = 0.45f;
    step.m_StartColour = {0.8f, 0.86f, 1.0f, 1.0f};
    step.m_EndColour = {0.5f, 0.5f, 1.0f, 0.0f};
    step.m_vSize = {0.3f, 0.3f};

    gfx::Emitter aura(50);
    aura.m_i32PerEmission = 2;
    aura.m_fEmissionGap = 0.05f;
    aura.m_vBox = {1.0f, 0.3f, 1.0f};
    aura.m_fSpeed = 1.8f;
    aura.m_fLife = 0.7f;
    aura.m_StartColour = {1.0f, 0.62f, 0.42f, 0.9f};
    aura.m_EndColour = {1.0f, 0.8f, 0.6f, 0.0f};
    aura.m_vSize = {0.16f, 0.16f};

    CSGBranch& rRoot = *m_rLevel.m_pSceneRoot;
    m_rPotion.m_pCloudParticles = AddStream(a_rDrinker, cloud, "puff", PaintPuff(), CDrawMode::Blended);
    m_rPotion.m_fCloudBaseSize = 0.12f; // hardly anything stays around him
    m_rPotion.m_fCloudBaseParticleSize = 0.05f;
    m_rPotion.m_pFlashParticles = AddStream(a_rDrinker, flash, "blob", PaintBlob(), CDrawMode::Additive);
    m_rPotion.m_pStepNode = AddStream(rRoot, step, "blob", PaintBlob(), CDrawMode::Additive);
    for (CParticlesNodeFx*& rpAura : m_rPotion.m_apAura)
        rpAura = AddStream(rRoot, aura, "blob", PaintBlob(), CDrawMode::Additive);
}

// What shakes the view, the pad and whoever stands near.
void StormMaker::AddBlows()
{
    m_rPotion.m_pQuake = MakeJolt(m_rLevel, 0.8f, 1.0f);
    m_rPotion.m_pVibration = AddRumble(m_rLevel, 0.0f, 90, 140);
    m_rPotion.m_pVibration->m_eMode = CKVibrationData::k_Continuous;
    m_rPotion.m_pSphere = m_rLevel.New<CKDynamicBoundingSphere>();
    m_rPotion.m_pSphere->m_ui16VolumeMask = VolumeMask::k_Shoves;
    m_rPotion.m_pSphere->m_pOwner = &m_rPotion;
    m_rLevel.m_pSceneRoot->AddChild(*m_rPotion.m_pSphere);

    m_rPotion.m_StartFlash.m_Color = {200, 210, 255, 150};
    m_rPotion.m_EndFlash.m_Color = {170, 180, 255, 90};
    m_rPotion.m_DistortionData.m_pScreenData = m_rShop.m_Effects.AddRipple()->m_pScreenData;
    const CKElectricArcFxData& rArc = *AddElectricArc(m_rLevel);
    m_rPotion.m_ArcData.m_ui8ArcFlags = rArc.m_ui8ArcFlags;
    m_rPotion.m_ArcData.m_fHalfWidth = rArc.m_fHalfWidth;
    m_rPotion.m_ArcData.m_fAmplitude = rArc.m_fAmplitude;
    m_rPotion.m_ArcData.m_fBranchLength = rArc.m_fBranchLength;
    m_rPotion.m_ArcData.m_fBranchSpread = rArc.m_fBranchSpread;

    auto* pClips = m_rPotion.m_pHeroAnimation = m_rLevel.New<CAnimationDictionary>();
    pClips->m_aui32References = {AddLoneClip(m_rLevel, figure::MakeCheer())};
}

void StormMaker::AddSounds()
{
    m_rPotion.m_pSounds =
        m_rShop.m_Sounds.AddList({MakeWhoosh(1.1f, 420.0f), MakeThud(1.3f, 48.0f, 1.0f), MakeWind(),
                                  MakeWhoosh(1.6f, 260.0f), MakeThud(0.4f, 70.0f, 0.8f), MakeChime(660.0f, 2)},
                                 8.0f, 90.0f);
}
} // namespace

CKHkWeatherCenter& AddWeather(Workshop& a_rShop)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKGrpBase*& rpManager = rLevel.m_pGameManager->m_pLevelGroup;
    if (rpManager)
        for (CKHkBase* pMember : rpManager->GetMemberList())
            if (auto* pWeather = CastTo<CKHkWeatherCenter>(pMember))
                return *pWeather;
    if (!rpManager)
        rpManager = rLevel.NewGroup<CKGrpLevelManager>();
    auto& rWeather = *rLevel.New<CKHkWeatherCenter>();
    rpManager->AddMember(&rWeather);
    a_rShop.m_aWhenBuilt.push_back([&rWeather, &rStage = a_rShop.m_Stage] { rWeather.m_pSkyNode = rStage.m_pSky; });
    rWeather.m_pClouds = AddClouds(rLevel, *rLevel.m_pSceneRoot);
    for (const bool bStorm : {false, true})
    {
        CKWeatherPreset::Look& rLook = rWeather.m_apPresets.emplace_back(rLevel.New<CKWeatherPreset>())->m_Look;
        rLook.m_Clouds = rWeather.m_pClouds->m_Base;
        if (!bStorm)
            continue;
        rLook.m_SkyColour = {0x90, 0x98, 0xB0, 255};
        rLook.m_Clouds.m_ui32CloudCount = 60;
        rLook.m_Clouds.m_ui32PuffCount = 8;
        rLook.m_Clouds.m_fDriftSpeed = 14.0f;
        rLook.m_Clouds.m_UpwindColour = {0x5A, 0x5F, 0x78, 240};
        rLook.m_Clouds.m_DownwindColour = {0x5A, 0x5F, 0x78, 240};
    }
    return rWeather;
}

CKGrpQ4LevelPotion& AddStorm(Workshop& a_rShop)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKQ4GameManager& rGame = *rLevel.m_pGameManager;
    if (rGame.m_pPotionGroup)
        return *rGame.m_pPotionGroup;
    AddWeather(a_rShop);
    StormMaker maker(a_rShop, *rGame.m_pLevelGroup);
    maker.m_rPotion.m_ui8WeatherPreset = k_ui8StormWeather;
    maker.AddParticles(*rGame.GetHeroGroup()->m_apHeroes.front()->m_pNode);
    maker.AddBlows();
    maker.AddSounds();
    rGame.m_pPotionGroup = &maker.m_rPotion;
    return maker.m_rPotion;
}
