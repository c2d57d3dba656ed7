#include "game/progress/CKQ4Player.h"

#include "core/CKClass.h"
#include "core/CKYellowPages.h"
#include "engine/CKSaveSeal.h"
#include "engine/CKSavingManager.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameState.h"
#include "game/progress/CKQ4GameStructure.h"

#include <algorithm>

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
        const std::size_t starts = m_ReachedStarts.size();
        a_rIo.Fields(m_i32CurrentBirdCluster);
        a_rIo.Unused<u8>();
        a_rIo.Fields(m_ui8HealthMax, m_ui8FightGaugeLevel, m_ui8SpecialGaugeLevel, m_ui32Money, m_ui32CoinsCollected,
                     m_ui32BestCombo, m_ui32EnemyTally, m_ui8StoryProgress, m_ui16SeriesEventsOpen, m_ui16EventsDone,
                     m_ui16CharactersUnlocked, m_ui16MovesOffered, m_ui16MovesLearned, m_ui32PostcardsBought);
        a_rIo.Counted<u16>(m_ReachedStarts);
        if (!a_rIo.IsReading())
            return;
        m_ui8Health = k_ui8LeastHealth;
        m_ui8HealthMax = std::clamp(m_ui8HealthMax, k_ui8LeastHealth, k_ui8MostHealth);
        m_ReachedStarts.resize(std::max(m_ReachedStarts.size(), starts)); // the game may have got more of them
    }
    else if (a_rIo.IsIn(CKLoadContext::Options) && a_rIo.IsWriting())
        WriteOptions(a_rIo);
    else if (a_rIo.IsIn(CKLoadContext::Options) && a_rIo.IsReading())
        ReadOptions(a_rIo);
}

// Behind the records stand how many values each event had, and a checksum of all before it. The first files end without
// them.
namespace
{
struct RecordSeal
{
    void TransferBody(CKBodyIo& a_rIo) { a_rIo.Fields(m_ui32Mark, m_aui8Counts); }

    static constexpr u32 k_ui32Mark = 0x53434552; // "RECS"
    static constexpr u32 k_ui32Size = sizeof(u32) + CKQ4RecordTable::k_ui32EventCount + sizeof(u32);
    u32 m_ui32Mark = k_ui32Mark;
    CKQ4RecordTable::CategoryCounts m_aui8Counts = CKQ4RecordTable::k_aui8CategoryCounts;
};
constexpr CKQ4RecordTable::CategoryCounts k_aui8FirstCounts = {5, 6, 5, 5, 8, 4, 6, 6, 5};
} // namespace

void CKQ4Player::WriteOptions(CKBodyIo& a_rIo)
{
    std::vector<u8> aBytes;
    CKBodyIo io = CKBodyIo::Write(aBytes, nullptr, CKLoadContext::Options);
    RecordSeal seal;
    io.Fields(m_ui16CharactersUnlocked, m_ui16EventsUnlocked, m_Records, seal);
    a_rIo.Raw(aBytes.data(), aBytes.size());
    a_rIo.Unused(GetChecksum(aBytes));
}

void CKQ4Player::ReadOptions(CKBodyIo& a_rIo)
{
    std::vector<u8> aBytes(a_rIo.GetBytesLeft());
    if (!aBytes.empty())
        a_rIo.Raw(aBytes.data(), aBytes.size());
    CKBodyIo io = CKBodyIo::Read(aBytes, nullptr, CKLoadContext::Options);
    RecordSeal seal;
    const u32 ui32End = aBytes.size() > RecordSeal::k_ui32Size ? u32(aBytes.size()) - RecordSeal::k_ui32Size : 0;
    io.Seek(ui32End);
    io.Fields(seal);
    const bool bSealed = seal.m_ui32Mark == RecordSeal::k_ui32Mark;
    u32 ui32Checksum = 0;
    if (bSealed)
        io.Fields(ui32Checksum);
    bool bWhole = !bSealed || ui32Checksum == GetChecksum(std::span(aBytes).first(aBytes.size() - sizeof(u32)));

    CKBodyIo data = CKBodyIo::Read(aBytes, nullptr, CKLoadContext::Options);
    CKQ4RecordTable records = m_Records;
    u16 ui16Characters = 0;
    u16 ui16Events = 0;
    data.Fields(ui16Characters, ui16Events);
    records.TransferBody(data, bSealed ? seal.m_aui8Counts : k_aui8FirstCounts);
    bWhole = bWhole && !data.IsDamaged() && data.Tell() == (bSealed ? ui32End : aBytes.size());
    if (!bWhole)
    {
        a_rIo.MarkDamaged("saved records have changed since");
        return;
    }
    m_ui16CharactersUnlocked = ui16Characters;
    m_ui16EventsUnlocked = ui16Events;
    m_Records = std::move(records);
}

