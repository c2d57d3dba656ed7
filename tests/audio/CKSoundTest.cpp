#include "audio/CKSound.h"

#include "audio/CKMusicTrack.h"
#include "audio/CKSoundDictionary.h"
#include "audio/CKSoundList.h"
#include "render/CSGMovable.h"
#include "tests/audio/SoundBox.h"

namespace
{

class CKSoundTest : public SoundBox
{
protected:
    CKSoundTest()
    {
        auto pWave = std::make_shared<audio::Wave>();
        pWave->m_aSamples = MakeTone(480.0, 1.0);
        m_Dictionary.m_apWaves.push_back(pWave);
        m_Sound.m_pDictionary = &m_Dictionary;
    }

    CKSoundDictionary m_Dictionary;
    CKSound m_Sound;
};

} // namespace

TEST_F(CKSoundTest, FollowsANodeAndTheListener)
{
    CSGMovable node;
    CKMatrix place;
    place.position = {4.0f, 0.0f, 0.0f};
    node.SetModellingMatrix(place);
    node.UpdateWorldMatrix();
    m_Sound.AttachToNode(&node);
    m_Sound.SetLoop(true);
    m_Sound.Play();
    Listen(0.1);
    const f32 near = Listen(0.1).m_fLeft;
    EXPECT_GT(near, 0.5f);

    place.position = {-10.0f, 0.0f, 0.0f};
    node.SetModellingMatrix(place);
    node.UpdateWorldMatrix();
    Listen(0.1);
    EXPECT_NEAR(Listen(0.1).m_fRight, near / 2.0f, 0.01f);

    Manager().m_Listener.SetFollowedObject(&node); // the ear is at the sound; it looks where the camera looks
    Listen(0.1);
    EXPECT_EQ(Manager().m_Listener.m_ui8PositionMode, CKSoundListener::k_Object);
    const Heard heard = Listen(0.1);
    EXPECT_GT(heard.m_fLeft, near / 2.0f);
    EXPECT_EQ(heard.m_fLeft, heard.m_fRight);
    Manager().m_Listener.UseCameraPosition(true);
    Listen(0.1);
    EXPECT_NEAR(Listen(0.1).m_fRight, near / 2.0f, 0.01f);
    m_Sound.AttachToNode(nullptr);
    Manager().m_Listener.SetFollowedObject(nullptr);
}

TEST_F(CKSoundTest, StopsAtOnceOrFades)
{
    m_Sound.SetPanMode(true);
    m_Sound.SetLoop(true);
    m_Sound.m_fFadeOutTime = 1.0f;
    m_Sound.Play();
    Listen(0.1);
    const f32 full = Listen(0.1).m_fLeft;
    m_Sound.Stop(false);
    Listen(0.5);
    EXPECT_NEAR(Listen(1.0 / 64.0).m_fLeft, full / 2.0f, 0.05f);
    EXPECT_TRUE(m_Sound.IsPlaying());
    Listen(0.5);
    EXPECT_FALSE(m_Sound.IsPlaying());
    EXPECT_FALSE(m_Sound.HasVoices());

    m_Sound.Play();
    m_Sound.Stop(true);
    EXPECT_FALSE(m_Sound.IsPlaying());
}

TEST_F(CKSoundTest, VolumesAndPitchActOnPlayingVoices)
{
    m_Sound.SetPanMode(true);
    m_Sound.SetLoop(true);
    m_Sound.Play();
    Listen(0.1);
    const f32 full = Listen(0.1).m_fLeft;
    m_Sound.SetVolume(0.5f);
    m_Sound.SetPitch(2.0f);
    Listen(0.1);
    const Heard heard = Listen(1.0);
    EXPECT_NEAR(heard.m_fLeft, full / 2.0f, 0.01f);
    EXPECT_NEAR(heard.m_ui32Waves, 960, 2);

    // What the player sets while a film has muted the effects holds afterwards.
    Manager().m_bMutedByVideo = true;
    Manager().SetEffectsVolume(0.0f);
    Manager().SetVolumes(1.0f, 1.0f, 1.0f, 0.5f);
    Listen(0.1);
    EXPECT_EQ(Listen(0.1).m_fLeft, 0.0f);
    EXPECT_EQ(Manager().m_fSavedEffectsVolume, 0.5f);
}

TEST_F(CKSoundTest, PlaysOverItselfOnlyWhenAllowed)
{
    m_Sound.SetPanMode(true);
    m_Sound.Play();
    Listen(0.1);
    const f32 one = Listen(0.1).m_fLeft;
    m_Sound.Play(0.5f);
    Listen(0.1);
    EXPECT_NEAR(Listen(0.1).m_fLeft, one, 0.01f);
    m_Sound.m_ui32Flags |= CKSound::k_MultiVoice;
    m_Sound.Play();
    Listen(0.1);
    EXPECT_GT(Listen(0.1).m_fLeft, one * 1.2f);
    Listen(1.0);
    EXPECT_FALSE(m_Sound.HasVoices());
}

TEST_F(CKSoundTest, ALoopWhoseVoiceWasTakenIsHeardAgain)
{
    CKSound louder;
    louder.m_pDictionary = &m_Dictionary;
    louder.SetPanMode(true);
    louder.m_ui32Flags |= CKSound::k_MultiVoice;
    m_Sound.SetPanMode(true);
    m_Sound.SetLoop(true);
    m_Sound.SetVolume(0.1f);
    m_Sound.Play();
    for (u32 i = 0; i < audio::Output::k_ui32VoiceCount; ++i)
        louder.Play();
    Listen(0.9);
    EXPECT_TRUE(m_Sound.IsPlaying());
    EXPECT_TRUE(louder.IsPlaying());
    Listen(0.3);
    EXPECT_FALSE(louder.IsPlaying());
    EXPECT_GT(Listen(0.1).m_fLeft, 0.0f);
    m_Sound.Stop(true);
    EXPECT_FALSE(m_Sound.IsPlaying());
}

TEST_F(CKSoundTest, PauseHoldsTheWorldButNotTheMenus)
{
    CKSound menu;
    menu.m_pDictionary = &m_Dictionary;
    menu.SetPanMode(true);
    menu.Play();
    m_Sound.Play();
    WriteStream("music.rws", {MakeTone(480.0, 1.0)});
    CKMusicTrack music;
    music.m_Wave.SetFileName("music.rws");
    music.Play(false, true);
    Listen(0.1);
    Manager().Freeze();
    Listen(1.0);
    EXPECT_FALSE(menu.IsPlaying());
    EXPECT_TRUE(m_Sound.IsPlaying());
    EXPECT_EQ(Listen(0.1).m_fLeft, 0.0f);
    Manager().Unfreeze();
    Listen(0.1);
    EXPECT_GT(Listen(0.1).m_fLeft, 0.1f);
    Manager().OnLevelStop();
    EXPECT_FALSE(m_Sound.IsPlaying());
}

TEST_F(CKSoundTest, HasNothingToPlayWithoutSamples)
{
    m_Sound.m_ui32Wave = 1;
    EXPECT_EQ(m_Sound.GetSampleData(), nullptr);
    m_Sound.Play();
    EXPECT_FALSE(m_Sound.IsPlaying());
    EXPECT_EQ(GetListItem(static_cast<CKSoundList*>(nullptr), 0), nullptr);
}
