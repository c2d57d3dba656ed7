#pragma once

// Poses a figure, so that clips can be recorded. Angles are degrees. About x, a positive one bows what stands upright
// forwards and swings what hangs backwards; about z, it swings what hangs to the left.

#include "core/CKMath.h"
#include "core/CKQuaternion.h"
#include "sample/figures/FigureParts.h"

#include <cmath>
#include <functional>

namespace figure
{

// One whole wave as the phase goes from 0 to 1.
inline f32 Sine(f32 a_fPhase)
{
    return std::sin(k_fTwoPi * a_fPhase);
}

inline f32 Cosine(f32 a_fPhase)
{
    return std::cos(k_fTwoPi * a_fPhase);
}

// Parents are posed before their children.
class Pose
{
public:
    Pose();

    void Shift(const CKVector3& a_vBy) { m_aBones[k_Pelvis].translation += a_vBy; }
    // Against its parent.
    void Turn(Bone a_eBone, const CKVector3& a_vDegrees);
    // Against the ground, whatever its parent does.
    void Aim(Bone a_eBone, const CKVector3& a_vDegrees);
    // The same for all of it, once it is posed: about its middle.
    void TurnWhole(const CKVector3& a_vDegrees);

    // Bends the leg so that its foot is so far from where it stands at rest, rolled over its toes or back on its heel.
    void PlaceFoot(const Side& a_rSide, const CKVector3& a_vOffset, f32 a_fRoll = 0.0f);
    // Bends the arm so that its hand takes hold there: wholly (1), or on the way from where it is (0). The elbow stays
    // on its side.
    void PlaceHand(const Side& a_rSide, const CKVector3& a_vGrip, f32 a_fShare);
    // The left arm holds its load clear of the legs. The load dangles.
    void Carry(f32 a_fSwing, f32 a_fDangle);

    std::array<gfx::KeyFrame, k_BoneCount> m_aBones;

private:
    CKMatrix GetMatrix(Bone a_eBone) const;
    void AimAxes(Bone a_eBone, const CKVector3& a_vAlong, const CKVector3& a_vRight);
    void SetWorld(Bone a_eBone, const CKQuaternion& a_rqRotation);
};

// Of the poses from phase 0 to 1.
gfx::Clip Record(f32 a_fDuration, const std::function<Pose(f32)>& a_rGetPose, u32 a_ui32Steps = 48);

struct Gait
{
    f32 m_fStride = 0.0f;
    f32 m_fContact = 0.0f; // how much of a stride a foot is on the ground
    f32 m_fLowest = 0.0f;  // the phase at which the body is
    f32 m_fCrouch = 0.0f;  // metres
    f32 m_fBounce = 0.0f;
    f32 m_fFootLift = 0.0f;
    f32 m_fLean = 0.0f; // degrees
    f32 m_fArmSwing = 0.0f;
    f32 m_fElbow = 0.0f;
    f32 m_fClimb = 0.0f; // metres that the ground rises in one
};

// At phase 0 the heel comes down. On the ground, the foot goes back just as fast as the figure goes on.
void Step(Pose& a_rPose, const Gait& a_rGait, const Side& a_rSide, f32 a_fPhase);

} // namespace figure
