#include "sample/levels/ElderFizz.h"

#include "engine/CKLocTextAccessor.h"
#include "hero/CKGrpQ4Hero.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "render/CSGRootNode.h"
#include "sample/props/Furniture.h"
#include "sample/props/Whirlwind.h"
#include "showcase/CKHkShowPotion.h"

static Model MakeBottle()
{
    constexpr Finish k_Glass = {Stuff::Plain, Rgb(0xB0E0D8)}, k_Potion = {Stuff::Plain, Rgb(0xF86848)},
                     k_Cork = {Stuff::Plain, Rgb(0xA87848)};
    Model bottle;
    bottle.AddTurned(k_Potion, {}, {{0.12f, 0}, {0.2f, 0.05f}, {0.22f, 0.17f}, {0.17f, 0.3f}}, 14);
    bottle.AddTurned(k_Glass, {}, {{0.17f, 0.3f}, {0.07f, 0.39f}, {0.06f, 0.52f}, {0.08f, 0.53f}, {0.08f, 0.57f}}, 14);
    bottle.AddTurned(k_Cork, {}, {{0.055f, 0.56f}, {0.06f, 0.64f}, {0, 0.65f}}, 8);
    return bottle;
}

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
    rLevel.m_pGameManager->m_pPotionGroup = rLevel.NewGroup<CKGrpQ4LevelPotion>();
    const Place plate = a_rShop.m_Stage.Put(MakePlate(Rgb(0xF86848)), a_rPlace);
    auto* pPotion = rLevel.AddActor<CKHkShowPotion>();
    pPotion->m_Plate = {plate.m_vPoint, k_fPlateRadius};
    pPotion->m_fInterval = pPotion->m_fSeconds;
    pPotion->m_pBottle =
        a_rShop.m_Stage.AddMovable(MakeBottle(), *rLevel.m_pSceneRoot, {plate.ToWorld({0, 0.06f, 0}), 0});
    return pPotion;
}
