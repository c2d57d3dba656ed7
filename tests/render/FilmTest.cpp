// Films as the player sees and hears them. The red of a test film's picture tells its frame.

#include "authoring/FilmWriter.h"
#include "engine/CKGameLoop.h"
#include "render/CKGraphic.h"
#include "render/CKVideoSegment.h"
#include "render/CRenderer.h"
#include "render/CVideoManager.h"
#include "render/CViewManager.h"
#include "render/WIN32_CKVideo.h"
#include "tests/audio/SoundBox.h"

#include <fstream>
#include <thread>

namespace
{
using Player = CKVideoPlayerBase;

class FilmTest : public SoundBox
{
protected:
    static constexpr u32 k_ui32Frames = 32; // two seconds
    static constexpr u32 k_ui32RedPerFrame = 7;

    FilmTest()
    {
        Pages().m_pGraphic->m_pRenderer->AddUpdateManager(Films());
        Films().m_apPlayList = {&m_Player};
        m_Player.m_sFileName = m_Other.m_sFileName = "Films\\Test.any";
        // Music, a first language that says nothing, and a second one.
        video::FilmDraft draft = {62, 36, 16, k_ui32Frames, 8};
        draft.m_Paint = [](u32 a_ui32Frame, gfx::Image& a_rPicture) {
            std::ranges::fill(a_rPicture.m_aPixels, CKColour{u8(a_ui32Frame * k_ui32RedPerFrame), 200, 40});
        };
        for (const f64 fFrequency : {480.0, 0.0, 960.0})
            draft.m_aSoundTracks.push_back({48000, 1, MakeTone(fFrequency, 2.0)});
        EXPECT_TRUE(video::WriteFilm(m_Path, draft));
    }
    ~FilmTest() override
    {
        m_Player.Unload();
        m_Other.Unload();
    }

    static CVideoManager& Films() { return *Pages().m_pVideoManager; }
    static u32 GetFrameOf(CKColour a_Pixel) { return (a_Pixel.r + k_ui32RedPerFrame / 2) / k_ui32RedPerFrame; }
    u32 GetShownFrame() const { return GetFrameOf(m_Box.GetPicture().At(160, 120)); }

    // Each one once for as long as it stays.
    std::vector<u32> Watch(f64 a_fSeconds)
    {
        std::vector<u32> aFrames;
        for (f64 time = 0.0; time < a_fSeconds && m_Player.IsPlaying(); time += 1.0 / 32)
        {
            m_Box.StepFrame(1.0 / 32);
            if (const u32 ui32Frame = GetShownFrame(); aFrames.empty() || aFrames.back() != ui32Frame)
                aFrames.push_back(ui32Frame);
        }
        return aFrames;
    }

    const std::filesystem::path m_Path = m_Data.m_Path / "FILMS/test.any";
    WIN32_CKVideo m_Player;
    WIN32_CKVideo m_Other;
};
} // namespace

TEST_F(FilmTest, PlaysInStepWithItsSoundAndGivesTheGameItsSoundBack)
{
    m_Player.m_ui32Flags = Player::k_MuteEffects;
    ASSERT_EQ(m_Player.Play(), 1);
    EXPECT_EQ(m_Player.GetFrameCount(), k_ui32Frames);
    EXPECT_TRUE(Manager().m_StreamManager.m_bSuspended);
    EXPECT_EQ(Manager().m_fEffectsVolume, 0.0f);
    EXPECT_NEAR(Listen(0.55).m_ui32Waves, 260, 10);
    EXPECT_EQ(GetShownFrame(), 9u);

    m_Box.StepFrame(0.25); // a slow picture
    EXPECT_EQ(GetShownFrame(), 13u);
    m_Box.Loop().SetActive(false);
    m_Box.m_Time.Pass(0.01);
    EXPECT_TRUE(m_Player.IsPaused());
    m_Box.Loop().SetActive(true);
    Pages().m_pClock->Suspend();
    Listen(0.1);
    EXPECT_EQ(Listen(1.0).m_ui32Waves, 0u);
    Pages().m_pClock->Resume();
    EXPECT_NEAR(GetShownFrame(), 13, 1);
    m_Player.Pause(); // on purpose
    m_Box.Loop().SetActive(false);
    m_Box.Loop().SetActive(true);
    EXPECT_TRUE(m_Player.IsPaused());
    m_Player.Resume();

    Listen(1.0);
    EXPECT_TRUE(m_Player.IsPlaying());
    Listen(0.25);
    EXPECT_FALSE(m_Player.IsPlaying());
    EXPECT_FALSE(Manager().m_StreamManager.m_bSuspended);
    EXPECT_EQ(Manager().m_fEffectsVolume, 1.0f);
}

