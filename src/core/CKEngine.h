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

// 1 on success; 0x10001 when the renderer did not start, 0 for other failures. ShutdownEngine ends it in any case.
i32 InitEngine(CKAppConfig& a_rConfig);
bool IsEngineStarted();
bool TickEngine(); // one frame; false ends the main loop
void ShutdownEngine();
CKGameLoop* GetGameLoop();
