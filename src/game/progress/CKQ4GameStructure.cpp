#include "game/progress/CKQ4GameStructure.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameBirdCluster.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "game/progress/CKQ4GamePickup.h"
#include "game/progress/CKQ4GameSpawnPoint.h"
#include "game/progress/CKQ4Player.h"

static const CKClassDescriptor<CKQ4GameStructure> s_Descriptor;

// In the order in which files hold them.
template <class Function>
void CKQ4GameStructure::ForEachList(Function a_Function)
{
    a_Function(m_BirdClusters);
    a_Function(m_GaugeUpgradePickups);
    a_Function(m_HealthMaxPickups);
    a_Function(m_SpecialItemPickups);
}

void CKQ4GameStructure::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Game))
    {
        ForEachList([&](auto& a_rapItems) { TransferItems(a_rIo, a_rapItems, CKGameDataPart::Game); });
        a_rIo.Counted<u32>(m_Starts);
    }
    else if (a_rIo.IsIn(CKLoadContext::Level))
        ForEachList([&](auto& a_rapItems) { TransferItems(a_rIo, a_rapItems, CKGameDataPart::Level); });
}

void CKQ4GameStructure::ReleaseLinks()
{
    Super::ReleaseLinks();
    ForEachList([](auto& a_rapItems) { a_rapItems.clear(); });
    m_Starts.clear();
}

void CKQ4GameStructure::Unload()
{
    Super::Unload();
    ForEachList([](auto& a_rapItems) { ReleaseLevelItems(a_rapItems); });
}

void CKQ4GameStructure::SetCurrentSpawnPoint(CKGameSpawnPoint* a_pSpawnPoint)
{
    Super::SetCurrentSpawnPoint(a_pSpawnPoint);
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (a_pSpawnPoint && pGame && pGame->IsStoryGame())
        MarkReachedStart(*a_pSpawnPoint);
}

static bool IsMarkedStart(const CKGameSpawnPoint* a_pStart)
{
    const auto* pStart = CastTo<CKQ4GameSpawnPoint>(a_pStart);
    return pStart && pStart->m_bMarkedStart;
}

u32 CKQ4GameStructure::CountMarkedStarts() const
{
    return static_cast<u32>(std::ranges::count_if(m_Starts, IsMarkedStart));
}

void CKQ4GameStructure::MarkReachedStart(const CKGameSpawnPoint& a_rSpawnPoint) const
{
    const auto start = std::ranges::find(m_Starts, &a_rSpawnPoint);
    if (start != m_Starts.end() && IsMarkedStart(*start))
        CKQ4GameManager::Get()->GetCurrentPlayer()->SetReachedStart(
            static_cast<u32>(std::count_if(m_Starts.begin(), start, IsMarkedStart)));
}

void CKQ4GameStructure::RestorePlayerState(CKPlayerBase& a_rPlayer)
{
    Super::RestorePlayerState(a_rPlayer);
    if (const auto* pPlayer = CastTo<CKQ4Player>(&a_rPlayer))
        SetCurrentBirdCluster(pPlayer->m_i32CurrentBirdCluster);
}

void CKQ4GameStructure::UpdateLevels()
{
    Super::UpdateLevels();
    std::ranges::for_each(m_BirdClusters, &CKQ4GameBirdCluster::ResetCages);
}

void CKQ4GameStructure::ApplyCurrentLevel()
{
    Super::ApplyCurrentLevel();
    ForEachList([](auto& a_rapItems) { std::ranges::for_each(a_rapItems, &CKGameDataBase::ApplyData); });
}

void CKQ4GameStructure::SetCurrentBirdCluster(i32 a_i32Cluster)
{
    m_i32CurrentBirdCluster = static_cast<u32>(a_i32Cluster) < m_BirdClusters.size() ? a_i32Cluster : k_i32NoCluster;
}

CKQ4GameBirdCluster* CKQ4GameStructure::FindClusterOfCage(const CKQ4GameBirdZone& a_rZone) const
{
    const auto cluster = std::ranges::find_if(m_BirdClusters, [&](const CKQ4GameBirdCluster* a_pCluster)
                                              { return std::ranges::count(a_pCluster->m_Cages, &a_rZone) != 0; });
    return cluster != m_BirdClusters.end() ? *cluster : nullptr;
}

u32 CKQ4GameStructure::CountBirdClusters(std::optional<bool> a_bResident) const
{
    return ::CountByResident(m_BirdClusters, a_bResident);
}

void CKQ4GameStructure::ResetCurrent()
{
    SetCurrentSpawnPoint(nullptr);
    m_i32CurrentBirdCluster = k_i32NoCluster;
}
