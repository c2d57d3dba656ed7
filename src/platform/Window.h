#pragma once

#include "platform/Keys.h"

#include <memory>
#include <string>

struct SDL_Window;

namespace platform
{

struct Size
{
    i32 width = 0;
    i32 height = 0;

    bool operator==(const Size&) const = default;
};

// Who serves the window. Called on the main thread only, from Window::TakeEvent.
class WindowEvents
{
public:
    virtual ~WindowEvents() = default;
    virtual void OnSize(Size a_Client) = 0;           // 0 x 0 when minimised
    virtual void OnAppActivation(bool a_bActive) = 0; // a new window sends one at once, focus or not; repeats happen
    virtual void OnCloseRequest() = 0;                // close button, or the system asks the program to end
    virtual void OnKey(Key a_eKey, bool a_bDown) = 0; // repeats while a key is held are left out
};

struct WindowSpec
{
    std::string m_sTitle;
    Size m_Size;
    bool m_bFullScreen = true;
};

// The game's one window. It can carry an OpenGL 3.3 core context with a double buffer, where the system has OpenGL.
// The window is gone before the engine shuts down: a context that outlives it keeps SDL's video part started itself.
class Window
{
public:
    virtual ~Window() = default;
    virtual bool TakeEvent(WindowEvents& a_rSink) = 0; // serves one pending event; false: there was none
    virtual void WaitForEvent() = 0;                   // sleeps until TakeEvent has something
    virtual void ClipCursor(bool a_bClip) = 0;         // to the client area
    virtual Size GetClientSize() const = 0;
    virtual SDL_Window* GetHandle() = 0; // for the platform's own rooms
};

std::unique_ptr<Window> OpenWindow(const WindowSpec& a_rSpec); // null on failure, said on standard error

// Fetches waiting events for a later TakeEvent. A desktop takes a program for dead that doesn't ask for a while. Main
// thread only; without a window it does nothing.
void CollectEvents();

} // namespace platform
