#include "audio/CKStreamObject.h"

#include "audio/CKStreamWave.h"
#include "tests/audio/SoundBox.h"

namespace
{

class CKStreamObjectTest : public SoundBox
{
protected:
    CKStreamObjectTest()
    {
        std::filesystem::create_directories(m_Data.m_Path / "LVL001/SPEECH");
        WriteStream("LVL001/SPEECH/1_WIN0.rws", {MakeTone(480.0, 1.0), MakeTone(960.0, 2.0)});
        m_Wave.SetFileName("LVL001\\SPEECH\\1_WIN0.rws");
        m_Stream.m_pWave = &m_Wave;
    }

    CKStreamGroup& Speech() { return *Manager().m_StreamManager.FindGroup("Speech"); }

    // -1 without a position.
    f32 GetTime()
    {
        u32 clip = 0;
        f32 time = 0.0f;
        return m_Stream.GetPlayPosition(clip, time) > 0 ? time : -1.0f;
    }

    CKStreamWave m_Wave;
    CKStreamObject m_Stream;
};

} // namespace

TEST_F(CKStreamObjectTest, SpeaksOneClip)
{
    EXPECT_TRUE(m_Stream.IsStopped());
    m_Stream.Play(Speech(), false);
    m_Stream.SetStartPosition(1, 0.5f); // after Play
    EXPECT_FALSE(m_Stream.IsStopped());
    EXPECT_EQ(GetTime(), -1.0f);
    EXPECT_NEAR(Listen(1.0).m_ui32Waves, 960, 2);
    EXPECT_NEAR(GetTime(), 1.5f, 0.02f);

    m_Stream.Pause(); // between two lines
    Listen(0.1);
    EXPECT_EQ(Listen(0.5).m_fLeft, 0.0f);
    EXPECT_FALSE(m_Stream.IsStopped());
    m_Stream.Resume();
    Listen(0.6);
    EXPECT_TRUE(m_Stream.IsStopped());
    EXPECT_NEAR(GetTime(), 2.0f, 0.001f);

    m_Stream.Stop(false);
    EXPECT_EQ(m_Stream.m_pChannel, nullptr);
}

TEST_F(CKStreamObjectTest, GroupsDuckAndFade)
{
    const auto hear = [&] { return Listen(1.0 / 64.0).m_fLeft; };
    m_Stream.m_bLoop = true;
    m_Stream.m_fFadeOutTime = 1.0f;
    m_Stream.Play(Speech(), false);
    Listen(0.1);
    const f32 full = hear();
    Speech().Duck(false);
    Listen(0.25);
    EXPECT_NEAR(hear(), 0.9f * full, 0.02f);
    Listen(0.3);
    EXPECT_NEAR(hear(), 0.8f * full, 0.001f);
    Speech().Unduck();
    Listen(0.6);
    EXPECT_NEAR(hear(), full, 0.001f);
    Speech().SetVolume(0.5f);
    Speech().Duck(false); // quieter than the ducked level already
    Listen(0.6);
    EXPECT_NEAR(hear(), 0.5f * full, 0.001f);

    m_Stream.Stop(true);
    Listen(0.5);
    EXPECT_NEAR(hear(), 0.25f * full, 0.02f);
    Listen(0.6);
    EXPECT_EQ(m_Stream.m_pChannel, nullptr);
}

TEST_F(CKStreamObjectTest, TheOldestGivesItsChannel)
{
    CKStreamObject other;
    other.m_pWave = &m_Wave;
    m_Stream.Play(Speech(), false);
    other.Play(Speech(), false);
    EXPECT_TRUE(m_Stream.IsStopped());
    Speech().SetChannelCount(2);
    EXPECT_TRUE(other.IsStopped());
    m_Stream.Play(Speech(), false);
    other.Play(Speech(), false);
    EXPECT_FALSE(m_Stream.IsStopped());
}

TEST_F(CKStreamObjectTest, FilmsSilenceStreamsWhichGoOnAfterwards)
{
    m_Stream.Play(Speech(), false);
    Listen(0.5);
    Manager().StopStreamsAndWait();
    Listen(0.1);
    EXPECT_EQ(Listen(0.4).m_ui32Waves, 0u);

    Manager().m_StreamManager.m_bSuspended = false;
    EXPECT_NEAR(Listen(0.25).m_ui32Waves, 120, 2);
    EXPECT_NEAR(GetTime(), 0.75f, 0.02f);
}
