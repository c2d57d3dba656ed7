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

    // The next frame changes pages. One that the level doesn't have is refused, and named on standard error once. The
    // page that is shown comes again, if it has closed for that.
    void Request(u8 a_ui8Screen);
    bool HasScreen(u8 a_ui8Screen);
    u8 GetCurrent() const { return m_ui8Current; }
    u8 GetPrevious() const { return m_ui8Previous; }
    bool IsInMenu() const { return m_ui8Current != Screen::k_InPlay; }
    CKMenuInterfaceBase* GetMenu(u8 a_ui8Screen) const; // null for places that are empty

    void Update(bool a_bMaySwitch); // the page that is shown
    void Switch();                  // to the one that is wanted
    void StepDisplays();            // those that are open

    // The phases of the level.
    void OnLevelStart();
    void OnLevelRestart();
    void OnLevelStop();
    void Unload(); // its pages and displays are gone
    void OnSectorLoaded(u32 a_ui32Sector);
    void OnSectorUnloaded(u32 a_ui32Sector);
    void SuspendDisplays();
    void ResumeDisplays();
    void ShowDisplays(bool a_bShow); // they go on unseen

    std::array<CKMenuInterfaceBase*, Screen::k_MenuCount> m_apMenus = {};
    std::array<CKMenuInterfaceBase*, Display::k_Count> m_apDisplays = {};

private:
    void ForgetPages();

    u8 m_ui8Current = Screen::k_InPlay;
    u8 m_ui8Requested = Screen::k_InPlay;
    u8 m_ui8Previous = Screen::k_InPlay;
    bool m_bComesAgain = false;
    u64 m_ui64Missed = 0; // pages that were asked for and don't exist, a bit for each
};
