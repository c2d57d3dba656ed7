// Angles are degrees. About x, a positive one bows what stands upright forwards and swings what hangs backwards; about
// z, it swings what hangs to the left.

#include "authoring/Sculptor.h"
#include "core/CKQuaternion.h"
#include "sample/figures/FigureParts.h"

#include <algorithm>

namespace figure
{
namespace
{
// One whole wave as the phase goes from 0 to 1.
f32 Sine(f32 a_fPhase)
{
    return std::sin(k_fTwoPi * a_fPhase);
}

f32 Cosine(f32 a_fPhase)
{
    return std::cos(k_fTwoPi * a_fPhase);
}

// Parents are posed before their children.
class Pose
{
public:
    Pose()
    {
        for (u8 bone = 0; bone < k_BoneCount; ++bone)
        {
            const auto& [eParent, vPlace] = k_aJoints[bone];
            m_aBones[bone].translation = eParent == k_NoParent ? vPlace : vPlace - k_aJoints[eParent].m_vPlace;
        }
    }

    void Shift(const CKVector3& a_vBy) { m_aBones[k_Pelvis].translation += a_vBy; }
    // Against its parent.
    void Turn(Bone a_eBone, const CKVector3& a_vDegrees)
    {
        QuatFromEulerDegrees(m_aBones[a_eBone].rotation, a_vDegrees);
    }
    // Against the ground, whatever its parent does.
    void Aim(Bone a_eBone, const CKVector3& a_vDegrees)
    {
        CKQuaternion parent;
        QuatFromMatrixNormalized(parent, GetMatrix(k_aJoints[a_eBone].m_eParent));
        Turn(a_eBone, a_vDegrees);
        CKQuaternion& rqOwn = m_aBones[a_eBone].rotation;
        MultiplyQuat(rqOwn, {-parent.x, -parent.y, -parent.z, parent.w}, rqOwn);
    }

    // Bends the leg so that its foot is so far from where it stands at rest, rolled over its toes or back on its heel.
    void PlaceFoot(const Side& a_rSide, const CKVector3& a_vOffset, f32 a_fRoll = 0.0f)
    {
        constexpr f32 k_fToes = 0.14f;
        constexpr f32 k_fHeel = -0.06f;
        constexpr f32 k_fSplay = 7.0f;
        const auto [eThigh, eShin, eFoot] = a_rSide.m_Leg;
        const CKVector3& vRest = k_aJoints[eFoot].m_vPlace;
        const CKVector3 vPivot = {0, -vRest.y, a_fRoll > 0.0f ? k_fToes : k_fHeel};
        CKMatrix roll;
        SetMatrixRotation(roll, {1, 0, 0}, a_fRoll);
        const CKVector3 vLeg = vRest + a_vOffset + vPivot - TransformVector(roll, vPivot) - GetMatrix(eThigh).position;

        // Thigh and shin are equally long.
        const f32 stretch = std::min(1.0f, LengthVector3(vLeg) / (k_aJoints[eThigh].m_vPlace.y - vRest.y));
        const f32 knee = std::acos(stretch) * k_fRadiansToDegrees;
        const f32 back = std::atan2(-vLeg.z, std::hypot(vLeg.x, vLeg.y)) * k_fRadiansToDegrees;
        const f32 left = std::atan2(vLeg.x, -vLeg.y) * k_fRadiansToDegrees;
        Aim(eThigh, {back - knee, 0, left});
        Aim(eShin, {back + knee, 0, left});
        Aim(eFoot, {a_fRoll, a_rSide.m_fSign * k_fSplay, 0});
    }

    // The left arm holds its load clear of the legs. The load dangles.
    void Carry(f32 a_fSwing, f32 a_fDangle)
    {
        Turn(k_LeftArm, {a_fSwing - 6.0f, 22.0f, 24.0f});
        Turn(k_LeftForearm, {-72.0f, 0, 0});
        Turn(k_LeftHand, {6.0f, 0, 0});
        Aim(k_Load, {a_fDangle, 0, 0});
    }

