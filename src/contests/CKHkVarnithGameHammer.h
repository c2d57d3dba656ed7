#pragma once

// A hammer throw at a target on wheels. The player whirls round and round until he is fast, holds a button, and lets go
// while a needle swings past the middle. Whatever is hit rolls away as far as the throw was good.

#include "contests/CKContestButton.h"
#include "contests/CKContestDial.h"
#include "contests/CKContestFigure.h"
#include "contests/CKContestInTurns.h"
#include "events/CKEventList.h"

class CKQuakeCameraLauncher;

class CKHkVarnithGameHammer : public CKClass<CKHkVarnithGameHammer, CKContestInTurns, 2, 142>
{
public:
    enum Clip : u8 // of the thrower
    {
        k_Wait,
        k_PickUp,
        k_GetReady,
        k_WindUp,
        k_Spin,
        k_Release,
        k_Watch,
        k_ClipCount
    };
    enum Thing : u8 // that has clips of its own
    {
        k_Missile, // the hammer's middle; its shaft points back along z
        k_Target,
        k_Judge,
        k_Friend, // of the judge
        k_ThingCount
    };
    enum MissileClip : u8
    {
        k_Lies,
        k_IsHeld,
        k_Falls, // on the judge
    };
    enum TargetClip : u8
    {
        k_Hangs,
        k_IsStruck,
    };
    enum FigureClip : u8 // of the judge and his friend
    {
        k_Idle,
        k_Acts = 2, // he shows that it counts; the friend laughs
        k_Notes,
        k_IsHit,
        k_FigureClipCount,
        k_LiesThere = k_FigureClipCount, // as the last one has left him
    };
    enum Sound : u8
    {
        k_Ticking, // while he may let go
        k_Whoosh,
        k_Shout,
        k_Flight,
        k_Thud,
        k_Gong,
        k_SoundCount
    };
    enum Comment : u8
    {
        k_Strong,
        k_Splendid,
        k_StrongButWild,
        k_WellAimed,
        k_PoorThing,
        k_Hopeless,
        k_HeadsDown,
        k_Lost,
        k_TooShort,
        k_CommentCount
    };
    enum EventListIndex : u8
    {
        k_Whirls = k_EndingCount,
        k_Foul,
        k_LetsGo,
        k_Hit,
        k_Miss,
        k_JudgeIsHit,
        k_Started,
        k_EventCount
    };
    static constexpr f32 k_fShaft = 0.95f; // from the hands to the hammer's middle

    CKHkVarnithGameHammer() : CKClass(k_Hammer) {}
    void TransferBody(CKBodyIo& a_rIo) override;
    void Freeze() override { m_Button.Forget(); }
    bool IsWhirling() const { return m_eState == State::Spins; }
    bool MayLetGo() const { return IsWhirling() && !m_bReleased && IsAimed(); }
    void PlaceDial() const; // by itself it is seen only while he may let go

    // --- From the level's file. Metres, seconds and degrees; he throws along -x.
    CKVector3 m_vStart;
    CKVector3 m_vWaitEye;
    CKVector3 m_vWaitTarget;
    CKVector3 m_vFlightEye;
    CKVector3 m_vFlightOffset; // of the view's target from the hammer
    CKVector3 m_vLandEye;
    CKVector3 m_vLandTarget;
    f32 m_fLandHold = 2.0f; // before the view goes there
    f32 m_fLandSpeed = 20.0f;
    f32 m_fLandTilt = 0.0f;
    f32 m_fShake = 0.1f;
    f32 m_fFlightSpeed = 25.0f;
    f32 m_fFlightSpin = 12.0f; // in a sixtieth of a second
    f32 m_fWhooshPoint = 0.5f; // of the spin's clip
    f32 m_fWhooshLow = 0.8f;
    f32 m_fWhooshHigh = 1.5f;
    f32 m_fCurveTime = 1.2f; // until a bad throw is farthest aside
    f32 m_fCurveScale = 5.0f;
    f32 m_fArcTime = 1.2f; // until it is highest
    f32 m_fArcScale = 3.5f;
    f32 m_fFoulLine = 0.0f;             // x
    CKVector3 m_vFieldSize = {8, 6, 4}; // of what counts as a hit, around the target: along z, y and x
    f32 m_fShortest = 15.0f;
    f32 m_fFarthest = 80.0f;
    f32 m_fPrecisionPenalty = 60.0f; // percent
    f32 m_fSlowTurn = 3.0f;          // of the rolling target
    f32 m_fFastTurn = 6.0f;
    u8 m_ui8Attempts = 3;
    f32 m_fDrift = 2.0f; // towards the line while he holds the button: centimetres in a sixtieth of a second
    struct Row
    {
        void TransferBody(CKBodyIo& a_rIo);

