#include "sample/props/Furniture.h"

#include "sample/props/Layout.h"
#include "sample/props/Wheel.h"

namespace
{
constexpr f32 k_fLow = 0.85f; // what is solid only so high stops feet, and doesn't bother the camera
constexpr CKVector3 k_vDownwind = {-0.96f, 0.0f, 0.27f};

CKVector3 GetHangingPoint(const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fShare)
{
    const f32 sag = 0.28f * DistanceVector3(a_vFrom, a_vTo) * a_fShare * (1.0f - a_fShare);
    return MixVector3(a_vFrom, a_vTo, a_fShare) - k_vUpwards * sag;
}

// A cord in pieces about so long. The function hangs something from each, and is told its ends and a colour.
template <class Function>
Model MakeGarland(const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fPiece, Function a_Hang)
{
    constexpr CKVector3 k_vCord = {0.0f, 0.025f, 0.0f};
    const u32 pieces = u32(DistanceVector3(a_vFrom, a_vTo) / a_fPiece);
    Model garland;
    for (u32 i = 0; i < pieces; ++i)
    {
        const CKVector3 a = GetHangingPoint(a_vFrom, a_vTo, f32(i) / f32(pieces));
        const CKVector3 b = GetHangingPoint(a_vFrom, a_vTo, f32(i + 1) / f32(pieces));
        garland.AddCloth(k_Timber, {a + k_vCord, a, b, b + k_vCord});
        a_Hang(garland, a, b, k_aFeastColours[i % std::size(k_aFeastColours)]);
    }
    return garland;
}

// The light shines through it, so that both sides are bright.
void AddPennant(Model& a_rModel, const Tint& a_rCloth, const CKVector3& a, const CKVector3& b, const CKVector3& a_vTip)
{
    a_rModel.AddTriangle({{}, a_rCloth}, {a_vTip, a, b});
    a_rModel.AddTriangle({{}, a_rCloth}, {a_vTip, b, a});
    for (Model::Vertex& rVertex : std::span(a_rModel.m_Parts[Stuff::Plain].m_aVertices).last(6))
        rVertex.m_vNormal = k_vUpwards;
}

Finish GetStripe(const Tint& a_rStripes, u32 a_ui32Number)
{
    return a_ui32Number % 2 ? k_Linen : Finish{{}, a_rStripes};
}

// From the middle of its high edge to that of its low one, which has a scalloped hem.
void AddAwning(Model& a_rModel, const Tint& a_rStripes, const CKVector3& a_vHigh, const CKVector3& a_vLow, f32 a_fWidth)
{
    const u32 stripes = u32(a_fWidth / 0.9f) * 2 + 1;
    const CKVector3 vStripe = {a_fWidth / f32(stripes), 0, 0}, vHem = {0, -0.16f, 0};
    for (u32 i = 0; i < stripes; ++i)
    {
        const CKVector3 vShift = vStripe * (f32(i) - f32(stripes) * 0.5f), a = a_vLow + vShift, b = a + vStripe;
        const Finish cloth = GetStripe(a_rStripes, i);
        a_rModel.AddCloth(cloth, {a_vHigh + vShift, a, b, a_vHigh + vShift + vStripe});
        a_rModel.AddCloth(cloth, {a, a + vHem * 1.7f + vStripe * 0.22f, b + vHem * 1.7f - vStripe * 0.22f, b});
    }
}

// Turned like Model::AddTurned, in gores of two colours.
void AddGores(Model& a_rModel, const Finish& a_rA, const Finish& a_rB, const std::vector<Model::Ring>& a_raOutline)
{
    constexpr u32 k_ui32Gores = 16;
    const auto turn = [](const Model::Ring& a_rRing, u32 a_ui32Seam)
    { return GetBearing(360.0f * f32(a_ui32Seam) / k_ui32Gores) * a_rRing.m_fRadius + k_vUpwards * a_rRing.m_fHeight; };
    for (u32 i = 0; i < k_ui32Gores; ++i)
        for (auto low = a_raOutline.begin(), high = low + 1; high != a_raOutline.end(); low = high++)
            a_rModel.AddQuad(i % 2 ? a_rA : a_rB,
                             {turn(*high, i), turn(*low, i), turn(*low, i + 1), turn(*high, i + 1)});
}
} // namespace

