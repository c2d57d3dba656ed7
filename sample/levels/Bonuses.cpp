#include "sample/levels/Bonuses.h"

#include "authoring/Beacons.h"
#include "authoring/Copies.h"
#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/progress/CKQ4GamePickup.h"
#include "hero/CKGrpQ4Hero.h"
#include "levelobjects/CKBonusConfigTypeBase.h"
#include "levelobjects/CKBonusCpnt.h"
#include "levelobjects/CKGrpBonus.h"
#include "levelobjects/CKGrpQ4BonusPool.h"
#include "levelobjects/CKHkBasicBonus.h"
#include "levelobjects/CKSrvBonus.h"
#include "render/CClone.h"
#include "render/CSGRootNode.h"
#include "render/TextureIo.h"
#include "sample/props/BonusModels.h"
#include "sample/sound/Noises.h"

namespace
{
using Game = CKQ4GameManager;

struct Kind
{
    u8 m_ui8Kind;
    u32 m_ui32Count;
    u32 m_ui32OnBeacons;
    f32 m_fSight;
    f32 m_fLifetime; // of thrown ones; 0: for ever
};
constexpr Kind k_aKinds[] = {
    {Game::k_Coin, 64, 40, 35, 12},       {Game::k_TenCoins, 8, 5, 40, 15},     {Game::k_Triple, 3, 2, 40, 15},
    {Game::k_Tenfold, 3, 2, 40, 15},      {Game::k_HealthPoint, 16, 5, 40, 15}, {Game::k_Potion, 3, 2, 40, 0},
    {Game::k_HealthMaximum, 2, 2, 60, 0}, {Game::k_GaugeUpgrade, 2, 2, 60, 0},  {Game::k_SpecialItem, 2, 2, 60, 0},
};

bool IsUpgrade(u8 a_ui8Kind)
{
    return a_ui8Kind >= Game::k_HealthMaximum;
}

class Pools
{
public:
    explicit Pools(Workshop& a_rShop) : m_rShop(a_rShop) {}

    void Add();

private:
    CParticlesNodeFx* AddSparks(f32 a_fGap, i32 a_i32AtOnce, f32 a_fSpeed, f32 a_fSize);
    CKSoundList* AddSounds(audio::Wave a_Taken);
    void AddPool(const Kind& a_rKind, CKSoundList* a_pSounds);
    void AddPennies(CKGrpBonusPool& a_rPool, u32 a_ui32Count);
    void AddBonus(CKGrpBonusPool& a_rPool, CNode* a_pNode);

