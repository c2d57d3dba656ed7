#include "sample/levels/trials/ThrowThings.h"

#include "authoring/Copies.h"
#include "authoring/Ease.h"
#include "authoring/Lights.h"
#include "contests/CKHkVarnithGameHammer.h"
#include "render/CAnimatedNode.h"
#include "render/CSGRootNode.h"
#include "sample/figures/ContestClips.h"
#include "sample/levels/trials/Dial.h"
#include "sample/levels/trials/Shore.h"
#include "sample/props/Clapper.h"
#include "sample/props/Furniture.h"
#include "sample/props/Palette.h"
#include "sample/props/Wheel.h"
#include "showcase/CKHkShowWholeDial.h"

#include <cmath>

namespace
{
using Hammer = CKHkVarnithGameHammer;

constexpr f32 k_fMiddle = 5.5f; // of the gong, above the ground
constexpr f32 k_fAxle = 3.1f;   // above it; the gong swings there
constexpr f32 k_fWheel = 0.7f;
constexpr f32 k_fPost = 3.6f;  // to either side
constexpr f32 k_fWild = 15.0f; // degrees off the middle of the dial

// High enough to roll over those who stand below it.
Model MakeFrame()
{
    Model frame;
    for (const f32 side : {-1.0f, 1.0f})
    {
        const f32 x = side * k_fPost;
        frame.AddBeam(k_Timber, {x, k_fWheel - k_fMiddle, -1.7f}, {x, k_fWheel - k_fMiddle, 1.7f}, 0.26f);
        for (const f32 foot : {-1.5f, 1.5f})
            frame.AddBeam(k_Planks, {x, k_fWheel - k_fMiddle, foot}, {x, k_fAxle, 0}, 0.22f);
        frame.AddBeam(k_Timber, {x, -2.0f, -0.75f}, {x, -2.0f, 0.75f}, 0.16f);
        frame.Add(MakeFlagpole(1.6f, side > 0.0f ? k_Blue : k_Red), Place{{x, k_fAxle, 0}});
    }
    frame.AddBeam(k_Timber, {-k_fPost - 0.3f, k_fAxle, 0}, {k_fPost + 0.3f, k_fAxle, 0}, 0.3f);
    frame.Add(MakeBunting({-k_fPost, k_fAxle + 0.9f, 0}, {k_fPost, k_fAxle + 0.9f, 0}), Place());
    frame.m_aSolids.clear();
    return frame;
}

// Hangs from the origin, and faces both ways.
Model MakeGong()
{
    constexpr Finish k_Brass = {Stuff::Plain, Rgb(0xE8AC3C)}, k_Rim = {Stuff::Plain, Rgb(0xB87428)};
    constexpr f32 k_fRadius = 2.55f;
    Model flat;
    flat.AddTurned(k_Rim, {},
                   {{k_fRadius - 0.2f, -0.16f}, {k_fRadius, -0.1f}, {k_fRadius, 0.1f}, {k_fRadius - 0.2f, 0.16f}}, 28);
    Model face;
    face.AddTurned(k_Brass, {}, {{k_fRadius - 0.2f, 0.16f}, {1.9f, 0.1f}}, 28);
    face.AddTurned({Stuff::Plain, k_Red}, {}, {{1.9f, 0.1f}, {1.65f, 0.1f}}, 28);
    face.AddTurned(k_Brass, {}, {{1.65f, 0.1f}, {0.85f, 0.12f}}, 24);
    face.AddTurned(k_Gold, {}, {{0.85f, 0.12f}, {0.7f, 0.3f}, {0.0f, 0.42f}}, 20);
    flat.Add(face, CKMatrix());
    CKMatrix turn;
    MakeAxisRotation(turn, k_AxisX, k_fPi);
    flat.Add(face, turn);
    Model gong;
    MakeAxisRotation(turn, k_AxisX, 0.5f * k_fPi);
    SetMatrixPosition(turn, {0, -k_fAxle, 0});
    gong.Add(flat, turn);
    for (const f32 side : {-1.0f, 1.0f})
        gong.AddBeam(k_Linen, {side * 1.1f, 0.05f, 0}, {side * 1.1f, -0.85f, 0}, 0.09f);
    return gong;
}

Model MakeWheels()
{
    Model wheels;
    for (const f32 side : {-1.0f, 1.0f})
        AddWheel(wheels, {side * (k_fPost + 0.3f), 0, 0}, k_fWheel);
    return wheels;
}

// Of the frame, the gong, and both pairs of wheels.
gfx::Clip MakeTargetClip(f32 a_fSeconds, const std::function<f32(f32)>& a_rGetSwing, f32 a_fRolls)
{
    constexpr u32 k_ui32Steps = 60;
    gfx::Clip clip;
    clip.m_fDuration = a_fSeconds;
    clip.m_fRadius = 9.0f;
    clip.m_aTracks.resize(4);
    for (u32 step = 0; step <= k_ui32Steps; ++step)
    {
        const f32 phase = f32(step) / f32(k_ui32Steps);
        const auto add = [&](u32 a_ui32Bone, const CKVector3& a_vPlace, f32 a_fDegrees)
        {
            gfx::KeyFrame pose = {{}, a_vPlace};
            QuatFromEulerDegrees(pose.rotation, {a_fDegrees, 0, 0});
            clip.m_aTracks[a_ui32Bone].push_back({phase * a_fSeconds, pose});
        };
        const f32 rolled = -360.0f * a_fRolls * (1.0f - (1.0f - phase) * (1.0f - phase));
        add(0, {}, 0.0f);
        add(1, {0, k_fAxle, 0}, a_rGetSwing(phase));
        add(2, {0, k_fWheel - k_fMiddle, -1.5f}, rolled);
        add(3, {0, k_fWheel - k_fMiddle, 1.5f}, rolled);
    }
    return clip;
}

gfx::Clip MoveHammer(f32 a_fSeconds, const std::function<gfx::KeyFrame(f32)>& a_rGetPose)
{
    constexpr u32 k_ui32Steps = 30;
    gfx::Clip clip;
    clip.m_fDuration = a_fSeconds;
    clip.m_fRadius = 32.0f;
    clip.m_aTracks.resize(1);
    for (u32 step = 0; step <= k_ui32Steps; ++step)
    {
        const f32 phase = f32(step) / f32(k_ui32Steps);
        clip.m_aTracks[0].push_back({phase * a_fSeconds, a_rGetPose(phase)});
    }
    return clip;
}

std::vector<gfx::Clip> MakeHammerClips()
{
    constexpr f32 k_fHead = -28.25f, k_fGround = -29.8f;                       // from where it begins to fall
    constexpr f32 k_fFalls = 1.1f, k_fHopsOff = 0.6f;                          // seconds
    const auto lies = [](f32) { return gfx::KeyFrame{{}, {0, 0.2f, 1.45f}}; }; // before him
    // It points down once he has it: with his hands still at the ground, it comes up level.
    const auto isHeld = [](f32 a_fPhase)
    {
        constexpr f32 k_fDown = 45.0f, k_fGrip = Hammer::k_fShaft;
        const f32 raised = k_fDown * (1.0f - Ease(0.1f, 1.0f, a_fPhase)), angle = raised * k_fDegreesToRadians;
        gfx::KeyFrame pose = {{}, {0, k_fGrip * std::sin(angle), k_fGrip * (std::cos(angle) - 1.0f)}};
        QuatFromEulerDegrees(pose.rotation, {-raised, 0, 0});
        return pose;
    };
    const auto falls = [=](f32 a_fPhase)
    {
        const f32 time = a_fPhase * (k_fFalls + k_fHopsOff);
        const f32 fallen = std::min(time / k_fFalls, 1.0f), off = std::max(time - k_fFalls, 0.0f) / k_fHopsOff;
        const f32 hop = 2.8f * off * (1.0f - off);
        gfx::KeyFrame pose = {{},
                              {-0.9f * off, std::lerp(k_fHead * fallen * fallen, k_fGround, off) + hop, -0.6f * off}};
        QuatFromEulerDegrees(pose.rotation, {360.0f * off, 72.0f * off, 0}); // it comes to lie flat
        return pose;
    };
    return {MoveHammer(1.0f, lies), MoveHammer(0.5f, isHeld), MoveHammer(k_fFalls + k_fHopsOff, falls)};
}

CAnimatedNode* AddHammer(Stage& a_rStage, const CKVector3& a_vPlace)
{
    constexpr CKBox k_Around = {{1, 1, 1}, {-1, -1, -1}};
    SampleLevel& rLevel = a_rStage.m_rLevel;
    CAnimatedNode* pHammer = a_rStage.AddJointed({Model()}, *rLevel.m_pSceneRoot, {a_vPlace});
    CNode* pClapper = rLevel.m_Scenery.AddNode(*rLevel.m_pSceneRoot, {});
    rLevel.m_Scenery.AddGeometry(*pClapper, MakeClapper());
    LightWith(*pClapper, AddLightSet(rLevel, &k_Around, pClapper));
    pHammer->AttachToBone(0, *pClapper);
    return pHammer;
}
} // namespace

