#include "mechanisms/CKHkBar.h"

#include "audio/CKSoundList.h"
#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "engine/CKSavingManager.h"
#include "events/CKCallbackDescriptor.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/signs/CKCounterFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKHeroAccess.h"
#include "input/CKSrvInput.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CSGHotSpot.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CKSrvCollision.h"

static const CKClassDescriptor<CKHkBar> s_Descriptor;

void CKHkBar::Unload()
{
    Super::Unload();
    m_ppHeroAnimSets.clear();
    m_ppHoldSpots.clear();
    m_pui8Priorities.clear();
    m_ppSekensLaunchers.clear();
}

void CKHkBar::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::LevelState))
        a_rIo.Fields(m_ui32UnitsLeft);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u8>(m_ppHeroAnimSets);
    const std::size_t heroes = m_ppHeroAnimSets.size();
    a_rIo.Fields(m_pAnimSet, m_pSounds);
    for (u32 i = 0; i < 3; ++i)
        a_rIo.Unused<CKBaseObject*>();
    a_rIo.Fields(m_pFrameNode, m_pRopeNode, m_pHandleNode, m_pAnimNode);
    a_rIo.Unused<u32>();
    a_rIo.Fields(m_pGrabVolume, m_pAnchor);
    a_rIo.Elements(m_ppHoldSpots, heroes);
    a_rIo.Fields(m_pCamera, m_fCameraBlendTime, m_fCameraHoldTime, m_fCameraHoldTimeAfter, m_bStaysPulled, m_fPullTime,
                 m_fReturnTime, m_fRestLength, m_fPulledLength, m_fStiffness, m_fDampingFree, m_fDampingHero,
                 m_fPushStrength, m_fKickVelocity, m_fMaxAngle, m_fGrabSpeedFactor, m_bSwitchHeroOnGrab, m_fMinKick,
                 m_fStrokeImpulse, m_fStrokeTime, m_fCurveFactor);
    a_rIo.Counted<u32>(m_aSpeedCurve);
    a_rIo.Fields(m_fClipReference, m_fFastPressTime, m_fFastPullFactor, m_aEvents, m_fRestAreaRadius,
                 m_fSwingAreaRadius, m_bShowGauge, m_fGrabVolumeHeight, m_fWobbleTime, m_fWobbleAmplitude,
                 m_fWobbleFrequency, m_fFastClipFactor);
    a_rIo.Elements(m_pui8Priorities, heroes);
    a_rIo.Fields(m_fHandOverDelay, m_ui32UnitCount, m_pPrizeNode, m_pRewardNode, m_fCounterHeight, m_fCounterDistance,
                 m_pCounterDisplay, m_fPayPeriod, m_fRewardDelay, m_fPayRadius, m_fRewardHeight, m_bLetGoAtEnd);
    a_rIo.Elements(m_ppSekensLaunchers, heroes);
    a_rIo.Fields(m_pFinishFx, m_ui32InstantHeroes, m_pPromptIcon, m_pUsedPromptIcon, m_pPumpIcon, m_pInteraction);
}

void CKHkBar::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Level)
        m_ui32UnitsLeft = m_ui32UnitCount;
}

void CKHkBar::RegisterForSave(CKLoadContext a_eSave)
{
    Super::RegisterForSave(a_eSave);
    if (a_eSave == CKLoadContext::LevelState && m_ui32InstantHeroes & k_ui32KeepsUnits)
        Pages().m_pSavingManager->AddObject(this);
}

void CKHkBar::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSounds, a_pNode);
}

// --- What it is told

i32 CKHkBar::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgHeroGrab:
        m_bPays = true;
        if (auto* pHero = a_rPayload.GetObject<CKHeroAccess>(); pHero && pHero != m_pHero)
        {
            Release();
            m_pHero = pHero;
        }
        return k_Handled;
    case k_MsgHeroRelease:
        Release();
        return k_Handled;
    case k_MsgLetGo:
        if (Holds())
        {
            LetGo();
            LeaveCamera();
        }
        return k_Handled;
    case k_MsgNothingForSale:
        if (m_ui32UnitsLeft != 0)
        {
            m_ui32UnitsLeft = 0;
            SetSelling(false);
        }
        return k_Handled;
    case k_MsgFinish:
        if (m_eState != State::Selling)
            Finish();
        return k_Handled;
    case k_MsgPause:
    case k_MsgGoOn:
        m_bPaused = a_ui16Message == k_MsgPause;
        return k_Handled;
    case k_MsgReset:
        Release();
        m_ui32UnitsLeft = 0;
        m_ePull = Pull::AtRest;
        m_fPullProgress = 0.0f;
        StopListSound(m_pSounds, k_RopeSound);
        SetSelling(false);
        m_fGrabPause = 1.0f; // or whoever falls past it takes hold again
        return k_Handled;
    case k_MsgCameraReleased:
        LeaveCamera();
        return k_Handled;
    case k_MsgGetPrompt:
        if (auto* pPrompt = a_rPayload.GetRecord<CKPromptRequest>(); pPrompt && m_pInteraction)
        {
            const bool bSells = m_eState == State::Selling;
            pPrompt->m_pPrompt = const_cast<CKLocText*>(m_pInteraction->GetText(bSells ? k_BuyPrompt : k_PullPrompt));
            pPrompt->m_ui32Value = bSells ? m_ui32UnitsLeft : 0;
        }
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

