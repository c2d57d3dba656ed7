// The ball yard on the toll road: three hits on a target draw the bolt of the door that closes the way.

#include "authoring/Scripts.h"
#include "game/progress/CKQ4GameModule.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/BallGame.h"
#include "sample/props/PlankDoor.h"
#include "sample/props/Ruins.h"

void AddHillBallYard(World& a_rWorld, Workshop& a_rShop)
{
    constexpr f32 k_fNear = -6.0f, k_fFar = 4.6f, k_fWall = 3.0f, k_fFrame = 0.5f * k_fPlankDoorWidth + 1.0f;
    constexpr u32 k_ui32Enabled = 1, k_ui32Balls = 4;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Stage& rStage = a_rShop.m_Stage;
    CKQ4GameModule& rTask = *a_rWorld.AddTask(rLevel, "castle hill pumpkin");

    Dice dice(107);
    const Place gate = {{Hill::k_fWay, 0, k_fFar}, 180.0f};
    CKHkDoor& rDoor = AddPlankDoor(a_rShop, gate);
    for (const auto& [from, to] : {std::pair(Hill::k_fInner - 0.5f, gate.m_vPoint.x - k_fFrame),
                                   {gate.m_vPoint.x + k_fFrame, Hill::k_fOuter - 0.4f}})
        rStage.Put(MakeRampart({from, Hill::k_fYards, k_fFar}, {to, Hill::k_fYards, k_fFar}, k_fWall, dice));

    const CKVector3 corners[] = {{Hill::k_fInner, Hill::k_fYards - 1.0f, k_fNear - 2.0f},
                                 {Hill::k_fOuter, Hill::k_fYards + 4.0f, k_fFar}};
    CKBox yard;
    GrowBoxByPoints(yard, corners, 2);
    BallGame game(a_rShop);
    game.AddMachine(rStage.m_Land.Drop(Place{{30.8f, 0, k_fNear + 1.0f}, 60.0f}), k_ui32Balls);
    CKHkEnemyTarget& rTarget = game.AddTarget(rStage.m_Land.Drop(Place{{40.6f, 0, k_fFar - 1.3f}, 205.0f}), yard);
    for (CKBaseObject* pObject : {static_cast<CKBaseObject*>(&rDoor), static_cast<CKBaseObject*>(&rTarget)})
        rTask.m_aChanges.push_back({pObject, k_ui32Enabled, 0, 1});

    Scripts scripts(rLevel);
    scripts.AddTrigger(scripts.AddDomain(*rLevel.m_pGameStructure, rTask))
        .When(rTarget.m_evDestroyed)
        .Send(rDoor, CKHkDoor::k_MsgOpen)
        .Send(rTask, CKGameModule::k_SetDone, true);
}
