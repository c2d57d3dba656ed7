#pragma once

// What the bonuses of a pool have in common: how they stand, fly and are picked up.

#include "core/CKCpntBase.h"
#include "core/CKMath.h"

class CKSoundList;
struct CKTimer;

class CKBonusCpnt : public CKClass<CKBonusCpnt, CKCpntBase, 6, 22>
{
public:
    enum Sound : u32
    {
        k_TakenSound,
        k_ThrownSound,
    };
    enum class Motion : u8
    {
        None,
        Bob,
        Hop,   // falls to its hover height, and hops there
        Fling, // falls past moving ground, and bounces off walls
    };
    enum class Scaling : u8
    {
        None,
        Constant,
        Grow, // after it has been picked up
    };
    enum class Collection : u8
    {
        AtOnce,
        Fly,
        Rise,
        AtOnceSilently,
    };
    enum class Flight : u8 // how it is turned on its way
    {
        Plain,
        Shared,
        SharedAndSpinning,
        Unchanged,
    };
    struct Modes
    {
        void TransferBody(CKBodyIo& a_rIo);

        Motion m_eMotion = Motion::Bob;
        bool m_bShared = true; // turns and bobs like all others
        Scaling m_eScaling = Scaling::Constant;
        Collection m_eCollection = Collection::Fly;
        Flight m_eFlight = Flight::SharedAndSpinning;
        bool m_bSoundAtPickup = true; // rather than when it arrives
    };

    void TransferBody(CKBodyIo& a_rIo) override;

    void UpdateSharedMatrix(const CKTimer& a_rTimer);
    const CKMatrix& GetSharedMatrix() const { return m_SharedMatrix; }
    f32 GetHover() const { return m_fScale * m_fHoverHeight; }

    f32 m_fPickupDistanceSq = 1.44f;
    CKSoundList* m_pSounds = nullptr;
    f32 m_fLifetime = 0.0f; // of thrown ones; 0: for ever
    f32 m_fSpinFrequency = 0.5f;
    f32 m_fHeightOffset = 0.6f;
    f32 m_fBobAmplitude = 0.08f;
    f32 m_fBobFrequency = 0.7f;
    f32 m_fRiseSpeed = 2.4f; // of a hop
    f32 m_fHomingAcceleration = 20.0f;
    f32 m_fSteering = 0.2f;   // the share of a wrong velocity that is corrected in a sixtieth of a second
    f32 m_fPopSpeed = 3.0f;   // upwards, when it is picked up
    f32 m_fSpinRate = 360.0f; // degrees a second
    f32 m_fScale = 1.0f;
    f32 m_fHoverHeight = 0.45f;
    f32 m_fGrowTime = 0.5f; // also how long it rises
    Modes m_Modes;
    CKBaseObject* m_pOwner = nullptr; // saved along with this

private:
    CKMatrix m_SharedMatrix;
};
