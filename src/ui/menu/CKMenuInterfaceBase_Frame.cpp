// A screen's frame, and what it has to say to its movie.

#include "core/CKClock.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameLoop.h"
#include "game/CKCommonGameManager.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CKVideoSegment.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/movie/CKFlashMessage.h"
#include "ui/movie/CKFlashText.h"
#include "ui/movie/CKFlashUI.h"
#include "ui/widgets/CKInterfaceWidgetBase.h"

#include <algorithm>
#include <ranges>

static CKCommonGameManager& GetGame()
{
    return *static_cast<CKCommonGameManager*>(Pages().m_pGameManager);
}

f32 CKMenuInterfaceBase::GetFrameTime() const
{
    constexpr f32 k_fLongest = 0.1f;
    const CKTimer& rTimer = Pages().m_pClock->GetTimer();
    if (IsActive())
        return rTimer.IsRunning() ? rTimer.FrameTime() : 0.0f;
    return std::min(rTimer.m_afFrameTime[CKTimer::k_RealTime], k_fLongest);
}

u8 CKMenuInterfaceBase::Step(CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (!IsLoaded())
        return m_ui8Screen;
    if (a_ePhase == CKStatePhase::Enter)
        Enter();
    else if (a_ePhase == CKStatePhase::Leave)
        Close();
    else
        UpdateShown();
    Update(a_ePhase, a_ui8Other);
    m_Animations.Animate(GetFrameTime(), *m_pFlashUI);
    if (a_ePhase == CKStatePhase::Update)
        std::ranges::fill(m_aui8Arrived, u8(0));
    return m_ui8Screen;
}

void CKMenuInterfaceBase::Enter()
{
    if (!IsSelfOpened())
        Open();
    std::ranges::fill(m_aui8Arrived, u8(0));
    m_ui32PendingChoice = k_ui32NoMessage;
    m_ui32HoldFrame = k_ui32NoHold;
}

void CKMenuInterfaceBase::UpdateShown()
{
    m_Focus.Navigate(GetFrameTime());
    if (HasArrived(k_InTakeChoice))
        TakeChoice();
    if (HasArrived(k_InClosed))
        OnMovieClosed();
    if (HasArrived(k_InCloseNow))
        Close();
    HoldForVideo();
}

bool CKMenuInterfaceBase::HasArrived(u32 a_ui32InMessage) const
{
    return a_ui32InMessage < m_aui8Arrived.size() && m_aui8Arrived[a_ui32InMessage] != 0;
}

// What the movie has chosen comes with another message, which waits until the movie has come to an end.
void CKMenuInterfaceBase::TakeChoice()
{
    for (std::size_t i = m_aui8Arrived.size(); i-- > 0;)
        if (i != k_InTakeChoice && std::exchange(m_aui8Arrived[i], u8(0)) != 0)
        {
            m_ui32PendingChoice = static_cast<u32>(i);
            return;
        }
}

void CKMenuInterfaceBase::OnMovieClosed()
{
    if (IsClosing())
        GetGame().RequestScreen(m_ui8NextScreen);
    if (m_ui32PendingChoice != k_ui32NoMessage)
        m_aui8Arrived[std::exchange(m_ui32PendingChoice, k_ui32NoMessage)] = 1;
}

void CKMenuInterfaceBase::HoldForVideo()
{
    if (m_ui32HoldFrame == k_ui32NoHold)
        return;
    CKVideoPlayerBase* pVideo = GetGame().GetCurrentVideo();
    if (pVideo && pVideo->IsPlaying() && pVideo->GetCurrentFrame() < m_ui32HoldFrame)
    {
        if (pVideo->IsPaused())
            pVideo->Resume();
        return;
    }
    m_ui32HoldFrame = k_ui32NoHold;
    m_pFlashUI->Unhold();
}

