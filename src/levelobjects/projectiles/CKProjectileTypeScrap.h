#pragma once

// Harmless debris: it spins, bounces, shrinks or fades, and is soon gone.

#include "levelobjects/projectiles/CKProjectileTypeBase.h"

class CParticlesNodeFx;

class CKProjectileTypeScrap : public CKClass<CKProjectileTypeScrap, CKProjectileTypeBase, 12, 77>
{
public:
    enum ScrapFlag : u32
    {
        k_Bounces = 1 << 0, // else it ends at the ground
        k_Spins = 1 << 1,
        k_EndParticle = 1 << 2,
        k_FlightParticles = 1 << 3,
        k_Shrinks = 1 << 4,
        k_RandomTurn = 1 << 5, // at first
        k_Fades = 1 << 6,
        k_MeetsGround = 1 << 7,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    bool Launch(const CKProjectileLaunch& a_rLaunch) override;

    f32 m_fGravity = 9.8f;
    f32 m_fBounce = 0.35f;
    f32 m_fLifetimeBase = 1.2f;
    f32 m_fSpinRate = 8.0f; // radians per second
    f32 m_fGroundOffset = 0.05f;
    f32 m_fLifetimeRange = 0.4f;
    f32 m_fFadeTime = 0.3f;
    f32 m_fDrag = 0.0f; // hundredths of the speed that are lost per second
    f32 m_fScaleMin = 1.0f;
    f32 m_fScaleMax = 1.0f;
    CParticlesNodeFx* m_pEndParticles = nullptr;
    CParticlesNodeFx* m_pFlightParticles = nullptr;

protected:
    void UpdateMotion(CKProjectile& a_rShot, f32 a_fSeconds) override;
    void UpdateMovement(CKProjectile& a_rShot, f32 a_fSeconds) override;
    void UpdateNode(CKProjectile& a_rShot, f32 a_fSeconds) override;
    bool IsFinished(const CKProjectile& a_rShot) const override;
    bool HasLifetime() const override { return true; }
    void Remove(CKProjectile& a_rShot) override;

private:
    void BounceOnGround(CKProjectile& a_rShot);

    std::vector<f32> m_afLifetimes; // of each
};
