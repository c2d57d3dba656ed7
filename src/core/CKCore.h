#pragma once

// The core: heap, locator, class registry and file manager. The first class registration starts it, before main, and it
// lives as long as the process. Nothing from the heap outlives ShutdownCore.

void InitCore(); // once; further calls do nothing
void ShutdownCore();
