#include "sample/props/BarrelOrgan.h"

#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "render/CSGRootNode.h"
#include "sample/props/Furniture.h"
#include "sample/props/Wheel.h"
#include "sample/sound/OrganSounds.h"
#include "sample/ui/FairIcons.h"
#include "showcase/CKHkShowOrgan.h"

namespace
{
constexpr u32 k_ui32Keys = 4;
constexpr f32 k_afPitches[k_ui32Keys] = {392.0f, 494.0f, 587.0f, 659.0f}; // they go with each other in any order
constexpr f32 k_fChest = 1.25f;                                           // its top, on which the pipes stand
constexpr f32 k_fPipeSpacing = 0.5f;
constexpr CKVector3 k_avLamps[] = {{-0.66f, 0.78f, 0.48f}, {0.0f, 0.78f, 0.48f}, {0.66f, 0.78f, 0.48f}};

Tint GetTint(u32 a_ui32Key)
{
    const CKColour colour = k_aNoteColours[a_ui32Key];
    return CKVector3{f32(colour.r), f32(colour.g), f32(colour.b)} * (1.0f / 255.0f);
}

// From the left, as somebody sees it who plays.
f32 GetSide(u32 a_ui32Key)
{
    return f32(a_ui32Key) - 0.5f * (k_ui32Keys - 1);
}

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

Model MakePipe(u32 a_ui32Key)
{
    const f32 height = 1.45f - 0.24f * f32(a_ui32Key), r = 0.19f - 0.015f * f32(a_ui32Key);
    const Finish colour = {Stuff::Plain, GetTint(a_ui32Key)};
    Model pipe;
    pipe.AddTurned(colour, {}, {{0.4f * r, 0}, {r, 0.26f}, {r, height}, {0.8f * r, height}, {0.8f * r, height - 0.1f}},
                   10);
    pipe.AddTurned(k_Gold, {0, height - 0.14f, 0}, {{r, 0}, {1.2f * r, 0.03f}, {1.2f * r, 0.1f}, {r, 0.13f}}, 10);
    pipe.AddBox(k_Iron, {0, 0.32f, r - 0.03f}, {r, 0.1f, 0.06f}); // its mouth
    return pipe;
}

// As wide as a hero's stride, with dark glass in the middle.
Model MakeKey(u32 a_ui32Key)
{
    Model key = MakePlate(GetTint(a_ui32Key));
    key.AddTurned({Stuff::Plain, GetTint(a_ui32Key) * 0.3f}, {}, {{0.54f, 0.058f}, {0.5f, 0.07f}, {0.0f, 0.075f}}, 16);
    return key;
}

// Lies on the glass.
Model MakeKeyLight(u32 a_ui32Key)
{
    const Tint bright = MixVector3(GetTint(a_ui32Key), {1, 1, 1}, 0.2f);
    Model light;
    light.AddTurned({Stuff::Glow, bright}, {}, {{0.52f, 0.07f}, {0.48f, 0.085f}, {0.0f, 0.09f}}, 16);
    return light;
}

// Light that rises from a plate.
std::unique_ptr<gfx::Emitter> MakeBeam(const Tint& a_rTint)
{
    auto pBeam = std::make_unique<gfx::Emitter>(12);
    pBeam->m_i32PerEmission = 3;
    pBeam->m_fLife = 0.55f;
    pBeam->m_fSpeed = 0.8f;
    pBeam->m_StartColour = {a_rTint.x, a_rTint.y, a_rTint.z, 0.4f};
    pBeam->m_EndColour = {a_rTint.x, a_rTint.y, a_rTint.z, 0.0f};
    pBeam->m_Sizes = {{1.5f, 1.1f}, {0.2f, 0.2f}, {1.1f, 2.8f}, {0.2f, 0.2f}};
    return pBeam;
}

// What a pipe blows out.
std::unique_ptr<gfx::Emitter> MakePuff(const Tint& a_rTint)
{
    auto pPuff = std::make_unique<gfx::Emitter>(36);
    pPuff->m_i32PerEmission = 9;
    pPuff->m_fLife = 1.1f;
    pPuff->m_fLifeVariation = 0.2f;
    pPuff->m_fSpeed = 1.7f;
    pPuff->m_fSpeedVariation = 0.6f;
    pPuff->m_vDirectionVariation = {0.2f, 0.0f, 0.2f};
    pPuff->m_vForce = {0.0f, -0.9f, 0.0f};
    const Tint pale = MixVector3(a_rTint, {1, 1, 1}, 0.45f);
    pPuff->m_StartColour = {pale.x, pale.y, pale.z, 0.85f};
    pPuff->m_EndColour = {pale.x, pale.y, pale.z, 0.0f};
    pPuff->m_Sizes = {{0.2f, 0.2f}, {0.05f, 0.05f}, {0.75f, 0.75f}, {0.15f, 0.15f}};
    return pPuff;
}

// Stands over a plate for a moment.
std::unique_ptr<gfx::Emitter> MakeVerdict(f32 a_fSeconds)
{
    auto pSign = std::make_unique<gfx::Emitter>(4);
    pSign->m_i32PerEmission = 1;
    pSign->m_fLife = a_fSeconds;
    pSign->m_fSpeed = 0.05f;
    pSign->m_StartColour = {1, 1, 1, 1};
    pSign->m_EndColour = {1, 1, 1, 0.7f};
    pSign->m_Sizes = {{0.2f, 0.2f}, {}, {0.1f, 0.1f}, {}};
    pSign->m_aSizeKeys = {{0.12f, {1.0f, 1.0f}, {}}, {0.2f, {0.8f, 0.8f}, {}}, {0.85f, {0.8f, 0.8f}, {}}};
    return pSign;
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
    return AddParticlesNode(a_rLevel, a_rParent, a_vPlace, std::move(pGlow), a_rLevel.AddTexture("blob", PaintBlob()),
                            CDrawMode::Additive);
}

CKHkShowOrgan& AddBarrelOrgan(Workshop& a_rShop, const Place& a_rPlace)
{
    // Around a spot from which every plate can be reached without treading on another one.
    constexpr f32 k_fSpot = 4.55f, k_fReach = 2.75f, k_fBetween = 54.0f;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Stage& rStage = a_rShop.m_Stage;
    const Place organ = rStage.Put(MakeChest(), a_rPlace);
    CSGBranch& rRoot = rStage.GetRoot(organ.ToWorld({0, k_fChest + 2.0f, 0}));
    const Place spot = organ.At(0, k_fSpot, 180);

    auto& rOrgan = *rLevel.AddActor<CKHkShowOrgan>();
    for (u32 i = 0; i < k_ui32Keys; ++i)
    {
        const Place plate = rStage.Put(MakeKey(i), spot.At(0, 0, -k_fBetween * GetSide(i)).At(0, k_fReach));
        const CKVector3 vPipe = organ.ToWorld({k_fPipeSpacing * GetSide(i), k_fChest, 0.12f});
        const Place pipe = {vPipe, organ.m_fHeading};
        CKHkShowOrgan::Key& rKey = rOrgan.m_aKeys.emplace_back();
        rKey.m_vPlate = plate.m_vPoint;
        rKey.m_pLight = rStage.AddMovable(MakeKeyLight(i), rRoot, plate);
        rKey.m_pPipe = rStage.AddMovable(MakePipe(i), rRoot, pipe);
        rKey.m_apSigns = {AddParticlesNode(rLevel, rRoot, plate.ToWorld({0, 0.5f, 0}), MakeBeam(GetTint(i)),
                                           rLevel.AddTexture("blob", PaintBlob()), CDrawMode::Additive),
                          AddParticlesNode(rLevel, rRoot, pipe.ToWorld({0, 1.5f - 0.24f * f32(i), 0}),
                                           MakePuff(GetTint(i)), rLevel.AddTexture("puff", PaintPuff()))};
    }
    for (const CKVector3& vLamp : k_avLamps)
        rOrgan.m_apLamps.push_back(AddLampGlow(rLevel, rRoot, organ.ToWorld(vLamp + CKVector3{0, 0, 0.3f})));
    const auto addVerdict = [&](bool a_bRight, f32 a_fSeconds)
    {
        return AddParticlesNode(rLevel, rRoot, spot.m_vPoint, MakeVerdict(a_fSeconds),
                                rLevel.AddTexture(a_bRight ? "right" : "wrong", PaintVerdict(a_bRight)));
    };
    rOrgan.m_pRightSign = addVerdict(true, 0.7f);
    rOrgan.m_pWrongSign = addVerdict(false, 1.8f);
    rOrgan.m_pTuneNotice = a_rShop.m_rWorld.AddText({u"The organ's tune", u"L'air de l'orgue"});
    rOrgan.m_pWrongNotice = a_rShop.m_rWorld.AddText({u"Wrong note! Again!", u"Fausse note ! Encore !"});
    rOrgan.m_pVerseWord = a_rShop.m_rWorld.AddText({u"Verse", u"Couplet"});
    rOrgan.m_pNode = rOrgan.m_aKeys.front().m_pPipe;
    rOrgan.m_pSounds = AddOrganSounds(a_rShop.m_Sounds, k_afPitches);
    rOrgan.m_pHush = AddHush(rLevel);
    rOrgan.m_Room = {spot.m_vPoint, 6.5f};
    return rOrgan;
}

Place GetGrindersPlace(const Place& a_rOrgan)
{
    return a_rOrgan.At(-1.95f, 0.15f, 12);
}
