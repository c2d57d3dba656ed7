#include "levelobjects/collectibles/CKGrpQ4CollectibleBase.h"

#include "camera/CKSrvCamera.h"
#include "core/CKMessage.h"
#include "core/CKYellowPages.h"
#include "engine/CKCoreManager.h"
#include "engine/CKMessages.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/collectibles/CKHkQ4CollectibleBase.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "world/CKSrvBeacon.h"

i32 CKGrpQ4CollectibleBase::GetParentClassId() const
{
    return GetClassIdOf(CKGrpMecaBase::k_FullClassId);
}

bool CKGrpQ4CollectibleBase::AcceptMember(const CKSectorObjectBase* a_pObject) const
{
    return IsA<CKHkQ4CollectibleBase>(a_pObject) && CanAddMember(a_pObject);
}

void CKGrpQ4CollectibleBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Unused<u32>(); // which of its kinds of beacons: each group has but one
    a_rIo.Fields(m_MemberPool, m_bDistanceLimited, m_fMaxDistance, m_bNearestFirst, m_ui32MaxNearest, m_bFromHero);
}

i32 CKGrpQ4CollectibleBase::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgSwitchOn:
    case k_MsgSwitchOff:
        m_bEnabled = a_ui16Message == k_MsgSwitchOn;
        return k_Handled;
    case CKSrvBeacon::k_MsgStatesRestored:
    case CKSrvBeacon::k_MsgSectorReset:
        RequestRefresh();
        return k_Handled;
    default:
        return k_NotHandled;
    }
}

void CKGrpQ4CollectibleBase::OnLevelStart()
{
    m_bEnabled = true;
    RequestRefresh();
}

void CKGrpQ4CollectibleBase::OnLevelRestart()
{
    m_bEnabled = true;
    ReleaseAllMembers();
    RequestRefresh();
}

// --- Members

// While the level stands still, nobody is told of births and deaths.
void CKGrpQ4CollectibleBase::SwitchOff(CKGrpBase& a_rGroup, CKHkQ4CollectibleBase& a_rMember)
{
    Pages().m_pCoreManager->SetObjectActiveIfChanged(&a_rMember, false, &a_rGroup);
    a_rMember.OnDeath();
}

void CKGrpQ4CollectibleBase::ReleaseMember(CKHkQ4CollectibleBase& a_rMember)
{
    SwitchOff(*this, a_rMember);
    a_rMember.m_Beacon.Clear();
    m_MemberPool.GiveBack(&a_rMember);
}

void CKGrpQ4CollectibleBase::ReleaseAllMembers()
{
    while (!m_MemberPool.GetLent().empty())
        ReleaseMember(*m_MemberPool.GetLent().front());
}

// --- Every frame

template <class Function>
static void ForBeacons(const std::vector<CKBeaconSet*>& a_rapSets, Function a_Function)
{
    for (const CKBeaconSet* pSet : a_rapSets)
        for (u32 i = 0; i < pSet->m_ui32Count; ++i)
            a_Function(pSet->GetRef(i), pSet->GetPosition(i));
}

void CKGrpQ4CollectibleBase::RefreshSectorBeacons()
{
    const auto refresh = [this](const CKBeaconRef& a_rBeacon, const CKVector3&) { RefreshBeacon(a_rBeacon); };
    const CKSrvBeacon::Found& rFound = Pages().m_pSrvBeacon->FindBeacons(GetBeaconKind(), {});
    ForBeacons(rFound.m_apVisible, refresh);
    ForBeacons(rFound.m_apOthers, refresh);
}

void CKGrpQ4CollectibleBase::Update(const CKTimer& a_rTimer)
{
    if (!m_MemberPool.m_pReference)
        return;
    if (MustRefresh())
        RefreshSectorBeacons();
    m_ui32Flags &= ~k_MustRefresh;
    if (!m_bEnabled)
        return;
    const auto apPlaced = m_MemberPool.GetLent();
    m_apUnmatched.assign(apPlaced.begin(), apPlaced.end());
    m_aTargets.clear();
    m_aNearest.clear();
    const CKVector3 vFrom = GetReferencePoint();
    ForBeacons(Pages().m_pSrvBeacon->FindBeacons(GetBeaconKind(), Pages().m_pSrvCamera->m_vEye).m_apVisible,
               [&](const CKBeaconRef& a_rBeacon, const CKVector3& a_vPlace) { Consider(a_rBeacon, a_vPlace, vFrom); });
    std::ranges::sort(m_aNearest, {}, &Candidate::m_fDistanceSq);
    for (const Candidate& rCandidate : m_aNearest)
        Match(rCandidate.m_Beacon);
    PlaceMembers();
}

CKVector3 CKGrpQ4CollectibleBase::GetReferencePoint() const
{
    const CKGrpHeroBase* pHeroes = m_bFromHero ? CKGrpHeroBase::Get() : nullptr;
    return pHeroes && !pHeroes->GetControlledHeroes().empty() ? pHeroes->GetControlledHeroes().front()->GetPosition()
                                                              : Pages().m_pSrvCamera->m_vEye;
}

void CKGrpQ4CollectibleBase::Consider(const CKBeaconRef& a_rBeacon, const CKVector3& a_vPlace, const CKVector3& a_vFrom)
{
    if (!HasRoom())
        return;
    const f32 distanceSq = LengthSquaredVector3(a_vPlace - a_vFrom);
    if (m_bDistanceLimited && distanceSq > m_fMaxDistance * m_fMaxDistance)
        return;
    if (Pages().m_pSrvCamera->TestSphereInFrustum({a_vPlace + k_vWorldUp * GetViewHeight(), GetViewRadius()}) ==
        CKSrvCamera::k_Outside)
        return;
    if (!m_bDistanceLimited || !m_bNearestFirst)
        Match(a_rBeacon);
    else if (m_aNearest.size() < m_ui32MaxNearest)
        m_aNearest.push_back({a_rBeacon, distanceSq});
}

void CKGrpQ4CollectibleBase::Match(const CKBeaconRef& a_rBeacon)
{
    const auto member = std::ranges::find(m_apUnmatched, a_rBeacon, &CKHkQ4CollectibleBase::m_Beacon);
    if (member != m_apUnmatched.end())
        m_apUnmatched.erase(member);
    else if (HasRoom() && CanPlaceAt(a_rBeacon))
        m_aTargets.push_back(a_rBeacon);
}

// Who can't be taken back yet stays where he is, and a beacon waits.
void CKGrpQ4CollectibleBase::PlaceMembers()
{
    for (CKHkQ4CollectibleBase* pMember : m_apUnmatched)
        if (pMember->IsReleasable())
            ReleaseMember(*pMember);
    for (const CKBeaconRef& rBeacon : m_aTargets)
    {
        CKHkQ4CollectibleBase* pMember = m_MemberPool.Lend();
        if (!pMember)
            return;
        pMember->m_Beacon = rBeacon;
        Pages().m_pCoreManager->SetObjectActiveIfChanged(pMember, true, this);
    }
}
