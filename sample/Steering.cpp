// A figure for the player to steer about the village green.

#include "sample/Steering.h"

#include "core/CKLevel.h"
#include "core/CKSector.h"
#include "render/CSGRootNode.h"
#include "sample/Figure.h"
#include "sample/GroundMap.h"
#include "world/CKMeshKluster.h"

// Up to the pond and the first house, with the low wall in it.
static void AddGreen(SampleLevel& a_rLevel)
{
    GroundMap map(56, 28, 0.5f, {-14, 0, -6}, GroundMap::Cell::Open);
    map.SetBlock({34, 26, 14, 1}, 1.0f);
    auto* pGround = a_rLevel.New<CCollisionMeshBase>();
    map.Build(*pGround);
    a_rLevel.m_pLevel->GetSector(0)->m_pMeshKlusters->m_apMeshes.push_back(pGround);
}

static void AddPlayer(World& a_rWorld)
{
    SampleLevel& rLevel = a_rWorld.GetLevel(1);
    AddGreen(rLevel);
    AddSteered(rLevel, FigureMaker(rLevel).Add(*rLevel.m_pSceneRoot, {1.5f, 0, 5}, FigureMaker::GetLook(0)))
        ->m_bDrawsView = true;
}
static const Topic s_Topic(Topic::Life, AddPlayer);
