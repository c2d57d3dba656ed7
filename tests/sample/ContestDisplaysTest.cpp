// The displays of contests, music and dance, and the crowd, as the sample world has them.

#include "contests/CKHkVarnithGameBase.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "game/CKGameMessages.h"
#include "game/hud/CKQ4InGameDDRInterface.h"
#include "game/hud/CKQ4InGameInterfaceHola.h"
#include "game/hud/CKQ4InGameSoundActivator.h"
#include "game/hud/CKQ4InGameVarnithCenter.h"
#include "levelobjects/CKHkQ4DDR.h"
#include "tests/sample/DisplayBox.h"
#include "ui/widgets/CBillboardPart2d.h"
#include "ui/widgets/CText2d.h"

namespace
{
using Centre = CKQ4InGameVarnithCenter;
using Notes = CKQ4InGameSoundActivator;
using Crowd = CKQ4InGameInterfaceHola;

class Contest : public CKClass<Contest, CKHkVarnithGameBase, 2, 1000>
{
public:
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload&) override
    {
        m_aui16Heard.push_back(a_ui16Message);
        return k_Handled;
    }
    f32 GetResult(u32, u32) const override { return 0.0f; }
    bool IsFinished() const override { return m_bFinished; }

    std::vector<u16> m_aui16Heard;
    bool m_bFinished = true;
};

class Dance : public CKClass<Dance, CKHkQ4DDR, 2, 1001>
{
public:
    void OnDanceStart() override { m_bRuns = true; }
    void OnDanceEnd() override { ++m_ui32Missed; }

    bool m_bRuns = false;
    u32 m_ui32Missed = 0;
};

class ContestDisplays : public DisplayBox
{
protected:
    // The texts that are read, one after the other, until the contest hears something or the time is over.
    std::vector<std::u16string> ReadMessages(f32 a_fSeconds)
    {
        std::vector<std::u16string> asRead;
        for (f32 time = 0.0f; time < a_fSeconds && m_Contest.m_aui16Heard.empty(); time += 0.05f)
        {
            const auto* pCentre = Game().GetHud<Centre>(Display::k_EventCentre);
            if (pCentre && pCentre->IsMessageShown())
                if (const std::u16string& rsText = Read(*pCentre, Centre::k_MessageText);
                    asRead.empty() || asRead.back() != rsText)
                    asRead.push_back(rsText);
            Wait(0.05f);
        }
        return asRead;
    }

    Contest m_Contest;
};
} // namespace

TEST_F(ContestDisplays, MessagesLeadTheContestOnWithAndWithoutThem)
{
    Start();
    const struct
    {
        std::function<void()> m_Show;
        std::vector<std::u16string> m_asRead;
        std::vector<u16> m_aui16Answers;
    } aCases[] = {
        {[&] { Game().StartEventCountdown(m_Contest); }, {u"Ready?", u"Steady..."}, {Contest::k_Begin}},
        {[&] { Game().ShowEventAttemptCount(2, 3, m_Contest); }, {u"Attempt 2/3"}, {Contest::k_NextAttempt}},
        {[&] { Game().ShowFalseStartMessage(m_Contest); }, {u"False start!"}, {}},
        {[&] { Game().ShowEventFoulMessage(m_Contest); }, {u"Foul!"}, {}},
    };
    for (const bool bDisplay : {true, false})
    {
        for (const auto& rCase : aCases)
        {
            m_Contest.m_aui16Heard.clear();
            rCase.m_Show();
            EXPECT_EQ(ReadMessages(3.0f), bDisplay ? rCase.m_asRead : std::vector<std::u16string>());
            EXPECT_EQ(m_Contest.m_aui16Heard, rCase.m_aui16Answers);
            Wait(1.5f);
            EXPECT_FALSE(bDisplay && Get<Centre>(Display::k_EventCentre).IsMessageShown()) << "it has gone by itself";
        }
        m_Contest.m_bFinished = false;
        Game().m_EventWay.Begin();
        Wait(0.2f);
        ASSERT_TRUE(Game().m_EventWay.IsPlaying());
        Game().ShowEventWinner(0);
        Wait(4.0f);
        EXPECT_TRUE(Game().m_EventWay.IsPlaying()) << "somebody still speaks";
        m_Contest.m_bFinished = true;
        Wait(0.1f);
        EXPECT_FALSE(Game().m_EventWay.IsPlaying());
        Game().m_Screens.m_apDisplays = {};
    }
}

