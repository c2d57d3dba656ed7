#pragma once

// A blast: noise, shaken view and pad, a sphere that strikes whoever it reaches, and a list of further effects, each
// at its own time.

#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"
#include "fx/effects/CKBlastSphere.h"
#include "fx/particles/CKParticleSettings.h"

#include <optional>
#include <vector>

class CKProjectileAccessor;
class CKProjectileTypeBase;
class CKQuakeCameraLauncher;
class CKShockWaveFxData;
class CKSoundList;
class CKSrvFxParticlesAccessor;
class CKVibrationData;

struct CKExplosionEmitter
{
    void TransferBody(CKBodyIo& a_rIo);

    enum class Kind : u32
    {
        Particles,
        Projectiles,
        ShockWave,
        Sparks,
        Effect,
        OtherEffect, // the same
    };

    Kind m_eKind = Kind::Particles;
    f32 m_fStartTime = 0.0f;
    CKParticleSettings m_Particles;

    i32 m_i32Count = 10; // of projectiles
    f32 m_fSpeed = 5.0f;
    f32 m_fSpeedSpread = 1.0f;
    CKVector3 m_vDirection = k_vWorldUp;
    CKVector3 m_vDirectionSpread;

    CKFxDataBase* m_pFxData = nullptr; // from ShockWave on
};

class CKExplosionFxData : public CKClass<CKExplosionFxData, CKFxDataBase, 12, 106>
{
public:
    enum ExplosionFlag : u8
    {
        k_OwnAxes = 1 << 1, // directions of projectiles turn with the explosion
    };
    static constexpr u16 k_MsgPlayAtObject = 0x1B02; // with a game object; k_MsgPlay brings a marker

    void Unload() override { m_aEmitters.clear(); }
    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;

    // The number by which those who are hit know the attack. False without a shock wave, which carries it.
    bool SetShockWaveVolumeValue(u32 a_ui32Value);
    CKShockWaveFxData* FindShockWave() const;
    u32 GetVolumeValue() const; // 0 without a shock wave
    void SetPad(u8 a_ui8Pad);   // that it is felt in, as CKVibrationData has it

    f32 m_fDuration = 0.6f;
    f32 m_fRadiusMargin = 0.3f; // the sphere strikes until it is this much smaller than its largest
    f32 m_fGrowthRate = 6.0f;
    f32 m_fMaxRadius = 3.0f;
    u8 m_ui8ExplosionFlags = 0;
    CKSoundList* m_pSoundList = nullptr; // its first one
    CKVibrationData* m_pVibration = nullptr;
    std::vector<CKExplosionEmitter> m_aEmitters;

private:
    void PlayAt(const CKMatrix& a_rMatrix);
};

class CKExplosionNodeFx : public CKClass<CKExplosionNodeFx, CKNodeFxBase, 12, 105>
{
public:
    // What an emitter of the data needs of the level; by its place in their list, and of the same kind.
    struct Slot
    {
        void TransferBody(CKBodyIo& a_rIo);

        CKExplosionEmitter::Kind m_eKind = CKExplosionEmitter::Kind::Particles;
        CKSrvFxParticlesAccessor* m_pParticles = nullptr;
        CKProjectileAccessor* m_pProjectiles = nullptr;
        bool m_bFired = false;
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void Prepare() override;
    void Stop() override;
    void UpdateEffect(const CKTimer& a_rTimer) override;

    // Before the start. It looks along `at`; the matrix stands in the world.
    void SetPosition(const CKVector3& a_vPoint, const CKBaseObject* a_pOwner);
    void SetMatrix(const CKMatrix& a_rMatrix, const CKBaseObject* a_pOwner);
    void AlignToDirection(const CKVector3& a_vDirection, const CKBaseObject* a_pOwner);
    // Whose attack it is; without an owner it strikes nobody.
    void SetVolumeOwner(CKBaseObject* a_pVolumeOwner, const CKBaseObject* a_pOwner);
    void SetVolumeKind(u8 a_ui8Kind, const CKBaseObject* a_pOwner);
    void SetVolumeMask(u16 a_ui16Mask, const CKBaseObject* a_pOwner);
    // Projectiles that it throws may have a target, or a matrix of their own.
    void Start(const CKBaseObject* a_pOwner, const CKMatrix* a_pLaunchMatrix = nullptr,
               CKBaseObject* a_pLaunchTarget = nullptr);

    std::vector<Slot> m_aSlots;
    CKQuakeCameraLauncher* m_pQuakeLauncher = nullptr;

private:
    const CKExplosionFxData& GetData() const { return *static_cast<const CKExplosionFxData*>(m_pFxData); }
    void MakeNoise() const;
    bool FireWhatIsDue(); // false: something is still to come
    void Fire(const CKExplosionEmitter& a_rEmitter, const Slot& a_rSlot);
    void ThrowProjectiles(const CKExplosionEmitter& a_rEmitter, CKProjectileTypeBase& a_rType) const;
    void StartShockWave(const CKExplosionEmitter& a_rEmitter);

    f32 m_fTime = 0.0f;
    CKMatrix m_Matrix;
    CKBlastSphere m_Sphere;
    CKBaseObject* m_pStarter = nullptr; // throws the projectiles
    std::optional<CKMatrix> m_LaunchMatrix;
    CKBaseObject* m_pLaunchTarget = nullptr;
};
