#include "sample/ui/Icons.h"

#include "authoring/Icons.h"
#include "authoring/Pictures.h"
#include "authoring/Plates.h"

namespace
{
constexpr CKColour k_Gold = {244, 192, 64, 255};
constexpr CKColour k_DarkGold = {188, 120, 36, 255};
constexpr CKColour k_Red = {222, 58, 62, 255};
constexpr CKColour k_Ink = {62, 38, 34, 255};
constexpr CKColour k_Shine = {255, 255, 255, 170};
constexpr CKColour k_Linen = {248, 236, 212, 255};
constexpr CKColour k_Straw = {236, 196, 96, 255};
constexpr CKColour k_Plum = {128, 64, 112, 255};
constexpr CKColour k_Skin = {244, 196, 156, 255};
constexpr CKColour k_Leaf = {104, 176, 64, 255};

constexpr f32 k_fHeartSize = 1.5f;
constexpr CKVector2 k_vHeartTip = {0.0f, -0.86f};

// So many quarters around the middle, clockwise from the lower left.
IconShape GetQuarters(u32 a_ui32Quarters)
{
    return [=](CKVector2 a_v)
    {
        const CKVector2 aQuarters[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
        const CKVector2 v = a_v - CKVector2{0.0f, 0.02f};
        f32 nearest = 2.0f;
        for (u32 i = 0; i < a_ui32Quarters; ++i)
            nearest = std::min(nearest, std::max(-v.x * aQuarters[i].x, -v.y * aQuarters[i].y));
        return nearest;
    };
}

void LayEyes(IconPainter& a_rPainter, f32 a_fY, f32 a_fApart)
{
    for (f32 side : {-1.0f, 1.0f})
    {
        a_rPainter.Lay(Bar({side * a_fApart, a_fY - 0.06f}, {side * a_fApart, a_fY + 0.06f}, 0.085f), k_Ink);
        a_rPainter.Lay(Disc({side * a_fApart - 0.03f, a_fY + 0.06f}, 0.035f), k_Linen);
    }
}

void LaySmile(IconPainter& a_rPainter, f32 a_fY)
{
    a_rPainter.Lay(Common(Cut(Disc({0, a_fY}, 0.24f), Disc({0, a_fY}, 0.17f)), Box({0, a_fY - 0.3f}, {0.3f, 0.2f})),
                   {168, 72, 64, 255});
}
} // namespace

gfx::Image PaintHeart(u32 a_ui32Quarters)
{
    IconPainter heart;
    const IconShape shape = Grow(HeartShape(k_vHeartTip, k_fHeartSize), -0.1f);
    heart.LayBody(shape, k_Red, 0.0f);
    heart.Lay(Bar({-0.48f, 0.34f}, {-0.3f, 0.5f}, 0.075f), k_Shine);
    if (a_ui32Quarters < 4)
        heart.KeepOnly(GetQuarters(a_ui32Quarters));
    return heart.GetPicture();
}

gfx::Image PaintHeartSocket(u32 a_ui32Quarters)
{
    IconPainter socket;
    const IconShape shape = HeartShape(k_vHeartTip, k_fHeartSize);
    socket.LayBody(shape, k_Gold, 0.06f);
    socket.Lay(Grow(shape, -0.07f), k_Ink);
    socket.Lay(Grow(shape, -0.12f), {104, 62, 60, 255}, 0.1f);
    if (a_ui32Quarters < 4)
        socket.KeepOnly(Grow(GetQuarters(a_ui32Quarters), 0.06f));
    return socket.GetPicture();
}

gfx::Image PaintPenny()
{
    IconPainter penny;
    penny.LayBody(Disc({}, 0.84f), k_Gold);
    penny.Lay(Cut(Disc({}, 0.66f), Disc({}, 0.6f)), k_DarkGold);
    penny.LayBody(Star({0, -0.02f}, 0.52f), {252, 216, 104, 255}, 0.05f);
    penny.Lay(Bar({-0.5f, 0.42f}, {-0.3f, 0.6f}, 0.05f), k_Shine);
    return penny.GetPicture();
}

gfx::Image PaintClover()
{
    IconPainter clover;
    clover.LayBody(Bar({0.04f, -0.1f}, {0.22f, -0.8f}, 0.06f), {72, 132, 52, 255});
    IconShape leaves = Disc({}, 0.2f);
    for (const CKVector2& v : {CKVector2{-0.4f, 0.0f}, {0.4f, 0.0f}, {0.0f, 0.42f}, {0.0f, -0.36f}})
        leaves = Join(leaves, Disc(v + CKVector2{0.0f, 0.14f}, 0.36f));
    clover.LayBody(leaves, k_Leaf);
    clover.Lay(Bar({-0.3f, 0.14f}, {0.3f, 0.14f}, 0.03f), {72, 132, 52, 255});
    clover.Lay(Bar({0.0f, -0.14f}, {0.0f, 0.46f}, 0.03f), {72, 132, 52, 255});
    return clover.GetPicture();
}

gfx::Image PaintHoneyPot()
{
    IconPainter pot;
    pot.LayBody(Join(Disc({0, -0.2f}, 0.62f), Box({0, -0.5f}, {0.46f, 0.32f}, 0.16f)), {196, 108, 68, 255});
    pot.LayBody(Box({0, 0.42f}, {0.5f, 0.14f}, 0.12f), k_Gold);
    for (const CKVector2& v : {CKVector2{-0.3f, 0.02f}, {0.02f, -0.2f}, {0.32f, 0.12f}})
        pot.Lay(Bar({v.x, 0.4f}, v, 0.1f), k_Gold);
    pot.LayBody(Bar({0.16f, 0.5f}, {0.42f, 0.86f}, 0.06f), k_Linen);
    pot.Lay(Bar({-0.4f, -0.3f}, {-0.36f, -0.12f}, 0.06f), k_Shine);
    return pot.GetPicture();
}

gfx::Image PaintChalkBag()
{
    IconPainter bag;
    bag.LayBody(Join(Disc({0, -0.3f}, 0.56f), Box({0, -0.06f}, {0.42f, 0.36f}, 0.12f)), {84, 140, 176, 255});
    bag.LayBody(Join(Disc({-0.24f, 0.4f}, 0.24f), Join(Disc({0.06f, 0.5f}, 0.28f), Disc({0.32f, 0.38f}, 0.2f))),
                k_Linen);
    bag.LayBody(Bar({-0.44f, 0.2f}, {0.44f, 0.2f}, 0.09f), {224, 176, 92, 255}, 0.05f);
    bag.Lay(Star({0, -0.32f}, 0.26f), k_Linen);
    return bag.GetPicture();
}

gfx::Image PaintFizz()
{
    IconPainter bottle;
    bottle.LayBody(Box({0, 0.52f}, {0.17f, 0.3f}, 0.06f), {168, 216, 200, 255});
    bottle.LayBody(Disc({0, -0.26f}, 0.56f), {168, 216, 200, 255});
    bottle.Lay(Common(Disc({0, -0.26f}, 0.47f), Box({0, -0.5f}, {0.6f, 0.36f})), k_Plum);
    for (const CKVector2& v : {CKVector2{-0.18f, -0.34f}, {0.1f, -0.22f}, {0.2f, -0.46f}, {-0.04f, -0.56f}})
        bottle.Lay(Disc(v, 0.055f), {232, 176, 224, 255});
    bottle.LayBody(Box({0, 0.84f}, {0.2f, 0.09f}, 0.05f), {188, 132, 84, 255}, 0.05f);
    bottle.Lay(Bar({-0.34f, -0.2f}, {-0.26f, 0.0f}, 0.05f), k_Shine);
    return bottle.GetPicture();
}

gfx::Image PaintStrawBall()
{
    IconPainter ball;
    ball.LayBody(Disc({}, 0.74f), k_Straw);
    for (f32 x : {-0.5f, -0.1f, 0.3f})
        ball.Lay(Common(Bar({x - 0.2f, -0.7f}, {x + 0.36f, 0.7f}, 0.035f), Disc({}, 0.68f)), k_DarkGold);
    ball.LayBody(Common(Box({0, 0}, {0.8f, 0.09f}), Disc({}, 0.74f)), k_Plum, 0.03f);
    return ball.GetPicture();
}

gfx::Image PaintChaff()
{
    IconPainter head;
    for (f32 x : {-0.5f, -0.2f, 0.2f, 0.5f})
        head.LayBody(Bar({x * 0.7f, -0.4f}, {x * 1.3f, -0.84f}, 0.05f), k_Straw, 0.05f);
    head.LayBody(Disc({0, -0.12f}, 0.54f), {228, 200, 140, 255});
    head.LayBody(Join(Box({0, 0.24f}, {0.82f, 0.08f}, 0.07f), Box({0.04f, 0.52f}, {0.36f, 0.32f}, 0.14f)), k_Plum);
    for (f32 side : {-1.0f, 1.0f})
        for (f32 turn : {-1.0f, 1.0f})
            head.Lay(
                Bar({side * 0.22f - 0.08f, -0.1f - turn * 0.08f}, {side * 0.22f + 0.08f, -0.1f + turn * 0.08f}, 0.035f),
                k_Ink);
    head.Lay(Bar({-0.2f, -0.4f}, {0.2f, -0.36f}, 0.03f), k_Ink);
    return head.GetPicture();
}

gfx::Image PaintJoss()
{
    IconPainter face;
    face.LayBody(Disc({}, 0.86f), {104, 148, 196, 255});
    face.LayBody(Disc({0, -0.14f}, 0.52f), k_Skin, 0.05f);
    face.LayBody(Common(Disc({0, -0.02f}, 0.6f), Box({0, 0.42f}, {0.7f, 0.3f})), {206, 60, 56, 255}, 0.05f);
    face.LayBody(Bar({-0.5f, 0.14f}, {0.5f, 0.14f}, 0.08f), {232, 92, 76, 255}, 0.04f);
    LayEyes(face, -0.12f, 0.2f);
    LaySmile(face, -0.28f);
    return face.GetPicture();
}

gfx::Image PaintOrla()
{
    IconPainter face;
    face.LayBody(Disc({}, 0.86f), {232, 184, 84, 255});
    face.LayBody(Disc({0, 0.6f}, 0.22f), {60, 44, 48, 255}, 0.04f);
    face.LayBody(Disc({0, 0.0f}, 0.6f), {60, 44, 48, 255}, 0.04f);
    face.LayBody(Disc({0, -0.14f}, 0.48f), {160, 104, 72, 255}, 0.03f);
    face.Lay(Common(Disc({0, -0.14f}, 0.49f), Box({0, 0.3f}, {0.6f, 0.14f})), {60, 44, 48, 255});
    face.LayBody(Common(Disc({}, 0.84f), Box({0, -0.76f}, {0.6f, 0.12f}, 0.06f)), {56, 156, 156, 255}, 0.04f);
    LayEyes(face, -0.12f, 0.19f);
    LaySmile(face, -0.28f);
    return face.GetPicture();
}

gfx::Image PaintSeal()
{
    IconPainter seal;
    for (f32 side : {-1.0f, 1.0f})
        seal.LayBody(Bar({side * 0.16f, -0.3f}, {side * 0.34f, -0.84f}, 0.11f), {176, 44, 48, 255}, 0.05f);
    IconShape wax = Disc({0, 0.16f}, 0.56f);
    for (const CKVector2& v : {CKVector2{-0.46f, 0.4f}, {0.1f, 0.68f}, {0.5f, 0.24f}, {0.3f, -0.28f}, {-0.4f, -0.16f}})
        wax = Join(wax, Disc(v, 0.16f));
    seal.LayBody(wax, k_Red);
    seal.Lay(Bar({-0.24f, 0.16f}, {-0.06f, -0.04f}, 0.07f), k_Linen);
    seal.Lay(Bar({-0.06f, -0.04f}, {0.28f, 0.4f}, 0.07f), k_Linen);
    return seal.GetPicture();
}

// A row of the same columns: it is stretched.
gfx::Image PaintBarFill(CKColour a_Colour)
{
    constexpr i32 k_i32Height = 32;
    gfx::Image bar(4, k_i32Height);
    for (i32 y = 0; y < k_i32Height; ++y)
        for (i32 x = 0; x < bar.m_i32Width; ++x)
        {
            const f32 place = f32(y) / f32(k_i32Height - 1);
            bar.At(x, y) = Shade(a_Colour, place > 0.16f && place < 0.36f ? 1.4f : 1.15f - 0.4f * place);
        }
    return bar;
}

gfx::Image PaintBarRoom()
{
    gfx::Image room(256, 32, {k_Ink.r, k_Ink.g, k_Ink.b, 0});
    const PixelRect whole = {0, 0, 256, 32};
    FillRound(room, whole, 9, k_Ink);
    FillRound(room, whole.Shrink(2), 8, k_Gold);
    FillRound(room, whole.Shrink(4.5f), 6, k_Ink);
    FillRound(room, whole.Shrink(5.5f), 5, {84, 54, 52, 255});
    return room;
}
