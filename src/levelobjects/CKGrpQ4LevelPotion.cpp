#include "levelobjects/CKGrpQ4LevelPotion.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "camera/CKQuakeCameraLauncher.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "engine/CKMessages.h"
#include "engine/CKUpdateOrder.h"
#include "events/CKCallbackDescriptor.h"
#include "fx/CKSrvFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "input/CKInput.h"
#include "input/CKVibrationData.h"
#include "levelobjects/CKGrpLevelManager.h"
#include "levelobjects/CKHkWeatherCenter.h"
#include "render/CAnimationDictionary.h"
#include "render/CKDynamicBoundingSphere.h"
#include "world/CKSrvCollision.h"

static const CKClassDescriptor<CKGrpQ4LevelPotion> s_Descriptor;

CKGrpQ4LevelPotion::CKGrpQ4LevelPotion()
{
    m_ui32Priority = k_GroupLevel;
}

void CKGrpQ4LevelPotion::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fRearmTime, m_fWarnTime, m_EndEvents, m_fDuration, m_pFlashParticles, m_pCloudParticles, m_pQuake,
                 m_EndFlash, m_StartFlash, m_ArcData, m_fFlashHeight, m_fArcTime, m_fFlashInterval, m_fSphereMaxRadius,
                 m_fSphereGrowth, m_fCloudHoldTime, m_fCloudShrinkRate, m_fCloudSizeAmp, m_fCloudParticleSizeAmp,
                 m_fCloudBaseSize, m_fCloudBaseParticleSize, m_pStepNode, m_afStepDelays, m_apAura, m_afAuraHeight,
                 m_pVibration, m_pSphere, m_fQuakeDelay, m_pSounds, m_fCrackleMaxInterval);
    u32 ui32GrantsTwister = m_bGrantsTwister;
    a_rIo.Fields(ui32GrantsTwister);
    m_bGrantsTwister = ui32GrantsTwister != 0;
    a_rIo.Unused<u32>();
    a_rIo.Unused<u32>();
    a_rIo.Fields(m_pHeroAnimation, m_DistortionData, m_ui8WeatherPreset);
}

i32 CKGrpQ4LevelPotion::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgHeroRelease:
        DetachHero();
        return k_Handled;
    case k_MsgEnd:
        if (!m_bActive)
            break;
        EndPotion();
        return k_Handled;
    default:
        break;
    }
    return Super::HandleMessage(a_ui16Message, a_rPayload);
}

i32 CKGrpQ4LevelPotion::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsActive)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKGrpQ4LevelPotion::IsActive>();
    return 0;
}

// --- Its beginning and its end

void CKGrpQ4LevelPotion::OnLevelStart()
{
    Reset();
}

void CKGrpQ4LevelPotion::OnLevelRestart()
{
    m_pArc = nullptr; // it has been taken back
    OnLevelStop();
    Reset();
}

void CKGrpQ4LevelPotion::OnLevelStop()
{
    if (m_bActive)
        EndPotion();
}

void CKGrpQ4LevelPotion::Reset()
{
    m_fSinceLastTime = m_fRearmTime;
    for (CParticlesNodeFx* pNode : {m_pCloudParticles, m_pFlashParticles})
        if (pNode)
            pNode->SetEmitting(false);
    SetAura(false);
}

f32 CKGrpQ4LevelPotion::GetRatio() const
{
    return m_fDuration > 0.0f ? m_fElapsed / m_fDuration : 1.0f;
}

bool CKGrpQ4LevelPotion::StartEffect()
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (m_bActive && m_fSinceLastTime < m_fRearmTime && !(pGame && pGame->IsLevelStarting()))
        return false;
    if (m_bActive)
        CleanUp(); // what it has borrowed is given back once for each time
    m_bActive = true;
    m_fSinceLastTime = 0.0f;
    StartPotion();
    return true;
}

void CKGrpQ4LevelPotion::StartPotion()
{
    constexpr f32 k_fWeatherTime = 1.05f;
    m_fElapsed = 0.0f;
    m_eStage = Stage::CloudSwells;
    m_eWave = Wave::None;
    m_fCloudTimer = m_fFlashTimer = m_fCrackleTimer = 0.0f;
    m_fArcTimeLeft = m_fArcTime;
    PlayEffect(m_StartFlash);
    StrikeArc();
    PlaySound(k_StartSound);
    PlaySound(k_CloudSound);
    CKHeroAccess* pDrinker = GetDrinker();
    if (auto* pRipple = pDrinker ? Pages().m_pSrvFx->Take<CKDistortionNodeFx>(&m_DistortionData, this) : nullptr)
    {
        pRipple->SetTarget(pDrinker->m_pNode, this);
        pRipple->Release(this);
    }
    if (CKHkWeatherCenter* pWeather = CKGrpLevelManager::FindWeatherCenter())
        pWeather->RequestPreset(m_ui8WeatherPreset, k_fWeatherTime, *this);
    if (CKQ4GameManager* pGame = CKQ4GameManager::Get())
        pGame->ShowPotionDisplay();
    CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    if (pDrinker && !pDrinker->IsControlled() && !pTeam->GetControlledHeroes().empty())
        pTeam->SwitchControl(pTeam->GetControlledHeroes().front()->GetHeroIndex(), 0, {.m_bBlendCamera = true});
}

