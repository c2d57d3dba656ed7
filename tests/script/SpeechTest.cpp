#include "audio/CKStreamObject.h"
#include "core/CKClock.h"
#include "core/CKMessage.h"
#include "engine/CKCoreManager.h"
#include "input/CKInput.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "tests/script/SpeechBox.h"
#include "tests/support/AllocationCount.h"

#include <set>

using SpeechTest = SpeechBox;
using platform::Key;

static SpokenLine Line(const Person& a_rWho, std::u16string a_sEnglish, std::u16string a_sFrench = u"")
{
    return {a_rWho, {a_sEnglish, a_sFrench.empty() ? a_sEnglish : a_sFrench}, 0.2f};
}

TEST_F(SpeechTest, TextAndVoiceFollowEachOther)
{
    Add({Line(k_Low, u"onetwothree"), Line(k_High, u"fourfivesix")});
    Play();
    ASSERT_TRUE(Ask(0));
    EXPECT_FALSE(Ask(0)) << "it speaks already";
    Wait(0.1);
    EXPECT_EQ(Look(), "low: onetwothree");
    Service().SetSubtitlesEnabled(false);
    EXPECT_EQ(Look(), "low: ");
    Service().SetSubtitlesEnabled(true);
    EXPECT_EQ(Look(), "low: onetwothree");
    Wait(0.9);
    EXPECT_EQ(Look(), "high: fourfivesix");

    Pages().m_pGameManager->FreezeWorld(); // in the middle of a word
    Wait(0.1);
    EXPECT_EQ(Look(), "-: ");
    Wait(5.0);
    Pages().m_pGameManager->UnfreezeWorld();
    Wait(0.05);
    EXPECT_EQ(Look(), "high: fourfivesix");
    Wait(0.5);
    EXPECT_EQ(Look(), "high: fourfivesix");
    Wait(0.6);
    EXPECT_EQ(Look(), "-: ");
    EXPECT_EQ(Service().GetCurrent(), nullptr);
}

TEST_F(SpeechTest, APressSkipsALineOrPausesButNotBoth)
{
    SpeechRules rules;
    Add({Line(k_Low, u"onetwothree"), Line(k_High, u"fourfivesix")}, rules);
    rules.m_ui32Flags |= CKSekens::k_Skippable;
    Add({Line(k_Low, u"onetwothree"), Line(k_High, u"fourfivesix"), Line(k_Low, u"seven")}, rules);
    Play();
    const auto press = [&] // answers whether the game hears of it
    {
        PressKey(Key::Escape);
        m_Engine->StepFrame();
        const bool bLeft = Pages().m_pInput->GetControl(GameAction::k_Pause, 0).m_ui8State == 255;
        ReleaseKey(Key::Escape);
        return bLeft;
    };
    Ask(0);
    Wait(0.3);
    EXPECT_TRUE(press());
    EXPECT_EQ(Look(), "low: onetwothree");

    Ask(1);
    Wait(0.3);
    PressKey(Key::D);
    Wait(0.1);
    EXPECT_FALSE(press());
    EXPECT_TRUE(Pages().m_pInput->GetControl(GameAction::k_Right, 0).IsDown()) << "a held key stays held";
    ReleaseKey(Key::D);
    Wait(0.1);
    EXPECT_EQ(Look(), "high: fourfivesix");
    Wait(0.6);
    EXPECT_EQ(Look(), "high: fourfivesix") << "all of it";
    Wait(0.4);
    EXPECT_EQ(Look(), "low: seven");
    EXPECT_FALSE(press());
    Wait(0.2);
    EXPECT_EQ(Look(), "-: ");
    EXPECT_TRUE(press());
}

TEST_F(SpeechTest, ALineThatWaitsForAPressKeepsItsText)
{
    SpokenLine patient = Line(k_Low, u"press");
    patient.m_fPause = SpokenLine::k_fUntilPressed;
    Add({patient, Line(k_High, u"go")});
    Play();
    Ask(0);
    Wait(3.0);
    EXPECT_EQ(Look(), "-: press");
    TapKey(Key::Escape);
    Wait(0.06);
    EXPECT_EQ(Look(), "high: go");
}

