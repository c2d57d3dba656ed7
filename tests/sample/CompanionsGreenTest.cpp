// The wooden goose of the proving grounds: it turns to who calls it, and its gauge counts.

#include "engine/CKLoadingManager.h"
#include "events/CKIntegerCounter.h"
#include "fx/signs/CKCounterFx.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "levelobjects/CKHkCounterWithDisplay.h"
#include "levelobjects/CKHkDynamicObject.h"
#include "render/CNode.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/grounds/Grounds.h"
#include "tests/sample/LonePlace.h"
#include "tests/support/EngineBox.h"
#include "tests/support/WrittenWorld.h"

#include <gtest/gtest.h>

TEST(CompanionsGreen, TheGooseTurnsToWhoCallsItAndCounts)
{
    const TempFolder data("CompanionsGreenTest");
    EngineBox engine{CKFullClassId(0)};
    WriteLonePlace(data.m_Path, MakeGreen(0.0f),
                   [](Workshop& a_rShop)
                   {
                       a_rShop.AddHeroes({{0, 0, 15.0f}, 180.0f});
                       AddBonuses(a_rShop);
                       AddCompanionsGreen(a_rShop, a_rShop.m_Stage.m_Land.Drop(Place()));
                       a_rShop.Finish();
                   });
    StartWrittenWorld(data.m_Path);
    engine.Play(0.5f);
    const auto getFirst = [](CKFullClassId a_Class)
    { return Pages().m_pLoadingManager->GetObjectsOfFile(a_Class, CKLevelFile::Level).front(); };
    const auto& rGoose = static_cast<CKHkDynamicObject&>(*getFirst(CKHkDynamicObject::k_FullClassId));
    const auto& rGauge = static_cast<CKHkCounterWithDisplay&>(*getFirst(CKHkCounterWithDisplay::k_FullClassId));
    const auto& rNode = static_cast<CKCounterNodeFx&>(*getFirst(CKCounterNodeFx::k_FullClassId));
    const auto isSeen = [&] { return !rNode.m_pGaugeNode->IsHidden(); };
    auto& rHero = static_cast<CKHkQ4Hero&>(
        static_cast<const CKGrpHeroBase&>(*Pages().m_pGameManager->m_pHeroGroup).GetHero(0)->Self());
    const CKVector3 vTable = rGoose.m_pNode->GetPosition();
    EXPECT_FALSE(isSeen());
    i32 i32Calls = 0;
    for (const f32 turn : {90.0f, 270.0f, 180.0f})
    {
        const CKVector3 vWay = GetBearing(turn);
        rHero.PlaceAt(vTable + vWay * 2.6f, {0, 0, -1});
        engine.Play(2.0f);
        EXPECT_GT(DotVector3(rGoose.m_pNode->m_Frame.m_Modelling.at, vWay), 0.99f) << turn;
        EXPECT_TRUE(isSeen());
        EXPECT_EQ(static_cast<const CKIntegerCounter&>(*rGauge.m_pCounter).GetValue(), ++i32Calls);
        EXPECT_FLOAT_EQ(rGauge.m_pDisplay->GetFill(), 0.2f * f32(i32Calls));
    }
    rHero.PlaceAt(vTable + CKVector3{0, 0, 9.0f}, {0, 0, -1});
    engine.Play(1.0f);
    EXPECT_FALSE(isSeen()) << "nobody is near";
}
