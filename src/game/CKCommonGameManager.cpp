#include "game/CKCommonGameManager.h"

#include "core/CKClock.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKPlayerBase.h"
#include "input/CKInput.h"

#include <utility>

void CKCommonGameManager::StartGame()
{
    Super::StartGame();
    m_bBooting = true;
}

void CKCommonGameManager::Update(const CKTimer& a_rTimer)
{
    Super::Update(a_rTimer);
    if (m_i32NumCurrentLevel != k_i32NoLevel && std::exchange(m_bBooting, false))
    {
        m_SavedGames.CheckDevice();
        Pages().m_pInput->HandOutSparePads(); // the options may be older than the pad
    }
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

// There is no screen to choose on yet: everything goes through the first slot.
bool CKCommonGameManager::RunProfileSelection(ProfileMode a_eMode, ProfileChoice& a_rChoice)
{
    if (a_eMode == ProfileMode::Save || GetProfilePlayer(0)->m_bUsed)
        a_rChoice.m_i32Slot = 0;
    return false;
}

bool CKCommonGameManager::IsInPlay() const
{
    return m_i32NumCurrentLevel != k_i32NoLevel && Pages().m_pClock->GetTimer().IsRunning();
}

CKVector2 CKCommonGameManager::GetViewStick()
{
    const CKInputActionMap& rActions = *Pages().m_pInput->GetActionMap(k_GameControls);
    const auto getAxis = [&](GameAction::Id a_eMore, GameAction::Id a_eLess, bool a_bInverted) {
        return f32(rActions.GetActionState(a_eMore) - rActions.GetActionState(a_eLess)) /
               (a_bInverted ? -255.0f : 255.0f);
    };
    return {getAxis(GameAction::k_CursorRight, GameAction::k_CursorLeft, IsInvertX()),
            getAxis(GameAction::k_CursorUp, GameAction::k_CursorDown, IsInvertY())};
}
