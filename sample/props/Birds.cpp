#include "sample/props/Birds.h"

namespace
{
constexpr Finish k_Wicker = {Stuff::Thatch, Rgb(0xE0A858)};
constexpr Finish k_DarkWicker = {Stuff::Thatch, Rgb(0xB07838)};
constexpr f32 k_fRadius = 0.5f;
constexpr f32 k_fDoorHeight = 0.52f;

// A flat withy from point to point, with its edges along a vector.
void AddWithy(Model& a_rModel, const Finish& a_rFinish, std::initializer_list<CKVector3> a_avPoints,
              const CKVector3& a_vEdge)
{
    for (auto from = a_avPoints.begin(), to = from + 1; to != a_avPoints.end(); from = to++)
        a_rModel.AddCloth(a_rFinish, {*from - a_vEdge, *to - a_vEdge, *to + a_vEdge, *from + a_vEdge});
}
} // namespace

Model MakeLark()
{
    constexpr Finish k_Back = {{}, Rgb(0xA06C38)}, k_Breast = {{}, Rgb(0xF8E0B0)}, k_Beak = {{}, Rgb(0xF0A030)};
    Model lark;
    lark.AddEgg(k_Back, {0, 0.2f, -0.02f}, {0.12f, 0.12f, 0.19f}, 6);
    lark.AddEgg(k_Breast, {0, 0.18f, 0.06f}, {0.1f, 0.11f, 0.13f}, 6);
    lark.AddEgg(k_Back, {0, 0.36f, 0.13f}, {0.09f, 0.09f, 0.09f}, 6);
    lark.AddEgg({{}, Rgb(0x302420)}, {0.07f, 0.38f, 0.17f}, {0.022f, 0.022f, 0.022f}, 4);
    lark.AddEgg({{}, Rgb(0x302420)}, {-0.07f, 0.38f, 0.17f}, {0.022f, 0.022f, 0.022f}, 4);
    lark.AddCloth(k_Beak, {{{-0.03f, 0.35f, 0.2f}, {0, 0.33f, 0.3f}, {0, 0.33f, 0.3f}, {0.03f, 0.35f, 0.2f}}});
    lark.AddCloth(k_Back, {{{0, 0.42f, 0.16f}, {0, 0.5f, 0.03f}, {0, 0.43f, 0.05f}, {0, 0.4f, 0.1f}}}); // its crest
    lark.AddCloth(k_Back,
                  {{{-0.04f, 0.2f, -0.17f}, {-0.08f, 0.16f, -0.38f}, {0.08f, 0.16f, -0.38f}, {0.04f, 0.2f, -0.17f}}});
    return lark;
}

Model MakeLarkWings()
{
    constexpr Finish k_Inner = {{}, Rgb(0xA87440)}, k_Tip = {{}, Rgb(0xF0D8A8)};
    Model wings;
    for (f32 side : {-1.0f, 1.0f})
    {
        const CKVector3 vFront = {side * 0.28f, 0.12f, 0.1f}, vBack = {side * 0.26f, 0.12f, -0.1f};
        wings.AddCloth(k_Inner, {{{side * 0.08f, 0, 0.1f}, {side * 0.08f, 0, -0.1f}, vBack, vFront}});
        wings.AddCloth(k_Tip, {{vFront, vBack, {side * 0.5f, 0.2f, -0.1f}, {side * 0.46f, 0.2f, 0.0f}}});
    }
    return wings;
}

Model MakeCageCrook()
{
    constexpr f32 k_fBehind = -0.85f, k_fThickness = 0.13f;
    const CKVector3 avWay[] = {{0, -0.4f, k_fBehind},
                               {0, 2.55f, k_fBehind},
                               {0, 3.0f, -0.5f},
                               {0, 2.85f, -0.05f},
                               k_vCageHook - k_vUpwards * 0.05f};
    Model crook;
    for (u32 i = 1; i < std::size(avWay); ++i)
        crook.AddBeam(k_Timber, avWay[i - 1], avWay[i], k_fThickness * (i < 3 ? 1.0f : 0.75f));
    crook.AddSolidPost({}, 0.32f, 0.85f); // below the cage; who runs along the road passes the post
    crook.m_avPerches = {{0, 3.05f, -0.5f}};
    return crook;
}

Model MakeCage()
{
    constexpr u32 k_ui32Ribs = 12;
    constexpr f32 k_fFloor = k_vCageFloor.y, k_fEaves = k_vCageHinge.y + k_fDoorHeight, k_fTop = -0.5f;
    Model cage;
    AddWithy(cage, k_DarkWicker, {{0, 0, 0}, {0, k_fTop, 0}}, {0.025f, 0, 0});
    for (u32 i = 0; i < k_ui32Ribs; ++i)
    {
        const f32 heading = 360.0f * f32(i) / k_ui32Ribs;
        const auto get = [&](f32 a_fShare, f32 a_fHeight)
        { return GetBearing(heading) * (a_fShare * k_fRadius) + k_vUpwards * a_fHeight; };
        const CKVector3 vEdge = GetBearing(heading + 90.0f) * 0.026f;
        if (i != 0) // the door
            AddWithy(cage, k_Wicker, {get(1.0f, k_fEaves), get(0.94f, k_fFloor)}, vEdge);
        AddWithy(cage, k_Wicker, {get(0.05f, k_fTop), get(0.68f, k_fTop - 0.16f), get(1.0f, k_fEaves)}, vEdge);
        const CKVector3 vNext = GetBearing(heading + 360.0f / k_ui32Ribs) * k_fRadius + k_vUpwards * k_fEaves;
        AddWithy(cage, k_DarkWicker, {get(1.0f, k_fEaves), vNext}, k_vUpwards * 0.035f);
    }
    cage.AddTurned(k_DarkWicker, k_vUpwards * k_fFloor,
                   {{0.0f, -0.12f}, {0.9f * k_fRadius, -0.1f}, {1.06f * k_fRadius, 0.05f}, {0.0f, 0.0f}}, 10);
    return cage;
}

// Stands on its hinge and reaches along -x.
Model MakeCageDoor()
{
    constexpr f32 k_fWidth = 2.0f * k_vCageHinge.x;
    Model door;
    for (f32 share : {0.02f, 0.34f, 0.66f, 0.98f})
        AddWithy(door, k_Wicker, {{-share * k_fWidth, k_fDoorHeight, 0}, {-share * k_fWidth, 0, 0}}, {0.026f, 0, 0});
    for (f32 height : {0.04f, 0.5f * k_fDoorHeight, k_fDoorHeight - 0.04f})
        AddWithy(door, k_DarkWicker, {{0, height, 0.01f}, {-k_fWidth, height, 0.01f}}, k_vUpwards * 0.03f);
    return door;
}
