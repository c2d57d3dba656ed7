#include "showcase/CKHkShowContest.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKMessages.h"
#include "game/CKQ4GameManager.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowContest> s_Descriptor;

namespace
{
constexpr u8 k_ui8Attempts = 3;
constexpr f32 k_fLength = 14.0f; // seconds
constexpr u32 k_ui32Turn = 0;    // gauges with the portrait of whose turn it is
constexpr u32 k_ui32Sides = 2;   // the first of those on either side
} // namespace

void CKHkShowContest::Begin()
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    HideAll();
    m_aui32Scores = {};
    m_ui8Attempt = 0;
    Enter(Step::Called);
    rGame.ShowEventAttemptCount(1, k_ui8Attempts, *this);
}

void CKHkShowContest::HideAll()
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    rGame.HideEventMessage();
    rGame.StopEventTimer();
    rGame.HidePlayerGauges(k_ui32Turn);
    for (const u32 player : {0, 1})
    {
        rGame.HidePlayerScore(player);
        rGame.HidePlayerMultiplier(player);
        rGame.HidePlayerGauges(k_ui32Sides + player);
    }
}

void CKHkShowContest::Enter(Step a_eStep)
{
    m_eStep = a_eStep;
    m_fTime = 0.0f;
}

i32 CKHkShowContest::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const bool bUp = m_ui8Attempt % 2 != 0;
    switch (a_ui16Message)
    {
    case k_MsgSwitchOn:
        Begin();
        return k_Handled;
    case k_MsgSwitchOff:
        Enter(Step::Idle);
        HideAll();
        return k_Handled;
    case k_NextAttempt:
        rGame.StartEventCountdown(*this);
        return k_Handled;
    case k_Begin:
        Enter(Step::Running);
        for (const u32 player : {0, 1})
        {
            rGame.ShowPlayerScore(player, m_ui8Attempt == 0);
            rGame.SetPlayerScore(player, m_aui32Scores[player], false);
            rGame.ShowPlayerGauges(k_ui32Sides + player, 1.0f, 1.0f);
        }
        if (bUp)
            rGame.StartEventStopwatch();
        else
            rGame.StartEventTimer(k_fLength);
        return k_Handled;
    case k_TimeUp:
        Enter(Step::Won);
        rGame.ShowEventWinner(m_aui32Scores[0] >= m_aui32Scores[1] ? 0 : 1);
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

void CKHkShowContest::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fApplause = 3.0f;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const f32 before = m_fTime;
    m_fTime += a_rTimer.FrameTime();
    const auto passes = [&](f32 a_fTime) { return before < a_fTime && m_fTime >= a_fTime; };
    if (m_eStep == Step::Running)
    {
        ShowRunning();
        for (f32 time = 1.0f; time < k_fLength; time += 1.0f)
            if (passes(time))
                Score(static_cast<u32>(time * 7.0f) % 3 == 0 ? 1 : 0);
        if (passes(4.0f))
            rGame.ShowPlayerGauges(k_ui32Turn + m_ui8Attempt % 2, 0.0f, 1.0f);
        if (passes(10.0f))
            rGame.HidePlayerGauges(k_ui32Turn);
        if (passes(k_fLength) && m_ui8Attempt % 2 != 0)
            SendMessage(*this, k_TimeUp);
    }
    else if (m_eStep == Step::Won && passes(k_fApplause))
    {
        m_ui8Attempt = static_cast<u8>((m_ui8Attempt + 1) % k_ui8Attempts);
        Enter(m_ui8Attempt == 1 ? Step::FalseStart : Step::Called);
        if (m_ui8Attempt == 1)
            rGame.ShowFalseStartMessage(*this);
        else
            rGame.ShowEventAttemptCount(m_ui8Attempt + 1, k_ui8Attempts, *this);
    }
    else if (m_eStep == Step::FalseStart && passes(2.0f * rGame.GetEventMessageTime()))
    {
        Enter(Step::Called);
        rGame.ShowEventAttemptCount(m_ui8Attempt + 1, k_ui8Attempts, *this);
    }
}

void CKHkShowContest::ShowRunning()
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const f32 left = std::max(1.0f - m_fTime / k_fLength, 0.0f);
    rGame.SetPlayerGauges(k_ui32Sides, left, 1.0f);
    rGame.SetPlayerGauges(k_ui32Sides + 1, left * left, 1.0f);
    rGame.SetPlayerGauges(k_ui32Turn, 1.0f - left, 1.0f);
}

void CKHkShowContest::Score(u32 a_ui32Player)
{
    constexpr u32 k_ui32Streak = 3; // from here on it counts more
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    u32& rui32Score = m_aui32Scores[a_ui32Player];
    const u32 factor = 1 + rui32Score / 5 % k_ui32Streak;
    rui32Score += 5 * factor;
    rGame.SetPlayerScore(a_ui32Player, rui32Score, true);
    if (factor > 1)
        rGame.ShowPlayerMultiplier(a_ui32Player, factor);
    else
        rGame.HidePlayerMultiplier(a_ui32Player);
}
