#include "mechanisms/CKHkCrumblyZone.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKStateRecord.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "hero/CKHitRecords.h"
#include "levelobjects/CKBonusData.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"
#include "mechanisms/CKCrumblyZoneCpnt.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CSGHotSpot.h"
#include "render/CSGSectorRoot.h"
#include "render/curves/CKQuakeCpntUpdater.h"
#include "world/CKContactAccessorBase.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

static const CKClassDescriptor<CKHkCrumblyZone> s_Descriptor;

void CKHkCrumblyZone::Unload()
{
    Super::Unload();
    m_ppLinkedZones.clear();
    m_lContacts.Clear();
}

void CKHkCrumblyZone::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pSounds, m_pIntactMesh, m_pIntactNode, m_pCrumbledNode, m_pDebrisType, m_pCrumbleDust, m_pShakeDust,
                 m_fDebrisSpeed, m_vDebrisExtents, m_vCentre, m_ui16PathNode, m_evCrumbled, m_evShaken,
                 m_fShakeAmplitude, m_fShakeDuration, m_fShakeSpeed, m_ui32Options, m_ui32State, m_ui32PressHeroesStart,
                 m_ui32TouchHeroesStart, m_pCrumbledMesh, m_fDustSpeed, m_afHitValues, m_ui8HitFlag);
    a_rIo.Counted<u32>(m_lIntactMeshes);
    a_rIo.Counted<u32>(m_lCrumbledMeshes);
    a_rIo.Fields(m_pDustPool, m_ui32CrumbleDustEntry, m_ui32ShakeDustEntry, m_ui16RaceUse);
    a_rIo.Unused<u32>();
    a_rIo.Unused<u8>();
    a_rIo.Unused<u8>();
    a_rIo.Unused<u32>();
    a_rIo.Fields(m_pClips, m_fClipSpeed, m_fPathScaleX, m_fPathScaleZ, m_ui16HitPoints, m_ui16TouchCost,
                 m_ui16PressCost, m_fFarRadius, m_fFarDistance, m_fNearRadius, m_fNearDistance);
    a_rIo.Counted<u32>(m_aTargetPoints);
    a_rIo.Fields(m_vDebrisDirection, m_vDebrisSpread, m_pBonusData);
    a_rIo.Counted<u8>(m_ppLinkedZones);
    a_rIo.Fields(m_pSpareObject, m_pQuake);
    a_rIo.Counted<u32>(m_aLaunchTypes);
    a_rIo.CountedRecords<u32>(m_aHotSpotLaunches, [](CKBodyIo& a_rIo, HotSpotLaunch& a_rLaunch)
                              { a_rIo.Fields(a_rLaunch.m_ui32Type, a_rLaunch.m_pHotSpot); });
    a_rIo.CountedRecords<u32>(m_aTargetVolumes, [](CKBodyIo& a_rIo, TargetVolume& a_rTarget)
                              { a_rIo.Fields(a_rTarget.m_pVolume, a_rTarget.m_vUnused); });
    a_rIo.Fields(m_pCrumbleFxData);
}

void CKHkCrumblyZone::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Level)
        BecomeWhole();
}

// --- What is asked of it

i32 CKHkCrumblyZone::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgContacts:
    case k_MsgProjectileHits:
        if (const auto* pContacts = a_rPayload.GetRecord<CKContactList>())
            for (const CKContactAccessorBase* pContact : *pContacts)
            {
                const CKBoundingVolumeBase* pVolume = pContact->GetVolumeA();
                if (a_ui16Message == k_MsgContacts && pVolume->m_pOwner == this)
                    pVolume = pContact->GetVolumeB();
                if (IsWhole())
                    OnTouched(*pVolume);
            }
        return k_Handled;
    case k_MsgGetTargetPoint:
    case k_MsgCanBeTargeted:
        return AnswerAim(a_ui16Message, a_rPayload);
    case k_MsgGetHit:
        return AnswerHit(a_rPayload);
    case k_MsgGetGround:
        if (auto* pGround = a_rPayload.GetRecord<CKZoneGround>(); pGround && !IsDormant())
            pGround->m_pMesh = m_pIntactMesh;
        return k_Handled;
    case k_MsgRearm:
        if (!IsDormant())
            Rearm();
        return k_Handled;
    case k_MsgCrumble:
        if (IsWhole())
            CrumbleFrom({}, false);
        return k_Handled;
    case k_MsgRestore:
        Restore();
        return k_Handled;
    case k_MsgCollapse:
        if (IsWhole())
        {
            Collapse();
            for (CKHkCrumblyZone* pZone : m_ppLinkedZones)
                if (pZone && pZone->IsWhole())
                    pZone->Collapse();
        }
        return k_Handled;
    case k_MsgGetStrength:
        if (auto* pStrength = a_rPayload.GetRecord<CKZoneStrength>())
            *pStrength = {m_ui16HitsLeft, m_ui16HitPoints};
        return k_Handled;
    default:
        return a_ui16Message >= k_MsgPressedByEnemies && a_ui16Message <= k_MsgSetTarget
                   ? SetWhoHurts(a_ui16Message, a_rPayload.GetValue().m_ui32 & 0xFF)
                   : Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

