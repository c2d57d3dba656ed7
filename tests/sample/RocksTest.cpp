#include "render/CSGRootNode.h"
#include "sample/levels/Workshop.h"
#include "sample/props/Layout.h"
#include "sample/props/Plants.h"
#include "showcase/CShowObstacles.h"
#include "tests/sample/LonePlace.h"
#include "tests/support/TempFolder.h"

// On level ground one would run into it. On a slope, the view would show a corner of it in the meadow.
TEST(Rocks, LeaveAFootWhereTheyStandLevel)
{
    for (const f32 slope : {0.0f, 1.0f})
    {
        const TempFolder folder("RocksTest");
        const auto getLand = [=](const CKVector3& a_v) { return Land::Knot{5.0f + slope * a_v.x, 1000.0f, 100.0f}; };
        WriteLonePlace(folder.m_Path, {Land(getLand)},
                       [&](Workshop& a_rShop)
                       {
                           Dice dice(1);
                           a_rShop.m_Stage.Put(GiveWay(MakeBoulder(dice)), Place{{8, 0, 8}});
                           a_rShop.Finish();
                           u32 feet = 0, rocks = 0;
                           const auto count = [&](auto& a_rSelf, CSGLeaf& a_rNode) -> void
                           {
                               if (const auto* pNode = CastTo<CNode>(&a_rNode))
                                   for (CGeometry* p = pNode->m_pFirstGeometry; p; p = p->m_pNextGeometry)
                                       if (const auto* pRocks = CastTo<CShowObstacles>(p))
                                           for (const CShowObstacles::Obstacle& r : pRocks->m_aObstacles)
                                               ++rocks, feet += r.m_bLeavesFoot;
                               if (const auto* pBranch = CastTo<CSGBranch>(&a_rNode))
                                   for (CSGLeaf* p = pBranch->m_pFirstChild; p; p = p->m_pNextSibling)
                                       a_rSelf(a_rSelf, *p);
                           };
                           count(count, *a_rShop.m_rLevel.m_pSceneRoot);
                           EXPECT_EQ(rocks, 1u);
                           EXPECT_EQ(feet, slope == 0.0f ? 1u : 0u);
                       });
    }
}
