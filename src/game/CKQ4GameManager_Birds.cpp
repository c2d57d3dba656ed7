// The caged birds, and the compass that finds them.

#include "core/CKText.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "game/hud/CKQ4InGameInterfaceCenter.h"
#include "game/progress/CKQ4GameBirdCluster.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "game/progress/CKQ4GameLevel.h"
#include "game/progress/CKQ4GameState.h"
#include "game/progress/CKQ4GameStructure.h"
#include "game/progress/CKQ4Player.h"
#include "levelobjects/collectibles/CKHkQ4Compass.h"

// "3/5", below what they are counted as.
static void ShowFreedBirds(const CKQ4GameManager& a_rGame, u32 a_ui32Freed, u32 a_ui32Total, const CKLocText* a_pTitle)
{
    std::array<char16_t, 32> aText;
    const std::size_t length = FormatWide(aText, "%u/%u", a_ui32Freed, a_ui32Total);
    auto* pCentre = a_rGame.GetHud<CKQ4InGameInterfaceCenter>(Display::k_Centre);
    if (pCentre && a_pTitle)
        pCentre->ShowNotice(a_pTitle, {aText.data(), length});
}

void CKQ4GameManager::OnBirdCageOpened(const CKUniqueId& a_rCage, u32 a_ui32Remaining, CKCameraBeacon* a_pBeacon)
{
    CKQ4GameBirdZone* pZone = FindLevelBirdRecord(a_rCage);
    const auto* pStructure = CastTo<CKQ4GameStructure>(m_pGameStructure);
    if (!pZone || !pStructure)
        return;
    pZone->m_ui32BirdsCaged = std::min(a_ui32Remaining, pZone->m_ui32BirdTotal);
    if (auto* pState = CastTo<CKQ4GameState>(GetCurrentPlayer()->m_pProfileData))
        pState->SetCageRemaining(*pZone, a_ui32Remaining);
    CKQ4GameBirdCluster* pCluster = pStructure->FindClusterOfCage(*pZone);
    if (!pCluster)
        return;
    pCluster->FireIfAllFreed();
    const u32 ui32Total = pCluster->CountBirds();
    ShowFreedBirds(*this, ui32Total - pCluster->CountRemainingBirds(), ui32Total,
                   pCluster->m_pCounterText ? pCluster->m_pCounterText : GetText(GameText::BirdsFreed));
    if (pCluster->IsAllFreed())
        m_BirdRescue.Begin(*this, a_pBeacon, pCluster);
}

void CKQ4GameManager::ShowBirdProgress(u32 a_ui32Remaining, u32 a_ui32Total, CKCameraBeacon* a_pBeacon)
{
    ShowFreedBirds(*this, a_ui32Total - std::min(a_ui32Remaining, a_ui32Total), a_ui32Total,
                   GetText(GameText::BirdsFreed));
    if (a_ui32Remaining == 0)
        m_BirdRescue.Begin(*this, a_pBeacon, nullptr);
}

CKQ4GameBirdZone* CKQ4GameManager::FindLevelBirdRecord(const CKUniqueId& a_rCage) const
{
    const auto* pLevel = CastTo<CKQ4GameLevel>(m_pGameStructure->GetCurrentLevel());
    return pLevel ? pLevel->FindBirdCageRecord(a_rCage) : nullptr;
}

void CKQ4GameManager::SetCurrentBirdCluster(i32 a_i32Cluster)
{
    if (auto* pStructure = CastTo<CKQ4GameStructure>(m_pGameStructure))
        pStructure->SetCurrentBirdCluster(a_i32Cluster);
}

void CKQ4GameManager::ShowCompass()
{
    if (m_pCompass && !m_pCompass->IsVisible())
        m_pCompass->SetVisible(true, false);
}

void CKQ4GameManager::HideCompass()
{
    if (IsCompassOn())
        m_pCompass->SetVisible(false, false);
}

bool CKQ4GameManager::IsCompassOn() const
{
    return m_pCompass && m_pCompass->IsVisible();
}
