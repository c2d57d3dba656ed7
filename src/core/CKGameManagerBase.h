#pragma once

// The engine's half of the game manager, whose class the game file names: levels and what they remember, pause and end
// of the world, the players' profiles.

#include "core/CKGrowBuffer.h"
#include "core/CKLevel.h"
#include "script/CKEventList.h"

#include <array>

class CKGameSpawnPoint;
class CKGameStructureBase;
class CKGrpBase;
class CKGrpMecaBase;
class CKLocTextAccessor;
class CKMemoryStream;
class CKPadDevice;
class CKPlayerBase;
class CKVideoPlayerBase;
class CNode;

class CKGameManagerBase : public CKClass<CKGameManagerBase, CKUpdatableBase, 12, 47>
{
public:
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
    static constexpr i32 k_i32ProfileCount = 5; // save slots

    u8 IsFileOwned() const override { return 0; }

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

    virtual bool MayContinue() { return true; } // asked in every blocked frame
    virtual bool IsSaveAllowedNow() { return true; }
    virtual bool HasPendingRequest() const;             // levels don't change before it is served
    virtual CNode* GetFocusObject() { return nullptr; } // what the camera follows
    virtual CKVector3 GetFocusPosition(); // the sectors around it are loaded: that object's place, or the view's
    bool SyncCameraTarget();              // true: it followed that already

    // What the input asks of the game, and tells it.
    virtual bool IsInPlay() const { return false; } // the mouse steers, and there is no pointer
    virtual void OnInputAction(u32 a_ui32Kind, u32 a_ui32Command) {}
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
    i32 m_i32ProfileSlot = -1;                     // being saved or loaded; -1: none
    CKGameStructureBase* m_pGameStructure = nullptr;
    std::array<CKPlayerBase*, 2 + k_i32ProfileCount> m_apPlayers = {}; // the one in use, the save slots', a copy
    CKVideoPlayerBase* m_pDefaultLoadingVideo = nullptr;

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

    void LoadFirstLevel();
    void UpdateRequests(const CKTimer& a_rTimer); // once a frame

private:
    static constexpr i32 k_i32StoredLevelCount = 12;
    static constexpr i32 k_i32LevelStateSize = 6144;

    void LoadFirstLanguage();
    bool ChangeLevel();
    void UnloadLevel();
    void FinishLevelChange();
    static void ShowLoadingScreen(CKVideoPlayerBase* a_pVideo);
    CKVideoPlayerBase* FindLevelEntry(i32 a_i32Level) const;

    bool OpenLevelState(CKMemoryStream& a_rStream);
    void RegisterProfiles();

    CKGrowBuffer m_LevelStateBuffer;
    bool m_bLevelStarting = false; // until m_StartEvents are sent
};
