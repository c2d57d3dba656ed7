// What the players press, as the game's objects ask for it.

#include "core/CKYellowPages.h"
#include "game/CKCommonGameManager.h"
#include "input/CKInput.h"
#include "input/CKSrvInput.h"

namespace
{
const CKInputActionMap& GetGameActions()
{
    return *Pages().m_pInput->GetActionMap(k_GameControls);
}
} // namespace

u8 CKCommonGameManager::GetPlayerActionState(u32 a_ui32Action, u32 a_ui32Player) const
{
    return GetGameActions().GetActionState(GameAction::GetIndex(a_ui32Action, a_ui32Player));
}

f32 CKCommonGameManager::GetPlayerActionHeldTime(u32 a_ui32Action, u32 a_ui32Player) const
{
    return GetGameActions().GetActionHeldTime(GameAction::GetIndex(a_ui32Action, a_ui32Player));
}

u8 CKCommonGameManager::GetPlayerActionFilterLevel(u32 a_ui32Action, u32 a_ui32Player) const
{
    return GetGameActions().GetActionFilterLevel(GameAction::GetIndex(a_ui32Action, a_ui32Player));
}

bool CKCommonGameManager::IsAnyMenuActionPressed() const
{
    const CKInputActionMap& rActions = *Pages().m_pInput->GetActionMap(k_MenuControls);
    for (u32 i = MenuAction::k_LeftShoulder; i <= MenuAction::k_PadValidate; ++i)
        if (rActions.GetActionState(i) != 0)
            return true;
    return false;
}

u32 CKCommonGameManager::MapIconAction(const CKInputIconFrame& a_rFrame, u32 a_ui32Player) const
{
    const bool bMenu = Pages().m_pInput->FindMappingSetByHash(a_rFrame.m_ui32SetHash) == k_MenuControls;
    const u32 ui32RowSize = bMenu ? u32(MenuAction::k_RowSize) : u32(GameAction::k_RowSize);
    return a_rFrame.m_ui32Action % ui32RowSize + a_ui32Player * ui32RowSize;
}

u32 CKCommonGameManager::GetMenuDriver() const
{
    return IsPlayerActive(1) && !IsPlayerActive(0) ? 1 : 0;
}

void CKCommonGameManager::LetDriveMenus(u32 a_ui32Player)
{
    m_bSecondPlayerPause = a_ui32Player == 1;
    for (const u32 player : {0, 1})
        SetPlayerActive(player, player == a_ui32Player);
    m_Pointers.Hide();
}

CKVector2 CKCommonGameManager::GetPlayerPad(u32 a_ui32Player)
{
    CKSrvInput* pSrvInput = Pages().m_pSrvInput;
    if (!pSrvInput || a_ui32Player >= k_ui32InputPlayerCount)
        return CKInputDevices::k_vOffScreen;
    const bool bHasMouse = a_ui32Player == GetMenuDriver();
    return pSrvInput->GetBlock(CKSrvInput::k_Own + (bHasMouse ? 0 : 1))->GetPointerPlace();
}

void CKCommonGameManager::PlacePointer(u32 a_ui32Player)
{
    if (Pages().m_pInput->IsAnyButtonDown() && Pages().m_pSrvInput)
        Pages().m_pSrvInput->GetBlock(CKSrvInput::k_Own)->Refresh();
    m_Pointers.Place(a_ui32Player, GetPlayerPad(a_ui32Player));
}
