#pragma once

// A long jump: presses make a runner faster, a held button chooses the angle and leaps when it is let go, and in the
// air he flaps on. The players take turns.

#include "contests/CKContestButton.h"
#include "contests/CKContestDial.h"
#include "contests/CKContestInTurns.h"
#include "events/CKEventList.h"
#include "render/curves/CKKeyArray.h"

class CNode;

class CKHkVarnithGameJump : public CKClass<CKHkVarnithGameJump, CKContestInTurns, 2, 137>
{
public:
    enum Clip : u8
    {
        k_Stand,
        k_GetReady,
        k_Jog, // made for 4, 7 and 15 m/s
        k_FastRun,
        k_Sprint,
        k_TakeOff,
        k_Fly,
        k_Flap,
        k_Land,
        k_Stumble,
        k_Shrug,
        k_Joy,
        k_Sorrow,
        k_ClipCount
    };
    enum Sound : u8
    {
        k_FirstStep, // by family
        k_Drums = 3, // while he chooses the angle
        k_Leap,
        k_FlapSound,
        k_Landing,
        k_Failure,
        k_SoundCount
    };
    enum Comment : u8 // two of most
    {
        k_Praise = 0,
        k_Advice = 2,
        k_Foul = 4,
        k_GoalReached,
        k_Teasing,
        k_CommentCount = k_Teasing + 2
    };
    enum EventListIndex : u8
    {
        k_RunsUp = k_EndingCount,
        k_NoMark,
        k_TakesOff,
        k_Lands,
        k_Started,
        k_EventCount
    };
    enum IconRow : u8
    {
        k_FlapRow, // by family
        k_RunRow = 3,
        k_LeapRow, // also without icons: he may press too early
        k_RowCount
    };

    CKHkVarnithGameJump() : CKClass(k_Jump) {}
    void TransferBody(CKBodyIo& a_rIo) override;
    void Freeze() override { m_Button.Forget(); }

    // --- From the level's file. Metres and seconds; distances are from the start.
    CKContestDial m_Dial;
    u8 m_ui8Attempts = 3;
    f32 m_fBoardDistance = 30.0f;
    f32 m_fFoulMargin = 0.4f;
    CKVector3 m_vStart;
    CKVector3 m_vRunDir = {1, 0, 0};
    f32 m_fFlightTimeScale = 50.0f; // percent
    f32 m_fSlowRecovery = 0.5f;
    f32 m_fSpeedMin = 4.0f;
    f32 m_fSpeedMax = 12.0f;
    u8 m_ui8AngleTolerance = 30; // degrees
    u8 m_ui8AngleIdeal = 40;
    u8 m_ui8AnglePenalty = 30; // percent of the speed, at the steepest
    f32 m_fAngleTime = 2.0f;
    f32 m_fPromptDistance = 5.0f; // before the board
    f32 m_fStopDecel = 8.0f;
    f32 m_fGravity = 12.0f;
    f32 m_fSlowDistance = 7.0f; // before the board
    f32 m_fSlowTimeScale = 0.5f;
    struct Row
    {
        void TransferBody(CKBodyIo& a_rIo);

