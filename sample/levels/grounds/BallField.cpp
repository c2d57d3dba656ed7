// Corner E: a field at its far end, where a machine makes balls of straw. Three hits on the target open the
// store beside it.

#include "authoring/Scripts.h"
#include "engine/CKMessages.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "sample/levels/DoorScene.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/BallGame.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "sample/props/Lever.h"
#include "sample/props/PlankDoor.h"
#include "sample/props/Ruins.h"
#include "script/cinematics/CKCinematicScene.h"

// A store in the far corner, behind a bolted door.
static CKHkDoor& AddStore(Workshop& a_rShop, const Place& a_rDoorway)
{
    constexpr f32 k_fFrame = 0.5f * k_fPlankDoorWidth + 0.9f, k_fBack = -3.6f, k_fWall = 3.0f;
    Stage& rStage = a_rShop.m_Stage;
    const auto at = [&](f32 a_fX, f32 a_fZ) { return a_rDoorway.At(a_fX, a_fZ).m_vPoint; };
    Dice dice(64);
    rStage.Put(MakeRampart(at(k_fFrame, 0), at(3.1f, 0), k_fWall, dice));
    rStage.Put(MakeRampart(at(-k_fFrame, 0.2f), at(-k_fFrame, k_fBack), k_fWall, dice));
    rStage.Put(MakeCrates(), a_rDoorway.At(1.4f, -2.4f, 20.0f));
    rStage.Put(MakeBarrel(), a_rDoorway.At(-0.6f, -2.8f));
    return AddPlankDoor(a_rShop, rStage.m_Land.Drop(a_rDoorway));
}

void AddBallField(Workshop& a_rShop, const Place& a_rMiddle)
{
    constexpr f32 k_fSide = 7.6f, k_fNear = -6.0f, k_fFar = -17.0f, k_fWayIn = 3.0f;
    Stage& rStage = a_rShop.m_Stage;
    for (const f32 side : {-1.0f, 1.0f})
        PutFence(rStage, std::array{a_rMiddle.At(side * k_fSide, k_fNear).m_vPoint,
                                    a_rMiddle.At(side * k_fWayIn, k_fNear).m_vPoint});

    const CKVector3 vNear = a_rMiddle.At(k_fSide, k_fNear + 4.0f).m_vPoint,
                    vFar = a_rMiddle.At(-k_fSide, k_fFar).m_vPoint;
    const CKBox field = MakeBoxBetween(vNear - k_vUpwards, vFar + k_vUpwards * 4.0f);

    BallGame game(a_rShop);
    game.AddMachine(rStage.m_Land.Drop(a_rMiddle.At(5.8f, -8.5f, -90.0f)), 4);
    CKHkEnemyTarget& rTarget = game.AddTarget(rStage.m_Land.Drop(a_rMiddle.At(-3.5f, -16.0f, 15.0f)), field);
    const Place doorway = a_rMiddle.At(5.0f, -14.0f);
    CKHkDoor& rDoor = AddStore(a_rShop, doorway);
    Scripts scripts(a_rShop.m_rLevel);
    scripts.AddTrigger(scripts.AddDomain())
        .When(rTarget.m_evDestroyed)
        .Send(AddDoorScene(a_rShop, rDoor, doorway, {-1.6f, 6.4f}), CKCinematicScene::k_MessageStart);

    CKHkHeroActivator& rLever = AddLever(a_rShop, rStage.m_Land.Drop(a_rMiddle.At(-6.4f, -8.0f, 90.0f)),
                                         {u"#$3# Mend the target", u"#$3# Réparer la cible"});
    Pull(a_rShop, rLever, rTarget, CKHkEnemyTarget::k_MsgMakeWhole);
    Pull(a_rShop, rLever, rDoor, CKHkDoor::k_MsgClose);
}