void CKQ4Player::RegisterForSave(CKLoadContext a_eSave)
{
    Super::RegisterForSave(a_eSave);
    if (a_eSave == CKLoadContext::Options)
        Pages().m_pSavingManager->AddObject(this);
}

void CKQ4Player::CopyFrom(const CKPlayerBase& a_rOther)
{
    Super::CopyFrom(a_rOther);
    const auto* pOther = CastTo<CKQ4Player>(&a_rOther);
    if (!pOther)
        return;
    static_cast<CKQ4Earnings&>(*this) = *pOther;
    m_ReachedStarts = pOther->m_ReachedStarts;
}

void CKQ4Player::Reset()
{
    Super::Reset();
    static_cast<CKQ4Earnings&>(*this) = {};
    std::ranges::fill(m_ReachedStarts, u8(0));
}

void CKQ4Player::UpdateProfile()
{
    Super::UpdateProfile();
    if (const auto* pStructure = m_pProfileData ? CastTo<CKQ4GameStructure>(m_pProfileData->m_pOwner) : nullptr)
        m_i32CurrentBirdCluster = pStructure->m_i32CurrentBirdCluster;
}

void CKQ4Player::SetDefaults()
{
    constexpr u16 k_ui16AllCharacters = 0x0FFF;
    m_ui16CharactersUnlocked = (m_ui16CharactersUnlocked & ~k_ui16AllCharacters) | 1 << 0 | 1 << 4;
    m_ui16EventsUnlocked = 1 << 0 | 1 << 3 | 1 << 6;
    m_Records = {};
}

void CKQ4Player::MergeProgress(const CKQ4ProgressRecord& a_rProgress)
{
    constexpr u16 k_ui16AllEvents = 0x01FF;
    constexpr u16 k_ui16AllCharacters = 0x0FFF;
    constexpr u16 k_ui16AllMoves = 0x01FF;
    const auto raise = [](u8& a_rui8Level, u8 a_ui8Granted, u8 a_ui8Highest)
    {
        if (a_ui8Granted <= a_ui8Highest)
            a_rui8Level = std::max(a_rui8Level, a_ui8Granted);
    };
    if (const CKQ4GameManager* pGame = CKQ4GameManager::Get())
    {
        raise(m_ui8FightGaugeLevel, a_rProgress.m_ui8FightGaugeLevel, pGame->m_HudRules.m_ui8GaugeMaxLevel);
        raise(m_ui8SpecialGaugeLevel, a_rProgress.m_ui8SpecialGaugeLevel, pGame->m_HudRules.m_ui8SpecialMaxLevel);
    }
    m_ui8StoryProgress = a_rProgress.m_ui8StoryProgress;
    m_ui16EventsUnlocked |= a_rProgress.m_ui16EventsUnlocked & k_ui16AllEvents;
    m_ui16SeriesEventsOpen |= a_rProgress.m_ui16SeriesEventsOpen & k_ui16AllEvents;
    m_ui16EventsDone |= a_rProgress.m_ui16EventsDone & k_ui16AllEvents;
    m_ui16CharactersUnlocked |= a_rProgress.m_ui16CharactersUnlocked & k_ui16AllCharacters;
    m_ui16MovesOffered |= a_rProgress.m_ui16MovesOffered & k_ui16AllMoves;
    m_ui16MovesLearned |= a_rProgress.m_ui16MovesOffered & 1; // nobody has to buy the first one
}

void CKQ4Player::SetReachedStart(u32 a_ui32Index)
{
    if (a_ui32Index < m_ReachedStarts.size())
        m_ReachedStarts[a_ui32Index] = 1;
}

u8 CKQ4Player::GetFightGaugeLevel() const
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    return pGame && pGame->IsEventGame() ? pGame->m_HudRules.m_ui8GaugeMaxLevel : m_ui8FightGaugeLevel;
}

CKQ4Player::BirdCounts CKQ4Player::GetCageBirdCounts() const
{
    const auto* pState = CastTo<CKQ4GameState>(m_pProfileData);
    return pState ? BirdCounts{pState->CountFreedBirds(), pState->CountBirds()} : BirdCounts{};
}