// Of several places with the same message, the last one counts.
i32 CKMenuInterfaceBase::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != CKFlashMessageIn::k_ui16Message)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    const CKBaseObject* pKey = a_rPayload.GetObject();
    m_Animations.OnMessage(pKey, Pages().m_pGameLoop->m_bInBlockedFrame);
    const auto message = std::ranges::find(m_InMessages | std::views::reverse, pKey);
    if (pKey && message != m_InMessages.rend())
        m_aui8Arrived[static_cast<std::size_t>(m_InMessages.rend() - message) - 1] = 1;
    PlayVideoCue(pKey);
    return 0;
}

void CKMenuInterfaceBase::PlayVideoCue(const CKBaseObject* a_pKey)
{
    const auto cue = std::ranges::find(m_VideoCues | std::views::reverse, a_pKey, &CKMenuVideoCue::m_pKey);
    if (!a_pKey || cue == m_VideoCues.rend() || !cue->m_pSegment)
        return;
    cue->m_pSegment->Play();
    if (cue->m_ui32HoldFrame == k_ui32NoHold || !m_pFlashUI)
        return;
    m_ui32HoldFrame = cue->m_ui32HoldFrame;
    m_pFlashUI->Hold();
}

void CKMenuInterfaceBase::Send(u32 a_ui32OutMessage)
{
    if (const auto* pMessage = a_ui32OutMessage < m_OutMessages.size()
                                   ? CastTo<CKFlashMessageOut>(m_OutMessages[a_ui32OutMessage])
                                   : nullptr)
        pMessage->Send();
}

CKFlashText* CKMenuInterfaceBase::GetText(u32 a_ui32OutMessage) const
{
    return a_ui32OutMessage < m_OutMessages.size() ? CastTo<CKFlashText>(m_OutMessages[a_ui32OutMessage]) : nullptr;
}

// Without a movie that says when it has ended, the next page comes at once.
void CKMenuInterfaceBase::CloseAndGoTo(u8 a_ui8Screen)
{
    if (!GetGame().m_Screens.HasScreen(a_ui8Screen))
        return;
    m_ui32Flags |= k_Closing;
    m_ui8NextScreen = a_ui8Screen;
    if (IsA<CKFlashMessageOut>(m_OutMessages.front()) && m_InMessages[k_InClosed])
        Send(k_OutClose);
    else
        GetGame().RequestScreen(a_ui8Screen);
    for (CKInterfaceWidgetBase* pWidget : m_Widgets | std::views::reverse)
        if (pWidget)
            pWidget->RestartAppearance();
}

CKInterfaceWidgetBase* CKMenuInterfaceBase::GetWidget(u8 a_ui8Widget) const
{
    return a_ui8Widget < m_Widgets.size() ? m_Widgets[a_ui8Widget] : nullptr;
}

void CKMenuInterfaceBase::ActivateWidget(u8 a_ui8Widget, u8 a_ui8Request)
{
    CKInterfaceWidgetBase* pWidget = GetWidget(a_ui8Widget);
    if (!pWidget)
        return;
    OnWidgetState(a_ui8Widget, pWidget->m_ui8State, k_BeforeRequest);
    pWidget->RequestState(a_ui8Request);
    OnWidgetState(a_ui8Widget, pWidget->m_ui8State, k_AfterRequest);
}

void CKMenuInterfaceBase::StopCurrentVideo()
{
    if (CKVideoPlayerBase* pVideo = GetGame().GetCurrentVideo())
        pVideo->Stop();
}

void CKMenuInterfaceBase::PauseCurrentVideo()
{
    if (CKVideoPlayerBase* pVideo = GetGame().GetCurrentVideo())
        pVideo->Pause();
}

void CKMenuInterfaceBase::ResumeCurrentVideo()
{
    if (CKVideoPlayerBase* pVideo = GetGame().GetCurrentVideo())
        pVideo->Resume();
}

void CKMenuInterfaceBase::ReplayCurrentVideo()
{
    CKVideoPlayerBase* pVideo = GetGame().GetCurrentVideo();
    if (!pVideo)
        return;
    if (pVideo->m_pSegment)
        pVideo->m_pSegment->Play();
    else
        pVideo->Play();
    Resume();
    ResumeFlash(true);
}
