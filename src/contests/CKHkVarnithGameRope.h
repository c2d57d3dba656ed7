#pragma once

// Two pull at a rope. Whoever presses the shown button more often in a second draws both to his side; who is drawn over
// the line loses.

#include "contests/CKContestFigure.h"
#include "contests/CKHkVarnithGameBase.h"
#include "core/CKApproach.h"
#include "events/CKEventList.h"

class CNode;

class CKHkVarnithGameRope : public CKClass<CKHkVarnithGameRope, CKHkVarnithGameBase, 2, 141>
{
public:
    enum Clip : u8 // of a hero who pulls to the left of the picture; then the same for the one who pulls to its right
    {
        k_Stand,
        k_Pull,
        k_BePulled,
        k_Win,
        k_FallIn,
        k_ClipCount
    };
    enum RopeClip : u8
    {
        k_Taut,
        k_Slack,
    };
    enum RopePiece : u8
    {
        k_Middle, // between the two
        k_FirstEnd,
        k_SecondEnd,
        k_Ribbon, // shows who is ahead
        k_PieceCount
    };
    enum Sound : u8
    {
        k_Crowd,
        k_FirstGrunt = 4, // by family
        k_Splash = 7,
        k_SoundCount
    };
    enum Effect : u8
    {
        k_SlipDust,
        k_LittleAheadMark, // of the first player, and far ahead; then of the second one
        k_HandSplash = 5,
        k_BodySplash,
        k_EffectCount
    };
    enum Comment : u8 // at the end
    {
        k_FirstPraise,
        k_FirstComfort = 3,
        k_CommentCount = 7
    };

    CKHkVarnithGameRope() : CKClass(k_Rope) {}
    void TransferBody(CKBodyIo& a_rIo) override;

    // --- From the level's file
    CKVector3 m_vCentre; // of the line, on the ground
    f32 m_fPieceLength = 1.0f;
    f32 m_fEndLength = 1.0f;
    CKVector3 m_vEye;
    CKVector3 m_vTarget;
    f32 m_fViewSlack = 0.0f; // that the ribbon has before the view follows
    CKVector3 m_vRibbon;
    f32 m_fPullStep = 0.3f;     // m/s, by which the pull grows in a second; half of it for a lead of few presses
    f32 m_fLineDistance = 0.5f; // from here on he falls in
    u8 m_ui8CloseDifference = 1;
    u8 m_ui8GruntChance = 0; // percent, each second
    f32 m_fGruntPitch = 0.0f;
    f32 m_fShortestWindow = 2.0f; // seconds that a button lasts
    f32 m_fFirstWindow = 4.0f;
    f32 m_fWindowShrink = 0.06f; // in a second
    f32 m_fTimeLimit = 40.0f;
    struct Opponent
    {
        void TransferBody(CKBodyIo& a_rIo);

        u32 m_ui32Fewest = 0;   // presses in a second
        u32 m_ui32Most = 8;     // never reached
        f32 m_fReaction = 0.4f; // before a new button he is lost in thought
    };
    std::array<Opponent, k_DifficultyCount> m_aOpponents;
    CAnimationDictionary* m_pRopeClips = nullptr;
    std::array<CNode*, k_PieceCount> m_apPieces = {};
    std::array<CParticlesNodeFx*, k_EffectCount> m_apEffects = {};
    std::array<CKInputIconFxData*, 4> m_apButtons = {}; // one for each player; nobody shows the others
    CKEventList m_Over;
    std::array<CKEventList, 3> m_aOutcomes; // the first player has won, the second one, nobody
    CKEventList m_Started;

protected:
    void SetUp() override;
    void Prepare() override;
    void Begin() override;
    void OnTimeUp() override;
    void Play(const CKContestTime& a_rTime) override;
    void TidyUp() override;
    void Conclude() override;

private:
    enum class State : u8 // also the clip that shows it
    {
        Waits = k_Stand,
        Pulls = k_Pull,
        IsPulled = k_BePulled,
        Wins = k_Win,
        FallsIn = k_FallIn,
    };
    struct Side
    {
        State m_eState = State::Waits;
        State m_eShown = State::Waits;
        u32 m_ui32Presses = 0;
        bool m_bDone = false;
    };

    void Enter(State a_eFirst, State a_eSecond);
    void ChangeButton(f32 a_fSeconds);
    void PlaceButtons();
    void CountPresses();
    void JudgeSecond();
    void ScoreLead();
    void Drift(f32 a_fSeconds);
    void EndRound(u32 a_ui32Winner);
    void Score(u32 a_ui32Player, u32 a_ui32Category, f32 a_fValue);

    void Animate(u32 a_ui32Player, f32 a_fSeconds);
    void CheerAndSplash(u32 a_ui32Player);
    void Grunt(u32 a_ui32Player);
    void Comment();
    void TellResult();
    void PlayRopeClip(RopeClip a_eClip);
    std::pair<CKVector3, CKVector3> FindHands(u32 a_ui32Player) const;
    void LayOutRope();
    void ShowView();

    f32 GetLead() const; // metres to the first player's side

    std::array<Side, 2> m_aSides;
    bool m_bRunning = false;
    bool m_bWatched = false;
    bool m_bTold = false;
    bool m_bInHands = false; // the rope
    CKContestFigure m_Rope;
    RopeClip m_eRopeClip = k_Taut;
    CKApproach m_Drift; // of both
    f32 m_fTime = 0.0f;
    f32 m_fSecond = 0.0f;     // since the last one was judged
    f32 m_fWindowLeft = 0.0f; // of the shown button
    u32 m_ui32Button = 0;
    f32 m_fViewX = 0.0f;
};
