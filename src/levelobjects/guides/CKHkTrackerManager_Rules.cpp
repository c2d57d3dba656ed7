// Which of the free places is the best one.

#include "camera/CKSrvCamera.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/guides/CKHkTrackerManager.h"
#include "render/CNode.h"
#include "world/CKMarkerBeacon.h"

#include <algorithm>

void CKHkTrackerManager::ApplyRule(const CKTrackerRule& a_rRule, const CKHeroAccess& a_rFollower)
{
    switch (a_rRule.m_ui32Kind)
    {
    case CKTrackerRule::k_FromPlayer:
        if (const auto apHeroes = CKGrpHeroBase::Get()->GetControlledHeroes(); !apHeroes.empty())
            FilterByDistance(apHeroes.front()->GetPosition(), a_rRule);
        break;
    case CKTrackerRule::k_FromFollower:
        FilterByDistance(a_rFollower.GetPosition(), a_rRule);
        break;
    case CKTrackerRule::k_FromEye:
        FilterByDistance(Pages().m_pSrvCamera->m_vEye, a_rRule);
        break;
    case CKTrackerRule::k_ByView:
        FilterByView(a_rRule.m_ui32Mode);
        break;
    case CKTrackerRule::k_FromObject:
        if (a_rRule.m_pObject && a_rRule.m_pObject->m_pNode)
            FilterByDistance(a_rRule.m_pObject->m_pNode->GetWorldPosition(), a_rRule);
        break;
    default:
        break;
    }
}

template <class Value>
void CKHkTrackerManager::KeepBest(Value a_GetValue)
{
    const Choice best = *std::ranges::max_element(m_aChoices, {}, a_GetValue);
    m_aChoices.assign(1, best);
}

void CKHkTrackerManager::FilterByDistance(const CKVector3& a_vFrom, const CKTrackerRule& a_rRule)
{
    const auto getDistance = [&](const Choice& a_rChoice)
    { return DistanceXZ(a_vFrom, a_rChoice.m_pTarget->m_pBeacon->m_vPosition); };
    switch (a_rRule.m_ui32Mode)
    {
    case CKTrackerRule::k_Nearer:
        std::erase_if(m_aChoices, [&](const Choice& a_rChoice) { return getDistance(a_rChoice) >= a_rRule.m_fValue; });
        break;
    case CKTrackerRule::k_Farther:
        std::erase_if(m_aChoices, [&](const Choice& a_rChoice) { return getDistance(a_rChoice) <= a_rRule.m_fValue; });
        break;
    case CKTrackerRule::k_Nearest: // of equal ones the last, here and below
        std::ranges::reverse(m_aChoices);
        KeepBest([&](const Choice& a_rChoice) { return -getDistance(a_rChoice); });
        break;
    case CKTrackerRule::k_Farthest:
        std::ranges::reverse(m_aChoices);
        KeepBest(getDistance);
        break;
    default:
        break;
    }
}

void CKHkTrackerManager::FilterByView(u32 a_ui32Mode)
{
    constexpr f32 k_fBody = 1.0f;
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    const auto isSeen = [&](const Choice& a_rChoice)
    {
        return rCamera.TestSphereInFrustum({a_rChoice.m_pTarget->m_pBeacon->m_vPosition, k_fBody}) !=
               CKSrvCamera::k_Outside;
    };
    const auto getCosine = [&](const Choice& a_rChoice)
    {
        CKVector3 vWay = a_rChoice.m_pTarget->m_pBeacon->m_vPosition - rCamera.m_vEye;
        NormalizeVector3(vWay);
        return DotVector3(vWay, rCamera.m_vAt);
    };
    switch (a_ui32Mode)
    {
    case CKTrackerRule::k_Seen:
        std::erase_if(m_aChoices, [&](const Choice& a_rChoice) { return !isSeen(a_rChoice); });
        break;
    case CKTrackerRule::k_Unseen:
        std::erase_if(m_aChoices, isSeen);
        break;
    case CKTrackerRule::k_MostAhead:
        KeepBest(getCosine);
        break;
    case CKTrackerRule::k_LeastAhead:
        KeepBest([&](const Choice& a_rChoice) { return -getCosine(a_rChoice); });
        break;
    default:
        break;
    }
}
