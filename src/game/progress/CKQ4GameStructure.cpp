#include "game/progress/CKQ4GameStructure.h"

#include "core/CKClass.h"
#include "engine/CKGameSpawnPoint.h"
#include "game/progress/CKQ4GameBirdCluster.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "game/progress/CKQ4GamePickup.h"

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
