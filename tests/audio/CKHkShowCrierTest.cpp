#include "showcase/CKHkShowCrier.h"

#include "audio/CKMusicTrack.h"
#include "render/CNode.h"
#include "tests/audio/SoundBox.h"

using CKHkShowCrierTest = SoundBox;

TEST_F(CKHkShowCrierTest, MouthAndMusicFollowTheLine)
{
    WriteStream("music.rws", {MakeTone(480.0, 1.0)});
    WriteStream("line.rws", {MakeTone(0.0, 1.5)}); // silent, so that the music can be measured
    Manager().SetVolumes(1.0f, 0.5f, 1.0f, 1.0f);
    CKMusicTrack track;
    track.m_Wave.SetFileName("music.rws");
    track.Play(false, true);
    Listen(0.1);
    const f32 full = Listen(0.1).m_fLeft;

    CNode mouth;
    CKHkShowCrier crier;
    crier.m_pNode = &mouth;
    crier.m_Line.SetFileName("line.rws");
    crier.m_aui8Openings.resize(std::size_t(1.0f / CKHkShowCrier::k_fOpeningStep));
    crier.m_aui8Openings.resize(2 * crier.m_aui8Openings.size(), 255); // opens after a second
    const auto openingAfter = [&](f64 a_fSeconds)
    {
        Listen(a_fSeconds);
        crier.Update(Pages().m_pClock->GetTimer());
        return mouth.m_Frame.m_Modelling.up.y;
    };
    openingAfter(0.0);
    EXPECT_LT(openingAfter(0.9), 0.2f);
    EXPECT_EQ(openingAfter(0.2), 1.0f);
    EXPECT_NEAR(Listen(0.1).m_fLeft, crier.m_fMusicShare * full, 0.001f);
    openingAfter(0.5);
    EXPECT_LT(openingAfter(0.6), 0.2f);
    EXPECT_NEAR(Listen(0.1).m_fLeft, full, 0.001f);
}
