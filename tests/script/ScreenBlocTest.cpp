// Steps that show something on the screen: pictures, films and interfaces.

#include "core/CKClock.h"
#include "core/CKMessage.h"
#include "input/CKInput.h"
#include "input/CKInputActions.h"
#include "render/CColorizedScreenFx.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CVideoManager.h"
#include "script/cinematics/CKDisplayPictureCinematicBloc.h"
#include "script/cinematics/CKFlashUICinematicBloc.h"
#include "script/cinematics/CKPlayVideoCinematicBloc.h"
#include "tests/script/SceneBox.h"
#include "tests/support/Hands.h"
#include "ui/movie/CKFlashManager.h"
#include "ui/movie/CKFlashMessage.h"
#include "ui/movie/CKFlashUI.h"
#include "ui/widgets/CText2d.h"

namespace
{
class ScreenBlocTest : public SceneBox
{
protected:
    void Play()
    {
        Start();
        GetScene().Start();
    }

    SceneDraft m_Scene{m_rFirst};
};
} // namespace

// --- Pictures

namespace
{
class PictureBlocTest : public ScreenBlocTest
{
protected:
    PictureBlocTest()
    {
        m_rShow.m_pPicture = m_rFirst.New<CBillboard2d>();
        m_rShow.m_fFadeTime = 0.5f;
        m_rShow.m_fDisplayTime = 0.25f;
        m_rShow.m_ui8ShownAlpha = 200;
        m_Scene.Begin({m_rShow});
    }

    // -1: it isn't there.
    static i32 GetAlpha()
    {
        const auto* pPicture = static_cast<const CBillboard2d*>(Pages().m_pManager2d->m_pSceneA->GetFirstWidget());
        return pPicture ? pPicture->m_Color.a : -1;
    }
    static std::vector<i32> Watch(u32 a_ui32Steps, const std::function<void()>& a_Run)
    {
        std::vector<i32> ai32Alphas;
        for (u32 i = 0; i < a_ui32Steps; ++i)
        {
            a_Run();
            ai32Alphas.push_back(GetAlpha());
        }
        return ai32Alphas;
    }

    CKDisplayPictureCinematicBloc& m_rShow = m_Scene.Add<CKDisplayPictureCinematicBloc>();
};
} // namespace

TEST_F(PictureBlocTest, FadesInAndOut)
{
    m_rShow.m_ui32Flags |= CKDisplayPictureCinematicBloc::k_Removed;
    Play();
    EXPECT_EQ(Watch(8, [this] { Run(4); }), (std::vector<i32>{100, 200, 200, 200, 125, 25, -1, -1}));
    EXPECT_FALSE(GetScene().IsPlaying());
}

TEST_F(PictureBlocTest, SlidesToItsGoalAndNoFarther)
{
    m_rShow.m_ui32Flags |= CKDisplayPictureCinematicBloc::k_Moves;
    m_rShow.m_fFadeTime = m_rShow.m_fDisplayTime = 0.0f; // at once
    m_rShow.m_vStart = {-1.0f, 0.5f};
    m_rShow.m_vEnd = {1.0f, 0.25f};
    m_rShow.m_fMoveTime = 0.1f;
    auto& rWait = AddStep(m_Scene, 'a', -1.0f);
    m_Scene.Begin({rWait});
    Play();
    Run(5);
    const CWidget2dBase& rPicture = *Pages().m_pManager2d->m_pSceneA->GetFirstWidget();
    EXPECT_EQ(rPicture.m_vPosition.x, 1.0f);
    EXPECT_EQ(rPicture.m_vPosition.y, 0.25f);
    EXPECT_FALSE(Get<CKDisplayPictureCinematicBloc>()->IsActive());
    GetScene().Stop(true);
    EXPECT_EQ(GetAlpha(), -1) << "a picture that stays goes with its scene";
}

TEST_F(PictureBlocTest, GoesWithASceneThatIsCutShort)
{
    Play();
    Run(2);
    EXPECT_GT(GetAlpha(), 0);
    Pages().m_pGameLoop->OnLevelRestart();
    Run(3);
    EXPECT_EQ(GetAlpha(), -1);
}

// --- Films

namespace
{
class AnsweringBox : public CFlashMessageBox2d
{
public:
    Answer ShowLocMessage(const CKLocText*, Type, Answer, Condition, f32) override
    {
        ++m_ui32Questions;
        return m_eAnswer;
    }

