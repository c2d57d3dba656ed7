#include "core/CKYellowPages.h"

#include "audio/CKSoundManager.h"
#include "core/CKCoreManager.h"
#include "core/CKGameLoop.h"
#include "core/CKServiceManager.h"
#include "input/CKInput.h"
#include "render/CKGraphic.h"
#include "world/CKSrvCollision.h"

bool CKYellowPages::GetObject(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Index,
                              CKRegisteredBase*& a_rpObject) const
{
    const auto ask = [&](CKRegisteredBase* a_pOwner)
    { return a_pOwner && a_pOwner->FindObject(a_ui32Category, a_ui32ClassId, a_ui32Index, a_rpObject); };
    switch (a_ui32Category)
    {
    case 0: // managers
        for (CKManagerBase* pManager :
             std::initializer_list<CKManagerBase*>{m_pServiceManager, m_pGraphic, m_pSoundManager, m_pInput})
            if (pManager && pManager->GetClassId() == a_ui32ClassId)
            {
                a_rpObject = pManager;
                return true;
            }
        return ask(m_pGameLoop);
    case 1: // services
        a_rpObject = m_pServiceManager ? m_pServiceManager->FindService(a_ui32ClassId) : nullptr;
        return a_rpObject != nullptr;
    case 2:  // game objects
    case 4:  // groups
    case 12: // logic objects
        return ask(m_pCoreManager);
    case 11: // scene nodes: collision has some of its own
        return a_ui32ClassId == 6 ? ask(m_pSrvCollision) : ask(m_pGraphic);
    case 10: // geometries
    case 13: // graphics objects
        return ask(m_pGraphic);
    default:
        return false;
    }
}
