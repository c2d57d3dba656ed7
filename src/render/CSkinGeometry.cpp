#include "render/CSkinGeometry.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CSkinGeometry> s_Descriptor;

void CSkinGeometry::SetHierarchy(gfx::Hierarchy* a_pHierarchy)
{
    if (m_pAtomic)
        m_pAtomic->m_pHierarchy = a_pHierarchy;
}
