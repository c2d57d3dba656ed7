#include "enemies/CKHkMovableCharacter.h"

#include "audio/CKSoundList.h"
#include "camera/CKCameraPose.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKSrvBonusBase.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKBoundingVolumeBase.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

#include <algorithm>
#include <cmath>

// What he does in every frame: what he notices, which state that leads to, how he looks and sounds.

void CKHkMovableCharacter::Update(const CKTimer& a_rTimer)
{
    const f32 frameTime = a_rTimer.FrameTime();
    if (m_bFrozen || !m_pNode || frameTime <= 0.0f)
        return;
    UpdateFade(frameTime);
    if (Is(k_HidesUnseen) && !m_pNode->IsInPicture())
        m_pNode->SetHidden(true);
    if (m_pNode->IsHidden())
    {
        OnDeath();
        return DropBonus();
    }
    if (!FeelContacts())
        return;
    NoticeRepellers();
    NoticeHeroes();
    UpdatePrompt();

    if (const u8 ui8State = ChooseState(); ui8State != GetState())
        m_States.SwitchTo(ui8State);
    m_States.Update(a_rTimer);

    UpdateMoveSound();
    if (Has(k_PlaysClips))
        DriveAnimation(frameTime);
    Spin(frameTime);
    ApplyScale();
    UpdateShadow(frameTime);
    Speak();
}

u8 CKHkMovableCharacter::ChooseState() const
{
    const CKVector3& vPosition = m_pNode->GetPosition();
    const bool bInside = vPosition.x > m_Area.minimum.x && vPosition.x < m_Area.maximum.x &&
                         vPosition.z > m_Area.minimum.z && vPosition.z < m_Area.maximum.z;
    if (Is(k_HasNoticed))
        return k_WatchesHero;
    if (!Is(k_IsScared) && Has(k_MindsTouch) && Is(k_IsTouched))
        return k_Reacts;
    if (Has(k_MayFlee) && Is(k_IsScared) && (IsFree() || bInside))
        return k_Flees;
    if (Has(k_MayPause) && Is(k_IsPausing))
        return k_Pauses;
    if (m_pPath)
        return k_FollowsPath;
    return Has(k_OnGround) ? k_WandersOnGround : k_WandersInAir;
}

// --- Contacts

bool CKHkMovableCharacter::FeelContacts()
{
    for (const CKContactAccessorBase* pContact : Pages().m_pSrvCollision->GetContacts(m_pVolume))
    {
        const CKBoundingVolumeBase* pOther = pContact->GetOther(m_pVolume);
        if (!pContact->IsActive())
            continue;
        if (pOther->m_ui16VolumeMask & VolumeMask::k_Touches)
        {
            Burst();
            return false;
        }
        if (!Has(k_MindsTouch) || GetState() == k_Reacts)
            continue;
        Set(k_IsTouched | k_HasToFace);
        m_Run.m_pToucher = CastTo<CKHkBase>(pOther->m_pOwner);
    }
    return true;
}

void CKHkMovableCharacter::Burst()
{
    if (auto* pBurst = Pages().m_pSrvFx->Take<CKExplosionNodeFx>(m_pDestroyEffect, this))
    {
        pBurst->SetPosition(m_pNode->GetPosition(), this);
        pBurst->Start(this);
        pBurst->Release(this);
    }
    Set(k_DropsBonus, Is(k_HasBonus));
    Vanish();
    m_evOnDestroyed.Send(this);
}

void CKHkMovableCharacter::DropBonus()
{
    if (!Is(k_DropsBonus))
        return;
    Set(k_DropsBonus, false);
    if (m_pBonus && Pages().m_pSrvBonusBase)
        Pages().m_pSrvBonusBase->SpawnBonusesAt(*m_pBonus, m_pNode->GetPosition(),
                                                GetHeadingVector(k_fTwoPi * RandFraction()));
}

// --- Others

// Whoever moves them, and whether they have been seen since or not.
static CKVector3 GetPlaceOf(CNode& a_rNode)
{
    a_rNode.UpdateWorldMatrix();
    return a_rNode.GetWorldPosition();
}

