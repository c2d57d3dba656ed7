#include "tests/script/SceneBox.h"

#include "audio/CKSoundManager.h"
#include "camera/CKSrvCamera.h"
#include "core/CKClock.h"
#include "engine/CKMessages.h"
#include "script/cinematics/CKPlayVideoCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSekensElement.h"
#include "script/speech/CKSrvSekensor.h"

namespace
{
constexpr Person k_Mute = {"Mute", nullptr};
} // namespace

// --- Small graphs

namespace
{
class SceneGraphTest : public SceneBox
{
protected:
    // What happens from the start of the scene to its end.
    std::string Play(u32 a_ui32Scene)
    {
        ToyStep::TakeDiary();
        GetScene(a_ui32Scene).Start();
        EXPECT_TRUE(RunUntil([=] { return !GetScene(a_ui32Scene).IsPlaying(); }));
        return ToyStep::TakeDiary();
    }

    static constexpr f32 k_fShort = 0.1f, k_fLong = 0.3f, k_fForever = -1.0f;
};
} // namespace

TEST_F(SceneGraphTest, StepsLeadToOthers)
{
    struct Steps
    {
        SceneDraft& m_rScene;
        CKCinematicSceneData& m_rGuard;
        ToyStep &a, &b, &c; // a and b begin
        Speech& m_rSpeech;
    };
    struct Case
    {
        const char* m_szWhat;
        f32 m_fA, m_fB, m_fC;
        void (*m_pLink)(Steps a_Steps);
        const char* m_szDiary;
    };
    const Case aCases[] = {
        {"all", k_fShort, k_fLong, 0,
         [](Steps s) {
             s.m_rScene.Then(s.m_rScene.WhenAll({s.a, s.b}), {s.c});
         },
         "abABcC"},
        {"any", k_fShort, k_fLong, k_fForever,
         [](Steps s) {
             s.m_rScene.Then(s.m_rScene.WhenAny({s.a, s.b}), {s.c}), s.m_rScene.Stop(s.b, {s.c});
         },
         "abAcBC"},
        {"stop", k_fShort, k_fForever, 0, [](Steps s) { s.m_rScene.Stop(s.a, {s.b}); }, "abAB"},
        {"a stopped step goes on to others", k_fShort, k_fForever, 0,
         [](Steps s) { s.m_rScene.Stop(s.a, {s.b}), s.m_rScene.Then(s.b, {s.c}); }, "abABcC"},
        {"once", k_fShort, k_fLong, 0,
         [](Steps s)
         {
             s.c.m_ui32Flags |= CKCinematicNodeBase::k_Once;
             s.m_rScene.Then(s.a, {s.c}), s.m_rScene.Then(s.b, {s.c});
         },
         "abAcCB"},
        {"an end", k_fShort, k_fForever, 0, [](Steps s) { s.m_rScene.End(s.a); }, "abAB!"},
        {"two want the guard", k_fForever, k_fShort, k_fShort,
         [](Steps s)
         {
             for (ToyStep* pStep : {&s.a, &s.c})
             {
                 pStep->m_bClaims = true;
                 pStep->m_pActor = &s.m_rGuard;
             }
             s.m_rScene.Then(s.b, {s.c});
         },
         "abBAcC"},
        {"up to a word", k_fLong, k_fForever, 0,
         [](Steps s)
         {
             const SpokenLine line = {k_Mute, {}, k_fShort};
             auto& rTalk = s.m_rScene.Add<CKSekensorCinematicBloc>();
             rTalk.m_pSekens = s.m_rSpeech.Add({{line, {}, line, line, line}}, {.m_ui32Flags = 0});
             s.b.m_pSpeechElement = rTalk.m_pSekens->m_apElements[1];
             s.m_rScene.Begin({rTalk});
             s.m_rScene.Then(s.b, {s.c});
         },
         "abBcCA"},
        {"a circle of gates", 0, 0, 0,
         [](Steps s)
         {
             SceneDraft::Node& rGate = s.m_rScene.WhenAny({s.a});
             s.m_rScene.Then(rGate, {s.m_rScene.WhenAny({rGate}), rGate});
         },
         "aAbB"},
    };
    for (const Case& rCase : aCases)
    {
        SceneDraft scene(m_rFirst);
        CKCinematicSceneData& rGuard = scene.AddActor(m_rGuard);
        ToyStep &a = AddStep(scene, 'a', rCase.m_fA), &b = AddStep(scene, 'b', rCase.m_fB),
                &c = AddStep(scene, 'c', rCase.m_fC);
        scene.Begin({a, b});
        rCase.m_pLink({scene, rGuard, a, b, c, m_rFirst.m_Speech});
    }
    Start();
    for (u32 i = 0; i < std::size(aCases); ++i)
        for (const char* szRun : {"first", "second"})
            EXPECT_EQ(Play(i), aCases[i].m_szDiary) << aCases[i].m_szWhat << ", " << szRun << " run";
}

