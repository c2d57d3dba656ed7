#pragma once

// Two run side by side. Each press makes a runner faster; whoever runs shoulder to shoulder may shove the other one
// aside, and close to the line he may dive.

#include "contests/CKHkVarnithGameBase.h"
#include "events/CKEventList.h"
#include "render/CAnimBlendDriver.h"

class CAnimControllerBase;
class CKQuakeCameraLauncher;
class CKVibrationData;

class CKHkVarnithGameRace : public CKClass<CKHkVarnithGameRace, CKHkVarnithGameBase, 2, 143>
{
public:
    enum Clip : u8
    {
        k_Crouch,
        k_Jog,
        k_FastRun,
        k_Sprint,
        k_FirstShoves, // the second one, on whichever side he runs
        k_SecondShoves,
        k_FirstIsShoved,
        k_SecondIsShoved,
        k_DiveClip,
        k_Jostle, // in the second column: how the second one leans over, upright, and how the first one does
        k_Joy,
        k_Sorrow,
        k_ClipCount,
    };
    enum Sound : u8 // of either player
    {
        k_FirstStep, // by family
        k_Shove = 3,
        k_Impact,
        k_AtLine,
        k_SoundCount
    };
    enum Comment : u8
    {
        k_FirstIsThere = 0, // 0, 1, 4, 5: the first player; 2, 3, 6, 7: the other one
        k_Shoved = 8,
        k_CommentCount
    };
    enum Layer : u8
    {
        k_BaseLayer,
        k_DuelLayer,   // mixed with the one before
        k_JostleLayer, // over both
        k_LayerCount
    };
    enum EventListIndex : u8
    {
        k_Over,
        k_FirstWins,
        k_SecondWins,
        k_Draw,
        k_FalseStart,
        k_Started,
        k_FinalStretch,
        k_BothStopped,
        k_PhotoOver,
        k_Photo,
        k_GoesOn,
        k_EventCount
    };

    CKHkVarnithGameRace() : CKClass(k_Race) {}
    void TransferBody(CKBodyIo& a_rIo) override;

    // --- From the level's file. Pairs are the first player's, then the second one's.
    CKVector3 m_vDirection = {1, 0, 0};
    std::array<CKVector3, 2> m_avLanes = {}; // from the track's middle
    CKVector3 m_vOrigin;
    f32 m_fLaneScale = 0.9f;
    f32 m_fFalseStartPause = 3.0f;
    f32 m_fFinalTimeScale = 45.0f; // percent
    f32 m_fJogSpeed = 5.0f;        // up to here, and up to here, he runs as the clips have it
    f32 m_fSprintSpeed = 9.0f;
    f32 m_fCatchUpMark = 80.0f;
    f32 m_fFollows = 2.0f; // seconds in which the view stays with the same runner
    f32 m_fDuelDelay = 1.5f;
    f32 m_fResultDelay = 4.0f;
    f32 m_fDuelReach = 1.2f;
    f32 m_fJostle = 0.6f; // how much they lean over in a duel, at most
    f32 m_fDiveSpeed = 7.0f;
    f32 m_fDiveBoost = 1.5f;
    u16 m_ui16FalseStartDraw = 999; // of 1000
    f32 m_fWorstTime = 20.0f;
    std::array<f32, 2> m_afLeastSpeeds = {4.0f, 4.0f};
    struct Row
    {
        void TransferBody(CKBodyIo& a_rIo);

        f32 m_fTopSpeed = 10.5f;
        f32 m_fRunGain = 24.0f; // a press is worth a sixtieth of it
        f32 m_fDecay = 1.6f;
        f32 m_fPressInterval = 0.1f;
        f32 m_fDuelReaction = 1.0f;
        f32 m_fCatchUp = 0.15f; // m/s for each metre behind
        f32 m_fCatchUpLimit = 5.0f;
        f32 m_fShoved = 1.5f; // m/s that he loses
        u8 m_ui8PressChance = 52;
        u16 m_ui16DiveChance = 60; // of 10,000, each sixtieth
    };
    std::array<Row, k_DifficultyCount> m_aRows;
    f32 m_fLength = 100.0f; // the final stretch is its last tenth; the line is always at 100 m
    // How the race shows a runner, by his slot. Without it he plays one clip at a time.
    struct Figure
    {
        CAnimControllerBase* m_pRoot = nullptr;
        std::vector<CKBlenderController*> m_apLayers; // by Layer
    };
    u8 m_ui8LayerCount = k_LayerCount;
    std::array<Figure, 12> m_aFigures;
    CKVector3 m_vStartEye;
    CKVector3 m_vFollowOffset;
    CKVector3 m_vSpareView; // kept for whoever has stored it
    CKVector3 m_vFinishEye;
    CKVector3 m_vFinishTarget;
    CKVector3 m_vResultEye;
    f32 m_fTargetHeight = 1.2f;
    std::array<CParticlesNodeFx*, 3> m_apEffects = {}; // dust of both, and of a shove
    std::array<CKEventList, k_EventCount> m_aEvents;
    std::array<CKSoundList*, 2> m_apPlayerSounds = {};
    u8 m_ui8IconCount = 1;
    std::array<std::vector<CKInputIconFxData*>, 12> m_aapIconData; // by row
    std::array<CKVector3, 12> m_avIconPlaces = {};
    f32 m_fIconSize = 0.1f;
    f32 m_fIconSpacing = 0.1f;
    CKQuakeCameraLauncher* m_pQuake = nullptr;
    CKVibrationData* m_pVibration = nullptr;

protected:
    void SetUp() override;
    void Prepare() override;
    void Begin() override;
    void Play(const CKContestTime& a_rTime) override;
    void TidyUp() override;
    void Conclude() override;
    u32 GetPromptText(u32 a_ui32Player) const override;

private:
    enum class State : u8
    {
        Waits,
        FalseStart,
        Runs,
        Duel,
        FinalStretch,
        Result,
    };
    static constexpr u32 k_ui32MostFalseStarts = 3;
    struct Runner
    {
        f32 m_fDistance = 0.0f;
        f32 m_fSpeed = 0.0f;
        f32 m_fWanted = 0.0f;
        f32 m_fTopSpeed = 0.0f;
        f32 m_fFinish = 0.0f; // seconds; 0: still on his way
        f32 m_fBehind = 0.0f; // metres that he may catch up
        u32 m_ui32FalseStarts = 0;
        u32 m_ui32Photo = 0; // sixtieths left
        f32 m_fHeight = 0.0f;
        bool m_bDived = false;
        bool m_bStopped = false;
        i32 m_i32Clip = -1;  // that plays instead of his run
        f32 m_fDuel = 0.0f;  // how much of the duel's clip is seen
        f32 m_fLeans = 0.0f; // over to the other one
    };
    struct Layers // of a figure that the race has
    {
        CAnimControllerBase* m_pFormerRoot = nullptr;
        CKBlenderController* m_pFormerBase = nullptr;
        CAnimBlendDriver m_Duel;
        CAnimBlendDriver m_Jostle;
    };
    enum IconRow : u8
    {
        k_RunRow = 0,
        k_DiveRow = 2, // three of either player, by family
        k_DuelRow = 8, // two of either player
    };

