#include "enemies/CKEnemySectorCpnt.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"

static const CKClassDescriptor<CKEnemySectorCpnt> s_Descriptor;

template <std::size_t Count>
static void TransferTogether(CKBodyIo& a_rIo, std::array<CKEnemySectorCpnt::List, Count>& a_raLists)
{
    u8 ui8Count = static_cast<u8>(a_raLists[0].size());
    a_rIo.Fields(ui8Count);
    for (CKEnemySectorCpnt::List& raList : a_raLists)
        a_rIo.Elements(raList, ui8Count);
}

void CKEnemySectorCpnt::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    TransferTogether(a_rIo, m_aaObjects);
    for (List& raList : m_aaFurther)
        a_rIo.Counted<u8>(raList);
    a_rIo.Fields(m_pObject);
    TransferTogether(a_rIo, m_aaPairs);
}

void CKEnemySectorCpnt::Unload()
{
    m_aaObjects = m_aaFurther = {};
    m_pObject = nullptr;
    m_aaPairs = {};
}
