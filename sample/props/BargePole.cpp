#include "sample/props/BargePole.h"

#include "authoring/Pictures.h"
#include "authoring/Sculptor.h"

#include <cmath>

gfx::Ref<gfx::Mesh> MakeBargePole()
{
    constexpr CKColour k_Iron = {92, 96, 112, 255}, k_Wood = {214, 168, 104, 255}, k_Red = {216, 60, 48, 255},
                       k_Linen = {250, 244, 228, 255}, k_Cord = {120, 78, 48, 255};
    Sculptor pole;
    pole.MoveWith(u8(0));
    const auto add = [&](CKColour a_Colour, f32 a_fFrom, f32 a_fTo, f32 a_fRadius, f32 a_fEndRadius)
    {
        pole.AddShape(
            a_Colour, {{a_fTo, a_fEndRadius}, {a_fFrom, a_fRadius}},
            [](const CKVector3& v) {
                return CKVector3{v.x, -v.z, v.y};
            },
            8);
    };
    add(k_Iron, 0.0f, 0.2f, 0.004f, 0.05f);
    add(k_Iron, 0.2f, 0.32f, 0.05f, 0.04f);
    add(k_Wood, 0.3f, k_fBargePole, 0.034f, 0.03f);
    add(k_Cord, k_fBargeGrip - 0.14f, k_fBargeGrip + 0.14f, 0.041f, 0.041f);
    for (u32 i = 0; i < 5; ++i) // painted like a mooring post
        add(i % 2 ? k_Linen : k_Red, 1.75f + 0.17f * f32(i), 1.92f + 0.17f * f32(i), 0.04f, 0.04f);
    pole.AddEgg(k_Red, {0, 0, k_fBargePole}, {0.06f, 0.06f, 0.06f});
    return pole.GetMesh();
}

gfx::Image PaintWreath(bool a_bFlowers)
{
    constexpr i32 k_i32Size = 128;
    constexpr CKColour k_aFlowers[] = {
        {255, 96, 84, 255}, {255, 212, 84, 255}, {255, 248, 236, 255}, {244, 132, 196, 255}};
    return Paint(k_i32Size,
                 [=](i32 x, i32 y)
                 {
                     const f32 right = 2.0f * f32(x) / (k_i32Size - 1) - 1.0f,
                               up = 2.0f * f32(y) / (k_i32Size - 1) - 1.0f;
                     const f32 radius = std::hypot(right, up), turn = std::atan2(up, right) / k_fTwoPi + 0.5f;
                     if (!a_bFlowers)
                     {
                         const f32 twig = 0.84f + 0.05f * std::sin(k_fTwoPi * 14.0f * turn);
                         const bool bThorn = std::abs(std::sin(k_fPi * 22.0f * turn)) > 0.93f;
                         const f32 away = std::abs(radius - twig) / (bThorn ? 0.12f : 0.045f);
                         return CKColour{112, 92, 112, u8(210.0f * Ease(1.2f, 0.7f, away))};
                     }
                     constexpr f32 k_fCount = 16.0f;
                     const f32 flower = turn * k_fCount, off = flower - std::floor(flower) - 0.5f;
                     const f32 along = off * k_fTwoPi * 0.84f / k_fCount, across = radius - 0.84f;
                     const f32 away = std::hypot(along, across);
                     const f32 petals = 0.13f + 0.025f * std::cos(5.0f * std::atan2(across, along));
                     if (away < 0.045f)
                         return CKColour{255, 176, 48, 255};
                     if (away < petals)
                         return k_aFlowers[u32(flower) % std::size(k_aFlowers)];
                     return CKColour{92, 172, 84, u8(255.0f * Ease(0.085f, 0.06f, std::abs(across)))};
                 });
}
