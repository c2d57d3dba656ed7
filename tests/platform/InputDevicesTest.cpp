#include "platform/InputDevices.h"
#include "platform/Window.h"
#include "tests/support/Hands.h"

#include <gtest/gtest.h>

#include <list>

using platform::DeviceId;
using platform::MouseButton;
using platform::PadAxis;
using platform::PadButton;

namespace
{

class InputDevicesTest : public testing::Test
{
protected:
    VirtualPad& Plug(VirtualPad::Kind a_eKind = VirtualPad::Kind::Common)
    {
        m_Pads.emplace_back(a_eKind);
        Step();
        return m_Pads.back();
    }

    void Step()
    {
        platform::CollectEvents();
        m_pDevices->Update();
    }

    std::unique_ptr<platform::Window> m_pWindow = platform::OpenWindow({"test", {320, 240}, false});
    std::unique_ptr<platform::InputDevices> m_pDevices = platform::CreateInputDevices();
    std::list<VirtualPad> m_Pads;
};

} // namespace

TEST_F(InputDevicesTest, EqualPadsComeAndGoUnderTheirOwnIds)
{
    std::vector<DeviceId> removed;
    m_pDevices->m_OnPadRemoved = [&](const DeviceId& a_rId) { removed.push_back(a_rId); };
    EXPECT_TRUE(m_pDevices->GetPads().empty());
    Plug();
    Plug();
    const auto pads = m_pDevices->GetPads();
    ASSERT_EQ(pads.size(), 2u);
    EXPECT_NE(pads[0].m_Id, pads[1].m_Id);
    EXPECT_GE(pads[0].m_i32ButtonCount, 10);
    EXPECT_TRUE(pads[0].m_bLeftStick && pads[0].m_bRightStick);

    m_Pads.pop_front();
    Step();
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
    VirtualPad& rPad = Plug();
    const DeviceId id = m_pDevices->GetPads().front().m_Id;
    rPad.Press(PadButton::South);
    rPad.Move(PadAxis::LeftX, -0.5f);
    Step();
    EXPECT_TRUE(m_pDevices->GetPad(id).IsDown(PadButton::South));
    EXPECT_EQ(m_pDevices->GetPad(id).m_ai16Axes[0], -16384);

    m_pDevices->SetActive(false);
    EXPECT_TRUE(m_pDevices->GetPad(id).m_bConnected);
    EXPECT_EQ(m_pDevices->GetPad(id).m_ui32Buttons, 0u);
    EXPECT_EQ(m_pDevices->GetPad(id).m_ai16Axes[0], 0);
    m_pDevices->SetActive(true);
    rPad.Release(PadButton::South);
    Step();
    EXPECT_EQ(m_pDevices->GetPad(id).m_ui32Buttons, 0u);

    rPad.Tap(PadButton::West);
    Step();
    EXPECT_TRUE(m_pDevices->GetPad(id).IsDown(PadButton::West)) << "a short press isn't lost";
    Step();
    EXPECT_FALSE(m_pDevices->GetPad(id).IsDown(PadButton::West));
}

TEST_F(InputDevicesTest, APadOfAnUnknownKindPlaysByTheOrderOfItsButtons)
{
    VirtualPad& rPad = Plug(VirtualPad::Kind::Unknown);
    ASSERT_EQ(m_pDevices->GetPads().size(), 1u);
    const DeviceId id = m_pDevices->GetPads().front().m_Id;
    rPad.Press(PadButton(9)); // the tenth
    rPad.Move(PadAxis::RightX, 1.0f);
    Step();
    EXPECT_EQ(m_pDevices->GetPad(id).m_ui32Buttons, 1u << u32(PadButton::Start));
    EXPECT_EQ(m_pDevices->GetPad(id).m_ai16Axes[u32(PadAxis::RightX)], 32767);
    EXPECT_EQ(m_pDevices->GetPad(id).m_ai16Axes[u32(PadAxis::LeftX)], 0);
}

TEST_F(InputDevicesTest, MouseAddsUpBetweenUpdates)
{
    MoveMouse(*m_pWindow, 10, 10, 5, 0);
    MoveMouse(*m_pWindow, 160, 60, 7, 0);
    ClickMouse(MouseButton::Right);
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