TEST_F(SpeechTest, AnotherLanguageBeginsTheLineAnew)
{
    Add({Line(k_Low, u"one", u"un"), Line(k_High, u"twotwotwo", u"deuxdeuxdeuxdeux")});
    Play();
    Ask(0);
    Wait(0.9);
    EXPECT_EQ(Look(), "high: twotwotwo");
    Pages().m_pGameManager->FreezeWorld();
    Pages().m_pCoreManager->SetLanguage(1, 0);
    Wait(0.1);
    EXPECT_EQ(Look(), "-: ");
    Pages().m_pGameManager->UnfreezeWorld();
    Wait(0.1);
    EXPECT_EQ(Look(), "high: deuxdeuxdeuxdeux");
    Wait(1.2);
    EXPECT_EQ(Look(), "high: deuxdeuxdeuxdeux");
    Wait(0.4);
    EXPECT_EQ(Look(), "-: ");
}

TEST_F(SpeechTest, WhoSpeaks)
{
    SpeechRules firm = {.m_ui32Flags = 0};
    enum
    {
        Chatter,
        Firm,
        OtherFirm,
        Shy,
        Rare,
        Once,
        Background
    };
    Add({Line(k_Mute, u"chatter"), Line(k_Mute, u"more")});
    Add({Line(k_Mute, u"firm"), Line(k_Mute, u"again")}, firm);
    Add({Line(k_Mute, u"other")}, firm);
    Add({Line(k_Mute, u"shy")}, {.m_fSilence = 1.0f});
    Add({Line(k_Mute, u"rare")}, {.m_fCoolDown = 2.0f});
    Add({Line(k_Mute, u"once")}, {.m_szOnce = "once"});
    Add({Line(k_Mute, u"behind")}, {.m_ui32Flags = CKSekens::k_Background});
    Play();
    const struct
    {
        const char* m_szWhat;
        std::vector<std::pair<u32, bool>> m_aRequests; // and whether they are taken
        const char* m_szSaid;                          // by and by
    } aCases[] = {
        {"who may be interrupted is", {{Chatter, true}, {Firm, true}}, "firm again "},
        {"who may not makes others wait", {{Firm, true}, {Chatter, true}}, "firm again chatter more "},
        {"the last one asked waits", {{Firm, true}, {Chatter, true}, {OtherFirm, true}}, "firm again other "},
        {"but not before a firm one", {{Firm, true}, {OtherFirm, true}, {Chatter, false}}, "firm again other "},
        {"silence", {{Chatter, true}, {Shy, false}}, "chatter more "},
        {"after silence", {{Shy, true}}, "shy "},
        {"cool-down", {{Rare, true}, {Chatter, true}, {Rare, false}}, "chatter more "},
        {"once", {{Once, true}}, "once "},
        {"no more", {{Once, false}}, ""},
        {"the background waits", {{Background, true}, {Chatter, true}}, "chatter more behind "},
    };
    for (const auto& rCase : aCases)
    {
        for (const auto& [ui32Number, bTaken] : rCase.m_aRequests)
            EXPECT_EQ(Ask(ui32Number), bTaken) << rCase.m_szWhat;
        std::string sSaid, sLast;
        for (u32 i = 0; i < 128; ++i)
        {
            m_Engine->StepFrame();
            if (const std::string sText = Read(); sText != sLast && !(sLast = sText).empty())
                sSaid += sText + ' ';
        }
        EXPECT_EQ(sSaid, rCase.m_szSaid) << rCase.m_szWhat;
    }
}

TEST_F(SpeechTest, WhoeverFollowsOneThatWasCutSpeaksToHisEnd)
{
    Add({Line(k_Mute, u"firm"), Line(k_Mute, u"never")}, {.m_ui32Flags = 0});
    Add({Line(k_Mute, u"behind"), Line(k_Mute, u"him")}, {.m_ui32Flags = CKSekens::k_Background});
    Play();
    Ask(0);
    Ask(1);
    Wait(0.1);
    Service().StopAtEndOfLine(&Get(0));
    std::set<std::string> sRead;
    for (u32 i = 0; i < 64; ++i)
    {
        m_Engine->StepFrame();
        sRead.insert(Read());
    }
    EXPECT_EQ(sRead, (std::set<std::string>{"", "behind", "firm", "him"}));
}

