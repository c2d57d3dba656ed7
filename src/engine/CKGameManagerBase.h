#pragma once

// The engine's half of the game manager, whose class the game file names: levels and what they remember, pause and end
// of the world, the players' profiles, saved games and options.

#include "core/CKGrowBuffer.h"
#include "engine/CKGameOptions.h"
#include "engine/CKLevel.h"
#include "engine/CKSaveSlotJob.h"
#include "script/CKEventList.h"

#include <array>
#include <optional>
#include <span>

class CKGameSpawnPoint;
class CKGameStructureBase;
class CKGrpBase;
class CKGrpMecaBase;
class CKLocText;
class CKLocTextAccessor;
class CKMemoryStream;
class CKPadDevice;
class CKPlayerBase;
class CKSaveDialog;
class CKVideoPlayerBase;
class CNode;

class CKGameManagerBase : public CKClass<CKGameManagerBase, CKUpdatableBase, 12, 47>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    enum RequestFlag : u32
    {
        k_CheckingSaveDevice = 1 << 0, // no message box may show meanwhile
        k_SaveRequested = 1 << 1,
        k_LoadRequested = 1 << 2,
        k_OptionSaveRequested = 1 << 3,
        k_GameRequested = 1 << 4, // something of the game's own that keeps levels from changing
        k_AllRequests = k_SaveRequested | k_LoadRequested | k_OptionSaveRequested | k_GameRequested,
    };
    static constexpr i32 k_i32NoLevel = -1;
    static constexpr i32 k_i32NoLanguage = -1;
    static constexpr i32 k_i32NoSlot = CKSaveSlotJob::k_i32NoSlot;
    static constexpr i32 k_i32ProfileCount = CKSaveFile::k_i32SlotCount;

    // A slot of a certain save file.
    struct SaveTarget
    {
        CKUniqueId m_FileId;
        i32 m_i32Slot = k_i32NoSlot;
    };
    enum class ProfileMode : u8
    {
        Save,
        Load,
    };
    struct ProfileChoice
    {
        enum Action : i32
        {
            k_Choose,
            k_Erase,
            k_Mark, // the next save goes there
        };
        i32 m_i32Slot = k_i32NoSlot; // none: the player has backed out
        Action m_eAction = k_Choose;
    };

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

    // What the loaded level remembers of itself, kept beside the players' profiles. False when it isn't stored.
    bool StoreLevelState();
    bool RestoreLevelState();
    // Those of all levels, as they lie in a slot of the save file. What isn't set is cleared.
    std::span<const u8> GetLevelStates();
    void SetLevelStates(std::span<const u8> a_aStates);

    // Saved games. The next frame serves a request, and lasts until the player has answered all questions.
    void CheckSaveDevice();          // once, in the first level: applies the saved options, or else the defaults
    void RequestSave(bool a_bQuiet); // quiet only into a slot that is known, and if the options allow it
    void SetSaveFlag(bool a_bQuiet) { m_bSaveConfirmed = a_bQuiet && m_CurrentOptions.m_bQuietSave; }
    // A level's wish to save, which the game may refuse. Automatic: the player hasn't asked for it.
    virtual void RequestSaveIfAllowed(bool a_bAutomatic, bool a_bQuiet) { SetSaveFlag(a_bQuiet); }
    void RequestLoad() { m_ui32RequestFlags |= k_LoadRequested; }
    void RequestOptionSave() { m_ui32RequestFlags |= k_OptionSaveRequested; }
    void ResetSaveState();                      // for a new game
    const CKLocText* GetAltConfirmText() const; // whether to skip a film

    // Options. Menus change the edited ones, which show at once; the current ones are in force, and are saved.
    void SetDefaultOptions(bool a_bWithLanguage);
    void ApplyDefaultOptions(bool a_bWithLanguage);
    void ApplyCurrentOptions() { ApplyOptions(m_CurrentOptions, true); }
    void BeginEditOptions();
    void PreviewEditedOptions() { ApplyOptions(m_EditedOptions, false); }
    void ResetEditedOptions(); // all but the language
    void CommitOptions();
    void CancelOptions() { ApplyCurrentOptions(); }
    void CopyCurrentToEdited() { m_EditedOptions = m_CurrentOptions; }
    void CopyEditedToCurrent() { m_CurrentOptions = m_EditedOptions; }

    void CycleLanguage(bool a_bBackwards);
    void CycleSpeakerMode(bool a_bBackwards);
    void CycleAspect(bool a_bBackwards); // among those that have a video mode; no preview
    static void CyclePadAssignment(CKGameOptions::PadGuid& a_rMine, CKGameOptions::PadGuid& a_rOther,
                                   bool a_bBackwards);
    void ToggleVibration();
    void ToggleSubtitles() { ToggleOption(m_EditedOptions.m_bSubtitles); }
    void ToggleOptionFlag1() { ToggleOption(m_EditedOptions.m_bGameFlag1); }
    void ToggleOptionFlag2() { ToggleOption(m_EditedOptions.m_bGameFlag2); }
    void IncreaseDisplayShiftX() { ShiftDisplay(m_EditedOptions.m_i32ScreenShiftX, 1); }
    void DecreaseDisplayShiftX() { ShiftDisplay(m_EditedOptions.m_i32ScreenShiftX, -1); }
    void IncreaseDisplayShiftY() { ShiftDisplay(m_EditedOptions.m_i32ScreenShiftY, 1); }
    void DecreaseDisplayShiftY() { ShiftDisplay(m_EditedOptions.m_i32ScreenShiftY, -1); }
    // The first video mode of this shape that is fit for playing, from an index on.
    static std::optional<i32> FindDisplayMode(bool a_bBackwards, i32 a_i32Start, i32 a_i32Aspect);
    static i32 GetAspectIndex(i32 a_i32Width, i32 a_i32Height);
    bool IsMenuActionHeld() const; // start or back, which skip a film

    virtual bool MayContinue() { return true; } // asked in every blocked frame
    virtual bool IsSaveAllowedNow() { return true; }
    virtual bool HasPendingRequest() const;             // levels don't change before it is served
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

    u32 m_ui32RequestFlags = 0; // the game adds its own above
    i32 m_i32NumCurrentLevel = k_i32NoLevel;
    i32 m_i32NumNextLevel = k_i32NoLevel;
    i32 m_i32StartTarget = CKLevel::k_i32NoSector; // the next level's first sector
    CKGameStructureBase* m_pGameStructure = nullptr;
    std::array<CKPlayerBase*, 2 + k_i32ProfileCount> m_apPlayers = {}; // the one in use, the save slots', a copy
    CKVideoPlayerBase* m_pDefaultLoadingVideo = nullptr;

    i32 m_i32ProfileSlot = k_i32NoSlot; // being saved or loaded
    SaveTarget m_LastSave;              // or load: further saves go there without the profile screen
    SaveTarget m_PendingSave;           // goes before that, once
    bool m_bSaveConfirmed = false;      // the requested save may be quiet
    CKSaveResult m_i32DeviceCheckResult = CKSaveResult::Unfinished;
    i32 m_i32SavedLanguage = k_i32NoLanguage; // none: no options were read
    CKGameOptions m_CurrentOptions;
    CKGameOptions m_EditedOptions;
    CKGameOptions m_OptionSnapshot; // from when the editing began

    // Of the loaded level:
    CKGrpBase* m_pEnemyGroup = nullptr;
    CKGrpBase* m_pHeroGroup = nullptr;
    CKGrpMecaBase* m_pMecaGroup = nullptr; // mechanisms
    CKGrpBase* m_pBonusGroup = nullptr;
    CKGrpBase* m_pLevelGroup = nullptr;
    CKEventList m_StartEvents; // on the first frame after a start
    CKEventList m_RestartEvents;
    CKLocTextAccessor* m_pConfirmAccessor = nullptr; // whether to save; whether to skip a film