    Answer m_eAnswer = k_No;
    u32 m_ui32Questions = 0;
};

// Two films of a quarter of a second.
class FilmBlocTest : public ScreenBlocTest
{
protected:
    FilmBlocTest()
    {
        constexpr Person k_Reader = {"Reader", nullptr};
        CManager2d& rManager = *m_rFirst.m_pManager2d;
        rManager.m_pSceneD = m_rFirst.New<CScene2d>();
        rManager.m_pSceneD->AddWidget(*m_rFirst.New<CText2d>());
        for (const char* szName : {"A.MKV", "B.MKV"})
        {
            video::FilmDraft draft = {.m_i32Width = 16, .m_i32Height = 16, .m_ui32Rate = 32, .m_ui32FrameCount = 8};
            draft.m_Paint = [](u32, gfx::Image&) {};
            const i32 i32Number = i32(m_rFilms.m_aItems.size());
            m_rFilms.m_aItems.push_back({m_World->AddFilm(szName, draft), i32Number, i32Number == 1});
            m_rFirst.m_Speech.Add({{{k_Reader, {szName[0] == 'A' ? u"a" : u"b"}, 9.0f}}}, {.m_ui32Flags = 0});
        }
        m_rFilms.m_fFadeTime = 0.1f;
        m_rFilms.m_pFade = Add<CColorizedScreenFx>();
        m_Scene.Begin({m_rFilms});
        m_Scene.Then(m_rFilms, {AddStep(m_Scene, 'z', 0.0f)});
    }

    void Start()
    {
        EXPECT_TRUE(m_World->WriteFilms());
        ScreenBlocTest::Start();
        Pages().m_pManager2d->m_pMessageBox = &m_Box;
        GetScene().Start();
    }
    // What is read, and whether the world stands still (!), as long as the scene plays.
    std::string Watch(const std::function<void()>& a_Do = [] {})
    {
        std::string sSeen;
        for (u32 i = 0; i < 100 && GetScene().IsPlaying(); ++i)
        {
            Run(1);
            CWidget2dBase& rBox = *Pages().m_pManager2d->m_pSceneD->GetWidget(0);
            const CKLocText* pText = rBox.GetText()->GetLocText();
            const char cText = rBox.IsVisible() && pText ? char(pText->GetText()[0]) : '-';
            const bool bStands = !Pages().m_pClock->GetTimer().IsRunning();
            const std::string sNow = {cText, bStands ? '!' : ' '};
            if (!sSeen.ends_with(sNow))
                sSeen += sNow;
            a_Do();
        }
        return sSeen;
    }

    AnsweringBox m_Box;
    CKPlayVideoCinematicBloc& m_rFilms = m_Scene.Add<CKPlayVideoCinematicBloc>();
};
} // namespace

TEST_F(FilmBlocTest, FilmsFollowEachOtherWhileTheWorldStands)
{
    Start();
    EXPECT_EQ(Watch(), "a!b!- ");
    EXPECT_EQ(ToyStep::TakeDiary(), "zZ");
    Run(6);
    EXPECT_FALSE(Pages().m_pVideoManager->IsAnyVideoPlaying());
    EXPECT_TRUE(Pages().m_pClock->GetTimer().IsRunning());
}

TEST_F(FilmBlocTest, OnlyAFilmThatMayBeSkippedIsAskedAbout)
{
    Start();
    u32 ui32Frame = 0;
    const auto pressOn = [&](u32 a_ui32Frame)
    {
        if (++ui32Frame == a_ui32Frame)
            TapKey(platform::Key::Escape);
    };
    EXPECT_EQ(Watch([&] { pressOn(3); }), "a!b!- ");
    EXPECT_EQ(m_Box.m_ui32Questions, 0u);
    for (const auto eAnswer : {CFlashMessageBox2d::k_No, CFlashMessageBox2d::k_Yes})
    {
        m_Box.m_eAnswer = eAnswer;
        Run(10);
        ui32Frame = 0;
        GetScene().Start();
        EXPECT_EQ(Watch([&] { pressOn(12); }), "a!b!- ");
        EXPECT_EQ(ui32Frame < 16, eAnswer == CFlashMessageBox2d::k_Yes) << ui32Frame;
    }
    EXPECT_EQ(m_Box.m_ui32Questions, 2u);
}

TEST_F(FilmBlocTest, ASceneThatIsCutShortFreesTheWorld)
{
    Start();
    Run(4);
    ASSERT_FALSE(Pages().m_pClock->GetTimer().IsRunning());
    GetScene().Stop(true);
    Run(2);
    EXPECT_TRUE(Pages().m_pClock->GetTimer().IsRunning());
    EXPECT_FALSE(Pages().m_pVideoManager->IsAnyVideoPlaying());
    EXPECT_FALSE(Pages().m_pManager2d->m_pSceneD->GetWidget(0)->IsVisible());
    EXPECT_EQ(Service().m_pPlayingVideoBloc, nullptr);
}