// As scenes do it when they begin.
TEST_F(SpeechTest, WhoeverIsHushedHasSpoken)
{
    SpokenLine hint = Line(k_Mute, u"hint");
    hint.m_fPause = 1.0f;
    Add({hint}, {.m_szOnce = "once"});
    Play();
    EXPECT_TRUE(Ask(0));
    Wait(0.3);
    EXPECT_EQ(Read(), "hint");
    SendMessage(Service(), CKSrvSekensor::k_MessageStop);
    Wait(2.0);
    EXPECT_EQ(Read(), "");
    EXPECT_FALSE(Ask(0));
}

TEST_F(SpeechTest, WhoWaitsTooLongIsForgotten)
{
    SpokenLine endless = Line(k_Mute, u"endless");
    endless.m_fPause = SpokenLine::k_fUntilPressed;
    Add({endless}, {.m_ui32Flags = 0});
    Add({Line(k_Mute, u"chatter")});
    Add({Line(k_Mute, u"firm")}, {.m_ui32Flags = 0});
    Play();
    const f32 patience = Service().m_fPatience;
    const f32 longPatience = Service().m_fLongPatience;
    ASSERT_GT(longPatience, patience);
    Ask(0);
    Ask(1);
    Wait(patience - 0.1);
    EXPECT_EQ(Service().GetQueued(), &Get(1));
    Wait(0.2);
    EXPECT_EQ(Service().GetQueued(), nullptr);
    Ask(2);
    Wait(longPatience - 0.1);
    EXPECT_EQ(Service().GetQueued(), &Get(2));
    EXPECT_TRUE(Service().StopAtEndOfLine(&Get(0)));
    EXPECT_TRUE(Get(0).IsCurrent());
    EXPECT_EQ(SendMessage(Service(), CKSrvSekensor::k_MessageStop), 0);
    EXPECT_TRUE(Get(0).IsIdle() && Get(2).IsIdle());
}

TEST_F(SpeechTest, EveryStartTakesAnotherRun)
{
    for (const CKSekens::Choice eChoice : {CKSekens::k_InOrder, CKSekens::k_Shuffled, CKSekens::k_Random})
        m_rLevel.m_Speech.Add(
            {{Line(k_Mute, u"a"), {}}, {Line(k_Mute, u"b")}, {Line(k_Mute, u"c")}, {{}, Line(k_Mute, u"d")}},
            {.m_eChoice = eChoice});
    Play();
    const auto hear = [&](u32 a_ui32Number)
    {
        Ask(a_ui32Number);
        m_Engine->StepFrame();
        const std::string sText = Read();
        Service().Stop(&Get(a_ui32Number));
        return sText;
    };
    std::string sInOrder;
    for (u32 i = 0; i < 7; ++i)
        sInOrder += hear(0);
    EXPECT_EQ(sInOrder, "abcabca");
    for (u32 i = 0; i < 5; ++i)
        EXPECT_EQ((std::set{hear(1), hear(1), hear(1)}), (std::set<std::string>{"a", "b", "c"}));
    std::set<std::string> heard;
    u32 ui32Repeats = 0;
    std::string sLast;
    for (u32 i = 0; i < 30; ++i)
    {
        const std::string sNow = hear(2);
        ui32Repeats += sNow == std::exchange(sLast, sNow);
        heard.insert(sNow);
    }
    EXPECT_EQ(heard.size(), 3u);
    EXPECT_GT(ui32Repeats, 0u);
}

TEST_F(SpeechTest, MarkersTellHowFarItIs)
{
    Add({Line(k_Mute, u"one"), {}, Line(k_Mute, u"two"), {}});
    Play();
    const auto& raElements = Get(0).m_apElements;
    const auto getDone = [&]
    {
        std::string sDone;
        for (const CKSekensElementBase* pElement : raElements)
            sDone += pElement->m_bDone ? 'x' : '.';
        return sDone;
    };
    Ask(0);
    Wait(0.1);
    EXPECT_EQ(getDone(), "....");
    Wait(0.2);
    EXPECT_EQ(Read(), "two");
    EXPECT_EQ(getDone(), "xx..");
    Wait(0.2);
    EXPECT_EQ(getDone(), "....");
    EXPECT_TRUE(Get(0).IsIdle()) << "only a marker was left";
}