void AddThrowThings(Shore& a_rShore, Hammer& a_rContest)
{
    Workshop& rShop = a_rShore.m_Shop;
    SampleLevel& rLevel = rShop.m_rLevel;
    CSGBranch& rRoot = *rLevel.m_pSceneRoot;
    const auto add = [&](Hammer::Thing a_eThing, CNode* a_pNode, std::vector<gfx::Clip> a_aClips)
    {
        a_rContest.m_aThings[a_eThing].m_pNode = a_pNode;
        a_rContest.m_aThings[a_eThing].m_pClips = AddDictionary(rLevel, std::move(a_aClips));
    };
    const CKVector3 v = a_rContest.m_vStart;
    add(Hammer::k_Missile, AddHammer(rShop.m_Stage, v), MakeHammerClips());
    add(Hammer::k_Target,
        rShop.m_Stage.AddJointed({MakeFrame(), MakeGong(), MakeWheels(), MakeWheels()}, rRoot,
                                 {v + CKVector3{-30.0f, k_fMiddle, 0}, 90.0f}),
        {MakeTargetClip(
             3.0f, [](f32 a_fPhase) { return 1.5f * std::sin(k_fTwoPi * a_fPhase); }, 0.0f),
         MakeTargetClip(
             4.0f,
             [](f32 a_fPhase)
             { return 46.0f * std::sin(k_fTwoPi * 4.0f * a_fPhase) * (1.0f - a_fPhase) * (1.0f - a_fPhase); },
             8.0f)});
    AddDial(a_rShore, a_rContest.m_Dial, 9.0f, 1.0f / 3.0f, k_fWild);
    rLevel.AddActor<CKHkShowWholeDial>()->m_pContest = &a_rContest;
    for (const auto& [eWho, ui32Look] : {std::pair{Hammer::k_Judge, 2u}, {Hammer::k_Friend, 4u}})
        add(eWho, rShop.m_Figures.AddPuppet(rRoot, v, FigureMaker::GetLook(ui32Look)), figure::MakeGongJudgeClips());
}
