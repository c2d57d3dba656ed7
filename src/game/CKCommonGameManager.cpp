#include "game/CKCommonGameManager.h"

#include "core/CKBodyIo.h"
#include "core/CKClock.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKLocText.h"
#include "engine/CKMessages.h"
#include "engine/CKPlayerBase.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "input/CKInput.h"
#include "render/CColorizedScreenFx.h"
#include "render/CKVideoPlayerBase.h"

#include <algorithm>
#include <array>
#include <utility>

static constexpr f32 k_fFadeTime = 1.0f; // seconds

void CKCommonGameManager::StartGame()
{
    m_bBooting = true;
    Super::StartGame();
}

void CKCommonGameManager::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_Screens, m_pScreenFx, m_Pointers, m_pPauseOverlay, m_pPauseFx, m_aAnswerEvents);
    else if (a_rIo.IsIn(CKLoadContext::Game))
    {
        constexpr i8 k_i8NoAction = -1;
        std::array<i8, 11> ai8KeyActions; // nobody asks for them by number
        ai8KeyActions.fill(k_i8NoAction);
        CKBaseObject* pUnused = nullptr;
        a_rIo.Counted<u32>(m_Claims.m_ClassPriorityList);
        a_rIo.Fields(m_pStartLevel, m_pIntroVideo, m_pSecondVideo, pUnused);
        a_rIo.Counted<u32>(m_MenuVideos);
        a_rIo.Fields(m_ai32TextValueSlots, m_pCurrentVideo, ai8KeyActions);
    }
}

// A level change, a restart or the player's answers to questions about files may come with any of these steps.
void CKCommonGameManager::Update(const CKTimer& a_rTimer)
{
    Super::Update(a_rTimer);
    if (m_i32NumCurrentLevel != k_i32NoLevel && std::exchange(m_bBooting, false))
    {
        m_SavedGames.CheckDevice();
        Pages().m_pInput->HandOutSparePads(); // the options may be older than the pad
    }
    m_ui8LastHeldDirections = std::exchange(m_ui8HeldDirections, u8(0));
    SendAnswers();
    RestartIfPending(a_rTimer);
    UpdateRequests(a_rTimer);

    UpdateHudAllowed(a_rTimer);
    UpdatePrompts();
    const bool bSuspended = a_rTimer.m_i32Mode == CKTimer::k_Suspended;
    if (!bSuspended)
        UpdatePhase(a_rTimer);
    m_Screens.ShowDisplays(m_bHudAllowed);
    m_Screens.Update(!bSuspended);
}

void CKCommonGameManager::UpdatePrompts()
{
    if (!GetHeroGroup())
        return;
    const u32 ui32FirstSide = Pages().m_pInput->GetActor(0); // whoever acts reads on his own side
    for (u32 player = k_ui32InputPlayerCount; player-- > 0;)
    {
        const u32 side = player == 0 ? ui32FirstSide : 1 - ui32FirstSide;
        CKPromptRequest request = {.m_ui32Hero = player};
        if (CKBaseObject* pObject = m_bHudAllowed ? GetHeroClaim(player).m_pObject : nullptr)
            SendRecord(*pObject, k_MsgGetPrompt, request);
        if (const CKLocText* pPrompt = CastTo<CKLocText>(request.m_pPrompt))
            ShowInteractionPrompt(pPrompt, request.m_ui32Value, side);
        else
            HideInteractionPrompt(side);
    }
    m_Claims.Clear();
}

void CKCommonGameManager::RestartIfPending(const CKTimer& a_rTimer)
{
    if (m_bRestartPending && a_rTimer.IsRunning())
        RestartHere();
}

void CKCommonGameManager::RestartHere()
{
    const CKGameSpawnPoint* pSpawnPoint = GetCurrentSpawnPoint();
    RestartAtSector(pSpawnPoint ? pSpawnPoint->m_i32Sector : CKLevel::k_i32NoSector);
}

// Whoever has slowed it down is gone.
static void EndSlowMotion()
{
    Pages().m_pClock->m_fTimeScale = 1.0f;
}

void CKCommonGameManager::OnLevelStart()
{
    Super::OnLevelStart();
    EndSlowMotion();
    m_bRestartPending = false;
    m_ui8RequestedPhase = k_ui8NoState; // of the level before
    m_ui8HeldDirections = m_ui8LastHeldDirections = 0;
    m_abScriptAnswers = {};
    m_Claims.Clear();
    m_Pointers.Reset();
    m_Screens.OnLevelStart();
    m_Phases.SwitchTo(!IsOnStartLevel() ? k_Play : m_bBooting ? k_Boot : k_FrontEnd);
    if (GetPhase() == k_Play)
        StartScreenFade(k_fFadeTime);
}

void CKCommonGameManager::OnLevelRestart()
{
    Super::OnLevelRestart();
    EndSlowMotion();
    m_bRestartPending = false;
    m_ui8HeldDirections = m_ui8LastHeldDirections = 0;
    m_Claims.Clear();
    m_Screens.OnLevelRestart();
    m_Phases.SwitchTo(k_Play);
    StartScreenFade(k_fFadeTime);
}

// Its pages and displays still exist.
void CKCommonGameManager::OnLevelStop()
{
    Super::OnLevelStop();
    EndSlowMotion();
    m_Phases.SwitchTo(k_NoPhase);
    m_Screens.OnLevelStop();
    m_Claims.Clear();
    m_bHudAllowed = false;
}

void CKCommonGameManager::Unload()
{
    Super::Unload();
    m_Screens.Unload();
    m_Pointers.m_apPointers = m_Pointers.m_apChoiceCursors = {};
    m_pScreenFx = m_pPauseOverlay = nullptr;
    m_pPauseFx = nullptr;
    m_aAnswerEvents = {};
}

bool CKCommonGameManager::IsInPlay() const
{
    return GetPhase() == k_Play && Pages().m_pClock->GetTimer().IsRunning();
}

CNode* CKCommonGameManager::GetFocusObject()
{
    const CKGrpQ4Hero* pHeroes = GetHeroGroup();
    return pHeroes ? pHeroes->GetLeaderNode() : nullptr;
}

CKVector2 CKCommonGameManager::GetViewStick()
{
    std::array<bool, CKGrpHeroBase::k_MostControlled> abPlays = {};
    if (const CKGrpQ4Hero* pHeroes = GetHeroGroup())
        for (const CKHeroAccess* pHero : pHeroes->GetControlledHeroes())
            if (pHero->GetControllingPlayer() < abPlays.size())
                abPlays[pHero->GetControllingPlayer()] = true;
    abPlays[0] |= !abPlays[1]; // also where there are no heroes
    const auto getAxis = [&](GameAction::Id a_eMore, GameAction::Id a_eLess, bool a_bInverted)
    {
        f32 sum = 0.0f;
        for (u32 player = 0; player < abPlays.size(); ++player)
            if (abPlays[player])
                sum += f32(GetPlayerActionState(a_eMore, player) - GetPlayerActionState(a_eLess, player)) / 255.0f;
        return std::clamp(a_bInverted ? -sum : sum, -1.0f, 1.0f);
    };
    return {getAxis(GameAction::k_CursorRight, GameAction::k_CursorLeft, IsInvertX()),
            getAxis(GameAction::k_CursorUp, GameAction::k_CursorDown, IsInvertY())};
}
