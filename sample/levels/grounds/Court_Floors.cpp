// Bays of the court with what gives way.

#include "authoring/GivingWay.h"
#include "mechanisms/CKHkCrumblyZone.h"
#include "sample/levels/grounds/Court.h"
#include "sample/props/Furniture.h"
#include "sample/props/Ledges.h"
#include "sample/props/Lever.h"
#include "sample/sound/Noises.h"
#include "world/CCollisionMeshBase.h"

namespace
{
constexpr Finish k_Old = {Stuff::Stone, Rgb(0xB8A890)}, k_Fresh = {Stuff::Stone, Rgb(0xE0D0B4)};

void Put(Workshop& a_rShop, const Place& a_rBay, const Model& a_rModel)
{
    Model placed;
    placed.Add(a_rModel, a_rBay);
    a_rShop.m_Stage.Put(placed);
}

// Stones in courses, not quite in line.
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

// It closes a nook, and stands again when the lever is pulled.
void AddWallBay(Workshop& a_rShop, const Place& a_rBay)
{
    constexpr CKVector3 k_vWall = {2.2f, 2.3f, 0.45f};
    constexpr f32 k_fZ = -1.2f;
    Model piers;
    for (const f32 side : {-1.0f, 1.0f})
    {
        piers.AddBox(k_Masonry, {side * 2.0f, -0.3f, k_fZ}, {1.7f, 3.0f, 0.6f});
        piers.AddBox(k_Planks, {side * 2.0f, 2.7f, k_fZ}, {1.85f, 0.12f, 0.75f});
        piers.AddSolidBox({side * 2.0f, 0, k_fZ}, {1.7f, 2.7f, 0.6f});
        piers.AddBox(k_Masonry, {side * 2.7f, -0.3f, k_fZ - 1.4f}, {0.3f, 1.5f, 2.2f});
        piers.AddSolidBox({side * 2.7f, 0, k_fZ - 1.4f}, {0.3f, 1.2f, 2.2f});
    }
    Put(a_rShop, a_rBay, piers);
    a_rShop.m_Stage.Put(MakeBarrel(), a_rBay.At(0.9f, -2.7f));

    CKSoundList* pSounds =
        a_rShop.m_Sounds.AddList({MakeThud(0.7f, 70.0f, 0.9f), MakeThud(0.22f, 130.0f, 0.7f)}, 5.0f, 50.0f);
    CKHkCrumblyZone& rWall = AddCrumblingZone(
        a_rShop.m_Stage, a_rBay.At(0, k_fZ),
        {.m_Whole = MakeCrackedWall(k_vWall), .m_Crumbled = MakeRubble(k_vWall), .m_pSounds = pSounds});
    Pull(a_rShop, AddLever(a_rShop, a_rBay.At(2.1f, 1.2f), {u"#$3# Build it up", u"#$3# Reconstruire"}), rWall,
         CKHkCrumblyZone::k_MsgRearm);
}

// Planks between two blocks, over straw. They fall a moment after the first step.
void AddPlankBay(Workshop& a_rShop, const Place& a_rBay)
{
    constexpr f32 k_fTop = 1.2f, k_fPlank = 1.4f, k_fWidth = 1.8f, k_fThick = 0.14f, k_fBlock = 1.7f;
    for (const f32 side : {-1.0f, 1.0f})
        Put(a_rShop, a_rBay, MakeBlock({0, 0, side * (1.5f * k_fPlank + 0.5f * k_fBlock)}, {4.6f, k_fTop, k_fBlock}));
    Model straw;
    straw.AddEgg(k_Straw, {0, -0.05f, 0}, {1.9f, 0.3f, 1.9f}, 11);
    Put(a_rShop, a_rBay, straw);
    for (i32 i = -1; i <= 1; ++i)
    {
        Model plank;
        for (i32 board = -1; board <= 1; ++board)
            plank.AddBox(board == 0 ? k_Planks : k_Timber, {0.33f * k_fWidth * f32(board), -k_fThick, 0},
                         {0.31f * k_fWidth, k_fThick, k_fPlank - 0.06f});
        plank.AddPlatform({0, -k_fThick, 0}, {k_fWidth, k_fThick, k_fPlank});
        CKSoundList* pSounds =
            a_rShop.m_Sounds.AddList({MakeThud(0.5f, 150.0f, 0.8f), MakeThud(0.3f, 260.0f, 0.5f)}, 4.0f, 40.0f);
        Place place = a_rBay.At(0, f32(i) * k_fPlank);
        place.m_vPoint.y += k_fTop;
        LetFall(a_rShop.m_rLevel,
                AddCrumblingZone(a_rShop.m_Stage, place,
                                 {.m_Whole = std::move(plank), .m_Dust = {0.9f, 0.78f, 0.5f}, .m_pSounds = pSounds}));
    }
}

// A shelf below a roof's edge: whoever hangs there hops on, or falls with it onto straw.
void AddLedgeBay(Workshop& a_rShop, const Place& a_rBay)
{
    constexpr f32 k_fFront = -1.2f, k_fDepth = 0.42f, k_fSetBack = 0.2f, k_fThick = 0.5f, k_fShelf = 2.4f;
    Put(a_rShop, a_rBay, MakeLedge({0, 0, k_fFront - k_fSetBack - 0.9f}, {4.4f, 3.4f, 1.8f}));
    Model straw;
    straw.AddEgg(k_Straw, {0, -0.05f, k_fFront + 0.9f}, {1.7f, 0.28f, 1.0f}, 11);
    Put(a_rShop, a_rBay, straw);

    Model shelf;
    const CKVector3 vSize = {2.6f, k_fThick, k_fDepth};
    shelf.AddBox(k_Planks, {0, 0.12f, 0}, {vSize.x, k_fThick - 0.12f, vSize.z});
    for (const f32 side : {-0.9f, 0.9f})
        shelf.AddBeam(k_Timber, {side, -0.1f, -0.16f}, {side, 0.2f, 0.16f}, 0.12f);
    AddStripes(shelf, {-0.5f * vSize.x, k_fThick - 0.07f, 0.5f * vSize.z - 0.03f},
               {0.5f * vSize.x, k_fThick - 0.07f, 0.5f * vSize.z - 0.03f});
    shelf.AddPlatform({}, vSize, CCollisionMeshBase::k_MarkedLedge);
    Place place = a_rBay.At(0, k_fFront - 0.5f * k_fDepth);
    place.m_vPoint.y += k_fShelf - k_fThick;
    AddFallingLedge(a_rShop.m_Stage, place, shelf,
                    a_rShop.m_Sounds.AddList({MakeThud(0.5f, 120.0f, 0.8f), MakeCreak()}, 4.0f, 40.0f));
}

// Cushions so far apart that none throws a hero onto the next one.
void AddMossBay(Workshop& a_rShop, const Place& a_rBay)
{
    constexpr CKVector2 k_avPlaces[] = {{-2.3f, 1.9f}, {1.5f, 2.0f}, {2.4f, -1.6f}, {-1.2f, -1.7f}};
    constexpr Tint k_aGreens[] = {Rgb(0x88B040), Rgb(0x6C9C48), Rgb(0xA8B848)};
    Dice dice(31);
    for (const CKVector2& vPlace : k_avPlaces)
    {
        const f32 size = dice.Roll(0.55f, 0.8f);
        const Tint tint = dice.Pick(k_aGreens);
        Model cushion;
        cushion.AddEgg({Stuff::Foliage, tint}, {0, 0.08f, 0}, {size, 0.42f, size * 0.85f}, 11);
        cushion.AddEgg({Stuff::Foliage, tint * 1.1f}, {0.5f * size, 0.05f, 0.3f * size},
                       {0.5f * size, 0.3f, 0.5f * size}, 9);
        AddMoss(a_rShop.m_Stage, a_rShop.m_Stage.m_Land.Drop(a_rBay.At(vPlace.x, vPlace.y, dice.Spread(180.0f))),
                cushion,
                a_rShop.m_Sounds.AddList({MakeWind(), MakePlop(0.3f, 3), MakeWhoosh(0.3f, 900.0f)}, 1.5f, 14.0f));
    }
}
