// A fight that has begun: a squad, its zone and pool, and an enemy with all that hangs on him.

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
    CKHkQ4Enemy& AddRake();
};
const SeedScene s_aScenes[] = {{"fight", &EnemySeeds::AddBrawl}};

CKHkQ4Enemy& EnemySeeds::AddRake()
{
    CKHkQ4Enemy& rEnemy = AddEnemy(m_rLevel, CKHkQ4Enemy::k_Rake);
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
    return rEnemy;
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
    CKHkEnemyBase* const apEnemies[] = {&AddRake()};
    CKQ4EnemyCpnt& rTuning = AddEnemyTuning(m_rLevel, CKHkQ4Enemy::k_Rake, 0);
    CKGrpPoolSquad& rPool = AddEnemyPool(m_rLevel, rEnemies, apEnemies, {&rTuning});
    const Place middle = {{0, 0, 6}};
    AddFight(m_rLevel, rEnemies, team.m_rGroup,
             {.m_Place = middle,
              .m_fRadius = 4.0f,
              .m_aWho = {{.m_pPool = &rPool, .m_i16Count = -1, .m_ui8AtOnce = 1, .m_fEntersAfter = 0.0f}},
              .m_aEntrances = {middle.Around(90.0f, 2.0f)},
              .m_eView = CKFightSpawnPoint::k_Always,
              .m_eKind = CKQ4FightZoneCpnt::k_MusicZone});
}
} // namespace
