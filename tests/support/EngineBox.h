#pragma once

// The engine in a box: the real game loop with an offscreen window, silent sound and a clock that the test turns by
// hand. Memory, class registry and file manager live as long as the process; each box starts and stops what stands
// above them.

#include "core/CKBaseObject.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKPlayerBase.h"
#include "engine/CLocManager.h"
#include "engine/app/CKAppConfig.h"
#include "platform/TimeSource.h"
#include "platform/Window.h"
#include "platform/gfx/Image.h"
#include "tests/support/TempFolder.h"

#include <atomic>
#include <memory>

class CKGameLoop;

// Time passes when the test says so, or when somebody sleeps.
class TestTime : public platform::TimeSource
{
public:
    TestTime() { platform::SetTimeSource(this); }
    ~TestTime() { platform::SetTimeSource(nullptr); }

    i64 GetNanoseconds() override { return m_i64Nanoseconds; }
    void SleepMs(u32 a_ui32Ms) override;
    void Pass(f64 a_fSeconds) { m_i64Nanoseconds += static_cast<i64>(a_fSeconds * 1e9); }

private:
    std::atomic<i64> m_i64Nanoseconds = 0;
};

class EmptyGameStructure : public CKClass<EmptyGameStructure, CKGameStructureBase, 12, 2044>
{
};

// A game that does nothing.
class EmptyGame : public CKClass<EmptyGame, CKGameManagerBase, 12, 2047>
{
protected:
    CKFullClassId GetPlayerClassId() const override { return CKDefaultPlayer::k_FullClassId; }
    CKFullClassId GetGameStructureClassId() const override { return EmptyGameStructure::k_FullClassId; }
};

class EngineBox
{
public:
    static constexpr f64 k_fFrameTime = 1.0 / 64.0; // exact in every float

    // 0: the game file brings the game manager.
    explicit EngineBox(CKFullClassId a_GameManager = EmptyGame::k_FullClassId, platform::Size a_Window = {320, 240});
    ~EngineBox();
    EngineBox(const EngineBox&) = delete;
    EngineBox& operator=(const EngineBox&) = delete;

    // A new engine in the same window, with the same documents.
    void Restart(CKFullClassId a_GameManager);

    CKGameLoop& Loop() { return *m_pGameLoop; }
    // Serves what Hands.h did, lets a frame's time pass and runs the frame. False: the main loop would end.
    bool StepFrame(f64 a_fSeconds = k_fFrameTime);
    void Play(f32 a_fSeconds); // in such frames
    // What the player sees: the last picture that was shown.
    gfx::Image GetPicture() const;

    TestTime m_Time;
    CKAppConfig m_Config;
    CLocManager m_Texts;
    const TempFolder m_Documents{"EngineBox"}; // saved games go here

private:
    void StartEngine(CKFullClassId a_GameManager);
    void StopEngine();

    CKAppConfig* m_pProgramConfig = nullptr;
    CKGameLoop* m_pGameLoop = nullptr;
};
