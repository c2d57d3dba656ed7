#pragma once

// A quarter of a ring with a needle, which stands beside somebody who chooses an angle. Both are made along z.

#include "core/CKMath.h"

class CNode;

struct CKContestDial
{
    // The needle lies ahead for the lowest angle (0), and stands upright for the steepest one (1).
    void Show(const CKVector3& a_vPlace, const CKVector3& a_vAhead, CKVector3 a_vToEye, f32 a_fShare,
              f32 a_fScale = 1.0f) const;
    void Hide() const;
    // On by so many degrees, and back at either end, in the same time at any frame rate. True: it has turned back.
    bool Swing(f32& a_rfAngle, f32 a_fDegrees, f32 a_fLowest, f32 a_fSteepest);

    CNode* m_pRing = nullptr; // from the level's file
    CNode* m_pNeedle = nullptr;
    f32 m_fSide = 1.0f; // where it swings: 1 is upwards
};
