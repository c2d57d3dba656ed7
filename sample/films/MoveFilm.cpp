#include "sample/films/MoveFilm.h"

#include "authoring/Sculptor.h"
#include "authoring/stage/Place.h"
#include "sample/figures/HeroLooks.h"
#include "sample/films/FigurePainter.h"

#include <cmath>

using namespace figure;

gfx::Ref<gfx::Mesh> MakeStrawMan()
{
    constexpr CKColour k_Straw = {232, 196, 104, 255}, k_Sack = {214, 184, 132, 255}, k_Red = {200, 70, 52, 255};
    Sculptor man; // around his middle
    man.AddColumn({130, 92, 62, 255}, {{0.0f, 0.06f}, {-0.8f, 0.06f}, {-0.8f, 0.0f}});
    man.AddEgg(k_Straw, {0, 0.06f, 0}, {0.28f, 0.44f, 0.26f}, 12);
    man.AddEgg(k_Red, {0, 0.44f, 0}, {0.15f, 0.05f, 0.15f});
    man.AddEgg(k_Sack, {0, 0.66f, 0}, {0.19f, 0.22f, 0.19f}, 12);
    for (const f32 side : {-1.0f, 1.0f})
    {
        man.AddEgg({70, 48, 44, 255}, {0.08f * side, 0.7f, -0.165f}, {0.035f, 0.045f, 0.03f}, 8);
        man.AddEgg(k_Straw, {0.34f * side, 0.28f, -0.04f}, {0.2f, 0.08f, 0.08f});
    }
    return man.GetMesh();
}

namespace
{
constexpr u32 k_ui32Rate = 20;
constexpr f32 k_fSeconds = f32(k_ui32MoveSceneFrames) / k_ui32Rate;
constexpr f32 k_fNever = 99.0f;

enum Who : u8
{
    Joss,
    Orla,
    Pell,
    k_HeroCount
};

// Times are seconds; ahead is to the right.
struct Scene
{
    struct Cue
    {
        f32 m_fTime;
        u32 m_ui32Clip;
    };
    struct Step
    {
        f32 m_fTime;
        f32 m_fAhead;
    };
    struct Hop
    {
        f32 m_fFrom;
        f32 m_fUntil;
        f32 m_fHeight;
    };
    struct Straw // where his middle is, and how far he leans
    {
        f32 m_fTime;
        f32 m_fAhead;
        f32 m_fUp = 0.8f;
        f32 m_fLean = 0.0f;
    };
    enum class Ledge : u8
    {
        None,
        Up,
        Down,
    };