TEST_F(SceneGraphTest, StepsThatStartAndStopEachOtherHoldNobodyUp)
{
    SceneDraft scene(m_rFirst);
    ToyStep &a = AddStep(scene, 'a', k_fShort), &b = AddStep(scene, 'b', k_fForever);
    scene.Begin({a});
    scene.Then(a, {b});
    scene.Stop(a, {b});
    scene.Then(b, {a});
    scene.Stop(b, {a});
    Start();
    GetScene().Start();
    Run(10);
    GetScene().Stop(true);
    EXPECT_FALSE(GetScene().IsPlaying());
}

// --- Ends

namespace
{
// A scene that takes all there is: two actors, the players' control, view and ear. They walk, speak, and show a film.
class SceneEndTest : public SceneBox
{
protected:
    SceneEndTest()
    {
        m_rFirst.NewSector();
        m_rFirst.NewSector();
        SceneDraft scene(m_rFirst);
        CKCinematicSceneData &rHero = scene.AddActor(*m_apHeroes[0]), &rGuard = scene.AddActor(m_rGuard);
        ToyStep &rWalk = AddStep(scene, 'a', 0.5f, &rHero), &rIdle = AddStep(scene, 'b', -1.0f, &rGuard);
        auto& rTalk = scene.Add<CKSekensorCinematicBloc>();
        rTalk.m_pSekens = m_rFirst.m_Speech.Add({{{k_Mute, {u"Hello", u"Bonjour"}, 0.5f}}}, {.m_ui32Flags = 0});
        auto& rFilm = scene.Add<CKPlayVideoCinematicBloc>();
        video::FilmDraft film = {32, 24, 16, 16, 8};
        film.m_Paint = [](u32, gfx::Image&) {};
        rFilm.m_aItems = {{m_World->AddFilm("Films\\Scene.any", film), -1, true}};
        scene.Begin({rWalk, rIdle});
        scene.Then(rWalk, {rTalk});
        scene.Then(rTalk, {rFilm});
        scene.End(rFilm);
        scene.SlideBars(0.25f);
        scene.m_rScene.m_ui32Sector = 1;
        scene.m_rScene.m_bDrivesCamera = true;
        scene.m_rScene.m_ui16Options = CKCinematicScene::k_LocksInput | CKCinematicScene::k_HeroesAreSafe;
        m_rFirst.GetService<CKSrvCinematic>()->m_apListeners.push_back(Add<Listener>());
        m_Scripts.AddTrigger(m_Scripts.AddDomain()).When(scene.m_rScene.m_EndEvents).Send(*Add<Listener>(), 1);
        EXPECT_TRUE(m_World->WriteFilms());
    }

    static bool IsFilmOn() { return Pages().m_pClock->GetTimer().m_i32Mode == CKTimer::k_Frozen; }

    void ExpectAllGivenBack()
    {
        const u32 ui32Updates = Get<ToyGuard>()->m_ui32Updates;
        Run(2);
        EXPECT_TRUE(Pages().m_pClock->GetTimer().IsRunning());
        EXPECT_EQ(Get<ToyGuard>()->m_ui32Updates, ui32Updates + (Get<ToyGuard>()->IsDormant() ? 0 : 2));
        EXPECT_FALSE(GetHero().IsHeld());
        EXPECT_FALSE(GetGame().IsHeroesInputLocked());
        EXPECT_EQ(GetGame().GetHeroesInvulnerableMask(), 0u);
        EXPECT_TRUE(Pages().m_pSrvCamera->m_Holders.IsEmpty());
        EXPECT_EQ(Pages().m_pSrvCamera->m_pTarget, Game().GetFocusObject());
        EXPECT_EQ(Pages().m_pSoundManager->m_Listener.m_ui8PositionMode, CKSoundListener::k_Object);
        EXPECT_EQ(Pages().m_pManager2d->m_pSceneA->m_pFirstWidget, nullptr);
        EXPECT_FALSE(Service().HidesHud());
        EXPECT_EQ(Pages().m_pSrvSekensor->GetCurrent(), nullptr);
    }
};
} // namespace

