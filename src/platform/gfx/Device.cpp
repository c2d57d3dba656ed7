#include "platform/gfx/Device.h"

#include "platform/gfx/Gl.h"
#include "platform/gfx/Image.h"
#include "platform/gfx/PointLight.h"
#include "platform/gfx/Shading.h"
#include "platform/gfx/Show.h"

#include <SDL.h>

#include <algorithm>
#include <cstdio>

namespace gfx
{

namespace
{

constexpr int k_iVersion = 33;
constexpr int k_iRefreshRate = 60; // the most that a full-screen mode is given

struct Device
{
    SDL_Window* m_pWindow = nullptr;
    u32 m_ui32WindowId = 0;
    u32 m_ui32WindowFlags = 0; // how it fills the screen in the first mode
    SDL_GLContext m_pContext = nullptr;
    bool m_bVideo = false;
    bool m_bLibrary = false;
    Caps m_Caps;
    std::vector<VideoMode> m_aModes;
    u32 m_ui32Mode = 0;
    u32 m_ui32MaxSamples = 0;
};
Device s_Device;
u32 s_ui32LastDevice = 0;
std::atomic<u32> s_ui32Samples = 0;
std::atomic<bool> s_bContextTaken = false;
thread_local bool s_bHasContext = false;

bool Fail(const char* a_szWhat, const char* a_szWhy)
{
    std::fprintf(stderr, "graphics: %s: %s\n", a_szWhat, a_szWhy);
    return false;
}

VideoMode ToVideoMode(const SDL_DisplayMode& a_rMode, bool a_bExclusive)
{
    return {a_rMode.w, a_rMode.h, i32(8 * SDL_BYTESPERPIXEL(a_rMode.format)), a_bExclusive};
}

// Calls with every mode of the window's display, the smallest first.
template <class F>
void ForEachDisplayMode(F a_Call)
{
    int display = std::max(SDL_GetWindowDisplayIndex(s_Device.m_pWindow), 0);
    for (int i = SDL_GetNumDisplayModes(display) - 1; i >= 0; --i)
    {
        SDL_DisplayMode mode;
        if (SDL_GetDisplayMode(display, i, &mode) == 0 && mode.w > 0) // no screen: one mode without a size
            a_Call(mode);
    }
}

void ListVideoModes()
{
    SDL_DisplayMode desktop = {};
    SDL_GetDesktopDisplayMode(std::max(SDL_GetWindowDisplayIndex(s_Device.m_pWindow), 0), &desktop);
    s_Device.m_aModes = {ToVideoMode(desktop, false)};
    ForEachDisplayMode(
        [](const SDL_DisplayMode& a_rMode)
        {
            VideoMode mode = ToVideoMode(a_rMode, true);
            if (std::find(s_Device.m_aModes.begin(), s_Device.m_aModes.end(), mode) == s_Device.m_aModes.end())
                s_Device.m_aModes.push_back(mode);
        });
}

bool Open(SDL_Window* a_pWindow)
{
    s_Device.m_pWindow = a_pWindow;
    s_Device.m_ui32WindowId = SDL_GetWindowID(a_pWindow);
    s_Device.m_ui32WindowFlags = SDL_GetWindowFlags(a_pWindow) & SDL_WINDOW_FULLSCREEN_DESKTOP;
    // Holds of its own, so that the context can go after the window.
    s_Device.m_bVideo = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    s_Device.m_bLibrary = s_Device.m_bVideo && SDL_GL_LoadLibrary(nullptr) == 0;
    if (!s_Device.m_bLibrary)
        return Fail("no OpenGL", SDL_GetError());
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, k_iVersion / 10);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, k_iVersion % 10);
    s_Device.m_pContext = SDL_GL_CreateContext(a_pWindow);
    if (!s_Device.m_pContext)
        return Fail("no OpenGL 3.3", SDL_GetError());
    if (epoxy_gl_version() < k_iVersion)
        return Fail("OpenGL 3.3 is needed", reinterpret_cast<const char*>(glGetString(GL_VERSION)));
    return true;
}

} // namespace

bool Start(SDL_Window* a_pWindow)
{
    if (IsStarted())
        return false;
    if (!a_pWindow || !Open(a_pWindow))
    {
        Stop();
        return false;
    }
    s_bContextTaken = true;
    s_bHasContext = true;
    gl::Open(++s_ui32LastDevice);
    if (SDL_GL_SetSwapInterval(-1) != 0) // late pictures don't wait for the next turn, where the driver can
        SDL_GL_SetSwapInterval(1);
    GLint samples = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &samples);
    s_Device.m_ui32MaxSamples = u32(std::max(samples, 0));
    ListVideoModes();
    return true;
}