TEST_F(ContestDisplays, TheClockWarnsAndEndsTheContest)
{
    Start();
    Centre& rCentre = Get<Centre>(Display::k_EventCentre);
    const CText2d& rText = *rCentre.GetBoundObject<CText2d>(Centre::k_TimerText);
    Game().StartEventCountdown(m_Contest);
    Game().HideEventMessage();
    Game().StartEventTimer(rCentre.m_fTimerWarning + 0.5f);
    Wait(0.3f);
    EXPECT_EQ(rText.GetString(), u"10");
    EXPECT_EQ(rText.m_Color.b, rCentre.m_TimerColor.b);
    Wait(0.4f);
    EXPECT_EQ(rText.GetString(), u"9");
    EXPECT_EQ(rText.m_Color.b, rCentre.m_TimerWarningColor.b);
    Game().HideEventTimer();
    Wait(0.1f);
    EXPECT_FALSE(rText.IsDrawn());
    Wait(9.0f);
    EXPECT_TRUE(m_Contest.m_aui16Heard.empty());
    Wait(1.0f);
    EXPECT_EQ(m_Contest.m_aui16Heard, std::vector<u16>{Contest::k_TimeUp});

    Game().StartEventStopwatch();
    Wait(1.0f);
    EXPECT_TRUE(rText.IsDrawn());
    EXPECT_EQ(rText.GetString().size(), 5u); // milliseconds, too
    EXPECT_NEAR(Game().StopEventTimer(), 1.0f, 0.05f);
}

// --- Notes

TEST(NoteRow, GrowsTowardsItsMiddleAndFadesAtItsEnds)
{
    Notes notes;
    notes.m_fFarScale = 0.5f;
    notes.m_fNearScale = 1.0f;
    notes.m_fCentreScale = 2.0f;
    notes.m_fNoteSpacing = 10.0f;
    notes.m_fNearGap = 1.0f;
    notes.m_fCentreGap = 3.0f;
    notes.m_ui8DimAlpha = 55;
    const struct
    {
        f32 m_fFromMiddle;
        bool m_bPlayed;
        f32 m_fPlace;
        f32 m_fScale;
        u8 m_ui8Alpha;
    } k_aCases[] = {
        {0.0f, false, 0.0f, 2.0f, 255},   {1.0f, false, 14.0f, 1.0f, 255},  {2.0f, false, 25.0f, 0.5f, 255},
        {3.0f, false, 35.0f, 0.5f, 255},  {4.0f, false, 45.0f, 0.5f, 127},  {5.0f, false, 55.0f, 0.5f, 0},
        {-1.0f, true, -14.0f, 1.0f, 55},  {-5.0f, true, -55.0f, 0.5f, 0},   {0.5f, false, 7.0f, 1.5f, 255},
        {-0.5f, false, -7.0f, 1.5f, 155}, {1.5f, false, 19.5f, 0.75f, 255}, // between two notes
    };
    for (const auto& rCase : k_aCases)
    {
        const Notes::NoteLook look = notes.GetLook(rCase.m_fFromMiddle, rCase.m_bPlayed);
        EXPECT_FLOAT_EQ(look.m_fPlace, rCase.m_fPlace) << rCase.m_fFromMiddle;
        EXPECT_FLOAT_EQ(look.m_fScale, rCase.m_fScale) << rCase.m_fFromMiddle;
        EXPECT_EQ(look.m_ui8Alpha, rCase.m_ui8Alpha) << rCase.m_fFromMiddle;
    }
}

TEST_F(ContestDisplays, AMelodyScrollsWithThePlayerAndBack)
{
    Start();
    const Notes& rNotes = Get<Notes>(Display::k_EventSoundActivatorLeft);
    const auto getPicture = [&](u32 a_ui32Icon) -> const gfx::Texture*
    {
        auto* pIcon = rNotes.GetBoundObject<CWidget2dBase>(a_ui32Icon);
        return pIcon->IsDrawn() ? pIcon->GetPicture()->GetTexture() : nullptr;
    };
    const auto isNote = [&](u32 a_ui32Icon, u32 a_ui32Kind)
    { return getPicture(a_ui32Icon) == rNotes.m_apNoteTextures[a_ui32Kind].Get(); };
    std::vector<u8> aui8Notes(40, 1); // only 32 of them count
    aui8Notes[0] = 0;
    aui8Notes[31] = 3;
    Game().SetNoteSequence(0, aui8Notes);
    Wait(0.5f);
    EXPECT_TRUE(isNote(Notes::k_CentreNote, 0));
    EXPECT_TRUE(isNote(Notes::k_CentreNote + 1, 1));
    EXPECT_FALSE(getPicture(Notes::k_CentreNote - 1)) << "there is nothing before";
    Game().SetNoteProgress(0, 99);
    Wait(12.0f);
    EXPECT_TRUE(isNote(Notes::k_CentreNote, 3));
    EXPECT_FALSE(getPicture(Notes::k_CentreNote + 1));
    Game().EndNoteSequence(0);
    EXPECT_TRUE(Game().IsNoteSequenceEnded(0));
    Wait(4.0f);
    EXPECT_FALSE(Game().IsNoteSequenceEnded(0));
    EXPECT_TRUE(isNote(Notes::k_CentreNote, 0));
    Game().HideNoteSequence(0);
    Wait(0.5f);
    EXPECT_FALSE(getPicture(Notes::k_CentreNote));
}

