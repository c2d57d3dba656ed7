#pragma once

// A kind of projectile with all that can fly of it at the same time.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

class CSGHotSpot;

struct CKProjectileLaunch
{
    CKVector3 m_vStart;
    CKVector3 m_vDirection; // unit
    f32 m_fSpeed = 0.0f;
    CKBaseObject* m_pOwner = nullptr;    // hears how it ends
    const CKMatrix* m_pMatrix = nullptr; // how it is turned at first
    CKBaseObject* m_pTarget = nullptr;   // for those that follow one; with it, perhaps, a place on it and a number
    CSGHotSpot* m_pHotSpot = nullptr;
    u8 m_ui8AimKey = 0;
    u32 m_ui32Attack = 0; // the number by which those who are hit know it
};

class CKProjectileTypeBase : public CKClass<CKProjectileTypeBase, CKBaseObject, 12, 76>
{
public:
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
};
