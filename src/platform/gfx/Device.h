#pragma once

#include "core/CKTypes.h"

#include <array>
#include <optional>
#include <span>

struct SDL_Window;

// The graphics layer. Resources may be made, changed and destroyed on any thread: that never touches OpenGL. What draws
// or shows needs the context, which one thread has at a time; without it those calls do nothing and answer false.
namespace gfx
{

struct Image;

// The window must be able to carry OpenGL 3.3 core. It may be gone before Stop. The main thread starts, has the context
// then, and stops. What outlives Stop is uploaded again after the next Start.
bool Start(SDL_Window* a_pWindow); // says on standard error why not
void Stop();
bool IsStarted();

bool TakeContext(); // false while another thread has it
void GiveContext();
bool HasContext();

void CompilePrograms(); // all shaders now, instead of each in the frame that first needs it

struct Caps
{
    bool m_bLinearFilter = true;
    bool m_bMipMaps = true;
    bool m_bLinearMipMaps = true;
    bool m_bAnySizeTextures = true;
    bool m_bScaledCopy = true;
    bool m_bGammaRamp = true;
    u32 m_ui32ShaderVersion = 3;
    u64 m_ui64TextureMemory = u64(1) << 30;
};
const Caps& GetCaps();

struct VideoMode
{
    i32 m_i32Width = 0;
    i32 m_i32Height = 0;
    i32 m_i32Depth = 32;
    bool m_bExclusive = false;

    bool operator==(const VideoMode&) const = default;
};
std::span<const VideoMode> GetVideoModes(); // the first is the desktop's: the game in a window
u32 GetVideoMode();
bool SetVideoMode(u32 a_ui32Mode);

u32 GetMaxSamples();
u32 GetSamples();
bool SetSamples(u32 a_ui32Samples); // 0: none. Camera rasters follow when a camera next begins, and start empty

using GammaRamp = std::array<std::array<u16, 256>, 3>; // red, green, blue
void SetGammaRamp(const GammaRamp& a_rRamp);           // applied as pictures are shown

std::optional<Image> GetShownPicture(); // the last one, as the player sees it

} // namespace gfx
