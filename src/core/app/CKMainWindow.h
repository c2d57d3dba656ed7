#pragma once

// The game's one window, and what its events mean to the engine. Main thread only.

namespace platform
{
class Desktop;
}
struct CKAppConfig;

bool CreateMainWindow(CKAppConfig& a_rConfig, platform::Desktop& a_rDesktop);
void DestroyMainWindow(CKAppConfig& a_rConfig);

void TakeWindowEvents(); // serves all that are pending
// The same; then, while the player is away from the window, the program sleeps until they return or ask it to end.
void ServeWindowEvents();
