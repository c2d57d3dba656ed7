#include "world/CKMeshKluster.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKLinks.h"
#include "core/CKYellowPages.h"
#include "engine/CKLevel.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

static const CKClassDescriptor<CKMeshKluster> s_Descriptor;

void CKMeshKluster::Unload()
{
    OnSectorOut();
    m_apMeshes.clear();
    m_apSecondMeshes.clear();
    m_apThirdMeshes.clear();
    m_pNext = nullptr;
}

void CKMeshKluster::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u16 ui16Count = static_cast<u16>(m_apMeshes.size());
    u16 ui16SecondCount = static_cast<u16>(m_apSecondMeshes.size());
    u16 ui16ThirdCount = static_cast<u16>(m_apThirdMeshes.size());
    a_rIo.Fields(m_Bounds, ui16Count, ui16SecondCount, ui16ThirdCount);
    a_rIo.Elements(m_apMeshes, ui16Count);
    a_rIo.Elements(m_apSecondMeshes, ui16SecondCount);
    a_rIo.Elements(m_apThirdMeshes, ui16ThirdCount);
    a_rIo.Fields(m_pNext);
}

void CKMeshKluster::CheckLinks()
{
    for (std::vector<CCollisionMeshBase*>* papMeshes : {&m_apMeshes, &m_apSecondMeshes, &m_apThirdMeshes})
        std::erase(*papMeshes, nullptr); // a damaged file
    CutRing(this, &CKMeshKluster::m_pNext);
}

void CKMeshKluster::OnSectorIn()
{
    Pages().m_pLevel->m_ui8SceneFlags |= CKLevel::k_ui8SceneChanged;
    Rebuild();
}

void CKMeshKluster::OnSectorOut()
{
    if (m_apActive.empty())
        return;
    m_apActive.clear();
    ShowActive();
}

void CKMeshKluster::Refresh(const CKTimer&)
{
    Rebuild();
}

void CKMeshKluster::Rebuild()
{
    m_ui8Parity ^= 1;
    for (CCollisionMeshBase* pMesh : m_apMeshes)
        pMesh->Refresh(m_ui8Parity);
    SortActive();
    for (CCollisionMeshBase* pMesh : m_apSecondMeshes)
        pMesh->Refresh(m_ui8Parity);
}

void CKMeshKluster::SortActive()
{
    bool bChanged = Pages().m_pLevel->m_ui8SceneFlags & CKLevel::k_ui8SceneChanged;
    if (bChanged)
    {
        m_apActive.clear();
        std::ranges::copy_if(m_apMeshes, std::back_inserter(m_apActive),
                             [](const CCollisionMeshBase* a_pMesh)
                             { return a_pMesh->m_ui16Flags & CCollisionMeshBase::k_ui32StopsBodies; });
    }
    if (!std::ranges::is_sorted(m_apActive, std::greater(), &CCollisionMeshBase::m_fSortKey))
    {
        std::ranges::sort(m_apActive, std::greater(), &CCollisionMeshBase::m_fSortKey);
        bChanged = true;
    }
    if (bChanged)
        ShowActive();
}

void CKMeshKluster::ShowActive()
{
    if (CKSrvCollision* pCollision = Pages().m_pSrvCollision)
        pCollision->SetMeshes(*this, m_apActive);
}