TEST_F(SceneEndTest, EveryEndGivesEverythingBack)
{
    struct Moment
    {
        const char* m_szName;
        bool (*m_pHasCome)();
    };
    const Moment aMoments[] = {
        {"bars slide in", [] { return !GetScene().GetActiveNodes().empty(); }},
        {"they walk", [] { return !(GetScene().m_ui8Transitions & CKCinematicScene::k_Starting); }},
        {"they speak", [] { return Pages().m_pSrvSekensor->GetCurrent() != nullptr; }},
        {"a film", IsFilmOn},
        {"bars slide out", [] { return GetScene().IsEnding(); }},
    };
    const auto visit = [](i32 a_i32Sector) { Pages().m_pLevel->RequestSector(a_i32Sector, true); };
    struct End
    {
        const char* m_szName;
        std::function<void()> m_Do;
        bool m_bEventsHeard = true; // otherwise the triggers begin anew as well
    };
    const End aEnds[] = {
        {"its own", [] {}},
        {"a message", [] { SendMessage(GetScene(), CKCinematicScene::k_MessageStop); }},
        {"a restart", [] { Game().RestartAtSector(CKLevel::k_i32NoSector); }, false},
        {"another level",
         [&]
         {
             GoToSecondLevel();
             Game().RequestLevel(1);
             Run(3);
         },
         false},
        {"the sector goes", [&] { visit(2); }},
        {"an actor goes", [] { Get<ToyGuard>()->OnSectorUnloaded(0); }},
    };
    Start();
    for (const End& rEnd : aEnds)
        for (const Moment& rMoment : aMoments)
        {
            SCOPED_TRACE(std::string(rEnd.m_szName) + " when " + rMoment.m_szName);
            visit(1);
            Get<ToyGuard>()->OnSectorLoaded(0);
            Run(2);
            Get<Listener>(0)->TakeHeard();
            Get<Listener>(1)->TakeHeard();
            GetScene().Start();
            EXPECT_TRUE(GetHero().IsHeld() && GetGame().IsHeroesInputLocked());
            ASSERT_TRUE(RunUntil(rMoment.m_pHasCome));
            rEnd.m_Do();
            ASSERT_TRUE(RunUntil([] { return !GetScene().IsPlaying(); }));
            ExpectAllGivenBack();
            if (!rEnd.m_bEventsHeard)
                continue;
            EXPECT_EQ(Get<Listener>(0)->TakeHeard(), (std::vector<u16>{0x500, 0x501, 0x502}));
            EXPECT_EQ(Get<Listener>(1)->TakeHeard(), std::vector<u16>{1});
        }
}

// --- Two at once, and pauses

