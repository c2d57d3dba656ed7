#pragma once

// The potion of a level: how long it works, and all that is seen, heard and felt of it. A cloud swells around the first
// hero, who raises his bottle, and collapses around him; the ground shakes, those near him are thrown back, and it
// thunders until the potion has worn off. Whenever that is, everything is given back.

#include "engine/CKGrpBase.h"
#include "events/CKEventList.h"
#include "fx/effects/CKElectricArcFx.h"
#include "fx/screen/CKDistortionFx.h"
#include "fx/screen/CKFlashFx.h"

class CAnimationDictionary;
class CKBoundingVolumeBase;
class CKDynamicBoundingSphere;
class CKHeroAccess;
class CKQuakeCameraLauncher;
class CKSoundList;
class CKVibrationData;
class CParticlesNodeFx;

class CKGrpQ4LevelPotion : public CKClass<CKGrpQ4LevelPotion, CKGrpTreeBase, 4, 35>
{
public:
    static constexpr u16 k_MsgEnd = 0x2664;
    static constexpr u32 k_ui32IsActive = 20; // a condition for scripts

    CKGrpQ4LevelPotion();
    void TransferBody(CKBodyIo& a_rIo) override;
    bool IsTopGroup() const override { return true; }
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnLevelStop() override; // also when somebody wants it to end
    void Update(const CKTimer& a_rTimer) override;

    bool StartEffect(); // false: one works already
    bool IsActive() const { return m_bActive; }
    f32 GetRatio() const; // of its time that is over: 0 to 1

    bool m_bActive = false;
    bool m_bGrantsTwister = false; // as long as it works, also to who hasn't learned it

    // --- From the level's file
    f32 m_fRearmTime = 1.0f; // until another one may begin although this one works
    f32 m_fDuration = 40.0f;
    f32 m_fWarnTime = 4.0f;
    CKEventList m_EndEvents;
    CParticlesNodeFx* m_pFlashParticles = nullptr; // these two hang from the hero
    CParticlesNodeFx* m_pCloudParticles = nullptr;
    CKQuakeCameraLauncher* m_pQuake = nullptr;
    CKFlashFxData m_EndFlash;
    CKFlashFxData m_StartFlash;
    CKElectricArcFxData m_ArcData;
    CKDistortionFxData m_DistortionData;
    f32 m_fFlashHeight = 8.0f;
    f32 m_fArcTime = 2.5f;
    f32 m_fFlashInterval = 2.5f;
    f32 m_fSphereMaxRadius = 6.0f;
    f32 m_fSphereGrowth = 8.0f; // metres a second
    f32 m_fCloudHoldTime = 1.2f;
    f32 m_fCloudShrinkRate = 4.0f;
    f32 m_fCloudSizeAmp = 3.0f;
    f32 m_fCloudParticleSizeAmp = 1.5f;
    f32 m_fCloudBaseSize = 0.3f;
    f32 m_fCloudBaseParticleSize = 0.2f;
    CParticlesNodeFx* m_pStepNode = nullptr; // a burst at the hero's chest
    std::array<f32, 2> m_afStepDelays = {0.5f, 0.6f};
    std::array<CParticlesNodeFx*, 2> m_apAura = {};
    std::array<f32, 2> m_afAuraHeight = {0.2f, 1.0f};
    CKVibrationData* m_pVibration = nullptr;
    CKDynamicBoundingSphere* m_pSphere = nullptr; // throws back who is around him
    f32 m_fQuakeDelay = 0.2f;
    CKSoundList* m_pSounds = nullptr; // by Sound
    f32 m_fCrackleMaxInterval = 3.0f;
    CAnimationDictionary* m_pHeroAnimation = nullptr;
    u8 m_ui8WeatherPreset = 0;

private:
    enum Sound : u32
    {
        k_StartSound,
        k_CrackleSound,
        k_StormSound,
        k_CloudSound,
        k_StepSound,
        k_WarningSound,
        k_SoundCount = 7,
    };
    enum class Stage : u8
    {
        CloudSwells,
        CloudCollapses,
        Steps,
        Storm,
    };
    enum class Wave : u8
    {
        None,
        Waits,
        Grows,
    };

    static CKHeroAccess* GetDrinker(); // null when he isn't there
    static CKVector3 GetDrinkerPosition();
    void PlaySound(Sound a_eSound, bool a_bLoop = false, bool a_bAgain = false) const;
    void StopSounds() const;
    void PlayEffect(CKFxDataBase& a_rData);

    void StartPotion();
    void EndPotion();
    void CleanUp();
    void Reset();

    void StrikeArc();
    void UpdateArc(f32 a_fSeconds);
    void SetCloudSize(f32 a_fSize, f32 a_fParticleSize) const;
    void UpdateCloud(f32 a_fSeconds);
    void CollapseCloud(f32 a_fSeconds);
    void SetAura(bool a_bOn);
    void AttachHero();
    void DetachHero();
    void UpdateHero(f32 a_fSeconds);
    void BeginStep(u8 a_ui8Step);
    void UpdateSteps(f32 a_fSeconds);
    void UpdateWave(f32 a_fSeconds);
    void EndWave();
    void Thunder(f32 a_fSeconds);
    void PlaceSphere(f32 a_fRadius) const;

    f32 m_fSinceLastTime = 0.0f;
    f32 m_fElapsed = 0.0f;
    Stage m_eStage = Stage::CloudSwells;
    Wave m_eWave = Wave::None;
    bool m_bHeroAttached = false;
    bool m_bAuraOn = false;
    CKElectricArcNodeFx* m_pArc = nullptr;
    f32 m_fArcTimeLeft = 0.0f;
    f32 m_fCloudTimer = 0.0f;
    f32 m_fFlashTimer = 0.0f;
    f32 m_fCrackleTimer = 0.0f;
    u8 m_ui8Step = 0;
    f32 m_fStepTimer = 0.0f;
    f32 m_fQuakeTimer = 0.0f;
    f32 m_fSphereRadius = 0.0f;
};
