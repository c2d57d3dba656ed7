#pragma once

// The engine's half of the game manager, whose class the game file names: levels, pause and end of the world, and the
// players' profiles. Saved games, options and what levels remember are members with files of their own.

#include "engine/CKLevel.h"
#include "engine/CKLevelStates.h"
#include "engine/CKOptionsEditor.h"
#include "engine/CKSavedGames.h"
#include "events/CKEventList.h"

#include <array>

class CKGameSpawnPoint;
class CKGameStructureBase;
class CKGrpBase;
class CKLocText;
class CKLocTextAccessor;
class CKPadDevice;
class CKPlayerBase;
class CKVideoPlayerBase;
class CNode;

class CKGameManagerBase : public CKClass<CKGameManagerBase, CKUpdatableBase, 12, 47>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    static constexpr i32 k_i32NoLevel = -1;
    static constexpr i32 k_i32ProfileCount = CKSaveFile::k_i32SlotCount;
    using ProfileMode = CKSavedGames::Mode;
    using ProfileChoice = CKSavedGames::Choice;

    // The game begins and ends.
    virtual void Init(); // before the game file's objects are read
    virtual void StartGame() { LoadFirstLevel(); }
    virtual void RequestQuit(); // the player closes the window
    virtual bool PrepareQuit(); // true: the main loop may end
    virtual void Shutdown();

    // The next frame changes the level. Without a sector, it begins where its file says.
    void RequestLevel(i32 a_i32Level, i32 a_i32Sector = CKLevel::k_i32NoSector);
    void RestartAtSector(i32 a_i32Sector);
    i32 GetCurrentLevelNumber() const; // of the game structure's entry; k_i32NoLevel without one
    CKGameSpawnPoint* GetCurrentSpawnPoint() const;

    // The world stands, with its pictures alive (frozen) or altogether (paused).
    void PauseWorld();
    void FreezeWorld();
    void UnfreezeWorld();
    void ForgetGroups(); // the level's

    // A level's wish to save, which the game may refuse. Automatic: the player hasn't asked for it.
    virtual void RequestSaveIfAllowed(bool a_bAutomatic, bool a_bQuiet) {}
    const CKLocText* GetConfirmText() const;    // whether to save
    const CKLocText* GetAltConfirmText() const; // whether to skip a film
    bool IsMenuActionHeld() const;              // start or back, which skip a film

    virtual bool MayContinue() { return true; } // asked in every blocked frame
    virtual bool IsSaveAllowedNow() { return true; }
    // Levels don't change before it is served.
    virtual bool HasPendingRequest() const { return m_SavedGames.HasRequest(); }
    virtual CNode* GetFocusObject() { return nullptr; } // what the camera follows
    virtual CKVector3 GetFocusPosition(); // the sectors around it are loaded: that object's place, or the view's
    bool SyncCameraTarget();              // true: it followed that already
    // How the leading player turns the view, to the right and upwards: -1 to 1.
    virtual CKVector2 GetViewStick() { return {}; }

    // What the input asks of the game, and tells it.
    virtual bool IsInPlay() const { return false; } // the mouse steers, and there is no pointer
    virtual void OnInputAction(u32 a_ui32Kind, u32 a_ui32Command) {}
    virtual void OnPadAdded(u32 a_ui32Player) {}            // who had none, and has got it
    virtual void OnPadRemoved(const CKPadDevice& a_rPad) {} // its player is on the keyboard by now

    // The game's screen of save slots. It runs once in every blocked frame; true: the player is still choosing.
    virtual void OpenProfileSelection(ProfileMode a_eMode) {}
    virtual bool RunProfileSelection(ProfileMode a_eMode, ProfileChoice& a_rChoice) { return false; }
    virtual void CloseProfileSelection(ProfileMode a_eMode) {}
    virtual void OnBeforeSave() {}
    virtual void OnAfterSave(CKSaveResult a_eResult) {}
    virtual void OnBeforeLoad() {}
    virtual void OnAfterLoad(CKSaveResult a_eResult) {}
    virtual void OnBeforeOptionSave() {}
    virtual void OnAfterOptionSave(CKSaveResult a_eResult) {}

    // The options that only the game knows.
    virtual void FillDefaultGameOptions(CKGameOptions& a_rOptions) {}
    virtual void ApplyGameOptions(CKGameOptions& a_rOptions, bool a_bFinal) {}

    void OnLevelStart() override;
    void OnLevelRestart() override;
    virtual void OnFirstFrame();

    // The players, by index, and the game structure.
    bool FindObject(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Index, CKRegisteredBase*& a_rpObject) override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    CKPlayerBase* GetCurrentPlayer() const { return m_apPlayers.front(); }
    CKPlayerBase* GetProfilePlayer(i32 a_i32Slot) const { return m_apPlayers[1 + static_cast<u32>(a_i32Slot)]; }
    CKPlayerBase* GetCopyPlayer() const { return m_apPlayers.back(); }

    CKSavedGames m_SavedGames{*this};
    CKOptionsEditor m_Options{*this};
    CKLevelStates m_LevelStates{*this};

    i32 m_i32NumCurrentLevel = k_i32NoLevel;
    i32 m_i32NumNextLevel = k_i32NoLevel;
    i32 m_i32StartTarget = CKLevel::k_i32NoSector; // the next level's first sector
    CKGameStructureBase* m_pGameStructure = nullptr;
    std::array<CKPlayerBase*, 2 + k_i32ProfileCount> m_apPlayers = {}; // the one in use, the save slots', a copy
    CKVideoPlayerBase* m_pDefaultLoadingVideo = nullptr;

    // Of the loaded level:
    CKGrpBase* m_pEnemyGroup = nullptr;
    CKGrpBase* m_pHeroGroup = nullptr;
    CKGrpBase* m_pMecaGroup = nullptr; // mechanisms
    CKGrpBase* m_pBonusGroup = nullptr;
    CKGrpBase* m_pLevelGroup = nullptr;
    CKEventList m_StartEvents; // on the first frame after a start
    CKEventList m_RestartEvents;
    CKLocTextAccessor* m_pConfirmAccessor = nullptr; // whether to save; whether to skip a film

protected:
    virtual CKFullClassId GetPlayerClassId() const = 0;
    virtual CKFullClassId GetGameStructureClassId() const = 0;

    void LoadFirstLevel();
    void UpdateRequests(const CKTimer& a_rTimer); // once a frame

private:
    void LoadFirstLanguage();
    bool ChangeLevel();
    void StayHere(); // the next level's file is damaged
    void UnloadLevel();
    void EnterNextLevel();
    void FinishLevelChange();
    static void ShowLoadingScreen(CKVideoPlayerBase* a_pVideo);
    CKVideoPlayerBase* FindLevelEntry(i32 a_i32Level) const;

    void RegisterProfiles();
    void UpdateProfiles();

    i32 m_i32MissingLevel = k_i32NoLevel; // the last try couldn't read its file
    bool m_bLevelStarting = false;        // until m_StartEvents are sent
};
