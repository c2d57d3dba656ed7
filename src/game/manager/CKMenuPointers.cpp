#include "game/manager/CKMenuPointers.h"

void CKMenuPointers::SetActive(u32 a_ui32Player, bool a_bActive)
{
    if (a_ui32Player < k_ui32InputPlayerCount)
        m_abActive[a_ui32Player] = a_bActive;
}

void CKMenuPointers::SetJoined(u32 a_ui32Player, bool a_bJoined)
{
    if (a_ui32Player < k_ui32InputPlayerCount)
        m_abJoined[a_ui32Player] = a_bJoined;
}
