#include "sample/props/Birds.h"

namespace
{
constexpr Finish k_Wicker = {Stuff::Thatch, Rgb(0xE0A858)};
constexpr Finish k_DarkWicker = {Stuff::Thatch, Rgb(0xB07838)};
constexpr f32 k_fRadius = 0.5f;

// A flat withy from point to point, with its edges along a vector.
void AddWithy(Model& a_rModel, const Finish& a_rFinish, std::initializer_list<CKVector3> a_avPoints,
              const CKVector3& a_vEdge)
{
    for (auto from = a_avPoints.begin(), to = from + 1; to != a_avPoints.end(); from = to++)
        a_rModel.AddCloth(a_rFinish, {*from - a_vEdge, *to - a_vEdge, *to + a_vEdge, *from + a_vEdge});
}
} // namespace

Model MakeCageCrook()
{
    constexpr f32 k_fBehind = -0.85f, k_fThickness = 0.13f;
    const CKVector3 avWay[] = {
        {0, -0.4f, k_fBehind}, {0, 2.55f, k_fBehind}, {0, 3.0f, -0.5f}, {0, 2.85f, -0.05f}, {0, 2.35f, 0}};
    Model crook;
    for (u32 i = 1; i < std::size(avWay); ++i)
        crook.AddBeam(k_Timber, avWay[i - 1], avWay[i], k_fThickness * (i < 3 ? 1.0f : 0.75f));
    crook.AddBeam({Stuff::Plain, Rgb(0x60402C)}, {0, 2.4f, 0}, k_vCrookCage + k_vUpwards * k_fHangingCageHeight,
                  0.035f);
    crook.m_avPerches = {{0, 3.05f, -0.5f}};
    return crook;
}

Model MakeHangingCage()
{
    constexpr u32 k_ui32Ribs = 12;
    constexpr f32 k_fEaves = 0.57f;
    Model cage;
    for (u32 i = 0; i < k_ui32Ribs; ++i)
    {
        const f32 heading = 360.0f * f32(i) / k_ui32Ribs;
        const auto get = [&](f32 a_fShare, f32 a_fHeight)
        { return GetBearing(heading) * (a_fShare * k_fRadius) + k_vUpwards * a_fHeight; };
        const CKVector3 vEdge = GetBearing(heading + 90.0f) * 0.026f;
        AddWithy(cage, k_Wicker, {get(1.0f, k_fEaves), get(0.94f, 0.0f)}, vEdge);
        AddWithy(cage, k_Wicker,
                 {get(0.05f, k_fHangingCageHeight), get(0.68f, k_fHangingCageHeight - 0.16f), get(1.0f, k_fEaves)},
                 vEdge);
        const CKVector3 vNext = GetBearing(heading + 360.0f / k_ui32Ribs) * k_fRadius + k_vUpwards * k_fEaves;
        AddWithy(cage, k_DarkWicker, {get(1.0f, k_fEaves), vNext}, k_vUpwards * 0.035f);
    }
    cage.AddTurned(k_DarkWicker, {},
                   {{0.0f, -0.12f}, {0.9f * k_fRadius, -0.1f}, {1.06f * k_fRadius, 0.05f}, {0.0f, 0.0f}}, 10);
    cage.AddBeam(k_DarkWicker, {-0.92f * k_fRadius, k_fHangingPerch, 0}, {0.92f * k_fRadius, k_fHangingPerch, 0},
                 0.035f);
    return cage;
}

Model MakeBasketCage()
{
    constexpr u32 k_ui32Ribs = 10;
    constexpr f32 k_fWide = 0.42f, k_fRim = 0.05f;
    Model cage;
    for (u32 i = 0; i < k_ui32Ribs; ++i)
    {
        const CKVector3 vOut = GetBearing(360.0f * f32(i) / k_ui32Ribs);
        const CKVector3 vEdge = GetBearing(360.0f * f32(i) / k_ui32Ribs + 90.0f) * 0.022f;
        AddWithy(cage, k_Wicker,
                 {vOut * (0.94f * k_fWide) + k_vUpwards * (k_fBasketHeight - k_fRim),
                  vOut * (1.05f * k_fWide) + k_vUpwards * (0.5f * k_fBasketHeight), vOut * (0.94f * k_fWide)},
                 vEdge);
    }
    for (const f32 height : {0.0f, k_fBasketHeight - k_fRim})
        cage.AddTurned(
            k_DarkWicker, k_vUpwards * height,
            {{0.0f, 0.0f}, {k_fWide, 0.0f}, {1.03f * k_fWide, 0.5f * k_fRim}, {k_fWide, k_fRim}, {0.0f, k_fRim}}, 10);
    cage.AddBeam(k_DarkWicker, {-k_fWide, k_fBasketPerch, 0}, {k_fWide, k_fBasketPerch, 0}, 0.03f);
    return cage;
}

Model MakeCageStool()
{
    constexpr f32 k_fSeat = 0.07f;
    Model stool;
    stool.AddTurned(k_Planks, k_vUpwards * (k_vStoolCage.y - k_fSeat),
                    {{0.0f, 0.0f}, {0.46f, 0.0f}, {0.48f, 0.5f * k_fSeat}, {0.46f, k_fSeat}, {0.0f, k_fSeat}}, 12);
    for (const f32 turn : {0.0f, 120.0f, 240.0f})
        stool.AddBeam(k_Timber, GetBearing(turn) * 0.4f - k_vUpwards * 0.2f,
                      GetBearing(turn) * 0.28f + k_vUpwards * (k_vStoolCage.y - 0.5f * k_fSeat), 0.07f);
    stool.AddSolidPost({}, 0.42f, k_vStoolCage.y);
    return stool;
}
