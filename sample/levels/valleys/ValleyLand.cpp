#include "sample/levels/valleys/ValleyLand.h"

#include "authoring/Curves.h"
#include "render/CKSpline4.h"

namespace
{
constexpr f32 k_fRingRadius = 54.0f;
constexpr f32 k_fValleyTurn = 360.0f / f32(k_ValleyCount);
constexpr f32 k_fValleyRadius = 27.0f; // of its floor
constexpr f32 k_afFloors[k_ValleyCount] = {3.0f, 4.0f, 0.9f};

// Where the road runs, in each valley's own x and z.
constexpr CKVector2 k_aavWaypoints[k_ValleyCount][7] = {
    {{-35, -10}, {-24, -3}, {-11, 0}, {1, -1.5f}, {13, -1}, {22, -7}, {34, -11}},
    {{-35, -10}, {-26, -3}, {-13, 4}, {1, 4}, {14, -2}, {26, -5}, {35, -11}},
    {{-35, -11}, {-27, -2}, {-15, 6}, {0, 7}, {14, 5}, {26, -2}, {35, -11}}};
// And the same for every pass. It bends so far towards the hill that no valley is seen from its middle.
constexpr CKVector2 k_avPassWaypoints[] = {{-11, 13}, {-6.5f, 3.5f}, {0, 0}, {6.5f, 3.5f}, {11, 13}};

Place GetPassAfter(Valley a_eValley)
{
    return Place{{}, (f32(a_eValley) + 0.5f) * k_fValleyTurn}.At(0, 36);
}

f32 GetValleyDistance(const CKVector3& a_vPoint)
{
    return DistanceXZ(a_vPoint, GetValley(FindValley(a_vPoint)).m_vPoint);
}

// From the level top of the mill's knoll, which has room for a granary beside the mill.
f32 GetKnollDistance(const CKVector3& a_vPoint)
{
    constexpr f32 k_fMill = 1.0f, k_fGranary = 8.0f, k_fLevel = 7.0f;
    static const CKMatrix s_Mill = GetMill().GetMatrix();
    const CKVector3 v = InverseTransformPoint(s_Mill, FlattenXZ(a_vPoint));
    return std::hypot(v.x - std::clamp(v.x, k_fMill, k_fGranary), v.z) - k_fLevel;
}

f32 GetYardDistance(const CKVector3& a_vPoint)
{
    static const CKMatrix s_Yard = GetMillYard().GetMatrix();
    const CKVector3 v = InverseTransformPoint(s_Yard, FlattenXZ(a_vPoint));
    return std::hypot(std::max(std::abs(v.x) - 0.5f * k_fMillYardSize, 0.0f),
                      std::max(std::abs(v.z) - 0.5f * k_fMillYardSize, 0.0f));
}

// Of the valleys, with ramps between them.
f32 GetFloor(const CKVector3& a_vPoint)
{
    f32 sum = 0.0f, weights = 0.0f;
    for (u32 i = 0; i < k_ValleyCount; ++i)
    {
        const f32 weight = 1.0f / (1.0f + std::pow(DistanceXZ(a_vPoint, GetValley(Valley(i)).m_vPoint) / 20.0f, 7.0f));
        sum += weight * k_afFloors[i];
        weights += weight;
    }
    const f32 rolling = Ease(45.0f, 20.0f, DistanceXZ(a_vPoint, GetValley(k_Fields).m_vPoint));
    const f32 knoll = Ease(8.5f, 0.0f, GetKnollDistance(a_vPoint));
    return sum / weights + rolling * 1.1f * GetRoughness(a_vPoint, 17.0f, 1) * (1.0f - knoll) + 3.4f * knoll;
}

// The hill in the middle, and the ridges that run out from it.
f32 GetHills(const CKVector3& a_vPoint)
{
    const f32 radius = LengthVector3(a_vPoint);
    f32 ridges = 0.0f;
    for (u32 i = 0; i < k_ValleyCount; ++i)
    {
        const CKVector3 vAlong = GetBearing(GetPassAfter(Valley(i)).m_fHeading);
        const CKVector3 vSpine = vAlong * std::clamp(DotVector3(a_vPoint, vAlong), 0.0f, 80.0f);
        ridges = std::max(ridges, 12.0f * Ease(38.0f, 12.0f, DistanceXZ(a_vPoint, vSpine)));
    }
    // Between the village and the clearing, which would be seen from there.
    ridges += 6.5f * Ease(11.0f, 3.0f, DistanceXZ(a_vPoint, GetPassAfter(k_Village).At(-19.0f, 5.0f).m_vPoint));
    const f32 rough = 1.0f + 0.3f * GetRoughness(a_vPoint, 15.0f, 3) * Ease(6.0f, 18.0f, radius);
    return (ridges + 3.0f * Ease(26.0f, 7.0f, radius)) * rough *
           Ease(k_fValleyRadius - 4.0f, k_fValleyRadius + 8.0f, GetValleyDistance(a_vPoint));
}

// Roughly how far it is to the lake; below 0 in it.
f32 GetShoreDistance(const CKVector3& a_vPoint)
{
    constexpr f32 k_fRadius = 88.0f;
    const f32 bays = 1.5f + 16.0f * Ease(35.0f, 90.0f, DistanceXZ(a_vPoint, GetValley(k_Lakeside).m_vPoint));
    return DistanceXZ(a_vPoint, GetValley(k_Lakeside).At(0, 13.0f + k_fRadius).m_vPoint) - k_fRadius +
           bays * GetRoughness(a_vPoint, 26.0f, 2);
}

// A step as steep as the land can have it, in the middle of its slab.
f32 GetGullyStep(f32 a_fSlab, f32 a_fAt)
{
    constexpr f32 k_fSteepness = 0.3f;
    const f32 middle = a_fSlab + 0.5f * Gully::k_fSlab;
    return Ease(middle - k_fSteepness, middle + k_fSteepness, a_fAt);
}

f32 GetGullyFloor(f32 a_fZ)
{
    const f32 hollow = Ease(Gully::k_fBrink, Gully::k_fHollow, a_fZ) - GetGullyStep(Gully::k_fLowerTerrace, a_fZ);
    return std::lerp(Gully::k_fRoad, Gully::k_fBottom, hollow) +
           Gully::k_fStep * (GetGullyStep(Gully::k_fTerrace, a_fZ) + GetGullyStep(Gully::k_fUpperTerrace, a_fZ));
}

// Cuts the gully out of the ridge, whose rim is high enough all round.
void AddGully(Land::Knot& a_rKnot, const CKVector3& a_vPoint)
{
    constexpr f32 k_fMouth = 2.5f, k_fDepth = 9.0f;
    constexpr f32 k_fWallFoot = 0.2f, k_fWallTop = 2.4f, k_fRim = 4.0f, k_fFlank = 12.0f;
    const CKVector3 vLocal = InverseTransformPoint(Gully::GetPlace().GetMatrix(), FlattenXZ(a_vPoint));
    const f32 outside =
        std::max(std::abs(vLocal.x) - Gully::GetHalfWidth(vLocal.x, vLocal.z), vLocal.z - Gully::k_fEnd);
    if (vLocal.z < 0.0f || outside > k_fFlank)
        return;
    const f32 floor = GetGullyFloor(vLocal.z), inside = Ease(0.0f, k_fMouth, vLocal.z);
    const f32 rim = std::max(floor, Gully::k_fRoad) + k_fDepth - a_rKnot.m_fHeight;
    a_rKnot.m_fHeight +=
        std::max(rim, 0.0f) * Ease(k_fFlank, k_fRim, outside) * Ease(k_fMouth, 5.0f * k_fMouth, vLocal.z);
    a_rKnot.m_fHeight = std::lerp(a_rKnot.m_fHeight, floor, inside * Ease(k_fWallTop, k_fWallFoot, outside));
    a_rKnot.m_fLeeway = std::max(a_rKnot.m_fLeeway, std::min(-outside, vLocal.z - 0.4f * k_fMouth));
}
} // namespace

