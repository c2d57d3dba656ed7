// The hero on a bar: he takes hold in a jump, swings and pumps, and lets go.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "camera/CKSrvCamera.h"
#include "core/CKApproach.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "input/CKSrvInput.h"
#include "mechanisms/CKHkBar.h"
#include "render/CAnimationDictionary.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CKContactAccessorBase.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

constexpr f32 k_fFade = 0.1f, k_fUsualPitch = 1.0f, k_fFastPitch = 1.1f;

const gfx::Clip* CKHkBar::GetHeroClip(HeroClip a_eClip) const
{
    const CAnimationDictionary* pClips = m_ppHeroAnimSets[m_pHero->GetHeroIndex()];
    return pClips ? pClips->GetAnimation(a_eClip, 0) : nullptr;
}

void CKHkBar::Speak(const CKHeroAccess& a_rHero, Speech a_eSpeech) const
{
    const u8 slot = a_rHero.GetHeroIndex();
    CKSekensLauncherCpnt* pSpeech = slot < m_ppSekensLaunchers.size() ? m_ppSekensLaunchers[slot] : nullptr;
    if (pSpeech && pSpeech->IsSekensIdle(a_eSpeech))
        pSpeech->PlaySekens(a_eSpeech);
}

// --- Taking hold

void CKHkBar::UpdateFree(f32 a_fTime)
{
    KeepSwinging();
    if (m_eState == State::Free)
    {
        UpdateCamera(a_fTime);
        FindGrab(a_fTime);
    }
    ReturnPull(a_fTime);
}

bool CKHkBar::CanGrab(const CKHeroAccess& a_rHero) const
{
    return a_rHero.GetHeroIndex() < m_ppHoldSpots.size() && m_ppHoldSpots[a_rHero.GetHeroIndex()];
}

void CKHkBar::FindGrab(f32 a_fTime)
{
    constexpr f32 k_fNear = 2.0f;
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    const auto apHeroes = pTeam ? pTeam->GetControlledHeroes() : std::span<CKHeroAccess* const>();
    m_fGrabPause = std::max(m_fGrabPause - a_fTime, 0.0f);
    const CKHeroAccess* pNear = nullptr;
    CKVector3 vBelow;
    m_pAnchor->GetWorldPosition(vBelow);
    vBelow.y = m_pNode->GetWorldPosition().y;
    for (CKHeroAccess* pHero : apHeroes)
    {
        if (!CanGrab(*pHero))
            continue;
        m_pHero = pHero;
        if (m_fGrabPause == 0.0f && pHero->IsInAir() && IsTouchedByHero())
            return BeginGrab(*pHero);
        if (DistanceVector3(pHero->GetPosition(), vBelow) < k_fNear &&
            (!pNear || pHero->GetHeroIndex() == m_ui8PromptHero ||
             (pNear->GetHeroIndex() != m_ui8PromptHero && pHero->GetHeroIndex() < pNear->GetHeroIndex())))
            pNear = pHero;
    }
    if (!pNear || IsPulled())
        return HidePrompt();
    ShowPrompt(m_pPromptIcon, *pNear);
    Speak(*pNear, k_NearSpeech);
}

bool CKHkBar::IsTouchedByHero() const
{
    return std::ranges::any_of(Pages().m_pSrvCollision->GetContacts(m_pGrabVolume),
                               [this](const CKContactAccessorBase* a_pContact)
                               { return a_pContact->GetOther(m_pGrabVolume)->m_pOwner == m_pHero; });
}

// His way becomes the swing's.
void CKHkBar::BeginGrab(CKHeroAccess& a_rHero)
{
    constexpr f32 k_fStill = 0.05f;
    const CKMatrix& rFrame = m_pFrameNode->GetWorldMatrix();
    const CKVector3 vFacing = a_rHero.GetDirection();
    const f32 along = DotVector3(rFrame.at, vFacing), across = DotVector3(rFrame.right, vFacing);
    const f32 speed = a_rHero.GetSpeed() * m_fGrabSpeedFactor;
    m_aSwings[k_Along].m_fSpeed = speed * along;
    m_aSwings[k_Across].m_fSpeed = speed * across;
    if (speed * speed * (along * along + across * across) < k_fStill)
        KickAtRandom();
    m_bFacesBack = along > 0.0f;
    m_afTilts[2] = m_bFacesBack ? across : -across;
    PlayListSound(m_pSounds, k_GrabSound);
    Pages().m_pSrvCollision->DisableVolume(m_pGrabVolume);
    HidePrompt();
    m_eState = State::Grabbing;
}

