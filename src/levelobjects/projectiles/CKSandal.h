#pragma once

// Things that somebody leaves where he was, a hat for example. They lie there, move a little and fade.

#include "levelobjects/projectiles/CKProjectileTypeBase.h"

class CAnimationDictionary;
class CParticlesNodeFx;

class CKSandal : public CKClass<CKSandal, CKProjectileTypeBase, 12, 188>
{
public:
    enum SandalFlag : u32
    {
        k_EndParticle = 1 << 0,
        k_Fades = 1 << 1,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    bool Launch(const CKProjectileLaunch& a_rLaunch) override; // turned like the owner, a game object

    f32 m_fLifetime = 4.0f;
    f32 m_fFadeTime = 0.8f;
    CParticlesNodeFx* m_pEndParticles = nullptr;
    CAnimationDictionary* m_pAnimations =
        nullptr; // the first for what falls backwards, the second for what falls ahead

protected:
    void UpdateMotion(CKProjectile& a_rShot, f32 a_fSeconds) override;
    void UpdateNode(CKProjectile& a_rShot, f32 a_fSeconds) override;
    bool IsFinished(const CKProjectile& a_rShot) const override { return a_rShot.m_fAge > m_fLifetime; }
    bool HasLifetime() const override { return true; }
    void Remove(CKProjectile& a_rShot) override;

private:
    void Animate(const CKProjectile& a_rShot) const;

    std::vector<f32> m_afWeights; // of each
};
