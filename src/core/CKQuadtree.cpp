#include "core/CKQuadtree.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKQuadtree> s_TreeDescriptor;
static const CKClassDescriptor<CKQuadtreeCell> s_CellDescriptor;

void CKQuadtree::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_apObjects, m_ui32Value);
    a_rIo.Counted<u32>(m_aRecords);
    a_rIo.Counted<u32>(m_aEntries);
    a_rIo.Fields(m_aValues, m_aUpdateFlags);
}

void CKQuadtree::Unload()
{
    m_aRecords.clear();
    m_aRecords.shrink_to_fit();
    m_aEntries.clear();
    m_aEntries.shrink_to_fit();
}

void CKQuadtreeCell::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_apObjects, m_vMinimum, m_vMaximum, m_pTree, m_pParent, m_apChildren);
    a_rIo.Counted<u32>(m_aValues);
}

void CKQuadtreeCell::Unload()
{
    m_aValues.clear();
    m_aValues.shrink_to_fit();
}
