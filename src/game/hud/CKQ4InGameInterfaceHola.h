#pragma once

// Spectators at the edges of the picture, who cheer in waves.

#include "platform/gfx/Texture.h"
#include "ui/menu/CKMenuInterfaceBase.h"

class CKSoundList;
class CWidget2dBase;

class CKQ4InGameInterfaceHola : public CKClass<CKQ4InGameInterfaceHola, CKMenuInterfaceBase, 12, 466>
{
public:
    enum Side : u8
    {
        k_Top,
        k_Bottom,
        k_Left,
        k_Right,
        k_SideCount
    };
    static constexpr u32 k_ui32ModeCount = 5;
    struct WaveMode
    {
        void TransferBody(CKBodyIo& a_rIo);

        f32 m_fRiseRate = 1.0f; // radians a second
        f32 m_fSinkRate = 1.0f;
        f32 m_fLaunchInterval = 0.1f; // seconds
        u32 m_ui32Launches = 1;       // in the first mode; in the others, rounds
    };

    CKQ4InGameInterfaceHola();
    void TransferBody(CKBodyIo& a_rIo) override;

    void StartWave(u32 a_ui32Mode);

    std::array<u8, 4> m_aui8SideLimits = {}; // wide pictures: top and bottom, left and right; then the others
    f32 m_fTiltJitter = 0.0f;                // degrees
    f32 m_fDriftSpeed = 0.0f;
    std::array<WaveMode, k_ui32ModeCount> m_aWaveModes;
    std::array<std::vector<CWidget2dBase*>, k_SideCount> m_aapSpectators;
    std::vector<gfx::Ref<gfx::Texture>> m_apTextures; // they take one at random
    CKSoundList* m_pSounds = nullptr;
};
