#include "game/progress/CKQ4Player.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKQ4Player> s_Descriptor;

void CKQ4Player::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Game))
    {
        u16 ui16Starts = static_cast<u16>(m_ReachedStarts.size());
        a_rIo.Fields(ui16Starts);
        m_ReachedStarts.resize(ui16Starts);
    }
    else if (a_rIo.IsIn(CKLoadContext::Profile))
    {
        if (a_rIo.IsReading())
            m_ui8Health = k_ui8LeastHealth;
        a_rIo.Fields(m_i32CurrentBirdCluster);
        a_rIo.Unused<u8>();
        a_rIo.Fields(m_ui8HealthMax, m_ui8FightGaugeLevel, m_ui8SpecialGaugeLevel, m_ui32Money, m_ui32CoinsCollected,
                     m_ui32BestCombo, m_ui32EnemyTally, m_ui8StoryProgress, m_ui16SeriesEventsOpen, m_ui16EventsDone,
                     m_ui16CharactersUnlocked, m_ui16MovesOffered, m_ui16MovesLearned, m_ui32PostcardsBought);
        a_rIo.Counted<u16>(m_ReachedStarts);
    }
    else if (a_rIo.IsIn(CKLoadContext::Options))
        a_rIo.Fields(m_ui16CharactersUnlocked, m_ui16EventsUnlocked, m_Records);
}

void CKQ4Player::SetDefaults() {}

void CKQ4Player::MergeProgress(const CKQ4ProgressRecord&) {}

void CKQ4Player::SetReachedStart(u32 a_ui32Index)
{
    if (a_ui32Index < m_ReachedStarts.size())
        m_ReachedStarts[a_ui32Index] = 1;
}

u8 CKQ4Player::GetFightGaugeLevel() const
{
    return m_ui8FightGaugeLevel;
}

CKQ4Player::BirdCounts CKQ4Player::GetCageBirdCounts() const
{
    return {};
}
