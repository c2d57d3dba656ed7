#include "game/menus/options/CKKeyTable.h"

#include "core/CKYellowPages.h"
#include "input/CKInput.h"

// Buttons first, then sticks. Nobody chooses the key that changes heroes.
std::optional<u8> CKKeyTable::GetAction(u8 a_ui8Page, u8 a_ui8Row)
{
    const u8 ui8Action = u8(a_ui8Page * GameAction::k_Left + a_ui8Row);
    if (ui8Action > GameAction::k_CursorDown)
        return std::nullopt;
    return ui8Action == GameAction::k_SwitchHero ? u8(GameAction::k_CallHero) : ui8Action;
}

CKInputControl& CKKeyTable::GetControl(u8 a_ui8Action, u32 a_ui32Player)
{
    return *Pages()
                .m_pInput->GetActionMap(k_GameControls)
                ->GetActionControl(GameAction::GetIndex(a_ui8Action, a_ui32Player));
}

std::u16string CKKeyTable::GetKey(u8 a_ui8Page, u8 a_ui8Row, u32 a_ui32Player, u32 a_ui32Variant)
{
    const std::optional<u8> action = GetAction(a_ui8Page, a_ui8Row);
    if (!action)
        return {};
    return {char16_t(Pages().m_pInput->GetActionIconGlyphAt(k_GameControls, *action, a_ui32Player, a_ui32Variant))};
}