i32 CKHkBar::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind == 0 && a_rDescriptor.m_ui32Number == k_IsPulled)
        a_rDescriptor.SetBoolCallback<&CKHkBar::IsPulled>();
    else if (a_ui32Kind == 0 && a_rDescriptor.m_ui32Number == k_HangingHero)
        a_rDescriptor.SetIntCallback<&CKHkBar::GetHangingHeroIndex>();
    else
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    return 0;
}

i32 CKHkBar::GetHangingHeroIndex() const
{
    return m_eState == State::Hanging && m_pHero ? m_pHero->GetHeroIndex() : -1;
}

bool CKHkBar::Holds() const
{
    return m_pHero && m_pHero->GetOwner() == this;
}

bool CKHkBar::IsInstant(const CKHeroAccess& a_rHero) const
{
    return (m_ui32InstantHeroes & ~k_ui32KeepsUnits) >> a_rHero.GetHeroIndex() & 1;
}

// --- Its life

void CKHkBar::Notify(u32)
{
    m_ePull = Pull::AtRest;
}

void CKHkBar::SetEnabled(bool a_bPulled)
{
    m_ui32UnitsLeft = a_bPulled ? 0 : m_ui32UnitsLeft;
    m_ePull = a_bPulled && m_bStaysPulled ? Pull::Pulled : Pull::AtRest;
}

void CKHkBar::OnLevelStart()
{
    if (!(m_ui32InstantHeroes & k_ui32KeepsUnits))
        m_ui32UnitsLeft = 0;
    if (m_pCounterDisplay)
        m_pCounterDisplay->m_fMaximum = f32(m_ui32UnitCount);
    OnLevelRestart();
}

void CKHkBar::OnLevelRestart()
{
    ForgetEffects();
    if (IsDormant())
        return;
    Release();
    ResetRuntime();
    StopListSound(m_pSounds, k_RopeSound);
    ShowAtRest();
}

// The restart has taken them back.
void CKHkBar::ForgetEffects()
{
    m_pPrompt = m_pPumpPrompt = nullptr;
}

void CKHkBar::ResetRuntime()
{
    m_eState = State::Free;
    m_pHero = nullptr;
    m_aSwings = {};
    m_afTilts = {};
    m_fGrabPause = m_fWobbleTimer = m_fStrokeTimer = m_fPayTimer = 0.0f;
    m_bSliding = m_bStroke = m_bStrokeQueued = m_bFast = m_bPays = m_bPaused = false;
}

void CKHkBar::ShowAtRest()
{
    if (!m_bStaysPulled || m_ePull != Pull::Pulled)
        m_ePull = Pull::AtRest;
    m_fPullProgress = IsPulled() ? m_fPullDuration : 0.0f;
    SetSelling(m_ui32UnitsLeft != 0);
}

void CKHkBar::Activate()
{
    Super::Activate();
    ResetRuntime();
    const gfx::Clip* pPull = m_pAnimSet ? m_pAnimSet->GetAnimation(k_PullClip, 0) : nullptr;
    m_fPullDuration = pPull && pPull->m_fDuration > 0.0f ? pPull->m_fDuration : 1.0f;
    if (!IsComplete())
        return;
    ShowAtRest();
    LayOutRope(GetRopeLength());
    BlockRestArea();
    if (!m_pGrabVolume)
        return;
    m_pHandleNode->AddChild(*m_pGrabVolume);
    m_pGrabVolume->SetPosition({0.0f, m_fGrabVolumeHeight, 0.0f});
}

void CKHkBar::Deactivate()
{
    Super::Deactivate();
    const bool bInUse = m_eState == State::Hanging || m_eState == State::LettingGo;
    Release();
    SetSelling(false);
    if (bInUse)
        m_aEvents[k_LetGoEvent].Send(this);
    ResetRuntime();
    Pages().m_pSrvCollision->DisableVolume(m_pGrabVolume);
    HidePrompt();
    for (const Sound eSound : {k_RopeSound, k_StrokeSound})
        StopListSound(m_pSounds, eSound);
}

