// The ways between levels, and what others ask of the heroes.

#include "core/CKYellowPages.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "render/CColorizedScreenFx.h"
#include "render/CKVideoPlayerBase.h"
#include "ui/CManager2d.h"

void CKCommonGameManager::RequestLevelAt(i32 a_i32Level, i32 a_i32Sector)
{
    m_bGameBegun = true;
    RequestLevel(a_i32Level, a_i32Sector);
}

void CKCommonGameManager::GoToGameStructure(CKGameSpawnPoint& a_rSpawnPoint)
{
    m_pGameStructure->SetCurrentSpawnPoint(&a_rSpawnPoint);
    GoToCurrentTarget();
}

void CKCommonGameManager::GoToCurrentTarget()
{
    m_bGameBegun = true;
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
        RequestLevelAt(m_pStartLevel->m_i32LevelNumber, 0);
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

bool CKCommonGameManager::ClaimHeroForInteraction(CKBaseObject& a_rObject, u8 a_ui8Kind, u32 a_ui32Player)
{
    const CKGrpQ4Hero* pHeroes = GetHeroGroup();
    return pHeroes && m_Claims.Add(a_rObject, a_ui8Kind, *pHeroes, a_ui32Player);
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

void CKCommonGameManager::SetHeroesInputLocked(CKBaseObject* a_pWho, bool a_bLocked)
{
    if (CKGrpQ4Hero* pHeroes = GetHeroGroup(); pHeroes && a_pWho)
        pHeroes->SetInputLocked(*a_pWho, a_bLocked);
}

bool CKCommonGameManager::IsHeroesInputLocked() const
{
    const CKGrpQ4Hero* pHeroes = GetHeroGroup();
    return pHeroes && pHeroes->IsInputLocked();
}

u32 CKCommonGameManager::GetHeroesInvulnerableMask() const
{
    u32 ui32Mask = 0;
    if (const CKGrpQ4Hero* pHeroes = GetHeroGroup())
        for (const CKHeroAccess* pHero : pHeroes->GetAllHeroes())
            ui32Mask |= u32(pHero->IsInvulnerable()) << pHero->GetHeroIndex();
    return ui32Mask;
}

void CKCommonGameManager::SetHeroesInvulnerable(CKBaseObject* a_pWho, bool a_bInvulnerable)
{
    if (const CKGrpQ4Hero* pHeroes = GetHeroGroup(); pHeroes && a_pWho)
        for (CKHeroAccess* pHero : pHeroes->GetAllHeroes())
            pHero->SetInvulnerable(*a_pWho, a_bInvulnerable);
}

const CKLocText* CKCommonGameManager::GetText(GameText a_eText) const
{
    return m_pConfirmAccessor ? m_pConfirmAccessor->GetText(u32(a_eText)) : nullptr;
}

bool CKCommonGameManager::Confirm(GameText a_eQuestion) const
{
    using Box = CFlashMessageBox2d;
    return Pages().m_pManager2d->m_pMessageBox->ShowLocMessage(GetText(a_eQuestion), Box::k_YesNo, Box::k_No) ==
           Box::k_Yes;
}

void CKCommonGameManager::Tell(GameText a_eText) const
{
    using Box = CFlashMessageBox2d;
    Pages().m_pManager2d->m_pMessageBox->ShowLocMessage(GetText(a_eText), Box::k_OneButton, Box::k_Ok);
}
