#include "render/CMultiGeometryBasic.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "engine/CKSavingManager.h"

static const CKClassDescriptor<CMultiGeometryBasic> s_Descriptor;

void CMultiGeometryBasic::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui8ShapeVariant);
    m_ui8ShapeVariant &= 3;
    f32 fSquaredRadius = m_Sphere.radius * m_Sphere.radius;
    if (m_ui8ShapeVariant == k_Box)
        a_rIo.Fields(m_Box);
    else if (m_ui8ShapeVariant == k_Sphere)
        a_rIo.Fields(m_Sphere, fSquaredRadius);
    else if (m_ui8ShapeVariant == k_Crossing)
        a_rIo.Fields(m_vCrossingCentre, m_vCrossingHalfSizes, m_ui8CrossingDirection);
}

void CMultiGeometryBasic::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::Level)
        Pages().m_pSavingManager->AddObject(this);
}

bool CMultiGeometryBasic::Contains(const CKVector3& a_vPoint) const
{
    if (m_ui8ShapeVariant == k_Box)
        return IsPointInBox(m_Box, a_vPoint);
    return m_ui8ShapeVariant == k_Sphere && IsWithinDistance(a_vPoint, m_Sphere.centre, m_Sphere.radius);
}
