#include "game/manager/CKHeroClaims.h"

#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"

// Of two classes that aren't listed, the later claim wins.
bool CKHeroClaims::IsOutranked(CKFullClassId a_New, CKFullClassId a_Current) const
{
    for (const u32 ui32Class : m_ClassPriorityList)
        if (ui32Class == a_New || ui32Class == a_Current)
            return ui32Class == a_Current;
    return false;
}

bool CKHeroClaims::Add(CKBaseObject& a_rObject, u8 a_ui8Kind, const CKGrpHeroBase& a_rHeroes, u32 a_ui32Player)
{
    const auto apHeroes = a_rHeroes.GetControlledHeroes();
    if (a_ui32Player >= apHeroes.size() || a_ui32Player >= m_aClaims.size())
        return false;
    Claim& rClaim = m_aClaims[a_ui32Player];
    const CKFullClassId newClass = a_rObject.GetFullClassId();
    if (rClaim.m_pObject &&
        (rClaim.m_pObject->GetFullClassId() == newClass || IsOutranked(newClass, rClaim.m_pObject->GetFullClassId())))
        return false;
    const CKHeroAccess& rHero = *apHeroes[a_ui32Player];
    const bool bAccepts = rHero.GetOwner() ? rHero.GetOwner() == &a_rObject : rHero.CanAttachTo(a_rObject, a_ui8Kind);
    if (bAccepts)
        rClaim = {&a_rObject, a_ui8Kind};
    return bAccepts;
}

CKHeroClaims::Claim CKHeroClaims::Get(u32 a_ui32Player) const
{
    return a_ui32Player < m_aClaims.size() ? m_aClaims[a_ui32Player] : Claim();
}
