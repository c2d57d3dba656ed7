#pragma once

// Two carts ride side by side, through the night. Each does what it can to break the other one; whoever is better off
// in the end has won. The carts stay where they are: the track comes along, with all that lies on it.

#include "contests/CKContestFigure.h"
#include "contests/CKHkVarnithGameBase.h"
#include "core/CKApproach.h"
#include "events/CKEventList.h"

class CCollisionMeshBase;
class CKExplosionFxData;
class CKFxBase;
class CKFxDataBase;
class CKHkChar;
class CKHkCrumblyZone;
class CKInputIconNodeFx;
class CKQuakeCameraLauncher;
class CKSparkFxData;
class CSGHotSpot;

class CKHkVarnithGameChar : public CKClass<CKHkVarnithGameChar, CKHkVarnithGameBase, 2, 133>
{
public:
    static constexpr f32 k_fPieceLength = 30.0f;
    static constexpr f32 k_fHalfTrack = 7.0f;
    static constexpr std::size_t k_PieceCount = 6; // that are there at a time

    enum Message : u16
    {
        k_MsgRun = 0x956,    // the track
        k_MsgHoldOn = 0x957, // and the view, and all that flies
    };
    enum Use : u16 // of what lies on the track
    {
        k_Scenery,
        k_Obstacle,
        k_Item, // lets one of the prompts fly
    };
    enum Prompt : u8 // shows a sign; whoever presses it has caught it
    {
        k_Whip,
        k_Basket,  // bursts
        k_Missile, // comes down on the other one
        k_PromptCount
    };
    enum class PromptState : u8
    {
        None,
        Flies,
        Caught,
        Released,
        Bursts,
        FliesOff, // nobody can catch it any more
    };
    enum class Shot : u8
    {
        Race,
        Prompt,
        Counter, // three of them
        Wreck,
        Closing,
    };
    enum class Search : u8
    {
        Ahead,  // the nearest one
        Beside, // that would be in the way
    };
    enum Effect : u8
    {
        k_ScrapeSparks,
        k_JumpSparks,
        k_Counter, // and a strong shove
        k_Dust,    // that the wheels leave behind
        k_FirstCaught,
        k_SecondCaught,
        k_AttackBegins,
        k_AttackHelps,
        k_AttackEnds,
        k_FirstHit, // by CKHkChar::Hit
        k_FirstHitAttacking = 15,
        k_ShotHit = 21,
        k_DriverLands,
        k_EffectCount
    };
    enum Sound : u8
    {
        k_SlowMotionBegins,
        k_FirstItem, // by prompt
        k_WhipWhirls = 4,
        k_MissileFalls = 7,
        k_MissileHits,
        k_SoundCount
    };
    enum Blast : u8
    {
        k_MissileBlast,
        k_WreckBlast,
        k_BlastCount
    };
    enum Quake : u8
    {
        k_LashQuake = 1,
        k_BumpQuake,
        k_ItemQuake,
        k_QuakeCount = 5
    };
    enum EventListIndex : u8
    {
        k_Over,
        k_FirstWins,
        k_SecondWins,
        k_Draw,
        k_Started,
        k_Countered,
        k_Landed,
        k_EventCount
    };
    enum Comment : u8 // on how far one of them is ahead
    {
        k_SecondIsAhead,       // more and more
        k_FirstIsFarAhead = 3, // less and less
        k_CommentCount = 6
    };
    enum Category : u8
    {
        k_Difficulty,
        k_SecondsLeft,
        k_Caught,
        k_HasWon,
        k_Health,
    };
    struct CounterShot // by side
    {
        void TransferBody(CKBodyIo& a_rIo);

        std::array<CKVector3, 2> m_avEyes = {};
        std::array<CKVector3, 2> m_avTargets = {};
        f32 m_fSeconds = 0.23f;
    };
    struct Slot // a place in the row of pieces, and what may lie there
    {
        std::vector<CNode*> m_apNodes;
        std::vector<CCollisionMeshBase*> m_apMeshes;
    };

    CKHkVarnithGameChar() : CKClass(k_Chariots) {}
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;

    // --- For the carts
    using CKHkVarnithGameBase::LetHeroesGo;
    bool IsRolling() const { return m_bRolling && m_eShot != Shot::Closing; }
    bool IsOver() const { return m_bStopped; }
    void SetRaceState(Shot a_eShot, u32 a_ui32Side = 0);
    bool IsInSecondCounterShot() const;
    void EndRace(u32 a_ui32Side, u32 a_ui32Wrecked); // with the next frame
    void CounterBegins(u32 a_ui32Side);
    void CounterEnds() { m_aEvents[k_Landed].Send(this); }

    void ShowRaceEffect(u32 a_ui32Effect, const CKVector3& a_vPoint, bool a_bOnScreen = false);
    void StartRaceExplosion(Blast a_eBlast, const CKVector3& a_vPoint);
    void PlaceRaceTrail(u32 a_ui32Trail, const CKVector3& a_vPoint);
    void PlayRaceSound(u32 a_ui32Sound, const CKVector3& a_vPoint) const;
    void SetRaceSoundPlaying(u32 a_ui32Sound, bool a_bOn) const;
    void Shake(Quake a_eQuake) const;
    void ShowHealthGauge(u32 a_ui32Player, f32 a_fShare) const;
    void CountCatch(u32 a_ui32Player) { m_Results.At(a_ui32Player, k_Caught) += 1.0f; }

