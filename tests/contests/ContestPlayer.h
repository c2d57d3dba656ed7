#pragma once

// Plays any of the contests by its buttons, as fast and as late as he is told to.

#include "contests/CKHkVarnithGameHammer.h"
#include "contests/CKHkVarnithGameJavelin.h"
#include "contests/CKHkVarnithGameJump.h"
#include "contests/CKHkVarnithGameRace.h"
#include "contests/CKHkVarnithGameRope.h"
#include "core/CKYellowPages.h"
#include "game/CKQ4GameManager.h"
#include "input/CKInput.h"
#include "input/CKInputControl.h"
#include "input/CKSrvInput.h"
#include "render/CNode.h"
#include "tests/support/Hands.h"

#include <map>
#include <random>

class ContestPlayer
{
public:
    explicit ContestPlayer(u32 a_ui32Player, f32 a_fPerSecond = 6.5f, f32 a_fLate = 0.07f) // seconds
        : m_ui32Player(a_ui32Player), m_fPerSecond(a_fPerSecond), m_fLate(a_fLate)
    {
    }

    void Act(f32 a_fSeconds) // in every frame in which he may
    {
        m_fNow += a_fSeconds;
        for (auto& [eAction, fLeft] : m_Taps)
            if (fLeft > 0.0f && (fLeft -= a_fSeconds) <= 0.0f)
                Press(eAction, false);
        CKHkVarnithGameBase* pContest = CKQ4GameManager::Get()->m_pCurrentEvent;
        if (!pContest)
            return;
        const auto* pRace = CastTo<CKHkVarnithGameRace>(pContest);
        const bool bTogether = pRace || CastTo<CKHkVarnithGameRope>(pContest);
        if (!bTogether && pContest->GetResultMode() != (m_ui32Player == 1))
            return;
        if (!pRace || CKQ4GameManager::Get()->m_ContestClock.GetMode() == CKContestClock::Mode::Up)
            PressAgainAndAgain(bTogether ? m_ui32Player : 0); // too early it would be a false start
        HoldButton(*pContest);
    }

    // Now he is a bit faster than that, and now a bit slower: so much of it.
    void SetUnsteady(f32 a_fShare) { m_fUnsteady = a_fShare; }

    VirtualPad* m_pPad = nullptr; // whose buttons he presses

private:
    using Id = GameAction::Id;

    static CKInputBlockSequential& GetBlock(u32 a_ui32Block) { return *Pages().m_pSrvInput->GetBlock(a_ui32Block); }

    void PressAgainAndAgain(u32 a_ui32Second) // of a pair; in turns both use the first one
    {
        using namespace GameAction;
        using In = CKSrvInput;
        const struct
        {
            u32 m_ui32Block;
            std::vector<Id> m_aeSteps;
        } aButtons[] = {
            {In::k_Run + a_ui32Second, {k_Hit}},
            {In::k_Rope + a_ui32Second, {k_Jump}},
            {In::k_Rope + 2 + a_ui32Second, {k_Hit}},
            {In::k_Rope + 4 + a_ui32Second, {k_Grab}},
            {In::k_Rope + 6 + a_ui32Second, {k_Special}},
            {In::k_Dive + a_ui32Second, {k_Grab}},
            {In::k_Dive + 2 + a_ui32Second, {k_Grab}},
            {In::k_Dive + 4 + a_ui32Second, {k_Grab}},
            {In::k_Hop, {k_Jump}},
            {In::k_Hop + 1, {k_Hit}},
            {In::k_Hop + 2, {k_Grab}},
            {In::k_HammerSpin, {k_Up, k_Right, k_Down, k_Left}},
            {In::k_Javelin, {k_Jump, k_Hit, k_Jump, k_Hit, k_Jump}},
            {In::k_Javelin + 1, {k_Grab, k_Special, k_Grab, k_Special, k_Grab}},
            {In::k_Javelin + 2, {k_Jump, k_Grab, k_Hit, k_Special, k_Jump}},
        };
        constexpr f32 k_fSees = 0.1f;
        for (const auto& [ui32Block, aeSteps] : aButtons)
        {
            Row& rRow = m_Rows[ui32Block];
            const bool bFirst = !std::exchange(rRow.m_bShown, GetBlock(ui32Block).IsActive());
            if (bFirst)
                rRow = {rRow.m_bShown, m_fNow + k_fSees + Vary(m_fLate), 0};
            if (!rRow.m_bShown || m_fNow < rRow.m_fNext || m_fPerSecond <= 0.0f)
                continue;
            rRow.m_fNext += Vary(1.0f / m_fPerSecond);
            Tap(aeSteps[rRow.m_ui32Pressed++ % aeSteps.size()]);
        }
    }

