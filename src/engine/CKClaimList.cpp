#include "engine/CKClaimList.h"

#include "engine/CKSectorObjectBase.h"

#include <algorithm>

bool CKClaimList::Set(CKBaseObject& a_rWho, bool a_bOn)
{
    const bool bWas = !IsEmpty();
    if (!a_bOn)
        std::erase(m_apOwners, &a_rWho);
    else if (!Contains(a_rWho))
        m_apOwners.push_back(&a_rWho);
    return bWas == IsEmpty();
}

bool CKClaimList::ForgetSector(u32 a_ui32Sector)
{
    const auto goes = [=](const CKBaseObject* a_pOwner) { return LivesInSector(*a_pOwner, a_ui32Sector); };
    return std::erase_if(m_apOwners, goes) != 0 && IsEmpty();
}

bool CKClaimList::Contains(const CKBaseObject& a_rWho) const
{
    return std::ranges::count(m_apOwners, &a_rWho) != 0;
}

bool CKClaimList::LivesInSector(const CKBaseObject& a_rWho, u32 a_ui32Sector)
{
    const auto* pObject = CastTo<CKSectorObjectBase>(&a_rWho);
    return pObject && pObject->m_ui32Sector == a_ui32Sector;
}
