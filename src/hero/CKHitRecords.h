#pragma once

// What heroes and those they fight with tell each other about a blow.

#include "core/CKMath.h"
#include "hero/CKHeroActions.h"

class CKBaseObject;
class CKBoundingVolumeBase;
class CKHeroAccess;

enum HitMessage : u16
{
    k_MsgGetHit = 0xC32,       // to the attacker, with a CKHitQuery, which it fills in
    k_MsgDescribeHit = 0x1304, // to an attacking hero, with a CKHitRecord: what his present attack does
};

// A hero's attack.
struct CKHitRecord
{
    CKBaseObject* m_pVictim = nullptr; // written by whoever asks
    CKBaseObject* m_pAttacker = nullptr;
    f32 m_fStun = 0.0f;
    f32 m_fStrength = 0.0f;
    f32 m_fKnockBackSpeed = 0.0f;
    HeroAttack m_eAttack = HeroAttack::None;
    u32 m_ui32Direction = 0; // 0 to 4: how the victim reels
    u16 m_ui16Damage = 0;
    bool m_bPowered = false;
};

// What hits a hero. Without an answer he is neither hurt nor thrown back.
struct CKHitQuery
{
    enum class Facing : u8
    {
        AsHeStands, // towards the source or away from it, whichever is nearer
        TowardsSource,
        AwayFromSource,
    };

    CKHeroAccess* m_pHero = nullptr;
    const CKBoundingVolumeBase* m_pVolume = nullptr; // that struck; null for a blow without one

    f32 m_fSpeed = 0.0f; // with which he is thrown back
    f32 m_fVerticalSpeed = 0.0f;
    f32 m_fBrakeFactor = 0.0f;
    CKVector3 m_vSource; // he flies away from it: to be written by all who answer
    Facing m_eFacing = Facing::AsHeStands;
    u8 m_ui8Damage = 0;
    bool m_bForced = false; // throws back even who is invulnerable
};
