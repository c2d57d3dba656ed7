#include "sample/levels/arena/Arena.h"

#include "authoring/stage/Lake.h"
#include "render/CSGRootNode.h"
#include "sample/levels/Levels.h"
#include "sample/props/Festival.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "sample/props/Particles.h"
#include "sample/props/Plants.h"
#include "sample/props/Signs.h"

namespace
{
constexpr CKVector2 k_vHalf = {21.0f, 10.0f}; // of the sand
constexpr f32 k_fLevel = 0.9f;
constexpr f32 k_fShore = 12.5f;

class Arena
{
public:
    explicit Arena(Workshop& a_rShop) : m_rShop(a_rShop) {}

    void AddSand();
    void AddStands();
    void AddLanterns();
    void AddCamp();
    void AddWaterfront();
    void AddTrees();

private:
    void AddStand(f32 a_fX, u32 a_ui32Abreast);

    Workshop& m_rShop;
    Stage& m_rStage = m_rShop.m_Stage;
    Dice m_Dice{71};
};

// Sand, with a line of planks to start from at either end, and a ring of them in the middle.
void Arena::AddSand()
{
    constexpr f32 k_fRing = 4.6f;
    m_rStage.m_Ground.AddPatch({.m_Place = m_rStage.m_Land.Drop(Place()),
                                .m_vSize = k_vHalf * 2.0f,
                                .m_Tint = Rgb(0xE8CC94),
                                .m_fRounding = 5.0f});
    const auto addPlank = [&](const CKVector3& a_vMiddle, f32 a_fHeading, f32 a_fLength)
    {
        Model plank;
        plank.AddBox(k_Linen, {0, -0.1f, 0}, {a_fLength, 0.13f, 0.16f});
        m_rStage.Put(plank, {a_vMiddle, a_fHeading});
    };
    for (const f32 x : {-15.0f, 15.0f})
        for (f32 z = -6.0f; z <= 6.0f; z += 1.5f)
            addPlank({x, 0, z}, 90.0f, 1.46f);
    for (f32 turn = 0.0f; turn < 360.0f; turn += 15.0f)
        addPlank(GetBearing(turn) * k_fRing, turn, 1.1f);
}

void Arena::AddStand(f32 a_fX, u32 a_ui32Abreast)
{
    constexpr u32 k_ui32Steps = 3;
    constexpr f32 k_fElbowRoom = 0.95f;
    const Place stand = m_rStage.Put(MakeStand(k_fElbowRoom * (f32(a_ui32Abreast) + 0.6f), k_ui32Steps),
                                     {{a_fX, 0, -k_vHalf.y - 1.6f}});
    std::vector<Place> aPlaces;
    for (u32 step = 0; step < k_ui32Steps; ++step)
        for (u32 i = 0; i < a_ui32Abreast; ++i)
        {
            const f32 x = (f32(i) - f32(a_ui32Abreast - 1) * 0.5f + (step % 2 ? 0.2f : -0.2f)) * k_fElbowRoom;
            const CKVector3 vFeet = k_vStandStep * f32(step) + CKVector3{x, k_vStandStep.y, 0};
            aPlaces.push_back({stand.ToWorld(vFeet), stand.m_fHeading + m_Dice.Spread(25.0f)});
        }
    AddCrowd(m_rStage.m_rLevel, *m_rStage.m_rLevel.m_pSceneRoot, aPlaces);
}

void Arena::AddStands()
{
    AddStand(-6.5f, 7);
    AddStand(6.5f, 7);
}

// Along the shore, on poles with flags; none hangs where the players are seen from.
void Arena::AddLanterns()
{
    constexpr f32 k_fHeight = 4.6f;
    std::vector<CKVector3> avTies;
    const CKVector2 vHalf = k_vHalf + CKVector2{1.0f, 1.0f};
    for (const CKVector2 vCorner : {CKVector2{-1, -1}, {-1, 1}, {-0.33f, 1}, {0.33f, 1}, {1, 1}})
        avTies.push_back(m_rStage
                             .Put(MakeFlagpole(k_fHeight + 0.8f, k_aFeastColours[avTies.size() % 5]),
                                  {{vCorner.x * vHalf.x, 0, vCorner.y * vHalf.y}})
                             .ToWorld({0, k_fHeight, 0}));
    for (std::size_t i = 0; i + 1 < avTies.size(); ++i)
        m_rStage.Put(MakeLanternString(avTies[i], avTies[i + 1]));
    std::vector<CKVector3> avLamps;
    for (const f32 x : {-14.0f, 0.0f, 14.0f})
    {
        const CKVector3 vHook = PutLampPost(m_rStage, {{x, 0, -k_vHalf.y - 0.6f}});
        Model lantern;
        lantern.Add(MakeLantern(Rgb(0xFFDC88)), Place{vHook});
        m_rStage.Put(std::move(lantern));
        avLamps.push_back(vHook - k_vUpwards * 0.35f);
    }
    AddLampGlow(m_rStage.m_rLevel, *m_rStage.m_rLevel.m_pSceneRoot, avLamps, {255, 196, 104, 255}, 1.5f);
}

void Arena::AddCamp()
{
    const Place hearth = m_rStage.m_Land.Drop(Place{{-27.0f, 0, -5.0f}});
    m_rStage.m_Ground.AddPatch({hearth, {6, 6}, Rgb(0xB89C70), 3});
    m_rStage.Adopt(*AddFire(m_rStage.m_rLevel, *m_rStage.m_rLevel.m_pSceneRoot, hearth.m_vPoint), 0.8f, 0.8f);
    for (const f32 turn : {110.0f, 230.0f})
        m_rStage.Put(MakeBench(), hearth.Around(turn, 2.3f));
    m_rStage.Put(MakeTent(k_Blue), Place{{-31.0f, 0, -11.0f}, 50}, 1.15f);
    m_rStage.Put(MakeTent(k_Yellow), Place{{-25.0f, 0, -14.0f}, 15});
    m_rStage.Put(MakeTent(k_Red), Place{{26.0f, 0, -12.0f}, -30}, 1.1f);
    m_rStage.Put(MakeTent(k_Green), Place{{32.0f, 0, -6.0f}, -65});
    m_rStage.Put(MakeStall(k_Yellow, m_Dice), Place{{25.5f, 0, 2.0f}, -90});
    m_rStage.Put(MakeStall(k_Red, m_Dice), Place{{-25.5f, 0, 3.5f}, 90});
    for (const f32 x : {-18.5f, 18.5f})
    {
        m_rStage.Put(MakeHaystack(), {{x, 0, -8.2f}});
        m_rStage.Put(MakeBarrel(), {{x * 0.9f, 0, -8.9f}});
    }
}

void Arena::AddWaterfront()
{
    Model jetty;
    jetty.Add(MakeJetty(9.0f), Place{{-9.0f, k_fLevel - 0.2f, k_fShore - 1.0f}});
    m_rStage.Put(std::move(jetty));
    for (u32 i = 0; i < 900; ++i) // reeds
    {
        const Place place = m_rStage.m_Land.Drop(
            Place{{m_Dice.Spread(45.0f), 0, m_Dice.Roll(k_fShore - 3.0f, k_fShore + 6.0f)}, m_Dice.Spread(90.0f)});
        const CKVector3& v = place.m_vPoint;
        if (std::abs(v.y - Land::k_fWaterLevel) < 0.25f && GetSwell(v.x / 5.0f, v.z / 5.0f) > 0.05f)
            m_rStage.Put(MakeTuft({Stuff::Wheat, Rgb(0x98B050)}, 1.1f, 1.4f), place, m_Dice.Roll(0.7f, 1.2f));
    }
    AddCircler(m_rStage, MakeBoat(k_Red), {{8, 0, 36}}, 10.0f, 1.2f);
    AddCircler(m_rStage, MakeBoat(k_Yellow), {{-34, 0, 62}, 140}, 18.0f, 1.5f);
    AddCircler(m_rStage, MakeBalloon(), {{-62, 24, 40}}, 14.0f, 0.7f);
}

// A wood behind the stands, thick enough to hide where the land ends.
void Arena::AddTrees()
{
    for (u32 i = 0; i < 900; ++i)
    {
        const bool bNear = i < 150;
        const Place place = Place{{}, m_Dice.Roll(0.0f, 360.0f)}.At(
            0, m_Dice.Roll(bNear ? 24.0f : 60.0f, bNear ? 60.0f : 240.0f), m_Dice.Spread(180.0f));
        const CKVector3& v = place.m_vPoint;
        const bool bWooded = GetSwell(v.x / 22.0f, v.z / 22.0f) > (bNear ? -0.25f : 0.0f);
        if (!bWooded || v.z > k_fShore - 9.0f || m_rStage.m_Land.GetLeeway(v) > -3.0f ||
            m_rStage.m_Land.GetHeight(v) < 0.6f)
            continue;
        if (!bNear)
            m_rStage.Put(MakeFarTree(m_Dice), place, m_Dice.Roll(0.7f, 1.3f));
        else if (m_rStage.IsFree(v, 2.5f))
            m_rStage.Put(m_Dice.OneIn(4) ? MakePoplar(m_Dice) : MakeOak(m_Dice.Pick(k_aSummerLeaves), m_Dice, true),
                         place, m_Dice.Roll(0.8f, 1.2f));
    }
}
} // namespace

