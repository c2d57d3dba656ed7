#pragma once

// What an enemy keeps from frame to frame. It begins anew whenever he comes out of his pool.

#include "enemies/CKHkMoveCpnt.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "hero/CKHitRecords.h"

// How the last blow makes him reel.
enum class EnemyReaction : u8
{
    InFront,
    Upwards,
    AtOneSide,
    AtOtherSide,
    FromBehind,
    Down,
    Flattened, // he stays where he is
};

struct CKEnemyRuntime
{
    static constexpr i32 k_i32NoAttack = -1;

    // Where his squad wanted him at the last decision.
    CKVector3 m_vSlotPosition;
    CKVector3 m_vSlotDirection = {1.0f, 0.0f, 0.0f};
    u32 m_ui32SlotGait = CKMoveOrder::k_Jog;
    bool m_bSlotKeyElapsed = false;
    CKMoveState m_Move;
    f32 m_fStuckTime = 0.0f; // where he can't walk

    // Decisions.
    f32 m_fDecisionTimer = 0.0f;
    f32 m_fTargetDistance = 0.0f;
    f32 m_fTargetSlotDistance = 0.0f;
    CKVector3 m_vAttackGoal;
    u8 m_ui8Level = 0; // the class of attacks that he thinks of
    i32 m_i32AttackSlot = k_i32NoAttack;
    bool m_bHasAttackPlace = false; // his group counts him among those who attack
    u8 m_ui8AttackPlace = 0;        // of this class
    f32 m_fSharedCooldown = 0.0f;
    std::array<f32, CKQ4EnemyCpnt::k_MostAttacks> m_afAttackCooldowns = {};
    f32 m_fAlertTimer = 0.0f;

    // Warnings before a blow.
    f32 m_fWarningLength = 0.0f;
    f32 m_fWarningTime = 0.0f; // left
    f32 m_fWarningInterval = 0.0f;
    f32 m_fLungeTime = 0.0f;

    // Blows that he takes.
    CKHitRecord m_Hit;
    bool m_bHitPending = false;
    bool m_bShoved = false;
    EnemyReaction m_eReaction = EnemyReaction::InFront;
    CKVector3 m_vContactPoint;
    CKVector3 m_vQuakeOrigin;
    f32 m_fStunAccum = 0.0f;
    f32 m_fStunTimer = 0.0f;
    f32 m_fKnockbackSpeed = 0.0f;
    f32 m_fKnockbackDecel = 0.0f;

    // Held, thrown and dropped.
    bool m_bHoldPending = false;
    CKHeroAccess* m_pHolderSeen = nullptr; // also after he has let go
    CKVector3 m_vFlightStart;              // thrown: where he is, but for the bounce
    CKVector3 m_vFlightEnd;
    CKVector3 m_vFlightDirection;
    f32 m_fFlightProgress = 0.0f;
    f32 m_fFlightRate = 1.0f;
    bool m_bFlightEndFixed = false;
    bool m_bBounces = false; // down from the thrower's height
    CKVector3 m_vBounceStart;
    f32 m_fBounceProgress = 0.0f;
    f32 m_fSlideTime = 0.0f;
    f32 m_fLandingHeight = 0.0f;

    // Clips: where the groups of his variant begin.
    u8 m_ui8MainClips = 0;
    u8 m_ui8JumpClips = 0;
    u8 m_ui8HeldClips = 0;
    bool m_bPlaysBackwards = false;
    f32 m_fVoicePitch = 1.0f;
};
