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
#include "levelobjects/CKHkBonusDistributor.h"
#include "levelobjects/CKHkQ4PotionSpawner.h"
#include "levelobjects/CKHkWeatherCenter.h"
#include "levelobjects/CKSrvBonus.h"
#include "levelobjects/collectibles/CKBurriedBonusCpnt.h"
#include "levelobjects/collectibles/CKGrpQ4BurriedBonus.h"
#include "levelobjects/collectibles/CKHkQ4BurriedBonus.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "render/CKBoundingSphere.h"
#include "render/CKDynamicBoundingSphere.h"
#include "showcase/CKHkShowSower.h"

namespace
{
class BonusSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddPennies();
    void AddStorm();
    void AddSacks();

private:
    void AddPool(u8 a_ui8Kind);
};
const SeedScene s_aScenes[] = {
    {"pool", &BonusSeeds::AddPennies}, {"storm", &BonusSeeds::AddStorm}, {"sacks", &BonusSeeds::AddSacks}};

void BonusSeeds::AddPool(u8 a_ui8Kind)
{
    auto& rGroup = *m_rLevel.NewGroup<CKGrpBonus>();
    m_rLevel.m_pGameManager->m_pBonusGroup = &rGroup;
    auto& rPool = *m_rLevel.NewGroup<CKGrpQ4BonusPool>(&rGroup);
    rPool.m_ui32Kind = rPool.m_ui32BeaconKind = a_ui8Kind;
    rPool.m_ui32MaxPlaced = 1;
    rPool.m_pData = m_rLevel.New<CKBonusCpnt>();
    for (u32 i = 0; i < 2; ++i)
    {
        auto* pBonus = m_rLevel.New<CKHkBasicBonus>();
        AddGeometry(*(pBonus->m_pNode = AddNode()));
        rPool.AddMember(pBonus);
    }
    BeaconKind kind = GetBonusBeacons(a_ui8Kind);
    kind.m_pOwner = &rPool;
    AddBeacons(m_rLevel, 0, kind, {{BeaconPlace{k_vInView}}});
}

void BonusSeeds::AddPennies()
{
    AddHero(*AddNode());
    AddPool(CKQ4GameManager::k_Coin);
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
    auto* pBottle = m_rLevel.AddMeca<CKHkQ4PotionSpawner>();
    pBottle->m_ui32Flags |=
        CKHkQ4PotionSpawner::k_SpawnsAtOnce | CKHkQ4PotionSpawner::k_Armed | CKHkQ4PotionSpawner::k_Respawns;
    pBottle->m_vPosition = k_vInView;
    pBottle->m_fRespawnDelay = 0.05f;
    AddPool(CKQ4GameManager::k_Potion);
}

void BonusSeeds::AddSacks()
{
    AddHero(*AddNode());
    auto& rGroup = *m_rLevel.NewGroup<CKGrpQ4BurriedBonus>(m_rLevel.m_pMecas);
    rGroup.m_MemberPool.m_pReference = &rGroup;
    rGroup.m_apKinds = {m_rLevel.New<CKBurriedBonusCpnt>()};
    rGroup.m_apKinds.front()->m_bBuried = false;
    rGroup.m_avPopCurve = {{0, 0}, {1, 1}};
    AddGeometry(*(rGroup.m_pTrapNode = AddNode()));
    rGroup.m_pTrapFx = AddNode();
    auto* pSack = m_rLevel.New<CKHkQ4BurriedBonus>();
    pSack->m_pGroup = &rGroup;
    pSack->m_pNode = AddNode();
    AddGeometry(*(pSack->m_pVisual = AddNode()));
    pSack->m_pHitVolume = AddNode<CKBoundingSphere>();
    pSack->m_ui32Flags |= CKSectorObjectBase::k_Dead;
    rGroup.AddMember(pSack);
    rGroup.m_MemberPool.m_apItems = {pSack};
    const BeaconKind kind = {.m_ui8Code = CKGrpQ4BurriedBonus::k_ui8BeaconKind, .m_ui8Bits = 29, .m_pOwner = &rGroup};
    AddBeacons(m_rLevel, 0, kind, {{BeaconPlace{k_vInView}}});

    auto* pRack = m_rLevel.AddMeca<CKHkBonusDistributor>();
    pRack->m_pNode = AddNode();
    AddGeometry(*pRack->m_apItems.emplace_back(AddNode(pRack->m_pNode)));
    pRack->m_pHitVolume = AddNode<CKBoundingSphere>(pRack->m_pNode);
    pRack->m_pBonusData = m_rLevel.New<CKBonusData>();
}
} // namespace
