// What the contests show, and who takes part in them.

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
    const u8 ui8Side = a_ui8Character == m_ui8Player0Character ? 0 : a_ui8Character == m_ui8Player1Character ? 1 : 2;
    const CKHeroStartRecord* pStart = pPlace->GetStartRecord(ui8Side);
    if (!pStart)
        return nullptr;
    m_EventSpawnRecord = *pStart;
    m_EventSpawnRecord.m_ui8Player = ui8Side;
    m_EventSpawnRecord.m_ui8ControlledIndex =
        ui8Side == 1 && m_bTwoPlayers ? m_ui8Player1Character : m_ui8Player0Character;
    return &m_EventSpawnRecord;
}

u8 CKQ4GameManager::GetCharacter(u32 a_ui32Player) const
{
    return a_ui32Player == 0 ? m_ui8Player0Character : m_ui8Player1Character;
}

void CKQ4GameManager::StartEventCountdown(CKHkVarnithGameBase& a_rEvent)
{
    m_pCurrentEvent = &a_rEvent;
    if (auto* pCentre = GetHud<Centre>(Display::k_EventCentre))
        pCentre->StartCountdown();
}

void CKQ4GameManager::ShowFalseStartMessage(CKHkVarnithGameBase& a_rEvent)
{
    m_pCurrentEvent = &a_rEvent;
    if (auto* pCentre = GetHud<Centre>(Display::k_EventCentre))
        pCentre->ShowFalseStart();
}

void CKQ4GameManager::ShowEventFoulMessage(CKHkVarnithGameBase& a_rEvent)
{
    m_pCurrentEvent = &a_rEvent;
    if (auto* pCentre = GetHud<Centre>(Display::k_EventCentre))
        pCentre->ShowFoul();
}

void CKQ4GameManager::ShowEventAttemptCount(u8 a_ui8Attempt, u8 a_ui8Count, CKHkVarnithGameBase& a_rEvent)
{
    m_pCurrentEvent = &a_rEvent;
    if (auto* pCentre = GetHud<Centre>(Display::k_EventCentre))
        pCentre->ShowAttemptCount(a_ui8Attempt, a_ui8Count);
}

void CKQ4GameManager::ShowEventWinner(u8 a_ui8Winner)
{
    auto* pCentre = GetHud<Centre>(Display::k_EventCentre);
    if (!pCentre)
        return;
    pCentre->ShowWinner();
    m_ui8Winner = a_ui8Winner;
}

void CKQ4GameManager::HideEventMessage()
{
    if (auto* pCentre = GetHud<Centre>(Display::k_EventCentre))
        pCentre->HideMessage();
}

void CKQ4GameManager::StartEventTimer(f32 a_fSeconds)
{
    if (auto* pCentre = GetHud<Centre>(Display::k_EventCentre))
        pCentre->StartTimer(a_fSeconds);
}

void CKQ4GameManager::StartEventStopwatch()
{
    if (auto* pCentre = GetHud<Centre>(Display::k_EventCentre))
        pCentre->StartStopwatch();
}

f32 CKQ4GameManager::StopEventTimer()
{
    auto* pCentre = GetHud<Centre>(Display::k_EventCentre);
    return pCentre ? pCentre->StopTimer() : 0.0f;
}

void CKQ4GameManager::HideEventTimer()
{
    if (auto* pCentre = GetHud<Centre>(Display::k_EventCentre))
        pCentre->HideTimer();
}

f32 CKQ4GameManager::GetEventTimer() const
{
    const auto* pCentre = GetHud<Centre>(Display::k_EventCentre);
    return pCentre ? pCentre->GetTimer() : 0.0f;
}

