// A cart that goes round the village and takes the view with it: up the road, through a crooked alley, past a camera
// on the green and over a bump.

#include "core/CKLevel.h"
#include "core/CKSector.h"
#include "render/CSGRootNode.h"
#include "sample/Cameras.h"
#include "sample/Curves.h"
#include "sample/GroundMap.h"
#include "sample/World.h"
#include "showcase/CKHkShowCurveRider.h"
#include "showcase/CKHkShowQuakeSpot.h"
#include "world/CKMeshKluster.h"

// 16 by 24 metres from the corner on. The alley is 3 wide: it leads in at (11.5, 24), goes along z = 11.5 and comes
// out at (4.5, 0).
static void AddAlley(SampleLevel& a_rLevel, const CKVector3& a_vCorner)
{
    constexpr f32 k_fWallHeight = 4.0f;
    constexpr GroundMap::Area k_aWalls[] = {{13, 9, 1, 12}, {9, 14, 1, 7}, {2, 13, 8, 1},
                                            {7, 9, 6, 1},   {6, 4, 1, 6},  {2, 4, 1, 9}};
    GroundMap map(16, 24, 1.0f, a_vCorner, GroundMap::Cell::Open);
    for (const GroundMap::Area& rWall : k_aWalls)
    {
        map.SetKind(rWall, GroundMap::Cell::Solid);
        const CKVector3 vLow = a_vCorner + CKVector3{f32(rWall.m_ui32Column), 0.0f, f32(rWall.m_ui32Row)};
        const CKVector3 vSize = {f32(rWall.m_ui32Columns), k_fWallHeight, f32(rWall.m_ui32Rows)};
        a_rLevel.m_Scenery.AddWall(*a_rLevel.m_pSceneRoot, vLow, vLow + vSize);
    }
    auto* pGround = a_rLevel.New<CCollisionMeshBase>();
    map.Build(*pGround, k_fWallHeight);
    a_rLevel.m_pLevel->GetSector(0)->m_pMeshKlusters->m_apMeshes.push_back(pGround);
}

static void AddCart(SampleLevel& a_rLevel, std::span<const CKVector3> a_avCorners)
{
    auto* pWay = a_rLevel.New<CKSpline4>();
    MakeRoundTrip(*pWay, a_avCorners, 2.5f);
    auto* pCart = a_rLevel.AddActor<CKHkShowCurveRider>();
    pCart->m_pNode = a_rLevel.m_Scenery.AddCart(*a_rLevel.m_pSceneRoot, a_avCorners.front());
    pCart->m_pCurve = pWay;
    pCart->m_fSpeed = 4.0f;
    pCart->m_bLeadsView = true;
}

static void AddBump(SampleLevel& a_rLevel, const CKVector3& a_vPlace)
{
    const CKVector3 vHalf = {1.6f, 0.08f, 0.2f};
    a_rLevel.m_Scenery.AddWall(*a_rLevel.m_pSceneRoot, a_vPlace - vHalf, a_vPlace + vHalf);
    auto* pSpot = a_rLevel.AddActor<CKHkShowQuakeSpot>();
    pSpot->m_Place = {a_vPlace, 0.6f};
    pSpot->m_pLauncher = MakeJolt(a_rLevel, 0.9f, 1.0f);
}

static void AddCartTour(World& a_rWorld)
{
    SampleLevel& rLevel = a_rWorld.GetLevel(1);
    constexpr CKVector3 k_avCorners[] = {{0, 0, 2},         {0, 0, 30},     {32.5f, 0, 30}, {32.5f, 0, 13.5f},
                                         {25.5f, 0, 13.5f}, {25.5f, 0, -1}, {0, 0, -1}};
    AddCart(rLevel, k_avCorners);
    AddAlley(rLevel, {21, 0, 2});
    AddFixedCamera(rLevel, {17, 4, 6}, {7, -1, -4}, {22, 4, 2}, 1.8f);
    AddBump(rLevel, {0, 0, 25});
}
static const Topic s_Topic(Topic::Life, AddCartTour);
