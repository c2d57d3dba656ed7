#include "sample/figures/LarkFigure.h"

#include "authoring/Copies.h"
#include "authoring/Lights.h"
#include "authoring/Sculptor.h"
#include "core/CKQuaternion.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CSGRootNode.h"
#include "render/CSkinGeometry.h"
#include "sample/figures/FigurePaint.h"

namespace
{
enum Bone : u8 // depth first
{
    k_Body,
    k_Head,
    k_Tail,
    k_LeftWing,
    k_LeftTip,
    k_RightWing,
    k_RightTip,
    k_Legs,
    k_BoneCount,
};
// Wings are made spread, and the rest as it flies.
struct Joint
{
    Bone m_eParent;
    CKVector3 m_vPlace;
};
constexpr f32 k_fHip = 0.13f, k_fWrist = 0.17f;
constexpr f32 k_fSize = 1.45f; // of all that follows: larks are seen from afar
constexpr Joint k_aJoints[k_BoneCount] = {
    {k_Body, {0, k_fHip, 0}},
    {k_Body, {0, 0.185f, 0.085f}},
    {k_Body, {0, 0.125f, -0.11f}},
    {k_Body, {0.045f, 0.165f, 0.045f}},
    {k_LeftWing, {k_fWrist, 0.165f, 0.045f}},
    {k_Body, {-0.045f, 0.165f, 0.045f}},
    {k_RightWing, {-k_fWrist, 0.165f, 0.045f}},
    {k_Body, {0, 0.085f, 0}},
};

std::vector<gfx::Hierarchy::Node> MakeBones()
{
    const auto hasLaterChild = [](Bone a_eParent, u8 a_ui8After)
    {
        return std::any_of(k_aJoints + a_ui8After + 1, std::end(k_aJoints),
                           [=](const Joint& a_rJoint) { return a_rJoint.m_eParent == a_eParent; });
    };
    std::vector<gfx::Hierarchy::Node> aNodes = {{.m_i32Id = 0}};
    for (u8 bone = 1; bone < k_BoneCount; ++bone)
        aNodes.push_back({.m_i32Id = bone,
                          .m_bPop = !hasLaterChild(Bone(bone), bone),
                          .m_bPush = hasLaterChild(k_aJoints[bone].m_eParent, bone)});
    return aNodes;
}

// --- Its body

constexpr CKColour k_Back = {150, 104, 58, 255}, k_Streak = {104, 68, 40, 255}, k_Breast = {248, 226, 178, 255},
                   k_Beak = {240, 164, 52, 255}, k_Eye = {36, 26, 24, 255};

// A feathered blade that reaches so far to one side, thin, and swept back towards its end.
void AddBlade(Sculptor& a_rBird, CKColour a_Colour, const CKVector3& a_vRoot, f32 a_fReach, f32 a_fChord, f32 a_fSweep)
{
    const auto bend = [=](const CKVector3& a_v)
    {
        const f32 out = 0.5f + std::copysign(0.5f, a_fReach) * a_v.x;
        return a_vRoot + CKVector3{out * a_fReach, 0.006f * a_v.y, a_fChord * (0.5f * a_v.z - 0.35f) - a_fSweep * out};
    };
    a_rBird.AddBall(a_Colour, bend, 6);
}

gfx::Ref<gfx::Mesh> MakeMesh()
{
    Sculptor bird;
    bird.MoveWith(k_Body);
    bird.AddEgg(k_Back, {0, 0.145f, -0.015f}, {0.062f, 0.058f, 0.115f}, 8);
    bird.AddEgg(k_Breast, {0, 0.128f, 0.022f}, {0.056f, 0.052f, 0.085f}, 8);
    bird.MoveWith(k_Head);
    bird.AddEgg(k_Back, {0, 0.21f, 0.1f}, {0.044f, 0.044f, 0.048f}, 8);
    bird.AddEgg(k_Breast, {0, 0.197f, 0.112f}, {0.036f, 0.032f, 0.036f}, 6);
    bird.AddEgg(k_Streak, {0, 0.25f, 0.078f}, {0.012f, 0.022f, 0.036f}, 5); // its crest
    bird.AddEgg(k_Beak, {0, 0.203f, 0.156f}, {0.011f, 0.011f, 0.03f}, 5);
    for (const f32 side : {-1.0f, 1.0f})
        bird.AddEgg(k_Eye, {side * 0.036f, 0.219f, 0.122f}, {0.01f, 0.011f, 0.011f}, 4);
    bird.MoveWith(k_Tail);
    bird.AddEgg(k_Streak, {0, 0.12f, -0.19f}, {0.038f, 0.008f, 0.095f}, 6);
    const auto addWing = [&](f32 a_fSide, Bone a_eInner, Bone a_eTip)
    {
        const CKVector3 vShoulder = k_aJoints[a_eInner].m_vPlace, vWrist = k_aJoints[a_eTip].m_vPlace;
        bird.MoveWith(a_eInner);
        AddBlade(bird, k_Back, vShoulder - CKVector3{a_fSide * 0.015f, 0, 0}, a_fSide * 0.155f, 0.13f, 0.0f);
        bird.MoveWith(a_eTip);
        AddBlade(bird, k_Streak, vWrist - CKVector3{a_fSide * 0.03f, 0, 0}, a_fSide * 0.19f, 0.1f, 0.06f);
    };
    addWing(1.0f, k_LeftWing, k_LeftTip);
    addWing(-1.0f, k_RightWing, k_RightTip);
    bird.MoveWith(k_Legs);
    for (const f32 side : {-1.0f, 1.0f})
        bird.AddEgg(k_Beak, {side * 0.024f, 0.045f, 0.005f}, {0.007f, 0.045f, 0.007f}, 4);
    gfx::Ref<gfx::Mesh> pMesh = bird.GetMesh();
    pMesh->m_pSkin->m_aInverseBind.assign(k_BoneCount, {});
    for (u8 bone = 0; bone < k_BoneCount; ++bone)
        SetMatrixPosition(pMesh->m_pSkin->m_aInverseBind[bone], k_aJoints[bone].m_vPlace * -k_fSize);
    for (CKVector3& rvPoint : pMesh->m_aPositions)
        rvPoint *= k_fSize;
    return pMesh;
}

// --- What it does. Degrees; about x, a positive angle bows forwards

struct Pose
{
    f32 m_fRise = 0.0f;
    f32 m_fBow = 0.0f; // of its body
    CKVector3 m_vHead;
    f32 m_fTail = 0.0f;   // upwards
    f32 m_fFolded = 1.0f; // its wings; 0: spread
    f32 m_fStroke = 0.0f; // of spread wings, upwards
    f32 m_fBent = 0.0f;   // their tips, downwards
    f32 m_fLegs = 0.0f;   // drawn up
};

gfx::Clip Record(f32 a_fSeconds, u32 a_ui32Steps, const std::function<Pose(f32)>& a_rGetPose)
{
    gfx::Clip clip;
    clip.m_fDuration = a_fSeconds;
    clip.m_vCentre = {0, k_fHip * k_fSize, 0};
    clip.m_fRadius = 0.6f * k_fSize;
    clip.m_aTracks.resize(k_BoneCount);
    for (u32 i = 0; i <= a_ui32Steps; ++i)
    {
        const f32 phase = f32(i) / f32(a_ui32Steps);
        const Pose pose = a_rGetPose(phase);
        const auto add = [&](Bone a_eBone, const CKVector3& a_vDegrees, f32 a_fRise = 0.0f)
        {
            const CKVector3 vParent =
                a_eBone == k_Body ? CKVector3() : k_aJoints[k_aJoints[a_eBone].m_eParent].m_vPlace;
            gfx::KeyFrame frame = {{}, (k_aJoints[a_eBone].m_vPlace - vParent + k_vWorldUp * a_fRise) * k_fSize};
            QuatFromEulerDegrees(frame.rotation, a_vDegrees);
            clip.m_aTracks[a_eBone].push_back({phase * a_fSeconds, frame});
        };
        add(k_Body, {pose.m_fBow, 0, 0}, pose.m_fRise);
        add(k_Head, pose.m_vHead);
        add(k_Tail, {pose.m_fTail, 0, 0});
        for (const f32 side : {1.0f, -1.0f})
        {
            const f32 spread = 1.0f - pose.m_fFolded;
            add(side > 0 ? k_LeftWing : k_RightWing,
                {0, side * 80.0f * pose.m_fFolded, side * (spread * pose.m_fStroke - 72.0f * pose.m_fFolded)});
            add(side > 0 ? k_LeftTip : k_RightTip, {0, side * 8.0f * pose.m_fFolded, -side * spread * pose.m_fBent});
        }
        add(k_Legs, {pose.m_fLegs - pose.m_fBow, 0, 0});
    }
    return clip;
}

// A hump between two phases.
f32 During(f32 a_fPhase, f32 a_fFrom, f32 a_fTo)
{
    return a_fPhase > a_fFrom && a_fPhase < a_fTo ? std::sin(k_fPi * (a_fPhase - a_fFrom) / (a_fTo - a_fFrom)) : 0.0f;
}

// It looks about, pecks twice, preens, and flutters in vain.
gfx::Clip MakePerched()
{
    const auto getPose = [](f32 a_fPhase)
    {
        const f32 pecks = During(a_fPhase, 0.3f, 0.36f) + During(a_fPhase, 0.37f, 0.43f);
        const f32 flutters = During(a_fPhase, 0.74f, 0.9f);
        const f32 looks = std::round(2.5f * std::sin(k_fTwoPi * 2.0f * a_fPhase)) / 2.5f; // birds turn in jerks
        Pose pose;
        pose.m_fBow = -24.0f + 4.0f * std::sin(k_fTwoPi * 6.0f * a_fPhase) + 62.0f * pecks + 14.0f * flutters;
        pose.m_vHead = {20.0f + 20.0f * pecks, 48.0f * looks * (1.0f - std::min(pecks + flutters, 1.0f)), 0};
        pose.m_fTail = -10.0f + 24.0f * During(a_fPhase, 0.5f, 0.54f) + 24.0f * During(a_fPhase, 0.56f, 0.6f);
        pose.m_fFolded = 1.0f - 0.75f * std::min(2.0f * flutters, 1.0f);
        pose.m_fStroke = 45.0f * std::sin(k_fTwoPi * 44.0f * a_fPhase);
        pose.m_fRise = 0.05f * flutters + 0.03f * During(a_fPhase, 0.14f, 0.18f);
        return pose;
    };
    return Record(5.0f, 260, getPose);
}

// Some hard strokes, then it rests on half closed wings.
gfx::Clip MakeFlying()
{
    constexpr f32 k_fBeats = 9.0f, k_fRests = 0.78f;
    const auto getPose = [](f32 a_fPhase)
    {
        const f32 glide = Ease(k_fRests, k_fRests + 0.05f, a_fPhase) * Ease(1.0f, 0.95f, a_fPhase);
        const f32 beat = k_fTwoPi * k_fBeats * a_fPhase / k_fRests;
        Pose pose;
        pose.m_fBow = -4.0f + 6.0f * glide;
        pose.m_vHead = {-6.0f, 0, 0};
        pose.m_fTail = 4.0f - 10.0f * glide;
        pose.m_fFolded = 0.35f * glide;
        pose.m_fStroke = std::lerp(8.0f + 54.0f * std::sin(beat), 10.0f, glide);
        pose.m_fBent = std::lerp(30.0f * std::cos(beat), 6.0f, glide);           // tips lag behind
        pose.m_fRise = std::lerp(-0.02f * std::sin(beat), 0.0f, glide) - k_fHip; // its middle is where it flies
        pose.m_fLegs = 75.0f;
        return pose;
    };
    return Record(1.25f, 150, getPose);
}
} // namespace

CAnimatedNode* AddLarkFigure(SampleLevel& a_rLevel)
{
    constexpr CKBox k_Around = {{0.5f, 0.5f, 0.5f}, {-0.5f, -0.2f, -0.5f}};
    auto& rFigure = *a_rLevel.m_Scenery.New<CAnimatedNode>();
    a_rLevel.m_pSceneRoot->AddChild(rFigure);
    gfx::Ref<gfx::Mesh> pMesh = MakeMesh();
    figure::PaintInOne(a_rLevel, *pMesh);
    a_rLevel.m_Scenery.AddGeometry<CSkinGeometry>(rFigure, std::move(pMesh));
    const std::vector<gfx::Hierarchy::Node> aBones = MakeBones();
    rFigure.CreateSkeleton(aBones);
    ConnectPlayer(a_rLevel, rFigure);
    rFigure.SetFlags(CSGLeaf::k_Hidden, true);
    LightWith(rFigure, AddLightSet(a_rLevel, &k_Around, &rFigure));
    return &rFigure;
}

CAnimationDictionary* AddLarkClips(SampleLevel& a_rLevel)
{
    return AddDictionary(a_rLevel, {MakePerched(), MakeFlying()});
}
