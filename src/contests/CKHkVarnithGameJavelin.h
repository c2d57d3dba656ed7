#pragma once

// A javelin is thrown: five buttons warm up, presses make the thrower faster, a held button chooses the angle and
// throws when it is let go, and in flight the javelin is steered through rings. The players take turns.

#include "contests/CKContestButton.h"
#include "contests/CKContestDial.h"
#include "contests/CKContestFigure.h"
#include "contests/CKContestInTurns.h"
#include "events/CKEventList.h"

class CKFxDataBase;
class CNode;
class CSGBranch;

class CKHkVarnithGameJavelin : public CKClass<CKHkVarnithGameJavelin, CKContestInTurns, 2, 140>
{
public:
    enum Clip : u8
    {
        k_Wait,
        k_WarmUp,    // the first of five
        k_Reach = 6, // for the javelin
        k_Take,
        k_RunUp, // made for 4.4 m/s, like the next one
        k_LastStrides,
        k_Aim,
        k_Swing,
        k_Release,
        k_AfterFoul,
        k_ClipCount
    };
    enum JavelinClip : u8
    {
        k_Rests,
        k_InHand,
        k_Stuck,
        k_Quivers,
        k_Flies,
        k_JavelinClipCount
    };
    enum JudgeClip : u8
    {
        k_Watches,
        k_Walks, // made for 5 m/s
        k_Marks,
        k_Shows,
        k_JudgeClipCount
    };
    enum Sound : u8
    {
        k_Rhythm,   // of warming up, by family: a loop
        k_Warm = 3, // one button more
        k_TakeSound,
        k_FirstStep, // by family
        k_Drums = 8, // while he aims
        k_ThrowSound,
        k_RingSound,
        k_Landing,
        k_JudgeStep,
        k_SoundCount
    };
    enum Comment : u8
    {
        k_Praise = 0, // two of these
        k_GoodThrow = 2,
        k_Advice = 3, // and of these
        k_BadThrow = 5,
        k_GoalReached,
        k_Promising,
        k_GoalMissed,
        k_CommentCount
    };
    enum EventListIndex : u8
    {
        k_RunsUp = k_EndingCount,
        k_Foul,
        k_Released,
        k_Lands,
        k_TakesOff,
        k_Started,
        k_EventCount
    };
    enum IconRow : u8
    {
        k_WarmUpRow, // by family
        k_RunRow = 3,
        k_ThrowRow,
        k_RowCount
    };

    CKHkVarnithGameJavelin() : CKClass(k_Javelin) { m_View.m_fBlendTime = 3.0f; }
    void TransferBody(CKBodyIo& a_rIo) override;
    void Freeze() override { m_Button.Forget(); }

