#include "sample/props/BonusModels.h"

#include "game/CKQ4GameManager.h"
#include "sample/props/Palette.h"

namespace
{
constexpr Finish k_Rim = {Stuff::Glow, Rgb(0xE09830)}, k_Face = {Stuff::Glow, Rgb(0xF8CC50)};

// Upright, with a clover on both sides.
Model MakePenny()
{
    constexpr u32 k_ui32Sides = 12;
    constexpr f32 k_fRadius = 0.24f, k_fHalf = 0.035f;
    const auto getRim = [](f32 a_fSide, f32 a_fOut)
    {
        const CKVector3 v = GetBearing(360.0f * a_fSide / f32(k_ui32Sides)) * k_fRadius;
        return CKVector3{v.x, v.z, a_fOut};
    };
    Model penny;
    for (u32 i = 0; i < k_ui32Sides; ++i)
    {
        const f32 side = f32(i), next = f32(i + 1);
        penny.AddTriangle(k_Face, {{{0, 0, k_fHalf}, getRim(next, k_fHalf), getRim(side, k_fHalf)}});
        penny.AddTriangle(k_Face, {{{0, 0, -k_fHalf}, getRim(side, -k_fHalf), getRim(next, -k_fHalf)}});
        penny.AddQuad(k_Rim,
                      {getRim(next, k_fHalf), getRim(next, -k_fHalf), getRim(side, -k_fHalf), getRim(side, k_fHalf)});
    }
    for (const f32 out : {k_fHalf + 0.01f, -k_fHalf - 0.01f})
        for (const CKVector2& v : {CKVector2{0, 0.08f}, {0.075f, -0.02f}, {-0.075f, -0.02f}})
            penny.AddCloth(k_Rim, {CKVector3{v.x, v.y + 0.06f, out},
                                   {v.x - 0.06f, v.y, out},
                                   {v.x, v.y - 0.06f, out},
                                   {v.x + 0.06f, v.y, out}});
    return penny;
}

// A bag that is tied with a golden cord, full to the neck.
Model MakeBag(Tint a_Cloth, const Finish& a_rContent)
{
    const Finish cloth = {Stuff::Plain, a_Cloth};
    Model bag;
    bag.AddTurned(cloth, {}, {{0.0f, -0.26f}, {0.17f, -0.25f}, {0.25f, -0.1f}, {0.19f, 0.05f}, {0.09f, 0.12f}}, 9);
    bag.AddTurned(cloth, {}, {{0.09f, 0.12f}, {0.17f, 0.23f}, {0.13f, 0.22f}}, 9);
    bag.AddTurned(k_Gold, {}, {{0.09f, 0.09f}, {0.12f, 0.12f}, {0.09f, 0.15f}}, 9);
    bag.AddEgg(a_rContent, {0, 0.2f, 0}, {0.12f, 0.07f, 0.12f});
    return bag;
}

Model MakeClover(const Finish& a_rLeaf)
{
    constexpr f32 k_fOut = 0.15f;
    Model clover;
    for (const CKVector2& v : {CKVector2{1, 1}, {-1, 1}, {1, -1}, {-1, -1}})
        clover.AddEgg(a_rLeaf, {v.x * k_fOut, 0.06f + v.y * k_fOut, 0}, {0.15f, 0.15f, 0.05f});
    clover.AddBeam({Stuff::Plain, k_Green}, {0, 0.04f, 0}, {0.08f, -0.34f, 0}, 0.05f);
    return clover;
}

Model MakeApple()
{
    constexpr Finish k_Skin = {Stuff::Plain, k_Red}, k_Leaf = {Stuff::Plain, k_Green};
    Model apple;
    apple.AddTurned(k_Skin, {},
                    {{0.0f, -0.18f}, {0.13f, -0.2f}, {0.25f, -0.04f}, {0.22f, 0.12f}, {0.1f, 0.18f}, {0.0f, 0.13f}},
                    10);
    apple.AddBeam({Stuff::Plain, k_Timber.m_Tint}, {0, 0.1f, 0}, {0.04f, 0.31f, 0}, 0.04f); // drawn in one go
    apple.AddBeam(k_Leaf, {0.03f, 0.25f, 0}, {0.19f, 0.32f, 0.02f}, 0.08f);
    return apple;
}

Model MakeBottle()
{
    constexpr Finish k_Glass = {Stuff::Plain, Rgb(0xB0E0D8)}, k_Fizz = {Stuff::Glow, Rgb(0xF86848)},
                     k_Cork = {Stuff::Plain, Rgb(0xA87848)};
    constexpr CKVector3 k_vFoot = {0, -0.34f, 0};
    Model bottle;
    bottle.AddTurned(k_Fizz, k_vFoot, {{0.12f, 0}, {0.2f, 0.05f}, {0.22f, 0.17f}, {0.17f, 0.3f}}, 12);
    bottle.AddTurned(k_Glass, k_vFoot, {{0.17f, 0.3f}, {0.07f, 0.39f}, {0.06f, 0.52f}, {0.08f, 0.53f}, {0.08f, 0.57f}},
                     12);
    bottle.AddTurned(k_Cork, k_vFoot, {{0.055f, 0.56f}, {0.06f, 0.64f}, {0, 0.65f}}, 8);
    return bottle;
}

// With a lattice over its berries.
Model MakePie()
{
    constexpr Finish k_Crust = {Stuff::Plain, Rgb(0xE0A050)}, k_Berries = {Stuff::Plain, Rgb(0xA82850)};
    Model pie;
    pie.AddTurned(k_Crust, {}, {{0.0f, -0.14f}, {0.2f, -0.14f}, {0.31f, 0.03f}, {0.33f, 0.07f}, {0.26f, 0.08f}}, 12);
    pie.AddTurned(k_Berries, {}, {{0.27f, 0.05f}, {0.15f, 0.12f}, {0.0f, 0.14f}}, 12);
    for (const f32 aside : {-0.13f, 0.0f, 0.13f})
    {
        const f32 reach = 0.27f - 0.5f * std::abs(aside), height = 0.15f - 0.2f * std::abs(aside);
        pie.AddBeam(k_Crust, {-reach, height - 0.03f, aside}, {reach, height - 0.03f, aside}, 0.05f);
        pie.AddBeam(k_Crust, {aside, height, -reach}, {aside, height, reach}, 0.05f);
    }
    return pie;
}

Model MakeHoneyPot()
{
    constexpr Finish k_Clay = {Stuff::Plain, k_Terracotta}, k_Honey = {Stuff::Glow, Rgb(0xF8B028)};
    Model pot;
    pot.AddTurned(k_Clay, {}, {{0.0f, -0.26f}, {0.16f, -0.26f}, {0.25f, -0.08f}, {0.2f, 0.1f}, {0.23f, 0.16f}}, 11);
    pot.AddTurned(k_Honey, {}, {{0.25f, 0.02f}, {0.24f, 0.17f}, {0.12f, 0.22f}, {0.0f, 0.21f}}, 11);
    pot.AddBeam(k_Timber, {0, 0.15f, 0}, {0.16f, 0.42f, 0}, 0.045f);
    return pot;
}
} // namespace

Model MakeBonus(u8 a_ui8Kind)
{
    using Game = CKQ4GameManager;
    switch (a_ui8Kind)
    {
    case Game::k_TenCoins:
        return MakeBag(Rgb(0xA86840), k_Face);
    case Game::k_Triple:
        return MakeClover({Stuff::Plain, Rgb(0x58B858)});
    case Game::k_Tenfold:
        return MakeClover(k_Face);
    case Game::k_HealthPoint:
        return MakeApple();
    case Game::k_Potion:
        return MakeBottle();
    case Game::k_HealthMaximum:
        return MakePie();
    case Game::k_GaugeUpgrade:
        return MakeHoneyPot();
    case Game::k_SpecialItem:
        return MakeBag(k_Blue, k_Linen);
    default:
        return MakePenny();
    }
}
