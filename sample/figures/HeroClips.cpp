#include "sample/figures/HeroClips.h"

#include "authoring/Ease.h"
#include "core/CKShapes.h"
#include "sample/figures/HeroMotion.h"

namespace figure
{
namespace
{
CKVector3 Scale(const CKVector3& a_vA, const CKVector3& a_vB)
{
    return {a_vA.x * a_vB.x, a_vA.y * a_vB.y, a_vA.z * a_vB.z};
}

// Of what moves with a bone.
CKVector3 GetGrowth(u8 a_ui8Bone, const Build& a_rBuild)
{
    const f32 girth = a_rBuild.m_fGirth;
    switch (a_ui8Bone)
    {
    case k_Head:
        return CKVector3{1.0f, 1.0f, 1.0f} * (a_rBuild.m_vSize.y * a_rBuild.m_fHead);
    case k_LeftHand:
    case k_RightHand:
        return CKVector3{1.0f, 1.0f, 1.0f} * (a_rBuild.m_vSize.y * a_rBuild.m_fHands);
    case k_Pelvis:
    case k_Chest:
        return Scale(a_rBuild.m_vSize, {1.0f, 1.0f, girth});
    default:
        return CKVector3{a_rBuild.m_vSize.y * girth, a_rBuild.m_vSize.y, a_rBuild.m_vSize.z * girth};
    }
}
} // namespace

void Fit(gfx::Clip& a_rClip, const Build& a_rBuild)
{
    for (auto& rTrack : a_rClip.m_aTracks)
        for (gfx::Clip::Key& rKey : rTrack)
            rKey.m_Pose.translation = Scale(rKey.m_Pose.translation, a_rBuild.m_vSize);
    a_rClip.m_vCentre = Scale(a_rClip.m_vCentre, a_rBuild.m_vSize);
    a_rClip.m_fRadius = 2.2f * a_rBuild.m_vSize.y; // some clips carry the figure away from its place
}

HeroClips MakeHeroClips(const Build& a_rBuild)
{
    HeroClips clips;
    AddFeetClips(clips, a_rBuild);
    AddAirClips(clips);
    AddLedgeClips(clips, a_rBuild);
    AddFightClips(clips);
    for (gfx::Clip& rClip : clips)
    {
        if (rClip.m_aTracks.empty()) // whoever waits for the end of a clip that is missing waits for ever
            rClip = clips[33];
        else
            Fit(rClip, a_rBuild);
    }
    return clips;
}

template <class Clips>
static Clips FitAll(Clips a_Clips, const Build& a_rBuild)
{
    for (gfx::Clip& rClip : a_Clips)
        Fit(rClip, a_rBuild);
    return a_Clips;
}

RopeClips MakeRopeClips(const Build& a_rBuild)
{
    return FitAll(MoveOnRope(a_rBuild), a_rBuild);
}

CrankClips MakeCrankClips(const Build& a_rBuild)
{
    return FitAll(TurnCrank(), a_rBuild);
}

RideClips MakeRideClips(const Build& a_rBuild)
{
    return FitAll(RideCableCar(), a_rBuild);
}

std::array<gfx::Clip, 1> MakeLampLighter(const Build& a_rBuild)
{
    return FitAll(std::array{SitAndLight()}, a_rBuild);
}

std::array<gfx::Clip, 1> MakeSitter(const Build& a_rBuild)
{
    return FitAll(std::array{SitAndWatch()}, a_rBuild);
}

TowClips MakeTowClips(const Build& a_rBuild)
{
    return FitAll(HaulRope(a_rBuild), a_rBuild);
}

PushClips MakePushClips(const Build& a_rBuild)
{
    return FitAll(MovePushing(a_rBuild), a_rBuild);
}

std::array<gfx::Clip, 1> MakeFinder(const Build& a_rBuild)
{
    Stance lifts = {.m_vHips = {0, 0.01f, 0}, .m_vChest = {-8.0f, 0, 0}, .m_vHead = {-16.0f, 0, 0}};
    lifts.m_LeftArm = lifts.m_RightArm = {{-168.0f, 0, 4.0f}, 12.0f};
    Stance bends = {.m_vHips = {0, -0.08f, 0}, .m_vChest = {10.0f, 0, 0}};
    bends.m_LeftArm = bends.m_RightArm = {{-60.0f, 0, 8.0f}, 50.0f};
    return FitAll(std::array{Move(2.2f, {{0.0f, bends}, {0.16f, lifts}, {0.9f, lifts}, {1.0f, k_Stands}})}, a_rBuild);
}

// The palm stays level, or the friend on it would tip over.
static gfx::Clip MoveOnPalm(f32 a_fSeconds, const ArmStance& a_rFrom, const ArmStance& a_rTo, const Build& a_rBuild)
{
    const auto getPose = [&](f32 a_fPhase)
    {
        const f32 share = Ease(0.0f, 1.0f, a_fPhase);
        Stance stance;
        stance.m_RightArm = {MixVector3(a_rFrom.m_vTurn, a_rTo.m_vTurn, share),
                             std::lerp(a_rFrom.m_fElbow, a_rTo.m_fElbow, share)};
        stance.m_vHead = {-6.0f * share, -14.0f * share, 0};
        Pose pose = TakeStance(stance);
        pose.Aim(k_RightHand, {});
        return pose;
    };
    gfx::Clip clip = Record(a_fSeconds, getPose);
    Fit(clip, a_rBuild);
    return clip;
}

constexpr ArmStance k_AtSack = {{34.0f, 0, 26.0f}, 72.0f}, k_HeldOut = {{-34.0f, 4.0f, 8.0f}, 42.0f},
                    k_HeldUp = {{-58.0f, 10.0f, 12.0f}, 46.0f};

gfx::Clip MakeRaisedArm(const Build& a_rBuild)
{
    return MoveOnPalm(1.0f, k_HeldUp, k_HeldUp, a_rBuild);
}

std::array<gfx::Clip, 3> MakeCompassCarrier(const Build& a_rBuild)
{
    return {MoveOnPalm(0.5f, ArmStance(), k_AtSack, a_rBuild), MoveOnPalm(0.4f, k_AtSack, k_HeldOut, a_rBuild),
            MoveOnPalm(0.3f, k_HeldOut, k_HeldUp, a_rBuild)};
}

// He points ahead and looks about; he has landed in a crouch.
std::array<gfx::Clip, 2> MakeCompassRider(const Build& a_rBuild)
{
    const auto ride = [](f32 a_fPhase)
    {
        Stance stance;
        stance.m_RightArm = {{-96.0f + 5.0f * Sine(2.0f * a_fPhase), 0, 6.0f}, 6.0f};
        stance.m_LeftArm = {{6.0f, 0, 58.0f + 8.0f * Sine(a_fPhase)}, 14.0f};
        stance.m_vPelvis = {0, 0, 3.0f * Sine(a_fPhase)};
        stance.m_vHead = {-4.0f, 16.0f * Sine(a_fPhase), 0};
        return stance;
    };
    Stance crouch = ride(0.0f);
    crouch.m_vHips.y = -0.22f;
    crouch.m_vChest.x = 24.0f;
    return FitAll(std::array{Move(2.4f, ride), Move(0.3f, {{0.0f, crouch}, {1.0f, ride(0.0f)}})}, a_rBuild);
}

// The whole arm calls: his hands are seen from afar, the rest of him isn't.
std::array<gfx::Clip, 2> MakeGuideClips(const Build& a_rBuild)
{
    Stance calls = {.m_vHips = {0, -0.03f, 0}, .m_vChest = {-4.0f, 0, 0}, .m_vHead = {-10.0f, 0, 6.0f}};
    calls.m_RightArm = {{-150.0f, 0, 14.0f}, 10.0f};
    calls.m_LeftArm = {{8.0f, 0, 34.0f}, 30.0f};
    Stance pulls = calls;
    pulls.m_vHips.y = 0.02f;
    pulls.m_vChest.x = 5.0f;
    pulls.m_RightArm = {{-96.0f, 0, 10.0f}, 96.0f};

    Stance points = {.m_vHips = {0, -0.05f, 0},
                     .m_vPelvis = {0, -24.0f, 0},
                     .m_vChest = {0, -66.0f, -6.0f},
                     .m_vHead = {-4.0f, -78.0f, 0}};
    points.m_RightArm = {{0, 0, 98.0f}, 2.0f};
    points.m_LeftArm = {{10.0f, 0, 24.0f}, 50.0f};
    Stance asks = points; // whether that was understood
    asks.m_vHead = {-6.0f, 6.0f, 8.0f};
    asks.m_RightArm.m_vTurn.z = 92.0f;
    return FitAll(
        std::array{
            Move(1.7f, {{0.0f, k_Stands},
                        {0.2f, calls},
                        {0.35f, pulls},
                        {0.5f, calls},
                        {0.65f, pulls},
                        {0.8f, calls},
                        {1.0f, k_Stands}}),
            Move(2.1f,
                 {{0.0f, k_Stands}, {0.25f, points}, {0.5f, points}, {0.62f, asks}, {0.8f, asks}, {1.0f, k_Stands}})},
        a_rBuild);
}

// The hammer's shaft points where the hand does: up, and to his right at a positive angle.
std::array<gfx::Clip, 3> MakeBellStriker(const Build& a_rBuild)
{
    struct Blow
    {
        CKVector3 m_vArm;
        f32 m_fElbow;
        f32 m_fHammer;
        CKVector3 m_vChest;
    };
    constexpr Blow k_Holds = {{-20.0f, 0, 30.0f}, 60.0f, 0.0f, {}};
    constexpr Blow k_WindsUp = {{0, 0, 165.0f}, 20.0f, -50.0f, {0, 0, -16.0f}};
    constexpr Blow k_Hits = {{0, 0, 92.0f}, 4.0f, 62.0f, {0, 0, 14.0f}};
    const auto move = [](f32 a_fSeconds, const Blow& a_rFrom, const Blow& a_rTo, f32 a_fPower)
    {
        const auto getPose = [&](f32 a_fPhase)
        {
            const f32 share = std::pow(a_fPhase, a_fPower);
            Stance stance = {.m_vChest = MixVector3(a_rFrom.m_vChest, a_rTo.m_vChest, share),
                             .m_vHead = {-8.0f, -40.0f, 0}}; // he looks at what he strikes
            stance.m_LeftArm = {{0, 0, 40.0f}, 20.0f};
            stance.m_RightArm = {MixVector3(a_rFrom.m_vArm, a_rTo.m_vArm, share),
                                 std::lerp(a_rFrom.m_fElbow, a_rTo.m_fElbow, share)};
            Pose pose = TakeStance(stance);
            pose.Aim(k_RightHand, {0, 0, std::lerp(a_rFrom.m_fHammer, a_rTo.m_fHammer, share)});
            return pose;
        };
        return Record(a_fSeconds, getPose);
    };
    return FitAll(std::array{move(0.7f, k_Holds, k_WindsUp, 0.6f), move(0.2f, k_WindsUp, k_Hits, 2.0f),
                             move(0.9f, k_Hits, k_Holds, 0.5f)},
                  a_rBuild);
}

// He is about to strike, looks at his hand, and lets his head hang.
gfx::Clip MakeEmptyHand(const Build& a_rBuild)
{
    Stance strikes;
    strikes.m_RightArm = {{-168.0f, 0, -30.0f}, 8.0f};
    strikes.m_LeftArm = {{8.0f, 0, 20.0f}, 30.0f};
    strikes.m_vHead = {-8.0f, -14.0f, 0};
    strikes.m_vChest = {-4.0f, -6.0f, 0};
    Stance looks = strikes;
    looks.m_RightArm = {{-140.0f, 0, -30.0f}, 52.0f};
    looks.m_vHead = {-16.0f, -34.0f, 8.0f};
    Stance hangs = strikes;
    hangs.m_RightArm = {{-72.0f, 0, 14.0f}, 50.0f};
    hangs.m_vHead = {24.0f, -10.0f, 0};
    hangs.m_vChest = {7.0f, -3.0f, 0};
    gfx::Clip clip = Move(9.0f, {{0.0f, strikes},
                                 {0.2f, strikes},
                                 {0.3f, looks},
                                 {0.5f, looks},
                                 {0.6f, hangs},
                                 {0.82f, hangs},
                                 {1.0f, strikes}});
    Fit(clip, a_rBuild);
    return clip;
}

void Reshape(gfx::Mesh& a_rBody, const Build& a_rBuild)
{
    for (std::size_t i = 0; i < a_rBody.m_aPositions.size(); ++i)
    {
        const gfx::Skin::Vertex& rSkin = a_rBody.m_pSkin->m_aVertices[i];
        CKVector3 vPlace;
        for (std::size_t bone = 0; bone < rSkin.m_aui8Bones.size(); ++bone)
        {
            const CKVector3& vJoint = k_aJoints[rSkin.m_aui8Bones[bone]].m_vPlace;
            const CKVector3 vGrown =
                Scale(a_rBody.m_aPositions[i] - vJoint, GetGrowth(rSkin.m_aui8Bones[bone], a_rBuild));
            vPlace += (Scale(vJoint, a_rBuild.m_vSize) + vGrown) * rSkin.m_afWeights[bone];
        }
        a_rBody.m_aPositions[i] = vPlace;
    }
    for (u8 bone = 0; bone < k_BoneCount; ++bone)
        SetMatrixPosition(a_rBody.m_pSkin->m_aInverseBind[bone], -Scale(k_aJoints[bone].m_vPlace, a_rBuild.m_vSize));
}

} // namespace figure
