#include "engine/CKAccessorBase.h"

#include "core/CKYellowPages.h"
#include "engine/CKSavingManager.h"

void CKAccessorBase::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::Level)
        Pages().m_pSavingManager->AddObject(this);
}
