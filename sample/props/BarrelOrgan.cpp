#include "sample/props/BarrelOrgan.h"

#include "authoring/Copies.h"
#include "authoring/Effects.h"
#include "authoring/Lights.h"
#include "authoring/Sculptor.h"
#include "authoring/Sprites.h"
#include "core/CKQuaternion.h"
#include "engine/CKLocTextAccessor.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "levelobjects/CKHkQ4SoundActivator.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"
#include "render/CSkinGeometry.h"
#include "sample/figures/FigurePaint.h"
#include "sample/figures/HeroEffects.h"
#include "sample/props/Furniture.h"
#include "sample/props/Signs.h"
#include "sample/props/Wheel.h"
#include "sample/sound/OrganSounds.h"
#include "sample/ui/FairIcons.h"

#include <utility>

namespace
{
using Organ = CKHkQ4SoundActivator;

constexpr u32 k_ui32Pipes = Organ::k_ui32Groups;
constexpr f32 k_afPitches[k_ui32Pipes] = {392.0f, 494.0f, 587.0f, 659.0f}; // they go with each other in any order
constexpr f32 k_fChest = 1.25f;                                            // its top, on which the pipes stand
constexpr f32 k_fPipeSpacing = 0.5f;
constexpr CKVector3 k_avLamps[] = {{-0.66f, 0.78f, 0.48f}, {0.0f, 0.78f, 0.48f}, {0.66f, 0.78f, 0.48f}};

Model MakeChest()
{
    constexpr Finish k_Body = {Stuff::Wood, Rgb(0x2C8C88)}, k_Front = {Stuff::Plain, Rgb(0xF4E4BC)};
    Model chest;
    chest.AddBox(k_Body, {0, 0.35f, 0}, {2.3f, k_fChest - 0.4f, 0.9f});
    chest.AddBox(k_Gold, {0, k_fChest - 0.07f, 0}, {2.44f, 0.08f, 1.02f});
    chest.AddBox(k_Gold, {0, 0.3f, 0}, {2.4f, 0.08f, 0.98f});
    chest.AddBox(k_Front, {0, 0.5f, 0.45f}, {1.9f, 0.56f, 0.05f});
    for (const CKVector3& vLamp : k_avLamps)
    {
        chest.AddEgg(k_Gold, vLamp - CKVector3{0, 0, 0.02f}, {0.24f, 0.24f, 0.05f}, 10);
        chest.AddEgg({Stuff::Plain, Rgb(0x6C2438)}, vLamp, {0.18f, 0.18f, 0.06f}, 8);
    }
    for (const f32 x : {-1.0f, 1.0f}) // small pipes that only look so
        for (u32 i = 0; i < 2; ++i)
            chest.AddTurned(k_Gold, {x * (1.04f - 0.16f * f32(i)), k_fChest, -0.3f},
                            {{0.07f, 0}, {0.07f, 0.5f + 0.2f * f32(i)}, {0, 0.5f + 0.2f * f32(i)}}, 7);
    for (const f32 x : {-0.95f, 0.95f})
        AddWheel(chest, {x, 0.34f, 0.0f}, 0.34f);
    // The crank.
    chest.AddBeam(k_Iron, {-1.15f, 0.8f, 0}, {-1.42f, 0.8f, 0}, 0.06f);
    chest.AddBeam({Stuff::Wood, k_Red}, {-1.42f, 0.78f, 0}, {-1.42f, 1.1f, 0.1f}, 0.07f);
    chest.AddBeam(k_Linen, {-1.42f, 1.08f, 0.1f}, {-1.66f, 1.08f, 0.1f}, 0.08f);
    chest.AddSolidBox({}, {2.6f, 2.6f, 1.1f});
    return chest;
}

// From the left, as somebody sees it who plays.
CKVector3 GetPipePlace(u32 a_ui32Pipe)
{
    return {k_fPipeSpacing * (f32(a_ui32Pipe) - 0.5f * (k_ui32Pipes - 1)), k_fChest, 0.12f};
}

// Each moves with a bone of its own.
gfx::Ref<gfx::Mesh> MakePipes()
{
    constexpr CKColour k_Brass = {240, 192, 72, 255}, k_Mouth = {60, 60, 72, 255};
    Sculptor pipes;
    for (u32 i = 0; i < k_ui32Pipes; ++i)
    {
        const f32 height = 1.45f - 0.24f * f32(i), r = 0.19f - 0.015f * f32(i);
        const CKVector3 vFoot = GetPipePlace(i);
        pipes.MoveWith(u8(i));
        pipes.AddColumn(k_aNoteColours[i],
                        {{height - 0.1f, 0.8f * r}, {height, 0.8f * r}, {height, r}, {0.26f, r}, {0, 0.4f * r}}, vFoot);
        pipes.AddColumn(
            k_Brass, {{height - 0.01f, r}, {height - 0.04f, 1.2f * r}, {height - 0.11f, 1.2f * r}, {height - 0.14f, r}},
            vFoot);
        pipes.AddEgg(k_Mouth, vFoot + CKVector3{0, 0.37f, r - 0.02f}, {0.55f * r, 0.05f, 0.05f}, 8);
    }
    for (u32 i = 0; i < k_ui32Pipes; ++i)
        SetMatrixPosition(pipes.GetMesh()->m_pSkin->m_aInverseBind.emplace_back(), -GetPipePlace(i));
    return pipes.GetMesh();
}

// One pipe after the other hops or leans, so many times.
gfx::Clip MakeHops(f32 a_fSeconds, f32 a_fHeight, f32 a_fLean, u32 a_ui32Times)
{
    constexpr u32 k_ui32KeysInHop = 6;
    gfx::Clip clip;
    clip.m_fDuration = a_fSeconds;
    clip.m_fRadius = 2.5f;
    clip.m_vCentre = {0, 1.8f, 0};
    for (u32 pipe = 0; pipe < k_ui32Pipes; ++pipe)
    {
        auto& raKeys = clip.m_aTracks.emplace_back();
        const u32 keys = k_ui32KeysInHop * a_ui32Times;
        for (u32 i = 0; i <= keys; ++i)
        {
            const f32 share = f32(i) / f32(keys);
            const f32 phase = k_fPi * (f32(a_ui32Times) * share - 0.12f * f32(pipe));
            const f32 fades = Ease(1.0f, 0.8f, share) * Ease(0.0f, 0.1f, share);
            gfx::KeyFrame pose;
            pose.translation = GetPipePlace(pipe) + k_vUpwards * (a_fHeight * fades * std::abs(std::sin(phase)));
            QuatFromEulerDegrees(pose.rotation, {0, 0, a_fLean * fades * std::sin(2.0f * phase)});
            raKeys.push_back({a_fSeconds * share, pose});
        }
    }
    return clip;
}

// An arch of flowers over the pipes, for whoever has played all of it.
Model MakeGarland()
{
    constexpr f32 k_fHalf = 1.0f, k_fHigh = 1.8f, k_fBehind = -0.16f;
    constexpr u32 k_ui32Blossoms = 22;
    Model garland;
    for (u32 i = 0; i <= k_ui32Blossoms; ++i)
    {
        const f32 angle = k_fPi * f32(i) / f32(k_ui32Blossoms);
        const CKVector3 vAt = {k_fHalf * std::cos(angle), k_fChest + k_fHigh * std::sin(angle), k_fBehind};
        garland.AddEgg({Stuff::Plain, k_Green}, vAt, {0.15f, 0.15f, 0.06f}, 6);
        garland.AddEgg({Stuff::Plain, i % 2 == 0 ? k_Red : k_Yellow}, vAt + CKVector3{0, 0, 0.05f}, {0.1f, 0.1f, 0.05f},
                       6);
    }
    return garland;
}

CAnimatedNode& AddPipes(Workshop& a_rShop, const Place& a_rOrgan, CSGBranch& a_rRoot)
{
    constexpr CKBox k_Around = {{1.2f, 3.0f, 0.6f}, {-1.2f, 1.0f, -0.6f}};
    SampleLevel& rLevel = a_rShop.m_rLevel;
    auto& rPipes = *rLevel.m_Scenery.New<CAnimatedNode>();
    rPipes.SetModellingMatrix(a_rOrgan.GetMatrix());
    a_rRoot.AddChild(rPipes);
    rLevel.m_Scenery.AddGeometry<CSkinGeometry>(rPipes, MakePipes());
    std::vector<gfx::Hierarchy::Node> aBones; // side by side
    for (u32 i = 0; i < k_ui32Pipes; ++i)
        aBones.push_back({.m_i32Id = i32(i), .m_bPop = true, .m_bPush = i + 1 < k_ui32Pipes});
    rPipes.CreateSkeleton(aBones);
    ConnectBlender(rPipes, *rLevel.New<CKBlenderController>(), *rLevel.New<CKAnmKeyFrameController>(),
                   *rLevel.New<CKAnmKeyFrameController>());
    LightWith(rPipes, AddLightSet(rLevel, &k_Around, &rPipes));
    return rPipes;
}

CAnimationDictionary& AddPipeClips(SampleLevel& a_rLevel)
{
    gfx::Clip aClips[] = {MakeHops(1.0f, 0.0f, 0.0f, 1),   // by Organ::Clip: stands still
                          MakeHops(1.2f, 0.3f, 6.0f, 3),   // begins
                          MakeHops(1.0f, 0.05f, 2.0f, 1),  // waits
                          MakeHops(0.35f, 0.22f, 0.0f, 1), // a note
                          MakeHops(1.6f, 0.45f, 12.0f, 5), // solved
                          MakeHops(0.6f, 0.3f, 8.0f, 2),   // a melody
                          MakeHops(1.2f, 0.04f, 16.0f, 4), // failed
                          MakeHops(0.3f, 0.1f, 8.0f, 1)};
    auto& rClips = *a_rLevel.New<CAnimationDictionary>();
    rClips.m_aui32References = AddClips(a_rLevel, aClips);
    rClips.m_ui32Rows = u32(rClips.m_aui32References.size());
    return rClips;
}
} // namespace

