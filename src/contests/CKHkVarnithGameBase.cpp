#include "contests/CKHkVarnithGameBase.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKTimer.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/CKQ4GameManager.h"
#include "game/manager/StoryTurns.h"

#include <algorithm>

CKHkVarnithGameBase::CKHkVarnithGameBase(Event a_eEvent) : m_Results(a_eEvent) {}

CKQ4GameManager& CKHkVarnithGameBase::Game()
{
    return *CKQ4GameManager::Get();
}

f32 CKHkVarnithGameBase::GetResult(u32 a_ui32Player, u32 a_ui32Category) const
{
    return m_Results.Get(a_ui32Player, a_ui32Category);
}

// --- The frame

void CKHkVarnithGameBase::OnLevelStart()
{
    GiveBack();
    m_eStage = Stage::Calling;
}

void CKHkVarnithGameBase::Activate()
{
    Super::Activate();
    OnLevelStart();
}

void CKHkVarnithGameBase::Deactivate()
{
    Super::Deactivate();
    GiveBack();
}

i32 CKHkVarnithGameBase::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgHeroRelease:
        if (!a_rPayload.GetObject())
            return k_BadPayload;
        LetHeroesGo();
        return k_Handled;
    case k_Prepare:
        m_fGoal = a_rPayload.GetValue().m_f32;
        m_bDue = true;
        if (m_eStage == Stage::Away || m_eStage >= Stage::Honours)
            m_eStage = Stage::Gathering;
        return k_Handled;
    case k_Begin:
    case k_TimeUp:
        if (IsRunning())
            a_ui16Message == k_Begin ? Begin() : OnTimeUp();
        return k_Handled;
    case k_MsgGetPrompt:
        if (auto* pPrompt = a_rPayload.GetRecord<CKPromptRequest>(); pPrompt && m_pPrompts)
            if (const u32 text = GetPromptText(pPrompt->m_ui32Hero); text != k_ui32NoPrompt)
                pPrompt->m_pPrompt = const_cast<CKLocText*>(m_pPrompts->GetText(text));
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

void CKHkVarnithGameBase::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning() || m_eStage == Stage::Away || m_eStage >= Stage::Honours || !CKQ4GameManager::Get())
        return;
    if (m_Heroes.IsOneHeld())
        return; // until the scene is over
    if (m_eStage == Stage::Calling)
    {
        m_Heroes.Call();
        m_eStage = Stage::Gathering;
    }
    if (m_eStage == Stage::Gathering)
    {
        if (!m_Heroes.Take())
            return;
        m_eStage = Stage::Ready;
        SetUp();
    }
    if (std::exchange(m_bDue, false))
    {
        m_eStage = Stage::Running;
        m_ui8Difficulty = std::min<u8>(Game().GetDifficulty(), k_DifficultyCount - 1);
        m_Results.Clear();
        m_afInWater = {};
        m_SlowMotion.End();
        m_Voice.Stop();
        Prepare();
    }
    TakeOutOfWater(a_rTimer.FrameTime());
    Play(Measure(a_rTimer));
}

CKContestTime CKHkVarnithGameBase::Measure(const CKTimer& a_rTimer)
{
    CKContestTime time = {.m_fGame = a_rTimer.FrameTime(),
                          .m_fUnscaled = a_rTimer.m_afFrameTime[CKTimer::k_UnscaledTime]};
    m_fSixtieths += time.m_fUnscaled * 60.0f;
    time.m_ui32Sixtieths = static_cast<u32>(m_fSixtieths);
    m_fSixtieths -= f32(time.m_ui32Sixtieths);
    return time;
}

// It begins anew when both are free again. Once the winner is told, his message goes on without them.
void CKHkVarnithGameBase::LetHeroesGo()
{
    if (IsRunning() && !m_bDue)
        Conclude();
    const bool bGoesOn = IsRunning() || m_bDue, bTold = HasToldWinner() && !m_bDue;
    bTold ? GiveWay() : GiveBack();
    m_Heroes.CutClips();
    m_bDue = bGoesOn;
    m_eStage = bTold ? Stage::Over : bGoesOn ? Stage::Gathering : Stage::Away;
}

// Whoever ends it, and whenever.
void CKHkVarnithGameBase::GiveBack()
{
    m_bDue = false;
    if (std::exchange(m_eStage, Stage::Away) <= Stage::Gathering)
        return;
    GiveWay();
    m_Voice.Stop();
    HideDisplays();
}

void CKHkVarnithGameBase::GiveWay()
{
    TidyUp();
    m_afInWater = {};
    HideIcons();
    m_SlowMotion.End();
    m_View.GiveBack();
    if (m_pSounds)
        for (CKSound* pSound : m_pSounds->m_apSounds)
            if (pSound)
                pSound->Stop(true);
    m_Heroes.GiveBack();
}

void CKHkVarnithGameBase::BeginHonours()
{
    if (m_eStage == Stage::Told)
        GiveWay();
    if (HasToldWinner())
        m_eStage = Stage::Honours;
}

void CKHkVarnithGameBase::EndHonours()
{
    if (m_eStage == Stage::Honours)
        m_eStage = Stage::Over;
}

void CKHkVarnithGameBase::HideDisplays() const
{
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pGame || pGame->m_pCurrentEvent != this)
        return;
    pGame->HideEventMessage();
    pGame->StopEventTimer();
    for (u32 kind = 0; kind < 4; ++kind)
        pGame->HidePlayerGauges(kind);
    for (const u32 player : {0, 1})
    {
        pGame->HidePlayerScore(player);
        pGame->HidePlayerMultiplier(player);
    }
}

// --- What the rules call

void CKHkVarnithGameBase::StartCountdown()
{
    m_eStage = Stage::Running;
    Game().StartEventCountdown(*this);
}

void CKHkVarnithGameBase::ShowAttempt(u8 a_ui8Attempt, u8 a_ui8Attempts)
{
    m_eStage = Stage::Running; // also after it has told a winner
    Game().ShowEventAttemptCount(a_ui8Attempt, a_ui8Attempts, *this);
}

void CKHkVarnithGameBase::TellWinner(u8 a_ui8Player)
{
    m_eStage = Stage::Told;
    Game().ShowEventWinner(a_ui8Player);
}

void CKHkVarnithGameBase::LeaveStage(u32 a_ui32Player)
{
    constexpr f32 k_fInWater = 1.2f;
    m_Heroes.Stop(a_ui32Player);
    m_afInWater[a_ui32Player] = k_fInWater;
}

void CKHkVarnithGameBase::TakeOutOfWater(f32 a_fSeconds)
{
    for (const u32 player : {0, 1})
        if (f32& rfLeft = m_afInWater[player]; rfLeft > 0.0f && (rfLeft -= a_fSeconds) <= 0.0f)
            m_Heroes.TakeOut(player);
}

void CKHkVarnithGameBase::PassTurn()
{
    m_Heroes.GiveBack();
    StoryTurns::Pass(Game());
    m_Heroes.Call();
    m_Heroes.Take();
}

void CKHkVarnithGameBase::HideIcons()
{
    for (CKInputRow& rRow : m_aIcons)
        rRow.Hide(*this);
}

void CKHkVarnithGameBase::EmitAt(CParticlesNodeFx* a_pParticles, const CKVector3& a_vPoint)
{
    if (a_pParticles)
        a_pParticles->StartBurst(a_vPoint);
}
