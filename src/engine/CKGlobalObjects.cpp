#include "engine/CKGlobalObjects.h"

#include "audio/CKSoundManager.h"
#include "core/CKYellowPages.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGameLoop.h"
#include "engine/CKServiceManager.h"
#include "input/CKInput.h"
#include "render/CKGraphic.h"
#include "world/CKSrvCollision.h"

CKRegisteredBase* FindGlobalObject(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Index)
{
    const CKYellowPages& rPages = Pages();
    const auto ask = [&](CKRegisteredBase* a_pOwner)
    {
        CKRegisteredBase* pObject = nullptr;
        const bool bFound = a_pOwner && a_pOwner->FindObject(a_ui32Category, a_ui32ClassId, a_ui32Index, pObject);
        return bFound ? pObject : nullptr;
    };
    switch (a_ui32Category)
    {
    case 0: // managers
        for (CKManagerBase* pManager : std::initializer_list<CKManagerBase*>{
                 rPages.m_pServiceManager, rPages.m_pGraphic, rPages.m_pSoundManager, rPages.m_pInput})
            if (pManager && pManager->GetClassId() == a_ui32ClassId)
                return pManager;
        return ask(rPages.m_pGameLoop);
    case 1: // services
        return rPages.m_pServiceManager ? rPages.m_pServiceManager->FindService(a_ui32ClassId) : nullptr;
    case 2:  // game objects
    case 4:  // groups
    case 12: // logic objects
        return ask(rPages.m_pCoreManager);
    case 11: // scene nodes: collision has some of its own
        return a_ui32ClassId == 6 ? ask(rPages.m_pSrvCollision) : ask(rPages.m_pGraphic);
    case 10: // geometries
    case 13: // graphics objects
        return ask(rPages.m_pGraphic);
    default:
        return nullptr;
    }
}
