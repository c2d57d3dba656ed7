#include "sample/levels/ElderFizz.h"

#include "engine/CKLocTextAccessor.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKQ4HeroTwisterCpnt.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "render/CSGRootNode.h"
#include "sample/props/BonusModels.h"
#include "sample/props/Furniture.h"
#include "sample/props/Whirlwind.h"
#include "showcase/CKHkShowPotion.h"

CKHkShowPotion* AddElderFizz(Workshop& a_rShop, const Place& a_rPlace)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    auto* pHeroes = CastTo<CKGrpQ4Hero>(rLevel.m_pGameManager->m_pHeroGroup);
    if (!pHeroes) // nobody is there to drink it
        return nullptr;
    auto* pPrompts = rLevel.New<CKLocTextAccessor>();
    for (const Words& raWords :
         std::initializer_list<Words>{{u"The whirlwind!", u"Le tourbillon !"}, // by SpinPrompt
                                      {u"It dies down", u"Il retombe"},
                                      {u"Steer, and tap to grow", u"Dirige, et tape pour grandir"},
                                      {u"Your friend begins it", u"\u00C0 ton ami de le lancer"},
                                      {u"Your friend steers", u"Ton ami dirige"}})
        pPrompts->m_apTexts.push_back(a_rShop.m_rWorld.AddText(raWords));
    pHeroes->m_pPromptTexts = pPrompts;
    pHeroes->m_fIconSpacing = 0.045f;
    pHeroes->m_fIconX = 0.19f; // below the first player's prompt, where they hide nobody: only he begins it
    pHeroes->m_fIconY = 0.11f;
    pHeroes->m_pTwisterState = AddWhirlwind(rLevel, a_rShop.m_Sounds, a_rShop.m_Effects);
    AddStorm(a_rShop).m_bGrantsTwister = true;
    pHeroes->m_pTwisterState->m_ui8WeatherPreset = k_ui8StormWeather;
    const Place plate = a_rShop.m_Stage.Put(MakePlate(Rgb(0xF86848)), a_rPlace);
    auto* pPotion = rLevel.AddActor<CKHkShowPotion>();
    pPotion->m_Plate = {plate.m_vPoint, k_fPlateRadius};
    pPotion->m_fInterval = 1.0f;
    pPotion->m_pBottle = a_rShop.m_Stage.AddMovable(MakeBonus(CKQ4GameManager::k_Potion), *rLevel.m_pSceneRoot,
                                                    {plate.ToWorld({0, 0.4f, 0}), 0});
    return pPotion;
}
