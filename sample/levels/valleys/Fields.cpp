// The fields: corn in the wind, lavender and sheep, below a windmill.

#include "authoring/Motions.h"
#include "enemies/CKHkMovableCharacter.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "render/CSGRootNode.h"
#include "sample/figures/Animals.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Buildings.h"
#include "sample/props/Festival.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "sample/props/Plants.h"

namespace
{
void AddWindmill(Stage& a_rStage)
{
    const Road& rRoad = GetRoad();
    const CKVector3 vTurning = rRoad.At(rRoad.FindAlong(k_Fields, 8)).m_vPoint;
    // Its sails turn behind it: before it, people climb about. It gives way to friends on its other side.
    const Place mill = a_rStage.Put(GiveWay(MakeWindmill()), GetMill().At(0, 0, 180));
    CNode* pSails = a_rStage.AddMovable(MakeSails(), *a_rStage.m_rLevel.m_pSceneRoot,
                                        {mill.ToWorld(k_vWindmillHub), mill.m_fHeading});
    Spin(a_rStage.m_rLevel, *pSails, 32.0f);

    PutFootpath(a_rStage, vTurning, GetMill().At(0, 9).m_vPoint);
    a_rStage.Put(MakeCart(), GetMill().At(5.6f, 4.3f, 8)); // below the dock
}

// The patch is laid, and its rows are answered: places so far apart, but none on the road.
std::vector<Place> Sow(Stage& a_rStage, const Patch& a_rField, f32 a_fSpacing, Dice& a_rDice)
{
    a_rStage.m_Ground.AddPatch(a_rField);
    std::vector<Place> aPlaces;
    const f32 outermost = (std::floor(a_rField.m_vSize.x * 0.5f / a_rField.m_fFurrows) - 0.5f) * a_rField.m_fFurrows;
    for (f32 x = -outermost; x < outermost + 0.1f; x += a_rField.m_fFurrows)
        for (f32 z = 0.6f - a_rField.m_vSize.y * 0.5f; z < a_rField.m_vSize.y * 0.5f - 0.4f; z += a_fSpacing)
        {
            const Place place = a_rField.m_Place.At(x, z).At(0, 0, a_rDice.Spread(180.0f)).At(0, 0.15f);
            if (a_rStage.m_Land.GetRoadDistance(place.m_vPoint) > 2.0f * Road::k_fHalfWidth)
                aPlaces.push_back(a_rStage.m_Land.Drop(place));
        }
    return aPlaces;
}

void AddCrops(Stage& a_rStage, Dice& a_rDice)
{
    const Place valley = GetValley(k_Fields);
    const Patch corn = {valley.At(-11.5f, 12.5f, -8), {20, 13}, Rgb(0xD8AC48), 2.0f, 1.15f};
    constexpr f32 k_fCornHeight = 1.3f;
    std::vector<Place> aSheaves;
    Skyline skyline;
    const std::vector<Place> aPlaces = Sow(a_rStage, corn, 1.1f, a_rDice);
    for (std::size_t i = 0; i < aPlaces.size(); ++i)
    {
        skyline.Add(aPlaces[i].ToWorld(k_vUpwards * k_fCornHeight));
        if (a_rDice.OneIn(9))
            a_rStage.Put(MakeTuft({Stuff::Poppies}, 1.0f, 1.2f), aPlaces[i]);
        if (i % 3 == 1) // with its neighbours in the row
            aSheaves.push_back({aPlaces[i].m_vPoint, corn.m_Place.m_fHeading + (i % 2 ? 180.0f : 0.0f)});
    }
    AddCorn(a_rStage.m_rLevel, a_rStage.AddSectorRoot(k_Fields, skyline), aSheaves, &a_rStage.m_Land);

    for (const Place& rPlace :
         Sow(a_rStage, {valley.At(-3, -5, 80), {10, 18}, Rgb(0x8C8460), 1.5f, 1.7f}, 0.6f, a_rDice))
        a_rStage.Put(MakeTuft({Stuff::Lupins}, 1.15f, 0.8f), rPlace, a_rDice.Roll(0.9f, 1.15f));
}

// They run from the heroes, as soon as there are any.
void AddSheep(Workshop& a_rShop, const Place& a_rPasture, Dice& a_rDice)
{
    constexpr f32 k_fHighest = 1.3f, k_fHalfWidth = 5.3f, k_fToRoad = 4.0f, k_fFromRoad = 6.5f;
    const Land& rLand = a_rShop.m_Stage.m_Land;
    Skyline skyline;
    CKBox pasture;
    for (const f32 x : {-k_fHalfWidth, 0.0f, k_fHalfWidth})
        for (const f32 z : {k_fToRoad, 0.0f, -k_fFromRoad})
        {
            const CKVector3 vTop = rLand.Drop(a_rPasture.At(x, z)).ToWorld(k_vUpwards * k_fHighest);
            skyline.Add(vTop);
            GrowBoxByPoints(pasture, &vTop, 1);
        }
    pasture.minimum.y -= k_fHighest;
    CSGBranch& rRoot = a_rShop.m_Stage.AddSectorRoot(k_Fields, skyline);
    AnimalMaker animals(a_rShop.m_rLevel, a_rShop.m_Sounds);
    for (u32 i = 0; i < 7; ++i)
    {
        const Place place = a_rPasture.Around(137.5f * f32(i), 1.2f + 0.45f * f32(i)).At(0, 0, a_rDice.Spread(180.0f));
        CKHkMovableCharacter& rSheep = animals.AddSheep(rRoot, rLand.Drop(place), pasture, a_rDice.Roll(0.85f, 1.15f));
        a_rShop.m_aWhenBuilt.push_back(
            [&rSheep, &rGame = *a_rShop.m_rLevel.m_pGameManager]
            {
                const auto* pHeroes = CastTo<CKGrpHeroBase>(rGame.m_pHeroGroup);
                for (u32 slot = 0; pHeroes && slot < pHeroes->GetHeroSlotCount(); ++slot)
                    rSheep.m_aRepellers.push_back(pHeroes->GetHero(slot));
            });
    }
}

void AddFarm(Workshop& a_rShop, Dice& a_rDice)
{
    Stage& rStage = a_rShop.m_Stage;
    const Road& rRoad = GetRoad();
    const Place yard = rRoad.Beside(rRoad.FindAlong(k_Fields, 17), -8.5f);
    const Place house = rStage.Put(MakeHouse({8.0f, 5.0f, 1, false, true}, a_rDice), yard);
    PutFootpath(rStage, house.m_vPoint, house.At(0, 7).m_vPoint);
    rStage.Put(MakeBarrel(), house.At(3.2f, 3.4f));
    rStage.Put(MakeBench(), house.At(1.3f, 3.2f));

    const Place pasture = GetPasture();
    rStage.m_Ground.AddPatch({pasture, {11, 10}, Rgb(0x90B848), 4.5f});
    AddSheep(a_rShop, pasture, a_rDice);
    PutRoadFence(rStage, rRoad.FindAlong(k_Fields, -31), rRoad.FindAlong(k_Fields, 1.5f), 2.5f); // a way to the bench
    PutBorderFence(rStage, GetValley(k_Fields).At(-15.0f, 9.0f), -120.0f, 30.0f, 20.0f); // behind pasture and corn
}
} // namespace

void AddFields(Workshop& a_rShop)
{
    Dice dice(12);
    AddWindmill(a_rShop.m_Stage);
    AddCrops(a_rShop.m_Stage, dice);
    AddFarm(a_rShop, dice);
}
