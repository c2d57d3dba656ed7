#pragma once

// What the player has set. The engine applies the first part, the game the second.

#include "platform/InputDevices.h"

#include <array>

class CKBodyIo;

struct CKGameOptions
{
    enum Aspect : i32
    {
        k_4To3,
        k_16To9,
        k_16To10,
        k_OtherAspect,
        k_AspectCount,
    };
    static constexpr f32 k_afAspectRatios[k_AspectCount] = {4.0f / 3.0f, 16.0f / 9.0f, 1.6f, 0.0f}; // 0: the screen's
    static constexpr std::array<u32, 6> k_aui32SpeakerModes = {0, 1, 3, 2, 4, 5}; // as the audio device counts them
    static constexpr f32 k_fNeutralGamma = 0.5f;
    using PadGuid = platform::DeviceId;

    // 96 bytes. A value that no menu can have set leaves the old one.
    void TransferBody(CKBodyIo& a_rIo);

    i32 m_i32Language = 0;
    bool m_bSubtitles = true;
    i32 m_i32SpeakerMode = 0; // in k_aui32SpeakerModes
    i32 m_i32Aspect = k_OtherAspect;
    f32 m_fEffectsVolume = 0.5f;
    f32 m_fSpeechVolume = 0.8f;
    f32 m_fMusicVolume = 0.5f;
    bool m_bVibration = false;
    bool m_bGameFlag1 = false; // mean what the game makes of them
    bool m_bGameFlag2 = false;
    i32 m_i32ScreenShiftX = 0;
    i32 m_i32ScreenShiftY = 0;
    bool m_bQuietSave = true; // saving to the last slot may go without questions and notices

    f32 m_fGamma = k_fNeutralGamma;
    i32 m_i32ScreenWidth = 0; // the video mode
    i32 m_i32ScreenHeight = 0;
    i32 m_i32ScreenDepth = 0;
    u32 m_ui32AntiAliasing = 0;
    PadGuid m_PadGuid1 = {}; // null: the player has no pad
    PadGuid m_PadGuid2 = {};
};
