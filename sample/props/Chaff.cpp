#include "sample/props/Chaff.h"

namespace
{
constexpr Finish k_Sack = {Stuff::Plain, Rgb(0xD8B880)}, k_Cloth = {Stuff::Plain, k_Plum};

// A post in a sack of straw. The tint is that of what ties it.
Model MakeBody(const Tint& a_rTie)
{
    Model body;
    body.AddTurned(k_Timber, {}, {{0.3f, 0}, {0.26f, 0.09f}, {0.07f, 0.12f}, {0.06f, 0.6f}}, 9);
    body.AddTurned(k_Straw, {}, {{0.06f, 0.4f}, {0.25f, 0.5f}, {0.29f, 0.85f}, {0.25f, 1.18f}, {0.08f, 1.3f}}, 10);
    body.AddEgg(k_Sack, {0, 1.5f, 0}, {0.19f, 0.22f, 0.19f}, 9);
    body.AddTurned({{}, a_rTie}, {}, {{0.13f, 1.26f}, {0.14f, 1.33f}, {0.1f, 1.34f}}, 9);
    return body;
}

void AddFace(Model& a_rModel, const CKVector3& a_vEye, const CKVector3& a_vRadii)
{
    for (const f32 side : {1.0f, -1.0f})
        a_rModel.AddEgg(k_Iron, Filter(a_vEye, {side, 1, 1}), a_vRadii, 6);
}
} // namespace

Model MakeStrawMan(const Tint& a_rMittens)
{
    constexpr CKVector3 k_vShoulder = {0.2f, 1.16f, 0.0f}, k_vHand = {0.46f, 1.12f, 0.42f};
    Model man = MakeBody(k_Red);
    for (f32 height : {0.62f, 1.06f})
        man.AddTurned(k_Timber, {}, {{0.285f, height}, {0.3f, height + 0.03f}, {0.285f, height + 0.06f}}, 10);
    for (f32 side : {1.0f, -1.0f})
    {
        const CKVector3 vMirror = {side, 1, 1};
        const CKVector3 vHand = Filter(k_vHand, vMirror);
        man.AddBeam(k_Timber, Filter(k_vShoulder, vMirror), vHand, 0.09f);
        man.AddEgg({{}, a_rMittens}, vHand, {0.13f, 0.13f, 0.15f}, 8);
    }
    AddFace(man, {0.075f, 1.54f, 0.165f}, {0.028f, 0.036f, 0.02f});
    for (const auto& [radius, depth, finish] :
         {std::tuple(0.17f, 0.28f, Finish{{}, k_Red}), {0.115f, 0.292f, k_Linen}, {0.055f, 0.302f, Finish{{}, k_Red}}})
        man.AddEgg(finish, {0, 0.86f, depth}, {radius, radius, 0.016f}, 12);
    return man;
}

Model MakeNet(const CKVector2& a_vSize)
{
    constexpr Finish k_Rope = {Stuff::Plain, Rgb(0xD4B078)}, k_Turnip = {Stuff::Plain, Rgb(0xE8D4DC)};
    constexpr f32 k_fMesh = 0.95f;
    const f32 right = 0.5f * a_vSize.x, height = a_vSize.y;
    Model net;
    for (f32 start = -right - height + 0.5f * k_fMesh; start < right; start += k_fMesh)
        for (const f32 side : {1.0f, -1.0f})
        {
            const f32 from = std::max(start, -right), to = std::min(start + height, right);
            net.AddBeam(k_Rope, {side * from, start - from, 0}, {side * to, start - to, 0}, 0.055f);
        }
    for (const f32 y : {0.0f, -height})
        net.AddBeam(k_Rope, {-right, y, 0}, {right, y, 0}, 0.1f);
    for (const f32 x : {-right, right})
        net.AddBeam(k_Rope, {x, 0, 0}, {x, -height, 0}, 0.08f);
    u32 count = 0;
    for (f32 x = -right + 0.4f; x < right; x += 0.85f, ++count)
    {
        net.AddEgg(count % 2 ? k_Turnip : k_Cloth, {x, 0.12f - height, 0}, {0.15f, 0.14f, 0.15f}, 7);
        const CKVector3 vKnot = {x, -1.3f - 0.7f * f32(count % 3), 0.04f};
        net.AddCloth(k_Cloth, {vKnot, vKnot + CKVector3{0.2f, 0.05f, 0}, vKnot + CKVector3{0.32f, -0.62f, 0.1f},
                               vKnot + CKVector3{0.06f, -0.5f, 0.12f}});
    }
    return net;
}
