// A row of sectors, each with ground of its own, and somebody who walks through them.

#include "engine/CKLevel.h"

#include "authoring/CKLevelDraft.h"
#include "authoring/GroundMap.h"
#include "core/CKClass.h"
#include "core/CKFileManager.h"
#include "core/CKMessage.h"
#include "engine/CKGameLoop.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSas.h"
#include "engine/CKSector.h"
#include "events/CKTriggerDomain.h"
#include "events/CKTriggerSynchro.h"
#include "render/CSGRootNode.h"
#include "render/CSGSectorRoot.h"
#include "tests/support/EngineBox.h"
#include "world/CKSrvCollision.h"

#include <gtest/gtest.h>

#include <utility>

namespace
{
constexpr f32 k_fSectorLength = 10.0f;

// A thing in a sector's file. While the gate is closed, reading it doesn't end.
class Gate : public CKClass<Gate, CKBaseObject, 10, 200>
{
public:
    bool IsScenery() const override { return true; }
    void TransferBody(CKBodyIo& a_rIo) override
    {
        if (a_rIo.IsReading())
            s_bClosed.wait(true);
    }
    static void Open()
    {
        s_bClosed = false;
        s_bClosed.notify_all();
    }

    static inline std::atomic<bool> s_bClosed = false;
};
const CKClassDescriptor<Gate> s_Gate;

class WalkingGame : public CKClass<WalkingGame, EmptyGame, 12, 1110>
{
public:
    void Update(const CKTimer& a_rTimer) override { UpdateRequests(a_rTimer); }
    CKVector3 GetFocusPosition() override { return m_vPlace; }
    // Asked in blocked frames, while the game waits for a sector.
    bool MayContinue() override
    {
        Gate::Open();
        return true;
    }
    void OnSectorLoaded(u32 a_ui32Sector) override { m_sHeard += "+" + std::to_string(a_ui32Sector); }
    void OnSectorUnloaded(u32 a_ui32Sector) override
    {
        m_sHeard += "-" + std::to_string(a_ui32Sector);
        if (a_ui32Sector == 0) // the level ends
            Gate::Open();
    }

    CKVector3 m_vPlace;
    std::string m_sHeard;
};
const CKClassDescriptor<WalkingGame> s_Game;

class CKLevelTest : public testing::Test
{
protected:
    static constexpr i32 k_i32SectorCount = 4;

    CKLevelTest()
    {
        Pages().m_pFileManager->SetDataRoot(m_Data.m_Path.string());
        Gate::s_bClosed = false;
        WriteLevel();
        m_rGame.RequestLevel(1);
        m_Engine.StepFrame();
        EXPECT_EQ(std::exchange(m_rGame.m_sHeard, ""), "+0");
    }
    ~CKLevelTest() override { Gate::Open(); }

    // Sector 0 has ground at height 0 everywhere, sector 1 at height 1 from x = 10 on, and so forth.
    void WriteLevel()
    {
        CKLevelDraft draft;
        CKLevel& rLevel = *draft.m_pLevel;
        rLevel.m_pTriggerSynchro = draft.New<CKTriggerSynchro>();
        for (i32 i = 0; i < k_i32SectorCount; ++i)
        {
            CKSector& rSector = i == 0 ? *rLevel.GetSector(0) : *draft.NewSector();
            const f32 fStart = static_cast<f32>(i) * k_fSectorLength;
            CCollisionMeshBase* pGround = draft.NewGround(rSector);
            GroundMap(i == 0 ? 4 : 1, 1, k_fSectorLength, {fStart, static_cast<f32>(i), 0.0f}).Build(*pGround);
            rLevel.m_pTriggerSynchro->m_aEntries.push_back({{draft.New<CKTriggerDomain>()}, static_cast<u32>(i)});
            if (i == 0)
                continue;
            draft.AddToSector(rSector, draft.New<Gate>());
            auto* pAirlock = draft.New<CKSas>(); // at the sector's start
            pAirlock->m_i32SectorA = i - 1;
            pAirlock->m_i32SectorB = i;
            pAirlock->m_BoxA = {{fStart, 9, 9}, {fStart - 2, 0, 0}};
            pAirlock->m_BoxB = {{fStart + 2, 9, 9}, {fStart, 0, 0}};
            for (const i32 i32User : {0, i - 1, i})
                rLevel.GetSector(i32User)->m_apAirlocks.push_back(pAirlock);
        }
        CKWorldWriter writer(m_Data.m_Path);
        EXPECT_TRUE(draft.Write(writer, 1));
    }

    // Answers what the game has heard since the last question.
    std::string Step()
    {
        m_Engine.StepFrame();
        return std::exchange(m_rGame.m_sHeard, "");
    }
    // The sector there is asked for, read, and then taken into the scene.
    std::string WalkTo(f32 a_fX)
    {
        m_rGame.m_vPlace = {a_fX, 1.0f, 5.0f};
        const std::string sHeard = Step();
        Pages().m_pLoadingManager->WaitForStreaming();
        return sHeard + Step();
    }
    // The number of the sector whose ground is on top.
    i32 GetGround(f32 a_fX) const
    {
        CKGroundHit hit;
        const CKVector3 vAbove = {a_fX, 100.0f, 5.0f};
        Pages().m_pSrvCollision->FindGroundBelowPoints({}, &hit, &vAbove, 1);
        EXPECT_EQ(static_cast<f32>(hit.m_ui8Sector), hit.m_vPoint.y);
        return hit.m_pMesh ? hit.m_ui8Sector : CKLevel::k_i32NoSector;
    }
    bool IsInScene(i32 a_i32Sector) const
    {
        return m_rLevel.GetSector(a_i32Sector)->m_pSceneRoot->m_pParent == Pages().m_pSceneRoot;
    }

