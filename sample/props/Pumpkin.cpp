#include "authoring/Copies.h"
#include "mechanisms/push/CKHkPushStackType2.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "sample/figures/FigurePose.h"
#include "sample/levels/Workshop.h"
#include "sample/props/HayBales.h"
#include "sample/props/Palette.h"
#include "sample/props/Signs.h"
#include "sample/sound/Noises.h"

#include <cmath>

// A pumpkin that is as large as a bale, and hungry. Its face turns towards whoever comes.

namespace
{
using figure::Sine;

constexpr Finish k_Peel = {Stuff::Plain, Rgb(0xE8842C)}, k_Dark = {Stuff::Plain, Rgb(0x4C2420)},
                 k_Glow = {Stuff::Plain, Rgb(0xFFD860)}, k_Stalk = {Stuff::Wood, Rgb(0x6C8C3C)};
constexpr f32 k_fHalf = 0.5f, k_fLip = 0.5f; // its mouth opens at this height

enum Bone : u32
{
    k_Root,
    k_First,
    k_Second
};

// A part of it from one height to another. It has ten ribs, and a top to stand on.
void AddPeel(Model& a_rModel, const Finish& a_rFinish, f32 a_fLow, f32 a_fHigh, f32 a_fSize, const CKVector3& a_vOrigin)
{
    constexpr f32 k_fRibs = 10.0f;
    const auto getPoint = [=](f32 a_fAround, f32 a_fUp)
    {
        const f32 height = std::lerp(a_fLow, a_fHigh, a_fUp), off = 2.0f * height - 1.0f;
        const f32 bulge = std::pow(std::max(1.0f - std::pow(std::abs(off), 3.5f), 0.0f), 0.5f);
        const f32 rib = 0.93f + 0.07f * std::abs(std::sin(0.5f * k_fRibs * k_fTwoPi * a_fAround));
        return GetBearing(360.0f * a_fAround) * (k_fHalf * a_fSize * rib * bulge) + k_vUpwards * height - a_vOrigin;
    };
    a_rModel.AddRound(a_rFinish, 20, 5, getPoint);
}

void AddStalk(Model& a_rModel, const CKVector3& a_vOrigin)
{
    a_rModel.AddBeam(k_Stalk, CKVector3{0, 0.94f, 0} - a_vOrigin, CKVector3{0.05f, 1.06f, -0.03f} - a_vOrigin, 0.1f);
}

// Triangles that glow, on its skin.
void AddEyes(Model& a_rModel, const CKVector3& a_vOrigin)
{
    for (const f32 side : {-1.0f, 1.0f})
    {
        const auto at = [&](f32 a_fX, f32 a_fY)
        {
            const f32 x = side * a_fX;
            return CKVector3{x, a_fY, std::sqrt(0.51f * 0.51f - x * x)} - a_vOrigin;
        };
        const CKVector3 a = at(0.07f, 0.62f), b = at(0.27f, 0.66f), c = at(0.17f, 0.84f);
        side > 0.0f ? a_rModel.AddTriangle(k_Glow, {a, b, c}) : a_rModel.AddTriangle(k_Glow, {b, a, c});
        a_rModel.AddEgg(k_Dark, at(0.165f, 0.69f), {0.035f, 0.045f, 0.02f}, 5);
    }
}

void AddGrin(Model& a_rModel)
{
    constexpr u32 k_ui32Teeth = 6;
    const auto at = [](f32 a_fX, f32 a_fY) { return CKVector3{a_fX, a_fY, std::sqrt(0.51f * 0.51f - a_fX * a_fX)}; };
    const auto getLip = [](f32 a_fX) { return 0.34f + 0.9f * a_fX * a_fX; };
    for (u32 i = 0; i < k_ui32Teeth; ++i)
    {
        const f32 left = 0.6f * (f32(i) / k_ui32Teeth - 0.5f), right = left + 0.6f / k_ui32Teeth;
        const f32 high = i % 2 == 0 ? 0.15f : 0.08f;
        a_rModel.AddQuad(k_Glow, {at(left, getLip(left)), at(right, getLip(right)), at(right, getLip(right) + high),
                                  at(left, getLip(left) + high)});
    }
}

Model MakeShut()
{
    Model body;
    AddPeel(body, k_Peel, 0.0f, 1.0f, 1.0f, {});
    AddStalk(body, {});
    return body;
}

Model MakeFace()
{
    Model face;
    AddEyes(face, {});
    AddGrin(face);
    return face;
}

// Where its upper half is hinged.
constexpr CKVector3 k_vHinge = {0, k_fLip, -0.42f};

void AddTeeth(Model& a_rModel, const CKVector3& a_vOrigin, f32 a_fWay)
{
    constexpr u32 k_ui32Teeth = 9;
    for (u32 i = 0; i < k_ui32Teeth; ++i)
    {
        const f32 middle = -80.0f + 160.0f * (f32(i) + 0.5f) / k_ui32Teeth;
        const auto at = [&](f32 a_fDegrees, f32 a_fUp)
        { return GetBearing(middle + a_fDegrees) * 0.43f + k_vUpwards * (k_fLip + a_fWay * a_fUp) - a_vOrigin; };
        a_rModel.AddCloth(k_Linen, {at(-7.0f, 0.0f), at(7.0f, 0.0f), at(1.0f, 0.13f), at(-1.0f, 0.13f)});
    }
}

Model MakeLowerHalf()
{
    Model half;
    AddPeel(half, k_Peel, 0.0f, k_fLip, 1.0f, {});
    half.AddTurned(k_Dark, {0, k_fLip - 0.06f, 0}, {{0.47f, 0.0f}, {0.46f, 0.04f}, {0.0f, 0.02f}}, 14);
    half.AddEgg({Stuff::Plain, k_Red}, {0, k_fLip - 0.02f, 0.16f}, {0.17f, 0.05f, 0.24f}, 8);
    AddTeeth(half, {}, 1.0f);
    return half;
}

Model MakeUpperHalf()
{
    Model half;
    AddPeel(half, k_Peel, k_fLip, 1.0f, 1.0f, k_vHinge);
    Model palate; // seen from below
    palate.AddTurned(k_Dark, {0, k_fLip + 0.02f, 0}, {{0.0f, 0.0f}, {0.46f, 0.01f}, {0.47f, 0.04f}}, 14);
    half.Add(palate, Place{-k_vHinge});
    AddTeeth(half, k_vHinge, -1.0f);
    AddEyes(half, k_vHinge);
    AddStalk(half, k_vHinge);
    return half;
}

struct PumpkinPose
{
    f32 m_fHop = 0.0f;
    f32 m_fSquash = 0.0f;
    CKVector3 m_vLean = {}; // degrees
    f32 m_fGape = 0.0f;     // of its upper half
};

// One bone for all of it, and one for its upper half.
gfx::Clip MakeClip(f32 a_fSeconds, u32 a_ui32Bones, const std::function<PumpkinPose(f32)>& a_rGetPose)
{
    constexpr u32 k_ui32Steps = 16;
    gfx::Clip clip;
    clip.m_fDuration = a_fSeconds;
    clip.m_fRadius = 2.0f;
    clip.m_aTracks.resize(a_ui32Bones);
    clip.m_aTracks[k_Root].push_back({});
    for (u32 i = 0; i <= k_ui32Steps; ++i)
    {
        const f32 phase = f32(i) / f32(k_ui32Steps), time = phase * a_fSeconds;
        const PumpkinPose pose = a_rGetPose(phase);
        gfx::KeyFrame body = {{}, {0, pose.m_fHop - pose.m_fSquash, 0}};
        QuatFromEulerDegrees(body.rotation, pose.m_vLean);
        clip.m_aTracks[k_First].push_back({time, body});
        if (a_ui32Bones <= k_Second)
            continue;
        gfx::KeyFrame upper = {{}, k_vHinge + body.translation};
        QuatFromEulerDegrees(upper.rotation, pose.m_vLean + CKVector3{-pose.m_fGape, 0, 0});
        clip.m_aTracks[k_Second].push_back({time, upper});
    }
    return clip;
}

// Its eyes turn about its middle from one end to the other. Two such clips are mixed, so each goes twice as far.
gfx::Clip MakeLook(const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    return MakeClip(1.0f, 2,
                    [=](f32 a_fPhase) { return PumpkinPose{.m_vLean = MixVector3(a_vFrom, a_vTo, a_fPhase) * 2.0f}; });
}

std::vector<gfx::Clip> MakeShutClips(const CKHkPushStackType2& a_rPumpkin)
{
    using Pumpkin = CKHkPushStackType2;
    std::vector<gfx::Clip> aClips(2 * Pumpkin::k_ShutRows);
    const auto add = [&](u32 a_ui32Clip, f32 a_fSeconds, const std::function<PumpkinPose(f32)>& a_rGetPose)
    { aClips[a_ui32Clip] = MakeClip(a_fSeconds, 2, a_rGetPose); };
    for (gfx::Clip& rClip : aClips)
        rClip = MakeClip(1.0f, 2, [](f32) { return PumpkinPose(); });
    add(0, 3.0f, [](f32 a_fPhase) { return PumpkinPose{.m_fSquash = 0.012f + 0.012f * Sine(a_fPhase)}; });
    add(1, 1.2f,
        [](f32 a_fPhase) {
            return PumpkinPose{.m_fSquash = 0.012f,
                               .m_vLean = {2.0f * Sine(2.0f * a_fPhase), 0, 3.0f * Sine(a_fPhase)}};
        });
    add(2, 0.5f, [](f32 a_fPhase) { return PumpkinPose{.m_fSquash = 0.1f * std::max(Sine(0.5f * a_fPhase), 0.0f)}; });
    add(Pumpkin::k_HeldClip, 0.4f,
        [](f32 a_fPhase) {
            return PumpkinPose{.m_vLean = {0, 0, 1.5f * Sine(2.0f * a_fPhase)}};
        });
    add(Pumpkin::k_ShutsClip, 0.4f,
        [](f32 a_fPhase)
        {
            const f32 rest = 1.0f - a_fPhase;
            return PumpkinPose{.m_fHop = 0.1f * rest * std::abs(Sine(a_fPhase)),
                               .m_vLean = {-10.0f * rest * std::cos(2.5f * k_fPi * a_fPhase), 0, 0}};
        });
    const f32 yaw = a_rPumpkin.m_fLookYawRange;
    aClips[Pumpkin::k_ShutRows + Pumpkin::k_LooksAsideClip] = MakeLook({0, yaw, 0}, {0, -yaw, 0});
    aClips[Pumpkin::k_ShutRows + Pumpkin::k_LooksUpClip] =
        MakeLook({a_rPumpkin.m_fLookPitchMax, 0, 0}, {a_rPumpkin.m_fLookPitchMin, 0, 0});
    return aClips;
}

std::vector<gfx::Clip> MakeOpenClips()
{
    constexpr f32 k_fWide = 48.0f;
    const auto add = [](f32 a_fSeconds, const std::function<PumpkinPose(f32)>& a_rGetPose)
    { return MakeClip(a_fSeconds, 3, a_rGetPose); };
    const auto snap = [&](f32 a_fSeconds)
    {
        return add(a_fSeconds,
                   [](f32 a_fPhase)
                   {
                       const f32 lunge = std::max(Sine(std::min(a_fPhase, 0.5f)), 0.0f);
                       const f32 gape = a_fPhase < 0.45f ? k_fWide + 30.0f * a_fPhase
                                                         : std::max(k_fWide * (0.75f - a_fPhase) * 3.0f, 22.0f);
                       return PumpkinPose{.m_fHop = 0.16f * lunge, .m_vLean = {12.0f * lunge, 0, 0}, .m_fGape = gape};
                   });
    };
    std::vector<gfx::Clip> aClips;
    aClips.push_back(add(1.6f,
                         [](f32 a_fPhase) {
                             return PumpkinPose{.m_vLean = {0, 0, 2.0f * Sine(a_fPhase)},
                                                .m_fGape = k_fWide + 7.0f * Sine(2.0f * a_fPhase)};
                         }));
    aClips.push_back(add(0.7f,
                         [](f32 a_fPhase)
                         {
                             const f32 opens = std::min(2.5f * a_fPhase, 1.0f);
                             return PumpkinPose{.m_fHop = 0.2f * std::max(Sine(0.5f * a_fPhase), 0.0f),
                                                .m_vLean = {-8.0f * std::max(Sine(0.5f * a_fPhase), 0.0f), 0, 0},
                                                .m_fGape = opens * (k_fWide + 18.0f * (1.0f - a_fPhase))};
                         }));
    aClips.push_back(add(0.6f,
                         [](f32 a_fPhase)
                         {
                             const f32 chews = std::abs(Sine(1.5f * a_fPhase));
                             return PumpkinPose{.m_fSquash = 0.05f * chews,
                                                .m_fGape = 22.0f * chews * (1.0f - a_fPhase)};
                         }));
    aClips.push_back(snap(0.6f));
    aClips.push_back(snap(0.6f));
    return aClips;
}

CAnimatedNode& AddFigure(Workshop& a_rShop, std::initializer_list<Model> a_aParts)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    const u32 bones = u32(a_aParts.size()) + 1;
    std::vector<gfx::Hierarchy::Node> aBones;
    for (u32 i = 0; i < bones; ++i)
        aBones.push_back({i32(i), i > 0, i > 0 && i + 1 < bones});
    auto& rFigure = *rLevel.New<CAnimatedNode>();
    rLevel.m_pSceneRoot->AddChild(rFigure);
    rFigure.CreateSkeleton(aBones);
    u8 bone = 1;
    for (const Model& rPart : a_aParts)
        rFigure.AttachToBone(bone++, *a_rShop.m_Stage.AddMovable(rPart, *rLevel.m_pSceneRoot, {}));
    return rFigure;
}