    // Until he sees that it is time to let go.
    void HoldButton(CKHkVarnithGameBase& a_rContest)
    {
        const bool bHeard = GetBlock(CKSrvInput::k_EventButton).IsActive();
        if (m_fHeldUntil > 0.0f)
        {
            if (bHeard && m_fNow < m_fHeldUntil)
                return;
            m_fHeldUntil = 0.0f;
            Press(GameAction::k_Jump, false);
        }
        else if (const f32 seconds = bHeard ? FindHold(a_rContest) : 0.0f; seconds > 0.0f)
        {
            m_fHeldUntil = m_fNow + seconds + Vary(m_fLate);
            Press(GameAction::k_Jump, true);
        }
    }

    f32 FindHold(CKHkVarnithGameBase& a_rContest) // 0: not yet
    {
        const u8 ui8Difficulty = CKQ4GameManager::Get()->GetDifficulty();
        const CKVector3 vHero = a_rContest.m_Heroes.GetPoint(m_ui32Player);
        if (const auto* pJump = CastTo<CKHkVarnithGameJump>(&a_rContest))
        {
            const f32 left = pJump->m_fBoardDistance - DotVector3(vHero - pJump->m_vStart, pJump->m_vRunDir);
            const f32 sweep = f32(pJump->m_ui8AngleTolerance) / f32(pJump->m_aRows[ui8Difficulty].m_ui16AngleSpeed);
            return left < 0.4f + 8.0f * m_fLate ? sweep : 0.0f;
        }
        if (const auto* pJavelin = CastTo<CKHkVarnithGameJavelin>(&a_rContest))
        {
            const f32 left = pJavelin->m_fRunUp - DotVector3(vHero - pJavelin->m_vStart, pJavelin->m_vDirection);
            const f32 sweep = f32(pJavelin->m_ui8AngleRange) / f32(pJavelin->m_aRows[ui8Difficulty].m_ui16NeedleSpeed);
            return left < 4.5f ? sweep : 0.0f;
        }
        const auto* pHammer = CastTo<CKHkVarnithGameHammer>(&a_rContest);
        if (!pHammer)
            return 0.0f;
        if (!GetBlock(CKSrvInput::k_HammerSpin).IsActive())
            return 0.1f; // takes it
        const bool bGreen = pHammer->MayLetGo();
        const bool bNow = bGreen && !std::exchange(m_bGreen, bGreen);
        m_bGreen = bGreen;
        return bNow && m_Rows[CKSrvInput::k_HammerSpin].m_ui32Pressed >= 15 + u32(2.0f * m_fPerSecond) ? 0.05f : 0.0f;
    }

    f32 Vary(f32 a_fValue)
    {
        return a_fValue * std::uniform_real_distribution(1.0f - m_fUnsteady, 1.0f + m_fUnsteady)(m_Random);
    }

    void Tap(Id a_eAction)
    {
        constexpr f32 k_fTap = 0.04f;
        if (f32& rfLeft = m_Taps[a_eAction]; rfLeft <= 0.0f)
        {
            rfLeft = k_fTap;
            Press(a_eAction, true);
        }
    }
    void Press(Id a_eAction, bool a_bDown) const
    {
        const CKInputBinding key = Pages().m_pInput->GetControl(a_eAction, m_ui32Player).GetActiveBinding();
        if (key.m_eKind == CKInputBinding::k_Key)
            Pages().m_pInput->FeedKeyMessage(platform::Key(key.m_ui16Code), a_bDown);
        else if (m_pPad && key.m_eKind == CKInputBinding::k_PadButton)
            a_bDown ? m_pPad->Press(platform::PadButton(key.m_ui16Code))
                    : m_pPad->Release(platform::PadButton(key.m_ui16Code));
        else if (m_pPad && key.m_eKind == CKInputBinding::k_PadHalfAxis)
            m_pPad->Move(platform::PadAxis(key.m_ui16Code / 2), a_bDown ? (key.m_ui16Code % 2 ? 1.0f : -1.0f) : 0.0f);
    }

    struct Row
    {
        bool m_bShown = false;
        f32 m_fNext = 0.0f;
        u32 m_ui32Pressed = 0;
    };

    u32 m_ui32Player;
    f32 m_fPerSecond;
    f32 m_fLate;
    f32 m_fUnsteady = 0.0f;
    std::minstd_rand m_Random{m_ui32Player + 1};
    f32 m_fNow = 0.0f;
    f32 m_fHeldUntil = 0.0f;
    bool m_bGreen = false;
    std::map<u32, Row> m_Rows; // by block
    std::map<Id, f32> m_Taps;  // seconds that are left
};
