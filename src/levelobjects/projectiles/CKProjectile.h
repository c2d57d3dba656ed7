#pragma once

// What a launch is given, and what flies.

#include "core/CKMath.h"
#include "world/CKGroundHit.h"

class CKBaseObject;
class CKDynBSphereProjectile;
class CKFireBallNodeFx;
class CNode;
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

// Whom a projectile follows.
struct CKProjectileLock
{
    bool IsTargetable() const; // somebody, who can be aimed at now
    CKVector3 GetAim(CKBaseObject& a_rAsker) const;
    bool IsGone() const; // somebody, who isn't seen any more

    CKBaseObject* m_pTarget = nullptr;
    CSGHotSpot* m_pHotSpot = nullptr;
    u8 m_ui8AimKey = 0;
};

struct CKProjectile
{
    enum State : u8
    {
        k_Waiting,
        k_Flying,
        k_Stuck,
        k_Over, // ends with this frame
    };

    bool IsFlying() const { return m_eState == k_Flying; }
    CKVector3 GetVelocity() const { return m_vDirection * m_fSpeed; }
    void SetVelocity(const CKVector3& a_vVelocity)
    {
        m_vDirection = a_vVelocity;
        m_fSpeed = NormalizeVector3(m_vDirection);
    }

    CNode* m_pNode = nullptr;
    u8 m_ui8Index = 0; // among all of its kind
    State m_eState = k_Waiting;
    bool m_bReachedTarget = false;
    bool m_bHeard = false; // its sound has begun
    CKBaseObject* m_pOwner = nullptr;
    CKVector3 m_vPosition;
    CKVector3 m_vPrevious; // a frame ago
    CKVector3 m_vDirection = {0.0f, 0.0f, 1.0f};
    f32 m_fSpeed = 0.0f;
    f32 m_fAge = 0.0f;
    f32 m_fStartHeight = 0.0f;
    CKGroundHit m_Ground = {};
    CKProjectileLock m_Lock = {};
    CKDynBSphereProjectile* m_pSphere = nullptr; // with which it hits; null: nobody
    CKFireBallNodeFx* m_pFireBall = nullptr;
};
