#pragma once

// What drives the game from frame to frame: what the program is doing, which page is shown, who may use what, and the
// ways between the levels.

#include "engine/CKGameManagerBase.h"
#include "game/manager/CKGameScreens.h"
#include "game/manager/CKMenuPointers.h"

class CKGrpQ4Hero;
class CColorizedScreenData;
class CColorizedScreenFx;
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
    // Who offers something to a hero.
    struct HeroClaim
    {
        CKBaseObject* m_pObject = nullptr;
        u8 m_ui8Kind = 0;
    };

    void StartGame() override;
    void Update(const CKTimer& a_rTimer) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;

    // Served with the next frame.
    void RequestPhase(u8 a_ui8Phase);
    u8 GetPhase() const { return m_ui8Phase; }
    void RequestScreen(u8 a_ui8Screen) { m_Screens.Request(a_ui8Screen); }
    u8 GetScreen() const { return m_Screens.GetCurrent(); }
    bool IsInMenu() const { return m_Screens.IsInMenu(); }
    virtual u8 RemapScreenForPc(u8 a_ui8Screen) const { return a_ui8Screen; }

    // Other levels, with the next frame.
    void RequestLevelAt(i32 a_i32Level, i32 a_i32Sector);
    void GoToGameStructure(CKGameSpawnPoint& a_rSpawnPoint);
    void GoToCurrentTarget();
    void ReturnToStartLevel();
    void RestartLevel(); // at the current spawn point

    // An object offers something to a player's hero, in each frame anew. False: he has better things to do.
    bool ClaimHeroForInteraction(CKBaseObject& a_rObject, u8 a_ui8Kind, u32 a_ui32Player);
    HeroClaim GetHeroClaim(u32 a_ui32Player) const;

    // The players' actions in the game (GameAction), and in the menus.
    u8 GetPlayerActionState(u32 a_ui32Action, u32 a_ui32Player) const;
    f32 GetPlayerActionHeldTime(u32 a_ui32Action, u32 a_ui32Player) const; // seconds
    u8 GetPlayerActionFilterLevel(u32 a_ui32Action, u32 a_ui32Player) const;
    bool IsAnyMenuActionPressed() const;                                         // of those that skip something
    u32 MapIconAction(const CKInputIconFrame& a_rFrame, u32 a_ui32Player) const; // the same action of that player

    // Who drives the menus.
    bool IsPlayerActive(u32 a_ui32Player) const { return m_Pointers.IsActive(a_ui32Player); }
    void SetPlayerActive(u32 a_ui32Player, bool a_bActive) { m_Pointers.SetActive(a_ui32Player, a_bActive); }
    bool IsPlayerJoined(u32 a_ui32Player) const { return m_Pointers.IsJoined(a_ui32Player); }
    void SetPlayerJoined(u32 a_ui32Player, bool a_bJoined) { m_Pointers.SetJoined(a_ui32Player, a_bJoined); }
    CKVector2 GetPlayerPad(u32 a_ui32Player); // where the player's pointer stands
    void IdleInputStep();                     // the players' own input blocks, while the world stands

    // Films behind the menus, and the picture's fade.
    CKVideoPlayerBase* GetCurrentVideo() const { return m_pCurrentVideo; }
    CKVideoPlayerBase* GetSecondVideo() const { return m_pSecondVideo; }
    bool PlayMenuVideo(u32 a_ui32Index);
    void StartScreenFade(f32 a_fSeconds);

    // The heroes of the level.
    CKGrpQ4Hero* GetHeroGroup() const;                                     // null in levels without
    void SetHeroesInputLocked(const CKBaseObject* a_pWho, bool a_bLocked); // free when nobody holds it any more
    bool IsHeroesInputLocked() const;
    u32 GetHeroesInvulnerableMask() const; // a bit for each
    void SetHeroesInvulnerableMask(u32 a_ui32Mask);
    void SetHeroesInvulnerable(bool a_bInvulnerable);

    const CKLocText* GetText(u32 a_ui32Index) const; // of the level's table; null without one
    void OnQuestionAnswered(u32 a_ui32Button);       // a script's

    void RequestSaveIfAllowed(bool a_bAutomatic, bool a_bQuiet) override { m_SavedGames.RequestSave(a_bQuiet); }
    bool IsInPlay() const override;
    void OnPadAdded(u32 a_ui32Player) override;
    bool RunProfileSelection(ProfileMode a_eMode, ProfileChoice& a_rChoice) override;
    void FillDefaultGameOptions(CKGameOptions& a_rOptions) override;
    void ApplyGameOptions(CKGameOptions& a_rOptions, bool a_bFinal) override;

    CKVector2 GetViewStick() override; // the first player's second stick
    bool IsInvertX() const { return m_Options.m_Current.m_bGameFlag1; }
    bool IsInvertY() const { return m_Options.m_Current.m_bGameFlag2; }

    CKGameScreens m_Screens;
    CKMenuPointers m_Pointers;
    bool m_bRestartPending = false; // the level begins again at the current spawn point, as soon as the world runs

    // Of the game file:
    CKVideoPlayerBase* m_pIntroVideo = nullptr;
    CKVideoPlayerBase* m_pSecondVideo = nullptr;
    std::vector<CKVideoPlayerBase*> m_MenuVideos;
    CKVideoPlayerBase* m_pCurrentVideo = nullptr; // behind the menus

    // Of the loaded level:
    CColorizedScreenFx* m_pScreenFx = nullptr;
    CColorizedScreenFx* m_pPauseOverlay = nullptr;
    CColorizedScreenData* m_pPauseFx = nullptr;

private:
    void ResetPadDefaults(CKGameOptions& a_rOptions);
    void ResetDisplayDefaults(CKGameOptions& a_rOptions);
    i32 GetDefaultVideoMode();
    void ApplyVideoMode(CKGameOptions& a_rOptions);

    u8 m_ui8Phase = k_NoPhase;
    bool m_bBooting = false; // the saved options are still to be read, which takes a level
    std::optional<i32> m_i32DisplayModeIndex;
};