TEST_F(SceneGraphTest, TheFirstEndTakesNothingFromTheSecondScene)
{
    for (const f32 fSeconds : {k_fLong, 1.0f})
    {
        SceneDraft scene(m_rFirst);
        scene.AddActor(*m_apHeroes[0]);
        scene.AddActor(m_rGuard);
        scene.Begin({AddStep(scene, 'a', fSeconds)});
        scene.SlideBars(k_fShort);
        scene.m_rScene.m_bDrivesCamera = true;
        scene.m_rScene.m_ui16Options = CKCinematicScene::k_LocksInput | CKCinematicScene::k_HeroesAreSafe;
    }
    Start();
    GetHero().SetInvulnerable(GetHero(), true);
    const auto isTaken = []
    {
        return GetHero().IsHeld() && Get<ToyGuard>()->IsHeld() && GetGame().IsHeroesInputLocked() &&
               GetGame().GetHeroesInvulnerableMask() == 7 && !Pages().m_pSrvCamera->m_Holders.IsEmpty() &&
               Pages().m_pSrvCamera->m_pTarget == Get<ToyGuard>()->m_pNode &&
               Pages().m_pSoundManager->m_Listener.m_ui8PositionMode == CKSoundListener::k_Camera &&
               Pages().m_pManager2d->m_pSceneA->m_pFirstWidget;
    };
    GetScene(0).Start();
    GetScene(1).Start();
    Pages().m_pSrvCamera->SwitchCamera(Get<ToyGuard>()->m_pNode, 0.0f, false);
    Run(2);
    GetGame().SetPlayerCount(2); // a friend joins from the pause
    GetGame().GetHeroGroup()->SetupPlayerControl();
    EXPECT_TRUE(isTaken());
    EXPECT_TRUE(RunUntil([] { return !GetScene(0).IsPlaying(); }));
    EXPECT_TRUE(isTaken());
    Run(3);
    EXPECT_TRUE(isTaken());
    EXPECT_TRUE(RunUntil([] { return !GetScene(1).IsPlaying(); }));
    EXPECT_FALSE(GetHero().IsHeld() || Get<ToyGuard>()->IsHeld() || GetGame().IsHeroesInputLocked());
    EXPECT_EQ(GetGame().GetHeroesInvulnerableMask(), 1u);
    EXPECT_EQ(Pages().m_pSrvCamera->m_pTarget, Game().GetFocusObject());
}

TEST_F(SceneGraphTest, ARestartBeginsNoLineThatWaits)
{
    SceneDraft scene(m_rFirst);
    const SpokenLine line = {k_Mute, {u"Hello", u"Bonjour"}, k_fLong};
    auto& rTalk = scene.Add<CKSekensorCinematicBloc>();
    rTalk.m_pSekens = m_rFirst.m_Speech.Add({{line}}, {.m_ui32Flags = 0});
    m_rFirst.m_Speech.Add({{line}}, {.m_ui32Flags = 0});
    scene.Begin({rTalk});
    Start();
    GetScene().Start();
    Run(3);
    CKSrvSekensor& rSpeech = *Pages().m_pSrvSekensor;
    CKSekens& rNext = *rSpeech.GetSekens(1);
    EXPECT_TRUE(rSpeech.RequestPlay(&rNext));
    Game().RestartAtSector(CKLevel::k_i32NoSector);
    EXPECT_FALSE(rNext.HasFlag(CKSekens::k_Played));
    EXPECT_TRUE(rSpeech.RequestPlay(&rNext));
}

TEST_F(SceneGraphTest, StandsWhileTheGameIsPaused)
{
    SceneDraft scene(m_rFirst);
    scene.AddActor(m_rGuard);
    ToyStep& rStep = AddStep(scene, 'a', k_fLong);
    auto& rTalk = scene.Add<CKSekensorCinematicBloc>();
    rTalk.m_pSekens = m_rFirst.m_Speech.Add({{{k_Mute, {u"Hello", u"Bonjour"}, k_fLong}}});
    scene.Begin({rStep, rTalk});
    scene.SlideBars(k_fLong);
    Start();
    GetScene().Start();
    Run(5);
    const f32 fBars = Service().m_Letterbox.GetShownHeight();
    EXPECT_GT(fBars, 0.0f);
    Game().FreezeWorld();
    Run(50);
    EXPECT_EQ(ToyStep::TakeDiary(), "a");
    EXPECT_EQ(Service().m_Letterbox.GetShownHeight(), fBars);
    EXPECT_TRUE(Get<CKSekensorCinematicBloc>()->IsActive());
    Game().UnfreezeWorld();
    Run(1);
    EXPECT_EQ(GetScene().GetActiveNodes().size(), 2u);
    EXPECT_TRUE(RunUntil([] { return !GetScene().IsPlaying(); }));
}

