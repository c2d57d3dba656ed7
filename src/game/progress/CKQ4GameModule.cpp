#include "game/progress/CKQ4GameModule.h"

#include "core/CKClass.h"
#include "engine/CKGameLevel.h"
#include "game/progress/CKQ4GameBirdCluster.h"
#include "game/progress/CKQ4GameStructure.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"

static const CKClassDescriptor<CKQ4GameModule> s_Descriptor;

void CKQ4GameModule::TransferData(CKBodyIo& a_rIo)
{
    Super::TransferData(a_rIo);
    a_rIo.Fields(m_pBirdCluster);
}

void CKQ4GameModule::ResetData()
{
    Super::ResetData();
    m_pBirdCluster = nullptr;
}

bool CKQ4GameModule::IsDone() const
{
    return m_pBirdCluster ? m_pBirdCluster->IsAllFreed() : Super::IsDone();
}

void CKQ4GameModule::ApplySecondValues()
{
    Super::ApplySecondValues();
    const auto* pStructure = m_pOwner ? CastTo<CKQ4GameStructure>(m_pOwner->m_pOwner) : nullptr;
    if (!m_pBirdCluster || !pStructure)
        return;
    const auto& rapClusters = pStructure->m_BirdClusters;
    const auto cluster = std::ranges::find(rapClusters, m_pBirdCluster);
    if (cluster == rapClusters.end())
        return;
    if (m_pBirdCluster->m_pCageGroup)
        m_pBirdCluster->m_pCageGroup->ApplyFreedCages(static_cast<u32>(cluster - rapClusters.begin()));
    m_pBirdCluster->ResetCages();
}
