#include "ui/movie/CKFlashObjectBase.h"

#include "core/CKClass.h"
#include "ui/movie/CKFlashUI.h"

void CKFlashObjectBase::Unload()
{
    m_sName.clear();
}

void CKFlashObjectBase::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_sName, m_pOwner);
    a_rIo.Unused<u32>(0xFFFFFF); // the label, which is found by its name
    a_rIo.Fields(m_ui8Flags);
}