        f32 m_fSwing = 50.0f;     // of the needle, in a second
        f32 m_fSwingGain = 90.0f; // at full speed
        f32 m_fWindow = 20.0f;    // on either side of the middle
        f32 m_fSpeedGain = 3.0f;  // of a press
        f32 m_fSpeedLoss = 15.0f; // in a second without any
        f32 m_fFastSpeed = 60.0f; // slower throws don't reach the target
    };
    std::array<Row, k_DifficultyCount> m_aRows;
    std::array<CKContestFigure, k_ThingCount> m_aThings;
    CKContestDial m_Dial;
    CKQuakeCameraLauncher* m_pQuake = nullptr;
    CParticlesNodeFx* m_pSpinFx = nullptr;
    std::array<CParticlesNodeFx*, 2> m_apHitFx = {};
    CParticlesNodeFx* m_pMissFx = nullptr;
    CKInputIconFxData* m_pButtonIcon = nullptr;
    CKInputIconFxData* m_pSpinIcon = nullptr;
    std::array<CKEventList, k_EventCount> m_aEvents;
    f32 m_fWildThrow = 45.0f; // degrees off the middle
    f32 m_fPoorScore = 850.0f;
    f32 m_fStrongSpeed = 75.0f;
    f32 m_fPoorAim = 70.0f; // percent

protected:
    void SetUp() override;
    void Prepare() override;
    void BeginTurn() override;
    void Begin() override;
    void OnTimeUp() override;
    void Play(const CKContestTime& a_rTime) override;
    void TidyUp() override;
    void Announce(Ending a_eEnding) override { m_aEvents[a_eEnding].Send(this); }
    bool TellsEachMiss() const override { return false; }
    bool AnnouncesAtOnce() const override { return true; }
    u32 GetGauges() const override { return 2u + GetPlayer(); } // on his own side
    bool HasReachedGoal() const override { return HasGoal() && f32(m_Results.GetPoints(GetPlayer())) > m_fGoal; }

private:
    enum class State : u8 // also the thrower's clip
    {
        Waits,
        PicksUp,
        GetsReady,
        WindsUp,
        Spins,
        Releases,
        Watches,
    };
    enum class Flight : u8
    {
        None,
        InAir,
        Hit, // the target rolls away with it
        Missed,
    };
    enum IconRow : u8
    {
        k_ButtonRow,
        k_SpinRow,
    };
    enum class View : u8
    {
        Thrower,
        Hammer,
        Judge,
    };

    // --- The throw
    void Enter(State a_eState);
    void WaitForStart();
    void WhirlRound(const CKContestTime& a_rTime);
    void GainSpeed(f32 a_fSeconds);
    void SwingNeedle(f32 a_fSeconds);
    void HearButton(u32 a_ui32Sixtieths);
    void LetGo(f32 a_fPrecision);
    void ThrowHammer();
    f32 GetPower() const { return m_fSpeed * 0.01f; }
    bool IsAimed() const { return std::abs(m_fAngle) < GetRow(m_aRows).m_fWindow; }
    bool IsFast() const { return m_fSpeed >= GetRow(m_aRows).m_fFastSpeed; }
    bool IsWild() const { return m_fPrecision >= 1.0f; }

    // --- What comes of it
    void Fly(const CKContestTime& a_rTime);
    void FlyOn(f32 a_fSeconds);
    CKVector3 GetFlightPoint() const;
    bool IsHit(const CKVector3& a_vPoint) const;
    void Hit(const CKVector3& a_vPoint);
    void Miss(const CKVector3& a_vPoint);
    void RollAway(const CKContestTime& a_rTime);
    void CallJudge();
    void AnimateFigures(f32 a_fSeconds);
    bool Act(Thing a_eFigure, f32 a_fSeconds);
    void EndThrow();
    void CommentResult();
    void Comment(std::initializer_list<u8> a_aui8InEvents, std::initializer_list<u8> a_aui8InStory);
    void Say(std::initializer_list<u8> a_aui8InEvents, std::initializer_list<u8> a_aui8InStory);

    // --- What is seen and heard
    void ResetThings();
    void HoldHammer();
    void TurnHammer(const CKVector3& a_vAxis, u32 a_ui32Sixtieths);
    void ShowButton(std::span<CKInputIconFxData* const> a_apIcons); // it is heard without any, too
    void ShowSpinIcon();
    void ShowDial();
    void SetTicking(bool a_bOn);
    void Whoosh();
    void PlaySound(u32 a_ui32Sound, const CKVector3& a_vPoint) const;
    void ShowView(f32 a_fSeconds);
    CKVector3 GetPoint(Thing a_eThing) const;
    void Put(Thing a_eThing, const CKVector3& a_vPoint, f32 a_fHeading);
    void PlayClip(Thing a_eThing, u8 a_ui8Clip, f32 a_fFade = 0.2f);

    CKContestButton m_Button;
    State m_eState = State::Waits;
    Flight m_eFlight = Flight::None;
    View m_eView = View::Thrower;
    bool m_bWatched = false;
    bool m_bStarted = false;
    bool m_bEnded = false; // the throw, not yet the turn
    bool m_bReleased = false;
    bool m_bTicks = false;
    bool m_bWhooshDue = false;
    f32 m_fSpeed = 0.0f; // 0 to 100
    f32 m_fShownSpeed = 0.0f;
    f32 m_fTurns = 0.0f; // that he has done
    f32 m_fAngle = 0.0f; // of the needle
    f32 m_fSwing = 0.0f;
    f32 m_fSinceSwing = 0.0f; // seconds since it was fitted to his speed
    f32 m_fSinceStep = 0.0f;
    f32 m_fPrecision = 1.0f; // 0 best, 1 worst
    f32 m_fDistance = 0.0f;
    f32 m_fFlightTime = 0.0f;
    CKVector3 m_vThrown; // from where
    f32 m_fTurnSpeed = 0.0f;
    f32 m_fSinceHit = 0.0f;
    std::array<u8, k_ThingCount> m_aui8Clips = {};
    CKVector3 m_vEye;
    CKVector3 m_vTarget;
    f32 m_fTilt = 0.0f;
};
