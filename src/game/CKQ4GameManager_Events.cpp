// What the contests show, and who takes part in them.

#include "contests/CKHkVarnithGameBase.h"
#include "core/CKMessage.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKGameMessages.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameSoundActivator.h"
#include "game/hud/CKQ4InGameVarnithCenter.h"
#include "game/hud/CKQ4InGameVarnithSides.h"
#include "game/progress/CKQ4GameSpawnPoint.h"

using Centre = CKQ4InGameVarnithCenter;

// A contest's place has a start for either side, and one for everybody else.
const CKHeroStartRecord* CKQ4GameManager::GetEventSpawnRecord(u8 a_ui8Character)
{
    auto* pPlace = CastTo<CKQ4GameSpawnPoint>(GetCurrentSpawnPoint());
    if (!pPlace || !IsInEventMode())
        return pPlace ? pPlace->GetStartRecord(a_ui8Character) : nullptr;
    const u8 ui8Side = a_ui8Character == GetCharacter(0) ? 0 : a_ui8Character == GetCharacter(1) ? 1 : 2;
    const CKHeroStartRecord* pStart = pPlace->GetStartRecord(ui8Side);
    if (!pStart)
        return nullptr;
    m_EventSpawnRecord = *pStart;
    m_EventSpawnRecord.m_ui8Player = ui8Side;
    m_EventSpawnRecord.m_ui8ControlledIndex = GetCharacter(ui8Side == 1 ? GetPlayerCount() - 1 : 0);
    return &m_EventSpawnRecord;
}

std::u16string CKQ4GameManager::WriteText(GameText a_eText, u32 a_ui32Player) const
{
    constexpr std::u16string_view k_sHero = u"%HERO%";
    const CKLocText* pText = GetText(a_eText);
    const CKLocText* pName = m_pCharacterNames ? m_pCharacterNames->GetText(GetHeroNumber(a_ui32Player)) : nullptr;
    std::u16string sText = pText ? pText->m_sText : std::u16string();
    if (const std::size_t place = sText.find(k_sHero); pName && place != sText.npos)
        sText.replace(place, k_sHero.size(), pName->m_sText);
    return sText;
}

// --- Messages and the clock

// Each but the countdown ends the time. Where nobody sees a message, it is over at once.
template <class Function>
void CKQ4GameManager::Announce(ContestMessage a_eMessage, Function a_Show)
{
    if (a_eMessage != ContestMessage::Go)
        StopEventTimer();
    if (auto* pCentre = GetHud<Centre>(Display::k_EventCentre))
        a_Show(*pCentre);
    else
        m_eUnseenMessage = a_eMessage;
}

void CKQ4GameManager::StartEventCountdown(CKHkVarnithGameBase& a_rEvent)
{
    m_pCurrentEvent = &a_rEvent;
    Announce(ContestMessage::Go, [](Centre& a_rCentre) { a_rCentre.StartCountdown(); });
}

void CKQ4GameManager::ShowFalseStartMessage(CKHkVarnithGameBase& a_rEvent)
{
    m_pCurrentEvent = &a_rEvent;
    Announce(ContestMessage::FalseStart, [](Centre& a_rCentre) { a_rCentre.ShowFalseStart(); });
}

void CKQ4GameManager::ShowEventFoulMessage(CKHkVarnithGameBase& a_rEvent)
{
    m_pCurrentEvent = &a_rEvent;
    Announce(ContestMessage::Foul, [](Centre& a_rCentre) { a_rCentre.ShowFoul(); });
}

void CKQ4GameManager::ShowEventAttemptCount(u8 a_ui8Attempt, u8 a_ui8Count, CKHkVarnithGameBase& a_rEvent)
{
    m_pCurrentEvent = &a_rEvent;
    Announce(ContestMessage::Attempt, [=](Centre& a_rCentre) { a_rCentre.ShowAttemptCount(a_ui8Attempt, a_ui8Count); });
}

void CKQ4GameManager::ShowEventWinner(u8 a_ui8Winner)
{
    m_EventWay.SetWinner(a_ui8Winner);
    Announce(ContestMessage::Winner, [](Centre& a_rCentre) { a_rCentre.ShowWinner(); });
}

void CKQ4GameManager::HideEventMessage()
{
    m_eUnseenMessage = ContestMessage::None;
    if (auto* pCentre = GetHud<Centre>(Display::k_EventCentre))
        pCentre->HideMessage();
}

