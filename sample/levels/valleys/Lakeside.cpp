// The lakeside: a festival ground with a cheering crowd, tents, coloured lamps and a fire; boats and a balloon.

#include "render/CSGRootNode.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Festival.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "sample/props/Particles.h"
#include "sample/props/Plants.h"

namespace
{
constexpr f32 k_fFinishX = 5.0f;

f32 GetAlong(f32 a_fX)
{
    return GetRoad().FindAlong(k_Lakeside, a_fX);
}

void AddSpectators(Stage& a_rStage, Dice& a_rDice)
{
    constexpr u32 k_ui32Steps = 3, k_ui32Abreast = 9;
    constexpr f32 k_fElbowRoom = 0.95f;
    const Place front = GetRoad().Beside(GetAlong(k_fFinishX), -4.2f);
    const Place stand = a_rStage.Put(MakeStand(k_fElbowRoom * (k_ui32Abreast + 0.6f), k_ui32Steps), front);
    a_rStage.m_Ground.AddPatch({stand.At(0, 1), {24, 10}, Rgb(0xD0B884), 4.5f});
    std::vector<Place> aPlaces;
    for (u32 step = 0; step < k_ui32Steps; ++step)
        for (u32 i = 0; i < k_ui32Abreast; ++i)
        {
            const f32 x = (f32(i) - (k_ui32Abreast - 1) * 0.5f + (step % 2 ? 0.2f : -0.2f)) * k_fElbowRoom;
            const CKVector3 vFeet = k_vStandStep * f32(step) + CKVector3{x, k_vStandStep.y, 0};
            aPlaces.push_back({stand.ToWorld(vFeet), stand.m_fHeading + a_rDice.Spread(25.0f)});
        }
    AddCrowd(a_rStage.m_rLevel, a_rStage.GetRoot(stand.ToWorld({0, 3.5f, 0})), aPlaces);
}

// Poles along the road, and lanterns criss-cross between them. None stands before the crowd, by the organ's plates, or
// in sight of whoever enters a trial.
void AddLanterns(Stage& a_rStage)
{
    constexpr f32 k_fHeight = 5.2f;
    std::optional<CKVector3> vBefore;
    for (const auto& [x, side] : std::initializer_list<std::pair<f32, f32>>{
             {-21.0f, 1.0f}, {-11.0f, 1.0f}, {-5.0f, -1.0f}, {8.2f, 1.0f}, {17.8f, -1.0f}, {25.0f, 1.0f}})
    {
        const Place foot = GetRoad().Beside(GetAlong(x), side * 3.3f);
        const CKVector3 vTie =
            a_rStage.Put(MakeFlagpole(k_fHeight + 0.8f, side > 0 ? k_Red : k_Blue), foot).ToWorld({0, k_fHeight, 0});
        if (vBefore)
            a_rStage.Put(MakeLanternString(*vBefore, vTie));
        vBefore = vTie;
    }
}

// The prizes stand in their light, and so does whoever runs by.
void AddPrizeLamps(Stage& a_rStage)
{
    constexpr CKColour k_Rose = {255, 140, 140, 255}, k_Lime = {150, 255, 150, 255}, k_Azure = {140, 190, 255, 255};
    const std::pair<f32, std::vector<CKColour>> aLamps[] = {
        {-8.6f, {k_Rose}}, {-5.5f, {k_Azure}}, {-2.4f, {k_Lime, k_Azure, k_Rose}}};
    for (const auto& [x, aColours] : aLamps)
    {
        const Place post = GetRoad().Beside(GetAlong(x), -3.7f);
        const CKVector3 vHook = PutLampPost(a_rStage, post);
        Model pedestal;
        pedestal.AddBox(k_Masonry, {0, -0.3f, 0}, {0.6f, 1.1f, 0.6f});
        pedestal.AddSolidPost({}, 0.45f, 0.8f);
        const CKVector3 vPrize = a_rStage.Put(pedestal, {vHook, post.m_fHeading}).ToWorld({0, 0.8f, 0});
        AddLamp(a_rStage.m_rLevel, a_rStage.GetRoot(vHook), vPrize, vHook.y - vPrize.y, aColours);
    }
}

void AddCamp(Stage& a_rStage)
{
    const Road& rRoad = GetRoad();
    const Place hearth = a_rStage.m_Land.Drop(rRoad.Beside(GetAlong(-9), -8.0f));
    a_rStage.m_Ground.AddPatch({hearth, {6, 6}, Rgb(0xB89C70), 3});
    a_rStage.Adopt(
        *AddFire(a_rStage.m_rLevel, a_rStage.GetRoot(hearth.ToWorld({0, k_fSmokeHeight, 0})), hearth.m_vPoint), 0.8f,
        0.8f);
    for (f32 turn : {110.0f, 230.0f})
        a_rStage.Put(MakeBench(), hearth.Around(turn, 2.3f));
    a_rStage.Put(MakeTent(k_Blue), hearth.Around(175, 7.0f), 1.15f);
    a_rStage.Put(MakeTent(k_Yellow), hearth.Around(105, 7.0f));
    a_rStage.Put(MakeTent(k_Red), rRoad.Beside(GetAlong(17), -8.0f), 1.1f);
}

// With a bell, for whoever has all that he came for: the village lies ahead.
void AddWayHome(Stage& a_rStage)
{
    constexpr f32 k_fTop = 2.1f;
    Model sign = MakeSignpost();
    sign.AddTurned(
        k_Gold, {0.05f, k_fTop, 0},
        {{0.26f, 0}, {0.22f, 0.07f}, {0.16f, 0.2f}, {0.13f, 0.32f}, {0.05f, 0.38f}, {0.05f, 0.46f}, {0, 0.46f}}, 12);
    a_rStage.Put(sign, GetRoad().At(GetAlong(25.5f)).At(2.7f, 0, 215.0f));
}

void AddWaterfront(Stage& a_rStage, Dice& a_rDice)
{
    const Place valley = GetValley(k_Lakeside);
    Model jetty;
    jetty.Add(MakeJetty(9.0f), valley.At(-9, 11.5f, -12));
    a_rStage.Put(std::move(jetty));
    for (u32 i = 0; i < 900; ++i) // reeds
    {
        const Place place =
            a_rStage.m_Land.Drop(valley.At(a_rDice.Spread(42.0f), a_rDice.Roll(9.0f, 26.0f), a_rDice.Spread(90.0f)));
        const CKVector3& v = place.m_vPoint;
        if (std::abs(v.y - Land::k_fWaterLevel) < 0.25f && GetSwell(v.x / 5.0f, v.z / 5.0f) > 0.05f)
            a_rStage.Put(MakeTuft({Stuff::Wheat, Rgb(0x98B050)}, 1.1f, 1.4f), place, a_rDice.Roll(0.7f, 1.1f));
    }
    AddCircler(a_rStage, MakeBoat(k_Red), valley.At(6, 36), 12.0f, 1.2f);
    AddCircler(a_rStage, MakeBoat(k_Blue), valley.At(30, 62, 140), 20.0f, 1.5f);
    AddCircler(a_rStage, MakeBalloon(), {valley.ToWorld({66, 22, 48})}, 14.0f, 0.7f);
}
} // namespace

void AddLakeside(Workshop& a_rShop)
{
    Stage& rStage = a_rShop.m_Stage;
    Dice dice(13);
    AddSpectators(rStage, dice);
    AddLanterns(rStage);
    AddPrizeLamps(rStage);
    AddCamp(rStage);
    AddWayHome(rStage);
    AddWaterfront(rStage, dice);
}
