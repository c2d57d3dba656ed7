#pragma once

// A running game with menu pages of the simplest kind: a movie that can close, and buttons one below the other.

#include "core/CKClass.h"
#include "core/CKClock.h"
#include "engine/CKGameLoop.h"
#include "engine/CKSector.h"
#include "game/CKQ4GameManager.h"
#include "input/CKInput.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "tests/support/EngineBox.h"
#include "tests/support/Hands.h"
#include "ui/CManager2d.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/movie/CKFlashManager.h"
#include "ui/movie/CKFlashMessage.h"
#include "ui/movie/CKFlashUI.h"
#include "ui/widgets/CBillboard2d.h"
#include "ui/widgets/CKInterfaceButton.h"

#include <gtest/gtest.h>

#include <list>

using platform::Key;
using platform::PadButton;

// The movie of any screen: "Close" takes a quarter of a second.
class TestMovie
{
public:
    TestMovie(CKMenuInterfaceBase& a_rScreen, CKSector& a_rSector)
    {
        m_UI.m_pSector = &a_rSector;
        m_UI.m_pMovie = std::make_unique<gfx::Movie>();
        m_UI.m_pMovie->m_Stage.m_aScenes = {{"Close", false, {{0.25f, {}}}, {{0.25f, "Closed"}}}};
        m_UI.m_apListeners = {&a_rScreen};
        m_Close.m_sName = "Close";
        m_UI.m_apMessagesOut = {&m_Close};
        m_Closed.m_sName = "Closed";
        m_UI.m_apMessagesIn = {&m_Closed};
        m_UI.AfterLoad(CKLoadContext::Level);
        a_rScreen.m_pFlashUI = &m_UI;
        a_rScreen.m_OutMessages[CKMenuInterfaceBase::k_OutClose] = &m_Close;
        a_rScreen.m_InMessages[CKMenuInterfaceBase::k_InClosed] = &m_Closed;
        Pages().m_pFlashManager->m_apUIs.push_back(&m_UI);
    }
    ~TestMovie() { std::erase(Pages().m_pFlashManager->m_apUIs, &m_UI); }

    CKFlashUI m_UI;
    CKFlashMessageOut m_Close;
    CKFlashMessageIn m_Closed;
};

struct TestButton
{
    TestButton(CKMenuInterfaceBase& a_rPage, std::size_t a_Index, std::size_t a_Count)
    {
        m_Button.m_pOwnerMenu = &a_rPage;
        m_Button.m_apPictures[CKInterfaceButton::k_MainPicture] = &m_Picture;
        m_Button.m_fItemSpeed = 100.0f;
        m_Button.m_fPressTime = 0.1f;
        for (CKInterfaceButton::Look& rLook : m_Button.m_aStates)
            rLook.m_aPictures[CKInterfaceButton::k_MainPicture].m_vSize = {0.2f, 0.1f};
        m_Button.m_aui8Neighbours = {a_Index > 0 ? u8(a_Index - 1) : k_ui8None,
                                     a_Index + 1 < a_Count ? u8(a_Index + 1) : k_ui8None, k_ui8None, k_ui8None};
        m_Picture.m_vPosition = {0.5f, 0.8f - 0.2f * f32(a_Index)};
        m_Picture.m_eHAlign = CWidget2dBase::k_Centre;
        m_Picture.m_eVAlign = CWidget2dBase::k_Middle;
    }

    static constexpr u8 k_ui8None = CKMenuInterfaceBase::k_ui8NoWidget;
    CKInterfaceButton m_Button;
    CBillboard2d m_Picture;
};

class TestPage : public CKClass<TestPage, CKMenuInterfaceBase, 12, 1201>
{
public:
    TestPage(CKSector& a_rSector, u8 a_ui8Screen, std::size_t a_Buttons)
        : CKClass({.m_ui8Screen = a_ui8Screen}), m_Movie(*this, a_rSector)
    {
        for (std::size_t i = 0; i < a_Buttons; ++i)
            m_Widgets.push_back(&m_Buttons.emplace_back(*this, i, a_Buttons).m_Button);
    }

    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override
    {
        if (a_ePhase == k_AfterRequest && a_ui8State == CKInterfaceButton::k_Pressed)
            m_aui8Pressed.push_back(a_ui8Widget);
    }
    CKInterfaceButton& Button(u8 a_ui8Index) { return static_cast<CKInterfaceButton&>(*m_Widgets[a_ui8Index]); }

    std::list<TestButton> m_Buttons;
    TestMovie m_Movie;
    std::vector<u8> m_aui8Pressed;
};

class MenuBox : public testing::Test
{
protected:
    MenuBox()
    {
        m_Sector.SetCurrent(true);
        Pages().m_pGraphic->m_pRenderer->AddUpdateManager(*Pages().m_pManager2d);
        m_Engine.Loop().OnLevelStart();
        Step();
    }
    ~MenuBox() override { Game().m_Screens = {}; }

    static CKQ4GameManager& Game() { return *CKQ4GameManager::Get(); }
    TestPage& AddPage(u8 a_ui8Screen, std::size_t a_Buttons)
    {
        TestPage& rPage = m_Pages.emplace_back(m_Sector, a_ui8Screen, a_Buttons);
        Game().m_Screens.m_apMenus[a_ui8Screen] = &rPage;
        return rPage;
    }

    void Step(u32 a_ui32Frames = 1)
    {
        for (u32 i = 0; i < a_ui32Frames; ++i)
            m_Engine.StepFrame();
    }
    void Wait(f32 a_fSeconds) { Step(u32(a_fSeconds / EngineBox::k_fFrameTime)); }
    void Tap(Key a_eKey)
    {
        PressKey(a_eKey);
        Step(2);
        ReleaseKey(a_eKey);
        Step(12); // until the button has come up again
    }

    EngineBox m_Engine{CKQ4GameManager::k_FullClassId};
    CKSector m_Sector;
    std::list<TestPage> m_Pages;
};