void CKHkBar::UpdateGrab()
{
    m_fGrabPause = 0.0f;
    if (!m_pHero->AttachToOwner(*this, CKHeroAccess::k_AttachUnlessBusy))
    {
        Pages().m_pSrvCollision->EnableVolume(m_pGrabVolume);
        m_eState = State::Free;
        return;
    }
    m_eState = State::Hanging;
    m_LeftBehind = {};
    m_bStroke = m_bStrokeQueued = m_bFast = false;
    m_fSincePress = m_fWobbleTimer = 0.0f;
    m_pHero->SetMovementOwnerDriven(true);
    TakeModel();
    MarkSwingArea(true);
    if (!IsInstant(*m_pHero))
        TakeCamera();
    Speak(*m_pHero, k_GrabbedSpeech);
    m_aEvents[k_GrabbedEvent].Send(this);
    if (m_ePull != Pull::Pulled)
        BeginPull();
}

// It slides into place, below the handle.
void CKHkBar::TakeModel()
{
    CNode& rModel = *m_pHero->m_pNode;
    rModel.UpdateWorldMatrix();
    const CKVector3 vFrom = rModel.GetWorldPosition();
    m_pHeroParent = rModel.m_pParent;
    m_pHero->SetPlacementOwnerDriven(true);
    m_pHero->SetAnimationOwnerDriven(true);
    m_pHero->PlayOwnerAnimation(GetHeroClip(k_GrabClip), 1, k_fFade);
    m_ppHoldSpots[m_pHero->GetHeroIndex()]->AttachNode(rModel);
    if (m_bFacesBack)
        rModel.RotateInPlace(k_vWorldUp, 180.0f);
    m_vSlideEnd = rModel.GetPosition();
    m_vSlideStart = InverseTransformPoint(rModel.m_pParent->GetWorldMatrix(), vFrom);
    rModel.SetPosition(m_vSlideStart);
    m_fSlideTime = 0.0f;
    m_bSliding = true;
}

void CKHkBar::GiveModelBack()
{
    CSGBranch* pParent = std::exchange(m_pHeroParent, nullptr);
    CNode* pModel = m_pHero ? m_pHero->m_pNode : nullptr;
    if (!pParent || !pModel || pModel->m_pParent == pParent)
        return;
    pModel->UpdateWorldMatrix();
    pParent->AddChildKeepWorld(*pModel);
    pModel->UpdateWorldMatrix();
}

void CKHkBar::BeginPull()
{
    CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    const u8 next =
        m_bSwitchHeroOnGrab && pTeam->GetControlledHeroCount() == 1 ? FindHandOver() : CKGrpHeroBase::k_ui8NoSlot;
    if (next != CKGrpHeroBase::k_ui8NoSlot)
        pTeam->SwitchControl(m_pHero->GetHeroIndex(), next);
    if (!IsInstant(*m_pHero))
        LoopListSound(m_pSounds, k_RopeSound);
    m_ePull = Pull::BeingPulled;
    SetBarClip(k_PullClip, m_fPullProgress);
    if (CKQ4GameManager* pGame = m_bShowGauge ? CKQ4GameManager::Get() : nullptr)
        pGame->ShowSpecialGauge(m_pHero->GetHeroIndex());
}

