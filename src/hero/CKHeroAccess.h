#pragma once

// A hero, as the other rooms see him: whoever meets one asks him about himself here, and may drive him for a while.
//
//     CKHeroAccess* pHero = pHeroGroup->GetLeader();
//     if (pHero && pHero->AttachToOwner(*this, CKHeroAccess::k_AttachAlways))
//     {
//         pHero->SetMovementOwnerDriven(true);
//         pHero->StartOwnerPathMove(vPlace, vFacing);
//     }
//     ...
//     if (pHero->UpdateOwnerPathMove())
//         pHero->DetachFromOwner();
//
// What an owner asks for does nothing unless the hero is his and that side of him is owner-driven. Detaching gives
// everything back, whatever was left set.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"
#include "hero/CKHeroActions.h"

class CCollisionMeshBase;
class CKHkHeroBase;
class CKHkQ4Enemy;
class CKMarkerBeacon;
class CSGHotSpot;
struct CKCollisionFilter;
struct CKHeroTrajectory;
struct CKHitRecord;
struct CKPFPassability;
struct CKPFPosition;
namespace gfx
{
struct Clip;
}

class CKHeroAccess : public CKHkBase
{
public:
    static constexpr CKFullClassId k_FullClassId = MakeFullClassId(2, 217); // for CastTo
    static constexpr u8 k_ui8NoPlayer = 255;
    static constexpr u32 k_ui32GripAnchor = 14; // where he holds what he carries

    enum AttachMode : u8
    {
        k_AttachIdle, // only a hero who does nothing
        k_AttachUnlessBusy,
        k_AttachAlive,
        k_AttachAlways,
    };

    // Who he is.
    u8 GetHeroIndex() const; // his slot
    virtual HeroKind GetHeroKind() const = 0;
    bool IsControlled() const; // by a player; the others follow
    u8 GetControllingPlayer() const;
    bool CanBecomeControlled() const;

    // Until nobody wants it any more. What an owner wants of him ends when he lets him go.
    bool IsSuspended() const;
    void SetSuspended(CKBaseObject& a_rWho, bool a_bSuspended);
    bool IsInvulnerable() const;
    void SetInvulnerable(CKBaseObject& a_rWho, bool a_bInvulnerable);
    virtual void SetModelHidden(CKBaseObject& a_rWho, bool a_bHidden) = 0;
    virtual void SuspendAndHide(CKBaseObject& a_rWho, bool a_bSuspended) = 0;

    // Where he is.
    CKVector3 GetPosition() const;
    CKVector3 GetGroundPosition() const;
    CKVector3 GetDirection() const;
    CKVector3 GetWantedDirection() const;
    f32 GetSpeed() const;
    f32 GetVerticalSpeed() const; // positive upwards
    u8 GetSpeedLevel() const;
    f32 GetSpeedRowValue(u32 a_ui32Row) const;
    f32 GetHeight() const; // of his body now
    f32 GetStandingHeight() const;
    f32 GetStepHeight() const; // of water that he still wades through
    f32 GetCollisionRadius() const;
    CSGHotSpot* GetAnchor(u32 a_ui32Index) const;
    void PlaceAt(const CKVector3& a_vPosition, const CKVector3& a_vDirection);

    // What he stands on, and what he touches.
    bool IsInAir() const;
    bool IsSwimming() const;
    bool IsInWater() const;
    bool IsClimbing() const; // hangs from a ledge
    bool HasJustJumped() const;
    CCollisionMeshBase* GetGroundObject() const;   // or where he has last stood
    CCollisionMeshBase* GetStandingObject() const; // null in the air and in water
    CCollisionMeshBase* GetHangingObject() const;
    bool TouchesEnemy() const;
    bool TouchesHero() const;
    CKBaseObject* GetTouchedObject() const;             // the last one of these
    const CKCollisionFilter& GetCollisionShape() const; // for queries of the ground
    const CKPFPassability& GetPathAgent() const;
    const CKPFPosition& GetPathCell() const;

    // What his player does. Nothing, for a hero without one.
    CKVector3 GetInputDirection(); // of the stick, in the world
    i16 GetInputStickX();
    i16 GetInputStickY();
    u8 GetInputStickAmount();
    u8 GetInputSpeedLevel();
    bool IsJumpPressed();
    bool IsHitPressed();
    bool IsGrabPressed();
    f32 GetHitHeldTime();
    void ConsumeHit();
    void SetHitBlocked(bool a_bBlocked); // he doesn't hear the button

    // Followers.
    enum class Errand : u8 // how he stands when he is there
    {
        FaceAsPlace,
        FaceAsHeComes,
        FaceLeader,
    };
    void SendTo(CKMarkerBeacon& a_rPlace, Errand a_eErrand); // where he holds then
    bool IsFollowerFree() const;
    bool IsFollowerHolding() const;
    void SetFollowerHold(bool a_bHold); // cancels his orders
    void KeepFollowing();               // he doesn't stay put in this frame

    // An owner takes him.
    virtual bool CanAttachTo(const CKBaseObject& a_rOwner, u8 a_ui8Mode) const = 0;
    bool AttachToOwner(CKBaseObject& a_rOwner, u8 a_ui8Mode); // asks the former owner to let him go
    void DetachFromOwner();
    CKBaseObject* GetOwner() const;

