#include "sample/props/PlateGate.h"

#include "authoring/Scripts.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameStructureBase.h"
#include "events/CKDetectedMovable.h"
#include "events/CKSrvDetect.h"
#include "render/CNode.h"
#include "showcase/CKHkShowMover.h"
#include "tests/fuzz/HostileWorld.h"
#include "tests/support/SaveSlots.h"
#include "world/CCollisionMeshBase.h"

namespace
{
class PlateGateTest : public HostileWorld
{
protected:
    static constexpr f32 k_fSeconds = 20.0f;

    PlateGateTest()
    {
        Scripts(m_rFirst).Follow(*AddNode());
        Stage stage(m_rFirst, World::Detail::Sketch, {Land([](const CKVector3&) { return Land::Knot(); })});
        const Place aPlates[] = {{{0, 0, 0}}, {{0, 0, 4}}, {{0, 0, 8}}};
        PlateGate gate = AddPlateGate(*m_World, stage, "gate", {{0, 0, 12}}, 4.0f, aPlates, k_fSeconds);
        gate.MoveLeaves(gate.m_Opens);
        Start();
        Press({-20});
    }

    // Goes to these places along z, and stays a moment at each.
    void Press(std::initializer_list<f32> a_afPlaces)
    {
        for (const f32 z : a_afPlaces)
        {
            CSGMovable* pWalker = Pages().m_pSrvDetect->m_apFollowed[0]->m_aEntries[0].m_pNode;
            static_cast<CNode*>(pWalker)->SetPosition({0, pWalker->GetWorldPosition().y, z});
            Run(4);
        }
    }
    void Wait(f32 a_fSeconds) { Run(u32(a_fSeconds * 32.0f)); }
    static CKHkShowMover& GetLeaf() // the one that knows the barrier
    {
        u32 i = 0;
        while (!Get<CKHkShowMover>(i)->m_pBarrier)
            ++i;
        return *Get<CKHkShowMover>(i);
    }
    bool IsOpen()
    {
        const bool bDone = Game().m_pGameStructure->m_Levels[0]->m_Modules[0]->IsDone();
        EXPECT_EQ(bDone, (GetLeaf().m_pBarrier->m_ui16Flags & CCollisionMeshBase::k_Enabled) == 0);
        return bDone;
    }
};
} // namespace

TEST_F(PlateGateTest, OpensForGood)
{
    Press({0, 4});
    Wait(k_fSeconds - 2.0f);
    EXPECT_FALSE(IsOpen());
    Press({0, 8}); // a plate counts once
    EXPECT_TRUE(IsOpen());
    Wait(1.0f);
    const CKMatrix open = GetLeaf().m_pNode->m_Frame.m_Modelling;

    Game().RestartAtSector(0);
    Run();
    EXPECT_TRUE(IsOpen());
    GoToSecondLevel();
    Game().RequestLevel(1);
    Run();
    EXPECT_TRUE(IsOpen());
    EXPECT_LT(DistanceVector3(GetLeaf().m_pNode->m_Frame.m_Modelling.at, open.at), 0.01f);
}

TEST_F(PlateGateTest, IsAsItWasSaved)
{
    const auto run = [](CKSaveSlotJob::Operation a_eOperation, i32 a_i32Slot)
    { EXPECT_EQ(RunSaveSlot(a_eOperation, a_i32Slot), CKSaveResult::Done); };
    run(CKSaveSlotJob::k_Save, 0);
    Press({0, 4, 8});
    EXPECT_TRUE(IsOpen());
    run(CKSaveSlotJob::k_Save, 1);
    for (const i32 i32Slot : {0, 1, 0})
    {
        run(CKSaveSlotJob::k_Load, i32Slot);
        Game().RequestLevel(1);
        Run();
        EXPECT_EQ(IsOpen(), i32Slot == 1);
    }
}

TEST_F(PlateGateTest, TooLateOrAfterARestartAllMustBePressedAgain)
{
    for (const bool bRestart : {false, true})
    {
        Press({0, 4});
        if (bRestart)
            Game().RestartAtSector(0);
        else
            Wait(k_fSeconds);
        Press({8, -20});
        EXPECT_FALSE(IsOpen()) << bRestart;
        Wait(k_fSeconds + 1.0f);
    }
    Press({0, 4, 8});
    EXPECT_TRUE(IsOpen());
}