// Level where people play, hills on one side, the lake on the other.
Setting MakeShore()
{
    constexpr Hour k_Evening = {{0.62f, 0.3f, 0.72f}, {0.92f, 0.56f, 0.22f}, {0.6f, 0.58f, 0.8f}, Rgb(0xF6CCA4)};
    const auto getKnot = [](const CKVector3& a_vPoint) -> Land::Knot
    {
        const f32 bays = 2.2f * GetRoughness(a_vPoint, 24.0f, 2) * Ease(16.0f, 30.0f, std::abs(a_vPoint.x));
        const f32 shore = k_fShore + 0.0009f * a_vPoint.x * a_vPoint.x + bays - a_vPoint.z; // below 0 in the water
        const f32 inland =
            std::hypot(std::max(std::abs(a_vPoint.x) - 30.0f, 0.0f), std::max(-a_vPoint.z - 15.0f, 0.0f));
        const f32 rolling = Ease(0.0f, 40.0f, inland) * (7.0f + 5.0f * GetRoughness(a_vPoint, 25.0f, 2));
        const f32 dry = k_fLevel + rolling * Ease(0.0f, 25.0f, shore) + std::max(GetFarHills(a_vPoint), -0.5f);
        const f32 height = std::min(dry, std::max(shore * 0.24f, -4.0f));
        const f32 leeway = std::min(k_vHalf.x + 0.6f - std::abs(a_vPoint.x), k_vHalf.y + 0.6f - std::abs(a_vPoint.z));
        return {.m_fHeight = height, .m_fLeeway = leeway};
    };
    return {Land(getKnot), k_Evening};
}

void FillArena(World& a_rWorld, SampleLevel& a_rLevel)
{
    Workshop shop(a_rWorld, a_rLevel, MakeShore());
    AddEventPlaces(a_rWorld, shop);
    Arena arena(shop);
    arena.AddSand();
    arena.AddStands();
    arena.AddLanterns();
    arena.AddCamp();
    arena.AddWaterfront();
    arena.AddTrees();
    shop.Finish();
    AddLake(a_rLevel, shop.m_Stage.m_Land, {{0, 0, 0}}, shop.m_Stage.m_Setting.m_Hour.m_vToSun);
    AddArenaScripts(a_rWorld, a_rLevel);
    shop.m_Sounds.AddMusic(ComposeWaltz(), {{}, 500.0f}); // everywhere
}
