#include "showcase/TourGuide.h"

#include "core/CKGeometry.h"
#include "render/CKSplineBase.h"

namespace
{
constexpr u32 k_ui32Places = 256; // of the curve, where it can be joined
constexpr f32 k_fLookAhead = 2.5f;
constexpr f32 k_fPatience = 6.0f; // seconds
} // namespace

TourGuide::TourGuide(const CKSplineBase& a_rCurve, const CKVector3& a_vPosition) : m_rCurve(a_rCurve)
{
    for (u32 i = 1; i < k_ui32Places; ++i)
    {
        const f32 along = m_rCurve.GetLength() * f32(i) / k_ui32Places;
        if (DistanceXZ(m_rCurve.GetPointAt(along), a_vPosition) < DistanceXZ(GetGoal(), a_vPosition))
            m_fGoal = along;
    }
}

CKVector3 TourGuide::Lead(const CKVector3& a_vPosition, f32 a_fFrameTime)
{
    m_fWaited += a_fFrameTime;
    if (const f32 spare = k_fLookAhead - DistanceXZ(GetGoal(), a_vPosition); spare > 0.01f)
    {
        m_fGoal += spare;
        m_fGoal -= m_fGoal >= m_rCurve.GetLength() ? m_rCurve.GetLength() : 0.0f;
        m_fWaited = 0.0f;
    }
    CKVector3 vWay = FlattenXZ(GetGoal() - a_vPosition);
    NormalizeVector3(vWay);
    return vWay;
}

bool TourGuide::IsLost() const
{
    return m_fWaited > k_fPatience;
}

CKVector3 TourGuide::GetGoal() const
{
    return m_rCurve.GetPointAt(m_fGoal);
}
