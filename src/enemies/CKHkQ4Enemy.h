#pragma once

// The enemy of this game: he walks to his place in the squad's formation, goes for heroes from there, and is struck,
// grabbed, lifted and thrown by them.
//
// In every frame he first feels what touches him, then decides, then his state acts. Decisions only set flags; what
// others do to him (a hold, a blow) changes his state at once.
//
// A blow reaches him through the contacts of his volumes; one with k_Touches throws back a hero who slams into it.
// Whoever holds him has asked with SetHolder, and lets go exactly once: with ClearHolder, a throw, or
// EnterReleasedState.

#include "core/CKStateSwitch.h"
#include "enemies/CKFormationRecord.h"
#include "enemies/CKHkEnemyBase.h"
#include "enemies/CKHkMoveCpnt.h"
#include "hero/CKHitRecords.h"
#include "platform/gfx/Texture.h"
#include "world/CKTimedContacts.h"

#include <array>

class CKCameraBeacon;
class CKHeroAccess;
class CKQuakeCpntUpdater;
class CSGHotSpot;

class CKHkQ4Enemy : public CKClass<CKHkQ4Enemy, CKHkEnemyBase, 2, 25>
{
public:
    enum EnemyFlag : u32 // in the object's flag word, after the base's
    {
        k_HolderAnimates = 1 << 9,
        k_Jumps = 1 << 10,
        k_Thrown = 1 << 12,
        k_Dropped = 1 << 13,
        k_Lifted = 1 << 14,
        k_FliesOff = 1 << 15,
        k_ChoseAttack = 1 << 16, // these three until the next decision
        k_TargetTooFar = 1 << 17,
        k_Engages = 1 << 18, // he goes to m_vAttackGoal
        k_Fidgets = 1 << 20,
        k_PlaysFidget = 1 << 21,
        k_Startled = 1 << 22,
        k_FlightLanded = 1 << 23,
        k_Armoured = 1 << 24,
        k_LostHisPlace = 1 << 25, // he has to go
    };
    enum State : u8
    {
        k_Appear,
        k_Move,
        k_HitReact,
        k_Recover,
        k_Stunned,
        k_Guard,
        k_Held,
        k_InFlight,  // thrown
        k_DroppedOn, // in an arc to a hero who catches him
        k_LetGo,
        k_Dying,
        k_Removed,
        k_Approach, // winds up
        k_Attack,
        k_AttackRecover,
        k_Alerted,
        k_Fall,
        k_SlideAfterDrop,
        k_SlideAfterThrow,
        k_Dodge,
        k_StateCount
    };
    static constexpr u8 k_ui8NoAnimation = 255;
    static constexpr u32 k_ui32NoLight = 4; // in m_ui32LightState

    CKHkQ4Enemy();
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void Update(const CKTimer& a_rTimer) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;

    // For his squad.
    void Spawn() override;
    void PlaceAt(const CKVector3& a_vPosition, const CKVector3& a_vDirection,
                 EnemyAppearance a_eHow = EnemyAppearance::OnHisSlot) override;
    void Despawn() override;
    CKFormationRecord& GetFormationRecord() override { return m_Formation; }

    // For his group.
    u8 GetState() const { return m_States.m_ui8Current; }
    bool IsEngaged() const { return GetState() >= k_Approach && GetState() <= k_AttackRecover; }
    bool IsApproaching() const { return GetState() == k_Approach; }
    void UpdateBeaconForLightState(u32 a_ui32LightState) {} // that the music asks for

    // For heroes.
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
    virtual void PlayListAnimation(u8 a_ui8Index, u32 a_ui32FadeMode, f32 a_fBlendTime, f32 a_fStartTime) {}
    virtual void AdvanceHeldAnimation(f32 a_fStep) {}
    virtual f32 GetAnimationTime() const { return 0.0f; }

    u32 m_ui32HitPoints = 0; // at 0 he can't hurt a hero any more
    u32 m_ui32GuardPoints = 0;
    u32 m_ui32LightState = k_ui32NoLight;
    CKHeroAccess* m_pHolder = nullptr;
    CKHeroAccess* m_pThrower = nullptr;
    CKBaseObject* m_pThrowTarget = nullptr;
    CKBaseObject* m_pLastAttacker = nullptr;
    CKHeroAccess* m_pTargetHero = nullptr;
    CKVector3 m_vKnockbackDir;

    // --- From the level's file
    CKQuakeCpntUpdater* m_pQuake = nullptr; // shakes his model when a blast hits him
    CKCameraBeacon* m_pBeacon = nullptr;
    CKBaseObject* m_pDeathLauncher = nullptr;
    gfx::Ref<gfx::Texture> m_pTintTexture; // of the lamp on his hat, which shows his light state

protected:
    void ResetDefaults() override;
    bool CommitPosition() override;

private:
    void LeaveHolder(CKHeroAccess& a_rThrower, u32 a_ui32Flag, CKBaseObject* a_pTarget);

    using Phase = CKStatePhase;
    using States = CKStateSwitch<CKHkQ4Enemy>;
    static std::span<const States::Handler> GetStates();

    CKFormationRecord m_Formation;
    States m_States;
    CKMoveState m_Move;
};
