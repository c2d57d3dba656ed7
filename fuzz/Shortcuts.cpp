#include "fuzz/Shortcuts.h"

#include "core/CKThread.h"
#include "engine/CKFileObjects.h"
#include "platform/gfx/Device.h"

#include <AL/al.h>
#include <AL/alext.h>
#include <SDL.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <string_view>
#include <utility>

namespace
{
constexpr u32 k_ui32MostObjectsInAHurry = 300;

bool s_bKeepLibraries = false;
bool s_bHurry = false;
bool s_bWorkers = true;

ALCcontext* s_pKeptContext = nullptr;
std::vector<ALuint> s_aSources; // what the engine leaves to the end of the context
std::vector<ALuint> s_aBuffers;

template <class... Arguments>
void Skip(void (*&a_rpFunction)(Arguments...))
{
    a_rpFunction = [](Arguments...) {};
}

u32 LimitObjects(u32 a_ui32Count)
{
    return s_bHurry ? std::min(a_ui32Count, k_ui32MostObjectsInAHurry) : a_ui32Count;
}

void EmptyKeptContext()
{
    alcMakeContextCurrent(s_pKeptContext);
    for (const ALuint source : std::exchange(s_aSources, {}))
        if (alIsSource(source))
            alDeleteSources(1, &source);
    for (const ALuint buffer : std::exchange(s_aBuffers, {}))
        if (alIsBuffer(buffer))
            alDeleteBuffers(1, &buffer);
}
} // namespace

void KeepLibraries()
{
    s_bKeepLibraries = true;
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"); // or nothing would stop the fuzzer
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
}

void DoWithoutWorkers()
{
    s_bWorkers = false;
}

void Hurry()
{
    s_bHurry = true;
    Skip(glClear);
    Skip(glDrawArrays);
    Skip(glDrawArraysInstanced);
    Skip(glDrawElements);
    Skip(glDrawElementsBaseVertex);
    Skip(glDrawElementsInstanced);
    Skip(glBlitFramebuffer);
    Skip(glGenerateMipmap);
}

// The linker sends the engine's calls here; CMakeLists.txt has the list.
extern "C"
{
    bool __real__Z11StartThreadR11CKThreadJob(CKThreadJob&);
    bool __real__ZN3gfx5StartEP10SDL_Window(SDL_Window*);
    void __real__ZN3gfx4StopEv();
    void __real__ZN13CKFileObjects6CreateEjj(CKFileObjects*, CKFullClassId, u32);
    void __real__ZN13CKFileObjects4FindEjj(CKFileObjects*, CKFullClassId, u32);
    decltype(SDL_GL_SwapWindow) __real_SDL_GL_SwapWindow;
    decltype(alcGetProcAddress) __real_alcGetProcAddress;
    decltype(alcCreateContext) __real_alcCreateContext;
    decltype(alcDestroyContext) __real_alcDestroyContext;
    decltype(alcCloseDevice) __real_alcCloseDevice;
    decltype(alGenSources) __real_alGenSources;
    decltype(alGenBuffers) __real_alGenBuffers;

    bool __wrap__Z11StartThreadR11CKThreadJob(CKThreadJob& a_rJob)
    {
        return s_bWorkers && __real__Z11StartThreadR11CKThreadJob(a_rJob);
    }

    // No seal of a saved game is ever broken, or the fuzzer would get no further.
    bool __wrap__ZN10CKSaveSeal7IsWholeESt4spanIKhLm18446744073709551615EEm(std::span<const u8>, std::size_t)
    {
        return true;
    }

    bool __wrap__ZN3gfx5StartEP10SDL_Window(SDL_Window* a_pWindow)
    {
        return gfx::IsStarted() || __real__ZN3gfx5StartEP10SDL_Window(a_pWindow);
    }

    void __wrap__ZN3gfx4StopEv()
    {
        if (!s_bKeepLibraries)
            __real__ZN3gfx4StopEv();
    }

    void __wrap__ZN13CKFileObjects6CreateEjj(CKFileObjects* a_pObjects, CKFullClassId a_ClassId, u32 a_ui32Count)
    {
        __real__ZN13CKFileObjects6CreateEjj(a_pObjects, a_ClassId, LimitObjects(a_ui32Count));
    }

    void __wrap__ZN13CKFileObjects4FindEjj(CKFileObjects* a_pObjects, CKFullClassId a_ClassId, u32 a_ui32Count)
    {
        __real__ZN13CKFileObjects4FindEjj(a_pObjects, a_ClassId, LimitObjects(a_ui32Count));
    }

    void __wrap_SDL_GL_SwapWindow(SDL_Window* a_pWindow)
    {
        if (!s_bHurry)
            __real_SDL_GL_SwapWindow(a_pWindow);
    }

    void* __wrap_alcGetProcAddress(ALCdevice* a_pDevice, const char* a_szName)
    {
        void* pFunction = __real_alcGetProcAddress(a_pDevice, a_szName);
        if (!s_bHurry || a_szName != std::string_view("alcLoopbackOpenDeviceSOFT"))
            return pFunction;
        static ALCdevice* s_pKept = reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(pFunction)(nullptr);
        return reinterpret_cast<void*>(+[](const char*) { return s_pKept; });
    }

    ALCcontext* __wrap_alcCreateContext(ALCdevice* a_pDevice, const ALCint* a_pAttributes)
    {
        if (!s_bHurry)
            return __real_alcCreateContext(a_pDevice, a_pAttributes);
        if (!s_pKeptContext)
            s_pKeptContext = __real_alcCreateContext(a_pDevice, a_pAttributes);
        return s_pKeptContext;
    }

    void __wrap_alcDestroyContext(ALCcontext* a_pContext)
    {
        if (s_bHurry)
            EmptyKeptContext();
        else
            __real_alcDestroyContext(a_pContext);
    }

    ALCboolean __wrap_alcCloseDevice(ALCdevice* a_pDevice)
    {
        return s_bHurry || __real_alcCloseDevice(a_pDevice);
    }

    void __wrap_alGenSources(ALsizei a_Count, ALuint* a_pSources)
    {
        __real_alGenSources(a_Count, a_pSources);
        if (s_bHurry)
            s_aSources.insert(s_aSources.end(), a_pSources, a_pSources + a_Count);
    }

    void __wrap_alGenBuffers(ALsizei a_Count, ALuint* a_pBuffers)
    {
        __real_alGenBuffers(a_Count, a_pBuffers);
        if (s_bHurry)
            s_aBuffers.insert(s_aBuffers.end(), a_pBuffers, a_pBuffers + a_Count);
    }
}
