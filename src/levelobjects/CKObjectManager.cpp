#include "levelobjects/CKObjectManager.h"

#include "core/CKClass.h"
#include "engine/CKSavingManager.h"

static const CKClassDescriptor<CKObjectManager> s_Descriptor;

void CKObjectManager::Unload()
{
    m_apListA.clear();
    m_apListB.clear();
}

void CKObjectManager::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_pReference);
    a_rIo.Counted<u32>(m_apListA);
    a_rIo.Counted<u32>(m_apListB);
}

void CKObjectManager::RegisterForSave(CKLoadContext a_eSave)
{
    if (!IsSaveContext(a_eSave))
        Pages().m_pSavingManager->AddObject(this);
}
