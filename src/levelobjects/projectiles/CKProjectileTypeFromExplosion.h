#pragma once

// Thrown out of an explosion: it swings in on somebody from the side. Once near, it flies freely, and is kept off him.

#include "levelobjects/projectiles/CKProjectileTypeBallisticPFX.h"

#include <optional>

class CKProjectileTypeFromExplosion
    : public CKClass<CKProjectileTypeFromExplosion, CKProjectileTypeBallisticPFX, 12, 164>
{
public:
    enum SwingFlag : u32
    {
        k_OwnSpeed = 1 << 25, // m_fPursuitSpeed in place of the launch's
        k_AimsAtHero = 1 << 26,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    // Without a target, at the first hero, at the default one, or where the camera looks.
    bool Launch(const CKProjectileLaunch& a_rLaunch) override;
    bool LaunchToPoint(const CKProjectileLaunch& a_rLaunch, const CKVector3& a_vPoint) override;

    f32 m_fPursuitSpeed = 8.0f;
    f32 m_fPursuitSpeedRange = 2.0f;
    f32 m_fNearRadius = 1.0f; // of the circle around the target that it aims at
    f32 m_fFarRadius = 2.5f;  // where nothing pushes it off any more
    f32 m_fPush = 2.0f;       // metres per second; without a target, how far ahead the camera looks
    CKBaseObject* m_pDefaultTarget = nullptr;

protected:
    void UpdateMotion(CKProjectile& a_rShot, f32 a_fSeconds) override;
    void UpdateMovement(CKProjectile& a_rShot, f32 a_fSeconds) override;
    void TellOwner(const CKProjectile& a_rEnded) override;

private:
    struct Swing
    {
        bool m_bFree = false;
        f32 m_fAngle = 0.0f;              // on the circle
        CKVector3 m_vTarget;              // where it was a frame ago
        f32 m_fFrame = 0.0f;              // how long that is; 0: with the launch
        std::optional<CKVector3> m_Point; // in place of a target
    };

    bool ThrowAround(CKProjectileLaunch a_Launch, std::optional<CKVector3> a_Point);
    CKVector3 GetPointAhead() const;
    CKVector3 GetTargetPoint(const CKProjectile& a_rShot) const;
    CKVector3 ChooseAim(CKProjectile& a_rShot, Swing& a_rSwing, const CKVector3& a_vTarget) const;
    void Pursue(CKProjectile& a_rShot, Swing& a_rSwing, const CKVector3& a_vTarget, f32 a_fSeconds) const;
    void KeepOff(CKProjectile& a_rShot, const CKVector3& a_vTarget, f32 a_fSeconds) const;

    std::vector<Swing> m_aSwings; // of each
};
