#include "camera/CKSrvCamera.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "fx/shadow/CKSrvShadow.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "mechanisms/CKHkPushObstacle.h"
#include "mechanisms/CKHkPushStack.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "render/CViewManager.h"

#include <algorithm>

void CKHkQ4Hero::UpdateHeroEffects() {}
void CKHkQ4Hero::UpdateHeroTrails() {}
void CKHkQ4Hero::UpdateHeroSounds() {}

void CKHkQ4Hero::UpdateHeroPresentation()
{
    const bool bShadows = !m_Flags.HasAny(HeroMode::GroundHidesShadow, HeroBehaviour::ShadowHidden);
    SetShadowCasters(bShadows);
    if (bShadows)
        UpdateShadowRecords();
}

void CKHkQ4Hero::ResetHeroPresentation()
{
    ShowCursorMarker(false);
}

bool CKHkQ4Hero::IsOwnerClipPlaying() const
{
    return (m_i16CurrentClip >= 87 && m_i16CurrentClip <= 90) || m_Flags.Has(HeroMode::OwnerAnimates);
}

void CKHkQ4Hero::SpawnExplosion(const CKVector3& a_vPoint, u8 a_ui8Kind, bool a_bPlayerColoured) {}
void CKHkQ4Hero::SetCarriesCompanion(bool a_bCarries)
{
    if (m_eHeroKind != HeroKind::Second)
        return;
    m_Flags.Set(HeroFight::CarriesCompanion, a_bCarries);
    m_Flags.Set(HeroState::NoIdleVariants, a_bCarries);
}

// --- The view

// How far away it is goes by what happens.
void CKHkQ4Hero::SelectCameraSet()
{
    if (!IsLeader())
        return;
    CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    const bool bHeld = IsClimbing() || IsA<CKHkPushStack>(m_pHeroOwner) || IsA<CKHkPushObstacle>(m_pHeroOwner);
    rCamera.m_ui32Flags =
        bHeld ? rCamera.m_ui32Flags | CKSrvCamera::k_LeaderHeld : rCamera.m_ui32Flags & ~CKSrvCamera::k_LeaderHeld;

    if (IsDoing<HeroAct::TwisterStart, HeroAct::Twister>())
        rCamera.SelectCamera(CKSrvCamera::k_TwisterSet);
    else if (!AreEnemiesAlert())
        rCamera.SelectCamera(m_eHeroKind == HeroKind::First ? CKSrvCamera::k_CalmSet : CKSrvCamera::k_LargeHeroSet);
    else
        rCamera.SelectCamera(m_pHeroGroup->GetControlledHeroCount() < 2 ? CKSrvCamera::k_AlertSet
                                                                        : CKSrvCamera::k_TwoPlayerAlertSet);
}

// --- Nodes that only those who fight have

// A flat sign on the screen.
void CKHkQ4Hero::ShowCursorMarker(bool a_bVisible, const CKVector2* a_pPoint)
{
    CNode* pMarker = m_apMarkerNodes.empty() ? nullptr : m_apMarkerNodes.front();
    if (a_pPoint)
        m_vCursor = *a_pPoint;
    if (!pMarker)
        return;
    pMarker->SetHidden(!a_bVisible);
    const f32 size = m_FightTuning.m_fMarkerScale;
    CKMatrix place;
    place.right = {-size * Pages().m_pViewManager->m_fAspect, 0.0f, 0.0f};
    place.up = {0.0f, size, 0.0f};
    place.at = {0.0f, 0.0f, size};
    place.position = {m_vCursor.x, m_vCursor.y, 0.0f};
    ClearMatrixFlags(place, CKMatrix::k_ui32AllFlags);
    pMarker->SetModellingMatrix(place);
}

CNode* CKHkQ4Hero::GetModelNode() const
{
    return m_apMarkerNodes.size() > 1 ? m_apMarkerNodes[1] : nullptr;
}

void CKHkQ4Hero::SetModelVisible(bool a_bVisible)
{
    if (CNode* pModel = GetModelNode())
        pModel->SetHidden(!a_bVisible);
}

void CKHkQ4Hero::SetModelPosition(const CKVector3& a_vPosition)
{
    if (CNode* pModel = GetModelNode())
        pModel->SetPosition(a_vPosition);
}

// --- Shadows of his limbs, for heroes who have them; the others have a single one

void CKHkQ4Hero::SetShadowCasters(bool a_bOn)
{
    CKSrvShadow* pService = Pages().m_pSrvShadow;
    if (!pService)
        return;
    for (u32 i = 0; i < k_ShadowCount; ++i)
        if (!a_bOn)
            pService->RemoveCaster(m_aShadowRecords[i]);
        else if (GetAnchor(m_pHeroGroup->GetShadowAnchorIndex(m_ui8HeroIndex, i)))
            pService->AddCaster(m_apShadowCasters[i], m_pNode, m_aShadowRecords[i]);
}

bool CKHkQ4Hero::HasLimbShadows() const
{
    return std::ranges::any_of(m_apShadowCasters, [](const CKShadowCpnt* pShadow) { return pShadow != nullptr; });
}

// Below each limb, on the ground that he stands on.
void CKHkQ4Hero::UpdateShadowRecords()
{
    if (!HasLimbShadows())
        return;
    UpdateShadowRecord();
    const CKVector3& vNormal = m_ShadowRecord.m_vNormal;
    for (u32 i = 0; i < k_ShadowCount; ++i)
    {
        const CSGHotSpot* pAnchor = GetAnchor(m_pHeroGroup->GetShadowAnchorIndex(m_ui8HeroIndex, i));
        CKVector3 vPoint;
        if (!pAnchor || !pAnchor->GetWorldPosition(vPoint))
            continue;
        const CKVector3 vAway = FlattenXZ(vPoint - m_ShadowRecord.m_vPoint);
        vPoint.y = m_ShadowRecord.m_vPoint.y - (vNormal.y > 0.0f ? DotVector3(vAway, vNormal) / vNormal.y : 0.0f);
        m_aShadowRecords[i].m_vPoint = vPoint;
        m_aShadowRecords[i].m_vNormal = vNormal;
        m_aShadowRecords[i].m_fHeight = m_ShadowRecord.m_fHeight;
        m_aShadowRecords[i].m_ui8Flags = m_ShadowRecord.m_ui8Flags;
    }
}
