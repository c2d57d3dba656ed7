#include "game/progress/CKQ4GameBirdCluster.h"

#include "core/CKClass.h"
#include "engine/CKGameDataList.h"
#include "engine/CKLocText.h"
#include "events/CKCallbackDescriptor.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"
#include "render/CKVideoPlayerBase.h"

static const CKClassDescriptor<CKQ4GameBirdCluster> s_Descriptor;

void CKQ4GameBirdCluster::TransferData(CKBodyIo& a_rIo)
{
    Super::TransferData(a_rIo);
    TransferItems(a_rIo, m_Cages, CKGameDataPart::Game);
    a_rIo.Fields(m_pCounterText, m_pEndNoticeText, m_pVideo);
}

void CKQ4GameBirdCluster::TransferLevelData(CKBodyIo& a_rIo)
{
    Super::TransferLevelData(a_rIo);
    a_rIo.Fields(m_AllFreedEvents, m_EndEvents);
    TransferItems(a_rIo, m_Cages, CKGameDataPart::Level);
    a_rIo.Fields(m_pCageGroup);
}

void CKQ4GameBirdCluster::ResetData()
{
    Super::ResetData();
    m_Cages.clear();
}

void CKQ4GameBirdCluster::ReleaseLevelData()
{
    Super::ReleaseLevelData();
    ReleaseLevelItems(m_Cages);
    m_AllFreedEvents = {};
    m_EndEvents = {};
    m_pCageGroup = nullptr;
}

i32 CKQ4GameBirdCluster::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind == 0 && a_rDescriptor.m_ui32Number == k_IsAllFreed)
        a_rDescriptor.SetBoolCallback<&CKQ4GameBirdCluster::IsAllFreed>();
    else if (a_ui32Kind == 0 && a_rDescriptor.m_ui32Number == k_CagedBirds)
        a_rDescriptor.SetIntCallback<&CKQ4GameBirdCluster::GetCagedBirds>();
    else
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    return 0;
}

u32 CKQ4GameBirdCluster::CountBirds() const
{
    u32 ui32Count = 0;
    for (const CKQ4GameBirdZone* pZone : m_Cages)
        ui32Count += pZone->m_ui32BirdTotal;
    return ui32Count;
}

u32 CKQ4GameBirdCluster::CountRemainingBirds() const
{
    u32 ui32Count = 0;
    for (const CKQ4GameBirdZone* pZone : m_Cages)
        ui32Count += pZone->m_ui32BirdsCaged;
    return ui32Count;
}

void CKQ4GameBirdCluster::FireIfAllFreed()
{
    if (IsAllFreed())
        m_AllFreedEvents.Send(this);
}

void CKQ4GameBirdCluster::ResetCages()
{
    std::ranges::for_each(m_Cages, &CKQ4GameBirdZone::FreeAll);
}
