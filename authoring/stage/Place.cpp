#include "authoring/stage/Place.h"

namespace
{
// From 0 to just below 1.
f32 Scramble(u32 a_ui32Number)
{
    u32 hash = (a_ui32Number ^ a_ui32Number >> 16) * 0x7FEB352Du;
    hash = (hash ^ hash >> 15) * 0x846CA68Bu;
    return f32((hash ^ hash >> 16) >> 8) / f32(1 << 24);
}

f32 GetOctave(f32 a_fX, f32 a_fY)
{
    const f32 column = std::floor(a_fX), row = std::floor(a_fY);
    const f32 across = Ease(0.0f, 1.0f, a_fX - column), down = Ease(0.0f, 1.0f, a_fY - row);
    constexpr u32 k_ui32RowStep = 57'331;
    const u32 corner = u32(i32(column)) + u32(i32(row)) * k_ui32RowStep;
    const auto getEdge = [&](u32 a_ui32Left)
    { return Scramble(a_ui32Left) * (1.0f - across) + Scramble(a_ui32Left + 1) * across; };
    return (getEdge(corner) * (1.0f - down) + getEdge(corner + k_ui32RowStep) * down) * 2.0f - 1.0f;
}
} // namespace

CKBox MakeBoxBetween(const CKVector3& a_vCorner, const CKVector3& a_vOpposite)
{
    const CKVector3 avCorners[] = {a_vCorner, a_vOpposite};
    CKBox box;
    GrowBoxByPoints(box, avCorners, 2);
    return box;
}

CKMatrix Place::GetMatrix(f32 a_fScale) const
{
    CKMatrix matrix;
    SetMatrixAtAxis(matrix, GetBearing(m_fHeading));
    SetMatrixRight(matrix, CrossVector3(k_vUpwards, matrix.at));
    ScaleMatrixAxes(matrix, a_fScale);
    SetMatrixPosition(matrix, m_vPoint);
    return matrix;
}

Place Place::Facing(const CKVector3& a_vTarget) const
{
    return {m_vPoint, HeadingAngleFromZ(FlattenXZ(a_vTarget - m_vPoint)) * k_fRadiansToDegrees};
}

f32 Dice::Roll(f32 a_fLow, f32 a_fHigh)
{
    return a_fLow + (a_fHigh - a_fLow) * Scramble(++m_ui32State);
}

CKVector3 Dice::RollDirection()
{
    const f32 height = Spread(1.0f);
    return GetBearing(Roll(0.0f, 360.0f)) * std::sqrt(1.0f - height * height) + k_vUpwards * height;
}

f32 GetSwell(f32 a_fX, f32 a_fY, u32 a_ui32Octaves)
{
    f32 sum = 0.0f, total = 0.0f;
    for (f32 weight = 1.0f; a_ui32Octaves-- > 0; weight *= 0.5f)
    {
        sum += weight * GetOctave(a_fX, a_fY);
        total += weight;
        const f32 turned = 1.6f * a_fX + 1.2f * a_fY + 17.0f; // so that no lattice shows
        a_fY = 1.6f * a_fY - 1.2f * a_fX;
        a_fX = turned;
    }
    return sum / total;
}

CKColour ToColour(const Tint& a_rTint, f32 a_fAlpha)
{
    const auto toByte = [](f32 a_f) { return u8(std::clamp(a_f, 0.0f, 1.0f) * 255.0f + 0.5f); };
    return {toByte(a_rTint.x), toByte(a_rTint.y), toByte(a_rTint.z), toByte(a_fAlpha)};
}
