#include "core/CKAccessorBase.h"

#include "core/CKSavingManager.h"
#include "core/CKYellowPages.h"

void CKAccessorBase::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::Level)
        Pages().m_pSavingManager->AddObject(this);
}
