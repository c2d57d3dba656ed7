#include "engine/CKGameLevel.h"

#include "core/CKClass.h"
#include "engine/CKGameDataItemBase.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKLevel.h"
#include "engine/CKMessages.h"
#include "render/CKVideoPlayerBase.h"

#include <ranges>

static const CKClassDescriptor<CKGameLevel> s_Descriptor;

// In the order in which files hold them.
template <class Function>
void CKGameLevel::ForEachList(Function a_Function)
{
    a_Function(m_Modules);
    a_Function(m_SpawnPoints);
    a_Function(m_Items);
    a_Function(m_Sekens);
}

void CKGameLevel::TransferData(CKBodyIo& a_rIo)
{
    Super::TransferData(a_rIo);
    a_rIo.Fields(m_pOwner, m_i32LevelNumber, m_LevelUid);
    ForEachList([&](auto& a_rapItems) { TransferItems(a_rIo, a_rapItems, CKGameDataPart::Game); });
    a_rIo.Fields(m_pLoadingVideo);
}

void CKGameLevel::TransferLevelData(CKBodyIo& a_rIo)
{
    Super::TransferLevelData(a_rIo);
    ForEachList([&](auto& a_rapItems) { TransferItems(a_rIo, a_rapItems, CKGameDataPart::Level); });
    a_rIo.Fields(m_pOpeningCinematic);
}

void CKGameLevel::ResetData()
{
    Super::ResetData();
    ForEachList([](auto& a_rapItems) { a_rapItems.clear(); });
    m_pLoadingVideo = nullptr;
}

void CKGameLevel::ReleaseLevelData()
{
    Super::ReleaseLevelData();
    ForEachList([](auto& a_rapItems) { ReleaseLevelItems(a_rapItems); });
    m_pOpeningCinematic = nullptr;
}

void CKGameLevel::RegisterForSave(CKLoadContext a_eSave)
{
    ForEachList(
        [=](auto& a_rapItems)
        {
            for (auto* pItem : a_rapItems | std::views::reverse)
                pItem->RegisterForSave(a_eSave);
        });
}

bool CKGameLevel::IsActive() const
{
    const CKLevel* pLevel = Pages().m_pLevel;
    return pLevel && !m_LevelUid.IsNull() && *pLevel->GetUid() == m_LevelUid;
}

// All but the spawn points are things to do.
template <class Function>
void CKGameLevel::ForEachTask(Function a_Function)
{
    std::ranges::for_each(m_Modules | std::views::reverse, a_Function);
    std::ranges::for_each(m_Items | std::views::reverse, a_Function);
    std::ranges::for_each(m_Sekens | std::views::reverse, a_Function);
}

void CKGameLevel::ApplyData()
{
    ForEachTask([](CKGameDataBase* a_pTask) { a_pTask->ApplyData(); });
}

void CKGameLevel::MarkAllDone()
{
    ForEachTask([](CKGameDataBase* a_pTask) { a_pTask->SetDone(true); });
}

void CKGameLevel::StartCinematicOnce()
{
    if (!m_pOpeningCinematic || IsDone())
        return;
    SendMessage(*m_pOpeningCinematic, k_MsgStartScene);
    SetDone(true);
}

CKGameDataItemBase* CKGameLevel::FindItemOf(const CKBaseObject* a_pObject) const
{
    const auto item = std::ranges::find_if(m_Items | std::views::reverse, [=](const CKGameDataItemBase* a_pItem)
                                           { return a_pItem->IsItemOf(a_pObject); });
    return item != m_Items.rend() ? *item : nullptr;
}

void CKGameLevel::MarkSekensDone(const CKBaseObject* a_pSekens)
{
    for (CKGameDataItemBase* pItem : m_Sekens)
        if (pItem->IsItemOf(a_pSekens))
            pItem->SetDone(true);
}

u32 CKGameLevel::CountResidentModules(std::optional<bool> a_bResident) const
{
    return CountByResident(m_Modules, a_bResident);
}

u32 CKGameLevel::CountResidentWithTarget() const
{
    return static_cast<u32>(std::ranges::count_if(m_Modules, &CKGameModule::IsTarget));
}

u32 CKGameLevel::CountActiveTargets() const
{
    return static_cast<u32>(std::ranges::count_if(m_Modules, [](const CKGameModule* a_pModule)
                                                  { return a_pModule->IsTarget() && a_pModule->IsDone(); }));
}
