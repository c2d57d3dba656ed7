#pragma once

// A floor to dance on, for two players: one leads, and the other one dances to the music. Arrows come along his lane,
// and he presses their buttons in time. Each of the two lanes is a display, which asks the floor how its arrows look.

#include "mechanisms/CKHkMecaBase.h"

#include <array>
#include <vector>

class CKHeroAccess;
class CKInputBlockSequential;
class CKInputIconFxData;
class CKLocTextAccessor;
class CKMusicPlayList;
class CKMusicTrack;
class CKQuakeCpntUpdater;
class CKQ4InGameDDRInterface;
class CKSoundList;
class CKVideoPlayerBase;

class CKHkQ4DDR : public CKClass<CKHkQ4DDR, CKHkMecaBase, 2, 146>
{
public:
    static constexpr std::size_t k_DirectionCount = 4;
    static constexpr u32 k_ui32FramesInSegment = 50; // of the video
    // The steps to a piece of music.
    struct Chart
    {
        void TransferBody(CKBodyIo& a_rIo);

        CKMusicTrack* m_pTrack = nullptr;
        CKQuakeCpntUpdater* m_pQuake = nullptr; // of the floor; null: it lies still
        f32 m_fLeadTime = 1.8f;                 // seconds of an arrow's way
        std::vector<u8> m_aui8Directions;
        std::vector<f32> m_afBeats; // seconds of the track, ascending
    };
    enum Sound : u32
    {
        k_RightSound,
        k_WrongSound,
        k_MissedSound,
    };

    void UnloadMecaData() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    // Somebody may dance from k_MsgSwitchOn on. After k_MsgSwitchOff the dance goes on until its dancer leaves.
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Freeze() override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;

    void SetArmed(bool a_bArmed) { m_bArmed = a_bArmed; }
    const CKHeroAccess* GetDancer() const { return m_pDancer; }
    u32 GetCombo() const { return m_ui32Combo; }

    // Called by the displays.
    virtual void OnDanceStart();                             // the lane is open
    virtual void OnDanceEnd();                               // an arrow has passed unanswered
    virtual void SetMarkerOffset(const CKVector2& a_vPlace); // of the mark in the picture; -1, -1: it isn't seen

    CNode* m_pFloor = nullptr; // flat, behind the arrows
    std::vector<CKMusicPlayList*> m_apPlayLists;
    std::vector<CKColour> m_aColours; // of the floor
    CKVideoPlayerBase* m_pVideo = nullptr;
    u8 m_ui8SegmentCount = 0; // of the video: two for misses, then those for right steps
    CKVector3 m_vScale = {1.0f, 1.0f, 1.0f};
    std::array<CKVector3, 2> m_avMarkers = {}; // the floor's places: of the left lane, then of the right one
    f32 m_fLaneLength = 0.0f;                  // in widths of a 4:3 picture
    std::vector<Chart> m_aCharts;
    CKLocTextAccessor* m_pRatings = nullptr;  // four, and a miss
    std::array<f32, 4> m_afRatingLimits = {}; // of the time that an arrow takes
    f32 m_fHitVideoDelay = 1.0f;
    f32 m_fMissVideoDelay = 1.0f;
    CKSoundList* m_pSounds = nullptr;
    std::array<CKInputIconFxData*, k_DirectionCount> m_apArrows = {}; // their pictures

    std::array<const CKInputBlockSequential*, k_DirectionCount> m_apSteps = {}; // their buttons, if those are shown

private:
    enum class Phase : u8
    {
        Idle,
        Starting, // its lane opens
        Running,
    };

    template <class Function>
    static void ForBothLanes(Function a_Function);
    CKQ4InGameDDRInterface* GetLane() const; // the dancer's

    void Start();
    bool TakeDancer(CKHeroAccess& a_rDancer);
    void Stop();
    bool MayGoOn();
    void RequestMusic(bool a_bAnother);

    void FollowMusic(f32 a_fSeconds);
    void KeepTime(f32 a_fHeard, f32 a_fSeconds);
    void SendArrow();
    void ReadSteps();
    void Rate(std::size_t a_Rating); // the last one is a miss
    void EndCombo();
    void ShowScore() const;

    void ShowFloor(bool a_bShown);
    void PlaceFloor();
    void UpdateFloor(f32 a_fSeconds);
    CKQuakeCpntUpdater* GetQuake() const;
    void ResetQuake();
    void StartVideo();
    void StopVideo();
    u32 ChooseSegment() const;
    void ShowSegment(u32 a_ui32Segment);
    void ShowStep(bool a_bRight);

    Phase m_ePhase = Phase::Idle;
    bool m_bArmed = false;
    CKHeroAccess* m_pDancer = nullptr;
    bool m_bLeft = false; // his lane
    std::size_t m_PlayList = 0;
    i32 m_i32Chart = -1;
    std::size_t m_NextArrow = 0;
    f32 m_fPlayTime = 0.0f;
    u32 m_ui32Combo = 0;
    CKVector2 m_vMarkerOffset;
    CKMatrix m_FloorPlace;
    std::size_t m_Colour = 0;
    u32 m_ui32Segment = 0;
    f32 m_fHitVideoTimer = 0.0f;
    f32 m_fMissVideoTimer = 0.0f;
};
