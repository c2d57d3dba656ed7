// What scripts switch on: gauges of counters, and showers of rocks.

#include "core/CKMessage.h"
#include "engine/CKMessages.h"
#include "events/CKTimeCounter.h"
#include "levelobjects/CKHkCounterWithDisplay.h"
#include "levelobjects/CKHkScrapShower.h"
#include "levelobjects/CKScrapShowerCpnt.h"
#include "tests/mechanisms/MecaMeadow.h"

TEST(CounterWithDisplay, ATimeRunsOnWhileItsSectorIsAway)
{
    MecaMeadow box;
    box.Add<CKHkCounterWithDisplay>({}).m_pCounter = &Scripts(box.m_Draft).AddTimer(100.0f);
    box.Open();
    auto& rTime = box.Get<CKTimeCounter>();
    SendMessage(box.Get<CKHkCounterWithDisplay>(), k_MsgSwitchOn);
    box.Wait(1.0f);
    EXPECT_NEAR(rTime.GetValue(), 1.0f, 0.05f);
    box.Leave();
    EXPECT_TRUE(rTime.IsRunning());
    box.Return();
    SendMessage(rTime, CKCounterBase::k_MsgStop);
    box.Leave();
    box.Return();
    EXPECT_FALSE(rTime.IsRunning()) << "a script has stopped it";
    SendMessage(box.Get<CKHkCounterWithDisplay>(), k_MsgSwitchOn);
    box.Loop().OnLevelRestart();
    EXPECT_FALSE(rTime.IsRunning());
}

TEST(ScrapShower, FallsOnWhoeverIsThere)
{
    constexpr CKVector3 k_vThere = {8, 0, 8};
    MecaMeadow box;
    auto& rDraft = box.Add<CKHkScrapShower>({});
    rDraft.m_pComponent = box.m_Draft.New<CKScrapShowerCpnt>();
    CKBox zone;
    SetBoxFromCentre(zone, k_vThere, {3, 3, 3});
    rDraft.m_pZone = &Scripts(box.m_Draft).AddZone(zone, 1);
    rDraft.m_aDelays = {{-2.0f, -1.0f}}; // as if it were 0
    rDraft.m_fSpread = 1.0f;
    box.Open();
    CKQ4GameManager::Get()->SetPlayerCount(2);
    box.Wait(0.3f);
    auto& rShower = box.Get<CKHkScrapShower>();
    SendMessage(rShower, k_MsgSwitchOn);
    for (const u32 hero : {1u, 0u})
    {
        box.GetHero(1 - hero).PlaceAt({8, 0, 0}, {0, 0, 1}); // farther away, he would be brought back
        box.GetHero(hero).PlaceAt(k_vThere, {0, 0, 1});
        rShower.m_pNode->SetPosition({});
        box.Wait(0.3f);
        EXPECT_LT(DistanceXZ(rShower.m_pNode->GetPosition(), k_vThere), 2.5f) << hero;
    }

    constexpr CKVector3 k_vBeside = {2, 0, 0};
    for (const u32 hero : {0u, 1u})
        box.GetHero(hero).PlaceAt(k_vThere + k_vBeside * (hero == 0 ? 1.0f : -1.0f), {0, 0, 1});
    rShower.m_fWarnTime = 0.05f; // one after the other
    std::array<u32, 2> aDrops = {};
    for (u32 i = 0; i < 16; ++i)
    {
        box.Wait(0.2f);
        ++aDrops[rShower.m_pNode->GetPosition().x < k_vThere.x];
    }
    EXPECT_GT(std::min(aDrops[0], aDrops[1]), 0u) << "each of two is in danger";
}
