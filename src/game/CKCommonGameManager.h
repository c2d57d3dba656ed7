#pragma once

// What drives the game from frame to frame: what the program is doing, which page is shown, who may use what, and the
// ways between the levels.

#include "core/CKStateSwitch.h"
#include "engine/CKGameManagerBase.h"
#include "game/manager/CKGameScreens.h"
#include "game/manager/CKHeroClaims.h"
#include "game/manager/CKMenuPointers.h"

class CKGameLevel;
class CKGrpQ4Hero;
class CColorizedScreenData;
class CColorizedScreenFx;
enum class GameText : u8;
struct CKInputIconFrame;

class CKCommonGameManager : public CKClass<CKCommonGameManager, CKGameManagerBase, 12, 236>
{
public:
    enum Phase : u8
    {
        k_NoPhase,
        k_Boot,
        k_LanguageChoice,
        k_OpeningFilm,
        k_Title,
        k_FrontEnd,
        k_Play,
        k_Pause,
        k_KnockOut, // a hero is down
    };
    static constexpr std::size_t k_TextValueCount = 7;
    static constexpr u32 k_ui32DirectionCount = 8; // of two sticks
    using HeroClaim = CKHeroClaims::Claim;

    void StartGame() override;
    void Update(const CKTimer& a_rTimer) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnLevelStop() override;
    void Unload() override;
    void Freeze() override { m_Screens.SuspendDisplays(); }
    void Unfreeze() override { m_Screens.ResumeDisplays(); }
    void OnSectorLoaded(u32 a_ui32Sector) override { m_Screens.OnSectorLoaded(a_ui32Sector); }
    void OnSectorUnloaded(u32 a_ui32Sector) override { m_Screens.OnSectorUnloaded(a_ui32Sector); }
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void TransferBody(CKBodyIo& a_rIo) override;

    // Served with the next frame.
    void RequestPhase(u8 a_ui8Phase);
    u8 GetPhase() const { return m_Phases.m_ui8Current; }
    void RequestScreen(u8 a_ui8Screen) { m_Screens.Request(a_ui8Screen); }
    u8 GetScreen() const { return m_Screens.GetCurrent(); }
    bool IsInMenu() const { return m_Screens.IsInMenu(); }
    virtual u8 RemapScreenForPc(u8 a_ui8Screen) const { return a_ui8Screen; }

    // Other levels, with the next frame.
    void RequestLevelAt(i32 a_i32Level, i32 a_i32Sector = CKLevel::k_i32NoSector);
    void GoToGameStructure(CKGameSpawnPoint& a_rSpawnPoint);
    void GoToCurrentTarget();
    void ContinueProfile();    // where the player's game goes on
    void ReturnToStartLevel(); // to the page that the game was begun from
    void RestartLevel();       // at the current spawn point
    bool IsOnStartLevel() const;
    bool IsGameBegun() const { return m_bGameBegun; } // since the main menu was shown

    // An object offers something to a player's hero, in each frame anew. False: he has better things to do.
    bool ClaimHeroForInteraction(CKBaseObject& a_rObject, u8 a_ui8Kind, u32 a_ui32Player);
    void OfferToOnlooker(CKBaseObject& a_rObject) { m_Claims.AddForOnlooker(a_rObject); } // in a friend's turn
    HeroClaim GetHeroClaim(u32 a_ui32Player) const { return m_Claims.Get(a_ui32Player); }
    virtual void ShowInteractionPrompt(const CKLocText* a_pPrompt, u32 a_ui32Value, u32 a_ui32Side) {}
    virtual void HideInteractionPrompt(u32 a_ui32Side) {}
    virtual void SetEntrySequence(u8 a_ui8Variant, u8 a_ui8Hero) {} // he is down: 0 knocked out, 1 swallowed

    // The players' actions in the game (GameAction), and in the menus.
    u8 GetPlayerActionState(u32 a_ui32Action, u32 a_ui32Player) const;
    f32 GetPlayerActionHeldTime(u32 a_ui32Action, u32 a_ui32Player) const; // seconds
    u8 GetPlayerActionFilterLevel(u32 a_ui32Action, u32 a_ui32Player) const;
    bool IsAnyMenuActionPressed() const;                                         // of those that skip something
    u32 MapIconAction(const CKInputIconFrame& a_rFrame, u32 a_ui32Player) const; // the same action of that player

    // Who drives the menus.
    u32 GetMenuDriver() const; // the first player where nobody does, or both
    bool IsPlayerActive(u32 a_ui32Player) const { return m_Pointers.IsActive(a_ui32Player); }
    void SetPlayerActive(u32 a_ui32Player, bool a_bActive) { m_Pointers.SetActive(a_ui32Player, a_bActive); }
    void LetDriveMenus(u32 a_ui32Player);     // him alone
    CKVector2 GetPlayerPad(u32 a_ui32Player); // where the player's pointer stands
    void PlacePointer(u32 a_ui32Player);      // there; it goes when keys are used

    // Films behind the menus, and the picture's fade.
    CKVideoPlayerBase* GetCurrentVideo() const { return m_pCurrentVideo; }
    CKVideoPlayerBase* GetSecondVideo() const { return m_pSecondVideo; }
    bool PlayMenuVideo(u32 a_ui32Index);
    void StartScreenFade(f32 a_fSeconds);