u8 CKHkBar::FindHandOver() const
{
    const u8 self = m_pHero->GetHeroIndex();
    u8 best = CKGrpHeroBase::k_ui8NoSlot;
    for (u8 slot = 0; slot < m_pui8Priorities.size(); ++slot)
        if (slot != self && m_pui8Priorities[slot] != 0 &&
            (best == CKGrpHeroBase::k_ui8NoSlot || m_pui8Priorities[slot] < m_pui8Priorities[best]))
            best = slot;
    const u8 next = CKGrpHeroBase::Get()->FindNextHero(self);
    return best != CKGrpHeroBase::k_ui8NoSlot && next < m_pui8Priorities.size() && next != self &&
                   m_pui8Priorities[next] == m_pui8Priorities[best]
               ? next
               : best;
}

// --- Hanging

void CKHkBar::UpdateHang(f32 a_fTime)
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (pGame && pGame->IsLevelStarting())
        return;
    if (!Holds())
        return Release();
    const CKSrvCamera& rCameras = *Pages().m_pSrvCamera;
    const bool bLeads = m_pHero == CKGrpHeroBase::Get()->GetLeader(), bForAsLong = m_fCameraHoldTime == 0.0f;
    UpdateCamera(a_fTime);
    if (m_bHasCamera && !bLeads && bForAsLong)
        LeaveCamera();
    else if (!m_bHasCamera && bLeads && bForAsLong && !IsInstant(*m_pHero) && rCameras.m_Holders.IsEmpty())
        TakeCamera();

    if (!m_pHero->IsControlled())
        HidePumpIcon();
    if (m_LeftBehind.Update(*m_pHero, m_pNode->GetWorldPosition()) || (m_pHero->IsControlled() && HearPlayer(a_fTime)))
        return LetGo();
    if (m_bSliding && Slide(a_fTime))
        return;
    f32 speed = GetPumpSpeed(a_fTime) * (m_bFast ? m_fFastPullFactor : 1.0f);
    m_fWobbleTimer = std::max(m_fWobbleTimer - a_fTime, 0.0f);
    PlayHeroClip(a_fTime);
    if (m_ePull == Pull::BeingPulled && !m_bPaused)
        PullDown(a_fTime, speed);
    else if (IsPulled() && !AdvanceBarClip(a_fTime))
        PullAgain();
}

// True: he lets go.
bool CKHkBar::HearPlayer(f32 a_fTime)
{
    if (m_pHero->IsJumpPressed())
        return true;
    ShowPumpIcon();
    if (auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager))
        pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachIdle, m_pHero->GetControllingPlayer());
    if (!m_bSliding)
        PushSwing();
    HearPump(a_fTime);
    return false;
}

// Once for each way in which the stick is pushed.
void CKHkBar::PushSwing()
{
    constexpr f32 k_fStroke = 1.0f / 60.0f; // seconds
    const f32 sameWay = std::cos(36.0f * k_fDegreesToRadians);
    const u8 amount = m_pHero->GetInputStickAmount();
    if (m_fPushStrength <= 0.0f)
        return;
    if (amount == 0)
    {
        m_vLastPush = {};
        return;
    }
    CKVector3 vWay = m_pHero->GetInputDirection();
    NormalizeVector3(vWay);
    if (DotVector3(vWay, m_vLastPush) > sameWay)
        return;
    m_vLastPush = vWay;
    const CKMatrix& rFrame = m_pFrameNode->GetWorldMatrix();
    const CKVector3 vPush = vWay * (f32(amount) * k_fStroke * m_fPushStrength);
    const auto push = [this](Swing& a_rSwing, f32 a_fPush)
    { a_rSwing.m_fSpeed = Confine(a_rSwing.m_fSpeed + a_fPush, -m_fKickVelocity, m_fKickVelocity); };
    push(m_aSwings[k_Along], DotVector3(vPush, rFrame.at));
    push(m_aSwings[k_Across], DotVector3(vPush, rFrame.right));
}

