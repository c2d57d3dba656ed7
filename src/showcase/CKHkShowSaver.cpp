#include "showcase/CKHkShowSaver.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKMessages.h"
#include "engine/CKPlayerBase.h"
#include "events/CKCallbackDescriptor.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "input/CKInput.h"
#include "script/CKSrvCinematic.h"
#include "script/speech/CKSrvSekensor.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowSaver> s_Descriptor;

static f32 GetPlayTime()
{
    return Pages().m_pGameManager->GetCurrentPlayer()->m_fPlayTime;
}

i32 CKHkShowSaver::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOn)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    m_bWanted = true;
    m_bAtOnce |= a_rPayload.GetValue().m_ui32 != 0;
    m_fWanted = GetPlayTime();
    m_fAtRest = 0.0f;
    return k_Handled;
}

static bool IsAnybodyBusy()
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    const auto* pTeam = CKGrpHeroBase::Get();
    const auto isBusy = [](const CKHeroAccess* a_pHero)
    { return a_pHero->GetSpeed() != 0.0f || a_pHero->IsInAir() || a_pHero->GetAct() != HeroAct::Idle; };
    return Pages().m_pInput->IsAnyButtonDown() || (pGame && pGame->IsFightOn()) ||
           (Pages().m_pSrvCinematic && Pages().m_pSrvCinematic->HidesHud()) ||
           (pTeam && std::ranges::any_of(pTeam->GetControlledHeroes(), isBusy));
}

static bool IsSavedSince(f32 a_fPlayTime)
{
    CKGameManagerBase& rGame = *Pages().m_pGameManager;
    const i32 i32Slot = rGame.m_SavedGames.m_LastSave.m_i32Slot;
    return i32Slot != CKSavedGames::k_i32NoSlot && rGame.GetProfilePlayer(i32Slot)->m_fPlayTime >= a_fPlayTime;
}

i32 CKHkShowSaver::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsJustSettled)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKHkShowSaver::IsJustSettled>();
    return 0;
}

bool CKHkShowSaver::IsJustSettled() const
{
    constexpr f32 k_fJust = 20.0f;
    const f32 since = GetPlayTime() - k_fJust;
    return (m_fAsked && *m_fAsked >= since) || IsSavedSince(since);
}

// Whoever speaks is heard out if that doesn't take long. Else he goes on after the question. After a great deed nobody
// waits: the players would run on, and leave.
void CKHkShowSaver::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fNotice = 3.0f; // what has been won is shown first; by then, scripts know of it as well
    constexpr f32 k_fRest = 2.0f, k_fPatience = 8.0f;  // who stands still between two jumps is about to press keys
    constexpr f32 k_fMoment = 1.0f, k_fPeace = 600.0f; // from one question to the next
    if (!m_bWanted || !a_rTimer.IsRunning())
        return;
    const f32 now = GetPlayTime();
    const CKSrvSekensor* pSpeech = Pages().m_pSrvSekensor;
    m_fAtRest = IsAnybodyBusy() ? 0.0f : m_fAtRest + a_rTimer.FrameTime();
    const f32 rest = m_bAtOnce ? k_fMoment : pSpeech && pSpeech->GetSpeaking() ? k_fPatience : k_fRest;
    if (now - m_fWanted < k_fNotice || m_fAtRest < rest || (!m_bAtOnce && m_fAsked && now - *m_fAsked < k_fPeace))
        return;
    m_bWanted = m_bAtOnce = false;
    if (IsSavedSince(m_fWanted))
        return;
    m_fAsked = now;
    Pages().m_pGameManager->RequestSaveIfAllowed(true, true);
}
