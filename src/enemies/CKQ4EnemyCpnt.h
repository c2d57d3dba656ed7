#pragma once

// The numbers of one kind and variant of enemies. All of them share it, so it is only read in a fight.

#include "core/CKBodyIo.h"
#include "enemies/CKEnemyCpnt.h"

#include <array>
#include <vector>

class CKBonusData;
class CKExplosionFxData;
class CKProjectileAccessor;
class CKSekensLauncherCpnt;

// A speed that grows, stays and falls. It begins with a start speed, and ends with the last of the three times.
struct CKSpeedProfile
{
    bool Evaluate(f32 a_fTime, f32& a_rfSpeed) const; // false: it is over, and the speed stays as it is

    f32 m_fRampTime = 0.0f;
    f32 m_fHoldTime = 0.0f;
    f32 m_fFallTime = 0.0f;
    f32 m_fStartSpeed = 0.0f;
    f32 m_fRampSlope = 0.0f;
    f32 m_fFallSlope = 0.0f;
};
template <>
inline constexpr bool k_bPlainInFile<CKSpeedProfile> = true;

struct CKEnemyAttackEntry
{
    static constexpr u8 k_ui8Near = 0;
    static constexpr u8 k_ui8Lunges = 1;
    static constexpr u8 k_ui8Throws = 2; // something
    // Clips, from m_ui32Clip on.
    enum ClipOffset : u8
    {
        k_Strike,
        k_WindUpStanding,
        k_WindUpWalking,
        k_Recovery,
    };

    void TransferBody(CKBodyIo& a_rIo);

    u8 m_ui8Class = k_ui8Near;
    f32 m_fCooldown = 2.0f;
    i32 m_i32HitDefinition = 0; // of the enemy group; -1: the blow hurts nobody
    u32 m_ui32Clip = 0;
    CKSpeedProfile m_Lunge = {};
    CKProjectileAccessor* m_pLauncher = nullptr;
    f32 m_fLaunchSpeed = 0.0f;
};

class CKQ4EnemyCpnt : public CKClass<CKQ4EnemyCpnt, CKEnemyCpnt, 6, 36>
{
public:
    static constexpr std::size_t k_MostAttacks = 8;

    void TransferBody(CKBodyIo& a_rIo) override;

    u32 m_ui32Kind = 0; // the enemy's type
    u32 m_ui32Variant = 0;
    f32 m_fDecisionPeriod = 0.4f;
    f32 m_fLowestPitch = 0.9f; // of his voice
    f32 m_fHighestPitch = 1.15f;
    f32 m_fWarningFraction = 0.3f; // of the wind-up: the rest of it warns in another way
    f32 m_fWarningInterval = 0.15f;
    u32 m_ui32HitPoints = 6;
    f32 m_fStunDuration = 3.0f;
    f32 m_fStunThreshold = 3.0f;   // from there on he is dizzy, and can be grabbed
    f32 m_fKnockbackFactor = 0.8f; // metres a strength
    u32 m_ui32GuardPoints = 4;     // of armour

    // By an attack's class.
    std::array<f32, 3> m_afAttackRanges = {2.4f, 4.5f, 10.0f};
    std::array<f32, 3> m_afEngageDistances = {1.3f, 3.0f, 7.0f};
    f32 m_fSharedCooldown = 1.0f; // after any attack
    std::vector<CKEnemyAttackEntry> m_aAttacks;

    CKExplosionFxData* m_pHitEffect = nullptr;
    CKExplosionFxData* m_pTrailEffect = nullptr; // as he flies off
    CKExplosionFxData* m_pLandingEffect = nullptr;
    CKExplosionFxData* m_pGuardBreakEffect = nullptr;
    CKExplosionFxData* m_pVanishEffect = nullptr;

    // Thrown.
    struct Bounce
    {
        f32 m_fHeight = 1.2f;
        f32 m_fDistance = 2.0f;
        f32 m_fDuration = 0.6f;
    } m_Bounce;
    f32 m_fFlightSpeed = 12.0f;
    f32 m_fReleaseSpeed = 3.0f; // let go, he staggers back
    f32 m_fReleaseDecel = 6.0f;
    std::array<f32, 3> m_afReleasedHit = {2.0f, 1.0f, 3.0f}; // speed, brake factor, speed up
    f32 m_fFallThreshold = 1.0f;                             // above the ground
    f32 m_fFallSpeed = 8.0f;
    struct Drop
    {
        f32 m_fExtension = 0.5f; // beyond the hero who is to catch him
        f32 m_fHeight = 2.0f;     // above him
        f32 m_fSpeed = 8.0f;
    } m_Drop;
    f32 m_fDropNear = 3.0f; // nearer, the flight takes its time by the factor
    f32 m_fDropFar = 8.0f;
    f32 m_fDropNearFactor = 0.8f;
    CKSpeedProfile m_SlideAfterDrop = {0.0f, 0.1f, 0.5f, 4.0f, 0.0f, 8.0f};
    CKSpeedProfile m_SlideAfterThrow = {0.0f, 0.1f, 0.5f, 4.0f, 0.0f, 8.0f};

    CKBonusData* m_pBonus = nullptr;
    CKSekensLauncherCpnt* m_pSpeech = nullptr;
};
template <>
inline constexpr bool k_bPlainInFile<CKQ4EnemyCpnt::Bounce> = true;
template <>
inline constexpr bool k_bPlainInFile<CKQ4EnemyCpnt::Drop> = true;
