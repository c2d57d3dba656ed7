#include "game/CKCommonGameManager.h"

#include "core/CKGameSpawnPoint.h"
#include "core/CKTimer.h"

void CKCommonGameManager::Update(const CKTimer& a_rTimer)
{
    Super::Update(a_rTimer);
    if (m_bRestartPending && a_rTimer.IsRunning())
    {
        const CKGameSpawnPoint* pSpawnPoint = GetCurrentSpawnPoint();
        RestartAtSector(pSpawnPoint ? pSpawnPoint->m_i32Sector : CKLevel::k_i32NoSector);
    }
    UpdateRequests(a_rTimer);
}

void CKCommonGameManager::OnLevelStart()
{
    Super::OnLevelStart();
    m_bRestartPending = false;
}

void CKCommonGameManager::OnLevelRestart()
{
    Super::OnLevelRestart();
    m_bRestartPending = false;
}