i32 CKHkCrumblyZone::SetWhoHurts(u16 a_ui16Message, u32 a_ui32Value)
{
    const u32 slot = 1u << (a_ui32Value % 32);
    switch (a_ui16Message)
    {
    case k_MsgPressedByEnemies:
        SetOption(k_PressedByEnemies, a_ui32Value != 0);
        break;
    case k_MsgTouchedByEnemies:
        SetOption(k_TouchedByEnemies, a_ui32Value != 0);
        break;
    case k_MsgPressedByThings:
        SetOption(k_PressedByThings, a_ui32Value != 0);
        break;
    case k_MsgTouchedByThings:
        SetOption(k_TouchedByThings, a_ui32Value != 0);
        break;
    case k_MsgPressedByHero:
        m_ui32PressHeroes |= slot;
        break;
    case k_MsgTouchedByHero:
        m_ui32TouchHeroes |= slot;
        break;
    case k_MsgNotPressedByHero:
        m_ui32PressHeroes &= ~slot;
        break;
    case k_MsgNotTouchedByHero:
        m_ui32TouchHeroes &= ~slot;
        break;
    case k_MsgSetTarget:
        m_ui32State = a_ui32Value != 0 ? m_ui32State | k_IsTarget : m_ui32State & ~k_IsTarget;
        break;
    default:
        return k_NotHandled;
    }
    return k_Handled;
}

i32 CKHkCrumblyZone::AnswerAim(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message == k_MsgCanBeTargeted)
    {
        if (!(m_ui32State & k_IsTarget) || IsCrumbled())
            return k_Refused;
        if (auto* pCount = a_rPayload.GetRecord<CKAimCount>())
            pCount->m_ui8Count = u8(std::clamp<std::size_t>(m_aTargetPoints.size(), 1, 255));
        return k_Handled;
    }
    auto* pAim = a_rPayload.GetRecord<CKAimRequest>();
    if (!pAim)
        return k_BadPayload;
    pAim->m_vPoint = TransformPoint(GetPlace(), m_vCentre);
    if (pAim->m_ui8Index >= m_aTargetPoints.size())
        return k_Handled;
    pAim->m_ui32Word = pAim->m_ui8Index;
    CKBaseObject* pPoint = m_aTargetPoints[pAim->m_ui8Index];
    if (const auto* pHotSpot = CastTo<CSGHotSpot>(pPoint))
        pHotSpot->GetWorldPosition(pAim->m_vPoint);
    else if (const auto* pNode = CastTo<CSGMovable>(pPoint))
        pAim->m_vPoint = pNode->GetWorldPosition();
    return k_Handled;
}

i32 CKHkCrumblyZone::AnswerHit(const CKMessagePayload& a_rPayload)
{
    auto* pHit = a_rPayload.GetRecord<CKHitQuery>();
    if (!pHit)
        return k_BadPayload;
    pHit->m_fSpeed = m_afHitValues[0];
    pHit->m_fVerticalSpeed = m_afHitValues[1];
    pHit->m_fBrakeFactor = m_afHitValues[2];
    pHit->m_ui8Damage = m_ui8HitFlag;
    pHit->m_vSource = pHit->m_pVolume ? pHit->m_pVolume->GetWorldPosition() : GetPlace().position;
    return k_Handled;
}

i32 CKHkCrumblyZone::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind == 0)
        switch (a_rDescriptor.m_ui32Number)
        {
        case k_IsWhole:
            a_rDescriptor.SetBoolCallback<&CKHkCrumblyZone::IsWhole>();
            return 0;
        case k_IsCrumbled:
            a_rDescriptor.SetBoolCallback<&CKHkCrumblyZone::IsCrumbled>();
            return 0;
        case k_HitsLeft:
            a_rDescriptor.SetIntCallback<&CKHkCrumblyZone::GetHitsLeft>();
            return 0;
        default:
            break;
        }
    return Super::BindAction(a_rDescriptor, a_ui32Kind);
}

// --- Its life

void CKHkCrumblyZone::SetOption(u32 a_ui32Option, bool a_bOn)
{
    m_ui32Options = a_bOn ? m_ui32Options | a_ui32Option : m_ui32Options & ~a_ui32Option;
}

// Only in numbers.
void CKHkCrumblyZone::BecomeWhole()
{
    if (IsCrumbled())
        m_ui8HeroesOn = 0; // nobody has stood on it
    m_ui16HitsLeft = m_ui16HitPoints;
    m_ui32State = m_ui32State & k_StartsAsTarget ? m_ui32State | k_IsTarget : m_ui32State & ~k_IsTarget;
}