    // The heroes of the level.
    CKGrpQ4Hero* GetHeroGroup() const;                               // null in levels without
    void SetHeroesInputLocked(CKBaseObject* a_pWho, bool a_bLocked); // until nobody wants it any more
    bool IsHeroesInputLocked() const;
    void SetHeroesInvulnerable(CKBaseObject* a_pWho, bool a_bInvulnerable); // likewise
    u32 GetHeroesInvulnerableMask() const;                                  // a bit for each

    const CKLocText* GetText(GameText a_eText) const; // null in a level without them
    bool Confirm(GameText a_eQuestion) const;         // no is preselected
    void Tell(GameText a_eText) const;                // waits until it has been read
    void OnQuestionAnswered(u32 a_ui32Button);        // in the message box

    void RequestSaveIfAllowed(bool a_bAutomatic, bool a_bQuiet) override { m_SavedGames.RequestSave(a_bQuiet); }
    bool IsInPlay() const override;
    bool IsSaveAllowedNow() override { return GetPhase() < k_Boot || GetPhase() > k_Title; }
    void OnInputAction(u32 a_ui32Kind, u32 a_ui32Command) override;
    void OnPadAdded(u32 a_ui32Player) override;
    void FillDefaultGameOptions(CKGameOptions& a_rOptions) override;
    void ApplyGameOptions(CKGameOptions& a_rOptions, bool a_bFinal) override;

    CNode* GetFocusObject() override;  // the leading hero's, if there is one
    CKVector2 GetViewStick() override; // the second sticks of all who play
    bool IsInvertX() const { return m_Options.m_Current.m_bGameFlag1; }
    bool IsInvertY() const { return m_Options.m_Current.m_bGameFlag2; }

    CKGameScreens m_Screens;
    CKMenuPointers m_Pointers;
    CKHeroClaims m_Claims;             // its classes come from the game file
    bool m_bSecondPlayerPause = false; // the second player drives the menus: he has paused, or reads his own result
    bool m_bHudAllowed = false;        // nothing hides the displays
    bool m_bRestartPending = false;    // the level begins again at the current spawn point, as soon as the world runs

    // Of the game file:
    CKGameLevel* m_pStartLevel = nullptr; // with the menus that the program begins with
    CKVideoPlayerBase* m_pIntroVideo = nullptr;
    CKVideoPlayerBase* m_pSecondVideo = nullptr;
    std::vector<CKVideoPlayerBase*> m_MenuVideos;
    std::array<i32, k_TextValueCount> m_ai32TextValueSlots = {}; // named values of the texts
    CKVideoPlayerBase* m_pCurrentVideo = nullptr;                // behind the menus

    i32 m_i32EditedDisplayMode = -1; // on the page of the picture; -1: in a window

    // Of the loaded level:
    CColorizedScreenFx* m_pScreenFx = nullptr;
    CColorizedScreenFx* m_pPauseOverlay = nullptr;
    CColorizedScreenData* m_pPauseFx = nullptr;
    std::array<CKEventList, 3> m_aAnswerEvents; // of the buttons with which a question is answered

protected:
    // The phases: each answers the one to be in next. The game adds to them. The first five belong to the start level.
    u8 RunBoot(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 RunLanguageChoice(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 RunOpeningFilm(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 RunTitle(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 RunFrontEnd(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 RunPlay(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 RunPause(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 RunKnockOut(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) { return k_NoPhase; }
    virtual u8 GetPausePage() const { return Screen::k_PauseStory; }
    bool IsPausePressed(u32 a_ui32Player) const;

    bool m_bGameBegun = false;

private:
    void ResetPadDefaults(CKGameOptions& a_rOptions);
    void ResetDisplayDefaults(CKGameOptions& a_rOptions);
    i32 GetDefaultVideoMode();
    void ApplyVideoMode(CKGameOptions& a_rOptions);

    using Phases = CKStateSwitch<CKCommonGameManager>;

    u8 Stay(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) { return GetPhase(); }
    void UpdatePhase(const CKTimer& a_rTimer);
    void UpdateHudAllowed(const CKTimer& a_rTimer);
    void UpdatePrompts();
    i32 AskForScript(u32 a_ui32Kind, const CKLocText* a_pText);
    void SendAnswers();
    bool IsButtonReleased(u32 a_ui32Direction) const;
    i32 GetNothing() const { return -1; }
    void RestartIfPending(const CKTimer& a_rTimer);
    void RestartHere(); // at the current spawn point

    static const std::array<Phases::Handler, k_KnockOut + 1> k_apPhases;
    Phases m_Phases{*this, k_apPhases};
    u8 m_ui8RequestedPhase = k_ui8NoState;
    std::optional<u32> m_LastAnswer;            // the button that somebody has pressed in the message box
    std::array<bool, 3> m_abScriptAnswers = {}; // those that scripts have yet to hear
    u8 m_ui8HeldDirections = 0;                 // by the first player: a bit for each action from k_Left on
    u8 m_ui8LastHeldDirections = 0;
    u32 m_ui32SavedAudioEffect = 0; // from before a pause
    bool m_bBooting = false;        // the saved options are still to be read, which takes a level
    std::optional<i32> m_i32DisplayModeIndex;
};
