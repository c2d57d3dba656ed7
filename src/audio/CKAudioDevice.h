#pragma once

// The sound output and its overall volume.

#include "core/CKTypes.h"

#include <algorithm>

class CKAudioDevice
{
public:
    f32 GetMasterVolume() const { return m_fMasterVolume; }
    void SetMasterVolume(f32 a_fVolume) { m_fMasterVolume = std::clamp(a_fVolume, 0.0f, 1.0f); }

private:
    f32 m_fMasterVolume = 1.0f;
};
