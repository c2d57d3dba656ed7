#include "camera/CKCameraPose.h"
#include "camera/CKSrvCamera.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "fx/shadow/CKSrvShadow.h"
#include "fx/signs/CKInputIconFx.h"
#include "fx/signs/CKTargetCursorFx.h"
#include "game/CKGameMessages.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "levelobjects/collectibles/CKHkQ4Compass.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "mechanisms/push/CKHkPushObstacle.h"
#include "mechanisms/push/CKHkPushStack.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "render/CViewManager.h"

#include <algorithm>
#include <bit>
#include <utility>

void CKHkQ4Hero::UpdateHeroPresentation()
{
    const bool bTargets = !m_pHeroGroup->IsEventMode() && m_ui8HeroIndex < k_ui32InputPlayerCount;
    if (bTargets)
        ShowCursorMarker(m_eAct == HeroAct::AimCursor);
    ShowAim();
    ShowBlasts();
    OfferCompass();
    UpdateStreak();
    const bool bShadows = !m_Flags.HasAny(HeroMode::GroundHidesShadow, HeroBehaviour::ShadowHidden);
    SetShadowCasters(bShadows);
    if (bShadows)
        UpdateShadowRecords();
}

// Nothing goes on while a scene has him.
void CKHkQ4Hero::ResetHeroPresentation()
{
    constexpr std::size_t k_FirstLasting = 6; // the others are bursts
    const std::size_t first = m_eHeroKind == HeroKind::Companion ? 2 : k_FirstLasting;
    for (std::size_t i = first; i < m_apEffectObjects.size(); ++i)
        if (m_apEffectObjects[i])
            m_apEffectObjects[i]->SetEmitting(false);
    for (CTrailNodeFx* pTrail : m_apTrailHolders)
        if (pTrail)
            pTrail->SetRecording(0, false);
    ShowCursorMarker(false);
    ReleaseAimSigns();
}

// --- Where the enemy in his hands would fly

void CKHkQ4Hero::ShowAim()
{
    const bool bAims = IsControlled() && !m_pHeroOwner && m_eAct == HeroAct::Carry;
    CKBaseObject* pTarget = bAims ? CastTo<CKHkEnemyTarget>(m_pAimTarget) : nullptr;
    CKSrvFx* pEffects = Pages().m_pSrvFx;
    CKVector3 vPlace;
    if (!pEffects || !GetTargetPoint(pTarget, vPlace))
        return ReleaseAimSigns();
    if (!m_pAimCursor)
        m_pAimCursor = pEffects->Take<CKTargetCursorNodeFx>(m_pAimCursorFx, this);
    else if (m_pShownAimTarget != pTarget)
        m_pAimCursor->FadeIn(this);
    m_pShownAimTarget = pTarget;
    if (!m_pAimCursor)
        return;
    m_pAimCursor->SetPosition(vPlace, this);

    // One button is enough for two who aim at the same place.
    const bool bShownByOther = std::ranges::any_of(m_pHeroGroup->GetControlledHeroes(),
                                                   [this](const CKHeroAccess* a_pHero)
                                                   {
                                                       const auto* pHero = CastTo<CKHkQ4Hero>(a_pHero);
                                                       return pHero && pHero != this && pHero->HasPlayerIcon() &&
                                                              pHero->m_pAimTarget == m_pAimTarget;
                                                   });
    if (bShownByOther)
        return ReleaseThrowIcon();
    if (!m_pPlayerIcon)
        m_pPlayerIcon = pEffects->Take<CKInputIconNodeFx>(m_pPlayerIconFx, this);
    if (!m_pPlayerIcon)
        return;
    m_pPlayerIcon->m_ui32Player = m_ui8PlayerSlot;
    m_pPlayerIcon->SetPositionWithOffset(vPlace);
}

void CKHkQ4Hero::ReleaseAimSigns()
{
    if (m_pAimCursor)
        m_pAimCursor->FadeOutAndRelease(this);
    m_pAimCursor = nullptr;
    m_pShownAimTarget = nullptr;
    ReleaseThrowIcon();
}

void CKHkQ4Hero::ReleaseThrowIcon()
{
    if (CKInputIconNodeFx* pIcon = std::exchange(m_pPlayerIcon, nullptr))
        pIcon->ReleaseAndStop(this);
}

bool CKHkQ4Hero::IsOwnerClipPlaying() const
{
    return (m_i16CurrentClip >= 87 && m_i16CurrentClip <= 90) || m_Flags.Has(HeroMode::OwnerAnimates);
}

void CKHkQ4Hero::SetCarriesCompanion(bool a_bCarries)
{
    if (m_eHeroKind != HeroKind::Second)
        return;
    m_Flags.Set(HeroFight::CarriesCompanion, a_bCarries);
    m_Flags.Set(HeroState::NoIdleVariants, a_bCarries);
}

