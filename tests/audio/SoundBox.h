#pragma once

// The engine in a box with an ear: frames give the samples that they sound like.

#include "audio/CKSoundManager.h"
#include "authoring/Tones.h"
#include "core/CKClass.h"
#include "core/CKClock.h"
#include "core/CKFileManager.h"
#include "platform/audio/StreamFile.h"
#include "tests/support/EngineBox.h"

#include <gtest/gtest.h>

#include <cmath>

class SoundBox : public testing::Test
{
protected:
    struct Heard
    {
        f32 m_fLeft = 0.0f; // loudest sample
        f32 m_fRight = 0.0f;
        u32 m_ui32Waves = 0;
    };

    SoundBox()
    {
        Pages().m_pFileManager->SetDataRoot(m_Data.m_Path.string());
        Pages().m_pClock->Start();
        Manager().SetVolumes(1.0f, 1.0f, 1.0f, 1.0f);
    }

    CKSoundManager& Manager() { return *Pages().m_pSoundManager; }

    Heard Listen(f64 a_fSeconds)
    {
        Heard heard;
        for (f64 time = 0.0; time < a_fSeconds; time += EngineBox::k_fFrameTime)
        {
            m_Box.StepFrame();
            const std::vector<f32>& samples = Manager().m_AudioDevice.GetRendered();
            for (std::size_t i = 0; i < samples.size(); i += 2)
            {
                heard.m_fLeft = std::max(heard.m_fLeft, std::abs(samples[i]));
                heard.m_fRight = std::max(heard.m_fRight, std::abs(samples[i + 1]));
                heard.m_ui32Waves += m_fLast < 0.0f && samples[i] >= 0.0f;
                m_fLast = samples[i];
            }
        }
        return heard;
    }

    void WriteStream(const char* a_szName, std::initializer_list<std::vector<i16>> a_aClips)
    {
        ASSERT_TRUE(audio::StreamFile::Write(m_Data.m_Path / a_szName, audio::Output::k_ui32LoopbackRate, 1, a_aClips));
    }

    const TempFolder m_Data{"SoundBox"};
    EngineBox m_Box;

private:
    f32 m_fLast = 0.0f;
};
