// What flies by itself: water, petals and stars.

#include "authoring/Effects.h"
#include "authoring/Scripts.h"
#include "authoring/Sprites.h"
#include "fx/effects/CKParticlesEffectFx.h"
#include "fx/effects/CKTimeScalingFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "levelobjects/CKHkParticlesSequencer.h"
#include "render/CSGRootNode.h"
#include "sample/levels/grounds/EffectsGarden.h"
#include "sample/props/StarRockets.h"

namespace
{
constexpr f32 k_fGravity = 9.8f;

Model MakeNozzle()
{
    Model nozzle;
    nozzle.AddTurned({Stuff::Stone, Rgb(0xC8C0B4)}, {},
                     {{0.75f, 0.0f}, {0.7f, 0.14f}, {0.45f, 0.2f}, {0.24f, 0.42f}, {0.2f, 0.5f}, {0.0f, 0.5f}}, 14);
    nozzle.AddSolidPost({}, 0.7f, 0.5f);
    return nozzle;
}

Model MakePot(const Tint& a_rTint, f32 a_fHeight)
{
    Model pot;
    const f32 r = 0.3f;
    pot.AddTurned({Stuff::Plaster, a_rTint}, {},
                  {{0.6f * r, 0.0f},
                   {r, 0.35f * a_fHeight},
                   {0.9f * r, 0.7f * a_fHeight},
                   {0.6f * r, 0.88f * a_fHeight},
                   {0.75f * r, a_fHeight},
                   {0.5f * r, a_fHeight},
                   {0.0f, 0.9f * a_fHeight}},
                  12);
    pot.AddSolidPost({}, r, a_fHeight);
    return pot;
}

// Water shoots up for a while.
void AddFountain(const Exhibit& a_rExhibit)
{
    constexpr f32 k_fRise = 3.2f;
    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    a_rExhibit.m_rShop.m_Stage.Put(MakeNozzle(), a_rExhibit.m_Place);

    const f32 riseTime = std::sqrt(2.0f * k_fRise / k_fGravity);
    gfx::Emitter water(900);
    water.m_i32PerEmission = 4;
    water.m_fEmissionGap = 0.01f;
    water.m_fLife = 1.95f * riseTime;
    water.m_fSpeed = k_fGravity * riseTime;
    water.m_fSpeedVariation = 1.1f;
    water.m_vDirectionVariation = {0.11f, 0.0f, 0.11f};
    water.m_vForce = {0.0f, -k_fGravity, 0.0f};
    water.m_StartColour = {0.82f, 0.93f, 1.0f, 0.85f};
    water.m_EndColour = {0.95f, 0.98f, 1.0f, 0.35f};
    water.m_Sizes = {{0.07f, 0.15f}, {0.02f, 0.03f}, {0.12f, 0.16f}, {0.04f, 0.05f}};

    auto* pGeyser = rLevel.New<CKParticlesEffectFxData>();
    pGeyser->m_ui8Variant = 1;
    pGeyser->m_ui8ParticleFlags = CKParticlesEffectFxData::k_Timed;
    pGeyser->m_fDuration = 2.0f;
    AddParticlesEffects(rLevel, *pGeyser, 2, water, rLevel.AddTexture("drop", PaintDrop()));
    a_rExhibit.AddEffect(*pGeyser, {0, 0.5f, 0}, 3.2f);
}

} // namespace

void ShowGeyser(const Exhibit& a_rExhibit)
{
    AddFountain(a_rExhibit);
}

// Drops hang in the air.
void ShowSlowFountain(const Exhibit& a_rExhibit)
{
    AddFountain(a_rExhibit);
    ScreenEffects& rEffects = a_rExhibit.m_rShop.m_Effects;
    CKFxDataBase& rSlowMotion = *rEffects.AddSlowMotion(6.0f, 0.15f);
    rEffects.SendOnEntering(a_rExhibit.m_Plate, rSlowMotion, CKFxDataBase::k_MsgPlay);
    rEffects.SendOnLeaving(a_rExhibit.m_Plate, rSlowMotion, CKFxDataBase::k_MsgStopOnScreen);
}

// A pot that throws petals into the air, which then sail down.
void ShowPetalPopper(const Exhibit& a_rExhibit)
{
    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    a_rExhibit.m_rShop.m_Stage.Put(MakePot(Rgb(0xD87850), 0.7f), a_rExhibit.m_Place);
    const gfx::Ref<gfx::Texture> pPetal = rLevel.AddTexture("drop", PaintDrop());
    const CKColourF aColours[] = {{1.0f, 0.55f, 0.68f, 1.0f}, {1.0f, 0.86f, 0.4f, 1.0f}, {0.95f, 0.95f, 1.0f, 1.0f}};
    for (u8 i = 0; i < std::size(aColours); ++i)
    {
        gfx::Emitter petals(60);
        petals.m_i32PerEmission = 45;
        petals.m_fLife = 2.6f;
        petals.m_fLifeVariation = 0.4f;
        petals.m_fSpeed = 3.4f;
        petals.m_fSpeedVariation = 1.2f;
        petals.m_vDirectionVariation = {0.42f, 0.0f, 0.42f};
        petals.m_vForce = {0.0f, -2.6f, 0.0f};
        petals.m_StartColour = petals.m_EndColour = aColours[i];
        petals.m_Sizes = {{0.14f, 0.07f}, {0.04f, 0.02f}, {0.05f, 0.13f}, {}};
        petals.m_aSizeKeys = {{0.3f, {0.08f, 0.18f}, {0.02f, 0.02f}}, {0.6f, {0.18f, 0.1f}, {0.02f, 0.02f}}};

        auto* pPop = rLevel.New<CKParticlesEffectFxData>();
        pPop->m_ui8Variant = u8(2 + i);
        pPop->m_ui8ParticleFlags = CKParticlesEffectFxData::k_Burst;
        AddParticlesEffects(rLevel, *pPop, 2, petals, pPetal);
        a_rExhibit.AddEffect(*pPop, {0, 0.7f, 0}, 3.5f);
    }
}

// Pots that shoot stars into the sky, one after the other.
void ShowFireworks(const Exhibit& a_rExhibit)
{
    constexpr CKColourF k_aColours[] = {
        {1.0f, 0.45f, 0.3f, 1.0f}, {1.0f, 0.8f, 0.3f, 1.0f}, {0.5f, 0.9f, 0.45f, 1.0f}, {0.55f, 0.7f, 1.0f, 1.0f}};
    constexpr f32 k_fRise = 3.4f;
    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    std::vector<StarRocket> aRockets;
    for (u32 i = 0; i < std::size(k_aColours); ++i)
    {
        const f32 height = 0.55f + 0.14f * f32(i);
        const Place pot = a_rExhibit.m_rShop.m_Stage.Put(
            MakePot(Rgb(0x6890B8), height),
            a_rExhibit.m_Place.At(0.85f * (f32(i) - 0.5f * (std::size(k_aColours) - 1)), 0));
        aRockets.push_back({pot.ToWorld({0, height, 0}), k_fRise, k_aColours[i]});
    }
    CKHkParticlesSequencer& rFireworks = AddStarRockets(rLevel, aRockets);
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKDetectorEvent& rPlate = scripts.AddZone(a_rExhibit.m_Plate);
    scripts.AddTrigger(rDomain).When(rPlate.m_EnteredEvents).Send(rFireworks, CKHkParticlesSequencer::k_MsgPlay, 1);
    scripts.AddTrigger(rDomain).When(rPlate.m_ExitedEvents).Send(rFireworks, CKHkParticlesSequencer::k_MsgStopAll);
}