TEST_F(FilmTest, SpeaksTheLanguageThatIsChosen)
{
    Manager().SetVolumes(1.0f, 0.0f, 1.0f, 1.0f);
    m_Player.Play();
    EXPECT_EQ(Listen(1.0).m_fLeft, 0.0f);
    m_Box.m_Texts.m_ui16Language = 1;
    Films().OnLanguageChanged(0, 0);
    EXPECT_NEAR(Listen(0.5).m_ui32Waves, 465, 20);
    EXPECT_NEAR(GetShownFrame(), 24, 1);

    Manager().SetVolumes(1.0f, 1.0f, 0.0f, 1.0f);
    Listen(0.1);
    EXPECT_NEAR(Listen(0.25).m_ui32Waves, 120, 5);
}

TEST_F(FilmTest, ACinematicFilmThatHasJustEndedCanBePlayedAgain)
{
    m_Player.m_ui32Flags = Player::k_Cinematic;
    m_Player.Play(25);
    while (!Pages().m_pClock->GetTimer().IsRunning())
        m_Box.StepFrame(1.0 / 32);
    ASSERT_TRUE(m_Player.IsPlaying());
    m_Player.Play(25);
    EXPECT_EQ(Watch(1.0).front(), 25u);
    EXPECT_FALSE(m_Player.IsPlaying());
    EXPECT_TRUE(Pages().m_pClock->GetTimer().IsRunning());
}

TEST_F(FilmTest, LoopsWithoutAGapInItsSound)
{
    m_Player.m_ui32Flags = Player::k_Loop;
    m_Player.Play(25);
    EXPECT_EQ(Watch(0.25).front(), 25u);
    EXPECT_NEAR(Listen(0.5).m_ui32Waves, 240, 1);
    EXPECT_NEAR(GetShownFrame(), 4, 1);
}

TEST_F(FilmTest, SegmentsJumpAndEnd)
{
    struct Case
    {
        u32 m_ui32Start, m_ui32Jump, m_ui32Loop, m_ui32End;
        CKVideoSegment::EndMode m_eMode;
        std::vector<u32> m_aShown; // at first
        bool m_bPlaysOn, m_bIdle;
    };
    // Key frames are 1, 9, 17 and 25.
    for (const Case& c : {Case{9, 9, 9, 12, CKVideoSegment::k_StopAtEnd, {9, 10, 11, 12}, false, true},
                          Case{15, 1, 1, 19, CKVideoSegment::k_PauseAtEnd, {17, 18, 19}, true, true},
                          Case{2, 3, 10, 11, CKVideoSegment::k_Loop, {1, 2, 9, 10, 9, 10}, true, false},
                          Case{25, 1, 1, 12, CKVideoSegment::k_PauseAtEnd, {25, 12}, true, true}})
    {
        CKVideoSegment segment;
        segment.m_ui32StartFrame = c.m_ui32Start;
        segment.m_ui32JumpFrame = c.m_ui32Jump;
        segment.m_ui32LoopFrame = c.m_ui32Loop;
        segment.m_ui32EndFrame = c.m_ui32End;
        segment.m_eDefaultEndMode = c.m_eMode;
        segment.m_pPlayer = &m_Player;
        for (u32 i = 0; i < (c.m_bIdle && c.m_ui32Start < c.m_ui32End ? 2 : 1); ++i)
        {
            ASSERT_EQ(segment.Play(), 1);
            EXPECT_EQ(segment.Play(), 0);
            std::vector<u32> aShown = Watch(0.6);
            if (!c.m_bIdle)
                aShown.resize(c.m_aShown.size());
            EXPECT_EQ(aShown, c.m_aShown);
            EXPECT_EQ(m_Player.IsPlaying(), c.m_bPlaysOn);
            EXPECT_EQ(segment.m_bIdle, c.m_bIdle);
        }
        m_Player.Stop();
    }
}

