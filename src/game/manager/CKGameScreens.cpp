#include "game/manager/CKGameScreens.h"

#include "core/CKBodyIo.h"
#include "core/CKYellowPages.h"
#include "engine/CKLevel.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/movie/CKFlashUI.h"

#include <cstdio>
#include <ranges>

namespace
{
template <class Screens, class Function>
void ForEach(const Screens& a_rapScreens, Function a_Function)
{
    for (CKMenuInterfaceBase* pScreen : a_rapScreens | std::views::reverse)
        if (pScreen)
            a_Function(*pScreen);
}

bool IsInSector(const CKMenuInterfaceBase& a_rDisplay, u32 a_ui32Sector)
{
    const CKFlashUI* pMovie = a_rDisplay.GetFlashUI();
    return pMovie && pMovie->m_pSector && pMovie->m_pSector == Pages().m_pLevel->GetSector(a_ui32Sector);
}
} // namespace

void CKGameScreens::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_apMenus, m_apDisplays);
}

CKMenuInterfaceBase* CKGameScreens::GetMenu(u8 a_ui8Screen) const
{
    return a_ui8Screen < m_apMenus.size() ? m_apMenus[a_ui8Screen] : nullptr;
}

bool CKGameScreens::HasScreen(u8 a_ui8Screen)
{
    if (a_ui8Screen == Screen::k_InPlay || GetMenu(a_ui8Screen))
        return true;
    const u64 ui64Bit = u64(1) << (a_ui8Screen & 63);
    if ((m_ui64Missed & ui64Bit) == 0)
        std::fprintf(stderr, "the level has no menu page %u\n", a_ui8Screen);
    m_ui64Missed |= ui64Bit;
    return false;
}

void CKGameScreens::Request(u8 a_ui8Screen)
{
    if (!HasScreen(a_ui8Screen))
        return;
    m_ui8Requested = a_ui8Screen;
    const CKMenuInterfaceBase* pMenu = GetMenu(a_ui8Screen);
    m_bComesAgain = a_ui8Screen == m_ui8Current && pMenu && pMenu->IsClosing();
}

void CKGameScreens::Switch()
{
    if (m_ui8Requested == m_ui8Current && !m_bComesAgain)
        return;
    m_bComesAgain = false;
    if (CKMenuInterfaceBase* pMenu = GetMenu(m_ui8Current))
        pMenu->Step(CKStatePhase::Leave, m_ui8Requested);
    m_ui8Previous = std::exchange(m_ui8Current, m_ui8Requested);
    if (CKMenuInterfaceBase* pMenu = GetMenu(m_ui8Current))
        pMenu->Step(CKStatePhase::Enter, m_ui8Previous);
}

void CKGameScreens::Update(bool a_bMaySwitch)
{
    if (a_bMaySwitch)
        Switch();
    if (CKMenuInterfaceBase* pMenu = GetMenu(m_ui8Current))
        pMenu->Step(CKStatePhase::Update, m_ui8Current);
    if (a_bMaySwitch)
        Switch();
}

void CKGameScreens::StepDisplays()
{
    ForEach(m_apDisplays,
            [](CKMenuInterfaceBase& a_rDisplay)
            {
                if (a_rDisplay.IsLaidOut())
                    a_rDisplay.Step(CKStatePhase::Update, 0);
            });
}

void CKGameScreens::ForgetPages()
{
    m_ui8Current = m_ui8Requested = m_ui8Previous = Screen::k_InPlay;
    m_bComesAgain = false;
}

void CKGameScreens::OnLevelStart()
{
    ForgetPages();
    m_ui64Missed = 0;
    ForEach(m_apMenus, [](CKMenuInterfaceBase& a_rMenu) { a_rMenu.Refresh(); });
}

void CKGameScreens::OnLevelRestart()
{
    ForgetPages();
    ForEach(m_apMenus, [](CKMenuInterfaceBase& a_rMenu) { a_rMenu.Restart(); });
    ForEach(m_apDisplays, [](CKMenuInterfaceBase& a_rDisplay) { a_rDisplay.Restart(); });
}

void CKGameScreens::OnLevelStop()
{
    ForgetPages();
    ForEach(m_apMenus, [](CKMenuInterfaceBase& a_rMenu) { a_rMenu.Shutdown(); });
    ForEach(m_apDisplays, [](CKMenuInterfaceBase& a_rDisplay) { a_rDisplay.Shutdown(); });
}

void CKGameScreens::Unload()
{
    ForgetPages();
    m_apMenus = {};
    m_apDisplays = {};
}

void CKGameScreens::OnSectorLoaded(u32 a_ui32Sector)
{
    ForEach(m_apDisplays,
            [=](CKMenuInterfaceBase& a_rDisplay)
            {
                if (IsInSector(a_rDisplay, a_ui32Sector))
                    a_rDisplay.Refresh();
            });
}

void CKGameScreens::OnSectorUnloaded(u32 a_ui32Sector)
{
    ForEach(m_apDisplays,
            [=](CKMenuInterfaceBase& a_rDisplay)
            {
                if (IsInSector(a_rDisplay, a_ui32Sector))
                    a_rDisplay.Shutdown();
            });
}

void CKGameScreens::SuspendDisplays()
{
    ShowDisplays(false);
    ForEach(m_apDisplays, [](CKMenuInterfaceBase& a_rDisplay) { a_rDisplay.Suspend(false); });
}

void CKGameScreens::ResumeDisplays()
{
    ForEach(m_apDisplays, [](CKMenuInterfaceBase& a_rDisplay) { a_rDisplay.Resume(); });
}

void CKGameScreens::ShowDisplays(bool a_bShow)
{
    ForEach(m_apDisplays, [=](CKMenuInterfaceBase& a_rDisplay) { a_rDisplay.ResumeFlash(a_bShow); });
}
