// What lies about, what is thrown, the weather and the potion that changes it.

#include "authoring/Beacons.h"
#include "fuzz/SeedLevel.h"
#include "fx/nodes/CCloudsNodeFx.h"
#include "levelobjects/CKBonusConfigTypeBase.h"
#include "levelobjects/CKBonusCpnt.h"
#include "levelobjects/CKBonusData.h"
#include "levelobjects/CKGrpBonus.h"
#include "levelobjects/CKGrpLevelManager.h"
#include "levelobjects/CKGrpQ4BonusPool.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "levelobjects/CKHkBasicBonus.h"
#include "levelobjects/CKHkWeatherCenter.h"
#include "levelobjects/CKSrvBonus.h"
#include "render/CKDynamicBoundingSphere.h"
#include "showcase/CKHkShowPotion.h"
#include "showcase/CKHkShowSower.h"

namespace
{
class BonusSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddPool();
    void AddStorm();
};
const SeedScene s_aScenes[] = {{"pool", &BonusSeeds::AddPool}, {"storm", &BonusSeeds::AddStorm}};

void BonusSeeds::AddPool()
{
    AddHero(*AddNode());
    auto& rGroup = *m_rLevel.NewGroup<CKGrpBonus>();
    m_rLevel.m_pGameManager->m_pBonusGroup = &rGroup;
    auto& rPool = *m_rLevel.NewGroup<CKGrpQ4BonusPool>(&rGroup);
    rPool.m_ui32Kind = rPool.m_ui32BeaconKind = CKQ4GameManager::k_Coin;
    rPool.m_ui32MaxPlaced = 1;
    rPool.m_pData = m_rLevel.New<CKBonusCpnt>();
    for (u32 i = 0; i < 2; ++i)
    {
        auto* pBonus = m_rLevel.New<CKHkBasicBonus>();
        AddGeometry(*(pBonus->m_pNode = AddNode()));
        rPool.AddMember(pBonus);
    }
    BeaconKind kind = GetBonusBeacons(CKQ4GameManager::k_Coin);
    kind.m_pOwner = &rPool;
    AddBeacons(m_rLevel, 0, kind, {{BeaconPlace{k_vInView}}});

    m_rLevel.GetService<CKSrvBonus>()->m_apLayouts = {m_rLevel.New<CKBonusConfigTypeStar>(),
                                                      m_rLevel.New<CKBonusConfigTypeCone>()};
    auto* pSower = m_rLevel.AddActor<CKHkShowSower>();
    pSower->m_Plate = {k_vInView, 20.0f};
    pSower->m_fInterval = 0.05f;
    pSower->m_pBonuses = m_rLevel.New<CKBonusData>();
    pSower->m_pBonuses->m_aEntries = {{CKQ4GameManager::k_Coin, 1, 1, 0}, {CKQ4GameManager::k_Coin, 1, 1, 1}};
}

void BonusSeeds::AddStorm()
{
    AddHero(*AddNode());
    auto& rManager = *m_rLevel.NewGroup<CKGrpLevelManager>();
    m_rLevel.m_pGameManager->m_pLevelGroup = &rManager;
    auto& rWeather = *m_rLevel.New<CKHkWeatherCenter>();
    rManager.AddMember(&rWeather);
    rWeather.m_pSkyNode = rWeather.m_pLayerNode = AddNode();
    AddGeometry(*rWeather.m_pSkyNode);
    rWeather.m_pClouds = AddNode<CCloudsNodeFx>();
    rWeather.m_apPresets = {m_rLevel.New<CKWeatherPreset>(), m_rLevel.New<CKWeatherPreset>()};
    auto& rPotion = *m_rLevel.NewGroup<CKGrpQ4LevelPotion>(&rManager);
    m_rLevel.m_pGameManager->m_pPotionGroup = &rPotion;
    rPotion.m_ui8WeatherPreset = 1;
    rPotion.m_pSphere = AddNode<CKDynamicBoundingSphere>();
    auto* pBottle = m_rLevel.AddActor<CKHkShowPotion>();
    pBottle->m_Plate = {k_vInView, 20.0f};
    pBottle->m_fInterval = 0.05f;
}
} // namespace
