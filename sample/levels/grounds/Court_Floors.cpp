// Bays of the court with what gives way.

#include "mechanisms/CKHkCrumblyZone.h"
#include "sample/levels/grounds/Court.h"
#include "sample/props/Fragile.h"
#include "sample/props/Furniture.h"
#include "sample/props/Ledges.h"
#include "sample/props/Lever.h"

namespace
{
void Put(Workshop& a_rShop, const Place& a_rBay, const Model& a_rModel)
{
    Model placed;
    placed.Add(a_rModel, a_rBay);
    a_rShop.m_Stage.Put(placed);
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

    CKHkCrumblyZone& rWall = AddCrackedWall(a_rShop, a_rBay.At(0, k_fZ), k_vWall);
    Pull(a_rShop, AddLever(a_rShop, a_rBay.At(2.1f, 1.2f), {u"#$3# Build it up", u"#$3# Reconstruire"}), rWall,
         CKHkCrumblyZone::k_MsgRearm);
}

// Planks between two blocks, over straw. They fall a moment after the first step.
void AddPlankBay(Workshop& a_rShop, const Place& a_rBay)
{
    constexpr f32 k_fTop = 2.3f; // there is room for whoever stands below when a plank comes back
    constexpr f32 k_fPlank = 1.4f, k_fWidth = 1.8f, k_fBlock = 1.7f, k_fStep = 1.2f;
    for (const f32 side : {-1.0f, 1.0f})
    {
        const f32 z = side * (1.5f * k_fPlank + 0.5f * k_fBlock);
        Put(a_rShop, a_rBay, MakeBlock({-0.5f * k_fStep, 0, z}, {4.6f - k_fStep, k_fTop, k_fBlock}));
        Put(a_rShop, a_rBay, MakeBlock({2.3f - 0.5f * k_fStep, 0, z}, {k_fStep, 0.5f * k_fTop, k_fBlock}));
    }
    Model straw;
    straw.AddEgg(k_Straw, {0, -0.05f, 0}, {1.9f, 0.3f, 1.9f}, 11);
    Put(a_rShop, a_rBay, straw);
    for (i32 i = -1; i <= 1; ++i)
    {
        Place place = a_rBay.At(0, f32(i) * k_fPlank);
        place.m_vPoint.y += k_fTop;
        AddFallingPlanks(a_rShop, place, {k_fWidth, k_fPlank});
    }
}

// A shelf below a roof's edge: whoever hangs there hops on, or falls with it onto straw.
void AddLedgeBay(Workshop& a_rShop, const Place& a_rBay)
{
    constexpr f32 k_fFront = -1.2f, k_fSetBack = 0.2f, k_fShelf = 2.4f;
    constexpr f32 k_fRoof = 2.6f; // as far as the hedge: nobody falls in behind it
    Put(a_rShop, a_rBay, MakeLedge({0, 0, k_fFront - k_fSetBack - 0.5f * k_fRoof}, {4.4f, 3.4f, k_fRoof}));
    Model straw;
    straw.AddEgg(k_Straw, {0, -0.05f, k_fFront + 0.9f}, {1.7f, 0.28f, 1.0f}, 11);
    Put(a_rShop, a_rBay, straw);

    Place edge = a_rBay.At(0, k_fFront);
    edge.m_vPoint.y += k_fShelf;
    AddFallingShelf(a_rShop, edge, 2.6f);
}

// Cushions so far apart that none throws a hero onto the next one.
void AddMossBay(Workshop& a_rShop, const Place& a_rBay)
{
    constexpr CKVector2 k_avPlaces[] = {{-2.3f, 1.9f}, {1.5f, 2.0f}, {2.4f, -1.6f}, {-1.2f, -1.7f}};
    Dice dice(31);
    for (const CKVector2& vPlace : k_avPlaces)
        AddMossCushion(a_rShop, a_rBay.At(vPlace.x, vPlace.y, dice.Spread(180.0f)), dice);
}
