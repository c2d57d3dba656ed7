#include "sample/props/RollingBarrels.h"

#include "authoring/Sprites.h"
#include "levelobjects/CKRollingBarrelPool.h"
#include "sample/levels/Workshop.h"
#include "sample/props/BlastParts.h"
#include "sample/props/Ledges.h"
#include "sample/props/Specks.h"
#include "sample/sound/Noises.h"

namespace
{
constexpr f32 k_fRadius = 0.45f;
constexpr Finish k_Hoop = {Stuff::Wood, Rgb(0x504C58)},
                 k_Warning = {Stuff::Wood, k_Red}; // so that all is drawn in one go

// It lies. Red bands turn with it, which shows how fast it comes.
Model MakeLyingBarrel()
{
    constexpr f32 k_fHalf = 0.48f;
    Model barrel, lying;
    barrel.AddTurned(k_Planks, {},
                     {{0, -k_fHalf + 0.03f},
                      {0.33f, -k_fHalf},
                      {0.43f, -0.2f},
                      {k_fRadius, 0.0f},
                      {0.43f, 0.2f},
                      {0.33f, k_fHalf},
                      {0, k_fHalf - 0.03f}},
                     10);
    for (const f32 side : {-1.0f, 1.0f})
    {
        barrel.AddTurned(k_Hoop, {0, 0.3f * side, 0}, {{0.415f, -0.04f}, {0.415f, 0.04f}}, 10);
        barrel.AddBox(k_Warning, {0, side * (k_fHalf - 0.02f) - 0.015f, 0}, {0.5f, 0.03f, 0.12f});
    }
    for (const f32 side : {-1.0f, 1.0f})
        barrel.AddBox(k_Warning, {0, -0.2f, side * k_fRadius}, {0.14f, 0.4f, 0.03f});
    CKMatrix onItsSide;
    MakeAxisRotation(onItsSide, k_AxisZ, 0.5f * k_fPi);
    lying.Add(barrel, onItsSide);
    return lying;
}

CKExplosionFxData* AddStaves(Workshop& a_rShop)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    BlastMaker blast(rLevel, BlastVariant::Staves, 4);
    blast.m_rData.m_pSoundList = a_rShop.m_Sounds.AddList({MakeThud(0.5f, 120.0f, 1.0f)}, 5.0f, 35.0f);
    blast.m_rData.m_fMaxRadius = 0.0f; // the barrel hurts, its staves don't
    blast.AddCloud(AddCloudSource(rLevel, {rLevel.AddTexture("puff", PaintPuff()),
                                           CDrawMode::Blended,
                                           0.9f,
                                           0.3f,
                                           {0.82f, 0.72f, 0.56f, 0.7f},
                                           {0.88f, 0.82f, 0.7f, 0.0f}}),
                   MakeBurst(9, 1.4f, 0.4f, 1.1f, 0.4f));
    blast.AddCloud(AddCloudSource(rLevel, {rLevel.AddTexture("streak", PaintStreak()),
                                           CDrawMode::Blended,
                                           0.8f,
                                           0.2f,
                                           {0.6f, 0.42f, 0.26f, 1.0f},
                                           {0.6f, 0.42f, 0.26f, 0.8f}}),
                   MakeBurst(14, 5.0f, 0.3f, 0.3f, -13.0f));
    return &blast.m_rData;
}
} // namespace

CKRollingBarrelPool& AddRollingBarrels(Workshop& a_rShop, u32 a_ui32Count)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    const CKSoundList& rSounds = *a_rShop.m_Sounds.AddList({MakeThud(0.25f, 110.0f, 0.7f), MakeRolling()}, 4.0f, 40.0f);
    BarrelDraft draft = {.m_Barrel = MakeLyingBarrel(), .m_fRadius = k_fRadius};
    for (u32 i = 0; i < a_ui32Count; ++i)
        draft.m_apSounds.push_back(a_rShop.m_Sounds.Copy(rSounds));
    CKRollingBarrelPool& rBarrels = AddBarrels(a_rShop.m_Stage, draft);
    rBarrels.m_bExplodeOnContact = true;
    rBarrels.m_pExplosionData = AddStaves(a_rShop);
    rBarrels.m_pBounceMarks = AddSpecks(rLevel,
                                        {.m_fSpeed = 1.2f,
                                         .m_fSize = 0.5f,
                                         .m_fLife = 0.6f,
                                         .m_fSpread = 0.5f,
                                         .m_Colour = {0.86f, 0.78f, 0.64f, 0.6f}},
                                        rLevel.AddTexture("puff", PaintPuff()));
    return rBarrels;
}

Model MakeBarrelChute()
{
    constexpr f32 k_fHigh = 1.1f, k_fLong = 1.5f, k_fHalf = 0.3f;
    Model chute;
    for (const f32 side : {-k_fHalf, k_fHalf})
    {
        chute.AddBeam(k_Timber, {side, 0.02f, 0}, {side, k_fHigh, -k_fLong}, 0.12f);
        chute.AddBeam(k_Timber, {side, -0.4f, -k_fLong}, {side, k_fHigh + 0.7f, -k_fLong}, 0.14f);
    }
    AddStripes(chute, {-k_fHalf, k_fHigh + 0.62f, -k_fLong}, {k_fHalf, k_fHigh + 0.62f, -k_fLong});
    chute.AddSolidBox({0, 0, -k_fLong}, {2.0f * k_fHalf + 0.12f, 2.0f, 0.5f}); // between two, one gets through
    return chute;
}