    std::array<gfx::KeyFrame, k_BoneCount> m_aBones;

private:
    CKMatrix GetMatrix(Bone a_eBone) const
    {
        CKMatrix matrix;
        if (a_eBone == k_NoParent)
            return matrix;
        UnitQuatToMatrix(m_aBones[a_eBone].rotation, matrix);
        SetMatrixPosition(matrix, m_aBones[a_eBone].translation);
        ConcatMatrixAfter(matrix, GetMatrix(k_aJoints[a_eBone].m_eParent));
        return matrix;
    }
};

// Of the poses from phase 0 to 1.
gfx::Clip Record(f32 a_fDuration, const std::function<Pose(f32)>& a_rGetPose)
{
    constexpr u32 k_ui32Steps = 48;
    gfx::Clip clip;
    clip.m_fDuration = a_fDuration;
    clip.m_vCentre = {0, 1.0f, 0};
    clip.m_fRadius = 1.2f;
    clip.m_aTracks.resize(k_BoneCount);
    for (u32 i = 0; i <= k_ui32Steps; ++i)
    {
        const f32 phase = f32(i) / k_ui32Steps;
        const Pose pose = a_rGetPose(phase);
        for (u8 bone = 0; bone < k_BoneCount; ++bone)
            clip.m_aTracks[bone].push_back({phase * a_fDuration, pose.m_aBones[bone]});
    }
    return clip;
}

// With its weight to the left (1) or right (-1), and its breath in (1) or out (-1).
Pose Stand(f32 a_fWeight, f32 a_fBreath)
{
    Pose pose;
    pose.Shift({0.022f * a_fWeight, -0.007f + 0.002f * a_fBreath, 0});
    pose.Turn(k_Pelvis, {0, 0, 2.0f * a_fWeight});
    pose.Aim(k_Chest, {-1.5f * a_fBreath, 0, -1.0f * a_fWeight});
    pose.Turn(k_RightArm, {3.0f + 2.0f * a_fBreath, 0, -17.0f - a_fBreath});
    pose.Turn(k_RightForearm, {-18.0f, 0, 4.0f});
    pose.Carry(1.5f * a_fBreath, 2.5f * a_fBreath);
    pose.PlaceFoot(k_Left, {0.02f, 0, 0.025f});
    pose.PlaceFoot(k_Right, {-0.02f, 0, -0.025f});
    return pose;
}

struct Gait
{
    f32 m_fStride;
    f32 m_fContact; // how much of a stride a foot is on the ground
    f32 m_fLowest;  // the phase at which the body is
    f32 m_fCrouch;  // metres
    f32 m_fBounce;
    f32 m_fFootLift;
    f32 m_fLean; // degrees
    f32 m_fArmSwing;
    f32 m_fElbow;
};

// At phase 0 the heel comes down. On the ground, the foot goes back just as fast as the figure goes on.
void Step(Pose& a_rPose, const Gait& a_rGait, const Side& a_rSide, f32 a_fPhase)
{
    constexpr f32 k_fHeelDown = -18.0f;
    constexpr f32 k_fToesOff = 42.0f;
    constexpr f32 k_fBehind = 0.06f; // a leg reaches farther back than ahead
    const f32 contact = a_rGait.m_fContact;
    const f32 swing = std::max(0.0f, (a_fPhase - contact) / (1.0f - contact));
    const f32 ahead = a_rGait.m_fStride * (contact * 0.5f - a_fPhase + Ease(0.0f, 1.0f, swing)) - k_fBehind;
    const f32 roll = k_fHeelDown * (Ease(0.2f * contact, 0.0f, a_fPhase) + Ease(0.5f, 1.0f, swing)) +
                     k_fToesOff * (Ease(0.55f * contact, 1.1f * contact, a_fPhase) - Ease(0.15f, 0.8f, swing));
    a_rPose.PlaceFoot(a_rSide, {0, a_rGait.m_fFootLift * Sine(swing * 0.5f), ahead}, roll);
}

// Begins with the left foot ahead. Head, hand and load follow a little late.
gfx::Clip RecordGait(const Gait& a_rGait)
{
    const auto getPose = [&](f32 a_fPhase)
    {
        const f32 leftAhead = Cosine(a_fPhase);
        const f32 onLeft = Sine(a_fPhase);
        const f32 bounce = 2.0f * (a_fPhase - a_rGait.m_fLowest);
        Pose pose;
        pose.Shift({0.016f * onLeft, -a_rGait.m_fCrouch - a_rGait.m_fBounce * Cosine(bounce), 0});
        pose.Turn(k_Pelvis, {a_rGait.m_fLean * 0.5f, -7.0f * leftAhead, 2.5f * onLeft});
        pose.Aim(k_Chest, {a_rGait.m_fLean + Cosine(bounce), 6.0f * leftAhead, -1.5f * onLeft});
        pose.Aim(k_Head, {1.5f * Cosine(bounce - 0.15f), 1.5f * leftAhead, -1.5f * Sine(a_fPhase - 0.1f)});
        pose.Turn(k_RightArm, {4.0f - a_rGait.m_fArmSwing * leftAhead, 0, -17.0f});
        pose.Turn(k_RightForearm, {-a_rGait.m_fElbow - 14.0f * Cosine(a_fPhase - 0.08f), 0, 4.0f});
        pose.Turn(k_RightHand, {-10.0f * Cosine(a_fPhase - 0.16f), 0, 0});
        pose.Carry(0.25f * a_rGait.m_fArmSwing * leftAhead, 0.45f * a_rGait.m_fArmSwing * Cosine(a_fPhase - 0.2f));
        Step(pose, a_rGait, k_Left, a_fPhase);
        Step(pose, a_rGait, k_Right, std::fmod(a_fPhase + 0.5f, 1.0f));
        return pose;
    };
    return Record(0.9f, getPose);
}
} // namespace

// Breathes, shifts its weight and looks about.
gfx::Clip MakeIdle()
{
    const auto getPose = [](f32 a_fPhase)
    {
        const auto glance = [a_fPhase](f32 a_fFrom, f32 a_fTo)
        { return Ease(a_fFrom, a_fFrom + 0.1f, a_fPhase) - Ease(a_fTo - 0.1f, a_fTo, a_fPhase); };
        const f32 toLeft = glance(0.15f, 0.5f) - glance(0.55f, 0.92f);
        Pose pose = Stand(Sine(a_fPhase), Sine(2.0f * a_fPhase));
        pose.Aim(k_Head, {-2.0f, 28.0f * toLeft, 3.0f * toLeft});
        return pose;
    };
    return Record(6.0f, getPose);
}

// Lifts its right hand, waves three times and lets it sink.
gfx::Clip MakeWave()
{
    const auto getPose = [](f32 a_fPhase)
    {
        const f32 up = Ease(0.0f, 0.2f, a_fPhase) - Ease(0.76f, 1.0f, a_fPhase);
        const f32 wag = 5.0f * a_fPhase;
        const auto lift = [up](const CKVector3& a_vDown, const CKVector3& a_vUp)
        { return a_vDown + (a_vUp - a_vDown) * up; };
        Pose pose = Stand(up, 0.0f);
        pose.Aim(k_Chest, lift({}, {-3.0f, 5.0f, -6.0f + Sine(wag)}));
        pose.Aim(k_Head, lift({-2.0f, 0, 0}, {-5.0f, -4.0f, -9.0f}));
        // Turned outwards, the elbow bends upwards and the palm looks ahead.
        pose.Turn(k_RightArm, lift({3.0f, 0, -17.0f}, {0, -80.0f, -100.0f - 5.0f * Sine(wag)}));
        pose.Turn(k_RightForearm, lift({-18.0f, 0, 4.0f}, {-52.0f - 22.0f * Sine(wag - 0.05f), 0, 0}));
        pose.Turn(k_RightHand, lift({}, {-18.0f * Sine(wag - 0.2f), 0, 0}));
        return pose;
    };
    return Record(2.2f, getPose);
}

gfx::Clip MakeWalk()
{
    return RecordGait({.m_fStride = k_fWalkStride,
                       .m_fContact = 0.58f,
                       .m_fLowest = 0.02f,
                       .m_fCrouch = 0.022f,
                       .m_fBounce = 0.02f,
                       .m_fFootLift = 0.045f,
                       .m_fLean = 3.0f,
                       .m_fArmSwing = 28.0f,
                       .m_fElbow = 24.0f});
}

gfx::Clip MakeRun()
{
    return RecordGait({.m_fStride = k_fRunStride,
                       .m_fContact = 0.28f,
                       .m_fLowest = 0.13f,
                       .m_fCrouch = 0.04f,
                       .m_fBounce = 0.035f,
                       .m_fFootLift = 0.2f,
                       .m_fLean = 11.0f,
                       .m_fArmSwing = 46.0f,
                       .m_fElbow = 75.0f});
}

// Hops, with its arms thrown up.
gfx::Clip MakeCheer()
{
    const auto getPose = [](f32 a_fPhase)
    {
        const f32 rise = -Cosine(a_fPhase);
        const f32 hop = 0.03f + 0.13f * rise;
        const f32 air = std::max(0.0f, hop - 0.04f); // before that, it stands on its toes
        Pose pose;
        pose.Shift({0, hop, 0});
        pose.Turn(k_Chest, {3.0f - 7.0f * rise, 0, 0});
        pose.Turn(k_Head, {-6.0f, 0, 4.0f * Sine(a_fPhase)});
        for (const Side& rSide : {k_Left, k_Right})
        {
            const f32 stretch = -Cosine(a_fPhase - 0.06f);
            pose.Turn(rSide.m_Arm.m_eUpper, {0, rSide.m_fSign * 70.0f, rSide.m_fSign * (100.0f + 32.0f * stretch)});
            pose.Turn(rSide.m_Arm.m_eLower, {-50.0f + 35.0f * stretch, 0, 0});
            pose.PlaceFoot(rSide, {rSide.m_fSign * 0.02f, air, 0}, 24.0f * Ease(-0.02f, 0.04f, hop));
        }
        return pose;
    };
    return Record(0.8f, getPose);
}

} // namespace figure
