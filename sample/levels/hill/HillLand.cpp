#include "sample/levels/hill/HillLand.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr CKVector3 k_avWay[] = {{-41.0f, 0, -Hill::k_fWay},
                                 {Hill::k_fWay, 0, -Hill::k_fWay},
                                 {Hill::k_fWay, 0, Hill::k_fWay},
                                 {-Hill::k_fWay, 0, Hill::k_fWay},
                                 {-Hill::k_fWay, 0, Hill::k_fRampZ},
                                 {-11.0f, 0, Hill::k_fRampZ},
                                 {0, 0, -4.0f}};

// How far it is from the one to the other, from 0 to 1.
f32 GetShare(f32 a_fFrom, f32 a_fTo, f32 a_fAt)
{
    return std::clamp((a_fAt - a_fFrom) / (a_fTo - a_fFrom), 0.0f, 1.0f);
}

f32 GetBackTerrace(const CKVector3& a_vPoint)
{
    constexpr f32 k_fTopOfRamp = 0.0f, k_fTopOfWayOut = 2.0f, k_fFootOfWayOut = -7.0f;
    constexpr f32 k_fFloor = Hill::k_fChapel - Hill::k_fGapDepth;
    const auto getRamp = [](f32 a_fX)
    { return std::lerp(Hill::k_fStore, Hill::k_fChapel, GetShare(Hill::k_fInner, k_fTopOfRamp, a_fX)); };
    const f32 x = a_vPoint.x;
    if (a_vPoint.z > Hill::k_fGapWayOut)
        return x < Hill::k_fGapFrom && x > Hill::k_fGapTo ? k_fFloor : getRamp(x);
    if (x < k_fTopOfWayOut && x > Hill::k_fGapTo)
        return std::lerp(k_fFloor, getRamp(k_fTopOfWayOut), GetShare(k_fFootOfWayOut, k_fTopOfWayOut, x));
    return getRamp(x);
}

f32 GetTerrace(const CKVector3& a_vPoint)
{
    constexpr f32 k_fRampFoot = 8.0f, k_fFootOfCliff = -22.0f;
    const f32 fromX = std::abs(a_vPoint.x), fromZ = std::abs(a_vPoint.z);
    if (fromZ >= fromX && a_vPoint.z < 0.0f)
        return std::lerp(Hill::k_fFoot, Hill::k_fYards, GetShare(k_fRampFoot, Hill::k_fInner, a_vPoint.x));
    if (fromX >= fromZ && a_vPoint.x > 0.0f)
        return std::lerp(Hill::k_fYards, Hill::k_fStore, GetShare(k_fRampFoot, Hill::k_fInner, a_vPoint.z));
    if (fromZ >= fromX)
        return GetBackTerrace(a_vPoint);
    return std::lerp(Hill::k_fChapel, Hill::k_fFoot, GetShare(Hill::k_fCliff - 1.0f, k_fFootOfCliff, a_vPoint.z));
}

// Below the castle, between the terraces and the court.
f32 GetSlope(const CKVector3& a_vPoint, f32 a_fFromMiddle, f32 a_fTerrace)
{
    constexpr f32 k_fPlateau = 16.0f, k_fRoughness = 2.4f;
    const f32 up = GetShare(Hill::k_fInner, k_fPlateau, a_fFromMiddle);
    return std::lerp(a_fTerrace, Hill::k_fCourt, up) +
           k_fRoughness * std::min(up, 1.0f - up) * GetRoughness(a_vPoint, 7.0f, 2);
}

bool IsOnRamp(const CKVector3& a_vPoint)
{
    constexpr f32 k_fShoulder = 0.5f, k_fOntoCourt = 3.0f;
    return a_vPoint.x > Hill::k_fRampFrom && a_vPoint.x < Hill::k_fRampTo + k_fOntoCourt &&
           std::abs(a_vPoint.z - Hill::k_fRampZ) < Hill::k_fRampHalfWidth + k_fShoulder;
}

// How far inside it lies.
f32 GetInside(const CKVector3& a_vPoint, const CKVector2& a_vLow, const CKVector2& a_vHigh)
{
    return std::min({a_vPoint.x - a_vLow.x, a_vHigh.x - a_vPoint.x, a_vPoint.z - a_vLow.y, a_vHigh.y - a_vPoint.z});
}

