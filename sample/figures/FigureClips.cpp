#include "authoring/Ease.h"
#include "sample/figures/FigurePose.h"

#include <algorithm>

namespace figure
{
namespace
{
constexpr CKVector3 k_vHeldUp = {-0.3f, 1.1f, 0.36f}; // the right hand, with a lantern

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
    return Record(k_fStrideSeconds, getPose);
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

// Nods, and beats time to its words with an open hand.
gfx::Clip MakeTelling()
{
    const auto getPose = [](f32 a_fPhase)
    {
        const f32 up = Ease(0.0f, 0.18f, a_fPhase) - Ease(0.8f, 1.0f, a_fPhase);
        const f32 beat = Sine(3.0f * a_fPhase);
        const auto lift = [up](const CKVector3& a_vDown, const CKVector3& a_vUp)
        { return a_vDown + (a_vUp - a_vDown) * up; };
        Pose pose = Stand(0.5f * up, 0.0f);
        pose.Aim(k_Chest, lift({}, {2.0f + beat, -4.0f, 0}));
        pose.Aim(k_Head, lift({-2.0f, 0, 0}, {2.0f + 4.0f * Sine(3.0f * a_fPhase - 0.1f), 3.0f, 3.0f}));
        pose.Turn(k_RightArm, lift({3.0f, 0, -17.0f}, {-34.0f - 5.0f * beat, 0, -26.0f}));
        pose.Turn(k_RightForearm, lift({-18.0f, 0, 4.0f}, {-62.0f - 16.0f * beat, 0, -14.0f}));
        pose.Turn(k_RightHand, lift({}, {14.0f * Sine(3.0f * a_fPhase - 0.12f), 60.0f, 0}));
        return pose;
    };
    return Record(2.4f, getPose);
}

// A word with an open hand, then an ear for the answer, with its head askew and a nod.
gfx::Clip MakeChat()
{
    const auto getPose = [](f32 a_fPhase)
    {
        const f32 tells = Ease(0.04f, 0.12f, a_fPhase) - Ease(0.34f, 0.44f, a_fPhase);
        const f32 listens = Ease(0.42f, 0.52f, a_fPhase) - Ease(0.92f, 1.0f, a_fPhase);
        const f32 nods = Ease(0.62f, 0.66f, a_fPhase) - Ease(0.8f, 0.84f, a_fPhase);
        const f32 beat = Sine(9.0f * a_fPhase);
        Pose pose = Stand(Sine(a_fPhase), Sine(3.0f * a_fPhase));
        pose.Aim(k_Chest, {2.0f * tells, -4.0f * tells + 3.0f * listens, 0});
        pose.Aim(k_Head, {-2.0f + 4.0f * tells * beat + 7.0f * nods * Sine(12.0f * a_fPhase), 0, 9.0f * listens});
        pose.Turn(k_RightArm, {3.0f - tells * (37.0f + 5.0f * beat), 0, -17.0f - 9.0f * tells});
        pose.Turn(k_RightForearm, {-18.0f - tells * (44.0f + 16.0f * beat), 0, -14.0f * tells});
        pose.Turn(k_RightHand, {14.0f * tells * Sine(9.0f * a_fPhase - 0.12f), 60.0f * tells, 0});
        return pose;
    };
    return Record(7.2f, getPose, 96);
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

// Bends to the thing, takes it by its top and holds it up; or brings it back there.
gfx::Clip MakeLift(const CKVector3& a_vThing, bool a_bBack)
{
    const auto getPose = [=](f32 a_fPhase)
    {
        const f32 done = a_bBack ? 1.0f - a_fPhase : a_fPhase;
        const f32 reach = Ease(0.0f, k_fGrasp, done);
        const f32 up = Ease(k_fGrasp + 0.08f, 1.0f, done);
        const f32 bow = reach * (1.0f - up);
        Pose pose = Stand(-0.6f * bow, 0.0f);
        pose.Aim(k_Chest, {9.0f * bow, -10.0f * bow, 4.0f * bow});
        pose.Aim(k_Head, {20.0f * bow - 4.0f * up, -24.0f * bow - 8.0f * up, 0});
        pose.PlaceHand(k_Right, a_vThing + (k_vHeldUp - a_vThing) * up, reach);
        pose.Aim(k_RightHand, {});
        return pose;
    };
    return Record(k_fLiftSeconds, getPose);
}

gfx::Clip MakeHold()
{
    const auto getPose = [](f32 a_fPhase)
    {
        const f32 breath = Sine(2.0f * a_fPhase);
        Pose pose = Stand(0.4f * Sine(a_fPhase), breath);
        pose.Aim(k_Head, {-4.0f, -8.0f + 14.0f * Sine(a_fPhase), 0});
        pose.PlaceHand(k_Right, k_vHeldUp + CKVector3{0.0f, 0.012f * breath, 0.0f}, 1.0f);
        pose.Aim(k_RightHand, {3.0f * Sine(2.0f * a_fPhase - 0.1f), 0, 0});
        return pose;
    };
    return Record(4.0f, getPose);
}

} // namespace figure