void AddWheel(Model& a_rModel, const CKVector3& a_vHub, f32 a_fRadius)
{
    const auto getRim = [&](f32 a_fAngle) {
        return a_vHub + CKVector3{0, GetBearing(a_fAngle).x, GetBearing(a_fAngle).z} * a_fRadius;
    };
    for (f32 angle = 0.0f; angle < 360.0f; angle += 36.0f)
    {
        a_rModel.AddBeam(k_Timber, getRim(angle - 2.0f), getRim(angle + 38.0f), 0.1f);
        if (angle < 180.0f)
            a_rModel.AddBeam(k_Planks, getRim(angle), getRim(angle + 180.0f), 0.05f);
    }
}

Model MakeStall(const Tint& a_rStripes, Dice& a_rDice)
{
    constexpr Tint k_aWares[] = {Rgb(0xE03828), Rgb(0xF89828), Rgb(0x90C040), Rgb(0xF8D848), Rgb(0x884898)};
    constexpr f32 k_fCounter = 0.8f, k_fRidge = 2.9f;
    Model stall;
    stall.AddBox(k_Planks, {0, -0.3f, 0.35f}, {2.6f, k_fCounter + 0.3f, 0.9f});
    stall.AddSolidBox({}, {2.8f, k_fRidge, 1.8f});
    for (f32 x : {-1.3f, 1.3f})
        for (f32 z : {-0.8f, 0.8f})
            stall.AddBeam(k_Timber, {x, -0.3f, z}, {x, 2.3f, z}, 0.1f);
    for (f32 z : {-1.1f, 1.25f})
        AddAwning(stall, a_rStripes, {0, k_fRidge, 0}, {0, 2.15f, z}, 3.1f);
    for (f32 x : {-0.85f, 0.0f, 0.85f})
    {
        stall.AddBox(k_Timber, {x, k_fCounter, 0.4f}, {0.74f, 0.1f, 0.66f});
        const Finish ware = {{}, a_rDice.Pick(k_aWares)};
        for (u32 i = 0; i < 6; ++i)
            stall.AddEgg(ware,
                         CKVector3{x, k_fCounter + (i ? 0.17f : 0.31f), 0.4f} +
                             GetBearing(72.0f * f32(i)) * (i ? 0.21f : 0.0f),
                         {0.13f, 0.13f, 0.13f}, 5);
    }
    stall.Add(MakeLantern(k_Candlelight), Place{{0, 2.65f, 0.5f}}.GetMatrix(0.7f));
    return stall;
}

