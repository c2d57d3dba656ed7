// The ways between levels, and what others ask of the heroes.

#include "core/CKYellowPages.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKCommonGameManager.h"
#include "ui/CManager2d.h"
#include "hero/CKGrpQ4Hero.h"

void CKCommonGameManager::RequestLevelAt(i32 a_i32Level, i32 a_i32Sector)
{
    RequestLevel(a_i32Level, a_i32Sector);
}

void CKCommonGameManager::GoToGameStructure(CKGameSpawnPoint& a_rSpawnPoint)
{
    m_pGameStructure->SetCurrentSpawnPoint(&a_rSpawnPoint);
    m_pGameStructure->GoToCurrentSpawnPoint();
}

void CKCommonGameManager::GoToCurrentTarget()
{
    m_pGameStructure->GoToCurrentSpawnPoint();
}

void CKCommonGameManager::ContinueProfile()
{
    m_pGameStructure->RestorePlayerState(*GetCurrentPlayer());
    GoToCurrentTarget();
}

void CKCommonGameManager::ReturnToStartLevel() {}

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

bool CKCommonGameManager::PlayMenuVideo(u32)
{
    return false;
}

void CKCommonGameManager::StartScreenFade(f32) {}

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
