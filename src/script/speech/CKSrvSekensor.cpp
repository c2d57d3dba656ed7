#include "script/speech/CKSrvSekensor.h"

#include "audio/CKSoundManager.h"
#include "core/CKClass.h"
#include "core/CKClock.h"
#include "core/CKUtils.h"
#include "engine/CKLevel.h"
#include "engine/CKUpdateOrder.h"
#include "engine/CKWorldFiles.h"
#include "engine/CLocManager.h"
#include "input/CKInput.h"
#include "script/speech/CKSekens.h"

#include <utility>

static const CKClassDescriptor<CKSrvSekensor> s_Descriptor;

static f32 GetNow()
{
    return Pages().m_pClock->GetTimer().m_afTime[CKTimer::k_UnscaledTime];
}

i32 CKSrvSekensor::Init()
{
    m_ui32Priority = k_ServiceSpeech;
    Pages().m_pSrvSekensor = this;
    return 1;
}

void CKSrvSekensor::Shutdown()
{
    Pages().m_pSrvSekensor = nullptr;
}

void CKSrvSekensor::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Counted<u32>(m_apSekens);
    else if (a_rIo.IsIn(CKLoadContext::Game))
    {
        a_rIo.Counted<u32>(m_afTimes);
        a_rIo.Fields(m_fPatience, m_fLongPatience);
    }
    else if (a_rIo.IsIn(CKLoadContext::LevelTexts))
        for (CKSekens* pSekens : m_apSekens)
            if (pSekens)
                pSekens->TransferBody(a_rIo);
}

void CKSrvSekensor::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext == CKLoadContext::Game)
        Pages().m_pSoundManager->m_StreamManager.FindGroup("Speech")->SetChannelCount(1);
}

void CKSrvSekensor::Unload()
{
    m_pCurrent = m_pQueued = m_pBackground = nullptr;
    m_apSekens.clear();
}

void CKSrvSekensor::Notify(u32 a_ui32Kind)
{
    for (CKSekens* pSekens : m_apSekens)
        if (pSekens)
            pSekens->Notify(a_ui32Kind);
}

i32 CKSrvSekensor::HandleMessage(u16 a_ui16Message, const CKMessagePayload&)
{
    if (a_ui16Message != k_MessageStop && a_ui16Message != k_MessageStopAfterLine)
        return 1;
    ForgetQueued();
    if (a_ui16Message == k_MessageStop)
        Stop(m_pCurrent);
    else
        StopAtEndOfLine(m_pCurrent);
    StopBackground();
    return 0;
}

void CKSrvSekensor::OnLevelStart()
{
    StopAll();
    m_pBackground = nullptr;
    m_fSilence = k_fLongSilence;
}

// What has begun since the restart did has taken its time from a clock that begins anew.
void CKSrvSekensor::OnLevelRestart()
{
    StopAll();
    for (CKSekens* pSekens : m_apSekens)
        if (pSekens)
            pSekens->m_fReplayTime = -1.0f;
}

void CKSrvSekensor::StopAll()
{
    ForgetQueued();
    Stop(m_pCurrent);
    StopBackground();
    m_bStopAfterLine = false;
}

void CKSrvSekensor::Freeze()
{
    if (CKSekens* pSpeaking = GetSpeaking())
        pSpeaking->ShowText(false);
}

// The key that skips a line also pauses the game. What it has done here, it doesn't do there.
static bool TakePress()
{
    constexpr u8 k_ui8Pressed = 255;
    CKInputControl& rControl =
        *Pages().m_pInput->GetActionMap(k_GameControls)->GetActionControl(GameAction::GetIndex(GameAction::k_Pause, 0));
    if (rControl.m_ui8State != k_ui8Pressed)
        return false;
    rControl.Reset();
    return true;
}

void CKSrvSekensor::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    DropLateQueued();
    if (!m_pCurrent && m_pBackground && !std::exchange(m_bBackgroundStarted, true))
        m_pBackground->Start();
    CKSekens* pSpeaking = GetSpeaking();
    if (!pSpeaking)
    {
        m_fSilence += a_rTimer.m_afFrameTime[CKTimer::k_UnscaledTime];
        return;
    }
    m_fSilence = 0.0f;
    const CKSekens::Progress eProgress = pSpeaking->Update(a_rTimer, pSpeaking->CanSkipLine() && TakePress());
    const bool bGivesWay = m_bStopAfterLine || (m_pQueued && pSpeaking->HasFlag(CKSekens::k_Interruptible));
    if (eProgress == CKSekens::Progress::Ended || (eProgress == CKSekens::Progress::LineEnded && bGivesWay))
        Stop(pSpeaking);
    else if (eProgress == CKSekens::Progress::LineEnded)
        pSpeaking->NextLine();
    UpdateSubtitles();
}

void CKSrvSekensor::DropLateQueued()
{
    if (!m_pQueued)
        return;
    const f32 patience = m_pQueued->HasFlag(CKSekens::k_Interruptible) ? m_fPatience : m_fLongPatience;
    if (GetNow() - m_fQueueTime > patience)
        ForgetQueued();
}