    Who m_eWho = Joss;
    std::vector<Cue> m_aCues = {};
    std::vector<Step> m_aSteps = {};
    std::vector<Hop> m_aHops = {};
    std::vector<Straw> m_aStraw = {};
    std::vector<f32> m_afHits = {};
    f32 m_fCarriedFrom = k_fNever;
    f32 m_fCarriedUntil = k_fNever;
    Ledge m_eLedge = Ledge::None;
};

constexpr u32 k_ui32Stands = 33;
constexpr f32 k_fLying = 86.0f;

const Scene k_aScenes[k_ui32MoveSceneCount] = {
    // Blows, the sweep, the broom and the top.
    {Joss,
     {{0, 33}, {0.3f, 34}, {0.65f, 35}, {1.0f, 36}, {1.35f, 37}, {1.7f, 33}},
     {{0, -0.5f}},
     {},
     {{0, 0.3f}},
     {0.45f, 0.8f, 1.15f, 1.52f}},
    {Orla,
     {{0, 33}, {0.4f, 45}, {0.75f, 46}, {1.05f, 33}},
     {{0, -0.5f}},
     {},
     {{0, 0.35f}, {0.9f, 0.35f}, {1.15f, 1.0f, 0.3f, k_fLying}},
     {0.6f}},
    {Joss,
     {{0, 33}, {0.25f, 45}, {0.6f, 46}, {0.9f, 47}, {1.35f, 33}},
     {{0, -0.5f}},
     {},
     {{0, 0.35f}, {1.1f, 0.35f}, {1.35f, 0.8f, 0.3f, k_fLying}},
     {0.45f, 0.75f}},
    {Joss,
     {{0, 33}, {0.25f, 70}, {0.55f, 71}, {0.95f, 71}, {1.35f, 72}, {1.7f, 33}},
     {{0, -0.5f}},
     {},
     {{0, 0.3f}, {1.4f, 0.3f}, {1.65f, 1.2f, 0.3f, k_fLying}},
     {0.55f, 0.8f, 1.05f, 1.3f}},
    // Out of the air.
    {Orla,
     {{0, 33}, {0.2f, 17}, {0.5f, 22}, {0.9f, 39}, {1.2f, 40}, {1.7f, 33}},
     {{0.2f, -1.3f}, {1.4f, 0.3f}},
     {{0.2f, 1.25f, 1.2f}},
     {{0, 0.5f}, {1.2f, 0.5f}, {1.45f, 1.2f, 0.3f, k_fLying}}},
    {Joss,
     {{0, 33}, {0.2f, 17}, {0.5f, 44}, {0.9f, 20}, {1.25f, 33}},
     {{0.2f, -1.1f}, {0.9f, -0.3f}},
     {{0.2f, 0.95f, 0.6f}},
     {{0, 0.4f}},
     {0.7f}},
    {Orla,
     {{0, 33}, {0.2f, 17}, {0.5f, 41}, {0.75f, 43}, {1.15f, 33}},
     {{0.2f, -1.3f}, {0.8f, -0.1f}, {1.1f, -0.5f}},
     {{0.2f, 1.1f, 0.55f}},
     {{0, 0.4f}, {0.75f, 0.4f}, {1.05f, 1.3f, 0.3f, k_fLying}}},
    // With somebody in his hands.
    {Joss, {{0, 33}, {0.5f, 56}, {0.8f, 57}}, {{0, -0.4f}}, {}, {{0, 0.45f}, {0.65f, 0.45f}, {0.85f, 0.2f}}, {0.66f}},
    {Joss,
     {{0, 57}, {0.3f, 60}, {0.8f, 57}, {1.1f, 60}, {1.6f, 57}},
     {{0, -0.4f}},
     {},
     {{0, 0.2f}},
     {0.42f, 0.65f, 1.22f, 1.45f}},
    {Orla,
     {{0, 57}, {0.4f, 59}, {0.85f, 33}},
     {{0, -1.0f}},
     {},
     {{0, -0.4f},
      {0.55f, -0.6f},
      {0.68f, -0.2f, 1.1f, 30.0f},
      {0.95f, 1.2f, 1.3f, 120.0f},
      {1.3f, 2.6f, 0.4f, 200.0f}}},
    {Orla, {{0, 57}, {0.4f, 61}, {0.9f, 62}}, {{0, -0.3f}}, {}, {{0, 0.3f}, {0.6f, 0.3f}}, {}, 0.66f},
    {Joss, {{0, 62}, {0.3f, 66}, {0.8f, 62}, {1.2f, 66}, {1.7f, 62}}, {{0, 0}}, {}, {{0, 0}}, {}, 0.0f},
    {Orla, {{0, 62}, {0.2f, 66}, {0.7f, 66}, {1.2f, 66}, {1.7f, 62}}, {{0, 0}}, {}, {{0, 0}}, {}, 0.0f},
    {Orla,
     {{0, 62}, {0.3f, 67}, {0.6f, 68}, {0.95f, 69}, {1.45f, 33}},
     {{0.3f, -0.8f}, {0.95f, 0}},
     {{0.3f, 1.0f, 1.1f}},
     {{0, 0}, {0.95f, 0.7f, 0.8f, 60.0f}, {1.02f, 0.75f, 0.25f, k_fLying}},
     {},
     0.0f,
     0.95f},
    // On his feet, and off them.
    {Joss,
     {{0, 33}, {0.3f, 17}, {0.64f, 18}, {0.8f, 19}, {1.1f, 20}, {1.45f, 33}},
     {{0.3f, -0.7f}, {1.1f, 0.7f}},
     {{0.3f, 1.1f, 0.95f}}},
    {Joss,
     {{0, 33}, {0.2f, 17}, {0.55f, 22}, {0.97f, 24}, {1.35f, 25}, {1.7f, 33}},
     {{0.2f, -0.8f}, {1.35f, 0.8f}},
     {{0.2f, 0.95f, 0.6f}, {0.55f, 1.35f, 0.9f}}},
    {Joss,
     {{0, 73}, {0.25f, 74}, {0.8f, 89}, {1.5f, 33}},
     {{0, 0.2f}},
     {},
     {},
     {},
     k_fNever,
     k_fNever,
     Scene::Ledge::Up},
    {Orla, {{0, 33}, {0.5f, 90}}, {{0, -0.2f}}, {}, {}, {}, k_fNever, k_fNever, Scene::Ledge::Down},
    // With the others.
    {Orla,
     {{0, 33}, {0.35f, 17}, {0.6f, 51}, {0.85f, 52}, {1.25f, 69}, {1.6f, 33}},
     {{0, -0.2f}},
     {{0.35f, 1.2f, 0.8f}},
     {{0, 2.8f, 1.4f, -200.0f}, {0.7f, 0.35f, 1.8f, 0.0f}, {0.9f, 0.35f, 1.6f, 20.0f}, {1.12f, 0.6f, 0.3f, k_fLying}}},
    {Joss,
     {{0, 55}, {0.7f, 71}, {0.9f, 71}, {1.1f, 71}, {1.3f, 71}, {1.5f, 72}, {1.85f, 33}},
     {{0.6f, -0.9f}, {1.6f, 0.5f}},
     {},
     {{0, 0.4f}, {0.95f, 0.4f}, {1.2f, 1.4f, 1.6f, 200.0f}, {1.5f, 2.8f, 0.9f, 420.0f}}},
    {Pell,
     {{0, 12}, {0.3f, 12}, {0.6f, 17}, {0.9f, 44}, {1.3f, 20}, {1.6f, 33}},
     {{0, -1.7f}, {1.0f, 0.2f}},
     {{0.6f, 1.3f, 0.9f}},
     {{0, 0.5f}},
     {0.95f, 1.15f}},
    // Warm hands, and hot ones.
    {Joss,
     {{0, 33}, {0.3f, 34}, {0.65f, 35}, {1.0f, 53}, {1.45f, 33}},
     {{0, -0.5f}},
     {},
     {{0, 0.3f}, {1.2f, 0.3f}, {1.45f, 1.2f, 0.3f, k_fLying}},
     {0.45f, 0.8f}},
    {Orla,
     {{0, 33}, {0.3f, 53}, {0.75f, 53}, {1.2f, 33}},
     {{0, -0.5f}},
     {},
     {{0, 0.3f}, {0.5f, 0.3f}, {0.8f, 1.4f, 1.3f, 160.0f}, {1.15f, 2.8f, 0.5f, 300.0f}}},
    // He waits.
    {Joss, {{0, 33}}, {{0, 0}}},
};

// A flat way from key to key.
template <class Key>
Key FindBetween(const std::vector<Key>& a_raKeys, f32 a_fTime, Key (*a_pMix)(const Key&, const Key&, f32))
{
    const auto next = std::ranges::find_if(a_raKeys, [=](const Key& a_rKey) { return a_rKey.m_fTime > a_fTime; });
    if (next == a_raKeys.begin())
        return a_raKeys.front();
    const Key& rBefore = *(next - 1);
    return next == a_raKeys.end()
               ? rBefore
               : a_pMix(rBefore, *next, (a_fTime - rBefore.m_fTime) / (next->m_fTime - rBefore.m_fTime));
}

class Stage
{
public:
    Stage();
    void operator()(u32 a_ui32Frame, gfx::Image& a_rPicture);

private:
    struct Actor
    {
        explicit Actor(const HeroLook& a_rLook);
        CKVector3 GetBone(Bone a_eBone) const { return m_Skeleton.m_aMatrices[a_eBone].position; }

