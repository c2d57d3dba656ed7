#include "audio/CKSoundManager.h"
#include "camera/CKSrvCamera.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "events/CKDetectedMovable.h"
#include "events/CKSrvDetect.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHkHeroBase.h"
#include "render/CNode.h"
#include "script/cinematics/CKSceneClaims.h"

#include <algorithm>

// Whom camera, ear and zones follow.

void CKGrpHeroBase::SetLeader(CKHkHeroBase* a_pHero, bool a_bForce)
{
    if (a_pHero && !a_pHero->IsControlled())
        return;
    const CKHeroAccess* pHero = a_pHero;
    if (!pHero && !m_apControlledHeroes.empty())
        pHero = m_apControlledHeroes.front();
    if (pHero && (a_bForce || !a_pHero || !GetLeader()))
        m_ui8LeaderIndex = pHero->GetHeroIndex();
    TellZonesRoles();
}

// --- Zones

static std::span<CKDetectedMovable* const> GetZoneWatchers()
{
    const CKSrvDetect* pService = Pages().m_pSrvDetect;
    return pService ? std::span<CKDetectedMovable* const>(pService->m_apFollowed)
                    : std::span<CKDetectedMovable* const>();
}

// They see the leader, and those nodes of other driven heroes that the level has for it.
void CKGrpHeroBase::TellZonesRoles() const
{
    for (CKDetectedMovable* pWatcher : GetZoneWatchers())
        for (u32 i = 0; pWatcher && i < m_apHeroes.size(); ++i)
        {
            const auto follow = [=](const CNode* a_pNode, bool a_bOn)
            { a_bOn ? pWatcher->StartTracking(a_pNode) : pWatcher->StopTracking(a_pNode); };
            const bool bLeads = i == m_ui8LeaderIndex;
            const bool bDriven = m_apHeroes[i] && m_apHeroes[i]->IsControlled();
            follow(m_apHeroNodes[i], bLeads);
            follow(m_apDetectNodesB[i], bDriven && !bLeads);
            follow(m_apDetectNodesC[i], bDriven);
        }
}

// --- Camera and ear

// A level has begun. If a scene has taken the camera, it gives it back itself.
void CKGrpHeroBase::FocusLeader()
{
    SetLeader(nullptr, true);
    const CKHeroAccess* pLeader = GetLeader();
    if (pLeader && Pages().m_pSrvCamera->m_Holders.IsEmpty())
        FocusCameraOnHero(pLeader->GetPosition(), pLeader->GetPosition(), GetLeaderNode(), false, true);
}

void CKGrpHeroBase::FocusCameraOnHero(const CKVector3& a_vFrom, const CKVector3& a_vTo, CNode* a_pNode, bool a_bBlend,
                                      bool a_bCut)
{
    if (!a_pNode || CKSceneClaims::HasView()) // which comes back to the leader by itself
        return;
    const bool bNear = LengthSquaredVector3(a_vTo - a_vFrom) < m_fCameraCutDistance * m_fCameraCutDistance;
    const bool bBlend = (a_bBlend || bNear) && !a_bCut;
    Pages().m_pSrvCamera->SetCamera(a_pNode, bBlend ? m_fCameraBlendTime : 0.0f, true);
    Pages().m_pSoundManager->m_Listener.SetFollowedObject(a_pNode);
}

// Two players share the picture while they are near each other, and neither of them is high above the other.
CNode* CKGrpHeroBase::FindSecondFocus() const
{
    const auto isLeft = [](const CKHeroAccess* a_pHero)
    {
        const CKHkHeroBase& rHero = a_pHero->Self();
        return rHero.m_Flags.Has(HeroAction::WantsToRejoin) && rHero.m_eControl != HeroControl::Rejoin;
    };
    const auto isSeen = [](const CKHeroAccess* a_pHero) { return a_pHero->Self().IsSeen(); };
    const CKHeroAccess* pLeader = GetLeader();
    const auto itOther =
        std::ranges::find_if(m_apControlledHeroes, [=](const CKHeroAccess* a_pHero) { return a_pHero != pLeader; });
    if (!pLeader || m_apControlledHeroes.size() < 2 || IsAutoFocusDisabled() ||
        CKHkHeroBase::GetNow() - m_fHeldBackPressTime <= m_fAutoFocusDelay || m_Pair.ArePlayersParted() ||
        std::ranges::any_of(m_apControlledHeroes, isLeft) || std::ranges::none_of(m_apControlledHeroes, isSeen))
        return nullptr;

    CKVector3 vWay = pLeader->GetPosition() - (*itOther)->GetPosition();
    const f32 height = std::abs(vWay.y);
    if (NormalizeVector3(vWay) >= m_fAutoFocusDistance)
        return nullptr;
    const f32 steepest = std::cos(m_ui16AutoFocusAngle * 0.5f * k_fDegreesToRadians);
    return height < m_fAutoFocusHeight || std::abs(vWay.y) < steepest ? GetHeroNode((*itOther)->GetHeroIndex())
                                                                      : nullptr;
}