Place Gully::GetPlace()
{
    return GetPassAfter(k_Fields).At(-13.0f, 15.0f);
}

CKBox Gully::GetZone()
{
    constexpr f32 k_fHeadroom = 8.0f;
    return MakeBoxBetween(GetPlace().ToWorld({-k_fHalfWidth, k_fBottom - 1.0f, k_fBrink}),
                          GetPlace().ToWorld({k_fHalfWidth, k_fFloor + k_fHeadroom, k_fEnd}));
}

f32 Gully::GetHalfWidth(f32 a_fX, f32 a_fZ)
{
    return k_fHalfWidth + (a_fX < 0.0f ? 0.9f * std::max(7.0f - a_fZ, 0.0f) : 0.0f);
}

Place GetValley(Valley a_eValley)
{
    const f32 heading = k_fValleyTurn * f32(a_eValley);
    return {GetBearing(heading) * k_fRingRadius, heading};
}

Valley FindValley(const CKVector3& a_vPoint)
{
    const f32 heading = HeadingAngleFromZ(FlattenXZ(a_vPoint)) * k_fRadiansToDegrees;
    return Valley(u32(heading / k_fValleyTurn + 0.5f) % k_ValleyCount);
}

Road::Road()
{
    std::vector<CKVector3> avWay;
    for (u32 i = 0; i < k_ValleyCount; ++i)
    {
        for (const CKVector2& v : k_aavWaypoints[i])
            avWay.push_back(GetValley(Valley(i)).At(v.x, v.y).m_vPoint);
        for (const CKVector2& v : k_avPassWaypoints)
            avWay.push_back(GetPassAfter(Valley(i)).At(v.x, v.y).m_vPoint);
    }
    const auto get = [&](std::size_t a_Index) { return avWay[a_Index % avWay.size()]; };
    for (std::size_t i = avWay.size(); i < 2 * avWay.size(); ++i)
        m_avControlPoints.insert(m_avControlPoints.end(),
                                 {get(i), get(i) + (get(i + 1) - get(i - 1)) * (1.0f / 6.0f),
                                  get(i + 1) - (get(i + 2) - get(i)) * (1.0f / 6.0f), get(i + 1)});
    CKSpline4 curve;
    MakeCurve(curve, m_avControlPoints, 1024);
    constexpr u32 k_ui32Points = 240;
    m_fStep = curve.GetLength() / k_ui32Points;
    for (u32 i = 0; i < k_ui32Points; ++i)
        m_avPoints.push_back(curve.GetPointAt(m_fStep * f32(i)));
}