TEST_F(FilmBlocTest, AFilmThatIsMissingIsLeftOut)
{
    m_rFilms.m_aItems[0].m_pPlayer->m_sFileName = "C.MKV";
    Start();
    EXPECT_EQ(Watch(), "- b!- ");
}

// --- Interfaces

namespace
{
// A panel that takes a tenth of a second to open, and as long to close.
class InterfaceBlocTest : public ScreenBlocTest
{
protected:
    InterfaceBlocTest()
    {
        constexpr Person k_Reader = {"Reader", nullptr};
        CKFlashUI& rPanel = *Add<CKFlashUI>();
        rPanel.m_pMovie = std::make_unique<gfx::Movie>();
        rPanel.m_pMovie->m_Stage.AddChild("panel").m_aScenes = {{"open", false, {{0.1f, {}}}, {{0.1f, "ready"}}},
                                                                {"close", false, {{0.1f, {}}}, {{0.1f, "closed"}}}};
        rPanel.m_pSector = m_rFirst.m_pLevel->GetSector(0);
        rPanel.m_apListeners = {&m_rStep};
        const auto add = [&]<class Message>(std::vector<Message*>& a_rapMessages, const char* a_szName)
        {
            a_rapMessages.push_back(m_rFirst.New<Message>());
            a_rapMessages.back()->m_sName = a_szName;
            return a_rapMessages.back();
        };
        m_rStep.m_pInterface = &rPanel;
        m_rStep.m_pOpen = add(rPanel.m_apMessagesOut, "open");
        m_rStep.m_pClose = add(rPanel.m_apMessagesOut, "close");
        m_rStep.m_pReady = add(rPanel.m_apMessagesIn, "ready");
        m_rStep.m_pClosed = add(rPanel.m_apMessagesIn, "closed");
        m_rStep.m_pSekens = m_rFirst.m_Speech.Add({{{k_Reader, {u"a"}, 0.3f}}}, {.m_ui32Flags = 0});
        m_rFirst.m_pFlashManager->m_apUIs = {&rPanel};
        m_rFirst.m_Contents.m_apObjects.push_back(m_rFirst.m_pFlashManager);
        m_Scene.Begin({m_rStep});
    }

    // How many frames the panel is open before somebody speaks, meanwhile, and afterwards.
    std::array<u32, 3> Watch()
    {
        std::array<u32, 3> aui32Frames = {};
        u32 ui32Stage = 0;
        GetScene().Start();
        for (u32 i = 0; i < 100 && GetScene().IsPlaying(); ++i)
        {
            Run(1);
            const bool bSpeaks = Pages().m_pSrvSekensor->GetCurrent();
            ui32Stage = bSpeaks ? 1 : ui32Stage == 0 ? 0 : 2;
            ++aui32Frames[ui32Stage];
        }
        return aui32Frames;
    }

    CKFlashUICinematicBloc& m_rStep = m_Scene.Add<CKFlashUICinematicBloc>();
};
} // namespace

TEST_F(InterfaceBlocTest, SomebodySpeaksWhileItIsOpen)
{
    Start();
    auto& rStep = *Get<CKFlashUICinematicBloc>();
    CKFlashUI& rPanel = *rStep.m_pInterface;
    const std::array<u32, 3> aui32Frames = Watch();
    EXPECT_NEAR(aui32Frames[0], 4, 1);
    EXPECT_NEAR(aui32Frames[1], 10, 2);
    EXPECT_NEAR(aui32Frames[2], 4, 2);
    EXPECT_FALSE(rPanel.IsPlaying());
    EXPECT_FALSE(rPanel.m_pMovie->m_bVisible);
    EXPECT_TRUE(Pages().m_pInput->IsControlGroupEnabled(k_MenuControls));

    GetScene().Start();
    Run(7);
    EXPECT_FALSE(Pages().m_pInput->IsControlGroupEnabled(k_MenuControls));
    rStep.Stop();
    EXPECT_EQ(Pages().m_pSrvSekensor->GetCurrent(), nullptr);
    EXPECT_TRUE(rStep.IsActive()) << "it closes first";
    Run(6);
    EXPECT_FALSE(rStep.IsActive());

    GetScene().Start();
    Run(7);
    SendMessage(rStep, CKFlashMessageIn::k_ui16Message, rStep.m_pReady);
    EXPECT_FALSE(rStep.IsActive());
    EXPECT_TRUE(rPanel.IsPlaying()) << "ready again, for another step";
    Run(1);
    EXPECT_FALSE(rPanel.IsPlaying()) << "there is none";

    rPanel.m_apListeners.clear(); // nobody would hear that it is ready
    EXPECT_EQ(Watch()[0], 0u);
    rStep.m_pInterface = nullptr;
    EXPECT_GT(Watch()[1], 5u) << "what is said is said all the same";
}
