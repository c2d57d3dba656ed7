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
    enum Wave : u8
    {
        k_Single, // here and there
        k_AlongBottom,
        k_AlongSides,
        k_AlongTopAndBottom,
        k_Around,
        k_WaveCount
    };
    static constexpr u32 k_ui32Cheers = 5;
    struct WaveMode
    {
        void TransferBody(CKBodyIo& a_rIo);

        f32 m_fRiseRate = 1.0f; // radians a second
        f32 m_fSinkRate = 1.0f;
        f32 m_fLaunchInterval = 0.1f; // seconds
        u32 m_ui32Launches = 1;       // of single ones; in the others, rounds
    };

    CKQ4InGameInterfaceHola();
    void TransferBody(CKBodyIo& a_rIo) override;
    void CheckLinks() override;
    void ResetLayout() override;
    bool ResumeFlash(bool a_bResume) override; // a wave ends with a pause
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;

    void StartWave(u32 a_ui32Wave);
    void StopWave();
    bool IsWaving() const { return m_bWaving; }

    std::array<u8, 4> m_aui8SideLimits = {}; // wide pictures: top and bottom, left and right; then the others
    f32 m_fTiltJitter = 0.0f;                // degrees
    f32 m_fDriftSpeed = 0.0f;                // heights of the picture a second, for each degree
    std::array<WaveMode, k_WaveCount> m_aWaveModes;
    std::array<std::vector<CWidget2dBase*>, k_SideCount> m_aapSpectators; // their places are their middles
    std::vector<gfx::Ref<gfx::Texture>> m_apTextures;                     // they take one at random
    CKSoundList* m_pSounds = nullptr;                                     // one for each wave, then cheers

private:
    struct Spectator
    {
        enum class State : u8
        {
            Resting,
            Rising,
            Sinking,
        };

        bool IsResting() const { return m_eState == State::Resting; }
        void Advance(f32 a_fSeconds, const WaveMode& a_rMode);
        f32 GetHeight() const; // 0 to 1: fully in the picture

        State m_eState = State::Resting;
        f32 m_fPhase = 0.0f; // of a rise or a fall: up to a quarter of a circle
        f32 m_fTilt = 0.0f;  // degrees
        f32 m_fDrift = 0.0f; // along the side
    };
    static constexpr u32 k_ui32None = ~0u;

    void ForgetWave();
    u32 GetVisibleCount(u32 a_ui32Side) const;
    bool IsOver() const;
    void LaunchNext();
    void LaunchNextOf(u32 a_ui32Side);
    u32 PassOn(u32 a_ui32Side);
    void BeginSide(u32 a_ui32Side);
    bool LaunchAnywhere(); // false: nobody was found
    void Launch(u32 a_ui32Side, u32 a_ui32Place);
    void MoveSpectators(f32 a_fSeconds);
    void ShowSpectator(u32 a_ui32Side, u32 a_ui32Place);

    std::array<std::vector<Spectator>, k_SideCount> m_aaSpectators;
    std::array<u32, k_SideCount> m_aui32Last = {}; // where the wave is; k_ui32None: not on that side
    u32 m_ui32Wave = 0;
    u32 m_ui32Count = 0; // launches or rounds
    f32 m_fUntilNext = 0.0f;
    bool m_bWaving = false;
};
