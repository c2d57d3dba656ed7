#pragma once

// Something to pick up: a penny, an apple. It turns where a beacon is, or is thrown, hops about and is gone after a
// while. Whoever comes near has it fly to him. Its pool moves it.

#include "engine/CKHkBase.h"
#include "levelobjects/CKBonusCpnt.h"
#include "world/CKBeaconRef.h"
#include "world/CKGroundHit.h"

class CKGrpBonusPool;
class CKHeroAccess;

class CKHkBonusBase : public CKClass<CKHkBonusBase, CKHkBase, 2, 113>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
};

class CKHkBasicBonus : public CKClass<CKHkBasicBonus, CKHkBonusBase, 2, 114>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    // One of these begins its time in the world.
    void PlaceAtBeacon(const CKVector3& a_vBeacon);
    void Spawn(const CKVector3& a_vPlace, f32 a_fLifetime);

    // After Spawn: the way over the ground, and the speed upwards. The ground is where it lands, if that is known.
    void Launch(const CKVector3& a_vLaunch, const CKGroundHit* a_pGround = nullptr);
    void FlyTo(const CKVector3& a_vVelocity, CKHeroAccess& a_rCollector);

    void Step(const CKTimer& a_rTimer);
    // Not yet, as long as it is on its way out. Whoever takes one from a beacon says from which.
    bool Collect(CKHeroAccess& a_rCollector, const CKBeaconRef& a_rBeacon = {});
    void Hide();
    void ResetBonus(); // its ground goes

    bool IsCollected() const { return m_pCollector != nullptr; }
    bool IsHidden() const;
    CKVector3 GetPlace() const; // in the world

    CKGrpBonusPool* m_pPool = nullptr;
    CKBonusCpnt* m_pData = nullptr;
    CKHeroAccess* m_pCollector = nullptr; // to whom it flies
    f32 m_fLifetime = 0.0f;               // 0 or less: for ever
    f32 m_fHeight = 0.0f;                 // above the ground where it lands, or how far the bob has raised it
    f32 m_fAge = 0.0f;
    f32 m_fPickupDelay = 0.0f;
    CKVector3 m_vVelocity;
    CKBeaconRef m_Beacon; // that it was taken from

private:
    void Begin(const CKVector3& a_vPlace, f32 a_fLifetime, f32 a_fPickupDelay);
    void Stay(CKBonusCpnt::Motion a_eMotion, const CKVector3& a_vVelocity);
    void LeaveGround();
    void SetPlace(const CKMatrix& a_rTurn, const CKVector3& a_vPlace);
    CKMatrix GetFreeTurn() const;
    CKMatrix GetFlyingTurn() const;

    void StepFree(f32 a_fSeconds);
    CKVector3 Hop(CKVector3 a_vPlace, f32 a_fSeconds);
    bool Fling(CKVector3& a_rvPlace, f32 a_fSeconds);
    void StepCollected(f32 a_fSeconds);
    bool FlyOn(CKVector3& a_rvPlace, f32 a_fSeconds);
    void Arrive();
    void PlayCollectEffect(); // and it is gone

    CKBonusCpnt::Motion m_eMotion = CKBonusCpnt::Motion::None;
    bool m_bOnMovingGround = false; // its node hangs there
};