const CKHeroAccess* CKHkMovableCharacter::FindHero() const
{
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    return pHeroes ? pHeroes->FindNearestPlayer(m_pNode->GetPosition()) : nullptr;
}

// One of two players, as long as he is there: he would look to and fro between them.
const CKHeroAccess* CKHkMovableCharacter::GetWatchedHero()
{
    const CKHeroAccess*& rpHero = m_Run.m_pWatched;
    if (!rpHero || !rpHero->IsControlled() || rpHero->IsSuspended())
        rpHero = FindHero();
    return rpHero;
}

bool CKHkMovableCharacter::IsHeroWithin(f32 a_fDistance) const
{
    const CKHeroAccess* pHero = FindHero();
    return pHero && DistanceVector3(pHero->GetPosition(), m_pNode->GetPosition()) <= a_fDistance;
}

// Of several, the last one counts.
void CKHkMovableCharacter::NoticeRepellers()
{
    if (!Has(k_MayFlee) || Is(k_IsScared))
        return;
    std::optional<CKVector3> threat;
    for (const CKHkBase* pRepeller : m_aRepellers)
        if (pRepeller && pRepeller->m_pNode && !pRepeller->m_pNode->IsHidden())
            if (const CKVector3 vPlace = GetPlaceOf(*pRepeller->m_pNode);
                DistanceVector3(vPlace, m_pNode->GetPosition()) <= m_Values.m_fRepelDistance)
                threat = vPlace;
    if (threat)
        Set(k_IsScared, m_pPath || m_Values.m_fMoveSpeed == 0.0f || ChooseFlight(*threat));
}

void CKHkMovableCharacter::NoticeHeroes()
{
    if (Has(k_NoticesHeroes) && GetState() != k_WatchesHero && IsHeroWithin(m_Values.m_fNoticeDistance))
        Set(k_HasNoticed);
}

void CKHkMovableCharacter::UpdatePrompt()
{
    if (!m_pPromptIcon)
        return;
    if (!IsPresent() || !IsHeroWithin(m_Values.m_fPromptDistance))
        return HidePrompt();
    if (!m_pShownIcon || !m_pShownIcon->IsReservedBy(this))
        m_pShownIcon = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(m_pPromptIcon, this);
    if (!m_pShownIcon)
        return;
    m_pNode->UpdateWorldMatrix();
    m_pShownIcon->m_ui32Player = FindHero()->GetControllingPlayer();
    m_pShownIcon->PlaceAtMatrix(m_pNode->GetWorldMatrix());
}

void CKHkMovableCharacter::HidePrompt()
{
    if (m_pShownIcon)
        m_pShownIcon->ReleaseAndStop(this);
    m_pShownIcon = nullptr;
}

void CKHkMovableCharacter::Speak()
{
    if (m_pSpeech && m_Values.m_fSpeechDistance != 0.0f && IsPresent() && !m_pSpeech->IsSekensActive(0) &&
        IsHeroWithin(m_Values.m_fSpeechDistance))
        m_pSpeech->PlaySekens(0);
}

// --- Clips

CAnimatedNode* CKHkMovableCharacter::GetFigure() const
{
    return CastTo<CAnimatedNode>(m_pNode);
}

void CKHkMovableCharacter::DriveAnimation(f32 a_fFrameTime)
{
    constexpr f32 k_fFadeTime = 0.3f;
    CAnimatedNode* pFigure = GetFigure();
    const gfx::Clip* pClip = m_pAnimations ? m_pAnimations->GetEntry(m_Run.m_eGait) : nullptr;
    if (!pFigure)
        return;
    const bool bOther = m_Run.m_eGait != m_Run.m_ePlayingGait || pFigure->GetAnimation() != pClip;
    if (pClip && bOther && !Is(k_HasStartedClip))
    {
        m_Run.m_ePlayingGait = m_Run.m_eGait;
        pFigure->PlayAnimation(pClip, CAnimBlendDriver::k_FromFrozenPose, k_fFadeTime, ChooseClipStart());
        return Set(k_HasStartedClip);
    }
    Set(k_HasStartedClip, false);
    const f32 step = GetClipStep(a_fFrameTime);
    const bool bEnds = pFigure->IsAnimationEnding(step);
    pFigure->AdvanceAnimationTime(step);
    if (!bEnds)
        return;
    m_evOnAnimationEnd.Send(this);
    if (m_Run.m_ePlayingGait == k_Walk)
        m_evOnWalkCycle.Send(this);
}

