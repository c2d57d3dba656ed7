#include "sample/props/Fragile.h"

#include "authoring/GivingWay.h"
#include "fx/effects/CKParticlesEffectFx.h"
#include "levelobjects/projectiles/CKProjectileTypeScrap.h"
#include "mechanisms/CKHkCrumblyZone.h"
#include "mechanisms/CKHkLedge.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/Workshop.h"
#include "sample/props/Layout.h"
#include "sample/props/Ledges.h"
#include "sample/props/Specks.h"
#include "sample/sound/Noises.h"
#include "world/CCollisionMeshBase.h"

namespace
{
constexpr Finish k_Old = {Stuff::Stone, Rgb(0xB8A890)}, k_Fresh = {Stuff::Stone, Rgb(0xE0D0B4)};

// Stones in courses, not quite in line, with cracks on both sides.
Model MakeCrackedWall(const CKVector3& a_vSize)
{
    constexpr u32 k_ui32Courses = 5;
    const f32 height = a_vSize.y / k_ui32Courses;
    Dice dice(17);
    Model wall;
    for (u32 course = 0; course < k_ui32Courses; ++course)
    {
        const u32 count = course % 2 ? 4 : 3;
        const f32 width = a_vSize.x / f32(count);
        for (u32 i = 0; i < count; ++i)
            wall.AddBox(dice.OneIn(3) ? k_Fresh : k_Old,
                        {(f32(i) + 0.5f) * width - 0.5f * a_vSize.x, f32(course) * height, dice.Spread(0.06f)},
                        {width - 0.03f, height - 0.03f, a_vSize.z - dice.Roll(0.0f, 0.08f)});
    }
    const auto addCrack = [&](f32 a_fX, f32 a_fHigh, f32 a_fLow)
    {
        constexpr Finish k_Dark = {Stuff::Plain, Rgb(0x483C44)};
        const f32 front = 0.5f * a_vSize.z - 0.01f;
        CKVector3 vFrom = {a_fX * a_vSize.x, a_fHigh * a_vSize.y, 0};
        for (f32 side = 1.0f; vFrom.y > a_fLow * a_vSize.y; side = -side)
        {
            const CKVector3 vTo = vFrom + CKVector3{side * dice.Roll(0.04f, 0.2f), -dice.Roll(0.08f, 0.2f), 0};
            for (const f32 z : {-front, front})
                wall.AddBeam(k_Dark, vFrom + CKVector3{0, 0, z}, vTo + CKVector3{0, 0, z}, 0.05f);
            vFrom = vTo;
        }
    };
    addCrack(0.05f, 0.95f, 0.2f);
    addCrack(-0.18f, 0.7f, 0.35f);
    addCrack(0.24f, 0.62f, 0.1f);
    wall.AddSolidBox({}, a_vSize);
    return wall;
}

Model MakeRubble(const CKVector3& a_vSize)
{
    Dice dice(5);
    Model rubble;
    for (u32 i = 0; i < 12; ++i)
    {
        const f32 size = dice.Roll(0.14f, 0.34f);
        Model stone;
        stone.AddBox(dice.OneIn(2) ? k_Fresh : k_Old, {0, -0.06f, 0}, {size * 1.4f, size, size});
        rubble.Add(stone, Place{{dice.Spread(0.55f * a_vSize.x), 0, dice.Spread(0.9f)}, dice.Roll(0.0f, 180.0f)});
    }
    return rubble;
}
} // namespace

CKHkCrumblyZone& AddCrackedWall(Workshop& a_rShop, const Place& a_rFoot, const CKVector3& a_vSize)
{
    CKSoundList* pSounds =
        a_rShop.m_Sounds.AddList({MakeThud(0.7f, 70.0f, 0.9f), MakeThud(0.22f, 130.0f, 0.7f)}, 5.0f, 50.0f);
    CKHkCrumblyZone& rWall = AddCrumblingZone(
        a_rShop.m_Stage, a_rFoot,
        {.m_Whole = GiveWay(MakeCrackedWall(a_vSize)), .m_Crumbled = MakeRubble(a_vSize), .m_pSounds = pSounds});
    rWall.m_pBonusData = AddBonusData(a_rShop.m_rLevel, {{CKQ4GameManager::k_Coin, 2, 5, k_ThrownAround}});
    rWall.m_pDebrisType = &a_rShop.m_Shots.GetRubble();
    return rWall;
}

