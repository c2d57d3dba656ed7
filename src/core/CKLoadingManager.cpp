#include "core/CKLoadingManager.h"

#include "core/CKClass.h"
#include "core/CKCoreManager.h"

static const CKClassDescriptor<CKLoadingManager> s_Descriptor;

i32 CKLoadingManager::LoadLocalisation(u32, CKLoadContext, i32)
{
    return k_i32FileNotOpened;
}

CKBaseObject* CKLoadingManager::ResolveRef(u32, CKLoadContext)
{
    return nullptr;
}

CKBaseObject* CKLoadingManager::FindUidObject(const CKUniqueId& a_rUid)
{
    return Pages().m_pCoreManager->FindUidObject(a_rUid);
}

u32 CKLoadingManager::GetObjectRef(const CKBaseObject* a_pObject) const
{
    const CKUniqueId* pUid = a_pObject ? a_pObject->GetUid() : nullptr;
    return pUid && !pUid->IsNull() ? k_ui32UidRef : k_ui32NullRef;
}

CKBaseObject* CKLoadingManager::GetObjectByIndex(u32, u32, u32) const
{
    return nullptr;
}