    // --- From the level's file. Metres, seconds and degrees.
    u8 m_ui8Attempts = 3;
    CKContestFigure m_Javelin; // its tip points against `at`
    CKContestFigure m_Judge;
    CNode* m_pFlash = nullptr; // flies with the javelin, and is seen when it has passed a ring
    CKContestDial m_Dial;
    CKVector3 m_vStart;
    CKVector3 m_vDirection = {1, 0, 0};
    f32 m_fRunUp = 25.0f; // up to the line
    f32 m_fLowestSpeed = 4.0f;
    f32 m_fHighestSpeed = 8.0f;
    f32 m_fWarmBonus = 0.8f; // for each button
    u8 m_ui8IdealAngle = 45;
    u8 m_ui8AngleRange = 30;
    u8 m_ui8AimTimeScale = 20; // percent
    f32 m_fDialScale = 1.0f;
    f32 m_fLaunchFactor = 1.9f; // of the run-up's speed
    f32 m_fGravity = 9.8f;
    f32 m_fShortestThrow = 5.0f;
    f32 m_fLaneWidth = 2.5f;
    f32 m_fRingInterval = 0.5f;
    f32 m_fRingRadius = 1.1f;
    f32 m_fFlashTime = 0.5f;
    f32 m_fLandingLead = 0.15f; // before it lands, it is no longer steered
    CKVector3 m_vJudgeOffset = {0, 0, 5};
    f32 m_fJudgeSpeed = 3.0f;
    f32 m_fJudgeStop = 0.6f;
    f32 m_fTargetHeight = 1.1f;
    f32 m_fOrbitHeight = 2.0f;
    f32 m_fOrbitDistance = 6.0f;
    i8 m_i8OrbitStart = 20;
    i8 m_i8OrbitEnd = 70;
    CKVector3 m_vRunUpEye;
    u8 m_ui8RunUpRoll = 0;
    f32 m_fRunUpMargin = 3.0f;
    f32 m_fLeadAtStart = 1.5f; // the view is ahead of the runner
    f32 m_fLeadAtLine = 3.5f;
    CKVector3 m_vAimEye;    // from the thrower
    CKVector3 m_vFlightEye; // from the javelin, along its axes
    f32 m_fFlightLook = 8.0f;
    f32 m_fFlightLens = 65.0f;
    CKVector3 m_vLandingEye; // from where it lands, and where the eye goes from there
    CKVector3 m_vLandingEyeEnd;
    f32 m_fLandingEyeSpeed = 1.0f;
    f32 m_fLandingTarget = 0.8f;
    CKVector3 m_vFoulEye;
    struct Row
    {
        void TransferBody(CKBodyIo& a_rIo);

        f32 m_fWarmUpTime = 6.0f;
        f32 m_fSpeedGain = 0.42f; // of a press
        u16 m_ui16NeedleSpeed = 55;
        f32 m_fSteering = 8.0f; // m/s to the side
        f32 m_fResponse = 40.0f;
        f32 m_fSpeedLoss = 0.8f;
    };
    std::array<Row, k_DifficultyCount> m_aRows;
    u16 m_ui16AnglePoints = 200;
    f32 m_fLastStrides = 4.0f; // before the line
    CParticlesNodeFx* m_pRings = nullptr;
    CParticlesNodeFx* m_pDecoys = nullptr;
    CParticlesNodeFx* m_pRunDust = nullptr;
    CParticlesNodeFx* m_pAimDust = nullptr;
    CParticlesNodeFx* m_pSparks = nullptr;
    std::array<CParticlesNodeFx*, 3> m_apImpact = {};
    CKFxDataBase* m_pRingEffect = nullptr;
    CKInputIconFxData* m_pThrowIcon = nullptr;
    std::array<CKEventList, k_EventCount> m_aEvents;
    u8 m_ui8IconCount = 0;
    std::array<std::vector<CKInputIconFxData*>, k_RowCount> m_aapIconData;
    CKVector3 m_vIconRow;
    CKVector3 m_vThrowIcon; // on the screen
    f32 m_fIconSize = 0.12f;
    f32 m_fIconSpacing = 0.12f;
    f32 m_fGoodDistance = 35.0f;
    f32 m_fBadAngle = 15.0f; // off the best one
    f32 m_fGoodAngle = 5.0f;
    f32 m_fSlowRunUp = 7.0f;
    f32 m_fFastRunUp = 10.0f;

protected:
    void SetUp() override;
    void Prepare() override;
    void Begin() override;
    void OnTimeUp() override;
    void Play(const CKContestTime& a_rTime) override;
    void TidyUp() override;
    void BeginTurn() override;
    void Announce(Ending a_eEnding) override { m_aEvents[a_eEnding].Send(this); }

private:
    enum class State : u8
    {
        Waits,
        WarmsUp,
        Takes,
        Runs,
        Aims,
        Throws,
        Flies,
        Lands,
        Failed,
    };
    static constexpr u32 k_ui32MostRings = 20;