void AddFallingPlanks(Workshop& a_rShop, const Place& a_rTop, const CKVector2& a_vSize, f32 a_fHolds)
{
    constexpr f32 k_fThick = 0.14f;
    const auto [width, length] = a_vSize;
    Model planks;
    for (i32 board = -1; board <= 1; ++board)
        planks.AddBox(board == 0 ? k_Planks : k_Timber, {0.33f * width * f32(board), -k_fThick, 0},
                      {0.31f * width, k_fThick, length - 0.06f});
    planks.AddPlatform({0, -k_fThick, 0}, {width, k_fThick, length});
    CKSoundList* pSounds =
        a_rShop.m_Sounds.AddList({MakeThud(0.5f, 150.0f, 0.8f), MakeThud(0.3f, 260.0f, 0.5f)}, 4.0f, 40.0f);
    CKHkCrumblyZone& rFloor = AddCrumblingZone(
        a_rShop.m_Stage, a_rTop, {.m_Whole = std::move(planks), .m_Dust = {0.9f, 0.78f, 0.5f}, .m_pSounds = pSounds});
    rFloor.m_pDebrisType = &a_rShop.m_Shots.GetDebris();
    LetFall(a_rShop.m_rLevel, rFloor, a_fHolds);
}

// Dust trickles from it while it shakes, and flies up when it falls. All shelves of a level share the players.
static void AddShelfDust(SampleLevel& a_rLevel, CKHkLedge& a_rShelf)
{
    constexpr u8 k_ui8CrumbsVariant = 14, k_ui8FallVariant = 15;
    constexpr CKColourF k_Wood = {0.93f, 0.82f, 0.6f, 1.0f};
    CKParticlesEffectFxData* pCrumbs = AddScraps(a_rLevel, k_ui8CrumbsVariant, false,
                                                 {.m_ui32Most = 40,
                                                  .m_fGap = 0.06f,
                                                  .m_fSpeed = 0.3f,
                                                  .m_fFall = 5.0f,
                                                  .m_fSize = 0.07f,
                                                  .m_fLife = 0.7f,
                                                  .m_fSpread = 1.6f,
                                                  .m_Colour = k_Wood});
    pCrumbs->m_ui8ParticleFlags |= CKParticlesEffectFxData::k_OnTarget;
    a_rShelf.m_pShakeFxData = pCrumbs;
    a_rShelf.m_pFallFxData = AddScraps(a_rLevel, k_ui8FallVariant, true,
                                       {.m_ui32Most = 30,
                                        .m_fSpeed = 2.2f,
                                        .m_fFall = 4.0f,
                                        .m_fSize = 0.14f,
                                        .m_fLife = 0.9f,
                                        .m_fSpread = 1.6f,
                                        .m_Colour = k_Wood});
}

CKHkLedge& AddFallingShelf(Workshop& a_rShop, const Place& a_rEdge, f32 a_fWidth)
{
    constexpr f32 k_fThick = 0.5f, k_fDepth = 0.3f; // nobody finds room to stand on it, half in the wall behind
    constexpr f32 k_fHolds = 2.6f;                  // enough to see that it shakes, and to hop on
    constexpr f32 k_fAway = 1.5f;                   // or whoever waits below thinks that it is gone for good
    const f32 x = 0.5f * a_fWidth, y = k_fThick - 0.07f, z = 0.5f * k_fDepth - 0.03f;
    Model shelf;
    shelf.AddBox(k_Planks, {0, 0.12f, 0}, {a_fWidth, k_fThick - 0.12f, k_fDepth});
    for (const f32 side : {-0.7f * x, 0.7f * x})
        shelf.AddBeam(k_Timber, {side, -0.1f, -0.16f}, {side, 0.2f, 0.16f}, 0.12f);
    AddStripes(shelf, {-x, y, z}, {x, y, z});
    shelf.AddPlatform({}, {a_fWidth, k_fThick, k_fDepth}, CCollisionMeshBase::k_MarkedLedge);
    CKHkLedge& rShelf =
        AddFallingLedge(a_rShop.m_Stage, {a_rEdge.ToWorld({0, -k_fThick, -0.5f * k_fDepth}), a_rEdge.m_fHeading}, shelf,
                        a_rShop.m_Sounds.AddList({MakeThud(0.5f, 120.0f, 0.8f), MakeCreak()}, 4.0f, 40.0f));
    rShelf.m_fShakeTime = k_fHolds;
    rShelf.m_fReturnDelay = k_fAway;
    AddShelfDust(a_rShop.m_rLevel, rShelf);
    rShelf.m_apDebris.fill(NameProjectiles(a_rShop.m_rLevel, a_rShop.m_Shots.GetDebris()));
    return rShelf;
}

