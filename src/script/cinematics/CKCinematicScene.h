#pragma once

// A staged sequence of the level: actors, cameras and voices, led by steps that start and stop each other. While it
// plays it holds its actors, and afterwards it gives back all that it has taken, whoever has ended it.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"
#include "engine/CKMessages.h"
#include "events/CKEventList.h"
#include "script/cinematics/CKLetterbox.h"

#include <span>
#include <vector>

class CKCinematicBlocBase;
class CKCinematicNodeBase;
class CKCinematicSceneData;
class CKSoundList;
class CKStartDoor;

class CKCinematicScene : public CKClass<CKCinematicScene, CKBaseObject, 12, 37>
{
public:
    enum State : u16
    {
        k_Playing = 1 << 0,
        k_Once = 1 << 1,
        k_Played = 1 << 2,
        k_StopIssued = 1 << 6,
        k_KeepsBars = 1 << 13, // they stay until the next scene
        k_Disabled = 1 << 14,
    };
    enum Option : u16
    {
        k_LocksInput = 1 << 1,
        k_InputWasLocked = 1 << 2,
        k_HeroesAreSafe = 1 << 3,
    };
    enum Transition : u8
    {
        k_HasTransitions = 1 << 0, // then the kinds of the start (1-2) and the end (3-4)
        k_Starting = 1 << 5,
        k_Ending = 1 << 6, // all that it took has come back, and only bars and fade are left
    };
    enum class Frame : u8 // how bars and fade come and go
    {
        AtOnce,
        Fade,
        Slide,
        FullFade, // of the whole picture, from the colour and into it
    };
    enum Message : u16
    {
        k_MessageStart = k_MsgStartScene,
        k_MessageStop = 0x501,
    };
    static constexpr u32 k_ui32IsPlaying = 5;    // a condition for scripts
    static constexpr u32 k_ui32DisableState = 4; // for the game's progress: 0 disabled, 1 not

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Notify(u32 a_ui32Kind) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 ApplyState(const CKStateRecord& a_rState) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;

    void Start();
    void Stop(bool a_bAtOnce); // whoever wants it to end; at once: without bars that slide out
    void Update(const CKTimer& a_rTimer);
    void CompleteEndTransition();
    void PauseNodes();
    void ResumeNodes();
    void OnSectorUnloaded(u32 a_ui32Sector);

    bool IsPlaying() const { return m_ui16State & k_Playing; } // up to the end of its end transition
    bool IsEnding() const { return m_ui8Transitions & k_Ending; }
    bool TakesNodes() const { return IsPlaying() && !IsEnding(); }
    bool HasTransitions() const { return m_ui8Transitions & k_HasTransitions; }
    bool HidesHud() const { return IsPlaying() && (HasTransitions() || m_bDrivesCamera); }
    CKLetterbox::Look GetFrameLook() const;
    bool HoldsActor(const CKBaseObject& a_rObject) const;

    // For its steps
    std::span<CKCinematicNodeBase* const> GetStartLinks(const CKCinematicNodeBase& a_rNode) const;
    std::span<CKCinematicNodeBase* const> GetStopLinks(const CKCinematicNodeBase& a_rNode) const;
    const std::vector<CKCinematicNodeBase*>& GetActiveNodes() const { return m_apActive; } // the latest first
    void AddActiveNode(CKCinematicNodeBase& a_rNode);
    void RemoveActiveNode(CKCinematicNodeBase& a_rNode);
    // Stops those that claim the same actor, but for one that hands him over by a link.
    void StopOthersWithActor(const CKCinematicBlocBase& a_rBloc);

    std::vector<CKCinematicSceneData*> m_apActors;
    std::vector<CKCinematicNodeBase*> m_apLinks;
    std::vector<CKBaseObject*> m_apHeldObjects; // groups and game objects that stand still meanwhile
    CKStartDoor* m_pStartDoor = nullptr;
    CKSoundList* m_pSounds = nullptr; // that its steps count
    u16 m_ui16State = 0;              // State
    u16 m_ui16Options = 0;            // Option
    u32 m_ui32Sector = 0;             // where alone it may start; 0: anywhere
    u8 m_ui8Transitions = 0;          // Transition
    CKColour m_Colour = {0, 0, 0, 255};
    f32 m_fBarHeight = 0.0f; // of the picture's
    f32 m_fStartFadeTime = 0.0f;
    f32 m_fEndFadeTime = 0.0f;
    f32 m_fStartSlideTime = 0.0f;
    f32 m_fEndSlideTime = 0.0f;
    f32 m_fFullFadeTime = 0.0f;
    bool m_bDrivesCamera = false;
    f32 m_fCameraBlendTime = 0.0f; // back to the camera of the place
    CKEventList m_StartEvents;
    CKEventList m_EndEvents;

private:
    bool MayStart() const;
    void BeginStartTransition();
    void AdvanceTransition(f32 a_fSeconds);
    Frame GetFrame() const; // of the transition that runs, or has been last
    f32 GetTransitionTime() const;
    void AbortNodes();

    std::vector<CKCinematicNodeBase*> m_apActive;
    std::vector<CKCinematicNodeBase*> m_apUpdated; // those of this frame
    std::vector<CKCinematicNodeBase*> m_apUsed;    // all that have been active in this run
    f32 m_fTransition = 0.0f;                      // 0 to 1
};
