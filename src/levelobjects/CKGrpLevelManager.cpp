#include "levelobjects/CKGrpLevelManager.h"

#include "core/CKClass.h"
#include "engine/CKGameManagerBase.h"
#include "levelobjects/CKHkWeatherCenter.h"

static const CKClassDescriptor<CKGrpLevelManager> s_Descriptor;

CKHkWeatherCenter* CKGrpLevelManager::FindWeatherCenter()
{
    if (const auto* pGroup = CastTo<CKGrpLevelManager>(Pages().m_pGameManager->m_pLevelGroup))
        for (CKHkBase* pMember : pGroup->GetMemberList())
            if (auto* pCenter = CastTo<CKHkWeatherCenter>(pMember))
                return pCenter;
    return nullptr;
}
