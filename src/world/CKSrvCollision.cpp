#include "world/CKSrvCollision.h"

#include "core/CKClass.h"

#include <algorithm>

static const CKClassDescriptor<CKSrvCollision> s_Descriptor;

CKSrvCollision::CKSrvCollision()
{
    Pages().m_pSrvCollision = this;
}

CKSrvCollision::~CKSrvCollision()
{
    Pages().m_pSrvCollision = nullptr;
}

void CKSrvCollision::SetMeshes(const CKBaseObject& a_rKluster, std::span<CCollisionMeshBase* const> a_apMeshes)
{
    auto it = std::find_if(m_aMeshLists.begin(), m_aMeshLists.end(),
                           [&](const MeshList& a_rList) { return a_rList.m_pKluster == &a_rKluster; });
    if (it == m_aMeshLists.end())
        it = m_aMeshLists.insert(it, {&a_rKluster, {}});
    it->m_apMeshes.assign(a_apMeshes.begin(), a_apMeshes.end());
    if (a_apMeshes.empty())
        m_aMeshLists.erase(it);
}
