#include "game/CKQ4GameManager.h"

#include "audio/CKSoundList.h"
#include "camera/CKSrvCamera.h"
#include "core/CKBits.h"
#include "core/CKClass.h"
#include "engine/CKLocTextAccessor.h"
#include "game/progress/CKQ4GameStructure.h"
#include "game/progress/CKQ4Player.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "render/CColorizedScreenFx.h"

static const CKClassDescriptor<CKQ4GameManager> s_Descriptor;

CKFullClassId CKQ4GameManager::GetPlayerClassId() const
{
    return CKQ4Player::k_FullClassId;
}

CKFullClassId CKQ4GameManager::GetGameStructureClassId() const
{
    return CKQ4GameStructure::k_FullClassId;
}

CKQ4GameManager* CKQ4GameManager::Get()
{
    return CastTo<CKQ4GameManager>(Pages().m_pGameManager);
}

// A program that starts in a level plays the story there.
void CKQ4GameManager::StartGame()
{
    SetFlag(k_StoryGame, true);
    Super::StartGame();
    for (CKPlayerBase* pPlayer : m_apPlayers)
        if (auto* pProfile = CastTo<CKQ4Player>(pPlayer))
        {
            pProfile->SetDefaults();
            pProfile->m_Records = m_Contests.m_DefaultRecords;
        }
}

void CKQ4GameManager::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_HudRules, m_pCharacterNames, m_pPotionGroup, m_pStockObject, m_Contests, m_KnockOut,
                     m_pEventEndOverlay, m_pEventEndFx, m_pMenuSounds);
}

CKQ4Player* CKQ4GameManager::GetCurrentPlayer() const
{
    return static_cast<CKQ4Player*>(Super::GetCurrentPlayer());
}

void CKQ4GameManager::SetFlag(GameFlag a_eFlag, bool a_bOn)
{
    SetBit(m_ui32GameFlags, a_eFlag, a_bOn);
}

void CKQ4GameManager::SetEntrySequence(u8, u8) {}

void CKQ4GameManager::SetPauseChoice(u8) {}

void CKQ4GameManager::RequestResultScreen() {}

u8 CKQ4GameManager::RemapScreenForPc(u8 a_ui8Screen) const
{
    switch (a_ui8Screen)
    {
    case Screen::k_Main:
        return Screen::k_Main_PC;
    case Screen::k_OptionOutGame:
    case Screen::k_OptionOutGamePS2:
        return Screen::k_OptionOutGamePC;
    default:
        return a_ui8Screen;
    }
}

void CKQ4GameManager::AskSecondPadBack() {}

bool CKQ4GameManager::ShowModalMessage(std::u16string_view, CFlashMessageBox2d::Condition, bool)
{
    return false;
}

u8 CKQ4GameManager::GetStoryProgress() const
{
    return GetCurrentPlayer()->m_ui8StoryProgress;
}

void CKQ4GameManager::SelectCamera(u32 a_ui32Index)
{
    if (Pages().m_pSrvCamera)
        Pages().m_pSrvCamera->SelectCamera(a_ui32Index);
}