void CKHkCrumblyZone::Notify(u32)
{
    m_ui8HeroesOn = 0; // everybody begins anew
    BecomeWhole();
}

i32 CKHkCrumblyZone::ApplyState(const CKStateRecord& a_rState)
{
    constexpr u32 k_ui32Crumbled = 1;
    if (a_rState.m_ui32Kind != k_ui32Crumbled)
        return 0;
    if (a_rState.m_ui32Value != 0)
        m_ui16HitsLeft = 0;
    else
        BecomeWhole();
    return 1;
}

void CKHkCrumblyZone::OnLevelStart()
{
    m_ui32Flags &= ~k_HitTaken;
    DisableTargetVolumes();
    const auto takeStart = [](u32& a_rui32Word, u32 a_ui32From, u32 a_ui32To)
    { a_rui32Word = a_rui32Word & a_ui32From ? a_rui32Word | a_ui32To : a_rui32Word & ~a_ui32To; };
    takeStart(m_ui32Options, k_StartPressedByEnemies, k_PressedByEnemies);
    takeStart(m_ui32Options, k_StartTouchedByEnemies, k_TouchedByEnemies);
    takeStart(m_ui32Options, k_StartPressedByThings, k_PressedByThings);
    takeStart(m_ui32Options, k_StartTouchedByThings, k_TouchedByThings);
    takeStart(m_ui32Flags, k_StartPressedByOthers, k_PressedByOthers);
    takeStart(m_ui32Flags, k_StartTouchedByOthers, k_TouchedByOthers);
    m_ui32PressHeroes = m_ui32PressHeroesStart;
    m_ui32TouchHeroes = m_ui32TouchHeroesStart;
    SetOption(k_Shaking | k_Quaking, false);
}

void CKHkCrumblyZone::OnLevelRestart()
{
    m_ui32Flags &= ~k_HitTaken;
    DisableTargetVolumes();
    StopShake();
    if (!IsDormant())
        Show();
}

void CKHkCrumblyZone::Activate()
{
    Super::Activate();
    if (m_ui32State & k_WholeOnReturn)
        BecomeWhole();
    if (m_pIntactNode)
        m_RestMatrix = m_pIntactNode->m_Frame.m_Modelling;
    m_ui32State &= ~k_RewindPending;
    Show();
    m_ui8Clip = m_ui8WantedClip = 0;
    if (CAnimatedNode* pFigure = m_pClips ? GetFigure() : nullptr)
        pFigure->SetAnimationNow(m_pClips->GetAnimation(0, 0));
    m_ui8HeroesOn = CountHeroesOn();
}

void CKHkCrumblyZone::Deactivate()
{
    Super::Deactivate();
    DisableTargetVolumes();
    for (const TargetVolume& rTarget : m_aTargetVolumes)
        if (rTarget.m_pVolume && Pages().m_pGlobalSectorRoot)
            Pages().m_pGlobalSectorRoot->AddChild(*rTarget.m_pVolume);
    StopDust();
    UpdatePathMarks(false);
    StopShake();
    StopAmbience();
}

void CKHkCrumblyZone::Update(const CKTimer& a_rTimer)
{
    const f32 time = a_rTimer.FrameTime();
    m_ui32State &= ~k_ShakenNow;
    m_ui32Flags &= ~k_HitTaken;
    if (IsWhole())
    {
        UpdateStanding();
        if (m_ui32Options & k_Shaking)
            UpdateShake(time);
        if (m_pClips)
            PlayClip(time * m_fClipSpeed);
        SoundAmbience();
    }
    if (m_pDustPool && m_pDustPool->IsPathRefreshDue())
        UpdatePathMarks(true);
    m_lContacts.Update(time);
}

CAnimatedNode* CKHkCrumblyZone::GetFigure() const
{
    return CastTo<CAnimatedNode>(m_pNode);
}

void CKHkCrumblyZone::PlayClip(f32 a_fTime)
{
    constexpr u8 k_ui8Rest = 0, k_ui8Shake = 1;
    CAnimatedNode* pFigure = GetFigure();
    if (!pFigure)
        return;
    if (m_ui8WantedClip != m_ui8Clip)
    {
        m_ui8Clip = m_ui8WantedClip;
        pFigure->SetAnimationNow(m_pClips->GetAnimation(m_ui8Clip, 0));
    }
    else
    {
        if (m_ui32State & k_RewindPending)
            pFigure->SetAnimationTime(0.0f);
        m_ui32State &= ~k_RewindPending;
        pFigure->AdvanceAnimationTime(a_fTime);
    }
    if (m_ui32Options & k_ShakePlaysClip && m_ui8Clip == k_ui8Shake && pFigure->IsAnimationEnding(a_fTime))
        m_ui8WantedClip = k_ui8Rest;
}