TEST_F(SpeechTest, MissingVoicesAndTimingsHoldNobodyUp)
{
    Add({Line(k_Low, u"one"), Line(k_High, u"two")});
    Add({Line(k_Low, u"one"), Line(k_High, u"two")});
    Play();
    std::filesystem::remove(m_Data.m_Path / "LVL001/SPEECH/0_WIN0.rws");
    Ask(1);
    Wait(0.2);
    EXPECT_EQ(Look(), "-: one");
    Wait(0.4);
    EXPECT_EQ(Look(), "-: two");
    Wait(4.0);
    EXPECT_TRUE(Get(1).IsIdle());

    CKSekensTiming& rTiming = Get(0).m_Timing;
    rTiming.m_afDurations.resize(1);
    rTiming.m_afVolumes.resize(1);
    rTiming.m_aui8Clips.resize(1);
    Ask(0);
    Wait(1.5);
    EXPECT_TRUE(Get(0).IsIdle());
}

TEST_F(SpeechTest, RestartsLeaveSilenceAndTheMusicAsItWas)
{
    Add({Line(k_High, u"along,longline"), Line(k_Low, u"another")});
    m_World->AddStream("MUSIC.rws", Hum<480>(u"0123456789"));
    Play();
    CKStreamWave wave;
    wave.SetFileName("MUSIC.rws");
    CKStreamObject music;
    music.m_pWave = &wave;
    music.m_bLoop = true;
    music.Play(*Pages().m_pSoundManager->m_StreamManager.FindGroup("Musics"), false);
    Wait(0.2);
    Wait(0.2);
    const f32 full = m_fLoudest;

    Pages().m_pSoundManager->m_StreamManager.FindGroup("Speech")->SetVolume(0.0f);
    Ask(0);
    Wait(0.7);
    Wait(0.2);
    EXPECT_NEAR(m_fLoudest, 0.8f * full, 0.01f);
    EXPECT_NE(Read(), "");
    Pages().m_pGameManager->RestartAtSector(CKLevel::k_i32NoSector);
    Pages().m_pSoundManager->m_StreamManager.FindGroup("Speech")->SetVolume(1.0f);
    Wait(0.7);
    EXPECT_EQ(Look(), "low: ");
    EXPECT_NEAR(m_fLoudest, full, 0.01f);
    music.Stop(false);

    Ask(0);
    Wait(0.2);
    EXPECT_EQ(Look(), "high: along,longline");
    Pages().m_pGameManager->RequestLevel(1);
    Wait(0.1);
    EXPECT_EQ(Look(), "-: ");
    EXPECT_TRUE(Ask(0));
}

TEST_F(SpeechTest, SteadyFramesAllocateNothing)
{
    if (!AllocationCount::IsAvailable())
        GTEST_SKIP();
    Add({Line(k_Low, u"along,longline")});
    Play();
    Ask(0);
    Wait(0.3);
    const AllocationCount count;
    for (u32 i = 0; i < 10; ++i)
        Service().Update(Pages().m_pClock->GetTimer());
    EXPECT_EQ(count.Get(), 0u);
}

TEST_F(SpeechTest, LaunchersTakeWhatIsMissingForDone)
{
    Add({Line(k_Mute, u"one"), Line(k_Mute, u"two")}, {.m_ui32Flags = 0});
    Play();
    CKSekensLauncherCpnt launcher;
    launcher.m_apSekens = {&Get(0), nullptr};
    EXPECT_TRUE(launcher.PlaySekens(0) && launcher.IsSekensCurrent(0) && !launcher.IsSekensDone(0));
    EXPECT_EQ(launcher.GetCurrentLine(0), 0);
    launcher.StopSekens(0, false);
    EXPECT_TRUE(launcher.IsSekensActive(0)) << "until its line has ended";
    Wait(0.4);
    EXPECT_TRUE(launcher.IsSekensIdle(0));
    for (const u32 ui32Missing : {1u, 7u})
    {
        EXPECT_TRUE(launcher.PlaySekens(ui32Missing) && launcher.IsSekensIdle(ui32Missing) &&
                    launcher.IsSekensDone(ui32Missing));
        EXPECT_EQ(launcher.GetCurrentLine(ui32Missing), -1);
    }
}
