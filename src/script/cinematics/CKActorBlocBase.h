#pragma once

// A step that moves its actor or puts him on the ground. Without him it ends, in whatever frame he goes.

#include "script/cinematics/CKCinematicBlocBase.h"
#include "world/CKGroundHit.h"

class CKActorBlocBase : public CKCinematicBlocBase
{
public:
    bool NeedsHeldActor() const override { return true; }

protected:
    virtual void BeginActing(CNode& a_rActor) = 0;
    virtual void Act(CNode& a_rActor, const CKTimer& a_rTimer) = 0;

    // Below the point, or above it by no more than a high step. Without any ground the hit has no mesh.
    static CKGroundHit FindGround(const CKVector3& a_vPoint);
    // The point itself when there is no ground, or when it moves: nobody would carry him.
    static CKVector3 PutOnFirmGround(const CKVector3& a_vPoint, const CKGroundHit& a_rGround);

    void TurnActor(CNode& a_rActor, CKMatrix a_Facing) const; // of its axes only, without a scale
    void ShowShadow(const CKVector3& a_vFeet, const CKGroundHit& a_rGround) const;

private:
    void OnStart() final;
    void OnUpdate(const CKTimer& a_rTimer) final;
};