void CKGrpQ4LevelPotion::EndPotion()
{
    m_bActive = false;
    m_EndEvents.Send(this);
    m_fElapsed = 0.0f;
    PlayEffect(m_EndFlash);
    CleanUp();
    StopSounds();
    if (CKQ4GameManager* pGame = CKQ4GameManager::Get())
        pGame->HidePotionDisplay();
}

void CKGrpQ4LevelPotion::CleanUp()
{
    constexpr f32 k_fWeatherTime = 0.5f;
    DetachHero();
    if (m_pArc)
        m_pArc->ReleaseAndStop(this);
    m_pArc = nullptr;
    SetAura(false);
    EndWave();
    SetCloudSize(m_fCloudBaseSize, m_fCloudBaseParticleSize);
    if (m_pCloudParticles)
        m_pCloudParticles->SetEmitting(false);
    if (CKHkWeatherCenter* pWeather = CKGrpLevelManager::FindWeatherCenter())
        pWeather->ReleasePreset(m_ui8WeatherPreset, k_fWeatherTime, *this);
}

void CKGrpQ4LevelPotion::Update(const CKTimer& a_rTimer)
{
    const f32 seconds = a_rTimer.FrameTime();
    if (!m_bActive)
    {
        m_fSinceLastTime += seconds;
        return;
    }
    m_fElapsed += seconds;
    if (m_fElapsed > m_fDuration)
        return EndPotion();
    if (m_fElapsed > m_fDuration - m_fWarnTime)
        PlaySound(k_WarningSound);
    UpdateCloud(seconds);
    UpdateWave(seconds);
    UpdateArc(seconds);
    for (std::size_t i = 0; i < m_apAura.size(); ++i)
        if (m_apAura[i])
            m_apAura[i]->SetPosition(GetDrinkerPosition() + k_vWorldUp * m_afAuraHeight[i]);
    if (m_eStage == Stage::Steps)
        UpdateSteps(seconds);
    else
        Thunder(seconds);
    UpdateHero(seconds);
}

// --- Who drinks it

CKHeroAccess* CKGrpQ4LevelPotion::GetDrinker()
{
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    return pTeam ? pTeam->GetHero(0) : nullptr;
}

CKVector3 CKGrpQ4LevelPotion::GetDrinkerPosition()
{
    const CKHeroAccess* pDrinker = GetDrinker();
    return pDrinker ? pDrinker->GetGroundPosition() : CKVector3();
}

void CKGrpQ4LevelPotion::AttachHero()
{
    CKHeroAccess* pDrinker = GetDrinker();
    if (!pDrinker || !pDrinker->AttachToOwner(*this, CKHeroAccess::k_AttachUnlessBusy))
        return;
    m_bHeroAttached = true;
    pDrinker->SetJumpsLocked(true);
    pDrinker->SetAnimationOwnerDriven(true);
    pDrinker->SetOwnerAnimationNow(m_pHeroAnimation ? m_pHeroAnimation->GetEntry(0) : nullptr);
}

void CKGrpQ4LevelPotion::DetachHero()
{
    CKHeroAccess* pDrinker = GetDrinker();
    if (std::exchange(m_bHeroAttached, false) && pDrinker && pDrinker->GetOwner() == this)
        pDrinker->DetachFromOwner();
}

void CKGrpQ4LevelPotion::UpdateHero(f32 a_fSeconds)
{
    if (!m_bHeroAttached)
        return;
    CKHeroAccess* pDrinker = GetDrinker();
    const bool bPlays = m_pHeroAnimation && m_pHeroAnimation->GetEntry(0) && pDrinker && pDrinker->GetOwner() == this;
    if (bPlays && !pDrinker->IsAnimationEnding(a_fSeconds))
        pDrinker->AdvanceOwnerAnimationTime(a_fSeconds);
    else
        DetachHero();
}

// --- Sounds and effects

void CKGrpQ4LevelPotion::PlaySound(Sound a_eSound, bool a_bLoop, bool a_bAgain) const
{
    CKSound* pSound = GetListItem(m_pSounds, a_eSound);
    if (!pSound)
        return;
    pSound->SetLoop(a_bLoop);
    pSound->m_ui32Flags &= ~u32(CKSound::k_MultiVoice);
    if (a_bAgain || !pSound->IsPlaying())
    {
        pSound->SetPosition(GetDrinkerPosition());
        pSound->Play();
    }
}

void CKGrpQ4LevelPotion::StopSounds() const
{
    for (u32 i = 0; i < k_SoundCount; ++i)
        if (CKSound* pSound = GetListItem(m_pSounds, i))
        {
            pSound->SetLoop(false);
            pSound->Stop(false);
        }
}

void CKGrpQ4LevelPotion::PlayEffect(CKFxDataBase& a_rData)
{
    if (CKSrvFx* pEffects = Pages().m_pSrvFx)
        pEffects->AcquireEffect(&a_rData, this);
}
