// The ways between levels, and what others ask of the heroes.

#include "core/CKYellowPages.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "render/CColorizedScreenFx.h"
#include "render/CKVideoPlayerBase.h"
#include "ui/CManager2d.h"

void CKCommonGameManager::RequestLevelAt(i32 a_i32Level, i32 a_i32Sector)
{
    m_bLevelRequested = true;
    RequestLevel(a_i32Level, a_i32Sector);
}

void CKCommonGameManager::GoToGameStructure(CKGameSpawnPoint& a_rSpawnPoint)
{
    m_pGameStructure->SetCurrentSpawnPoint(&a_rSpawnPoint);
    GoToCurrentTarget();
}

void CKCommonGameManager::GoToCurrentTarget()
{
    m_bLevelRequested = true;
    m_pGameStructure->GoToCurrentSpawnPoint();
}

void CKCommonGameManager::ContinueProfile()
{
    m_pGameStructure->RestorePlayerState(*GetCurrentPlayer());
    GoToCurrentTarget();
}

void CKCommonGameManager::ReturnToStartLevel()
{
    if (m_pStartLevel)
        RequestLevelAt(m_pStartLevel->m_i32LevelNumber);
}

bool CKCommonGameManager::IsOnStartLevel() const
{
    return m_pStartLevel && m_pStartLevel == m_pGameStructure->GetCurrentLevel();
}

void CKCommonGameManager::RestartLevel()
{
    m_bRestartPending = true;
    RequestPhase(k_Play); // which waits until the world runs
}

bool CKCommonGameManager::ClaimHeroForInteraction(CKBaseObject&, u8, u32)
{
    return false;
}

CKCommonGameManager::HeroClaim CKCommonGameManager::GetHeroClaim(u32) const
{
    return {};
}

bool CKCommonGameManager::PlayMenuVideo(u32 a_ui32Index)
{
    CKVideoPlayerBase* pVideo = a_ui32Index < m_MenuVideos.size() ? m_MenuVideos[a_ui32Index] : nullptr;
    return pVideo && pVideo->Play() == 1;
}

// The picture comes out of the dark.
void CKCommonGameManager::StartScreenFade(f32 a_fSeconds)
{
    if (!m_pScreenFx)
        return;
    using Overlay = CColorizedScreenFx;
    m_pScreenFx->Start({0, 0, 0, 255}, CDrawMode::Blended, Overlay::Layer::BehindVideo, Overlay::Fade::There,
                       {0, 0, 0, 0}, a_fSeconds, a_fSeconds);
    m_pScreenFx->SetOn(true);
}

CKGrpQ4Hero* CKCommonGameManager::GetHeroGroup() const
{
    return CastTo<CKGrpQ4Hero>(m_pHeroGroup);
}

void CKCommonGameManager::SetHeroesInputLocked(const CKBaseObject*, bool) {}

bool CKCommonGameManager::IsHeroesInputLocked() const
{
    return false;
}

u32 CKCommonGameManager::GetHeroesInvulnerableMask() const
{
    return 0;
}

void CKCommonGameManager::SetHeroesInvulnerableMask(u32) {}

void CKCommonGameManager::SetHeroesInvulnerable(bool) {}

const CKLocText* CKCommonGameManager::GetText(u32 a_ui32Index) const
{
    return m_pConfirmAccessor ? m_pConfirmAccessor->GetText(a_ui32Index) : nullptr;
}

bool CKCommonGameManager::Confirm(u32 a_ui32Text) const
{
    using Box = CFlashMessageBox2d;
    return Pages().m_pManager2d->m_pMessageBox->ShowLocMessage(GetText(a_ui32Text), Box::k_YesNo, Box::k_No) ==
           Box::k_Yes;
}

void CKCommonGameManager::OnQuestionAnswered(u32 a_ui32Button)
{
    m_ui32Answers |= 1u << a_ui32Button;
}
