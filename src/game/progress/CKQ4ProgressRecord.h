#pragma once

// What a state of the game grants to the player who begins there.

#include "core/CKBodyIo.h"

struct CKQ4ProgressRecord
{
    void TransferBody(CKBodyIo& a_rIo)
    {
        a_rIo.Fields(m_ui8FightGaugeLevel, m_ui8SpecialGaugeLevel, m_ui8StoryProgress, m_ui16EventsUnlocked,
                     m_ui16SeriesEventsOpen, m_ui16EventsDone, m_ui16CharactersUnlocked, m_ui16MovesOffered);
    }

    u8 m_ui8FightGaugeLevel = 0;
    u8 m_ui8SpecialGaugeLevel = 0;
    u8 m_ui8StoryProgress = 0;
    u16 m_ui16EventsUnlocked = 0;
    u16 m_ui16SeriesEventsOpen = 0;
    u16 m_ui16EventsDone = 0;
    u16 m_ui16CharactersUnlocked = 0;
    u16 m_ui16MovesOffered = 0;
};
