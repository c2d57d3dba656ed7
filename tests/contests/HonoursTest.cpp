// What comes after a contest: its winner is honoured, and after a series once more.

#include "contests/CKHkHonours.h"
#include "contests/CKHkVarnithGameJump.h"
#include "contests/CKHkVarnithGameRope.h"
#include "tests/contests/ContestBox.h"

namespace
{
using Rope = CKHkVarnithGameRope;

void AddHonours(CKLevelDraft& a_rDraft, CKHkVarnithGameBase& a_rContest)
{
    auto& rHonours = *a_rDraft.AddMeca<CKHkHonours>();
    rHonours.m_pContest = &a_rContest;
    rHonours.m_avPlaces = {CKVector3{1, 0, 1}, CKVector3{-1, 0, 1}};
    rHonours.m_vFacing = {0, 0, 1};
    rHonours.m_View.m_pCamera = a_rDraft.New<CKCamera>();
}

class LeapBox : public ContestBox<CKHkVarnithGameJump>
{
public:
    explicit LeapBox(u32 a_ui32Players) : ContestBox(a_ui32Players)
    {
        m_rDraft.m_ui8Attempts = 1;
        AddHonours(m_Draft, m_rDraft);
        m_rManager.m_Contests.m_apEvents[CKHkVarnithGameBase::k_Jump] = &m_rDraft;
    }
    bool IsSeen(u32 a_ui32Hero) { return !GetHero(a_ui32Hero).m_pNode->IsHidden(); }
};

class HonoursBox : public ContestBox<Rope>
{
public:
    HonoursBox() : ContestBox(2)
    {
        AddHonours(m_Draft, m_rDraft);
        m_rManager.m_Contests.m_apEvents[Rope::k_Rope] = &m_rDraft;
    }
    CKHkHonours& GetHonours()
    {
        for (CKHkMecaBase* pMeca : CKGrpMecaBase::Get()->m_apActiveMecas)
            if (auto* pHonours = CastTo<CKHkHonours>(pMeca))
                m_pHonours = pHonours;
        return *m_pHonours;
    }
    bool HasHeroes() { return GetHero(0).GetOwner() == &GetHonours() && GetHero(1).GetOwner() == &GetHonours(); }
    void EndContest()
    {
        Run(0.2);
        SendMessage(Get(), Rope::k_TimeUp);
        Run(f64(GetHonours().m_fContestsEnd) + 0.2);
    }

private:
    CKHkHonours* m_pHonours = nullptr;
};
} // namespace

TEST(Honours, BothStandThereUntilSomethingElseComes)
{
    for (const f64 frame : {1.0 / 15.0, 1.0 / 144.0})
    {
        HonoursBox box;
        ASSERT_NO_FATAL_FAILURE(box.Begin());
        box.EndContest();
        EXPECT_TRUE(box.HasHeroes());
        EXPECT_FALSE(box.Get().IsFinished()) << "he is still cheering";
        EXPECT_NEAR(box.GetHero(1).GetPosition().x, -1.0f, 0.01f);
        box.Run(f64(box.GetHonours().m_fSeconds) + 0.1, frame);
        EXPECT_TRUE(box.Get().IsFinished());
        EXPECT_TRUE(box.HasHeroes()) << "behind the pages";
        box.Prepare();
        box.Run(0.1);
        EXPECT_EQ(box.GetHero(0).GetOwner(), &box.Get());
    }
}

TEST(Honours, ShowOnlyWhoHasCompeted)
{
    constexpr f64 k_fMost = 60.0, k_fStride = 0.15;
    for (const u32 players : {1, 2})
    {
        SCOPED_TRACE(players);
        LeapBox box(players);
        ASSERT_NO_FATAL_FAILURE(box.Begin());
        for (f64 time = 0.0; time < k_fMost && !box.IsOver(); time += k_fStride) // over the line
        {
            TapKey(platform::Key::F);
            TapKey(platform::Key::RightShift);
            box.Run(k_fStride);
        }
        ASSERT_TRUE(box.IsOver());
        box.Run(1.5);
        EXPECT_TRUE(box.IsSeen(0));
        EXPECT_EQ(box.IsSeen(1), players == 2);
        EXPECT_NEAR(box.GetHero(0).GetPosition().x, players == 2 ? 1.0f : 0.0f, 0.01f);
        box.Loop().OnLevelStop();
        EXPECT_TRUE(box.IsSeen(1));
    }
}

TEST(Honours, ASeriesEndsByItselfOrWhenSomebodyHasSeenEnough)
{
    for (const bool bPresses : {false, true})
    {
        HonoursBox box;
        ASSERT_NO_FATAL_FAILURE(box.Begin());
        box.EndContest();
        box.Run(5.0);
        SendMessage(box.GetHonours(), CKHkHonours::k_HonourSeries, 1);
        box.Run(1.0);
        EXPECT_FALSE(box.Get().IsFinished());
        if (bPresses)
            TapKey(platform::Key::Space);
        box.Run(0.2);
        EXPECT_EQ(box.Get().IsFinished(), bPresses);
        box.Run(f64(box.GetHonours().m_fSeriesSeconds));
        EXPECT_TRUE(box.Get().IsFinished());
    }
}

TEST(Honours, GiveEverythingBackWheneverTheyEnd)
{
    HonoursBox box;
    box.ExpectGivesBackAt({0.1}, [&](f64) { box.EndContest(); });
}