CParticlesNodeFx* AddLampGlow(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace)
{
    auto pGlow = std::make_unique<gfx::Emitter>(8);
    pGlow->m_i32PerEmission = 1;
    pGlow->m_fEmissionGap = 0.2f;
    pGlow->m_fLife = 0.8f;
    pGlow->m_StartColour = {1.0f, 0.8f, 0.35f, 0.3f};
    pGlow->m_EndColour = {1.0f, 0.7f, 0.25f, 0.1f};
    pGlow->m_Sizes = {{0.9f, 0.9f}, {0.1f, 0.1f}, {1.1f, 1.1f}, {0.1f, 0.1f}};
    CParticlesNodeFx* pNode = AddParticlesNode(a_rLevel, a_rParent, a_vPlace, std::move(pGlow),
                                               a_rLevel.AddTexture("blob", PaintBlob()), CDrawMode::Additive);
    a_rLevel.m_Scenery.AddMaterial(*pNode->m_pFirstGeometry)->m_ui32Flags |= CMaterial::k_GivesWay; // with its lamp
    return pNode;
}

std::vector<CParticlesNodeFx*> AddOrganLamps(Workshop& a_rShop, const Place& a_rPlace)
{
    const Place organ = a_rShop.m_Stage.m_Land.Drop(a_rPlace);
    std::vector<CParticlesNodeFx*> apLamps;
    for (const CKVector3& vLamp : k_avLamps)
        apLamps.push_back(AddLampGlow(a_rShop.m_rLevel, a_rShop.m_Stage.GetRoot(organ.ToWorld({0, k_fChest + 2.0f, 0})),
                                      organ.ToWorld(vLamp + CKVector3{0, 0, 0.3f})));
    return apLamps;
}