    void StartAgain();
    void WatchStart(const CKContestTime& a_rTime);
    void StartFalsely(u32 a_ui32Player);
    void ShowFalseStart(f32 a_fSeconds);
    void MeasureGap();
    void RunOn(u32 a_ui32Player, f32 a_fSeconds);
    u32 CountPresses(u32 a_ui32Player, f32 a_fSeconds);
    bool DrawPress(); // the computer's
    void ClaimHeroes();
    void WatchDuel(f32 a_fSeconds);
    void HearDuel(f32 a_fSeconds);
    void Shove(u32 a_ui32Player);
    void FeelShove();
    void EndDuel();
    void BeginFinalStretch();
    f32 GetFinalTimeScale() const;
    bool MayDive(u32 a_ui32Player) const;
    bool Dives(u32 a_ui32Player, u32 a_ui32Sixtieths);
    void WatchDive(u32 a_ui32Player, u32 a_ui32Sixtieths);
    void CrossLine(u32 a_ui32Player);
    void UpdatePhoto(u32 a_ui32Sixtieths);
    void CatchUp();
    void CommentFirst();
    void RunOut(u32 a_ui32Player, f32 a_fSeconds);
    void CountResults();
    void TellResult(f32 a_fSeconds);

    void PlaceRunner(u32 a_ui32Player);
    void TakeFigure(u32 a_ui32Player);
    void GiveFigureBack(u32 a_ui32Player);
    const gfx::Clip* FindClip(u32 a_ui32Player, u32 a_ui32Clip, u32 a_ui32Column = 0) const;
    void PlayClip(u32 a_ui32Player, u32 a_ui32Clip);
    void Animate(u32 a_ui32Player, f32 a_fSeconds);
    void GetUp(u32 a_ui32Player); // after his dive
    void ShowDuel(u32 a_ui32Player, const CKContestTime& a_rTime);
    void ShowButtons(u32 a_ui32Row);
    void HideButtons(u32 a_ui32Row) { m_aIcons[a_ui32Row].Hide(*this); }
    void ShowView(f32 a_fSeconds);
    void FollowRunner(f32 a_fSeconds);
    void PlayFor(u32 a_ui32Player, u32 a_ui32Sound) const;
    CKVector3 GetLane(u32 a_ui32Player) const { return m_avLanes[a_ui32Player] * m_fLaneScale; }
    CKVector3 GetStart(u32 a_ui32Player) const { return m_vOrigin + GetLane(a_ui32Player); }
    CKVector3 GetPlaceAt(u32 a_ui32Player, f32 a_fDistance) const
    {
        return GetStart(a_ui32Player) + m_vDirection * a_fDistance;
    }
    bool IsComputer(u32 a_ui32Player) const { return a_ui32Player == 1 && !m_Heroes.AreForTwo(); }
    u32 GetDiveRow(u32 a_ui32Player) const { return k_DiveRow + 3 * a_ui32Player + m_Heroes.GetFamily(a_ui32Player); }
    u32 CountPlayers() const { return m_Heroes.AreForTwo() ? 2 : 1; }

    State m_eState = State::Waits;
    std::array<Runner, 2> m_aRunners;
    std::array<Layers, 2> m_aLayers;
    u32 m_ui32FalseStarts = 0;
    u32 m_ui32Offender = 0;
    f32 m_fTime = 0.0f;  // of the race
    f32 m_fPause = 0.0f; // of the state
    f32 m_fDuel = 0.0f;
    f32 m_fDuelReaction = 0.0f;
    f32 m_fPressTime = 0.0f; // the computer's
    i32 m_i32PressChance = 0;
    u32 m_ui32DuelSide = 0;
    i32 m_i32DuelWinner = -1;
    i32 m_i32Striker = -1;  // until his arm is there
    i32 m_i32First = -1;    // at the line
    u32 m_ui32Followed = 1; // by the view
    f32 m_fFollowed = 0.0f; // seconds that are left
    bool m_bWatched = false;
    bool m_bStarted = false;
    bool m_bTold = false;
    bool m_bCommented = false; // who was first
    bool m_bCaughtUp = false;
};
