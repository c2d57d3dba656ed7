#include "audio/CKSrvSekensorBase.h"

#include "core/CKYellowPages.h"
#include "engine/CKServiceManager.h"

CKSrvSekensorBase* CKSrvSekensorBase::Get()
{
    constexpr u32 k_ui32ClassId = 10;
    const CKServiceManager* pServices = Pages().m_pServiceManager;
    return pServices ? static_cast<CKSrvSekensorBase*>(pServices->FindService(k_ui32ClassId)) : nullptr;
}
