#include "sample/figures/AnimalParts.h"

#include "authoring/Ease.h"
#include "authoring/Sculptor.h"
#include "core/CKQuaternion.h"

#include <cmath>
#include <functional>
#include <span>

namespace animal
{
namespace
{
using Joints = std::span<const CKVector3>; // where the bones stand while nothing is turned

f32 Sine(f32 a_fPhase)
{
    return std::sin(k_fTwoPi * a_fPhase);
}

class Pose
{
public:
    explicit Pose(Joints a_avJoints)
    {
        for (const CKVector3& vJoint : a_avJoints)
            m_aBones.push_back({{}, vJoint - (m_aBones.empty() ? CKVector3() : a_avJoints[0])});
    }
    // Degrees; about x, what looks ahead looks down, and what hangs swings back.
    void Turn(u32 a_ui32Bone, const CKVector3& a_vDegrees)
    {
        QuatFromEulerDegrees(m_aBones[a_ui32Bone].rotation, a_vDegrees);
    }
    void Shift(u32 a_ui32Bone, const CKVector3& a_vBy) { m_aBones[a_ui32Bone].translation += a_vBy; }

    std::vector<gfx::KeyFrame> m_aBones;
};

gfx::Clip Record(Joints a_avJoints, f32 a_fSeconds, u32 a_ui32Steps, const std::function<void(Pose&, f32)>& a_rSetPose)
{
    gfx::Clip clip;
    clip.m_fDuration = a_fSeconds;
    clip.m_vCentre = a_avJoints[0];
    clip.m_fRadius = 1.2f;
    clip.m_aTracks.resize(a_avJoints.size());
    for (u32 i = 0; i <= a_ui32Steps; ++i)
    {
        const f32 phase = f32(i) / f32(a_ui32Steps);
        Pose pose(a_avJoints);
        a_rSetPose(pose, phase);
        for (std::size_t bone = 0; bone < a_avJoints.size(); ++bone)
            clip.m_aTracks[bone].push_back({phase * a_fSeconds, pose.m_aBones[bone]});
    }
    return clip;
}

Parts Join(const Sculptor& a_rBody, Joints a_avJoints)
{
    Parts parts;
    parts.m_pMesh = a_rBody.GetMesh();
    for (std::size_t i = 0; i < a_avJoints.size(); ++i)
    {
        SetMatrixPosition(parts.m_pMesh->m_pSkin->m_aInverseBind.emplace_back(), -a_avJoints[i]);
        parts.m_aBones.push_back(
            {.m_i32Id = i32(i), .m_bPop = i != 0, .m_bPush = i != 0 && i + 1 != a_avJoints.size()});
    }
    return parts;
}

// --- Sheep

enum SheepBone : u8
{
    k_Trunk,
    k_Head,
    k_FirstLeg, // front left, front right, back left, back right
};
constexpr f32 k_fHip = 0.44f;
constexpr CKVector3 k_avSheep[] = {{0, 0.6f, 0},
                                   {0, 0.7f, 0.4f},
                                   {0.16f, k_fHip, 0.28f},
                                   {-0.16f, k_fHip, 0.28f},
                                   {0.16f, k_fHip, -0.28f},
                                   {-0.16f, k_fHip, -0.28f}};

struct Gait
{
    Joints m_avJoints;
    f32 m_fSpeed = 0.0f;
    f32 m_fStride = 0.0f;
    f32 m_fContact = 0.0f; // how much of it a foot is on the ground
    std::array<f32, 4> m_afLegs;
    f32 m_fBounce = 0.0f;
    f32 m_fPitch = 0.0f; // degrees
};

// On the ground, a foot goes back just as fast as the animal goes on.
gfx::Clip RecordGait(const Gait& a_rGait)
{
    const f32 hip = a_rGait.m_avJoints[k_FirstLeg].y, lift = 0.2f * hip;
    return Record(a_rGait.m_avJoints, a_rGait.m_fStride / a_rGait.m_fSpeed, 20,
                  [&](Pose& a_rPose, f32 a_fPhase)
                  {
                      a_rPose.Shift(k_Trunk, {0, a_rGait.m_fBounce * Sine(a_fPhase), 0});
                      a_rPose.Turn(k_Trunk, {a_rGait.m_fPitch * Sine(a_fPhase + 0.2f), 0, 0});
                      a_rPose.Turn(k_Head, {6.0f - 5.0f * Sine(2.0f * a_fPhase), 0, 0});
                      for (u32 leg = 0; leg < 4; ++leg)
                      {
                          const f32 phase = std::fmod(a_fPhase + a_rGait.m_afLegs[leg], 1.0f);
                          const f32 contact = a_rGait.m_fContact;
                          const f32 swing = std::max(0.0f, (phase - contact) / (1.0f - contact));
                          const f32 ahead = a_rGait.m_fStride * (contact * 0.5f - std::min(phase, contact) +
                                                                 contact * Ease(0.0f, 1.0f, swing));
                          a_rPose.Turn(k_FirstLeg + leg,
                                       {-std::asin(std::clamp(ahead / hip, -0.9f, 0.9f)) * k_fRadiansToDegrees, 0, 0});
                          a_rPose.Shift(k_FirstLeg + leg, {0, lift * Sine(0.5f * swing), 0});
                      }
                  });
}

// Pulls at the grass, and lifts its head to chew.
void Graze(Pose& a_rPose, f32 a_fPhase)
{
    const f32 down = 1.0f - Ease(0.6f, 0.7f, a_fPhase) + Ease(0.9f, 1.0f, a_fPhase);
    const f32 tug = down * std::max(0.0f, Sine(6.0f * a_fPhase));
    const f32 chew = (1.0f - down) * Sine(18.0f * a_fPhase);
    a_rPose.Turn(k_Trunk, {5.0f * down, 0, 0});
    a_rPose.Shift(k_Head, {0, -0.1f * down, 0.05f * down});
    a_rPose.Turn(k_Head, {68.0f * down - 9.0f * tug + 2.0f * chew, 12.0f * down * Sine(a_fPhase), 3.0f * chew});
}

void LookUp(Pose& a_rPose, f32 a_fPhase)
{
    a_rPose.Turn(k_Head, {-12.0f + 2.0f * Sine(3.0f * a_fPhase), 26.0f * Sine(a_fPhase), 0});
}

Sculptor SculptSheep()
{
    constexpr CKColour k_Wool = {246, 238, 222, 255}, k_Shade = {228, 216, 198, 255}, k_Skin = {74, 66, 72, 255};
    constexpr CKColour k_Eye = {250, 248, 240, 255}, k_Pupil = {36, 30, 36, 255};
    Sculptor sheep;
    sheep.MoveWith(k_Trunk);
    sheep.AddEgg(k_Wool, {0, 0.64f, 0}, {0.35f, 0.33f, 0.5f}, 11);
    for (const auto& [x, y, z] : {CKVector3{0.2f, 0.76f, 0.26f},
                                  {-0.21f, 0.74f, 0.2f},
                                  {0.22f, 0.72f, -0.2f},
                                  {-0.19f, 0.76f, -0.25f},
                                  {0.0f, 0.84f, 0.04f},
                                  {0.02f, 0.78f, -0.36f}})
        sheep.AddEgg(k_Wool, {x, y, z}, {0.19f, 0.16f, 0.2f}, 6);
    sheep.AddEgg(k_Shade, {0, 0.66f, -0.54f}, {0.08f, 0.11f, 0.09f}, 6); // its tail
    sheep.MoveWith(k_Head);
    sheep.AddEgg(k_Wool, {0, 0.76f, 0.46f}, {0.17f, 0.18f, 0.17f}, 8);
    sheep.AddEgg(k_Skin, {0, 0.77f, 0.68f}, {0.12f, 0.13f, 0.2f}, 10);
    sheep.AddEgg(k_Wool, {0, 0.91f, 0.57f}, {0.13f, 0.09f, 0.13f}, 7);
    for (const f32 side : {1.0f, -1.0f})
    {
        sheep.AddEgg(k_Skin, {0.2f * side, 0.82f, 0.56f}, {0.11f, 0.035f, 0.055f}, 6);
        sheep.AddEgg(k_Eye, {0.085f * side, 0.83f, 0.76f}, {0.036f, 0.04f, 0.03f}, 6);
        sheep.AddEgg(k_Pupil, {0.095f * side, 0.83f, 0.782f}, {0.019f, 0.024f, 0.018f}, 5);
    }
    for (u32 leg = 0; leg < 4; ++leg)
    {
        const CKVector3& vHip = k_avSheep[k_FirstLeg + leg];
        sheep.MoveWith(u8(k_FirstLeg + leg));
        sheep.AddColumn(k_Skin, {{0.5f, 0.06f}, {0.1f, 0.042f}, {0.04f, 0.058f}, {0, 0.055f}, {0, 0}},
                        {vHip.x, 0, vHip.z}, 1.0f, 5);
    }
    return sheep;
}

// --- Pony

constexpr u8 k_ui8Tail = 6;
constexpr CKVector3 k_avPony[] = {{0, 0.78f, 0},         {0, 0.96f, 0.44f},     {0.14f, 0.6f, 0.36f},
                                  {-0.14f, 0.6f, 0.36f}, {0.14f, 0.6f, -0.36f}, {-0.14f, 0.6f, -0.36f},
                                  {0, 0.9f, -0.52f}};

Sculptor SculptPony(CKColour a_Coat, CKColour a_Mane, CKColour a_Blanket)
{
    constexpr CKColour k_Hoof = {70, 56, 52, 255}, k_Eye = {34, 26, 30, 255}, k_Muzzle = {236, 208, 192, 255};
    Sculptor pony(0.8f);
    pony.MoveWith(k_Trunk);
    pony.AddEgg(a_Coat, {0, 0.78f, 0.02f}, {0.25f, 0.27f, 0.56f}, 12);
    pony.AddEgg(a_Blanket, {0, 0.84f, -0.04f}, {0.265f, 0.24f, 0.27f}, 12);
    pony.AddEgg(a_Blanket, {0, 0.86f, 0.42f}, {0.2f, 0.25f, 0.08f}, 10); // its collar
    pony.MoveWith(k_Head);
    pony.AddBall(
        a_Coat,
        [](const CKVector3& v) { // its neck rises ahead
            return CKVector3{0.13f * v.x, 1.1f + 0.3f * v.y - 0.08f * v.z, 0.56f + 0.16f * v.z + 0.14f * v.y};
        },
        10);
    pony.AddBall(
        a_Coat,
        [](const CKVector3& v) {
            return CKVector3{(0.11f - 0.02f * v.z) * v.x, 1.3f + 0.12f * v.y - 0.12f * v.z,
                             0.84f + 0.24f * v.z + 0.04f * v.y};
        },
        10);
    pony.AddEgg(k_Muzzle, {0, 1.17f, 1.05f}, {0.085f, 0.075f, 0.08f}, 8);
    for (u32 i = 0; i < 5; ++i)
        pony.AddEgg(a_Mane, {0.02f * (i % 2 ? 1.0f : -1.0f), 1.42f - 0.11f * f32(i), 0.68f - 0.08f * f32(i)},
                    {0.055f, 0.1f, 0.11f}, 6);
    for (const f32 side : {1.0f, -1.0f})
    {
        pony.AddEgg(a_Coat, {0.07f * side, 1.47f, 0.7f}, {0.03f, 0.08f, 0.03f}, 5);
        pony.AddEgg(k_Eye, {0.1f * side, 1.34f, 0.86f}, {0.022f, 0.034f, 0.03f}, 6);
    }
    for (u32 leg = 0; leg < 4; ++leg)
    {
        const CKVector3& vHip = k_avPony[k_FirstLeg + leg];
        pony.MoveWith(u8(k_FirstLeg + leg));
        pony.AddColumn(a_Coat, {{0.7f, 0.0f}, {0.66f, 0.1f}, {0.45f, 0.085f}, {0.3f, 0.05f}, {0.1f, 0.048f}},
                       {vHip.x, 0, vHip.z}, 1.0f, 7);
        pony.AddColumn(k_Hoof, {{0.11f, 0.055f}, {0.0f, 0.07f}, {0, 0}}, {vHip.x, 0, vHip.z}, 1.0f, 7);
    }
    pony.MoveWith(k_ui8Tail);
    pony.AddBall(
        a_Mane,
        [](const CKVector3& v)
        {
            const f32 along = 0.5f - 0.5f * v.z;
            return CKVector3{0.07f * v.x, 0.92f + 0.07f * v.y - 0.3f * along * along, -0.5f - 0.5f * along};
        },
        8);
    return pony;
}

// Its forelegs under its chest, and down again.
void Leap(Pose& a_rPose, f32 a_fPhase)
{
    const f32 up = Sine(0.5f * a_fPhase);
    a_rPose.Shift(k_Trunk, {0, 1.0f * up, 0});
    a_rPose.Turn(k_Trunk, {-22.0f * Sine(a_fPhase + 0.1f), 0, 0});
    for (u32 leg = 0; leg < 4; ++leg)
        a_rPose.Turn(k_FirstLeg + leg, {(leg < 2 ? -62.0f : 52.0f) * up, 0, 0});
    a_rPose.Turn(k_ui8Tail, {-30.0f * up, 0, 0});
}

// --- Swallow

constexpr CKVector3 k_avSwallow[] = {{}, {0.05f, 0.02f, 0.04f}, {-0.05f, 0.02f, 0.04f}};

// A few beats, and a glide.
gfx::Clip RecordFlight(f32 a_fSeconds, f32 a_fBeats, f32 a_fGlide)
{
    return Record(k_avSwallow, a_fSeconds, 40,
                  [=](Pose& a_rPose, f32 a_fPhase)
                  {
                      const f32 share = std::min(a_fPhase / (1.0f - a_fGlide), 1.0f);
                      const f32 wings = 8.0f + 42.0f * std::sin(k_fTwoPi * a_fBeats * share);
                      a_rPose.Turn(0, {-4.0f + 3.0f * Sine(a_fPhase), 0, 5.0f * Sine(a_fPhase)});
                      a_rPose.Turn(1, {0, 0, wings});
                      a_rPose.Turn(2, {0, 0, -wings});
                  });
}

Sculptor SculptSwallow()
{
    constexpr CKColour k_Back = {48, 62, 116, 255}, k_Breast = {250, 238, 216, 255}, k_Throat = {206, 96, 56, 255};
    constexpr CKColour k_Beak = {60, 52, 50, 255};
    Sculptor swallow;
    swallow.MoveWith(u8(0));
    swallow.AddEgg(k_Back, {0, 0.015f, 0}, {0.075f, 0.07f, 0.21f}, 8);
    swallow.AddEgg(k_Breast, {0, -0.015f, 0.02f}, {0.066f, 0.062f, 0.17f}, 8);
    swallow.AddEgg(k_Back, {0, 0.03f, 0.2f}, {0.062f, 0.06f, 0.07f}, 7);
    swallow.AddEgg(k_Throat, {0, 0.0f, 0.215f}, {0.045f, 0.04f, 0.055f}, 6);
    swallow.AddEgg(k_Beak, {0, 0.025f, 0.27f}, {0.016f, 0.012f, 0.035f}, 4);
    for (const f32 side : {1.0f, -1.0f}) // its tail is a fork
        swallow.AddBall(
            k_Back,
            [=](const CKVector3& v)
            {
                const f32 out = 0.5f - 0.5f * v.z;
                return CKVector3{side * 0.11f * out * out + 0.028f * v.x * (1.0f - 0.7f * out), 0.01f + 0.008f * v.y,
                                 -0.14f - 0.3f * out};
            },
            6);
    for (const u8 wing : {u8(1), u8(2)})
    {
        const f32 side = wing == 1 ? 1.0f : -1.0f;
        swallow.MoveWith(wing);
        swallow.AddBall(
            k_Back,
            [=](const CKVector3& v)
            {
                const f32 out = 0.5f + 0.5f * side * v.x;
                return CKVector3{side * (0.03f + 0.47f * out), 0.02f + 0.012f * v.y,
                                 0.05f + 0.085f * v.z * (1.0f - 0.75f * out) - 0.2f * out * out};
            },
            8);
    }
    return swallow;
}

// --- Puffball

constexpr CKVector3 k_avPuffball[] = {{}, {0, 0.1f, 0}};

Sculptor SculptPuffball()
{
    constexpr CKColour k_Skin = {250, 240, 216, 255}, k_Wart = {236, 188, 92, 255}, k_Stem = {214, 196, 160, 255};
    constexpr u32 k_ui32Warts = 16;
    Sculptor puffball;
    puffball.MoveWith(u8(0));
    puffball.AddColumn(k_Stem, {{0.14f, 0.16f}, {0.05f, 0.13f}, {-0.05f, 0.17f}}, {}, 1.0f, 9);
    puffball.MoveWith(u8(1));
    const CKVector3 vMiddle = {0, 0.06f + k_fPuffball, 0};
    puffball.AddEgg(k_Skin, vMiddle, {k_fPuffball, 0.92f * k_fPuffball, k_fPuffball}, 14);
    for (u32 i = 0; i < k_ui32Warts; ++i)
    {
        const f32 up = 1.0f - 1.2f * (f32(i) + 0.5f) / k_ui32Warts, angle = 2.4f * f32(i);
        const f32 out = std::sqrt(1.0f - up * up);
        const CKVector3 vOut = {out * std::sin(angle), 0.92f * up, out * std::cos(angle)};
        puffball.AddEgg(k_Wart, vMiddle + vOut * k_fPuffball,
                        CKVector3{1, 1, 1} * (0.03f + 0.022f * std::max(up, 0.0f)), 5);
    }
    return puffball;
}
} // namespace

Parts MakeSheep()
{
    Parts sheep = Join(SculptSheep(), k_avSheep);
    sheep.m_aClips = {Record(k_avSheep, 8.0f, 72, Graze),
                      RecordGait({k_avSheep, k_fSheepWalk, 0.6f, 0.62f, {0.25f, 0.75f, 0.0f, 0.5f}, 0.008f, 1.0f}),
                      RecordGait({k_avSheep, k_fSheepRun, 1.3f, 0.3f, {0.0f, 0.1f, 0.5f, 0.6f}, 0.06f, 8.0f}),
                      Record(k_avSheep, 3.0f, 24, LookUp)};
    sheep.m_aui8Gaits = {0, 1, 2, 3, 3};
    return sheep;
}

Parts MakePony(CKColour a_Coat, CKColour a_Mane, CKColour a_Blanket)
{
    constexpr f32 k_fTurn = 14.0f;
    Parts pony = Join(SculptPony(a_Coat, a_Mane, a_Blanket), k_avPony);
    const Gait gallop = {k_avPony, 7.0f, 2.3f, 0.3f, {0.0f, 0.12f, 0.5f, 0.6f}, 0.08f, 9.0f};
    const auto turn = [&](f32 a_fDegrees)
    {
        gfx::Clip clip = RecordGait(gallop);
        for (gfx::Clip::Key& rKey : clip.m_aTracks[k_Trunk])
            RotateQuat(rKey.m_Pose.rotation, k_vWorldUp, a_fDegrees);
        return clip;
    };
    const auto stand = [](Pose& a_rPose, f32 a_fPhase)
    {
        a_rPose.Turn(k_Head, {5.0f * Sine(a_fPhase), 9.0f * Sine(2.0f * a_fPhase), 0});
        a_rPose.Turn(k_ui8Tail, {0, 0, 12.0f * Sine(3.0f * a_fPhase)});
    };
    const auto stumble = [](Pose& a_rPose, f32 a_fPhase)
    {
        const f32 down = Sine(0.5f * a_fPhase);
        a_rPose.Shift(k_Trunk, {0.1f * Sine(2.0f * a_fPhase), -0.12f * down, 0});
        a_rPose.Turn(k_Trunk, {10.0f * down, 14.0f * Sine(1.5f * a_fPhase), 8.0f * Sine(2.0f * a_fPhase)});
        a_rPose.Turn(k_Head, {-30.0f * down, 0, 0});
        for (u32 leg = 0; leg < 4; ++leg)
            a_rPose.Turn(k_FirstLeg + leg, {34.0f * Sine(2.0f * a_fPhase + 0.25f * f32(leg)), 0, 0});
    };
    pony.m_aClips = {Record(k_avPony, 3.0f, 24, stand),
                     RecordGait(gallop),
                     turn(k_fTurn),
                     turn(-k_fTurn),
                     Record(k_avPony, 0.6f, 16, Leap),
                     Record(k_avPony, 0.6f, 16, stumble)};
    pony.m_aui8Gaits = {0, 1, 1, 0, 0};
    return pony;
}

Parts MakeSwallow()
{
    Parts swallow = Join(SculptSwallow(), k_avSwallow);
    swallow.m_aClips = {RecordFlight(1.7f, 4.0f, 0.5f), RecordFlight(0.6f, 3.0f, 0.0f)};
    swallow.m_aui8Gaits = {1, 0, 1, 1, 1};
    return swallow;
}

// It sways, and swells a little: it is about to.
Parts MakePuffball()
{
    Parts puffball = Join(SculptPuffball(), k_avPuffball);
    puffball.m_aClips = {Record(k_avPuffball, 2.6f, 24,
                                [](Pose& a_rPose, f32 a_fPhase)
                                {
                                    a_rPose.Turn(1, {5.0f * Sine(a_fPhase), 0, 6.0f * Sine(a_fPhase + 0.25f)});
                                    a_rPose.Shift(1, {0, 0.025f * (1.0f + Sine(2.0f * a_fPhase)), 0});
                                })};
    puffball.m_aui8Gaits = {};
    return puffball;
}

} // namespace animal
