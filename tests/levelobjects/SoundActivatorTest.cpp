// What a melody asks for, without the enemies who carry its notes.

#include "authoring/Scripts.h"
#include "core/CKMessage.h"
#include "engine/CKGrpStorage.h"
#include "engine/CKMessages.h"
#include "levelobjects/CKHkQ4SoundActivator.h"
#include "tests/levelobjects/Range.h"
#include "tests/mechanisms/MecaMeadow.h"

#include <gtest/gtest.h>

namespace
{
using Organ = CKHkQ4SoundActivator;

class Listener : public CKMelodyListener
{
public:
    void OnNoteHit(Organ&) override { ++m_ui32Hits; }
    void OnNoteMissed(Organ&) override { ++m_ui32Misses; }
    void OnSequenceCompleted(Organ&) override { ++m_ui32Melodies; }

    u32 m_ui32Hits = 0;
    u32 m_ui32Misses = 0;
    u32 m_ui32Melodies = 0;
};

class SoundActivatorTest : public testing::Test
{
protected:
    SoundActivatorTest()
    {
        Organ& rOrgan = *m_Range.m_Draft.New<Organ>();
        m_Range.m_Draft.NewGroup<CKGrpStorage>()->AddMember(&rOrgan);
        rOrgan.m_pNode = m_Range.MakeNodes(1).front();
        rOrgan.m_aMelodies = {{{1, 5, 9}, {0.2f, 0.2f, 0.2f}}, {{16, 4}, {0.2f, 0.2f}}};
        rOrgan.m_ui8MelodiesToWin = 2;
        rOrgan.m_fRearmDelay = 0.1f;
        Scripts scripts(m_Range.m_Draft);
        CKTriggerDomain& rDomain = scripts.AddDomain();
        CKIntegerCounter &rEnds = scripts.AddCounter(0, 100), &rSolved = scripts.AddCounter(0, 100);
        scripts.AddTrigger(rDomain).When(rOrgan.m_EndEvents).Send(rEnds, CKCounterBase::k_MsgAdd, 1);
        scripts.AddTrigger(rDomain).When(rOrgan.m_SolvedEvents).Send(rSolved, CKCounterBase::k_MsgAdd, 1);
        m_Range.Start();
        m_Range.Play(0.1);
    }

    template <class T>
    static T& Get(std::size_t a_Index = 0)
    {
        return static_cast<T&>(
            *Pages().m_pLoadingManager->GetObjectsOfFile(T::k_FullClassId, CKLevelFile::Level)[a_Index]);
    }
    static i32 CountEnds() { return Get<CKIntegerCounter>(0).GetValue(); }
    static i32 CountSolved() { return Get<CKIntegerCounter>(1).GetValue(); }
    void Strike(u32 a_ui32Group)
    {
        Get<Organ>().OnNoteInput(a_ui32Group, false, {}, &m_Range.GetHero());
        m_Range.Play(1.2); // his movement
    }
    void PlayMelody()
    {
        for (u32 i = 0; i < 10 && Get<Organ>().GetCurrentGroup() < Organ::k_ui32Groups; ++i)
            Strike(Get<Organ>().GetCurrentGroup());
        m_Range.Play(3.0); // it plays along
    }

    Range m_Range;
};
} // namespace

TEST_F(SoundActivatorTest, IsSolvedByAsManyMelodiesAsItWants)
{
    Organ& rOrgan = Get<Organ>();
    SendMessage(rOrgan, k_MsgSwitchOn);
    m_Range.Play(0.2);
    Strike(0);
    Strike(3); // wrong
    EXPECT_EQ(rOrgan.GetCurrentGroup(), 0u) << "all of it again";
    PlayMelody();
    EXPECT_EQ(rOrgan.GetCurrentGroup(), 3u) << "the next one";
    SendMessage(rOrgan, k_MsgSetStart); // given up
    m_Range.Play(0.2);
    EXPECT_FALSE(rOrgan.IsRunning());
    EXPECT_EQ(CountEnds(), 1);
    SendMessage(rOrgan, k_MsgSwitchOn);
    m_Range.Play(0.2);
    PlayMelody();
    EXPECT_FALSE(rOrgan.IsRunning()) << "the first one still counts";
    EXPECT_EQ(CountSolved(), 1);
}

TEST_F(SoundActivatorTest, CanBeGivenUpWhileItListens)
{
    Organ& rOrgan = Get<Organ>();
    SendMessage(rOrgan, k_MsgSwitchOn);
    for (const bool bListens : {false, true})
    {
        SendMessage(rOrgan, k_MsgSetStart);
        m_Range.Play(0.2);
        EXPECT_EQ(rOrgan.IsRunning(), !bListens);
        EXPECT_EQ(CountEnds(), bListens);
    }
    SendMessage(rOrgan, k_MsgSwitchOn);
    m_Range.Loop().OnLevelRestart();
    EXPECT_FALSE(rOrgan.IsRunning());
}

TEST_F(SoundActivatorTest, TellsAContestHowItsHeroDoes)
{
    Organ& rOrgan = Get<Organ>();
    Listener listener;
    rOrgan.m_ui8MissPenalty = 1;
    rOrgan.StartSequence(&listener, &m_Range.GetHero());
    m_Range.Play(0.1);
    Strike(0);
    Strike(1);
    Strike(0);
    EXPECT_EQ(listener.m_ui32Misses, 1u);
    EXPECT_EQ(rOrgan.GetCurrentGroup(), 1u) << "one note back";
    PlayMelody();
    EXPECT_EQ(listener.m_ui32Hits, 4u);
    EXPECT_EQ(listener.m_ui32Melodies, 1u);
    rOrgan.GiveUp();
    EXPECT_FALSE(rOrgan.IsRunning());
}

TEST(SoundActivator, EitherOfTwoPlayersWhoStandThereMayBegin)
{
    MecaMeadow box;
    box.Add<Organ>({}).m_aMelodies = {{{1}, {0.2f}}};
    for (const u32 i : {0u, 1u})
        box.GiveClips(i);
    box.Open();
    CKQ4GameManager::Get()->SetPlayerCount(2);
    for (const platform::Key eKey : {platform::Key::F, platform::Key::RightShift})
    {
        box.Get<Organ>().GiveUp();
        for (const u32 i : {0u, 1u})
            box.GetHero(i).PlaceAt({f32(i) - 0.5f, 0, 1.0f}, {0, 0, -1});
        box.Wait(1.0f);
        ASSERT_FALSE(box.Get<Organ>().IsRunning());
        TapKey(eKey);
        box.Wait(0.1f);
        EXPECT_TRUE(box.Get<Organ>().IsRunning()) << i32(eKey);
    }
}