TEST_F(FilmTest, KeepsItsShapeAndFades)
{
    m_Player.m_ui32Flags = Player::k_KeepAspect;
    m_Player.m_fAspectRatio = 0.5625f;
    m_Player.Play();
    m_Box.StepFrame();
    const gfx::Image picture = m_Box.GetPicture();
    for (const auto& [y, green] : {std::pair{29, 0}, {30, 200}, {209, 200}, {210, 0}})
        for (const i32 x : {0, 319})
            EXPECT_NEAR(picture.At(x, y).g, green, 4) << x << ", " << y;

    m_Player.SetOpacity(128);
    m_Player.m_ui32Flags |= Player::k_FitHeight;
    m_Box.StepFrame();
    EXPECT_NEAR(m_Box.GetPicture().At(0, 0).g, 100, 4);
    EXPECT_NEAR(m_Player.GetPlacement({800, 600}).m_vOffset.x, -133.33f, 0.01f);
}

TEST_F(FilmTest, OnlyOnePlaysOnTheScreenButOthersInTextures)
{
    m_Other.m_ui32Flags = Player::k_ToTexture;
    m_Other.m_pTargetTexture = gfx::Texture::Create();
    m_Other.Play(17);
    EXPECT_FALSE(Films().IsAnyVideoPlaying());
    m_Player.Play();
    m_Box.StepFrame();
    EXPECT_EQ(GetFrameOf(m_Other.m_pTargetTexture->GetRaster()->Lock()[0]), 17u);
    EXPECT_EQ(GetShownFrame(), 1u);

    m_Other.Stop();
    EXPECT_FALSE(m_Other.m_pTargetTexture->GetRaster());
    EXPECT_TRUE(Manager().m_StreamManager.m_bSuspended);
    m_Other.m_ui32Flags = 0;
    m_Other.Play();
    EXPECT_FALSE(m_Player.IsPlaying());
}

TEST_F(FilmTest, WhatIsMissingOrBrokenIsLeftOutAndFreesTheWorld)
{
    const std::function<void()> aDamages[] = {
        [&] { std::filesystem::resize_file(m_Path, std::filesystem::file_size(m_Path) / 3); },
        [&] { std::filesystem::resize_file(m_Path, 100); },
        [&]
        {
            video::WriteFilm(m_Path.parent_path() / "good.mkv", {16, 16, 16, 8, 8, 15, [](u32, gfx::Image&) {}});
            std::ofstream(m_Path) << "ffconcat version 1.0\nfile good.mkv\n";
        },
        [&] { std::filesystem::remove(m_Path); }};
    for (const auto& damage : aDamages)
    {
        damage();
        WIN32_CKVideo player;
        player.m_sFileName = m_Player.m_sFileName;
        testing::internal::CaptureStderr();
        for (u32 i = 0; i < 2; ++i)
        {
            player.m_ui32Flags = Player::k_Cinematic | Player::k_MuteEffects;
            player.Play();
            Listen(player.IsPlaying() ? 1.5 : 0.0); // the first third of the file shows more than half of the film
            EXPECT_FALSE(player.IsPlaying());
            EXPECT_TRUE(Pages().m_pClock->GetTimer().IsRunning());
            EXPECT_FALSE(Manager().m_StreamManager.m_bSuspended || Manager().m_bMutedByVideo);
        }
        const std::string sSaid = testing::internal::GetCapturedStderr();
        EXPECT_EQ(std::ranges::count(sSaid, '\n'), 1) << sSaid;
    }
}

TEST_F(FilmTest, TheLoadingScreenPlaysItsFilmWhileTheMainThreadIsBusy)
{
    m_Player.m_ui32Flags = Player::k_KeepStreams; // it ends by itself, on the other thread
    Films().m_pLoadingPlayer = &m_Player;
    Films().PlayLoadingVideo();
    EXPECT_FALSE(Films().IsAnyVideoPlaying());
    ASSERT_TRUE(m_Player.IsPlaying());
    Pages().m_pViewManager->StartLoadingThread(CViewManager::k_BlackPicture);
    while (m_Player.IsPlaying())
        std::this_thread::yield();
    Pages().m_pViewManager->StopLoadingThread();
    EXPECT_FALSE(Films().HasLoadingVideo());
    EXPECT_FALSE(m_Player.HasFlag(Player::k_Unmanaged));
}