// Gloves, a straw man's head and scrolls lie on its counter, under a shield with a star.
Model MakeFightersStall()
{
    constexpr Tint k_Plum = Rgb(0x8C3C68);
    constexpr f32 k_fCounter = 0.85f, k_fRidge = 3.3f, k_fHalfWidth = 1.75f;
    Model stall;
    stall.AddBox(k_Planks, {0, -0.3f, 0.55f}, {3.3f, k_fCounter + 0.2f, 0.7f});
    stall.AddBox(k_Timber, {0, k_fCounter - 0.1f, 0.6f}, {3.5f, 0.1f, 0.95f});
    stall.AddCloth({{}, k_Plum},
                   {{{-1.5f, 0.75f, 1.06f}, {-1.5f, 0.2f, 1.0f}, {1.5f, 0.2f, 1.0f}, {1.5f, 0.75f, 1.06f}}});
    for (f32 x : {-1.0f, 0.0f, 1.0f})
        stall.AddQuad(k_Gold,
                      {{{x, 0.66f, 1.08f}, {x - 0.13f, 0.47f, 1.07f}, {x, 0.28f, 1.05f}, {x + 0.13f, 0.47f, 1.07f}}});
    for (f32 x : {-k_fHalfWidth, k_fHalfWidth})
        for (f32 z : {-1.1f, 1.05f})
            stall.AddBeam(k_Timber, {x, -0.3f, z}, {x, 2.6f, z}, 0.13f);
    for (f32 z : {-1.4f, 1.5f})
        AddAwning(stall, k_Plum, {0, k_fRidge, 0}, {0, 2.45f, z}, 4.0f);
    stall.Add(MakeLantern(k_Candlelight), Place{{0, 3.0f, 0.5f}}.GetMatrix(0.7f));
    stall.AddBox(k_Planks, {0, 0.9f, -1.12f}, {3.4f, 1.1f, 0.06f}); // a board behind, with what hangs there
    stall.AddSolidBox({0, 0, 0.05f}, {3.7f, k_fRidge, 2.3f});

    for (const auto& [x, colour] : {std::pair(-1.2f, k_Red), {-0.8f, k_Red}, {1.05f, k_Blue}, {1.4f, k_Blue}})
    {
        stall.AddEgg({{}, colour}, {x, k_fCounter + 0.17f, 0.72f}, {0.17f, 0.17f, 0.21f});
        stall.AddEgg({{}, colour}, {x + 0.13f, k_fCounter + 0.15f, 0.62f}, {0.08f, 0.08f, 0.12f}, 5);
        stall.AddEgg(k_Linen, {x, k_fCounter + 0.13f, 0.46f}, {0.13f, 0.12f, 0.08f}, 6);
    }
    stall.AddEgg(k_Straw, {0.3f, k_fCounter + 0.24f, 0.65f}, {0.22f, 0.26f, 0.22f});
    stall.AddTurned({{}, k_Plum}, {0.3f, k_fCounter + 0.38f, 0.65f},
                    {{0.42f, 0}, {0.42f, 0.04f}, {0.2f, 0.07f}, {0.16f, 0.3f}, {0, 0.31f}});
    for (f32 x : {0.22f, 0.38f})
        stall.AddEgg(k_Iron, {x, k_fCounter + 0.27f, 0.86f}, {0.035f, 0.045f, 0.02f}, 5);
    for (u32 i = 0; i < 5; ++i)
    {
        const f32 x = -0.42f + 0.13f * f32(i % 3) + 0.065f * f32(i / 3), y = k_fCounter + 0.06f + 0.11f * f32(i / 3);
        stall.AddBeam(k_Linen, {x, y, 0.4f}, {x, y, 0.95f}, 0.11f);
        stall.AddBeam({{}, k_Red}, {x, y, 0.65f}, {x, y, 0.7f}, 0.125f);
    }

    // The shield looks over the ridge.
    const CKVector3 vShield = {0, k_fRidge + 0.25f, 0.2f};
    const auto getRim = [&](f32 a_fTurn, f32 a_fRadius, f32 a_fAhead) {
        return vShield + CKVector3{GetBearing(a_fTurn).x * a_fRadius, GetBearing(a_fTurn).z * a_fRadius, a_fAhead};
    };
    stall.AddBeam(k_Timber, {0, k_fRidge - 0.4f, 0.1f}, vShield + CKVector3{0, 0.3f, -0.06f}, 0.12f);
    for (f32 turn = 0.0f; turn < 360.0f; turn += 36.0f)
    {
        stall.AddCloth(k_Timber,
                       {{vShield, getRim(turn, 0.62f, 0), getRim(turn + 18, 0.62f, 0), getRim(turn + 36, 0.62f, 0)}});
        const f32 inner = std::fmod(turn, 72.0f) < 1.0f ? 0.5f : 0.2f;
        stall.AddCloth(k_Gold, {{vShield + CKVector3{0, 0, 0.07f}, getRim(turn, inner, 0.03f),
                                 getRim(turn + 18, 0.33f, 0.03f), getRim(turn + 36, 0.7f - inner, 0.03f)}});
    }
    return stall;
}

