#include "game/progress/CKQ4GameLevel.h"

#include "core/CKClass.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "game/progress/CKQ4GamePickup.h"

static const CKClassDescriptor<CKQ4GameLevel> s_Descriptor;

// In the order in which files hold them.
template <class Function>
void CKQ4GameLevel::ForEachList(Function a_Function)
{
    a_Function(m_BirdZones);
    a_Function(m_GaugeUpgradePickups);
    a_Function(m_HealthMaxPickups);
    a_Function(m_SpecialItemPickups);
}

void CKQ4GameLevel::TransferData(CKBodyIo& a_rIo)
{
    Super::TransferData(a_rIo);
    ForEachList([&](auto& a_rapItems) { TransferItems(a_rIo, a_rapItems, CKGameDataPart::Game); });
}

void CKQ4GameLevel::TransferLevelData(CKBodyIo& a_rIo)
{
    Super::TransferLevelData(a_rIo);
    ForEachList([&](auto& a_rapItems) { TransferItems(a_rIo, a_rapItems, CKGameDataPart::Level); });
}

void CKQ4GameLevel::ResetData()
{
    Super::ResetData();
    ForEachList([](auto& a_rapItems) { a_rapItems.clear(); });
}

void CKQ4GameLevel::ReleaseLevelData()
{
    Super::ReleaseLevelData();
    ForEachList([](auto& a_rapItems) { ReleaseLevelItems(a_rapItems); });
}

void CKQ4GameLevel::ApplyData()
{
    Super::ApplyData();
    ApplyPickups();
}

void CKQ4GameLevel::MarkAllDone()
{
    Super::MarkAllDone();
    std::ranges::for_each(m_BirdZones, &CKQ4GameBirdZone::FreeAll);
}

CKQ4GameBirdZone* CKQ4GameLevel::FindBirdCageRecord(const CKUniqueId& a_rUid) const
{
    const auto zone = std::ranges::find_if(m_BirdZones, [&](const CKQ4GameBirdZone* a_pZone)
                                           { return *a_pZone->GetUid() == a_rUid; });
    return zone != m_BirdZones.end() ? *zone : nullptr;
}

void CKQ4GameLevel::CollectPickup(const Pickups& a_rapPickups, const CKBeaconRef& a_rBeacon)
{
    const auto pickup = std::ranges::find(a_rapPickups, a_rBeacon, &CKQ4GamePickup::m_Beacon);
    if (pickup != a_rapPickups.end())
        (*pickup)->MarkCollected();
}

void CKQ4GameLevel::ApplyPickups()
{
    for (const Pickups* paPickups : {&m_GaugeUpgradePickups, &m_HealthMaxPickups, &m_SpecialItemPickups})
        std::ranges::for_each(*paPickups, &CKQ4GamePickup::ApplyData);
}
