#include "sample/figures/FigurePose.h"

#include "authoring/Ease.h"
#include "core/CKShapes.h"

#include <algorithm>

namespace figure
{

Pose::Pose()
{
    for (u8 bone = 0; bone < k_BoneCount; ++bone)
    {
        const auto& [eParent, vPlace] = k_aJoints[bone];
        m_aBones[bone].translation = eParent == k_NoParent ? vPlace : vPlace - k_aJoints[eParent].m_vPlace;
    }
}

void Pose::Turn(Bone a_eBone, const CKVector3& a_vDegrees)
{
    QuatFromEulerDegrees(m_aBones[a_eBone].rotation, a_vDegrees);
}

void Pose::Aim(Bone a_eBone, const CKVector3& a_vDegrees)
{
    CKQuaternion rotation;
    QuatFromEulerDegrees(rotation, a_vDegrees);
    SetWorld(a_eBone, rotation);
}

void Pose::SetWorld(Bone a_eBone, const CKQuaternion& a_rqRotation)
{
    CKQuaternion parent;
    QuatFromMatrixNormalized(parent, GetMatrix(k_aJoints[a_eBone].m_eParent));
    MultiplyQuat(m_aBones[a_eBone].rotation, {-parent.x, -parent.y, -parent.z, parent.w}, a_rqRotation);
}

void Pose::TurnWhole(const CKVector3& a_vDegrees)
{
    CKQuaternion turn;
    QuatFromEulerDegrees(turn, a_vDegrees);
    CKMatrix matrix;
    UnitQuatToMatrix(turn, matrix);
    auto& [rqPelvis, rvPelvis] = m_aBones[k_Pelvis];
    const CKQuaternion before = rqPelvis;
    MultiplyQuat(rqPelvis, turn, before);
    const CKVector3& vMiddle = k_aJoints[k_Pelvis].m_vPlace;
    rvPelvis = vMiddle + TransformVector(matrix, rvPelvis - vMiddle);
}

void Pose::PlaceFoot(const Side& a_rSide, const CKVector3& a_vOffset, f32 a_fRoll)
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

// What hangs along the one axis bends about the other one.
void Pose::AimAxes(Bone a_eBone, const CKVector3& a_vAlong, const CKVector3& a_vRight)
{
    CKMatrix axes;
    ClearMatrixFlags(axes, CKMatrix::k_ui32Identity);
    axes.right = a_vRight;
    axes.up = -a_vAlong;
    axes.at = CrossVector3(axes.right, axes.up);
    CKQuaternion rotation;
    QuatFromMatrixNormalized(rotation, axes);
    SetWorld(a_eBone, rotation);
}

void Pose::PlaceHand(const Side& a_rSide, const CKVector3& a_vGrip, f32 a_fShare)
{
    if (a_fShare <= 0.0f)
        return;
    constexpr f32 k_fPalm = 0.05f; // below the wrist
    const auto [eUpper, eLower, eHand] = a_rSide.m_Arm;
    const f32 upper = k_aJoints[eUpper].m_vPlace.y - k_aJoints[eLower].m_vPlace.y;
    const f32 lower = k_aJoints[eLower].m_vPlace.y - k_aJoints[eHand].m_vPlace.y + k_fPalm;
    const CKVector3 vShoulder = GetMatrix(eUpper).position;
    const CKVector3 vElbow = GetMatrix(eLower).position;
    const CKMatrix hand = GetMatrix(eHand);
    const CKVector3 vPalm = hand.position - hand.up * k_fPalm;

    CKVector3 vWay = vPalm + (a_vGrip - vPalm) * a_fShare - vShoulder;
    const f32 reach = std::clamp(LengthVector3(vWay), 0.08f, (upper + lower) * 0.995f);
    NormalizeVector3(vWay);
    CKVector3 vOut = vElbow - vShoulder;
    vOut -= vWay * DotVector3(vOut, vWay);
    NormalizeVector3(vOut);
    const f32 along = (upper * upper - lower * lower + reach * reach) / (2.0f * reach);
    const CKVector3 vUpper = vWay * along + vOut * std::sqrt(std::max(0.0f, upper * upper - along * along));
    CKVector3 vAxis = CrossVector3(vWay * reach - vUpper, vUpper);
    NormalizeVector3(vAxis);
    AimAxes(eUpper, vUpper * (1.0f / upper), vAxis);
    AimAxes(eLower, (vWay * reach - vUpper) * (1.0f / lower), vAxis);
}

void Pose::Carry(f32 a_fSwing, f32 a_fDangle)
{
    Turn(k_LeftArm, {a_fSwing - 6.0f, 22.0f, 24.0f});
    Turn(k_LeftForearm, {-72.0f, 0, 0});
    Turn(k_LeftHand, {6.0f, 0, 0});
    Aim(k_Load, {a_fDangle, 0, 0});
}

CKMatrix Pose::GetMatrix(Bone a_eBone) const
{
    CKMatrix matrix;
    if (a_eBone == k_NoParent)
        return matrix;
    UnitQuatToMatrix(m_aBones[a_eBone].rotation, matrix);
    SetMatrixPosition(matrix, m_aBones[a_eBone].translation);
    ConcatMatrixAfter(matrix, GetMatrix(k_aJoints[a_eBone].m_eParent));
    return matrix;
}

// Keys that the others give away are left out.
static void Thin(std::vector<gfx::Clip::Key>& a_raKeys)
{
    constexpr f32 k_fTurn = 0.0008f, k_fShift = 0.0003f;
    const auto isGivenAway =
        [](const gfx::Clip::Key& a_rKey, const gfx::Clip::Key& a_rFrom, const gfx::Clip::Key& a_rTo)
    {
        const gfx::KeyFrame pose = gfx::BlendKeyFrames(
            a_rFrom.m_Pose, a_rTo.m_Pose, (a_rKey.m_fTime - a_rFrom.m_fTime) / (a_rTo.m_fTime - a_rFrom.m_fTime));
        const CKQuaternion &a = pose.rotation, &b = a_rKey.m_Pose.rotation;
        const f32 side = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0.0f ? -1.0f : 1.0f; // both mean the same
        return std::hypot(a.x - side * b.x, std::hypot(a.y - side * b.y, a.z - side * b.z, a.w - side * b.w)) <
                   k_fTurn &&
               DistanceVector3(pose.translation, a_rKey.m_Pose.translation) < k_fShift;
    };
    std::vector<gfx::Clip::Key> aLeft = {a_raKeys.front()};
    for (std::size_t last = 0, i = 2; i < a_raKeys.size(); ++i)
        if (!std::all_of(a_raKeys.begin() + last + 1, a_raKeys.begin() + i,
                         [&](const gfx::Clip::Key& r) { return isGivenAway(r, aLeft.back(), a_raKeys[i]); }))
        {
            last = i - 1;
            aLeft.push_back(a_raKeys[last]);
        }
    aLeft.push_back(a_raKeys.back());
    a_raKeys = std::move(aLeft);
}

gfx::Clip Record(f32 a_fDuration, const std::function<Pose(f32)>& a_rGetPose, u32 a_ui32Steps)
{
    gfx::Clip clip;
    clip.m_fDuration = a_fDuration;
    clip.m_vCentre = {0, 1.0f, 0};
    clip.m_fRadius = 1.2f;
    clip.m_aTracks.resize(k_BoneCount);
    for (u32 i = 0; i <= a_ui32Steps; ++i)
    {
        const f32 phase = f32(i) / f32(a_ui32Steps);
        const Pose pose = a_rGetPose(phase);
        for (u8 bone = 0; bone < k_BoneCount; ++bone)
            clip.m_aTracks[bone].push_back({phase * a_fDuration, pose.m_aBones[bone]});
    }
    std::ranges::for_each(clip.m_aTracks, Thin);
    return clip;
}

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
    a_rPose.PlaceFoot(
        a_rSide, {0, a_rGait.m_fFootLift * Sine(swing * 0.5f) + ahead / a_rGait.m_fStride * a_rGait.m_fClimb, ahead},
        roll);
}

} // namespace figure
