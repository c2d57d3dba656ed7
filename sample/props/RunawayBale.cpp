#include "authoring/Copies.h"
#include "mechanisms/push/CKHkPushStackType1.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"
#include "render/CSGRootNode.h"
#include "sample/figures/FigurePose.h"
#include "sample/levels/Workshop.h"
#include "sample/props/HayBales.h"
#include "sample/props/Palette.h"
#include "sample/sound/Noises.h"

#include <cmath>

// A bale in which a sheep has hidden. It peeps out, and runs from whoever comes.

namespace
{
using figure::Cosine;
using figure::Sine;

enum Bone : u32
{
    k_Root,
    k_Hay,
    k_Head,
    k_Front, // hooves
    k_Rear,
    k_BoneCount
};

constexpr Finish k_Wool = {Stuff::Plain, Rgb(0xF4ECDC)}, k_Face = {Stuff::Plain, Rgb(0x54404C)};

Model MakeHead()
{
    Model head;
    head.AddEgg(k_Face, {0, 0.04f, 0.14f}, {0.13f, 0.14f, 0.2f}, 9);
    head.AddEgg(k_Wool, {0, 0.15f, 0.02f}, {0.17f, 0.13f, 0.15f}, 8);
    for (const f32 side : {-1.0f, 1.0f})
    {
        head.AddEgg(k_Face, {side * 0.22f, 0.06f, 0.02f}, {0.12f, 0.04f, 0.06f}, 6);
        head.AddEgg(k_Linen, {side * 0.075f, 0.1f, 0.26f}, {0.045f, 0.05f, 0.03f}, 6);
        head.AddEgg(k_Face, {side * 0.075f, 0.1f, 0.287f}, {0.02f, 0.026f, 0.012f}, 5);
    }
    return head;
}

Model MakeHooves()
{
    Model hooves;
    for (const f32 side : {-1.0f, 1.0f})
        hooves.AddTurned(k_Face, {side * 0.24f, 0, 0}, {{0.07f, -0.02f}, {0.06f, 0.1f}, {0.05f, 0.24f}}, 6);
    return hooves;
}

// Heights in metres, angles in degrees.
struct SheepPose
{
    f32 m_fHop = 0.0f;
    f32 m_fPitch = 0.0f;
    f32 m_fRoll = 0.0f;
    f32 m_fSquash = 0.0f; // it sinks into the grass
    f32 m_fPeep = 0.0f;   // how far the head is out
    CKVector3 m_vLook = {};
    f32 m_fStride = 0.0f;
};

gfx::Clip MakeClip(f32 a_fSeconds, const std::function<SheepPose(f32)>& a_rGetPose)
{
    constexpr u32 k_ui32Steps = 16;
    gfx::Clip clip;
    clip.m_fDuration = a_fSeconds;
    clip.m_fRadius = 2.0f;
    clip.m_aTracks.resize(k_BoneCount);
    for (u32 i = 0; i <= k_ui32Steps; ++i)
    {
        const f32 phase = f32(i) / f32(k_ui32Steps), time = phase * a_fSeconds;
        const SheepPose pose = a_rGetPose(phase);
        gfx::KeyFrame hay = {{}, {0, pose.m_fHop - pose.m_fSquash, 0}};
        QuatFromEulerDegrees(hay.rotation, {pose.m_fPitch, 0, pose.m_fRoll});
        gfx::KeyFrame head = {{}, {0, 0.62f + hay.translation.y, 0.2f + 0.3f * pose.m_fPeep}};
        QuatFromEulerDegrees(head.rotation, pose.m_vLook);
        clip.m_aTracks[k_Root].push_back({time, {}});
        clip.m_aTracks[k_Hay].push_back({time, hay});
        clip.m_aTracks[k_Head].push_back({time, head});
        for (const f32 side : {1.0f, -1.0f})
            clip.m_aTracks[side > 0.0f ? k_Front : k_Rear].push_back(
                {time, {{}, {0, std::max(pose.m_fHop, 0.0f) * 0.6f - 0.1f, side * 0.3f + side * pose.m_fStride}}});
    }
    return clip;
}

std::vector<gfx::Clip> MakeClips()
{
    const auto run = [](f32 a_fPitch, f32 a_fRoll)
    {
        return MakeClip(0.36f,
                        [=](f32 a_fPhase)
                        {
                            const f32 hop = std::abs(Sine(0.5f * a_fPhase));
                            return SheepPose{.m_fHop = 0.05f + 0.16f * hop,
                                             .m_fPitch = a_fPitch * (0.5f + Cosine(a_fPhase)),
                                             .m_fRoll = a_fRoll * (0.5f + Cosine(a_fPhase)),
                                             .m_fPeep = 1.0f,
                                             .m_vLook = {-14.0f, 0, 0},
                                             .m_fStride = 0.16f * Cosine(a_fPhase)};
                        });
    };
    const auto stop = [](f32 a_fPitch, f32 a_fRoll)
    {
        return MakeClip(0.5f,
                        [=](f32 a_fPhase)
                        {
                            const f32 rest = (1.0f - a_fPhase) * Cosine(1.5f * a_fPhase);
                            return SheepPose{.m_fPitch = a_fPitch * rest,
                                             .m_fRoll = a_fRoll * rest,
                                             .m_fPeep = 1.0f - 0.4f * a_fPhase,
                                             .m_vLook = {20.0f * rest, 0, 0}};
                        });
    };
    return {
        MakeClip(
            2.8f,
            [](f32 a_fPhase) {
                return SheepPose{.m_fPeep = 0.75f + 0.25f * Sine(a_fPhase), .m_vLook = {0, 38.0f * Sine(a_fPhase), 0}};
            }),
        MakeClip(0.5f,
                 [](f32 a_fPhase)
                 {
                     return SheepPose{.m_fHop = 0.012f * std::abs(Sine(2.0f * a_fPhase)),
                                      .m_fRoll = 1.6f * Sine(2.0f * a_fPhase),
                                      .m_fPeep = 1.0f,
                                      .m_vLook = {-12.0f, 6.0f * Sine(a_fPhase), 0}};
                 }),
        MakeClip(0.5f,
                 [](f32 a_fPhase)
                 {
                     return SheepPose{.m_fSquash = 0.12f * std::max(Sine(0.5f * a_fPhase), 0.0f),
                                      .m_fPeep = 1.0f,
                                      .m_vLook = {-30.0f * Sine(0.5f * a_fPhase), 0, 0}};
                 }),
        run(9.0f, 0),
        run(-9.0f, 0),
        run(0, 9.0f),
        run(0, -9.0f),
        stop(12.0f, 0),
        stop(-12.0f, 0),
        stop(0, 12.0f),
        stop(0, -12.0f),
        MakeClip(1.6f,
                 [](f32 a_fPhase)
                 {
                     return SheepPose{.m_fSquash = 0.02f + 0.02f * Sine(2.0f * a_fPhase),
                                      .m_fPeep = 0.9f,
                                      .m_vLook = {24.0f + 9.0f * Sine(2.0f * a_fPhase), 14.0f * Sine(a_fPhase), 12.0f}};
                 })};
}
} // namespace

