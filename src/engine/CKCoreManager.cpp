#include "engine/CKCoreManager.h"

#include "core/CKClass.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKGroupRoot.h"
#include "engine/CKLevel.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKServiceLife.h"
#include "engine/CLocManager.h"

#include <algorithm>

static const CKClassDescriptor<CKCoreManager> s_Descriptor;

void CKCoreManager::Unload()
{
    m_pRootGroup = nullptr;
    m_aHolds.clear();
}

void CKCoreManager::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pRootGroup, m_pServiceLife);
}

bool CKCoreManager::FindObject(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Index, CKRegisteredBase*& a_rpObject)
{
    CKYellowPages& rPages = Pages();
    switch (MakeFullClassId(a_ui32Category, a_ui32ClassId))
    {
    case CKGroupRoot::k_FullClassId:
        a_rpObject = m_pRootGroup;
        break;
    case CKLevel::k_FullClassId:
        a_rpObject = rPages.m_pLevel;
        break;
    case k_FullClassId:
        a_rpObject = this;
        break;
    case CLocManager::k_FullClassId:
        a_rpObject = rPages.m_pLocManager;
        break;
    default:
        if (a_ui32Category != GetCategory() || !rPages.m_pGameManager)
            return false;
        if (rPages.m_pGameManager->GetClassId() != a_ui32ClassId)
            return rPages.m_pGameManager->FindObject(a_ui32Category, a_ui32ClassId, a_ui32Index, a_rpObject);
        a_rpObject = rPages.m_pGameManager;
    }
    return a_rpObject != nullptr;
}

CKBaseObject* CKCoreManager::FindFileObject(CKFullClassId a_FullId) const
{
    return Pages().m_pLoadingManager->GetObjectByIndex(GetCategoryOf(a_FullId), GetClassIdOf(a_FullId), 0);
}

std::size_t CKCoreManager::GetBucketIndex(const CKUniqueId& a_rId)
{
    const auto& raWords = a_rId.m_aWords;
    return (raWords[0] ^ raWords[1] ^ raWords[2] ^ raWords[3]) % std::tuple_size_v<decltype(m_aBuckets)>;
}

void CKCoreManager::AddUidObject(CKBaseObject* a_pObject)
{
    const CKUniqueId* pId = a_pObject->GetUid();
    if (pId && !pId->IsNull())
        m_aBuckets[GetBucketIndex(*pId)].push_back({*pId, a_pObject});
}

void CKCoreManager::RemoveUidObject(CKBaseObject* a_pObject)
{
    const CKUniqueId* pId = a_pObject->GetUid();
    if (!pId)
        return;
    Bucket& raBucket = m_aBuckets[GetBucketIndex(*pId)];
    auto entry = std::find_if(raBucket.rbegin(), raBucket.rend(),
                              [a_pObject](const UidEntry& a_rEntry) { return a_rEntry.m_pObject == a_pObject; });
    if (entry != raBucket.rend())
        raBucket.erase(std::next(entry).base());
}

CKBaseObject* CKCoreManager::FindUidObject(const CKUniqueId& a_rId) const
{
    const Bucket& raBucket = m_aBuckets[GetBucketIndex(a_rId)];
    auto entry = std::find_if(raBucket.rbegin(), raBucket.rend(),
                              [&a_rId](const UidEntry& a_rEntry) { return a_rEntry.m_Id == a_rId; });
    return entry != raBucket.rend() ? entry->m_pObject : nullptr;
}

void CKCoreManager::FreeUidTable()
{
    m_aBuckets = {};
}
