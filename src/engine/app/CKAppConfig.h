#pragma once

// Who the program is and how it was started. One record for the whole life of the process.

#include "core/CKMath.h"
#include "core/CKUniqueId.h"

#include <filesystem>
#include <string>

namespace platform
{
class Window;
}

struct CKAppConfig
{
    platform::Window* m_hWnd = nullptr; // the main window
    i32 m_i32Width = 0;                 // of its client area, in pixels; keeps its value while the window is minimised
    i32 m_i32Height = 0;
    i32 m_i32Depth = 0; // bits per pixel of the display mode, from graphics
    CKColour m_BackColor = {0, 0, 0, 0};
    bool m_bFullScreen = false; // borderless, as large as the desktop
    u8 m_bLayoutFlag = 0;       // 1: the title screen's text stands a little higher

    std::string m_szClassName; // the product's title; names the save folder and the single instance
    std::string m_szWindowTitle;
    std::string m_szPublisher; // first folder of the save path
    std::string m_szShortName; // of the save file
    std::string m_szProgramId;

    std::filesystem::path GetSaveFileName() const // below the documents folder
    {
        return std::filesystem::path(m_szPublisher) / m_szClassName / (m_szShortName + ".sav");
    }

    CKUniqueId m_GameStateId;     // game state to start in; null: by index
    i32 m_i32GameStateIndex = -1; // -1: the usual one
};

CKAppConfig& GetAppConfig();

// Fills in who the program is and what its switches say: -Path (the data root), -BackColor, -GameState, each with its
// value in double quotes. Others are ignored.
void ParseCommandLine(const std::string& a_sLine);
