// The hammer throw: how far it goes, every way to end a throw, and what is left of it.

#include "contests/CKHkVarnithGameHammer.h"
#include "tests/contests/ContestBox.h"

using platform::Key;

namespace
{
using Hammer = CKHkVarnithGameHammer;
enum Category : u32
{
    k_Difficulty,
    k_Distance,
    k_Speed,
    k_Aim,
};

// He whirls until he is fast enough, and lets go a little after he has seen that he may.
struct Thrower
{
    f32 m_fPerSecond = 6.5f;
    f32 m_fLate = 0.07f; // seconds
    u32 m_ui32Steps = 30;
    bool m_bStarts = true;
    bool m_bLetsGo = true;
    bool m_bAims = true; // else he lets go when he mayn't
};

class HammerBox : public ContestBox<Hammer>
{
public:
    explicit HammerBox(u8 a_ui8Attempts, u32 a_ui32Players = 1) : ContestBox(a_ui32Players)
    {
        m_rDraft.m_ui8Attempts = a_ui8Attempts;
        m_rDraft.m_fFoulLine = -2.5f;
        m_rDraft.m_fCurveScale = 2.1f;
        const auto addNode = [this]
        {
            CNode* pNode = m_Draft.New<CNode>();
            m_Draft.m_pSceneRoot->AddChild(*pNode);
            return pNode;
        };
        for (CKContestFigure& rThing : m_rDraft.m_aThings)
            rThing.m_pNode = addNode();
        m_rDraft.m_Dial = {addNode(), addNode()};
        std::ranges::copy(std::array<u32, 4>{0, 10, 2, 3},
                          m_rManager.m_Contests.m_aui32Weights.begin() + k_FirstWeight);
        m_rManager.m_Contests.m_apEvents[CKHkVarnithGameBase::k_Hammer] = &m_rDraft;
    }

    // Until somebody has won.
    void Play(const Thrower& a_rThrower, f64 a_fFrame = k_fFrameTime, f64 a_fMost = 60.0)
    {
        constexpr Key k_aeRound[] = {Key::W, Key::D, Key::S, Key::A};
        u32 steps = 0;
        f64 now = 0.0, nextPress = 0.0, seen = -1.0;
        bool bMayBefore = false;
        for (; now < a_fMost && !IsOver(); now += a_fFrame)
        {
            const bool bWhirls = IsHeard(CKSrvInput::k_HammerSpin);
            const bool bMay = Get().MayLetGo();
            if (!bWhirls && IsHeard(CKSrvInput::k_EventButton) && a_rThrower.m_bStarts)
                TapKey(Key::Space);
            if (!bWhirls)
                steps = 0;
            else if (steps < a_rThrower.m_ui32Steps && now >= nextPress)
            {
                TapKey(k_aeRound[steps++ % 4]);
                nextPress = std::max(nextPress, now - a_fFrame) + 1.0 / f64(a_rThrower.m_fPerSecond);
            }
            else if (steps >= a_rThrower.m_ui32Steps)
            {
                PressKey(Key::Space);
                if (bMay != bMayBefore)
                    seen = bMay == a_rThrower.m_bAims ? now : -1.0;
                if (a_rThrower.m_bLetsGo && seen >= 0.0 && now - seen >= f64(a_rThrower.m_fLate))
                    ReleaseKey(Key::Space);
            }
            bMayBefore = bMay;
            Frame(a_fFrame);
        }
        ReleaseKey(Key::Space);
    }
    void ExpectAllGivenBack() override
    {
        ContestBox::ExpectAllGivenBack();
        EXPECT_TRUE(Get().m_Dial.m_pRing->IsHidden());
    }

private:
    static constexpr u32 k_FirstWeight = 29; // behind those of the events before it
};
} // namespace

TEST(Clapper, FliesAsFarAtAnyFrameRate)
{
    f32 shortest = 30.0f;
    for (const Thrower& rThrower : {Thrower{4.5f, 0.12f, 24}, Thrower{6.5f, 0.07f, 28}, Thrower{9.0f, 0.035f, 33}})
    {
        std::array<f32, 3> afDistances = {};
        for (u32 i = 0; i < 3; ++i)
        {
            constexpr f64 k_afFrames[] = {1.0 / 30.0, 1.0 / 60.0, 1.0 / 100.0};
            HammerBox box(1);
            ASSERT_NO_FATAL_FAILURE(box.Begin());
            box.Play(rThrower, k_afFrames[i]);
            ASSERT_TRUE(box.IsOver());
            afDistances[i] = box.Get().GetResult(0, k_Distance);
        }
        SCOPED_TRACE(std::to_string(rThrower.m_fPerSecond) + " presses: " + std::to_string(afDistances[0]) + " " +
                     std::to_string(afDistances[1]) + " " + std::to_string(afDistances[2]));
        EXPECT_NEAR(afDistances[0], afDistances[1], 0.08f * afDistances[1]);
        EXPECT_NEAR(afDistances[2], afDistances[1], 0.08f * afDistances[1]);
        EXPECT_GT(afDistances[1], shortest);
        shortest = afDistances[1];
    }
}