    Workshop& m_rShop;
    SampleLevel& m_rLevel = m_rShop.m_rLevel;
    CKGrpBonus& m_rGroup = *m_rLevel.NewGroup<CKGrpBonus>();
    CParticlesNodeFx* m_pTrail = AddSparks(0.09f, 1, 0.25f, 0.16f);
    CParticlesNodeFx* m_pVanishing = AddSparks(0.0f, 7, 1.6f, 0.22f);
};

// Born wherever a bonus is; together they are drawn in one go.
CParticlesNodeFx* Pools::AddSparks(f32 a_fGap, i32 a_i32AtOnce, f32 a_fSpeed, f32 a_fSize)
{
    constexpr f32 k_fBox = 0.35f;
    auto pEmitter = std::make_unique<gfx::Emitter>(96);
    pEmitter->m_Points.emplace();
    pEmitter->m_i32PerEmission = a_i32AtOnce;
    pEmitter->m_fEmissionGap = a_fGap;
    pEmitter->m_vBox = {k_fBox, k_fBox, k_fBox};
    pEmitter->m_vDirectionVariation = {1.0f, 0.6f, 1.0f};
    pEmitter->m_fSpeed = a_fSpeed;
    pEmitter->m_fSpeedVariation = 0.4f * a_fSpeed;
    pEmitter->m_fLife = 0.45f;
    pEmitter->m_fLifeVariation = 0.1f;
    pEmitter->m_StartColour = {1.0f, 0.86f, 0.45f, 1.0f};
    pEmitter->m_EndColour = {1.0f, 0.6f, 0.2f, 0.0f};
    pEmitter->m_Sizes.emplace();
    pEmitter->m_Sizes->m_vStart = {a_fSize, a_fSize};
    pEmitter->m_Sizes->m_vEnd = {0.02f, 0.02f};
    CParticlesNodeFx* pNode = AddParticlesNode(m_rLevel, *m_rLevel.m_pSceneRoot, {}, std::move(pEmitter),
                                               m_rLevel.AddTexture("blob", PaintBlob()), CDrawMode::Additive);
    pNode->m_ui8PerEmission = u8(a_i32AtOnce);
    pNode->SetFlags(CParticlesNodeFx::k_UpdateUnseen | CParticlesNodeFx::k_PointsForOnce, true);
    pNode->SetFlags(CParticlesNodeFx::k_PerPoint, a_i32AtOnce > 1);
    return pNode;
}

CKSoundList* Pools::AddSounds(audio::Wave a_Taken)
{
    return m_rShop.m_Sounds.AddList({std::move(a_Taken), MakeWhoosh(0.25f, 900.0f)}, 3.0f, 40.0f);
}

void Pools::AddBonus(CKGrpBonusPool& a_rPool, CNode* a_pNode)
{
    auto* pBonus = m_rLevel.New<CKHkBasicBonus>();
    pBonus->m_pNode = a_pNode;
    a_pNode->SetHidden(true);
    a_rPool.AddMember(pBonus);
}

// All that are in the picture are drawn in one go.
void Pools::AddPennies(CKGrpBonusPool& a_rPool, u32 a_ui32Count)
{
    CloneModel model{.m_ui32Value = gfx::InstanceSet::Instance::k_GivesWay};
    for (const auto& [eStuff, rPart] : MakeBonus(Game::k_Coin).m_Parts)
        AddCloneElement(m_rLevel, model, rPart.MakeMesh(GetTexture(eStuff)));
    for (u32 i = 0; i < a_ui32Count; ++i)
        AddBonus(a_rPool, AddClone<CClone>(m_rLevel, *m_rLevel.m_pSceneRoot, model, {}));
}

void Pools::AddPool(const Kind& a_rKind, CKSoundList* a_pSounds)
{
    auto& rPool = *m_rLevel.NewGroup<CKGrpQ4BonusPool>(&m_rGroup);
    rPool.m_ui32Kind = rPool.m_ui32BeaconKind = a_rKind.m_ui8Kind;
    rPool.m_ui32MaxPlaced = a_rKind.m_ui32OnBeacons;
    rPool.m_fMaxDistance = a_rKind.m_fSight;
    rPool.m_pData = m_rLevel.New<CKBonusCpnt>();
    rPool.m_pData->m_pSounds = a_pSounds;
    rPool.m_pData->m_fLifetime = a_rKind.m_fLifetime;
    rPool.m_pData->m_fHomingAcceleration = 60.0f; // or it would hang at the legs of whoever runs on
    rPool.m_pData->m_fSteering = 0.4f;
    if (a_rKind.m_ui8Kind == Game::k_Potion) // one stretches out an arm for it
    {
        constexpr f32 k_fReach = 1.8f;
        rPool.m_pData->m_fPickupDistanceSq = k_fReach * k_fReach;
    }
    if (a_rKind.m_ui8Kind == Game::k_TenCoins) // so heavy that it lies on the ground
    {
        constexpr f32 k_fHalfBag = 0.27f;
        rPool.m_pData->m_fHeightOffset = rPool.m_pData->m_fHoverHeight = k_fHalfBag;
        rPool.m_pData->m_fBobAmplitude = 0.0f;
    }
    rPool.m_pTrailFx = m_pTrail;
    rPool.m_pCollectFx = m_pVanishing;
    BeaconKind beacons = GetBonusBeacons(a_rKind.m_ui8Kind);
    beacons.m_pOwner = &rPool;
    AddBeacons(m_rLevel, 0, beacons, {});
    if (a_rKind.m_ui8Kind == Game::k_Coin)
        return AddPennies(rPool, a_rKind.m_ui32Count);
    for (u32 i = 0; i < a_rKind.m_ui32Count; ++i)
        AddBonus(rPool, m_rShop.m_Stage.AddMovable(MakeBonus(a_rKind.m_ui8Kind), *m_rLevel.m_pSceneRoot, {}));
}

void Pools::Add()
{
    m_rLevel.m_pGameManager->m_pBonusGroup = &m_rGroup;
    CKSoundList *pMoney = AddSounds(MakeCoins()), *pThings = AddSounds(MakeChime(1320.0f, 2)),
                *pUpgrades = AddSounds(MakeFlourish());
    for (const Kind& rKind : k_aKinds)
        AddPool(rKind, rKind.m_ui8Kind <= Game::k_TenCoins ? pMoney : IsUpgrade(rKind.m_ui8Kind) ? pUpgrades : pThings);
    auto* pHandedOver = m_rLevel.New<CKBonusConfigTypeCone>();
    pHandedOver->m_fAngle = 0.0f;
    pHandedOver->m_fNearRadius = pHandedOver->m_fFarRadius = 0.1f;
    m_rLevel.GetService<CKSrvBonus>()->m_apLayouts = {m_rLevel.New<CKBonusConfigTypeStar>(),
                                                      m_rLevel.New<CKBonusConfigTypeCone>(), pHandedOver};
}
} // namespace

