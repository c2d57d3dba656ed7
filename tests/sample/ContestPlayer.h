#pragma once

// Plays any contest of the sample world by its buttons, as fast and as late as he is told to.

#include "contests/CKHkVarnithGameHammer.h"
#include "contests/CKHkVarnithGameJavelin.h"
#include "contests/CKHkVarnithGameJump.h"
#include "contests/CKHkVarnithGameRace.h"
#include "core/CKYellowPages.h"
#include "game/CKQ4GameManager.h"
#include "input/CKInput.h"
#include "input/CKInputControl.h"
#include "input/CKSrvInput.h"
#include "render/CNode.h"

#include <map>

class ContestPlayer
{
public:
    explicit ContestPlayer(u32 a_ui32Player, f32 a_fPerSecond = 6.5f, f32 a_fLate = 0.07f)
        : m_ui32Player(a_ui32Player), m_fPerSecond(a_fPerSecond), m_fLate(a_fLate)
    {
    }

    void Act(f32 a_fSeconds) // after every picture, in play
    {
        const CKHkVarnithGameBase* pContest = CKQ4GameManager::Get()->m_pCurrentEvent;
        m_fNow += a_fSeconds;
        for (auto& [eAction, fTime] : m_Down)
            if (fTime > 0.0f && (fTime -= a_fSeconds) <= 0.0f)
                Press(eAction, false);
        if (!pContest || (pContest->GetResultMode() ? 1u : 0u) != m_ui32Player)
            if (!IsForBoth(pContest))
                return;
        Hammer(*pContest);
        HoldButton(*pContest);
    }

private:
    using Id = GameAction::Id;
    struct Buttons
    {
        u32 m_ui32Block;
        bool m_bPair; // one for each player
        std::vector<Id> m_aeSteps;
    };

    static bool IsForBoth(const CKHkVarnithGameBase* a_pContest)
    {
        return a_pContest && !CastTo<CKContestInTurns>(const_cast<CKHkVarnithGameBase*>(a_pContest));
    }

    // Whatever has to be pressed again and again.
    void Hammer(const CKHkVarnithGameBase& a_rContest)
    {
        using namespace GameAction;
        using In = CKSrvInput;
        static const Buttons k_aButtons[] = {
            {In::k_Run, true, {k_Hit}},
            {In::k_Rope, true, {k_Jump}},
            {In::k_Rope + 2, true, {k_Hit}},
            {In::k_Rope + 4, true, {k_Grab}},
            {In::k_Rope + 6, true, {k_Special}},
            {In::k_Dive, true, {k_Grab}},
            {In::k_Dive + 2, true, {k_Grab}},
            {In::k_Dive + 4, true, {k_Grab}},
            {In::k_Hop, false, {k_Jump}},
            {In::k_Hop + 1, false, {k_Hit}},
            {In::k_Hop + 2, false, {k_Grab}},
            {In::k_HammerSpin, false, {k_Up, k_Right, k_Down, k_Left}},
            {In::k_Javelin, false, {k_Jump, k_Hit, k_Jump, k_Hit, k_Jump}},
            {In::k_Javelin + 1, false, {k_Grab, k_Special, k_Grab, k_Special, k_Grab}},
            {In::k_Javelin + 2, false, {k_Jump, k_Grab, k_Hit, k_Special, k_Jump}},
        };
        const auto* pRace = CastTo<CKHkVarnithGameRace>(const_cast<CKHkVarnithGameBase*>(&a_rContest));
        if (pRace && CKQ4GameManager::Get()->m_ContestClock.GetMode() != CKContestClock::Mode::Up)
            return; // or it is a false start
        for (const Buttons& rButtons : k_aButtons)
        {
            const u32 block = rButtons.m_ui32Block + (rButtons.m_bPair ? m_ui32Player : 0);
            f32& rfNext = m_Next[block];
            if (!Pages().m_pSrvInput->GetBlock(block)->IsActive())
            {
                rfNext = 0.0f;
                m_Steps[block] = 0;
                continue;
            }
            if (rfNext <= 0.0f)
                rfNext = m_fNow + 0.1f + m_fLate; // he has to see it
            if (m_fNow < rfNext || m_fPerSecond <= 0.0f)
                continue;
            rfNext += 1.0f / m_fPerSecond;
            u32& rStep = m_Steps[block];
            Tap(rButtons.m_aeSteps[rStep++ % rButtons.m_aeSteps.size()]);
        }
    }

