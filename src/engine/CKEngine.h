#pragma once

// Start, frame and end of the engine.

#include "core/CKTypes.h"

struct CKAppConfig;
class CKGameLoop;

// Starts the managers, loads the game file and starts the game. 1 on success, CKGameLoop::k_i32RendererFailed, or 0 for
// other failures, which standard error has heard of. ShutdownEngine ends it in any case.
i32 InitEngine(CKAppConfig& a_rConfig);
bool IsEngineStarted(); // the game file is loaded
bool TickEngine();      // one frame; false ends the main loop
void ShutdownEngine();
CKGameLoop* GetGameLoop();
