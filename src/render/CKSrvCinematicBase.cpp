#include "render/CKSrvCinematicBase.h"

#include "core/CKYellowPages.h"
#include "engine/CKServiceManager.h"

CKSrvCinematicBase& CKSrvCinematicBase::Get()
{
    constexpr u32 k_ui32ClassId = 4;
    return static_cast<CKSrvCinematicBase&>(*Pages().m_pServiceManager->FindService(k_ui32ClassId));
}