    void SetMovementOwnerDriven(bool a_bOn);
    bool IsMovementOwnerDriven() const;
    // Given back, he stands at the point, or where his model has got to.
    void SetPlacementOwnerDriven(bool a_bOn, const CKVector3* a_pPosition = nullptr,
                                 const CKVector3* a_pDirection = nullptr);
    void SetAnimationOwnerDriven(bool a_bOn);
    bool IsAnimationOwnerDriven() const;
    void SetOwnerActionsAllowed(bool a_bAllowed);

    void SetTurningLocked(bool a_bLocked);
    bool IsTurningLocked() const;
    void SetJumpsLocked(bool a_bLocked);
    bool AreJumpsLocked() const;
    void SetContactStepDisabled(bool a_bDisabled); // neither pushed nor hit
    void SetStandsFirm(bool a_bFirm);              // nobody but things pushes him
    void SetWallsIgnored(bool a_bIgnored);
    void SetCollisionVolumesRemoved(bool a_bRemoved);
    void SetSparedByKillingGround(bool a_bSpared);
    void SetSparedBySwallowingGround(bool a_bSpared);
    void SetShadowHidden(bool a_bHidden);
    void SetInAirOwnerDriven(bool a_bInAir); // while the owner places him

    // With his movement in hand. True: he has arrived.
    void StartOwnerPathMove(const CKVector3& a_vPoint, const CKVector3& a_vDirection, f32 a_fTimeLimit = 0.0f,
                            bool a_bArriveFacing = false);
    bool UpdateOwnerPathMove(bool* a_pbStuck = nullptr);
    void FollowOwnerPath(const CKVector3& a_vPoint); // each frame, to what may move meanwhile
    void StartOwnerDirectMove(const CKVector3& a_vPoint, const CKVector3& a_vDirection, f32 a_fTimeLimit = 0.0f,
                              bool a_bArriveFacing = false); // straight on, off the path graph as well
    bool UpdateOwnerDirectMove();
    void StartOwnerMoveToPoint(const CKVector3& a_vPoint, f32 a_fSpeed, bool a_bNoCollision = false);
    bool UpdateOwnerMoveToPoint();
    void StartOwnerTrajectory(const CKHeroTrajectory& a_rTrajectory);
    bool IsOwnerTrajectoryRunning() const;
    f32 GetOwnerTrajectoryValue() const; // 1 at the end
    void SetOwnerSpeed(f32 a_fSpeed);
    void SetWantedSpeed(f32 a_fSpeed);
    void SetWantedDirection(const CKVector3& a_vDirection);
    void OwnerJump();
    void CancelJump();
    void SetNoMoreJumps(bool a_bNone); // until he lands

    // With his animation in hand.
    void SetOwnerAnimationNow(const gfx::Clip* a_pClip, f32 a_fStartTime = 0.0f);
    u32 PlayOwnerAnimation(const gfx::Clip* a_pClip, u32 a_ui32Mode, f32 a_fFadeTime, f32 a_fStartTime = 0.0f);
    void SetOwnerBlendedAnimations(const gfx::Clip* a_pClipA, const gfx::Clip* a_pClipB, f32 a_fTimeA, f32 a_fTimeB,
                                   f32 a_fWeight); // 0: only A, 1: only B
    void SetOwnerAnimationTime(f32 a_fTime);
    void AdvanceOwnerAnimationTime(f32 a_fStep);
    // These anybody may ask.
    bool IsAnimationEnding(f32 a_fWithin) const;
    f32 GetAnimationLocalTime() const;
    f32 GetAnimationDuration() const;
    const gfx::Clip* GetAnimation() const;
    const gfx::Clip* GetEvaluatedAnimation() const; // at the last picture
    void CutNextClip();                             // without a fade, in this frame

    // Fights.
    HeroAct GetAct() const;
    bool IsAttacking() const;
    bool IsActionAnimationDone() const;
    bool IsDiving() const;
    bool HasDiveLanded() const;
    void QueueHit(CKBaseObject* a_pAttacker, const CKVector3* a_pPoint = nullptr); // taken in his next frame
    void SetActionsDisabled(bool a_bDisabled);                                     // he begins none
    void SetActionTarget(CKBaseObject* a_pTarget);
    void RequestAction(HeroRequest a_eRequest);
    CKBaseObject* GetStrikeTarget() const; // whom his next blow goes to
    CKBaseObject* GetAimTarget() const;
    CKBaseObject* GetHeldTarget() const;
    virtual CKBaseObject* FindTarget(f32 a_fRadius, u16 a_ui16Angle) const = 0;
    virtual CKHkQ4Enemy* FindFreeFoe(f32 a_fRadius) const = 0; // the closest one whom no other hero is after
    virtual f32 GetAttackRange() const = 0;
    virtual bool HasPower() const = 0;
    virtual void DescribeAttack(CKHitRecord& a_rRecord, HeroAttack a_eAttack = HeroAttack::None) = 0; // none: his own
    virtual void ReleaseActionTarget(CKBaseObject* a_pTarget) = 0;
    virtual void SpawnExplosion(const CKVector3& a_vPoint, u8 a_ui8Kind, bool a_bPlayerColoured) = 0;

    // His model.
    virtual void SetLandingMarkVisible(bool a_bVisible) = 0;
    virtual void SetLandingMarkPosition(const CKVector3& a_vPosition) = 0;
    virtual void SetCarriesCompanion(bool a_bCarries) = 0;

    // For his own room: every hero is a CKHkHeroBase.
    CKHkHeroBase& Self();
    const CKHkHeroBase& Self() const;
};
