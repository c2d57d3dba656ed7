// Each plate of the range throws something.

#include "engine/CKLoadingManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"
#include "sample/levels/grounds/Grounds.h"
#include "showcase/CKHkShowDuck.h"
#include "showcase/CKHkShowLauncher.h"
#include "tests/sample/LonePlace.h"
#include "tests/support/EngineBox.h"
#include "tests/support/WrittenWorld.h"

#include <gtest/gtest.h>

TEST(Range, EachPlateThrowsItsKind)
{
    const TempFolder data("RangeTest");
    EngineBox engine{CKFullClassId(0)};
    WriteLonePlace(data.m_Path, MakeGreen(0.0f),
                   [](Workshop& a_rShop)
                   {
                       a_rShop.AddHeroes({{0, 0, 14.0f}, 180.0f});
                       AddRange(a_rShop, a_rShop.m_Stage.m_Land.Drop(Place()));
                       a_rShop.Finish();
                   });
    StartWrittenWorld(data.m_Path);
    engine.Play(0.5f);
    const auto& rHeroes = static_cast<const CKGrpHeroBase&>(*Pages().m_pGameManager->m_pHeroGroup);
    for (const u32 slot : {1u, 2u})
        static_cast<CKHkQ4Hero&>(rHeroes.GetHero(slot)->Self()).SetFollowerHold(true);
    CKLoadingManager& rLoading = *Pages().m_pLoadingManager;
    const auto& rDuck = static_cast<const CKHkShowDuck&>(
        *rLoading.GetObjectsOfFile(CKHkShowDuck::k_FullClassId, CKLevelFile::Level).front());
    const CKVector3 vDuck = rDuck.m_pNode->GetPosition();
    const auto& rapLaunchers = rLoading.GetObjectsOfFile(CKHkShowLauncher::k_FullClassId, CKLevelFile::Level);
    EXPECT_EQ(rapLaunchers.size(), 8u);
    for (std::size_t i = 0; i < rapLaunchers.size(); ++i)
    {
        const auto& rLauncher = static_cast<const CKHkShowLauncher&>(*rapLaunchers[i]);
        static_cast<CKHkQ4Hero&>(rHeroes.GetHero(0)->Self()).PlaceAt(rLauncher.m_Plate.centre, {0, 0, -1});
        std::size_t most = 0;
        for (u32 frame = 0; frame < 60; ++frame)
        {
            engine.StepFrame();
            most = std::max<std::size_t>(most, rLauncher.m_pType->GetLiveCount());
        }
        EXPECT_GE(most, rLauncher.m_ui32Count) << i;
    }
    EXPECT_GT(DistanceVector3(rDuck.m_pNode->GetPosition(), vDuck), 0.5f);
}
