#pragma once

// The menu pages and the displays of the loaded level, and which page is shown.

#include "core/CKStateSwitch.h"
#include "game/CKScreens.h"

#include <array>

class CKBodyIo;
class CKMenuInterfaceBase;

class CKGameScreens
{
public:
    void TransferBody(CKBodyIo& a_rIo);

    // Shown with the next frame. False, and a line on standard error: the level has no such page.
    bool Request(u8 a_ui8Screen);
    u8 GetCurrent() const { return m_ui8Current; }
    u8 GetPrevious() const { return m_ui8Previous; }
    bool IsInMenu() const { return m_ui8Current != Screen::k_InPlay; }
    CKMenuInterfaceBase* GetMenu(u8 a_ui8Screen) const; // null for places that are empty

    std::array<CKMenuInterfaceBase*, Screen::k_MenuCount> m_apMenus = {};
    std::array<CKMenuInterfaceBase*, Display::k_Count> m_apDisplays = {};

private:
    u8 m_ui8Current = Screen::k_InPlay;
    u8 m_ui8Requested = Screen::k_InPlay;
    u8 m_ui8Previous = Screen::k_InPlay;
};