CKHkQ4SoundActivator& AddBarrelOrgan(Workshop& a_rShop, const Place& a_rPlace)
{
    return AddBarrelOrganAt(a_rShop, a_rShop.m_Stage.m_Land.Drop(a_rPlace));
}

CKHkQ4SoundActivator& AddBarrelOrganAt(Workshop& a_rShop, const Place& a_rOrgan)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Stage& rStage = a_rShop.m_Stage;
    const Place& organ = a_rOrgan;
    Model chest;
    chest.Add(MakeChest(), organ);
    rStage.Put(std::move(chest));
    auto& rOrgan = *rLevel.AddMeca<Organ>();
    CSGBranch& rRoot = rStage.GetRoot(organ.ToWorld({0, k_fChest + 2.0f, 0}));
    rOrgan.m_pNode = &AddPipes(a_rShop, organ, rRoot);
    figure::LetGiveWay(rLevel.m_Scenery, *rOrgan.m_pNode); // with the chest below them
    rOrgan.m_pMarker = rStage.AddMovable(MakeGarland(), rRoot, organ);
    rOrgan.m_pMarker->SetHidden(true);
    rOrgan.m_pClips = &AddPipeClips(rLevel);
    rOrgan.m_pSounds = AddOrganSounds(a_rShop.m_Sounds, k_afPitches);
    rOrgan.m_pSuccessFx = AddPress(rLevel, a_rShop.m_Sounds);
    rOrgan.m_fRadius = 2.2f; // its band stands farther off: whoever strikes there doesn't begin anew
    rOrgan.m_pInputIcon = AddInputIcon(rLevel, GameAction::k_Hit);
    rOrgan.m_pInputIcon->m_vOffset = {0, 3.1f, 0.2f};
    rOrgan.m_pPrompts = rLevel.New<CKLocTextAccessor>();
    rOrgan.m_pPrompts->m_apTexts = {a_rShop.m_rWorld.AddText({u"#$3# Play the tune", u"#$3# Jouer l'air"}),
                                    a_rShop.m_rWorld.AddText({u"#$3# From the start", u"#$3# Depuis le début"})};
    return rOrgan;
}

void AddMelody(CKHkQ4SoundActivator& a_rOrgan, std::initializer_list<u8> a_aui8Groups)
{
    constexpr f32 k_fBeat = 0.42f, k_fLast = 0.6f;
    Organ::Melody& rMelody = a_rOrgan.m_aMelodies.emplace_back();
    for (const u8 ui8Group : a_aui8Groups)
        rMelody.m_aui8Notes.push_back(u8(1 + Organ::k_ui32Groups * ui8Group));
    rMelody.m_afDelays.assign(a_aui8Groups.size(), k_fBeat);
    rMelody.m_afDelays.back() = k_fLast;
}

Place GetGrindersPlace(const Place& a_rOrgan)
{
    return a_rOrgan.At(-1.95f, 0.15f, 12);
}