void CKHkBar::HearPump(f32 a_fTime)
{
    constexpr f32 k_fLastPart = 0.25f; // of a stroke
    const CKInputBlockSequential* pPump = GetPump();
    const auto setFast = [this](bool a_bFast)
    {
        if (CKSound* pCreak = GetListItem(m_pSounds, k_StrokeSound); pCreak && m_bFast != a_bFast)
            pCreak->SetPitch(a_bFast ? k_fFastPitch : k_fUsualPitch);
        m_bFast = a_bFast;
    };
    m_fSincePress += a_fTime;
    if (!pPump || !pPump->HasSucceeded())
    {
        if (m_fSincePress > m_fFastPressTime)
            setFast(false);
        return;
    }
    m_fWobbleTimer = m_fWobbleTime;
    if (m_fSincePress <= m_fFastPressTime)
        setFast(true);
    m_fSincePress = 0.0f;
    if (!m_bStroke)
        StartPump();
    else if (m_fStrokeTime - m_fStrokeTimer <= k_fLastPart * m_fStrokeTime)
        m_bStrokeQueued = true;
}

// True: nothing else happens in this frame.
bool CKHkBar::Slide(f32 a_fTime)
{
    constexpr f32 k_fSeconds = 0.1f, k_fInstant = 0.2f;
    m_fSlideTime += a_fTime;
    const bool bInstant = IsInstant(*m_pHero);
    m_pHero->m_pNode->SetPosition(MixVector3(m_vSlideStart, m_vSlideEnd, std::min(m_fSlideTime / k_fSeconds, 1.0f)));
    if (m_fSlideTime >= k_fSeconds && !bInstant)
        m_bSliding = false;
    if (!bInstant || m_fSlideTime <= k_fInstant)
        return bInstant;
    Speak(*m_pHero, k_FinishedSpeech);
    KickAtRandom();
    Finish();
    return true;
}

void CKHkBar::StartPump()
{
    m_bStroke = true;
    m_fStrokeTimer = 0.0f;
    m_bOtherSide = !m_bOtherSide;
    m_pHero->PlayOwnerAnimation(GetHeroClip(m_bOtherSide ? k_PumpClip : k_OtherPumpClip), 1, k_fFade);
    const f32 impulse = m_bFacesBack ? m_fStrokeImpulse : -m_fStrokeImpulse;
    m_aSwings[k_Along].m_fSpeed += impulse;
    m_aSwings[k_Across].m_fSpeed += m_bOtherSide ? -impulse : impulse;
    if (!IsPulled())
        PlayListSound(m_pSounds, k_StrokeSound, m_bFast ? k_fFastPitch : k_fUsualPitch);
}

// In the middle of the frame, so that strokes are worth the same at any frame rate.
f32 CKHkBar::GetPumpSpeed(f32 a_fTime)
{
    if (!m_bStroke)
        return 1.0f;
    m_fStrokeTimer += a_fTime;
    if (m_fStrokeTimer >= m_fStrokeTime)
    {
        const f32 rest = std::min(m_fStrokeTimer - m_fStrokeTime, a_fTime);
        m_bStroke = false;
        if (!std::exchange(m_bStrokeQueued, false))
            return 1.0f;
        StartPump();
        m_fStrokeTimer = rest;
    }
    const f32 x = std::max(m_fStrokeTimer - 0.5f * a_fTime, 0.0f) / m_fStrokeTime;
    const f32 factor = Pages().m_pSrvInput->m_fActiveFactor * m_fCurveFactor;
    for (std::size_t i = 1; i < m_aSpeedCurve.size(); ++i)
        if (const CKVector2& from = m_aSpeedCurve[i - 1], &to = m_aSpeedCurve[i]; to.x >= x && to.x > from.x)
            return std::lerp(from.y, to.y, (x - from.x) / (to.x - from.x)) * factor;
    return 1.0f;
}

void CKHkBar::PlayHeroClip(f32 a_fTime)
{
    constexpr f32 k_fSlowFade = 0.2f;
    const gfx::Clip* pHang = GetHeroClip(k_HangClip);
    const gfx::Clip* pNow = m_pHero->GetAnimation();
    if (!m_bStroke)
        KeepSwinging();
    f32 step = a_fTime;
    if (pNow != pHang && pNow != GetHeroClip(k_GrabClip) && m_fClipReference > 0.0f)
        step *= m_pHero->GetAnimationDuration() / m_fClipReference * (m_bFast ? m_fFastClipFactor : 1.0f);
    if (pNow != pHang && m_pHero->IsAnimationEnding(step))
        m_pHero->PlayOwnerAnimation(pHang, 1, pNow == GetHeroClip(k_GrabClip) ? k_fFade : k_fSlowFade);
    else
        m_pHero->AdvanceOwnerAnimationTime(step);
}