void CKQ4GameManager::AnswerContest(ContestMessage a_eMessage)
{
    if (a_eMessage == ContestMessage::Winner)
        SendMessage(*this, k_MsgWinnerShown);
    else if (m_pCurrentEvent && a_eMessage == ContestMessage::Go)
        SendMessage(*m_pCurrentEvent, CKHkVarnithGameBase::k_Begin);
    else if (m_pCurrentEvent && a_eMessage == ContestMessage::Attempt)
        SendMessage(*m_pCurrentEvent, CKHkVarnithGameBase::k_NextAttempt);
}

bool CKQ4GameManager::HasContestFinished() const
{
    return !m_pCurrentEvent || m_pCurrentEvent->IsFinished();
}

f32 CKQ4GameManager::GetEventMessageTime() const
{
    constexpr f32 k_fWithoutDisplay = 1.0f;
    const auto* pCentre = GetHud<Centre>(Display::k_EventCentre);
    return pCentre ? pCentre->m_fMessageTime : k_fWithoutDisplay;
}

void CKQ4GameManager::StartEventTimer(f32 a_fSeconds)
{
    m_ContestClock.Start(CKContestClock::Mode::Down, a_fSeconds);
    if (auto* pCentre = GetHud<Centre>(Display::k_EventCentre))
        pCentre->StartTimer();
}

void CKQ4GameManager::StartEventStopwatch()
{
    m_ContestClock.Start(CKContestClock::Mode::Up, 0.0f);
    if (auto* pCentre = GetHud<Centre>(Display::k_EventCentre))
        pCentre->StartTimer();
}

f32 CKQ4GameManager::StopEventTimer()
{
    m_ContestClock.Stop();
    if (auto* pCentre = GetHud<Centre>(Display::k_EventCentre))
        pCentre->StopTimer();
    return m_ContestClock.GetTime();
}

void CKQ4GameManager::HideEventTimer()
{
    if (auto* pCentre = GetHud<Centre>(Display::k_EventCentre))
        pCentre->HideTimer();
}

void CKQ4GameManager::UpdateContest(f32 a_fSeconds)
{
    if (m_eUnseenMessage != ContestMessage::Winner || HasContestFinished())
        AnswerContest(std::exchange(m_eUnseenMessage, ContestMessage::None));
    if (!m_ContestClock.Advance(a_fSeconds))
        return;
    StopEventTimer();
    if (m_pCurrentEvent)
        SendMessage(*m_pCurrentEvent, CKHkVarnithGameBase::k_TimeUp);
}

// --- The sides

namespace
{
enum GaugeKind : u32
{
    k_FirstPortrait,
    k_SecondPortrait,
    k_LeftGauges,
    k_RightGauges,
};

CKQ4ContestPanel* GetSide(const CKQ4GameManager& a_rGame, u32 a_ui32Player)
{
    if (a_ui32Player == 0)
        return a_rGame.GetHud<CKQ4InGameVarnithLeft>(Display::k_EventLeft);
    return a_ui32Player == 1 ? a_rGame.GetHud<CKQ4InGameVarnithRight>(Display::k_EventRight) : nullptr;
}

CKContestGauges* GetGauges(const CKQ4GameManager& a_rGame, u32 a_ui32Kind)
{
    if (a_ui32Kind >= k_LeftGauges)
    {
        CKQ4ContestPanel* pSide = GetSide(a_rGame, a_ui32Kind - k_LeftGauges);
        return pSide ? &pSide->m_Gauges : nullptr;
    }
    auto* pLeft = a_rGame.GetHud<CKQ4InGameVarnithLeft>(Display::k_EventLeft);
    return pLeft ? &pLeft->m_PortraitGauges : nullptr;
}

CKQ4InGameSoundActivator* GetNotes(const CKQ4GameManager& a_rGame, u32 a_ui32Player)
{
    return a_ui32Player < 2
               ? a_rGame.GetHud<CKQ4InGameSoundActivator>(Display::k_EventSoundActivatorLeft + a_ui32Player)
               : nullptr;
}
} // namespace

void CKQ4GameManager::ShowPlayerGauges(u32 a_ui32Kind, f32 a_fFirst, f32 a_fSecond)
{
    auto* pLeft = GetHud<CKQ4InGameVarnithLeft>(Display::k_EventLeft);
    if (pLeft && a_ui32Kind < k_LeftGauges)
        pLeft->SetGaugePortrait(a_ui32Kind - k_FirstPortrait);
    if (CKContestGauges* pGauges = GetGauges(*this, a_ui32Kind))
        pGauges->Show();
    SetPlayerGauges(a_ui32Kind, a_fFirst, a_fSecond);
}