CKBlenderController& Blend(SampleLevel& a_rLevel, CAnimatedNode& a_rFigure)
{
    auto& rBlender = *a_rLevel.New<CKBlenderController>();
    const std::size_t bones = a_rFigure.m_pHierarchy->GetNodeCount();
    ConnectBlender(a_rFigure, rBlender, *NewClipPlayer(a_rLevel, bones), *NewClipPlayer(a_rLevel, bones));
    return rBlender;
}
} // namespace

CKHkPushStackType2& HayBales::AddPumpkin(const Place& a_rPlace, bool a_bHungry)
{
    SampleLevel& rLevel = m_rShop.m_rLevel;
    auto& rPumpkin = *rLevel.New<CKHkPushStackType2>();
    Model leaf; // whoever aims asks whether the picture shows this node itself
    leaf.AddEgg(k_Stalk, {0.4f, 0.03f, 0.36f}, {0.2f, 0.03f, 0.13f}, 7);
    CNode& rNode = *m_rShop.m_Stage.AddMovable(std::move(leaf), *rLevel.m_pSceneRoot, {});
    CAnimatedNode &rShut = AddFigure(m_rShop, {MakeShut()}), &rFace = AddFigure(m_rShop, {MakeFace()}),
                  &rOpen = AddFigure(m_rShop, {MakeLowerHalf(), MakeUpperHalf()});
    rNode.AddChild(rShut);
    rNode.AddChild(rOpen);
    rShut.AttachToBone(k_First, rFace);
    ConnectPlayer(rLevel, rOpen);
    rPumpkin.m_AnimBlend.Init(&Blend(rLevel, rShut));
    rPumpkin.m_LookBlend.Init(&Blend(rLevel, rFace));
    rPumpkin.m_pAnimationSet = AddDictionary(rLevel, MakeShutClips(rPumpkin), 2);
    rPumpkin.m_pOpenAnimationSet = AddDictionary(rLevel, MakeOpenClips());
    rPumpkin.m_pClosedNode = &rShut;
    rPumpkin.m_pOpenNode = &rOpen;
    rPumpkin.m_ui8OpenFlags = a_bHungry ? CKHkPushStackType2::k_ui8StartsOpen : u8{0};
    rPumpkin.m_pOpenSounds = m_rShop.m_Sounds.AddList({MakePlop(0.6f, 5), MakeCreak()}, 4.0f, 40.0f);
    rPumpkin.m_pSwallowFx = rPumpkin.m_pStepOnFx = m_pPuff;
    const auto addSpot = [&](const CKVector3& a_vPlace)
    {
        auto* pSpot = rLevel.New<CSGHotSpot>();
        pSpot->m_pOwner = &rNode;
        pSpot->m_vPosition = a_vPlace;
        return pSpot;
    };
    rPumpkin.m_pMouthHotSpot = addSpot({0, 0.62f, 0.45f});
    rPumpkin.m_pAloneHotSpot = addSpot({0, 0.62f, 0.05f});
    rPumpkin.m_pStepOnHotSpot = addSpot({0, 1.0f, 0});
    PushDraft draft = MakeDraft(*m_pSounds);
    draft.m_pNode = &rNode;
    draft.m_fHollow = 0.42f; // whoever runs at a slant gets past
    if (a_bHungry)           // nobody lifts it out of its door
        draft.m_pPrompts = m_rShop.m_rWorld.AddTexts(rLevel, {k_aHoldAndRun});
    AddPushBlock(m_rShop.m_Stage, m_rGroup, rPumpkin, a_rPlace, std::move(draft));
    m_apBales.push_back(&rPumpkin);
    return rPumpkin;
}