Place Road::At(f32 a_fAlong) const
{
    const auto getPoint = [this](f32 a_fMetres)
    {
        const f32 steps = (a_fMetres + GetLength()) / m_fStep;
        const std::size_t i = std::size_t(steps), count = m_avPoints.size();
        return MixVector3(m_avPoints[i % count], m_avPoints[(i + 1) % count], steps - f32(i));
    };
    return {getPoint(a_fAlong), Place{getPoint(a_fAlong - m_fStep)}.Facing(getPoint(a_fAlong + m_fStep)).m_fHeading};
}

Place Road::Beside(f32 a_fAlong, f32 a_fAside) const
{
    return At(a_fAlong).At(-a_fAside, 0, a_fAside > 0.0f ? 90.0f : -90.0f);
}

Road::Nearest Road::Find(const CKVector3& a_vPoint) const
{
    const auto getDistanceSq = [&](const CKVector3& a_v) { return LengthSquaredVector3(FlattenXZ(a_vPoint - a_v)); };
    const auto nearest = std::ranges::min_element(m_avPoints, {}, getDistanceSq);
    const f32 along = f32(nearest - m_avPoints.begin()) * m_fStep;
    const CKVector3 vLocal = InverseTransformPoint(At(along).GetMatrix(), FlattenXZ(a_vPoint));
    const f32 ahead = std::clamp(vLocal.z, -m_fStep, m_fStep);
    return {along + ahead, std::copysign(std::hypot(vLocal.x, vLocal.z - ahead), -vLocal.x)};
}