void CKQ4GameManager::SetPlayerGauges(u32 a_ui32Kind, f32 a_fFirst, f32 a_fSecond)
{
    if (CKContestGauges* pGauges = GetGauges(*this, a_ui32Kind))
        pGauges->Set(a_fFirst, a_fSecond);
}

void CKQ4GameManager::HidePlayerGauges(u32 a_ui32Kind)
{
    if (CKContestGauges* pGauges = GetGauges(*this, a_ui32Kind))
        pGauges->Hide();
}

void CKQ4GameManager::ShowPlayerScore(u32 a_ui32Player, bool a_bReset)
{
    CKQ4ContestPanel* pSide = GetSide(*this, a_ui32Player);
    if (!pSide)
        return;
    if (a_bReset)
        pSide->SetScore(0);
    else
        pSide->ClearScore();
    pSide->SendScore(CKQ4ContestPanel::k_ShowScore);
}

void CKQ4GameManager::SetPlayerScore(u32 a_ui32Player, u32 a_ui32Score, bool a_bAnimate)
{
    CKQ4ContestPanel* pSide = GetSide(*this, a_ui32Player);
    if (!pSide)
        return;
    pSide->SetScore(a_ui32Score);
    if (a_bAnimate)
        pSide->SendScore(CKQ4ContestPanel::k_ScoreChanged);
}

void CKQ4GameManager::SetPlayerScoreText(u32 a_ui32Player, std::u16string_view a_sText, bool a_bAnimate)
{
    CKQ4ContestPanel* pSide = GetSide(*this, a_ui32Player);
    if (!pSide)
        return;
    pSide->SetScoreText(a_sText);
    if (a_bAnimate)
        pSide->SendScore(CKQ4ContestPanel::k_ScoreChanged);
}

void CKQ4GameManager::HidePlayerScore(u32 a_ui32Player)
{
    if (CKQ4ContestPanel* pSide = GetSide(*this, a_ui32Player))
        pSide->SendScore(CKQ4ContestPanel::k_HideScore);
}

void CKQ4GameManager::ShowPlayerMultiplier(u32 a_ui32Player, u32 a_ui32Multiplier)
{
    CKQ4ContestPanel* pSide = GetSide(*this, a_ui32Player);
    if (!pSide)
        return;
    pSide->SetMultiplier(a_ui32Multiplier);
    pSide->SendScore(CKQ4ContestPanel::k_ShowMultiplier);
}

void CKQ4GameManager::HidePlayerMultiplier(u32 a_ui32Player)
{
    if (CKQ4ContestPanel* pSide = GetSide(*this, a_ui32Player))
        pSide->SendScore(CKQ4ContestPanel::k_HideMultiplier);
}

// --- Notes

void CKQ4GameManager::SetNoteSequence(u32 a_ui32Player, std::span<const u8> a_aNotes)
{
    if (CKQ4InGameSoundActivator* pNotes = GetNotes(*this, a_ui32Player))
        pNotes->SetNoteSequence(a_aNotes);
}

void CKQ4GameManager::SetNoteProgress(u32 a_ui32Player, u32 a_ui32Index)
{
    if (CKQ4InGameSoundActivator* pNotes = GetNotes(*this, a_ui32Player))
        pNotes->SetNoteProgress(a_ui32Index);
}

void CKQ4GameManager::EndNoteSequence(u32 a_ui32Player)
{
    if (CKQ4InGameSoundActivator* pNotes = GetNotes(*this, a_ui32Player))
        pNotes->ShowEnd();
}

void CKQ4GameManager::HideNoteSequence(u32 a_ui32Player)
{
    if (CKQ4InGameSoundActivator* pNotes = GetNotes(*this, a_ui32Player))
        pNotes->Hide();
}

bool CKQ4GameManager::IsNoteSequenceEnded(u32 a_ui32Player) const
{
    const CKQ4InGameSoundActivator* pNotes = GetNotes(*this, a_ui32Player);
    return pNotes && pNotes->IsRewinding();
}

u32 CKQ4GameManager::GetScoringWeight(u32 a_ui32Event, u32 a_ui32Category) const
{
    return m_Contests.GetWeight(a_ui32Event, a_ui32Category);
}

i32 CKQ4GameManager::GetEventScore(u32 a_ui32Event, std::span<const f32> a_afValues) const
{
    return m_Contests.GetScore(a_ui32Event, a_afValues);
}
