#pragma once

// Bounces, rolls and lies there. Once it has touched the ground its fuse burns, and heroes can kick it away.

#include "fx/shadow/CKShadowCasterInfo.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"

#include <array>

class CKFxDataBase;
class CKShadowCpnt;
class CParticlesNodeFx;

class CKBomb : public CKClass<CKBomb, CKProjectileTypeBase, 12, 184>
{
public:
    static constexpr u32 k_ui32ExplodesAtThings = 1;

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Unload() override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    bool Launch(const CKProjectileLaunch& a_rLaunch) override { return Throw(a_rLaunch) != nullptr; }
    bool LaunchWith(const CKProjectileLaunch& a_rLaunch, const CKVector3& a_vTarget,
                    const CKVector3& a_vTargetVelocity = {}, f32 a_fLead = 1.0f) override;

    f32 m_fGravity = 9.8f;
    f32 m_fBounce = 0.4f; // of the speed, that each bounce leaves
    f32 m_fDrag = 0.4f;   // share of the speed that is lost per second
    f32 m_fRadius = 0.2f;
    f32 m_fSpeedThreshold = 2.0f; // for particles
    f32 m_fFuseTime = 3.0f;
    std::array<CParticlesNodeFx*, 4> m_apFuseParticles = {}; // each for a quarter of the time
    CParticlesNodeFx* m_pSpeedParticles = nullptr;
    CKFxDataBase* m_pExplosionFx = nullptr;
    CKShadowCpnt* m_pShadow = nullptr;
    u32 m_ui32HitDefinition = 0; // of the enemies' group, for what nobody has thrown

protected:
    void UpdateMotion(CKProjectile& a_rShot, f32 a_fSeconds) override;
    void UpdateContacts(CKProjectile& a_rShot) override;
    void UpdateMovement(CKProjectile& a_rShot, f32 a_fSeconds) override;
    void UpdateNode(CKProjectile& a_rShot, f32 a_fSeconds) override;
    void Stop(CKProjectile& a_rShot) override;

private:
    struct Fuse
    {
        bool m_bBurns = false; // it has touched something
        f32 m_fAge = 0.0f;
        CKShadowCasterInfo m_Shadow = {};
    };

    CKProjectile* Throw(const CKProjectileLaunch& a_rLaunch);
    Fuse& GetFuse(const CKProjectile& a_rShot) { return m_aFuses[a_rShot.m_ui8Index]; }
    void PlaceShadow(const CKProjectile& a_rShot);
    void Burn(CKProjectile& a_rShot, f32 a_fSeconds);
    void Explode(CKProjectile& a_rShot);
    void Bounce(CKProjectile& a_rShot, const CKVector3& a_vNormal, f32 a_fDepth);
    void MeetTarget(CKProjectile& a_rShot, const CKContactAccessorBase& a_rContact);
    void Right(CKProjectile& a_rShot, f32 a_fSeconds) const;

    std::vector<Fuse> m_aFuses; // of each
};