Model MakeBarrel()
{
    Model barrel;
    barrel.AddTurned(k_Planks, {}, {{0.3f, -0.1f}, {0.39f, 0.25f}, {0.39f, 0.6f}, {0.32f, 0.88f}, {0, 0.86f}}, 8);
    for (f32 height : {0.22f, 0.58f})
        barrel.AddTurned(k_Iron, {}, {{0.405f, height}, {0.405f, height + 0.06f}}, 8);
    barrel.AddSolidPost({}, 0.42f, k_fLow);
    return barrel;
}

Model MakeCrates()
{
    Model crate, crates;
    crate.AddBox(k_Planks, {}, {0.7f, 0.62f, 0.7f});
    for (f32 height : {0.0f, 0.55f})
        crate.AddBox(k_Timber, {0, height, 0}, {0.74f, 0.09f, 0.74f});
    for (const Place& rPlace : {Place{{-0.4f, 0, 0}, 5.0f}, {{0.42f, 0, 0.05f}, -10.0f}, {{-0.1f, 0.64f, 0}, 25.0f}})
        crates.Add(crate, rPlace);
    crates.AddSolidBox({}, {1.6f, k_fLow, 0.85f});
    return crates;
}

Model MakeOpenChest()
{
    constexpr f32 k_fWidth = 1.1f, k_fDepth = 0.65f, k_fHeight = 0.55f, k_fThick = 0.08f;
    Model chest;
    for (const f32 side : {-0.5f, 0.5f})
    {
        chest.AddBox(k_Planks, {0, 0, side * k_fDepth}, {k_fWidth, k_fHeight, k_fThick});
        chest.AddBox(k_Planks, {side * k_fWidth, 0, 0}, {k_fThick, k_fHeight, k_fDepth});
        chest.AddBox(k_Iron, {side * 0.6f * k_fWidth, 0, 0}, {0.1f, k_fHeight + 0.01f, k_fDepth + 0.11f});
    }
    const CKVector3 vHinge = {0, k_fHeight, -0.5f * k_fDepth - 0.06f}; // the open lid leans back
    chest.AddBeam(k_Planks, vHinge, vHinge + CKVector3{0, 0.5f, -0.2f}, 0.08f);
    const CKVector3 vSide = {0.5f * k_fWidth, 0, 0}, vUp = {0, 0.52f, -0.22f};
    chest.AddCloth(k_Planks, {vHinge - vSide, vHinge + vSide, vHinge + vSide + vUp, vHinge - vSide + vUp});
    chest.AddBox(k_Straw, {}, {k_fWidth, 0.7f * k_fHeight, k_fDepth});
    chest.AddSolidBox({}, {k_fWidth + 0.1f, k_fLow, k_fDepth + 0.1f});
    return chest;
}

Model MakeBench()
{
    Model bench;
    bench.AddBox(k_Planks, {0, 0.4f, 0}, {1.7f, 0.08f, 0.45f});
    bench.AddBox(k_Planks, {0, 0.65f, -0.24f}, {1.7f, 0.24f, 0.06f});
    for (f32 x : {-0.65f, 0.65f})
    {
        bench.AddBox(k_Timber, {x, -0.2f, 0}, {0.1f, 0.6f, 0.38f});
        bench.AddBeam(k_Timber, {x, -0.2f, -0.3f}, {x, 0.9f, -0.3f}, 0.08f);
    }
    bench.AddSolidBox({}, {1.7f, k_fLow, 0.6f});
    return bench;
}

