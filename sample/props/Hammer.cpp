#include "sample/props/Hammer.h"

namespace
{
constexpr Finish k_Limewood = {Stuff::Wood, Rgb(0xE0B078)}, k_Bow = {Stuff::Plain, Rgb(0xD83C48)};
}

Model MakeHammerHead()
{
    Model head;
    head.AddBox(k_Limewood, {0, -0.17f, 0}, {0.72f, 0.34f, 0.34f});
    for (const f32 side : {-1.0f, 1.0f})
    {
        head.AddBox(k_Gold, {side * 0.29f, -0.19f, 0}, {0.09f, 0.38f, 0.38f});
        head.AddBox(k_Timber, {side * 0.38f, -0.15f, 0}, {0.06f, 0.3f, 0.3f});
    }
    return head;
}

Model MakeHammerShaft()
{
    Model shaft;
    shaft.AddTurned(k_Limewood, {0, -0.7f, 0},
                    {{0.05f, 0}, {0.09f, 0.04f}, {0.065f, 0.16f}, {0.055f, 0.8f}, {0.075f, 1.3f}, {0.05f, 1.4f}}, 10);
    for (const f32 height : {-0.62f, -0.2f, 0.52f})
        shaft.AddTurned(k_Gold, {0, height, 0}, {{0.07f, 0}, {0.095f, 0.02f}, {0.095f, 0.07f}, {0.07f, 0.09f}}, 10);
    return shaft;
}

// A bow: two loops, a knot and two ends.
Model MakeHammerRibbon()
{
    constexpr f32 k_fHalfWidth = 0.1f;
    Model ribbon;
    for (const f32 side : {-1.0f, 1.0f})
    {
        const CKVector3 vUp = {0, k_fHalfWidth, 0};
        const CKVector3 avLoop[] = {{0, 0, 0.03f},
                                    {side * 0.3f, 0.16f, 0.12f},
                                    {side * 0.46f, 0.06f, 0},
                                    {side * 0.3f, 0.02f, -0.12f},
                                    {0, 0, -0.03f}};
        for (std::size_t i = 0; i + 1 < std::size(avLoop); ++i)
        {
            const f32 from = i == 0 ? 0.4f : 1.0f, to = i + 2 == std::size(avLoop) ? 0.4f : 1.0f;
            ribbon.AddCloth(k_Bow, {avLoop[i] + vUp * from, avLoop[i] - vUp * from, avLoop[i + 1] - vUp * to,
                                    avLoop[i + 1] + vUp * to});
        }
        ribbon.AddCloth(k_Bow, {CKVector3{side * 0.02f, 0, 0.04f},
                                {side * 0.1f, -0.02f, 0.04f},
                                {side * 0.34f, -0.5f, 0.06f},
                                {side * 0.16f, -0.54f, 0.02f}});
    }
    ribbon.AddEgg({Stuff::Plain, Rgb(0xF05C5C)}, {}, {0.09f, 0.1f, 0.08f}, 8);
    return ribbon;
}

Model MakeHammer()
{
    Model hammer;
    hammer.Add(MakeHammerShaft(), Place{{0, 0.45f, 0}});
    hammer.Add(MakeHammerHead(), Place{{0, 1.0f, 0}});
    hammer.Add(MakeHammerRibbon(), Place{{0, 0.66f, 0.09f}}.GetMatrix(0.55f));
    return hammer;
}