    EngineBox m_Engine{WalkingGame::k_FullClassId};
    const TempFolder m_Data{"CKLevelTest"};
    WalkingGame& m_rGame = static_cast<WalkingGame&>(*Pages().m_pGameManager);
    CKLevel& m_rLevel = *Pages().m_pLevel;
};
} // namespace

TEST_F(CKLevelTest, SectorsComeAndGoAroundThePlayer)
{
    struct Case
    {
        f32 m_fX;
        const char* m_szHeard;
        i32 m_i32Sector;
    };
    const Case aCases[] = {
        {5, "", 0},         {9, "", 0},  {10.5f, "+1", 1},   {15, "", 1},     {19, "", 1},
        {20.5f, "-1+2", 2}, {21, "", 2}, {19.9f, "-2+1", 1}, {9.9f, "-1", 0}, {10.5f, "+1", 1},
    };
    for (const Case& rCase : aCases)
    {
        EXPECT_EQ(WalkTo(rCase.m_fX), rCase.m_szHeard) << "at " << rCase.m_fX;
        EXPECT_EQ(m_rLevel.m_i32CurrentSector, rCase.m_i32Sector);
        for (i32 i = 1; i < k_i32SectorCount; ++i)
        {
            const bool bThere = i == rCase.m_i32Sector;
            EXPECT_EQ(m_rLevel.IsSectorLoaded(i), bThere) << i;
            EXPECT_EQ(IsInScene(i), bThere) << i;
            EXPECT_EQ(GetGround(static_cast<f32>(i) * k_fSectorLength + 5.0f), bThere ? i : 0) << i;
            EXPECT_EQ(m_rLevel.m_pTriggerSynchro->FindEntry(static_cast<u32>(i))->m_bActive, bThere) << i;
        }
    }
}

TEST_F(CKLevelTest, TurningBackCancels)
{
    Gate::s_bClosed = true;
    m_rGame.m_vPlace = {10.5f, 1.0f, 5.0f};
    EXPECT_EQ(Step(), "");
    EXPECT_EQ(m_rLevel.m_i32LoadingSector, 1);
    EXPECT_EQ(GetGround(15.0f), 0);
    // The game stands until the first sector is given up.
    m_rLevel.RequestSector(3, false);
    EXPECT_FALSE(Gate::s_bClosed);
    m_rGame.m_vPlace.x = 35.0f;
    Pages().m_pLoadingManager->WaitForStreaming();
    EXPECT_EQ(Step(), "+3");
    EXPECT_EQ(WalkTo(29.5f), "-3+2");
}

TEST_F(CKLevelTest, MissingSectorIsAskedForAgain)
{
    const std::filesystem::path file = m_Data.m_Path / "LVL001/STR01_01.KWN";
    const std::filesystem::path hidden = m_Data.m_Path / "hidden";
    std::filesystem::rename(file, hidden);
    EXPECT_EQ(WalkTo(10.5f), "");
    EXPECT_EQ(WalkTo(15.0f), "");
    EXPECT_EQ(m_rLevel.m_i32CurrentSector, 0);
    std::filesystem::rename(hidden, file);
    EXPECT_EQ(WalkTo(16.0f), "+1");
}

TEST_F(CKLevelTest, LevelEndsWhileASectorIsRead)
{
    for (const bool bLoaded : {false, true})
    {
        EXPECT_EQ(WalkTo(bLoaded ? 10.5f : 0.0f), bLoaded ? "+1" : "");
        Gate::s_bClosed = true;
        m_rLevel.RequestSector(2, false);
        EXPECT_EQ(std::exchange(m_rGame.m_sHeard, ""), bLoaded ? "-1" : "");
        m_rGame.m_vPlace = {};
        m_rGame.RequestLevel(1);
        EXPECT_EQ(Step(), "-0+0");
        EXPECT_FALSE(Pages().m_pLoadingManager->IsStreaming());
        EXPECT_EQ(m_rLevel.m_i32CurrentSector, 0);
    }
}

TEST_F(CKLevelTest, ScriptsAskForSectors)
{
    CKSector& rSector = *m_rLevel.GetSector(2);
    m_rGame.m_vPlace = {25.0f, 1.0f, 5.0f};
    Gate::s_bClosed = true;
    EXPECT_EQ(SendMessage(rSector, CKSector::k_MsgRequest), 0);
    EXPECT_EQ(m_rLevel.m_i32LoadingSector, 2);
    EXPECT_EQ(SendMessage(*m_rLevel.GetSector(3), CKSector::k_MsgRequestAndWait), 0);
    EXPECT_EQ(m_rLevel.m_i32CurrentSector, 3);
    EXPECT_FALSE(rSector.IsCurrent());
    EXPECT_EQ(Step(), "+3");
}

TEST_F(CKLevelTest, LevelsStartInAnySector)
{
    m_rGame.m_vPlace = {25.0f, 1.0f, 5.0f};
    m_rGame.RequestLevel(1, 2);
    EXPECT_EQ(Step(), "-0+0+2");
    EXPECT_EQ(GetGround(25.0f), 2);
    m_rGame.RestartAtSector(1);
    EXPECT_EQ(Step(), "-2+1");
    EXPECT_TRUE(m_rLevel.GetSector(2)->m_ui16Flags & CKSector::k_NotRestarted);
    EXPECT_FALSE(m_rLevel.GetSector(1)->m_ui16Flags & CKSector::k_NotRestarted);
}
