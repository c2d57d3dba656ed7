#include "platform/InputDevices.h"
#include "platform/Window.h"

#include <gtest/gtest.h>

#include <SDL.h>

using platform::DeviceId;
using platform::MouseButton;
using platform::PadAxis;
using platform::PadButton;

namespace
{

class InputDevicesTest : public testing::Test
{
protected:
    // A pad of the common kind, plugged in until the end of the test.
    SDL_Joystick* Plug()
    {
        const i32 index =
            SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, i32(PadAxis::Count), i32(PadButton::Count), 0);
        m_aSticks.push_back(SDL_JoystickOpen(index));
        Step();
        return m_aSticks.back();
    }

    void Unplug(SDL_Joystick* a_pStick)
    {
        const SDL_JoystickID instance = SDL_JoystickInstanceID(a_pStick);
        for (i32 i = 0; i < SDL_NumJoysticks(); ++i)
            if (SDL_JoystickGetDeviceInstanceID(i) == instance)
                SDL_JoystickDetachVirtual(i);
        Step();
    }

    void Step()
    {
        SDL_PumpEvents();
        m_pDevices->Update();
    }

    ~InputDevicesTest() override
    {
        m_pDevices->m_OnPadRemoved = nullptr;
        for (SDL_Joystick* const pStick : m_aSticks)
        {
            Unplug(pStick);
            SDL_JoystickClose(pStick);
        }
    }

    std::unique_ptr<platform::Window> m_pWindow = platform::OpenWindow({"test", {320, 240}, false});
    std::unique_ptr<platform::InputDevices> m_pDevices = platform::CreateInputDevices();
    std::vector<SDL_Joystick*> m_aSticks;
};

} // namespace

TEST_F(InputDevicesTest, EqualPadsComeAndGoUnderTheirOwnIds)
{
    std::vector<DeviceId> removed;
    m_pDevices->m_OnPadRemoved = [&](const DeviceId& a_rId) { removed.push_back(a_rId); };
    EXPECT_TRUE(m_pDevices->GetPads().empty());
    SDL_Joystick* const pFirst = Plug();
    Plug();
    const auto pads = m_pDevices->GetPads();
    ASSERT_EQ(pads.size(), 2u);
    EXPECT_NE(pads[0].m_Id, pads[1].m_Id);
    EXPECT_GE(pads[0].m_i32ButtonCount, 10);
    EXPECT_TRUE(pads[0].m_bLeftStick && pads[0].m_bRightStick);

    Unplug(pFirst);
    EXPECT_EQ(removed, std::vector{pads[0].m_Id});
    EXPECT_FALSE(m_pDevices->GetPad(pads[0].m_Id).m_bConnected);
    EXPECT_TRUE(m_pDevices->GetPad(pads[1].m_Id).m_bConnected);
    Plug();
    EXPECT_EQ(m_pDevices->GetPads().back().m_Id, pads[0].m_Id) << "the free id is taken again";

    for (i32 i = 0; i < 3; ++i)
        Plug();
    EXPECT_EQ(m_pDevices->GetPads().size(), 4u);
}

TEST_F(InputDevicesTest, PadStateFollowsThePlayer)
{
    SDL_Joystick* const pStick = Plug();
    const DeviceId id = m_pDevices->GetPads().front().m_Id;
    SDL_JoystickSetVirtualButton(pStick, i32(PadButton::South), 1);
    SDL_JoystickSetVirtualAxis(pStick, i32(PadAxis::LeftX), -20000);
    Step();
    EXPECT_TRUE(m_pDevices->GetPad(id).IsDown(PadButton::South));
    EXPECT_EQ(m_pDevices->GetPad(id).m_ai16Axes[0], -20000);

    m_pDevices->SetActive(false);
    EXPECT_TRUE(m_pDevices->GetPad(id).m_bConnected);
    EXPECT_EQ(m_pDevices->GetPad(id).m_ui32Buttons, 0u);
    EXPECT_EQ(m_pDevices->GetPad(id).m_ai16Axes[0], 0);
    m_pDevices->SetActive(true);
    SDL_JoystickSetVirtualButton(pStick, i32(PadButton::South), 0);
    Step();
    EXPECT_EQ(m_pDevices->GetPad(id).m_ui32Buttons, 0u);

    SDL_JoystickSetVirtualButton(pStick, i32(PadButton::West), 1);
    SDL_PumpEvents();
    SDL_JoystickSetVirtualButton(pStick, i32(PadButton::West), 0);
    Step();
    EXPECT_TRUE(m_pDevices->GetPad(id).IsDown(PadButton::West)) << "a short press isn't lost";
    Step();
    EXPECT_FALSE(m_pDevices->GetPad(id).IsDown(PadButton::West));
}

TEST_F(InputDevicesTest, MouseAddsUpBetweenUpdates)
{
    const auto move = [&](i32 a_i32X, i32 a_i32Y, i32 a_i32MoveX)
    {
        SDL_Event event = {.type = SDL_MOUSEMOTION};
        event.motion.windowID = SDL_GetWindowID(m_pWindow->GetHandle());
        event.motion.x = a_i32X;
        event.motion.y = a_i32Y;
        event.motion.xrel = a_i32MoveX;
        SDL_PushEvent(&event);
    };
    const auto click = [](u32 a_ui32Type)
    {
        SDL_Event event = {.type = a_ui32Type};
        event.button.button = SDL_BUTTON_RIGHT;
        SDL_PushEvent(&event);
    };
    move(10, 10, 5);
    move(160, 60, 7);
    click(SDL_MOUSEBUTTONDOWN);
    click(SDL_MOUSEBUTTONUP);
    m_pDevices->Update();
    platform::MouseState mouse = m_pDevices->GetMouse();
    EXPECT_EQ(mouse.m_i32MoveX, 12);
    EXPECT_TRUE(mouse.IsDown(MouseButton::Right));
    EXPECT_TRUE(mouse.m_bInWindow);
    EXPECT_NEAR(mouse.m_fX, 0.5f, 0.01f);
    EXPECT_NEAR(mouse.m_fY, 0.25f, 0.01f);

    m_pDevices->Update();
    mouse = m_pDevices->GetMouse();
    EXPECT_EQ(mouse.m_i32MoveX, 0);
    EXPECT_FALSE(mouse.IsDown(MouseButton::Right));
}