void Stop()
{
    if (IsStarted())
    {
        CloseShow();
        ClosePointLights();
        shading::Close();
        gl::Close();
    }
    if (s_Device.m_pContext)
        SDL_GL_DeleteContext(s_Device.m_pContext);
    if (s_Device.m_bLibrary)
        SDL_GL_UnloadLibrary();
    if (s_Device.m_bVideo)
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    s_Device = {};
    s_ui32Samples = 0;
    s_bContextTaken = false;
    s_bHasContext = false;
}

bool IsStarted()
{
    return gl::GetDevice() != 0;
}

bool TakeContext()
{
    if (HasContext())
        return true;
    if (!IsStarted() || s_bContextTaken.exchange(true, std::memory_order_acquire))
        return false;
    s_bHasContext = gl::GetWindow() && SDL_GL_MakeCurrent(s_Device.m_pWindow, s_Device.m_pContext) == 0;
    if (!s_bHasContext)
        s_bContextTaken.store(false, std::memory_order_release);
    return s_bHasContext;
}

void GiveContext()
{
    if (!s_bHasContext)
        return;
    if (gl::GetWindow())
        SDL_GL_MakeCurrent(s_Device.m_pWindow, nullptr);
    SDL_TLSCleanup(); // the thread may not be one of SDL's, which would do it at its end
    s_bHasContext = false;
    s_bContextTaken.store(false, std::memory_order_release);
}

bool HasContext()
{
    // A window that goes takes the context off its thread.
    return s_bHasContext && SDL_GL_GetCurrentContext() == s_Device.m_pContext;
}

SDL_Window* gl::GetWindow()
{
    return s_Device.m_pWindow && SDL_GetWindowFromID(s_Device.m_ui32WindowId) ? s_Device.m_pWindow : nullptr;
}

const Caps& GetCaps()
{
    return s_Device.m_Caps;
}

std::span<const VideoMode> GetVideoModes()
{
    return s_Device.m_aModes;
}

u32 GetVideoMode()
{
    return s_Device.m_ui32Mode;
}

bool SetVideoMode(u32 a_ui32Mode)
{
    SDL_Window* pWindow = gl::GetWindow();
    if (!pWindow || a_ui32Mode >= s_Device.m_aModes.size())
        return false;
    if (a_ui32Mode == s_Device.m_ui32Mode)
        return true;
    u32 flags = s_Device.m_ui32WindowFlags;
    if (a_ui32Mode > 0)
    {
        // The highest rate that isn't above the wanted one, else the lowest.
        SDL_DisplayMode best = {};
        ForEachDisplayMode(
            [&best, &rWanted = s_Device.m_aModes[a_ui32Mode]](const SDL_DisplayMode& a_rMode)
            {
                if (ToVideoMode(a_rMode, true) != rWanted)
                    return;
                bool fits = a_rMode.refresh_rate <= k_iRefreshRate;
                bool bestFits = best.refresh_rate <= k_iRefreshRate;
                bool higher = a_rMode.refresh_rate > best.refresh_rate;
                if (!best.w || (fits ? higher || !bestFits : !bestFits && !higher))
                    best = a_rMode;
            });
        if (SDL_SetWindowDisplayMode(pWindow, &best) != 0)
            return false;
        flags = SDL_WINDOW_FULLSCREEN;
    }
    // From one exclusive mode to another the display only switches on the way into full screen.
    if (s_Device.m_ui32Mode > 0 && a_ui32Mode > 0)
        SDL_SetWindowFullscreen(pWindow, 0);
    if (SDL_SetWindowFullscreen(pWindow, flags) != 0)
        return false;
    s_Device.m_ui32Mode = a_ui32Mode;
    return true;
}

u32 GetMaxSamples()
{
    return s_Device.m_ui32MaxSamples;
}

u32 GetSamples()
{
    return s_ui32Samples;
}

bool SetSamples(u32 a_ui32Samples)
{
    if (!IsStarted() || a_ui32Samples > s_Device.m_ui32MaxSamples)
        return false;
    s_ui32Samples = a_ui32Samples;
    return true;
}

} // namespace gfx
