// The ball field of the practice green, as a player uses it.

#include "engine/CKLoadingManager.h"
#include "game/CKQ4GameManager.h"
#include "mechanisms/CKHeroBallSpawnerCpnt.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "mechanisms/CKHkHeroBall.h"
#include "mechanisms/CKHkHeroBallSpawner.h"
#include "render/CNode.h"
#include "sample/levels/grounds/Grounds.h"
#include "tests/sample/Climber.h"
#include "tests/sample/LonePlace.h"

class BallField : public Climber
{
protected:
    static constexpr CKVector3 k_vBeforeMachine = {4.2f, 0, -8.5f};

    void StartThere()
    {
        WriteLonePlace(m_Data.m_Path, MakeGreen(0.0f),
                       [](Workshop& a_rShop)
                       {
                           a_rShop.AddHeroes({k_vBeforeMachine, 90.0f});
                           AddBallField(a_rShop, a_rShop.m_Stage.m_Land.Drop(Place()));
                           a_rShop.Finish();
                       });
        Start();
    }
};

TEST_F(BallField, ABlowBringsABallAndThreeHitsBeatTheTarget)
{
    StartThere();
    m_bDraws = true; // whoever isn't seen holds no ball
    auto& rMachine = Get<CKHkHeroBallSpawner>();
    auto& rTarget = Get<CKHkEnemyTarget>();
    Begin(k_vBeforeMachine, {1, 0, 0});
    Go({}, 2.5f);
    ASSERT_TRUE(rMachine.IsReady());
    CKHkHeroBall& rBall = *rMachine.GetBall();
    TapKey(Key::F);
    Go({}, 1.2f);
    EXPECT_FALSE(rBall.IsCarried());
    EXPECT_NE(rMachine.GetBall(), &rBall);

    const CKMatrix front = rTarget.m_pNode->GetWorldMatrix();
    const CKVector3 vStand = front.position + front.at * 9.0f;
    for (i32 left = 2; left >= 0; --left)
    {
        Begin({vStand.x, 0, vStand.z}, -front.at);
        const CKVector3 vSpot = {vStand.x - front.at.x, 2.45f, vStand.z - front.at.z};
        rBall.Respawn(&vSpot);
        Go({}, 0.6f);
        ASSERT_TRUE(rBall.GetHolder());
        TapKey(Key::F);
        Go({}, 1.5f);
        EXPECT_EQ(rTarget.GetHitsLeft(), left);
        EXPECT_FALSE(rBall.IsInPlay());
    }
    EXPECT_TRUE(rTarget.IsBeaten());
}

TEST_F(BallField, EitherOfTwoPlayersGetsABallWhenAllLieFarAway)
{
    StartThere();
    const auto& rMachine = Get<CKHkHeroBallSpawner>();
    const CKVector3 vMachine = rMachine.m_pNode->GetWorldPosition();
    CKQ4GameManager::Get()->SetPlayerCount(2);
    for (const u32 who : {0u, 1u})
    {
        Go({}, 2.5f);
        GetHero(1 - who).PlaceAt(vMachine + CKVector3{-8, 0, 0}, {1, 0, 0});
        GetHero(who).PlaceAt(k_vBeforeMachine, {1, 0, 0});
        for (CKHkHeroBall* pBall : rMachine.m_pCpnt->m_ppBalls)
        {
            const CKVector3 vSpot = vMachine + CKVector3{-12, 1, 0};
            pBall->SetCarried(false);
            pBall->Respawn(&vSpot);
        }
        Go({}, 2.5f);
        EXPECT_TRUE(rMachine.GetBall()) << who;
    }
}
