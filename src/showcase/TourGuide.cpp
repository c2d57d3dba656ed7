#include "showcase/TourGuide.h"

#include "core/CKShapes.h"
#include "render/CKSplineBase.h"

#include <algorithm>

namespace
{
constexpr u32 k_ui32Places = 256; // of the curve, where it can be joined
constexpr f32 k_fLookAhead = 2.5f;
constexpr f32 k_fOnCurve = 1.5f;
constexpr f32 k_fStride = 0.7f; // between the points of the trail: too short to reach through a fence

// Seconds without getting on.
constexpr f32 k_fTimeToTurnBack = 0.7f;
constexpr f32 k_fPatience = 3.0f;
} // namespace

TourGuide::TourGuide(const CKSplineBase& a_rCurve, const CKVector3& a_vPosition)
    : m_rCurve(a_rCurve), m_avTrail{a_vPosition}
{
    ChooseNearestGoal(a_vPosition);
}

void TourGuide::Watch(const CKVector3& a_vPosition)
{
    m_bRetracing = false;
    m_ui32Retreats = 0;
    m_fStalled = 0.0f;
    if (!ExtendTrail(a_vPosition))
        return;
    ChooseNearestGoal(a_vPosition);
    if (IsWithinDistanceXZ(GetGoal(), a_vPosition, k_fOnCurve))
        m_avTrail = {a_vPosition};
}

CKVector3 TourGuide::Lead(const CKVector3& a_vPosition, f32 a_fFrameTime)
{
    m_fStalled += a_fFrameTime;
    if (!m_bRetracing && m_fStalled > k_fTimeToTurnBack && m_avTrail.size() > 1)
    {
        m_bRetracing = true;
        ++m_ui32Retreats;
    }
    if (m_bRetracing)
        ShortenTrail(a_vPosition);
    else
        MoveGoalAhead(a_vPosition);
    CKVector3 vWay = FlattenXZ((m_bRetracing ? m_avTrail.back() : GetGoal()) - a_vPosition);
    NormalizeVector3(vWay);
    return vWay;
}

bool TourGuide::IsLost() const
{
    return m_fStalled > k_fPatience || m_ui32Retreats > 1;
}

CKVector3 TourGuide::GetGoal() const
{
    return m_rCurve.GetPointAt(m_fGoal);
}

void TourGuide::ChooseNearestGoal(const CKVector3& a_vPosition)
{
    f32 nearest = DistanceXZ(GetGoal(), a_vPosition);
    for (u32 i = 0; i < k_ui32Places; ++i)
    {
        const f32 along = m_rCurve.GetLength() * f32(i) / k_ui32Places;
        if (const f32 distance = DistanceXZ(m_rCurve.GetPointAt(along), a_vPosition); distance < nearest)
        {
            nearest = distance;
            m_fGoal = along;
        }
    }
}

void TourGuide::MoveGoalAhead(const CKVector3& a_vPosition)
{
    const std::size_t trailLength = m_avTrail.size();
    if (const f32 spare = k_fLookAhead - DistanceXZ(GetGoal(), a_vPosition); spare > 0.01f)
    {
        m_fGoal += spare;
        m_fGoal -= m_fGoal >= m_rCurve.GetLength() ? m_rCurve.GetLength() : 0.0f;
        m_avTrail = {a_vPosition};
        m_ui32Retreats = 0;
        m_fStalled = 0.0f;
    }
    else if (ExtendTrail(a_vPosition) && m_avTrail.size() > trailLength)
        m_fStalled = 0.0f;
}

// Where he crosses it, the loop is cut off.
bool TourGuide::ExtendTrail(const CKVector3& a_vPosition)
{
    const auto isNear = [&](const CKVector3& a_v) { return IsWithinDistanceXZ(a_v, a_vPosition, k_fStride); };
    if (isNear(m_avTrail.back()))
        return false;
    if (const auto crossing = std::ranges::find_if(m_avTrail, isNear); crossing != m_avTrail.end())
        m_avTrail.erase(crossing + 1, m_avTrail.end());
    else
        m_avTrail.push_back(a_vPosition);
    return true;
}

// At its beginning the tour goes on.
void TourGuide::ShortenTrail(const CKVector3& a_vPosition)
{
    for (; m_avTrail.size() > 1 && IsWithinDistanceXZ(m_avTrail.back(), a_vPosition, k_fStride); m_fStalled = 0.0f)
        m_avTrail.pop_back();
    if (m_avTrail.size() == 1 && IsWithinDistanceXZ(m_avTrail.back(), a_vPosition, k_fStride))
    {
        m_bRetracing = false;
        ChooseNearestGoal(a_vPosition);
    }
}