f32 GetHillLeeway(const CKVector3& a_vPoint)
{
    constexpr f32 k_fIn = Hill::k_fInner + Hill::k_fMargin, k_fOut = Hill::k_fOuter - Hill::k_fMargin;
    constexpr f32 k_fFront = Hill::k_fRampZ - Hill::k_fRampHalfWidth, k_fBack = Hill::k_fRampZ + Hill::k_fRampHalfWidth;
    constexpr f32 k_fCourt = Hill::k_fCourtSize;
    constexpr std::pair<CKVector2, CKVector2> k_aFloors[] = {
        {{-k_fOut, -k_fOut}, {k_fOut, -k_fIn}},         {{k_fIn, -k_fOut}, {k_fOut, k_fOut}},
        {{-k_fOut, k_fIn}, {k_fOut, k_fOut}},           {{-k_fOut, Hill::k_fCliff}, {-k_fIn, k_fOut}},
        {{-Hill::k_fWay, k_fFront}, {-10.0f, k_fBack}}, {{-k_fCourt, -k_fCourt}, {k_fCourt, k_fCourt}}};
    f32 leeway = -1000.0f;
    for (const auto& [vLow, vHigh] : k_aFloors)
        leeway = std::max(leeway, GetInside(a_vPoint, vLow, vHigh));
    return leeway;
}

// Of the way's middle.
f32 GetWayDistance(const CKVector3& a_vPoint)
{
    f32 nearest = 1000.0f;
    for (std::size_t i = 1; i < std::size(k_avWay); ++i)
    {
        const CKVector3 vPiece = k_avWay[i] - k_avWay[i - 1], vFrom = FlattenXZ(a_vPoint) - k_avWay[i - 1];
        const f32 share = std::clamp(DotVector3(vFrom, vPiece) / LengthSquaredVector3(vPiece), 0.0f, 1.0f);
        nearest = std::min(nearest, LengthVector3(vFrom - vPiece * share));
    }
    return nearest;
}
} // namespace

f32 GetHillWayLength()
{
    f32 length = 0.0f;
    for (std::size_t i = 1; i < std::size(k_avWay); ++i)
        length += DistanceXZ(k_avWay[i - 1], k_avWay[i]);
    return length;
}

Place GetHillWay(f32 a_fAlong)
{
    std::size_t next = 1;
    while (next + 1 < std::size(k_avWay) && a_fAlong > DistanceXZ(k_avWay[next - 1], k_avWay[next]))
    {
        a_fAlong -= DistanceXZ(k_avWay[next - 1], k_avWay[next]);
        ++next;
    }
    return Place{k_avWay[next - 1]}.Facing(k_avWay[next]).At(0, a_fAlong);
}

Land::Knot GetLieOfHill(const CKVector3& a_vPoint)
{
    constexpr f32 k_fPlain = 2.0f, k_fLakeDepth = 6.0f;
    const f32 fromMiddle = std::max(std::abs(a_vPoint.x), std::abs(a_vPoint.z));
    const f32 terrace = GetTerrace(a_vPoint);
    const f32 lake = Ease(-66.0f, -100.0f, a_vPoint.x + 0.3f * std::max(a_vPoint.z, 0.0f)) *
                     Ease(-275.0f, -215.0f, a_vPoint.x) *
                     Ease(125.0f, 95.0f, std::abs(a_vPoint.z)); // hills stand all round it
    f32 height = terrace;
    if (IsOnRamp(a_vPoint))
        height = std::lerp(Hill::k_fChapel, Hill::k_fCourt, GetShare(Hill::k_fRampFrom, Hill::k_fRampTo, a_vPoint.x));
    else if (fromMiddle < Hill::k_fInner)
        height = GetSlope(a_vPoint, fromMiddle, terrace);
    else if (fromMiddle > Hill::k_fOuter) // the higher it is, the farther it falls
    {
        const f32 plain = k_fPlain + 0.8f * GetRoughness(a_vPoint, 23.0f, 2) - k_fLakeDepth * lake;
        height = std::lerp(terrace, plain, Ease(Hill::k_fOuter, Hill::k_fOuter + 5.0f + 0.9f * terrace, fromMiddle));
    }
    height += std::max(GetFarHills(a_vPoint), -0.5f) * (1.0f - lake);
    const bool bInGap = a_vPoint.z > 0.0f && a_vPoint.x < Hill::k_fGapFrom && a_vPoint.x > Hill::k_fGapTo;
    return {.m_fHeight = height,
            .m_fAside = bInGap ? 1000.0f : GetWayDistance(a_vPoint),
            .m_fLeeway = GetHillLeeway(a_vPoint)};
}
