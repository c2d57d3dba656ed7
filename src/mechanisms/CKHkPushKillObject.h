#pragma once

// A saw, or whatever else goes to and fro and hurts who gets into its way. Switched off, it ends its round, runs down
// and is drawn in; its axes are those of the place where the level has put it.

#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

#include <array>
#include <vector>

class CKBoundingVolumeBase;
class CKCameraTrackBase;
class CKParticlesEffectFxData;
class CKParticlesEffectNodeFx;
class CKSoundList;
class CKSparkFxData;
class CKSparkNodeFx;
struct CKHitQuery;

class CKHkPushKillObject : public CKClass<CKHkPushKillObject, CKHkMecaBase, 2, 53>
{
public:
    static constexpr u32 k_ui32IsOn = 152; // a condition
    enum Sound : u32
    {
        k_MovesSound, // in or out
        k_RunsSound,
        k_StrikesSound,
    };
    enum StartOption : u8
    {
        k_OnWhenUndone = 1 << 0, // by the game's progress
        k_OnWhenDone = 1 << 1,
        k_ThrowsAside = 1 << 2, // out of its way: between walls it would strike him again and again
    };
    struct Key
    {
        void TransferBody(CKBodyIo& a_rIo);

        f32 m_fTime = 0.0f;
        f32 m_fOffset = 0.0f;
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void UnloadMecaData() override { m_aKeys.clear(); }
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void SetEnabled(bool a_bDone) override;
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void AttachSounds(CNode* a_pNode) override;
    void Update(const CKTimer& a_rTimer) override;

    bool IsEnabled() const { return m_bEnabled; }
    bool IsCycling() const { return m_fCycleTime != 0.0f; }
    bool IsDrawnIn() const; // nobody sees it
    f32 GetOffset() const { return m_fOffset; }

    // --- From the level's file. Axes are 0 right, 1 up, 2 at.
    CKSoundList* m_pSounds = nullptr;
    CKCameraTrackBase* m_pHitCamera = nullptr; // shows a blow, for a moment
    f32 m_fHitCameraBlend = 0.5f;
    CKSparkFxData* m_pSparkFxData = nullptr; // these two leave the end that goes ahead
    CKParticlesEffectFxData* m_pParticlesFxData = nullptr;
    CKParticlesEffectFxData* m_pHitParticlesFxData = nullptr; // at the hero
    CKFxDataBase* m_pHitFxData = nullptr;
    CKBoundingVolumeBase* m_pKillVolume = nullptr;
    std::array<f32, 3> m_afEndDistances = {}; // from its middle, by axis
    CKEventList m_HitEvents;
    u8 m_ui8Damage = 1;
    std::array<f32, 3> m_afKnockBack = {1.0f, 3.0f, 5.0f}; // how it is braked, up, speed
    bool m_bSpins = false;                                 // about its at
    f32 m_fSpinMaxSpeed = 720.0f;                          // degrees a second
    f32 m_fSpinAcceleration = 720.0f;
    u8 m_ui8CycleAxis = 0;
    std::vector<Key> m_aKeys; // the last one's time is that of a round
    f32 m_fRampStart = 0.0f;  // between these two offsets it whines high; close to them it labours
    f32 m_fRampEnd = 0.0f;
    f32 m_fRampFraction = 0.25f; // that counts as close
    f32 m_fLowPitch = 0.8f;
    f32 m_fPitch = 1.3f;
    u8 m_ui8TravelAxis = 1;
    f32 m_fTravelDistance = 0.0f; // so far it is drawn in
    f32 m_fTravelSpeed = 2.0f;
    f32 m_fTravelAcceleration = 4.0f;
    u8 m_ui8StartOptions = k_OnWhenUndone;

private:
    CKVector3 GetAxis(u32 a_ui32Axis) const;
    void Reset();
    void SetVolumeOn(bool a_bOn);
    void Place();
    bool UpdateSpin(f32 a_fSeconds); // true: it may go on
    void UpdateTravel(f32 a_fSeconds);
    void UpdateCycle(f32 a_fSeconds);
    f32 FindOffset() const;
    void Whine();
    void ShowRun();
    void EndRun();
    void Strike(CKHitQuery& a_rHit);
    void LeaveCamera();

    bool m_bEnabled = false;
    bool m_bVolumeOn = false;
    CKMatrix m_Home;
    CKSparkNodeFx* m_pSparkFx = nullptr;
    CKParticlesEffectNodeFx* m_pParticlesFx = nullptr;
    f32 m_fCameraTime = 0.0f; // while it holds the view
    f32 m_fHighPitch = 1.0f;
    f32 m_fCycleTime = 0.0f;
    f32 m_fPreviousOffset = 0.0f;
    f32 m_fOffset = 0.0f;
    f32 m_fSpinAngle = 0.0f;
    f32 m_fSpinSpeed = 0.0f;
    f32 m_fTravelOffset = 0.0f; // 0: in its place
    f32 m_fTravelCurrentSpeed = 0.0f;
};
