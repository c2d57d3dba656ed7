#pragma once

// What is thrown: it flies in an arc and ends where it lands, bounces or sticks there. Its flags say what it does on
// the way.

#include "levelobjects/projectiles/CKProjectileTypeBase.h"

class CKFxDataBase;
class CKSoundList;
class CParticlesNodeFx;
class CTrailNodeFx;

class CKProjectileTypeBallisticPFX : public CKClass<CKProjectileTypeBallisticPFX, CKProjectileTypeBase, 12, 80>
{
public:
    enum BallisticFlag : u32
    {
        k_FacesFlight = 1 << 0,
        k_Bounces = 1 << 1, // off ground and walls
        k_Sticks = 1 << 2,  // to them
        k_EndsWhenSlow = 1 << 3,
        k_EndsWithAge = 1 << 4,
        k_ImpactParticles = 1 << 5,
        k_SpeedParticles = 1 << 6,
        k_Trail = 1 << 7,
        k_RandomTurn = 1 << 8,    // at first; with k_FacesFlight, it rolls
        k_MeetsCeilings = 1 << 9, // and all other ground
        k_ExplodesAtEnd = 1 << 10,
        k_SparksAtEnd = 1 << 11,
        k_FireBall = 1 << 12,
        k_SparksAtGround = 1 << 13,
        k_IgnoresTargets = 1 << 14,
        k_EndsAtThing = 1 << 15,
        k_EndsAtHero = 1 << 16,
        k_EndsAtEnemy = 1 << 17,
        k_SpinsAboutUp = 1 << 18,
        k_TrailOtherSide = 1 << 19, // across the other axis of camera or node
        k_TrailFromNode = 1 << 20,  // its width lies along the node's axis, not along the picture
        k_FlyBySound = 1 << 21,
        k_SpinsAboutRight = 1 << 22,
        k_EndsAtWall = 1 << 23, // in place of sticking to it
        k_SpinsAboutAt = 1 << 24,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    bool Launch(const CKProjectileLaunch& a_rLaunch) override { return Throw(a_rLaunch) != nullptr; }
    bool LaunchWith(const CKProjectileLaunch& a_rLaunch, const CKVector3& a_vTarget,
                    const CKVector3& a_vTargetVelocity = {}, f32 a_fLead = 1.0f) override;

    f32 m_fGravity = 9.8f;
    f32 m_fBounce = 0.5f;
    f32 m_fDrag = 0.0f; // share of the speed that is lost per second
    f32 m_fLifetime = 4.0f;
    f32 m_fGroundOffset = 0.1f;   // of its lowest point below its place
    f32 m_fSpeedThreshold = 2.0f; // for particles
    f32 m_fTrailHalfWidth = 0.05f;
    f32 m_fSpinRate = 360.0f;  // degrees per second
    f32 m_fRadius = 0.2f;      // of the sphere that hits
    u8 m_ui8CollisionMode = 1; // 1: it hits
    bool m_bGroundTest = true;
    CParticlesNodeFx* m_pImpactParticles = nullptr;
    CParticlesNodeFx* m_pSpeedParticles = nullptr;
    CTrailNodeFx* m_pTrails = nullptr; // one for each
    CKFxDataBase* m_pExplosionFx = nullptr;
    CKFxDataBase* m_pSparkFx = nullptr;
    CKFxDataBase* m_pFireBallFx = nullptr;
    u16 m_ui16VolumeMask = 0;
    u8 m_ui8VolumeKind = 0;
    u32 m_ui32HitDefinition = 0;           // of the enemies' group, for what nobody has thrown
    CKSoundList* m_pFlyBySounds = nullptr; // one for each
    f32 m_fFlyByRadius = 0.0f;             // around the camera, where it begins; 0: with the launch

protected:
    // Null when none is free.
    CKProjectile* Throw(const CKProjectileLaunch& a_rLaunch);

    void UpdateMotion(CKProjectile& a_rShot, f32 a_fSeconds) override;
    void UpdateContacts(CKProjectile& a_rShot) override;
    void UpdateMovement(CKProjectile& a_rShot, f32 a_fSeconds) override;
    void UpdateNode(CKProjectile& a_rShot, f32 a_fSeconds) override;
    bool IsFinished(const CKProjectile& a_rShot) const override;
    bool HasLifetime() const override { return Has(k_EndsWithAge); }
    void Remove(CKProjectile& a_rShot) override;
    void Stop(CKProjectile& a_rShot) override;
    // It is free again, this is what it was.
    virtual void TellOwner(const CKProjectile& a_rEnded);
    virtual void EmitSpeedParticle(const CKProjectile& a_rShot);

    void FlyFreely(CKProjectile& a_rShot, f32 a_fSeconds) const { Fly(a_rShot, m_fGravity, m_fDrag, a_fSeconds); }
    void LeaveTraces(CKProjectile& a_rShot); // particles, trail and sound, after each move

    // For kinds that follow a target. An owner hears also when none is free.
    CKProjectile* ThrowAt(const CKProjectileLaunch& a_rLaunch);
    void MeetTarget(CKProjectile& a_rShot); // once it touches it
    void TellLockEnded(CKBaseObject* a_pOwner, CKProjectileLock a_Lock);

private:
    bool Has(u32 a_ui32Flag) const { return m_ui32Flags & a_ui32Flag; }
    void Land(CKProjectile& a_rShot);
    void MeetWall(CKProjectile& a_rShot, const Wall& a_rWall);
    void Bounce(CKProjectile& a_rShot, const CKVector3& a_vNormal) const;
    void Stick(CKProjectile& a_rShot) const;
    void ShowImpact(const CKProjectile& a_rShot);
    void PlaySparks(const CKVector3& a_vPoint);
    void SetTrail(const CKProjectile& a_rShot);
    void PlaySound(CKProjectile& a_rShot);
    void Turn(CKProjectile& a_rShot, f32 a_fSeconds) const;

    bool m_bTellsLockEnded = false;
};
