// The lamps of the castle hill, as a player gets to them.

#include "core/CKMessage.h"
#include "engine/CKGameSpawnPoint.h"
#include "levelobjects/CKHkSavePoint.h"
#include "render/CSGHotSpot.h"
#include "sample/levels/hill/HillLand.h"
#include "tests/sample/ViewCost.h"
#include "tests/support/SteeringKeys.h"

namespace
{
using Phase = CKHkSavePoint::Phase;

class SaveLamps : public ViewCostBase
{
protected:
    SaveLamps() : ViewCostBase("SaveLampsTest", 10, GetLieOfHill) {}

    static std::vector<CKHkSavePoint*> GetLamps()
    {
        std::vector<CKHkSavePoint*> apLamps;
        for (CKBaseObject* p :
             Pages().m_pLoadingManager->GetObjectsOfFile(CKHkSavePoint::k_FullClassId, CKLevelFile::Level))
            apLamps.push_back(static_cast<CKHkSavePoint*>(p));
        return apLamps;
    }
    template <class Condition>
    bool StepUntil(f32 a_fLongest, Condition a_IsTrue)
    {
        for (f32 time = 0.0f; !a_IsTrue() && time < a_fLongest; time += 1.0f / 16.0f)
            Wait(1);
        return a_IsTrue();
    }
};
} // namespace

TEST_F(SaveLamps, OneBeginsBesideThemAndWalksOntoThem)
{
    const std::size_t count = GetLamps().size();
    ASSERT_EQ(count, 3u);
    for (std::size_t i = 0; i < count; ++i)
    {
        CKGameSpawnPoint& rStart = *GetLamps()[i]->m_pSpawnPoint;
        SCOPED_TRACE(rStart.m_sName);
        SendMessage(rStart, CKGameSpawnPoint::k_GoThere);
        Wait(16);
        SlotTaker player; // a level forgets him
        Pages().m_pManager2d->m_pMessageBox = &m_Box;
        const CKHkSavePoint& rLamp = *GetLamps()[i];
        const CKHeroAccess& rLeader = *CKQ4GameManager::Get()->GetHeroGroup()->GetLeader();
        CKVector3 vSeat;
        rLamp.m_apSeats[0]->GetWorldPosition(vSeat);
        EXPECT_LT(DistanceXZ(rLeader.GetPosition(), vSeat), 5.0f);
        EXPECT_FALSE(StepUntil(3.0f, [&] { return rLamp.GetPhase() != Phase::Waiting; })) << "it saves by itself";

        SteeringKeys keys;
        EXPECT_TRUE(StepUntil(5.0f,
                              [&]
                              {
                                  keys.Steer(FlattenXZ(vSeat - rLeader.GetPosition()));
                                  return rLeader.GetGroundObject() == rLamp.m_pPlatform;
                              }));
        keys.LetGo();
        EXPECT_TRUE(StepUntil(20.0f, [&] { return rLamp.GetPhase() == Phase::Leaving; }));
        EXPECT_TRUE(StepUntil(5.0f, [&] { return rLamp.GetPhase() == Phase::Waiting; }));
        EXPECT_EQ(CKQ4GameManager::Get()->GetCurrentSpawnPoint(), &rStart);
    }
}