// The flat moss around a cushion: it stings whoever has a foot on it.
static Model MakeMossCarpet(const CKBox& a_rCushion, const Tint& a_rTint)
{
    constexpr f32 k_fFoot = 0.35f, k_fRim = 0.25f, k_fThick = 0.13f, k_fSquare = 1.5f;
    const CKVector3 vMiddle = FlattenXZ(a_rCushion.minimum + a_rCushion.maximum) * 0.5f,
                    vHalf = (a_rCushion.maximum - a_rCushion.minimum) * 0.5f;
    const auto getPoint = [&](f32 a_fAround, f32 a_fUp)
    {
        const CKVector3 vOut = GetBearing(360.0f * a_fAround);
        const CKVector3 vCorner = {vHalf.x * std::clamp(k_fSquare * vOut.x, -1.0f, 1.0f), 0.0f,
                                   vHalf.z * std::clamp(k_fSquare * vOut.z, -1.0f, 1.0f)};
        return vMiddle + (vCorner + vOut * k_fFoot) * (1.0f - a_fUp) +
               k_vUpwards * (k_fThick * std::min(a_fUp / k_fRim, 1.0f) - 0.04f);
    };
    Model carpet;
    carpet.AddRound({Stuff::Foliage, a_rTint}, 12, 2, getPoint);
    return carpet;
}

void AddMossCushion(Workshop& a_rShop, const Place& a_rPlace, Dice& a_rDice)
{
    constexpr Tint k_aGreens[] = {Rgb(0x88B040), Rgb(0x6C9C48), Rgb(0xA8B848)};
    const f32 size = a_rDice.Roll(0.55f, 0.8f);
    const Tint tint = a_rDice.Pick(k_aGreens);
    Model cushion;
    cushion.AddEgg({Stuff::Foliage, tint}, {0, 0.08f, 0}, {size, 0.42f, size * 0.85f}, 11);
    cushion.AddEgg({Stuff::Foliage, tint * 1.1f}, {0.5f * size, 0.05f, 0.3f * size}, {0.5f * size, 0.3f, 0.5f * size},
                   9);
    constexpr u32 k_ui32Thorns = 9;
    constexpr Tint k_Thorn = Rgb(0x5C2C30), k_Tip = Rgb(0xE83C30);
    for (u32 i = 0; i < k_ui32Thorns; ++i) // it stings
    {
        const f32 out = size * (i == 0 ? 0.0f : i % 2 ? 0.45f : 0.75f);
        const Place ray = Place().Around(360.0f * f32(i) / f32(k_ui32Thorns - 1), out);
        const CKVector3 vFoot = ray.m_vPoint + k_vUpwards * (0.44f - 0.3f * out * out / (size * size));
        const CKVector3 vWay = GetUnit(FlattenXZ(vFoot) + k_vUpwards * size) * 0.22f;
        cushion.AddBeam({Stuff::Foliage, k_Thorn}, vFoot - vWay * 0.4f, vFoot + vWay * 0.7f, 0.05f);
        cushion.AddBeam({Stuff::Foliage, k_Tip}, vFoot + vWay * 0.7f, vFoot + vWay, 0.035f);
    }
    a_rShop.m_Stage.Put(MakeMossCarpet(cushion.GetBounds(), tint * 0.8f), a_rPlace);
    AddMoss(a_rShop.m_Stage, a_rShop.m_Stage.m_Land.Drop(a_rPlace), cushion,
            a_rShop.m_Sounds.AddList({MakeWind(), MakePlop(0.3f, 3), MakeWhoosh(0.3f, 900.0f)}, 1.5f, 14.0f));
}
