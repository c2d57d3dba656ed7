// What the contests show, and who takes part in them.

#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameSpawnPoint.h"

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

void CKQ4GameManager::StartEventCountdown(CKHkVarnithGameBase&) {}

void CKQ4GameManager::ShowFalseStartMessage(CKHkVarnithGameBase&) {}

void CKQ4GameManager::ShowEventFoulMessage(CKHkVarnithGameBase&) {}

void CKQ4GameManager::ShowEventAttemptCount(u8, u8, CKHkVarnithGameBase&) {}

void CKQ4GameManager::ShowEventWinner(u8) {}

void CKQ4GameManager::HideEventMessage() {}

void CKQ4GameManager::StartEventTimer(f32) {}

void CKQ4GameManager::StartEventStopwatch() {}

f32 CKQ4GameManager::StopEventTimer()
{
    return 0.0f;
}

void CKQ4GameManager::HideEventTimer() {}

f32 CKQ4GameManager::GetEventTimer() const
{
    return 0.0f;
}

f32 CKQ4GameManager::GetEventMessageTime() const
{
    return 1.0f;
}

void CKQ4GameManager::ShowPlayerGauges(u32, f32, f32) {}

void CKQ4GameManager::SetPlayerGauges(u32, f32, f32) {}

void CKQ4GameManager::HidePlayerGauges(u32) {}

void CKQ4GameManager::ShowPlayerScore(u32, bool) {}

void CKQ4GameManager::SetPlayerScore(u32, u32, bool) {}

void CKQ4GameManager::SetPlayerScoreText(u32, std::u16string_view, bool) {}

void CKQ4GameManager::HidePlayerScore(u32) {}

void CKQ4GameManager::ShowPlayerMultiplier(u32, u32) {}

void CKQ4GameManager::HidePlayerMultiplier(u32) {}

void CKQ4GameManager::SetNoteSequence(u32, std::span<const u8>) {}

void CKQ4GameManager::SetNoteProgress(u32, u32) {}

void CKQ4GameManager::EndNoteSequence(u32) {}

void CKQ4GameManager::HideNoteSequence(u32) {}

bool CKQ4GameManager::IsNoteSequenceEnded(u32) const
{
    return false;
}

u32 CKQ4GameManager::GetScoringWeight(u32, u32) const
{
    return 0;
}

i32 CKQ4GameManager::GetEventScore(u32, std::span<const f32>) const
{
    return 0;
}
