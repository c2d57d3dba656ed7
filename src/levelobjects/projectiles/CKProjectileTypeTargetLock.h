#pragma once

// Follows whoever it was launched at, and turns the faster the nearer it is. Who can't be aimed at any more is lost: it
// goes on as if it had been thrown.

#include "levelobjects/projectiles/CKProjectileTypeBallisticPFX.h"

class CKProjectileTypeTargetLock : public CKClass<CKProjectileTypeTargetLock, CKProjectileTypeBallisticPFX, 12, 146>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    bool Launch(const CKProjectileLaunch& a_rLaunch) override { return ThrowAt(a_rLaunch) != nullptr; }

    // How much its direction may change per second, from so far away on and at the target.
    f32 m_fFarTurnRate = 3.0f;
    f32 m_fNearTurnRate = 12.0f;
    f32 m_fLockRange = 6.0f;
    bool m_bGroundTestWhileLocked = false;

protected:
    void UpdateMotion(CKProjectile& a_rShot, f32 a_fSeconds) override;
    void UpdateContacts(CKProjectile& a_rShot) override;
    void UpdateMovement(CKProjectile& a_rShot, f32 a_fSeconds) override;
    bool IsFinished(const CKProjectile& a_rShot) const override;
    void TellOwner(const CKProjectile& a_rEnded) override;

private:
    void Follow(CKProjectile& a_rShot, f32 a_fSeconds);
};