Model MakeCart()
{
    Model cart;
    cart.AddBox(k_Planks, {0, 0.6f, 0}, {1.3f, 0.45f, 2.2f});
    cart.AddEgg(k_Straw, {0, 1.15f, 0}, {0.8f, 0.7f, 1.25f}, 9);
    for (f32 side : {-1.0f, 1.0f})
    {
        AddWheel(cart, {side * 0.76f, 0.56f, -0.15f}, 0.54f);
        cart.AddBeam(k_Timber, {side * 0.5f, 0.7f, 0.8f}, {side * 0.4f, 0, 2.3f}, 0.09f);
    }
    cart.AddSolidBox({0, 0, 0.4f}, {1.7f, 1.5f, 3.2f});
    return cart;
}

Model MakeHaystack()
{
    Model stack;
    stack.AddTurned(k_Straw, {}, {{1.05f, -0.4f}, {1.2f, 0.5f}, {1.0f, 1.3f}, {0.55f, 1.95f}, {0, 2.25f}});
    stack.AddBeam(k_Timber, {0, 2.0f, 0}, {0.05f, 2.8f, 0}, 0.07f);
    stack.AddSolidPost({}, 1.2f, 1.8f);
    return stack;
}

Model MakeFence(const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    Model fence, outline;
    fence.AddBeam(k_Planks, a_vFrom - k_vUpwards * 0.3f, a_vFrom + k_vUpwards * 1.05f, 0.14f);
    const f32 length = DistanceXZ(a_vFrom, a_vTo);
    if (length == 0.0f)
        return fence;
    for (f32 height : {0.42f, 0.82f})
        fence.AddBeam(k_Planks, a_vFrom + k_vUpwards * height, a_vTo + k_vUpwards * (height + 0.04f), 0.085f);
    outline.AddSolidBox({}, {0.2f, k_fLow, length});
    fence.Add(outline, Place{(a_vFrom + a_vTo) * 0.5f}.Facing(a_vTo));
    return fence;
}

Model MakeRopeBridge(const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    const CKVector3 vSide = GetUnit(CrossVector3(a_vTo - a_vFrom, k_vUpwards)) * 0.7f;
    const auto layPlank = [&](Model& r, const CKVector3& a, const CKVector3& b, const Tint&)
    {
        const CKVector3 vEnd = MixVector3(a, b, 0.8f);
        r.AddCloth(k_Planks, {a - vSide, a + vSide, vEnd + vSide, vEnd - vSide});
    };
    Model bridge = MakeGarland(a_vFrom, a_vTo, 0.45f, layPlank);
    for (const CKVector3& vShift : {vSide, -vSide})
    {
        bridge.Add(MakeBunting(a_vFrom + k_vUpwards, a_vTo + k_vUpwards), Place{vShift});
        for (const CKVector3& vPost : {a_vFrom + vShift, a_vTo + vShift})
            bridge.AddBeam(k_Timber, vPost - k_vUpwards * 2.0f, vPost + k_vUpwards * 1.3f, 0.18f);
    }
    return bridge;
}

Model MakeBunting(const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    return MakeGarland(a_vFrom, a_vTo, 0.5f,
                       [](Model& r, const CKVector3& a, const CKVector3& b, const Tint& a_rCloth)
                       {
                           AddPennant(r, a_rCloth, a, MixVector3(a, b, 0.8f),
                                      MixVector3(a, b, 0.4f) - k_vUpwards * 0.46f + k_vDownwind * 0.1f);
                       });
}

Model MakeLanternString(const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    const auto hang = [](Model& r, const CKVector3& a, const CKVector3& b, const Tint& a_rPaper)
    {
        Model lantern;
        lantern.AddEgg({Stuff::Glow, a_rPaper * 1.1f}, {0, -0.19f, 0}, {0.17f, 0.19f, 0.17f});
        for (Model::Vertex& rVertex : lantern.m_Parts[Stuff::Glow].m_aVertices) // the candle shines through
            rVertex.m_Tint += Rgb(0x504820) * (1.0f - std::abs(rVertex.m_vNormal.y));
        lantern.m_aLamps = {{{0, -0.19f, 0}, 0.42f}}; // apart, or a string seen lengthwise burns out
        r.Add(lantern, Place{(a + b) * 0.5f});
    };
    return MakeGarland(a_vFrom, a_vTo, 0.85f, hang);
}

