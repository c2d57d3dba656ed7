#pragma once

// The enemy of this game, as heroes know him: they strike, grab, lift and throw him.
//
// A blow reaches him through the contacts of his volumes; one with k_Touches throws back a hero who slams into it.
// Whoever holds him has asked with SetHolder, and lets go exactly once: with ClearHolder, a throw, or
// EnterReleasedState.

#include "enemies/CKHkEnemyBase.h"

class CKHeroAccess;
class CSGHotSpot;

class CKHkQ4Enemy : public CKClass<CKHkQ4Enemy, CKHkEnemyBase, 2, 25>
{
public:
    enum EnemyFlag : u32 // in the object's flag word, after the base's
    {
        k_HolderAnimates = 1 << 9,
        k_Thrown = 1 << 12,
        k_Dropped = 1 << 13,
        k_Lifted = 1 << 14,
        k_Armoured = 1 << 24,
    };
    static constexpr u8 k_ui8NoAnimation = 255;

    virtual bool IsTargetable() const { return !(m_ui32Flags & k_OutOfPlay); }
    virtual bool CanBeGrabbed() const { return !m_pHolder; }
    virtual bool IsGuarding() const { return false; } // also against a hero who leaps at him
    virtual f32 GetCollisionRadius() const { return 0.0f; }

    // Held.
    virtual CKHeroAccess* SetHolder(CKHeroAccess& a_rHero); // answers who holds him: the first one does
    virtual void ClearHolder(const CKHeroAccess& a_rHero);
    virtual void SetHeldAnimationDriven(bool a_bOn); // the holder moves his clips on
    virtual void OnLiftedByHolder(const CKHeroAccess& a_rHero);
    virtual void SetStrikesWhileCarried(bool a_bOn) {} // whoever he is swung at
    virtual void ResetPositionFromNode(bool a_bTrail);
    virtual CSGHotSpot* GetHoldAnchor() const { return nullptr; }

    // Let go. Without a target he flies on until something stops him.
    virtual void OnThrownAtTarget(CKHeroAccess& a_rThrower, CKBaseObject* a_pTarget);
    virtual void OnThrownInDirection(CKHeroAccess& a_rThrower, const CKVector3& a_vDirection);
    virtual void OnDroppedOn(CKHeroAccess& a_rThrower, CKBaseObject* a_pObject);
    virtual void EnterReleasedState();

    // Animations that hero and held enemy play together.
    virtual u8 GetAnimationIndex(u32 a_ui32Number) const { return k_ui8NoAnimation; }
    virtual void PlayListAnimation(u8 a_ui8Index, u32 a_ui32Table, f32 a_fBlendTime, f32 a_fStartTime) {}
    virtual void AdvanceHeldAnimation(f32 a_fStep) {}
    virtual f32 GetAnimationTime() const { return 0.0f; }

    u32 m_ui32HitPoints = 0; // at 0 he can't hurt a hero any more
    CKHeroAccess* m_pHolder = nullptr;
    CKHeroAccess* m_pThrower = nullptr;
    CKBaseObject* m_pThrowTarget = nullptr;
    CKVector3 m_vKnockbackDir;

private:
    void LeaveHolder(CKHeroAccess& a_rThrower, u32 a_ui32Flag, CKBaseObject* a_pTarget);
};
