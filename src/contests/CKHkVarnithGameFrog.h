#pragma once

// Two pools with a net between them. Whoever has fewer frogs in his own one when the time is up has won. Squibs lie
// among them: send them back before they go off.

#include "contests/CKBallOpponent.h"
#include "contests/CKGameBalls.h"
#include "contests/CKHkVarnithGameBase.h"
#include "core/CKApproach.h"
#include "events/CKEventList.h"

class CKExplosionFxData;

class CKHkVarnithGameFrog : public CKClass<CKHkVarnithGameFrog, CKHkVarnithGameBase, 2, 128>
{
public:
    enum Comment : u8
    {
        k_Ahead, // the first player
        k_Behind,
        k_StillBehind,
        k_StoryAhead, // only in the story
        k_StoryBehind,
        k_CommentCount
    };
    CKHkVarnithGameFrog();
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;

    // --- From the level's file
    u8 m_ui8FrogsInPlay = 8;
    u8 m_ui8BombsInPlay = 3;
    u8 m_ui8RefillCount = 2; // that an empty pool gets
    f32 m_fFuseMin = 9.0f;
    f32 m_fFuseMax = 16.0f;
    f32 m_fBlinkThreshold = 4.0f;
    f32 m_fBlinkRate = 2.0f;
    f32 m_fBlinkRateStep = 0.5f;
    f32 m_fDropHeight = 2.5f; // in the world
    f32 m_fTimeLimit = 60.0f;
    f32 m_fSplashRise = 0.0f; // of the second blast, and how much lower it is in the water
    f32 m_fWaterLevel = 0.0f;
    f32 m_fWaterDrop = 0.0f;
    std::vector<CKHkFrogBall*> m_apFrogs;
    std::vector<CKHkCrapombeBall*> m_apBombs;
    std::array<CKBallPool, 2> m_aPools; // by player
    CKBallPool m_SplashZone;
    CKBallOpponent::Tuning m_Opponent;
    CKVector3 m_vTarget; // of the view, and how far it leans towards the fuller pool
    CKVector3 m_vTargetWay;
    CKVector3 m_vEye;
    CKVector3 m_vEyeWay;
    f32 m_fLowPercent = 35.0f; // balls in the first player's pool; between these two it doesn't move
    f32 m_fHighPercent = 65.0f;
    CParticlesNodeFx* m_pSplashFx = nullptr;
    CKExplosionFxData* m_pExplosionFx = nullptr;
    CKExplosionFxData* m_pSecondFx = nullptr;
    CKEventList m_Over;
    std::array<CKEventList, 3> m_aOutcomes; // the second player has won, the first one, nobody
    CKEventList m_Started;
    u8 m_ui8CommentStep = 3; // frogs

protected:
    void SetUp() override;
    void Prepare() override;
    void Begin() override;
    void OnTimeUp() override;
    void Play(const CKContestTime& a_rTime) override;
    void TidyUp() override;

private:
    u32 GetSide(const CKVector3& a_vPoint) const { return m_aPools[1].Contains(a_vPoint) ? 1 : 0; }
    bool PlaysAgainstComputer() const { return !m_Heroes.AreForTwo(); }

    void HideBalls();
    void Drop(CKHkHeroBall& a_rBall, u32 a_ui32Side) const;
    void DropBomb(CKHkCrapombeBall& a_rBomb, u32 a_ui32Side) const;
    void FillPools();
    void CountThrows();
    void CountBalls();
    void Refill(u32 a_ui32Side);
    void Explode(CKHkCrapombeBall& a_rBomb);
    void Blast(CKExplosionFxData* a_pBlast, const CKVector3& a_vPoint);
    void Splash(const CKHkHeroBall& a_rBall);
    void CommentOnLead();
    void Comment(bool a_bAhead);
    void ResetView();
    void ShowView(f32 a_fSeconds);
    void HoldHeroesBack(bool a_bOn) const;

    CKBallOpponent m_Computer;
    std::vector<CKHkHeroBall*> m_apBalls; // frogs first
    bool m_bRunning = false;
    bool m_bWatched = false;
    std::array<u32, 2> m_aui32Balls = {};         // in their pools
    i32 m_i32CommentMark = 0;                     // the first player's lead when somebody spoke last
    CKSmoothApproach m_Lean = {2.0f, 2.0f, 0.8f}; // of the view
    f32 m_fShare = 0.5f;                          // of the balls, in the first player's pool
};
