#include "render/CBackgroundManager.h"

#include "core/CKClass.h"
#include "core/CKSavingManager.h"
#include "render/CRenderer.h"
#include "render/CSGLeaf.h"

static const CKClassDescriptor<CBackgroundManager> s_Descriptor;

void CKBackgroundRecord::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pNode, m_ui32Mode, m_fBandFraction, m_fHorizonHeight, m_fFarDistance, m_ui32Flags);
}

void CBackgroundManager::Unload()
{
    Super::Unload();
    m_aRecords.clear();
}

void CBackgroundManager::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Counted<u8>(m_aRecords);
}

void CBackgroundManager::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::Level)
        Pages().m_pSavingManager->AddObject(this);
}

bool CBackgroundManager::IsActive()
{
    return CRenderer::IsSceneDrawn();
}

void CBackgroundManager::HideAll()
{
    for (CKBackgroundRecord& rRecord : m_aRecords)
        rRecord.SetVisible(false);
}

CKBackgroundRecord* CBackgroundManager::GetRecord(u32 a_ui32Sector)
{
    return a_ui32Sector < m_aRecords.size() ? &m_aRecords[a_ui32Sector] : nullptr;
}
