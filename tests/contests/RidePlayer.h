#pragma once

// Rides by the keys, as somebody does who has read the explanation: he steers round what he sees in time, presses the
// signs, and jumps at the other cart now and then.

#include "contests/CKHkChar.h"
#include "contests/CKHkVarnithGameChar.h"
#include "core/CKYellowPages.h"
#include "input/CKInput.h"
#include "input/CKInputControl.h"
#include "tests/support/SteeringKeys.h"

#include <cmath>
#include <random>
#include <utility>

class RidePlayer
{
public:
    enum class Way : u8
    {
        TriesAll,
        OnlyLeaps,
        OnlyShoves,
    };

    RidePlayer(f32 a_fReaction, f32 a_fErrs, Way a_eWay = Way::TriesAll) // seconds; of his choices
        : m_fReaction(a_fReaction), m_fErrs(a_fErrs), m_eWay(a_eWay)
    {
    }

    void Act(const CKHkVarnithGameChar& a_rRace, f32 a_fSeconds)
    {
        m_fNow += a_fSeconds;
        const CKHkChar& rCart = *a_rRace.m_apChariots[0];
        if (a_rRace.IsOver())
            return LetGo();
        if (m_eWay == Way::OnlyLeaps)
            return LeapAgain(rCart);
        if (m_eWay == Way::OnlyShoves)
            return ShoveAgain(rCart);
        if (m_fNow >= m_fLook)
        {
            m_fLook = m_fNow + m_fReaction;
            ChooseSide(a_rRace, rCart);
        }
        m_Keys.Steer(m_fSide, 0.0f);
        CatchSign(a_rRace);
        Hold(GameAction::k_Jump, rCart.IsWhipping() && IsNear(rCart) && IsBeat(k_fLash));
        JumpAside(rCart);
    }
    void LetGo()
    {
        m_Keys.LetGo();
        m_fSign = -1.0f;
    }

private:
    static constexpr f32 k_fLash = 0.5f;
    static constexpr std::array k_aeSigns = {GameAction::k_CursorUp, GameAction::k_CursorDown, GameAction::k_CursorLeft,
                                             GameAction::k_CursorRight};

    f32 Draw() { return std::uniform_real_distribution(0.0f, 1.0f)(m_Random); }
    bool IsBeat(f32 a_fEvery) const { return std::fmod(m_fNow, a_fEvery) < 0.5f * a_fEvery; }
    static f32 GetGap(const CKHkChar& a_rCart) { return a_rCart.m_pRival->GetPoint().x - a_rCart.GetPoint().x; }
    static bool IsNear(const CKHkChar& a_rCart) { return std::abs(GetGap(a_rCart)) < a_rCart.m_fLaneWidth + 1.0f; }

    // Out from under what falls on him; round the next obstacle, on the side that has more room; with nothing ahead,
    // back from the fence.
    void ChooseSide(const CKHkVarnithGameChar& a_rRace, const CKHkChar& a_rCart)
    {
        constexpr f32 k_fFence = 4.5f;
        const f32 x = a_rCart.GetPoint().x - a_rRace.GetStartPoint().x;
        const f32 rival = a_rCart.m_pRival->GetPoint().x - a_rRace.GetStartPoint().x;
        if (f32 aim = 0.0f;
            a_rRace.GetMissileAim(aim) && std::abs(aim - a_rCart.GetPoint().x) < a_rRace.m_fObstacleHalfWidth)
        {
            const bool bFence = std::abs(x) > k_fFence;
            m_fSide = (x > (bFence ? 0.0f : rival)) != bFence ? 1.0f : -1.0f;
            return;
        }
        CKVector3 vObstacle;
        if (!a_rRace.FindObstacle(a_rCart.GetPoint(), CKHkVarnithGameChar::Search::Ahead, vObstacle))
        {
            m_fSide = std::abs(x) > k_fFence ? (x > 0.0f ? -1.0f : 1.0f) : 0.0f;
            return;
        }
        if (std::exchange(m_fSeen, vObstacle.x) != vObstacle.x)
            m_bMissesIt = Draw() < m_fErrs;
        if (m_bMissesIt)
            return;
        const f32 obstacle = vObstacle.x - a_rRace.GetStartPoint().x;
        const f32 up = (rival > obstacle ? std::min(rival - 1.5f, 7.0f) : 7.0f) - obstacle;
        const f32 down = obstacle - (rival < obstacle ? std::max(rival + 1.5f, -7.0f) : -7.0f);
        const f32 bias = x - obstacle; // the short way
        m_fSide = up + bias > down - bias ? 1.0f : -1.0f;
    }