    void WarmUp();
    void EndWarmUp();
    void TakeJavelin();
    void RunUp(f32 a_fSeconds);
    void Aim(const CKContestTime& a_rTime);
    void Throw();
    void Swing();
    void GoOnThrowing(f32 a_fSeconds);
    void Launch();
    void ComputeLanding();
    void BeginFlight();
    void Fly(f32 a_fSeconds);
    void Steer(f32 a_fSeconds);
    void PlaceRings();
    void CollectRing(const CKVector3& a_vFrom, const CKVector3& a_vTo);
    void EndFlight();
    void Fall(f32 a_fSeconds);
    void Land();
    void SendJudge(const CKContestTime& a_rTime);
    void CommentThrow();
    void CommentResult();
    void CallFoul();

    f32 GetLowestAngle() const { return f32(m_ui8IdealAngle) - f32(m_ui8AngleRange); }
    f32 GetSteepestAngle() const { return f32(m_ui8IdealAngle) + f32(m_ui8AngleRange); }
    f32 GetDistance(const CKVector3& a_vPoint) const; // from the start
    f32 GetWay() const;                               // that he has run
    bool IsOverLine() const { return GetWay() > m_fRunUp; }
    CKVector3 GetAside() const { return {-m_vDirection.z, m_vDirection.y, m_vDirection.x}; }
    CKVector3 GetFlightPoint(f32 a_fTime) const;

    void PlayClip(u32 a_ui32Clip, f32 a_fFade = 0.2f);
    void PlaceSound(u32 a_ui32Sound) const;
    void PlaySound(u32 a_ui32Sound) const;
    void LoseSpeed(f32 a_fSeconds);
    void ShowIcons(u32 a_ui32Row);
    void ShowThrowIcon();
    void ShowSpeed();
    void ShowDial();
    void ShowRings();
    void HideFigures();
    void HangOn(CSGBranch* a_pParent); // flash and sparks
    void PutJavelinBack();             // to the ground, whoever has it
    void DropFromHand();
    void TakeInHand();
    void PlaceJavelin(const CKVector3& a_vPoint, const CKVector3& a_vMotion);
    void PlayJudge(JudgeClip a_eClip, f32 a_fFade);
    CKVector3 GetJudgeWay() const; // to the javelin
    void ShowView(f32 a_fSeconds);
    CKVector3 GetOrbitEye(const CKVector3& a_vMiddle) const;

    State m_eState = State::Waits;
    u32 m_ui32Clip = k_Wait;
    bool m_bWatched = false;
    bool m_bLaunched = false;
    bool m_bLanded = false;
    bool m_bFoul = false;
    bool m_bNearGround = false;
    CKContestButton m_Button;
    f32 m_fSpeed = 0.0f;
    f32 m_fMostSpeed = 0.0f;
    f32 m_fAngle = 0.0f;
    CSGBranch* m_pHome = nullptr; // of the javelin, while it is in somebody's hand

    // The flight.
    CKVector3 m_vLaunch;
    CKVector3 m_vVelocity;
    CKVector3 m_vLanding;
    CKVector3 m_vJavelin; // without the way to the side
    f32 m_fTime = 0.0f;
    f32 m_fFlightTime = 0.0f; // 0: it drops at once
    f32 m_fSteeredTime = 0.0f;
    f32 m_fLandsAt = 0.0f; // seconds after the launch
    f32 m_fAside = 0.0f;
    f32 m_fAsideSpeed = 0.0f;
    f32 m_fFlash = 0.0f; // 0 to 1
    struct Gate
    {
        CKVector3 m_vRing;
        std::array<CKVector3, 2> m_avDecoys;
    };
    std::array<Gate, k_ui32MostRings> m_aGates;
    u32 m_ui32GateCount = 0;

    f32 m_fJudgeWay = 0.0f;
    u8 m_ui8JudgeClip = k_Watches;
    f32 m_fOrbit = 0.0f;
    CKVector3 m_vEye;
};
