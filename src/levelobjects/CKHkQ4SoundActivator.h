#pragma once

// A thing that wants to hear its melodies back. Enemies carry its notes on their hats: who strikes the right ones, one
// after the other, hears the whole melody, and after enough of them it is solved. A contest may hold one for each
// player; then it tells the contest how he is doing.

#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

#include <bitset>
#include <vector>

class CAnimatedNode;
class CAnimationDictionary;
class CCollisionMeshBase;
class CKBonusData;
class CKFxDataBase;
class CKHeroAccess;
class CKHkQ4SoundActivator;
class CKInputIconFxData;
class CKInputIconNodeFx;
class CKLocTextAccessor;
class CKQ4InGameSoundActivator;
class CKSekensLauncherCpnt;
class CKSoundList;

class CKMelodyListener
{
public:
    virtual void OnNoteHit(CKHkQ4SoundActivator& a_rWhere) = 0;
    virtual void OnNoteMissed(CKHkQ4SoundActivator& a_rWhere) = 0;
    virtual void OnSequenceCompleted(CKHkQ4SoundActivator& a_rWhere) = 0;

protected:
    ~CKMelodyListener() = default;
};

class CKHkQ4SoundActivator : public CKClass<CKHkQ4SoundActivator, CKHkMecaBase, 2, 124>
{
public:
    static constexpr u32 k_ui32Groups = 4;      // of notes; each has four
    static constexpr u32 k_ui32IsRunning = 154; // a condition for scripts
    struct Melody
    {
        void TransferBody(CKBodyIo& a_rIo);

        std::vector<u8> m_aui8Notes; // 1 to 16
        std::vector<f32> m_afDelays; // after each, when it is played back
    };
    enum Sound : u32
    {
        k_FirstNote = 0, // sixteen, and as many others for armoured enemies
        k_OtherNotes = 16,
        k_StartSound = 32,
        k_RightSound,
        k_WrongSound,
        k_SolvedSound,
        k_WaitSound,
        k_FailureSound,
    };
    enum Clip : u32
    {
        k_IdleClip,
        k_StartClip,
        k_LoopClip,
        k_NoteClip,
        k_SolvedClip,
        k_MelodyClip,
        k_FailureClip,
        k_OtherNoteClip,
    };
    enum PartClip : u32 // of the second part
    {
        k_PartIdleClip,
        k_PartStartClip, // backwards when a player fails
        k_PartLoopClip,  // while he plays: its first second shows how much of the melody is done
        k_PartSolvedClip,
        k_PartMelodyClip,
        k_PartRestartClip,
    };

    void UnloadMecaData() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    // To begin, k_MsgSwitchOn; solved, k_MsgSwitchOff, or k_MsgStart for at once; k_MsgStop begins the melody again,
    // k_MsgSetEnd lets it speak, k_MsgSetStart gives up.
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void Notify(u32 a_ui32Kind) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void SetEnabled(bool a_bEnabled) override { m_bSolved = a_bEnabled; }
    void Update(const CKTimer& a_rTimer) override;

    // For a hero, or whoever comes; with a listener it begins at once.
    void StartSequence(CKMelodyListener* a_pListener, CKHeroAccess* a_pHero);
    void OnNoteInput(u32 a_ui32Group, bool a_bOther, const CKVector3& a_vPlace, CKHeroAccess* a_pHero);
    // Of the note that comes next, or that sounds; none behind the last one.
    u32 GetCurrentGroup() const { return GetNoteGroup(m_ui32Played); }
    u32 GetNoteGroup(std::size_t a_Index) const;
    bool IsRunning() const { return m_eStage != Stage::Idle; }
    bool IsPlayingBack() const { return m_eStage == Stage::Playback; }
    void SetMelody(std::size_t a_Melody) { m_Melody = a_Melody; } // before it begins
    u32 GetPlayed() const { return m_ui32Played; }                // notes, of so many
    std::size_t GetLength() const;
    void GiveUp(); // at once

    // --- From the level's file
    CAnimatedNode* m_pSecondPart = nullptr;
    CAnimationDictionary* m_pClips = nullptr;
    CAnimationDictionary* m_pPartClips = nullptr;
    CCollisionMeshBase* m_pCollision = nullptr;
    CKSoundList* m_pSounds = nullptr;
    CKFxDataBase* m_pSuccessFx = nullptr;
    CKBonusData* m_pReward = nullptr; // for who plays it again
    u8 m_ui8MelodiesToWin = 1;
    std::vector<Melody> m_aMelodies;
    // Before and after each melody; then for either hero when he begins, and when he errs.
    CKSekensLauncherCpnt* m_pSpeech = nullptr;
    f32 m_fInputTime = 1.0f; // only 0 means something: nobody can play
    f32 m_fRadius = 3.0f;
    CKEventList m_StartEvents;
    CKEventList m_RestartEvents;
    CKEventList m_MelodyEvents;
    CKEventList m_EndEvents; // given up
    CKEventList m_SolvedEvents;
    CSGLeaf* m_pMarker = nullptr; // from when it is solved
    CKInputIconFxData* m_pInputIcon = nullptr;
    CKLocTextAccessor* m_pPrompts = nullptr; // to begin, and while it runs
    bool m_bSpeechWaits = false;             // for a message
    f32 m_fRearmDelay = 2.0f;                // from the end to its events

    u8 m_ui8MissPenalty = 255; // notes that a miss takes, for a contest to set

private:
    enum class Stage : u8
    {
        Idle,
        Intro,
        Prelude, // speaks, and nobody can play yet
        Input,
        Playback,
        MelodyEnd,
        Failure,
    };

    CKQ4InGameSoundActivator* GetDisplay() const;
    void EnterEnemyGroup();
    void LeaveEnemyGroup();

    void OfferToHeroes();
    void HidePrompt();
    void SpeakIntro();
    void BeginMelody();
    void ResetInput();
    void UpdateIntro();
    void UpdatePrelude();
    void UpdateInput(f32 a_fSeconds);
    void UpdatePlayback(f32 a_fSeconds);
    void EndMelody();
    void Fail();
    void Miss();
    void Complete();
    void ShowFigure(bool a_bShown);
    void ThrowReward();

    CAnimatedNode* GetFigure() const;
    void Animate(u32 a_ui32Clip, u32 a_ui32PartClip, f32 a_fFade = 0.0f);
    void HopWithNote();
    void AnimateFailure();
    void MoveFigure(f32 a_fSeconds);
    void MoveSecondPart(f32 a_fSeconds);
    void PlaySoundAt(u32 a_ui32Sound, const CKVector3& a_vPlace) const;

    Stage m_eStage = Stage::Idle;
    bool m_bSolved = false;
    bool m_bRestarts = false;
    bool m_bNotePlays = false; // his blow isn't over
    bool m_bNoteWrong = false;
    bool m_bIntroWaits = false;
    bool m_bClipEnds = false;      // the figure's, with this frame
    std::bitset<256> m_OtherNotes; // played on armoured enemies
    std::size_t m_Melody = 0;
    u8 m_ui8MelodiesLeft = 0;
    u32 m_ui32Played = 0;
    f32 m_fInputTimer = 0.0f;
    f32 m_fPlayTimer = 0.0f;
    f32 m_fRearmTimer = -1.0f;
    i8 m_i8Speaker = -1;
    u8 m_ui8Player = 0; // whose notes the enemies carry
    CKHeroAccess* m_pLastHero = nullptr;
    CKHeroAccess* m_pArmedHero = nullptr; // null: anybody's
    CKMelodyListener* m_pListener = nullptr;
    CKInputIconNodeFx* m_pIcon = nullptr;
};