    bool CheckPromptPress(std::span<const bool> a_abSigns, u32& a_rui32Prompt) const;
    bool FindFlyingPrompt(f32 a_fDelay, u32& a_rui32Prompt) const;
    void SetPromptState(u32 a_ui32Prompt, PromptState a_eState, const CKVector3* a_pvPoint = nullptr);
    void SetPromptMatrix(u32 a_ui32Prompt, const CKMatrix& a_rMatrix);
    CKVector3 GetPromptPosition(u32 a_ui32Prompt) const;
    bool IsPromptCaught(u32 a_ui32Prompt) const { return m_aPrompts[a_ui32Prompt].m_eState == PromptState::Caught; }
    bool GetMissileAim(f32& a_rfX) const; // of one that was thrown
    bool GetCatchPoint(CKVector3& a_rvPoint) const;
    // The whip between a hand and where it was caught: so much of the way.
    void StretchLash(const CKVector3& a_vFrom, f32 a_fShare);
    void EmitChips();

    const CKVector3& GetStartPoint() const { return m_vStart; }
    bool FindObstacle(const CKVector3& a_vPoint, Search a_eSearch, CKVector3& a_rvFound, f32 a_fView = 45.0f) const;
    bool IsObstacleBetween(const CKVector3& a_vPoint, f32 a_fToX) const;
    bool FindItem(const CKVector3& a_vPoint, f32 a_fZ, CKVector3& a_rvFound) const; // that isn't in his way anyway
    bool IsItemAhead(f32 a_fNearest, f32 a_fFarthest) const;                        // of the start, in whatever lane

    CKContestHeroes& GetHeroes() { return m_Heroes; }
    u8 GetDifficultyRow() const { return m_ui8Difficulty; }

    // --- From the level's file. Metres, seconds, degrees; the track comes along -z. Pairs are by side, or by player.
    CKVector3 m_vStart;
    CKVector3 m_vEye;
    CKVector3 m_vTarget;
    CKVector3 m_vPromptEye;
    CKVector3 m_vPromptTarget;
    std::array<CounterShot, 3> m_aCounterShots;
    std::array<CKVector3, 2> m_avWreckOffsets = {}; // x from the wreck, y and z in the world
    f32 m_fWreckTime = 0.6f;
    std::array<CKVector3, 2> m_avClosingEyes = {};
    std::array<CKVector3, 2> m_avClosingTargets = {};
    f32 m_fClosingTime = 3.0f;
    f32 m_fSlowMotion = 0.3f;
    f32 m_fScrollSpeed = 25.0f;
    u32 m_ui32LoopStart = 1; // of the sequence: from its end back to here
    u32 m_ui32LoopEnd = 12;
    f32 m_fShortestPause = 1.6f; // between two things on the track
    f32 m_fLongestPause = 3.2f;
    u8 m_ui8CentreChance = 35; // percent
    u8 m_ui8EdgeShiftChance = 40;
    f32 m_fCentreOffset = 0.0f;
    f32 m_fCentreSpread = 1.5f;
    f32 m_fSideOffset = 4.0f;
    f32 m_fSideSpread = 2.0f;
    f32 m_fObstacleHalfWidth = 1.3f;
    f32 m_fObjectLength = 4.0f;
    f32 m_fBobHeight = 5.0f;
    f32 m_fBobSpeed = 0.8f;
    f32 m_fPromptSpeed = 3.0f;
    u8 m_ui8ChipCount = 12;
    u32 m_ui32ChipKind = 0; // they are all alike
    f32 m_fChipSpread = 0.6f;
    f32 m_fLashLength = 3.5f;
    f32 m_fLashTime = 0.5f;
    f32 m_fBasketScale = 1.0f;
    f32 m_fThrowSpeed = 10.0f;
    f32 m_fThrowHeight = 10.0f; // whoever is aimed at has time to get away
    f32 m_fFallSpeed = 8.0f;
    f32 m_fRaceTime = 75.0f;
    f32 m_fWreckMargin = 10.0f; // that pieces stay longer behind a wreck
    f32 m_fFadeRate = 500.0f;
    f32 m_fBasketFadeRate = 500.0f;
    CSGHotSpot* m_pCatchPoint = nullptr; // the whip's tip
    std::array<CKHkChar*, 2> m_apChariots = {};
    std::array<Slot, k_PieceCount> m_aSlots;
    std::vector<u32> m_aui32Sequence;
    std::vector<CKHkCrumblyZone*> m_apObjects;
    std::array<CAnimationDictionary*, 2> m_apPromptClips = {};
    std::array<CNode*, k_PromptCount> m_apPromptNodes = {};
    CKFxDataBase* m_pSlowMotionFx = nullptr;
    std::array<CKQuakeCameraLauncher*, k_QuakeCount> m_apQuakes = {};
    CParticlesNodeFx* m_pChips = nullptr;
    std::array<CParticlesNodeFx*, k_EffectCount> m_apEffects = {};
    std::array<CKSparkFxData*, 4> m_apTrails = {};
    std::array<CKExplosionFxData*, k_BlastCount> m_apExplosions = {};
    std::array<CKInputIconFxData*, 8> m_apIcons = {}; // four signs of either player
    std::array<CKEventList, k_EventCount> m_aEvents;
    std::array<f32, 3> m_afGaps = {20, 40, 60}; // between their healths, that are worth a comment

protected:
    void SetUp() override;
    void Prepare() override;
    void Begin() override;
    void OnTimeUp() override { EndRace(0, 0); }
    void Play(const CKContestTime& a_rTime) override;
    void TidyUp() override;
    void Conclude() override;

private:
    struct Object // on the track
    {
        f32 m_fAlpha = 0.0f;
        f32 m_fWantedAlpha = 0.0f;
    };
    struct FlyingPrompt
    {
        PromptState m_eState = PromptState::None;
        f32 m_fTime = 0.0f;
        CKVector3 m_vPoint;                               // where it was caught, or where it comes down
        u8 m_ui8Sign = 0;                                 // 1 to 4; 0: none
        std::array<CKInputIconNodeFx*, 2> m_apIcons = {}; // by player
        CKContestFigure m_Figure;
        u8 m_ui8Clip = 0;
    };

