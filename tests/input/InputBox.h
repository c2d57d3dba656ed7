#pragma once

#include "core/CKYellowPages.h"
#include "engine/CKGameLoop.h"
#include "input/CKInput.h"
#include "tests/support/EngineBox.h"
#include "tests/support/Hands.h"

#include <gtest/gtest.h>

using platform::Key;
using platform::MouseButton;
using platform::PadAxis;
using platform::PadButton;

// A running game, and short ways to ask what the players do.
class InputBox : public testing::Test
{
protected:
    static constexpr f32 k_fFrame = f32(EngineBox::k_fFrameTime);

    explicit InputBox(CKFullClassId a_GameManager = EmptyGame::k_FullClassId) : m_Engine(a_GameManager)
    {
        m_Engine.Loop().OnLevelStart();
        Step();
    }

    void Step(u32 a_ui32Frames = 1)
    {
        for (u32 i = 0; i < a_ui32Frames; ++i)
            m_Engine.StepFrame();
    }
    u8 State(auto a_eAction, u32 a_ui32Player = 0) { return m_rInput.GetControl(a_eAction, a_ui32Player).m_ui8State; }
    f32 Held(auto a_eAction, u32 a_ui32Player = 0) { return m_rInput.GetControl(a_eAction, a_ui32Player).m_fHeldTime; }

    EngineBox m_Engine;
    CKInput& m_rInput = *Pages().m_pInput;
};
