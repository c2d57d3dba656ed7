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

// For code that keeps the main thread waiting, after every turn: serves all window events if asked to, sleeps while the
// application is inactive, and leaves the processor to the workers. On a worker it does nothing.
void PumpMessages(bool a_bServeEvents);

// For long work on the main thread, as often as it likes: collects the window's events for later now and then, or the
// desktop takes the program for dead. On a worker it does nothing.
void KeepWindowAlive();
