#pragma once

// Start, frame and end of the engine.

#include "core/CKTypes.h"

struct CKAppConfig;
class CKGameLoop;

// The core: heap, locator, class registry, core and file manager. The first class registration starts it, before main,
// and it lives as long as the process. Nothing from the heap outlives ShutdownCore.
void InitCoreOnce();
void InitCore();
void ShutdownCore();

// Starts the managers, loads the game file and starts the game. 1 on success, CKGameLoop::k_i32RendererFailed, or 0 for
// other failures, which standard error has heard of. ShutdownEngine ends it in any case.
i32 InitEngine(CKAppConfig& a_rConfig);
bool IsEngineStarted(); // the game file is loaded
bool TickEngine();      // one frame; false ends the main loop
void ShutdownEngine();
CKGameLoop* GetGameLoop();
