#include "audio/CKSound.h"
#include "audio/CKSoundDictionary.h"
#include "audio/CKSoundList.h"
#include "core/CKClock.h"
#include "script/cinematics/CKCinematicScene.h"
#include "script/cinematics/CKPlaySoundCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"
#include "tests/audio/SoundBox.h"
#include "tests/script/SpeechBox.h"

namespace
{
// Two steps that let people speak, the second one after the first.
class SpeechBlocTest : public SpeechBox
{
protected:
    SpeechBlocTest()
    {
        m_Scene.m_apLinks = {&m_Second};
        m_Scene.m_ui16State = CKCinematicScene::k_Playing;
        m_First.m_pScene = m_Second.m_pScene = &m_Scene;
        m_First.m_ui32Flags = CKCinematicNodeBase::k_FiresLinks;
        m_First.m_ui16FirstStart = 0;
        m_First.m_ui16LinkCount = 1;
    }

    void Listen(f64 a_fSeconds)
    {
        for (f64 time = 0.0; time < a_fSeconds; time += EngineBox::k_fFrameTime)
        {
            Wait(EngineBox::k_fFrameTime);
            for (CKSekensorCinematicBloc* pBloc : {&m_First, &m_Second})
                if (pBloc->IsActive())
                    pBloc->Update(Pages().m_pClock->GetTimer());
        }
    }

    CKCinematicScene m_Scene;
    CKSekensorCinematicBloc m_First;
    CKSekensorCinematicBloc m_Second;
};

TEST_F(SpeechBlocTest, LastsAsLongAsPeopleSpeak)
{
    constexpr SpeechRules k_Rules = {.m_ui32Flags = 0};
    Add({{k_Low, {u"onetwothree", u""}}, {k_Low, {u"four", u""}}}, k_Rules);
    Add({{k_High, {u"five", u""}}}, k_Rules);
    Play();
    m_First.m_pSekens = &Get(0);
    m_Second.m_pSekens = &Get(1);

    m_First.Start();
    Listen(1.6);
    EXPECT_EQ(Look(), "low: four");
    EXPECT_TRUE(m_First.IsActive());
    Listen(0.55);
    EXPECT_FALSE(m_First.IsActive());
    EXPECT_EQ(Look(), "high: five");
    Listen(0.8);
    EXPECT_FALSE(m_Second.IsActive());

    // Stopped, they end their line, and the next ones take over.
    m_First.Start();
    Listen(0.1);
    m_First.Stop();
    Listen(0.5);
    EXPECT_EQ(Look(), "low: onetwothree");
    Listen(0.9);
    EXPECT_EQ(Look(), "high: five");
    m_Second.Abort();
    Wait(0.1);
    EXPECT_EQ(Look(), "-: ");
}

TEST_F(SpeechBlocTest, WaitsForNobodyWhoNeverSpeaks)
{
    Add({{k_Low, {u"one", u""}}}, {.m_ui32Flags = CKSekens::k_Once});
    Add({{k_Low, {u"two", u""}}}, {.m_ui32Flags = CKSekens::k_Background});
    Play();
    m_First.m_pSekens = &Get(0);
    m_First.Start();
    Listen(1.0);
    CKSekens empty;
    for (CKSekens* pSekens : {&Get(0), &Get(1), &empty, static_cast<CKSekens*>(nullptr)})
    {
        m_First.m_pSekens = pSekens;
        m_First.Start();
        EXPECT_FALSE(m_First.IsActive());
        EXPECT_TRUE(m_First.IsDone());
    }
}

class SoundBlocTest : public SoundBox
{
};

TEST_F(SoundBlocTest, LoopsEndWithTheSceneAndShortSoundsAreHeardOut)
{
    CKSoundDictionary dictionary;
    auto pWave = std::make_shared<audio::Wave>();
    pWave->m_aSamples = MakeTone(480.0, 0.5);
    dictionary.m_apWaves.push_back(pWave);
    CKSound sound;
    sound.m_pDictionary = &dictionary;
    CKSoundList sounds;
    sounds.m_apSounds = {&sound};
    CKCinematicScene scene;
    scene.m_pSounds = &sounds;

    CKPlaySoundCinematicBloc bloc;
    bloc.m_pScene = &scene;
    bloc.m_i32Sound = 0;
    const auto play = [&](f64 a_fSeconds)
    {
        bloc.Start();
        Listen(a_fSeconds);
        bloc.Update(Pages().m_pClock->GetTimer());
        return bloc.IsActive();
    };
    EXPECT_TRUE(play(0.3));
    bloc.Abort();
    EXPECT_GT(Listen(0.1).m_fLeft, 0.1f);
    EXPECT_FALSE(play(0.8));
    bloc.m_ui32Flags |= CKPlaySoundCinematicBloc::k_Loop;
    EXPECT_TRUE(play(0.8));
    bloc.Abort();
    Listen(0.1);
    EXPECT_EQ(Listen(0.1).m_fLeft, 0.0f);
    bloc.m_i32Sound = 1;
    EXPECT_FALSE(play(0.0)) << "there is no such sound";
}
} // namespace