    void CatchSign(const CKHkVarnithGameChar& a_rRace)
    {
        constexpr f32 k_fHold = 0.1f;
        u32 ui32Prompt = 0, ui32Sign = 0;
        for (; ui32Sign < k_aeSigns.size(); ++ui32Sign)
        {
            std::array<bool, 4> abSigns = {};
            abSigns[ui32Sign] = true;
            if (a_rRace.CheckPromptPress(abSigns, ui32Prompt))
                break;
        }
        if (ui32Sign == k_aeSigns.size())
            m_fSign = -1.0f;
        else if (m_fSign < 0.0f)
        {
            m_fSign = m_fNow + 2.0f * m_fReaction; // he has to find the key
            m_ui32Sign = Draw() < m_fErrs ? u32(m_Random() % k_aeSigns.size()) : ui32Sign;
        }
        const bool bPresses = m_fSign >= 0.0f && m_fNow >= m_fSign && m_fNow < m_fSign + k_fHold;
        for (u32 i = 0; i < k_aeSigns.size(); ++i)
            Hold(k_aeSigns[i], bPresses && i == m_ui32Sign);
        if (m_fSign >= 0.0f && m_fNow >= m_fSign + k_fHold)
            m_fSign = -1.0f; // once more, if it was the wrong one
    }

    void JumpAside(const CKHkChar& a_rCart)
    {
        constexpr f32 k_fEvery = 6.0f, k_fHold = 0.1f;
        if (m_fNow > m_fJump + k_fHold)
            m_fJump = m_fNow + k_fEvery * (0.5f + Draw());
        const bool bJumps = m_fNow >= m_fJump && !IsNear(a_rCart);
        Hold(GameAction::k_Target, bJumps && GetGap(a_rCart) > 0.0f);
        Hold(GameAction::k_CallHero, bJumps && GetGap(a_rCart) < 0.0f);
    }

    // Away from the other one until there is room for it, and at him once more.
    void LeapAgain(const CKHkChar& a_rCart)
    {
        const f32 gap = GetGap(a_rCart);
        const bool bLeaps = !IsNear(a_rCart) && IsBeat(0.2f);
        m_Keys.Steer(IsNear(a_rCart) ? -gap : 0.0f, 0.0f);
        Hold(GameAction::k_Target, bLeaps && gap > 0.0f);
        Hold(GameAction::k_CallHero, bLeaps && gap < 0.0f);
    }

    // Steers at him all the time, whatever lies ahead.
    void ShoveAgain(const CKHkChar& a_rCart)
    {
        m_Keys.Steer(GetGap(a_rCart), 0.0f);
        Hold(GameAction::k_Special, IsBeat(0.4f));
    }

    void Hold(GameAction::Id a_eAction, bool a_bOn)
    {
        const CKInputBinding key = Pages().m_pInput->GetControl(a_eAction, 0).GetActiveBinding();
        if (key.m_eKind == CKInputBinding::k_Key)
            m_Keys.Hold(platform::Key(key.m_ui16Code), a_bOn);
    }

    const f32 m_fReaction;
    const f32 m_fErrs;
    const Way m_eWay;
    SteeringKeys m_Keys;
    std::minstd_rand m_Random{11};
    f32 m_fSeen = 0.0f; // obstacle, by its lane
    bool m_bMissesIt = false;
    f32 m_fNow = 0.0f;
    f32 m_fLook = 0.0f; // until he chooses anew
    f32 m_fSide = 0.0f;
    f32 m_fSign = -1.0f; // when he presses it
    u32 m_ui32Sign = 0;
    f32 m_fJump = 0.0f;
};
