#pragma once

// For the sources of Output only.

#include "platform/audio/Output.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

namespace audio
{

// An open device of the sound library and its context.
struct Output::Device
{
    static std::unique_ptr<Device> OpenSpeakers(); // null without any
    static std::unique_ptr<Device> OpenLoopback();
    Device() = default;
    ~Device();
    Device(const Device&) = delete;
    Device& operator=(const Device&) = delete;

    std::vector<ALCint> GetAttributes(Layout a_eLayout) const;
    void SetLayout(Layout a_eLayout); // what plays goes on
    void SetPaused(bool a_bPaused);
    bool IsLost() const;
    i64 GetMixedTime() const;              // nanoseconds; goes on with each round of mixing
    void Render(std::span<f32> a_aStereo); // loopback only

    ALCdevice* m_pDevice = nullptr;
    ALCcontext* m_pContext = nullptr;
    bool m_bLoopback = false;
};

ALuint NewSource(); // placed relative to the listener

} // namespace audio
