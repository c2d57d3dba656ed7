// The rope that gives, and what flies about it.

#include "sample/levels/trials/TugRope.h"

#include "authoring/Copies.h"
#include "authoring/Lights.h"
#include "authoring/Sculptor.h"
#include "contests/CKHkVarnithGameRope.h"
#include "core/CKShapes.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/particles/CKParticlesCpnt.h"
#include "fx/particles/CKSrvFxParticlesAccessor.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"
#include "render/CSGRootNode.h"
#include "render/CSkinGeometry.h"
#include "sample/levels/Workshop.h"
#include "sample/levels/trials/Bursts.h"

namespace
{
using Rope = CKHkVarnithGameRope;

constexpr u8 k_ui8Bones = 5; // the ends belong to the first one; the others are spread between them
constexpr CKColour k_Hemp = {246, 226, 176, 255}, k_DarkHemp = {96, 58, 34, 255}; // seen before sand
constexpr f32 k_fThickness = 0.042f;

f32 GetPlace(u32 a_ui32Bone)
{
    return f32(a_ui32Bone) / f32(k_ui8Bones);
}

gfx::Skin::Vertex GetBones(const CKVector3& v)
{
    const f32 along = std::clamp(v.z, 0.0f, 1.0f) * f32(k_ui8Bones);
    const u32 before = u32(along);
    return Share(Share({}, u8(before % k_ui8Bones), 1.0f), u8((before + 1) % k_ui8Bones), along - f32(before));
}

// A metre along z, twisted of two strands.
gfx::Ref<gfx::Mesh> MakeStrand(f32 a_fFrom, f32 a_fTo, bool a_bBends)
{
    constexpr f32 k_fTwist = 0.05f;
    Sculptor strand;
    if (a_bBends)
        strand.MoveWith(GetBones);
    const u32 count = u32(std::ceil((a_fTo - a_fFrom) / k_fTwist));
    for (u32 i = 0; i < count; ++i)
    {
        const f32 from = std::lerp(a_fFrom, a_fTo, f32(i) / f32(count));
        const f32 to = std::lerp(a_fFrom, a_fTo, f32(i + 1) / f32(count));
        strand.AddShape(
            i % 3 ? k_DarkHemp : k_Hemp,
            {{to, k_fThickness * 0.82f}, {std::lerp(from, to, 0.5f), k_fThickness}, {from, k_fThickness * 0.82f}},
            [](const CKVector3& v) {
                return CKVector3{v.x, -v.z, v.y};
            },
            6);
    }
    return strand.GetMesh();
}

// It trembles, or hangs through, but not away from its ribbon.
gfx::Clip MakeSag(f32 a_fSeconds, f32 (*a_pGetHeight)(f32 a_fPhase, f32 a_fAlong))
{
    constexpr u32 k_ui32Steps = 24;
    gfx::Clip clip;
    clip.m_fDuration = a_fSeconds;
    clip.m_fRadius = 4.0f;
    clip.m_aTracks.resize(k_ui8Bones);
    for (u32 step = 0; step <= k_ui32Steps; ++step)
        for (u8 bone = 0; bone < k_ui8Bones; ++bone)
        {
            const f32 phase = f32(step) / f32(k_ui32Steps), along = GetPlace(bone);
            const f32 height = bone == 0 ? 0.0f : a_pGetHeight(phase, along);
            clip.m_aTracks[bone].push_back({phase * a_fSeconds, {{}, {0, height, along}}});
        }
    return clip;
}

CNode* AddBendingRope(Workshop& a_rShop, CLightSet* a_pLights, Rope& a_rContest)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    auto& rNode = *rLevel.m_Scenery.New<CAnimatedNode>();
    rLevel.m_pSceneRoot->AddChild(rNode);
    const gfx::Ref<gfx::Mesh> pMesh = MakeStrand(0.0f, 1.0f, true);
    std::vector<gfx::Hierarchy::Node> aBones(k_ui8Bones);
    for (u8 bone = 0; bone < k_ui8Bones; ++bone)
    {
        SetMatrixPosition(pMesh->m_pSkin->m_aInverseBind.emplace_back(), {0, 0, -GetPlace(bone)});
        aBones[bone] = {bone, bone > 0, bone > 0 && bone + 1 < k_ui8Bones};
    }
    rLevel.m_Scenery.AddGeometry<CSkinGeometry>(rNode, pMesh);
    rNode.CreateSkeleton(aBones);
    rNode.m_FullNodeMask = CNodeMask::Range(0, k_ui8Bones);
    ConnectBlender(rNode, *rLevel.New<CKBlenderController>(), *NewClipPlayer(rLevel, k_ui8Bones),
                   *NewClipPlayer(rLevel, k_ui8Bones));
    LightWith(rNode, a_pLights);