void AddBonuses(Workshop& a_rShop)
{
    Pools(a_rShop).Add();
    a_rShop.m_Shots.GetCoins();
    if (auto* pHeroes = CastTo<CKGrpQ4Hero>(a_rShop.m_rLevel.m_pGameManager->m_pHeroGroup))
        pHeroes->m_apBonusConfigs.fill(AddBonusData(a_rShop.m_rLevel, {{Game::k_Coin, 2, 5, k_ThrownAround}}));
}

CKGrpBonusPool& GetBonusPool(const SampleLevel& a_rLevel, u8 a_ui8Kind)
{
    CKGrpBonusPool* pFound = nullptr;
    for (CKGrpBase* pChild : a_rLevel.m_pGameManager->m_pBonusGroup->GetChildGroups())
        if (auto* pPool = static_cast<CKGrpBonusPool*>(pChild); pPool->m_ui32Kind == a_ui8Kind)
            pFound = pPool;
    return *pFound;
}

void PutBonuses(Stage& a_rStage, u8 a_ui8Kind, std::span<const CKVector3> a_avPlaces)
{
    const auto& rFindSector = a_rStage.m_Setting.m_FindSector;
    for (const CKVector3& vPlace : a_avPlaces)
    {
        const BeaconPlace place = {vPlace};
        AddBeacons(a_rStage.m_rLevel, rFindSector ? u32(Stage::GetSectorNumber(rFindSector(vPlace))) : 0,
                   GetBonusBeacons(a_ui8Kind), {&place, 1});
    }
}

template <class Record>
static void AddRecord(World& a_rWorld, SampleLevel& a_rLevel, CKQ4GameLevel::Pickups& a_rapPickups,
                      const char* a_szName, const CKBeaconRef& a_rBeacon)
{
    auto* pRecord = a_rWorld.NewGameData<Record>(a_szName);
    pRecord->m_pOwner = a_rLevel.m_pEntry;
    pRecord->m_Beacon = a_rBeacon;
    a_rapPickups.push_back(pRecord);
    a_rLevel.m_Contents.m_apObjects.push_back(pRecord);
}

void PutUpgrade(World& a_rWorld, Stage& a_rStage, u8 a_ui8Kind, const char* a_szName, const CKVector3& a_vPlace)
{
    SampleLevel& rLevel = a_rStage.m_rLevel;
    const BeaconPlace place = {a_vPlace};
    const CKBeaconRef beacon = AddBeacons(rLevel, 0, GetBonusBeacons(a_ui8Kind), {&place, 1}).front();
    CKQ4GameLevel& rEntry = *rLevel.m_pEntry;
    if (a_ui8Kind == Game::k_HealthMaximum)
        AddRecord<CKQ4GameShield>(a_rWorld, rLevel, rEntry.m_HealthMaxPickups, a_szName, beacon);
    else if (a_ui8Kind == Game::k_GaugeUpgrade)
        AddRecord<CKQ4GameBirdlime>(a_rWorld, rLevel, rEntry.m_GaugeUpgradePickups, a_szName, beacon);
    else
        AddRecord<CKQ4GameTalc>(a_rWorld, rLevel, rEntry.m_SpecialItemPickups, a_szName, beacon);
}

CKBonusData* AddBonusData(SampleLevel& a_rLevel, std::vector<CKBonusData::Entry> a_aEntries, f32 a_fDelay)
{
    auto* pData = a_rLevel.New<CKBonusData>();
    pData->m_aEntries = std::move(a_aEntries);
    pData->m_fDelay = a_fDelay;
    return pData;
}