void CKSrvSekensor::OnLanguageLoaded(u32, u32)
{
    m_Wave.SetFileName(
        GetSpeechFileName(Pages().m_pLocManager->GetAudioLanguage(), Pages().m_pLevel->GetLevelNumber()));
    if (CKSekens* pSpeaking = GetSpeaking())
        pSpeaking->OnLanguageChanged();
}

bool CKSrvSekensor::RequestPlay(CKSekens* a_pSekens)
{
    if (!a_pSekens || a_pSekens == m_pCurrent)
        return false;
    if (!MayPlay(*a_pSekens))
    {
        if (a_pSekens != m_pQueued)
            a_pSekens->SetExternallyDriven(false);
        return false;
    }
    if (a_pSekens->HasFlag(CKSekens::k_Background))
    {
        StopBackground();
        m_pBackground = a_pSekens;
        return true;
    }
    if (m_pCurrent && !m_pCurrent->MayBeInterrupted())
        return Queue(*a_pSekens);
    PlayNow(*a_pSekens);
    return m_pCurrent != nullptr;
}

bool CKSrvSekensor::MayPlay(const CKSekens& a_rSekens) const
{
    return !(Pages().m_pSoundManager->m_StreamManager.m_bSuspended && a_rSekens.HasVoice()) &&
           !(a_rSekens.HasFlag(CKSekens::k_Once) && a_rSekens.HasFlag(CKSekens::k_Played)) &&
           GetTableValue(a_rSekens.m_ui32Silence) <= m_fSilence && GetNow() >= a_rSekens.m_fReplayTime;
}

bool CKSrvSekensor::Queue(CKSekens& a_rSekens)
{
    if (m_pQueued && m_pQueued != &a_rSekens && !m_pQueued->HasFlag(CKSekens::k_Interruptible) &&
        a_rSekens.HasFlag(CKSekens::k_Interruptible))
    {
        a_rSekens.SetExternallyDriven(false);
        return false;
    }
    if (m_pQueued != &a_rSekens)
        ForgetQueued();
    m_bStopAfterLine = false;
    m_pQueued = &a_rSekens;
    m_fQueueTime = GetNow();
    return true;
}

void CKSrvSekensor::ForgetQueued()
{
    if (CKSekens* pQueued = std::exchange(m_pQueued, nullptr))
        pQueued->SetExternallyDriven(false);
}

void CKSrvSekensor::PlayNow(CKSekens& a_rSekens)
{
    if (m_pQueued == &a_rSekens)
        m_pQueued = nullptr;
    if (m_pCurrent)
        m_pCurrent->Stop();
    StopBackground();
    m_bStopAfterLine = false;
    m_fSilence = 0.0f;
    m_pCurrent = &a_rSekens;
    if (a_rSekens.Start())
        return;
    a_rSekens.SetExternallyDriven(false);
    m_pCurrent = nullptr;
}

bool CKSrvSekensor::Stop(CKSekens* a_pSekens)
{
    if (!a_pSekens)
        return false;
    if (a_pSekens == m_pCurrent)
    {
        m_pCurrent = nullptr;
        m_bStopAfterLine = false; // whoever follows speaks to his end
        a_pSekens->Stop();
        RequestPlay(std::exchange(m_pQueued, nullptr));
    }
    else if (a_pSekens == m_pQueued)
        ForgetQueued();
    else if (a_pSekens == m_pBackground)
    {
        StopBackground();
        m_pBackground = nullptr;
    }
    else
        return false;
    return true;
}

bool CKSrvSekensor::StopAtEndOfLine(CKSekens* a_pSekens)
{
    if (!a_pSekens || a_pSekens != m_pCurrent)
        return a_pSekens && a_pSekens == m_pQueued && Stop(a_pSekens);
    if (a_pSekens->MayBeInterrupted() || a_pSekens->GetCurrentLine() == CKSekens::k_i32None)
        return Stop(a_pSekens);
    m_bStopAfterLine = true;
    return true;
}

void CKSrvSekensor::StopBackground()
{
    if (std::exchange(m_bBackgroundStarted, false))
        m_pBackground->Stop();
}

CKSekens* CKSrvSekensor::GetSekens(u32 a_ui32Index) const
{
    return GetListItem(m_apSekens, a_ui32Index);
}

CKSekens* CKSrvSekensor::GetSpeaking() const
{
    return m_pCurrent || !m_bBackgroundStarted ? m_pCurrent : m_pBackground;
}

const CKLocText* CKSrvSekensor::GetCurrentLineText() const
{
    const CKSekens* pSpeaking = GetSpeaking();
    return pSpeaking ? pSpeaking->GetCurrentLineText() : nullptr;
}

bool CKSrvSekensor::IsCurrentMarked() const
{
    return m_pCurrent && m_pCurrent->HasFlag(CKSekens::k_Marked);
}

f32 CKSrvSekensor::GetTableValue(u32 a_ui32Index) const
{
    return a_ui32Index < m_afTimes.size() ? m_afTimes[a_ui32Index] : 0.0f;
}

void CKSrvSekensor::SetSubtitlesEnabled(bool a_bEnabled)
{
    m_bSubtitles = a_bEnabled;
    UpdateSubtitles();
}

void CKSrvSekensor::UpdateSubtitles()
{
    if (CKSekens* pSpeaking = GetSpeaking())
        pSpeaking->UpdateText(m_bSubtitles && Pages().m_pClock->GetTimer().IsRunning());
}
