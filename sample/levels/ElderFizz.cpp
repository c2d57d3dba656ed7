#include "sample/levels/ElderFizz.h"

#include "authoring/Scripts.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKQ4HeroTwisterCpnt.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "levelobjects/CKHkQ4PotionSpawner.h"
#include "sample/props/Furniture.h"
#include "sample/props/Whirlwind.h"
#include "sample/sound/Noises.h"
#include "showcase/CKHkShowWhirlHelp.h"

CKHkQ4PotionSpawner* AddElderFizz(Workshop& a_rShop, const Place& a_rPlace)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    auto* pHeroes = CastTo<CKGrpQ4Hero>(rLevel.m_pGameManager->m_pHeroGroup);
    if (!pHeroes) // nobody is there to drink it
        return nullptr;
    pHeroes->m_pPromptTexts =
        a_rShop.m_rWorld.AddTexts(rLevel, {{u"Joss begins the whirlwind", u"Joss lance le tourbillon"}, // by SpinPrompt
                                           {u"Huge! Keep tapping", u"Énorme ! Continue à taper"}});
    rLevel.AddActor<CKHkShowWhirlHelp>()->m_apAdvice = {
        a_rShop.m_rWorld.AddText({u"Steer, and tap to grow", u"Dirige, et tape pour grandir"}),
        a_rShop.m_rWorld.AddText({u"#$5# Tap: it grows", u"#$5# Tape : il grandit"})};
    pHeroes->m_fIconSpacing = 0.045f;
    pHeroes->m_fIconX = 0.19f; // below the first player's prompt, where they hide nobody: only he begins it
    pHeroes->m_fIconY = 0.11f;
    pHeroes->m_pTwisterState = AddWhirlwind(rLevel, a_rShop.m_Sounds, a_rShop.m_Effects);
    AddStorm(a_rShop).m_bGrantsTwister = true;
    pHeroes->m_pTwisterState->m_ui8WeatherPreset = k_ui8StormWeather;
    const Place plate = a_rShop.m_Stage.Put(MakePlate(Rgb(0xF86848)), a_rPlace);
    using Spawner = CKHkQ4PotionSpawner;
    auto* pSpawner = rLevel.AddMeca<Spawner>();
    pSpawner->m_pNode = rLevel.m_Scenery.AddNode(a_rShop.m_Stage.GetRoot(plate.ToWorld({0, 1.5f, 0})), plate.m_vPoint);
    pSpawner->m_ui32Flags |= Spawner::k_SpawnsAtOnce | Spawner::k_Armed;
    pSpawner->m_vPosition = plate.m_vPoint;
    pSpawner->m_pSounds = a_rShop.m_Sounds.AddList({MakePlop(0.5f, 8), MakeSplashing()}, 1.5f, 9.0f);

    // The next one comes once nobody stands there: he would drink it unasked.
    constexpr f32 k_fRoom = 4.0f;
    Scripts scripts(rLevel);
    scripts.AddTrigger(scripts.AddDomain())
        .If(scripts.AddZone(CKSphere{plate.m_vPoint, k_fRoom}), CKDetectorEvent::k_ui32IsOccupied, false)
        .Send(*pSpawner, k_MsgSwitchOff); // its word for another bottle
    return pSpawner;
}
