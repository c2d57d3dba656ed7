// What one looks down on: the mill and its fields, the village, and the lake with the festival. Nobody gets there from
// here, so a few of each are enough.

#include "authoring/Motions.h"
#include "render/CSGRootNode.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/Buildings.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "sample/props/Plants.h"

namespace
{
// Without what looks away from the hill.
Place PutAfar(Stage& a_rStage, const Model& a_rModel, const Place& a_rPlace, f32 a_fScale = 1.0f)
{
    constexpr CKBox k_Hill = {{55.0f, 60.0f, 55.0f}, {-55.0f, 0.0f, -55.0f}};
    const Place place = a_rStage.m_Land.Drop(a_rPlace);
    Model placed;
    placed.Add(a_rModel, place.GetMatrix(a_fScale));
    for (auto& [eStuff, rPart] : placed.m_Parts)
        if (!IsCutOut(eStuff))
            rPart.DropWhatLooksAway(k_Hill);
    a_rStage.Put(std::move(placed));
    return place;
}

void AddFarMill(Stage& a_rStage, Dice& a_rDice)
{
    constexpr Tint k_aFields[] = {Rgb(0xE0BC58), Rgb(0xC8B850), Rgb(0x98B048), Rgb(0xD8A850)};
    const Place mill = PutAfar(a_rStage, MakeWindmill(), Place{{14.0f, 0, -80.0f}, 20.0f}, 1.2f);
    CNode* pSails = a_rStage.AddMovable(MakeSails(), *a_rStage.m_rLevel.m_pSceneRoot,
                                        {mill.ToWorld(k_vWindmillHub * 1.2f), mill.m_fHeading});
    Spin(a_rStage.m_rLevel, *pSails, 24.0f);
    PutAfar(a_rStage, MakeHouse({.m_ui32Storeys = 1}, a_rDice), Place{{26.0f, 0, -76.0f}, 10.0f});
    for (u32 i = 0; i < 6; ++i)
    {
        const Place field = {{-46.0f + 17.0f * f32(i), 0, i % 2 ? -66.0f : -71.0f}, a_rDice.Spread(12.0f)};
        if (!IsWithinDistanceXZ(field.m_vPoint, mill.m_vPoint, 12.0f))
            a_rStage.m_Ground.AddPatch({.m_Place = a_rStage.m_Land.Drop(field),
                                        .m_vSize = {14.0f, 9.0f},
                                        .m_Tint = k_aFields[i % std::size(k_aFields)],
                                        .m_fRounding = 1.5f,
                                        .m_fFurrows = 1.2f});
    }
}

void AddFarVillage(Stage& a_rStage, Dice& a_rDice)
{
    const Place square = a_rStage.m_Land.Drop(Place{{2.0f, 0, 80.0f}, 180.0f});
    a_rStage.m_Ground.AddPatch({.m_Place = square, .m_vSize = {17, 13}, .m_Tint = Rgb(0xC8B898), .m_fRounding = 5.0f});
    PutAfar(a_rStage, MakeBellTower(), square.Around(170.0f, 9.0f));
    for (u32 i = 0; i < 9; ++i)
    {
        const f32 turn = 215.0f + 290.0f * f32(i) / 8.0f;
        PutAfar(a_rStage,
                MakeHouse({.m_ui32Storeys = 2, .m_bGableInFront = i % 3 != 1, .m_bSmokes = i % 4 == 0}, a_rDice),
                square.Around(turn, i % 2 ? 19.0f : 13.0f));
    }
    for (const f32 x : {-6.0f, 6.0f})
        PutLamp(a_rStage, square.At(x, 3.0f));
}

// Tents and coloured lanterns along the shore, and boats that are still out.
void AddFarFestival(Stage& a_rStage)
{
    constexpr f32 k_fHeight = 4.6f;
    const Tint aTents[] = {k_Red, k_Yellow, k_Blue, k_Green};
    for (u32 i = 0; i < std::size(aTents); ++i)
        PutAfar(a_rStage, MakeTent(aTents[i]), Place{{-69.0f + 1.5f * f32(i % 2), 0, -12.0f + 9.0f * f32(i)}, 90.0f},
                1.2f);
    std::optional<CKVector3> vBefore;
    for (f32 z = -18.0f; z < 25.0f; z += 8.5f)
    {
        const CKVector3 vTie =
            a_rStage.Put(MakeFlagpole(k_fHeight + 0.8f, k_Yellow), Place{{-73.5f, 0, z}}).ToWorld({0, k_fHeight, 0});
        if (vBefore)
            a_rStage.Put(MakeLanternString(*vBefore, vTie));
        vBefore = vTie;
    }
    AddCircler(a_rStage, MakeBoat(k_Red), {{-104.0f, 0, 4.0f}}, 10.0f, 1.1f);
    AddCircler(a_rStage, MakeBoat(k_Blue), {{-126.0f, 0, 34.0f}, 140.0f}, 16.0f, 1.4f);
}
} // namespace

void AddLowlands(Workshop& a_rShop)
{
    Stage& rStage = a_rShop.m_Stage;
    Dice dice(104);
    AddFarMill(rStage, dice);
    AddFarVillage(rStage, dice);
    AddFarFestival(rStage);
}