f32 CKQ4GameManager::GetEventMessageTime() const
{
    constexpr f32 k_fWithoutDisplay = 1.0f;
    const auto* pCentre = GetHud<Centre>(Display::k_EventCentre);
    return pCentre ? pCentre->m_fMessageTime : k_fWithoutDisplay;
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

// The player's side has another class than the other one, but the same operations.
template <class Function>
void WithSide(const CKQ4GameManager& a_rGame, u32 a_ui32Player, Function a_Function)
{
    if (a_ui32Player == 0)
    {
        if (auto* pLeft = a_rGame.GetHud<CKQ4InGameVarnithLeft>(Display::k_EventLeft))
            a_Function(*pLeft);
    }
    else if (a_ui32Player == 1)
        if (auto* pRight = a_rGame.GetHud<CKQ4InGameVarnithRight>(Display::k_EventRight))
            a_Function(*pRight);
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
    if (a_ui32Kind > k_SecondPortrait)
        WithSide(*this, a_ui32Kind - k_LeftGauges, [](auto& a_rSide) { a_rSide.ShowGauges(); });
    else if (pLeft)
        pLeft->ShowPortraitGauges(a_ui32Kind == k_FirstPortrait);
    SetPlayerGauges(a_ui32Kind, a_fFirst, a_fSecond);
}

void CKQ4GameManager::SetPlayerGauges(u32 a_ui32Kind, f32 a_fFirst, f32 a_fSecond)
{
    auto* pLeft = GetHud<CKQ4InGameVarnithLeft>(Display::k_EventLeft);
    if (a_ui32Kind > k_SecondPortrait)
        WithSide(*this, a_ui32Kind - k_LeftGauges, [=](auto& a_rSide) { a_rSide.SetGauges(a_fFirst, a_fSecond); });
    else if (pLeft)
        pLeft->SetPortraitGauges(a_fFirst, a_fSecond);
}

void CKQ4GameManager::HidePlayerGauges(u32 a_ui32Kind)
{
    auto* pLeft = GetHud<CKQ4InGameVarnithLeft>(Display::k_EventLeft);
    if (a_ui32Kind > k_SecondPortrait)
        WithSide(*this, a_ui32Kind - k_LeftGauges, [](auto& a_rSide) { a_rSide.HideGauges(); });
    else if (pLeft)
        pLeft->HidePortraitGauges();
}

void CKQ4GameManager::ShowPlayerScore(u32 a_ui32Player, bool a_bReset)
{
    WithSide(*this, a_ui32Player,
             [=](auto& a_rSide)
             {
                 if (a_bReset)
                     a_rSide.SetScore(0);
                 else
                     a_rSide.ClearScore();
                 a_rSide.Send(a_rSide.k_ShowScore);
             });
}

void CKQ4GameManager::SetPlayerScore(u32 a_ui32Player, u32 a_ui32Score, bool a_bAnimate)
{
    WithSide(*this, a_ui32Player,
             [=](auto& a_rSide)
             {
                 a_rSide.SetScore(a_ui32Score);
                 if (a_bAnimate)
                     a_rSide.Send(a_rSide.k_ScoreChanged);
             });
}

void CKQ4GameManager::SetPlayerScoreText(u32 a_ui32Player, std::u16string_view a_sText, bool a_bAnimate)
{
    WithSide(*this, a_ui32Player,
             [=](auto& a_rSide)
             {
                 a_rSide.SetScoreText(a_sText);
                 if (a_bAnimate)
                     a_rSide.Send(a_rSide.k_ScoreChanged);
             });
}

void CKQ4GameManager::HidePlayerScore(u32 a_ui32Player)
{
    WithSide(*this, a_ui32Player, [](auto& a_rSide) { a_rSide.Send(a_rSide.k_HideScore); });
}

void CKQ4GameManager::ShowPlayerMultiplier(u32 a_ui32Player, u32 a_ui32Multiplier)
{
    WithSide(*this, a_ui32Player,
             [=](auto& a_rSide)
             {
                 a_rSide.SetMultiplier(a_ui32Multiplier);
                 a_rSide.Send(a_rSide.k_ShowMultiplier);
             });
}

void CKQ4GameManager::HidePlayerMultiplier(u32 a_ui32Player)
{
    WithSide(*this, a_ui32Player, [](auto& a_rSide) { a_rSide.Send(a_rSide.k_HideMultiplier); });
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
    return pNotes && (pNotes->GetState() & CKQ4InGameSoundActivator::k_Rewinding);
}

u32 CKQ4GameManager::GetScoringWeight(u32 a_ui32Event, u32 a_ui32Category) const
{
    return m_Contests.GetWeight(a_ui32Event, a_ui32Category);
}

i32 CKQ4GameManager::GetEventScore(u32 a_ui32Event, std::span<const f32> a_afValues) const
{
    return m_Contests.GetScore(a_ui32Event, a_afValues);
}
