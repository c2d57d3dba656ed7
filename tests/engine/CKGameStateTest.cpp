#include "engine/CKGameState.h"

#include "core/CKBodyIo.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKGameVideo.h"
#include "script/cinematics/CKCinematicScene.h"

#include <gtest/gtest.h>

namespace
{
class TestStructure : public CKClass<TestStructure, CKGameStructureBase, 12, 1107>
{
};

class CKGameStateTest : public testing::Test
{
protected:
    CKGameStateTest()
    {
        for (CKGameDataBase* pObject :
             std::initializer_list<CKGameDataBase*>{&m_Level, &m_Module, &m_SecondModule, &m_Video, &m_State, &m_Other})
            pObject->m_ui32Flags = CKGameDataBase::k_Resident;
        Fill(m_State);
        Fill(m_Other);
    }
    void Fill(CKGameState& a_rState)
    {
        a_rState.m_pOwner = &m_Structure;
        a_rState.m_aLists[CKGameState::k_Levels] = {{&m_Level}};
        a_rState.m_aLists[CKGameState::k_Modules] = {{&m_Module}, {&m_LevelModule}, {&m_SecondModule}};
        a_rState.m_aLists[CKGameState::k_Items] = {{&m_Video}};
    }
    std::vector<bool> GetDone() const
    {
        return {m_Level.IsDone(), m_Module.IsDone(), m_SecondModule.IsDone(), m_Video.IsDone()};
    }

    TestStructure m_Structure;
    CKGameLevel m_Level;
    CKGameModule m_Module, m_LevelModule, m_SecondModule; // the second one belongs to the loaded level
    CKGameVideo m_Video;
    CKGameState m_State, m_Other;
};
} // namespace

TEST_F(CKGameStateTest, BringsBackWhatWasDone)
{
    CKCinematicScene opening;
    opening.m_ui16State = CKCinematicScene::k_Once | CKCinematicScene::k_Played;
    m_Level.m_pOpeningCinematic = &opening;
    m_Level.StartCinematicOnce();
    m_SecondModule.SetDone(true);
    m_Video.SetDone(true);
    const std::vector<bool> aDone = GetDone();
    EXPECT_EQ(aDone, (std::vector<bool>{true, false, true, true}));
    m_State.CaptureStates();
    m_Other.CopyFrom(m_State);

    m_Level.SetDone(false);
    m_SecondModule.SetDone(false);
    m_Module.SetDone(true);
    m_Other.RestoreStates();
    EXPECT_EQ(GetDone(), aDone);
    m_Other.ClearStates();
    m_Other.RestoreStates();
    EXPECT_EQ(GetDone(), std::vector<bool>(4, false));
}

// In another level than the one it was saved in, a profile finds other things to do in its lists.
TEST_F(CKGameStateTest, SavedStatesFitEveryLevel)
{
    m_SecondModule.SetDone(true);
    m_Video.SetDone(true);
    const std::vector<bool> aDone = GetDone();
    m_State.CaptureStates();
    std::vector<u8> aBytes;
    CKBodyIo::Write(aBytes, nullptr, CKLoadContext::Profile).Body(m_State);

    m_Other.Unload();
    CKBodyIo read = CKBodyIo::Read(aBytes, nullptr, CKLoadContext::Profile);
    read.Body(m_Other);
    EXPECT_FALSE(read.IsDamaged());
    m_SecondModule.SetDone(false);
    m_Other.RestoreStates();
    EXPECT_EQ(GetDone(), aDone);
}

TEST_F(CKGameStateTest, CountsWhatMattersForTheProgress)
{
    m_Structure.m_Levels = {&m_Level};
    m_Level.m_Modules = {&m_Module, &m_LevelModule, &m_SecondModule};
    m_Module.m_bCounted = m_LevelModule.m_bCounted = true;
    m_Module.SetDone(true);
    m_SecondModule.SetDone(true);
    m_State.CaptureStates();
    EXPECT_EQ(m_Structure.CountResidentWithTarget(), 1u);
    EXPECT_EQ(m_Structure.CountActiveTargets(), 1u);
    EXPECT_EQ(m_State.CountDoneModules(), 1u);
    EXPECT_EQ(m_Level.CountResidentModules(), 3u);
    EXPECT_EQ(m_Level.CountResidentModules(false), 1u);
}