f32 Road::FindAlong(Valley a_eValley, f32 a_fX) const
{
    const CKMatrix valley = GetValley(a_eValley).GetMatrix();
    f32 along = Find(valley.position).m_fAlong;
    for (u32 i = 0; i < 8; ++i)
        along += a_fX - InverseTransformPoint(valley, At(along).m_vPoint).x;
    return along;
}

f32 Road::GetPass(Valley a_eValley) const
{
    return Find(GetPassAfter(a_eValley).m_vPoint).m_fAlong;
}

const Road& GetRoad()
{
    static const Road s_Road;
    return s_Road;
}

Place GetMill()
{
    const Place valley = GetValley(k_Fields);
    return valley.At(11, 23).Facing(valley.At(5, 0).m_vPoint);
}

Place GetMillYard()
{
    return GetValley(k_Fields).At(25, 7.5f, 14);
}

Place GetPasture()
{
    static const Place s_Pasture = GetRoad().Beside(GetRoad().FindAlong(k_Fields, -22), 7.5f);
    return s_Pasture;
}

Place GetClearing()
{
    static const Place s_Clearing =
        GetPassAfter(k_Village).At(-7.3f, 8.6f).Facing(GetRoad().At(GetRoad().GetPass(k_Village) - 3.0f).m_vPoint);
    return s_Clearing;
}

// The greater one, but where both are about as great, the corner between them is rounded off.
static f32 Join(f32 a_fFirst, f32 a_fSecond, f32 a_fReach)
{
    const f32 share = std::max(1.0f - std::abs(a_fFirst - a_fSecond) / a_fReach, 0.0f);
    return std::max(a_fFirst, a_fSecond) + 0.25f * a_fReach * share * share;
}

Land::Knot GetLieOfValleys(const CKVector3& a_vPoint)
{
    constexpr f32 k_fRoadRise = 0.15f; // of the ridges' height; it cuts through the rest
    constexpr f32 k_fBesideRoad = 3.1f, k_fBesideMill = 2.0f, k_fBesideYard = 1.2f;
    constexpr f32 k_fPasture = 8.5f, k_fWading = 0.2f;
    constexpr f32 k_fClearingMouth = 5.0f; // whoever runs beside the road is led back to it
    constexpr f32 k_fYardMouth = 4.0f;     // the way out towards the gorge
    const f32 radius = LengthVector3(a_vPoint);
    const f32 aside = radius < Land::k_fFineReach ? GetRoad().Find(a_vPoint).m_fAside : radius - k_fRingRadius;
    const f32 rough = GetRoughness(a_vPoint, 6.0f, 2);
    const f32 fromClearing = DistanceXZ(a_vPoint, GetClearing().m_vPoint) - k_fClearingRadius;
    const f32 uncut =
        std::min(Ease(2.4f, 9.0f + 1.5f * rough, std::abs(aside)), Ease(0.3f, 4.5f + rough, fromClearing));
    const f32 yard = GetYardDistance(a_vPoint), pasture = DistanceXZ(a_vPoint, GetPasture().m_vPoint);
    const f32 dry = std::lerp(GetFloor(a_vPoint) + GetHills(a_vPoint) * std::lerp(k_fRoadRise, 1.0f, uncut) +
                                  std::max(GetFarHills(a_vPoint), -0.5f),
                              k_afFloors[k_Fields], Ease(3.5f, 0.0f, yard));
    const f32 shore = GetShoreDistance(a_vPoint);
    const f32 height = std::min(dry, std::max(shore * (0.2f + 0.004f * std::max(shore, 0.0f)), -4.0f));
    const f32 road = Join(k_fBesideRoad - std::abs(aside), -fromClearing, k_fClearingMouth);
    const f32 leeway =
        std::max({k_fValleyRadius - GetValleyDistance(a_vPoint), k_fBesideMill - GetKnollDistance(a_vPoint),
                  k_fPasture - pasture, Join(road, k_fBesideYard - yard, k_fYardMouth)});
    Land::Knot knot = {height, aside, std::min(leeway, (height - Land::k_fWaterLevel + k_fWading) * 5.0f)};
    AddGully(knot, a_vPoint);
    return knot;
}
