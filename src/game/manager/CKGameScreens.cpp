#include "game/manager/CKGameScreens.h"

bool CKGameScreens::Request(u8)
{
    return false;
}

CKMenuInterfaceBase* CKGameScreens::GetMenu(u8 a_ui8Screen) const
{
    return a_ui8Screen < m_apMenus.size() ? m_apMenus[a_ui8Screen] : nullptr;
}
