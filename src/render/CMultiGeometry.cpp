#include "render/CMultiGeometry.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CMultiGeometry> s_Descriptor;

bool CMultiGeometry::IsCrossedBy(const CKVector3& a_vFrom, const CKVector3& a_vTo) const
{
    if (m_ui8ShapeVariant != k_Crossing || m_ui8CrossingDirection > k_ToPlusZ)
        return false;
    constexpr f32 CKVector3::*k_apAxes[][3] = {{&CKVector3::x, &CKVector3::y, &CKVector3::z},
                                               {&CKVector3::y, &CKVector3::x, &CKVector3::z},
                                               {&CKVector3::z, &CKVector3::x, &CKVector3::y}};
    const auto [pAlong, pAcross, pUp] = k_apAxes[m_ui8CrossingDirection / 2];
    const f32 sign = m_ui8CrossingDirection % 2 != 0 ? 1.0f : -1.0f;
    const f32 before = (a_vFrom.*pAlong - m_vCrossingCentre.*pAlong) * sign;
    const f32 after = (a_vTo.*pAlong - m_vCrossingCentre.*pAlong) * sign;
    if (!(before < 0.0f && after >= 0.0f))
        return false;
    const CKVector3 vHit = a_vFrom + (a_vTo - a_vFrom) * (before / (before - after)) - m_vCrossingCentre;
    return std::abs(vHit.*pAcross) < m_vCrossingHalfSizes.x && std::abs(vHit.*pUp) < m_vCrossingHalfSizes.y;
}
