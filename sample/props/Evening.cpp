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
#include "showcase/CShowLantern.h"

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

    pEvening->m_ShadeColour = k_Taken;
    pEvening->m_pShade = rLevel.New<CColorizedScreenFx>();
    rLevel.m_pGraphic->m_pRenderer->AddUpdateManager(*pEvening->m_pShade);
    pEvening->m_pSky = AddEveningSky(rLevel, a_rShop.m_Stage.m_Setting.m_Hour);
    pEvening->m_pSun = a_rShop.m_Effects.m_pSun;
    if (a_bWithMusic)
        pEvening->m_pMusic = a_rShop.m_Sounds.AddLastingMusic(ComposeSerenade());
    return *pEvening;
}

void AddLanterns(Workshop& a_rShop)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    for (const std::size_t hero : {0, 1})
    {
        auto* pLantern = rLevel.New<CShowLantern>();
        pLantern->m_pBearer = rLevel.m_pGameManager->GetHeroGroup()->m_apHeroes[hero];
        rLevel.m_pGraphic->m_pRenderer->AddUpdateManager(*pLantern);
    }
}
