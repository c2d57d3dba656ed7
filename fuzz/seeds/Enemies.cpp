// A fight that has begun: squads, their zone and pools, and enemies of several kinds with all that hangs on them.

#include "authoring/Enemies.h"
#include "authoring/Fights.h"
#include "authoring/GroundMap.h"
#include "authoring/HeroTeam.h"
#include "authoring/PathMap.h"
#include "enemies/CKEnemyResourceSet.h"
#include "enemies/CKGrpPoolSquad.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "fuzz/SeedLevel.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CSGHotSpot.h"

namespace
{
class EnemySeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddBrawl();

private:
    CKHkEnemyBase* AddFighter(CKHkQ4Enemy::Type a_eType);
    CKGrpPoolSquad* AddPool(CKGrpQ4Enemy& a_rEnemies, CKHkQ4Enemy::Type a_eType, u32 a_ui32Count);
};
const SeedScene s_aScenes[] = {{"fight", &EnemySeeds::AddBrawl}};

CKHkEnemyBase* EnemySeeds::AddFighter(CKHkQ4Enemy::Type a_eType)
{
    CKHkQ4Enemy& rEnemy = AddEnemy(m_rLevel, a_eType);
    auto& rFigure = *AddSkinnedNode<CAnimatedNode>();
    auto& rSet = *m_rLevel.New<CKEnemyResourceSet>();
    rSet.m_apModels = {&rFigure};
    rSet.m_apClips = {m_rLevel.New<CAnimationDictionary>()};
    rSet.m_apClips.front()->m_ui32Rows = 2;
    rSet.m_apClips.front()->m_aui32References = {0xFFFFFFFF, 0xFFFFFFFF};
    rSet.m_apNodes = {AddNode()};
    rSet.m_apHotSpots = {m_rLevel.New<CSGHotSpot>()};
    rSet.m_apHotSpots.front()->m_pOwner = &rFigure;
    rEnemy.m_apResourceSets = {&rSet};
    rEnemy.m_aModelCodes = {{CKEnemyAttachCode::k_Enemy}};
    rEnemy.m_aPartCodes = {{CKEnemyAttachCode::k_HotSpot, 0}};
    auto* pRibbons = AddNode<CTrailNodeFx>();
    pRibbons->SetFlags(CTrailNodeFx::k_FixedPoints, true);
    pRibbons->m_aTrails.resize(1);
    rEnemy.m_aTrails = {{pRibbons}};
    return &rEnemy;
}

CKGrpPoolSquad* EnemySeeds::AddPool(CKGrpQ4Enemy& a_rEnemies, CKHkQ4Enemy::Type a_eType, u32 a_ui32Count)
{
    std::vector<CKHkEnemyBase*> apFighters;
    while (apFighters.size() < a_ui32Count)
        apFighters.push_back(AddFighter(a_eType));
    return &AddEnemyPool(m_rLevel, a_rEnemies, apFighters, {&AddEnemyTuning(m_rLevel, a_eType, 0)});
}

void EnemySeeds::AddBrawl()
{
    GroundMap(2, 2, 4.0f, {-4, 0, 2}).Build(*m_rLevel.NewGround(m_rSector));
    PathMap(m_rLevel).AddArea({-4, 0, 2}, {4, 3, 10});
    HeroTeam team(m_rLevel);
    m_rLevel.m_pGameManager->m_pHeroGroup = &team.m_rGroup;
    team.AddHero(*AddNode());

    auto& rEnemies = *m_rLevel.NewGroup<CKGrpQ4Enemy>();
    m_rLevel.m_pGameManager->m_pEnemyGroup = &rEnemies;
    AddEnemyHits(rEnemies);
    const Place middle = {{0, 0, 6}};
    AddFight(
        m_rLevel, rEnemies, team.m_rGroup,
        {.m_Place = middle,
         .m_fRadius = 4.0f,
         .m_aWho = {{.m_pPool = AddPool(rEnemies, CKHkQ4Enemy::k_Rake, 2),
                     .m_i16Count = -1,
                     .m_ui8AtOnce = 2,
                     .m_fEntersAfter = 0.0f},
                    {.m_pPool = AddPool(rEnemies, CKHkQ4Enemy::k_Barrel, 1), .m_i16Count = 2, .m_ui8AtOnce = 1},
                    {.m_pPool = AddPool(rEnemies, CKHkQ4Enemy::k_Thrower, 1), .m_aPosts = {middle.At(2.0f, 2.0f)}}},
         .m_aEntrances = {middle.Around(90.0f, 2.0f)},
         .m_eView = CKFightSpawnPoint::k_Always,
         .m_eKind = CKQ4FightZoneCpnt::k_MusicZone});
}
} // namespace
