#include "sample/props/Evening.h"

#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "authoring/stage/Sky.h"
#include "fx/screen/CKLensFlareFx.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "render/CColorizedScreenFx.h"
#include "render/CKGraphic.h"
#include "render/CRenderList.h"
#include "render/CRenderer.h"
#include "render/CSGRootNode.h"
#include "sample/levels/Workshop.h"
#include "showcase/CKHkShowEvening.h"
#include "showcase/CShowLamplight.h"

// A round pool, lying flat.
static CNode* AddLanternLight(SampleLevel& a_rLevel)
{
    constexpr u32 k_ui32Sides = 24, k_ui32Rings = 6;
    constexpr f32 k_fRadius = 2.9f;
    constexpr Tint k_Light = {1.0f, 0.7f, 0.32f};
    const auto getVertex = [=](u32 a_ui32Side, u32 a_ui32Ring) -> Model::Vertex
    {
        const f32 share = f32(a_ui32Ring) / k_ui32Rings, turn = k_fTwoPi * f32(a_ui32Side) / k_ui32Sides;
        const f32 near = 1.0f - share * share;
        return {CKVector3{std::sin(turn), 0, std::cos(turn)} * (share * k_fRadius),
                k_vUpwards,
                {},
                k_Light * (0.85f * near * near)};
    };
    CNode* pNode = a_rLevel.m_Scenery.AddNode(*a_rLevel.m_pSceneRoot, {});
    CGeometry* pLight = a_rLevel.m_Scenery.AddGeometry<CShowLamplight>(
        *pNode, Model::Part::MakeLattice(k_ui32Sides, k_ui32Rings, getVertex).MakeMesh(nullptr));
    CShowLamplight::Prepare(*pLight, true);
    pNode->SetHidden(true);
    return pNode;
}

CKHkShowEvening& AddEvening(Workshop& a_rShop, bool a_bWithMusic)
{
    constexpr CKColour k_Taken = {92, 128, 84, 255}; // what is left is violet
    SampleLevel& rLevel = a_rShop.m_rLevel;
    auto* pEvening = rLevel.AddActor<CKHkShowEvening>();
    pEvening->m_aLamps = a_rShop.m_Stage.m_aLamps;
    pEvening->m_pNode =
        AddFxNode(rLevel, {.m_ui32Particles = u32(pEvening->m_aLamps.size()),
                           .m_ui32ParticleArrays = gfx::ParticleTank::k_Positions | gfx::ParticleTank::k_Sizes |
                                                   gfx::ParticleTank::k_Colours,
                           .m_pTexture = rLevel.AddTexture("blob", PaintBlob())});
    pEvening->m_pNode->m_pFirstGeometry->SetFixedList(k_ui32LateList); // they shine through the shade
    pEvening->m_pNode->SetAlwaysDrawn(true);
    a_rShop.m_Stage.m_bHasEvening = true;
    pEvening->m_pLamplighter = rLevel.m_pGameManager->GetHeroGroup()->m_apHeroes.front();
    pEvening->m_pLanternLight = AddLanternLight(rLevel);

    pEvening->m_ShadeColour = k_Taken;
    pEvening->m_pShade = rLevel.New<CColorizedScreenFx>();
    rLevel.m_pGraphic->m_pRenderer->AddUpdateManager(*pEvening->m_pShade);
    pEvening->m_pSky = AddEveningSky(rLevel, a_rShop.m_Stage.m_Setting.m_Hour);
    pEvening->m_pSun = a_rShop.m_Effects.m_pSun;
    if (a_bWithMusic)
        pEvening->m_pMusic = a_rShop.m_Sounds.AddLastingMusic(ComposeSerenade());
    return *pEvening;
}