void CKHkBar::PullDown(f32 a_fTime, f32 a_fSpeed)
{
    m_fPullProgress += m_fPullTime > 0.0f ? a_fSpeed / m_fPullTime * m_fPullDuration * a_fTime : m_fPullDuration;
    if (m_fPullProgress >= m_fPullDuration)
        CompletePull();
}

void CKHkBar::CompletePull()
{
    m_fPullProgress = m_fPullDuration;
    m_ePull = Pull::Pulled;
    SetBarClip(k_PulledClip, 0.0f);
    StopListSound(m_pSounds, k_RopeSound);
    PlayListSound(m_pSounds, k_PulledSound);
    Speak(*m_pHero, k_PulledSpeech);
    m_aEvents[k_PulledEvent].Send(this);
    if (m_bStaysPulled && m_bLetGoAtEnd)
        LetGo();
}

// Who pumps on at the bottom is answered.
void CKHkBar::PullAgain()
{
    if (!m_pAnimSet || !std::exchange(m_bStroke, false))
        return;
    SetBarClip(k_PulledClip, 0.0f);
    PlayListSound(m_pSounds, k_PulledSound);
}

// --- Letting go

// He falls straight down, and is free when he has landed.
void CKHkBar::LetGo()
{
    if (!Holds() || m_eState != State::Hanging)
        return;
    GiveModelBack();
    m_pHero->SetAnimationOwnerDriven(false);
    m_pHero->SetPlacementOwnerDriven(false);
    m_pHero->SetOwnerSpeed(0.0f);
    m_pHero->SetWantedSpeed(0.0f);
    KickAtRandom();
    if (!IsPulled())
        m_ePull = Pull::Returning;
    HideGauge();
    HidePumpIcon();
    HidePrompt();
    m_eState = State::LettingGo;
    m_fLetGoTime = 0.0f;
    m_bStroke = m_bSliding = false;
    Pages().m_pSrvCollision->EnableVolume(m_pGrabVolume);
}

// Somebody else has taken him, or a blow.
void CKHkBar::Release()
{
    if (m_eState != State::Hanging && !Holds())
        return;
    LetGo();
    GiveModelBack();
    HideGauge();
    HidePumpIcon();
    LeaveCamera();
    MarkSwingArea(false);
    if (Holds())
        m_pHero->DetachFromOwner();
    if (m_eState == State::Hanging)
    {
        m_eState = State::LettingGo;
        m_fLetGoTime = 0.0f;
        m_ePull = IsPulled() ? m_ePull : Pull::Returning;
        Pages().m_pSrvCollision->EnableVolume(m_pGrabVolume);
    }
}

void CKHkBar::UpdateLetGo(f32 a_fTime)
{
    constexpr f32 k_fLongest = 1.0f, k_fPause = 0.2f;
    UpdateFree(a_fTime);
    m_fLetGoTime += a_fTime;
    const bool bHolds = Holds();
    if (m_pHero && ((m_pHero->IsInAir() && (bHolds || m_fLetGoTime < k_fLongest)) ||
                    (IsTouchedByHero() && m_fLetGoTime < k_fLongest)))
        return;
    if (bHolds)
    {
        m_pHero->DetachFromOwner();
        MarkSwingArea(false);
    }
    if (m_bHasCamera && m_fCameraHoldTimeAfter <= 0.0f)
        LeaveCamera();
    m_fCameraTimer = m_fCameraHoldTimeAfter;
    m_pHero = nullptr;
    m_fGrabPause = k_fPause;
    m_eState = State::Free;
    m_aEvents[k_LetGoEvent].Send(this);
}