Model MakeBanner(const Tint& a_rCloth)
{
    Model banner;
    banner.AddBeam(k_Timber, {-0.55f, 0, 0}, {0.55f, 0, 0}, 0.07f);
    banner.AddQuad({{}, a_rCloth}, {{{-0.45f, 0, 0}, {-0.45f, -1.8f, 0}, {0.45f, -1.8f, 0}, {0.45f, 0, 0}}});
    banner.AddTriangle({{}, a_rCloth}, {{{0, -2.25f, 0}, {0.45f, -1.8f, 0}, {-0.45f, -1.8f, 0}}});
    banner.AddQuad(k_Gold, {{{0, -0.55f, 0.02f}, {-0.27f, -0.95f, 0.02f}, {0, -1.35f, 0.02f}, {0.27f, -0.95f, 0.02f}}});
    return banner;
}

Model MakeFlagpole(f32 a_fHeight, const Tint& a_rFlag)
{
    const CKVector3 vTop = k_vUpwards * a_fHeight;
    Model pole;
    pole.AddTurned(k_Linen, {}, {{0.08f, -0.4f}, {0.07f, a_fHeight * 0.5f}, {0.05f, a_fHeight}}, 5);
    pole.AddEgg(k_Gold, vTop, {0.1f, 0.1f, 0.1f}, 5);
    AddPennant(pole, a_rFlag, vTop - k_vUpwards * 0.1f, vTop - k_vUpwards * 0.65f,
               vTop + k_vDownwind * 1.3f - k_vUpwards * 0.5f);
    pole.AddSolidPost({}, 0.12f, k_fLow);
    pole.m_avPerches = {vTop + k_vUpwards * 0.1f};
    return GiveWay(std::move(pole)); // nobody uses it
}

Model MakeLampPost()
{
    const CKVector3 vTop = k_vUpwards * k_vLampHook.y;
    Model post;
    post.AddBox(k_Masonry, {0, -0.3f, 0}, {0.34f, 0.7f, 0.34f});
    post.AddBeam(k_Timber, {}, vTop + k_vUpwards * 0.25f, 0.14f);
    post.AddBeam(k_Timber, vTop - CKVector3{0, 0, 0.2f}, k_vLampHook + CKVector3{0, 0, 0.15f}, 0.1f);
    post.AddBeam(k_Timber, vTop - k_vUpwards * 0.55f, MixVector3(vTop, k_vLampHook, 0.6f), 0.07f);
    post.AddSolidPost({}, 0.22f, k_fLow);
    post.m_avPerches = {vTop + k_vUpwards * 0.32f};
    return post;
}

Model MakeLantern(const Tint& a_rLight)
{
    Model lantern;
    lantern.AddTurned(k_Iron, {}, {{0, -0.3f}, {0.27f, -0.3f}, {0.03f, -0.12f}, {0.02f, 0}}, 6);
    lantern.AddTurned({Stuff::Glow, a_rLight}, {}, {{0.13f, -0.66f}, {0.2f, -0.3f}}, 6);
    lantern.AddTurned(k_Iron, {}, {{0, -0.76f}, {0.15f, -0.66f}}, 6);
    lantern.m_aLamps = {{{0, -0.48f, 0}, 1.5f}};
    return lantern;
}

