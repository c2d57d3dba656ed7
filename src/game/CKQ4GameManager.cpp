#include "game/CKQ4GameManager.h"

#include "audio/CKSoundList.h"
#include "camera/CKSrvCamera.h"
#include "core/CKBits.h"
#include "core/CKClass.h"
#include "core/CKClock.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CLocManager.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/manager/StoryTurns.h"
#include "game/progress/CKQ4GameStructure.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpQ4Hero.h"
#include "input/CKInput.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "render/CColorizedScreenFx.h"
#include "render/CVideoManager.h"
#include "ui/CManager2d.h"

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

void CKQ4GameManager::Update(const CKTimer& a_rTimer)
{
    Super::Update(a_rTimer);
    Pages().m_pInput->SetTurn(StoryTurns::Get(*this));
    if (GetPhase() == k_Play)
        m_BirdRescue.Update(*this, a_rTimer);
    if (GetPhase() == k_Play)
        m_EventWay.Update();
    if (m_HudRules.m_pKnockOutParticles) // they belong to the displays, or they would hang over a page
        m_HudRules.m_pKnockOutParticles->SetHidden(!m_bHudAllowed);
}

void CKQ4GameManager::OnLevelStart()
{
    m_pCompass = nullptr; // these announce themselves
    m_pDancePad = nullptr;
    m_pCurrentEvent = nullptr;
    Super::OnLevelStart();
    m_EventWay.OnLevelStart();
    ResetScore();
}

void CKQ4GameManager::OnLevelRestart()
{
    Super::OnLevelRestart();
    m_EventWay.OnLevelRestart();
    GetCurrentPlayer()->RefillHealth();
    ResetScore();
}

// All that belonged to the level.
void CKQ4GameManager::Unload()
{
    Super::Unload();
    m_pCurrentEvent = nullptr;
    m_pPotionGroup = nullptr;
    m_pStockObject = nullptr;
    m_pCharacterNames = nullptr;
    m_pCompass = nullptr;
    m_pDancePad = nullptr;
    m_pMenuSounds = nullptr;
    m_Contests = {};
    m_KnockOut = {};
    m_BirdRescue = {};
    m_HudRules.m_pKnockOutParticles = nullptr;
    m_HudRules.m_apCharacterPortraits = {};
    m_pEventEndOverlay = nullptr;
    m_pEventEndFx = nullptr;
}

// Also what was to be saved with this very frame.
bool CKQ4GameManager::PrepareQuit()
{
    m_EventWay.SignAll();
    m_SavedGames.ServeRequests();
    return Super::PrepareQuit();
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

u8 CKQ4GameManager::GetHeroNumber(u32 a_ui32Player) const
{
    return IsInEventMode() ? m_EventWay.GetHero(a_ui32Player) : static_cast<u8>(a_ui32Player);
}

bool CKQ4GameManager::ShowModalMessage(std::u16string_view a_sText, CFlashMessageBox2d::Condition a_pCondition,
                                       bool a_bFreeze)
{
    using Box = CFlashMessageBox2d;
    const bool bRuns = Pages().m_pClock->GetTimer().IsRunning();
    CVideoManager* pFilms = bRuns ? nullptr : Pages().m_pVideoManager; // those that play while the world stands
    if (bRuns && a_bFreeze)
        FreezeWorld();
    if (pFilms)
        pFilms->PauseAll();
    const Box::Answer eAnswer =
        Pages().m_pManager2d->m_pMessageBox->ShowMessage(a_sText, Box::k_OneButton, Box::k_Ok, a_pCondition);
    if (pFilms)
        pFilms->ResumeAll();
    if (bRuns && a_bFreeze)
        UnfreezeWorld();
    return eAnswer == Box::k_ConditionMet;
}

void CKQ4GameManager::SetPlayerCount(u32 a_ui32Count)
{
    m_bTwoPlayers = a_ui32Count > 1;
}

// The second player goes on with the keyboard, unless his pad was the only thing he had.
void CKQ4GameManager::OnPadRemoved(const CKPadDevice& a_rPad)
{
    m_bSecondPadGone = m_bSecondPadGone || (m_bTwoPlayers && a_rPad.m_Guid == Pages().m_pInput->GetOwnPadGuid(1));
}

void CKQ4GameManager::AskSecondPadBack()
{
    constexpr u32 k_ui32PadIsGone = 1001;
    CKGrpQ4Hero* pHeroes = GetHeroGroup();
    if (!pHeroes || pHeroes->IsEventMode())
        return;
    const std::array<bool, 2> abActive = {IsPlayerActive(0), IsPlayerActive(1)};
    SetPlayerActive(0, true);
    SetPlayerActive(1, false);
    const CKLocText* pText = Pages().m_pLocManager->GetText(k_ui32PadIsGone);
    if (ShowModalMessage(
            pText->m_sText, [] { return Pages().m_pInput->GetPad(1).m_bConnected; }, true))
    {
        SetPlayerActive(0, abActive[0]);
        SetPlayerActive(1, abActive[1]);
        return;
    }
    m_bTwoPlayers = m_bSecondPlayerPause = false;
    if (CKGrpQ4Hero* pLeft = GetHeroGroup())
        pLeft->SetupPlayerControl();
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