// --- Dance

TEST_F(ContestDisplays, ArrowsWaitForTheirAnswersInARing)
{
    Start();
    Dance dance;
    dance.m_afRatingLimits = {0.1f, 0.1f, 0.1f, 0.5f};
    auto& rLane = Get<CKQ4InGameDDRLeftInterface>(Display::k_DanceLeft);
    EXPECT_FALSE(rLane.SpawnArrow(1)) << "nobody dances yet";
    CKQ4InGameDDRRightInterface().SetArrowsHidden(true); // nothing to hide them in
    rLane.Start(dance);
    rLane.SetTempo(2.0f);
    Wait(0.5f);
    EXPECT_TRUE(dance.m_bRuns);
    EXPECT_EQ(rLane.GetOldestArrowTime(), -1.0f);
    for (u32 i = 0; i < 12; ++i) // two more than there is room for
    {
        EXPECT_EQ(rLane.SpawnArrow(u8(i % 4)), i == 9) << i;
        Wait(0.1f);
    }
    EXPECT_EQ(rLane.GetOldestArrowDirection(), 2);
    EXPECT_NEAR(rLane.GetOldestArrowTime(), 1.0f, 0.2f);
    rLane.DropOldestArrow();
    rLane.MarkMiss();
    EXPECT_EQ(rLane.GetOldestArrowDirection(), 3);
    EXPECT_EQ(dance.m_ui32Missed, 0u);
    Wait(4.0f);
    EXPECT_EQ(dance.m_ui32Missed, 9u) << "they have passed unanswered";
    EXPECT_EQ(rLane.GetOldestArrowTime(), -1.0f);
    rLane.SetScore(12);
    EXPECT_EQ(Read(rLane, CKQ4InGameDDRInterface::k_ScoreText), u"12");
    rLane.Stop();
    EXPECT_FALSE(rLane.SpawnArrow(1));
}

// --- The crowd

TEST_F(ContestDisplays, EachWaveComesFromItsSidesAndEnds)
{
    Start();
    Crowd& rCrowd = Get<Crowd>(Display::k_Hola);
    const auto getSides = [&]
    {
        std::array<bool, Crowd::k_SideCount> abSides = {};
        for (u32 side = 0; side < Crowd::k_SideCount; ++side)
            for (const CWidget2dBase* pSpectator : rCrowd.m_aapSpectators[side])
                abSides[side] |= pSpectator->IsDrawn();
        return abSides;
    };
    using Sides = std::array<bool, Crowd::k_SideCount>;
    constexpr Sides k_aSides[] = {{}, {0, 1, 0, 0}, {0, 0, 1, 1}, {1, 1, 0, 0}, {1, 1, 1, 1}};
    for (u32 wave = 0; wave < Crowd::k_WaveCount; ++wave)
    {
        SendMessage(Game(), k_MsgStartCrowdWave, wave);
        Sides seen = {};
        f32 time = 0.0f;
        for (; time < 20.0f && rCrowd.IsWaving(); time += 0.05f)
        {
            const Sides sides = getSides();
            for (u32 side = 0; side < Crowd::k_SideCount; ++side)
                seen[side] |= sides[side];
            Wait(0.05f);
        }
        EXPECT_TRUE(wave == Crowd::k_Single || seen == k_aSides[wave]) << wave;
        EXPECT_TRUE(time > 1.0f && time < 12.0f) << wave << " takes " << time;
        EXPECT_EQ(getSides(), Sides());
    }
    rCrowd.m_aapSpectators[Crowd::k_Left].clear(); // the wave passes them
    rCrowd.ResetLayout();
    rCrowd.StartWave(Crowd::k_Around);
    Wait(10.0f);
    EXPECT_FALSE(rCrowd.IsWaving());
    rCrowd.StartWave(99);
    EXPECT_FALSE(rCrowd.IsWaving());
}