        HeroClips m_Clips;
        gfx::Ref<gfx::Mesh> m_pBody;
        std::vector<gfx::Hierarchy::Node> m_aNodes = MakeSkeleton();
        gfx::Hierarchy m_Skeleton{m_aNodes};
    };

    static void TakePose(Actor& a_rActor, const Scene& a_rScene, f32 a_fTime);
    CKVector3 DrawLedge(const Scene& a_rScene, Actor& a_rActor, f32 a_fAhead, f32 a_fTime);
    void AddStrawMan(const Scene& a_rScene, const Actor& a_rActor, const CKVector3& a_vActor, f32 a_fTime);

    std::vector<std::unique_ptr<Actor>> m_apActors;
    gfx::Ref<gfx::Mesh> m_pStrawMan = MakeStrawMan();
    FigurePainter m_Painter;
};

Stage::Actor::Actor(const HeroLook& a_rLook)
    : m_Clips(MakeHeroClips(a_rLook.m_Build)), m_pBody(MakeBody(a_rLook.m_Look))
{
    Reshape(*m_pBody, a_rLook.m_Build);
}

Stage::Stage()
{
    for (u32 hero = 0; hero < k_HeroCount; ++hero)
        m_apActors.push_back(std::make_unique<Actor>(GetHeroLook(hero)));
}

// Each clip grows out of the one before.
void Stage::TakePose(Actor& a_rActor, const Scene& a_rScene, f32 a_fTime)
{
    constexpr f32 k_fFade = 0.1f;
    const auto next =
        std::ranges::find_if(a_rScene.m_aCues, [=](const Scene::Cue& a_rCue) { return a_rCue.m_fTime > a_fTime; });
    const auto take = [&](const Scene::Cue& a_rCue)
    {
        const gfx::Clip& rClip = a_rActor.m_Clips[a_rCue.m_ui32Clip];
        gfx::Interpolator pose(k_BoneCount);
        pose.SetClip(&rClip);
        const f32 time = a_fTime - a_rCue.m_fTime;
        const bool bLoops = a_rCue.m_ui32Clip == k_ui32Stands || a_rCue.m_ui32Clip == 12;
        pose.SetTime(bLoops ? std::fmod(time, rClip.m_fDuration) : std::min(time, rClip.m_fDuration));
        return pose;
    };
    gfx::Interpolator pose = take(*(next - 1));
    const f32 share = (a_fTime - (next - 1)->m_fTime) / k_fFade;
    const bool bClimbs = a_rScene.m_eLedge != Scene::Ledge::None; // its clips fit each other
    if (next - 1 != a_rScene.m_aCues.begin() && share < 1.0f && !bClimbs)
    {
        const gfx::Interpolator before = take(*(next - 2));
        for (u32 i = 0; i < k_BoneCount; ++i)
            pose.m_aPose[i] = gfx::BlendKeyFrames(before.m_aPose[i], pose.m_aPose[i], share);
    }
    a_rActor.m_Skeleton.UpdateMatrices(pose);
}

void Stage::AddStrawMan(const Scene& a_rScene, const Actor& a_rActor, const CKVector3& a_vActor, f32 a_fTime)
{
    if (a_rScene.m_aStraw.empty())
        return;
    using Straw = Scene::Straw;
    const Straw straw =
        FindBetween<Straw>(a_rScene.m_aStraw, a_fTime,
                           [](const Straw& a, const Straw& b, f32 f)
                           {
                               return Straw{0, std::lerp(a.m_fAhead, b.m_fAhead, f), std::lerp(a.m_fUp, b.m_fUp, f),
                                            std::lerp(a.m_fLean, b.m_fLean, f)};
                           });
    f32 lean = straw.m_fLean;
    for (const f32 hit : a_rScene.m_afHits)
        if (const f32 since = a_fTime - hit; since > 0.0f)
            lean += 26.0f * std::exp(-6.0f * since) * std::sin(15.0f * since);
    lean *= k_fDegreesToRadians;
    CKVector3 vMiddle = {0, straw.m_fUp, straw.m_fAhead};
    CKVector3 vUp = {0, std::cos(lean), std::sin(lean)};
    if (a_fTime >= a_rScene.m_fCarriedFrom && a_fTime < a_rScene.m_fCarriedUntil)
    {
        const CKVector3 vLeft = a_rActor.GetBone(k_LeftHand), vRight = a_rActor.GetBone(k_RightHand);
        const CKVector3 vAcross = vLeft - vRight;
        vMiddle = (vLeft + vRight) * 0.5f + a_vActor + CKVector3{0, 0.24f, 0};
        vUp = GetUnit({-vAcross.z, 0, vAcross.x});
    }
    else
        m_Painter.AddShadow(vMiddle.z, 0.0f, vMiddle.y - 0.8f);
    const CKVector3 vSide = GetUnit(std::abs(vUp.y) < 0.999f ? CrossVector3({0, 1, 0}, vUp) : CKVector3{1, 0, 0});
    const CKVector3 vRight = vSide.x < -0.5f ? vSide * -1.0f : vSide;
    const CKVector3 vAhead = CrossVector3(vRight, vUp);
    const auto turn = [&](const CKVector3& v) { return vRight * v.x + vUp * v.y + vAhead * v.z; };
    m_Painter.Add(*m_pStrawMan,
                  [&](u32, CKVector3& a_rvPoint, CKVector3& a_rvNormal)
                  {
                      a_rvPoint = vMiddle + turn(a_rvPoint);
                      a_rvNormal = turn(a_rvNormal);
                  });
}

// Clips that climb count from where he stands above, the others from where he hangs. Answers how far he is moved.
CKVector3 Stage::DrawLedge(const Scene& a_rScene, Actor& a_rActor, f32 a_fAhead, f32 a_fTime)
{
    constexpr u32 k_ui32Hangs = 74, k_ui32ClimbsUp = 89, k_ui32ClimbsDown = 90;
    gfx::Hierarchy skeleton(a_rActor.m_aNodes);
    const auto find = [&](u32 a_ui32Clip, f32 a_fAt, Bone a_eBone)
    {
        gfx::Interpolator pose(k_BoneCount);
        pose.SetClip(&a_rActor.m_Clips[a_ui32Clip]);
        pose.SetTime(a_fAt);
        skeleton.UpdateMatrices(pose);
        return skeleton.m_aMatrices[a_eBone].position;
    };
    const bool bUp = a_rScene.m_eLedge == Scene::Ledge::Up;
    const CKVector3 vHangs =
        find(k_ui32ClimbsUp, 0.0f, k_Pelvis) - find(k_ui32Hangs, 0.0f, k_Pelvis); // below where he stands
    const f32 edge =
        a_fAhead + (bUp ? find(k_ui32ClimbsUp, 0.0f, k_LeftHand).z
                        : find(k_ui32ClimbsDown, a_rActor.m_Clips[k_ui32ClimbsDown].m_fDuration, k_LeftHand).z);
    constexpr f32 k_fSunk = 0.5f; // else his head is out of the picture
    const f32 height = -vHangs.y - k_fSunk;
    m_Painter.DrawBlock({-0.7f, -k_fSunk, bUp ? edge : edge - 2.2f}, {1.2f, height, bUp ? edge + 2.2f : edge});
    const CKVector3 vStands = {0, height, 0};
    return bUp && a_fTime < a_rScene.m_aCues[2].m_fTime ? vStands + vHangs : vStands;
}

void Stage::operator()(u32 a_ui32Frame, gfx::Image& a_rPicture)
{
    const Scene& rScene = k_aScenes[(a_ui32Frame - 1) / k_ui32MoveSceneFrames % k_ui32MoveSceneCount];
    const f32 time = f32((a_ui32Frame - 1) % k_ui32MoveSceneFrames) / k_ui32Rate;
    Actor& rActor = *m_apActors[rScene.m_eWho];
    TakePose(rActor, rScene, time);
    using Step = Scene::Step;
    CKVector3 vPlace = {0, 0,
                        FindBetween<Step>(rScene.m_aSteps, time,
                                          [](const Step& a, const Step& b, f32 f) {
                                              return Step{0, std::lerp(a.m_fAhead, b.m_fAhead, f)};
                                          })
                            .m_fAhead};
    for (const Scene::Hop& rHop : rScene.m_aHops)
        if (const f32 share = (time - rHop.m_fFrom) / (rHop.m_fUntil - rHop.m_fFrom); share > 0.0f && share < 1.0f)
            vPlace.y = std::max(vPlace.y, 4.0f * rHop.m_fHeight * share * (1.0f - share));
    if (rScene.m_eLedge != Scene::Ledge::None)
        vPlace = vPlace + DrawLedge(rScene, rActor, vPlace.z, time);
    else
        m_Painter.AddShadow(vPlace.z, 0.0f, vPlace.y);
    AddStrawMan(rScene, rActor, vPlace, time);
    m_Painter.AddFigure(*rActor.m_pBody, rActor.m_Skeleton,
                        [&](CKVector3& a_rvPoint, CKVector3&) { a_rvPoint = a_rvPoint + vPlace; });
    m_Painter.Finish(a_rPicture);
}
} // namespace

video::FilmDraft MakeMoveFilm()
{
    return {.m_i32Width = FigurePainter::k_i32Width,
            .m_i32Height = FigurePainter::k_i32Height,
            .m_ui32Rate = k_ui32Rate,
            .m_ui32FrameCount = k_ui32MoveSceneCount * k_ui32MoveSceneFrames,
            .m_ui32KeyFrameDistance = k_ui32MoveSceneFrames,
            .m_Paint = [pStage = std::make_shared<Stage>()](u32 a_ui32Frame, gfx::Image& a_rPicture)
            { (*pStage)(a_ui32Frame, a_rPicture); }};
}