// Feet keep pace with the ground.
f32 CKHkMovableCharacter::GetClipStep(f32 a_fFrameTime) const
{
    constexpr f32 k_fSlowest = 0.8f;
    const Gait eGait = m_Run.m_ePlayingGait;
    f32 full = 0.0f;
    if (eGait == k_Walk)
        full = m_Values.m_fMoveSpeed != 0.0f ? m_Values.m_fMoveSpeed : m_Values.m_fApproachSpeed;
    else if (eGait == k_Run && m_Values.m_fMoveSpeed != 0.0f)
        full = m_Values.m_fRunSpeed;
    const f32 pace = full != 0.0f ? std::max(m_Run.m_Speed.current, k_fSlowest) / full : 1.0f;
    return a_fFrameTime * pace * (eGait < m_Values.m_afClipSpeeds.size() ? m_Values.m_afClipSpeeds[eGait] : 1.0f);
}

f32 CKHkMovableCharacter::ChooseClipStart() const
{
    const gfx::Clip* pClip = m_pAnimations ? m_pAnimations->GetEntry(m_Run.m_eGait) : nullptr;
    const bool bVaries = Has(k_VariesClips) && (m_Run.m_eGait == k_Stand || m_Run.m_eGait == k_Watch);
    return pClip && bVaries ? RandFraction() * pClip->m_fDuration : 0.0f;
}

// Whoever waits for a clip that is missing would wait for ever.
bool CKHkMovableCharacter::IsClipOver(f32 a_fFrameTime) const
{
    const CAnimatedNode* pFigure = GetFigure();
    if (!Has(k_PlaysClips) || !pFigure || !m_pAnimations || !m_pAnimations->GetEntry(m_Run.m_eGait))
        return true;
    return m_Run.m_ePlayingGait == m_Run.m_eGait && pFigure->IsAnimationEnding(GetClipStep(a_fFrameTime));
}

// --- Sounds

void CKHkMovableCharacter::LoopMoveSound()
{
    if (IsPresent())
        LoopListSound(m_pSounds, GetState() == k_Flees ? k_RunSound : k_WalkSound);
}

void CKHkMovableCharacter::UpdateMoveSound()
{
    if (m_Values.m_fMoveSpeed == 0.0f)
        return;
    if (m_Run.m_Speed.current != 0.0f || Has(k_HumsStanding))
        return LoopMoveSound();
    StopListSound(m_pSounds, k_WalkSound);
    StopListSound(m_pSounds, k_RunSound);
}

// --- His node

void CKHkMovableCharacter::Spin(f32 a_fFrameTime)
{
    const CKMatrix& rAxes = m_pNode->m_Frame.m_Modelling;
    if (const u32 axis = m_ui32Behaviour & k_SpinsAboutAt)
        m_pNode->RotateInPlace(axis == k_SpinsAboutRight ? rAxes.right
                               : axis == k_SpinsAboutUp  ? rAxes.up
                                                         : rAxes.at,
                               a_fFrameTime * m_Values.m_fSpinSpeed);
}

void CKHkMovableCharacter::ApplyScale()
{
    if (m_Values.m_fScale == 1.0f || m_Values.m_fScale <= 0.0f)
        return;
    CKMatrix place = m_pNode->m_Frame.m_Modelling;
    for (CKVector3* pvAxis : {&place.right, &place.up, &place.at})
        NormalizeVector3(*pvAxis);
    ScaleMatrixAxes(place, m_Values.m_fScale);
    m_pNode->SetModellingMatrix(place);
}
