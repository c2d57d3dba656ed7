#include "authoring/stage/Stuff.h"

#include "authoring/Pictures.h"
#include "authoring/World.h"
#include "authoring/stage/Place.h"
#include "render/TextureIo.h"

namespace
{
constexpr i32 k_i32Size = 256;
constexpr f32 k_fSize = k_i32Size;
constexpr Tint k_White = {1, 1, 1};
constexpr f32 k_fHoleAlpha = 0.6f; // so high that a plant keeps its bulk in the smaller mip maps

CKColour GetGrey(f32 a_fLight)
{
    return ToColour(k_White * a_fLight);
}

f32 GetMottle(i32 a_i32X, i32 a_i32Y)
{
    return GetGrain(a_i32X % k_i32Size, a_i32Y % k_i32Size, k_i32Size) - 0.5f;
}

// A pointed stroke of the brush, from a pixel along a heading: 0 is upwards. It goes on across the picture's edges.
void Dab(gfx::Image& a_rImage, CKVector2 a_vFrom, f32 a_fHeading, f32 a_fLength, f32 a_fWidth, const Tint& a_rTint)
{
    const CKVector3 vAlong = GetBearing(a_fHeading);
    for (f32 along = 0.0f; along < a_fLength; along += 0.7f)
    {
        const f32 share = along / a_fLength;
        const f32 half = a_fWidth * 2.0f * share * (1.0f - share);
        for (f32 across = -half; across < half; across += 0.7f)
        {
            const i32 x = i32(a_vFrom.x + vAlong.x * along + vAlong.z * across + k_fSize);
            const i32 y = i32(a_vFrom.y - vAlong.z * along + vAlong.x * across + k_fSize);
            a_rImage.At(x % k_i32Size, y % k_i32Size) = ToColour(a_rTint * (0.9f + 0.1f * share));
        }
    }
}

gfx::Image PaintDabs(f32 a_fGround, u32 a_ui32Count, f32 a_fLength, f32 a_fWidth, f32 a_fDarkest)
{
    gfx::Image image = Paint(k_i32Size, [&](i32 x, i32 y) { return GetGrey(a_fGround + GetMottle(x, y) * 0.2f); });
    Dice dice(a_ui32Count);
    for (u32 i = 0; i < a_ui32Count; ++i)
    {
        const CKVector2 vFrom = {dice.Roll(0, k_fSize), dice.Roll(0, k_fSize)};
        const f32 heading = dice.Spread(180.0f), size = dice.Roll(0.6f, 1.2f);
        Dab(image, vFrom, heading, a_fLength * size, a_fWidth * size, k_White * dice.Roll(a_fDarkest, 1.05f));
    }
    return image;
}

gfx::Image PaintPlaster()
{
    return Paint(k_i32Size, [](i32 x, i32 y) { return GetGrey(0.95f + GetMottle(x, y) * 0.16f); });
}

gfx::Image PaintWood()
{
    return Paint(k_i32Size,
                 [](i32 x, i32 y)
                 {
                     constexpr i32 k_i32Plank = 32;
                     const f32 own = GetNoise(x / k_i32Plank, 0, 1, k_i32Size);
                     const f32 grain = GetNoise(x * 16 % k_i32Size + x / 16, y, 64, k_i32Size);
                     return GetGrey(x % k_i32Plank < 2 ? 0.55f : 0.72f + own * 0.16f + grain * 0.16f);
                 });
}

// Rounded stones. Each has an alpha of its own, so that a pavement can thin out stone by stone.
gfx::Image PaintStones(i32 a_i32Columns, i32 a_i32Rows, f32 a_fJoint)
{
    const auto getPixel = [=](i32 x, i32 y)
    {
        const f32 u = f32(x * a_i32Columns) / k_fSize, v = f32(y * a_i32Rows) / k_fSize;
        f32 nearest = 9.0f, second = 9.0f, own = 0.0f;
        for (i32 row = i32(v) - 1; row <= i32(v) + 1; ++row)
            for (i32 column = i32(u) - 1; column <= i32(u) + 1; ++column)
            {
                Dice dice(u32((row + a_i32Rows) % a_i32Rows * 64 + (column + a_i32Columns) % a_i32Columns));
                const f32 across = f32(column) + (row & 1 ? 0.25f : 0.75f) + dice.Spread(0.25f) - u;
                const f32 down = f32(row) + 0.5f + dice.Spread(0.2f) - v;
                const f32 distance = std::sqrt(across * across + down * down);
                second = std::min(second, std::max(distance, nearest));
                if (distance < nearest)
                {
                    nearest = distance;
                    own = dice.Roll();
                }
            }
        const f32 inside = Ease(0.02f, 0.2f, second - nearest);
        const Tint stone = MixVector3(Rgb(0xDADCE0), Rgb(0xFFF8EC), own) * (1.04f - 0.14f * nearest);
        return ToColour(MixVector3(k_White * a_fJoint, stone, inside) * (1.0f + GetMottle(x, y) * 0.15f),
                        0.8f + 0.2f * own * inside);
    };
    return Paint(k_i32Size, getPixel);
}

gfx::Image PaintTiles()
{
    return Paint(k_i32Size,
                 [](i32 x, i32 y)
                 {
                     constexpr i32 k_i32Tile = 32;
                     const auto shift = [x](i32 a_i32Row) { return (x + a_i32Row % 2 * k_i32Tile / 2) % k_i32Size; };
                     i32 row = y / k_i32Tile;
                     const f32 across = f32(shift(row) % k_i32Tile) * 2.0f / k_i32Tile - 1.0f;
                     f32 down = f32(y % k_i32Tile) / k_i32Tile + 0.4f * std::pow(std::abs(across), 3.0f);
                     if (down > 1.0f) // beyond its round end, the row below shows
                     {
                         ++row;
                         down -= 1.0f;
                     }
                     const f32 own = GetNoise(shift(row) / k_i32Tile, row % (k_i32Size / k_i32Tile), 1, k_i32Size);
                     return GetGrey((0.8f + 0.2f * own) * (0.6f + 0.4f * Ease(0.0f, 0.45f, down)));
                 });
}

gfx::Image PaintThatch()
{
    gfx::Image image(k_i32Size, k_i32Size, GetGrey(0.7f));
    Dice dice(1);
    for (u32 i = 0; i < 1500; ++i)
    {
        const CKVector2 vFrom = {dice.Roll(0, k_fSize), dice.Roll(0, k_fSize)};
        const f32 heading = 180.0f + dice.Spread(7.0f);
        Dab(image, vFrom, heading, 50.0f, 3.0f, k_White * dice.Roll(0.75f, 1.05f));
    }
    return image;
}

gfx::Image PaintRock()
{
    return Paint(k_i32Size,
                 [](i32 x, i32 y)
                 {
                     const f32 layers = GetNoise(x, y * 6 % k_i32Size, 64, k_i32Size);
                     return GetGrey(0.8f + layers * 0.17f + GetMottle(x, y) * 0.3f);
                 });
}

// Narrow along the fold of its card, from the top left to the bottom right: there it would stand off from the plant.
gfx::Image PaintLeafSpray()
{
    constexpr f32 k_fAlongFold = 60.0f, k_fAcross = 114.0f;
    gfx::Image image(k_i32Size, k_i32Size, ToColour(k_White * 0.85f, k_fHoleAlpha));
    Dice dice(2);
    for (u32 i = 0; i < 170; ++i)
    {
        const CKVector3 v = GetBearing(dice.Spread(180.0f)) * std::sqrt(dice.Roll());
        const CKVector3 vFrom = GetBearing(135.0f) * (v.x * k_fAlongFold) + GetBearing(45.0f) * (v.z * k_fAcross);
        const f32 heading = HeadingAngleFromZ(vFrom) * k_fRadiansToDegrees;
        Dab(image, {k_fSize / 2 + vFrom.x, k_fSize / 2 - vFrom.z}, heading + dice.Spread(50.0f), 32.0f, 19.0f,
            k_White * dice.Roll(0.78f, 1.08f));
    }
    return image;
}

// Stalks that fan out from the lower edge. The function is told where each ends, and its heading.
template <class Function>
gfx::Image PaintStalks(const Tint& a_rTint, u32 a_ui32Count, f32 a_fWidth, f32 a_fFan, Function a_Crown)
{
    gfx::Image image(k_i32Size, k_i32Size, ToColour(a_rTint * 0.9f, k_fHoleAlpha));
    Dice dice(a_ui32Count);
    for (u32 i = 0; i < a_ui32Count; ++i)
    {
        const f32 side = dice.Spread(1.0f), length = dice.Roll(110.0f, 190.0f);
        const f32 heading = side * a_fFan + dice.Spread(5.0f);
        const CKVector2 vFoot = {k_fSize / 2 + side * (95.0f - 2.6f * a_fFan), k_fSize - 3.0f};
        Dab(image, vFoot, heading, length * 1.15f, a_fWidth, a_rTint * dice.Roll(0.8f, 1.05f));
        const CKVector3 vStalk = GetBearing(heading) * length;
        a_Crown(image, CKVector2{vFoot.x + vStalk.x, vFoot.y - vStalk.z}, heading, dice);
    }
    return image;
}

gfx::Image PaintGrass()
{
    return PaintStalks(k_White, 22, 12.0f, 24.0f, [](gfx::Image&, CKVector2, f32, Dice&) {});
}

gfx::Image PaintWheat()
{
    return PaintStalks(Rgb(0xE0DCC0), 60, 5.0f, 4.0f,
                       [](gfx::Image& r, CKVector2 a_vTop, f32 a_fHeading, Dice& a_rDice)
                       { Dab(r, a_vTop, a_fHeading * 2.0f, 46.0f, 12.0f, k_White * a_rDice.Roll(0.92f, 1.1f)); });
}

constexpr Tint k_Stalk = Rgb(0x6FA040);

gfx::Image PaintFlowers(const Tint& a_rPetals, const Tint& a_rHeart, u32 a_ui32Petals)
{
    const auto addBloom = [&](gfx::Image& r, CKVector2 a_vTop, f32, Dice& a_rDice)
    {
        for (u32 i = 0; i < a_ui32Petals; ++i)
            Dab(r, a_vTop, 360.0f * f32(i) / f32(a_ui32Petals), 22.0f, 100.0f / f32(a_ui32Petals),
                a_rPetals * a_rDice.Roll(0.9f, 1.1f));
        Dab(r, {a_vTop.x, a_vTop.y + 6.0f}, 0.0f, 12.0f, 12.0f, a_rHeart);
    };
    return PaintStalks(k_Stalk, 9 + a_ui32Petals / 2, 8.0f, 19.0f, addBloom);
}

gfx::Image PaintLupins()
{
    const auto addSpike = [](gfx::Image& r, CKVector2 a_vTop, f32 a_fHeading, Dice& a_rDice)
    {
        const Tint bloom = MixVector3(Rgb(0x8468E0), Rgb(0xC89CF0), a_rDice.Roll());
        Dab(r, {a_vTop.x, a_vTop.y + 30.0f}, a_fHeading * 0.5f, 84.0f, 20.0f, bloom);
    };
    return PaintStalks(k_Stalk, 20, 9.0f, 15.0f, addSpike);
}

struct Recipe
{
    const char* m_szName;
    f32 m_fMetres;
    gfx::Image (*m_pPaint)();
};
constexpr Recipe k_aRecipes[std::size_t(Stuff::Count)] = {
    {nullptr, 1.0f, nullptr},
    {nullptr, 1.0f, nullptr},
    {"plaster", 3.0f, PaintPlaster},
    {"wood", 2.0f, PaintWood},
    {"stones", 2.4f, [] { return PaintStones(5, 8, 0.62f); }},
    {"tiles", 2.6f, PaintTiles},
    {"thatch", 2.5f, PaintThatch},
    {"rock", 4.0f, PaintRock},
    {"foliage", 2.2f, [] { return PaintDabs(0.68f, 420, 30.0f, 16.0f, 0.72f); }},
    {"leaves", 1.0f, PaintLeafSpray},
    {"grass", 1.0f, PaintGrass},
    {"wheat", 1.0f, PaintWheat},
    {"poppies", 1.0f, [] { return PaintFlowers(Rgb(0xF03C28), Rgb(0x402020), 5); }},
    {"daisies", 1.0f, [] { return PaintFlowers(k_White, Rgb(0xFFC828), 9); }},
    {"lupins", 1.0f, PaintLupins},
    {"soil", 4.0f, [] { return PaintDabs(0.92f, 2600, 9.0f, 4.0f, 0.84f); }},
    {"cobbles", 3.4f, [] { return PaintStones(10, 10, 0.66f); }},
};
} // namespace

void AddStuffTextures(SampleLevel& a_rLevel)
{
    for (const Recipe& rRecipe : k_aRecipes)
        if (rRecipe.m_szName)
            a_rLevel.AddTexture(rRecipe.m_szName, rRecipe.m_pPaint());
}

gfx::Ref<gfx::Texture> GetTexture(Stuff a_eStuff)
{
    const char* szName = k_aRecipes[std::size_t(a_eStuff)].m_szName;
    return szName ? FindTextureByName(szName) : nullptr;
}

f32 GetTextureSize(Stuff a_eStuff)
{
    return k_aRecipes[std::size_t(a_eStuff)].m_fMetres;
}
