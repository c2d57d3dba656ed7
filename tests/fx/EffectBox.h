#pragma once

// A level with effects, played from its file at any frame rate.

#include "authoring/Effects.h"
#include "core/CKClass.h"
#include "engine/CKGameLoop.h"
#include "engine/CKLevel.h"
#include "tests/render/SceneFixture.h"

class EffectBox : public SceneFixture
{
protected:
    ~EffectBox() override
    {
        if (m_bPlaying)
            m_Box.Loop().OnLevelStop();
    }

    void Play()
    {
        Load();
        m_Box.Loop().OnLevelStart();
        Pages().m_pLevel->Update(Pages().m_pClock->GetTimer()); // announces the first sector
        m_bPlaying = true;
    }
    void Step(f32 a_fSeconds, f32 a_fFramesPerSecond = 64.0f)
    {
        for (i32 i = 0; i < i32(a_fSeconds * a_fFramesPerSecond + 0.5f); ++i)
            m_Box.StepFrame(1.0 / a_fFramesPerSecond);
    }
    // Until the function answers false: after how many seconds, at most 10.
    template <class Function>
    f32 StepWhile(Function a_Function, f32 a_fFramesPerSecond = 64.0f)
    {
        f32 seconds = 0.0f;
        for (; a_Function() && seconds < 10.0f; seconds += 1.0f / a_fFramesPerSecond)
            m_Box.StepFrame(1.0 / a_fFramesPerSecond);
        return seconds;
    }

private:
    bool m_bPlaying = false;
};