Model MakeSignpost()
{
    Model sign;
    sign.AddBeam(k_Timber, {0, -0.4f, 0}, {0.05f, 2.1f, 0}, 0.16f);
    constexpr f32 k_fLow = 1.45f, k_fHigh = 1.85f, k_fFront = 0.12f, k_fMiddle = 0.5f * (k_fLow + k_fHigh);
    sign.AddBox(k_Planks, {0, k_fLow, k_fFront}, {1.1f, k_fHigh - k_fLow, 0.07f});
    for (const f32 side : {-1.0f, 1.0f})
    {
        const CKVector3 vLow = {0.55f, k_fLow - 0.12f, k_fFront}, vHigh = {0.55f, k_fHigh + 0.12f, k_fFront};
        const CKVector3 vTip = {1.0f, k_fMiddle, k_fFront};
        sign.AddTriangle({Stuff::Wood, k_Red},
                         side > 0.0f ? std::array{vHigh, vLow, vTip} : std::array{vLow, vHigh, vTip});
    }
    sign.AddSolidPost({}, 0.15f, 2.0f);
    return sign;
}

Model MakeTent(const Tint& a_rStripes)
{
    Model tent;
    AddGores(tent, GetStripe(a_rStripes, 0), k_Linen, {{2.5f, -0.5f}, {2.25f, 2.2f}});
    AddGores(tent, k_Gold, k_Gold, {{2.26f, 1.95f}, {2.6f, 1.95f}, {2.6f, 2.25f}});
    AddGores(tent, k_Linen, GetStripe(a_rStripes, 0), {{2.6f, 2.25f}, {1.2f, 3.1f}, {0.02f, 4.5f}});
    tent.AddTriangle({{}, Rgb(0x403038)}, {{{0, 2.0f, 2.3f}, {-0.7f, 0, 2.48f}, {0.7f, 0, 2.48f}}});
    tent.Add(MakeFlagpole(1.2f, a_rStripes), Place{k_vUpwards * 4.4f});
    tent.m_aSolids.clear();
    tent.AddSolidPost({}, 2.6f, 3.0f);
    return tent;
}

Model MakeStand(f32 a_fWidth, u32 a_ui32Steps)
{
    const CKVector3 vBack = k_vStandStep * (f32(a_ui32Steps) - 0.5f);
    const f32 eaves = vBack.y + 2.6f;
    Model stand;
    for (u32 i = 0; i < a_ui32Steps; ++i)
    {
        const CKVector3 vStep = k_vStandStep * f32(i);
        stand.AddBox(k_Planks, {0, -1.0f, vStep.z}, {a_fWidth, 1.0f + vStep.y + k_vStandStep.y, -k_vStandStep.z});
    }
    const CKVector3 vRidge = {0, eaves + 0.9f, vBack.z * 0.6f};
    AddAwning(stand, k_Red, vRidge, {0, eaves, 0.7f}, a_fWidth + 0.6f);
    AddAwning(stand, k_Red, vRidge, {0, eaves + 0.2f, vBack.z - 0.4f}, a_fWidth + 0.6f);
    for (f32 x : {-0.5f * a_fWidth, 0.5f * a_fWidth})
        for (f32 z : {0.5f, vBack.z})
            stand.Add(MakeFlagpole(eaves + 1.6f, z > 0.0f ? k_Yellow : k_Blue), Place().At(x, z));
    stand.Add(MakeBunting({-0.5f * a_fWidth, 0.75f, 0.56f}, {0, 0.75f, 0.56f}), Place());
    stand.Add(MakeBunting({0, 0.75f, 0.56f}, {0.5f * a_fWidth, 0.75f, 0.56f}), Place());
    stand.AddSolidBox({0, 0, (vBack.z + 0.5f) * 0.5f}, {a_fWidth, eaves, 0.5f - vBack.z});
    stand.m_bHoldsCrowd = true;
    return GiveWay(std::move(stand));
}

