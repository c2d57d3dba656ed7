#include "authoring/Ease.h"
#include "sample/figures/ContestClips.h"

#include <algorithm>

// With a long pole: he warms up, takes it out of the sand, runs with it beside his head, and throws.

namespace figure
{
namespace
{
// Of the right hand.
struct Grip
{
    CKVector3 m_vPlace;
    f32 m_fTip; // degrees that the pole's tip is above the hand
};
constexpr Grip k_Upright = {{-0.74f, 1.06f, 0.34f}, -90.0f};
constexpr Grip k_Carried = {{-0.36f, 1.4f, 0.02f}, 4.0f};
constexpr Grip k_Drawn = {{-0.44f, 1.3f, -0.28f}, 16.0f};
constexpr Grip k_Thrown = {{-0.3f, 1.58f, 0.26f}, 42.0f};
constexpr Grip k_After = {{-0.02f, 0.84f, 0.4f}, -40.0f};

// While the rest of him does something else.
gfx::Clip HoldPole(const gfx::Clip& a_rClip, const Grip& a_rFrom, const Grip& a_rTo)
{
    gfx::Interpolator rest(k_BoneCount);
    rest.SetClip(&a_rClip);
    return Record(
        a_rClip.m_fDuration,
        [&](f32 a_fPhase)
        {
            rest.SetTime(a_fPhase * a_rClip.m_fDuration);
            Pose pose;
            std::ranges::copy(rest.m_aPose, pose.m_aBones.begin());
            const CKVector3 vBounce = pose.m_aBones[k_Pelvis].translation - k_aJoints[k_Pelvis].m_vPlace;
            const f32 share = Ease(0.0f, 1.0f, a_fPhase);
            pose.Turn(k_RightArm, {-60.0f, 0, -60.0f}); // the elbow is on the outside
            pose.Turn(k_RightForearm, {-90.0f, 0, 0});
            pose.PlaceHand(k_Right, MixVector3(a_rFrom.m_vPlace, a_rTo.m_vPlace, share) + vBounce, 1.0f);
            pose.Aim(k_RightHand, {-180.0f - std::lerp(a_rFrom.m_fTip, a_rTo.m_fTip, share), 0, 0});
            return pose;
        },
        u32(std::max(8.0f, 30.0f * a_rClip.m_fDuration)));
}

// As if it were made for that speed.
gfx::Clip Slow(gfx::Clip a_Clip, f32 a_fFrom, f32 a_fTo)
{
    const f32 factor = a_fFrom / a_fTo;
    a_Clip.m_fDuration *= factor;
    for (auto& raTrack : a_Clip.m_aTracks)
        for (gfx::Clip::Key& rKey : raTrack)
            rKey.m_fTime *= factor;
    return a_Clip;
}

// His run carries him on: from so far ahead of where he has let go to so far.
gfx::Clip Carry(gfx::Clip a_Clip, f32 a_fFrom, f32 a_fTo)
{
    for (gfx::Clip::Key& rKey : a_Clip.m_aTracks[k_Pelvis])
        rKey.m_Pose.translation.z += std::lerp(a_fFrom, a_fTo, rKey.m_fTime / a_Clip.m_fDuration);
    a_Clip.m_fRadius += a_fTo;
    return a_Clip;
}

std::vector<gfx::Clip> MakeWarmUps()
{
    const auto bend = [](f32 a_fArms, f32 a_fElbows) { return ArmStance{{a_fArms, 0, 14.0f}, a_fElbows}; };
    Stance easy = k_Stands;
    easy.m_LeftArm = easy.m_RightArm = bend(-10.0f, 40.0f);
    // He hops from foot to foot,
    Stance left = easy;
    left.m_vMove = {0, 0.07f, 0};
    left.m_LeftLeg = {{0.03f, 0.26f, 0.1f}, 20.0f};
    left.m_LeftArm = bend(30.0f, 70.0f);
    left.m_RightArm = bend(-40.0f, 70.0f);
    // rubs his hands,
    Stance rubs = easy;
    rubs.m_vPelvis = {8.0f, 0, 0};
    rubs.m_vHead = {16.0f, 0, 0};
    rubs.m_LeftArm = {{-40.0f, 0, 0}, 80.0f, {0.04f, 1.1f, 0.3f}, 1.0f};
    rubs.m_RightArm = {{-40.0f, 0, 0}, 80.0f, {0.0f, 1.02f, 0.3f}, 1.0f};
    Stance rubsBack = rubs;
    std::swap(rubsBack.m_LeftArm.m_vGrip.y, rubsBack.m_RightArm.m_vGrip.y);
    // bends his knees,
    Stance low = easy;
    low.m_vHips = {0, -0.3f, -0.08f};
    low.m_vPelvis = {20.0f, 0, 0};
    low.m_vHead = {-14.0f, 0, 0};
    low.m_LeftArm = low.m_RightArm = bend(-86.0f, 4.0f);
    // stretches to both sides,
    Stance leans = easy;
    leans.m_vHips = {0.05f, -0.04f, 0};
    leans.m_vPelvis = {0, 0, -12.0f};
    leans.m_vChest = {0, 0, -20.0f};
    leans.m_LeftArm = {{0, 0, 40.0f}, 80.0f};
    leans.m_RightArm = {{0, 0, 168.0f}, 20.0f};
    leans.m_LeftLeg = leans.m_RightLeg = {{0.12f, 0, 0}};
    // and shows what he has.
    Stance proud = easy;
    proud.m_vChest = {-10.0f, 0, 0};
    proud.m_vHead = {-6.0f, 24.0f, 0};
    proud.m_LeftArm = proud.m_RightArm = {{0, 0, 92.0f}, 116.0f};
    proud.m_LeftLeg = proud.m_RightLeg = {{0.1f, 0, 0}};
    Stance prouder = proud;
    prouder.m_vHead.y = -24.0f;
    prouder.m_LeftArm.m_fElbow = prouder.m_RightArm.m_fElbow = 138.0f;
    prouder.m_vHips = {0, -0.05f, 0};
    const auto swing = [](f32 a_fSeconds, const Stance& a_rA, const Stance& a_rB) {
        return Move(a_fSeconds, {{0.0f, a_rA}, {0.5f, a_rB}, {1.0f, a_rA}});
    };
    return {Move(0.6f, {{0.0f, easy}, {0.25f, left}, {0.5f, easy}, {0.75f, Mirror(left)}, {1.0f, easy}}),
            swing(0.35f, rubs, rubsBack), swing(0.8f, easy, low), swing(1.0f, leans, Mirror(leans)),
            swing(0.9f, proud, prouder)};
}
} // namespace

ContestClips MakePoleClips()
{
    Stance easy = k_Stands;
    easy.m_LeftArm = easy.m_RightArm = {{4.0f, 0, 20.0f}, 24.0f};
    Stance breathes = easy;
    breathes.m_vChest = {-4.0f, 0, 0};
    breathes.m_vHead = {0, 14.0f, 0};

    Stance reaches = easy;
    reaches.m_vHips = {-0.2f, -0.05f, 0.06f};
    reaches.m_RightLeg = {{0.2f, 0, 0.06f}};
    reaches.m_vPelvis = {6.0f, -10.0f, 0};
    reaches.m_vHead = {8.0f, -24.0f, 0};
    Stance leans = {.m_vHips = {0, -0.08f, 0.08f},
                    .m_vPelvis = {10.0f, 0, 0},
                    .m_vHead = {-8.0f, 0, 0},
                    .m_LeftArm = {{-50.0f, 0, 24.0f}, 40.0f},
                    .m_LeftLeg = {{0.03f, 0, 0.2f}},
                    .m_RightLeg = {{0.03f, 0, -0.2f}, 34.0f}};

    // Drawn like a bow; then his chest goes first, and the arm follows.
    Stance drawn = {.m_vHips = {0, -0.12f, -0.06f},
                    .m_vPelvis = {-12.0f, -34.0f, 0},
                    .m_vChest = {-12.0f, -20.0f, 0},
                    .m_vHead = {6.0f, 44.0f, 0},
                    .m_LeftArm = {{-96.0f, 0, 20.0f}, 10.0f},
                    .m_LeftLeg = {{0.04f, 0.06f, 0.36f}, -14.0f},
                    .m_RightLeg = {{0.06f, 0, -0.2f}, 10.0f}};
    Stance whips = {.m_vHips = {0, -0.14f, 0.12f},
                    .m_vPelvis = {4.0f, 14.0f, 0},
                    .m_vChest = {-6.0f, 16.0f, 0},
                    .m_LeftArm = {{10.0f, 0, 50.0f}, 60.0f},
                    .m_LeftLeg = {{0.05f, 0, 0.34f}},
                    .m_RightLeg = {{0.06f, 0, -0.34f}, 44.0f}};
    Stance follows = {.m_vHips = {0, -0.18f, 0.2f},
                      .m_vPelvis = {34.0f, 20.0f, 0},
                      .m_vChest = {22.0f, 14.0f, 0},
                      .m_vHead = {-46.0f, -20.0f, 0},
                      .m_LeftArm = {{50.0f, 0, 60.0f}, 30.0f},
                      .m_LeftLeg = {{0.04f, 0, 0.12f}},
                      .m_RightLeg = {{0.04f, 0.3f, -0.36f}, 60.0f}};

    Stance sorry = easy;
    sorry.m_vPelvis = {6.0f, 0, 0};
    sorry.m_vHead = {18.0f, 0, 0};
    sorry.m_LeftArm = sorry.m_RightArm = {{-120.0f, 0, 30.0f}, 122.0f}; // hands on his head
    Stance shakes = sorry;
    shakes.m_vHead = {14.0f, 26.0f, 0};

    constexpr f32 k_fClipSpeed = 4.4f;
    ContestClips clips = {Move(2.0f, {{0.0f, easy}, {0.5f, breathes}, {1.0f, easy}})};
    for (gfx::Clip& rClip : MakeWarmUps())
        clips.push_back(std::move(rClip));
    Stance grasps = reaches;
    grasps.m_RightArm = {
        {-40.0f, 0, 20.0f}, 60.0f, {-k_Upright.m_vPlace.x, k_Upright.m_vPlace.y, k_Upright.m_vPlace.z}, 1.0f};
    clips.push_back(Move(0.5f, {{0.0f, easy}, {0.7f, grasps}, {1.0f, grasps}}));
    clips.push_back(HoldPole(Move(0.3f, {{0.0f, reaches}, {1.0f, leans}}), k_Upright, k_Carried));
    clips.push_back(HoldPole(Slow(MakeRun(7.0f), 7.0f, k_fClipSpeed), k_Carried, k_Carried));
    clips.push_back(HoldPole(Slow(MakeRun(7.0f), 7.0f, k_fClipSpeed), k_Drawn, k_Drawn));
    clips.push_back(HoldPole(MakeRun(9.0f), k_Drawn, k_Drawn));
    constexpr f32 k_fThrows = 0.85f, k_fStops = 1.38f; // there he stands after a foul
    clips.push_back(Carry(HoldPole(Move(0.2f, {{0.0f, drawn}, {1.0f, whips}}), k_Drawn, k_Thrown), 0.0f, k_fThrows));
    clips.push_back(
        Carry(HoldPole(Move(0.3f, {{0.0f, whips}, {1.0f, follows}}), k_Thrown, k_After), k_fThrows, k_fStops));
    clips.push_back(Move(1.0f, {{0.0f, follows}, {0.35f, sorry}, {0.6f, shakes}, {0.85f, sorry}, {1.0f, sorry}}));
    return clips;
}

std::vector<gfx::Clip> MakeJudgeClips()
{
    Stance easy = k_Stands;
    easy.m_RightArm = {{-60.0f, 0, 10.0f}, 70.0f}; // he looks out, a hand above his eyes
    easy.m_RightArm.m_vGrip = {0.1f, 1.5f, 0.22f};
    easy.m_RightArm.m_fHold = 1.0f;
    Stance looks = easy;
    looks.m_vHead = {-4.0f, 10.0f, 0};
    Stance bows = k_Stands;
    bows.m_vHips = {0, -0.2f, -0.06f};
    bows.m_vPelvis = {44.0f, 0, 0};
    bows.m_vChest = {16.0f, 0, 0};
    bows.m_RightArm = {{-70.0f, 0, 6.0f}, 10.0f};
    Stance shows = k_Stands;
    shows.m_vChest = {-8.0f, 0, 0};
    shows.m_vHead = {-8.0f, 0, 0};
    shows.m_RightArm = {{0, 0, 142.0f}, 6.0f};
    Stance waves = shows;
    waves.m_RightArm.m_vTurn.z = 104.0f;
    return {
        Move(1.2f, {{0.0f, easy}, {0.5f, looks}, {1.0f, easy}}), MakeRun(5.0f),
        Move(0.7f, {{0.0f, k_Stands}, {0.5f, bows}, {0.75f, bows}, {1.0f, k_Stands}}),
        Move(1.2f, {{0.0f, k_Stands}, {0.25f, shows}, {0.45f, waves}, {0.65f, shows}, {0.85f, waves}, {1.0f, shows}})};
}
} // namespace figure
