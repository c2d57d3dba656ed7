#pragma once

// Start, frame and end of the engine. The core (memory, locator, class registry, core and file manager) exists from the
// first class registration, before main, to the end of the process.

#include "core/CKTypes.h"

struct CKAppConfig;
class CKGameLoop;

void InitCoreOnce();
void InitCore();
void ShutdownCore();

// 1 on success; 0x10001 when the renderer did not start, 0 for other failures.
i32 InitEngine(CKAppConfig& a_rConfig);
// One frame; false ends the main loop.
bool TickEngine();
void ShutdownEngine();
CKGameLoop* GetGameLoop();