// The second hero's player asks the companion for the way, with a long press.
void CKHkQ4Hero::OfferCompass() const
{
    constexpr u8 k_ui8Asker = 1;
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    const auto* pCompanion = CastTo<CKHkQ4Hero>(m_pHeroGroup->GetHero(2));
    if (!pGame || !pCompanion || m_ui8HeroIndex != k_ui8Asker || m_pHeroGroup->IsEventMode() ||
        !IsFightMoveLearned(FightMove::Compass))
        return;
    if (m_fAssistHeldTime > pCompanion->m_FightTuning.m_fAssistTapTime && m_eAct == HeroAct::Idle &&
        !m_Flags.Has(HeroSystem::EdgeStop) && (!m_pHeroOwner || IsA<CKHkQ4Compass>(m_pHeroOwner)))
        pGame->ShowCompass();
    else
        pGame->HideCompass();
}

// --- Different attacks one after the other are rewarded

u32 CKHkQ4Hero::CountRecentAttacks() const
{
    u64 attacks = 0;
    for (const RecentHit& rHit : m_aRecentHits)
        attacks |= u64{1} << static_cast<u32>(rHit.m_eAttack);
    return static_cast<u32>(std::popcount(attacks));
}

void CKHkQ4Hero::UpdateStreak()
{
    constexpr i32 k_i32Highest = 4;
    const f32 now = GetNow();
    std::erase_if(m_aRecentHits,
                  [=, this](const RecentHit& a_rHit) { return now - a_rHit.m_fTime > m_FightTuning.m_fStreakWindow; });
    if (!IsControlled())
        return;
    const bool bStruck = m_Flags.Has(HeroAction::Struck) && m_eLastAttack != HeroAttack::None;
    if (bStruck && m_aRecentHits.size() < k_MostRecentHits)
        m_aRecentHits.push_back({now, m_eLastAttack});
    const bool bVaried = CountRecentAttacks() >= m_FightTuning.m_ui8StreakMinTypes;
    if (!bVaried)
    {
        m_i32StreakLevel = -1;
        m_ui32StreakCounter = 0;
    }
    if (!bStruck || !bVaried)
        return;
    if (m_i32StreakLevel >= 0 &&
        (++m_ui32StreakCounter < m_FightTuning.m_ui8StreakStep || m_i32StreakLevel == k_i32Highest))
        return;
    ++m_i32StreakLevel;
    m_ui32StreakCounter = 0;
    if (CKQ4GameManager* pGame = CKQ4GameManager::Get())
        SendMessage(*pGame, k_MsgStartCrowdWave, static_cast<u32>(m_i32StreakLevel));
    GetGroup().DropBonus(CKGrpQ4Hero::Bonus::Streak, m_vPosition + k_vWorldUp * m_fHeight, m_vDirection);
}

// --- The view

// How far away it is goes by what happens.
void CKHkQ4Hero::SelectCameraSet()
{
    if (!IsLeader())
        return;
    CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    const bool bHeld = IsClimbing() || IsA<CKHkPushStack>(m_pHeroOwner) || IsA<CKHkPushObstacle>(m_pHeroOwner);
    const bool bSteered = std::ranges::any_of(m_pHeroGroup->GetControlledHeroes(), [](const CKHeroAccess* a_pHero)
                                              { return a_pHero->Self().m_ui8InputSpeedLevel != 0; });
    rCamera.m_ui32Flags &= ~(CKSrvCamera::k_LeaderHeld | CKSrvCamera::k_PlayersSteer);
    if (bSteered)
        rCamera.m_ui32Flags |= CKSrvCamera::k_PlayersSteer;
    if (bHeld)
        rCamera.m_ui32Flags |= CKSrvCamera::k_LeaderHeld;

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
void CKHkQ4Hero::ShowCursorMarker(bool a_bVisible)
{
    CNode* pMarker = m_apMarkerNodes.empty() ? nullptr : m_apMarkerNodes.front();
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

CNode* CKHkQ4Hero::GetLandingMark() const
{
    return m_apMarkerNodes.size() > 1 ? m_apMarkerNodes[1] : nullptr;
}

void CKHkQ4Hero::SetModelHidden(CKBaseObject& a_rWho, bool a_bHidden)
{
    m_Hiders.Set(a_rWho, a_bHidden);
    ShowModel();
}

void CKHkQ4Hero::ShowModel()
{
    if (m_pNode)
        m_pNode->SetHidden(!m_Hiders.IsEmpty());
}

void CKHkQ4Hero::SetLandingMarkVisible(bool a_bVisible)
{
    if (CNode* pMark = GetLandingMark())
        pMark->SetHidden(!a_bVisible);
}

void CKHkQ4Hero::SetLandingMarkPosition(const CKVector3& a_vPosition)
{
    if (CNode* pMark = GetLandingMark())
        pMark->SetPosition(a_vPosition);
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