CKHkPushStackType1& HayBales::AddRunaway(const Place& a_rPlace)
{
    SampleLevel& rLevel = m_rShop.m_rLevel;
    std::array<gfx::Hierarchy::Node, k_BoneCount> aBones;
    for (u32 i = 0; i < k_BoneCount; ++i)
        aBones[i] = {i32(i), i > 0, i > 0 && i + 1 < k_BoneCount};
    auto& rFigure = *rLevel.New<CAnimatedNode>();
    rLevel.m_pSceneRoot->AddChild(rFigure);
    rFigure.CreateSkeleton(aBones);
    auto& rBlender = *rLevel.New<CKBlenderController>();
    ConnectBlender(rFigure, rBlender, *NewClipPlayer(rLevel, k_BoneCount), *NewClipPlayer(rLevel, k_BoneCount));
    Stage& rStage = m_rShop.m_Stage;
    Model hay = MakeBale(1.0f);
    hay.m_bIsBuilding = true; // it hides nobody, and whoever pushes it sees it
    for (const auto& [bone, model] :
         {std::pair(k_Hay, hay), {k_Head, MakeHead()}, {k_Front, MakeHooves()}, {k_Rear, MakeHooves()}})
        rFigure.AttachToBone(u8(bone), *rStage.AddMovable(model, *rLevel.m_pSceneRoot, {}));

    auto& rBale = *rLevel.New<CKHkPushStackType1>();
    if (!m_pRunawayClips)
    {
        std::vector<gfx::Clip> aClips = MakeClips();
        m_pRunawayClips = rLevel.New<CAnimationDictionary>();
        m_pRunawayClips->m_ui32Rows = u32(aClips.size());
        m_pRunawayClips->m_aui32References = AddClips(rLevel, aClips);
        m_pRunawaySounds = m_rShop.m_Sounds.AddList(
            {MakeTrot(), MakeThud(0.3f, 80.0f, 0.5f), MakeSqueak(), MakeBleat(250.0f, 0.9f), MakeBleat(420.0f, 0.4f)},
            4.0f, 40.0f);
    }
    rBale.m_pAnimationSet = m_pRunawayClips;
    rBale.m_AnimBlend.Init(&rBlender);
    rBale.m_pFleeEffects = m_pTrail;
    PushDraft draft = MakeDraft(*m_pRunawaySounds);
    draft.m_pNode = &rFigure;
    AddPushBlock(rStage, m_rGroup, rBale, a_rPlace, std::move(draft));
    m_apBales.push_back(&rBale);
    return rBale;
}
