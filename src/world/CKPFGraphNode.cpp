#include "world/CKPFGraphNode.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"

#include <algorithm>

static const CKClassDescriptor<CKPFGraphNode> s_Descriptor;

void CKPFGraphNode::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_Area);
    if (a_rIo.IsReading() &&
        !std::isfinite(DistanceVector3(m_Box.maximum, m_Box.minimum) + m_Area.m_fOriginX + m_Area.m_fOriginZ))
    {
        a_rIo.MarkDamaged("lies nowhere");
        m_Area = {};
    }
}

void CKPFGraphNode::Unload()
{
    Super::Unload();
    m_Area = {};
}

bool CKPFGraphNode::Contains(const CKVector3& a_vPoint) const
{
    return IsPointInBox(m_Box, a_vPoint);
}

CKVector3 CKPFGraphNode::GetCellCentre(CKPFCell a_Cell) const
{
    return m_Area.GetCellCentre(a_Cell, std::min(m_Box.minimum.y + k_fBelowFloor, m_Box.maximum.y));
}
