#pragma once

// A kind of projectile with all that can fly of it at the same time. The level's CKSrvProjectiles moves those kinds
// that it lists.
//
// A kind overrides the steps of a frame, and has the usual ones here: the flight, the ground and walls in its way, and
// the sphere that hits.

#include "core/CKBaseObject.h"
#include "levelobjects/projectiles/CKProjectile.h"

#include <vector>

class CKContactAccessorBase;
class CKFxDataBase;
class CKMessagePayload;
class CNode;

class CKProjectileTypeBase : public CKClass<CKProjectileTypeBase, CKBaseObject, 12, 76>
{
public:
    enum Message : u16 // to the owner of a projectile; the first three bring a CKVector3
    {
        k_MsgBounced = 0x2800,
        k_MsgStuck = 0x2801,
        k_MsgEnded = 0x2802,
        k_MsgTargetReached = 0x2896, // CKProjectileLock
        k_MsgLockEnded = 0x2897,     // the same; also when none was free for the launch
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Unload() override;

    // False when all are in flight, and for kinds that can't be launched like that. The first one launches an ordinary
    // one, or one that follows its target.
    virtual bool Launch(const CKProjectileLaunch& a_rLaunch) { return false; }
    // So that it falls on a point, with the launch's speed over the ground; a share of the target's velocity leads it.
    virtual bool LaunchWith(const CKProjectileLaunch& a_rLaunch, const CKVector3& a_vTarget,
                            const CKVector3& a_vTargetVelocity = {}, f32 a_fLead = 1.0f)
    {
        return false;
    }
    virtual bool LaunchToPoint(const CKProjectileLaunch& a_rLaunch, const CKVector3& a_vPoint) { return false; }
    virtual bool LaunchToScreenPoint(const CKProjectileLaunch& a_rLaunch, const CKVector2& a_vPoint) { return false; }

    void Add(CNode& a_rNode); // one more that can fly, for who makes the level
    std::size_t GetLiveCount() const { return m_LiveCount; }
    const std::vector<CKProjectile>& GetProjectiles() const { return m_aProjectiles; } // also those that wait

    // By the service.
    void Update(f32 a_fSeconds);
    void StopAll();                      // nothing is launched meanwhile
    void ForgetSector(u32 a_ui32Sector); // owners and targets that go with it

    u32 m_ui32Flags = 0; // each class says what they mean

protected:
    // Behind the fields that come before them in the file.
    void TransferNodes(CKBodyIo& a_rIo);
    // What an owner's victims ask, answered by the enemies' hit definition of that number.
    static i32 AnswerHit(const CKMessagePayload& a_rPayload, u32 a_ui32HitDefinition);

    // A free one at its start, seen and in flight; null without.
    CKProjectile* Begin(const CKProjectileLaunch& a_rLaunch);

    // The steps of a frame, in this order.
    virtual void UpdateMotion(CKProjectile& a_rShot, f32 a_fSeconds) {}
    virtual void UpdateContacts(CKProjectile& a_rShot) {}
    virtual void UpdateMovement(CKProjectile& a_rShot, f32 a_fSeconds) {} // ground and walls
    virtual void UpdateNode(CKProjectile& a_rShot, f32 a_fSeconds) {}
    virtual bool IsFinished(const CKProjectile& a_rShot) const { return a_rShot.m_eState == CKProjectile::k_Over; }
    virtual bool HasLifetime() const { return false; }            // by which each ends
    virtual void Remove(CKProjectile& a_rShot) { Stop(a_rShot); } // as the player sees it end
    virtual void Stop(CKProjectile& a_rShot);                     // at once: it is free again

    // --- For the steps
    static constexpr f32 k_fAtRest = 0.1f; // what is slower doesn't move
    // To fall on the target, with the launch's speed over the ground.
    static CKVector3 GetVelocityTo(const CKProjectileLaunch& a_rLaunch, const CKVector3& a_vTarget, f32 a_fGravity);
    static void Fly(CKProjectile& a_rShot, f32 a_fGravity, f32 a_fDrag, f32 a_fSeconds);
    // Its lowest point is so far below its place.
    static void FindGround(CKProjectile& a_rShot, f32 a_fOffset, u32 a_ui32Exclude);
    // A wall that it has met since the last frame: where it was then, and the wall's normal towards it.
    struct Wall
    {
        CKVector3 m_vPlace;
        CKVector3 m_vNormal;
    };
    static bool FindWall(const CKProjectile& a_rShot, f32 a_fRadius, Wall& a_rWall);
    static void Roll(const CKProjectile& a_rShot, f32 a_fRadius, f32 a_fSeconds); // turns its node as a ball
    static void TurnAtRandom(const CKProjectile& a_rShot);
    static void FadeOut(const CKProjectile& a_rShot, f32 a_fLifetime, f32 a_fFadeTime); // before its life ends

    void PlayBlast(const CKProjectile& a_rShot, CKFxDataBase* a_pBlast, const CKVector3& a_vPlace, u8 a_ui8Kind,
                   u16 a_ui16Mask);

    struct Sphere
    {
        f32 m_fRadius = 0.0f;
        u8 m_ui8Kind = 0;
        u16 m_ui16Mask = 0;
        u32 m_ui32Attack = 0;
    };
    void TakeSphere(CKProjectile& a_rShot, const Sphere& a_rSphere);
    static void ReleaseSphere(CKProjectile& a_rShot);
    static void StopHitting(CKProjectile& a_rShot); // the sphere stays, and hits nobody else
    // Off the target that it flies into: back to where they touch, and as if it were a mirror.
    static void BounceOff(CKProjectile& a_rShot, const CKContactAccessorBase& a_rContact, f32 a_fRadius, f32 a_fBounce);
    static bool FliesInto(const CKProjectile& a_rShot, const CKContactAccessorBase& a_rContact);

    std::vector<CKProjectile> m_aProjectiles;

private:
    bool IsLost(const CKProjectile& a_rShot) const;

    std::vector<CKProjectile*> m_apRecords; // those in flight come first
    std::size_t m_LiveCount = 0;
    u8 m_ui8Capacity = 0; // in the file
    bool m_bClosed = false;
};
