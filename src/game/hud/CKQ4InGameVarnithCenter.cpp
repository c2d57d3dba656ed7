#include "game/hud/CKQ4InGameVarnithCenter.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKText.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "game/hud/HudParts.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "ui/movie/CKFlashText.h"
#include "ui/widgets/CText2d.h"

#include <string>
#include <utility>

static const CKClassDescriptor<CKQ4InGameVarnithCenter> s_Descriptor;

CKQ4InGameVarnithCenter::CKQ4InGameVarnithCenter()
    : CKClass({.m_ui32BoundObjects = k_BoundCount, .m_ui32OutMessages = k_OutCount, .m_ui32InMessages = k_InCount})
{
}

void CKQ4InGameVarnithCenter::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fMessageTime, m_fWinnerTime, m_fTimerWarning, m_TimerColor, m_TimerWarningColor, m_pStageTexts,
                     m_pStageSequences, m_pStageSounds);
}

void CKQ4InGameVarnithCenter::ResetLayout()
{
    Super::ResetLayout();
    m_eMessage = ContestMessage::None;
    m_bTimerHidden = false;
}

void CKQ4InGameVarnithCenter::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase != CKStatePhase::Update)
        return;
    UpdateMessage(GetFrameTime());
    UpdateTimer();
}

// --- Messages

void CKQ4InGameVarnithCenter::StartCountdown()
{
    Announce(ContestMessage::Ready);
}

void CKQ4InGameVarnithCenter::ShowWinner()
{
    Announce(ContestMessage::Winner);
}

void CKQ4InGameVarnithCenter::ShowSeriesWinner(u32 a_ui32Player)
{
    Announce(ContestMessage::Winner);
    CKFlashText* pText = GetText(k_MessageText);
    if (const std::u16string sText = CKQ4GameManager::Get()->WriteText(GameText::WinsSeries, a_ui32Player);
        pText && !sText.empty())
        pText->SetText(sText);
    Send(k_WidenMessage);
}

void CKQ4InGameVarnithCenter::ShowAttemptCount(u8 a_ui8Attempt, u8 a_ui8Count)
{
    const std::string sShare = std::to_string(a_ui8Attempt) + "/" + std::to_string(a_ui8Count);
    Announce(ContestMessage::Attempt, std::u16string(sShare.begin(), sShare.end()));
}

void CKQ4InGameVarnithCenter::ShowFalseStart()
{
    Announce(ContestMessage::FalseStart);
}

void CKQ4InGameVarnithCenter::ShowFoul()
{
    Announce(ContestMessage::Foul);
}

void CKQ4InGameVarnithCenter::HideMessage()
{
    m_eMessage = ContestMessage::None;
    Send(k_HideMessage);
}

void CKQ4InGameVarnithCenter::Announce(ContestMessage a_eMessage, const std::u16string& a_rsDetail)
{
    const auto place = static_cast<u32>(a_eMessage);
    m_eMessage = a_eMessage;
    m_bMessageIsThere = false;
    if (CKFlashText* pText = GetText(k_MessageText))
    {
        const CKLocText* pWords = m_pStageTexts ? m_pStageTexts->GetText(place) : nullptr;
        pText->SetText((pWords ? std::u16string(pWords->GetText()) : u"No Text") + a_rsDetail);
    }
    if (m_pStageSequences && !m_pStageSequences->IsSekensActive(place))
        m_pStageSequences->PlaySekens(place);
    if (CKSound* pSound = GetListItem(m_pStageSounds, place))
    {
        pSound->SetPanMode(true);
        pSound->Play();
    }
    Send(k_ShowMessage);
}

void CKQ4InGameVarnithCenter::UpdateMessage(f32 a_fSeconds)
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (!IsMessageShown())
        return;
    if (HasArrived(k_MessageIsThere) || !m_InMessages[k_MessageIsThere]) // a movie that doesn't tell holds up nobody
        if (!std::exchange(m_bMessageIsThere, true))
            m_fMessageTimeLeft = m_eMessage == ContestMessage::Winner ? m_fWinnerTime : m_fMessageTime;
    if (!m_bMessageIsThere)
        return;
    m_fMessageTimeLeft -= a_fSeconds;
    if (m_fMessageTimeLeft > 0.0f || (m_eMessage == ContestMessage::Winner && !rGame.HasContestFinished()))
        return;
    switch (const ContestMessage eOver = m_eMessage)
    {
    case ContestMessage::Ready:
        return Announce(ContestMessage::Steady);
    case ContestMessage::Steady:
        Announce(ContestMessage::Go);
        return rGame.AnswerContest(ContestMessage::Go);
    default:
        HideMessage();
        if (eOver != ContestMessage::Go)
            rGame.AnswerContest(eOver);
    }
}

// --- The clock

void CKQ4InGameVarnithCenter::StartTimer()
{
    m_bTimerHidden = false;
    Send(k_ShowTimer);
}

void CKQ4InGameVarnithCenter::StopTimer()
{
    Send(k_HideTimer);
}

void CKQ4InGameVarnithCenter::UpdateTimer()
{
    using Mode = CKContestClock::Mode;
    const CKContestClock& rClock = CKQ4GameManager::Get()->m_ContestClock;
    auto* pText = GetBoundObject<CText2d>(k_TimerText);
    if (!pText || rClock.GetMode() == Mode::Stopped)
        return;
    ShowBound(*this, k_TimerText, !m_bTimerHidden);
    const f32 time = rClock.GetTime();
    const bool bCountsUp = rClock.GetMode() == Mode::Up;
    std::array<char, 32> acTime;
    if (bCountsUp)
        FormatBounded(acTime, "%.3f", f64(time));
    else
        FormatBounded(acTime, "%d", static_cast<i32>(time));
    pText->SetStringA(acTime.data());
    pText->SetColor(bCountsUp || time > m_fTimerWarning ? m_TimerColor : m_TimerWarningColor);
}