    // --- The race
    bool IsComplete() const; // nothing that it needs is missing
    void ResetRace();
    u8 SeatDriver(u32 a_ui32Player); // answers who he is
    void ChangeDrivers();
    void HideHealth() const;
    void EndNow();
    void TellResult();
    void CommentGap();
    void ShowView(const CKContestTime& a_rTime);
    void ShowCounter();
    void ShowWreck();
    f32 GetCartsMiddle() const;

    // --- The track
    void PlacePieces();
    void ResetTrack();
    void Scroll(f32 a_fSeconds);
    void ShowPiece(std::size_t a_Slot, bool a_bOn);
    CNode* GetPiece(std::size_t a_Slot) const;
    u32 FollowSequence(u32 a_ui32Position) const;
    void UpdateObjects(const CKContestTime& a_rTime);
    void Collide(u32 a_ui32Sixtieths);
    void Meet(CKHkCrumblyZone& a_rObject, u32 a_ui32Object, CKHkChar& a_rChariot, u32 a_ui32Sixtieths);
    void TakeItem(const CKVector3& a_vPoint);
    void Spawn();
    f32 DrawLane(bool a_bObstacle) const;
    void MoveObjects(f32 a_fSeconds);
    void ClearObjects(bool a_bReposition);
    CKVector3 GetObjectPoint(u32 a_ui32Object) const;
    void PlaceObject(u32 a_ui32Object, const CKVector3& a_vPoint) const;
    template <class Function>
    void ForObjects(Use a_eUse, Function a_Function) const; // on the track

    // --- The prompts
    void UpdatePrompts(f32 a_fSeconds);
    void Fly(u32 a_ui32Prompt, f32 a_fSeconds);
    void Throw(f32 a_fSeconds);
    void ShowSign(u32 a_ui32Prompt);
    void HideSign(FlyingPrompt& a_rPrompt);
    u8 DrawSign() const;
    u8 PickPromptClip(u32 a_ui32Prompt) const;
    void AnimatePrompts(f32 a_fSeconds);
    void ClearPrompts();

    bool m_bStopped = true;
    bool m_bWatched = false;
    bool m_bRolling = true;
    bool m_bEndDue = false;
    bool m_bTellDue = false;
    bool m_bClosed = false;
    bool m_bDriversChanged = false;
    u32 m_ui32EndSide = 0;
    u32 m_ui32Wrecked = 0;
    f32 m_fTime = 0.0f; // of the game, since it was made ready
    f32 m_fStart = 0.0f;
    Shot m_eShot = Shot::Race;
    u32 m_ui32ShotSide = 0;
    f32 m_fShotTime = 0.0f;
    CKSmoothedPoint m_Eye;
    CKSmoothedPoint m_Target;
    CKFxBase* m_pHeldFx = nullptr;
    i32 m_i32Comment = -1;

    std::size_t m_Head = 0; // the slot that is nearest behind
    f32 m_fHead = 0.0f;     // where its piece lies, from the start
    u32 m_ui32Position = 0; // of its piece in the sequence
    std::array<u32, k_PieceCount> m_aui32Variants = {};
    std::vector<Object> m_aObjects;
    std::vector<u32> m_aui32Active;
    f32 m_fLastSpawn = 0.0f;
    std::array<FlyingPrompt, k_PromptCount> m_aPrompts;
    f32 m_fBasketAlpha = 0.0f;
    f32 m_fWantedBasketAlpha = 0.0f;
    f32 m_fMissileSpeed = 0.0f; // upwards
};