    gfx::Clip aClips[] = {MakeSag(0.5f,
                                  [](f32 a_fPhase, f32 a_fAlong)
                                  {
                                      const f32 belly = std::sin(k_fPi * a_fAlong);
                                      return belly *
                                             (-0.03f + 0.012f * std::sin(k_fTwoPi * (2.0f * a_fPhase + a_fAlong)));
                                  }),
                          MakeSag(0.7f,
                                  [](f32 a_fPhase, f32 a_fAlong)
                                  {
                                      const f32 fallen = std::min(1.0f, 1.6f * a_fPhase);
                                      return -0.1f * fallen * fallen * std::sin(k_fPi * a_fAlong);
                                  })};
    a_rContest.m_pRopeClips = rLevel.New<CAnimationDictionary>();
    a_rContest.m_pRopeClips->m_ui32Rows = u32(std::size(aClips));
    a_rContest.m_pRopeClips->m_aui32References = AddClips(rLevel, aClips);
    return &rNode;
}
} // namespace

void AddTugRope(Workshop& a_rShop, Rope& a_rContest)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    constexpr CKBox k_Around = {{6, 2, 2}, {-6, -1, -2}};
    CNode& rAnchor = *rLevel.m_Scenery.AddNode(*rLevel.m_pSceneRoot, a_rContest.m_vCentre);
    CLightSet* pLights = AddLightSet(rLevel, &k_Around, &rAnchor);
    a_rContest.m_apPieces[Rope::k_Middle] = AddBendingRope(a_rShop, pLights, a_rContest);
    for (const u32 end : {Rope::k_FirstEnd, Rope::k_SecondEnd}) // and a little beyond the last hand
    {
        CNode* pEnd = a_rContest.m_apPieces[end] = rLevel.m_Scenery.AddNode(*rLevel.m_pSceneRoot, {});
        rLevel.m_Scenery.AddGeometry(*pEnd, MakeStrand(0.0f, 2.4f, false));
        LightWith(*pEnd, pLights);
    }
    Sculptor ribbon;
    constexpr CKColour k_Red = {220, 58, 46, 255};
    ribbon.AddEgg(k_Red, {}, {0.09f, 0.08f, 0.08f});
    for (const f32 side : {-1.0f, 1.0f})
        ribbon.AddEgg(k_Red, {side * 0.1f, 0.27f, 0}, {0.07f, 0.24f, 0.02f}); // it hangs upside down
    CNode* pRibbon = a_rContest.m_apPieces[Rope::k_Ribbon] =
        rLevel.m_Scenery.AddNode(*rLevel.m_pSceneRoot, a_rContest.m_vRibbon);
    rLevel.m_Scenery.AddGeometry(*pRibbon, ribbon.GetMesh());
    LightWith(*pRibbon, pLights);
}

void AddTugEffects(SampleLevel& a_rLevel, Rope& a_rContest)
{
    constexpr CKColourF k_Sand = {0.93f, 0.84f, 0.66f, 0.6f}, k_Water = {0.78f, 0.92f, 0.98f, 0.9f};
    constexpr CKColourF k_Red = {0.9f, 0.28f, 0.2f, 1.0f}, k_Gold = {1.0f, 0.8f, 0.3f, 1.0f};
    const auto add = [&](u32 a_ui32Effect, const Burst& a_rBurst)
    { a_rContest.m_apEffects[a_ui32Effect] = AddBurst(a_rLevel, a_rBurst); };
    add(Rope::k_SlipDust, {k_Sand, 10, 1.0f, 0.14f, 0.6f, 1.0f, 0.8f});
    for (const u32 first : {0u, 2u})
    {
        add(Rope::k_LittleAheadMark + first, {k_Gold, 8, 4.5f, 0.06f, 1.2f, 5.0f, 0.3f});
        add(Rope::k_LittleAheadMark + first + 1, {k_Red, 20, 5.5f, 0.08f, 1.4f, 5.0f, 0.4f});
    }
    add(Rope::k_HandSplash, {k_Water, 24, 3.0f, 0.07f, 0.8f, 9.0f, 0.8f});
    add(Rope::k_BodySplash, {k_Water, 50, 5.0f, 0.11f, 1.1f, 9.0f, 0.45f});
}