protected:
    virtual CKFullClassId GetPlayerClassId() const = 0;
    virtual CKFullClassId GetGameStructureClassId() const = 0;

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

    virtual void FillDefaultOptions(bool a_bWithLanguage); // into the edited ones; the game's own come first
    virtual void ApplyGameOptions(CKGameOptions& a_rOptions, bool a_bFinal) {}

    void LoadFirstLevel();
    void UpdateRequests(const CKTimer& a_rTimer); // once a frame

private:
    struct SaveSequence;

    void LoadFirstLanguage();
    bool ChangeLevel();
    void UnloadLevel();
    void EnterNextLevel();
    void FinishLevelChange();
    static void ShowLoadingScreen(CKVideoPlayerBase* a_pVideo);
    CKVideoPlayerBase* FindLevelEntry(i32 a_i32Level) const;

    bool OpenLevelState(CKMemoryStream& a_rStream);
    void RegisterProfiles();
    void UpdateProfiles();

    void ServeFileRequests();
    void ProcessSaveRequest();
    void ProcessLoadRequest();
    void ProcessOptionSave();
    CKSaveResult RunSaveSequence(const CKSaveDialog& a_rDialog);
    CKSaveResult TrySave(SaveSequence& a_rSequence);
    CKSaveResult SaveToChosenSlot(SaveSequence& a_rSequence, const CKSaveSlotJob& a_rProbe);
    CKSaveResult SaveToSlot(const SaveSequence& a_rSequence, i32 a_i32Slot);
    void EndSaveSelection(SaveSequence& a_rSequence);
    CKSaveResult RunLoadSequence(const CKSaveDialog& a_rDialog);
    CKSaveResult TryLoad(const CKSaveDialog& a_rDialog);
    ProfileChoice WaitForProfileChoice(ProfileMode a_eMode);
    CKSaveResult TransferSlot(CKSaveSlotJob::Operation a_eOperation, i32 a_i32Slot, bool a_bQuiet);
    void EraseProfile(i32 a_i32Slot);

    void ApplyOptions(CKGameOptions& a_rOptions, bool a_bFinal);
    void TransferOptions(CKBodyIo& a_rIo);
    void ToggleOption(bool& a_rbOption);
    void ShiftDisplay(i32& a_ri32Shift, i32 a_i32Steps);

    CKGrowBuffer m_LevelStateBuffer;
    i32 m_i32MissingLevel = k_i32NoLevel; // the last try couldn't read its file
    bool m_bLevelStarting = false;        // until m_StartEvents are sent
};
