// The caged birds, and the compass that finds them.

#include "game/CKQ4GameManager.h"

void CKQ4GameManager::OnBirdCageOpened(const CKUniqueId&, u32, CKCameraBeacon*) {}

void CKQ4GameManager::ShowBirdProgress(u32, u32, CKCameraBeacon*) {}

CKQ4GameBirdZone* CKQ4GameManager::FindLevelBirdRecord(const CKUniqueId&) const
{
    return nullptr;
}

void CKQ4GameManager::SetCurrentBirdCluster(i32) {}

void CKQ4GameManager::ShowCompass() {}

void CKQ4GameManager::HideCompass() {}

bool CKQ4GameManager::IsCompassOn() const
{
    return false;
}
