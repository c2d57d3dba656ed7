#pragma once

// Orders the engine's work: start-up and end of the managers, the frame, and the phases of a level.

#include "core/CKBaseObject.h"

#include <atomic>
#include <memory>

class CKMessageBoxBase;
class CKClock;
class CKErrorTable;
class CKGameManagerBase;
class CKGraphic;
class CKInput;
class CKLevel;
class CKLoadingManager;
class CKSavingManager;
class CKServiceManager;
class CKSoundManager;
class CKTrcMessageQueue;

class CKGameLoop : public CKClass<CKGameLoop, CKUpdatableBase, 12, 1>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;
    static constexpr i32 k_i32RendererFailed = 0x10001;

    CKGameLoop();
    ~CKGameLoop() override;

    // 1, k_i32RendererFailed, or 0 for other failures. Shutdown releases whatever was created, also after a failure.
    i32 Init(CKAppConfig& a_rConfig);
    void Shutdown();
    void SetGameManager(CKGameManagerBase* a_pGameManager); // created by the game file, destroyed by Shutdown

    // One frame; false ends the main loop.
    bool RunFrame();
    // One frame without the game, for code that keeps the main thread waiting; false: stop waiting, the game ends.
    bool RunBlockedFrame();

    // The window has gained or lost the focus.
    void SetActive(bool a_bActive);

    // The game ends with one of the next frames, as soon as quitting is allowed. Any thread.
    void RequestQuit() { m_bQuitRequested = true; }
    bool IsQuitRequested() const { return m_bQuitRequested; }
    bool IsQuitting() const { return m_bQuitAllowed && m_bQuitRequested; }
    void SetQuitValue(i32 a_i32QuitValue) { m_i32QuitValue = a_i32QuitValue; }

    // The phases, for the level, the game manager and the managers.
    void RegisterForSave(CKLoadContext a_eSave) override;
    void Notify(u32 a_ui32Kind) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnRestartBegin() override;
    void PrepareEvent() override;
    void OnStopBegin() override;
    void OnLevelStop() override;
    void Freeze() override;
    void Unfreeze() override;
    void OnSectorLoadedEarly(u32 a_ui32Sector) override;
    void OnSectorLoaded(u32 a_ui32Sector) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void OnSectorUnloadedLate(u32 a_ui32Sector) override;

    CKServiceManager* m_pServiceManager = nullptr;
    std::unique_ptr<CKClock> m_pClock;
    CKGraphic* m_pGraphic = nullptr;
    CKInput* m_pInput = nullptr;
    CKSoundManager* m_pSoundManager = nullptr;
    CKLoadingManager* m_pLoadingManager = nullptr;
    CKSavingManager* m_pSavingManager = nullptr;
    CKGameManagerBase* m_pGameManager = nullptr;

    std::atomic<bool> m_bQuitAllowed = true; // cleared while a save is being written
    bool m_bFirstFramePending = false;       // a level has started: the next frame runs the first-frame step
    bool m_bInBlockedFrame = false;          // the last frame was a blocked one
    i32 m_i32QuitValue = 0;

private:
    template <class Phase, class... T>
    void SendToManagers(Phase a_Phase, T... a_Arguments);
    template <class Phase, class... T>
    void SendToAll(Phase a_Phase, T... a_Arguments);
    void RunFirstFrameStep();
    void RunSystemMessages();
    CKMessageBoxBase* ShowSystemMessage() const;

    CKLevel* m_pLevel = nullptr;
    std::unique_ptr<CKTrcMessageQueue> m_pTrcMessageQueue;
    std::unique_ptr<CKErrorTable> m_pErrorTable;
    std::atomic<bool> m_bQuitRequested = false;
    bool m_bActive = false;
    bool m_bFrozenByDeactivation = false;
    f32 m_fVolumeBeforeDeactivation = 0.0f;
};
