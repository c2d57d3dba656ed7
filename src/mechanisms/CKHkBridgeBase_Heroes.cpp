// Followers who stand on a bridge that goes in are walked to its near end.

#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkBridgeBase.h"
#include "render/CNode.h"
#include "world/CKPFGraphElement.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>

CKVector3 CKHkBridgeBase::GetSafePoint() const
{
    const CKPFGraphElement* pNearEnd = m_apPathLinks[k_NearEnd];
    if (!pNearEnd || !pNearEnd->IsPresent() || !Pages().m_pSrvPathFinding)
        return m_pNode ? m_pNode->GetWorldPosition() : CKVector3();
    CKPFPosition point = {MixVector3(pNearEnd->m_Box.minimum, pNearEnd->m_Box.maximum, 0.5f)};
    Pages().m_pSrvPathFinding->LocateNode(point);
    return Pages().m_pSrvPathFinding->PutOnGround(point).m_vPoint;
}

void CKHkBridgeBase::CarryHero(CKHeroAccess& a_rHero)
{
    constexpr f32 k_fTimeLimit = 5.0f;
    const auto itFree = std::ranges::find(m_apCarried, nullptr);
    if (itFree == m_apCarried.end() || std::ranges::find(m_apCarried, &a_rHero) != m_apCarried.end() ||
        !a_rHero.AttachToOwner(*this, CKHeroAccess::k_AttachAlive))
        return;
    *itFree = &a_rHero;
    a_rHero.SetInvulnerable(*this, true);
    a_rHero.SetMovementOwnerDriven(true);
    const CKVector3 vSafe = GetSafePoint();
    CKVector3 vWay = FlattenXZ(vSafe - a_rHero.GetPosition());
    if (NormalizeVector3(vWay) == 0.0f)
        vWay = a_rHero.GetDirection();
    if (!m_aSegments.empty() && a_rHero.GetStandingObject() == m_aSegments.front().m_pMesh)
    {
        const CKVector3 vPlace = a_rHero.GetPosition();
        a_rHero.SetPlacementOwnerDriven(true);
        a_rHero.SetPlacementOwnerDriven(false, &vPlace, &vWay);
    }
    a_rHero.StartOwnerPathMove(vSafe, vWay, k_fTimeLimit);
}

// Also one whom somebody else has taken meanwhile.
void CKHkBridgeBase::DropHero(CKHeroAccess*& a_rpHero)
{
    CKHeroAccess* pHero = std::exchange(a_rpHero, nullptr);
    if (!pHero)
        return;
    pHero->SetInvulnerable(*this, false);
    if (pHero->GetOwner() != this)
        return;
    pHero->SetNoMoreJumps(true);
    pHero->DetachFromOwner();
}

void CKHkBridgeBase::DropAllHeroes()
{
    for (CKHeroAccess*& rpHero : m_apCarried)
        DropHero(rpHero);
}

void CKHkBridgeBase::CatchHeroes()
{
    if (const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get())
        for (CKHeroAccess* pHero : pTeam->GetAllHeroes())
            if (!pHero->IsControlled() && pHero->GetOwner() != this && IsBridgePart(pHero->GetStandingObject()))
                CarryHero(*pHero);
}

void CKHkBridgeBase::UpdateCarried()
{
    for (CKHeroAccess*& rpHero : m_apCarried)
    {
        if (!rpHero)
            continue;
        const bool bFell = rpHero->IsInAir() && !IsBridgePart(rpHero->GetGroundObject());
        if (bFell)
            rpHero->PlaceAt(GetSafePoint(), rpHero->GetDirection());
        if (bFell || rpHero->GetOwner() != this || rpHero->IsControlled() || rpHero->UpdateOwnerPathMove())
            DropHero(rpHero);
    }
}
