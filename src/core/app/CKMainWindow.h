#pragma once

// The game's one window, and what its events mean to the engine. Main thread only.

namespace platform
{
class Desktop;
}
struct CKAppConfig;

bool CreateMainWindow(CKAppConfig& a_rConfig, platform::Desktop& a_rDesktop);
void DestroyMainWindow(CKAppConfig& a_rConfig);

// The player works with the window. While he doesn't, no frames run.
bool IsApplicationActive();

bool TakeWindowEvent(); // serves one pending event; false: there was none
void WaitForWindowEvent();
void ServeWindowEvents(); // all that are pending, and more until the application is active or shall end