Model MakeJetty(f32 a_fLength)
{
    constexpr f32 k_fDeck = 0.6f;
    Model jetty;
    for (f32 z = 0.0f; z < a_fLength; z += 0.42f)
        jetty.AddBox({Stuff::Wood, k_Planks.m_Tint * (1.0f + 0.12f * std::sin(z * 9.0f))}, {0, k_fDeck, z},
                     {1.7f, 0.08f, 0.37f});
    for (f32 z = 0.0f; z < a_fLength; z += (a_fLength - 0.4f) / 3.0f)
        for (f32 x : {-0.85f, 0.85f})
            jetty.AddTurned(k_Timber, {x, 0, z}, {{0.11f, -2.0f}, {0.11f, k_fDeck + 0.5f}, {0, k_fDeck + 0.55f}}, 6);
    jetty.Add(MakeCrates(), Place{{0, k_fDeck + 0.08f, 0.4f}}); // they bar the way
    jetty.AddSolidBox({0, 0, a_fLength * 0.5f - 0.2f}, {1.9f, k_fDeck + k_fLow, a_fLength});
    return jetty;
}

Model MakeBoat(const Tint& a_rSail)
{
    Model boat;
    const auto getHull = [](f32 a_fAround, f32 a_fWidth, f32 a_fHeight)
    {
        const CKVector3 v = GetBearing(360.0f * a_fAround);
        return CKVector3{v.x * (0.85f - 0.25f * v.z), 0.3f * v.z * v.z, v.z * 2.2f} * a_fWidth + k_vUpwards * a_fHeight;
    };
    boat.AddRound(k_Timber, 12, 2,
                  [&](f32 a_fAround, f32 a_fUp)
                  { return getHull(a_fAround, 0.6f + 0.4f * std::sqrt(a_fUp), 0.7f * a_fUp - 0.3f); });
    boat.AddRound(k_Planks, 12, 1,
                  [&](f32 a_fAround, f32 a_fUp) { return getHull(a_fAround, 1.0f - a_fUp, 0.4f - 0.2f * a_fUp); });
    boat.AddBeam(k_Timber, {0, 0, 0.5f}, {0, 5.0f, 0.5f}, 0.09f);
    AddPennant(boat, k_Linen.m_Tint, {0, 0.9f, 0.42f}, {0.7f, 1.0f, -2.0f}, {0, 4.9f, 0.42f});
    AddPennant(boat, a_rSail, {0.3f, 0.9f, 0.6f}, {0, 0.8f, 2.2f}, {0, 4.3f, 0.58f});
    return boat;
}

Model MakeBalloon()
{
    Model balloon;
    AddGores(balloon, {{}, k_Red}, {{}, k_Yellow},
             {{0.6f, 2.4f}, {1.9f, 4.0f}, {3.2f, 6.0f}, {3.6f, 7.6f}, {3.2f, 9.1f}, {2.0f, 10.3f}, {0.02f, 10.8f}});
    balloon.AddBox(k_Planks, {}, {1.1f, 0.9f, 1.1f});
    for (f32 heading : {45.0f, 135.0f, 225.0f, 315.0f})
        balloon.AddBeam(k_Timber, GetBearing(heading) * 0.7f, GetBearing(heading) * 0.65f + k_vUpwards * 2.5f, 0.06f);
    return balloon;
}

Model MakePlate(const Tint& a_rRing)
{
    Model plate;
    constexpr f32 r = k_fPlateRadius;
    plate.AddTurned({Stuff::Stone, Rgb(0xD8D0C4)}, {}, {{r + 0.08f, -0.1f}, {r + 0.08f, 0.035f}, {r, 0.05f}}, 20);
    plate.AddTurned({Stuff::Plain, a_rRing}, {}, {{r, 0.05f}, {r - 0.16f, 0.055f}}, 20);
    plate.AddTurned({Stuff::Stone, Rgb(0xECE6DC)}, {}, {{r - 0.16f, 0.055f}, {0.0f, 0.06f}}, 20);
    plate.AddPlatform({}, {1.5f * r, 0.055f, 1.5f * r}); // or it would cover the shadows of its visitors
    return plate;
}
