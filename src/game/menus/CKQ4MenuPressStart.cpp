#include "game/menus/CKQ4MenuPressStart.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "input/CKInput.h"
#include "render/CColorizedScreenFx.h"
#include "render/CKVideoPlayerBase.h"
#include "ui/movie/CKFlashText.h"
#include "ui/widgets/CText2d.h"

static const CKClassDescriptor<CKQ4MenuPressStart> s_Descriptor;

CKQ4MenuPressStart::CKQ4MenuPressStart()
    : CKClass({.m_ui8Screen = Screen::k_PressStart,
               .m_ui32BoundObjects = k_BoundCount,
               .m_ui32OutMessages = k_OutCount,
               .m_ui32InMessages = 9})
{
}

void CKQ4MenuPressStart::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pTitleVideo, m_pOverlay, m_pFadeIn, m_pFadeOut);
    a_rIo.Unused<u32>();
    a_rIo.Fields(m_pTexts);
}

void CKQ4MenuPressStart::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        Enter();
    else if (a_ePhase == CKStatePhase::Leave)
        Leave();
    else if (m_fWaitTime <= 0.0f)
        WatchAttractVideo();
    else if (m_bLeaving)
        FadeOut();
    else
        Wait();
}

void CKQ4MenuPressStart::Enter()
{
    constexpr f32 k_fFirstWait = 30.0f;
    m_fWaitTime = k_fFirstWait;
    m_bLeaving = false;
    PlayTitleVideo();
    StartFade(m_pFadeIn);
    WritePrompts();
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    rGame.SetPlayerActive(0, false); // the page reads the buttons itself
    rGame.m_Pointers.Hide();
}

void CKQ4MenuPressStart::Leave()
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    rGame.SetPlayerActive(0, true);
    for (CKVideoPlayerBase* pVideo : {rGame.GetSecondVideo(), m_pTitleVideo})
        if (pVideo && pVideo->IsPlaying())
            pVideo->Stop();
    if (m_pOverlay)
        m_pOverlay->SetOn(false);
}

void CKQ4MenuPressStart::PlayTitleVideo() const
{
    if (!m_pTitleVideo)
        return;
    m_pTitleVideo->m_ui32Flags &= ~CKVideoPlayerBase::k_KeepWorld;
    m_pTitleVideo->m_ui32Flags |= CKVideoPlayerBase::k_KeepOverlays;
    m_pTitleVideo->Play();
}

void CKQ4MenuPressStart::StartFade(CColorizedScreenData* a_pFade) const
{
    if (!m_pOverlay || !a_pFade)
        return;
    m_pOverlay->StartFromData(*a_pFade);
    m_pOverlay->SetOn(true);
}

void CKQ4MenuPressStart::WritePrompts() const
{
    if (!m_pTexts)
        return;
    if (CText2d* pPrompt = GetBoundObject<CText2d>(k_Prompt))
        pPrompt->SetLocText(m_pTexts->GetText(k_PromptText));
    WriteMoviePrompt(m_pTexts->GetText(k_MoviePromptText));
}

void CKQ4MenuPressStart::WriteMoviePrompt(const CKLocText* a_pText) const
{
    if (CKFlashText* pPrompt = GetText(k_MoviePrompt))
        pPrompt->SetLocText(a_pText);
}

bool CKQ4MenuPressStart::IsPressed()
{
    return CKMenuFocus::IsActionDown(0, MenuAction::k_Validate) || CKMenuFocus::IsActionDown(0, MenuAction::k_Start) ||
           CKMenuFocus::IsPlayKeyDown(0);
}

void CKQ4MenuPressStart::Wait()
{
    CKSound* pMusic = GetListItem(CKQ4GameManager::Get()->m_pMenuSounds, 0);
    if (pMusic && !pMusic->IsPlaying())
    {
        pMusic->SetPanMode(true);
        pMusic->SetLoop(true);
        pMusic->Play();
    }
    if (m_pTitleVideo && m_pTitleVideo->IsPlaying() &&
        m_pTitleVideo->GetCurrentFrame() == m_pTitleVideo->GetFrameCount())
    {
        m_pTitleVideo->Stop();
        PlayTitleVideo();
        WritePrompts();
    }
    m_fWaitTime -= GetFrameTime();
    if (m_fWaitTime <= 0.0f)
        StartAttractVideo();
    else if (!m_Focus.IsLocked() && (HasArrived(k_InClosed) || IsPressed()))
    {
        StartFade(m_pFadeOut);
        m_bLeaving = true;
    }
}

void CKQ4MenuPressStart::FadeOut() const
{
    constexpr u8 k_ui8NearlyOpaque = 245;
    if (!m_pTitleVideo || !m_pOverlay || !m_pOverlay->IsOn() || m_pOverlay->m_CurrentColor.a > k_ui8NearlyOpaque)
        CKQ4GameManager::Get()->SetFlag(CKQ4GameManager::k_MenuDone, true);
}

void CKQ4MenuPressStart::StartAttractVideo()
{
    constexpr f32 k_fReminderTime = 173.0f;
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (m_pTitleVideo)
        m_pTitleVideo->Stop();
    m_fWaitTime = 0.0f;
    m_fReminderTime = k_fReminderTime;
    WriteMoviePrompt(rGame.GetText(GameText::PressAnyButton));
    if (rGame.GetSecondVideo() && rGame.GetSecondVideo()->Play() == 1)
        Suspend(false);
}

// A press only ends it.
void CKQ4MenuPressStart::WatchAttractVideo()
{
    constexpr f32 k_fNextWait = 10.0f;
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    CKVideoPlayerBase* pVideo = rGame.GetSecondVideo();
    if (IsPressed() || !pVideo || !pVideo->IsPlaying())
    {
        if (pVideo)
            pVideo->Stop();
        Pages().m_pInput->ClearInputStates();
        Resume();
        PlayTitleVideo();
        StartFade(m_pFadeIn);
        WritePrompts();
        m_fWaitTime = k_fNextWait;
        return;
    }
    const f32 before = m_fReminderTime;
    m_fReminderTime -= GetFrameTime();
    if (CText2d* pPrompt = GetBoundObject<CText2d>(k_Prompt); pPrompt && before > 0.0f && m_fReminderTime <= 0.0f)
        pPrompt->SetLocText(rGame.GetText(GameText::PressAnyButton));
}