void CKHkBar::Update(const CKTimer& a_rTimer)
{
    const f32 time = a_rTimer.FrameTime();
    if (!IsComplete() || !a_rTimer.IsRunning())
        return;
    switch (m_eState)
    {
    case State::Free:
        UpdateFree(time);
        break;
    case State::Grabbing:
        UpdateGrab();
        break;
    case State::Hanging:
        UpdateHang(time);
        break;
    case State::LettingGo:
        UpdateLetGo(time);
        break;
    case State::Selling:
        UpdateSelling(time);
        break;
    }
    UpdateSwing(time);
}

// --- What the player sees

void CKHkBar::TakeCamera()
{
    CKSrvCamera* pCameras = Pages().m_pSrvCamera;
    if (!m_pCamera || !pCameras)
        return;
    pCameras->m_Holders.Set(*this, true);
    if (pCameras->m_pCurrentCamera != m_pCamera)
        pCameras->RequestCamera(m_pCamera, m_fCameraBlendTime);
    m_bHasCamera = true;
    m_fCameraTimer = m_fCameraHoldTime;
}

void CKHkBar::LeaveCamera()
{
    if (std::exchange(m_bHasCamera, false) && Pages().m_pSrvCamera)
        Pages().m_pSrvCamera->m_Holders.Set(*this, false);
}

// It stays for a while, if it isn't held as long as he hangs, and never when something else is shown.
void CKHkBar::UpdateCamera(f32 a_fTime)
{
    if (!m_bHasCamera)
        return;
    const bool bTimed = m_fCameraTimer > 0.0f;
    m_fCameraTimer -= bTimed ? a_fTime : 0.0f;
    if (Pages().m_pSrvCamera->m_pCurrentCamera != m_pCamera || (bTimed && m_fCameraTimer <= 0.0f))
        LeaveCamera();
}

void CKHkBar::ShowPrompt(CKInputIconFxData* a_pIcon, const CKHeroAccess& a_rHero)
{
    if (!m_pPrompt && Pages().m_pSrvFx)
        m_pPrompt = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(a_pIcon, this);
    m_ui8PromptHero = a_rHero.GetHeroIndex();
    if (!m_pPrompt)
        return;
    m_pPrompt->m_ui32Player = a_rHero.GetControllingPlayer();
    m_pPrompt->PlaceAtMatrix(m_pNode->GetWorldMatrix());
}

void CKHkBar::HidePrompt()
{
    if (m_pPrompt)
        m_pPrompt->ReleaseAndStop(this);
    m_pPrompt = nullptr;
    m_ui8PromptHero = 255;
}

void CKHkBar::ShowPumpIcon()
{
    if (!m_pPumpPrompt && Pages().m_pSrvFx)
        m_pPumpPrompt = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(m_pPumpIcon, this);
    if (!m_pPumpPrompt)
        return;
    m_pPumpPrompt->m_pInputBlock = GetPump();
    m_pPumpPrompt->m_ui32Player = m_pHero->GetControllingPlayer();
    m_pPumpPrompt->PlaceAtMatrix(m_pNode->GetWorldMatrix());
}

void CKHkBar::HidePumpIcon()
{
    if (m_pPumpPrompt)
        m_pPumpPrompt->ReleaseAndStop(this);
    m_pPumpPrompt = nullptr;
}

void CKHkBar::HideGauge() const
{
    if (CKQ4GameManager* pGame = m_bShowGauge && m_pHero ? CKQ4GameManager::Get() : nullptr)
        pGame->HideSpecialGauge(m_pHero->GetHeroIndex());
}

void CKHkBar::UpdateGauge() const
{
    CKQ4GameManager* pGame = m_bShowGauge && m_pHero && m_ePull == Pull::BeingPulled ? CKQ4GameManager::Get() : nullptr;
    if (pGame)
        pGame->SetSpecialGaugeValue(m_pHero->GetHeroIndex(),
                                    (1.0f - m_fPullProgress / m_fPullDuration) * pGame->m_fSpecialCapacity);
}

CKInputBlockSequential* CKHkBar::GetPump() const
{
    CKInputBlockSequential* pPump =
        Pages().m_pSrvInput ? Pages().m_pSrvInput->GetBlock(CKSrvInput::k_Pump + m_pHero->GetControllingPlayer())
                            : nullptr;
    if (pPump && !pPump->IsActive())
        pPump->Activate();
    return pPump;
}