        f32 m_fSpeedGain = 0.36f; // of a press
        u16 m_ui16AngleSpeed = 60;
        f32 m_fFlapLift = 2.2f;
        f32 m_fFlapPush = 2.5f;
        f32 m_fFlapPushTime = 0.3f;
        f32 m_fFlapPause = 0.45f; // until the next one
        f32 m_fSpeedLoss = 0.8f;
    };
    std::array<Row, k_DifficultyCount> m_aRows;
    u16 m_ui16PrecisionPoints = 200;
    CKVector3 m_vCamStart;
    CKVector3 m_vCamAngleEye; // from the hero
    f32 m_fCamHeight = 1.1f;
    u8 m_ui8CamTilt = 0;
    f32 m_fCamAngleTarget = 1.1f;
    f32 m_fCamFlightTarget = 0.9f;
    f32 m_fCamStop = 3.0f;      // before the board
    f32 m_fCamDistStart = 1.5f; // ahead of the runner
    f32 m_fCamDistBoard = 3.5f;
    f32 m_fCamSide = 7.0f;
    CParticlesNodeFx* m_pRunFx = nullptr;
    CParticlesNodeFx* m_pTakeoffFx = nullptr;
    CParticlesNodeFx* m_pHopFx = nullptr;
    CNode* m_pMarkFx = nullptr;   // where he has landed
    CNode* m_pRecordFx = nullptr; // beside it, if that is farther than others
    f32 m_fRecordDistance = 22.0f;
    std::array<CKEventList, k_EventCount> m_aEvents;
    CKKeyArray m_HopCurve; // a share of the flap's clip, and how fast the game is then
    u8 m_ui8IconCount = 0;
    std::array<std::vector<CKInputIconFxData*>, k_RowCount> m_aapIconData;
    CKVector3 m_vIconRow;
    CKInputIconFxData* m_pJumpIconFx = nullptr;
    CKVector3 m_vJumpIcon; // from the hero
    f32 m_fIconSize = 0.12f;
    f32 m_fIconSpacing = 0.12f;
    f32 m_fGoodDistance = 15.0f;

protected:
    void SetUp() override;
    void Prepare() override;
    void Begin() override;
    void Play(const CKContestTime& a_rTime) override;
    void TidyUp() override;
    void BeginTurn() override;
    void Announce(Ending a_eEnding) override { m_aEvents[a_eEnding].Send(this); }

private:
    enum class State : u8
    {
        Waits,
        Runs,
        Aims,
        Flies,
        Landed,
        Failed,
    };

    void WaitForStart(f32 a_fSeconds);
    void RunUp(f32 a_fSeconds);
    void HearButton(f32 a_fDistance);
    void TakeOff();
    void Aim(f32 a_fSeconds);
    void Leap();
    void Fly(f32 a_fSeconds);
    void HearFlap(f32 a_fSeconds);
    void Flap();
    void Land(f32 a_fDistance);
    void Recover(const CKContestTime& a_rTime);
    void CountResult();
    bool IsGoodLeap() const;
    void SayWhatWasWrong();
    void EndRun(); // without a leap
    void Fail();
    void RunOut(const CKContestTime& a_rTime);

    f32 GetLowestAngle() const { return f32(m_ui8AngleIdeal) - f32(m_ui8AngleTolerance); }
    f32 GetSteepestAngle() const { return f32(m_ui8AngleIdeal) + f32(m_ui8AngleTolerance); }
    f32 GetFlightTimeScale() const;
    f32 GetDistance(const CKVector3& a_vPoint) const;

    void ShowIcons(u32 a_ui32Row);
    void ShowLeapButton(std::span<CKInputIconFxData* const> a_apIcons);
    void ShowDial();
    void ShowMark(CNode* a_pMark) const;
    void HideMarks();
    void PlayClip(u32 a_ui32Clip, f32 a_fFade = 0.2f);
    void PlaySound(u32 a_ui32Sound) const;
    void AnimateFlight(f32 a_fSeconds);
    void ShowView(f32 a_fSeconds);

    State m_eState = State::Waits;
    u32 m_ui32Clip = k_Stand;
    bool m_bWatched = false;
    bool m_bStarted = false;
    CKContestButton m_Button;
    bool m_bIconShown = false;
    bool m_bSlowed = false;
    bool m_bCounted = false; // the result
    f32 m_fTime = 0.0f;      // of the state
    f32 m_fSpeed = 0.0f;
    f32 m_fAngle = 0.0f;
    CKVector3 m_vFlight;
    CKVector3 m_vVelocity;
    f32 m_fFlapPause = 0.0f;
    f32 m_fFlapPush = 0.0f;
    f32 m_fLanding = 0.0f; // beyond the board
};
