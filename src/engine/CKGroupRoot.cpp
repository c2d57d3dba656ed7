#include "engine/CKGroupRoot.h"

#include "core/CKClass.h"
#include "engine/CKSavingManager.h"

static const CKClassDescriptor<CKGroupRoot> s_Descriptor;

void CKGroupRoot::RegisterForSave(CKLoadContext a_eSave)
{
    Pages().m_pSavingManager->AddObject(this);
    Super::RegisterForSave(a_eSave);
}
