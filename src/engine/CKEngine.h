#pragma once

// Start, frame and end of the engine.

#include "core/CKTypes.h"

#include <string>

struct CKAppConfig;
class CKGameLoop;

constexpr i32 k_i32GameFileFailed = -1;

// Starts the managers, loads the game file and starts the game. 1 on success, CKGameLoop::k_i32RendererFailed,
// k_i32GameFileFailed, or 0 for other failures. ShutdownEngine ends it in any case.
i32 InitEngine(CKAppConfig& a_rConfig);
const std::string& GetBadFile(); // that the game couldn't start with, and what is wrong with it
bool IsEngineStarted();          // the game file is loaded
bool TickEngine();               // one frame; false ends the main loop
void ShutdownEngine();
CKGameLoop* GetGameLoop();
