#include "sample/props/PlateGate.h"

#include "engine/CKGameLevel.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameStructureBase.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkDoor.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/Frame.h"
#include "render/CNode.h"
#include "sample/levels/Workshop.h"
#include "sample/props/Layout.h"
#include "showcase/CShowObstacles.h"
#include "tests/fuzz/HostileWorld.h"
#include "tests/support/SaveSlots.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKSrvCollision.h"

namespace
{
class PlateGateTest : public HostileWorld
{
protected:
    static constexpr f32 k_fSeconds = 20.0f, k_fPost = 2.0f;

    PlateGateTest()
    {
        Workshop shop(*m_World, m_rFirst, {Land([](const CKVector3&) { return Land::Knot{0.5f, 1000.0f, 100.0f}; })});
        shop.AddHeroes({{0, 0, -20}});
        const Place aPlates[] = {{{0, 0, 0}}, {{0, 0, 4}}, {{0, 0, 8}}};
        PlateGate gate = AddPlateGate(*m_World, shop.m_Stage, "gate", {{{0, 0, 12}}, 3.0f}, aPlates, k_fSeconds);
        gate.m_Opens.Send(*gate.m_pDoor, CKHkDoor::k_MsgOpen);
        Model posts;
        for (const f32 x : {-k_fPost, k_fPost})
        {
            posts.AddBox(k_Timber, {x, 0, 0}, {0.4f, 4.0f, 0.4f});
            posts.AddSolidBox({x, 0, 0}, {0.4f, 4.0f, 0.4f});
        }
        shop.m_Stage.Put(GiveWay(std::move(posts)), Place{{0, 0, 12}});
        shop.Finish();
        Start();
        Press({-20});
    }

    // Goes to these places along z, and stays a moment at each. His friends don't come along.
    void Press(std::initializer_list<f32> a_afPlaces)
    {
        const CKGrpHeroBase& rHeroes = *CKGrpHeroBase::Get();
        for (const f32 z : a_afPlaces)
        {
            for (const u32 i : {1u, 2u})
                rHeroes.GetHero(i)->SetFollowerHold(true);
            CKHeroAccess& rHero = *rHeroes.GetHero(0);
            rHero.PlaceAt({0, rHero.GetPosition().y, z}, {0, 0, 1});
            Run(8);
        }
    }
    void Wait(f32 a_fSeconds) { Run(u32(a_fSeconds * 32.0f)); }
    static CKHkDoor& GetDoor()
    {
        return static_cast<CKHkDoor&>(*Loader().GetObjectsOfFile(CKHkDoor::k_FullClassId, CKLevelFile::Level)[0]);
    }
    // To the view of somebody behind the gate, at this x.
    static bool GivesWay(f32 a_fX)
    {
        gfx::Frame eye;
        eye.m_World.position = {a_fX, 1.5f, 4.0f};
        gfx::Camera camera;
        camera.m_pFrame = &eye;
        camera.m_fClearing = 1.0f;
        camera.m_aPeepholes.fill({{a_fX, 1.0f, 18.0f}, 0.3f});
        auto& rLeaf = static_cast<CShowObstacles&>(*GetDoor().m_pNode->m_pFirstGeometry);
        rLeaf.GiveWay(camera, 1.0f);
        return std::ranges::any_of(rLeaf.GetPieces(), [](const gfx::Piece& a_r) { return a_r.m_fMissing > 0.0f; });
    }
    bool IsOpen()
    {
        const bool bDone = Game().m_pGameStructure->m_Levels[0]->m_Modules[0]->IsDone();
        Wait(1.2f);
        const CKHkDoor& rDoor = GetDoor();
        EXPECT_EQ(bDone, (rDoor.m_pMesh->m_ui16Flags & CCollisionMeshBase::k_Enabled) == 0);
        EXPECT_NEAR(rDoor.m_pNode->GetPosition().x, bDone ? 1.0f : 0.0f, 0.01f);
        return bDone;
    }
    static bool IsPassable(f32 a_fX)
    {
        CKRayHit hit;
        return !Pages().m_pSrvCollision->RayCast({a_fX, 1.5f, 10}, {0, 0, 4}, hit, CCollisionMeshBase::k_Enabled, 0);
    }
};
} // namespace

TEST_F(PlateGateTest, GivesWayWithThePostsAroundIt)
{
    for (const bool bOpen : {false, true})
    {
        if (bOpen)
            Press({0, 4, 8});
        EXPECT_EQ(IsOpen(), bOpen);
        EXPECT_TRUE(GivesWay(k_fPost));
        EXPECT_FALSE(GivesWay(k_fPost + 2.0f));
    }
}

TEST_F(PlateGateTest, OpensForGood)
{
    Press({0, 4});
    Wait(k_fSeconds - 2.0f);
    EXPECT_FALSE(IsOpen());
    Press({0, 8}); // a plate counts once
    EXPECT_TRUE(IsOpen());
    EXPECT_TRUE(IsPassable(0));
    EXPECT_FALSE(IsPassable(1.25f)); // the leaves are still seen there

    Game().RestartAtSector(0);
    Run();
    EXPECT_TRUE(IsOpen());
    GoToSecondLevel();
    Game().RequestLevel(1);
    Run();
    EXPECT_TRUE(IsOpen());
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