TEST_F(SceneGraphTest, TheGameWaitsForTheSceneOfAContest)
{
    SceneDraft opening(m_rFirst), contest(m_rFirst);
    opening.Begin({AddStep(opening, 'a', 0.5f)});
    contest.Begin({AddStep(contest, 'b', 1.0f)});
    contest.m_rScene.m_ui16State = CKCinematicScene::k_Once;
    m_rFirst.m_pEntry->m_pOpeningCinematic = &opening.m_rScene;
    m_rFirst.m_pGameManager->m_Contests.m_apEventCinematics[0] = &contest.m_rScene;
    Start();
    EXPECT_TRUE(GetScene(0).IsPlaying());

    CKEventWay& rWay = GetGame().m_EventWay;
    rWay.Choose(0);
    rWay.Begin();
    EXPECT_TRUE(RunUntil([] { return !GetScene(0).IsPlaying(); }));
    EXPECT_FALSE(rWay.IsPlaying());
    EXPECT_TRUE(RunUntil([&] { return rWay.IsPlaying(); }));
    EXPECT_FALSE(GetScene(1).IsPlaying());

    rWay.Begin(); // it isn't shown twice, and nobody waits for it
    Run(5);
    EXPECT_TRUE(rWay.IsPlaying());
}

TEST_F(SceneGraphTest, BarsAndFadesComeAndGo)
{
    using Frame = CKCinematicScene::Frame;
    struct Case
    {
        Frame m_eFrame;
        const char* m_szBars; // . away, - on its way, # there
        const char* m_szFade;
    };
    const Case aCases[] = {{Frame::AtOnce, "#.", "."},
                           {Frame::Fade, "-#-.", "."},
                           {Frame::Slide, "-#-.", "."},
                           {Frame::FullFade, "#.", "-.-."}};
    for (const Case& rCase : aCases)
    {
        SceneDraft scene(m_rFirst);
        scene.Begin({AddStep(scene, 'a', 0.7f)});
        scene.SlideBars(0.25f);
        CKCinematicScene& rScene = scene.m_rScene;
        const u32 ui32BothWays = u32(rCase.m_eFrame) << 1 | u32(rCase.m_eFrame) << 3;
        rScene.m_ui8Transitions = static_cast<u8>(CKCinematicScene::k_HasTransitions | ui32BothWays);
        rScene.m_fStartFadeTime = rScene.m_fEndFadeTime = 0.25f;
        rScene.m_fFullFadeTime = 0.5f; // dark and light again
        m_Scripts.AddTrigger(m_Scripts.AddDomain()).When(rScene.m_EndEvents).Send(*Add<Listener>(), 1);
    }
    Start();

    const auto note = [](std::string& a_rsCourse, const CBillboard2d& a_rPicture, f32 a_fShown)
    {
        const f32 fDark = a_rPicture.m_pOwner ? a_fShown * a_rPicture.m_Color.a / 255.0f : 0.0f;
        const char cNow = fDark <= 0.0f ? '.' : fDark < 1.0f ? '-' : '#';
        if (a_rsCourse.empty() || a_rsCourse.back() != cNow)
            a_rsCourse += cNow;
    };
    const CKLetterbox& rBox = Service().m_Letterbox;
    for (u32 i = 0; i < std::size(aCases); ++i)
    {
        std::string sBars, sFade;
        GetScene(i).Start();
        for (u32 frame = 0; frame < 60; ++frame)
        {
            Run(1);
            note(sBars, *rBox.m_pUpperBar, rBox.GetShownHeight() / GetScene(i).m_fBarHeight);
            note(sFade, *rBox.m_pFade, 1.0f);
        }
        EXPECT_EQ(sBars, aCases[i].m_szBars) << i;
        EXPECT_EQ(sFade, aCases[i].m_szFade) << i;
        EXPECT_EQ(Get<Listener>(i)->TakeHeard().size(), 1u) << "it ends once";
    }

    GetScene(0).m_ui16State |= CKCinematicScene::k_KeepsBars;
    Play(0);
    Run(5);
    EXPECT_TRUE(rBox.m_pUpperBar->m_pOwner) << "they stay until the next scene";
    Play(1);
    Run(1);
    EXPECT_FALSE(rBox.m_pUpperBar->m_pOwner);
    GetScene(0).Start();
    GetScene(0).Stop(false);
    GetScene(1).Start(); // which its end events have asked for
    Run(60);
    EXPECT_FALSE(rBox.m_pUpperBar->m_pOwner) << "that was the next scene";
    GetScene(1).Start();
    GetScene(0).Start();
    GetScene(0).Stop(true);
    Run(1);
    GetScene(1).Stop(true);
    Run(1);
    EXPECT_TRUE(rBox.m_pUpperBar->m_pOwner) << "whoever else has played beside it";
}
