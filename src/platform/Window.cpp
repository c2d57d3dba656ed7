#include "platform/Window.h"

#include <SDL.h>

#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

#include <dlfcn.h>
#include <link.h>

namespace platform
{

static_assert(u16(Key::Up) == SDL_SCANCODE_UP && u16(Key::RightSuper) == SDL_SCANCODE_RGUI);
static_assert(u16(Key::Count) == SDL_NUM_SCANCODES);

namespace
{

// Graphics drivers keep memory to the end of the process. Were their libraries unloaded with the window, it would look
// lost.
void KeepLibrariesLoaded()
{
    std::vector<std::string> names;
    dl_iterate_phdr(
        [](dl_phdr_info* a_pInfo, std::size_t, void* a_pNames)
        {
            static_cast<std::vector<std::string>*>(a_pNames)->emplace_back(a_pInfo->dlpi_name);
            return 0;
        },
        &names);
    for (const std::string& rName : names)
        if (!rName.empty())
            dlopen(rName.c_str(), RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
}

// Somebody has called exit while the window was open, as the display's library does when its server has gone. Whoever
// asks that server to close the window would wait for ever.
bool s_bProcessEnds = false;

class SdlWindow : public Window
{
public:
    SdlWindow() = default;
    SdlWindow(const SdlWindow&) = delete;
    SdlWindow& operator=(const SdlWindow&) = delete;

    ~SdlWindow() override
    {
        if (s_bProcessEnds)
            return;
        KeepLibrariesLoaded();
        if (m_pWindow)
            SDL_DestroyWindow(m_pWindow);
        if (m_bStarted)
            SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    bool Open(const WindowSpec& a_rSpec)
    {
        [[maybe_unused]] static const int s_iToldAtExit = std::atexit([] { s_bProcessEnds = true; });
        // The game decides what a close request does, and serves SIGTERM as one.
        SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");
        SDL_SetHint(SDL_HINT_WINDOWS_NO_CLOSE_ON_ALT_F4, "1");
        SDL_SetHint(SDL_HINT_APP_NAME, a_rSpec.m_sTitle.c_str());
        m_bStarted = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
        if (!m_bStarted)
            return false;
        if (std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen" && !SDL_getenv("SDL_VIDEODRIVER"))
            std::fputs("There is no screen: the game runs unseen. Ctrl+C ends it.\n", stderr);

        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
        const u32 flags = a_rSpec.m_bFullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : SDL_WINDOW_RESIZABLE;
        const auto create = [&](u32 a_ui32Flags)
        {
            return SDL_CreateWindow(a_rSpec.m_sTitle.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                    a_rSpec.m_Size.width, a_rSpec.m_Size.height, a_ui32Flags);
        };
        m_pWindow = create(flags | SDL_WINDOW_OPENGL);
        if (!m_pWindow) // no OpenGL here: graphics will say so
            m_pWindow = create(flags);
        if (!m_pWindow)
            return false;
        SDL_StopTextInput(); // or an input method swallows keys
        if (a_rSpec.m_bFullScreen)
            SDL_ShowCursor(SDL_DISABLE);
        return true;
    }

    bool TakeEvent(WindowEvents& a_rSink) override
    {
        if (!m_bAnnounced) // not every system tells a new window that it has the focus
        {
            m_bAnnounced = true;
            a_rSink.OnAppActivation(true);
            return true;
        }
        SDL_Event event;
        if (!SDL_PollEvent(&event))
            return false;
        switch (event.type)
        {
        case SDL_QUIT:
            a_rSink.OnCloseRequest();
            break;
        case SDL_WINDOWEVENT:
            if (event.window.windowID == SDL_GetWindowID(m_pWindow))
                ServeWindowEvent(event.window, a_rSink);
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            if (event.key.repeat == 0)
                a_rSink.OnKey(Key(event.key.keysym.scancode), event.type == SDL_KEYDOWN);
            break;
        default:
            break;
        }
        return true;
    }

    void WaitForEvent() override
    {
        if (m_bAnnounced)
            SDL_WaitEvent(nullptr);
    }

    void ClipCursor(bool a_bClip) override { SDL_SetWindowMouseGrab(m_pWindow, a_bClip ? SDL_TRUE : SDL_FALSE); }

    Size GetClientSize() const override
    {
        Size size;
        SDL_GetWindowSize(m_pWindow, &size.width, &size.height);
        return size;
    }

    SDL_Window* GetHandle() override { return m_pWindow; }

private:
    void ServeWindowEvent(const SDL_WindowEvent& a_rEvent, WindowEvents& a_rSink)
    {
        switch (a_rEvent.event)
        {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            a_rSink.OnSize({a_rEvent.data1, a_rEvent.data2});
            break;
        case SDL_WINDOWEVENT_MINIMIZED:
            a_rSink.OnSize({0, 0});
            break;
        case SDL_WINDOWEVENT_RESTORED:
            a_rSink.OnSize(GetClientSize());
            break;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
        case SDL_WINDOWEVENT_FOCUS_LOST:
            a_rSink.OnAppActivation(a_rEvent.event == SDL_WINDOWEVENT_FOCUS_GAINED);
            break;
        case SDL_WINDOWEVENT_CLOSE:
            a_rSink.OnCloseRequest();
            break;
        default:
            break;
        }
    }

    SDL_Window* m_pWindow = nullptr;
    bool m_bStarted = false;
    bool m_bAnnounced = false;
};

} // namespace

std::unique_ptr<Window> OpenWindow(const WindowSpec& a_rSpec)
{
    auto pWindow = std::make_unique<SdlWindow>();
    if (pWindow->Open(a_rSpec))
        return pWindow;
    std::fprintf(stderr, "The window can't be opened: %s\n", SDL_GetError());
    return nullptr;
}

void CollectEvents()
{
    if (SDL_WasInit(SDL_INIT_VIDEO))
        SDL_PumpEvents();
}

} // namespace platform