    void HoldButton(const CKHkVarnithGameBase& a_rContest)
    {
        const bool bHeard = Pages().m_pSrvInput->GetBlock(CKSrvInput::k_EventButton)->IsActive();
        if (!bHeard && m_fHeld < 0.0f)
            return;
        auto* pContest = const_cast<CKHkVarnithGameBase*>(&a_rContest);
        if (m_fHeld >= 0.0f)
        {
            if (!bHeard || m_fNow >= m_fHeld)
            {
                Press(GameAction::k_Jump, false);
                m_fHeld = -1.0f;
            }
            return;
        }
        const auto hold = [this](f32 a_fSeconds)
        {
            Press(GameAction::k_Jump, true);
            m_fHeld = m_fNow + a_fSeconds + m_fLate;
        };
        const CKVector3 vHero = a_rContest.m_Heroes.GetPoint(m_ui32Player);
        if (auto* pJump = CastTo<CKHkVarnithGameJump>(pContest))
        {
            const f32 way = DotVector3(vHero - pJump->m_vStart, pJump->m_vRunDir);
            if (way > pJump->m_fBoardDistance - 0.4f - 10.0f * m_fLate)
                hold(f32(pJump->m_ui8AngleTolerance) /
                     f32(pJump->m_aRows[CKQ4GameManager::Get()->GetDifficulty()].m_ui16AngleSpeed));
        }
        else if (auto* pJavelin = CastTo<CKHkVarnithGameJavelin>(pContest))
        {
            if (DotVector3(vHero - pJavelin->m_vStart, pJavelin->m_vDirection) > pJavelin->m_fRunUp - 4.5f)
                hold(f32(pJavelin->m_ui8AngleRange) /
                     f32(pJavelin->m_aRows[CKQ4GameManager::Get()->GetDifficulty()].m_ui16NeedleSpeed));
        }
        else if (auto* pHammer = CastTo<CKHkVarnithGameHammer>(pContest))
        {
            const bool bWhirls = Pages().m_pSrvInput->GetBlock(CKSrvInput::k_HammerSpin)->IsActive();
            const bool bMay = !pHammer->m_Dial.m_pRing->IsHidden();
            if (!bWhirls)
                Tap(GameAction::k_Jump);
            else if (m_Steps[CKSrvInput::k_HammerSpin] >= u32(15.0f + 2.0f * m_fPerSecond) && bMay && !m_bMay)
                hold(0.1f);
            m_bMay = bMay;
        }
    }

    void Tap(Id a_eAction)
    {
        if (m_Down[a_eAction] > 0.0f)
            return;
        constexpr f32 k_fTap = 0.04f;
        Press(a_eAction, true);
        m_Down[a_eAction] = k_fTap;
    }
    void Press(Id a_eAction, bool a_bDown) const
    {
        const CKInputBinding binding = Pages().m_pInput->GetControl(a_eAction, m_ui32Player).GetActiveBinding();
        if (binding.m_eKind == CKInputBinding::k_Key)
            Pages().m_pInput->FeedKeyMessage(platform::Key(binding.m_ui16Code), a_bDown);
    }

    const u32 m_ui32Player;
    const f32 m_fPerSecond;
    const f32 m_fLate;
    f32 m_fNow = 0.0f;
    f32 m_fHeld = -1.0f; // until then
    bool m_bMay = false;
    std::map<u32, f32> m_Next;
    std::map<u32, u32> m_Steps;
    std::map<Id, f32> m_Down;
};
