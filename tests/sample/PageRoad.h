#pragma once

// A player who goes through the sample world from page to page, by the keys alone.

#include "tests/sample/SharedWorld.h"
#include "tests/support/EngineBox.h"
#include "tests/support/FocusWay.h"
#include "tests/support/SaveSlots.h"
#include "tests/support/TirelessPlayer.h"
#include "tests/support/WrittenWorld.h"

#include <gtest/gtest.h>

#include <deque>
#include <iostream>

class PageWalker : public TirelessPlayer
{
public:
    PageWalker() : TirelessPlayer(0.1f) {}

    static constexpr u8 k_ui8Focused = 255; // whichever button it is
    struct Step
    {
        u8 m_ui8Page;
        u8 m_ui8Button;
        platform::Key m_eKey = platform::Key::Return;
    };

    std::deque<Step> m_Steps;

private:
    using Key = platform::Key;

    void Act() override
    {
        if (const auto key = ChooseKey())
            Tap(*key);
    }
    std::optional<Key> ChooseKey()
    {
        const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
        const CKMenuInterfaceBase* pPage = rGame.GetMenu(rGame.GetScreen());
        const bool bWaits = pPage ? !HearsKeys(*pPage) : rGame.IsHeroesInputLocked(); // for the opening scene
        if (m_Steps.empty() || rGame.GetScreen() != m_Steps.front().m_ui8Page || bWaits)
        {
            m_ui32Waited = 0;
            return std::nullopt;
        }
        constexpr u32 k_ui32UntilHeard = 3;
        if (++m_ui32Waited < k_ui32UntilHeard)
            return std::nullopt;
        const Step step = m_Steps.front();
        const u32 ui32Player = rGame.IsPlayerActive(0) ? 0 : 1; // whoever has paused
        if (const Key eWay = pPage ? FindWayToButton(*pPage, step.m_ui8Button, ui32Player) : Key::None;
            eWay != Key::None)
            return eWay;
        m_Steps.pop_front();
        m_ui32Waited = 0;
        return pPage ? step.m_eKey : Key::Escape; // which pauses
    }

    u32 m_ui32Waited = 0;
};

class PageRoad : public testing::Test
{
protected:
    using Steps = std::deque<PageWalker::Step>;

    explicit PageRoad(const CKUniqueId& a_rGameState = {})
    {
        LinkSampleWorld(m_Data.m_Path);
        m_Engine.emplace(0);
        Pages().m_pAppConfig->m_GameStateId = a_rGameState;
        StartWrittenWorld(m_Data.m_Path);
    }
    static CKQ4GameManager& Game() { return *CKQ4GameManager::Get(); }
    virtual void BeforeFrame() {}

    // Until he has made all these steps, and it has come to that.
    template <class Condition>
    bool WalkUntil(Steps a_Steps, Condition a_HasCome)
    {
        constexpr u32 k_ui32MostFrames = 1500;
        m_Player.m_Steps = std::move(a_Steps);
        const auto isThere = [&] { return m_Player.m_Steps.empty() && a_HasCome(); };
        for (u32 i = 0; i < k_ui32MostFrames && !isThere(); ++i)
        {
            m_Player.Join();
            Pages().m_pManager2d->m_pMessageBox = &m_Box; // a level brings its own
            BeforeFrame();
            m_Engine->StepFrame(1.0 / 30.0);
        }
        m_Player.Leave();
        if (!isThere())
            std::cerr << "on page " << u32(Game().GetScreen()) << ", with " << m_Player.m_Steps.size()
                      << " steps left\n";
        return isThere();
    }
    bool Walk(Steps a_Steps, CKCommonGameManager::Phase a_eThere)
    {
        return WalkUntil(std::move(a_Steps), [=] { return Game().GetPhase() == a_eThere; });
    }

    const TempFolder m_Data{"RoadTest"};
    std::optional<EngineBox> m_Engine;
    FriendBox m_Box;
    PageWalker m_Player;
};
