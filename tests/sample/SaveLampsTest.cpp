// The lamps of the castle hill, as a player gets to them, and the one by the lake, as two do.

#include "core/CKMessage.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKLocText.h"
#include "engine/CKMessages.h"
#include "levelobjects/CKHkSavePoint.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "sample/levels/hill/HillLand.h"
#include "sample/levels/valleys/ValleyLand.h"
#include "sample/levels/valleys/Valleys.h"
#include "script/speech/CKSrvSekensor.h"
#include "showcase/CKHkShowSaver.h"
#include "tests/sample/Climber.h"
#include "tests/sample/LonePlace.h"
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

class LakesideLamp : public Climber
{
protected:
    void SetUp() override
    {
        WriteLonePlace(m_Data.m_Path, {Land(GetLieOfValleys)},
                       [](Workshop& a_rShop)
                       {
                           a_rShop.AddHeroes(GetRoad().At(GetRoad().FindAlong(k_Lakeside, -16.0f)));
                           AddSavePlaces(a_rShop);
                           a_rShop.Finish();
                       });
        Start();
        SetFrameRate(30.0f);
        CKQ4GameManager::Get()->SetPlayerCount(2);
        Pages().m_pManager2d->m_pMessageBox = &m_Box;
        m_pLamp = &Get<CKHkSavePoint>(2);
        for (const u32 i : {0u, 1u})
            PutAside(i);
    }
    void Put(u32 a_ui32Hero, f32 a_fX, f32 a_fZ) // before the lamp, facing it
    {
        const CKMatrix& rPlace = m_pLamp->m_pNode->GetWorldMatrix();
        GetHero(a_ui32Hero)
            .PlaceAt(m_Land.Drop(TransformPoint(rPlace, {a_fX, 0, a_fZ})) + k_vUpwards * 0.3f, -rPlace.at);
        Go({}, 1.0f);
    }
    void PutAside(u32 a_ui32Hero) { Put(a_ui32Hero, f32(a_ui32Hero), 3.8f); }

    const Land m_Land{GetLieOfValleys};
    AgreeingBox m_Box;
    CKHkSavePoint* m_pLamp = nullptr;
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

TEST_F(LakesideLamp, WhoeverStopsBeforeABenchSitsDown)
{
    constexpr f32 k_fBeforeStones = 1.2f;
    for (const u32 first : {0u, 1u})
        for (const f32 side : {-0.65f, 0.65f}) // also before the one that is taken
        {
            SCOPED_TRACE(testing::Message() << "after " << first << " at " << side);
            Put(first, side, k_fBeforeStones);
            EXPECT_EQ(GetHero(first).GetOwner(), m_pLamp);
            Go({}, 2.0f);
            Put(1 - first, side, k_fBeforeStones);
            EXPECT_EQ(GetHero(1 - first).GetOwner(), m_pLamp);
            for (const u32 i : {0u, 1u})
                PutAside(i);
            Go({}, 2.0f);
            ASSERT_EQ(m_pLamp->GetPhase(), Phase::Waiting);
        }
}

TEST_F(LakesideLamp, WhoHasJustSavedIsntCalledToIt)
{
    const auto isCalled = [&]
    {
        bool bCalled = false;
        Put(0, 0.65f, 0.4f);
        for (f32 time = 0.0f; time < 5.0f; time += 0.5f)
        {
            const CKLocText* pLine = Pages().m_pSrvSekensor->GetCurrentLineText();
            bCalled |= pLine && std::u16string_view(pLine->GetText()).starts_with(u"The lamp waits for both");
            Go({}, 0.5f);
        }
        PutAside(0);
        Go({}, 2.0f);
        return bCalled;
    };
    SlotTaker player;
    Go({}, 5.0f); // until it has been told what benches are for
    SendMessage(Get<CKHkShowSaver>(), k_MsgSwitchOn, true);
    Go({}, 5.0f);
    EXPECT_FALSE(isCalled());
    Go({}, 20.0f);
    EXPECT_TRUE(isCalled());
}