TEST(Clapper, EveryThrowEndsWithItsMark)
{
    struct Case
    {
        const char* m_szName;
        Thrower m_Thrower;
        f32 m_fGoal;
        u8 m_ui8Winner;
        bool m_bMark;
        bool m_bAimed;
    };
    const Case k_aCases[] = {
        {"too late to begin", {.m_bStarts = false}, 0.0f, 0, false, false},
        {"too slow to get there", {.m_ui32Steps = 8}, 600.0f, 1, false, false},
        {"over the line", {.m_bLetsGo = false}, 600.0f, 1, true, false},
        {"onto the judge's head", {.m_bAims = false}, 600.0f, 1, true, false},
        {"goal reached", {}, 600.0f, 0, true, true},
        {"goal missed", {}, 9000.0f, 1, true, true},
    };
    for (const Case& rCase : k_aCases)
    {
        SCOPED_TRACE(rCase.m_szName);
        HammerBox box(1);
        ASSERT_NO_FATAL_FAILURE(box.Begin(rCase.m_fGoal));
        box.Play(rCase.m_Thrower);
        EXPECT_EQ(box.Game().m_EventWay.GetWinner(), rCase.m_ui8Winner);
        EXPECT_EQ(box.Get().GetResult(0, k_Distance) > 0.0f, rCase.m_bMark);
        EXPECT_EQ(box.Get().GetResult(0, k_Speed) > 0.0f, rCase.m_bMark);
        EXPECT_EQ(box.Get().GetResult(0, k_Aim) > 0.0f, rCase.m_bAimed);
    }
}

// A scene takes the hero before his last result has been read, or while the winner is cheered.
TEST(Clapper, ItsResultStandsWithoutItsHeroes)
{
    for (const bool bTold : {false, true})
    {
        HammerBox box(1);
        ASSERT_NO_FATAL_FAILURE(box.Begin());
        box.Run(0.5);
        SendMessage(box.Get(), Hammer::k_TimeUp);
        box.Run(bTold ? 1.0 : 0.1);
        EXPECT_EQ(box.IsOver(), bTold);
        box.TakeHero(0);
        EXPECT_TRUE(box.IsOver());
        EXPECT_TRUE(box.Get().HasToldWinner());
    }
}

TEST(Clapper, IsThrownByFriendsInTurnsInTheStory)
{
    constexpr f64 k_fOneThrow = 16.0, k_fCountdown = 6.0;
    HammerBox box(3, 2);
    ASSERT_NO_FATAL_FAILURE(box.Begin());
    box.Game().SetFlag(CKQ4GameManager::k_EventGame, false);
    box.Prepare(600.0f);
    for (const auto& [hero, other, eKey, eOthersKey] :
         {std::tuple(0u, 11u, Key::Space, Key::RightControl), {11u, 0u, Key::RightControl, Key::Space}})
    {
        SCOPED_TRACE("hero " + std::to_string(hero));
        box.Run(k_fCountdown);
        EXPECT_EQ(box.GetHero(hero).GetOwner(), &box.Get());
        EXPECT_EQ(box.GetHero(other).GetOwner(), nullptr);
        ASSERT_TRUE(box.IsHeard(CKSrvInput::k_EventButton));
        TapKey(eOthersKey);
        box.Run(0.5);
        EXPECT_FALSE(box.IsHeard(CKSrvInput::k_HammerSpin)) << "it isn't his turn";
        TapKey(eKey);
        box.Run(0.5);
        EXPECT_TRUE(box.IsHeard(CKSrvInput::k_HammerSpin));
        box.Play({.m_ui32Steps = 0}, HammerBox::k_fFrameTime, k_fOneThrow);
    }
}

TEST(Clapper, GivesEverythingBackWheneverItEnds)
{
    HammerBox box(3);
    box.ExpectGivesBackAt({0.0, 0.1, 1.0, 4.0, 7.0, 10.0}, // before it, counted in, whirling, gone, judged
                          [&](f64 a_fSeconds) { box.Play({}, 1.0 / 32.0, a_fSeconds); });
}

TEST(Clapper, ComesDownFromAFlatArc)
{
    HammerBox box(1);
    box.m_rDraft.m_fArcScale = 0.0f;
    ASSERT_NO_FATAL_FAILURE(box.Begin());
    box.Play({.m_bAims = false});
    EXPECT_TRUE(box.IsOver());
}
